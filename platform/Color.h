#pragma once

#include <cstdint>

struct Color {
    uint8_t r = 255, g = 255, b = 255;
    friend bool operator==(Color, Color) = default;
};

inline constexpr Color kWhite{255, 255, 255};
inline constexpr Color kBlack{0, 0, 0};

// Converts a colour such as 0xF1E7D3: red, green and blue.
constexpr Color rgb(uint32_t hex) { return {uint8_t(hex >> 16), uint8_t(hex >> 8), uint8_t(hex)}; }
