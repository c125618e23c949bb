#pragma once

#include "WarMap/LegionCity.h"

// A city of the rescue war. Players can't construct buildings in it.
class RescuCity : public LegionCity {
public:
    using LegionCity::LegionCity;

    std::string getImage() const override;
    std::string getBuildName() const override;
    LegionCityState getState() const override { return m_state; }
    bool isEmptyCity() const override { return false; }

    // The troops that defended the city when the player scouted it. A change of the city clears this information.
    struct Investigation {
        int troops = 0;
        int64_t soldiers = 0;
        bool isGuarded() const { return troops > 0 && soldiers > 0; }
    };
    const Investigation& getInvestigateCityInfo() const { return m_investigation; }
    void setInvestigateCityInfo(Investigation info) { m_investigation = info; }

    void reset() override;
    void updateInfo(const msg::legioncity& info) override;

protected:
    void setLevel(int level) override { m_level = level; }

private:
    LegionCityState m_state = LegionCityState::kNormal;
    Investigation m_investigation;
};
