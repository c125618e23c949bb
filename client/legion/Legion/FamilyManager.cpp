/*
 * Keeps the client's copy of the player's legion and the list of legions to join, sends requests
 * to the server and applies its replies and pushes. setFamily() switches to another legion or to
 * none, and load() fetches the complete data. Replies to single actions edit the copy through
 * changeFamily(), which also informs the observers; where a reply doesn't say enough, load()
 * follows. Between joining and the first data, the id is known but m_family is still empty, so
 * code that uses it must check it.
 */
#include "Legion/FamilyManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Legion/FamilyInvitePopPanel.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "Metadatas/ArgConfig.h"
#include "Missions/VitalityManager.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/GamePlayer.h"
#include "Player/InitData.h"
#include "Player/PlayerFile.h"
#include "Recharge/SystemManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "platform/Label.h"
#include "proto/Chat.pb.h"
#include "proto/Group.pb.h"
#include "proto/Group1.pb.h"
#include "shared/social/ChatTypes.h"

namespace {

constexpr int kPage = 20;  // legions per request
// These values are used both in the request and in its reply. A refusal is 2, not 0.
constexpr int kAccepted = 1, kRefused = 2;
// Error code: the legion, lord or request doesn't exist; or no legion accepts the player at once.
constexpr int kGone = 1;
constexpr PlayerFile kRecordFile{"FamilyInfoRecord"};
constexpr const char* kWasMember = "wasMember";

}  // namespace

FamilyManager::FamilyManager() {
    listen(init_role_info, [this] {
        // If m_isLoading stayed true, load() would only note a further request and wait for a
        // reply that never comes.
        m_isLoading = m_loadsAgain = m_isQuitting = false;  // requests of an earlier connection get no reply
        Socket::instance().send(msg::msgc12109());
    });
    listen(init_data_finish, &FamilyManager::onGetMyFamilyInfoRequest);
    listen(day_passed_delay_31s, [this] {
        if (!hasFamily()) return;
        // load() and not onGetMyFamilyInfoRequest(): a request that is already running could still
        // bring yesterday's donations.
        load();
        VitalityManager::instance().onGetFamilyTaskInfoRequest();
    });
    listen(&FamilyManager::onChat);
    listen(&FamilyManager::onGetFamilyInfoChangeNotify);
    listen(&FamilyManager::onGetMyFamilyInfoReply);
    listen(&FamilyManager::onMemberChangeNotify);

    // The handlers passed to listenReply() contain no test for errors. Those that treat an error
    // code in their own way, or have to reset a flag even after a failure, are registered with
    // listen() and test the code themselves.
    listenReply(&FamilyManager::onGetAllFamilyInfoReply);
    // The reply to founding a legion sets no data here. The new id arrives with the push or with
    // the legion's data, and both go through setFamily().
    listenReply<msg::msgs12101>([this](const auto&) { notifyObservers(&FamilyObserver::onFamilySettingDone); });
    listen(&FamilyManager::onSubmitApplyingReply);
    listen(&FamilyManager::onJoinFamilyQuicklyReply);

    listen(&FamilyManager::onApplyApprovalReply);
    listen(&FamilyManager::onMemberKickOffReply);
    listen(&FamilyManager::onMengZhuQuitReply);
    listenReply(&FamilyManager::onMemberAppointReply);
    listenReply(&FamilyManager::onSubmitApplyFilterReply);
    listenReply(&FamilyManager::onFamilyRenameReply);
    listenReply<msg::msgs12111>([this](const auto&) {
        changeFamily([](FamilyModel& family) { family.increaseLevel(); });
        // The council hall has the same level as the legion.
        FamilyBuildManager::instance().onGetFamilyBuildInfoRequest();
        notifyObservers(&FamilyObserver::onFamilyUpgrade);
    });
    listenReply<msg::msgs12126>([this](const auto&) { notifyObservers(&FamilyObserver::onFamilySendMail); });
    listenReply<msg::msgs12132>([this](const auto&) { notifyObservers(&FamilyObserver::onGetSendInherit); });

    listenReply(&FamilyManager::onFamilyDonateReply);
    listenReply(&FamilyManager::onDonateRewardReply);
    listenReply<msg::msgs12127>([this](const auto&) {
        changeFamily([](FamilyModel& family) { family.setBonusState(true); });
        g_scene->showTipByKey("family_bonusTaken");
    });
    listenReply<msg::msgs12130>([this](const auto& reply) {
        changeFamily([&](FamilyModel& family) { family.setBonusState(reply.is_reward()); });
    });
}

