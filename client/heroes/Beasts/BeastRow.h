#pragma once

#include <functional>

#include "NodeUI.h"
#include "platform/Widgets.h"

class GameBeast;

// A row in a list of mythical beasts (神兽). It shows a beast, or the fragments of one, and a button.
class BeastRow : public NodeUI {
protected:
    BeastRow() { fileName = "MenuScene/NodeUI/MythicalAnimalsMeItem"; }
    void showBeast(const GameBeast& beast);
    void showPieces(int itemId, int64_t count, int needed);
    void showButton(const char* key, Button::Kind kind, std::function<void()> onTap);
};
