#pragma once

#include "platform/Geometry.h"

// The screen for which the game is designed. Its height always fills the window; how much of the width is seen follows
// from the window's shape.
namespace AppCofing {
inline constexpr Size designSize{960, 540};   // what nodes and layouts count in
inline constexpr Size screenSize{1136, 640};  // of pictures that fill the screen
inline constexpr float widthScale = screenSize.width / designSize.width;
inline constexpr float heightScale = screenSize.height / designSize.height;
inline constexpr float minScale = std::min(widthScale, heightScale), maxScale = std::max(widthScale, heightScale);
}  // namespace AppCofing
