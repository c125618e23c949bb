#pragma once

#include "Hero/HeroInfo.h"
#include "Util/Number.h"
#include "proto/herotype.names.h"

// Converts a hero card of the server. Positions that don't exist are logged and left out.
HeroInfo infoOf(const msg::msghero& card);

// Reads the values for strength, intelligence, command and defence from a list of a message. Missing values are 0.
template <class List>
std::array<int, 4> fourOf(const List& list) {
    std::array<int, 4> values{};
    for (int i = 0; i < 4 && i < list.size(); ++i) values[static_cast<size_t>(i)] = Number::toCount(list[i]);
    return values;
}
