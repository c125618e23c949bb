#pragma once

class Node;

enum class KeeperState {
    kLocked,
    kNext,  // he is to be fought
    kBeaten
};

// Who keeps a floor of a tower: the layout "MenuScene/NodeUI/TowerKeeper". The beast over his door glares while he can
// be fought.
void showTowerKeeper(const Node& keeper, int heroId, KeeperState state, bool isChosen);
