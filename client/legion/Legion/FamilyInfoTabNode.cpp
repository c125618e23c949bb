/*
 * Shows the player's legion: a header with facts above the page of the selected tab. A tap on a
 * tab runs choose(), which refuses closed pages, opens the page, requests fresh data for it and
 * sets m_hasHeader. refresh() then fills the header from what the managers hold at that moment.
 * The observer callbacks lead to refresh() too, so replies can arrive in any order. The rank is
 * kept here in m_rank, because it comes with a ranking reply and not with the legion's data.
 */
#include "Legion/FamilyInfoTabNode.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Grades/FamilyRatingManager.h"
#include "Legion/FamilyAdminisPanel.h"
#include "Legion/FamilyCreatePanel.h"
#include "Legion/FamilyDonatePanel.h"
#include "LegionBoss/FamilyBossManager.h"
#include "Missions/VitalityManager.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Store/StoreManager.h"
#include "UI/HelpTips.h"
#include "UI/OnTop.h"
#include "Util/Text.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "shared/legion/RatingTables.h"

REGISTER_VIEW(FamilyInfoTabNode, "Family.FamilyInfoTabNode");

namespace {

using Build = FamilyBuildType;

const struct Tab {
    std::string name, page;
    bool hasHeader;
} kTabs[] = {{"member", "Family.MemberListNode", true},         {"build", "Family.FamilyBuildNode", false},
             {"shop", "Store.FamilyStoreNode", false},          {"active", "Family.FamilyTaskNode", false},
             {"junxian", "FamilyRating.FamilyGradeNode", true}, {"neiwu", "Family.FamilyAffairsNode", true},
             {"keji", "FamilyRating.FamilyScienceNode", true}};

// Returns the text key of the reason why a page can't be opened, or null if it can.
const char* whyClosed(const std::string& tab) {
    // The first matching line wins. A shop of level 0 gets "family_InfoTab_1" even if it isn't in
    // its normal state either. Tabs without a line here can be opened at any time.
    const FamilyBuildManager& buildings = FamilyBuildManager::instance();
    const FamilyBuilding& shop = buildings.getBuildByType(Build::kShangDian);
    if (tab == "shop" && shop.getLevel() == 0) return "family_InfoTab_1";
    if (tab == "shop" && !shop.isNormal()) return "family_BuildNode_1_c";
    if (tab == "keji" && buildings.getBuildingLevel(Build::kJunJiChu) == 0) return "family_InfoTab_1_a";
    return nullptr;
}

}  // namespace

void FamilyInfoTabNode::initNode() {
    // The callback holds a reference to the element of kTabs. This works because the table lives
    // as long as the program; a reference to a local copy would dangle by the time of the tap.
    for (const Tab& tab : kTabs) addTabButton(tab.name, need(tab.name), [this, &tab] { return choose(tab.name); });
    need("header.rename").onTap([] {
        g_scene->openDialog<FamilyCreatePanel>({.mode = FamilyCreatePanel::Mode::kRename});
    });
    need("header.describe").onTap([] {
        g_scene->openDialog<FamilyCreatePanel>({.mode = FamilyCreatePanel::Mode::kDescribe});
    });
    // The leader is looked up at each tap, because the legion or its leader can change while the
    // panel is open. Without a leader the tap does nothing.
    need("header.leader").onTap([] {
        const FamilyModel* family = FamilyManager::instance().getMyFamily();
        const FamilyMemberModel* leader = family ? family->getLeaderInfo() : nullptr;
        if (leader) g_scene->openDialog("RoleInfoPanel", {{"id", leader->getId()}});
    });
    need("header.manage").onTap([] { g_scene->openDialog<FamilyAdminisPanel>(); });
    need("header.donate").onTap([] { g_scene->openDialog<FamilyDonatePanel>(); });
    constexpr const char* kHelp[] = {"family_InfoTab_11", "family_InfoTab_12", "family_statue_help",
                                     "family_funds_help", "family_InfoTab_13"};
    // The nodes count from 1 and the array from 0: "header.fact1" explains kHelp[0] and
    // "header.fact5" explains kHelp[4]. A new fact needs both a node and an entry at the same
    // position.
    for (int i = 1; i <= static_cast<int>(std::size(kHelp)); ++i)
        HelpTips::explainOnTap(need("header.fact" + std::to_string(i)), Serialize::text(kHelp[i - 1]));
    // An unknown tab name is ignored here. The next check also catches a requested tab that didn't
    // get selected, such as the shop while its level is 0, so that the panel still opens with a
    // page.
    const bool isKnown = std::ranges::find(kTabs, m_args.tab, &Tab::name) != std::end(kTabs);
    if (isKnown) selectTabButton(m_args.tab);
    if (getCurSelectTab().empty()) selectTabButton("member");
}

void FamilyInfoTabNode::initListener() {
    observe(FamilyManager::instance());
    observe(FamilyBuildManager::instance());
    observe(RankManager::instance());
    FamilyRatingManager::instance().onGetRatingInfoRequest();
    constexpr float kMoment = 0.5f;
    // The conditions for the announcement are tested when the timer fires, not now. A dialog that
    // opens within this half second therefore still prevents it.
    setTimer(kMoment, [this] { announceBoss(); }, "boss");
    refresh();
}

