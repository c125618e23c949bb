#pragma once

#include <string>

class Equip;
class Node;

// What can be washed, and how washed attributes are shown.
namespace EquipWash {

// Why a piece can't be washed; empty: it can.
std::string getRefusal(const Equip& equip);

// A star level in the children `star` (its number) and `light`, or in others of the caller's choice.
void showStar(Node& parent, int star, const char* number = "star", const char* picture = "light");
// The same with what the washed attribute gives, in the child `text`.
void showAttribute(Node& parent, int washId);

}  // namespace EquipWash
