/*
 * Keeps the state of two activities from server replies and turns it into texts and states for
 * their views. In the daily one, each reply that names a leader is stored under its ranking's
 * activity id, and the day's config row leads back to it. In the festival, a reply sets the
 * recharged sum, the player's rank and the exchange counts. Its recharge and exchange rows share
 * the helpers in the unnamed namespace, which read the token count from the depot at each call, so
 * a row can open without a new reply.
 */
#include "Festivals/SecondWeek.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Item/ItemUtil.h"
#include "Match/MatchTier.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Activity1.pb.h"

static const QueueActivity<ActSecondWeekTaskQueueModel> tasks("SecondWeekTask");
static const QueueActivity<ActSecondWeekQueueModel> festival("SecondWeek");

// ---------------------------------------------------------------- daily tasks

std::string ActSecondWeekTaskQueueModel::getGroupName(int day) const {
    // A day without a ranking row falls back to the group name of the base class.
    const auto ranking = getHighestObject(day);
    return ranking ? ranking->title : ActOpenTaskQueueModel::getGroupName(day);
}

std::optional<bool> ActSecondWeekTaskQueueModel::getAllObjectState() const {
    // The default group stands for the whole activity here, so rewards of other days don't affect
    // this state.
    return getObjectStateByGroupIndex(getDefaultGroup());
}

Found<SecondWeekDayRankingConfig> ActSecondWeekTaskQueueModel::getHighestObject(int day) {
    return findIn(SecondWeekDayRankingConfig::rows(), day, &SecondWeekDayRankingConfig::day);
}

void ActSecondWeekTaskQueueModel::setCurNum(const ActivityInfo& info) {
    ActOpenTaskQueueModel::setCurNum(info);
    const auto* reply = info.as<msg::msgs12051>();
    // A reply without a name leaves the stored leader as it was. A later reply for the same
    // ranking overwrites the entry.
    if (reply && reply->has_name()) m_leaders[reply->activity_id()] = {reply->name(), reply->value()};
}

std::optional<ActSecondWeekTaskQueueModel::Leader> ActSecondWeekTaskQueueModel::getHighestDesc(int day) const {
    constexpr int kMatchDay = 7;  // on this day, the leader's value is a match tier
    const auto ranking = getHighestObject(day);
    const auto* leader = ranking ? findIn(m_leaders, ranking->activity_id) : nullptr;
    // Empty in two cases: the day has no ranking, or no leader has been stored for it yet.
    if (!leader) return {};
    const auto& [name, value] = *leader;
    return Leader{name, day == kMatchDay ? MatchTier::nameOf(value) : std::to_string(value)};
}

// ---------------------------------------------------------------- rows of the festival

namespace {
int64_t keysHeld() { return DepotManager::instance().getItemOrResCount(kSecondWeekKeyItemId1); }
// Returns the condition as a text, such as "欢乐锦球 5/20 开启". Empty for a row without a condition.
std::string openedBy(const char* text, int keys) {
    // The held count is capped at the goal, so 25 tokens for a goal of 20 read as 20/20.
    const int64_t held = std::min<int64_t>(keysHeld(), keys);
    return keys > 0 ? Serialize::format(text, ItemUtil::getName(kSecondWeekKeyItemId1), held, keys) : "";
}
void addKeys(std::vector<ActCondition>& conditions, int keys) {
    // The token condition goes in front of those already there, so a recharge row lists its tokens
    // first and its amount second. A row that needs no tokens keeps its list unchanged.
    if (keys > 0) conditions.insert(conditions.begin(), {ActCondition::kItems, keys, kSecondWeekKeyItemId1});
}
}  // namespace

