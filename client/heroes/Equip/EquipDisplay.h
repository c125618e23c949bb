#pragma once

#include <string>

class Equip;
class Node;

// Shows the washed attributes (洗炼) of equipment, and checks whether a piece can be washed.
namespace EquipWash {

// Returns why a piece can't be washed, or an empty text.
std::string getRefusal(const Equip& equip);

// Shows a number of stars: the number in the child `star` and a coloured picture in the child `light`. The caller can
// pass other names.
void showStar(Node& parent, int star, const char* number = "star", const char* picture = "light");
// Does the same for a washed attribute, and shows the attribute in the child `text`.
void showAttribute(Node& parent, int washId);

}  // namespace EquipWash
