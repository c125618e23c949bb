/*
 * Runs the room in which a team gathers: seats, readiness, invitations, voice chat and the start
 * of the match. The room itself belongs to MatchManager, and the dialog reads it anew at each
 * refresh instead of keeping a copy. Buttons mostly send requests, and the display follows when
 * the manager reports a change. Two timers run beside this, one for the countdown of the world
 * invitation and one that asks for fresh match data.
 */
#include "Match/BuildRoomPanel.h"

#include <nlohmann/json.hpp>

#include "Chat/ChatManager.h"
#include "Chat/VoiceChat.h"
#include "Match/MatchTier.h"
#include "Match/RoomViews.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "platform/Audio.h"
#include "platform/Clock.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/contests/MatchTables.h"

REGISTER_DIALOG(BuildRoomPanel, "Match.BuildRoomPanel");

namespace {
constexpr int kSendApplyCD = 60;  // seconds between two invitations in the world chat
constexpr int kMaxSeats = 3;
constexpr float kPause = 10;  // seconds between two updates of the lists for invitations

// The time of the last invitation in the world chat. It also counts if the player is in another team now.
struct LastApply : Singleton<LastApply> {
    int64_t time = 0;
    // Zero or less means that a new invitation may go out. Sent at 1000, it gives 30 at 1030 and 0
    // at 1060. The initial time of 0 lies so far back that the first invitation need not wait.
    int64_t getLeftTime() const { return time + kSendApplyCD - serverTime(); }
};

// Null without a room, and also when the room has no entry for the player. Callers have to check
// it.
const RoomRole* self() {
    const MatchRoom* room = MatchManager::instance().getRoom();
    return room ? room->getMainRole() : nullptr;
}
// The room can be dereferenced here because self() is null without one.
bool isOwner() { return self() && self()->id == MatchManager::instance().getRoom()->getOwnerId(); }
}  // namespace

void BuildRoomPanel::initNode() {
    // Creates the seats once for the largest team. refresh() later hides those that the kind of
    // team does not use.
    for (int seat = 1; seat <= kMaxSeats; ++seat) need("seats").addChild(create<RoomRoleView>(seat));
    const auto addTab = [this](const std::string& tab, InviteType type) {
        addTabButton(tab, need(tab), [this, type] {
            m_type = type;
            need<ScrollView>("tray.list").scrollToTop();
            refreshInvites();
            return true;
        });
    };
    addTab("friend", InviteType::kFriend);
    addTab("tongmeng", InviteType::kGroup);
    need("start").onTap([this] { act(); });
    need("close").onTap([this] { leave(); });
    need("apply").onTap([this] { applyWorld(); });
    need("voice").onTap([this] { talk(); });
    need("voice").setVisible(VoiceChat::instance().isAvailable());
    selectTabButton("friend");
    refresh();
    observe(MatchManager::instance());
    // The callback holds this dialog, so onExit() has to remove it. A positive member id counts as
    // being in the voice room.
    VoiceChat::instance().setJoinRoomCallback([this](int64_t memberId) { onTalkChanged(memberId > 0); });
    // The remaining seconds change without any event from the manager, so the button is redrawn
    // every second.
    setTimer(1, [this] { refreshApply(); }, "apply", Timer::kForever);
    // The answer arrives in onGetMatchInfo(), which also closes the dialog if the team has
    // vanished in the meantime.
    setTimer(kPause, [] { MatchManager::instance().onGetMatchInfoRequest(); }, "invites", Timer::kForever);
}

void BuildRoomPanel::onExit() {
    Dialog::onExit();
    // Removed before exitRoom(), so that leaving the voice room cannot call onTalkChanged() on a
    // dialog that is going away. For the same reason the music is resumed here by hand.
    VoiceChat::instance().setJoinRoomCallback(nullptr);
    VoiceChat::instance().exitRoom();
    if (m_isTalking) Audio::resumeMusic();
}

// After a lost connection, the team may no longer exist.
void BuildRoomPanel::onGetMatchInfo() {
    if (MatchManager::instance().isInRoom())
        refresh();
    else
        close();
}

void BuildRoomPanel::refresh() {
    const MatchRoom* room = MatchManager::instance().getRoom();
    if (!room) return;
    need<Label>("title").setString(matchTeamName(room->getRelationType()));
    const auto band = MatchingRoomConfig::find(room->getMatchType());
    need<Label>("band").setString(band ? Serialize::format("Match_levels", band->Minlevel, band->Maxlevel) : "");
    // The cast below relies on "seats" having no children other than the views that initNode()
    // added.
    const auto& seats = need("seats").getChildren();
    for (int seat = 0; seat < std::ssize(seats); ++seat) {
        // Seats count from 0 here, so a team of two shows seats 0 and 1 and hides seat 2.
        seats[seat]->setVisible(seat < matchTeamSeats(room->getRelationType()));
        static_cast<RoomRoleView&>(*seats[seat]).refresh();
    }
    // The leader of the team can start the match when all members are ready. Until then, his button only makes him
    // ready.
    const bool isReady = self() && self()->isReady, canStart = isOwner() && room->isReady();
    auto& button = need<Button>("start");
    // The order of the cases matters. A leader who can start is also ready, so "start" has to be
    // tested first. Next comes a ready member, who may cancel, then a ready leader, who waits for
    // the others. What remains is somebody who is not ready yet.
    button.setString(Serialize::text(canStart                ? "Match_start"
                                     : isReady && !isOwner() ? "Match_cancel"
                                     : isReady               ? "Match_waiting"
                                                             : "Match_prepare"));
    button.setKind(isReady && !isOwner() ? Button::Kind::Secondary : Button::Kind::Primary);
    // The button looks disabled in one case: the leader is ready but the team is not. act()
    // answers a tap in that state with a tip.
    button.setEnabledLook(canStart || !isReady || !isOwner());
    refreshApply();
    refreshInvites();
}

