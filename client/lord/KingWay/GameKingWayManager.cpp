/*
 * Keeps the stages of the king way and turns the server's replies into attributes for the heroes.
 * A request goes out through the socket. Its reply updates the stages first, then the hero source,
 * then the observers, and last it sends kingway_refresh, one of the events on which the red dot is
 * checked again. The lookups rely on the stages standing in table order with consecutive ids.
 */
#include "KingWay/GameKingWayManager.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Hero/HeroManager.h"
#include "Hero/HeroSource.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "proto/Kingly.pb.h"

static const HeroSource virtuesSource({.give = [](const Hero&) {
    return GameKingWayManager::instance().getCurentAtrr();
}});
static bool canGrow() { return GameKingWayManager::instance().kingWayCanUp(); }
static const RedDot tabDot({.node = "LordPanel.tep1",
                            .events = {kingway_refresh, bag_changed, player_attr_changed},
                            .check = canGrow});
static const FeatureUpgrade virtueStep(FunctionOpenId::kWangDao, canGrow);

GameKingWayManager::GameKingWayManager() {
    for (const KinglyWayConfig& row : KinglyWayConfig::rows()) m_stages.emplace_back(row);
    listenReply(&GameKingWayManager::onGetKingWayReply);
    listen(&GameKingWayManager::onGetKingInfoReply);
}

// ---------------------------------------------------------------- the stages

const GameKingWay& GameKingWayManager::getKingWay() const {
    // Finds the first stage for which isPassed() is false. When all are passed, the last one
    // stands in, so callers still have to test isPassed(). The table needs at least one row.
    const auto current = std::ranges::find(m_stages, false, &GameKingWay::isPassed);
    return current == m_stages.end() ? m_stages.back() : *current;
}

const GameKingWay* GameKingWayManager::getNexKingWay(const GameKingWay& stage) const {
    return findIn(m_stages, stage.getId() + 1, &GameKingWay::getId);
}

const GameKingWay* GameKingWayManager::getPreKingWay(const GameKingWay& stage) const {
    // Gives null for the first stage, which the success dialog tests for.
    return findIn(m_stages, stage.getId() - 1, &GameKingWay::getId);
}

bool GameKingWayManager::kingWayCanUp() const {
    const GameKingWay& stage = getKingWay();
    return GamePlayer::instance().getLevel() >= ArgConfig::getNumber("kingcraft_open_level") && !stage.isLock() &&
           !stage.isPassed() && stage.isCanUp();
}

AttributeMap GameKingWayManager::getAttrUpTo(const GameKingWay& last, bool isFull) const {
    AttributeMap sum;
    for (const GameKingWay& stage : m_stages) {
        const bool isLast = stage.getId() == last.getId();
        // With stages 1 to 3, `last` = 2 and isFull, the sum is the current attributes of stage 1
        // plus the full ones of stage 2. The break leaves stage 3 out.
        tableAdd(sum, isLast && isFull ? stage.getAttr() : stage.getCurentAtrr());
        if (isLast) break;
    }
    return sum;
}

// ---------------------------------------------------------------- requests

void GameKingWayManager::onGetKingWayRequest(Operation operation, int virtue) {
    Socket::instance().sendAndLock<msg::msgc12701>([&](auto& request) {
        request.set_op_type(static_cast<int>(operation));
        request.set_morality_id(virtue);
    });
}

void GameKingWayManager::onGetKingInfoRequest() { Socket::instance().send(msg::msgc12700()); }

void GameKingWayManager::setKingWayData(const msg::msgkinglywayinfo& info) {
    for (GameKingWay& stage : m_stages) stage.setData(info);
    // The heroes come after the stages, because virtuesSource reads its attributes from them.
    HeroManager::instance().update(virtuesSource);
}

void GameKingWayManager::onGetKingWayReply(const msg::msgs12701& reply) {
    setKingWayData(reply.kingly_way_info());
    // Raising (1) and raising far (2) both arrive as false; 3 is the break-through.
    notifyObservers(&KingWayObserver::onGetKingWay, reply.op_type() == static_cast<int>(Operation::kBreak));
    EventDispatcher::instance().dispatcher(kingway_refresh);
}

void GameKingWayManager::onGetKingInfoReply(const msg::msgs12700& reply) {
    setKingWayData(reply.kingly_way_info());
    notifyObservers(&KingWayObserver::onGetKingInfo);
    EventDispatcher::instance().dispatcher(kingway_refresh);
}
