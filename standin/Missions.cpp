/*
 * Keeps count of what a lord does and works out from it how far his missions are. Mission lines
 * register themselves by type; countMission() adds a deed to three tallies and tells the client
 * which missions it moved, and the reward rule marks a finished one as claimed and gives its
 * items. No state is stored for a mission: progressOf() derives it each time from the table row
 * and the tally of the line's span.
 */
#include "Missions.h"

#include <algorithm>
#include <map>
#include <optional>
#include <set>

#include "Commands.h"
#include "Items.h"
#include "Tables.h"
#include "Util/FindIn.h"

namespace {

using Since = MissionLine::Since;

constexpr int kNotReached = 10712;

// What was done, by deed and key; key 0 stands for all keys.
struct Tally {
    std::map<std::pair<int, int64_t>, int64_t> counts;
    std::set<std::pair<int, int>> claimed, given;  // missions by type and id; `given` are done by a command
};

// Claims lie in the same tally as the counts, so a line that counts by the day also has its claims
// by the day.
Tally& tallyOf(Peer& peer, Since since) {
    switch (since) {
        case Since::Today: return peer.role().today<Tally>();
        case Since::ThisWeek: return thisWeek<Tally>(peer);
        default: return peer.role().state<Tally>();
    }
}

// A static inside the function, so that the map exists as soon as the first MissionLine registers,
// even when that happens before main().
std::map<int, MissionLine::Info>& lines() {
    static std::map<int, MissionLine::Info> all;
    return all;
}

// An absent, null or textual cell counts as 0, which as a key means all keys.
int numberIn(const nlohmann::json& row, const char* column) {
    const auto cell = row.find(column);
    return cell != row.end() && cell->is_number() ? cell->get<int>() : 0;
}

// A line without an offer of its own offers its whole table.
std::vector<int> offerOf(Peer& peer, const MissionLine::Info& line) {
    if (line.offer) return line.offer(peer);
    std::vector<int> ids;
    for (const nlohmann::json& row : rowsOf(line.table)) ids.push_back(row["id"]);
    return ids;
}

// With a target of 3, a count of 2 is running and 3 is finished; a claim outranks both. A given
// mission shows its full target, whatever was counted. A row without a target is finished from the
// start, as 0 >= 0.
msg::msgprogress progressOf(Peer& peer, const MissionLine::Info& line, const nlohmann::json& row) {
    const Tally& tally = tallyOf(peer, line.since);
    const int id = row["id"], target = numberIn(row, "progress");
    const std::pair<int, int64_t> deed{numberIn(row, "progress_type"), numberIn(row, "key1")};
    const int64_t count = tally.given.contains({line.type, id}) ? target : valueIn(tally.counts, deed);
    msg::msgprogress record;
    record.set_type(line.type);
    record.set_id(id);
    record.set_num(static_cast<int>(count));
    record.set_state(static_cast<int>(tally.claimed.contains({line.type, id}) ? MissionState::kClaimed
                                      : count >= target                       ? MissionState::kFinished
                                                                              : MissionState::kRunning));
    return record;
}

void push(Peer& peer, const std::vector<msg::msgprogress>& records) {
    if (records.empty()) return;
    msg::msgs11901 push;
    push.mutable_progress_list()->Assign(records.begin(), records.end());
    peer.send(push);
}

void count(Tally& tally, Deed deed, int64_t key, int64_t count) {
    // A set, so that a deed without a key is counted once and not twice. With key 5 both the sum
    // for 5 and the one for all keys grow.
    for (const int64_t one : std::set<int64_t>{0, key}) {
        int64_t& sum = tally.counts[{static_cast<int>(deed), one}];
        // Raising a building to 3 and then to 4 leaves 4, not 7. Under key 0 stands the highest
        // level of all buildings.
        sum = deed == Deed::kBuildingRaised ? std::max(sum, count) : sum + count;  // a level that was reached
    }
}

}  // namespace

// A second line of the same type takes the place of the first.
MissionLine::MissionLine(Info info) { lines()[info.type] = std::move(info); }

void countMission(Peer& peer, Deed deed, int64_t key, int64_t number) {
    // All spans are counted before any progress is worked out, so the records below already
    // contain this deed, whichever tally their line uses.
    for (const Since since : {Since::Ever, Since::Today, Since::ThisWeek})
        count(tallyOf(peer, since), deed, key, number);
    std::vector<msg::msgprogress> changed;
    for (const auto& [type, line] : lines()) {
        for (const int id : offerOf(peer, line)) {
            const nlohmann::json row = rowOf(line.table, "id", id);
            const int wanted = numberIn(row, "key1");
            // A mission without a key takes the deed with any key, one with a key just its own.
            if (numberIn(row, "progress_type") != static_cast<int>(deed) || (wanted != 0 && wanted != key)) continue;
            msg::msgprogress record = progressOf(peer, line, row);
            // Finished missions are sent again when their count goes on; claimed ones are not.
            if (record.state() != static_cast<int>(MissionState::kClaimed)) changed.push_back(std::move(record));
        }
    }
    push(peer, changed);
}

