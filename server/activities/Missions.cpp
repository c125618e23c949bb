/*
 * Counts what lords do and works out from it which missions are done, claimed or still open. Each
 * MissionLine registers its Info in a shared map, and each lord has one tally for all time, one
 * for today and one for this week. An event enters through countMission, which updates the three
 * tallies first and then goes through the lines, so that progressOf already sees the new numbers
 * when it builds the records for the client. A claim goes through takeMission, which accepts only
 * a mission whose state is done and marks it as claimed in the same tally that its progress is
 * read from.
 */
#include "activities/Missions.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>
#include <tuple>
#include <utility>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Unclaimed.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "lord/Lord.h"
#include "proto/Achievement.pb.h"
#include "shared/activities/AchieveTables.h"
#include "shared/campaigns/StageTables.h"
#include "shared/heroes/HeroUtil.h"
#include "shared/lord/PlayerTables.h"

namespace {

using Since = MissionLine::Since;

// What a lord has done, by type of progress and key, for example a stage id. Key 0 is for events with any key.
struct Tally {
    std::map<std::pair<ProgressType, int64_t>, int64_t> counts;
    // `given` missions are done regardless of the counts. `begun` missions have a count of their own, which starts when
    // the mission begins.
    std::set<std::pair<AchieveType, int>> claimed, given;
    std::map<std::pair<AchieveType, int>, int64_t> begun;
    // For shared missions: what the computer-controlled members of his legion have done.
    std::map<std::pair<AchieveType, int>, int64_t> byComrades;
    SAVED_AS("Tally", counts, claimed, given, begun, byComrades);
};

Tally& tallyOf(Peer& peer, Since since) {
    switch (since) {
        case Since::Today: return peer.role().today<Tally>();
        case Since::ThisWeek: return thisWeek<Tally>(peer);
        default: return peer.role().state<Tally>();
    }
}

// Missions of one line can differ in their period: `sinceOf`, if set, decides for each mission and
// overrides the `since` of the line.
Tally& tallyOf(Peer& peer, const MissionLine::Info& line, const Mission& mission) {
    return tallyOf(peer, line.sinceOf ? line.sinceOf(mission) : line.since);
}

// The map is created at the first call, so MissionLine objects in other source files can register
// during static initialization, in whatever order the files are initialized.
std::map<AchieveType, MissionLine::Info>& lines() {
    static std::map<AchieveType, MissionLine::Info> all;
    return all;
}

// Without an `offer` function, the whole table is offered. Otherwise the order of the offered ids
// is kept, and ids without a row are dropped. The pointers lead into the table, so `table()` must
// return rows that stay in place while the result is used.
std::vector<const Mission*> offerOf(Peer& peer, const MissionLine::Info& line) {
    std::vector<const Mission*> offer;
    if (!line.offer) {
        for (const Mission& mission : line.table()) offer.push_back(&mission);
        return offer;
    }
    for (const int id : line.offer(peer)) {
        if (const Mission* mission = findIn(line.table(), id, &Mission::id)) offer.push_back(mission);
    }
    return offer;
}

// True for things that a lord has now and can lose again.
bool isHeld(ProgressType progressType) {
    return progressType == ProgressType::kCitiesHeld || progressType == ProgressType::kBuildingsHeld;
}

// Runs `work` for the other players in the lord's legion.
void asOtherMembers(Peer& peer, const std::function<void(Peer&)>& work) {
    const LegionState* legion = legionOf(peer);
    if (!legion) return;
    for (const auto& [id, member] : legion->members) {
        // The lord himself is left out because callers handle him separately. `work` must not add
        // or remove members, as this loop is still walking through them.
        if (id != peer.role().id) asPlayer(id, work);
    }
}

int64_t doneOf(const Tally& tally, const Mission& mission) {
    // Steps are counted by their claims and not by the stored count, because a new version of the table can move a step
    // to another chapter.
    if (mission.progressType == ProgressType::kChapterStep)
        return std::ranges::count_if(RoleMissionConfig::rows(), [&](const RoleMissionConfig& step) {
            // A step belongs to the chapter in its `front_id`. If the mission's key is 3 and two
            // rows with `front_id` 3 are claimed on the main line, the result is 2.
            return step.front_id == mission.key && tally.claimed.contains({AchieveType::kMainLine, step.id});
        });
    // A mission with key 0 reads the entry that `count` updates for events of this type with
    // whatever key.
    return valueIn(tally.counts, std::pair<ProgressType, int64_t>(mission.progressType, mission.key));
}

// Combines the lord's own tally with those of his legion for a shared line, and turns the result
// into the number and state that the client gets.
msg::msgprogress progressOf(Peer& peer, const MissionLine::Info& line, const Mission& mission) {
    const std::pair id{line.type, mission.id};
    int64_t count = 0, byComrades = 0;
    bool isGiven = false;
    // The cities of a legion and the progress of its computer-controlled members are stored for each of its players,
    // but count only once. So the highest number is used.
    const auto add = [&](Peer& player) {
        const Tally& his = tallyOf(player, line, mission);
        const int64_t* begun = findIn(his.begun, id);
        // A count of the mission's own wins even when it is 0. A lord with 40 in the general count
        // who has just begun the mission has 0.
        const int64_t done = begun ? *begun : doneOf(his, mission);
        // Members with 3 and 4 make 7 together, but if both have stored 5 held cities, the result
        // stays 5.
        count = isHeld(mission.progressType) ? std::max(count, done) : count + done;
        byComrades = std::max(byComrades, valueIn(his.byComrades, id));
        isGiven = isGiven || his.given.contains(id);
    };
    add(peer);
    if (line.isShared) asOtherMembers(peer, add);
    // One member with the mission in `given` is enough to make it done for the whole legion.
    count = isGiven ? mission.target : count + byComrades;
    // Claims are read from this lord's tally only, so in a shared mission each member claims for
    // himself.
    const Tally& tally = tallyOf(peer, line, mission);
    msg::msgprogress record;
    record.set_type(static_cast<int>(line.type));
    record.set_id(mission.id);
    const bool isSum = line.type == AchieveType::kOpenTask &&
                       mission.progressType == ProgressType::kYuanPaid;  // shown even if above the target
    // With a target of 10, a count of 13 is shown as 10.
    record.set_num(static_cast<int>(isSum ? count : std::min<int64_t>(count, mission.target)));
    // The claim is checked first, so a claimed mission stays claimed even if its count falls below
    // the target later.
    record.set_state(static_cast<int>(tally.claimed.contains(id) ? AchieveState::kHaseReward
                                      : count >= mission.target  ? AchieveState::kHaseFinish
                                                                 : AchieveState::kUpdating));
    return record;
}

void push(Peer& peer, const std::vector<msg::msgprogress>& records) {
    if (records.empty()) return;
    msg::msgs11901 push;
    push.mutable_progress_list()->Assign(records.begin(), records.end());
    peer.send(push);
}

void add(int64_t& sum, ProgressType progressType, int64_t count) {
    if (progressType == ProgressType::kBuildingRaised) {
        // Raising one building to level 5 and then another to level 3 leaves the sum at 5.
        sum = std::max(sum, count);  // `count` is the new level
    } else {
        // For held things, `count` is the number held now and replaces the old one. Everything
        // else adds up.
        sum = isHeld(progressType) ? count : sum + count;
    }
}
void count(Tally& tally, ProgressType progressType, int64_t key, int64_t count) {
    // An event with key 7 is added under 7 and under 0. The set merges the two when the key is 0
    // itself, so such an event isn't counted twice.
    for (const int64_t one : std::set<int64_t>{0, key}) add(tally.counts[{progressType, one}], progressType, count);
}

}  // namespace