FamilyTitle FamilyManager::getMySelfTitle() const {
    const FamilyMemberModel* self = getMySelfMemeberInfo();
    return self ? self->getTitle() : FamilyTitle::kNone;
}

bool FamilyManager::checkMySelfTitlePower(FamilyPower power) const {
    const FamilyMemberModel* self = getMySelfMemeberInfo();
    // A missing entry for the player counts as no power, for example before the legion's data has
    // arrived. So does any grant other than kAllowed.
    return self && self->hasPower(power) == FamilyGrant::kAllowed;
}

void FamilyManager::changeFamily(const std::function<void(FamilyModel&)>& change) {
    // A reply can arrive after the player has left. Then there is nothing to change and nobody is
    // informed.
    if (!m_family) return;
    change(*m_family);
    notifyChange();
}

void FamilyManager::notifyChange() {
    notifyObservers(&FamilyObserver::onMyFamilyChange);
    EventDispatcher::instance().dispatcher(family_change);
}

// ---------------------------------------------------------------- data of the player's legion

// Called for a push, for the legion's data and for the reply when the player leaves. These messages can arrive in any
// order.
void FamilyManager::setFamily(int64_t familyId) {
    // This makes repeated messages harmless. When the player leaves, the push and the reply both
    // lead here with 0, and the second one ends at this line.
    if (familyId == m_familyId) return;
    m_familyId = familyId;
    // The old data must go before anyone is informed, or the former legion would appear under the
    // new id. Observers called below therefore find no family yet, even when the player has just
    // joined one.
    m_family.reset();
    m_applied.clear();
    if (hasFamily()) kRecordFile.set(kWasMember, true);
    VitalityManager& vitality = VitalityManager::instance();
    hasFamily() ? vitality.onGetFamilyTaskInfoRequest() : vitality.cleanAllFamilyAchieves();
    // Observers first learn whether there is a legion at all, so that a dialog can close, and then
    // that its data has changed.
    notifyObservers(&FamilyObserver::onGetFamilyInfoChange, hasFamily());
    notifyChange();
}

void FamilyManager::onGetFamilyInfoChangeNotify(const msg::msgs12109& push) {
    const int64_t familyId = std::max<int64_t>(push.group_id(), 0);
    // Compared before setFamily() replaces m_familyId; afterwards the two would always be equal.
    const bool isNew = familyId != m_familyId;
    // The tip is for players who didn't leave by themselves. If the push comes before the reply to
    // quitting, m_isQuitting suppresses the tip. If it comes after the reply, the id is already 0
    // and isNew is false.
    if (isNew && familyId == 0 && !m_isQuitting) g_scene->showTipByKey("family_Manager_5_c");
    setFamily(familyId);
    if (isNew && hasFamily()) load();
}

// The record is written on joining and not reset on leaving, so this stays true for former
// members.
bool FamilyManager::wasInFamily() const { return hasFamily() || kRecordFile.get(kWasMember, false); }

void FamilyManager::onGetMyFamilyInfoRequest() {
    // A running request is good enough here, so none is added. Code that knows of a change calls
    // load() instead.
    if (!m_isLoading) load();
}

// Requests the legion's data. If a request is already running, its reply may be too old, so another request follows it.
void FamilyManager::load() {
    // Example: the first call finds no request, sets m_isLoading and sends. A second and a third
    // call before the reply only set m_loadsAgain, so together they cause one more request.
    m_loadsAgain = m_isLoading;
    if (std::exchange(m_isLoading, true)) return;
    Socket::instance().send(msg::msgc12102());
}

void FamilyManager::onGetMyFamilyInfoReply(const msg::msgs12102& reply) {
    // Both flags are handled before the error test, otherwise one failed reply would block all
    // later loading. m_isLoading must be cleared first, because load() sends nothing while it is
    // set.
    m_isLoading = false;
    if (std::exchange(m_loadsAgain, false)) load();
    if (isRefused(reply)) return;
    const msg::msggroup& info = reply.group_info();
    // If the id is new, this empties m_family and the data creates a new model below. Otherwise
    // the existing model is updated in place.
    setFamily(std::max<int64_t>(info.group_id(), 0));
    if (!hasFamily()) return;
    m_donateTimes = Number::toCount(reply.donation_total_time());
    m_donateBoxes = {reply.donation_reward_record().begin(), reply.donation_reward_record().end()};
    if (m_family)
        m_family->update(info);
    else
        m_family.emplace(info);
    // While the upkeep of the council hall isn't paid, there is no dividend.
    if (!FamilyBuildManager::instance().getBuildByType(FamilyBuildType::kYiShiTing).isMaintaince())
        Socket::instance().send(msg::msgc12130());
    notifyObservers(&FamilyObserver::onGetMyFamilyInfo);
    notifyChange();
}

