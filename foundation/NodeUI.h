#pragma once

#include "TabView.h"

// Base class of larger views in scenes and dialogs, such as tab pages. If `fileName` is set, the view shows this
// layout, and finds its nodes by name from initNode() on.
class NodeUI : public TabView {
public:
    void init() override;
    void onEnter() override;

    std::string fileName;

protected:
    // Called once, when the view is created. It has no parent yet.
    virtual void initNode() {}
    // Called each time the view is added to the screen. Register listeners here, because they are removed when the view
    // leaves the screen.
    virtual void initListener() {}
};
