#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Missions/MissionTypes.h"
#include "Server.h"
#include "Tables.h"
#include "items/Items.h"
#include "proto/Achievement.pb.h"

// What the lord does counts for his missions. Rules tell it once it is done:
//
//   countMission(peer, ProgressType::kStageWon, stageId);

void countMission(Peer& peer, ProgressType progressType, int64_t key = 0, int64_t count = 1);
void countFromMember(Peer& peer, ProgressType progressType, int64_t count);  // it counts only where a line `isShared`
int64_t timesDone(Peer& peer, ProgressType progressType);                    // since the lord began
int64_t timesDoneToday(Peer& peer, ProgressType progressType);
// The lord's level from which it can be done. What lasts for a day is asked for from then on only.
int openLevelOf(ProgressType progressType);

// What the tables of the missions have in common.
struct Mission {
    template <class Row>
    explicit Mission(const Row& row)
        : id(row.id), target(row.progress), progressType(row.progress_type), key(row.key1), reward(row.reward) {
        if constexpr (requires { row.points; }) points = row.points;
        if constexpr (requires { row.time_limit; }) timeLimit = row.time_limit;
    }
    int id, target;
    ProgressType progressType;
    int key;  // 0 for any
    ItemCounts reward;
    int points = 0;     // merit, prestige or vitality that it brings
    int timeLimit = 0;  // seconds from its start; 0 for none
};
template <class Row>
const std::vector<Mission>& missionsOf() {
    static const std::vector<Mission> all(Row::rows().begin(), Row::rows().end());
    return all;
}

// A type of missions. The requests for lists and rewards look here; a feature with missions of its own adds them:
//
//   const MissionLine weekly({.type = AchieveType::kWeekly,
//                             .table = missionsOf<WeekMissionConfig>,
//                             .since = MissionLine::Since::Today});
struct MissionLine {
    enum class Since {
        Ever,
        Today,
        ThisWeek
    };
    struct Info {
        AchieveType type{};
        std::string name;  // for the letter with what wasn't claimed in its day or week; none: nothing comes
        std::function<ItemCounts(Peer&)> boxes;  // takes what its points have opened, for the same letter
        bool hasOwnClaim = false;                // it pays by a request of its own, which checks more, not by 11902
        const std::vector<Mission>& (*table)() = nullptr;
        Since since = Since::Ever;                     // what counts; rewards can be taken anew afterwards
        std::function<Since(const Mission&)> sinceOf;  // where that differs from mission to mission
        // Ids of what the lord has now; without it the whole table.
        std::function<std::vector<int>(Peer&)> offer;
        bool isTold = false;    // what a new level, title, day or claim offers: clients don't ask then
        bool isShared = false;  // what comrades do counts, too
        // Its time is over: what is done now doesn't count.
        std::function<bool(Peer&, const Mission&)> isLate;
        // What goes with the list.
        std::function<void(Peer&, msg::msgachievement&)> describe;
        // Pays what the table doesn't name, or refuses the claim.
        std::function<void(Peer&)> pay;
        // After the reward was given: before the reply, and after it.
        std::function<void(Peer&, const Mission&, msg::msgs11902& reply)> onClaim;
        std::function<void(Peer&, const Mission&)> afterClaim;
    };
    explicit MissionLine(Info info);
};

inline constexpr int kNotEarned = 10712;  // refuses a reward

// Nothing for one that the lord doesn't have.
std::optional<AchieveState> missionState(Peer& peer, AchieveType type, int id);
std::vector<Mission> claimedMissions(Peer& peer, AchieveType type);
std::vector<msg::msgprogress> progressOf(Peer& peer, AchieveType type);
msg::msgachievement listOf(Peer& peer, AchieveType type);
void sendMissions(Peer& peer, AchieveType type);
// Counts it as claimed and gives what it pays, or refuses.
ItemCounts takeMission(Peer& peer, AchieveType type, int id);
// Pays it, or refuses; gives the reply to 11902. Activities claim theirs by messages of their own.
msg::msgs11902 claimMission(Peer& peer, AchieveType type, int id);
// It can be claimed anew. One that is accepted, or whose activity begins, counts what is done from now on.
void beginMission(Peer& peer, AchieveType type, int id, bool countsFromNow = true);

// What is kept until the week ends, as Role::today() until midnight.
template <class State>
State& thisWeek(Peer& peer) {
    return peer.role().state<Weekly<State>>().in(serverWeekNow());
}
