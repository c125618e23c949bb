#pragma once

#include "Map/WarMap.h"
#include "NodeView.h"

// A formation in a city of the legion war: it is refilled or loaded there, and marches out from there.
class LegionTroopsView : public NodeView, public WarMapObserver {
public:
    struct Args {
        int city = 0, biandui = 0;
    };
    explicit LegionTroopsView(Args args);
    void onEnter() override;
    void onUpdateTroop(int64_t) override { refreshNode(); }
    void onDeleteTroop(int64_t) override { refreshNode(); }
    void onCityInfoChanged(const CityChange& change) override {
        if (change.cityId == m_args.city) refreshNode();
    }

    // Who can act from this city.
    static bool canAct(const LegionBianDui& team, const LegionCity& city);

protected:
    void initNode() override;
    void refreshNode() override;

private:
    const LegionBianDui* getTeam() const;
    void refreshTime();
    void marchOut() const;
    Args m_args;
};
