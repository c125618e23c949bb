#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "Hero/SharedAttr.h"
#include "Tactics/HeroTactics.h"
#include "Tactics/TacticsTables.h"

// What tactics give and take, by the tables alone: for the client's models and for the game server for development.
// Slots count from 1.
namespace TacticsWorth {

// The items that a hero wears, by slot; 0 for an empty one.
using Cards = std::array<int, HeroTactics::kSlots>;

// --- slots
int getMaxPosLv();
int getUnlockLv(int pos);  // of the hero; the last slot opens strengthening too
// For a hero of this quality.
double getAddition(int quality, int pos, int level);
std::pair<int, int> getStrengthenCost(int quality, int pos, int level);  // of this level; zeros where there is none
int getRefineIdx(const HeroTactics& tactics);                            // the slot that is strengthened next
std::map<int, int64_t> getAllStrengthenCost(const HeroTactics& tactics, int quality);

// --- cards
int getTacticsType(int cardId);
AttributeMap getTotalItemAttr(const Cards& cards, const HeroTactics& tactics, int quality);

// --- the hero's skill, which enough good cards wake
const TacticsSuitConfig& getConditionConfig();
bool isActivate(int cardId);  // it counts for the skill
bool isSkillActivate(const Cards& cards);
const TacticsSkillConfig* getSkillConfig(int heroId);  // null for one without
AttributeMap getSkillAttr(int heroId, const Cards& cards);

// --- suits
struct SuitStep {
    const TacticsSuitConfig* config;
    const TacticsSuitArgConfig* arg;  // null: it gives this hero nothing
    bool isActivate = false;          // at most one of a suit
};
std::vector<SuitStep> getAllSuits(int heroId, const Cards& cards);  // by suit and step
AttrByReach getActivateAttrs(int heroId, const Cards& cards);

}  // namespace TacticsWorth
