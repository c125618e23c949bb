#pragma once

#include <memory>
#include <vector>

#include "Dialog.h"
#include "Match/MatchManager.h"

// The matches that the player has fought, and who fought with him.
class BattleListPanel : public Dialog, public MatchObserver {
public:
    BattleListPanel() {
        fileName = "MenuScene/NodeUI/WarBattlefieldNew";
        isQuickExit = true;
    }

    void onGetBattleList() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void choose(int64_t mapId);
    void mark(int64_t playerId);  // 0: the first, who is the player himself

    std::vector<std::shared_ptr<const msg::msgmapresult>> m_battles;  // the latest first
    int64_t m_chosen = 0;                                             // by its map
};
