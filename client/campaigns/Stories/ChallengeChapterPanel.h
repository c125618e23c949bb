#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Stories/ChallengeStageManager.h"
#include "shared/lord/PlayerAttr.h"

// A chapter of the heroes' stories (名将传): six stages about one hero. The dialog shows the rewards of the selected
// stage. Its buttons fight or sweep the stage and open the reward boxes of the chapter.
class ChallengeChapterPanel : public Dialog, public ChallengeStageObserver, public PlayerObserver {
public:
    struct Args {
        int chapterId = 1;
        FIELDS(chapterId);
    };
    explicit ChallengeChapterPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/TeamWarMapChapter"; }
    void onChallengeState() override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override {
        if (attrId == PlayerAttr::level) refresh();  // the level may be high enough now
    }

protected:
    void initNode() override;

private:
    const GameChallengeChapter& getChapter() const;
    const GameChallengeStage& getStage() const { return *getChapter().getStages().at(static_cast<size_t>(m_selected)); }
    void refresh();
    void select(int index);
    std::string getRefusal() const;  // why the selected stage can be neither fought nor swept, or ""
    void act();

    const Args m_args;
    int m_selected = 0;
};
