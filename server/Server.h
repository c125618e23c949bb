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

#include "ErrorCodes.h"
#include "States.h"
#include "proto/Player.pb.h"

// A game server for development and tests. The rule for a request of the client is in the file of its feature. The
// folders are the same areas as in client/:
//
//   const Rule renaming([](Peer& peer, const msg::msgc12110& request, msg::msgs12110& reply) {
//       if (findLord(request.name())) refuse(kNameTaken);  // ends the rule; the client gets only the error code
//       refuseIf(spend(peer, kCost));
//       legionOf(peer)->name = request.name();
//   });
//
// The server sends the reply at the end of the rule. Fields that the rule hasn't set get the values that they have in
// the request, here the name. A rule that has to send the reply earlier leaves out the third parameter and calls
// peer.send() itself. A request without a rule is refused.
//
// A feature stores its data of a lord in a struct. With SAVED_AS (States.h) the data survives a restart of the server.
// Without it the data is lost, which is right for rooms, for example.
//
//   struct Academy {
//       std::map<int, msg::msgtech> techns;
//       SAVED_AS("Academy", techns);
//   };
//   peer.role().state<Academy>().techns        // today<Academy>() is reset at midnight
//
// Functions that many rules need are in the headers of their features: items/Items.h (costs, rewards, the bag, the
// lord's attributes), heroes/Heroes.h, battle/LineUps.h, territory/Buildings.h, contests/Tier.h, account/Vip.h
// (benefits of memberships), social/Mail.h, activities/Missions.h (progress of missions). In this folder: People.h (the
// other lords), WeekRanking.h (weekly rankings), Commands.h (commands for developers and roads), Tables.h and
// ServerTables.h.

class Peer;
int64_t now();                     // server time in seconds
int64_t serverDayNow();            // number of the current day
int64_t serverWeek(int64_t time);  // number of the week that contains this time; weeks begin on Mondays
inline int64_t serverWeekNow() { return serverWeek(now()); }

// One player's lord on one game server.
struct Role {
    int64_t id = 0;
    int serverId = 0;
    bool isNewcomer = false;  // false: starts with more and ignores each LevelRequirement, for developers
    msg::msgs10200 info;
    Peer* player = nullptr;  // the client that plays him, or a Peer without a connection; otherwise null
    int64_t leftAt = 0;      // when his player last left; 0 if he hasn't played since the server started
    States states;

    // Returns the data that a feature stores for this lord.
    template <class State>
    State& state() {
        return states.get<State>();
    }
    // Like state(), but the data is reset every day: for things that are limited per day.
    template <class State>
    State& today() {
        return state<Daily<State>>().in(serverDayNow());
    }
};

struct Account {
    std::string name, password;  // the password is stored as a hash
    std::vector<std::shared_ptr<Role>> roles;
    std::string token;  // from the last login; a client needs it to play a lord of this account
};

// Makes random results repeatable. Before each request, the random numbers are seeded with the command and the number
// of times that it has been sent. Before work without a request, they are seeded with the hour.
class Luck {
public:
    explicit Luck(unsigned seed) : m_seed(seed) {}
    void meetRequest(int command);
    void meetHour();
    void beginAnew() { m_times.clear(); }

private:
    void meet(int what, int64_t time) const;

    unsigned m_seed;
    std::map<int, int> m_times;  // how often each command has been sent
};

// The data that all players share, and the clock of the server.
class World {
public:
    static World& instance();
    std::map<std::string, Account> accounts;
    static constexpr int64_t kFirstRoleId = 100001;  // computer-controlled lords have smaller ids
    int64_t nextRoleId = kFirstRoleId;
    States states;  // data of features that belongs to no single lord, for example the legions

    // The server time in milliseconds. pass() moves it forward.
    int64_t now() const;
    void pass(double seconds) { m_shift += static_cast<int64_t>(seconds * 1000); }
    void skipToMorning();  // moves the time forward to the next 8:00
    // Gives roads and tests the same start each time: Thursday, 2027-03-04, 10:05, and the same random numbers. So
    // daily, hourly and random events happen at the same step. A saved world continues at the time when it was saved.
    void makeRepeatable();
    // Runs `work` while now() returns `second`.
    void runAt(int64_t second, const std::function<void()>& work);
    // Runs the work of each WorldRule that is due by now. If the server was off at that time, the work runs now, but
    // now() returns the second in which it was due. Called every second, before each request and at login. Does nothing
    // when it is called from within such work.
    void runDueRules();
    int64_t present() const;  // the current server time in seconds, also within runAt()
    int64_t shift() const { return m_shift; }
    void setShift(int64_t shift) {
        m_shift = shift;
        m_ahead = 0;
    }
    double passAtLogin = 0;  // seconds that the clock jumps forward at the next login, to test an absence
    int64_t openTime = 0;    // when the server opened, in seconds
    // Makes random results repeatable. Null on servers for players, because their results are really random.
    std::optional<Luck> luck;
    bool allowsCommands = false;  // for developers; only makeRepeatable() allows them

private:
    World();
    // Milliseconds that are added to the device's clock; m_ahead makes up for a clock that was set back.
    int64_t m_shift = 0, m_ahead = 0;
    std::optional<int64_t> m_second;  // the time that now() returns within runAt()
};

