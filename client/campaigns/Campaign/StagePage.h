#pragma once

#include <functional>

#include "Campaign/GameStage.h"
#include "platform/Node.h"

// A chapter on the campaign's map: its stages along their road, and its star boxes. The cities of what is won are jade,
// the next one is larger and cinnabar.
class StagePage : public Node {
public:
    struct Info {
        int chapterId = 1;
        GameStageManagerStageType type = GameStageManagerStageType::kCopyStage;
        std::function<void(const GameStage&)> onStage;  // one that is open
        std::function<void(int level)> onBox;
    };
    explicit StagePage(Info info);
    void build();  // when it is first looked at
    void refresh();

private:
    void refreshStage(Node& node, const GameStage& stage, bool isNext);
    void refreshBoxes(const GameChapter& chapter);

    const Info m_info;
    bool m_isBuilt = false;
};
