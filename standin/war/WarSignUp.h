#pragma once

#include <algorithm>
#include <optional>
#include <tuple>

#include "LegionWar/LegionWarData.h"
#include "Server.h"
#include "war/LegionWar.h"
#include "war/WarClock.h"

// How a lord's legion signs up for a war. It is kept from run to run.
struct WarSignUp {
    int64_t fightTime = 0;  // of the run for which he has responded
    bool hasResponded = false;
    int comrades = 1000;  // whom nobody plays respond at most, each time
    // What he knows since his login: the phase, how many responded, how the war stands, how many legions are out.
    std::optional<std::tuple<KingWarBtnState, int, int, int>> told;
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
    WarSignUp& signUp() const { return m_signUpOf(m_peer); }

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

// What lords hear of such a war without a question: when they come in, and when something has changed.
template <class Responses, class Standing>
class WarNews {
public:
    struct War {
        WarSignUpRun (*runOf)(Peer&);
        Standing (*standingOf)(Peer&);
        bool (*hasBegun)(Peer&);  // on his map
        void (*begin)(Peer&);
    };
    explicit WarNews(War war)
        : m_war(war), m_rule([this](Peer& peer) { tell(peer); }, [this](Peer& peer) { tellChange(peer); }) {}

    void tell(Peer& peer) const {
        lookOn(peer);
        const WarSignUpRun run = m_war.runOf(peer);
        const Standing standing = m_war.standingOf(peer);
        run.signUp().told = newsOf(run, standing);
        // The number of responses only counts while the legion signs up.
        if (run.state() == KingWarBtnState::kSignUp) peer.send(run.template responsesInfo<Responses>());
        if (run.state() >= KingWarBtnState::kPrepare) peer.send(standing);
    }

private:
    // Who didn't enter the war of his legion sees how it has ended, too.
    void lookOn(Peer& peer) const {
        const WarSignUpRun run = m_war.runOf(peer);
        if (m_war.hasBegun(peer) || run.state() != KingWarBtnState::kEnd || !run.isSignedUp()) return;
        m_war.begin(peer);
        liveOnMaps(peer);
    }
    void tellChange(Peer& peer) const {
        lookOn(peer);
        const WarSignUpRun run = m_war.runOf(peer);
        const auto& told = run.signUp().told;
        if (told && *told != newsOf(run, m_war.standingOf(peer))) tell(peer);
    }
    static auto newsOf(const WarSignUpRun& run, const Standing& standing) {
        const auto isOut = [](const auto& legion) { return legion.rank() > 0; };
        return std::tuple(run.state(), run.responses(), static_cast<int>(standing.can_fight()),
                          static_cast<int>(std::ranges::count_if(standing.group_list(), isOut)));
    }

    const War m_war;
    const RoleRule m_rule;
};
