#pragma once

#include "platform/Color.h"

// The colours of the game. Layouts and labels use their names, for example color="gold", which Theme.cpp lists. Take
// the nearest of these colours, and write digits only where a player would see the difference.
namespace Palette {
inline constexpr Color ink = rgb(0x0E0B0A);  // for example shadows, outlines and hollows
inline constexpr Color lacquer0 = rgb(0x14100E), lacquer1 = rgb(0x1C1714), lacquer2 = rgb(0x261E19),
                       lacquer3 = rgb(0x302720),
                       lacquer4 = rgb(0x3E3128);  // lacquer, from dark to light
inline constexpr Color bronze0 = rgb(0x5E4A33), bronze1 = rgb(0x9A7C4E), bronze2 = rgb(0xD2B47C);
inline constexpr Color paper0 = rgb(0xF0E5CC), paper1 = rgb(0xDCCBA5), paper2 = rgb(0x7C6846), paperInk = rgb(0x2B211A);
inline constexpr Color cinnabar0 = rgb(0x561B13), cinnabar1 = rgb(0x842A1D), cinnabar2 = rgb(0xBC4029),
                       cinnabar3 = rgb(0xE0694C),
                       dot = rgb(0xCB3823);  // cinnabar; dot: for red dots
inline constexpr Color jade0 = rgb(0x235C4C), jade1 = rgb(0x34806A), jade2 = rgb(0x8CCBB4);
inline constexpr Color text1 = rgb(0xF1E7D3), text2 = rgb(0xC3B59D), text3 = rgb(0xA89A84), head = rgb(0xE6C68C),
                       gold = rgb(0xF4CE7A), good = rgb(0x9BE38A);
inline constexpr Color lit = rgb(0xFFF3DF);  // for text on strong colours, and for light edges
// For large words after a success, titles of activities, and values in title bars.
inline constexpr Color paleGold = rgb(0xF6E3B0);
}  // namespace Palette
