#pragma once

#include <cstdint>
#include <optional>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

class TerrBuild;

struct HeroObserver {
    virtual void onSaintStrongPowerChange(int64_t /*old*/, int64_t /*power*/) {}

protected:
    ~HeroObserver() = default;
};

// The player's heroes.
class HeroManager : public BaseModel<HeroObserver>, public Singleton<HeroManager> {
public:
    // Absent until it has been computed once.
    std::optional<int64_t> getStrongestPower() const { return m_strongestPower; }
    void calcSaintFightPower() {}
    bool isGotHero(int /*heroId*/) const { return false; }
    // Resets of a hero: free ones first, then the price grows with those that were bought.
    bool isHeroResetFree() const { return true; }
    int getHeroResetTimes() const { return 0; }
    // The lord's bonus changed: every hero takes the difference.
    void updateMingWang() {}
    // The same for what the territory gives them.
    void updateSoilderAttr(int /*troopType*/) {}
    void updateAllSoilderAttr() {}
    void updateBuildAttr(const TerrBuild&) {}

private:
    std::optional<int64_t> m_strongestPower;
};