void FamilyManager::onMemberChangeNotify(const msg::msgs12113& push) {
    if (!m_family) return;
    // If updateMember() returns true, the entry of this one member isn't enough and the complete
    // data is requested. Observers see the new entry at once and don't wait for that reply.
    if (m_family->updateMember(push.member())) load();
    notifyChange();
}

// A message of the server in the legion's chat means that something has changed in the legion.
void FamilyManager::onChat(const msg::msgs10800& push) {
    const bool isOfFamily = push.chat().channel() == static_cast<int>(ChatChannelType::kFamily);
    if (hasFamily() && isOfFamily && push.chat().from_role().id() == 0) load();
}

// ---------------------------------------------------------------- joining a legion

void FamilyManager::onGetAllFamilyInfoRequest() {
    // The range counts from 1 and includes its end: an empty list requests 1 to 20, and a list of
    // 20 requests 21 to 40.
    const int start = static_cast<int>(m_families.size()) + 1;
    msg::msgc12100 request;
    request.set_start(start);
    request.set_end_index(start + kPage - 1);
    if (start == 1)
        Socket::instance().send(request);
    else
        Socket::instance().sendAndLock(request);
}

void FamilyManager::onGetAllFamilyInfoReply(const msg::msgs12100& reply) {
    for (const msg::msggroupsimple& info : reply.group_list()) {
        // A legion can move between two requests and so appear in two pages. It is then replaced
        // at its old position, and no row appears twice.
        const auto known = std::ranges::find(m_families, info.group_id(), &FamilySimpleModel::getId);
        if (known == m_families.end())
            m_families.emplace_back(info);
        else
            *known = FamilySimpleModel(info);
    }
    // A full page suggests that more follow. With exactly 40 legions, the second page is still
    // full, and the third, empty one sets this to false.
    m_hasMoreFamilies = reply.group_list_size() >= kPage;
    // The ids are added to those of earlier pages and to applications made meanwhile.
    m_applied.insert(reply.request_id_list().begin(), reply.request_id_list().end());
    notifyObservers(&FamilyObserver::onGetAllFamilyInfo);
}

void FamilyManager::clearFamilyList() {
    m_families.clear();
    m_applied.clear();
    // Nothing is known about the end of an empty list, so the next request may go out. It starts
    // at 1 again.
    m_hasMoreFamilies = true;
}

void FamilyManager::onSubmitApplyingRequest(int64_t familyId) {
    Socket::instance().sendAndLock<msg::msgc12103>([&](auto& request) { request.set_group_id(familyId); });
}

void FamilyManager::onSubmitApplyingReply(const msg::msgs12103& reply) {
    if (reply.err_code() == kGone) return g_scene->showTipByKey("familyNotFound");
    if (isRefused(reply)) return;
    // Automatic acceptance shows in the fact that the player is already in this legion when the
    // reply arrives. Otherwise the application is pending and its row is marked.
    if (hasFamily() && reply.group_id() == m_familyId)
        return g_scene->showTipByKey("family_joined");  // the legion accepts lords automatically
    g_scene->showTipByKey("family_Manager_2_c");
    m_applied.insert(reply.group_id());
    notifyObservers(&FamilyObserver::onGetAllFamilyInfo);
}

void FamilyManager::onJoinFamilyQuicklyRequest() { Socket::instance().sendAndLock(msg::msgc12112()); }

void FamilyManager::onJoinFamilyQuicklyReply(const msg::msgs12112& reply) {
    if (reply.err_code() == kGone) {
        g_scene->showTipByKey("family_Manager_8");
        // The list must be emptied before the request, because the request computes its start from
        // the size of the list.
        clearFamilyList();
        onGetAllFamilyInfoRequest();
    } else if (!isRefused(reply)) {
        g_scene->showTipByKey("family_joined");
    }
}

