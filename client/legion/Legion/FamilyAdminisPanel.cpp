/*
 * Manages the membership of a legion: answering applicants, calling for new ones, succeeding the
 * leader, dissolving and leaving. choose switches the page and then calls onMyFamilyChange, which
 * leads to refresh if there is a legion. refresh sets the controls of all pages at once, by the
 * player's powers and the leader's absence. The requests go to FamilyManager, except the call for
 * members, which goes out through the chat. Dissolving and leaving first pass through a question
 * in askToLeave.
 */
#include "Legion/FamilyAdminisPanel.h"

#include <algorithm>

#include "Chat/ChatManager.h"
#include "Grades/FamilyRatingManager.h"
#include "Legion/FamilyJoinRequestPanel.h"
#include "Match/MatchTier.h"
#include "Player/GamePlayer.h"
#include "Questions/ChallengeConfirmPanel.h"
#include "UI/RankPageListLayer.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"

REGISTER_DIALOG(FamilyAdminisPanel, "Family.FamilyAdminisPanel");

namespace {

// The order ties the pages to the tabs: tep1 shows "apply" and tep5 shows "quit". A new page needs
// its tab in the same place.
constexpr const char* kPages[] = {"apply", "call", "inherit", "dissolution", "quit"};

// True if the player may become the leader, because the leader has been away for too long or there is none.
bool maySucceed(const FamilyModel& family) {
    const FamilyMemberModel *self = family.getSelfMemberInfo(), *leader = family.getLeaderInfo();
    if (!leader) return true;
    // The leader can't succeed himself, and nobody can replace a leader who is online.
    if (leader == self || leader->isOnline()) return false;
    // A last time of 0 counts as a long absence, so any other member may take over.
    if (leader->getLastOnlineTime() == 0) return true;
    const int64_t away = serverTime() - leader->getLastOnlineTime();
    // There are two limits. Beyond kFamilyHeadOfflineTime2 any member may succeed; beyond
    // kFamilyHeadOfflineTime alone he needs the power kInherit. If the limits were 7 and 3 days,
    // an absence of 5 days would be enough only for members with that power.
    if (away > kFamilyHeadOfflineTime2) return true;
    return away > kFamilyHeadOfflineTime && FamilyManager::instance().checkMySelfTitlePower(FamilyPower::kInherit);
}

}  // namespace

void FamilyApplyItemView::initNode() {
    FamilyManager& manager = FamilyManager::instance();
    // The handlers read m_id at the tap, not now, so they act on the applicant whom setModel has
    // put into the row last.
    need("name").onTap([this] { g_scene->openDialog("Player.RoleInfoPanel", {{"id", m_id}}); });
    onDecision(need("accept"), [this, &manager] { manager.onApplyApprovalRequest(m_id, true); });
    onDecision(need("refuse"), [this, &manager] { manager.onApplyApprovalRequest(m_id, false); });
}

void FamilyApplyItemView::setModel(const FamilyMemberModel& applicant) {
    m_id = applicant.getId();
    need<Label>("name.text").setString(applicant.getName());
    need<Label>("level").setString("Lv." + std::to_string(applicant.getLevel()));
    MatchTier::show(*this, applicant.getRankLv());
}

void FamilyAdminisPanel::initNode() {
    need("apply.request").onTap([] { g_scene->openDialog<FamilyJoinRequestPanel>(); });
    need("call.request").onTap([this] { callForMembers(); });
    need("inherit.request").onTap([this] {
        // Set before onMyFamilyChange, so that the refresh replaces the button with the note that
        // the request is sent. The flag belongs to this dialog and is false again when a new one
        // opens.
        m_hasAskedToSucceed = true;
        FamilyManager::instance().onGetSendInheritRequest();
        onMyFamilyChange();
    });
    need("dissolution.request").onTap([this] { askToLeave(true); });
    need("quit.request").onTap([this] { askToLeave(false); });
    for (int tab = 1; tab <= static_cast<int>(std::size(kPages)); ++tab) {
        const std::string name = "tep" + std::to_string(tab);
        addTabButton(name, need(name), [this, tab] { return choose(tab); });
    }
    // Comes after the loop, because a tab must be added before it can be selected.
    selectTabButton("tep1");
    FamilyManager::instance().onGetMyFamilyInfoRequest();
}

