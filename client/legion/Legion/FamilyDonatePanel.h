#pragma once

#include "Legion/FamilyDialog.h"
#include "Player/GamePlayer.h"

// Sacrifices: a few a day, each for the legion's funds and one's own contribution. Together they open boxes for all.
class FamilyDonatePanel : public FamilyDialog, public PlayerObserver {
public:
    FamilyDonatePanel() { fileName = "MenuScene/NodeUI/FamilyDonate"; }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { onMyFamilyChange(); }

protected:
    void initNode() override;
    void initListener() override {
        observe(GamePlayer::instance());
        FamilyDialog::initListener();
    }
    void refresh(const FamilyModel& family) override;

private:
    void openBox(int index);
};
