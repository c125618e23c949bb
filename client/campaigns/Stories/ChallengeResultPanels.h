#pragma once

#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"

// The result dialogs of the heroes' stories (名将传). They lead back to the chapter.
class ChallengeVictoryPanel : public StageVictoryPanel {
public:
    explicit ChallengeVictoryPanel(Args args);
};

class ChallengeFailedPanel : public StageFailedPanel {
public:
    explicit ChallengeFailedPanel(Args args = {});
};