// The type is read before the move takes effect. A second line with the same type would replace
// the first.
MissionLine::MissionLine(Info info) { lines()[info.type] = std::move(info); }

// Adds an event to the counts that missions have of their own and tells the players concerned.
// `isOwn` is false for events from computer-controlled members, which go to `byComrades` and
// concern shared lines only.
static void countInLines(Peer& peer, ProgressType progressType, int64_t key, int64_t number, bool isOwn) {
    std::vector<msg::msgprogress> changed;
    const auto isMeant = [&](const Mission& mission) {
        return mission.progressType == progressType && (mission.key == 0 || mission.key == key);
    };
    const auto countIn = [&](AchieveType type, const MissionLine::Info& line) {
        for (const Mission* mission : offerOf(peer, line)) {
            if (!isMeant(*mission)) continue;
            Tally& tally = tallyOf(peer, line, *mission);
            const std::pair id{type, mission->id};
            // A shared mission gets its own count at the first event that fits it. An existing
            // count is left as it is.
            if (line.isShared) tally.begun.try_emplace(id, 0);
            // This is null for a mission without its own count. Such a mission reads the general
            // counts, which countMission has already updated, so there is nothing to add here.
            int64_t* sum = isOwn ? findIn(tally.begun, id) : &tally.byComrades[id];
            // A late event doesn't change the mission's own count, but the record is still built
            // and sent below.
            if (sum && !(line.isLate && line.isLate(peer, *mission))) add(*sum, progressType, number);
            // Built for each player separately, because the state depends on his own claims.
            const auto newsFor = [&](Peer& player) {
                std::vector<msg::msgprogress> news{progressOf(player, line, *mission)};
                const auto state = static_cast<AchieveState>(news.front().state());
                // The mission stays done until its reward is claimed, even if the number falls again.
                if ((isHeld(progressType) || line.isShared) && state == AchieveState::kHaseFinish)
                    tallyOf(player, line, *mission).given.insert(id);
                // Once the reward is claimed, further progress is of no interest to this player.
                if (state == AchieveState::kHaseReward) news.clear();
                return news;
            };
            // The lord's own records are collected over all lines and go out in one message at the
            // end, while other members get theirs at once.
            std::ranges::move(newsFor(peer), std::back_inserter(changed));
            if (line.isShared) asOtherMembers(peer, [&](Peer& member) { push(member, newsFor(member)); });
        }
    };
    for (const auto& [type, line] : lines()) {
        // The check against the whole table comes first, so the offer is worked out only for lines
        // in which some mission fits the event.
        if ((!isOwn && !line.isShared) || std::ranges::none_of(line.table(), isMeant)) continue;
        runGuarded([&] { countIn(type, line); });
    }
    push(peer, changed);
}

