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
#include "shared/campaigns/TeamTypes.h"

// The options of a room.
enum class TeamOperateType {
    kAutoStarGame = 1  // the fight starts automatically when the room is full and everybody is ready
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

// What the members of a room fight for: a campaign, a certain enemy, or a floor of a tower.
struct WarfareGoal {
    int type = 0;  // a WarfareType; 0 in the towers
    std::string name, hardDesc;
    std::string foe;       // leader of the enemy
    std::string strength;  // difficulty of a bandit chief; otherwise empty
};

// Describes the rooms of a feature: what they fight for, and which dialog shows them. A feature registers its rooms
// like this:
//
//   static const TeamKind river(TeamType::kTowerTeam,
//                               {[](int floor, int, int) { return WarfareGoal{...}; }, "SingleDaily.TowerPanel"});
struct TeamKind {
    struct Info {
        // `copyKey` is the id of a bandit chief in PersonalBossConfig, or 0.
        std::function<WarfareGoal(int copyId, int copyLevel, int copyKey)> describe;
        std::string page;
        // Returns the line-up with which the player enters a room of this feature. Without this function, he chooses
        // his heroes in the room.
        std::function<LineUp()> lineUp;
        std::string land;  // in which the feature's fights take place, see StageFight::in()
    };
    TeamKind(TeamType type, Info info);
    static WarfareGoal describe(TeamType type, int copyId, int copyLevel, int copyKey = 0);
    static void openPage(TeamType type);  // opens the dialog with the player's room
    static LineUp getLineUp(TeamType type);
    static std::string getLand(TeamType type);
};

// Returns what the room of an invitation fights for, for example "镇河塔(第45层)". `invitation` is the data of a chat
// message.
std::string warNameIn(const nlohmann::json& invitation);

// A room in which lords fight together. WarfareManager updates the player's room in place, so references to it remain
// valid until he leaves.
struct WarfareTeam {
    int64_t id = 0;  // 0: the room exists only in this client
    TeamType type = TeamType::kWarTeam;
    int copyId = 0;     // id of the campaign, or floor of the tower
    int copyLevel = 0;  // the difficulty; for a bandit chief his place in the territory, for a beast its id
    WarfareGoal goal;
    int64_t ownerId = 0;
    bool isAutoJoin = false;         // 自动开始, which only the river tower has
    std::vector<WarfareRole> roles;  // the members, in the order of their seats

    WarfareTeam() = default;
    explicit WarfareTeam(const msg::msgteaminfo& record);
    explicit WarfareTeam(const msg::msg_team& record);

    bool isFor(WarfareType war) const { return goal.type == static_cast<int>(war); }
    int getWarId() const { return isFor(WarfareType::kAnimal) ? copyLevel : copyId; }
    int getBossPosId() const { return isFor(WarfareType::kBoss) ? copyLevel : 0; }
    std::string getWarFullName() const;
    const WarfareRole* getRole(int64_t roleId) const;  // null if this lord isn't a member
    const WarfareRole* getMainRole() const;            // the player himself
    const WarfareRole* getOwner() const { return getRole(ownerId); }
    // Returns a text for the owner if another member isn't ready yet, otherwise an empty text.
    std::string getRefusal() const;
};

// The result of a room's fight.
struct WarfareResult {
    WarfareTeam team;  // a copy of the room from when the result arrived
    bool isWin = false;
    int64_t endTime = 0;             // server time in seconds; the fight goes on until then
    std::vector<int64_t> reportIds;  // in the order of the fights
    RewardList rewards, ownerRewards;
};
