#pragma once

#include "LineUp/EmbattleHeroPanel.h"

// The line-up of the challenge stages.
class ChallengeEmbattleHeroPanel : public EmbattleHeroPanel {
public:
    struct Args {
        int stageId = 1;
        FIELDS(stageId);
    };
    explicit ChallengeEmbattleHeroPanel(Args args) : EmbattleHeroPanel(Setup{.stageId = args.stageId}), m_args(args) {}

protected:
    LineUp getHeroSource() const override;
    void initBaseInfo() override;
    void gotoBattle(const LineUp& lineUp, bool isOnceKey) override;

private:
    const Args m_args;
};
