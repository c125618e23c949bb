#pragma once

#include "NodeView.h"
#include "WarMap/WarMap.h"

// A formation in the dialog of a city, with a button for sending it on a march. In the legion war, the player can also
// refill it or load ore.
class LegionTroopsView : public NodeView, public WarMapObserver {
public:
    struct Args {
        int city = 0, biandui = 0;
        GameMapType map = GameMapType::kLegionMap;
    };
    explicit LegionTroopsView(Args args);
    void onEnter() override;
    void onUpdateTroop(int64_t) override { refreshNode(); }
    void onDeleteTroop(int64_t) override { refreshNode(); }
    void onCityInfoChanged(const CityChange& change) override {
        if (change.cityId == m_args.city) refreshNode();
    }

    // Decides which formations the dialog of a city lists in the legion war.
    static bool canAct(const LegionBianDui& team, const LegionCity& city);

protected:
    void initNode() override;
    void refreshNode() override;
    // --- functions that differ between the wars
    virtual void initActions();
    virtual void refreshActions(const LegionBianDui& team, const LegionCity& city);
    virtual std::string getStateText(LegionTroopState state) const { return getLegionTroopStateText(state); }
    virtual void onNoSoldiers() const;

    const LegionBianDui* getTeam() const;
    Args m_args;

private:
    void refreshTime();
    void marchOut() const;
};
