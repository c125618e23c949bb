#pragma once

#include "Dialog.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

// The smithy's dialog (铁匠铺), with one tab for fusing skill books and one for making inscriptions.
class LordEquipMakePanel : public Dialog {
public:
    struct Args {
        int tab = LordEquipMakePanelTabName::kSkillCombine;  // the tab that is shown first
        FIELDS(tab);
    };
    explicit LordEquipMakePanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/BlackSmithShop"; }

protected:
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override;

private:
    const Args m_args;
};
