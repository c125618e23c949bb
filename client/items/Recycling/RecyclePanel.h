#pragma once

#include "Dialog.h"

// The recycling dialog (回收). It turns upgraded or superfluous items back into resources, with tabs for rebirth (重生)
// and for decomposing (分解).
class RecyclePanel : public Dialog {
public:
    enum Group {
        kReborn = 1,
        kSell = 2
    };
    struct Args {
        int groupIndx = kReborn;
        int selectSubIndex = 1;
        FIELDS(groupIndx, selectSubIndex);
    };
    explicit RecyclePanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/Reborn"; }

protected:
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override;
    void onAddTabNode(Node& node, const std::string& name) override;
    void onTabNodeSwitchOut(Node& node, const std::string& name) override;

private:
    void selectTab(int group, int sub);
    Args m_args;
    int m_group = 0, m_sub = 0;
    Node* m_page = nullptr;
};
