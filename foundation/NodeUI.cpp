#include "NodeUI.h"

#include "platform/Layout.h"

void NodeUI::init() {
    View::init();
    if (!fileName.empty()) Layout::loadInto(*this, fileName);
    initNode();
}

void NodeUI::onEnter() { initListener(); }
