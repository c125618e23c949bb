#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "platform/Random.h"

namespace Number {

// These functions limit numbers, for example from the server, so that later sums can't overflow: toCount() for small
// numbers such as levels, toAmount() for large ones such as fight power.
int toCount(int64_t said);       // 0 to a million
int64_t toAmount(int64_t said);  // up to 10^15, positive or negative

// Rounds to a whole number, and halves up: 2.5 becomes 3, and so does 2.49999999.
int64_t round(double value);
// Rounds up or down. If a number differs from a whole number only by a calculation error, returns this whole number.
int64_t ceilOrFloor(double value, bool isCeil);
// Returns the remainder of x / y, with the sign of y. For a positive multiple of y, returns y instead of 0. This is
// useful for positions in a circle, which count from 1 to y.
double fmod(double x, double y);
// Returns `from`, moved towards `to` by at most `step`.
double lerpingconst(double from, double to, double step);

// Returns a Chinese numeral up to 99: 15 -> 十五, 99 -> 九十九, 100 -> 100.
std::string numberToWord(int number);
// Rounds to this number of decimals, and removes zeros at the end: 2.50 -> 2.5.
std::string formatFloat(double value, int decimals);

// Returns one of 10,000 evenly distributed values. The lowest one is just above `low`, the highest one is `high`.
double randomAtoB(double low, double high);
inline double randomFloat(double low, double high) { return randomAtoB(low, high); }
bool isRandom(double ratio);  // true with this probability, from 0 to 1
// Returns a random value. The numbers are the weights of the values.
template <class Value>
const Value& weightRandom(const std::vector<std::pair<Value, int>>& list) {
    int sum = 0;
    for (const auto& [value, weight] : list) sum += weight;
    int drawn = randomBetween(1, sum);
    for (const auto& [value, weight] : list) {
        if (drawn <= weight) return value;
        drawn -= weight;
    }
    return list.back().first;
}

// Stores values from 0 to 3, fifteen in each number, the first one in the lowest bits. Unpacking can lose zeros at the
// end of a number.
std::vector<int> packBitArray(const std::vector<int>& values);
std::vector<int> unpackBitArray(const std::vector<int>& packed);

}  // namespace Number