bool FamilyAdminisPanel::choose(int tab) {
    m_tab = tab;
    for (int page = 1; page <= static_cast<int>(std::size(kPages)); ++page)
        need(kPages[page - 1]).setVisible(page == tab);
    onMyFamilyChange();
    return true;
}

void FamilyAdminisPanel::refresh(const FamilyModel& family) {
    const FamilyManager& manager = FamilyManager::instance();
    showRows<FamilyApplyItemView>(need("apply.tray.list"), family.getAllRequestInfo());
    const bool mayDismiss = manager.checkMySelfTitlePower(FamilyPower::kDismiss);
    // The power to dissolve the legion includes calling for members, even without kAgreeApplying.
    const bool mayCall = mayDismiss || manager.checkMySelfTitlePower(FamilyPower::kAgreeApplying);
    need("apply.request").setVisible(mayCall);
    need("call.request").setVisible(mayCall);
    need("call.why").setVisible(!mayCall);
    need("dissolution.request").setVisible(mayDismiss);
    // Of the reason, the button and the note "sent", exactly one is visible: the reason if the
    // player can't succeed, otherwise the button until he has asked and the note afterwards.
    const bool canSucceed = maySucceed(family);
    need("inherit.why").setVisible(!canSucceed);
    need("dissolution.why").setVisible(!mayDismiss);
    need("inherit.request").setVisible(canSucceed && !m_hasAskedToSucceed);
    need("inherit.sent").setVisible(canSucceed && m_hasAskedToSucceed);
    refreshCall();
}

void FamilyAdminisPanel::refreshCall() {
    showPause("call.request", FamilyManager::instance().callPause, "family_InfoTab_6_c", "family_InfoTab_10");
}

void FamilyAdminisPanel::callForMembers() {
    FamilyManager& manager = FamilyManager::instance();
    // The button only looks disabled during the pause, so the pause is checked here too.
    if (manager.callPause.getLeft() > 0) return;
    ChatManager::instance().onApplyJoinGroupRequest(manager.getMyFamilyId(), manager.getMyFamilyName());
    // The pause must begin before refreshCall, which reads it to start the countdown on the
    // button. It lives in the manager, so it goes on when the dialog is closed.
    manager.callPause.begin();
    refreshCall();
}

void FamilyAdminisPanel::askToLeave(bool dissolves) {
    FamilyManager& manager = FamilyManager::instance();
    const bool isLeader = manager.getMySelfTitle() == FamilyTitle::kMengZhu;
    std::string question = Serialize::text(dissolves ? "family_InfoTab_5" : "family_InfoTab_4");
    const GameScienceData* sciences = FamilyRatingManager::instance().getScienceData();
    // Without science data the warning is left out. One attribute above 0 in any of the tabs is
    // enough to add it.
    const bool givesStrength = sciences && std::ranges::any_of(kFamilyScienceTabs, [sciences](FamilyScienceTab troops) {
                                   return std::ranges::any_of(sciences->getScienceAttr(troops),
                                                              [](const auto& attr) { return attr.second > 0; });
                               });
    if (givesStrength) question += "\n" + Serialize::text("family_losesSciences");
    const FamilyModel* family = manager.getMyFamily();
    const bool isAlone = family && family->getMemberList().size() == 1;
    // Only a leader who leaves without dissolving gets this line: as the last member he is told
    // one thing, otherwise another about his successor. If the legion's data is absent, he doesn't
    // count as alone.
    if (isLeader && !dissolves)
        question += "\n" + Serialize::text(isAlone ? "family_endsWithLast" : "family_successorFollows");
    openDialog<ChallengeConfirmPanel>({
        .simple = question,
        .okHandler =
            [&manager, dissolves] {
                // Leaving has no request of its own here: it is sent as the removal of the
                // player's own id.
                if (dissolves)
                    manager.onMengZhuQuitRequest();
                else
                    manager.onMemberKickOffRequest(GamePlayer::instance().getPlayerID());
            },
    });
}
