#pragma once

#include "Dialog.h"

class HeroPsvSkill;
class PsvSkillSolt;

// A learned passive skill, and who else has learned it. Where skills are learned, it can be locked here.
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
