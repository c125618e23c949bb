#pragma once

#include "WarMap/WarCityView.h"

// A city on the map of the rescue war. Its menu has a button to scout the city. It can also have buttons to watch a
// fight and, in our own cities, to command the player's formations.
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
