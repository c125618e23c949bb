#pragma once

#include <cstdint>
#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "LineUp/LineUp.h"
#include "RewardItem.h"
#include "proto/DailyCopy.names.h"
#include "proto/TeamFight.names.h"

// The player sits in one room of each kind at most.
enum class TeamType {
    kWarTeam = 1,  // of the drill ground
    kTowerTeam,
    kWarTowerTeam
};

enum class WarfareType {
    kSingle = 1,  // a lord fights alone
    kForTwo,
    kForThree,
    kBoss = 5,
    kAnimal = 6
};

// The switches of a room.
enum class TeamOperateType {
    kAutoStarGame = 1  // it begins by itself, once everybody is ready
};

struct WarfareRole {
    int64_t id = 0;
    std::string name;
    int icon = 0, level = 0, rankLv = 0, vipLevel = 0;
    int64_t groupId = 0;  // his legion
    std::string groupName;
    int groupTitle = 0;
    int64_t power = 0;
    bool isReady = false;

    WarfareRole() = default;
    explicit WarfareRole(const msg::msgteamrole& record);
    explicit WarfareRole(const msg::msg_team_member& record);
};

// What a room fights for.
struct WarfareGoal {
    int type = 0;  // a WarfareType, or the kind of a campaign
    std::string name, hardDesc;
    std::string foe;       // who leads the enemy
    std::string strength;  // of the enemy, where hardDesc doesn't say
};

// Each feature with rooms says what they fight for and which dialog shows one, in its own folder:
//
//   static const TeamKind river(TeamType::kTowerTeam,
//                               {[](int floor, int, int) { return WarfareGoal{...}; }, "SingleDaily.TowerPanel"});
struct TeamKind {
    struct Info {
        // `copyKey`: which of several foes it is, as the server says; 0 where it needn't.
        std::function<WarfareGoal(int copyId, int copyLevel, int copyKey)> describe;
        std::string page;
        // Whom the player brings along to such a room, or back to it; without it he is asked there.
        std::function<LineUp()> lineUp;
    };
    TeamKind(TeamType type, Info info);
    static WarfareGoal describe(TeamType type, int copyId, int copyLevel, int copyKey = 0);
    static void openPage(TeamType type);  // with the player's room
    static LineUp getLineUp(TeamType type);
};

// What an invitation from the chat is for: "镇河塔(第45层)". Posts name it; the server says its numbers.
std::string warNameIn(const nlohmann::json& invitation);

// A room of players who fight together. It stays the same object while the player sits in it.
struct WarfareTeam {
    int64_t id = 0;  // 0: the server doesn't know it yet
    TeamType type = TeamType::kWarTeam;
    int copyId = 0;     // the campaign, or the tower's floor
    int copyLevel = 0;  // the difficulty; of bandits' chiefs their place, of mythical beasts which one it is
    WarfareGoal goal;
    int64_t ownerId = 0;
    bool isAutoJoin = false;
    std::vector<WarfareRole> roles;  // as they sit

    WarfareTeam() = default;
    explicit WarfareTeam(const msg::msgteaminfo& record);
    explicit WarfareTeam(const msg::msg_team& record);

    bool isFor(WarfareType war) const { return goal.type == static_cast<int>(war); }
    int getWarId() const { return isFor(WarfareType::kAnimal) ? copyLevel : copyId; }
    int getBossPosId() const { return isFor(WarfareType::kBoss) ? copyLevel : 0; }
    std::string getWarFullName() const;
    const WarfareRole* getRole(int64_t roleId) const;  // null for who is no member
    const WarfareRole* getMainRole() const;            // the player
    const WarfareRole* getOwner() const { return getRole(ownerId); }
    // Why its owner can't begin; empty: he can.
    std::string getRefusal() const;
};

// How a room's fight ended.
struct WarfareResult {
    WarfareTeam team;  // as it fought
    bool isWin = false;
    int64_t endTime = 0;             // server seconds: until then it goes on
    std::vector<int64_t> reportIds;  // in their order
    RewardList rewards, ownerRewards;
};
