/*
 * Keeps the hero queues in step with the server. The request methods only send messages; the
 * stored queues change when a reply or push arrives, and the observers are told after that. Queues
 * are numbered from 1 and hold uids, which are turned into hero types each time someone asks, so
 * the result follows the heroes owned at that moment.
 */
#include "Queues/HeroListManager.h"

#include <algorithm>

#include "Hero/HeroManager.h"
#include "LogError.h"
#include "Match/MatchManager.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "proto/Player.pb.h"

REGISTER_TABLE(HeroListConfig);

std::string HeroQueue::getName() const { return m_name.empty() ? Serialize::format("List_name", m_index) : m_name; }

std::vector<int> HeroQueue::getHeroList() const {
    std::vector<int> heroes;
    for (const int64_t uid : m_uids) {
        // A uid without a hero is skipped here but stays in m_uids, so the result can be shorter
        // than the stored queue.
        if (const Hero* hero = HeroManager::instance().getHeroByUid(uid)) heroes.push_back(hero->getId());
    }
    return heroes;
}

bool HeroQueue::hasHero(int heroId) const { return std::ranges::count(getHeroList(), heroId) > 0; }

HeroListConfig HeroQueue::getOpenCondition() const {
    const auto row = HeroListConfig::find(m_index);
    return row ? *row : HeroListConfig();
}

bool HeroQueue::isOpen() const {
    const auto row = HeroListConfig::find(m_index);
    // Reaching either level is enough: with role_level 30 and rank_level 5, a lord of level 30
    // opens the queue at rank 2. Without a table row, only the server's flag counts.
    return m_isOpen || (row && (GamePlayer::instance().getLevel() >= row->role_level ||
                                MatchManager::instance().getRankLv() >= row->rank_level));
}

HeroListManager::HeroListManager() {
    for (int index = 1; index <= kMaxListCount; ++index) m_queues.emplace_back(index);
    listen(&HeroListManager::onGetListInfoReply);
    listenReply(&HeroListManager::onOpenListReply);
    listenReply(&HeroListManager::onEditListReply);
}

HeroQueue* HeroListManager::queueOf(int index) {
    // Queue 1 is in slot 0 and queue 6 in slot 5; other numbers give null.
    return index >= 1 && index <= kMaxListCount ? &m_queues[static_cast<size_t>(index - 1)] : nullptr;
}
const HeroQueue* HeroListManager::getList(int index) const {
    return const_cast<HeroListManager*>(this)->queueOf(index);
}

// --- requests

void HeroListManager::onOpenListRequest(int index) {
    msg::msgc10206 request;
    request.set_index(index);
    Socket::instance().sendAndLock(request);
}

void HeroListManager::edit(int index, const std::string& name, const std::vector<int64_t>& uids) {
    msg::msgc10207 request;
    request.set_index(index);
    request.set_name(name);
    // The message carries the name and the complete list, so a change of one must send the other
    // along.
    request.mutable_card_id()->Assign(uids.begin(), uids.end());
    Socket::instance().sendAndLock(request);
}

void HeroListManager::onEditListNameRequest(int index, const std::string& name) {
    // Sends the stored uids, not the result of getHeroList(), so a rename keeps uids whose heroes
    // can't be found at the moment.
    if (const HeroQueue* queue = queueOf(index)) edit(index, name, queue->m_uids);
}

void HeroListManager::onEditListHeroRequest(int index, const std::vector<int>& heroIds) {
    const HeroQueue* queue = queueOf(index);
    if (!queue) return;
    std::vector<int64_t> uids;
    for (const int id : heroIds) {
        const Hero* hero = HeroManager::instance().getHero(id);
        // Heroes that the player doesn't own have no place in the request and are left out
        // silently.
        if (hero && hero->isGot()) uids.push_back(hero->getUid());
    }
    edit(index, queue->getName(), uids);
}

// --- replies

void HeroListManager::take(const msg::msgcardqueue& record) {
    HeroQueue* queue = queueOf(record.index());
    if (!queue)
        return logError("the server has sent a hero queue with the invalid number " + std::to_string(record.index()));
    queue->m_name = record.name();
    queue->m_uids.clear();
    for (const int64_t uid : record.card_id()) {
        // The first place of a repeated uid counts: 7, 9, 7 becomes 7, 9.
        if (std::ranges::count(queue->m_uids, uid) == 0) queue->m_uids.push_back(uid);
    }
}

void HeroListManager::onGetListInfoReply(const msg::msgs10208& push) {
    for (const msg::msgcardqueue& record : push.queue_list()) {
        take(record);
        // take() returns normally after an invalid number, so the queue has to be checked again. A
        // queue that is absent from the push keeps its state.
        if (HeroQueue* queue = queueOf(record.index())) queue->m_isOpen = true;
    }
    notifyObservers(&HeroListObserver::onGetListInfo);
}

void HeroListManager::onOpenListReply(const msg::msgs10206& reply) {
    HeroQueue* queue = queueOf(reply.index());
    if (!queue) return;
    queue->m_isOpen = true;
    notifyObservers(&HeroListObserver::onOpenList, reply.index());
}

void HeroListManager::onEditListReply(const msg::msgs10207& reply) {
    take(reply.queue());
    notifyObservers(&HeroListObserver::onEditList, reply.queue().index());
}
