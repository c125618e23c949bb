#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "RewardItem.h"
#include "shared/heroes/TacticsWorth.h"

class Hero;
class TacticsItemModel;

// Functions for the tactics items (战法) of the player's heroes. Slots count from 1.
namespace TacticsUtil {

// --- conditions
bool isHasTacticsSystem(const Hero& hero);
bool isTacticsFuncOpen(const Hero& hero);
std::string getTacticsLockTips();
bool isUnlock(const Hero& hero, int pos);
bool isRefineUnlock(const Hero& hero);  // true if the hero's level is high enough to strengthen slots

// --- the items that a hero wears
std::shared_ptr<TacticsItemModel> getItem(int64_t uid);  // null if the player has no tactics item with this uid
std::shared_ptr<TacticsItemModel> getItem(const Hero& hero, int pos);
TacticsWorth::Cards getCards(const Hero& hero);
AttributeMap getMainPanelAttr(const Hero& hero);  // sum of the items and the tactics skill, without suits

// --- possible improvements
struct WearList {
    std::array<int64_t, HeroTactics::kSlots> uids{};
    bool isBetter = false;  // true if the list differs from what the hero wears now
};
WearList getBestWearList(const Hero& hero);
// True if this item in this slot would raise the hero's fight power.
bool gains(const Hero& hero, int pos, const TacticsItemModel& card);
// True if the item is better than the hero's item of the same type, or if he has none and an open slot is empty. False
// for heroes who can't wear tactics items.
bool wants(const Hero& hero, const TacticsItemModel& card);
double getAddition(const Hero& hero, int pos, int level);
RewardItem getCost(const Hero& hero);  // price of the next slot level; empty at the highest level
// True if the next star of this item raises the hero's fight power. The power can also fall, because the item may then
// leave a suit.
bool gainsByStar(const Hero& hero, const TacticsItemModel& worn);
bool isUpgradeStarRedDot(const Hero& hero, int pos);
bool hasCardToRefine(const Hero& hero);  // true if the next slot to strengthen contains an item
bool isRefineRedDot(const Hero& hero);
bool isRedDot(const Hero& hero);

}  // namespace TacticsUtil
