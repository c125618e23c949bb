/*
 * Keeps the active membership cards by level. An info reply rebuilds them, and a tick every second
 * removes those whose time is up. Both paths tell the observers, send vip_end if a card is gone,
 * and finish with checkRewards(), which drives the red dot. A claimed reward leaves its card only
 * when the server's reply arrives.
 */
#include "Vip/VipManager.h"

#include <algorithm>

#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/SecondsUntil.h"
#include "RedDot/RedDotManager.h"
#include "RewardItem.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "proto/Vip.pb.h"

REGISTER_TABLE(VipConfig);
REGISTER_TABLE(BtVipGiftConfig);

static const RedDot badgeDot({
    .node = "sceneUI.player_info.vip",
    .events = {vip_reward_state_changed},
    .check = [] { return VipManager::instance().hasVipReward(); },
});

int64_t VipCard::getLeftTime() const { return secondsUntil(endTime); }

VipManager::VipManager() {
    listen(&VipManager::onGetVipInfoReply);
    listenReply(&VipManager::onVipRewardReply);
    listen(day_passed, [this] {
        if (!m_cards.empty()) onGetVipInfoRequest();  // a new day brings new daily rewards
    });
}

// ---------------------------------------------------------------- active cards

int VipManager::getMaxMemberLevel() const { return m_cards.empty() ? 0 : m_cards.rbegin()->first; }

std::set<int> VipManager::getMemberState() const {
    std::set<int> levels;
    for (const auto& [level, card] : m_cards) levels.insert(level);
    return levels;
}

const VipCard* VipManager::getCard(int level) const { return findIn(m_cards, level); }

const VipCard* VipManager::getNewestModel() const {
    // If two cards started at the same time, the one with the lower level is returned, because
    // max_element keeps the first of equals.
    const auto newest = std::ranges::max_element(m_cards, {}, [](const auto& entry) { return entry.second.startTime; });
    return newest == m_cards.end() ? nullptr : &newest->second;
}

bool VipManager::hasVipReward() const {
    return std::ranges::any_of(m_cards, [](const auto& entry) { return !entry.second.rewards.empty(); });
}

std::string VipManager::getCardName(int level) {
    const auto row = VipConfig::find(level);
    return Serialize::format("Vip_card", row ? row->name : "");
}

// ---------------------------------------------------------------- messages

void VipManager::onGetVipInfoRequest() { Socket::instance().send(msg::msgc11700()); }
void VipManager::onGetVipInfoReply(const msg::msgs11700& reply) {
    // The old levels must be read before the cards are cleared, since the comparison below needs
    // them.
    const std::set<int> before = getMemberState();
    m_cards.clear();
    for (const msg::msgvip& told : reply.vip_list()) {
        VipCard card{.level = told.id(), .startTime = told.start_time(), .endTime = told.end_time()};
        // Skipped cards don't count as active, so a card that the reply lists without time left is
        // reported as ended if it was held before.
        if (card.level < 1 || card.level > kCards || card.getLeftTime() == 0) continue;
        if (told.active_reward()) card.rewards.insert(VipReward::kActive);
        if (told.daily_reward()) card.rewards.insert(VipReward::kDaily);
        if (told.renewal_reward()) card.rewards.insert(VipReward::kRenewal);
        // If the reply names a level twice, the later entry stays.
        m_cards[card.level] = std::move(card);
    }
    const std::set<int> now = getMemberState();
    notifyObservers(&VipObserver::onGetVipInfo);
    // Going from {1} to {1, 2} reports an activation, from {1, 2} to {2} an end, and from {1} to
    // {2} both. The observers get the highest level held, not necessarily the new one: {3} to {1,
    // 3} passes 3.
    if (!std::ranges::includes(before, now)) notifyObservers(&VipObserver::onVipActivated, getMaxMemberLevel());
    if (!std::ranges::includes(now, before)) EventDispatcher::instance().dispatcher(vip_end);
    checkRewards();
}

void VipManager::onVipRewardRequest(int level, VipReward reward) {
    Socket::instance().sendAndLock<msg::msgc11701>([&](auto& request) {
        request.set_id(level);
        request.set_type(static_cast<int>(reward));
    });
}
void VipManager::onVipRewardReply(const msg::msgs11701& reply) {
    const auto reward = static_cast<VipReward>(reply.type());
    // The reward is shown from the table, so it appears even if the card has expired since the
    // request. Only removing it from the card needs the card to be there.
    if (const auto row = VipConfig::find(reply.id())) g_scene->showReward(rewardsOf(row->getReward(reward)));
    if (VipCard* card = findIn(m_cards, reply.id())) card->rewards.erase(reward);
    notifyObservers(&VipObserver::onGetVipInfo);
    checkRewards();
}

void VipManager::checkRewards() {
    // exchange() stores the new state and returns the old one. Claiming one of two rewards sends
    // nothing; claiming the last one sends the event.
    if (std::exchange(m_hadReward, hasVipReward()) != hasVipReward())
        EventDispatcher::instance().dispatcher(vip_reward_state_changed);
}

void VipManager::everySecond() {
    if (m_cards.empty()) return;
    // Cards end by the clock here, without waiting for a message from the server.
    if (std::erase_if(m_cards, [](const auto& entry) { return entry.second.getLeftTime() == 0; }) > 0) {
        notifyObservers(&VipObserver::onGetVipInfo);
        EventDispatcher::instance().dispatcher(vip_end);
        checkRewards();
    }
    // The newest card is looked up after the removal, which may have left none.
    if (const VipCard* newest = getNewestModel()) notifyObservers(&VipObserver::updateVipTime, newest->getLeftTime());
}
