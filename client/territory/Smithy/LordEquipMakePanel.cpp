/*
 * Builds the two tabs of the smithy's dialog. A tab's name is its number as text, and this name
 * finds the button, selects the tab and decides which registered view createTabNode() creates.
 */
#include "Smithy/LordEquipMakePanel.h"

#include "Serialize.h"
#include "UI/HelpTips.h"

REGISTER_DIALOG(LordEquipMakePanel, "Awake.LordEquipMakePanel");

void LordEquipMakePanel::initNode() {
    m_tabNodeParent = &need("page");
    for (const int tab : {LordEquipMakePanelTabName::kSkillCombine, LordEquipMakePanelTabName::kMingWenMake}) {
        const std::string name = std::to_string(tab);
        addTabButton(name, need("tep" + name), [this, name] { return openTabNode(name) != nullptr; });
    }
    selectTabButton(std::to_string(m_args.tab));
    need("help").onTap([this] {
        // Read at the time of the tap, so the help text fits the tab that is open then.
        const bool isFusion = getCurSelectTab() == std::to_string(LordEquipMakePanelTabName::kSkillCombine);
        openDialog<HelpTips>({.text = Serialize::text(isFusion ? "black_smith_help" : "inscript_smith_help"),
                              .node = need("help").weak_from_this()});
    });
    // Requests the current data of the smithy, such as the fortune.
    TerrBuildingTieJiangPu::get().onGetPloyInfoRequest();
}

// Any name other than that of the fusion tab gives the page for inscriptions.
std::shared_ptr<Node> LordEquipMakePanel::createTabNode(const std::string& name) {
    const bool isFusion = name == std::to_string(LordEquipMakePanelTabName::kSkillCombine);
    return Dialog::createTabNode(isFusion ? "Territory.TerrBlackSmithPanel" : "Awake.LordEquipMakeNode");
}
