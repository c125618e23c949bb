#pragma once

#include "Hero/HeroInfo.h"
#include "Util/Number.h"
#include "proto/type.names.h"

// The server's records in the form in which heroes take them. Positions that don't exist are reported and left out.
HeroInfo infoOf(const msg::msghero& card);

// Strength, intelligence, command and defence; what a list lacks is 0.
template <class List>
std::array<int, 4> fourOf(const List& list) {
    std::array<int, 4> values{};
    for (int i = 0; i < 4 && i < list.size(); ++i) values[static_cast<size_t>(i)] = Number::toCount(list[i]);
    return values;
}
