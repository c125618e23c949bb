#pragma once

#include "platform/Color.h"

// The theme's colours, for the code that draws it.
namespace Palette {
inline constexpr Color ink = rgb(0x0E0B0A);  // shadow, outline, mask, wells
inline constexpr Color lac0 = rgb(0x14100E), lac1 = rgb(0x1C1714), lac2 = rgb(0x261E19), lac3 = rgb(0x302720),
                       lac4 = rgb(0x3E3128);                                              // lacquer, deep to raised
inline constexpr Color bro0 = rgb(0x5E4A33), bro1 = rgb(0x9A7C4E), bro2 = rgb(0xD2B47C);  // bronze
inline constexpr Color pap0 = rgb(0xF0E5CC), pap1 = rgb(0xDCCBA5), pap2 = rgb(0x7C6846), papInk = rgb(0x2B211A);
inline constexpr Color cin0 = rgb(0x561B13), cin1 = rgb(0x842A1D), cin2 = rgb(0xBC4029), cin3 = rgb(0xE0694C),
                       dot = rgb(0xCB3823);  // cinnabar
inline constexpr Color jad0 = rgb(0x235C4C), jad1 = rgb(0x34806A), jad2 = rgb(0x8CCBB4);
inline constexpr Color text = rgb(0xF1E7D3), text2 = rgb(0xC3B59D), text3 = rgb(0xA89A84), lit = rgb(0xFFF3DF),
                       head = rgb(0xE6C68C), gold = rgb(0xF4CE7A), good = rgb(0x9BE38A);
}  // namespace Palette
