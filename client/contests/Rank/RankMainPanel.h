#pragma once

#include "Dialog.h"

// The rankings of lords and legions (官职, 霸主, 等级, 军团), with one tab for each.
class RankMainPanel : public Dialog {
public:
    RankMainPanel() { fileName = "MenuScene/NodeUI/RankingListMain"; }
    void onExit() override;

protected:
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override;
};
