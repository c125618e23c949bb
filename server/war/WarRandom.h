#pragma once

#include <random>

#include "Fields.h"

// Random numbers that continue at the same place after a restart of the server.
struct WarRandom {
    using result_type = std::minstd_rand::result_type;
    result_type last = 7;
    static constexpr result_type min() { return std::minstd_rand::min(); }
    static constexpr result_type max() { return std::minstd_rand::max(); }
    result_type operator()() { return last = std::minstd_rand(last)(); }
    FIELDS(last);
};
