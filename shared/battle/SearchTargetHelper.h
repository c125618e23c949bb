#pragma once

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <tuple>
#include <type_traits>
#include <vector>

#include "platform/Log.h"
#include "platform/Random.h"
#include "shared/battle/AttrType.h"
#include "shared/battle/BattleUtil.h"

// Finds the targets of a skill or buff, for code that computes a fight: the development server and TroopsActor. A
// replay reads the targets from the report.
//
// `Battle` needs a function getAllTroops(isEnemy), which returns a map from positions to pointers to troops. Troops
// need isAlive(), getX(), getY() and getAttr(id). x is the row: 1 is the front row of the defenders, -1 that of the
// attackers. y is the column.
namespace SearchTargetHelper {

// Returns all entries with the lowest key, or only the first of them if isOne is true.
template <class List, class Key>
List lowest(const List& list, Key key, bool isOne = false) {
    List found;
    for (const auto& troops : list) {
        if (!found.empty() && key(troops) < key(found.front())) found.clear();
        if (found.empty() || (!isOne && key(troops) == key(found.front()))) found.push_back(troops);
    }
    return found;
}

// Returns the targets for a troop at the position (x, y).
template <class Battle>
auto search(TargetSearchType rule, int x, int y, const Battle& battle) {
    using enum TargetSearchType;
    using Troops = typename std::decay_t<decltype(battle.getAllTroops(true))>::mapped_type;
    using List = std::vector<Troops>;

    const bool isOwn = (rule >= kSelfSideMyself && rule <= kSelfSideFrontRow) || rule >= kSelfSideMaxPower;
    List all, living;
    for (const auto& [position, troops] : battle.getAllTroops(isOwn == (x > 0))) all.push_back(troops);
    std::ranges::copy_if(all, std::back_inserter(living), [](const Troops& troops) { return troops->isAlive(); });

    const auto line = [](const Troops& troops) { return std::abs(troops->getX()); };
    const auto lane = [y](const Troops& troops) { return std::tuple(std::abs(troops->getY() - y), -troops->getY()); };
    const auto way = [x, y](const Troops& troops) {
        return std::tuple(std::abs(troops->getX() - x) + std::abs(troops->getY() - y), troops->getY() != y,
                          -troops->getY());
    };
    const auto min = [&living](int attrId) {
        return lowest(living, [attrId](const Troops& troops) { return troops->getAttr(attrId); }, true);
    };
    const auto max = [&living](int attrId) {
        return lowest(living, [attrId](const Troops& troops) { return -troops->getAttr(attrId); }, true);
    };
    const auto draw = [&living](size_t count) {
        if (living.size() <= count) return living;
        List drawn;
        for (; drawn.size() < count; living.erase(std::ranges::find(living, drawn.back())))
            drawn.push_back(randomOf(living));
        return drawn;
    };

    switch (rule) {
        case kOtherSideSingle: return lowest(living, way, true);
        case kOtherSideAll:
        case kSelfSideAll: return living;
        case kOtherSideFrontRow:
        case kSelfSideFrontRow: return lowest(living, line);
        case kOtherSideBackRow:
        case kSelfSideBackRow: return lowest(living, [line](const Troops& troops) { return -line(troops); });
        case kOtherSideVertical:
        case kSelfSideVertical: return lowest(living, lane);
        case kOtherSideRandomOne: return draw(1);
        case kOtherSideRandomTwo: return draw(2);
        case kOtherSideRandomThree: return draw(3);
        case kOtherSideMinHp:
        case kSelfSideMinHp: {
            // Troops with this many hit points or more are never chosen as the weakest.
            const double bound = isOwn ? 16777215 : 268435455;
            std::erase_if(living, [bound](const Troops& troops) { return troops->getAttr(AttrType::kHp) >= bound; });
            return min(AttrType::kHp);
        }
        case kOtherSideMaxHp:
        case kSelfSideMaxHp:
            std::erase_if(living, [](const Troops& troops) { return troops->getAttr(AttrType::kHp) <= 0; });
            return max(AttrType::kHp);
        case kOtherSideMaxPower:
        case kSelfSideMaxPower: return max(AttrType::kPower);
        case kOtherSideMinPower: return min(AttrType::kPower);
        case kOtherSideMaxIntelligence:
        case kSelfSideMaxIntelligence: return max(AttrType::kIntelligence);
        case kOtherSideMinIntelligence: return min(AttrType::kIntelligence);
        case kSelfSideMyself: {
            // This finds the troop even if it is dead.
            const auto self = std::ranges::find_if(
                all, [x, y](const Troops& troops) { return troops->getX() == x && troops->getY() == y; });
            return self == all.end() ? List() : List{*self};
        }
    }
    reportError("can not find the search func,the search id is wrong");
    return List();
}

}  // namespace SearchTargetHelper
