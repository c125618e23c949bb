/*
 * Runs the weekly sign-up of a player's legion and reports how the war stands. Nothing counts
 * responses as they come: responsesOf works them out from the clock, and the player's own answer
 * adds one. warPhaseOf gives the phase, and result turns phase and sign-up into the standing that
 * the replies carry. tell remembers what it last sent, so news can compare and send again only
 * after a change.
 */
#include "LegionWar.h"

#include <algorithm>

#include "Commands.h"
#include "LegionEntrant/PlayTypeConfig.h"
#include "Legions.h"
#include "Tables.h"
#include "WarClock.h"
#include "proto/Login.pb.h"

// The legion war's sign-up: comrades respond one after another, the last that it takes only if the player doesn't.

namespace {

constexpr int kPlayType = 1;
constexpr int kNotNow = 13529, kHasResponded = 13530, kNoLegion = 13531;

struct SignUp {
    int64_t week = 0;  // its Monday
    bool hasResponded = false;
    int comrades = 1000;  // who respond besides the player, each week
    // What he knows since his login: the phase, how many responded, how the war stands.
    std::optional<std::tuple<KingWarBtnState, int, int>> told;
    // told isn't listed here, as it only concerns the present login.
    FIELDS(week, hasResponded, comrades);
};

SignUp& signUpOf(Peer& peer) {
    SignUp& signUp = peer.role().state<SignUp>();
    // The week changes on access, without a timer: the first call after Monday's start clears the
    // response. The number of comrades stays, so a value set by command lasts.
    if (const int64_t week = WarCalendar::getMondayZeroTime(now()); signUp.week != week) {
        signUp.week = week;
        signUp.hasResponded = false;
    }
    return signUp;
}

// This week's, for a column of PlayTypeConfig.
int64_t timeOf(WeekTime WarWeek::*column) {
    // The pointer to member picks the column, whose time within the week is added in seconds to
    // Monday's midnight.
    return WarCalendar::getMondayZeroTime(now()) + WarCalendar::convertToSecond(warWeekOf(kPlayType).*column);
}

int responsesOf(Peer& peer) {
    constexpr int64_t kEach = 3, kLast = 3600;  // seconds
    const int needed = argOf("legion_war_personal");
    const SignUp& signUp = signUpOf(peer);
    // The count stops growing when sign-up ends, so later phases still see the final number.
    const int64_t passed = std::min(now(), timeOf(&WarWeek::sign_up_end_time)) - timeOf(&WarWeek::preview_end_time);
    if (!legionOf(peer) || passed < 0) return 0;
    // One comrade comes every 3 seconds, but the last place stays open for an hour. With 10 needed
    // there are 4 after 12 seconds and 9 from second 27 on; the player's response makes 10, or
    // else the tenth comrade does after 3600 seconds.
    const int64_t come = passed < kLast ? std::min<int64_t>(passed / kEach, needed - 1) : needed;
    return std::min(static_cast<int>(come), signUp.comrades) + (signUp.hasResponded ? 1 : 0);
}
bool isSignedUp(Peer& peer) { return responsesOf(peer) >= argOf("legion_war_personal"); }

// ---------------------------------------------------------------- what is told

void sendResponses(Peer& peer) {
    msg::msgs13518 reply;
    reply.set_times(responsesOf(peer));
    reply.set_signupflag(signUpOf(peer).hasResponded ? 1 : 0);
    peer.send(reply);
}

const std::string& serverName(int id) {
    static std::map<int, std::string> names;
    // Read once and shared by all players. An id without a server gives an empty name.
    if (names.empty()) {
        for (const auto& message : readMessages("servers")) {
            for (const auto& server : static_cast<const msg::msgs10000&>(*message).server_list())
                names[server.id()] = server.name();
        }
    }
    return names[id];
}

msg::msgs13519 result(Peer& peer) {
    msg::msgs13519 reply;
    const KingWarBtnState state = warPhaseOf(kPlayType).state;
    // An empty reply means there is nothing to show yet. A legion is certain to exist further down
    // as long as the needed number is above 0, because responsesOf gives 0 without one.
    if (state < KingWarBtnState::kPrepare || !isSignedUp(peer)) return reply;
    constexpr int64_t kGrouping = 8;  // seconds
    // The tick comes first so that the standings below are read after it.
    if (state == KingWarBtnState::kEnd) warOf(peer).tick();
    if (const War* war = findWar(peer)) {
        // Without a war, the first 8 seconds after sign-up count as waiting; after that the groups
        // are listed.
        war->addStandings(reply);
    } else if (now() < timeOf(&WarWeek::sign_up_end_time) + kGrouping) {
        reply.set_can_fight(static_cast<int>(WarResultFlag::kWaiting));
    } else {
        reply.set_can_fight(static_cast<int>(WarResultFlag::kGrouped));
        for (const WarLegion& legion : warLegionsOf(peer)) {
            auto& entry = *reply.add_group_list();
            entry.set_group_id(legion.id);
            entry.set_group_name(legion.name);
        }
    }
    const int64_t own = legionOf(peer)->id;
    constexpr int kFirstServer = 1001, kServers = 3;
    for (auto& legion : *reply.mutable_group_list()) {
        // Other legions are spread over three servers by their id, so group 7 goes to 1002. The
        // player's own keeps his real server.
        const int64_t other = kFirstServer + legion.group_id() % kServers;
        legion.set_server_id(legion.group_id() == own ? peer.role().serverId : static_cast<int>(other));
        legion.set_server_name(serverName(legion.server_id()));
    }
    for (auto& role : *reply.mutable_role_rank_info()->mutable_role_list()) {
        // The player's level is taken fresh from his lord.
        if (role.id() == peer.role().id) role.set_level(lordOf(peer).level);
    }
    return reply;
}

// What no screen asks for. The number of responses only counts while the legion signs up.
void tell(Peer& peer) {
    const KingWarBtnState state = warPhaseOf(kPlayType).state;
    const msg::msgs13519 standing = result(peer);
    // Remembered before sending, so news finds no difference afterwards and doesn't repeat it.
    signUpOf(peer).told = {state, responsesOf(peer), standing.can_fight()};
    if (state == KingWarBtnState::kSignUp) sendResponses(peer);
    if (state >= KingWarBtnState::kPrepare) peer.send(standing);
}

const RoleRule news(tell, [](Peer& peer) {
    const auto& told = signUpOf(peer).told;
    // Until tell has run once there is nothing to compare, and nothing is sent.
    if (told && *told != std::tuple(warPhaseOf(kPlayType).state, responsesOf(peer), result(peer).can_fight()))
        tell(peer);
});

// ---------------------------------------------------------------- what is asked

const Rule info([](Peer& peer, const msg::msgc13517&) {
    constexpr int kNotKnown = 2;
    msg::msgs13517 reply;
    const bool isEarly = warPhaseOf(kPlayType).state < KingWarBtnState::kSignUp;
    reply.set_fight_flag(isEarly ? kNotKnown : isSignedUp(peer));
    peer.send(reply);
    tell(peer);
});

const Rule respond([](Peer& peer, const msg::msgc13518&) {
    SignUp& signUp = signUpOf(peer);
    if (warPhaseOf(kPlayType).state != KingWarBtnState::kSignUp) refuse(kNotNow);
    if (!legionOf(peer)) refuse(kNoLegion);
    if (signUp.hasResponded) refuse(kHasResponded);
    // Set before the reply is built, which therefore counts the player already.
    signUp.hasResponded = true;
    sendResponses(peer);
});

const Rule standing([](Peer& peer, const msg::msgc13519&) { peer.send(result(peer)); });

// So many comrades respond.
const Command comrades("comrades", [](Peer& peer, int count) { signUpOf(peer).comrades = count; });

}  // namespace

// The configured delay in seconds is added to this week's start of the fight.
int64_t legionWarFightTime() { return timeOf(&WarWeek::fight_start_time) + argOf("legion_city_propect_time"); }
bool fightsInLegionWar(Peer& peer) {
    return warPhaseOf(kPlayType).state == KingWarBtnState::kFight && isSignedUp(peer);
}
