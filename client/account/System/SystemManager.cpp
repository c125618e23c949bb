/*
 * Turns server replies about recharging, stamina purchases and gold exchanges into stored state,
 * and then tells observers and event listeners. The number of stamina purchases is kept in
 * GamePlayer, the number of gold exchanges here, together with the server day on which it was
 * told. Prices are looked up by these counts in the config tables.
 */
#include "System/SystemManager.h"

#include "Depot/ItemIds.h"
#include "ErrorCode.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Sdk/ShopConfig.h"
#include "Serialize.h"
#include "System/CoinConfig.h"
#include "System/VigorConfig.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/ServerDate.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"

REGISTER_TABLE(VigorConfig);
REGISTER_TABLE(CoinConfig);
REGISTER_TABLE(CoinPriceConfig);

namespace {
// The way out of a stamina shortfall: buying some, while the day allows it.
void onPowerLack(Scene& scene, const ErrorOptions& options) {
    constexpr int kPowerLack = 10703;
    const SystemManager& system = SystemManager::instance();
    if (system.getPowerIsFull()) {
        scene.showTips(Serialize::text("System_SystemManager_1"));
        return;
    }
    const bool canBuy = system.canBuyPower();
    // `notips` silences the tip only if the purchase dialog opens. Without a purchase left, the
    // tip is the only answer the player gets, so it is shown in any case.
    if (!canBuy || !options.notips) scene.showTips(Serialize::text(std::to_string(kPowerLack)));
    if (canBuy) scene.openDialog("System.BuyPowerMain");
}
}  // namespace

SystemManager::SystemManager() {
    listenReply(&SystemManager::onBuyPowerReply);
    listenReply(&SystemManager::onBuyShopItemReply);
    listenReply(&SystemManager::onGetGlodChangeInfoReply);
    listenReply(&SystemManager::onUseGlodChangeReply);
    ErrorFlows::add(10703, onPowerLack);
}
SystemManager::~SystemManager() = default;

bool SystemManager::getPowerIsFull() const {
    const GamePlayer& player = GamePlayer::instance();
    const VigorConfig* next = stepOf(VigorConfig::rows(), player.getPowBuyTime());
    // If there is no next row, nothing can be had for free, so the result is false even at full
    // stamina.
    return player.getPower() >= GamePlayer::kMaxPower && next && next->diamond == 0;
}

bool SystemManager::canBuyPower() const {
    return GamePlayer::instance().getPowBuyTime() < static_cast<int>(VigorConfig::rows().size());
}

void SystemManager::onBuyPowerRequest() { Socket::instance().sendAndLock(msg::msgc10204()); }

void SystemManager::onBuyPowerReply(const msg::msgs10204& reply) {
    // The reply carries the count itself, not an increase, so it replaces the old value.
    GamePlayer::instance().setPowBuyTime(reply.buy_times());
}

void SystemManager::onBuyShopItemReply(const msg::msgs10205& reply) {
    // Before setDiamondBuyInfo() has run there is nowhere to store the total. The update precedes
    // the event, so that listeners calling getTotalRecharge() get the new sum.
    if (m_info && reply.has_total_recharge_num()) m_info->set_total_recharge_num(reply.total_recharge_num());
    EventDispatcher::instance().dispatcher(after_recharge, ShopConfig::find(reply.id()));
    if (reply.buy_diamondnum() > 0) g_scene->showReward({{ItemId::kDiamond, reply.buy_diamondnum()}});
    notifyObservers(&SystemObserver::onBuyShopItem, reply.id());
}

// ---------------------------------------------------------------- gold for diamonds

int SystemManager::getCurCoinHilt() const {
    const int level = GamePlayer::instance().getLevel();
    int coin = 0;
    // Takes the first row whose maxLevel reaches the lord's level, so the rows must ascend by
    // maxLevel. With limits 10, 20 and 30, level 15 gets the second row's gold, and level 40 keeps
    // the third's. An empty table gives 0.
    for (const CoinConfig& row : CoinConfig::rows()) {
        coin = row.coin;
        if (level <= row.maxLevel) break;
    }
    return coin;
}

std::optional<int> SystemManager::getGoldChangeCost() const {
    // A count from another day says nothing about today's price, so it is treated like a missing
    // one.
    if (!m_exchanges || m_exchangeDay != serverDay(GamePlayer::instance().getServerTime())) return {};
    const CoinPriceConfig* next = stepOf(CoinPriceConfig::rows(), *m_exchanges);
    return next ? std::optional(next->diamond) : std::nullopt;
}

void SystemManager::onGetGlodChangeInfoRequest() { Socket::instance().send(msg::msgc11313()); }
void SystemManager::onGetGlodChangeInfoReply(const msg::msgs11313& reply) {
    m_exchanges = Number::toCount(reply.cur_times());
    m_exchangeDay = serverDay(GamePlayer::instance().getServerTime());
    notifyObservers(&SystemObserver::onGetGlodChangeInfo);
}

void SystemManager::onUseGlodChangeRequest(int times) {
    msg::msgc11314 request;
    request.set_times(times);
    Socket::instance().sendAndLock(request);
}
void SystemManager::onUseGlodChangeReply(const msg::msgs11314& reply) {
    // The sum is formed in int64_t so that it can't overflow before toCount(). The stored day
    // stays as it is, so a count from an earlier day still yields no price.
    m_exchanges = Number::toCount(int64_t{m_exchanges.value_or(0)} + reply.times());
    notifyObservers(&SystemObserver::onUseGlodChange, reply);
}

int64_t SystemManager::getTotalRecharge() const { return m_info ? m_info->total_recharge_num() : 0; }

void SystemManager::setDiamondBuyInfo(const msg::msgs10200& info) {
    // The copy is stored before the event goes out, so listeners can already read the total.
    m_info = std::make_unique<msg::msgs10200>(info);
    EventDispatcher::instance().dispatcher(init_role_info);
}
