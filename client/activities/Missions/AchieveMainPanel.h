#pragma once

#include "Dialog.h"

// The dialog of regular missions (任务). Its pages are quests (日常), vitality (活跃), political record (政绩) and
// crusade (讨伐). The last two can be locked while the lord's level is low.
class AchieveMainPanel : public Dialog {
public:
    struct Args {
        std::string tab = "weekly";  // or "daily", "box", "crusade"
        FIELDS(tab);
    };
    explicit AchieveMainPanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/TaskUI"; }

protected:
    void initNode() override;

private:
    const Args m_args;
};
