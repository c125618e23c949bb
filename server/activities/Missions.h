#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Server.h"
#include "Tables.h"
#include "items/Items.h"
#include "proto/Achievement.names.h"
#include "shared/activities/MissionTypes.h"

// Updates the progress of the lord's missions. Rules call this function when he has done something:
//
//   countMission(peer, ProgressType::kStageWon, stageId);
//
// An error in a mission is only logged, so that the lord still gets what he has paid or fought for.
void countMission(Peer& peer, ProgressType progressType, int64_t key = 0, int64_t count = 1);
// Counts what a computer-controlled member of the lord's legion has done. Only missions with `isShared` use it.
void countFromMember(Peer& peer, ProgressType progressType, int64_t count);
int64_t timesDone(Peer& peer, ProgressType progressType);  // since the lord was created
int64_t timesDoneToday(Peer& peer, ProgressType progressType);
// Returns the lord's level at which the feature for this progress opens, or 1 for types that the function doesn't list.
// Below this level, missions of vitality, political record and the legion that count this progress aren't offered.
int openLevelOf(ProgressType progressType);

// A mission of any type, made from a row of its table.
struct Mission {
    template <class Row>
    explicit Mission(const Row& row)
        : id(row.id), target(row.progress), progressType(row.progress_type), key(row.key1), reward(row.reward) {
        if constexpr (requires { row.points; }) points = row.points;
        if constexpr (requires { row.time_limit; }) timeLimit = row.time_limit;
    }
    int id, target;
    ProgressType progressType;
    int key;  // for example a stage id; 0 for any
    ItemCounts reward;
    int points = 0;     // merit, prestige, vitality or points of the decree pass for the lord
    int timeLimit = 0;  // for missions of a legion war: in seconds since the start of the fight
};
template <class Row>
const std::vector<Mission>& missionsOf() {
    static FileCache<std::vector<Mission>> all(
        [] { return std::vector<Mission>(Row::rows().begin(), Row::rows().end()); });
    return *all;
}

// A type of missions. The rules in Missions.cpp send the lists, and also give the rewards unless `hasOwnClaim` is true.
// A feature with missions of its own registers them:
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
        // Shown in the mail with rewards that weren't claimed in their day or week. If the name is empty, Missions.cpp
        // leaves these rewards out of the mail.
        std::string name;
        // Takes the boxes that the lord's points have opened, and returns their items for the same mail.
        std::function<ItemCounts(Peer&)> boxes;
        // 11902 refuses these missions, because the feature has a request of its own.
        bool hasOwnClaim = false;
        const std::vector<Mission>& (*table)() = nullptr;
        Since since = Since::Ever;  // period in which progress counts; the missions begin again with each period
        std::function<Since(const Mission&)> sinceOf;  // replaces `since` if the period depends on the mission
        // Returns the ids of the missions that the lord has now. Null: he has all missions of the table.
        std::function<std::vector<int>(Peer&)> offer;
        // The server sends the list again when a new level, title, day or claim changes the offer.
        bool isTold = false;
        bool isShared = false;  // progress of all members of the legion counts
        // Returns true if the time for the mission is over. Progress doesn't count then.
        std::function<bool(Peer&, const Mission&)> isLate;
        // Adds data to the list.
        std::function<void(Peer&, msg::msgachievement&)> describe;
        // Gives a reward that isn't in the table, or refuses the claim.
        std::function<void(Peer&)> pay;
        // Called after a claim: onClaim before the reply is sent, afterClaim after it. At the end of the day, onClaim
        // is also called for missions whose rewards are mailed.
        std::function<void(Peer&, const Mission&, msg::msgs11902& reply)> onClaim;
        std::function<void(Peer&, const Mission&)> afterClaim;
    };
    explicit MissionLine(Info info);
};

// Returns nullopt if the lord doesn't have the mission.
std::optional<AchieveState> missionState(Peer& peer, AchieveType type, int id);
std::vector<Mission> claimedMissions(Peer& peer, AchieveType type);
std::vector<msg::msgprogress> progressOf(Peer& peer, AchieveType type);
msg::msgachievement listOf(Peer& peer, AchieveType type);
void sendMissions(Peer& peer, AchieveType type);
// Marks a mission as claimed and returns its reward, or refuses.
ItemCounts takeMission(Peer& peer, AchieveType type, int id);
// Gives the reward of a mission, or refuses. Returns the reply to 11902. Features that send another reply use
// takeMission().
msg::msgs11902 claimMission(Peer& peer, AchieveType type, int id);
// Resets a mission, so that it can be claimed again. With countsFromNow, earlier progress doesn't count, for example
// for a task that the lord has just accepted.
void beginMission(Peer& peer, AchieveType type, int id, bool countsFromNow = true);

// Returns the data that a feature stores until the end of the week. Role::today() does the same for a day.
template <class State>
State& thisWeek(Peer& peer) {
    return peer.role().state<Weekly<State>>().in(serverWeekNow());
}
