/*
 * Keeps the player's mails in step with the server. A push replaces the whole list, and the
 * replies to read and reward requests change the state of a single mail. The requests themselves
 * leave the list alone, so the views see a change once the server has answered. These handlers end
 * in notifyChange(), which updates the menu through an event and open views through their
 * observers.
 */
#include "Mail/MailManager.h"

#include <algorithm>

#include "Home/MenuBtnStore.h"
#include "Net/Socket.h"
#include "RedDot/RedDotManager.h"
#include "Scene.h"
#include "Util/FindIn.h"
#include "proto/Mail.pb.h"

static const RedDot mailDot({
    .node = "sceneUI.res_info.email",
    .events = {on_menu_visible_change},
    .check = [] { return MailManager::instance().hasWaiting(); },
});

MailManager::MailManager() {
    listen(&MailManager::onInitMailInfoNotify);
    listenReply(&MailManager::onReadMailReply);
    listenReply(&MailManager::onGetMailRewardReply);
}

Mail* MailManager::find(int64_t id) { return findIn(m_mails, id, &Mail::id); }
// The cast lets both versions share one search. find() changes nothing, and the caller gets a
// const pointer.
const Mail* MailManager::getMail(int64_t id) const { return const_cast<MailManager*>(this)->find(id); }

bool MailManager::hasWaiting() const { return std::ranges::any_of(m_mails, &Mail::isWaiting); }

void MailManager::notifyChange() {
    EventDispatcher::instance().addMsg(on_menu_visible_change, {"email", hasWaiting()});
    notifyObservers(&MailObserver::onMailListChange);
}

void MailManager::onInitMailInfoNotify(const msg::msgs11001& push) {
    // Pointers from getMail() become invalid here, so callers shouldn't keep them.
    m_mails.clear();
    for (const msg::msgmail& mail : push.mail_list())
        m_mails.push_back({.id = mail.id(),
                           .title = mail.title(),
                           .text = mail.text(),
                           .sender = mail.sender(),
                           .senderTitle = mail.sender_title(),
                           .time = mail.time(),
                           .state = static_cast<Mail::State>(mail.state()),
                           .rewards = rewardsOf(mail.reward_list())});
    // Puts the newest mail first. Mails with the same time keep the order in which the server sent
    // them.
    std::ranges::stable_sort(m_mails, std::greater(), &Mail::time);
    notifyChange();
}

void MailManager::onReadMailRequest(int64_t id) {
    const Mail* mail = getMail(id);
    // MailMainUI calls this at each selection, so mails that have been read must not cause another
    // request.
    if (!mail || mail->state != Mail::State::kUnread) return;
    Socket::instance().send<msg::msgc11002>([&](auto& request) { request.set_id(id); });
}

void MailManager::onReadMailReply(const msg::msgs11002& reply) {
    Mail* mail = find(reply.id());
    // Checks the state again, because it can have changed since the request. Otherwise a late
    // reply could turn kTaken back into kRead.
    if (!mail || mail->state != Mail::State::kUnread) return;
    mail->state = Mail::State::kRead;
    notifyChange();
}

void MailManager::onGetMailRewardRequest(int64_t id) {
    Socket::instance().sendAndLock<msg::msgc11003>([&](auto& request) { request.set_id(id); });
}

void MailManager::onGetMailRewardReply(const msg::msgs11003& reply) {
    Mail* mail = find(reply.id());
    // A reply for a mail that is gone or has nothing to take shows no reward.
    if (!mail || !mail->canTake()) return;
    // Must come before notifyChange(), because MailMainUI detects the taking by comparing this
    // state with its older copy.
    mail->state = Mail::State::kTaken;
    g_scene->showReward(mail->rewards);
    notifyChange();
}