void BuildRoomPanel::refreshInvites() {
    need<Label>("empty.text")
        .setString(Serialize::text(m_type == InviteType::kFriend ? "Match_noFriends" : "Match_noMembers"));
    // The note recommends the button "apply". Only the leader has it, and it needs a tier.
    need("empty.note").setVisible(isOwner() && MatchManager::instance().getRankLv() >= ChatManager::kChatRankLimit);
    showRows<InviteView>(need("tray.list"), MatchManager::instance().getCanInviteList(m_type));
}

// Follows the same cases as the button text in refresh(), so both have to change together. A
// member switches his readiness on and off, while a leader can only switch it on.
void BuildRoomPanel::act() {
    const MatchRoom* room = MatchManager::instance().getRoom();
    const RoomRole* own = self();
    if (!own) return;
    if (isOwner() && room->isReady())
        MatchManager::instance().onMatchBattleRequest();
    else if (isOwner() && own->isReady)
        g_scene->showTipByKey("room_roles_not_ready");
    else
        MatchManager::instance().onPrepareMatchRequest(!own->isReady);
}

std::string BuildRoomPanel::getLeaveQuestion() const {
    return MatchManager::instance().isInRoom() ? Serialize::text("Warfare_askLeave") : "";
}

// Sends the request if there is still a team, and closes without waiting for the answer.
void BuildRoomPanel::leave() {
    if (MatchManager::instance().isInRoom())
        MatchManager::instance().onExitTeamMatchRequest(GamePlayer::instance().getPlayerID());
    close();
}

// Handles the departure of targetId, brought about by sourceId. If another member goes, a tip
// names him and the dialog stays open. If the player himself goes, the dialog closes. The room
// must still exist when this is called, even in the second case.
void BuildRoomPanel::onExitTeamBattle(int64_t targetId, int64_t sourceId) {
    const MatchRoom& room = mustExist(MatchManager::instance().getRoom());
    const int64_t own = GamePlayer::instance().getPlayerID();
    const RoomRole* gone = room.getRoleRemoved(targetId);
    if (!gone) gone = room.getRole(targetId);  // the new list of members may not have arrived yet
    if (targetId != own) {
        if (gone) g_scene->showMoneyTips(Serialize::format("exit_room1", Label::escape(gone->name)));
        return;
    }
    // Leaving by one's own choice needs no message. If the player is 7 and the call is (7, 3), the
    // tip names member 3, provided that he is still in the list.
    const RoomRole* source = sourceId == own ? nullptr : room.getRole(sourceId);
    if (source) g_scene->showTips(Serialize::format("exit_room", Label::escape(source->name)));
    close();
}

// ---------------------------------------------------------------- invitation in the world chat

void BuildRoomPanel::applyWorld() {
    const int needed = ChatManager::kChatRankLimit;
    const RoomRole* own = self();
    // A tier that is too low is explained to the player, whereas a tap during the countdown is
    // ignored, because the button already shows the seconds.
    if (MatchManager::instance().getRankLv() < needed) {
        g_scene->showTips(Serialize::format("chat_ChatPanel_5", MatchTier::nameOf(needed)));
        return;
    }
    if (!own || LastApply::instance().getLeftTime() > 0) return;
    const MatchRoom& room = mustExist(MatchManager::instance().getRoom());
    // The keys have to match those that from_json() for InviteMatchPopPanel::Args reads. The id
    // travels as text and is turned back into a number there.
    ChatManager::instance().onApplyJoinMatchRequest({{"role",
                                                      {{"role_id", std::to_string(own->id)},
                                                       {"role_name", own->name},
                                                       {"role_icon", own->icon},
                                                       {"role_level", own->level},
                                                       {"rank_level", own->rankLv}}},
                                                     {"relation", static_cast<int>(room.getRelationType())},
                                                     {"matchType", room.getMatchType()}});
    // The wait starts with the sending, not with an answer, so the refresh below shows the
    // countdown at once.
    LastApply::instance().time = serverTime();
    refreshApply();
}

void BuildRoomPanel::refreshApply() {
    const int64_t left = LastApply::instance().getLeftTime();
    auto& button = need<Button>("apply");
    button.setVisible(isOwner());
    button.setEnabledLook(left <= 0);
    button.setString(left > 0 ? Serialize::format("Match_seconds", left) : Serialize::text("Match_inviteAll"));
}

// ---------------------------------------------------------------- voice chat

void BuildRoomPanel::talk() {
    const MatchRoom* room = MatchManager::instance().getRoom();
    if (m_isTalking)
        VoiceChat::instance().exitRoom();
    else if (room)
        VoiceChat::instance().joinTeamRoom("voice_" + std::to_string(room->getId()));
}

void BuildRoomPanel::onTalkChanged(bool isIn) {
    m_isTalking = isIn;
    if (isIn)
        Audio::pauseMusic();
    else
        Audio::resumeMusic();
    g_scene->showTipByKey(isIn ? "Match_voiceJoined" : "Match_voiceLeft");
    need<Button>("voice").setString(Serialize::text(isIn ? "Match_voiceLeave" : "Match_voiceJoin"));
}