// Ends a rule from any function that it calls. The client then gets only the error code.
struct Refusal : std::runtime_error {
    explicit Refusal(int errorCode) : runtime_error("refused: " + std::to_string(errorCode)), code(errorCode) {}
    int code;
};
[[noreturn]] inline void refuse(int code) { throw Refusal(code); }
inline void refuseIf(int code) {
    if (code != 0) refuse(code);
}

// A connected client. The server also uses a Peer without a connection to run rules for a player who is offline, see
// asPlayer() in People.h.
class Peer {
public:
    virtual ~Peer() { leave(); }
    virtual void send(const google::protobuf::Message& message) = 0;
    virtual bool isThere() const { return true; }  // false if the player is offline; messages to him are lost

    bool hasRole() const { return m_role != nullptr; }
    // Returns the client's lord. Refuses the request if the client hasn't logged in with a lord, or if another client
    // has taken over the lord.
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
    // The client's IP address; empty without a connection.
    virtual std::string address() const { return {}; }

private:
    std::shared_ptr<Role> m_role;
};

namespace Rules {
// Returns true if the server has to send `reply` afterwards. `reply` is null if the command has no reply.
using Handler = std::function<bool(Peer&, const google::protobuf::Message& request, google::protobuf::Message* reply)>;
// Registers the rule of a command. A second rule for the same command is an error.
void add(const google::protobuf::Message& request, const google::protobuf::Message* reply, Handler handler);
// Runs the rule of a request and sends the reply.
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

// Refuses the listed commands until the lord has reached the level at which their feature opens. The client locks the
// feature as well, but the server can't rely on that. This doesn't apply to lords without Role::isNewcomer.
//
//   const LevelRequirement smithy([] { return kSmithOpenLevel; }, {10424, 10453});
struct LevelRequirement {
    LevelRequirement(int (*level)(), std::initializer_list<int> commands);
};

// Work that the server does at certain times, whether or not players are online. The first parameter returns the time,
// the second does the work. A mail (social/Mail.h) can tell a player about the result, even if he was offline.
//
//   const WorldRule night(newDay, [] { ladder.simulateNight(); });
//   const WorldRule seats(every(420), letSomebodyJoin);
//   const WorldRule crown(endOf(kEmperorWar), decide);  // endOf() and atTimeOf() are in war/WarClock.h
//   const WorldRule gate([](int64_t) { return gateOf(town).opensAt; }, open);
//
// If the server was off when work was due, it does the work after the next start. All missed work runs in the order of
// its times, and now() returns the time at which it was due. A rule therefore doesn't have to store when it last ran.
//
// If several rules are due in the same second, the one that is due again sooner runs first. So the armies on a map move
// before the war ends, and a day ends before its week. If they are also due again in the same second, the order of
// their files decides, so the results must not depend on this order. Work for the last second of a day runs after this
// second, so that requests from this second still count for the day.
//
// The time function gets a second and returns when the work is due next after it. An earlier result means "in the next
// second". The function is called often and must not change any data. It returns kNever while there is nothing to do.
// If it returned every second instead, the server would have to run the work 600,000 times after a week off.
struct WorldRule {
    using Time = std::function<int64_t(int64_t after)>;
    using Work = std::function<void()>;
    WorldRule(Time next, Work work);
    // Runs all due WorldRules, and then the `everySecond` work of each RoleRule for all players who are online.
    static void runSecond();
};
inline constexpr int64_t kNever = std::numeric_limits<int64_t>::max();
WorldRule::Time every(int64_t seconds);
int64_t newDay(int64_t after);   // the first second of the next day
int64_t dayEnd(int64_t after);   // the next second that is the last one of a day; for work that evaluates the day
int64_t weekEnd(int64_t after);  // the next second that is the last one of a Sunday
// Every second, but not the seconds while the server was off. For work that only matters to players who are online.
int64_t eachSecond(int64_t after);

// Work that a feature does for each player without a request: at login, before the server reports the end of the
// initial data, and then every second while he is online. Both functions may be null. With kRunsFirst, the login work
// runs before that of the other features, so that these already send the new values:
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

// Runs work that no client has requested. An exception is only logged, so that other work can continue.
void runGuarded(const std::function<void()>& work);
// Runs all of these, even if one fails. For example, a missing row then stops only one part of a war.
template <class... Work>
    requires(sizeof...(Work) > 1)
void runGuarded(const Work&... work) {
    (runGuarded(work), ...);
}

// Runs `work` for a player a few seconds later. If he is offline then, it runs after his next login, unless the server
// has been restarted.
//
//   after(peer, 3, [](Peer& player) { player.send(answer()); });
void after(Peer& peer, double seconds, RoleRule::Work work);

// Reads the messages in server/data/<folder>, in the order of the file names. The files contain protobuf's text
// format: msgs10600 { bag_item_list { id: 1 type_id: 1001 num: 5 } }
std::vector<std::unique_ptr<google::protobuf::Message>> readMessages(const std::string& folder);
// Returns what a new lord starts with, for example his "bag". A newcomer gets little (server/data/newcomer), other
// lords get enough to try every feature.
inline auto readInitialData(const Role& role, const std::string& folder) {
    return readMessages((role.isNewcomer ? "newcomer/" : "") + folder);
}

// Sets the port for the login with a lord. The server list tells it to the clients.
void setGamePort(int port);
