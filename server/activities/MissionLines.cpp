/*
 * Describes lines of missions to the mission system: which rows a lord is offered, since when
 * progress counts, and what happens at a claim. In most lines the points aren't stored but summed
 * from the claimed missions. A box opens when the points reach its threshold and its id isn't yet
 * in the Boxes set of the day or week. Requests for a single box and the `boxes` handlers share
 * these sets, so no box is given twice. The vitality of the week and the limited offers have
 * states of their own, and the offers begin after the first claim of a daily or weekly gift.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Activities.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "items/WarBoxes.h"
#include "legion/Legions.h"
#include "lord/Lord.h"
#include "platform/Random.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Group.pb.h"
#include "shared/activities/AchieveTables.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/items/PlanTables.h"
#include "shared/items/WarBoxConfig.h"
#include "war/LegionWarRules.h"

// The missions that don't belong to a feature of their own, and the boxes that the lord opens with their points.

namespace {

constexpr int kNoSlot = 11909;
using enum AchieveType;

using Since = MissionLine::Since;

// Returns the sum of the points of the claimed missions.
int pointsOf(Peer& peer, AchieveType type) {
    // A finished mission adds nothing until its reward has been claimed.
    int sum = 0;
    for (const Mission& mission : claimedMissions(peer, type)) sum += mission.points;
    return sum;
}

bool canBeDone(Peer& peer, const MissionRow& mission) {
    const auto progressType = mission.progress_type;
    // key1 is read as the id of a plan only for this type of progress. For other types, or if the
    // plan isn't in the table, the level alone decides.
    const auto plan = progressType == ProgressType::kPlanUsed ? PlanShopConfig::find(mission.key1) : nullptr;
    return peer.role().info.level() >= openLevelOf(progressType) &&
           (!plan || titleOf(peer) >= plan->unlock_nobilitytitle);
}

// The missions that were drawn today, by pool.
template <AchieveType Type>
struct Drawn {
    // From the id of the pool to the id of the selected mission.
    std::map<int, int> missions;
    SAVED_AS("Drawn<" + std::to_string(static_cast<int>(Type)) + ">", missions);
};
// Selects one mission of each pool for the day. Missions that the lord can't do yet are skipped. If he reaches a higher
// level, the selected missions stay until the next day.
template <AchieveType Type, class Row>
std::vector<int> drawFromPools(Peer& peer) {
    std::map<int, int>& drawn = peer.role().today<Drawn<Type>>().missions;
    std::map<int, std::vector<const Row*>> pools;
    for (const Row& row : Row::rows()) pools[row.pool_id].push_back(&row);
    std::vector<int> ids;
    for (auto& [pool, rows] : pools) {
        if (!drawn.contains(pool)) {
            // The start moves on by one row each day and is the same for all lords. With three
            // rows on day 100, 100 % 3 = 1, so the order is second, third, first, and the first
            // mission in it that the lord can do is taken. A pool exists only if it has a row, so
            // the divisor is never 0.
            std::ranges::rotate(rows, rows.begin() + serverDayNow() % std::ssize(rows));
            const auto first = std::ranges::find_if(rows, [&](const Row* row) { return canBeDone(peer, *row); });
            // Nothing is stored for such a pool, so it is tried again at the next call and can
            // still get a mission on the same day.
            if (first == rows.end()) continue;
            drawn[pool] = (*first)->id;
        }
        ids.push_back(drawn[pool]);
    }
    return ids;
}

// The ids of the boxes of a kind that the lord has opened.
template <int Kind>
struct Boxes {
    // Whether a box can be opened again the next day or the next week depends on where the caller
    // keeps this state: in today<> or in thisWeek<>.
    std::set<int> taken;
    SAVED_AS("Boxes<" + std::to_string(Kind) + ">", taken);
};
// The numbers are part of the names under which the sets are saved. Add new kinds at the end; a
// changed order would assign saved sets to other boxes.
enum BoxKind {
    kMeritBox,
    kPrestigeBox,
    kDayBox,
    kWeekBox,
    kLegionBox,
    kGiftBox
};

// Gives the items of a box, or refuses.
void openBox(Peer& peer, Found<BoxRow> box, int points, std::set<int>& taken) {
    // The order matters: insert marks the box as opened, so it may run only once the box is known
    // and the points suffice. It returns false in `second` if the box was opened before.
    if (!box || points < box->points || !taken.insert(box->id).second) refuse(kNotEarned);
    giveItems(peer, box->reward);
}
// Opens all boxes that the lord's points allow, and returns their items.
template <class Row>
ItemCounts takeBoxes(std::set<int>& taken, const std::function<int(const Row&)>& pointsFor) {
    ItemCounts all;
    for (const Row& box : Row::rows()) {
        // As in openBox, a box is marked only if the points suffice. The items are only collected
        // here, and giving them is left to the caller.
        if (pointsFor(box) >= box.points && taken.insert(box.id).second) addItems(all, box.reward);
    }
    return all;
}
// For tables in which all boxes are measured against the same points.
template <class Row>
ItemCounts takeBoxes(std::set<int>& taken, int points) {
    return takeBoxes<Row>(taken, [points](const Row&) { return points; });
}

template <class List>
void copy(const std::set<int>& ids, List& list) {
    list.Assign(ids.begin(), ids.end());
}

// ---------------------------------------------------------------- the main line

// Returns the missions of all open chapters. A chapter opens when the reward of the one before has been claimed.
std::vector<int> openChapters(Peer& peer) {
    // A row with front_id 0 is a chapter, and its steps carry its id as front_id. The loop stops
    // at the first chapter that isn't claimed, or ends with the last one if all are.
    std::set<int> claimed;
    for (const Mission& mission : claimedMissions(peer, kMainLine)) claimed.insert(mission.id);
    int head = 0;
    for (const auto& row : RoleMissionConfig::rows()) {
        if (row.front_id != 0) continue;
        head = row.id;
        if (!claimed.contains(head)) break;
    }
    std::vector<int> ids;
    for (const auto& row : RoleMissionConfig::rows()) {
        // Compares ids, so the chapters must have ascending ids in the table. With chapters 1, 10
        // and 20, of which 1 is claimed, head is 10: the steps of 1 and 10 are included, those of
        // 20 are not.
        if ((row.front_id != 0 ? row.front_id : row.id) <= head) ids.push_back(row.id);
    }
    return ids;
}

// Returns the id of the chapter that a step belongs to, or 0 if the mission is a chapter itself.
int headOf(const Mission& mission) { return RoleMissionConfig::find(mission.id)->front_id; }

const MissionLine mainLine({
    .type = kMainLine,
    .table = missionsOf<RoleMissionConfig>,
    .offer = openChapters,
    .onClaim =
        [](Peer& peer, const Mission& mission, msg::msgs11902&) {
            // Tells the client the new state of this one mission, with the target as its number.
            msg::msgs11901 push;
            auto& record = *push.add_progress_list();
            record.set_type(static_cast<int>(kMainLine));
            record.set_id(mission.id);
            record.set_num(mission.target);
            record.set_state(static_cast<int>(AchieveState::kHaseReward));
            peer.send(push);
            // A claimed step is progress for its chapter, which is passed as the key. For a
            // chapter itself headOf returns 0, and nothing is counted.
            if (const int head = headOf(mission)) countMission(peer, ProgressType::kChapterStep, head);
        },
    .afterClaim =
        [](Peer& peer, const Mission& mission) {
            // Only a claimed chapter opens new missions, so only then is the whole list sent. For
            // a step, the push in onClaim is enough.
            if (headOf(mission) == 0) sendMissions(peer, kMainLine);
        },
});

// ---------------------------------------------------------------- merit, prestige

const MissionLine merit({
    .type = kGongXun,
    .name = "功勋任务",
    .boxes =
        [](Peer& peer) {
            return takeBoxes<MeritoriousMissionBoxConfig>(peer.role().today<Boxes<kMeritBox>>().taken,
                                                          pointsOf(peer, kGongXun));
        },
    .table = missionsOf<MeritoriousMissionConfig>,
    .since = Since::Today,
    .describe =
        [](Peer& peer, msg::msgachievement& list) {
            list.mutable_gongxun_arg()->set_gongxun(pointsOf(peer, kGongXun));
            copy(peer.role().today<Boxes<kMeritBox>>().taken, *list.mutable_gongxun_arg()->mutable_reward_box_id());
        },
    .onClaim = [](Peer& peer, const Mission&, msg::msgs11902& reply) { reply.set_gongxun(pointsOf(peer, kGongXun)); },
});

const Rule meritBox([](Peer& peer, const msg::msgc11908& request, msg::msgs11908&) {
    openBox(peer, MeritoriousMissionBoxConfig::find(request.box_id()), pointsOf(peer, kGongXun),
            peer.role().today<Boxes<kMeritBox>>().taken);
});

// Returns the ids of the rows for legion wars. On this server, these wars always have type 1 and the lowest level of
// the map.
template <class Row>
std::vector<int> ofLastWar() {
    std::vector<int> ids;
    for (const Row& row : Row::rows()) {
        if (row.type == 1 && row.map_level == 1) ids.push_back(row.id);
    }
    return ids;
}

void describePrestige(Peer& peer, msg::msggroupwarrolearg& out) {
    out.set_weiwang(pointsOf(peer, kWeiWang));
    for (const int id : ofLastWar<LegionWarMissionBoxConfig>()) {
        auto& box = *out.add_box_info();
        box.set_id(id);
        box.set_is_get(thisWeek<Boxes<kPrestigeBox>>(peer).taken.contains(id));
    }
}

const MissionLine prestige({
    .type = kWeiWang,
    .name = "军威任务",
    .boxes =
        [](Peer& peer) {
            const std::vector<int> offered = ofLastWar<LegionWarMissionBoxConfig>();
            return takeBoxes<LegionWarMissionBoxConfig>(
                thisWeek<Boxes<kPrestigeBox>>(peer).taken, [&](const auto& box) {
                    // takeBoxes goes through the whole table, also through boxes for other types
                    // of war. With -1 points, these stay below any threshold from 0 on.
                    return std::ranges::count(offered, box.id) > 0 ? pointsOf(peer, kWeiWang) : -1;
                });
        },
    .table = missionsOf<LegionWarPrestigeMissionConfig>,
    .since = Since::ThisWeek,
    .offer = [](Peer&) { return ofLastWar<LegionWarPrestigeMissionConfig>(); },
    .describe =
        [](Peer& peer, msg::msgachievement& list) {
            describePrestige(peer, *list.mutable_role_arg());
            // Repeats the ids of the missions in the progress list, so that list must be filled
            // before this handler runs.
            for (const auto& record : list.progress_list()) list.mutable_role_arg()->add_map_mission_list(record.id());
        },
    .afterClaim = [](Peer& peer, const Mission&) { sendMissions(peer, kWeiWang); },
});

const Rule prestigeBox([](Peer& peer, const msg::msgc11910& request, msg::msgs11910& reply) {
    const std::vector<int> offered = ofLastWar<LegionWarMissionBoxConfig>();
    const bool isOffered = std::ranges::count(offered, request.box_id()) > 0;
    // A box of another type of war is treated like an unknown one: openBox refuses the null.
    const auto box = isOffered ? LegionWarMissionBoxConfig::find(request.box_id()) : nullptr;
    const int points = pointsOf(peer, kWeiWang);
    openBox(peer, box, points, thisWeek<Boxes<kPrestigeBox>>(peer).taken);
    // openBox has refused if there was no box, so `box` can be used here. The description must
    // follow it, too, so that this box is already shown as taken.
    describe(box->reward, *reply.mutable_reward_list());
    describePrestige(peer, *reply.mutable_role_arg());
});

const MissionLine legionWar({
    .type = kJunTuanDaShi,
    .name = "军团战任务",
    .table = missionsOf<LegionWarLegionMissionConfig>,
    .since = Since::ThisWeek,
    .offer = [](Peer&) { return ofLastWar<LegionWarLegionMissionConfig>(); },
    .isShared = true,
    .isLate =
        [](Peer& peer, const Mission& mission) {
            const LegionWar* war = legionWars().find(peer);
            // The limit runs from the start of the fight. Without a war, all missions count as
            // late.
            return !war || now() >= war->fightTime() + mission.timeLimit;
        },
    .describe =
        [](Peer&, msg::msgachievement& list) {
            for (const auto& record : list.progress_list()) list.mutable_group_arg()->add_map_mission_list(record.id());
        },
});

// ---------------------------------------------------------------- vitality

struct Vitality {
    // The missions of this line start anew each day, so pointsOf yields only the points of the
    // day. The sum for the week has to be added up claim by claim.
    int points = 0;
    SAVED_AS("Vitality", points);
};

const MissionLine weekly({
    .type = kWeekly,
    .name = "活跃任务",
    .boxes =
        [](Peer& peer) {
            ItemCounts all =
                takeBoxes<DayMissionBoxConfig>(peer.role().today<Boxes<kDayBox>>().taken, pointsOf(peer, kWeekly));
            // The lord can open the boxes of the week himself until it ends, so they aren't handed
            // out after the earlier days.
            if (isWeekEnd())
                addItems(all, takeBoxes<WeekMissionBoxConfig>(thisWeek<Boxes<kWeekBox>>(peer).taken,
                                                              thisWeek<Vitality>(peer).points));
            return all;
        },
    .table = missionsOf<WeekMissionConfig>,
    .since = Since::Today,
    .offer =
        [](Peer& peer) {
            std::vector<int> ids;
            for (const auto& row : WeekMissionConfig::rows()) {
                // Evaluated at each call and not stored, so a new level can add missions on the
                // same day, unlike in drawFromPools.
                if (canBeDone(peer, row)) ids.push_back(row.id);
            }
            return ids;
        },
    .isTold = true,
    .describe =
        [](Peer& peer, msg::msgachievement& list) {
            msg::msgweekarg& week = *list.mutable_week_arg();
            copy(peer.role().today<Boxes<kDayBox>>().taken, *week.mutable_day_box_list());
            copy(thisWeek<Boxes<kWeekBox>>(peer).taken, *week.mutable_week_box_list());
            week.set_active_num(thisWeek<Vitality>(peer).points);
            for (const auto& record : list.progress_list()) week.add_mission_list(record.id());
        },
    .onClaim =
        [](Peer& peer, const Mission& mission, msg::msgs11902& reply) {
            int& points = thisWeek<Vitality>(peer).points;
            // The sum for the week grows only here. The reply carries it in the same field in
            // which the merit line sends the points of the day.
            points += mission.points;
            reply.set_gongxun(points);
        },
});

const Rule vitalityBox([](Peer& peer, const msg::msgc11906& request, msg::msgs11906&) {
    constexpr int kOfDay = 1;
    const bool isOfDay = request.type() == kOfDay;
    Found<BoxRow> box = DayMissionBoxConfig::find(request.box_id());
    // Every type except 1 is taken as a box of the week.
    if (!isOfDay) box = WeekMissionBoxConfig::find(request.box_id());
    const int points = isOfDay ? pointsOf(peer, kWeekly) : thisWeek<Vitality>(peer).points;
    // Table, points and set must belong to the same period. Otherwise, the points of a week could
    // open a box of the day.
    auto& taken = isOfDay ? peer.role().today<Boxes<kDayBox>>().taken : thisWeek<Boxes<kWeekBox>>(peer).taken;
    openBox(peer, box, points, taken);
});

// The vitality of all members of the legion together.
int legionVitality(Peer& peer) {
    const LegionState* legion = legionOf(peer);
    return legion ? legion->activity() : 0;
}

// What the page 活动 of the legion shows.
msg::msgs12128 legionStateOf(Peer& peer) {
    msg::msgs12128 state;
    // Draws the missions of the day if no earlier call has done so.
    const auto missions = drawFromPools<kFamilyActive, LegionTaskConfig>(peer);
    state.mutable_mission_list()->Assign(missions.begin(), missions.end());
    // Ids that the table no longer contains are left out, so the lookup in the loop finds a row.
    // Boxes of type 1 are for the lord's own points, the others for those of the whole legion.
    for (const int id : knownIds<LegionTaskBoxConfig>(peer.role().today<Boxes<kLegionBox>>().taken)) {
        const bool isOwn = LegionTaskBoxConfig::find(id)->type == 1;
        (isOwn ? state.mutable_reward_list() : state.mutable_group_reward_list())->Add(id);
    }
    state.set_personal_task_num(pointsOf(peer, kFamilyActive));
    state.set_group_task_num(legionVitality(peer));
    return state;
}
const Rule legionState([](Peer& peer, const msg::msgc12128&, msg::msgs12128& reply) { reply = legionStateOf(peer); });

// Stores the lord's vitality in his legion, where the other members see it.
void keepVitality(Peer& peer) {
    LegionState* legion = legionOf(peer);
    if (!legion) return;
    LegionMember& self = legion->members.at(peer.role().id);
    const int points = pointsOf(peer, kFamilyActive);
    // Nothing is stored or sent if the sum is the same, so calls without a new claim cost the
    // other members no messages.
    if (points == self.vitality) return;
    legion->setVitality(self, points);
    sendMember(*legion, peer.role().id);
    // The other members' pages show the sum of the legion, which has just changed.
    showOthers(peer.role().id, sendLegionActivity);
}
const RoleRule vitality(keepVitality, keepVitality, RoleRule::kRunsFirst);

const MissionLine legion({
    .type = kFamilyActive,
    .name = "军团任务",
    .boxes =
        [](Peer& peer) {
            // Players who did nothing themselves get no mail with boxes for the vitality of the whole legion.
            const int own = pointsOf(peer, kFamilyActive), all = own > 0 ? legionVitality(peer) : 0;
            // A box of type 1 is measured against the lord's own points, any other against those
            // of the legion.
            return takeBoxes<LegionTaskBoxConfig>(peer.role().today<Boxes<kLegionBox>>().taken,
                                                  [=](const auto& box) { return box.type == 1 ? own : all; });
        },
    .table = missionsOf<LegionTaskConfig>,
    .since = Since::Today,
    .offer =
        [](Peer& peer) {
            // Without a legion nothing is drawn, so the selection is made when he has one.
            return legionOf(peer) ? drawFromPools<kFamilyActive, LegionTaskConfig>(peer) : std::vector<int>();
        },
    .onClaim =
        [](Peer& peer, const Mission&, msg::msgs11902& reply) {
            // Must come first, so that the sum in the reply includes the mission that has just
            // been claimed.
            keepVitality(peer);
            reply.set_group_active_num(legionVitality(peer));
        },
});

const Rule legionBox([](Peer& peer, const msg::msgc12129& request, msg::msgs12129&) {
    const auto box = LegionTaskBoxConfig::find(request.box_id());
    const bool isOwn = request.type() == 1;
    const int points = isOwn ? pointsOf(peer, kFamilyActive) : legionVitality(peer);
    // The points were chosen by the type in the request, so it must match the type of the box.
    // Otherwise, a client could open a personal box with the vitality of the whole legion.
    if (!box || box->type != request.type()) refuse(kNotEarned);
    openBox(peer, box, points, peer.role().today<Boxes<kLegionBox>>().taken);
});

// ---------------------------------------------------------------- political record

const MissionLine record({
    .type = kZhengJi,
    .table = missionsOf<BoxMissionConfig>,
    .since = Since::Today,
    .offer = drawFromPools<kZhengJi, BoxMissionConfig>,
    .isTold = true,
    .describe =
        [](Peer&, msg::msgachievement& list) {
            for (const auto& mission : list.progress_list()) list.mutable_zhengji_arg()->add_mission_list(mission.id());
        },
    .pay =
        [](Peer& peer) {
            // The reward is a random war box. If the lord has no room for it, the claim is
            // refused.
            if (!addWarBox(peer, randomOf(WarBoxConfig::rows()).id)) refuse(kNoSlot);
        },
});
// Gives the unclaimed rewards of the political record (政绩) at the end of the day. They are war boxes. Players below
// the required level get none, so that all their slots stay free for boxes from matches.
const UnclaimedRule records([](Peer& peer, UnclaimedRewards&) {
    const bool isOpen = peer.role().info.level() >= openLevelOf(ProgressType::kBoxOpened);
    std::vector<int> boxes;
    for (const msg::msgprogress& mission : progressOf(peer, kZhengJi)) {
        // Only missions that are finished but not claimed count. A claimed one has the state
        // kHaseReward and has already paid its box.
        if (isOpen && mission.state() == static_cast<int>(AchieveState::kHaseFinish))
            boxes.push_back(randomOf(WarBoxConfig::rows()).id);
    }
    leaveWarBoxes(peer, boxes);
});

// ---------------------------------------------------------------- offers

struct Offer {
    bool isMade = false;  // the offers have begun, see makeOffer()
    // A row of PushGiftConfig, or 0 if there is no offer.
    int id = 0;
    // When this offer became the current one. The client gets it with the id.
    int64_t start = 0;
    SAVED_AS("Offer", isMade, id, start);
};
// Returns the first offer that the lord hasn't claimed. The id is 0 if there is none.
const Offer& offerOf(Peer& peer) {
    Offer& offer = peer.role().state<Offer>();
    // Until the offers begin, the id is 0 and the line offers no mission.
    if (!offer.isMade) return offer;
    const std::vector<Mission> claimed = claimedMissions(peer, kLimitedTimePreferential);
    const auto& rows = PushGiftConfig::rows();
    // Follows the order of the table. If there are rows 1, 2 and 3 and the lord has claimed 1, the
    // result is 2.
    const auto next =
        std::ranges::find_if(rows, [&](const auto& row) { return !findIn(claimed, row.id, &Mission::id); });
    const int id = next == rows.end() ? 0 : next->id;
    // The offer is still the same, so its start must stay as it is.
    if (offer.id == id) return offer;
    // Reading the offer is also what moves it on: the first call after a claim stores the next row
    // and starts its time. No other step is needed when an offer is bought.
    offer = {true, id, now()};
    // Otherwise, an earlier purchase of the same product would pay for this offer, too.
    if (id > 0) beginMission(peer, kLimitedTimePreferential, id);
    return offer;
}
const MissionLine offers({
    .type = kLimitedTimePreferential,
    .table = missionsOf<PushGiftConfig>,
    .offer =
        [](Peer& peer) {
            const int id = offerOf(peer).id;
            return id > 0 ? std::vector{id} : std::vector<int>();
        },
    .afterClaim = [](Peer& peer, const Mission&) { sendMissions(peer, kLimitedTimePreferential); },
});

msg::msgs12047 describeOffer(Peer& peer) {
    msg::msgs12047 reply;
    reply.set_mission_id(offerOf(peer).id);
    reply.set_times(offerOf(peer).start);
    return reply;
}
const Rule offerState([](Peer& peer, const msg::msgc12047&, msg::msgs12047& reply) { reply = describeOffer(peer); });

void makeOffer(Peer& peer) {
    // exchange returns the old value, so only the first call goes on. The flag must be set before
    // the list is sent, because offerOf finds no offer without it.
    if (std::exchange(peer.role().state<Offer>().isMade, true)) return;
    sendMissions(peer, kLimitedTimePreferential);
    peer.send(describeOffer(peer));
}
const Command offer("offer", makeOffer);
const Activity offerTime({.id = NewActivityType::kLimitedTimePreferential, .window = always});

// ---------------------------------------------------------------- gifts

// Returns one pack of each series that the lord's level has opened: the first one that he hasn't claimed, or the last
// one.
std::vector<int> nextPacks(Peer& peer) {
    const std::vector<Mission> claimed = claimedMissions(peer, kDayGift);
    std::set<int> packs;
    for (const auto& row : DayGiftConfig::rows()) {
        // Starts with all packs that the level has opened. The next loop leaves one of each
        // series.
        if (row.level <= peer.role().info.level()) packs.insert(row.id);
    }
    for (const auto& row : DayGiftConfig::rows()) {
        // Of two neighbours in a series, the earlier goes if it is claimed, otherwise the later.
        // For A, B, C with A claimed: A is dropped, then C because B is unclaimed, and B remains.
        // If all are claimed, A and B go and C remains. The rows of a series must be in order: if
        // B came before A here, B would already be gone and A would wrongly stay.
        if (packs.contains(row.next_id)) packs.erase(findIn(claimed, row.id, &Mission::id) ? row.id : row.next_id);
    }
    return {packs.begin(), packs.end()};
}

const MissionLine dayGifts({
    .type = kDayGift,
    .name = "每日礼包",
    .table = missionsOf<DayGiftConfig>,
    .since = Since::Today,
    .offer = nextPacks,
    .isTold = true,
    .describe =
        [](Peer& peer, msg::msgachievement& list) {
            for (const auto& pack : list.progress_list()) list.mutable_recharge_arg()->add_mission_list(pack.id());
            // The set holds an id only after freeGift has put it there, so a set with content
            // means that today's gift is taken.
            const bool isTaken = !peer.role().today<Boxes<kGiftBox>>().taken.empty();
            list.mutable_recharge_arg()->set_day_reward(isTaken ? 1 : 0);
        },
    .afterClaim =
        [](Peer& peer, const Mission&) {
            // The claim can move the series on to its next pack, so the list is sent again.
            sendMissions(peer, kDayGift);
            // Begins the limited offers. It does nothing if they have begun already.
            makeOffer(peer);
        },
});
const MissionLine weekGifts({
    .type = kWeekGift,
    .name = "每周礼包",
    .table = missionsOf<WeekGiftConfig>,
    .since = Since::ThisWeek,
    .describe =
        [](Peer&, msg::msgachievement& list) {
            for (const auto& pack : list.progress_list()) list.mutable_recharge_arg()->add_mission_list(pack.id());
        },
    .afterClaim =
        [](Peer& peer, const Mission&) {
            sendMissions(peer, kWeekGift);
            makeOffer(peer);
        },
});
const MissionLine growGifts({.type = kGrowGift, .table = missionsOf<GrowGiftConfig>});

// The client doesn't request these lists at login.
const RoleRule login([](Peer& peer) {
    for (const AchieveType type : {kLimitedTimePreferential, kDayGift, kWeekGift}) sendMissions(peer, type);
});

const Rule freeGift([](Peer& peer, const msg::msgc11911&, msg::msgs11911& reply) {
    const ItemCounts gift{{Item::diamond, 50}, {Item::gold, 10000}};
    // There is just one free gift, so a fixed id marks it as taken. The second request of a day
    // fails to insert it and is refused before any items are given.
    if (!peer.role().today<Boxes<kGiftBox>>().taken.insert(1).second) refuse(kNotEarned);
    giveItems(peer, gift);
    describe(gift, *reply.mutable_reward_list());
});

}  // namespace

// Outside the unnamed namespace, so that it can be called from other files. keepVitality passes it
// to showOthers to refresh the pages of the other members.
void sendLegionActivity(Peer& peer) { peer.send(legionStateOf(peer)); }
