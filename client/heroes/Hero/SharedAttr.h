#pragma once

#include <map>
#include <optional>
#include <utility>

#include "Hero/AttributeMap.h"
#include "Util/TableAdd.h"

// Whom a bonus of one hero reaches, as tables number it. 1 to 4 are the heroes of a country.
namespace HeroAddType {
enum : int {
    Single = 5,  // himself
    All = 6
};
}  // namespace HeroAddType

// What one hero gives, by whom it reaches.
using AttrByReach = std::map<int, AttributeMap>;

// What heroes give each other in one feature. The sums are those of what is known of each hero, so they can't drift.
class SharedAttr {
public:
    // What a hero gives now, in place of what he gave before. False if nobody has anything else from it.
    bool update(int heroId, AttrByReach given) {
        given.erase(HeroAddType::Single);
        AttrByReach& known = m_given[heroId];
        if (known == given) return false;
        known = std::move(given);
        m_sums.reset();
        return true;
    }
    // What all of them together give to a hero of this country.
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
    std::optional<AttrByReach> m_sums;   // until one of them changes
};
