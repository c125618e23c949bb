#pragma once

#include <algorithm>
#include <optional>
#include <tuple>

#include "Server.h"
#include "account/Servers.h"
#include "legion/Legions.h"
#include "shared/war/LegionMapUtil.h"
#include "war/WarClock.h"
#include "war/WarMap.h"
#include "war/Wars.h"

// What the server stores for each player about the sign-up for a war.
struct WarSignUp {
    int64_t fightTime = 0;  // of the war for which the player has last responded
    bool hasResponded = false;
    int comrades = 1000;  // at most this number of computer-controlled members respond
    // The state at the last call of WarNews::tell(): the phase, the number of responses during the sign-up, the result
    // for the legion, and how many legions are out.
    std::optional<std::tuple<KingWarBtnState, int, int, int>> told;
    FIELDS(fightTime, hasResponded, comrades);
};

// The sign-up for a war, seen by one player. His legion takes part if enough members respond. Players press a button;
// computer-controlled members respond when they are online.
class WarSignUpRun {
public:
    using SignUpOf = WarSignUp& (*)(Peer&);
    WarSignUpRun(Peer& peer, int playType, int needed, SignUpOf signUpOf);
    KingWarBtnState state() const { return warPhaseOf(m_playType).state; }
    int64_t timeOf(WeekTime WarWeek::* column) const;  // server time in this week
    int responses() const;
    bool isSignedUp() const { return responses() >= m_needed; }
    // True if the legion is in the war. Before there is a war, this depends on the responses. Later it doesn't, because
    // members may have left the legion since.
    bool takesPart(const WarMap* war) const { return war || (state() < KingWarBtnState::kEnd && isSignedUp()); }
    bool mayEnter(const WarMap* war) const { return state() == KingWarBtnState::kFight && takesPart(war); }
    void respond();  // refuses if he can't respond now
    WarSignUp& signUp() const { return m_signUpOf(m_peer); }

    // Messages to the player. Each kind of war has its own types for them.
    template <class Info>
    Info info(const WarMap* war) const {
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
    // The state of the war for the player's legion, or nothing if the sign-up isn't over or the legion doesn't take
    // part.
    std::optional<WarResultFlag> result(const WarMap* war) const;
    // Returns result() as a message. When the opponents are known, the message also contains the standings of all
    // legions in the war.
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
    int64_t sideIn(const WarMap& war) const;  // the legion for which the player fights

    Peer& m_peer;
    const int m_playType, m_needed;
    const SignUpOf m_signUpOf;
};

WarMember warMemberOf(const LegionState& legion, int64_t role);
// Returns the legions of each war. Four legions fight in a war. The legions that have signed up are grouped by their
// fight power, and randomly chosen legions without players take the free places. No lord fights for two legions in the
// same war.
std::vector<std::vector<WarLegion>> groupLegions(const std::function<bool(const LegionState&)>& isSignedUp,
                                                 const std::function<bool(int64_t legion)>& fightsAlready);

// The wars of one kind whose fighting begins at fightTime(). Finds the war of a player's legion:
//
//   const WarsOfWeek<RescueWar> ours{fightTimeNow, runOf};
//   const WorldRule grouping(whileGrouping(playType), [] { ours.begin(); });
//   if (RescueWar* war = ours.find(peer)) ...
template <class War>
struct WarsOfWeek {
    int64_t (*fightTime)();  // planned start of the fighting; the map opens earlier
    WarSignUpRun (*runOf)(Peer&);

    std::vector<std::shared_ptr<War>> all() const {
        std::vector<std::shared_ptr<War>> ours = wars<War>().all();
        std::erase_if(ours, [start = fightTime()](const auto& war) { return war->plannedStart() != start; });
        return ours;
    }
    // Deletes earlier wars, and makes wars for the legions that have signed up and have no war yet. Usually wars are
    // made once, after the sign-up. Later it is necessary if a player has just joined a legion, or if a saved war
    // couldn't be loaded. Such a war first runs through the time that it has missed. The legion `forced` takes part
    // without a sign-up.
    void begin(const LegionState* forced = nullptr) const {
        wars<War>().end([start = fightTime()](const War& war) { return war.plannedStart() != start; });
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
    // Returns null if the player's legion is in no war. A player who has entered a war stays in it, even if he changes
    // his legion.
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
    // Refuses players who haven't entered the war.
    Place need(Peer& peer) const {
        War* war = find(peer);
        if (!war || !war->hasEntered(peer.role().id)) refuse(kNotInWar);
        return {*war, seen(war->player(peer.role().id))};
    }
    // The player enters the war that find() returns. If there is none, a new war begins for his legion.
    Place enter(Peer& peer) const {
        const LegionState* legion = legionOf(peer);
        // A player without a legion has left it during the war, or uses a developer's command.
        if (!legion) legion = &allLegions().begin()->second;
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
        return wars<War>().find(
            [&, start = fightTime()](const War& war) { return war.plannedStart() == start && test(war); });
    }
};

// Sends players the state of the sign-up and of the war: at login, when a rule calls tell(), and when one of the values
// changes that WarSignUp::told contains.
template <class Responses, class Standing>
class WarNews {
public:
    struct War {
        WarSignUpRun (*runOf)(Peer&);
        const WarMap* (*find)(Peer&);
        Standing (*standingOf)(Peer&);
    };
    explicit WarNews(War war)
        : m_war(war), m_rule([this](Peer& peer) { tell(peer); }, [this](Peer& peer) { sendChange(peer); }) {}

    void tell(Peer& peer) const {
        const WarSignUpRun run = m_war.runOf(peer);
        run.signUp().told = newsOf(peer);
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
        const WarMap* war = m_war.find(peer);
        const auto result = war ? run.result(war) : std::nullopt;
        return std::tuple(run.state(), run.state() == KingWarBtnState::kSignUp ? run.responses() : 0,
                          result ? static_cast<int>(*result) : 0, result ? war->exits() : 0);
    }

    const War m_war;
    const RoleRule m_rule;
};
