#pragma once

#include "View.h"

// Base class of small views, such as the rows of lists. If `fileName` is set, the view shows this layout, and finds its
// nodes by name from initData() on.
class NodeView : public View {
public:
    void init() override;
    void onEnter() override;

    std::string fileName;

protected:
    // Called once, when the view is created.
    virtual void initData() {}
    // Called once, when the view is first added to the screen. Prepares the nodes.
    virtual void initNode() {}
    // Called each time the view is added to the screen, after initNode(). Shows the current data, because the view
    // receives no events while it isn't on the screen.
    virtual void refreshNode() {}
    virtual void initTouchEvent() {}

private:
    bool m_isBuilt = false;
};
