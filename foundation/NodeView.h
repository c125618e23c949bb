#pragma once

#include "View.h"

// Base class of small views, such as the rows of lists. If `fileName` is set, the view shows this layout, and finds its
// nodes by name from initNode() on.
class NodeView : public View {
public:
    void init() override;
    void onEnter() override { refreshNode(); }

    std::string fileName;

protected:
    // Called once, when the view is created. It has no parent yet, and setModel() hasn't been called.
    virtual void initNode() {}
    // Called each time the view is added to the screen. Shows the current data, because the view receives no events
    // while it isn't on the screen.
    virtual void refreshNode() {}
};
