#pragma once

#include <optional>

#include "LegionWar/LegionWarData.h"
#include "Server.h"
#include "war/LegionWar.h"
#include "war/WarClock.h"

// How a lord's legion signs up for a war. It is kept from run to run.
struct WarSignUp {
    int64_t fightTime = 0;  // of the run for which he has responded
    bool hasResponded = false;
    int comrades = 1000;  // whom nobody plays respond at most, each time
    FIELDS(fightTime, hasResponded, comrades);
};

// One weekly run of such a war, a row of PlayTypeConfig. Each player responds for his legion, and so does each comrade
// once he is there.
class WarSignUpRun {
public:
    using SignUpOf = WarSignUp& (*)(Peer&);
    WarSignUpRun(Peer& peer, int playType, int needed, SignUpOf signUpOf);
    KingWarBtnState state() const { return warPhaseOf(m_playType).state; }
    int64_t timeOf(WeekTime WarWeek::*column) const;  // this week's
    int responses() const;
    bool isSignedUp() const { return responses() >= m_needed; }
    void respond();  // or refuses

    // What the player is told of it, in the messages of the war.
    template <class Info>
    Info info() const {
        constexpr int kNotKnown = 2;
        Info reply;
        reply.set_fight_flag(state() < KingWarBtnState::kSignUp ? kNotKnown : isSignedUp());
        return reply;
    }
    template <class Responses>
    Responses responsesInfo() const {
        Responses reply;
        reply.set_times(responses());
        reply.set_signupflag(hasResponded(m_peer) ? 1 : 0);
        return reply;
    }
    // How the war stands; before it has begun, against whom.
    template <class Standing, class War>
    Standing standing(const War* war) const {
        Standing reply;
        if (state() < KingWarBtnState::kPrepare || !isSignedUp()) return reply;
        if (war) {
            war->addStandings(reply);
        } else if (isGrouping()) {
            reply.set_can_fight(static_cast<int>(WarResultFlag::kWaiting));
        } else {
            reply.set_can_fight(static_cast<int>(WarResultFlag::kGrouped));
            for (const WarLegion& legion : warLegionsOf(m_peer)) {
                auto& entry = *reply.add_group_list();
                entry.set_group_id(legion.id);
                entry.set_group_name(legion.name);
            }
        }
        for (auto& legion : *reply.mutable_group_list()) {
            legion.set_server_id(serverOf(legion.group_id()));
            legion.set_server_name(serverName(legion.server_id()));
        }
        return reply;
    }
    int serverOf(int64_t legion) const;
    static const std::string& serverName(int id);

private:
    bool isGrouping() const;
    bool hasResponded(Peer& player) const;

    Peer& m_peer;
    const int m_playType, m_needed;
    const SignUpOf m_signUpOf;
};
