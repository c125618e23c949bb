/*
 * Keeps the state of two wishing wheels and turns the server's replies into prizes, boxes and
 * places for the light. The common code handles draws, boxes and general info; each wheel adds its
 * own messages and tables. Requests just send, and the state changes when the reply arrives. A
 * draw is followed by a new request for the info, so the score, and with it the boxes, catches up
 * through takeInfo(). The pool from that info selects the rows of the tables, which is why prizes
 * and boxes are built anew at each call.
 */
#include "Draws/WishActivity.h"

#include <algorithm>
#include <numeric>

#include "Activity/NewActivityManager.h"
#include "Item/ItemUtil.h"
#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "Net/Socket.h"
#include "Player/GamePlayer.h"
#include "Rewards/SumRewards.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/Number.h"
#include "proto/Activity1.pb.h"
#include "proto/Activity2.pb.h"
#include "shared/activities/WishTables.h"

REGISTER_TABLE(AnimalsActivityConfig);
REGISTER_TABLE(AnimalsActivityItemConfig);
REGISTER_TABLE(AnimalsActivityLuckyConfig);
REGISTER_TABLE(AnimalsActivityMailConfig);
REGISTER_TABLE(RedHeroActivityItemConfig);
REGISTER_TABLE(RedHeroCountRewardConfig);

namespace {

const TimedActivity<ActivitykAnimalTable> beasts({NewActivityType::kAnimalTable});
const TimedActivity<ActivitykRedHeroTable> redHeroes({NewActivityType::kRedHeroTable});

// Returns the prizes of a pool, at most one for each place of the wheel.
template <class Table>
std::vector<PrizeWheel::Prize> prizesOf(int pool) {
    constexpr size_t kPlaces = 12;
    std::vector<PrizeWheel::Prize> prizes;
    for (const auto& row : Table::rows()) {
        // Rows keep their order in the table, which becomes the order on the wheel. Rows of the
        // pool beyond the twelfth are left out.
        if (row.pool == pool && prizes.size() < kPlaces) prizes.push_back({{row.item, row.num}, row.isRare});
    }
    return prizes;
}

}  // namespace

// ---------------------------------------------------------------- common code

std::vector<RewardBox> WishActivity::getRewardList() const {
    std::vector<RewardBox> all = getBoxes();
    // getBoxes() knows just the table's values. The states are worked out here from the current
    // score and the boxes already taken, so no stored state can grow stale.
    refreshRewardList(all, m_score, m_taken);
    return all;
}

bool WishActivity::hasRewardCanReceive() const {
    const std::vector<RewardBox> all = getRewardList();
    return std::ranges::count(all, RewardBox::State::kOpen, &RewardBox::state) > 0;
}

template <class Reply>
void WishActivity::takeInfo(const Reply& reply, int score) {
    // The score is a parameter because the two replies keep it in different fields. Everything is
    // replaced rather than added to, so a repeated reply doesn't double the records.
    m_pool = reply.pool_id();
    m_score = score;
    m_taken.assign(reply.reward_list().begin(), reply.reward_list().end());
    m_records.clear();
    for (const msg::monsterdrawrecord& each : reply.record_list())
        m_records.push_back({each.name(), each.item_name(), each.item_count()});
    changed();
}

template <class Reply>
void WishActivity::listenToDraws() {
    listen<Reply>([this](const Reply& reply) {
        // Observers get null, so that they learn of the refusal too.
        if (isRefused(reply)) return notifyDrawn(nullptr);
        RewardList won;
        // Items and counts come as two parallel lists. If their lengths differ, the surplus
        // entries are ignored.
        for (int i = 0; i < std::min(reply.item_list_size(), reply.count_list_size()); ++i)
            won.emplace_back(reply.item_list(i), reply.count_list(i));
        onGetActivityInfoRequest(getId());
        const PrizeDraw draw = drawOf(won);
        // `draw` is a local variable, so observers must copy what they need beyond this call.
        notifyDrawn(&draw);
    });
    askAfterRecharge();
}

// The light stops at the prize of each draw, unless the prize isn't on the wheel. The list of prizes contains each item
// only once, with the total number.
PrizeDraw WishActivity::drawOf(const RewardList& won) const {
    const std::vector<PrizeWheel::Prize> prizes = getPrizes();
    PrizeDraw draw{.places = {}, .prizes = sumRewards(won)};
    for (const RewardItem& item : won) {
        // The count must match too, because the wheel may hold the same item in different amounts.
        const auto isIt = [&](const auto& prize) { return prize.item.id == item.id && prize.item.count == item.count; };
        // Goes through the single draws, not the sums. If a prize of one item 5 at place 3 is won
        // twice, the places are 3 and 3, but the prizes have one entry with the count 2. A draw
        // that isn't found adds no place, so there can be fewer places than draws.
        const auto place = std::ranges::find_if(prizes, isIt);
        if (place != prizes.end()) draw.places.push_back(static_cast<int>(place - prizes.begin()) + 1);
    }
    return draw;
}

