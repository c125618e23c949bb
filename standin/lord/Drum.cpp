/*
 * Keeps each lord's war drum: items feed it spirit and activate hammers, placed hammers and the
 * level strengthen his armies, and the best drums are ranked and rewarded weekly. Requests and
 * items come in through openDrumOf(), which refuses a lord below the needed level. Battles use
 * drumOf(), which doesn't refuse. Both drop hammers whose time is over, so no timer is needed.
 * Only drums of the highest level are ranked, by the spirit they have gathered there.
 */
#include <algorithm>
#include <map>

#include "Drum/DrumTables.h"
#include "People.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "items/Bag.h"
#include "proto/Drum.pb.h"
#include "social/Mail.h"
#include "war/WarClock.h"

// The war drum: spirit, hammers, the ranking of a week.

namespace {

constexpr int kClosed = 14700, kNoHammer = 14701;
constexpr int kActivated = 1, kPlaced = 2, kPositions = 3;
constexpr size_t kRanked = 10;

// Hammers are kept by the id of their row. A pos of 0 means activated but not placed, and end is
// the second when the hammer vanishes.
struct Drum {
    struct Hammer {
        int pos = 0;
        int64_t end = 0;
        FIELDS(pos, end);
    };
    int level = 1;
    int64_t spirit = 0;
    std::map<int, Hammer> hammers;
    KEPT("Hammer", level, spirit, hammers);
};

bool isTop(const Drum& drum) { return !DrumConfig::find(drum.level + 1); }

bool isOpen(Peer& peer) { return attrOf(peer, PlayerAttr::level) >= argOf("drum_open_level"); }
// As it is now: hammers end meanwhile.
Drum& drumOf(Peer& peer) {
    Drum& drum = peer.role().state<Drum>();
    std::erase_if(drum.hammers, [](const auto& entry) { return entry.second.end <= now(); });
    return drum;
}
Drum& openDrumOf(Peer& peer) {
    if (!isOpen(peer)) refuse(kClosed);
    return drumOf(peer);
}

// Who has played for long has a drum of the highest level, and brings it more spirit each day.
std::vector<msg::msgdrumrank> rankingNow() {
    constexpr int kLong = 25;
    constexpr int64_t kPowerForSpirit = 50, kMinute = 60;
    // Looking a minute back keeps the first minute of Monday in the old week, so `passed` is then
    // nearly a whole week instead of nearly 0.
    const int64_t time = now() - kMinute, passed = time - WarCalendar::getMondayZeroTime(time);  // a new week is paid
    std::vector<msg::msgdrumrank> ranking;
    const auto add = [&](const Lord& lord, int64_t spirit) {
        auto& entry = ranking.emplace_back();
        entry.set_roleid(lord.id);
        entry.set_name(lord.name);
        entry.set_value(spirit);
    };
    for (const Lord& lord : lords()) {
        // The order matters: dividing `passed` by the week first would give 0. A power of
        // 1,000,000 is worth 20,000 in a full week and 10,000 at half of it.
        if (lord.days >= kLong) add(lord, lord.power / kPowerForSpirit * passed / WarCalendar::kWeekSeconds);
    }
    asEachPlayer([&](Peer& player) {
        if (isOpen(player) && isTop(drumOf(player))) add(lordOf(player), drumOf(player).spirit);
    });
    std::ranges::stable_sort(ranking, std::greater(), &msg::msgdrumrank::value);
    if (ranking.size() > kRanked) ranking.resize(kRanked);
    for (size_t i = 0; i < ranking.size(); ++i) ranking[i].set_rank(static_cast<int>(i) + 1);
    return ranking;
}

// A week pays its ranking, then all drums fall back.
const WorldRule monday(WorldRule::kWeek, [] {
    // The ranking reads levels and spirit, so it has to be paid before the drums are reset below.
    for (const auto& entry : rankingNow()) {
        for (const auto& row : DrumRankConfig::rows()) {
            if (std::ranges::count(row.rank, entry.rank()) > 0)
                sendMail(entry.roleid(), "战意榜奖励", "上周战意榜第" + std::to_string(entry.rank()) + "名",
                         row.reward);
        }
    }
    asEachPlayer([](Peer& player) {
        Drum& drum = drumOf(player);
        drum.level = DrumConfig::find(drum.level)->reset_id;
        drum.spirit = 0;
    });
});

template <class Reply>
void tellHammers(const Drum& drum, Reply& reply) {
    for (const auto& [id, hammer] : drum.hammers) {
        auto& out = *reply.add_drum_list();
        out.set_id(id);
        out.set_state(hammer.pos > 0 ? kPlaced : kActivated);
        out.set_pos(hammer.pos);
        out.set_time(hammer.end);
    }
}

const Rule all([](Peer& peer, const msg::msgc14700&, msg::msgs14700& reply) {
    const Drum& drum = openDrumOf(peer);
    reply.set_level(drum.level);
    reply.set_value(drum.spirit);
    tellHammers(drum, reply);
});

const Rule place([](Peer& peer, const msg::msgc14701& request, msg::msgs14701& reply) {
    Drum& drum = openDrumOf(peer);
    Drum::Hammer* placed = findIn(drum.hammers, request.id());
    if (!placed || request.pos() < 1 || request.pos() > kPositions) refuse(kNoHammer);
    // A position holds one hammer, so whichever was there goes back to activated. A hammer that
    // moves frees its old position by itself, as it has only one pos.
    for (auto& [id, hammer] : drum.hammers) {
        if (hammer.pos == request.pos()) hammer.pos = 0;
    }
    placed->pos = request.pos();
    tellHammers(drum, reply);
});

const Rule ranking([](Peer& peer, const msg::msgc14702&, msg::msgs14702& reply) {
    if (!isOpen(peer)) refuse(kClosed);
    for (const auto& entry : rankingNow()) *reply.add_rank_list() = entry;
});

// --- what feeds it

const ItemUse tokens(ItemCommonType::kWarfare, [](Peer& peer, const ItemConfig& item, const msg::msgc10603& request) {
    Drum& drum = openDrumOf(peer);
    drum.spirit += DrumCostConfig::find(item.id)->increase * request.num();
    // Each level takes its own price, and the rest carries over. If levels 1 and 2 cost 100 and
    // 200, then 350 spirit lead from level 1 to level 3 with 50 left. At the top nothing is taken
    // any more, and the spirit grows for the ranking.
    for (; !isTop(drum) && drum.spirit >= DrumConfig::find(drum.level)->spirit; ++drum.level)
        drum.spirit -= DrumConfig::find(drum.level)->spirit;
    countMission(peer, Deed::kDrumFed);
    return ItemCounts();
});

const ItemUse hammers(ItemCommonType::kHammer, [](Peer& peer, const ItemConfig& item, const msg::msgc10603& request) {
    const auto* row = findIn(DrumHammerConfig::rows(), item.id, &DrumHammerConfig::item_id);
    Drum::Hammer& hammer = openDrumOf(peer).hammers[row->id];
    // A running hammer is prolonged, a new one starts now because its end is 0. With 100 seconds
    // left, two items of 3600 make 7300.
    hammer.end = std::max(hammer.end, now()) + row->time * request.num();
    return ItemCounts();
});

// --- in battle

const SideGift level([](Peer& peer, FightSide& side) { side.drumLevel = isOpen(peer) ? drumOf(peer).level : 0; });
// Only placed hammers count here; those merely activated add nothing.
const ArmyGift strength([](Peer& peer, AlikeGifts& all) {
    std::vector<int> placed;
    const Drum& drum = drumOf(peer);
    for (const auto& [id, one] : drum.hammers) {
        if (one.pos > 0) placed.push_back(id);
    }
    all.add(drumAttr(drum.level, placed));
});

}  // namespace
