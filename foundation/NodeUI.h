#pragma once

#include "TabView.h"

// Base of the richer views inside scenes and dialogs: tab pages, overlays, sub-panels. With a `fileName` the view is
// the root of that layout, whose children it finds by name from initData() on.
class NodeUI : public TabView {
public:
    void init() override;
    void onEnter() override;

    std::string fileName;

protected:
    // Once, when the view is made.
    virtual void initData() {}
    virtual void initNode() {}
    // On every entry into the screen; listeners end when it leaves.
    virtual void initListener() {}
    virtual void initTouchEvent() {}
};
