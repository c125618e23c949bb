/*
 * Runs two prize wheels on shared templates. A request is checked, drawPrizes() fills the reply,
 * the price is taken, and winPrizes() then counts the draws and spreads the news of rare prizes.
 * This order matters, because a lord who can't pay must leave no trace in the counts or lists.
 * Each wheel keeps its own Wishes for a lord, found by the activity's id. The beasts add luck,
 * which opens boxes, and devotion, which ranks the lords for a reward at the end, while the red
 * heroes open boxes by the number of draws.
 */
#include <algorithm>
#include <array>

#include "Calendar.h"
#include "People.h"
#include "ServerTables.h"
#include "Util/FindIn.h"
#include "activities/Activities.h"
#include "activities/Tickets.h"
#include "items/Pool.h"
#include "proto/Activity1.pb.h"
#include "proto/Activity2.pb.h"
#include "shared/activities/ActivityUtil.h"
#include "shared/activities/WishTables.h"
#include "shared/heroes/BeastTables.h"
#include "shared/items/ItemConfig.h"
#include "social/Mail.h"

// The wishing wheels of the beasts (神兽祈愿) and of the red heroes (红将转盘, on the screen 魔将召唤).

namespace {

using namespace NewActivityType;
constexpr int kNoBlessing = 12055, kFirstDevotion = 30;

// Both wheels use this type, but luck, devotion, blessings and `blessed` matter only to the
// beasts.
struct Wishes {
    int draws = 0, luck = 0, devotion = kFirstDevotion, blessings = 0;
    std::vector<msg::monsterdrawrecord> records;  // rare prizes that lords have won, the newest first
    std::map<int64_t, int> blessed;  // how often this lord has blessed computer-controlled lords, by their ids
    SAVED_AS("Wishes", draws, luck, devotion, blessings, records, blessed);
};
// Returns the pool of prizes. The pool changes each time the activity comes, but not while the activity runs. The end
// of the run decides which turn it is, because a changed calendar can let this turn begin later than the run.
int wheelPool(Peer& peer, int activityId, int pools) {
    const ActivityCalendarConfig& row = *ActivityCalendarConfig::find(activityId);
    const auto window = windowOf(peer, activityId);
    const auto turn = fromServerDay(row.first_day, row.days, row.every).at(window ? window->end : now());
    // Turns count from 1 and the pools go round. With 4 pools, turn 4 gives pool 4 and turn 5
    // gives pool 1 again. Without a turn, it is pool 1.
    return turn ? (turn->number - 1) % pools + 1 : 1;
}

struct BlessingsToday {
    int given = 0;
    SAVED_AS("BlessingsToday", given);
};
// Refuses if the activity isn't running.
Wishes& wishesOf(Peer& peer, int activityId) {
    // ranking() and the conditions of the rewards call stateIn() directly and so do without this
    // check.
    if (!isRunning(peer, activityId)) refuse(kConditionNotMet);
    return stateIn<Wishes>(peer, activityId);
}

void note(Wishes& wishes, const std::string& name, int itemId, int64_t count) {
    constexpr size_t kMax = 20;
    msg::monsterdrawrecord record;
    record.set_name(name);
    record.set_item_name(ItemConfig::find(itemId)->name);
    record.set_item_count(static_cast<int>(count));
    wishes.records.insert(wishes.records.begin(), record);
    // Records are added one at a time, so dropping one is enough to keep the limit.
    if (wishes.records.size() > kMax) wishes.records.pop_back();
}

// Returns the lord's data. At first, the list of winners contains computer-controlled lords, so that it is never empty.
template <class Table>
Wishes& begun(Peer& peer, int activityId, int pool) {
    Wishes& wishes = wishesOf(peer, activityId);
    // winPrizes() relies on this for rivals who haven't looked at the wheel yet. If it noted a
    // real win in their empty list directly, this check would then keep the computer-controlled
    // winners out.
    if (!wishes.records.empty()) return wishes;
    // Each rare prize of the pool goes to another lord, from index 9 on. As note() puts each
    // record in front, the last row of the table ends up first in the list.
    size_t next = 9;
    for (const Table& row : Table::rows()) {
        if (row.pool == pool && row.isRare) note(wishes, lords().at(next++).name, row.item, row.num);
    }
    return wishes;
}

// Draws the prizes and adds them to the reply. If the lord can pay, they must then be passed to winPrizes().
template <class Table, class Reply>
std::vector<const Table*> drawPrizes(Peer& peer, int activityId, int pool, int draws, Reply& reply) {
    // Weights of common and rare prizes. A lord can win a rare prize after kFirstRare draws.
    constexpr int kCommon = 30, kRare = 1, kFirstRare = 30;
    // The count stands as it was before this request. A lord with 25 draws who draws ten more
    // can't win a rare prize in any of them, but with 30 he can from the first.
    const Wishes& wishes = wishesOf(peer, activityId);
    std::vector<std::pair<int, int>> weights;
    for (const Table& row : Table::rows()) {
        // The weights apply to each row, not to each group. With 10 common and 2 rare rows they
        // add up to 302, so 2 of 302 draws are rare, about 0.7 %.
        if (row.pool == pool && (!row.isRare || wishes.draws >= kFirstRare))
            weights.emplace_back(row.id, row.isRare ? kRare : kCommon);
    }
    std::vector<const Table*> drawn;
    for (int i = 0; i < draws; ++i) {
        const Table& row = *Table::find(drawByWeight(weights));
        reply.add_item_list(row.item);
        reply.add_count_list(row.num);
        drawn.push_back(&row);
    }
    return drawn;
}

// Counts the draws and returns their items. Rare prizes appear in the lists of all players whose activity began at the
// same time.
template <class Table>
ItemCounts winPrizes(Peer& peer, int activityId, int pool, const std::vector<const Table*>& drawn) {
    ItemCounts won;
    for (const Table* row : drawn) {
        addItems(won, {{row->item, row->num}});
        if (!row->isRare) continue;
        asEachRival(peer, activityId, [&](Peer& player) {
            note(begun<Table>(player, activityId, pool), lordOf(peer).name, row->item, row->num);
        });
    }
    // Common prizes count as well. The total brings rare prizes within reach and opens the boxes
    // of the red heroes.
    wishesOf(peer, activityId).draws += static_cast<int>(drawn.size());
    return won;
}

void checkDraws(Peer& peer, int activityId, int draws) {
    const auto times = ActivityTimeConfig::find(activityId);
    const bool isOpen = isRunning(peer, activityId) && attrOf(peer, PlayerAttr::level) >= times->level_min;
    if (!isOpen || (draws != 1 && draws != 10)) refuse(kConditionNotMet);
}

template <class Reply>
void describe(Peer& peer, int activityId, int pool, const Wishes& wishes, Reply& reply) {
    reply.set_pool_id(pool);
    for (const int box : claimedRowsOf(peer, activityId)) reply.add_reward_list(box);
    for (const auto& record : wishes.records) *reply.add_record_list() = record;
}

// ---------------------------------------------------------------- the beasts

constexpr int kBlessingsADay = 3;

int beastPool(Peer& peer) {
    constexpr int kPools = 4;
    return wheelPool(peer, kAnimalTable, kPools);
}

// Returns the ranking of three computer-controlled lords and all players whose activity began at the same time.
std::vector<msg::monsterdrawrole> ranking(Peer& peer) {
    // What the three gain by the end, on top of the devotion that everyone starts with. The first
    // ends at 30 + 780 = 810, which a player reaches with 156 draws at 5 each.
    constexpr std::array kPaid{780, 405, 280}, kBlessed{24, 11, 9};
    std::vector<msg::monsterdrawrole> roles;
    std::map<int64_t, int> blessed;
    const auto add = [&roles](const Lord& lord, int64_t value, int blessings) {
        auto& role = roles.emplace_back();
        role.set_id(lord.id);
        role.set_icon(lord.icon);
        role.set_name(lord.name);
        role.set_value(value);
        role.set_bened_value(blessings);
    };
    // The players must come first. Their `blessed` counts have to be added up before the
    // computer-controlled lords are entered below, and the stable sort then leaves a player ahead
    // of such a lord with equal devotion.
    asEachRival(peer, kAnimalTable, [&add, &blessed](Peer& player) {
        const Wishes& wishes = stateIn<Wishes>(player, kAnimalTable);
        add(lordOf(player), wishes.devotion, wishes.blessings);
        for (const auto& [id, times] : wishes.blessed) blessed[id] += times;
    });
    const auto soFar = [&peer](int atEnd) { return static_cast<int>(grownSoFar(peer, kAnimalTable, atEnd)); };
    for (size_t i = 0; i < kPaid.size(); ++i) {
        const Lord& lord = lords().at(1 + i);
        // The blessings that players really gave come on top of those that grow with time.
        add(lord, kFirstDevotion + soFar(kPaid.at(i)), soFar(kBlessed.at(i)) + blessed[lord.id]);
    }
    // Only devotion decides the order. Blessings are shown but move nobody up.
    std::ranges::stable_sort(roles, std::greater(), &msg::monsterdrawrole::value);
    return roles;
}

// On the last day, the first three places get a reward.
void payDevotion(Peer& peer, int) {
    // This is called after other days of the activity too, and pays only once the window is over.
    if (windowOf(peer, kAnimalTable)->end > now()) return;
    const std::vector<msg::monsterdrawrole> places = ranking(peer);
    // Places count from 0 here. A lord who isn't found gets the size of the list, which is at
    // least 3 because of the computer-controlled lords, and so no reward. Those lords take up
    // places as well, so a player behind three of them gets nothing.
    const auto place = std::ranges::find(places, peer.role().id, &msg::monsterdrawrole::id) - places.begin();
    if (place >= 3) return;
    const AnimalsActivityMailConfig& row = *AnimalsActivityMailConfig::find(beastPool(peer));
    sendMail(peer.role().id, "虔诚榜", "神兽祈愿落幕，您在虔诚榜中名列第" + std::to_string(place + 1) + "，特此奖赏。",
             place == 0 ? row.reward : row.common_reward);
}

const Activity beasts({
    .id = kAnimalTable,
    .window = byCalendar,
    .rewards = rewardsOf<AnimalsActivityLuckyConfig>([](Peer& peer, const auto& row) {
        return stateIn<Wishes>(peer, kAnimalTable).luck >= row.lucky_count;
    }),
    .afterDay = payDevotion,
});

const Rule beastState([](Peer& peer, const msg::msgc12056&, msg::msgs12056& reply) {
    const int pool = beastPool(peer);
    // Refuses outside the run and fills an empty list of winners, so it has to come before
    // describe().
    const Wishes& wishes = begun<AnimalsActivityItemConfig>(peer, kAnimalTable, pool);
    describe(peer, kAnimalTable, pool, wishes, reply);
    // For the beasts this field carries the devotion, while the reply for the red heroes carries
    // the number of draws in it.
    reply.set_buy_times(wishes.devotion);
    reply.set_lucky_value(wishes.luck);
    reply.set_bened_times(kBlessingsADay - peer.role().today<BlessingsToday>().given);
    for (const auto& role : ranking(peer)) *reply.add_rank_role_list() = role;
});

const Rule pray([](Peer& peer, const msg::msgc12053& request) {
    constexpr int kLuck = 5, kDevotion = 5;  // added by each draw
    const int draws = request.draw_times();
    checkDraws(peer, kAnimalTable, draws);
    const AnimalsActivityConfig& row = *AnimalsActivityConfig::find(1);
    Wishes& wishes = wishesOf(peer, kAnimalTable);
    const int pool = beastPool(peer);
    msg::msgs12053 reply;
    const auto drawn = drawPrizes<AnimalsActivityItemConfig>(peer, kAnimalTable, pool, draws, reply);
    // The second number of the pair is the price of one missing ticket, even for ten draws. With 4
    // tickets, ten draws cost these and 6 times priceOfTen.second. If the lord can't pay, the
    // drawn prizes are dropped with the unsent reply.
    refuseIf(spendTickets(peer, row.ticket, (draws == 1 ? row.price : row.priceOfTen).second, draws));
    const ItemCounts won = winPrizes(peer, kAnimalTable, pool, drawn);
    // Luck stops at its maximum, while devotion goes on growing. Ten draws add 50 to each, so a
    // new lord's devotion goes from 30 to 80.
    wishes.luck = std::min(wishes.luck + kLuck * draws, row.max_lucky_count);
    wishes.devotion += kDevotion * draws;
    peer.send(reply);
    giveItems(peer, won);
});

const Rule luckBox([](Peer& peer, const msg::msgc12054& request, msg::msgs12054&) {
    claimReward(peer, kAnimalTable, request.box_id());
});

const Rule bless([](Peer& peer, const msg::msgc12055& request, msg::msgs12055&) {
    Wishes& own = wishesOf(peer, kAnimalTable);
    int& given = peer.role().today<BlessingsToday>().given;
    if (given >= kBlessingsADay) refuse(kNoBlessing);
    const int64_t target = request.target_role_id();
    // A blessing for a player is stored with the player who receives it. For a computer-controlled
    // lord the giver keeps the count in `blessed`, and ranking() adds these counts up over the
    // players it lists.
    const bool isPlayer = asPlayer(target, [](Peer& player) { ++wishesOf(player, kAnimalTable).blessings; });
    if (!isPlayer && !findComputerLord(target)) refuse(kNoSuchLord);
    if (!isPlayer) ++own.blessed[target];
    // Counted only after the target is known, so an id that belongs to nobody doesn't use up one
    // of the day's blessings.
    ++given;
    giveItems(peer, AnimalsActivityConfig::find(1)->support_reward);
});

const Rule exchangeSouls([](Peer& peer, const msg::msgc12064& request, msg::msgs12064&) {
    // The lord pays with the soul that belongs to the first item of the reward for first place, so
    // the pool of this turn decides what he can exchange.
    const int source = soulOf(AnimalsActivityMailConfig::find(beastPool(peer))->reward.front().first);
    const auto offers = ArgConfig::getList("animals_exchange_list");
    const bool isOffered = std::ranges::count(offers, request.excharge_itemid()) > 0;
    // The list of offers may contain the source itself, which is therefore ruled out separately. A
    // negative count would turn the price below into a gain.
    if (!isRunning(peer, kAnimalTable) || !isOffered || request.excharge_itemid() == source || request.count() <= 0)
        refuse(kConditionNotMet);
    refuseIf(spend(peer, {{source, request.count()}}));
    // Souls are exchanged one for one.
    giveItems(peer, {{request.excharge_itemid(), request.count()}});
});

// ---------------------------------------------------------------- the red heroes

int heroPool(Peer& peer) {
    constexpr int kPools = 2;
    return wheelPool(peer, kRedHeroTable, kPools);
}
const Activity heroes({
    .id = kRedHeroTable,
    .window = byCalendar,
    .rewards = rewardsOf<RedHeroCountRewardConfig>([](Peer& peer, const auto& row) {
        // A row of the other pool stays closed, however many draws the lord has made.
        return row.pool == heroPool(peer) && stateIn<Wishes>(peer, kRedHeroTable).draws >= row.lucky_count;
    }),
});

const Rule heroState([](Peer& peer, const msg::msgc12061&, msg::msgs12061& reply) {
    const int pool = heroPool(peer);
    const Wishes& wishes = begun<RedHeroActivityItemConfig>(peer, kRedHeroTable, pool);
    describe(peer, kRedHeroTable, pool, wishes, reply);
    reply.set_buy_times(wishes.draws);
});

const Rule summon([](Peer& peer, const msg::msgc12062& request, msg::msgs12062& reply) {
    const int draws = request.draw_times();
    checkDraws(peer, kRedHeroTable, draws);
    // As with the beasts, this is the price of one missing ticket and not of the whole request.
    // With 7 tickets, ten draws cost these and 3 times the price for ten.
    const int price = argOf(draws == 1 ? "red_hero_onetime_cost" : "red_hero_tentime_cost");
    const int pool = heroPool(peer);
    const auto drawn = drawPrizes<RedHeroActivityItemConfig>(peer, kRedHeroTable, pool, draws, reply);
    refuseIf(spendTickets(peer, argOf("red_hero_cost_item"), price, draws));
    // winPrizes() may run only here, after the payment, because it raises the count and tells the
    // rivals.
    giveItems(peer, winPrizes(peer, kRedHeroTable, pool, drawn));
});

const Rule countBox([](Peer& peer, const msg::msgc12063& request, msg::msgs12063&) {
    claimReward(peer, kRedHeroTable, request.reward_id());
});

}  // namespace
