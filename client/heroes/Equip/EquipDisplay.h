#pragma once

#include "Equip/Equip.h"

class Node;

// How pieces of equipment show what they give.

// Names and values in the facts `property1` and so on; those that are left over go.
void showAttributeLines(Node& column, const Equip::Attributes& attributes);

namespace EquipWash {

// A star level in the children `star` (its number) and `light`, or in others of the caller's choice.
void showStar(Node& parent, int star, const char* number = "star", const char* picture = "light");
// The same with what the washed attribute gives, in the child `text`.
void showAttribute(Node& parent, int washId);

}  // namespace EquipWash
