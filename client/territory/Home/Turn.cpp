/*
 * Lets nodes share one place: when the children of one change, the whole group is checked in
 * order, and those after the first node with content are hidden.
 */
#include "Home/Turn.h"

#include <algorithm>

#include "platform/Layout.h"

static const Layout::NewElement turnElement("Turn", [](LayoutElement&) { return std::make_shared<Turn>(); });

void Turn::take(const std::vector<Turn*>& all) {
    for (Turn* turn : all) turn->m_all = all;
    if (!all.empty()) all.front()->onChildChanged();
}

bool Turn::hasSomething() const {
    return std::ranges::any_of(
        getChildren(), [](const auto& child) { return child->isVisible() && child->getContentSize().height > 0; });
}

void Turn::onChildChanged() {
    bool isTaken = false;
    // If no node has content, isTaken stays false and all of them remain visible.
    for (Turn* turn : m_all) {
        turn->setVisible(!isTaken);
        isTaken = isTaken || turn->hasSomething();
    }
}
