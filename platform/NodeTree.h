#pragma once

#include "platform/Node.h"

// Whether a node is another one or lies somewhere in it.
inline bool isInside(const Node& node, const Node& ancestor) {
    const Node* at = &node;
    while (at && at != &ancestor) at = at->getParent();
    return at != nullptr;
}
