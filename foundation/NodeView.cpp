#include "NodeView.h"

#include "platform/Layout.h"

void NodeView::init() {
    View::init();
    if (!fileName.empty()) Layout::loadInto(*this, fileName);
    initNode();
}
