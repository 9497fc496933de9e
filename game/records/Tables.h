/// How tables whose rows are numbered 1, 2, 3 … become lists of rows.
#pragma once

#include "game/core/kuJsonTable.h"
#include "game/records/Record.h"

/// Each row reads its columns from its line of the table. A number without a line gets a row of zeros.
template <class Row>
VX::Data::Rows<Row> LoadRows(const std::string& name, std::string_view keyColumn) {
    kuJsonTable::loadFromFile("9_Table/" + name, name, keyColumn);
    VX::Data::Rows<Row> rows;
    for (int number = 1; number <= kuJsonTable::getTableSize(name); number++) {
        rows.push_back(std::make_shared<Row>(number, kuJsonTable::getRow(name, number)));
    }
    kuJsonTable::clear(name);  // the rows hold all that is ever asked for
    return rows;
}
