#pragma once

#include <google/protobuf/message.h>

#include <cstdint>
#include <functional>
#include <initializer_list>
#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "States.h"
#include "proto/Login.pb.h"
#include "proto/Player.pb.h"

// A small game server for development and tests. Each command has a rule in the file of its feature, in the areas that
// the client has too:
//
//   const Rule renaming([](Peer& peer, const msg::msgc12110& request, msg::msgs12110& reply) {
//       if (isNameTaken(request.name())) refuse(kNameTaken);  // ends the rule; the client gets the code alone
//       refuseIf(spend(peer, kCost));
//       legionOf(peer)->name = request.name();
//       reply.set_left(2);
//   });
//
// The reply goes out when the rule ends. What it leaves open and the request says too, it takes over: here the name. A
// command without a rule is answered just so. A rule that sends something after its reply has no third parameter and
// sends the reply itself.
//
// What a feature keeps of a lord is a struct. He has it tomorrow, when the server was started anew, if it says under
// what name it is SAVED_AS: all but what belongs to a fight or a room under way.
//
//   struct Academy {
//       std::map<int, msg::msgtech> techns;
//       SAVED_AS("Academy", techns);
//   };
//   peer.role().state<Academy>().techns        today<Academy>(): until midnight
//
// What rules share stands in the headers of their features: items/Items.h (costs, rewards, the bag, the lord's values),
// heroes/Heroes.h, territory/Buildings.h, contests/Tier.h, account/Vip.h (what memberships grant), social/Mail.h,
// activities/Missions.h (what counts for them). Beside this one: People.h (everybody else), WeekRanking.h (nearly all
// of a week's ranking), Commands.h (what developers and roads type), Tables.h and ServerTables.h.

class Peer;
int64_t now();                     // the server's time in seconds
int64_t serverDayNow();            // the number of its day
int64_t serverWeek(int64_t time);  // and of a week, which begins on Mondays
inline int64_t serverWeekNow() { return serverWeek(now()); }

// One player's lord on one game server.
struct Role {
    int64_t id = 0;
    int serverId = 0;
    bool isNewcomer = false;  // he began with little
    msg::msgs10200 info;
    Peer* player = nullptr;  // who plays it now
    int64_t leftAt = 0;      // when somebody played it last, if nobody does; 0 after a restart
    States states;

    // What a feature keeps for the role.
    template <class State>
    State& state() {
        return states.get<State>();
    }
    // The same, but anew each day: what may be done so often a day.
    template <class State>
    State& today() {
        return state<Daily<State>>().in(serverDayNow());
    }
};

struct Account {
    std::string name, password;  // as hashOf() gives it
    std::vector<std::shared_ptr<Role>> roles;
    std::string token;  // of its last login: who has it may play its lords
};

// Chance falls the same way at the same request, and in the same hour, whatever came before.
class Luck {
public:
    explicit Luck(unsigned seed) : m_seed(seed) {}
    void meetRequest(int command);
    void meetHour();
    void beginAnew() { m_times.clear(); }

private:
    void meet(int what, int64_t time) const;

    unsigned m_seed;
    std::map<int, int> m_times;  // by command
};

// What all players share.
class World {
public:
    static World& instance();
    std::map<std::string, Account> accounts;
    static constexpr int64_t kFirstRoleId = 100001;  // lords of the computer have lower ones
    int64_t nextRoleId = kFirstRoleId;
    States states;  // what features keep of what is everybody's, such as the legions

    // Milliseconds; tests move it forward.
    int64_t now() const;
    void pass(double seconds) { m_shift += static_cast<int64_t>(seconds * 1000); }
    void skipToMorning();  // until it is eight, to the millisecond
    // On the same Thursday at 10:05 and with the same luck: what comes by the hour, by the day or by chance comes at
    // the same step of a road or a test each time. A world that was kept goes on where it stopped.
    void makeRepeatable();
    // Does something as if it were that second, which lasts until it is done.
    void runAt(int64_t second, const std::function<void()>& work);
    // Does what is due by now (WorldRule), each thing in its second, also if the server was off then. It runs each
    // second, before each request and before a login; in a second that is being lived it does nothing.
    void runDueRules();
    int64_t present() const;  // in seconds; it stays what it is while a missed second is lived
    int64_t shift() const { return m_shift; }
    void setShift(int64_t shift) {
        m_shift = shift;
        m_ahead = 0;
    }
    double passAtLogin = 0;    // the same, while nobody is there
    int64_t openTime = 0;      // when the server opened, in seconds
    std::optional<Luck> luck;  // none: it falls as it likes

private:
    World();
    int64_t m_shift = 0, m_ahead = 0;  // and how far the device's clock was set back
    std::optional<int64_t> m_second;   // that is being lived
};

// Ends a rule, from wherever it calls this: its client gets the code alone.
struct Refusal : std::runtime_error {
    explicit Refusal(int errorCode) : runtime_error("refused: " + std::to_string(errorCode)), code(errorCode) {}
    int code;
};
[[noreturn]] inline void refuse(int code) { throw Refusal(code); }
inline void refuseIf(int code) {
    if (code != 0) refuse(code);
}

// What a request is refused with before the role login, and one whose rule failed.
inline constexpr int kSignInFirst = 10001, kServerFault = 10000;
// Its feature opens at a higher level; or something else that it takes isn't reached yet.
inline constexpr int kLevelTooLow = 10216, kConditionNotMet = 11501;

// A client that is connected.
class Peer {
public:
    virtual ~Peer() { leave(); }
    virtual void send(const google::protobuf::Message& message) = 0;
    virtual bool isThere() const { return true; }  // else nobody hears what is sent

