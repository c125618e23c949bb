#pragma once

#include <memory>
#include <optional>

#include "platform/LayoutElement.h"
#include "platform/Node.h"

// The node for an element of a layout, with its usual name, size and place.
struct LayoutWidget {
    std::shared_ptr<Node> node;
    const char* name = "";
    bool fillsWidth = false, fillsHeight = false;  // as large as the parent, or as the space between the given edges
    bool ownWidth = false, ownHeight = false;      // as large as the content, also when that changes
    std::optional<float> left, right, top, bottom;
    // True for an Art: `left`, `top` and so on are the distances of its origin, and the picture already has its scale.
    bool isPainted = false;
    int order = 0;  // 1: drawn above its neighbours, wherever it is in the file
};

// Creates the node for an element of a layout. Returns nothing if there is no such element. `parent` already contains
// the elements before this one.
std::optional<LayoutWidget> makeLayoutWidget(LayoutElement& element, const Node& parent);
// Creates the node for an element of LayoutLook.cpp, such as a row with texts, a mark or a background.
// makeLayoutWidget() calls this.
std::optional<LayoutWidget> makeLookWidget(LayoutElement& element);
