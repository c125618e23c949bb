#pragma once

#include <functional>

#include "Campaign/GameStage.h"
#include "platform/Node.h"

// A chapter on the map of the campaign: its stages along a road, and its star boxes. Stages that the player has won are
// green cities. The next stage is a larger, red city.
class StagePage : public Node {
public:
    struct Info {
        int chapterId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        std::function<void(const GameStage&)> onStage;  // called after a tap on an unlocked stage
        std::function<void(int level)> onBox;
    };
    explicit StagePage(Info info);
    void build();  // creates the content; called shortly before the page becomes visible
    void refresh();

private:
    void refreshStage(Node& node, const GameStage& stage, bool isNext);
    void refreshBoxes(const GameChapter& chapter);

    const Info m_info;
    bool m_isBuilt = false;
};
