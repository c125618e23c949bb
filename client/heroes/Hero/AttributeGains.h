#pragma once

#include "shared/heroes/AttributeMap.h"

class Node;

// Fills a list with a row for each attribute: the current value, the next value and the increase, all in whole numbers.
// If `next` is null, the rows show only the current value. Returns the number of rows.
int showAttributeGains(Node& scrollView, const AttributeMap& now, const AttributeMap* next);
