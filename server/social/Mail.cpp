/*
 * Keeps a player's mails as one protobuf message in his saved state and sends him the whole
 * message at login and after each delivery. Every access goes through boxOf, which fills the box
 * with the initial mails on first use. Both sendMail functions build a mail and pass it to
 * deliver, which numbers, dates and stores it. Items stay in the mail until the player takes them,
 * which moves the mail to its final state.
 */
#include "social/Mail.h"

#include <algorithm>

#include "People.h"
#include "RepeatedFields.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/Mail.pb.h"

namespace {

constexpr int kNoMail = 11002, kTaken = 11003;
enum State {
    kUnread,
    kRead,
    kRewarded
};

struct Box {
    msg::msgs11001 all;
    bool isFilled = false;
    SAVED_SEPARATELY("Box", all, isFilled);
};

msg::msgs11001& boxOf(Peer& peer) {
    Box& box = peer.role().state<Box>();
    // The flag is saved with the box, so the initial mails are added only once, even if they are
    // all deleted later.
    if (!std::exchange(box.isFilled, true)) {
        for (const auto& message : readInitialData(peer.role(), "mail")) box.all.MergeFrom(*message);
        // The initial data gives ages: a mail with time 3600 gets now() - 3600.
        for (msg::msgmail& mail : *box.all.mutable_mail_list()) mail.set_time(now() - mail.time());
    }
    return box.all;
}

msg::msgmail* find(Peer& peer, int64_t id) {
    for (msg::msgmail& mail : *boxOf(peer).mutable_mail_list()) {
        if (mail.id() == id) return &mail;
    }
    return nullptr;
}

// Deletes old mails that contain no items or whose items were taken.
void clearOut(google::protobuf::RepeatedPtrField<msg::msgmail>& letters) {
    constexpr int64_t kKept = 30 * kDaySeconds;
    const auto isDone = [](const msg::msgmail& mail) {
        // A mail without items goes even if it is unread.
        return mail.time() + kKept < now() && (mail.state() == kRewarded || mail.reward_list().empty());
    };
    eraseIf(letters, isDone);
}

const RoleRule box([](Peer& peer) { peer.send(boxOf(peer)); });

const Rule reading([](Peer& peer, const msg::msgc11002& request, msg::msgs11002&) {
    msg::msgmail* mail = find(peer, request.id());
    if (!mail) refuse(kNoMail);
    // A rewarded mail must keep its state, or its items could be taken again.
    if (mail->state() == kUnread) mail->set_state(kRead);
});

const Rule taking([](Peer& peer, const msg::msgc11003& request) {
    msg::msgmail* mail = find(peer, request.id());
    if (!mail) refuse(kNoMail);
    if (mail->state() == kRewarded || mail->reward_list_size() == 0) refuse(kTaken);
    mail->set_state(kRewarded);
    msg::msgs11003 reply;
    reply.set_id(request.id());
    peer.send(reply);
    ItemCounts rewards;
    for (const auto& reward : mail->reward_list()) rewards.emplace_back(reward.id(), reward.num());
    giveItems(peer, rewards);
    countMission(peer, ProgressType::kMailTaken);
});

}  // namespace

static void deliver(int64_t roleId, msg::msgmail mail) {
    asPlayer(roleId, [&](Peer& peer) {
        auto& all = *boxOf(peer).mutable_mail_list();
        // Computed before clearOut: if the last mail has id 7 and is deleted now, the new one
        // still gets 8.
        mail.set_id(all.empty() ? 1 : all.rbegin()->id() + 1);
        mail.set_time(now());
        clearOut(all);
        *all.Add() = mail;
        peer.send(boxOf(peer));
    });
}

void sendMail(int64_t roleId, const std::string& title, const std::string& text, const ItemCounts& rewards) {
    msg::msgmail mail;
    mail.set_title(title);
    mail.set_text(text);
    describe(rewards, *mail.mutable_reward_list());
    deliver(roleId, mail);
}

void sendMail(int64_t roleId, const std::string& title, const std::string& text, const LegionMember& officer) {
    msg::msgmail mail;
    mail.set_title(title);
    mail.set_text(text);
    mail.set_sender(officer.lord.name);
    mail.set_sender_title(officer.post);
    deliver(roleId, mail);
}

std::vector<int64_t> lettersOf(Peer& peer) {
    std::vector<int64_t> letters;
    for (const msg::msgmail& mail : boxOf(peer).mail_list()) letters.push_back(mail.id());
    return letters;
}
