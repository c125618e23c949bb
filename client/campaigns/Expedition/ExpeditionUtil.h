#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Expedition/ExpeditionHeroSlot.h"

class ExpeditionMonster;

// The rules of the expedition: what helps whom, and who may go where.

// Whom an item is for or who can be sent: a hero, or a guard.
struct ExpeditionTarget {
    ExpeditionTarget(const ExpeditionHeroSlot& slot);    // NOLINT: lists of them turn into lists of these
    ExpeditionTarget(const ExpeditionMonster& monster);  // NOLINT

    int64_t id;                // as requests name him: the hero's own id, or the guard's level
    int heroId;                // whose picture he has
    std::optional<double> hp;  // of a hero
    double seenHp = 0;         // what he had when the player looked last: what is gone since then stays bright
    bool isSame(const ExpeditionTarget& other) const {
        return id == other.id && hp.has_value() == other.hp.has_value();
    }
};

enum class ExpItemType {
    kCross = 1,      // brings back a fallen hero
    kHpPotion = 2,   // heals an injured one
    kExcalibur = 3,  // slays a guard
    kWings = 4       // leads on to the next chapter
};

struct ExpeditionItem {
    ExpItemType type = ExpItemType::kCross;
    int id = 0, limit = 0;  // how often it may be used in a round
    int use = 0;            // so far

    bool hasTarget() const { return type != ExpItemType::kWings; }
    std::vector<ExpeditionTarget> getTargets() const;
    std::string getRefusal() const;  // why it is of no use now; "" when it is
    bool isHelpful() const;          // a hero needs it, and there is one
};

namespace ExpeditionUtil {

std::vector<ExpeditionItem> genExpItemInfoList();  // in the order of their types

// Whoever still stands; with conditions, by ExpCondType: whoever meets them all.
using Conditions = std::vector<std::pair<int, int>>;
std::vector<ExpeditionTarget> filterAlive(const std::vector<ExpeditionHeroSlot>& slots,
                                          const Conditions& conditions = {});
// The hero whom they ask for and the player lacks; 0: none.
int checkHeroCondition(const Conditions& conditions);

}  // namespace ExpeditionUtil
