#pragma once

#include <vector>

#include "platform/Node.h"

// One of several nodes that share a place on the screen. Only the first one with visible children is shown. Layouts
// contain this class as the element Turn.
class Turn : public Node {
public:
    static void take(const std::vector<Turn*>& all);  // connects the nodes, the most important first

protected:
    void onChildChanged() override;

private:
    bool hasSomething() const;
    std::vector<Turn*> m_all;
};
