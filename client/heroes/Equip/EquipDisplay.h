#pragma once

#include <string>

class Equip;
class Node;

// Shows the washed attributes (洗炼) of equipment, and checks whether a piece can be washed.
namespace EquipWash {

// Returns a text if the lord's level, the piece's quality or its strengthening doesn't allow washing. Otherwise the
// text is empty.
std::string getRefusal(const Equip& equip);

// Shows a number of stars: the number in the child `star` and a coloured picture in the child `light`. The caller can
// pass other names.
void showStar(Node& parent, int star, const char* number = "star", const char* picture = "light");
// Shows the stars of a washed attribute like showStar(), and the attribute itself in the child `text`.
void showAttribute(Node& parent, int washId);

}  // namespace EquipWash
