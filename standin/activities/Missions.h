#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Server.h"
#include "Tables.h"
#include "items/Items.h"
#include "proto/Achievement.pb.h"

// What the lord does counts for his missions. Rules tell it once it is done:
//
//   countMission(peer, Deed::kStageWon, stageId);

// By the codes of the mission tables (column progress_type).
enum class Deed {
    kLogin = 6,
    kBanditBeaten = 12,
    kYuanPaid = 28,        // count: the price
    kRecharged = 30,       // key: the product
    kChapterStep = 101,    // of the main line; key: its head
    kStageWon = 102,       // key: the stage; 1000 + an elite one
    kStarBox = 103,        // of a chapter
    kChallengeWon = 104,   // a challenge stage
    kHeroTrained = 201,    // count: levels
    kHeroStar = 202,       // a star more
    kHeroRecruited = 203,  // count: draws
    kItemUsed = 211,
    kEquipRaised = 212,  // strengthened or of a higher level
    kEquipWashed = 213,
    kRecycled = 214,  // taken apart or reborn
    kRuneWorn = 215,
    kBuildingRaised = 301,  // key: the building; count: its new level
    kBuildingWork = 302,    // any upgrade
    kStudied = 303,         // begun at the academy
    kPatrolSent = 304,
    kAltarTrade = 305,
    kMatchWon = 401,     // a ranked match
    kMatchFought = 402,  // key: 1 in a team with comrades of the legion
    kPlayerBeaten = 403,
    kCityTaken = 404,
    kPlanUsed = 405,            // key: the stratagem
    kCapitalTaken = 408,        // in a match; key: the capital
    kCityOfLevel = 409,         // an own city rises; key: to which level
    kCityBuildingRaised = 410,  // in a match
    kCityBuilding = 411,        // a building in a match, new or raised; key: its kind
    kCityAttacked = 417,        // key: the city
    kCityHeld = 419,            // taken in a match
    kQuestDone = 501,           // a daily quest
    kCrusadeDone = 502,
    kBoxOpened = 503,  // a war box
    kFriendAsked = 601,
    kLineSaid = 602,  // in the chat
    kMailTaken = 603,
    kShopping = 604,  // in any shop
    kDonated = 701,   // to the legion
    kLegionJoined = 702,
    kLegionWarTroops = 801,  // count: the enemy's losses in attacks
    // For the legion, in its war.
    kCitiesHeld = 901,     // count: how many now
    kBuildingsHeld = 902,  // key: the building; count: as above
    kOreBrought = 903,     // count: the ore
    kTroopsBeaten = 905,   // count: the enemy's losses
    kCapitalSeized = 906,  // key: the city
    kWarCityHelped = 907,  // with the work on a building
    kDeputyNamed = 1201,
    kOfficePaid = 1501,
    kNoticeClaimed = 1601,  // a feature's first reward; key: its row in FunctionNoticeConfig
    kHomagePaid = 2301,     // in the palace
    kArenaFought = 2401,
    kPeakArenaFought = 2411,
    kBossFought = 2601,     // of any kind
    kRiverFloorWon = 2701,  // a new floor of the tower
    kWarFloorWon = 2711,
    kDailyCopyFought = 2721,
    kWardenBeaten = 2801,  // of the expedition
    kTroopsTrained = 2901,
    kSkillLearned = 2902,
    kFateLit = 3001,
    kCountryArrayLit = 3002,
    kRefinementWorn = 3003,
    kTacticsWorn = 3004,
    kAwakeningStarLit = 3005,
    kForgeStarted = 3101,
    kTitleClaimed = 3201,  // its reward
    kFameRaised = 3202,
    kVirtueRaised = 3203,  // lit or raised
    kLordEquipWorn = 3204,
    kDrumFed = 3205,  // spirit put into it
    kArmyArrayFilled = 3206,
    kLordEquipRaised = 3207,
    kTreasureWorn = 3301,
    kBeastPlaced = 3302,  // in the line
    kBeastRaised = 3303,  // count: levels
    kGoldExchanged = 3501,
    kDiamondsSpent = 3502  // count: the diamonds
};
void countMission(Peer& peer, Deed deed, int64_t key = 0, int64_t count = 1);
void countForComrade(Peer& peer, Deed deed, int64_t count);  // it counts only where a line `isShared`
int64_t timesDone(Peer& peer, Deed deed);                    // since the lord began
int64_t timesDoneToday(Peer& peer, Deed deed);
// The lord's level from which it can be done. What lasts for a day is asked for from then on only.
int openLevelOf(Deed deed);

// What the tables of the missions have in common.
struct Mission {
    template <class Row>
    explicit Mission(const Row& row)
        : id(row.id),
          target(row.progress),
          deed(static_cast<int>(row.progress_type)),
          key(row.key1),
          reward(row.reward) {
        if constexpr (requires { row.points; }) points = row.points;
        if constexpr (requires { row.time_limit; }) timeLimit = row.time_limit;
    }
    int id, target, deed;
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
//   const MissionLine weekly({.type = 5, .table = missionsOf<WeekMissionConfig>, .since = MissionLine::Since::Today});
struct MissionLine {
    enum class Since {
        Ever,
        Today,
        ThisWeek
    };
    struct Info {
        int type = 0;
        std::string name;  // for the letter with what wasn't claimed in its day or week; none: nothing comes
        std::function<ItemCounts(Peer&)> boxes;  // takes what its points have opened, for the same letter
        bool hasOwnClaim = false;                // it pays by a request of its own, which checks more, not by 11902
        const std::vector<Mission>& (*table)() = nullptr;
        Since since = Since::Ever;                     // what counts; rewards can be taken anew afterwards
        std::function<Since(const Mission&)> sinceOf;  // where that differs from mission to mission
        // Ids of what the lord has now; without it the whole table.
        std::function<std::vector<int>(Peer&)> offer;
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

enum class MissionState {
    kFinished = 1,
    kRunning = 2,
    kClaimed = 3
};
std::optional<MissionState> missionState(Peer& peer, int type, int id);  // nothing for one that the lord doesn't have
std::vector<Mission> claimedMissions(Peer& peer, int type);
std::vector<msg::msgprogress> progressOf(Peer& peer, int type);
msg::msgachievement listOf(Peer& peer, int type);
void sendMissions(Peer& peer, int type);
// Counts it as claimed and gives what it pays, or refuses.
ItemCounts takeMission(Peer& peer, int type, int id);
// Pays it, or refuses; gives the reply to 11902. Activities claim theirs by messages of their own.
msg::msgs11902 claimMission(Peer& peer, int type, int id);
// It can be claimed anew. One that is accepted, or whose activity begins, counts what is done from now on.
void beginMission(Peer& peer, int type, int id, bool countsFromNow = true);

// What is kept until the week ends, as Role::today() until midnight.
template <class State>
State& thisWeek(Peer& peer) {
    return peer.role().state<Weekly<State>>().in(serverWeekNow());
}
