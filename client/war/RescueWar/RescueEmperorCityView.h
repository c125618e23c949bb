#pragma once

#include "WarMap/WarCityView.h"

// A city on the map of the rescue war. Its menu has buttons for sending troops, watching the fight and scouting the
// city.
class RescueEmperorCityView : public WarCityView {
public:
    explicit RescueEmperorCityView(int city) : WarCityView({GameMapType::kRescueMap, city}) {}
    void init() override;
    // Shows the troops that the player has just scouted.
    void showInvestigation();

protected:
    std::shared_ptr<Node> makeMenu() const override;
    LegionCity::Guard getShownTroops(const LegionCity& shown) const override;
};
