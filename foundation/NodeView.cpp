#include "NodeView.h"

#include <utility>

#include "platform/Layout.h"

void NodeView::init() {
    View::init();
    if (!fileName.empty()) Layout::loadInto(*this, fileName);
    initData();
}

void NodeView::onEnter() {
    if (!std::exchange(m_isBuilt, true)) initNode();
    refreshNode();
    initTouchEvent();
}
