/*
 * Holds the client's copy of the drum and the weekly ranking, both replaced by server replies and
 * not changed locally. The drum is requested after login data, on a new day, when the lord reaches
 * the opening level, after an item is used and when a hammer expires. Replies with hammers end in
 * take(), which updates the heroes' attributes first and then notifies the observers. The red dot
 * and the upgrade hint share one check, canRise().
 */
#include "Drum/DrumManager.h"

#include <algorithm>

#include "Hero/HeroManager.h"
#include "Metadatas/ArgConfig.h"
#include "Net/Socket.h"
#include "Player/DayEvents.h"
#include "Player/InitData.h"
#include "Player/LevelReached.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/FindIn.h"

// The callback ignores its hero, as the drum gives each one the same bonus.
static const HeroSource drumSource({.give = [](const Hero&) { return DrumManager::instance().getDrumAttr(); }});

// The red dot listens to saint_change, which HeroManager::update() sends after each change of the drum or its hammers.
static bool canRise() {
    const DrumManager& drum = DrumManager::instance();
    return DrumManager::checkOpen() && (drum.canReachNextLevel() || !drum.getIdleHammers().empty());
}
// The bag decides about items for spirit and hammers, and the lord's level about checkOpen(), so
// both events are needed besides saint_change.
static const RedDot tabDot({.node = "LordPanel.tep5",
                            .events = {saint_change, bag_changed, player_attr_changed},
                            .check = canRise});
static const FeatureUpgrade drumStep(FunctionOpenId::kDrum, canRise);

DrumManager::DrumManager() {
    DepotManager::instance().addObserver(*this);
    listen(init_data_finish, &DrumManager::onGetDrumRequest);
    listen(day_passed, &DrumManager::onGetDrumRequest);
    listen(player_attr_changed, [this](const PlayerAttrChange& change) {
        // Below this level onGetDrumRequest() sends nothing, so the drum has to be requested once
        // the level is reached.
        if (hasReached(change, getOpenLevel())) onGetDrumRequest();
    });
    listenReply<msg::msgs14700>([this](const auto& reply) {
        // getNowDrumConfig() dereferences the row of this level without a check, so the level has
        // to stay within the table: a reply with 0 becomes 1.
        m_drumLevel = std::clamp(reply.level(), 1, static_cast<int>(DrumConfig::rows().size()));
        m_fightingValue = reply.value();
        // Comes last because it makes the heroes and the observers read the level and spirit
        // stored above.
        take(reply.drum_list());
    });
    listenReply<msg::msgs14701>([this](const auto& reply) { take(reply.drum_list()); });
    listenReply<msg::msgs14702>([this](const auto& reply) {
        m_rankList.assign(reply.rank_list().begin(), reply.rank_list().end());
        // BattleDrumRankPanel takes the entry at index i for place i + 1, so the order matters.
        std::ranges::sort(m_rankList, {}, [](const auto& entry) { return entry.rank(); });
        notifyObservers(&DrumObserver::onGetRankList);
    });
}

void DrumManager::take(const google::protobuf::RepeatedPtrField<msg::msgdruminfo>& hammers) {
    const int64_t now = serverTime();
    m_drumList.assign(hammers.begin(), hammers.end());
    m_nextEnd = 0;
    for (const auto& hammer : m_drumList) {
        // Keeps the earliest end that is still ahead: at 100, ends of 90, 150 and 120 give 120.
        // Counting the 90 would make everySecond() send a request again after each reply that
        // still lists this hammer.
        if (hammer.time() > now) m_nextEnd = m_nextEnd > 0 ? std::min(m_nextEnd, hammer.time()) : hammer.time();
    }
    HeroManager::instance().update(drumSource);
    notifyObservers(&DrumObserver::onGetHammerList);
}

// Requests the drum and its hammers again when a hammer has expired.
void DrumManager::everySecond() {
    if (m_nextEnd == 0 || serverTime() <= m_nextEnd) return;
    // Cleared before the request, so that one expiry sends one request and not one each second
    // until the reply. take() sets it again.
    m_nextEnd = 0;
    onGetDrumRequest();
}

// ---------------------------------------------------------------- current state

int DrumManager::getOpenLevel() { return static_cast<int>(ArgConfig::getNumber("drum_open_level")); }
bool DrumManager::checkOpen() { return GamePlayer::instance().getLevel() >= getOpenLevel(); }
std::string DrumManager::getOpenTips() { return Serialize::format("Function_lordLevel", getOpenLevel()); }

AttributeMap DrumManager::getDrumAttr() const {
    std::vector<int> placed;
    for (const auto& hammer : m_drumList) {
        // Hammers that are activated but not placed add nothing.
        if (static_cast<GodHammerState>(hammer.state()) == GodHammerState::kUse) placed.push_back(hammer.id());
    }
    return drumAttr(m_drumLevel, placed);
}

bool DrumManager::canReachNextLevel() const {
    int64_t spirit = m_fightingValue;
    // Counts the bag as if all of it were used: 300 spirit and two items of 50 make 400.
    for (const DrumCostConfig& row : DrumCostConfig::rows())
        spirit += DepotManager::instance().getItemCount(row.id) * row.increase;
    // The check for a next level is essential, because the top level has a spirit of -1, which any
    // amount would reach.
    return getNextDrumConfig() && spirit >= getNowDrumConfig().spirit;
}

int DrumManager::getHammerAt(int pos) const {
    const auto* placed = findIn(m_drumList, pos, [](const auto& hammer) { return hammer.pos(); });
    return placed ? placed->id() : 0;
}

const msg::msgdruminfo* DrumManager::getHammerById(int id) const {
    // The result points into m_drumList, which take() refills, so callers shouldn't keep it beyond
    // the current call.
    return findIn(m_drumList, id, [](const auto& hammer) { return hammer.id(); });
}

GodHammerState DrumManager::getHammerState(int id) const {
    const auto* hammer = getHammerById(id);
    return hammer ? static_cast<GodHammerState>(hammer->state()) : GodHammerState::kLock;
}

std::vector<int> DrumManager::getIdleHammers() const {
    std::vector<int> idle;
    int placed = 0;
    for (const DrumHammerConfig& row : DrumHammerConfig::rows()) {
        const GodHammerState state = getHammerState(row.id);
        // Tested first, so that a placed hammer isn't idle even if the bag holds another of its
        // items.
        if (state == GodHammerState::kUse)
            ++placed;
        else if (state == GodHammerState::kActivated || DepotManager::instance().getItemCount(row.item_id) > 0)
            idle.push_back(row.id);
    }
    return placed < kPositions ? idle : std::vector<int>();
}

const msg::msgdrumrank* DrumManager::getSelfRankData() const {
    return findIn(m_rankList, GamePlayer::instance().getPlayerID(), [](const auto& entry) { return entry.roleid(); });
}

// ---------------------------------------------------------------- requests

void DrumManager::onGetDrumRequest() {
    if (checkOpen()) Socket::instance().send(msg::msgc14700());
}

void DrumManager::onUseGodHammerRequest(int id, int pos) {
    Socket::instance().sendAndLock<msg::msgc14701>([=](auto& request) {
        request.set_id(id);
        request.set_pos(pos);
    });
}

void DrumManager::onGetRankListRequest() { Socket::instance().send(msg::msgc14702()); }
