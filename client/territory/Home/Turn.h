#pragma once

#include <vector>

#include "platform/Node.h"

// One of several places in a layout that are really the same: only the first whose children show something is there.
// It is the element Turn.
class Turn : public Node {
public:
    static void take(const std::vector<Turn*>& all);  // in their order

protected:
    void onChildChanged() override;

private:
    bool hasSomething() const;
    std::vector<Turn*> m_all;
};
