/*
 * Handles buying stamina: what is offered when it runs short, the request to the server and its
 * reply. The price table sets both the cost and the daily limit, compared with the purchase count
 * in GamePlayer. That count changes here only when a reply without an error arrives.
 */
#include "System/SystemManager.h"

#include "ErrorCode.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "System/VigorConfig.h"
#include "proto/Player.pb.h"

REGISTER_TABLE(VigorConfig);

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
    // "notips" silences the tip only if the purchase dialog opens instead; otherwise the player
    // would see no reaction.
    if (!canBuy || !options.notips) scene.showTips(Serialize::text(std::to_string(kPowerLack)));
    if (canBuy) scene.openDialog("System.BuyPowerMain");
}
}  // namespace

SystemManager::SystemManager() {
    listen(&SystemManager::onBuyPowerReply);
    ErrorFlows::add(10703, onPowerLack);
}
// Defined here because unique_ptr needs the complete msgs10200, which the header only declares.
SystemManager::~SystemManager() = default;

bool SystemManager::getPowerIsFull() const {
    const auto& prices = VigorConfig::rows();
    const GamePlayer& player = GamePlayer::instance();
    if (player.getPower() < GamePlayer::kMaxPower || prices.empty()) return false;
    // Past the end, the last row's price holds: with 3 rows and 5 purchases, row 2.
    const size_t next = std::min(static_cast<size_t>(player.getPowBuyTime()), prices.size() - 1);
    return prices[next].diamond == 0;
}

// One row per purchase: with 3 rows, counts 0 to 2 may buy.
bool SystemManager::canBuyPower() const {
    return GamePlayer::instance().getPowBuyTime() < static_cast<int>(VigorConfig::rows().size());
}

void SystemManager::onBuyPowerRequest() { Socket::instance().sendAndLock(msg::msgc10204()); }

void SystemManager::onBuyPowerReply(const msg::msgs10204& reply) {
    if (reply.err_code() != 0) return g_scene->handleErrorCode(reply.err_code());
    GamePlayer::instance().setPowBuyTime(reply.buy_times());
}

void SystemManager::setDiamondBuyInfo(const msg::msgs10200& info) {
    m_info = std::make_unique<msg::msgs10200>(info);
    EventDispatcher::instance().dispatcher(init_role_info);
}
