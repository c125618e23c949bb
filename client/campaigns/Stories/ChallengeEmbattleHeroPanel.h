/*
 * Fills in the hooks of the formation dialog, so that the line-up held by the stage manager is
 * edited and then used to fight the stage in the args.
 */
#pragma once

#include "LineUp/FormationPanel.h"

// The line-up dialog of the heroes' stories (名将传).
class ChallengeEmbattleHeroPanel : public FormationPanel {
public:
    struct Args {
        int stageId = 1;
        FIELDS(stageId);
    };
    explicit ChallengeEmbattleHeroPanel(Args args) : m_args(args) {}

protected:
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    void onChange() override;
    std::string getRefusal() const override;
    void onConfirm() override;

private:
    const Args m_args;
};
