#pragma once

#include "NodeUI.h"
#include "Rank/RankManager.h"

class RankOfficeItemView;

// One tab of RankMainPanel: a ranking of all servers or of the player's server. More rows are loaded when the player
// scrolls. His own row, or that of his legion, is shown below the list.
class RankBaseUI : public NodeUI, public RankObserver {
public:
    explicit RankBaseUI(RankType type);
    void onEnter() override;

    void onGetRankInfo(const RankBoard& board) override;

protected:
    void initNode() override;

private:
    const RankBoard& board() const { return RankManager::instance().getBoard(m_type, m_isAll); }
    void choose(bool isAll);
    void refresh();

    const RankType m_type;
    bool m_isAll = true;
    RankOfficeItemView* m_mine = nullptr;
};
