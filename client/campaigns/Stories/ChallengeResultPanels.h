#pragma once

#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"

// After a challenge the way leads back to its chapter.
class ChallengeVictoryPanel : public StageVictoryPanel {
public:
    explicit ChallengeVictoryPanel(Args args);
};

class ChallengeFailedPanel : public StageFailedPanel {
public:
    explicit ChallengeFailedPanel(Args args = {});
};
