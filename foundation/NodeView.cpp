#include "NodeView.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "platform/Layout.h"

void NodeView::init() {
    View::init();
    if (!fileName.empty()) Layout::loadInto(*this, fileName);
    initData();
}

void NodeView::onEnter() {
    for (const auto& child : std::exchange(m_made, {})) {
        if (child->getParent() == this) child->removeFromParent();
    }
    const auto before = getChildren();
    initNode();
    std::ranges::copy_if(getChildren(), std::back_inserter(m_made),
                         [&](const auto& child) { return std::ranges::find(before, child) == before.end(); });
    initTouchEvent();
}
