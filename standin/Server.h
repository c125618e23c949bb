#pragma once

#include <google/protobuf/message.h>

#include <any>
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <typeindex>
#include <vector>

#include "proto/Login.pb.h"
#include "proto/Player.pb.h"

// A small game server for development and tests. Each command has a rule in standin/rules; a command without one is
// answered with the reply of its number, err_code 0 and the fields that share a name and type with the request.
//
//   static const Rule<msg::msgc10210> rename([](Peer& peer, const msg::msgc10210& request) {
//       peer.role().info.set_name(request.name());
//       msg::msgs10210 reply;
//       reply.set_name(request.name());
//       peer.send(reply);
//   });
//
// What rules share stands in headers beside this one: Items.h (costs, rewards, the bag, the lord's values), Heroes.h,
// Buildings.h, Tier.h, People.h (everybody else), Mail.h, Missions.h (what counts for them), Commands.h (what
// developers and roads type), Tables.h.

class Peer;
int64_t now();           // the server's time in seconds
int64_t serverDayNow();  // the number of its day

// One player's lord on one game server, for as long as the stand-in runs.
struct Role {
    int64_t id = 0;
    int serverId = 0;
    msg::msgs10200 info;
    Peer* player = nullptr;  // who plays it now

    // What a feature keeps for the role.
    template <class State>
    State& state() {
        std::any& place = m_states[typeid(State)];
        if (!place.has_value()) place = State();
        return std::any_cast<State&>(place);
    }
    // The same, but anew each day: what may be done so often a day.
    template <class State>
    State& today() {
        struct Daily {
            int64_t day = 0;
            State kept;
        };
        Daily& daily = state<Daily>();
        if (daily.day != serverDayNow()) daily = {serverDayNow(), State()};
        return daily.kept;
    }

private:
    std::map<std::type_index, std::any> m_states;
};

struct Account {
    std::string name, password;
    std::vector<std::shared_ptr<Role>> roles;
};

// What all players share.
class World {
public:
    static World& instance();
    std::map<std::string, Account> accounts;
    int64_t nextRoleId = 100001;

    // Milliseconds; tests move it forward.
    int64_t now() const;
    void pass(double seconds) { m_shift += static_cast<int64_t>(seconds * 1000); }
    double passAtLogin = 0;  // the same, while nobody is there

private:
    World();
    int64_t m_shift = 0;
};

// A client that is connected.
class Peer {
public:
    virtual ~Peer() {
        if (m_role && m_role->player == this) m_role->player = nullptr;
    }
    virtual void send(const google::protobuf::Message& message) = 0;

    bool hasRole() const { return m_role != nullptr; }
    // Throws before the role login, which drops the client.
    Role& role() {
        if (!m_role) throw std::logic_error("a request before the role login");
        return *m_role;
    }
    void enter(std::shared_ptr<Role> role) {
        m_role = std::move(role);
        m_role->player = this;
    }
    std::string account;

private:
    std::shared_ptr<Role> m_role;
};

namespace Rules {
using Handler = std::function<void(Peer&, const google::protobuf::Message&)>;
void add(int command, Handler handler);
// Answers one request.
void handle(Peer& peer, int command, std::string_view bytes);
}  // namespace Rules

template <class Request>
struct Rule {
    explicit Rule(std::function<void(Peer&, const Request&)> handler) {
        Rules::add(std::atoi(Request::default_instance().GetTypeName().c_str() + 8),
                   [handler = std::move(handler)](Peer& peer, const google::protobuf::Message& request) {
                       handler(peer, static_cast<const Request&>(request));
                   });
    }
};

// Answers with an error code alone.
template <class Reply>
void refuse(Peer& peer, int errorCode) {
    Reply reply;
    reply.set_err_code(errorCode);
    peer.send(reply);
}

// What a feature does for each player by itself: at the login, before the end of the initial data, and every second
// from then on. Either may be null.
struct RoleRule {
    using Work = std::function<void(Peer&)>;
    explicit RoleRule(Work atLogin, Work everySecond = nullptr);
    static void runLogin(Peer& peer);
    static void runSecond(Peer& peer);
};

// Does something a few seconds later; for who is away by then, when he is back.
//
//   after(peer, 3, [](Peer& player) { player.send(answer()); });
void after(Peer& peer, double seconds, RoleRule::Work work);

// The messages of standin/data/<folder>, in the order of the files' names. A file holds messages as protobuf writes
// them: msgs10600 { bag_item_list { id: 1 type_id: 1001 num: 5 } }
std::vector<std::unique_ptr<google::protobuf::Message>> readMessages(const std::string& folder);

// Where this program takes players in, for the server list.
void setGamePort(int port);
int gamePort();
