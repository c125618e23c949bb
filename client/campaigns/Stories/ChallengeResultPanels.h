#pragma once

#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"

// After a challenge the way leads back to its chapter.
class ChallengeVictoryPanel : public StageVictoryPanel {
public:
    using StageVictoryPanel::StageVictoryPanel;

protected:
    void leave() override;
};

class ChallengeFailedPanel : public StageFailedPanel {
public:
    using StageFailedPanel::StageFailedPanel;

protected:
    void leave() override;
};
