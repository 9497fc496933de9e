/// Records hold what the server has sent about the account. Many are rows of lists; each of the others exists once, as
/// a value with the name of its type: `VX::Data::Account.level`, `VX::Data::League.SetData(reply)`.
///
/// Replies fill the records and screens read them. Now and then a screen changes one before the server answers. A reply
/// may lack anything and hold anything: what is missing or makes no sense reads as 0, "" or false, and never keeps the
/// rest from being read.
#pragma once

#include "engine/json/Json.h"
#include "game/core/LocalTime.h"

namespace VX::Data {

std::vector<std::function<void()>>& Resets();

/// The one record of its kind.
template <class Record>
struct Only : Record {
    Only() {
        Resets().push_back([this] { static_cast<Record&>(*this) = Record(); });
    }
};

/// Resets all records to their state before the first login: for a logout, and before another account takes over.
void ForgetAccount();

/// Rows are shared, so a screen can go on showing a row after a reply has filled the list anew.
template <class Row>
using Rows = std::vector<std::shared_ptr<Row>>;

/// Makes a new row for each element, which the row's own SetData reads. If there is no list, the old rows stay and it
/// returns false.
template <class Row>
bool Refill(Rows<Row>& rows, const Json& list) {
    if (!list) return false;
    rows.clear();
    for (const Json& element : list) {
        rows.push_back(std::make_shared<Row>());
        rows.back()->SetData(element);
    }
    return true;
}

/// The first row with that value, or none.
template <class Row, class Owner, class Field>
std::shared_ptr<Row> Find(const Rows<Row>& rows, Field Owner::*field, const std::type_identity_t<Field>& value) {
    const auto row = std::ranges::find_if(rows, [&](const auto& r) { return (*r).*field == value; });
    return row == rows.end() ? nullptr : *row;
}

/// Numbers in a reply may be as large as an int can hold. Results worked out from them are limited to the same range.
inline int Whole(double number) { return int(std::clamp(number, double(INT32_MIN), double(INT32_MAX))); }
inline int Sum(int a, int b) { return Whole(double(a) + b); }
/// A balance is never below 0.
inline uint64_t Balance(const Json& json) { return uint64_t(std::max<int64_t>(json.Long(), 0)); }

}  // namespace VX::Data