void WishActivity::onBoxTaken(int boxId) {
    // Marks the box as taken at once, without waiting for new info, so the observers told below
    // already see its new state. An unknown id is marked as well, but shows no reward.
    m_taken.push_back(boxId);
    const std::vector<RewardBox> all = getBoxes();
    if (const RewardBox* box = findIn(all, boxId, &RewardBox::id)) g_scene->showReward(box->reward);
    boxes().notifyObservers(&RewardBoxObserver::onGetTurnBox);
    changed();
}

// ---------------------------------------------------------------- beasts

ActivitykAnimalTable::ActivitykAnimalTable(int id) : WishActivity(id) {
    listenReply(&ActivitykAnimalTable::onGetActivityInfoReply);
    listenToDraws<msg::msgs12053>();
    listenReply<msg::msgs12054>([this](const msg::msgs12054& reply) { onBoxTaken(reply.box_id()); });
    listenReply<msg::msgs12055>([this](const msg::msgs12055&) {
        if (const auto row = AnimalsActivityConfig::find(1)) g_scene->showReward(rewardsOf(row->support_reward));
        // A blessing changes the times left and the ranking, which this reply isn't used for; new
        // info brings them.
        onGetActivityInfoRequest(getId());
    });
    listenReply<msg::msgs12064>([this](const msg::msgs12064& reply) {
        // The count isn't taken from the reply but from m_exchanged, which onExchangeRequest() has
        // set.
        g_scene->showReward({{reply.excharge_itemid(), m_exchanged}});
        m_exchanges.notifyObservers(&AnimalTableObserver::onExchangeAnimal);
    });
}

std::string ActivitykAnimalTable::getName(int tab) const {
    return tab == 0 ? WishActivity::getName() : Serialize::text("Wish_exchange");
}
std::string ActivitykAnimalTable::getUITypeName(int tab) const {
    return tab == 2 ? "GodBeast.AnimalsTurnTableExchangeNode" : "NewActivity.AnimalsTurnTableNode";
}
std::vector<PrizeWheel::Prize> ActivitykAnimalTable::getPrizes() const {
    return prizesOf<AnimalsActivityItemConfig>(getPool());
}
std::string ActivitykAnimalTable::getHelpTips() const {
    const auto row = AnimalsActivityMailConfig::find(getPool());
    if (!row) return "";
    // Gives texts such as "name*3" from the first pair, so the list must not be empty.
    const auto nameOf = [](const ItemPairs& rewards) {
        return ItemUtil::getName(rewards.front().first) + "*" + std::to_string(rewards.front().second);
    };
    return Serialize::format("AnimalsActivity", nameOf(row->reward), nameOf(row->common_reward));
}

TicketCost ActivitykAnimalTable::getTickets(ActPrizeDrawType type) const {
    const auto row = AnimalsActivityConfig::find(1);
    if (!row) return {};
    // TicketCost multiplies this by the number of missing tickets. priceOfTen is therefore used as
    // the price of one ticket within a larger draw, not as the sum for ten.
    const int price = (type == ActPrizeDrawType::kOnce ? row->price : row->priceOfTen).second;
    return {.ticket = row->ticket, .price = price, .draws = drawsOf(type)};
}

std::vector<RewardBox> ActivitykAnimalTable::getBoxes() const {
    std::vector<RewardBox> all;
    // These boxes are the same for every pool, unlike those of the red heroes.
    for (const AnimalsActivityLuckyConfig& row : AnimalsActivityLuckyConfig::rows())
        all.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.lucky_count});
    return all;
}

bool ActivitykAnimalTable::hasRewardCanReceive() const {
    // A blessing left counts as something to collect, but not while the ranking is empty, as there
    // would be nobody to bless.
    return (m_blessTimes > 0 && !m_ranking.empty()) || WishActivity::hasRewardCanReceive();
}

int ActivitykAnimalTable::getLuckBestReward() const {
    const auto row = AnimalsActivityMailConfig::find(getPool());
    // The first item of the pool's reward is the beast that the page shows in the wheel; 0 means
    // that there is none.
    return row && !row->reward.empty() ? row->reward.front().first : 0;
}

int64_t ActivitykAnimalTable::getBlessNum() const {
    // The player's blessing is known just from his own entry in the ranking. If he isn't in it,
    // the result is 0.
    const auto* own = findIn(m_ranking, GamePlayer::instance().getPlayerID(), &WishRank::id);
    return own ? own->blessing : 0;
}

