/*
 * Fills the map of all legions on first use and answers what other code asks about it: which
 * legion a lord belongs to, what his post allows and whether he can join. A lord doesn't know his
 * own legion. legionOf() searches the member lists, and the checks and messages for a player build
 * on that search. Callers change a legion through the returned reference and then call
 * sendMember() or sendBuilding(), which push the new state to the members who are online.
 */
#include "legion/Legions.h"

#include <algorithm>
#include <numeric>

#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "battle/LineUps.h"
#include "shared/legion/LegionWorth.h"
#include "shared/legion/ScienceTables.h"
#include "social/Talk.h"

namespace {

using namespace LegionError;
using namespace LegionPost;

// For the legions that exist when the server opens: returns the leader's post for `leader`, and for the other members
// the highest post that is still free.
int nextPost(const LegionState& legion, const Lord& lord, int64_t leader) {
    if (lord.id == leader) return kLeader;
    // Looks only at the members added so far. The first three lords besides the leader therefore
    // get posts 2, 3 and 4 in the order of the table, and later ones become ordinary members.
    for (int post = kLeader + 1; post < kMember; ++post) {
        if (std::ranges::none_of(legion.members, [post](const auto& one) { return one.second.post == post; }))
            return post;
    }
    return kMember;
}

// Must not call allLegions() or legionOf(). While the first legion is being made, the map is still
// empty, and the call would start to fill it again.
LegionState makeLegion(const FirstLegion& legion) {
    constexpr int kPicky = 2;
    LegionState state{
        .id = legion.id, .name = legion.name, .declaration = "匡扶汉室，同心协力。周四晚七点集结，一同攻城！"};
    for (int type = 1; type <= 4; ++type) {
        state.buildings[type].set_type(type);
        // A legion of level 5 gets a hall of level 5 and three other buildings of level 4. At
        // level 1, max() keeps the others at 1 instead of 0.
        state.buildings[type].set_level(type == 1 ? legion.level : std::max(legion.level - 1, 1));
    }
    for (const auto& science : TechnologyResearchConfig::rows()) state.sciences[science.id] = legion.level;
    state.takesAtOnce = legion.id % 4 == 1;
    if (legion.id == kPicky) state.conditions = {{1, 60}, {2, 20}};
    if (legion.id % 5 == 0) state.conditions = {{1, 30}};
    state.loong = legion.id % 7;
    for (const Lord* lord : legion.members) {
        // From 0 to 8, so the members differ but the same id gives the same values. At level 50
        // with n = 3, a lord starts with 20500 + 2190 = 22690 contribution and was last seen 9 *
        // 1700 = 15300 seconds ago.
        const int64_t n = lord->id % 9;
        state.members[lord->id] = {.lord = *lord,
                                   .post = nextPost(state, *lord, legion.leader),
                                   .contribution = lord->level * 410 + n * 730,
                                   .score = lord->level * 190 + n * 370,
                                   .lastSeen = now() - n * n * 1700};
    }
    constexpr int64_t kHour = 3600;
    // Catches up on today's hours. At 10:30 the loop runs ten times, for 1:00 to 10:00; before
    // 1:00 it doesn't run.
    for (int64_t hour = serverMidnight(now()) / kHour + 1; hour <= now() / kHour; ++hour)
        runGuarded([&] { simulateMembers(state, hour); });
    return state;
}

struct Legions {
    std::map<int64_t, LegionState> all;
    SAVED_AS("Legions", all);
};

}  // namespace

std::map<int64_t, LegionState>& allLegions() {
    auto& all = World::instance().states.get<Legions>().all;
    if (all.empty()) {
        for (const FirstLegion& legion : firstLegions()) all.emplace(legion.id, makeLegion(legion));
    }
    return all;
}

double LegionState::prerogativeOf(int type, int kind) const {
    const msg::msggroupbuild& building = buildings.at(type);
    const auto row = LegionBuildingConfig::of(static_cast<FamilyBuildType>(type), building.level());
    // State 0 means that the upkeep is paid. A level without a row in the table gives no benefit,
    // which is 0.
    return row ? row->getPrerogative(static_cast<FamilyPrerogativeType>(kind), building.state() == 0) : 0;
}

int64_t LegionState::score() const {
    return std::accumulate(members.begin(), members.end(), int64_t{0},
                           [](int64_t sum, const auto& one) { return sum + one.second.score; });
}
int64_t LegionState::power() const {
    int64_t sum = 0;
    for (const auto& [roleId, member] : members) {
        if (!asPlayer(roleId, [&](Peer& player) { sum += powerOf(player); })) sum += member.lord.power;
    }
    return sum;
}
int LegionState::activity() const {
    return std::accumulate(members.begin(), members.end(), 0,
                           [](int sum, const auto& one) { return sum + one.second.vitality; });
}
void LegionState::setVitality(LegionMember& member, int vitality) {
    // `vitality` is the new total, not an increase. Going from 30 to 50 adds 20 to the week and to
    // the score. A lower total, such as a reset to 0, takes nothing away from either.
    const int more = std::max(0, vitality - member.vitality);
    weekActivity += more;
    member.score += more;
    member.vitality = vitality;
}
void LegionState::donate(LegionMember& member, const ContributeConfig& gift) {
    constexpr int kChamber = 3, kFactor = 1007;
    // Only the funds grow with the chamber's benefit: 1000 at a factor of 1.25 become 1250. The
    // lower limit of 1.0 keeps a missing benefit, which is 0, from wiping out the gift.
    funds += std::lround(gift.funds * std::max(prerogativeOf(kChamber, kFactor), 1.0));
    donationScore += gift.score;
    member.contribution += gift.contribution;
}
void LegionState::earnPrestige(LegionMember& member, int64_t earned) {
    prestige += earned;
    member.score += earned;
}

