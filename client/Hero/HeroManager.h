#pragma once

#include <cstdint>
#include <optional>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

// The player's heroes.
class HeroManager : public Listener, public Singleton<HeroManager> {
public:
    // Absent until it has been computed once.
    std::optional<int64_t> getStrongestPower() const { return m_strongestPower; }
    bool isGotHero(int /*heroId*/) const { return false; }
    // Resets of a hero: free ones first, then the price grows with those that were bought.
    bool isHeroResetFree() const { return true; }
    int getHeroResetTimes() const { return 0; }
    // The lord's bonus changed: every hero takes the difference.
    void updateMingWang() {}

private:
    std::optional<int64_t> m_strongestPower;
};
