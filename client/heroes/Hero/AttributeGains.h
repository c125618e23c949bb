#pragma once

#include "Hero/AttributeMap.h"

class Node;

// A list with a row for each attribute: what it is, what it will be and what that adds, in whole numbers. Without
// `next`, at the highest level, it says only what is. Gives how many rows there are.
int showAttributeGains(Node& scrollView, const AttributeMap& now, const AttributeMap* next);
