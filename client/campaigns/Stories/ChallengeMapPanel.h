#pragma once

#include "Dialog.h"
#include "Stories/ChallengeStageManager.h"

// The map of the heroes' stories (名将传). It shows the chapters along a road, and the buttons for the boxes that all
// chapters share.
class ChallengeMapPanel : public Dialog, public ChallengeStageObserver {
public:
    struct Args {
        bool lastchapter = false;  // also opens the chapter that the player opened last
        FIELDS(lastchapter);
    };
    explicit ChallengeMapPanel(Args args);
    void onChallengeState() override { refresh(); }

protected:
    void initNode() override;
    void onOpen() override;

private:
    void openChapter(int id);
    void refresh();
    void markNext(int chapterId);  // highlights the chapter and scrolls to it

    const Args m_args;
    Node* m_map = nullptr;
    int m_next = 0;  // the highlighted chapter; 0: none yet
};