    bool hasRole() const { return m_role != nullptr; }
    // Refuses before the role login, and after another client has taken the lord over.
    Role& role() {
        if (!m_role) refuse(kSignInFirst);
        m_role->states.touch();
        return *m_role;
    }
    void enter(std::shared_ptr<Role> role) {
        leave();
        m_role = std::move(role);
        m_role->player = this;
    }
    void leave() {
        if (m_role && m_role->player == this) {
            m_role->player = nullptr;
            m_role->leftAt = now();
        }
        m_role.reset();
    }
    // Where it connects from; empty for who is no client.
    virtual std::string address() const { return {}; }

private:
    std::shared_ptr<Role> m_role;
};

namespace Rules {
// Gives false when it has sent the reply itself. There is none where the command has no reply.
using Handler = std::function<bool(Peer&, const google::protobuf::Message& request, google::protobuf::Message* reply)>;
// A second rule for a command is an error.
void add(const google::protobuf::Message& request, const google::protobuf::Message* reply, Handler handler);
// Answers one request.
void handle(Peer& peer, int command, std::string_view bytes);
}  // namespace Rules

struct Rule {
    template <class Work>
    explicit Rule(Work work) : Rule(std::function(std::move(work))) {}
    template <class Request>
    explicit Rule(std::function<void(Peer&, const Request&)> work) {
        Rules::add(Request::default_instance(), nullptr,
                   [work = std::move(work)](Peer& peer, const auto& request, auto*) {
                       work(peer, static_cast<const Request&>(request));
                       return false;
                   });
    }
    template <class Request, class Reply>
    explicit Rule(std::function<void(Peer&, const Request&, Reply&)> work) {
        Rules::add(Request::default_instance(), &Reply::default_instance(),
                   [work = std::move(work)](Peer& peer, const auto& request, auto* reply) {
                       work(peer, static_cast<const Request&>(request), static_cast<Reply&>(*reply));
                       return true;
                   });
    }
};

// Requests of a feature that opens at a level of the lord. His client locks the way there until then; who takes another
// one is refused. The developers' lord looks around everywhere.
//
//   const LevelRequirement smithy([] { return kSmithOpenLevel; }, {10424, 10453});
struct LevelRequirement {
    LevelRequirement(int (*level)(), std::initializer_list<int> commands);
};

// What goes on whether anybody plays or not: a time and a deed. So questions change nothing, and whoever is away finds
// a letter (social/Mail.h):
//
//   const WorldRule night(newDay, [] { ladder.simulateNight(); });
//   const WorldRule seats(every(420), letSomebodyJoin);
//   const WorldRule crown(endOf(kEmperorWar), decide);  of war/WarClock.h, as atTimeOf()
//   const WorldRule gate([](int64_t) { return gateOf(town).opensAt; }, open);
//
// Each deed finds the world as it is in its second, now() included, though the server was off then: no rule remembers
// what it has done, or catches up. Of those that are due in one second the more frequent one comes first, so maps move
// before their war is settled, and a day ends before its week. What players do in a day's last second counts for it.
//
// A time says when the deed is due next after a second; what is due already comes in the next one. It may ask the
// state, and changes nothing. It is asked whenever something happens: a rule that is due each second, while there is
// nothing to do, costs a week that the server was off 600,000 steps. It gives kNever instead.
struct WorldRule {
    using Time = std::function<int64_t(int64_t after)>;
    using Work = std::function<void()>;
    WorldRule(Time next, Work work);
    // The world lives, then lords do what they do each second: all who are played.
    static void runSecond();
};
inline constexpr int64_t kNever = std::numeric_limits<int64_t>::max();
WorldRule::Time every(int64_t seconds);
int64_t newDay(int64_t after);   // its first second
int64_t dayEnd(int64_t after);   // its last one, in which is looked at what it leaves behind
int64_t weekEnd(int64_t after);  // the same, on Sundays
// Each second, but none that was missed: for what only matters to those who play.
int64_t eachSecond(int64_t after);

// What a feature does for each player by itself: at the login, before the end of the initial data, and every second
// from then on. Either may be null. What he has missed happens before he is told of anything:
//
//   const RoleRule payment(settle, settle, RoleRule::kRunsFirst);
struct RoleRule {
    using Work = std::function<void(Peer&)>;
    enum Turn {
        kRunsFirst,
        kRunsAfter
    };
    explicit RoleRule(Work atLogin, Work everySecond = nullptr, Turn turn = kRunsAfter);
    static void runLogin(Peer& peer);
};

// What nobody has asked for: one that fails doesn't keep the others from going on.
void runGuarded(const std::function<void()>& work);

// Does something a few seconds later; for who is away by then, when he is back.
//
//   after(peer, 3, [](Peer& player) { player.send(answer()); });
void after(Peer& peer, double seconds, RoleRule::Work work);

// The messages of standin/data/<folder>, in the order of the files' names. A file holds messages as protobuf writes
// them: msgs10600 { bag_item_list { id: 1 type_id: 1001 num: 5 } }
std::vector<std::unique_ptr<google::protobuf::Message>> readMessages(const std::string& folder);
// What a lord has when he begins, such as his "bag": a newcomer little, from data/newcomer, the developers' lord enough
// to look around in every feature.
inline auto readInitialData(const Role& role, const std::string& folder) {
    return readMessages((role.isNewcomer ? "newcomer/" : "") + folder);
}

// Where this program takes players in, for the server list.
void setGamePort(int port);
