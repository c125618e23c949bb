/*
 * Puts a single page into the dialog: the player's own legion if he has one, otherwise the list of
 * legions. initNode builds the first page, and onGetFamilyInfoChange swaps it later.
 */
#include "Legion/FamilyPanel.h"

#include "Legion/FamilyInfoTabNode.h"
#include "Legion/FamilyListTabNode.h"
#include "Serialize.h"

REGISTER_DIALOG(FamilyPanel, "Family.FamilyPanel");
REGISTER_DIALOG(FamilyFirstJoinPanel, "Family.FamilyFirstJoinPanel");

void FamilyPanel::initNode() {
    m_place = &need("page");
    m_place->setName("");  // without a name, this node isn't part of the paths of its children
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
    // The red dots find their nodes by short paths such as FamilyPanel.header.manage, which have
    // no part for this page.
    page->setName("");
    m_place->addChild(page);
    page->setPlacement({});
}

void FamilyPanel::onGetFamilyInfoChange(bool hasFamily) {
    if (hasFamily) {
        if (auto* notice = getDialog<FamilyFirstJoinPanel>()) notice->close();
        g_scene->showTipByKey("family_Panel_1");
    }
    // The tab in m_args applies to the first page only.
    showPage({});
}
