/// How whatever has weight comes to rest.
#pragma once

#include <cmath>

/// Moves a value to zero as quickly as it can without swinging past it. `change` is its speed, in units a second.
template <class Value>
void Rest(Value& value, Value& change, float quickness, float seconds) {
    Value pull = change + value * quickness;
    float left = std::exp(-quickness * seconds);
    value = (value + pull * seconds) * left;
    change = (change - pull * (quickness * seconds)) * left;
}
