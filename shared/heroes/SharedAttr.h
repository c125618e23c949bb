#pragma once

#include <map>
#include <optional>
#include <utility>

#include "Util/TableAdd.h"
#include "shared/heroes/AttributeMap.h"

// The heroes that get a bonus. Tables use these numbers. 1 to 4 mean all heroes of a country.
namespace HeroAddType {
enum : int {
    Single = 5,  // only the hero who gives it
    All = 6
};
}  // namespace HeroAddType

// The bonuses that one hero gives, by HeroAddType or country.
using AttrByReach = std::map<int, AttributeMap>;

// The bonuses that heroes give each other in one feature. Sums are always calculated from the bonuses of each hero, so
// that rounding errors can't grow.
class SharedAttr {
public:
    // Replaces the bonuses that a hero gives. Returns false if nothing changes for the other heroes.
    bool update(int heroId, AttrByReach given) {
        given.erase(HeroAddType::Single);
        AttrByReach& known = m_given[heroId];
        if (known == given) return false;
        known = std::move(given);
        m_sums.reset();
        return true;
    }
    // The bonuses of all heroes together for a hero of this country.
    AttributeMap getAttr(int country) {
        if (!m_sums) addUp();
        AttributeMap sum;
        for (const int reach : {country, int{HeroAddType::All}}) {
            if (const auto found = m_sums->find(reach); found != m_sums->end()) tableAdd(sum, found->second);
        }
        return sum;
    }

private:
    void addUp() {
        m_sums.emplace();
        for (const auto& [id, gifts] : m_given) {
            for (const auto& [reach, attrs] : gifts) tableAdd((*m_sums)[reach], attrs);
        }
    }

    std::map<int, AttrByReach> m_given;  // by hero
    std::optional<AttrByReach> m_sums;   // empty after a change, until the sums are needed
};
