/*
 * Keeps the leader of each ranking as the server last sent him and answers the questions of the
 * views from that copy. A request changes nothing here; the reply to it updates the leaders, then
 * notifies the observers and dispatches rescue_palace_refresh for the red dot. Replies about likes
 * and rewards patch a leader who is already stored, so they are dropped until an info reply has
 * brought one for that ranking. Box states aren't stored: they are worked out on each call from
 * the likes and the list of taken boxes.
 */
#include "Palace/RescuePalaceManager.h"

#include <algorithm>

#include "Login/LoginManager.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "WarWeek/CompetitionArea.h"
#include "proto/Activity1.pb.h"
#include "shared/court/PalaceTables.h"
#include "shared/war/PlayTypeConfig.h"

REGISTER_TABLE(CompetitionAreaBoxConfig);
REGISTER_TABLE(CompetitionMailConfig);

// The check reads the stored leaders, so the reply handlers dispatch rescue_palace_refresh only
// after they have changed them.
static const RedDot hallDot({
    .node = "PalacePanel.tep2",
    .events = {rescue_palace_refresh},
    .check = [] { return RescuePalaceManager::instance().isRedDot(); },
});

// ---------------------------------------------------------------- the leader of a ranking

RescuePalaceItemData::RescuePalaceItemData(const msg::emperor_top_role_info& info, std::vector<int> takenBoxes)
    : m_type(static_cast<RescueRankType>(info.type())),
      m_roleId(info.top_role().id()),
      m_name(info.top_role().name()),
      m_icon(info.top_role().icon()),
      m_serverId(info.top_role().server_id()),
      m_likes(info.support_value()),
      m_remainLikes(std::max(0, info.left_support_times())),
      m_taken(std::move(takenBoxes)) {}

// If the server isn't in the login list, its raw id stands in for its index in the group and the
// name stays empty.
std::string RescuePalaceItemData::getServerText() const {
    const LoginManager::ServerPtr server = LoginManager::instance().getServer(m_serverId);
    return Serialize::fill(Serialize::text("Palace_server"), server ? server->getIndexInGroup() : m_serverId,
                           server ? server->getName() : "");
}

bool RescuePalaceItemData::isMyServer() const { return m_serverId == CompetitionArea::getMergeServerId(); }

// The total replaces the old value instead of raising it by one, because other players may have
// liked him in the meantime. The remaining likes are counted down here: 3 become 2, and 0 stays 0.
void RescuePalaceItemData::addLike(int total) {
    m_likes = total;
    m_remainLikes = std::max(0, m_remainLikes - 1);
}

// Builds the boxes anew on each call from the table rows of this ranking, so the result belongs to
// the caller and doesn't follow later replies.
std::vector<RewardBox> RescuePalaceItemData::getBoxs() const {
    std::vector<RewardBox> boxes;
    for (const CompetitionAreaBoxConfig& row : CompetitionAreaBoxConfig::rows()) {
        if (row.type_id == static_cast<int>(m_type))
            boxes.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.count});
    }
    // For a leader from another server the boxes keep the state they were created with, as neither
    // his likes nor the taken boxes are applied to them.
    if (isMyServer()) refreshRewardList(boxes, m_likes, m_taken);
    return boxes;
}

bool RescuePalaceItemData::isLingQuEnabled() const {
    return std::ranges::any_of(getBoxs(), [](const RewardBox& box) { return box.state == RewardBox::State::kOpen; });
}
// This is also true for a ranking without any rows in the table, because all_of accepts an empty
// list.
bool RescuePalaceItemData::isLingQuFinish() const {
    return std::ranges::all_of(getBoxs(), [](const RewardBox& box) { return box.state == RewardBox::State::kClose; });
}

// ---------------------------------------------------------------- the hall of all leaders

RescuePalaceManager::RescuePalaceManager() {
    listenReply(&RescuePalaceManager::onRescuePalaceInfoReply);
    listenReply(&RescuePalaceManager::onRescuePalaceLikesReply);
    listenReply(&RescuePalaceManager::onRescuePalaceRewardReply);
    // The new day is only passed on to the observers. The stored leaders and their remaining likes
    // stay as they are until the next info reply.
    listen(day_passed_withoutnet, [this] { notifyObservers(&RescuePalaceObserver::onDayPassNotify); });
}