void countMission(Peer& peer, ProgressType progressType, int64_t key, int64_t number) {
    // All three tallies must be updated before countInLines, which builds its records from them.
    for (const Since since : {Since::Ever, Since::Today, Since::ThisWeek})
        count(tallyOf(peer, since), progressType, key, number);
    countInLines(peer, progressType, key, number, true);
}
void countFromMember(Peer& peer, ProgressType progressType, int64_t number) {
    // Key 0 means that only missions without a particular key can match. The general counts of the
    // lord stay unchanged.
    countInLines(peer, progressType, 0, number, false);
}

static int64_t timesIn(const Tally& tally, ProgressType progressType) {
    return valueIn(tally.counts, std::pair<ProgressType, int64_t>(progressType, 0));
}
int64_t timesDone(Peer& peer, ProgressType progressType) { return timesIn(tallyOf(peer, Since::Ever), progressType); }
int64_t timesDoneToday(Peer& peer, ProgressType progressType) {
    return timesIn(tallyOf(peer, Since::Today), progressType);
}

// Returns the lord level at which this type of progress becomes possible, or 1 if there is no
// limit. The rows 8, 9 and 14 must exist, and ChallengeStageChapterConfig needs at least one row,
// because they are read directly.
int openLevelOf(ProgressType progressType) {
    constexpr int kShops = 8, kPlans = 9, kRecycling = 14;  // rows of OpenLevelConfig
    const auto feature = [](int id) { return OpenLevelConfig::find(id)->open_level; };
    switch (progressType) {
        case ProgressType::kShopping: return feature(kShops);
        case ProgressType::kPlanUsed: return feature(kPlans);
        case ProgressType::kRecycled: return feature(kRecycling);
        case ProgressType::kDonated:
        case ProgressType::kLegionJoined: return argOf("join_group_level");
        case ProgressType::kCrusadeDone: return argOf("open_level");
        case ProgressType::kBoxOpened: return argOf("achievements_box_open_level");
        case ProgressType::kChallengeWon: return ChallengeStageChapterConfig::rows().front().level_limit;
        case ProgressType::kEquipWashed: return HeroUtil::ClearOpenLevel;
        default: return 1;
    }
}

// Empty if the type isn't registered or the mission isn't offered to this lord now. Comparing the
// empty result with a state gives "not equal", so takeMission refuses these cases, too.
std::optional<AchieveState> missionState(Peer& peer, AchieveType type, int id) {
    const auto line = lines().find(type);
    if (line == lines().end()) return std::nullopt;
    const auto offer = offerOf(peer, line->second);
    const auto* mission = findIn(offer, id, &Mission::id);
    if (!mission) return std::nullopt;
    return static_cast<AchieveState>(progressOf(peer, line->second, **mission).state());
}