void FamilyManager::onCreateFamilyRequest(const std::string& name, const std::string& description) {
    Socket::instance().sendAndLock<msg::msgc12101>([&](auto& request) {
        request.set_name(name);
        request.set_desc(description);
    });
}

void FamilyManager::openInvitePanel(const nlohmann::json& record) {
    FamilyInvitePopPanel::Args invitation;
    from_json(record, invitation);
    const int level = static_cast<int>(ArgConfig::getNumber("join_group_level"));
    // The first reason that applies is shown. The id comes last: 0 means that from_json() found no
    // usable one.
    if (hasFamily())
        g_scene->handleErrorCode("hadFamily");
    else if (GamePlayer::instance().getLevel() < level)
        g_scene->showTips(Serialize::format("family_Manager_10", level));
    else if (invitation.familyId == 0)
        g_scene->showTipByKey("family_Manager_1");
    else
        g_scene->openDialog<FamilyInvitePopPanel>(invitation);
}

// ---------------------------------------------------------------- managing the legion

void FamilyManager::onApplyApprovalRequest(int64_t roleId, bool isAccepted) {
    Socket::instance().sendAndLock<msg::msgc12105>([&](auto& request) {
        request.set_request_role_id(roleId);
        request.set_agree(isAccepted ? kAccepted : kRefused);
    });
}

void FamilyManager::onApplyApprovalReply(const msg::msgs12105& reply) {
    constexpr int kCannotJoin = 12208;
    if (reply.err_code() == kGone) {
        // The request is gone on the server but still in the client's copy, so the copy is fetched
        // again.
        load();
        return g_scene->showTipByKey("family_Manager_4");
    }
    const bool isHopeless = reply.err_code() == kCannotJoin;
    // isRefused() comes first in the condition, so it also runs for kCannotJoin. That code then
    // continues, because the request still has to be removed.
    if (isRefused(reply) && !isHopeless) return;
    if (isHopeless) {  // The lord has joined another legion. Refusing his request removes it.
        Socket::instance().send<msg::msgc12105>([&](auto& request) {
            request.set_request_role_id(reply.request_role_id());
            request.set_agree(kRefused);
        });
    }
    // For a lord who cannot join, reply.agree() doesn't count: the request is removed, but no
    // member is gained.
    const bool isAccepted = !isHopeless && reply.agree() == kAccepted;
    changeFamily([&](FamilyModel& family) { family.removeRequest(reply.request_role_id(), isAccepted); });
    // The complete data brings the new member's details, which this reply doesn't contain.
    if (isAccepted) load();
}

void FamilyManager::onMemberKickOffRequest(int64_t roleId) {
    // Leaving and removing somebody else use the same message; the player's own id means leaving.
    // The flag must be set before the push can arrive, since it decides about the tip there.
    m_isQuitting = roleId == GamePlayer::instance().getPlayerID();
    Socket::instance().sendAndLock<msg::msgc12106>([&](auto& request) { request.set_target_id(roleId); });
}

void FamilyManager::onMengZhuQuitRequest() {
    m_isQuitting = true;
    Socket::instance().sendAndLock(msg::msgc12133());
}

// Both ways of leaving call this first. The flag is cleared whatever the outcome, or a later
// removal by an officer would go without its tip. A result of true means that the caller must
// stop.
bool FamilyManager::isQuitRefused(int errorCode) {
    m_isQuitting = false;
    if (errorCode != kGone) return isRefused(errorCode);
    // The client's copy is outdated here, so it is fetched again.
    load();
    g_scene->showTipByKey("family_Manager_6");
    return true;
}

void FamilyManager::onMemberKickOffReply(const msg::msgs12106& reply) {
    if (isQuitRefused(reply.err_code())) return;
    if (reply.target_id() == GamePlayer::instance().getPlayerID()) return setFamily(0);
    const FamilyMemberModel* member = m_family ? m_family->getMember(reply.target_id()) : nullptr;
    if (!member) return;
    // The name is read before the removal, since member points to an entry that the next step
    // removes.
    g_scene->showTips(Serialize::format("family_isOut", Label::escape(member->getName())));
    changeFamily([&](FamilyModel& family) { family.removeMember(reply.target_id()); });
}

void FamilyManager::onMengZhuQuitReply(const msg::msgs12133& reply) {
    if (!isQuitRefused(reply.err_code())) setFamily(0);
}

