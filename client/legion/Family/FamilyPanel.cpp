/*
 * Shows the page that fits the player: the tabs of his legion, or a list of legions while he has
 * none. The page is built anew when his membership changes. The tab named in the arguments counts
 * for the first page alone.
 */
#include "Family/FamilyPanel.h"

#include <nlohmann/json.hpp>

#include "Family/FamilyInfoTabNode.h"
#include "Family/FamilyListTabNode.h"
#include "Serialize.h"
#include "Util/Record.h"

REGISTER_DIALOG(FamilyPanel, "Family.FamilyPanel");
REGISTER_DIALOG(FamilyFirstJoinPanel, "Family.FamilyFirstJoinPanel");

void from_json(const nlohmann::json& json, FamilyPanel::Args& args) { args.tab = Record::textOr(json, "tab"); }

void FamilyPanel::initNode() {
    m_place = &need("page");
    m_place->setName("");  // paths lead from the dialog to what is on the page
    showPage(m_args.tab);
}

void FamilyPanel::onEnter() {
    Dialog::onEnter();
    observe(FamilyManager::instance());
    if (!FamilyManager::instance().wasInFamily()) openDialog<FamilyFirstJoinPanel>();
}

void FamilyPanel::showPage(const std::string& tab) {
    m_place->removeAllChildren();
    std::shared_ptr<Node> page;
    if (FamilyManager::instance().hasFamily())
        page = createWith<FamilyInfoTabNode>({.tab = tab});
    else
        page = create<FamilyListTabNode>();
    page->setName("");
    m_place->addChild(page);
    page->setPlacement({});
}

void FamilyPanel::onGetFamilyInfoChange(bool hasFamily) {
    if (hasFamily) {
        // The notice is absent if it was closed before or was not opened at all, so null is an
        // ordinary case here.
        if (auto* notice = getDialog<FamilyFirstJoinPanel>()) notice->close();
        g_scene->showTips(Serialize::text("family_Panel_1"));
    }
    showPage({});
}
