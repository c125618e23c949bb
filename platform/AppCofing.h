#pragma once

#include "platform/Geometry.h"

// The screen for which the game is designed. Application::visibleSize() returns the visible area, which depends on the
// shape of the window.
namespace AppCofing {
inline constexpr Size designSize{960, 540};   // in the units of nodes and layouts
inline constexpr Size screenSize{1136, 640};  // size of pictures that fill the screen, in pixels
inline constexpr float widthScale = screenSize.width / designSize.width;
inline constexpr float heightScale = screenSize.height / designSize.height;
inline constexpr float minScale = std::min(widthScale, heightScale), maxScale = std::max(widthScale, heightScale);
}  // namespace AppCofing
