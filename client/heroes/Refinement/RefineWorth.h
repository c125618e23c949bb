#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "Hero/SharedAttr.h"
#include "Refinement/HeroRefine.h"
#include "Refinement/RefineTables.h"
#include "proto/type.names.h"

// What refinement takes and gives, by the tables alone: for the client's models and for the game server for
// development.
namespace RefineWorth {

inline constexpr int kFragment = 297;  // stands for any missing material

HeroRefine refineOf(const msg::msgrefinemen& record);

int getMaxRefineLv();
// The item of a position, 1 to 4, at a level, and how many it takes. Zeros beyond the last level.
std::pair<int, int> getConfigItem(int level, int pos);
bool isWearFull(const HeroRefine& refine, int pos);
bool isCanUpgrade(const HeroRefine& refine);

// All that a hero wears and has worn at the levels before.
std::map<int, int64_t> getRebornReturn(const HeroRefine& refine);
AttributeMap getTotalItemAttr(const HeroRefine& refine);
// RefinementSkillTypeConfig ids.
std::vector<int> getSkillList(int heroId, int level);
AttrByReach getAddTypeSkillAttr(int heroId, int level);

// How an item is made of what there is.
struct Merge {
    bool isPossible = false;
    std::vector<std::pair<int, int64_t>> costs;  // with fragments for what is missing
    std::vector<int> replaced;                   // the materials that are missing
    int64_t fragments = 0;
};
Merge getMerge(int itemId, const std::function<int64_t(int itemId)>& countOf);

}  // namespace RefineWorth
