#pragma once

#include "WarMap/MapCityView.h"
#include "WarMap/WarMap.h"

// A city on the map of a war. The view shows the owner, our legion's troops that defend the city, fights and
// protection. Subclasses add the menu and the parts that only one war has.
class WarCityView : public MapCityView {
public:
    struct Args {
        GameMapType map = GameMapType::kLegionMap;
        int city = 0;
    };
    explicit WarCityView(Args args) : MapCityView(args.city), m_map(args.map) {}
    void refresh() override;
    bool isOur() const override;

protected:
    GameMapType getMapType() const { return m_map; }
    const LegionCity* city() const;
    virtual LegionCity::Guard getShownTroops(const LegionCity& shown) const { return shown.getGuardCountAndHp(); }
    // The button opens this dialog while there is a fight in the city. Otherwise, it shows a tip.
    void opensFight(Node& button, const char* dialog) const;

private:
    const GameMapType m_map;
};
