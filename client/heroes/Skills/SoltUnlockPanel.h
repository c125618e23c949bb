#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Player/GamePlayer.h"

class PsvSkillSolt;

// The dialog for opening a hero's slot for a passive skill or a rune. It shows the price.
class SoltUnlockPanel : public Dialog, public DepotObserver, public PlayerObserver {
public:
    struct Args {
        int heroId = 0, solt = 0;
        bool isRune = false;
        FIELDS(heroId, solt, isRune);
    };
    explicit SoltUnlockPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/PassvieUnlock"; }
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    void unlock();

    Args m_args;
    const PsvSkillSolt* m_solt = nullptr;
};
