#pragma once

#include "WarWeek/WarPanel.h"

// The dialog of the emperor war (皇帝战). It shows the announcement, the teams and the winners.
class KingWarPanel : public WarPanel {
public:
    KingWarPanel() : WarPanel({.title = "KingWar_title", .signUp = "KingWar_forming"}) {}

    void onKingWarInfoReply() override { showStage(); }
    void onKingWarResultNotify() override { showStage(); }

protected:
    void initNode() override;
    const WarData& getData() const override;
    void request() override { EntrantManager::instance().onKingWarInfoRequest(); }
    void showStage() override;
};
