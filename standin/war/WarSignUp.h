#pragma once

#include <algorithm>
#include <optional>
#include <tuple>

#include "LegionWar/LegionWarData.h"
#include "Server.h"
#include "account/Servers.h"
#include "legion/Legions.h"
#include "war/WarClock.h"
#include "war/WarField.h"
#include "war/Wars.h"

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
    int64_t timeOf(WeekTime WarWeek::* column) const;  // this week's
    int responses() const;
    bool isSignedUp() const { return responses() >= m_needed; }
    // Once there is a war it decides: who responded may have left the legion since. After the fighting none is made.
    bool takesPart(const WarField* war) const { return war || (state() < KingWarBtnState::kEnd && isSignedUp()); }
    bool mayEnter(const WarField* war) const { return state() == KingWarBtnState::kFight && takesPart(war); }
    void respond();  // or refuses
    WarSignUp& signUp() const { return m_signUpOf(m_peer); }

    // What the player is told of it, in the messages of the war.
    template <class Info>
    Info info(const WarField* war) const {
        constexpr int kNotKnown = 2;
        Info reply;
        reply.set_fight_flag(state() < KingWarBtnState::kSignUp ? kNotKnown : takesPart(war));
        return reply;
    }
    template <class Responses>
    Responses responsesInfo() const {
        Responses reply;
        reply.set_times(responses());
        reply.set_signupflag(hasResponded(m_peer) ? 1 : 0);
        return reply;
    }
    // How the war stands for him, if it is any concern of his legion.
    std::optional<WarResultFlag> result(const WarField* war) const;
    // The same with all that take part; before the war begins, against whom.
    template <class Standing, class War>
    Standing standing(const War* war) const {
        Standing reply;
        const auto result = this->result(war);
        if (result && *result != WarResultFlag::kWaiting) {
            war->addStandings(reply, sideIn(*war));
            for (auto& legion : *reply.mutable_group_list()) {
                legion.set_server_id(serverOfLegion(m_peer, legion.group_id()));
                legion.set_server_name(serverName(legion.server_id()));
            }
        }
        if (result) reply.set_can_fight(static_cast<int>(*result));
        return reply;
    }

private:
    bool isGrouping() const;
    bool hasResponded(Peer& player) const;
    int64_t sideIn(const WarField& war) const;  // the legion for which he fights

    Peer& m_peer;
    const int m_playType, m_needed;
    const SignUpOf m_signUpOf;
};

WarMember warMemberOf(const LegionState& legion, int64_t role);
// The legions that take part, in fours: those with players by their power, then others, as many as it takes, each day
// other ones. Nobody fights for two.
std::vector<std::vector<WarLegion>> groupLegions(const std::function<bool(const LegionState&)>& isSignedUp,
                                                 const std::function<bool(int64_t legion)>& fightsAlready);

// The wars to which the sign-up of a week leads, and the way of a player into the one of his legion:
//
//   const WarsOfWeek<RescueWar> ours{fightTimeNow, runOf};
//   const WorldRule grouping(whileGrouping(kRescueWar), [] { ours.begin(); });
template <class War>
struct WarsOfWeek {
    int64_t (*fightTime)();  // when this week's fighting begins, after a while of peace on the map
    WarSignUpRun (*runOf)(Peer&);

    std::vector<std::shared_ptr<War>> all() const {
        std::vector<std::shared_ptr<War>> ours = wars<War>().all();
        std::erase_if(ours, [run = fightTime()](const auto& war) { return war->run() != run; });
        return ours;
    }
    // Also of those legions alone that have none yet, since somebody has just joined them, or theirs can't be read any
    // more. What is made late has been lived since its start.
    void begin(const LegionState* forced = nullptr) const {
        wars<War>().end([run = fightTime()](const War& war) { return war.run() != run; });
        const auto isSignedUp = [&](const LegionState& legion) {
            bool isIn = &legion == forced;
            for (auto member = legion.members.rbegin(); !isIn && member != legion.members.rend(); ++member) {
                if (!asPlayer(member->first, [&](Peer& peer) { isIn = runOf(peer).isSignedUp(); })) break;
            }
            return isIn;
        };
        for (const auto& legions : groupLegions(isSignedUp, [this](int64_t legion) { return of(legion) != nullptr; })) {
            War& war = wars<War>().begin(std::make_shared<War>(fightTime(), legions));
            for (int64_t time = war.next(0); time <= now(); time = war.next(time))
                World::instance().runAt(time, [&war] { runGuarded([&war] { war.tick(); }); });
        }
    }
    War* of(int64_t legion) const {
        return findIf([=](const War& war) { return war.hasLegion(legion); });
    }
    // Null for whose legion fights in none. Where he has fought he stays, whatever legion he joins.
    War* find(Peer& peer) const {
        const auto hasEntered = [&](const War& war) { return war.hasEntered(peer.role().id); };
        if (War* war = findIf(hasEntered)) return war;
        const LegionState* legion = legionOf(peer);
        return legion ? of(legion->id) : nullptr;
    }

    struct Place {
        War& war;
        WarFighter& self;
    };
    // Only who has entered it takes part.
    Place need(Peer& peer) const {
        War* war = find(peer);
        if (!war || !war->hasEntered(peer.role().id)) refuse(kNotInWar);
        return {*war, seen(war->player(peer.role().id))};
    }
    // Begins it, if there is none.
    Place enter(Peer& peer) const {
        const LegionState* legion = legionOf(peer);
        if (!legion) legion = &allLegions().begin()->second;  // only a command brings him there
        War* war = find(peer);
        if (!war) begin(legion);
        if (!war) war = of(legion->id);
        return {*war, seen(war->admit(legion->id, warMemberOf(*legion, peer.role().id)))};
    }

private:
    static WarFighter& seen(WarFighter& self) {
        self.lastSeen = now();
        return self;
    }
    template <class Test>
    War* findIf(Test test) const {
        return wars<War>().find([&, run = fightTime()](const War& war) { return war.run() == run && test(war); });
    }
};

// What lords hear of such a war without a question: when they come in, and when something has changed.
template <class Responses, class Standing>
class WarNews {
public:
    struct War {
        WarSignUpRun (*runOf)(Peer&);
        const WarField* (*find)(Peer&);
        Standing (*standingOf)(Peer&);
    };
    explicit WarNews(War war)
        : m_war(war), m_rule([this](Peer& peer) { tell(peer); }, [this](Peer& peer) { sendChange(peer); }) {}

    void tell(Peer& peer) const {
        const WarSignUpRun run = m_war.runOf(peer);
        run.signUp().told = newsOf(peer);
        // The number of responses only counts while the legion signs up.
        if (run.state() == KingWarBtnState::kSignUp) peer.send(run.template responsesInfo<Responses>());
        if (run.state() >= KingWarBtnState::kPrepare) peer.send(m_war.standingOf(peer));
    }

private:
    void sendChange(Peer& peer) const {
        const auto& told = m_war.runOf(peer).signUp().told;
        if (told && *told != newsOf(peer)) tell(peer);
    }
    auto newsOf(Peer& peer) const {
        const WarSignUpRun run = m_war.runOf(peer);
        const WarField* war = m_war.find(peer);
        const auto result = war ? run.result(war) : std::nullopt;
        return std::tuple(run.state(), run.state() == KingWarBtnState::kSignUp ? run.responses() : 0,
                          result ? static_cast<int>(*result) : 0, result ? war->exits() : 0);
    }

    const War m_war;
    const RoleRule m_rule;
};
