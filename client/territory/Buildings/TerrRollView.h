#pragma once

#include "Arena/ArenaManager.h"
#include "View.h"

// Shows the name of the lord with rank 1 in the arena, above its building on the map.
class TerrRollView : public View, public ArenaObserver {
public:
    void init() override;
    void onEnter() override;
    void onGetArenaPlayerInfo() override { refresh(); }

private:
    void refresh();
};
