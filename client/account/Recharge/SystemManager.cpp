/*
 * Keeps the client's copy of the server's numbers for recharges, stamina purchases and gold
 * exchanges, and derives prices and bonuses from them with the config tables. Requests only send a
 * message; the state changes when the reply arrives, and then the observers or an event tell the
 * views. The rules for rebates and triples are in RechargeBonus, which works on m_info. That
 * message must therefore be filled by setDiamondBuyInfo() before the bonus getters reflect the
 * player.
 */
#include "Recharge/SystemManager.h"

#include <algorithm>

#include "ErrorCode.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "Util/ServerDate.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"
#include "shared/account/CoinConfig.h"
#include "shared/account/RechargeBonus.h"
#include "shared/account/ShopConfig.h"
#include "shared/account/VigorConfig.h"
#include "shared/items/ItemIds.h"

REGISTER_TABLE(VigorConfig);
REGISTER_TABLE(CoinConfig);
REGISTER_TABLE(CoinPriceConfig);

namespace {
// Called when the player has too little stamina, and when he taps the button for buying stamina in the campaign. Opens
// the dialog for buying stamina if purchases are left today. A free purchase isn't offered while the stamina is full.
void onPowerLack(Scene& scene, const ErrorOptions& options) {
    constexpr int kPowerLack = 10703;
    const SystemManager& system = SystemManager::instance();
    // Comes first, since full stamina with a free purchase pending needs neither the dialog nor
    // the tip about a lack.
    if (system.getPowerIsFull()) {
        scene.showTips(Serialize::text("System_SystemManager_1"));
        return;
    }
    const bool canBuy = system.canBuyPower();
    // `notips` silences the tip only if the dialog opens instead. When today's purchases are used
    // up, the tip appears anyway, or the player would get no response.
    if (!canBuy || !options.notips) scene.showTips(Serialize::text(std::to_string(kPowerLack)));
    if (canBuy) scene.openDialog("System.BuyPowerMain");
}
}  // namespace

// Creates m_info at once, because the getters dereference it without a check even before the
// server has sent anything.
SystemManager::SystemManager() : m_info(std::make_unique<msg::msgs10200>()) {
    listenReply(&SystemManager::onBuyPowerReply);
    listenReply(&SystemManager::onBuyShopItemReply);
    listenReply(&SystemManager::onGetGlodChangeInfoReply);
    listenReply(&SystemManager::onUseGlodChangeReply);
    ErrorFlows::add(10703, onPowerLack);
}
// Defaulted here, where Player.pb.h is included, because deleting m_info needs the complete
// message type.
SystemManager::~SystemManager() = default;

bool SystemManager::getPowerIsFull() const {
    // Full stamina blocks only a free purchase; one that costs diamonds stays possible above the
    // maximum.
    return GamePlayer::instance().getPower() >= GamePlayer::kMaxPower && getBuyPowerDiamondCost() == 0;
}

// Each row is the price of one purchase, so the number of rows is the daily limit. Five rows allow
// purchases while the count is 0 to 4.
int SystemManager::getMaxBuyPowerTimes() { return static_cast<int>(VigorConfig::rows().size()); }

int SystemManager::getBuyPowerDiamondCost() const {
    const VigorConfig* next = stepOf(VigorConfig::rows(), GamePlayer::instance().getPowBuyTime());
    return next ? next->diamond : 0;
}

bool SystemManager::canBuyPower() const { return GamePlayer::instance().getPowBuyTime() < getMaxBuyPowerTimes(); }

void SystemManager::onBuyPowerRequest() {
    if (canBuyPower() && !getPowerIsFull() && GamePlayer::instance().checkDiamond(getBuyPowerDiamondCost()))
        Socket::instance().sendAndLock(msg::msgc10204());
}

void SystemManager::onBuyPowerReply(const msg::msgs10204& reply) {
    // Takes over the server's count instead of adding one, so a repeated reply does no harm to the
    // number.
    GamePlayer::instance().setPowBuyTime(reply.buy_times());
}

void SystemManager::onBuyShopItemReply(const msg::msgs10205& reply) {
    const auto product = ShopConfig::find(reply.id());
    // Listeners of this event run before m_info changes and still see the old totals. Code that
    // needs the new state has to use onBuyShopItem(), which is sent last. The product can be null
    // here.
    EventDispatcher::instance().dispatcher(after_recharge, product);
    if (reply.buy_diamondnum() > 0 && product && product->heap > 0) {
        // Runs before the new total is stored, so addPurchase() sees the total as it was before
        // this purchase.
        RechargeBonus::addPurchase(*m_info, *product);
        m_info->set_total_recharge_num(Number::toAmount(reply.total_recharge_num()));
        g_scene->showReward({{ItemId::kDiamond, reply.buy_diamondnum()}});
    }
    *m_info->mutable_first_pay_list() = reply.first_pay_list();
    notifyObservers(&SystemObserver::onBuyShopItem, reply.id());
}

