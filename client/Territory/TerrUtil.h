#pragma once

#include <string>
#include <string_view>

#include "Territory/TerrTypes.h"

class Node;
class Sprite;

namespace TerrUtil {
// Writes a line of what something takes, called condition1, condition2 ...; what is missing stands out.
void colorCondText(Node& panel, int line, bool isMet, const std::string& label, const std::string& value);
void hideCondText(Node& panel);
void setItemIcon(Sprite& icon, int itemId);
// What the theme draws for a building without a picture.
std::string_view lookOf(TerrBuildType type);
}  // namespace TerrUtil
