/*
 * Fills texts from the language tables by the names of their objects, and lets figures run by
 * rewriting their text at each step.
 */
#include "game/core/ScreenTexts.h"

#include "game/core/Format.h"
#include "game/core/kuJsonTable.h"

void kuUtil::SetAllTextWithLang(Object& object) {
    for (Text* text : object.AllBelow<Text>()) {
        std::istringstream parts(text->object().name);
        std::string name, table, key;
        // "x.SHOP.BUY" takes the key BUY from the table SHOP; further parts are ignored. Texts
        // whose names lack a table or key stay as they are.
        if (std::getline(parts, name, '.') && std::getline(parts, table, '.') && std::getline(parts, key, '.') &&
            !table.empty() && !key.empty())
            text->Set(kuJsonTable::getLocalData(table, key));
    }
}

Tween AnimateCounter(Text& text, int from, int to, float seconds, bool thousandsSeparator) {
    return Play(Count(&text, from, to, seconds, [&text, thousandsSeparator](int64_t now) {
        text.Set(Format(thousandsSeparator ? "{0:n0}" : "{0}", now));
    }));
}