// Empty when the type is unknown or the mission isn't offered to this lord at present, so a
// request for a foreign id fails in the same way as one for an unfinished mission.
std::optional<MissionState> missionState(Peer& peer, int type, int id) {
    const auto line = lines().find(type);
    if (line == lines().end() || std::ranges::count(offerOf(peer, line->second), id) == 0) return std::nullopt;
    return static_cast<MissionState>(progressOf(peer, line->second, rowOf(line->second.table, "id", id)).state());
}

std::vector<nlohmann::json> claimedMissions(Peer& peer, int type) {
    // The type must be registered, or at() throws. The rows come in the order of their ids.
    const MissionLine::Info& line = lines().at(type);
    std::vector<nlohmann::json> rows;
    for (const auto& [of, id] : tallyOf(peer, line.since).claimed) {
        // Lines with the same span share one tally, so other types turn up here too.
        if (of == type) rows.push_back(rowOf(line.table, "id", id));
    }
    return rows;
}

void sendMissions(Peer& peer, int type) {
    msg::msgs11900 reply;
    msg::msgachievement& list = *reply.mutable_achievement();
    list.set_type(type);
    // An unknown type is answered as well, with an empty list.
    if (const auto line = lines().find(type); line != lines().end()) {
        for (const int id : offerOf(peer, line->second)) {
            const msg::msgprogress record = progressOf(peer, line->second, rowOf(line->second.table, "id", id));
            if (record.state() == static_cast<int>(MissionState::kFinished)) list.add_complete_list(id);
            if (record.state() == static_cast<int>(MissionState::kClaimed)) list.add_reward_list(id);
            *list.add_progress_list() = record;
        }
        if (line->second.describe) line->second.describe(peer, list);
    }
    peer.send(reply);
}

namespace {

const Rule<msg::msgc11900> list([](Peer& peer, const msg::msgc11900& request) { sendMissions(peer, request.type()); });

const Rule<msg::msgc11902> reward([](Peer& peer, const msg::msgc11902& request) {
    msg::msgs11902 reply;
    reply.set_type(request.type());
    reply.set_id(request.id());
    // Covers missions that are unknown, running or already claimed: an empty state is unequal to
    // kFinished, too.
    if (missionState(peer, request.type(), request.id()) != MissionState::kFinished) {
        reply.set_err_code(kNotReached);
        return peer.send(reply);
    }
    const MissionLine::Info& line = lines().at(request.type());
    // pay() returns 0 or an error code. It comes before the claim, so a lord who can't pay can try
    // again later.
    if (const int error = line.pay ? line.pay(peer) : 0) {
        reply.set_err_code(error);
        return peer.send(reply);
    }
    const nlohmann::json row = rowOf(line.table, "id", request.id());
    // Claimed before the items are given, so that whatever these set off finds the mission closed.
    tallyOf(peer, line.since).claimed.emplace(request.type(), request.id());
    giveItems(peer, row["reward"]);
    // onClaim can still add to the reply; afterClaim runs when it has been sent, so its own
    // messages come after it.
    if (line.onClaim) line.onClaim(peer, row, reply);
    peer.send(reply);
    if (line.afterClaim) line.afterClaim(peer, row);
});

const RoleRule login([](Peer& peer) {
    Tally& today = tallyOf(peer, Since::Today);
    // The entry in today's tally is itself the sign that he was here: countMission() creates it,
    // and further logins on the same day don't count.
    if (!today.counts.contains({static_cast<int>(Deed::kLogin), 0})) countMission(peer, Deed::kLogin);
    sendMissions(peer, 1);
});

// A mission is done: "finish 7 11001". Without an id it is the first one that runs.
const Command finish("finish", [](Peer& peer, int type, int id) {
    const auto line = lines().find(type);
    if (line == lines().end()) return;
    for (const int offered : offerOf(peer, line->second)) {
        if ((id != 0 && id != offered) || missionState(peer, type, offered) != MissionState::kRunning) continue;
        // Given, not claimed: the mission becomes finished, and the player still collects the
        // reward himself.
        tallyOf(peer, line->second.since).given.emplace(type, offered);
        return push(peer, {progressOf(peer, line->second, rowOf(line->second.table, "id", offered))});
    }
});

}  // namespace
