#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "RewardItem.h"
#include "Tactics/TacticsWorth.h"

class Hero;
class TacticsItemModel;

// A hero's tactics, with the cards that lie in the bag. Slots count from 1.
namespace TacticsUtil {

// --- what is open
bool isHasTacticsSystem(const Hero& hero);
bool isTacticsFuncOpen(const Hero& hero);
std::string getTacticsLockTips();
bool isUnlock(const Hero& hero, int pos);
bool isRefineUnlock(const Hero& hero);  // the strengthening of slots

// --- what he wears
std::shared_ptr<TacticsItemModel> getItem(int64_t uid);  // null for an empty slot, or a card that the bag lacks
std::shared_ptr<TacticsItemModel> getItem(const Hero& hero, int pos);
TacticsWorth::Cards getCards(const Hero& hero);
AttributeMap getMainPanelAttr(const Hero& hero);  // of cards and skill, without suits

// --- what he could do
struct WearList {
    std::array<int64_t, HeroTactics::kSlots> uids{};
    bool isBetter = false;  // than what he wears
};
WearList getBestWearList(const Hero& hero);
bool gains(const Hero& hero, int pos, const TacticsItemModel& card);  // by that card in this slot
bool wants(const Hero& hero, const TacticsItemModel& card);  // it betters what he wears, or fills an empty slot
double getAddition(const Hero& hero, int pos, int level);
RewardItem getCost(const Hero& hero);  // of the next strengthening; nothing at the highest level
bool gainsByStar(const Hero& hero, const TacticsItemModel& worn);  // it may leave a suit that gives more
bool isUpgradeStarRedDot(const Hero& hero, int pos);
bool hasCardToRefine(const Hero& hero);  // in the slot that is strengthened next
bool isRefineRedDot(const Hero& hero);
bool isRedDot(const Hero& hero);

}  // namespace TacticsUtil
