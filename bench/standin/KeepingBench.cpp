/*
 * Times saving for 100 online players, first in a world of 100 lords and then in one of 2,000, and
 * compares the medians. timesWith builds a world, runs the rounds, lets a week pass and cleans up.
 * Both runs use the same World instance, so each one empties it before opening the storage, and
 * closes the storage before deleting its folder.
 */
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <vector>

#include "Keeping.h"
#include "Server.h"
#include "Util/ServerDate.h"
#include "items/Items.h"
#include "platform/Files.h"

// What the server needs to save what 100 lords did since the last time, with 2,000 lords in its world as against those
// 100 alone, and to live through a week in which it was off. Everybody waits meanwhile.

namespace {

// Messages are dropped, so sending adds next to nothing to the measured times.
struct Nobody : Peer {
    void send(const google::protobuf::Message&) override {}
};

constexpr size_t kActive = 100;

double millisecondsOf(const std::function<void()>& work) {
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin).count();
}

struct Times {
    double save = 0, weekOff = 0;  // milliseconds
};
Times timesWith(size_t lords) {
    constexpr int kRounds = 21, kGoods = 1001;
    const std::string folder = std::filesystem::temp_directory_path() / ("keeping-bench-" + std::to_string(getpid()));
    Files::setWritablePath(folder);
    World& world = World::instance();
    world.accounts.clear();
    world.states = {};
    Keeping::open();
    std::vector<std::unique_ptr<Nobody>> players;
    for (size_t i = 0; i < lords; ++i) {
        auto role = std::make_shared<Role>();
        role->id = 200000 + static_cast<int64_t>(i);
        for (const auto& message : readBeginning(*role, "role")) role->info.MergeFrom(*message);
        world.accounts["lord" + std::to_string(i)] = {"lord" + std::to_string(i), "", {role}};
        Nobody guest;
        // Lords from index 100 on log in through a guest that is destroyed at the end of the pass.
        // With 2,000 lords, 1,900 stay in the world without a player in the list.
        Nobody& player = i < kActive ? *players.emplace_back(std::make_unique<Nobody>()) : guest;
        player.enter(role);
        RoleRule::runLogin(player);
    }
    // Without this save, the first timed round would also have to write what creating the lords
    // left behind.
    Keeping::save();
    std::vector<double> times;
    for (int round = 0; round < kRounds; ++round) {
        // The second and the gifts stay outside the measurement; they only give the save something
        // to write.
        WorldRule::runSecond();
        for (const auto& player : players) giveItems(*player, {{kGoods, 1}});
        times.push_back(millisecondsOf(Keeping::save));
    }
    // The players must be gone before the week passes, since the server is meant to have been off
    // with nobody playing.
    players.clear();
    world.pass(7 * kDaySeconds);
    const double weekOff = millisecondsOf([&world] { world.live(); });
    Keeping::close();
    std::filesystem::remove_all(folder);
    // Puts the 11th smallest of the 21 times at index 10, which is the median; the rest stays only
    // partly sorted.
    std::ranges::nth_element(times, times.begin() + kRounds / 2);
    return {times[kRounds / 2], weekOff};
}

}  // namespace

int main() {
    constexpr double kLimit = 1.5;
    std::FILE* const results = fdopen(dup(STDOUT_FILENO), "w");
    if (!results || !std::freopen("build/server-bench.log", "w", stdout)) return 2;
    const double few = timesWith(kActive).save;
    const auto [many, weekOff] = timesWith(2000);
    std::fprintf(results, "%-46s %6.2f  limit %.2f%s\n", "saving 100 lords, among 2,000 / by themselves", many / few,
                 kLimit, many / few > kLimit ? "  over the limit" : "");
    std::fprintf(results, "%-46s %6.1f ms\n", "  which takes", many);
    std::fprintf(results, "%-46s %6.1f s\n", "the first second after a week off, 2,000 lords", weekOff / 1000);
    // The limit itself still passes: 3 ms against 2 ms gives 1.5 and exit status 0.
    return many / few > kLimit;
}
