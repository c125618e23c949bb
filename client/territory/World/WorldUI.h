#pragma once

#include "Home/HomeUI.h"

// Base of what lies over the maps of wars: of home's overlay the lord, the chat and the ways to some features, and the
// way back there. What the player has on such a map is the map's own.
class WorldUI : public HomeUI {
public:
    void init() override;

protected:
    void initDangerous() override {}
    void refreshMoney() override {}
    // Whether the screen is too narrow for everything in one line.
    static bool isNarrow();
};
