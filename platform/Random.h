#pragma once

#include <iterator>
#include <random>
#include <stdexcept>

// The one source of chance of this process.
inline std::mt19937& randomSource() {
    static std::mt19937 source{std::random_device{}()};
    return source;
}

// A whole number from `low` to `high`, both included.
template <class Number>
Number randomBetween(Number low, Number high) {
    return std::uniform_int_distribution<Number>(low, high)(randomSource());
}

template <class List>
const auto& randomOf(const List& list) {
    if (std::empty(list)) throw std::out_of_range("there is nothing to draw from");
    return list[randomBetween<size_t>(0, std::size(list) - 1)];
}
