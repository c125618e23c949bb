#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "proto/herotype.names.h"
#include "shared/heroes/HeroRefine.h"
#include "shared/heroes/RefineTables.h"
#include "shared/heroes/SharedAttr.h"

// The costs and bonuses of refinement (精进), calculated from the tables. The client and the development server both
// use these functions.
namespace RefineWorth {

inline constexpr int kFragment = 297;  // row of ItemConfig (百工料), which can replace some materials

HeroRefine refineOf(const msg::msgrefinemen& record);

int getMaxRefineLv();
// The item for a position (1 to 4) at a level, and the required number. Zeros if there is no such level or position.
std::pair<int, int> getConfigItem(int level, int pos);
bool isWearFull(const HeroRefine& refine, int pos);
bool isCanUpgrade(const HeroRefine& refine);

// The items that the hero has worn at the current level and at all levels before, and the attributes of these items.
std::map<int, int64_t> getRebornReturn(const HeroRefine& refine);
AttributeMap getTotalItemAttr(const HeroRefine& refine);
// Returns ids of RefinementSkillTypeConfig.
std::vector<int> getSkillList(int heroId, int level);
AttrByReach getAddTypeSkillAttr(int heroId, int level);

// The costs of making an item from the materials that the player has.
struct Merge {
    bool isPossible = false;
    std::vector<std::pair<int, int64_t>> costs;  // includes 百工料 for missing materials
    std::vector<int> replaced;                   // the materials that 百工料 replaces
    int64_t fragments = 0;
};
Merge getMerge(int itemId, const std::function<int64_t(int itemId)>& countOf);

}  // namespace RefineWorth
