#pragma once

#include "Home/HomeUI.h"

// Base of what lies over the maps of wars: of home's overlay the lord, the chat and the ways to some features, and the
// way back there. What the player has on such a map is the map's own.
class WorldUI : public HomeUI {
public:
    void init() override;
    void onExit() override;
    // Whether the screen is too narrow for everything in one line.
    static bool isNarrow();

protected:
    void initDangerous() override {}
    void refreshMoney() override {}
    // The button that leads into the voice room of a map, and out of it.
    void initVoice(int64_t mapId);
    // Panels keep taps from the cities below them.
    static void cover(Node& panel) { panel.setTouch({.isScale = false}); }
    void cover(std::initializer_list<const char*> panels);

private:
    bool m_isInVoiceRoom = false;
};
