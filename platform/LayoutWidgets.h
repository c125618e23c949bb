#pragma once

#include <memory>
#include <optional>

#include "platform/LayoutElement.h"
#include "platform/Node.h"

// What an element stands for, and how it lies where the file doesn't say.
struct LayoutWidget {
    std::shared_ptr<Node> node;
    const char* name = "";
    bool fillsWidth = false, fillsHeight = false;  // as large as its parent, or as what its edges leave
    bool ownWidth = false, ownHeight = false;      // as large as its content, and growing with it
    std::optional<float> left, right, top, bottom;
    bool isPainted = false;  // the point that it stands on lies where the file says, and it has its scale already
    int order = 0;           // 1: drawn over its neighbours, wherever it stands in the file
};

// Nothing for an unknown element. `parent` has the elements before this one.
std::optional<LayoutWidget> makeLayoutWidget(LayoutElement& element, const Node& parent);
// Those that are finished parts of a screen: rows that state something, marks, grounds.
std::optional<LayoutWidget> makeLookWidget(LayoutElement& element);
