#pragma once

#include "Arena/ArenaManager.h"
#include "View.h"

// The name of the arena's first, over the arena on the map.
class TerrRollView : public View, public ArenaObserver {
public:
    void init() override;
    void onEnter() override;
    void onGetArenaPlayerInfo() override { refresh(); }

private:
    void refresh();
};