LegionState* legionOf(int64_t roleId) {
    const auto found =
        std::ranges::find_if(allLegions(), [roleId](auto& one) { return one.second.members.contains(roleId); });
    return found == allLegions().end() ? nullptr : &found->second;
}

LegionState& ownLegion(Peer& peer) {
    LegionState* legion = legionOf(peer);
    if (!legion) refuse(kNoLegion);
    return *legion;
}

int checkPower(Peer& peer, int FamilyPowerConfig::* power) {
    const LegionState* legion = legionOf(peer);
    if (!legion) return kNoLegion;
    // at() can't fail here, because legionOf() has just found the player among these members. A
    // post without a row has no powers.
    const auto row = FamilyPowerConfig::find(legion->members.at(peer.role().id).post);
    return row && row->*power == 1 ? 0 : kNoPower;
}

bool isFull(const LegionState& legion) {
    return std::ssize(legion.members) >= LegionWorth::maxMembersAt(legion.level());
}
int checkJoin(const LegionState& legion, const Lord& lord) {
    constexpr int kLevel = 1, kTier = 2;
    if (lord.level < valueIn(legion.conditions, kLevel) || lord.tier < valueIn(legion.conditions, kTier))
        return kUnqualified;
    return isFull(legion) ? kFull : 0;
}

Peer* playerOf(int64_t roleId) {
    const auto role = findRole(roleId);
    return role ? role->player : nullptr;
}

void sendToMembers(const LegionState& legion, const google::protobuf::Message& message) {
    for (const auto& [id, member] : legion.members) {
        if (Peer* player = playerOf(id)) player->send(message);
    }
}

void showOthers(int64_t roleId, const std::function<void(Peer&)>& show) {
    const LegionState* legion = legionOf(roleId);
    if (!legion) return;
    for (const auto& [id, member] : legion->members) {
        Peer* player = id == roleId ? nullptr : playerOf(id);
        if (player) runGuarded([&] { show(*player); });
    }
}

void sendMember(const LegionState& legion, int64_t roleId) {
    msg::msgs12113 push;
    describe(legion.members.at(roleId), *push.mutable_member());
    sendToMembers(legion, push);
}

void sendBuilding(const LegionState& legion, const msg::msggroupbuild& building) {
    msg::msgs12119 push;
    *push.add_building_list() = building;
    sendToMembers(legion, push);
}

void describe(const LegionMember& member, msg::msggroupmember& out) {
    out.set_id(member.lord.id);
    out.set_name(member.lord.name);
    out.set_level(member.lord.level);
    out.set_icon(member.lord.icon);
    out.set_jifen(static_cast<int>(member.score));
    out.set_title(member.post);
    out.set_rank_level(member.lord.tier);
    out.set_contribution(member.contribution);
    out.set_last_offline_time(member.lastSeen);
    out.set_on_line(isOnline(member.lord.id));
    out.set_active_num(member.vitality);
    out.set_military_rank(member.military);
}

void describe(const Lord& lord, msg::msgrolegroup& out) {
    const LegionState* legion = legionOf(lord.id);
    if (!legion) return;
    out.set_group_id(legion->id);
    out.set_group_name(legion->name);
    out.set_group_title(legion->members.at(lord.id).post);
}

void sendMembership(Peer& peer) {
    msg::msgs12109 push;
    // Without a legion, the message goes out with its fields unset. That is how a client learns
    // that its lord has been expelled or his legion dissolved.
    if (const LegionState* legion = legionOf(peer)) {
        push.set_group_id(legion->id);
        push.set_group_name(legion->name);
        push.set_group_title(legion->members.at(peer.role().id).post);
    }
    peer.send(push);
}

void join(LegionState& legion, const Lord& lord) {
    legion.requests.erase(lord.id);
    // Asked before the lord is added, so that he doesn't count against the place he is about to
    // take. `lord` must not refer to an entry of legion.requests, because the line above has
    // erased it.
    const int rank = legion.hasPlaceFor(kLowestRank) ? kLowestRank : 0;
    legion.members[lord.id] = {.lord = lord, .military = rank, .lastSeen = now()};
    if (Peer* player = playerOf(lord.id)) sendMembership(*player);
    sendMember(legion, lord.id);
    postAsMember(legion, "joined", lord.name);
}
