#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Rune/RuneManager.h"

class PsvSkillSolt;

// The details of a rune (符石), with buttons for wearing, combining and recasting runes. A tap outside closes the
// dialog.
class RuneSkillPanel : public Dialog, public RuneObserver, public DepotObserver {
public:
    struct Args {
        int64_t uid = 0;                 // a rune in the bag
        int heroId = 0, solt = 0;        // or the rune in this slot of a hero
        std::function<void()> closeFun;  // called when the player opens the list of heroes from this dialog
        FIELDS(uid, heroId, solt);
    };
    explicit RuneSkillPanel(Args args) : m_args(std::move(args)) {
        fileName = "GameScene/NodeUI/HeroSkillRune";
        isQuickExit = true;
    }
    void onRuneSave(int64_t uid) override;
    void itemUpdate(const RewardList& gains) override;

protected:
    void initNode() override;

private:
    const PsvSkillSolt* getSolt() const;  // null for a rune in the bag
    void refresh();
    void resolve();
    Args m_args;
};