// Announces a legion boss who comes later today, unless the player has switched these announcements off or has opened
// another dialog.
void FamilyInfoTabNode::announceBoss() {
    const FamilyBossManager& bosses = FamilyBossManager::instance();
    const FamilyBossChapter* chapter = bosses.getChapterWillOpenTaday();
    if (!isShown() || !chapter || bosses.getChapterHasOpenTaday() || bosses.getTipState() || !isOnTop(*this)) return;
    g_scene->openDialog("Family.FamilyBossComePanel", {{"chapterId", chapter->getId()}});
}

void FamilyInfoTabNode::onExit() {
    NodeUI::onExit();
    RankManager::instance().clearInfo();
}

void FamilyInfoTabNode::onGetRankInfo(const RankBoard& board) {
    // Other rankings arrive through the same callback, so they are filtered out. If selfRank is 0,
    // m_rank stays 0 and the next tab with a header asks again.
    if (board.type != RankType::Family || board.isAll) return;
    m_rank = board.selfRank;
    refresh();
}

bool FamilyInfoTabNode::choose(const std::string& name) {
    if (const char* reason = whyClosed(name)) {
        g_scene->showTipByKey(reason);
        return false;
    }
    if (name == "shop") Files::saveRecord(kFamilyShopVisitFile, {{"time", serverTime()}});
    // The result is used without a check for the end of the table, so name must be in kTabs. The
    // callbacks from initNode() pass names from that table.
    const Tab& tab = *std::ranges::find(kTabs, name, &Tab::name);
    // This has to run before openTabNode(): an existing page means that the shop was opened
    // earlier and its stores may have expired. After opening, the page would exist on the first
    // visit too.
    if (getTabNode(tab.page) && name == "shop") StoreManager::instance().refreshExpiredFamilyStores();
    if (!openTabNode(tab.page)) return false;
    FamilyManager::instance().onGetMyFamilyInfoRequest();
    // If a link in this panel opens the panel again, the old one closes later and clears the rankings. So the legion's
    // rank is requested here and not only when the panel opens.
    if (tab.hasHeader && m_rank == 0) RankManager::instance().onGetRankInfoRequest(RankType::Family, false);
    if (name == "member" || name == "build") FamilyBuildManager::instance().onGetFamilyBuildInfoRequest();
    if (name == "junxian") FamilyRatingManager::instance().onGetRatingInfoRequest();
    if (name == "active") VitalityManager::instance().onGetFamilyTaskInfoRequest();
    // Set only after the page has opened, so that a failed attempt leaves the header as the
    // current page needs it. It must precede refresh(), which derives the header's visibility from
    // it.
    m_hasHeader = tab.hasHeader;
    refresh();
    return true;
}

void FamilyInfoTabNode::refresh() {
    const FamilyModel* family = FamilyManager::instance().getMyFamily();
    Node& header = need("header");
    // Without a legion the header is hidden and keeps its old texts, since everything below reads
    // from the family.
    header.setVisible(family && m_hasHeader);
    if (!family) return;
    const auto show = [&](const char* name, const std::string& text) { header.need<Label>(name).setString(text); };
    const FamilyBuildManager& buildings = FamilyBuildManager::instance();
    const FamilyMemberModel* leader = family->getLeaderInfo();
    const LegionRankScoreConfig& grade = family->getRatingData().getRankScoreModel().getConfig();
    header.need<Sprite>("emblem").setTexture(
        pictureOf(grade.icon, Theme::entryButton(Theme::Tile::Activity, grade.character(), 42)));
    show("name", family->getName());
    const FamilyManager& manager = FamilyManager::instance();
    header.need("rename").setVisible(manager.checkMySelfTitlePower(FamilyPower::kRename));
    header.need("describe").setVisible(manager.checkMySelfTitlePower(FamilyPower::kChangeDesc));
    // The level is read from the council hall, which has the same level as the legion. So it
    // changes with the buildings' data and not with the legion's.
    show("level", "Lv." + std::to_string(buildings.getBuildingLevel(Build::kYiShiTing)));
    show("leader", leader ? leader->getName() : "");
    show("members", family->getMemberPeple());
    show("rank", m_rank > 0 ? std::to_string(m_rank) : Serialize::text("family_noRank"));
    show("fact1.value", Text::formatCount(family->getAllPower()));
    show("fact2.value", Text::formatCount(family->getScore()));
    show("fact3.value", std::to_string(family->getLoong()));
    show("fact4.value", Text::formatCount(family->getFunds()));
    const bool isNormal = buildings.isInNormalState();
    show("fact5.value", Serialize::text(isNormal ? "family_DonatePanel_1" : "family_InfoTab_maintain"));
    header.need<Label>("fact5.value").setColorId(isNormal ? "G2" : "R0");
    show("notice", family->getDescription());
}
