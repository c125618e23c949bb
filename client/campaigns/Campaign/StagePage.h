#pragma once

#include <functional>

#include "Campaign/GameStage.h"
#include "platform/Node.h"

// A chapter on the map of the campaign: its stages along a road, and its star boxes. Stages that the player has won are
// green cities, and locked stages are grey. The next stage is a larger, red city if it is unlocked.
class StagePage : public Node {
public:
    struct Info {
        int chapterId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        std::function<void(const GameStage&)> onStage;  // called after a tap on an unlocked stage
        std::function<void(int level)> onBox;
    };
    explicit StagePage(Info info);
    void build();  // creates the content; called when this page or a page beside it is shown
    void refresh();

private:
    void refreshStage(Node& node, const GameStage& stage, bool isNext);
    void refreshBoxes(const GameChapter& chapter);

    const Info m_info;
    bool m_isBuilt = false;
};
