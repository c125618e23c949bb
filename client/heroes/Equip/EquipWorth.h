#pragma once

#include <cstdint>
#include <map>
#include <vector>

// What a piece of equipment is worth, by the tables alone: for the client's models and for the game server for
// development. What it gives to who wears it stands in the order in which it is shown.

struct EquipAttribute {
    int attrId = 0;
    double value = 0;
    bool operator==(const EquipAttribute&) const = default;
};
using EquipAttributes = std::vector<EquipAttribute>;

using WashList = std::map<int, int>;  // rows of FoundationAttributeConfig by slot, from 1 on
template <class Records>
WashList washListOf(const Records& records) {
    WashList list;
    for (const auto& washed : records) {
        if (washed.wash_id() > 0) list[static_cast<int>(washed.index())] = static_cast<int>(washed.wash_id());
    }
    return list;
}

namespace EquipWorth {

inline constexpr int kMaxLevel = 100;

EquipAttributes ofStrength(int equipId, int strengthLv);
// At 0 the names of what the first level will give, beyond the highest nothing.
EquipAttributes ofLevel(int equipId, int level);
// All of it, washing included.
EquipAttributes ofPiece(int equipId, int strengthLv, int level, const WashList& washed);
int starsOf(const WashList& washed);
// `washExp` is all that its washing has gained, levels passed included.
std::map<int, int64_t> getRebornReturn(int equipId, int strengthLv, int level, int washExp);

}  // namespace EquipWorth
