#pragma once

#include <functional>

#include "NodeUI.h"
#include "platform/Widgets.h"

class GameBeast;

// A beast, or what it is made of, in a list, with a button for what can be done.
class BeastRow : public NodeUI {
protected:
    BeastRow() { fileName = "MenuScene/NodeUI/MythicalAnimalsMeItem"; }
    void showBeast(const GameBeast& beast);
    void showPieces(int itemId, int64_t count, int needed);
    void showButton(const char* key, Button::Kind kind, std::function<void()> onTap);
};
