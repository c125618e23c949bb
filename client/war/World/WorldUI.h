#pragma once

#include "Home/HomeUI.h"

// Base class for the overlays of the world map and of the war maps. They show the player's portrait, the chat, and a
// button that leads back to the home screen.
class WorldUI : public HomeUI {
public:
    void init() override;
    void onExit() override;

protected:
    void initDangerous() override {}
    void refreshMoney() override {}
    // Prepares the button for entering and leaving the voice room of a map.
    void initVoice(int64_t mapId);
    // Prevents taps on a panel from reaching the cities below.
    static void cover(Node& panel) { panel.setTouch({.isScale = false}); }
    void cover(std::initializer_list<const char*> panels);

private:
    bool m_isInVoiceRoom = false;
};
