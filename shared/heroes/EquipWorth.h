#pragma once

#include <cstdint>
#include <map>
#include <vector>

// Calculates the attributes of equipment from the tables, for the client and for the development server. The lists have
// the order in which the client shows the attributes.

struct EquipAttribute {
    int attrId = 0;
    double value = 0;
    bool operator==(const EquipAttribute&) const = default;
};
using EquipAttributes = std::vector<EquipAttribute>;

using WashList = std::map<int, int>;  // ids of FoundationAttributeConfig by slot; slots count from 1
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
// For level 0 the values are 0. Beyond the highest level the list is empty.
EquipAttributes ofLevel(int equipId, int level);
// All attributes, including those of washing.
EquipAttributes ofPiece(int equipId, int strengthLv, int level, const WashList& washed);
int starsOf(const WashList& washed);
// `washExp` is the total experience in washing, including that of the earlier levels.
std::map<int, int64_t> getRebornReturn(int equipId, int strengthLv, int level, int washExp);

}  // namespace EquipWorth
