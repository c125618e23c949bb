#pragma once

#include "WarWeek/WarPanel.h"

// The emperor war: from its announcement over teams that form to who has won.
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
