/*
 * Players spin one of two slot wheels for tickets or diamonds, and each wheel draws from its own
 * rows of OneArmItemConfig. A play request draws all its spins first, then takes the price, and
 * only after that raises the day's count, records notable wins and gives the items. The count in
 * SpinsToday belongs to the lord and decides both his lucky first spin and the boxes he may open.
 * RouletteWinners belongs to the world and feeds the news in the state reply.
 */
#include <algorithm>

#include "People.h"
#include "Util/FindIn.h"
#include "activities/Activities.h"
#include "activities/Tickets.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Activity1.pb.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/activities/HappyPlayTables.h"
#include "shared/items/ItemConfig.h"

// The slot roulettes (珍宝转盘, 藏兵阁). A spin brings three items, and the number of spins on a day opens boxes.

namespace {

using namespace NewActivityType;
constexpr int kReels = 3;

struct SpinsToday {
    std::map<int, int> counts;  // by activity
    SAVED_AS("SpinsToday", counts);
};
int& spinsOf(Peer& peer, int activityId) { return peer.role().today<SpinsToday>().counts[activityId]; }

Activity::Info roulette(int id) {
    // The lambda copies id, because it is called after this function has returned.
    return {.id = id,
            .window = byCalendar,
            .isDaily = true,
            .rewards = rewardsOf<OneArmBoxConfig>(
                [id](Peer& peer, const OneArmBoxConfig& box) { return spinsOf(peer, id) >= box.times; })};
}
const Activity lucky(roulette(kLuckyRoulette));
const Activity tactics(roulette(kBingFaRoulette));

// An activity without rows gives an empty list, which play uses to refuse ids that aren't
// roulettes. Repeated rows are kept.
std::vector<std::pair<int, int>> symbolsOf(int activityId, int reel) {
    std::vector<std::pair<int, int>> symbols;
    for (const OneArmItemConfig& row : OneArmItemConfig::rows()) {
        if (row.activity_id == activityId && row.reel == reel) symbols.push_back(row.item);
    }
    return symbols;
}

// Returns the three items of a spin. In the first spin of the day, and sometimes later, all three are the same. Then
// each counts three times.
ItemCounts spin(int activityId, bool isFirst) {
    constexpr int kOneIn = 6;
    const auto first = symbolsOf(activityId, 1);
    std::vector<std::pair<int, int>> common;
    for (const auto& symbol : first) {
        // Pairs are compared whole, so a symbol is common only if all reels have the same item in
        // the same number. An item with 2 on reels 1 and 2 but 1 on reel 3 doesn't count.
        const auto lies = [&](int reel) { return std::ranges::count(symbolsOf(activityId, reel), symbol) > 0; };
        if (lies(2) && lies(3)) common.push_back(symbol);
    }
    ItemCounts won;
    // Without a common symbol, even the first spin of the day falls back to separate draws.
    if (!common.empty() && (isFirst || randomBetween(1, kOneIn) == 1)) {
        won.assign(kReels, randomOf(common));
    } else {
        for (int reel = 1; reel <= kReels; ++reel) won.emplace_back(randomOf(symbolsOf(activityId, reel)));
    }
    // Three equal symbols can also come up by chance in the separate draws, so the result decides
    // about the bonus. Three times (item, 2) becomes three times (item, 6), which is 18 in all.
    if (std::ranges::count(won, won.front()) == kReels) won.assign(kReels, {won[0].first, won[0].second * kReels});
    return won;
}

// Messages about players who have won an exhibited item three times in one spin, the newest first.
struct RouletteWinners {
    std::map<int, std::vector<std::string>> lines;  // by activity
    SAVED_AS("RouletteWinners", lines);
};
std::vector<std::string>& winnersOf(int activityId) {
    return World::instance().states.get<RouletteWinners>().lines[activityId];
}
// `item` is the symbol. Each of the three counts three times.
std::string sendWin(const Lord& lord, const std::pair<int, int>& item) {
    return "<A6>" + lord.name + "<New3>获得<A2>" + ItemConfig::find(item.first)->name + "×" +
           std::to_string(item.second * kReels * kReels);
}
void keepWins(Peer& peer, int activityId, const ItemCounts& won) {
    constexpr size_t kMax = 10;
    std::vector<std::string>& lines = winnersOf(activityId);
    for (const OneArmItemConfig& row : OneArmItemConfig::rows()) {
        // Only the ids are compared, because spin() has already tripled the numbers in `won`, and
        // they no longer equal those of the row.
        const bool isWon = std::ranges::all_of(won, [&row](const auto& one) { return one.first == row.item.first; });
        if (row.activity_id != activityId || !row.isExhibited || !isWon) continue;
        lines.insert(lines.begin(), sendWin(lordOf(peer), row.item));
        lines.resize(std::min(lines.size(), kMax));
        // Leaving here keeps it to one line per spin when several rows, such as those of different
        // reels, hold the same item.
        return;
    }
}

const Rule state([](Peer& peer, const msg::msgc12038& request, msg::msgs12038& reply) {
    const int id = request.activity_id();
    describeActivity(peer, id, reply);
    reply.set_times(valueIn(peer.role().today<SpinsToday>().counts, id));
    for (const std::string& line : winnersOf(id)) reply.add_msg_list(line);
    // After the real wins, each exhibited row adds a made-up one, so that there is news before
    // anyone has won. Each of these lines names another lord, from index 1 on.
    for (size_t lord = 1; const OneArmItemConfig& row : OneArmItemConfig::rows()) {
        if (row.activity_id == id && row.isExhibited) reply.add_msg_list(sendWin(lords().at(lord++), row.item));
    }
});

const Rule play([](Peer& peer, const msg::msgc12039& request) {
    const int id = request.activity_id(), spins = request.draw_times();
    if (!isRunning(peer, id) || symbolsOf(id, 1).empty() || (spins != 1 && spins != 10)) refuse(kConditionNotMet);
    std::vector<ItemCounts> drawn;
    // The day's count rises only after the payment, so i stands for the earlier spins of this
    // request. Of ten spins on a fresh day only i = 0 is the first, and after 3 earlier spins none
    // is.
    for (int i = 0; i < spins; ++i) drawn.push_back(spin(id, spinsOf(peer, id) + i == 0));
    const std::string constant = "activity_" + std::to_string(id);
    // Count, news and items are still untouched, so a lord who can't pay neither loses nor gains.
    // With 4 tickets, 10 spins cost 4 tickets and 6 times the worth in diamonds.
    refuseIf(spendTickets(peer, argOf(constant + "_item_id"), argOf(constant + "_item_worth"), spins));
    spinsOf(peer, id) += spins;
    msg::msgs12039 reply;
    ItemCounts won;
    for (const ItemCounts& more : drawn) {
        describe(more, *reply.mutable_item_list());
        // The price is already paid, but the items are given only after the loop, so the news is
        // written under a guard of its own.
        runGuarded([&] { keepWins(peer, id, more); });
        addItems(won, more);
    }
    reply.set_activity_id(id);
    reply.set_draw_times(spinsOf(peer, id));
    peer.send(reply);
    giveItems(peer, won);
});

const Rule takeBox([](Peer& peer, const msg::msgc12040& request, msg::msgs12040& reply) {
    claimReward(peer, request.activity_id(), request.box_id());
    describeActivity(peer, request.activity_id(), reply);
});

}  // namespace
