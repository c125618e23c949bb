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
    // The lord's bonus changed: every hero takes the difference.
    void updateMingWang() {}
    // The same for what the territory gives them.
    void updateSoilderAttr(int /*troopType*/) {}
    void updateAllSoilderAttr() {}
    void updateBuildAttr(const TerrBuild&) {}

private:
    std::optional<int64_t> m_strongestPower;
};
