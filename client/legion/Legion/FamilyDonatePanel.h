#pragma once

#include "Legion/FamilyDialog.h"
#include "Player/GamePlayer.h"

// The dialog 祭祀: each member can donate three times a day. A donation adds to the legion's funds and to the member's
// contribution. The donations of all members together count towards reward boxes.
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
