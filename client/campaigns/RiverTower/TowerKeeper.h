#pragma once

class Node;

enum class KeeperState {
    kLocked,
    kNext,
    kBeaten
};

// Shows the hero who guards a floor of the river tower or the war tower. `keeper` must have the layout
// "MenuScene/NodeUI/TowerKeeper".
void showTowerKeeper(const Node& keeper, int heroId, KeeperState state, bool isChosen);
