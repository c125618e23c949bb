#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <system_error>
#include <vector>

#include "Commands.h"
#include "Server.h"
#include "Storage.h"
#include "Util/ServerDate.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "platform/Files.h"
#include "war/LegionWarRules.h"

// Measures how long the server is blocked in these cases:
// - It saves the changes of 100 lords. With 2,000 lords in the database this must not take much longer than with these
// 100 alone.
// - It does the work of a week in which it was off.
// - It runs a second of the legion war.

namespace {

struct Nobody : Peer {
    void send(const google::protobuf::Message& message) override { message.SerializePartialAsString(); }
};
using Players = std::vector<std::unique_ptr<Nobody>>;

constexpr size_t kActive = 100;
constexpr int kRounds = 21;

double millisecondsOf(const std::function<void()>& work) {
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

double medianOf(std::vector<double> values) {
    const auto middle = values.begin() + std::ssize(values) / 2;
    std::ranges::nth_element(values, middle);
    return *middle;
}

// Creates a world with `lords` lords. The first `active` of them have a player who is online.
Players begin(size_t lords, size_t active) {
    Files::setWritablePath(std::filesystem::temp_directory_path() / ("storage-bench-" + std::to_string(getpid())));
    World& world = World::instance();
    world.accounts.clear();
    world.states = {};
    Storage::open();
    Players players;
    for (size_t i = 0; i < lords; ++i) {
        auto role = std::make_shared<Role>();
        role->id = 200000 + static_cast<int64_t>(i);
        for (const auto& message : readInitialData(*role, "role")) role->info.MergeFrom(*message);
        world.accounts["lord" + std::to_string(i)] = {"lord" + std::to_string(i), "", {role}};
        Nobody guest;
        Nobody& player = i < active ? *players.emplace_back(std::make_unique<Nobody>()) : guest;
        player.enter(role);
        RoleRule::runLogin(player);
    }
    return players;
}

void end() {
    Storage::close();
    std::filesystem::remove_all(Files::writablePath());
}

// Changes the lords of these players. Returns how many milliseconds it takes to save them.
double timeOfSaving(const Players& players) {
    constexpr int kGoods = 1001;
    WorldRule::runSecond();
    for (const auto& player : players) giveItems(*player, {{kGoods, 1}});
    return millisecondsOf(Storage::save);
}

// A world with only the 100 lords who are online. It runs in a process of its own, because a process has only one
// world. It must be created before the world of this process.
class SmallWorld {
public:
    SmallWorld() {
        int ends[2];
        if (socketpair(AF_UNIX, SOCK_STREAM, 0, ends) != 0) throw std::system_error(errno, std::generic_category());
        const pid_t process = fork();
        if (process < 0) throw std::system_error(errno, std::generic_category());
        m_link = ends[process == 0 ? 1 : 0];
        close(ends[process == 0 ? 0 : 1]);
        if (process == 0) serve();
    }
    ~SmallWorld() {
        close(m_link);
        wait(nullptr);
    }
    SmallWorld(const SmallWorld&) = delete;
    SmallWorld& operator=(const SmallWorld&) = delete;

    double timeOfSaving() const {
        double time = 0;
        if (write(m_link, "", 1) != 1 || read(m_link, &time, sizeof time) != sizeof time)
            throw std::runtime_error("the process with the small world has ended");
        return time;
    }

private:
    [[noreturn]] void serve() const {
        Players players = begin(kActive, kActive);
        for (char turn = 0; read(m_link, &turn, 1) == 1;) {
            const double time = ::timeOfSaving(players);
            if (write(m_link, &time, sizeof time) != sizeof time) break;
        }
        players.clear();
        end();
        _exit(0);
    }
    int m_link;
};

struct Times {
    double ratio = 0;              // saving 100 lords among 2,000, compared with saving them by themselves
    double save = 0, weekOff = 0;  // milliseconds
};
// The two worlds save in turn, so that changes in the machine's speed matter less.
Times timesWith(size_t lords) {
    const SmallWorld small;
    Players players = begin(lords, kActive);
    small.timeOfSaving();
    timeOfSaving(players);
    std::vector<double> times, ratios;
    for (int round = 0; round < kRounds; ++round) {
        times.push_back(timeOfSaving(players));
        ratios.push_back(times.back() / small.timeOfSaving());
    }
    players.clear();
    World::instance().pass(7 * kDaySeconds);
    const double weekOff = millisecondsOf([] { World::instance().runDueRules(); });
    end();
    return {medianOf(ratios), medianOf(times), weekOff};
}

// The players join the legions in turn, respond to the sign-up, enter the war and make one formation each.
double secondOfWar(size_t lords, size_t fighters) {
    Players players = begin(lords, fighters);
    auto legion = allLegions().begin();
    for (const auto& player : players) {
        join(legion->second, lordOf(*player));
        if (++legion == allLegions().end()) legion = allLegions().begin();
    }
    const auto phase = [&](KingWarBtnState state) {
        Command::run(*players.front(),
                     "war " + std::to_string(kLegionWar) + " " + std::to_string(static_cast<int>(state)));
    };
    phase(KingWarBtnState::kSignUp);
    for (const auto& player : players) Rules::handle(*player, 13518, {});
    phase(KingWarBtnState::kFight);
    for (const auto& player : players) {
        Rules::handle(*player, 13000, {});
        Command::run(*player, "war_muster");
    }
    for (const auto& war : legionWars().all()) war->beginFight();
    std::vector<double> times;
    for (int round = 0; round < kRounds; ++round) {
        World::instance().pass(1);
        times.push_back(millisecondsOf(WorldRule::runSecond));
    }
    players.clear();
    end();
    return medianOf(times);
}

}  // namespace

int main() {
    constexpr double kLimit = 1.25, kMaxOfSecond = 50;
    std::FILE* const results = fdopen(dup(STDOUT_FILENO), "w");
    if (!results || !std::freopen("build/server-bench.log", "w", stdout)) return 2;
    const auto [ratio, save, weekOff] = timesWith(2000);
    const double second = secondOfWar(2000, 600);
    std::fprintf(results, "%-46s %6.2f  limit %.2f%s\n", "saving 100 lords, among 2,000 / by themselves", ratio, kLimit,
                 ratio > kLimit ? "  over the limit" : "");
    std::fprintf(results, "%-46s %6.1f ms\n", "  which takes", save);
    std::fprintf(results, "%-46s %6.1f s\n", "the first second after a week off, 2,000 lords", weekOff / 1000);
    std::fprintf(results, "%-46s %6.1f ms  limit %.0f%s\n", "a second with 600 of them in the legion war", second,
                 kMaxOfSecond, second > kMaxOfSecond ? "  over the limit" : "");
    return ratio > kLimit || second > kMaxOfSecond;
}
