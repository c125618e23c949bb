/*
 * Declares a dialog that keeps just the map id from its arguments and closes when the player
 * touches the mask around it.
 */
#pragma once

#include "Match/MatchBattleEndPanel.h"

// Everybody who fought in a match.
class MatchInfomationPanel : public Dialog {
public:
    using Args = MatchBattleEndPanel::Args;
    explicit MatchInfomationPanel(Args args) : m_mapId(args.mapId) {
        fileName = "MenuScene/NodeUI/MatchingEndInformation";
    }

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override { close(); }

private:
    const int64_t m_mapId;
};
