#pragma once

#include <map>
#include <string>

#include "People.h"
#include "proto/Group.pb.h"
#include "shared/legion/FamilyPowerConfig.h"
#include "shared/legion/FamilyTables.h"

// The legions (军团) and their members. All players of the server share them, so several clients can be in one legion.
//
//   refuseIf(checkPower(peer, &FamilyPowerConfig::up_building));
//   ownLegion(peer).funds -= cost;
//
// Rankings, rooms and wars also use these functions, for players and for computer-controlled lords:
//
//   if (const LegionState* legion = legionOf(lord.id)) place.set_group_name(legion->name);
//
// Comrades.cpp simulates the computer-controlled members, Officers.cpp the computer-controlled leaders.

// Error codes of the rules for legions. The client has a text for each, except for kGone.
namespace LegionError {
enum : int {
    kGone = 1,  // the legion, lord or request doesn't exist; or no legion accepts the player at once
    kHasLegion = 11117,
    kNoLegion = 12201,
    kNoPower = 12202,
    kFull = 12203,
    kUnqualified = 12204,
    kNoFunds = 12205,
    kPostFull = 12206,
    kNoMoreToday = 12207,
    kIsElsewhere = 12208,
    kTaken = 12209,
    kLacksPrestige = 12210,
    kRankFull = 12211,
    kNoGrade = 12212,
    kRankRewardTaken = 12213,
    kNoMember = 12214,
    kDoneByOther = 12215,  // another officer has already done it
    kNotNow = 12260,
    kBossClosed = 12261,
    kUnfitHeroes = 12264
};
}  // namespace LegionError

namespace LegionPost {
enum : int {
    kLeader = 1,
    kMember = 5
};
}  // namespace LegionPost

constexpr int kLowestRank = 9;  // in LegionMilitaryConfig

struct LegionMember {
    Lord lord;  // his values; for a player, those from when he was last online
    int post = LegionPost::kMember, military = 0;
    int vitality = 0;  // today's activity points
    int64_t contribution = 0, score = 0;
    int64_t lastSeen = 0;  // server time in seconds
    FIELDS(lord, post, military, vitality, contribution, score, lastSeen);
};

struct LegionState {
    int64_t id = 0;
    std::string name, declaration;
    std::map<int64_t, LegionMember> members;  // by role id
    std::map<int64_t, Lord> requests;         // lords who have asked to join, by id
    int64_t nextRequest = 0;                  // when the next computer-controlled lord may ask to join
    std::map<int64_t, int64_t> sentAway;      // lords whom the legion has expelled or refused, and when
    std::map<int, int> conditions;            // for joining; key 1: the lord's level, 2: his tier
    bool takesAtOnce = false;                 // true if lords can join without an officer's decision
    int64_t funds = 20'000'000, loong = 0, prestige = 0;
    int grade = 0;
    std::map<int, msg::msggroupbuild> buildings;  // by type; the level of the hall (type 1) is the level of the legion
    std::map<int, int> sciences;                  // levels by science id
    int donationScore = 0;                        // today's score
    int weekActivity = 0;                         // activity points of all members since Monday
    FIELDS(id, name, declaration, members, requests, nextRequest, sentAway, conditions, takesAtOnce, funds, loong,
           prestige, grade, buildings, sciences, donationScore, weekActivity);

    int level() const { return buildings.at(1).level(); }
    // Returns a benefit of a building. It depends on the building's level, and on whether its upkeep is paid.
    double prerogativeOf(int building, int kind) const;
    // Sums over all members.
    int64_t score() const;
    int64_t power() const;
    int activity() const;  // today's activity points of all members
    void setVitality(LegionMember& member, int vitality);
    void donate(LegionMember& member, const ContributeConfig& gift);
    void earnPrestige(LegionMember& member, int64_t earned);  // prestige from a war
    bool hasPlaceFor(int rank) const;  // true if the legion's grade allows another member with this military rank
    // True if the legion could pay `price` and still have the upkeep for this many days.
    bool canSpare(int64_t price, int days) const;
};

std::map<int64_t, LegionState>& allLegions();
// Also for computer-controlled lords. Returns null if the lord is in no legion.
LegionState* legionOf(int64_t roleId);
inline LegionState* legionOf(Peer& peer) { return legionOf(peer.role().id); }
// Refuses the request if the player is in no legion.
LegionState& ownLegion(Peer& peer);
// Returns 0 if the player's post allows the action, or else an error code. `power` is a column of FamilyPowerConfig.
int checkPower(Peer& peer, int FamilyPowerConfig::* power);

// Returns 0 if the lord can join, or an error code if the legion is full or he doesn't meet its conditions.
int checkJoin(const LegionState& legion, const Lord& lord);
bool isFull(const LegionState& legion);

// Returns the client that plays a lord; null if he is offline or computer-controlled.
Peer* playerOf(int64_t roleId);
void sendToMembers(const LegionState& legion, const google::protobuf::Message& message);
// Updates open dialogs after the lord has changed something that his legion shares: calls `show` for each other member
// who is online. `show` sends the reply to the request that fills the dialog. Errors in it are only logged.
void showOthers(int64_t roleId, const std::function<void(Peer&)>& show);
// Send the current state of a member or a building to all members.
void sendMember(const LegionState& legion, int64_t roleId);
void sendBuilding(const LegionState& legion, const msg::msggroupbuild& building);
void sendLegionActivity(Peer& peer);  // what the page 活动 of the legion shows; see MissionLines.cpp
void describe(const LegionMember& member, msg::msggroupmember& out);
// Writes the lord's legion and his post into a message. Does nothing if he is in no legion.
void describe(const Lord& lord, msg::msgrolegroup& out);
// Tells the client which legion its lord belongs to.
void sendMembership(Peer& peer);
// Adds prestige from a war to the lord and to his legion, and the same amount to his score as a member.
void addPrestige(Peer& peer, int64_t prestige);
// Simulates an hour of the computer-controlled members and takes the upkeep of the buildings.
void simulateMembers(LegionState& legion, int64_t hour);
void payUpkeep(LegionState& legion);  // takes the upkeep of one hour
// Returns the computer-controlled members who are online, the strongest first.
std::vector<const LegionMember*> computerMembersAt(const LegionState& legion, int64_t time);
bool hasPlayer(const LegionState& legion);  // false for legions that only have computer-controlled members
// Returns the leader if he is computer-controlled, or null if a player leads the legion.
const Lord* computerLeaderOf(const LegionState& legion);
void govern(LegionState& legion);   // makes the decisions of a computer-controlled leader; called at midnight
void answerLegionCall(Peer& peer);  // called when the player has invited everybody to his legion in the chat
// Adds a member and informs all members.
void join(LegionState& legion, const Lord& lord);