std::vector<Mission> claimedMissions(Peer& peer, AchieveType type) {
    const MissionLine::Info& line = lines().at(type);
    std::vector<Mission> missions;
    // One tally holds the claims of all types with the same period, so those of other types are
    // skipped.
    for (const auto& [of, id] : tallyOf(peer, line.since).claimed) {
        const Mission* mission = of == type ? findIn(line.table(), id, &Mission::id) : nullptr;
        if (mission) missions.push_back(*mission);  // the row may have been removed from the table
    }
    return missions;
}

std::vector<msg::msgprogress> progressOf(Peer& peer, AchieveType type) {
    const MissionLine::Info& line = lines().at(type);
    std::vector<msg::msgprogress> records;
    for (const Mission* mission : offerOf(peer, line)) records.push_back(progressOf(peer, line, *mission));
    return records;
}

msg::msgachievement listOf(Peer& peer, AchieveType type) {
    msg::msgachievement list;
    list.set_type(static_cast<int>(type));
    const auto line = lines().find(type);
    // An unknown type gives a list with nothing but its type. The check must come before
    // progressOf, whose `at` would throw.
    if (line == lines().end()) return list;
    for (const msg::msgprogress& record : progressOf(peer, type)) {
        if (record.state() == static_cast<int>(AchieveState::kHaseFinish)) list.add_complete_list(record.id());
        if (record.state() == static_cast<int>(AchieveState::kHaseReward)) list.add_reward_list(record.id());
        *list.add_progress_list() = record;
    }
    // Runs last, so `describe` gets the list with its records already filled in.
    if (line->second.describe) line->second.describe(peer, list);
    return list;
}

namespace {
// Values that decide which missions are offered. If they change, the server compares the lists with `isTold` and sends
// those that are different.
using OfferCause = std::tuple<int64_t, int64_t, int, size_t>;
OfferCause causeOf(Peer& peer) {
    // Today's claims are part of the cause because a claim can open another mission. The day's
    // number makes the lists be compared again after midnight.
    return {serverDayNow(), peer.role().info.level(), titleOf(peer), tallyOf(peer, Since::Today).claimed.size()};
}
// The offered missions that the server has sent to the client, by type. Only for types with `isTold`.
struct Told {
    std::map<AchieveType, std::vector<int>> ids;
    OfferCause cause;
};
const RoleRule telling(nullptr, [](Peer& peer) {
    Told& known = peer.role().state<Told>();
    const OfferCause cause = causeOf(peer);
    // Stores the new cause and compares the old one in a single step. If nothing has changed, no
    // offers need to be worked out.
    if (std::exchange(known.cause, cause) == cause) return;
    // Loops over a copy because sendMissions writes to `ids`. Only types whose list was sent
    // before are in it.
    for (const auto& [type, told] : std::map(known.ids)) {
        if (told != lines().at(type).offer(peer)) sendMissions(peer, type);
    }
});
}  // namespace

void sendMissions(Peer& peer, AchieveType type) {
    const MissionLine::Info* line = findIn(lines(), type);
    // Remembers the offer so that the next comparison finds no difference. A line with `isTold`
    // must have an `offer` function, because there is no fallback to the whole table here.
    if (line && line->isTold) peer.role().state<Told>().ids[type] = line->offer(peer);
    msg::msgs11900 reply;
    *reply.mutable_achievement() = listOf(peer, type);
    peer.send(reply);
}

// Marks the mission as claimed and returns its reward without giving it, so the caller must hand
// the items over.
ItemCounts takeMission(Peer& peer, AchieveType type, int id) {
    if (missionState(peer, type, id) != AchieveState::kHaseFinish) refuse(kNotEarned);
    const MissionLine::Info& line = lines().at(type);
    // Payment comes before the claim is stored, so if `pay` refuses, the mission stays unclaimed.
    if (line.pay) line.pay(peer);
    const Mission& mission = mustExist(findIn(line.table(), id, &Mission::id));
    tallyOf(peer, line, mission).claimed.emplace(type, id);
    return mission.reward;
}

