#include <crypt.h>
#include <fmt/format.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <stdexcept>

#include "Commands.h"
#include "DailyLife.h"
#include "People.h"
#include "Server.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "Util/TextCheck.h"
#include "account/Login.h"
#include "account/Servers.h"
#include "activities/Activities.h"
#include "platform/Clock.h"
#include "proto/Login.pb.h"
#include "shared/account/AccountText.h"
#include "shared/lord/AppearanceTables.h"

namespace {

constexpr int kHasLord = 10015;
// Name and password of an account that always exists. Its lords begin with more, see Role::isNewcomer.
constexpr const char* kDevelopers = "dev";
int g_gamePort = 0;

using namespace LoginError;

// Returns the hash of a password. To check a password, pass the stored hash as `known` and compare.
std::string hashOf(const std::string& password, const std::string& known = {}) {
    crypt_data place{};
    const char* hash =
        crypt_r(password.c_str(), known.empty() ? crypt_gensalt(nullptr, 0, nullptr, 0) : known.c_str(), &place);
    return hash && hash[0] != '*' ? hash : throw std::runtime_error("a password can't be hashed");
}

Account* findAccount(const std::string& name) {
    auto& accounts = World::instance().accounts;
    // The developers' account always exists.
    if (accounts.empty()) accounts[kDevelopers] = {kDevelopers, hashOf(kDevelopers), {}};
    return findIn(accounts, name);
}

void describe(const Role& role, msg::msgrole& out) {
    out.set_id(role.id);
    out.set_name(role.info.name());
    out.set_icon(role.info.icon());
    out.set_create_time(role.info.role_create_time());
}

// Pauses after wrong passwords. They apply to an account and an address together, so the owner can still sign in from
// another address.
class Pauses {
public:
    static bool isOn(const std::string& whose) {
        const Tries* tries = findIn(all(), whose);
        return tries && now() < tries->end;
    }
    static void lengthen(const std::string& whose) {
        constexpr int kFree = 3;
        constexpr int64_t kLongest = 300, kForgotten = 3600;
        std::erase_if(all(), [](const auto& one) { return now() > one.second.end + kForgotten; });
        Tries& tries = all()[whose];
        const int over = std::min(++tries.count - kFree, 10);
        tries.end = now() + (over < 0 ? 0 : std::min<int64_t>(int64_t{1} << over, kLongest));
    }
    static void end(const std::string& whose) { all().erase(whose); }

private:
    struct Tries {
        int count = 0;
        int64_t end = 0;
    };
    static std::map<std::string, Tries>& all() {
        static std::map<std::string, Tries> kept;
        return kept;
    }
};

// A client with the token of the last login can sign in during a pause. Otherwise other people with the same address
// could lock out the owner.
void checkPassword(Peer& peer, const Account& account, const msg::msgc10000& request) {
    const std::string who = account.name + " from " + peer.address();
    const bool isKnown = !account.token.empty() && request.login_token() == account.token;
    if (Pauses::isOn(who) && !isKnown) refuse(kTooManyTries);
    if (hashOf(request.passwd(), account.password) == account.password) return Pauses::end(who);
    Pauses::lengthen(who);
    refuse(kPasswordWrong);
}

std::string newToken() {
    std::array<unsigned char, 16> bytes;
    if (getentropy(bytes.data(), bytes.size()) != 0) throw std::runtime_error("no chance for a token");
    std::string token;
    for (const unsigned char byte : bytes) token += fmt::format("{:02x}", byte);
    return token;
}
// Refuses a client that doesn't have the token of the account's last login.
void checkToken(const Account* account, const std::string& token) {
    if (!account || account->token.empty() || account->token != token) refuse(kSignInFirst);
}

// Resets a lord to the state of a new lord.
void begin(Role& role) {
    msg::msgs10200 info;
    for (const auto& message : readInitialData(role, "role")) info.MergeFrom(*message);
    info.set_id(role.id);
    info.set_name(role.info.name());
    info.set_icon(role.info.icon());
    info.set_role_create_time(now());
    role.info = info;
    role.states = {};
}
// Developers' command that resets the player's lord to a new lord and can simulate his first days. The client shows the
// lord after its next login. "newcomer 30 10" moves the clock to a Monday morning and runs "live 30 10". "newcomer 60"
// simulates 60 days without a limit for the chapter.
const Command newcomer("newcomer", [](Peer& peer, int days, int chapter) {
    const FrozenClock clock;
    if (days > 0) World::instance().skipToMorning();
    while (days > 0 && ServerDate(now()).weekdayFromMonday() != 1) World::instance().pass(kDaySeconds);
    peer.role().isNewcomer = true;
    begin(peer.role());
    if (days > 0)
        Command::run(peer, "live " + std::to_string(days) + " " + std::to_string(chapter > 0 ? chapter : kAllChapters));
});

struct Merger {
    int64_t time = 0;
    SAVED_AS("Merger", time);
};
msg::msgs10202 clockMessage() {
    msg::msgs10202 clock;
    clock.set_cur_time(World::instance().now());
    clock.set_merge_server_time(mergerTime());
    return clock;
}

const Rule accountLogin([](Peer& peer, const msg::msgc10000& request, msg::msgs10000& reply) {
    Account* account = findAccount(request.sdkuid());
    if (!account) refuse(kNoUserAccount);
    checkPassword(peer, *account, request);
    reply.set_login_token(account->token = newToken());
    for (const auto& message : readMessages("servers")) reply.MergeFrom(*message);
    for (msg::msgserver& server : *reply.mutable_server_list()) {
        server.set_ip("127.0.0.1");
        server.set_port(g_gamePort);
        for (const auto& role : account->roles) {
            if (role->serverId != server.id()) continue;
            msg::msguserrole& entry = *server.add_role_list();
            entry.set_role_id(role->id);
            entry.set_role_name(role->info.name());
        }
    }
});

const Rule registration([](Peer&, const msg::msgc10006& request, msg::msgs10006&) {
    if (!AccountText::findNameFault(request.account()).empty()) refuse(kNameRefused);
    if (!AccountText::findPasswordFault(request.passwd()).empty()) refuse(kPasswordWrong);
    if (findAccount(request.account())) refuse(kNameTaken);
    World::instance().accounts[request.account()] = {request.account(), hashOf(request.passwd()), {}};
});

const Rule announcement([](Peer& peer, const msg::msgc10008&) {
    for (const auto& message : readMessages("announcement")) peer.send(*message);
});

const Rule roleCreation([](Peer&, const msg::msgc10002& request, msg::msgs10002& reply) {
    Account* account = findAccount(request.sdkuid());
    checkToken(account, request.login_token());
    for (const std::string& word : forbiddenWordsIn(request.name())) reply.add_minganci(word);
    if (reply.minganci_size() > 0) return reply.set_err_code(kNameRefused);
    checkName(request.name());
    if (serverName(request.chooseserverid()).empty() || std::ranges::count(kRoleList, request.icon()) == 0)
        refuse(kConditionNotMet);
    for (const auto& role : account->roles) {
        if (role->serverId == request.chooseserverid()) refuse(kHasLord);
    }
    auto role = std::make_shared<Role>();
    role->id = World::instance().nextRoleId++;
    role->serverId = request.chooseserverid();
    role->isNewcomer = account->name != kDevelopers;
    role->info.set_name(request.name());
    role->info.set_icon(request.icon());
    begin(*role);
    account->roles.push_back(role);
    describe(*role, *reply.mutable_role());
});

const Rule roleLogin([](Peer& peer, const msg::msgc10001& request) {
    World::instance().pass(std::exchange(World::instance().passAtLogin, 0));
    msg::msgs10001 reply;
    Account* account = findAccount(request.sdkuid());
    checkToken(account, request.login_token());
    const auto role = findRole(request.role_id());
    if (!role || std::ranges::count(account->roles, role) == 0) refuse(kNoUserAccount);
    if (Peer* other = role->player; other && other != &peer) {
        other->send(msg::msgs10004());
        other->leave();
    }
    // Runs the rules that are due, so that the client gets the current state.
    World::instance().runDueRules();
    peer.enter(role);
    describe(*role, *reply.mutable_role());
    reply.set_open_server_time(World::instance().openTime);
    peer.send(reply);
    // The initial data: first the clock and the player, then what the login rules of the features send. The end message
    // comes last.
    peer.send(clockMessage());
    peer.send(role->info);
    for (const auto& message : readMessages("initial")) peer.send(*message);
    RoleRule::runLogin(peer);
    peer.send(msg::msgs10203());
});

// Phones report their id for push messages at login. This server sends no push messages.
const Rule pushId([](Peer&, const msg::msgc10007&, msg::msgs10007&) {});

const Rule clock([](Peer& peer, const msg::msgc10202&) { peer.send(clockMessage()); });
// Sets the date of the last server merger: with 1, it was today.
const Command merged("merged", [](Peer& peer, int day) {
    World::instance().states.get<Merger>().time = serverMidnight(now()) - (day - 1) * kDaySeconds;
    peer.send(clockMessage());
    sendActivities(peer);
});

}  // namespace

int64_t mergerTime() { return World::instance().states.get<Merger>().time; }

void checkName(const std::string& name) {
    if (findNameFault(name) != TextFault::kNone || !forbiddenWordsIn(name).empty()) refuse(kNameRefused);
    if (findLord(name)) refuse(kNameTaken);
}

void checkOwnName(const std::string& name) {
    if (!name.empty() && findNameFault(name) != TextFault::kNone) refuse(kNameRefused);
}

std::vector<std::string> forbiddenWordsIn(const std::string& name) {
    std::vector<std::string> found;
    for (const char* word : {"管理员", "客服"}) {
        if (name.find(word) != std::string::npos) found.emplace_back(word);
    }
    return found;
}

void setGamePort(int port) { g_gamePort = port; }
