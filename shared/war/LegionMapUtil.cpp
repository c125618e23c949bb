/*
 * Turns technology attributes and troop states into display text, with numbered keys looked up
 * through Serialize. The group returned with an attribute's text is the number that
 * getLegionTechAttrTarget() expects.
 */
#include "shared/war/LegionMapUtil.h"

#include <array>

#include "Serialize.h"

LegionTechAttrText getLegionTechAttrText(LegionTechAttrType type, double value) {
    // Indexed by type - 1: types 10 and 11 share group 9 but keep separate text keys.
    constexpr std::array<int, 21> kGroups{1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 9, 10, 11, 11, 12, 13, 13, 14, 15, 15, 16};
    // Type 0 wraps to a huge index, so the bounds check below rejects it too.
    const size_t index = static_cast<size_t>(type) - 1;
    if (index >= kGroups.size()) return {};
    // These values are fractions: 0.08 is shown as 8.
    const bool isShare = type == LegionTechAttrType::kReduceMineralPlunderRadio ||
                         type == LegionTechAttrType::kAddArrowPercentDamage ||
                         type == LegionTechAttrType::kAddBoltPercentDamage;
    const std::string key = "legion_techAttr" + std::to_string(index + 1);
    return {kGroups[index], Serialize::format(key, isShare ? value * 100 : value)};
}

std::string getLegionTechAttrTarget(int group) { return Serialize::text("legion_techTarget" + std::to_string(group)); }

std::string getLegionTroopStateText(LegionTroopState state) {
    // A state without a text gives an empty string.
    const std::string* text = Serialize::find("legion_troopState" + std::to_string(static_cast<int>(state)));
    return text ? *text : std::string();
}

std::string getLegionTroopStateColor(LegionTroopState state) {
    switch (state) {
        case LegionTroopState::kIdle:
        case LegionTroopState::kAddHp: return "<New9>";
        case LegionTroopState::kBattle:
        case LegionTroopState::kReadyBattle: return "<New11>";
        default: return "<New5>";
    }
}
