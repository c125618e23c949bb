#pragma once

#include "WarMap/WarCityView.h"

// A city in the rescue war. From its menu the player sends troops, watches the fight for it and has it looked at.
class RescueEmperorCityView : public WarCityView {
public:
    explicit RescueEmperorCityView(int city) : WarCityView({GameMapType::kRescueMap, city}) {}
    void init() override;
    // Who stands there, as the player has just learnt.
    void showInvestigation();

protected:
    std::shared_ptr<Node> makeMenu() const override;
    LegionCity::Guard getShownTroops(const LegionCity& shown) const override;
};
