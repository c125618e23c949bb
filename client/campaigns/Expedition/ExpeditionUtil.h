#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Expedition/ExpeditionHeroSlot.h"

class ExpeditionMonster;

// The rules of the expedition: on whom an item can be used, and which heroes can be sent.

// A hero or a guard, as the cards of the expedition show him (ExpeditionHeroSlotView).
struct ExpeditionTarget {
    ExpeditionTarget(const ExpeditionHeroSlot& slot);    // NOLINT: implicit for calls of setModel()
    ExpeditionTarget(const ExpeditionMonster& monster);  // NOLINT

    int64_t id;                // Hero::getUid(), or the id of the guard
    int heroId;                // the hero whose picture is shown
    std::optional<double> hp;  // the share of soldiers that is left; only for heroes
    double seenHp = 0;  // the share that the player saw last; the bar highlights what the hero has lost since then
    bool isSame(const ExpeditionTarget& other) const {
        return id == other.id && hp.has_value() == other.hp.has_value();
    }
};

enum class ExpItemType {
    kCross = 1,      // revives a fallen hero
    kHpPotion = 2,   // heals an injured hero
    kExcalibur = 3,  // kills a guard
    kWings = 4       // leads to the next chapter
};

struct ExpeditionItem {
    ExpItemType type = ExpItemType::kCross;
    int id = 0, limit = 0;  // limit: number of uses per week
    int use = 0;            // uses in this week

    bool hasTarget() const { return type != ExpItemType::kWings; }
    std::vector<ExpeditionTarget> getTargets() const;
    // Returns a text if there is no fallen hero to revive, no injured hero to heal, or no next chapter to go to.
    // Otherwise returns an empty text, even if the player doesn't have the item.
    std::string getRefusal() const;
    // True if the player can revive or heal a hero with this item now.
    bool isHelpful() const;
};

namespace ExpeditionUtil {

std::vector<ExpeditionItem> genExpItemInfoList();  // in the order of ExpItemType

// A condition is a pair of an ExpCondType and a value.
using Conditions = std::vector<std::pair<int, int>>;
// Returns the heroes who have soldiers left and meet all conditions.
std::vector<ExpeditionTarget> filterAlive(const std::vector<ExpeditionHeroSlot>& slots,
                                          const Conditions& conditions = {});
// If the conditions require a certain hero whom the player doesn't have, returns his id, otherwise 0.
int checkHeroCondition(const Conditions& conditions);

}  // namespace ExpeditionUtil
