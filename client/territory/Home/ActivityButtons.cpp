#include "Home/ActivityButtons.h"

#include <algorithm>

#include "Home/MenuButton.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Layout.h"
#include "platform/Widgets.h"

static const bool isKnown = [] {
    Layout::addElement("ActivityButtons", [](LayoutElement&) { return std::make_shared<ActivityButtons>(); });
    return true;
}();

namespace {

constexpr size_t kDrawerColumns = 9;

MenuButton* menuButtonOf(const Node& node) {
    for (const auto& child : node.getChildren()) {
        if (auto* button = dynamic_cast<MenuButton*>(child.get())) return button;
    }
    return nullptr;
}

bool calls(const MenuButton* button) { return hasRedDot(*button->getParent()); }
// What calls goes first, then what ends first.
std::pair<bool, int64_t> orderOf(const MenuButton* button) { return {!calls(button), button->getLeftTime()}; }

void putAt(Node& button, size_t fromRight, float top) {
    button.setPlacement({.right = static_cast<float>(fromRight) * ActivityButtons::kStep, .top = top});
}

}  // namespace

ActivityButtons::ActivityButtons() : Flow(Kind::Grid), m_ground(std::make_shared<ThemeBox>(Look::Strip)) {
    m_ground->setVisible(false);
    m_ground->setTouch({.isScale = false});  // buildings below it are out of reach
    m_isPlacing = true;
    addChild(m_ground, -1);
    m_isPlacing = false;
}

void ActivityButtons::setNarrow(bool narrow) {
    m_isNarrow = narrow;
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
        return true;
    };
    m_listener = Application::instance().input().addListener(
        {.onEnded = end, .onBegan = begin, .onCancelled = end, .isSwallow = false}, -1);
}

void ActivityButtons::onExit() {
    Application::instance().input().removeListener(m_listener);
    m_fingers = 0;
    Flow::onExit();
}

void ActivityButtons::lift() {
    --m_fingers;
    if (m_isStale) refresh();
}

void ActivityButtons::refresh() {
    if (m_isPlacing) return;  // it hears of its own changes
    if (!isRunning()) return place();
    m_isStale = true;
    const auto placeIfFree = [this] {
        if (m_fingers == 0) place();
    };
    setTimer(0, placeIfFree, "place");
}

void ActivityButtons::place() {
    m_isPlacing = true;
    m_isStale = false;
    std::vector<MenuButton*> all;
    for (const auto& child : getChildren()) {
        MenuButton* button = menuButtonOf(*child);
        if (button && button->isOffered()) all.push_back(button);
    }
    constexpr size_t kBesideSaint = 3;
    std::vector<MenuButton*> first = all;
    std::ranges::stable_sort(first, {}, orderOf);
    first.resize(std::min(first.size(), kColumns + (m_isNarrow ? kBesideSaint : 0)));
    std::erase_if(all, [&](MenuButton* button) { return std::ranges::count(first, button) > 0; });
    m_shown = first.size();
    m_hidden = all.size();
    m_calls = static_cast<size_t>(std::ranges::count_if(all, calls));
    m_isOpen = m_isOpen && m_hidden > 0;

    const size_t line = std::min(first.size(), kColumns);
    for (size_t i = 0; i < first.size(); ++i) {
        first[i]->setFolded(false);
        putAt(first[i]->button(), (i < line ? line : first.size()) - 1 - i, i < line ? 0 : kLine);
    }
    constexpr float kMargin = 8, kStrips = 65, kButton = 46;
    const float top = kLine * (m_isNarrow ? 2 : 1) + kStrips;
    const size_t columns = std::min(all.size(), m_isNarrow ? kColumns : kDrawerColumns);
    for (size_t i = 0; i < all.size(); ++i) {
        all[i]->setFolded(!m_isOpen);
        putAt(all[i]->button(), columns - 1 - i % columns, top + kMargin + static_cast<float>(i / columns) * kLine);
    }
    m_ground->setVisible(m_isOpen);
    if (m_isOpen) {
        const size_t lines = (all.size() + columns - 1) / columns;
        m_ground->setContentSize({static_cast<float>(columns) * kStep - (kStep - kButton) + 2 * kMargin,
                                  static_cast<float>(lines) * kLine + 2 * kMargin});
        m_ground->setPlacement({.right = -kMargin, .top = top});
    }
    m_isPlacing = false;
    if (m_onPlaced) m_onPlaced();
}