// ---------------------------------------------------------------- gold for diamonds

int SystemManager::getCurCoinHilt() const { return CoinConfig::coinAt(GamePlayer::instance().getLevel()); }

std::optional<int> SystemManager::getGoldChangeCost(int times) const {
    // A count from another day would give wrong prices, so it's treated as unknown.
    if (!m_exchanges || m_exchangeDay != serverDay(serverTime())) return {};
    int cost = 0;
    for (int i = 0; i < times; ++i) {
        // Adds up the price of each step. With 3 exchanges made and `times` 2, it looks up steps 3
        // and 4. The addition is done in 64 bits so that it can't overflow before toCount(). A
        // step without a row adds nothing.
        if (const auto* next = stepOf(CoinPriceConfig::rows(), Number::toCount(int64_t{*m_exchanges} + i)))
            cost += next->diamond;
    }
    return cost;
}

void SystemManager::onGetGlodChangeInfoRequest() { Socket::instance().send(msg::msgc11313()); }
void SystemManager::onGetGlodChangeInfoReply(const msg::msgs11313& reply) {
    // Count and day are set together, as getGoldChangeCost() trusts the count only on that day.
    m_exchanges = Number::toCount(reply.cur_times());
    m_exchangeDay = serverDay(serverTime());
    notifyObservers(&SystemObserver::onGetGlodChangeInfo);
}

void SystemManager::onUseGlodChangeRequest(int times) {
    msg::msgc11314 request;
    request.set_times(times);
    Socket::instance().sendAndLock(request);
}
void SystemManager::onUseGlodChangeReply(const msg::msgs11314& reply) {
    // This reply carries the number of new exchanges, not the total. The day stays as it is: only
    // onGetGlodChangeInfoReply() declares a count to be today's.
    m_exchanges = Number::toCount(int64_t{m_exchanges.value_or(0)} + reply.times());
    notifyObservers(&SystemObserver::onUseGlodChange, reply);
}

// ---------------------------------------------------------------- recharging

DiamondBuyReward SystemManager::getCurDiamondBuyReward() const {
    // No band means that no rebate is left. The multiple of 0 then keeps isReady() false, even
    // though the progress is at least the target of 0.
    const ExcessConfig* band = RechargeBonus::getBand(*m_info);
    return {.multiple = band ? band->multipleCount : 0,
            .progress = getTotalRecharge(),
            .target = band ? band->min_price : 0};
}

bool SystemManager::hasBuyReward() const {
    return getCurDiamondBuyReward().isReady() || std::ranges::any_of(ShopConfig::rows(), [this](const ShopConfig& row) {
               return RechargeBonus::isCycleFull(*m_info, row);
           });
}

bool SystemManager::hasHighPhaseBuyReward() const {
    // Depends only on the table, not on what the player has bought.
    return std::ranges::any_of(ShopConfig::rows(), [](const ShopConfig& row) { return row.tripleCount > 0; });
}

int SystemManager::getDiamondBuyTime(int productId) const { return RechargeBonus::getBuyTimes(*m_info, productId); }

int64_t SystemManager::getBonus(const ShopConfig& product) const { return RechargeBonus::getBonus(*m_info, product); }

std::vector<ShopItem> SystemManager::getShopItemList() const {
    constexpr int kListed = 68;  // packs with this id or a higher one aren't sold in the recharge shop
    std::vector<ShopItem> items;
    for (const ShopConfig& row : ShopConfig::rows()) {
        if (row.type != ShopConfig::kDiamonds || row.id >= kListed) continue;
        // The items point into the table's rows instead of copying them.
        items.push_back({.row = &row,
                         .remainDoubleCount = row.doubleCount - getDiamondBuyTime(row.id),
                         .isTriple = RechargeBonus::isTriple(*m_info, row),
                         .bonus = getBonus(row),
                         .cycle = RechargeBonus::getCycle(*m_info, row)});
    }
    // Packs with the same price keep the order of the table, so the list doesn't jump between
    // refreshes.
    std::ranges::stable_sort(items, {}, [](const ShopItem& item) { return item.row->price; });
    return items;
}

int64_t SystemManager::getTotalRecharge() const { return m_info->total_recharge_num(); }

void SystemManager::setDiamondBuyInfo(const msg::msgs10200& info) {
    *m_info = info;
    // The assignment above copied the raw totals; they are replaced by their toAmount() values
    // before the event, so its listeners read the converted ones.
    m_info->set_total_recharge_num(Number::toAmount(info.total_recharge_num()));
    m_info->set_last_recharge_num(Number::toAmount(info.last_recharge_num()));
    EventDispatcher::instance().dispatcher(init_role_info);
}
