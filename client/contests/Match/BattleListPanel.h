#pragma once

#include <memory>
#include <vector>

#include "Dialog.h"
#include "Match/MatchManager.h"

// The reports of the player's matches (战报), with all lords who took part.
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
    void mark(int64_t playerId);  // 0: the first row, which is the player's own

    std::vector<std::shared_ptr<const msg::msgmapresult>> m_battles;  // latest first
    int64_t m_chosen = 0;                                             // map id of the selected match
};
