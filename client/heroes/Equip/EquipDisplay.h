#pragma once

class Node;

// How washed attributes are shown.
namespace EquipWash {

// A star level in the children `star` (its number) and `light`, or in others of the caller's choice.
void showStar(Node& parent, int star, const char* number = "star", const char* picture = "light");
// The same with what the washed attribute gives, in the child `text`.
void showAttribute(Node& parent, int washId);

}  // namespace EquipWash
