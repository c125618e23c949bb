#pragma once

#include "View.h"

// Base of light views and of the cells of lists. With a `fileName` the view is the root of that layout, whose children
// it finds by name from initData() on.
class NodeView : public View {
public:
    void init() override;
    void onEnter() override;

    std::string fileName;

protected:
    // Once, when the view is made.
    virtual void initData() {}
    // On every entry into the screen. What initNode() had added to the view is gone before it runs again.
    virtual void initNode() {}
    virtual void initTouchEvent() {}

private:
    std::vector<std::shared_ptr<Node>> m_made;  // by initNode()
};
