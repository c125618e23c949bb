#include "court/Palace.h"

#include <algorithm>
#include <map>
#include <set>

#include "People.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "account/Servers.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "court/Offices.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Activity1.pb.h"
#include "shared/court/PalaceTables.h"
#include "shared/lord/PlayerTables.h"
#include "shared/war/PlayTypeConfig.h"
#include "shared/war/RescueRankType.h"
#include "social/Mail.h"
#include "war/WarClock.h"

// The hall of the rescue war (勤王殿): the leaders of the last war's rankings, and the rewards for their likes. All
// servers of the area take part in the war, so a leader can be from another server.

namespace {

constexpr int kNoLikes = 12059, kNotOurs = 12060;
constexpr size_t kPlaces = 12;

using Place = msg::group_war_role_rank_info;
struct RescueHall {
    int64_t fightTime = 0;                       // when the fighting of this war began
    std::map<int, std::vector<Place>> rankings;  // by type, the best lord first
    std::map<int, int> likes;                    // number of likes from players; key: type of ranking
    SAVED_AS("RescueHall", fightTime, rankings, likes);
};
struct OwnLikes {
    std::set<int> given;
    SAVED_AS("OwnLikes", given);
};
// The boxes that a player has opened. They start again with each war.
struct HallBoxes {
    int64_t fightTime = 0;
    std::set<int> taken;
    SAVED_AS("HallBoxes", fightTime, taken);
};

void describe(const Lord& lord, int64_t value, Place& out) {
    out.set_id(lord.id);
    out.set_name(lord.name);
    out.set_icon(lord.icon);
    out.set_level(lord.level);
    out.set_value(value);
    if (const LegionState* legion = legionOf(lord.id)) out.set_group_name(legion->name);
}

void sort(std::vector<Place>& places) {
    std::ranges::stable_sort(places, std::greater(), &Place::value);
    if (places.size() > kPlaces) places.resize(kPlaces);
    for (size_t i = 0; i < places.size(); ++i) places[i].set_rank(static_cast<int>(i) + 1);
}

// Creates rankings with computer-controlled lords of the area, as if they had fought in other battles of this war.
RescueHall hallAfter(int64_t fightTime) {
    struct Best {
        RescueRankType type;
        int64_t value;
    };
    constexpr Best kBest[] = {
        {RescueRankType::kShaDi, 16400}, {RescueRankType::kTuLu, 13}, {RescueRankType::kLianZhan, 7}};
    constexpr int64_t kFirstLord = 16, kLast = 40;
    RescueHall hall{.fightTime = fightTime};
    for (const auto& [type, best] : kBest) {
        const int64_t first = (fightTime / kDaySeconds * 7 + best) % (kLast - kFirstLord);
        auto& places = hall.rankings[static_cast<int>(type)];
        for (int64_t i = 0; i < static_cast<int64_t>(kPlaces); ++i) {
            const Lord& lord = *findComputerLord(kFirstLord + first + i);
            describe(lord, std::max<int64_t>(best * (24 - i) / 24, 1), places.emplace_back());
        }
        sort(places);
    }
    return hall;
}

// The number of likes grows by itself with time.
int likesOf(const RescueHall& hall, int type) {
    constexpr int64_t kHour = 3600, kAnHour = 7, kMax = 400;
    const int64_t others = (now() - hall.fightTime) / kHour * kAnHour;
    return static_cast<int>(std::clamp<int64_t>(others, 0, kMax)) + valueIn(hall.likes, type);
}

Place seenBy(Peer& peer, Place place) {
    place.set_name(currentName(place.id(), place.name()));
    place.set_server_id(serverOf(peer, place.id()));
    return place;
}
void needOwnLeader(Peer& peer, const RescueHall& hall, int type) {
    const auto* places = findIn(hall.rankings, type);
    if (!places || serverOf(peer, places->front().id()) != peer.role().serverId) refuse(kNotOurs);
}
std::set<int>& boxesOf(Peer& peer, const RescueHall& hall) {
    HallBoxes& boxes = peer.role().state<HallBoxes>();
    if (boxes.fightTime != hall.fightTime) boxes = {.fightTime = hall.fightTime};
    return boxes.taken;
}
ItemCounts openBox(Peer& peer, const RescueHall& hall, const CompetitionAreaBoxConfig& box) {
    needOwnLeader(peer, hall, box.type_id);
    if (likesOf(hall, box.type_id) < box.count || !boxesOf(peer, hall).insert(box.id).second) refuse(kNotEarned);
    return box.reward;
}
void sendUnopened(Peer& peer, const RescueHall& hall) {
    if (attrOf(peer, PlayerAttr::level) < OpenLevelConfig::find(kPalace)->open_level) return;
    UnclaimedRewards left;
    for (const auto& box : CompetitionAreaBoxConfig::rows())
        left.take("勤王殿", [&] { return openBox(peer, hall, box); });
    left.send(peer);
}

// Returns the hall with the results of the last war. There are always results, even before the server's first war or if
// no player took part.
RescueHall& hallNow() {
    int64_t last = 0;
    for (const int run : {3, 4}) {
        const PlayTypeConfig& row = *PlayTypeConfig::find(run);
        const int64_t week = timeThisWeek(row.fight_end_time) <= now() ? 0 : WarCalendar::kWeekSeconds;
        last = std::max(last, timeThisWeek(row.fight_start_time) + row.protect_time - week);
    }
    RescueHall& hall = World::instance().states.get<RescueHall>();
    if (hall.fightTime < last) {
        const RescueHall before = std::exchange(hall, hallAfter(last));
        asEachPlayer([&before](Peer& peer) { sendUnopened(peer, before); });
    }
    return hall;
}
// Updates the hall even if no player opens it.
const WorldRule leaders(every(1800), [] { hallNow(); });

// The best lords of the area in each ranking.
const Rule area([](Peer& peer, const msg::msgc12057&, msg::msgs12057& reply) {
    for (const auto& [type, places] : hallNow().rankings) {
        msg::emperor_rank_info& ranking = *reply.add_rank_list();
        ranking.set_type(type);
        for (const Place& place : places) *ranking.add_role_list() = seenBy(peer, place);
    }
});

const Rule hall([](Peer& peer, const msg::msgc12058&, msg::msgs12058& reply) {
    for (const auto& [type, places] : hallNow().rankings) {
        msg::emperor_top_role_info& info = *reply.add_rank_list();
        info.set_type(type);
        info.set_support_value(likesOf(hallNow(), type));
        info.set_left_support_times(peer.role().today<OwnLikes>().given.contains(type) ? 0 : 1);
        *info.mutable_top_role() = seenBy(peer, places.front());
    }
    const std::set<int>& taken = boxesOf(peer, hallNow());
    reply.mutable_reward_list()->Assign(taken.begin(), taken.end());
});

const Rule like([](Peer& peer, const msg::msgc12059& request, msg::msgs12059& reply) {
    needOwnLeader(peer, hallNow(), request.type());
    if (!peer.role().today<OwnLikes>().given.insert(request.type()).second) refuse(kNoLikes);
    ++hallNow().likes[request.type()];
    reply.set_support_value(likesOf(hallNow(), request.type()));
});

const Rule takeBox([](Peer& peer, const msg::msgc12060& request, msg::msgs12060&) {
    const auto box = CompetitionAreaBoxConfig::find(request.reward_id());
    if (!box || box->type_id != request.type()) refuse(kNotEarned);
    giveItems(peer, openBox(peer, hallNow(), *box));
});

}  // namespace

void honourLeaders(const msg::msgs13516& result) {
    std::map<int, int64_t> before;  // the leaders before the results are added, by type of ranking
    for (const msg::msggroupwarrolerank& ranking : result.role_rank_info()) {
        auto& places = hallNow().rankings[ranking.type()];
        before.try_emplace(ranking.type(), places.front().id());
        for (const auto& role : ranking.role_list()) {
            std::erase_if(places, [&](const Place& place) { return place.id() == role.id(); });
            Place& place = places.emplace_back();
            place.set_id(role.id());
            place.set_name(role.name());
            place.set_icon(role.icon());
            place.set_level(role.level());
            place.set_value(role.value());
            place.set_group_name(role.group_name());
        }
        sort(places);
    }
    for (const auto& [type, last] : before) {
        const int64_t first = hallNow().rankings[type].front().id();
        const auto title = CompetitionMailConfig::find(type);
        if (title && first != last) sendMail(first, title->title, "您在勤王战中冠绝赛区，特授此称号。", title->reward);
    }
}