void FamilyManager::onMemberAppointRequest(int64_t roleId, FamilyTitle title) {
    Socket::instance().sendAndLock<msg::msgc12107>([&](auto& request) {
        request.set_target_id(roleId);
        request.set_title(static_cast<int>(title));
    });
}

void FamilyManager::onMemberAppointReply(const msg::msgs12107& reply) {
    const auto title = static_cast<FamilyTitle>(reply.title());
    // The title is taken from the reply, so the copy changes only after the server has agreed.
    changeFamily([&](FamilyModel& family) { family.setMemberTitle(reply.target_id(), title); });
    if (title == FamilyTitle::kMengZhu) load();  // the server decides which post the old leader gets
    g_scene->showTipByKey("family_Manager_7");
}

void FamilyManager::onSubmitApplyFilterRequest(const msg::msgc12108& setting) {
    Socket::instance().sendAndLock(setting);
}

void FamilyManager::onSubmitApplyFilterReply(const msg::msgs12108& reply) {
    if (!m_family) return;
    // A copy of the text is needed, because updateCondition() can replace it. The same reply
    // serves the description and the conditions for joining; if just the conditions were saved,
    // the text is equal and this tip is left out.
    const std::string before = m_family->getDescription();
    changeFamily([&](FamilyModel& family) { family.updateCondition(reply); });
    if (m_family->getDescription() != before) g_scene->showTipByKey("family_InfoTab_8");
    notifyObservers(&FamilyObserver::onFamilySettingDone);
}

void FamilyManager::onFamilyRenameRequest(const std::string& name) {
    Socket::instance().sendAndLock<msg::msgc12110>([&](auto& request) { request.set_name(name); });
}

void FamilyManager::onFamilyRenameReply(const msg::msgs12110& reply) {
    changeFamily([&](FamilyModel& family) { family.setName(reply.name()); });
    g_scene->showTipByKey("family_InfoTab_7");
    notifyObservers(&FamilyObserver::onFamilySettingDone);
}

void FamilyManager::onFamilyUpgradeRequest() { Socket::instance().sendAndLock(msg::msgc12111()); }

// The pause between mails is not enforced here. Callers have to check and begin mailPause
// themselves, as FamilyMailPanel does.
void FamilyManager::onFamilySendMailRequest(const std::string& title, const std::string& content) {
    Socket::instance().sendAndLock<msg::msgc12126>([&](auto& request) {
        request.set_title(title);
        request.set_content(content);
    });
}

void FamilyManager::onGetSendInheritRequest() { Socket::instance().sendAndLock(msg::msgc12132()); }

// ---------------------------------------------------------------- donations and dividend

void FamilyManager::onFamilyDonateRequest(int kind) {
    // Example with a limit of 3: after two donations the third is sent, its reply sets the count
    // to 3, and the next attempt ends here without a request.
    if (m_donateTimes >= kFamilyDonateTimes) return g_scene->showTipByKey("family_Manager_9");
    Socket::instance().sendAndLock<msg::msgc12118>([&](auto& request) { request.set_type(kind); });
}

void FamilyManager::onFamilyDonateReply(const msg::msgs12118& reply) {
    // The count is stored before changeFamily(), whose observers would otherwise still see the old
    // one.
    m_donateTimes = Number::toCount(reply.total_time());
    changeFamily([&](FamilyModel& family) {
        family.addDonationScore(Number::toCount(reply.add_donation_score()));
        // addDonateReward() changes the family and also returns what to show, so it must run once
        // per reply.
        g_scene->showReward(
            family.addDonateReward(reply.type(), FamilyBuildManager::instance().getFamilyDonateAddition()));
    });
}

void FamilyManager::onDonateRewardRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc12153>([&](auto& request) { request.set_box_id(boxId); });
}

void FamilyManager::onDonateRewardReply(const msg::msgs12153& reply) {
    // The reply contains the whole record of opened boxes, so it replaces the old one. The record
    // lies outside m_family, which is why notifyChange() is called directly.
    m_donateBoxes = {reply.donation_reward_record().begin(), reply.donation_reward_record().end()};
    g_scene->showReward(rewardsOf(reply.reward_list()));
    notifyChange();
}

// The constructor handles the reply: it marks the dividend as taken and shows a tip.
void FamilyManager::onFamilyBonusRequest() { Socket::instance().sendAndLock(msg::msgc12127()); }
