#pragma once

#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Rune/RuneManager.h"

class PsvSkillSolt;

// What a rune is and does, and what can be done with it. A tap beside it closes it.
class RuneSkillPanel : public Dialog, public RuneObserver, public DepotObserver {
public:
    struct Args {
        int64_t uid = 0;                 // a rune of the bag
        int heroId = 0, solt = 0;        // or the one in this slot
        std::function<void()> closeFun;  // the player goes on to his heroes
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
    const PsvSkillSolt* getSolt() const;  // null when the rune is in none
    void refresh();
    void resolve();
    Args m_args;
};
