#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "platform/Random.h"

namespace Number {

// What a server says, in bounds within which later sums can't overflow: a level or a small count, and an amount of
// items, a power or a time. Models take such values over through these; ids stay as they are.
int toCount(int64_t said);       // 0 to a million
int64_t toAmount(int64_t said);  // up to 10^15 on both sides

// Halves go up, and so does what lies a hair below one: 2.4999998 is 2.5 to a designer's table.
int64_t round(double value);
// Up or down, but what is a whole number save for an error of calculation is that number.
int64_t ceilOrFloor(double value, bool isCeil);
// The rest of x / y has the sign of y; a positive multiple of y gives y, as positions in a round of y do.
double fmod(double x, double y);
// `from`, moved towards `to` by at most `step`.
double lerpingconst(double from, double to, double step);

// 15 -> 十五, 99 -> 九十九, 100 -> 100.
std::string numberToWord(int number);
// As many decimals, without zeros at the end: 2.50 -> 2.5.
std::string formatFloat(double value, int decimals);

// One of 10,000 evenly spaced values above `low` up to `high`.
double randomAtoB(double low, double high);
inline double randomFloat(double low, double high) { return randomAtoB(low, high); }
bool isRandom(double ratio);  // true with this chance, 0 to 1
// A value by its share of all weights.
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

// Values from 0 to 3, fifteen in a number, the first in its lowest bits. Zeros at the end of a number are lost.
std::vector<int> packBitArray(const std::vector<int>& values);
std::vector<int> unpackBitArray(const std::vector<int>& packed);

}  // namespace Number
