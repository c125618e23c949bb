#pragma once

#include "Dialog.h"

// The boards of the best lords and legions, a tab each.
class RankMainPanel : public Dialog {
public:
    RankMainPanel() { fileName = "MenuScene/NodeUI/RankingListMain"; }
    void onExit() override;

protected:
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override;
};
