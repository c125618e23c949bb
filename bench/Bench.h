#pragma once

#include <functional>
#include <string>

// A benchmark compares two functions. `ours` does some work with the game. `bare` does the same work in the simplest
// way or on less data, or only waits for a fixed time. Both run alternately, so that changes in the machine's speed
// matter less. The result is the median of ours / bare, which must not exceed `limit`.
struct Comparison {
    std::string name;
    double limit;
    std::function<void()> ours, bare;
    std::function<void()> beforeOurs = [] {}, beforeBare = [] {};  // run before each round, but not measured
    std::function<double()> count;  // returns the result directly; `ours` and `bare` aren't used then
};

struct BenchRegistration {
    // The function runs when the benchmark begins, not at program start.
    explicit BenchRegistration(std::function<Comparison()> make);
};

#define BENCH(name)                                        \
    static Comparison name();                              \
    static const BenchRegistration registered##name(name); \
    static Comparison name()
