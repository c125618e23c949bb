#pragma once

#include "platform/Node.h"

// True if `node` is `ancestor` or one of the nodes inside it.
inline bool isInside(const Node& node, const Node& ancestor) {
    const Node* at = &node;
    while (at && at != &ancestor) at = at->getParent();
    return at != nullptr;
}
