/*
 * Registers the mission lines, each by its type number with a table and hooks, and the requests
 * that open reward boxes. Points aren't stored, except for the week's vitality: they are summed
 * anew from the rows of the claimed missions, so a list, a claim and a box reckon them alike. The
 * boxes already opened stand in one set per kind, in the state of the day or of the week. The box
 * requests look up a row, reckon the points and leave the check, the mark and the payment to
 * openBox.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Items.h"
#include "Missions.h"
#include "Pool.h"
#include "Tables.h"
#include "WarBoxes.h"
#include "platform/Random.h"
#include "proto/Group.pb.h"

// The missions of each type, and the boxes that their points open.

namespace {

// The first refuses a box or gift, whether it is unknown, too dear or already taken. The second is
// what the record line's pay returns when a war box couldn't be added.
constexpr int kNotReached = 10712, kNoSlot = 11909;
constexpr int kMainLine = 1, kWeekly = 5, kMerit = 7, kLegion = 8, kLegionWar = 9, kPrestige = 10, kRecord = 12,
              kDayGifts = 15, kGrowGifts = 18;

using Since = MissionLine::Since;

// Gives 0 for no rows. Each row must have the column as a number, since a missing one isn't
// checked for.
int sumOf(const std::vector<nlohmann::json>& rows, const char* column) {
    int sum = 0;
    for (const nlohmann::json& row : rows) sum += row[column].get<int>();
    return sum;
}

// One of each pool, another one each day.
std::vector<int> drawFromPools(const std::string& table) {
    // The map sorts by pool, so the ids come out in the order of their pools, and within a pool
    // the candidates keep the table's order.
    std::map<int, std::vector<int>> pools;
    for (const auto& row : rowsOf(table)) pools[row["pool_id"]].push_back(row["id"]);
    std::vector<int> ids;
    // The day number picks the candidate: of three, day 7 takes index 1, day 8 index 2 and day 9
    // index 0. A pool gets into the map only with a row, so the remainder is never taken by 0.
    // Nothing is stored; calls on the same day agree with each other.
    for (const auto& [pool, candidates] : pools)
        ids.push_back(candidates[static_cast<size_t>(serverDayNow()) % candidates.size()]);
    return ids;
}

// The boxes of a kind that were taken.
template <int Kind>
struct Boxes {
    // Kind isn't used inside. It makes each kind a type of its own, so that today and thisWeek,
    // which are asked by type, keep the sets apart.
    std::set<int> taken;
};
// The prestige and week boxes are kept with thisWeek, the others with today. A kind has to be read
// and written through the same one.
enum BoxKind {
    kMeritBox,
    kPrestigeBox,
    kDayBox,
    kWeekBox,
    kLegionBox,
    kGiftBox
};

// Pays what the box holds, or refuses it.
void openBox(Peer& peer, const nlohmann::json& box, const char* column, int points, std::set<int>& taken) {
    // The order matters: a null row has no column to read, and the insert comes last so that a box
    // refused for its points isn't marked as taken. A box at 60 opens with 60 points and is
    // refused with 59. The insert fails for an id that is already there, which refuses the second
    // opening.
    if (box.is_null() || points < box[column].get<int>() || !taken.insert(box["id"].get<int>()).second)
        refuse(kNotReached);
    giveItems(peer, box["reward"]);
}

// Replaces what the list held; the ids come in ascending order.
template <class List>
void copy(const std::set<int>& ids, List& list) {
    list.Assign(ids.begin(), ids.end());
}

// ---------------------------------------------------------------- the main line

// Chapters open one after another.
std::vector<int> openChapters(Peer& peer) {
    // A row without front_id is the head of a chapter, and the others name their head in front_id.
    // The first unclaimed head in the table's order is the newest open chapter. If all are
    // claimed, the last head stays.
    std::set<int> claimed;
    for (const auto& row : claimedMissions(peer, kMainLine)) claimed.insert(row["id"].get<int>());
    int head = 0;
    for (const auto& row : rowsOf("RoleMissionConfig")) {
        if (row.contains("front_id")) continue;
        head = row["id"];
        if (!claimed.contains(head)) break;
    }
    std::vector<int> ids;
    for (const auto& row : rowsOf("RoleMissionConfig")) {
        // A head counts as its own front. With heads 1, 2 and 3 and only 1 claimed, head is 2, so
        // both heads 1 and 2 and the steps that name them are offered, but nothing of 3. This
        // needs the heads' ids to grow along the table.
        if (row.value("front_id", row["id"].get<int>()) <= head) ids.push_back(row["id"]);
    }
    return ids;
}

const MissionLine mainLine({.type = kMainLine,
                            .table = "RoleMissionConfig",
                            .offer = openChapters,
                            .onClaim =
                                [](Peer& peer, const nlohmann::json& row, msg::msgs11902&) {
                                    // The claimed state goes out as a push of its own, since the
                                    // reply isn't filled here.
                                    msg::msgs11901 push;
                                    auto& record = *push.add_progress_list();
                                    record.set_type(kMainLine);
                                    record.set_id(row["id"]);
                                    record.set_num(row["progress"]);
                                    record.set_state(static_cast<int>(MissionState::kClaimed));
                                    peer.send(push);
                                    // A claimed step counts towards its chapter, named by
                                    // front_id. A head has no chapter above it to count for.
                                    if (row.contains("front_id"))
                                        countMission(peer, Deed::kChapterStep, row["front_id"]);
                                },
                            .afterClaim =
                                [](Peer& peer, const nlohmann::json& row) {
                                    // Only a claimed head can move openChapters on to the next
                                    // chapter, so only then is the list sent anew.
                                    if (!row.contains("front_id")) sendMissions(peer, kMainLine);
                                }});

// ---------------------------------------------------------------- merit, prestige

const MissionLine merit(
    {.type = kMerit,
     .table = "MeritoriousMissionConfig",
     .since = Since::Today,
     .describe =
         [](Peer& peer, msg::msgachievement& list) {
             // The same sum is used in the reply to a claim and in meritBox, so the points shown
             // are those that open a box.
             list.mutable_gongxun_arg()->set_gongxun(sumOf(claimedMissions(peer, kMerit), "gongxun_num"));
             copy(peer.role().today<Boxes<kMeritBox>>().taken, *list.mutable_gongxun_arg()->mutable_reward_box_id());
         },
     .onClaim = [](Peer& peer, const nlohmann::json&,
                   msg::msgs11902& reply) { reply.set_gongxun(sumOf(claimedMissions(peer, kMerit), "gongxun_num")); }});

// An unknown box id gives a null row, which openBox refuses. The taken set is passed by reference,
// so the mark lands in the day's state.
const Rule meritBox([](Peer& peer, const msg::msgc11908& request, msg::msgs11908&) {
    openBox(peer, rowOf("MeritoriousMissionBoxConfig", "id", request.box_id()), "gongxun",
            sumOf(claimedMissions(peer, kMerit), "gongxun_num"), peer.role().today<Boxes<kMeritBox>>().taken);
});

// Of the war that was last, on a map of the lowest level.
bool isOfLastWar(const nlohmann::json& row) { return row["type"] == 1 && row["map_level"] == 1; }
// Serves the mission tables and the box table alike, as they share the two columns that are
// tested. The ids keep the table's order.
std::vector<int> ofLastWar(const std::string& table) {
    std::vector<int> ids;
    for (const auto& row : rowsOf(table)) {
        if (isOfLastWar(row)) ids.push_back(row["id"]);
    }
    return ids;
}

// Lists each box of the war with a flag, where merit sends just the ids of the taken ones. It
// appends, so it wants a message without boxes in it.
void describePrestige(Peer& peer, msg::msggroupwarrolearg& out) {
    out.set_weiwang(sumOf(claimedMissions(peer, kPrestige), "gongxun_num"));
    for (const int id : ofLastWar("LegionWarMissionBoxConfig")) {
        auto& box = *out.add_box_info();
        box.set_id(id);
        box.set_is_get(thisWeek<Boxes<kPrestigeBox>>(peer).taken.contains(id));
    }
}

const MissionLine prestige({.type = kPrestige,
                            .table = "LegionWarPrestigeMissionConfig",
                            .since = Since::ThisWeek,
                            .offer = [](Peer&) { return ofLastWar("LegionWarPrestigeMissionConfig"); },
                            .describe =
                                [](Peer& peer, msg::msgachievement& list) {
                                    describePrestige(peer, *list.mutable_role_arg());
                                    // The ids are copied from the progress list, which therefore
                                    // has to be filled before describe is called.
                                    for (const auto& record : list.progress_list())
                                        list.mutable_role_arg()->add_map_mission_list(record.id());
                                }});

const Rule prestigeBox([](Peer& peer, const msg::msgc11910& request, msg::msgs11910& reply) {
    const nlohmann::json box = rowOf("LegionWarMissionBoxConfig", "id", request.box_id());
    const int points = sumOf(claimedMissions(peer, kPrestige), "gongxun_num");
    // Must come before the two lines below: it refuses a null box, whose reward couldn't be read,
    // and it marks the box, so that describePrestige already shows it as taken.
    openBox(peer, box, "prestige_num", points, thisWeek<Boxes<kPrestigeBox>>(peer).taken);
    describe(box["reward"].get<ItemCounts>(), *reply.mutable_reward_list());
    describePrestige(peer, *reply.mutable_role_arg());
});

// Offers its missions by the same war filter as prestige, but sends their ids in the group's part
// of the list and has no points or boxes.
const MissionLine legionWar({.type = kLegionWar,
                             .table = "LegionWarLegionMissionConfig",
                             .since = Since::ThisWeek,
                             .offer = [](Peer&) { return ofLastWar("LegionWarLegionMissionConfig"); },
                             .describe =
                                 [](Peer&, msg::msgachievement& list) {
                                     for (const auto& record : list.progress_list())
                                         list.mutable_group_arg()->add_map_mission_list(record.id());
                                 }});

// ---------------------------------------------------------------- vitality

struct Vitality {
    // A running total for the week. The missions of this line count by the day, so a sum over the
    // claimed ones wouldn't reach back to the days before.
    int points = 0;
};

const MissionLine weekly({.type = kWeekly,
                          .table = "WeekMissionConfig",
                          .since = Since::Today,
                          .describe =
                              [](Peer& peer, msg::msgachievement& list) {
                                  msg::msgweekarg& week = *list.mutable_week_arg();
                                  // Two periods meet in this message: the day's boxes come from
                                  // today's state, the week's boxes and the points from this
                                  // week's.
                                  copy(peer.role().today<Boxes<kDayBox>>().taken, *week.mutable_day_box_list());
                                  copy(thisWeek<Boxes<kWeekBox>>(peer).taken, *week.mutable_week_box_list());
                                  week.set_active_num(thisWeek<Vitality>(peer).points);
                                  for (const auto& record : list.progress_list()) week.add_mission_list(record.id());
                              },
                          .onClaim =
                              [](Peer& peer, const nlohmann::json& row, msg::msgs11902& reply) {
                                  // A reference, so that the addition is kept. The reply carries
                                  // the week's new total, not what this mission gave.
                                  int& points = thisWeek<Vitality>(peer).points;
                                  points += row["vitality_num"].get<int>();
                                  reply.set_gongxun(points);
                              }});

const Rule vitalityBox([](Peer& peer, const msg::msgc11906& request, msg::msgs11906&) {
    constexpr int kOfDay = 1;
    // Each type but 1 is treated as a box of the week. The choice made here settles the table, the
    // points and the taken set, which have to belong together.
    const bool isOfDay = request.type() == kOfDay;
    const nlohmann::json box = rowOf(isOfDay ? "DayMissionBoxConfig" : "WeekMissionBoxConfig", "id", request.box_id());
    // With 60 points claimed today and 100 earlier in the week, a day box is measured against 60
    // and a week box against 160.
    const int points =
        isOfDay ? sumOf(claimedMissions(peer, kWeekly), "vitality_num") : thisWeek<Vitality>(peer).points;
    auto& taken = isOfDay ? peer.role().today<Boxes<kDayBox>>().taken : thisWeek<Boxes<kWeekBox>>(peer).taken;
    openBox(peer, box, "vitality", points, taken);
});

// The legion's. The others have been busy too.
int legionVitality(Peer& peer) {
    constexpr int kOfTheOthers = 980;
    // With 40 points of his own the lord sees 1020. Boxes for the legion up to 980 are thus open
    // before he has claimed anything.
    return kOfTheOthers + sumOf(claimedMissions(peer, kLegion), "vitality_num");
}

const MissionLine legion({.type = kLegion,
                          .table = "LegionTaskConfig",
                          .since = Since::Today,
                          .offer = [](Peer&) { return drawFromPools("LegionTaskConfig"); },
                          .onClaim = [](Peer& peer, const nlohmann::json&,
                                        msg::msgs11902& reply) { reply.set_group_active_num(legionVitality(peer)); }});

const Rule legionState([](Peer& peer, const msg::msgc12128&, msg::msgs12128& reply) {
    // Drawn again instead of remembered. The legion line offers the same draw, so both name the
    // same missions on a day.
    const auto missions = drawFromPools("LegionTaskConfig");
    reply.mutable_mission_list()->Assign(missions.begin(), missions.end());
    // Both sorts of box share one set, so the type in each box's row decides which list its id
    // goes to: 1 for the lord's own points, else the legion's.
    for (const int id : peer.role().today<Boxes<kLegionBox>>().taken) {
        const bool isOwn = rowOf("LegionTaskBoxConfig", "id", id)["type"] == 1;
        (isOwn ? reply.mutable_reward_list() : reply.mutable_group_reward_list())->Add(id);
    }
    reply.set_personal_task_num(sumOf(claimedMissions(peer, kLegion), "vitality_num"));
    reply.set_group_task_num(legionVitality(peer));
});

const Rule legionBox([](Peer& peer, const msg::msgc12129& request, msg::msgs12129&) {
    const nlohmann::json box = rowOf("LegionTaskBoxConfig", "id", request.box_id());
    const bool isOwn = request.type() == 1;
    const int points = isOwn ? sumOf(claimedMissions(peer, kLegion), "vitality_num") : legionVitality(peer);
    // The null test has to stand before the type is read. The types must match because the
    // request's type chose the points: otherwise a box for own points could be measured against
    // the legion's sum, which is at least 980.
    if (box.is_null() || box["type"] != request.type()) refuse(kNotReached);
    openBox(peer, box, "vitality", points, peer.role().today<Boxes<kLegionBox>>().taken);
});

// ---------------------------------------------------------------- political record

const MissionLine record({.type = kRecord,
                          .table = "BoxMissionConfig",
                          .since = Since::Today,
                          .offer = [](Peer&) { return drawFromPools("BoxMissionConfig"); },
                          .describe =
                              [](Peer&, msg::msgachievement& list) {
                                  for (const auto& mission : list.progress_list())
                                      list.mutable_zhengji_arg()->add_mission_list(mission.id());
                              },
                          .pay = [](Peer& peer) -> int {
                              // The rows are copied into a vector for randomOf. Each row has the
                              // same chance if that draws evenly, as no weight is passed.
                              const auto boxes = rowsOf("WarBoxConfig").get<std::vector<nlohmann::json>>();
                              // The payment is a box in a slot, not items. 0 stands for success,
                              // and kNoSlot tells why there was none.
                              return addWarBox(peer, randomOf(boxes)["id"]) ? 0 : kNoSlot;
                          }});

// ---------------------------------------------------------------- gifts

// Of each series the first pack that wasn't collected yet, else the last.
std::vector<int> nextPacks(Peer& peer) {
    std::set<int> collected;
    for (const auto& row : claimedMissions(peer, kDayGifts)) collected.insert(row["id"].get<int>());
    std::map<int, int> packs;
    for (const auto& row : rowsOf("DayGiftConfig")) {
        // Below 600 the hundreds make the series: 101, 102 and 103 are all of series 1. From 600
        // on each id is a series of its own, which can't clash with the keys 0 to 5.
        const int id = row["id"], series = id < 600 ? id / 100 : id;
        // A pack gives way to the next only if it was collected. With 101 collected, 102 replaces
        // it and 103 then doesn't replace 102; with all three collected, 103 stays. The packs of a
        // series must stand in the table in their order.
        if (!packs.contains(series) || collected.contains(packs[series])) packs[series] = id;
    }
    std::vector<int> ids;
    for (const auto& [series, id] : packs) ids.push_back(id);
    return ids;
}

// A claim changes what nextPacks offers, so the list is sent again afterwards and the next pack of
// the series shows up.
const MissionLine dayGifts({.type = kDayGifts,
                            .table = "DayGiftConfig",
                            .since = Since::Today,
                            .offer = nextPacks,
                            .describe =
                                [](Peer& peer, msg::msgachievement& list) {
                                    for (const auto& pack : list.progress_list())
                                        list.mutable_recharge_arg()->add_mission_list(pack.id());
                                    // This set is filled by freeGift alone, so anything in it
                                    // means that today's free gift is gone.
                                    const bool isTaken = !peer.role().today<Boxes<kGiftBox>>().taken.empty();
                                    list.mutable_recharge_arg()->set_day_reward(isTaken ? 1 : 0);
                                },
                            .afterClaim = [](Peer& peer, const nlohmann::json&) { sendMissions(peer, kDayGifts); }});
// Gives only its type and table, so the defaults of MissionLine settle everything else.
const MissionLine growGifts({.type = kGrowGifts, .table = "GrowGiftConfig"});

const Rule freeGift([](Peer& peer, const msg::msgc11911&, msg::msgs11911& reply) {
    const ItemCounts gift{{Item::diamond, 50}, {Item::gold, 10000}};
    // The gift has no table row, so a fixed 1 serves as its id. It is marked before it is paid,
    // and a second request on the same day is refused here.
    if (!peer.role().today<Boxes<kGiftBox>>().taken.insert(1).second) refuse(kNotReached);
    giveItems(peer, gift);
    describe(gift, *reply.mutable_reward_list());
});

}  // namespace
