#include "Dialog.h"
#include "LordEquip/LordEquipManager.h"
#include "Serialize.h"
#include "UI/HelpTips.h"

// The lord's own equipment (宝甲). Its four pages are for wearing pieces, strengthening positions, setting inscriptions
// and advancing pieces.
class LordEquipPanel : public Dialog {
public:
    struct Args {
        int tabs = 1;  // the page that is shown first
        FIELDS(tabs);
    };
    explicit LordEquipPanel(Args args) : m_first(args.tabs) { fileName = "MenuScene/NodeUI/LordEquip"; }

protected:
    void initNode() override;

private:
    const int m_first;
};
REGISTER_DIALOG(LordEquipPanel, "Awake.LordEquipPanel");

void LordEquipPanel::initNode() {
    static const std::vector<std::string> pages{"Awake.LordEquipWearTab", "Awake.LordEquipStrengthenTab",
                                                "Awake.LordEquipInscriptionTab", "Awake.LordEquipUpTab"};
    m_tabNodeParent = &need("page");
    for (size_t i = 0; i < pages.size(); ++i)
        addTabButton(pages[i], need("tep" + std::to_string(i + 1)),
                     [this, &page = pages[i]] { return openTabNode(page) != nullptr; });
    selectTabButton(pages[static_cast<size_t>(std::clamp(m_first, 1, static_cast<int>(pages.size())) - 1)]);
    HelpTips::explainOnTap(need("wenhao"), Serialize::text("Awake_OverviewTab_6"));
    LordEquipManager::instance().onGetInforRequest();
}
