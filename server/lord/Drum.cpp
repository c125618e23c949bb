#include "lord/Drum.h"

#include <algorithm>
#include <map>

#include "Tables.h"
#include "Util/FindIn.h"
#include "WeekRanking.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "items/Bag.h"
#include "proto/Drum.pb.h"
#include "shared/lord/DrumTables.h"
#include "war/WarClock.h"

// The war drum (战鼓): its spirit and hammers, and the weekly ranking.

namespace {

constexpr int kClosed = 14700, kNoHammer = 14701;
constexpr int kActivated = 1, kPlaced = 2, kPositions = 3;

struct Drum {
    struct Hammer {
        int pos = 0;
        int64_t end = 0;
        FIELDS(pos, end);
    };
    int level = 1;
    int64_t spirit = 0;
    std::map<int, Hammer> hammers;
    SAVED_AS("Hammer", level, spirit, hammers);
    void fitTables() { level = nearestId<DrumConfig>(level); }
};

bool isTop(const Drum& drum) { return !DrumConfig::find(drum.level + 1); }

bool isOpen(Peer& peer) { return attrOf(peer, PlayerAttr::level) >= argOf("drum_open_level"); }
// Returns the lord's drum without the hammers whose time has ended.
Drum& drumOf(Peer& peer) {
    Drum& drum = peer.role().state<Drum>();
    std::erase_if(drum.hammers, [](const auto& entry) { return entry.second.end <= now(); });
    return drum;
}
Drum& openDrumOf(Peer& peer) {
    if (!isOpen(peer)) refuse(kClosed);
    return drumOf(peer);
}

// After this many days of progress, a computer-controlled lord can reach the highest level of the drum and has spirit
// for the ranking. The spirit grows during the week.
constexpr int kLong = 25;
int64_t sinceMonday() { return now() - WarCalendar::getMondayZeroTime(now()); }
int64_t spiritOf(const Lord& lord) {
    constexpr int64_t kPowerForSpirit = 50;
    return lord.days < kLong ? 0 : lord.power / kPowerForSpirit * sinceMonday() / WarCalendar::kWeekSeconds;
}
ItemCounts rewardFor(int place) {
    for (const auto& row : DrumRankConfig::rows()) {
        if (std::ranges::count(row.rank, place) > 0) return row.reward;
    }
    return {};
}
// At the end of the week, each drum goes back to the level `reset_id` and loses its spirit.
const WeekRanking week({
    .name = "战意榜",
    .ofLord = spiritOf,
    .ofPlayer = [](Peer& peer) { return isOpen(peer) && isTop(drumOf(peer)) ? drumOf(peer).spirit : 0; },
    .reward = rewardFor,
    .beginAnew =
        [](Peer& peer) {
            Drum& drum = drumOf(peer);
            drum.level = DrumConfig::find(drum.level)->reset_id;
            drum.spirit = 0;
        },
});

template <class Reply>
void sendHammers(const Drum& drum, Reply& reply) {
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
    sendHammers(drum, reply);
});

const Rule place([](Peer& peer, const msg::msgc14701& request, msg::msgs14701& reply) {
    Drum& drum = openDrumOf(peer);
    Drum::Hammer* placed = findIn(drum.hammers, request.id());
    if (!placed || request.pos() < 1 || request.pos() > kPositions) refuse(kNoHammer);
    for (auto& [id, hammer] : drum.hammers) {
        if (hammer.pos == request.pos()) hammer.pos = 0;
    }
    placed->pos = request.pos();
    sendHammers(drum, reply);
});

const Rule ranking([](Peer& peer, const msg::msgc14702&, msg::msgs14702& reply) {
    if (!isOpen(peer)) refuse(kClosed);
    for (const auto& place : week.now()) {
        if (!rewardFor(place.rank()).empty()) *reply.add_rank_list() = place;  // places without a reward aren't shown
    }
});

// --- items for the drum

const ItemUse tokens(ItemCommonType::kWarfare, [](Peer& peer, const ItemConfig& item, const msg::msgc10603& request) {
    Drum& drum = openDrumOf(peer);
    drum.spirit += DrumCostConfig::find(item.id)->increase * request.num();
    for (; !isTop(drum) && drum.spirit >= DrumConfig::find(drum.level)->spirit; ++drum.level)
        drum.spirit -= DrumConfig::find(drum.level)->spirit;
    countMission(peer, ProgressType::kDrumFed);
    return ItemCounts();
});

const ItemUse hammers(ItemCommonType::kHammer, [](Peer& peer, const ItemConfig& item, const msg::msgc10603& request) {
    const auto row = findIn(DrumHammerConfig::rows(), item.id, &DrumHammerConfig::item_id);
    Drum::Hammer& hammer = openDrumOf(peer).hammers[row->id];
    hammer.end = std::max(hammer.end, now()) + row->time * request.num();
    return ItemCounts();
});

// --- in battle

const SideBonus level([](Peer& peer, FightSide& side) { side.drumLevel = isOpen(peer) ? drumOf(peer).level : 0; });
const ArmyBonus strength([](Peer& peer, ArmyBonusSum& all) {
    std::vector<int> placed;
    const Drum& drum = drumOf(peer);
    for (const auto& [id, one] : drum.hammers) {
        if (one.pos > 0) placed.push_back(id);
    }
    all.add(drumAttr(drum.level, placed));
});

}  // namespace

// The drums of computer-controlled lords can also lose levels on Monday. By Sunday, they have regained them.
int drumLevelOf(const Lord& lord) {
    if (lord.level < argOf("drum_open_level")) return 0;
    const auto highest = static_cast<double>(DrumConfig::rows().size());
    const int best = std::max(1, static_cast<int>(highest * std::min(lord.days / kLong, 1.0)));
    const int onMonday = DrumConfig::find(best)->reset_id;
    constexpr int64_t kUntilSunday = 6 * kDaySeconds;
    return onMonday + static_cast<int>((best - onMonday) * std::min(sinceMonday(), kUntilSunday) / kUntilSunday);
}