namespace {
Found<PlayTypeConfig> firstRescueWar() { return PlayTypeConfig::find(static_cast<int>(GameMapType::kRescueMap)); }
}  // namespace

// If PlayTypeConfig has no row for the rescue map, there is no date to wait for and the hall
// counts as open.
bool RescuePalaceManager::checkOpen() const {
    const GamePlayer& player = GamePlayer::instance();
    const auto war = firstRescueWar();
    return !war || player.getServerTime() >= WarCalendar::openTimeOf(*war, player.getOpenServerTime());
}

std::string RescuePalaceManager::getOpenTips() const {
    const auto war = firstRescueWar();
    // The day 0 for a missing row belongs to the case in which checkOpen is already true.
    return Serialize::format("Palace_opensOn", war ? war->open_day : 0);
}

const RescuePalaceItemData* RescuePalaceManager::getRank(RescueRankType type) const { return findIn(m_ranks, type); }

std::string RescuePalaceManager::getGiftBagName(RescueRankType type) {
    const auto honour = CompetitionMailConfig::find(static_cast<int>(type));
    return Serialize::format("Palace_gifts", honour ? honour->title : "");
}

bool RescuePalaceManager::isRedDot() const {
    // checkOpen comes first, so leaders who are already loaded can't light the dot before the hall
    // opens.
    return checkOpen() && std::ranges::any_of(m_ranks, [](const auto& rank) { return rank.second.isLingQuEnabled(); });
}

void RescuePalaceManager::onRescuePalaceInfoRequest() { Socket::instance().send(msg::msgc12058()); }

void RescuePalaceManager::onRescuePalaceLikesRequest(RescueRankType type) {
    Socket::instance().sendAndLock<msg::msgc12059>([&](auto& request) { request.set_type(static_cast<int>(type)); });
}

void RescuePalaceManager::onRescuePalaceRewardRequest(RescueRankType type, int boxId) {
    Socket::instance().sendAndLock<msg::msgc12060>([&](auto& request) {
        request.set_type(static_cast<int>(type));
        request.set_reward_id(boxId);
    });
}

void RescuePalaceManager::onRescuePalaceInfoReply(const msg::msgs12058& reply) {
    // Clearing first removes rankings that no longer have a leader. It also ends the life of the
    // objects that getRank has handed out.
    m_ranks.clear();
    // The reply has one list of taken boxes for all rankings. Each leader gets the whole list as
    // his own copy, which setGotRewardId then extends for him alone.
    const std::vector<int> taken(reply.reward_list().begin(), reply.reward_list().end());
    for (const msg::emperor_top_role_info& info : reply.rank_list())
        m_ranks.insert_or_assign(static_cast<RescueRankType>(info.type()), RescuePalaceItemData(info, taken));
    notifyObservers(&RescuePalaceObserver::onRescuePalaceInfoReply);
    EventDispatcher::instance().dispatcher(rescue_palace_refresh);
}

void RescuePalaceManager::onRescuePalaceLikesReply(const msg::msgs12059& reply) {
    const auto type = static_cast<RescueRankType>(reply.type());
    RescuePalaceItemData* rank = findIn(m_ranks, type);
    if (!rank) return;
    rank->addLike(reply.support_value());
    notifyObservers(&RescuePalaceObserver::onRescuePalaceLikesReply, type);
    EventDispatcher::instance().dispatcher(rescue_palace_refresh);
}

void RescuePalaceManager::onRescuePalaceRewardReply(const msg::msgs12060& reply) {
    const auto type = static_cast<RescueRankType>(reply.type());
    RescuePalaceItemData* rank = findIn(m_ranks, type);
    if (!rank) return;
    // The box has to be recorded before the observers are told, since they read the box states
    // again from this list.
    rank->setGotRewardId(reply.reward_id());
    notifyObservers(&RescuePalaceObserver::onRescuePalaceRewardReply, type);
    EventDispatcher::instance().dispatcher(rescue_palace_refresh);
    // The reply names only the box, so its contents come from the table. An unknown id shows no
    // reward.
    if (const auto box = CompetitionAreaBoxConfig::find(reply.reward_id())) g_scene->showReward(rewardsOf(box->reward));
}
