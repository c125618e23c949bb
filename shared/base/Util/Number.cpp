/*
 * Small functions for limiting, rounding, showing, drawing and packing numbers. The random ones
 * draw from randomBetween() in steps of one ten-thousandth, and the two for packing share kInOne
 * as the layout of a packed number.
 */
#include "Util/Number.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

int Number::toCount(int64_t said) { return static_cast<int>(std::clamp<int64_t>(said, 0, 1'000'000)); }
int64_t Number::toAmount(int64_t said) {
    constexpr int64_t kMax = 1'000'000'000'000'000;
    return std::clamp(said, -kMax, kMax);
}

// Halves go up, for negative numbers, too: 2.5 becomes 3, and -2.5 becomes -2.
int64_t Number::round(double value) { return static_cast<int64_t>(std::floor(value + 0.5000001)); }

int64_t Number::ceilOrFloor(double value, bool isCeil) {
    const double nearest = std::round(value);
    // Tiny calculation errors don't count: 3.0000000001 becomes 3 even with isCeil, while 3.01
    // becomes 4.
    if (std::abs(value - nearest) < 0.000001) return static_cast<int64_t>(nearest);
    return static_cast<int64_t>(isCeil ? std::ceil(value) : std::floor(value));
}

double Number::fmod(double x, double y) {
    const double rest = x - std::floor(x / y) * y;
    // Positive multiples of y give y instead of 0: fmod(24, 12) is 12. Negative numbers count back
    // from y: fmod(-1, 12) is 11.
    return rest == 0 && x > 0 ? y : rest;
}

double Number::lerpingconst(double from, double to, double step) {
    return std::abs(to - from) <= step ? to : from + std::copysign(step, to - from);
}

std::string Number::numberToWord(int number) {
    static constexpr const char* kWords[] = {"零", "一", "二", "三", "四", "五", "六", "七", "八", "九", "十"};
    if (number < 0 || number >= 100) return std::to_string(number);
    if (number <= 10) return kWords[number];
    // 10 to 19 have no leading 一: 15 is 十五, but 35 is 三十五.
    std::string word = number < 20 ? "十" : std::string(kWords[number / 10]) + "十";
    return number % 10 == 0 ? word : word + kWords[number % 10];
}

std::string Number::formatFloat(double value, int decimals) {
    std::string number = fmt::format("{:.{}f}", value, decimals);
    // Without this, 100 would lose its zeros below and become 1.
    if (number.find('.') == std::string::npos) return number;
    number.erase(number.find_last_not_of('0') + 1);
    if (number.back() == '.') number.pop_back();
    return number;
}

double Number::randomAtoB(double low, double high) { return low + randomBetween(1, 10000) * (high - low) * 0.0001; }
bool Number::isRandom(double ratio) {
    if (ratio >= 1 || ratio <= 0) return ratio >= 1;
    return ratio * 10000 >= randomBetween(1, 10000);
}

// This uses 30 bits, so a packed number is never negative.
static constexpr size_t kInOne = 15;  // how many values of two bits are stored in a number

std::vector<int> Number::packBitArray(const std::vector<int>& values) {
    std::vector<int> packed((values.size() + kInOne - 1) / kInOne);
    // Only the lowest two bits of a value are kept. [1, 2, 3] becomes 1 + 2 * 4 + 3 * 16 = 57.
    for (size_t i = 0; i < values.size(); ++i) packed[i / kInOne] |= (values[i] & 3) << (i % kInOne * 2);
    return packed;
}

std::vector<int> Number::unpackBitArray(const std::vector<int>& packed) {
    std::vector<int> values;
    for (int bits : packed) {
        size_t count = 0;
        do {
            // 57 gives 1 and leaves 14, which gives 2 and leaves 3, which gives 3 and leaves 0,
            // the end of the loop.
            values.push_back(bits & 3);
            bits >>= 2;
        } while (bits > 0 && ++count < kInOne);
    }
    return values;
}
