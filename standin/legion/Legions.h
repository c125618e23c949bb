#pragma once

#include <map>
#include <string>

#include "Legion/FamilyPowerConfig.h"
#include "Legion/FamilyTables.h"
#include "People.h"
#include "proto/Group.pb.h"

// The legions, those that players have founded included, and who belongs to which. All players share them, so that two
// clients can meet in one.
//
//   refuseIf(checkPower(peer, &FamilyPowerConfig::up_building));
//   ownLegion(peer).funds -= cost;
//
// Rankings, rooms and wars ask here too, for a player as for anybody else:
//
//   if (const LegionState* legion = legionOf(lord.id)) place.set_group_name(legion->name);
//
// Members whom nobody plays live by their hours (Comrades.cpp), and one of them who leads governs (Officers.cpp).

// What the rules of legions refuse; the client has a text for each.
namespace LegionError {
enum : int {
    kGone = 1,  // the other one, or the legion
    kNotYet = 10712,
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
    kRankRewardTaken = 12213
};
}  // namespace LegionError

namespace LegionPost {
enum : int {
    kLeader = 1,
    kMember = 5
};
}  // namespace LegionPost

constexpr int kLowestRank = 9;  // of LegionMilitaryConfig

struct LegionMember {
    Lord lord;  // as he was when he was there last
    int post = LegionPost::kMember, military = 0;
    int vitality = 0;  // of this day
    int64_t contribution = 0, score = 0;
    int64_t lastSeen = 0;  // server seconds
    FIELDS(lord, post, military, vitality, contribution, score, lastSeen);
};

struct LegionState {
    int64_t id = 0;
    std::string name, declaration;
    std::map<int64_t, LegionMember> members;  // by role id
    std::map<int64_t, Lord> requests;
    int64_t nextRequest = 0;              // when somebody else may ask to join
    std::map<int64_t, int64_t> sentAway;  // whom it has expelled or refused, and when
    std::map<int, int> conditions;        // 1 the lord's level, 2 his tier
    bool takesAtOnce = false;
    int64_t funds = 20'000'000, loong = 0, prestige = 0;
    int grade = 0;
    std::map<int, msg::msggroupbuild> buildings;  // by their type; the hall's level is the legion's
    std::map<int, int> sciences;                  // levels
    int donationScore = 0;                        // of this day
    int weekActivity = 0;                         // what all have been active since Monday
    FIELDS(id, name, declaration, members, requests, nextRequest, sentAway, conditions, takesAtOnce, funds, loong,
           prestige, grade, buildings, sciences, donationScore, weekActivity);

    int level() const { return buildings.at(1).level(); }
    double prerogativeOf(int building, int kind) const;  // what a building grants in its state
    // Of all members together, wherever it is shown or counts.
    int64_t score() const;
    int64_t power() const;
    int activity() const;  // of this day
    void setVitality(LegionMember& member, int vitality);
    void donate(LegionMember& member, const ContributeConfig& gift);
    void earnPrestige(LegionMember& member, int64_t earned);  // in a war
    bool hasPlaceFor(int rank) const;                         // its grade allows one more of them
    // Whether so many days' upkeep of its buildings is left then.
    bool canSpare(int64_t price, int days) const;
};

std::map<int64_t, LegionState>& allLegions();
// Of anybody; null without one.
LegionState* legionOf(int64_t roleId);
inline LegionState* legionOf(Peer& peer) { return legionOf(peer.role().id); }
// The same; who has none is refused.
LegionState& ownLegion(Peer& peer);
// The code of why the player may not do it, 0 if he may: a power of FamilyPowerConfig.
int checkPower(Peer& peer, int FamilyPowerConfig::* power);

// The code of why the legion doesn't take him, 0 if it does: its conditions, and its seats.
int checkJoin(const LegionState& legion, const Lord& lord);
bool isFull(const LegionState& legion);

// Who plays a lord now; null when nobody does.
Peer* playerOf(int64_t roleId);
void sendToMembers(const LegionState& legion, const google::protobuf::Message& message);
// How one of them stands now, or one of its buildings.
void sendMember(const LegionState& legion, int64_t roleId);
void sendBuilding(const LegionState& legion, const msg::msggroupbuild& building);
void describe(const LegionMember& member, msg::msggroupmember& out);
// A lord's place in his legion; nothing when he has none.
void describe(const Lord& lord, msg::msgrolegroup& out);
// Tells him which legion he belongs to.
void sendMembership(Peer& peer);
// What a war has brought: prestige for the lord and his legion, and as much score for him as its member.
void addPrestige(Peer& peer, int64_t prestige);
// What its members do in an hour, all but those who are played, and what its buildings cost.
void simulateMembers(LegionState& legion, int64_t hour);
void payUpkeep(LegionState& legion);  // an hour's
// Those of them who are online, the strongest first. Only where a player belongs to the legion does anybody see what
// they do beside him.
std::vector<const LegionMember*> computerMembersAt(const LegionState& legion, int64_t time);
bool hasPlayer(const LegionState& legion);
// Who leads it by himself: he does what only officers may. Null where a player leads.
const Lord* computerLeaderOf(const LegionState& legion);
void govern(LegionState& legion);   // does it, each midnight
void answerLegionCall(Peer& peer);  // he has called everybody into his legion
// Gives the legion a member, and tells everybody.
void join(LegionState& legion, const Lord& lord);
