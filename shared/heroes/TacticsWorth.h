#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "shared/heroes/HeroTactics.h"
#include "shared/heroes/SharedAttr.h"
#include "shared/heroes/TacticsTables.h"

// Functions that compute the effects and prices of tactics items (战法) from the tables alone. The client and the
// development server use them. Slots count from 1.
namespace TacticsWorth {

// The ids of the tactics items that a hero wears, by slot; 0: empty.
using Cards = std::array<int, HeroTactics::kSlots>;

// --- slots
int getMaxPosLv();
// Returns the hero level that opens the slot. At the level of the last slot, slots can also be strengthened.
int getUnlockLv(int pos);
// Returns the bonus that a slot level gives to the item in the slot; 0.12 is 12 %. `quality` is the quality of the
// hero.
double getAddition(int quality, int pos, int level);
// Returns the item and the count that a slot level costs, or zeros if there is no such level.
std::pair<int, int> getStrengthenCost(int quality, int pos, int level);
int getRefineIdx(const HeroTactics& tactics);  // the slot that gets the next level
std::map<int, int64_t> getAllStrengthenCost(const HeroTactics& tactics, int quality);

// --- tactics items, which the code also calls cards
int getTacticsType(int cardId);
AttributeMap getTotalItemAttr(const Cards& cards, const HeroTactics& tactics, int quality);

// --- the hero's tactics skill, which becomes active when he wears enough good items
const TacticsSuitConfig& getConditionConfig();
bool isActivate(int cardId);  // true if the item counts for the skill
bool isSkillActivate(const Cards& cards);
Found<TacticsSkillConfig> getSkillConfig(int heroId);  // null if the hero has no tactics skill
AttributeMap getSkillAttr(int heroId, const Cards& cards);

// --- suits
struct SuitStep {
    const TacticsSuitConfig* config;
    Found<TacticsSuitArgConfig> arg;  // null: the step gives this hero nothing
    bool isActivate = false;          // true for the highest step of each suit for which the hero wears enough cards
};
std::vector<SuitStep> getAllSuits(int heroId, const Cards& cards);  // sorted by suit and step
AttrByReach getActivateAttrs(int heroId, const Cards& cards);

}  // namespace TacticsWorth
