/*
 * Divides buttons between a line and a drawer below it, and positions both. Changed children lead
 * to refresh(), which on a running node waits for a timer and for lifted fingers, while
 * setOthers() and setOpen() call place() directly. place() collects the candidates, lets
 * fillLine() choose the line and puts the rest into the drawer. m_isPlacing stops its own changes
 * from leading back into refresh(), and m_isFixed holds the order of the line from the first touch
 * until onExit().
 */
#include "Home/ActivityButtons.h"

#include <algorithm>

#include "Home/MenuButton.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"

static const Layout::NewElement activityButtonsElement("ActivityButtons", [](LayoutElement&) {
    return std::make_shared<ActivityButtons>();
});

namespace {

constexpr size_t kDrawerColumns = 9;

MenuButton* menuButtonOf(const Node& node) {
    for (const auto& child : node.getChildren()) {
        if (auto* button = dynamic_cast<MenuButton*>(child.get())) return button;
    }
    return nullptr;
}

bool calls(const Node* node) { return hasRedDot(*node); }
// Buttons without a remaining time come first, then those with a red dot, then those whose activity ends first.
std::pair<bool, int64_t> orderOf(const Node* node) {
    const MenuButton* button = menuButtonOf(*node);
    const int64_t left = button ? button->getLeftTime() : MenuButton::kStays;
    // False sorts before true, so a button with a red dot and 500 left, {false, 500}, precedes one
    // without a dot and 100 left, {true, 100}.
    return {!calls(node) && left > 0, left};
}

void fold(Node& node, bool folded) {
    if (MenuButton* button = menuButtonOf(node)) return button->setFolded(folded);
    node.setVisible(!folded);
}

}  // namespace

ActivityButtons::ActivityButtons() : Flow(Kind::Grid), m_ground(std::make_shared<ThemeBox>(Look::Strip)) {
    m_ground->setVisible(false);
    m_ground->setTouch({.isScale = false});  // blocks taps on the buildings below
    // Keeps onChildChanged() from rearranging anything while the constructor adds the background.
    m_isPlacing = true;
    // A second layer, so that the names of buildings don't shine through.
    m_ground->add(std::make_shared<ThemeBox>(Look::Strip)).setPlacement({0, 0, 0, 0, {}});
    addChild(m_ground, -1);
    m_isPlacing = false;
}

void ActivityButtons::setOthers(std::vector<Node*> first, std::vector<Node*> last) {
    m_first = std::move(first);
    m_last = std::move(last);
    place();
}

void ActivityButtons::setOpen(bool open) {
    m_isOpen = open;
    place();
}

void ActivityButtons::onEnter() {
    Flow::onEnter();
    const auto end = [this](const Touch&) { lift(); };
    const auto begin = [this](const Touch&) {
        ++m_fingers;
        m_isFixed = true;
        return true;
    };
    // Touches aren't swallowed, so they still reach the buttons. A cancelled touch counts down
    // like an ended one; otherwise m_fingers would stay above 0 and block every later refresh.
    m_listener = Application::instance().input().addListener(
        {.onEnded = end, .onBegan = begin, .onCancelled = end, .isSwallow = false}, -1);
}

void ActivityButtons::onExit() {
    Application::instance().input().removeListener(m_listener);
    // A finger may still be down now, and its end won't be reported after the listener is removed.
    m_fingers = 0;
    m_isFixed = false;
    Flow::onExit();
}

void ActivityButtons::lift() {
    --m_fingers;
    if (m_isStale) refresh();
}

void ActivityButtons::refresh() {
    if (m_isPlacing) return;  // ignores the changes that place() makes
    if (!isRunning()) return place();
    m_isStale = true;
    const auto placeIfFree = [this] {
        // Fingers are counted when the timer fires. If one is down, m_isStale stays set and lift()
        // calls refresh() again.
        if (m_fingers == 0) place();
    };
    setTimer(0, placeIfFree, "place");
}

// Chooses the buttons in the line. After the first tap, only removes those that aren't offered any more, and adds new
// ones at the left end.
void ActivityButtons::fillLine(std::vector<Node*> buttons) {
    std::ranges::stable_sort(buttons, {}, orderOf);
    // Before the first touch this empties the line, so it is rebuilt in sorted order.
    std::erase_if(m_line, [&](Node* button) { return !m_isFixed || std::ranges::count(buttons, button) == 0; });
    for (Node* button : buttons) {
        if (m_line.size() < kColumns && std::ranges::count(m_line, button) == 0)
            m_line.insert(m_isFixed ? m_line.begin() : m_line.end(), button);
    }
}

void ActivityButtons::place() {
    m_isPlacing = true;
    m_isStale = false;
    std::vector<Node*> offered;
    for (const auto& child : getChildren()) {
        const MenuButton* button = menuButtonOf(*child);
        if (button && button->isOffered()) offered.push_back(child.get());
    }
    std::vector<Node*> all = m_first;
    for (const auto* group : {&offered, &m_last}) all.insert(all.end(), group->begin(), group->end());
    // Appended only after `all` has been filled, since `all` already contains m_first. Buttons of
    // m_last are never candidates for the line.
    offered.insert(offered.end(), m_first.begin(), m_first.end());
    fillLine(offered);
    std::erase_if(all, [&](Node* button) { return std::ranges::count(m_line, button) > 0; });
    m_hidden = all.size();
    m_calls = static_cast<size_t>(std::ranges::count_if(all, calls));
    // An emptied drawer closes and stays closed when buttons return to it.
    m_isOpen = m_isOpen && m_hidden > 0;

    for (size_t i = 0; i < m_line.size(); ++i) {
        fold(*m_line[i], false);
        m_line[i]->setPlacement({.right = static_cast<float>(m_line.size() - 1 - i) * kStep, .top = 0});
    }
    constexpr float kTop = 70, kMargin = 9, kButton = 46;
    const size_t columns = std::min(all.size(), m_last.empty() ? kDrawerColumns : kColumns);
    for (size_t i = 0; i < all.size(); ++i) {
        fold(*all[i], !m_isOpen);
        // Smaller buttons are centred in their cells.
        const float inset = (kButton - all[i]->getContentSize().width) / 2;
        // With 12 buttons in 9 columns, index 9 starts the second line. At a width of 40 its inset
        // is 3, so right is 8 * 62 + 3 = 499 and top is 70 + 9 + 70 + 3 = 152.
        all[i]->setPlacement({.right = static_cast<float>(columns - 1 - i % columns) * kStep + inset,
                              .top = kTop + kMargin + static_cast<float>(i / columns) * kLine + inset});
    }
    m_ground->setVisible(m_isOpen);
    if (m_isOpen) {
        // Rounds up, so 12 buttons in 9 columns need 2 lines.
        const size_t lines = (all.size() + columns - 1) / columns;
        m_ground->setContentSize({static_cast<float>(columns) * kStep - (kStep - kButton) + 2 * kMargin,
                                  static_cast<float>(lines) * kLine + kMargin});
        m_ground->setPlacement({.right = -kMargin, .top = kTop});
    }
    m_isPlacing = false;
    // Called after m_isPlacing is reset, so a refresh() from the handler isn't ignored.
    if (m_onPlaced) m_onPlaced();
}
