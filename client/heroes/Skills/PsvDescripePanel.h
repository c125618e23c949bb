#pragma once

#include "Dialog.h"

class HeroPsvSkill;
class PsvSkillSolt;

// A dialog with the description of a learned passive skill and the names of the heroes who have learned it. If it was
// opened from PsvLearnPanel, the player can also lock the skill here, so that learning doesn't replace it. This isn't
// possible while another skill of the hero is locked.
class PsvDescripePanel : public Dialog {
public:
    struct Args {
        int heroId = 0, solt = 0;
        bool learnMode = false;
        FIELDS(heroId, solt, learnMode);
    };
    explicit PsvDescripePanel(Args args) : m_args(args) {
        fileName = "MenuScene/NodeUI/PassiveDescribe";
        isQuickExit = true;
    }

protected:
    void initNode() override;

private:
    void showLearners(const HeroPsvSkill& skill);
    void askForLock(PsvSkillSolt& solt, const HeroPsvSkill& skill);
    Args m_args;
};
