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
    // Once, when it first enters the screen: what the view is made of.
    virtual void initNode() {}
    // On every entry into the screen, after initNode(): what it shows now. While it was away it heard of nothing.
    virtual void refreshNode() {}
    virtual void initTouchEvent() {}

private:
    bool m_isBuilt = false;
};
