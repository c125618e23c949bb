#pragma once

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Player/PlayerAttr.h"
#include "Stories/ChallengeStageManager.h"

// A hero's story in six scenes: the chosen one's goods, the chapter's boxes, and the next step.
class ChallengeChapterPanel : public Dialog, public ChallengeStageObserver, public PlayerObserver {
public:
    struct Args {
        int chapterId = 1;
        FIELDS(chapterId);
    };
    explicit ChallengeChapterPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/TeamWarMapChapter"; }
    void onChallengeState() override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr attrId, int64_t, int64_t) override {
        if (attrId == PlayerAttr::level) refresh();  // the lord may be let in now
    }

protected:
    void initNode() override;

private:
    const GameChallengeChapter& getChapter() const;
    const GameChallengeStage& getStage() const { return *getChapter().getStages().at(static_cast<size_t>(m_selected)); }
    void refresh();
    void select(int index);
    std::string getRefusal() const;  // why the chosen scene can be neither fought nor swept
    void act();

    const Args m_args;
    int m_selected = 0;
};
