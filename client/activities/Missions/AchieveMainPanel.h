#pragma once

#include "Dialog.h"

// What a lord does every day: quests, vitality, political record and the crusade, a page each. The last two open at a
// level.
class AchieveMainPanel : public Dialog {
public:
    struct Args {
        std::string tab = "weekly";  // or daily, box, crusade
        FIELDS(tab);
    };
    explicit AchieveMainPanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/TaskUI"; }

protected:
    void initNode() override;

private:
    const Args m_args;
};
