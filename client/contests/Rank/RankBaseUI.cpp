/*
 * Shows one ranking as a scrolling list, with the player's or his legion's row below it. choose()
 * sets which servers are shown, asks the manager for a first page if its board has no rows, and
 * draws what is there. The reply comes back through onGetRankInfo(), which draws again. The rows
 * stay in the manager's board; this class keeps only the choice that selects the board.
 */
#include "Rank/RankBaseUI.h"

#include "Dialog.h"
#include "Legion/FamilyManager.h"
#include "Rank/RankItemViews.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

RankBaseUI::RankBaseUI(RankType type) : m_type(type) {
    fileName = type == RankType::Family ? "MenuScene/NodeUI/RankingListFamilyBg" : "MenuScene/NodeUI/RankingListMainBg";
}

void RankBaseUI::initNode() {
    m_mine = &static_cast<RankOfficeItemView&>(need("own").add<Node>(createRankItem(m_type)));
    m_mine->setPlacement({});
    // A layout with a "help" node has no server tabs: it shows all servers and returns before the
    // tabs are looked up.
    if (Node* help = find("help")) {
        HelpTips::explainOnTap(*help, Serialize::text("rank_family_help_tips"));
        return choose(true);
    }
    need<Label>("tray.text3").setString(Serialize::text("Rank_info" + std::to_string(static_cast<int>(m_type))));
    const auto addTab = [this](const std::string& tab, bool isAll) {
        addTabButton(tab, need(tab), [this, isAll] {
            choose(isAll);
            return true;
        });
    };
    addTab("server1", true);
    addTab("server2", false);
    selectTabButton("server1");
}

void RankBaseUI::onEnter() {
    NodeUI::onEnter();
    observe(RankManager::instance());
}

void RankBaseUI::choose(bool isAll) {
    m_isAll = isAll;
    if (board().rows.empty()) RankManager::instance().onGetRankInfoRequest(m_type, m_isAll);
    need<ScrollView>("tray.scrollView").scrollToTop();
    refresh();
}

void RankBaseUI::onGetRankInfo(const RankBoard& told) {
    // The manager reports replies for other boards here too, so only the one on view causes a
    // redraw.
    if (told.type == m_type && told.isAll == m_isAll) refresh();
}

void RankBaseUI::refresh() {
    const RankBoard& shown = board();
    showRows(need("tray.scrollView"), shown.rows, [type = m_type] { return createRankItem(type); }).onEnd([this] {
        RankManager::instance().onGetRankInfoRequest(m_type, m_isAll);
    });
    const bool hasOwn = m_type != RankType::Family || FamilyManager::instance().hasFamily();
    need("own").setVisible(hasOwn);
    if (Node* none = find("weishangbang")) none->setVisible(!hasOwn);
    // Until the server's row has come, the row is built from local data.
    if (hasOwn) m_mine->showMine(shown.selfRow ? *shown.selfRow : ownRankRecord(m_type), shown.selfRank);
}
