#pragma once

#include <iterator>
#include <random>
#include <stdexcept>

// The common random number generator. Simulated battles, the development server and tests set its seed.
inline std::mt19937& randomSource() {
    static std::mt19937 source{std::random_device{}()};
    return source;
}

// Returns a random number from `low` to `high`, both included. Throws an exception if there is none.
template <class Number>
Number randomBetween(Number low, Number high) {
    if (high < low) throw std::out_of_range("there is nothing to draw from");
    return std::uniform_int_distribution<Number>(low, high)(randomSource());
}

template <class List>
const auto& randomOf(const List& list) {
    if (std::empty(list)) throw std::out_of_range("there is nothing to draw from");
    return list[randomBetween<size_t>(0, std::size(list) - 1)];
}