msg::msgs11902 claimMission(Peer& peer, AchieveType type, int id) {
    giveItems(peer, takeMission(peer, type, id));
    const MissionLine::Info& line = lines().at(type);
    msg::msgs11902 reply;
    reply.set_type(static_cast<int>(type));
    reply.set_id(id);
    // The line can add to the reply here, after the mission is claimed and the items are given.
    if (line.onClaim) line.onClaim(peer, mustExist(findIn(line.table(), id, &Mission::id)), reply);
    return reply;
}

// Starts a mission afresh, even one that was claimed before. With `countsFromNow` it starts at 0;
// without it, the general count applies, so earlier progress counts as well.
void beginMission(Peer& peer, AchieveType type, int id, bool countsFromNow) {
    const MissionLine::Info& line = lines().at(type);
    Tally& tally = tallyOf(peer, line, mustExist(findIn(line.table(), id, &Mission::id)));
    tally.claimed.erase({type, id});
    tally.given.erase({type, id});
    tally.begun.erase({type, id});
    tally.byComrades.erase({type, id});
    if (countsFromNow) tally.begun[{type, id}] = 0;
}

namespace {

const Rule list([](Peer& peer, const msg::msgc11900& request) {
    sendMissions(peer, static_cast<AchieveType>(request.type()));
});

const Rule reward([](Peer& peer, const msg::msgc11902& request) {
    const auto type = static_cast<AchieveType>(request.type());
    const MissionLine::Info* line = findIn(lines(), type);
    // Lines with `hasOwnClaim` can't be claimed through this request.
    if (!line || line->hasOwnClaim) refuse(kNotEarned);
    peer.send(claimMission(peer, type, request.id()));
    // Runs after the reply is sent, so messages that `afterClaim` sends follow it.
    if (line->afterClaim) line->afterClaim(peer, mustExist(findIn(line->table(), request.id(), &Mission::id)));
});

// Claiming a reward can open the next mission, which may be done, too. So each step reads the list again.
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    for (const auto& [type, line] : lines()) {
        // Lines without a name take no part, and weekly lines wait for the end of the week, since
        // their missions can still be claimed until then.
        if (line.name.empty() || (line.since == Since::ThisWeek && !isWeekEnd())) continue;
        const auto takeNext = [&] {
            const auto records = progressOf(peer, type);
            const auto* done = findIn(records, static_cast<int>(AchieveState::kHaseFinish), &msg::msgprogress::state);
            if (!done) refuse(kNotEarned);
            ItemCounts reward = takeMission(peer, type, done->id());
            // `onClaim` needs a reply to write to, but this one is never sent.
            msg::msgs11902 untold;
            if (line.onClaim) line.onClaim(peer, mustExist(findIn(line.table(), done->id(), &Mission::id)), untold);
            return reward;
        };
        // Each successful round claims one mission, which is then no longer found as done, so the
        // loop works through the line until nothing is left to take.
        while (left.take(line.name, takeNext)) {
        }
        if (line.boxes) left.take(line.name, [&] { return line.boxes(peer); });
    }
});

// If a player is still online after midnight, this counts as a login on the new day.
void countLogin(Peer& peer) {
    // Only the first call on a day counts, so logging in again on the same day changes nothing.
    if (timesDoneToday(peer, ProgressType::kLogin) == 0) countMission(peer, ProgressType::kLogin);
}
const RoleRule loginCount(countLogin, countLogin, RoleRule::kRunsFirst);
const RoleRule mainLine([](Peer& peer) { sendMissions(peer, AchieveType::kMainLine); });

// Developers' command that finishes a mission: "finish 7 11001". Without an id, it finishes the first mission of this
// type that isn't done.
const Command finish("finish", [](Peer& peer, int number, int id) {
    const auto type = static_cast<AchieveType>(number);
    const auto line = lines().find(type);
    if (line == lines().end()) return;
    for (const Mission* mission : offerOf(peer, line->second)) {
        if ((id != 0 && id != mission->id) || missionState(peer, type, mission->id) != AchieveState::kUpdating)
            continue;
        // Only `given` is changed and the counts stay as they are. progressOf then reports the
        // full target, and the reward can be claimed in the normal way.
        tallyOf(peer, line->second, *mission).given.emplace(type, mission->id);
        return push(peer, {progressOf(peer, line->second, *mission)});
    }
});

}  // namespace