std::vector<ActCondition> ActSecondRechargeModel::getCondition() const {
    std::vector<ActCondition> conditions{{ActCondition::kNumber, m_row.rmb_count}};
    addKeys(conditions, m_row.happy_count);
    return conditions;
}
// Compares the uncapped count. A row with a happy_count of 0 is valid even without a token.
bool ActSecondRechargeModel::isValid() const { return keysHeld() >= m_row.happy_count; }
std::string ActSecondRechargeModel::getDesc() const { return openedBy("Activity_opensAt", m_row.happy_count); }
std::string ActSecondRechargeModel::getLimitNum() const { return std::to_string(m_row.rmb_count); }
std::string ActSecondRechargeModel::getCurDescNum() const {
    // The shown progress stops at the row's goal: with 150 yuan recharged, a row for 100 shows
    // 100. A missing value counts as 0.
    return std::to_string(std::min<int64_t>(getQueue().getCurNum().value_or(0), m_row.rmb_count));
}
bool ActSecondRechargeModel::requestPickUp() {
    if (!isOpening()) return ActivityRowModel::requestPickUp();  // tells the player why not
    const ActivityQueueBaseModel& queue = getQueue();
    // The request needs the subcommand and id of the queue as well as the id of the row. The
    // result true means that it was sent, not that the reward was granted.
    ActivityManager::instance().onPickupNewActRewardRequest(queue.getConfig().subcmd, queue.getId(), getId());
    return true;
}

std::vector<ActCondition> ActSecondExchangeModel::getCondition() const {
    auto conditions = ActivityExchangeModel::getCondition();
    addKeys(conditions, m_row.happy_count);
    return conditions;
}
bool ActSecondExchangeModel::isValid() const { return keysHeld() >= m_row.happy_count; }
std::string ActSecondExchangeModel::getDesc() const { return openedBy("Activity_opensExchangeAt", m_row.happy_count); }

// ---------------------------------------------------------------- festival

void ActSecondWeekQueueModel::initRows() {
    addRows<ActSecondRechargeModel, SecondWeekReceiveConfig>();
    addExchanges<ActSecondExchangeModel, SecondWeekExchangeConfig>();
    addRanks<ActivityRankModel, SecondWeekRankingConfig>();
}

void ActSecondWeekQueueModel::setCurNum(const ActivityInfo& info) {
    const auto* reply = info.as<msg::msgs12048>();
    // A reply of another type must not reset the sums, so it is ignored.
    if (!reply) return;
    m_paid = reply->recharge_price();
    m_rank = Number::toCount(reply->happy_rank());
    // The two lists belong together by index. Stopping at the shorter one keeps both reads in
    // range if their lengths differ, and ids without an exchange row are skipped.
    for (int i = 0; i < std::min(reply->exchange_id_list_size(), reply->exchange_count_list_size()); ++i) {
        if (ActivityExchangeModel* row = getExchange(reply->exchange_id_list(i)))
            row->setCompleteTimes(reply->exchange_count_list(i));
    }
}

std::optional<bool> ActSecondWeekQueueModel::getAllObjectState() const {
    // An available exchange is enough for true. Otherwise getStateOrMore() decides, and its empty
    // value is passed on.
    return getAllExchangeObjectState() ? true : getStateOrMore();
}

std::optional<bool> ActSecondWeekQueueModel::getObjectStateByRuleIndex(int tab) const {
    if (tab == 0) return getAllObjectState();
    // Tab 1 leaves out the exchanges and tab 2 looks at nothing else. A tab above 2 gives false,
    // not an empty value.
    return tab == 1 ? getStateOrMore() : tab == 2 && getAllExchangeObjectState();
}

std::string ActSecondWeekQueueModel::getUITypeName(int tab) const {
    const std::string own = ActivityBase::getUITypeName(tab);
    // A name from the base class takes precedence over this default.
    return own.empty() ? "Activity.ActivitySecondWeekBaseUI" : own;
}
std::string ActSecondWeekQueueModel::getCSFileName(int tab) const {
    // Tabs 0 and 1 share the file that ends in 1, and tab 2 uses the one that ends in 2.
    return "MenuScene/NodeUI/PlayerCompeteNode" + std::to_string(std::max(tab, 1));
}
std::string ActSecondWeekQueueModel::getItemName(ActRowKind kind) const {
    return kind == ActRowKind::kExchange ? "Activity.ActivityNewYearExchangeItemView"
                                         : "Activity.ActivitySecondWeekItemView";
}
