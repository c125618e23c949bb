#pragma once

#include <map>

// Bonuses by attribute id, as every source of them hands them to the heroes.
using AttributeMap = std::map<int, double>;
