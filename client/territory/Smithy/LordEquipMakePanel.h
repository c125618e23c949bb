#pragma once

#include "Dialog.h"
#include "Smithy/TerrBuildingTieJiangPu.h"

// The smithy's dialog, with a tab for each of its jobs.
class LordEquipMakePanel : public Dialog {
public:
    struct Args {
        int tab = LordEquipMakePanelTabName::kSkillCombine;  // to begin with
        FIELDS(tab);
    };
    explicit LordEquipMakePanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/BlackSmithShop"; }

protected:
    void initNode() override;
    std::shared_ptr<Node> createTabNode(const std::string& name) override;

private:
    const Args m_args;
};
