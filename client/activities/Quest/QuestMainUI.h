#pragma once

#include "Dialog.h"

// All missions in one panel: the daily quests, the main line, vitality and merit.
class QuestMainUI : public Dialog {
public:
    struct Args {
        std::string tab = "daily";  // or main, weekly, gongxun
        FIELDS(tab);
    };
    explicit QuestMainUI(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/QuestMain"; }

protected:
    void initNode() override;

private:
    const Args m_args;
};
