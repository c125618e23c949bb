#pragma once

#include <memory>
#include <optional>

#include "platform/LayoutElement.h"
#include "platform/Node.h"

// The node for an element of a layout, and how it is placed if the layout doesn't say it.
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

// Returns nothing if there is no such element. `parent` already contains the elements before this one.
std::optional<LayoutWidget> makeLayoutWidget(LayoutElement& element, const Node& parent);
// Does the same for the elements of LayoutLook.cpp: rows with texts, marks and backgrounds.
std::optional<LayoutWidget> makeLookWidget(LayoutElement& element);
