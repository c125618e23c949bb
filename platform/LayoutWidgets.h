#pragma once

#include <optional>

#include "platform/Layout.h"
#include "platform/LayoutElement.h"

// Creates the node for an element of a layout. Returns nothing if there is no such element. `parent` already contains
// the elements before this one.
std::optional<LayoutWidget> makeLayoutWidget(LayoutElement& element, const Node& parent);
