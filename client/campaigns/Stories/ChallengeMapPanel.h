#pragma once

#include "Dialog.h"
#include "Stories/ChallengeStageManager.h"

// The land of the heroes' stories: the chapters that are open along their road, and the boxes for all of them.
class ChallengeMapPanel : public Dialog, public ChallengeStageObserver {
public:
    struct Args {
        bool lastchapter = false;  // the chapter where the player was opens at once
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
    void markNext(int chapterId);  // and brings it in sight

    const Args m_args;
    Node* m_map = nullptr;
    int m_next = 0;  // the chapter that is marked
};
