#pragma once

#include "WarMap/MapCityView.h"
#include "WarMap/WarMap.h"

// A city on the map of a war: whose it is, who guards it, whether it fights or is protected. Each war adds what only
// its cities have, and the menu.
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
    // A button of its menu that shows the fight for it in this dialog, while there is one.
    void opensFight(Node& button, const char* dialog) const;

private:
    const GameMapType m_map;
};
