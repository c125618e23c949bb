#pragma once

#include "Base/Singleton.h"

// The red dots over the tree of nodes.
class RedDotManager : public Singleton<RedDotManager> {
public:
    void initRedDots() {}
};