void ActivitykAnimalTable::onGetActivityInfoReply(const msg::msgs12056& reply) {
    m_ranking.clear();
    for (const msg::monsterdrawrole& role : reply.rank_role_list())
        m_ranking.push_back({.id = role.id(),
                             .name = role.name(),
                             .icon = role.icon(),
                             .devotion = Number::toAmount(role.value()),
                             .blessing = Number::toAmount(role.bened_value())});
    const auto sumOf = [this](int64_t WishRank::* value) {
        // The start value is int64_t because accumulate adds in the type of its start value, and
        // an int could overflow.
        return std::accumulate(m_ranking.begin(), m_ranking.end(), int64_t{0},
                               [value](int64_t sum, const WishRank& rank) { return sum + rank.*value; });
    };
    const int64_t devotion = sumOf(&WishRank::devotion), blessing = sumOf(&WishRank::blessing);
    const auto share = [](int64_t part, int64_t whole) {
        // A share is a percentage of the sum over the ranked lords. Devotions of 60, 30 and 30 add
        // up to 120 and give 50, 25 and 25. If nobody has any, the share is 0 instead of a
        // division by zero.
        return whole > 0 ? 100 * static_cast<float>(part) / static_cast<float>(whole) : 0;
    };
    for (WishRank& rank : m_ranking) {
        rank.devotionShare = share(rank.devotion, devotion);
        rank.blessingShare = share(rank.blessing, blessing);
    }
    m_blessTimes = Number::toCount(reply.bened_times());
    m_devotion = Number::toAmount(reply.buy_times());
    // Comes last because takeInfo() ends with changed(): whoever is told by it must find the new
    // ranking, bless times and devotion in place.
    takeInfo(reply, Number::toCount(reply.lucky_value()));
}

void ActivitykAnimalTable::onGetActivityInfoRequest(int) { Socket::instance().send(msg::msgc12056()); }

void ActivitykAnimalTable::onActivityPrizeDrawRequest(ActPrizeDrawType type) {
    // If this fails, nothing is sent and the observers hear nothing.
    if (!isUpdating()) return;
    Socket::instance().sendAndLock<msg::msgc12053>([type](auto& request) { request.set_draw_times(drawsOf(type)); });
}
void ActivitykAnimalTable::onGetTurnBoxRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc12054>([boxId](auto& request) { request.set_box_id(boxId); });
}
void ActivitykAnimalTable::onBlessingRequest(int rank) {
    // Ranks count from 1, so rank 1 is entry 0, and a rank of 0 must not be passed. The check
    // keeps a free place from reading past the end.
    if (rank > static_cast<int>(m_ranking.size())) return g_scene->showTipByKey("Wish_nobody");
    const int64_t target = m_ranking[static_cast<size_t>(rank) - 1].id;
    Socket::instance().sendAndLock<msg::msgc12055>([target](auto& request) { request.set_target_role_id(target); });
}
void ActivitykAnimalTable::onExchangeRequest(int itemId, int64_t count) {
    // Kept for the reply's handler, which shows the reward with this count.
    m_exchanged = count;
    Socket::instance().sendAndLock<msg::msgc12064>([=](auto& request) {
        request.set_excharge_itemid(itemId);
        // The message takes an int, so the count has to fit into one.
        request.set_count(static_cast<int>(count));
    });
}

// ---------------------------------------------------------------- red heroes

ActivitykRedHeroTable::ActivitykRedHeroTable(int id) : WishActivity(id) {
    listenReply<msg::msgs12061>(
        [this](const msg::msgs12061& reply) { takeInfo(reply, Number::toCount(reply.buy_times())); });
    listenToDraws<msg::msgs12062>();
    listenReply<msg::msgs12063>([this](const msg::msgs12063& reply) { onBoxTaken(reply.reward_id()); });
}

std::vector<PrizeWheel::Prize> ActivitykRedHeroTable::getPrizes() const {
    return prizesOf<RedHeroActivityItemConfig>(getPool());
}
std::string ActivitykRedHeroTable::getHelpTips() const { return Serialize::text("RedHeroActivity"); }

TicketCost ActivitykRedHeroTable::getTickets(ActPrizeDrawType type) const {
    const auto constant = [](const char* name) { return static_cast<int>(ArgConfig::getNumber(name)); };
    return {.ticket = constant("red_hero_cost_item"),
            .price = constant(type == ActPrizeDrawType::kOnce ? "red_hero_onetime_cost" : "red_hero_tentime_cost"),
            .draws = drawsOf(type)};
}

std::vector<RewardBox> ActivitykRedHeroTable::getBoxes() const {
    std::vector<RewardBox> all;
    for (const RedHeroCountRewardConfig& row : RedHeroCountRewardConfig::rows()) {
        // Each pool has its own boxes, so the list changes when takeInfo() stores another pool.
        if (row.pool == getPool())
            all.push_back({.id = row.id, .reward = rewardsOf(row.reward), .times = row.lucky_count});
    }
    return all;
}

void ActivitykRedHeroTable::onGetActivityInfoRequest(int) { Socket::instance().send(msg::msgc12061()); }

void ActivitykRedHeroTable::onActivityPrizeDrawRequest(ActPrizeDrawType type) {
    if (!isUpdating()) return;
    Socket::instance().sendAndLock<msg::msgc12062>([type](auto& request) { request.set_draw_times(drawsOf(type)); });
}
void ActivitykRedHeroTable::onGetTurnBoxRequest(int boxId) {
    Socket::instance().sendAndLock<msg::msgc12063>([boxId](auto& request) { request.set_reward_id(boxId); });
}
