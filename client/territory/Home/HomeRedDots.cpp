#include <algorithm>

#include "Home/HomeUI.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"

namespace {

bool hasLitButton(const Node& group) {
    return std::ranges::any_of(group.getChildren(), [](const auto& child) {
        return child->isVisible() && (hasRedDot(*child) || hasLitButton(*child));
    });
}

// If the drawer at the bottom is closed and one of its buttons has a red dot, the switch of the drawer has one, too.
const RedDot drawerDot({
    .node = "sceneUI.close_bg",
    .events = {panel_switch_changed, red_dot_changed},
    .check =
        [] {
            const Node* button = findNode("sceneUI.panel_btns.friend");
            const Node* row = button ? button->getParent() : nullptr;
            return row && !row->getParent()->isVisible() && hasLitButton(*row);
        },
});

}  // namespace
