#pragma once

#include <functional>
#include <string>

// A measurement is a ratio: our way against the bare library doing the same work, taken in turns in one run, so
// that the machine's mood cancels out. Each round's `ours` and `bare` are timed; the median ratio counts.
struct Comparison {
    std::string name;
    double limit;
    std::function<void()> ours, bare;
    std::function<void()> beforeOurs = [] {}, beforeBare = [] {};  // what each round needs first; not measured
    std::function<double()> count;                                 // counts a ratio in place of measuring it
};

struct BenchRegistration {
    // Made when the benchmark runs, not at program start.
    explicit BenchRegistration(std::function<Comparison()> make);
};

#define BENCH(name)                                        \
    static Comparison name();                              \
    static const BenchRegistration registered##name(name); \
    static Comparison name()
