#pragma once

#include <string>

class Node;
class Sprite;
class TerrBuild;

namespace TerrUtil {
// Writes a line of what something takes, called condition1, condition2 ...; what is missing stands out.
void colorCondText(Node& panel, int line, bool isMet, const std::string& label, const std::string& value);
void hideCondText(Node& panel);
void setBuildingImage(Sprite& image, const TerrBuild& build);
}  // namespace TerrUtil
