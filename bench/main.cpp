/*
 * Runs a list of benchmarks against the opened game application and writes one line with a ratio
 * and its limit for each. Constructing a BenchRegistration adds a factory to the list, and main
 * calls the factories between opening and closing the application. A comparison either supplies
 * its own number through count or has its two sides timed by medianRatio.
 */
#include <unistd.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <vector>

#include "Bench.h"
#include "Main.h"
#include "platform/Application.h"

namespace {
// The list is created on first use, so a BenchRegistration constructed before main starts already
// finds it ready.
std::vector<std::function<Comparison()>>& benches() {
    static std::vector<std::function<Comparison()>> list;
    return list;
}

double secondsOf(const std::function<void()>& before, const std::function<void()>& work) {
    before();
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
}

// The first run of each side is thrown away. After that both sides run in every round, so a slow
// spell of the machine tends to affect both parts of a ratio. The result is the middle one of 41
// ratios, at index 20.
double medianRatio(const Comparison& comparison) {
    constexpr int kRounds = 41;
    const auto ours = [&] { return secondsOf(comparison.beforeOurs, comparison.ours); };
    const auto bare = [&] { return secondsOf(comparison.beforeBare, comparison.bare); };
    ours();
    bare();
    std::vector<double> ratios;
    for (int i = 0; i < kRounds; ++i) {
        const double first = ours();
        ratios.push_back(first / bare());
    }
    std::ranges::nth_element(ratios, ratios.begin() + kRounds / 2);
    return ratios[kRounds / 2];
}
}  // namespace

BenchRegistration::BenchRegistration(std::function<Comparison()> make) { benches().push_back(std::move(make)); }

int main() {
    // Sends the output of the game to a file, so that only the results appear in the terminal.
    std::FILE* const results = fdopen(dup(STDOUT_FILENO), "w");
    // The terminal's descriptor must be duplicated before this, because freopen points stdout at
    // the log.
    if (!results || !std::freopen("build/bench.log", "w", stdout)) return 2;
    Application& application = Application::instance();
    application.open({.width = 960, .height = 540, .window = false}, startClient, stopClient);
    bool isOver = false;
    for (const auto& make : benches()) {
        const Comparison comparison = make();
        const double ratio = comparison.count ? comparison.count() : medianRatio(comparison);
        const bool over = ratio > comparison.limit;
        std::fprintf(results, "%-46s %6.2f  limit %.2f%s\n", comparison.name.c_str(), ratio, comparison.limit,
                     over ? "  over the limit" : "");
        std::fflush(results);
        isOver = isOver || over;
    }
    application.close();
    // As an exit status, true becomes 1; 2 is kept for output that could not be set up.
    return isOver;
}
