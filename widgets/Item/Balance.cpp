/*
 * Shows what the player owns of an item and whether it covers a price, and keeps the look of the
 * paying buttons in step. The three widgets share one item in their base class. Entering the
 * scene, show() and a change of the player's possessions all lead to the virtual refresh(), which
 * derives the display from that item. It uses the parts that init() creates, so init() must come
 * first. The colour of a count follows isEnough(), but buttons follow isPayable(), and the two
 * differ for diamonds.
 */
#include "Item/Balance.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <sstream>

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemUtil.h"
#include "Item/Owned.h"
#include "Scene.h"
#include "Util/Number.h"
#include "platform/Flow.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

namespace {

template <class T>
std::shared_ptr<Node> makeElement(LayoutElement& e) {
    return create<T>(RewardItem(e.integerSample("id"), e.integerSample("count")));
}
std::shared_ptr<Node> makeCost(LayoutElement& e) {
    // The names are split at white space: "train trainMany" gives two buttons, and an empty text
    // gives none.
    std::istringstream names(e.text("pays"));
    const std::istream_iterator<std::string> first(names), end;
    return create<Cost>(RewardItem(e.integerSample("id"), e.integerSample("count")), std::vector(first, end));
}
const Layout::NewElement balanceElements[] = {
    {"Purse", [](LayoutElement& e) { return create<Purse>(e.integer("id", 0)); }, true},
    {"Cost", makeCost, true},
    {"Price", makeElement<Price>, true}};

std::shared_ptr<Label> number(float size, const char* color = "A0") {
    return std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = size, .color = color});
}

}  // namespace

void BalanceView::onEnter() {
    View::onEnter();
    listen(owned_changed, [this] { refresh(); });
    // Catches up with changes from before the view began to listen. For a Cost, this is also the
    // time to reach its buttons, because it had no parent yet when init() refreshed it.
    refresh();
}

void BalanceView::show(const RewardItem& item) {
    m_item = item;
    refresh();
}

// An id of 0 or less means that there is no item, which counts as enough.
bool BalanceView::isEnough() const { return m_item.id <= 0 || Owned::count(m_item.id) >= m_item.count; }

bool isPayable(const RewardItem& price) {
    return price.id == ItemId::kDiamond || Owned::count(price.id) >= price.count;
}

// ---------------------------------------------------------------- Purse

void Purse::init() {
    View::init();
    setAnchorPoint({0.5f, 0.5f});
    add(std::make_shared<ThemeBox>(Look::CurrencyBox)).setPlacement({.left = 8, .right = 0, .top = 0, .bottom = 0});
    m_icon = std::make_shared<Sprite>();
    m_count = number(17);
    m_plus = std::make_shared<ThemeBox>(Look::Disc, Size{21, 21});
    m_count->setName("count");
    m_count->setAnchorPoint({1, 0.5f});
    auto& sign = m_plus->add(std::make_shared<ThemeBox>(Look::PlusSign, Size{10, 10}));
    sign.setPosition(10.5f, 10.5f);
    for (const std::shared_ptr<Node>& part : {std::shared_ptr<Node>(m_icon), std::shared_ptr<Node>(m_count), m_plus})
        addChild(part);
    refresh();
}

std::string Purse::textOf(int64_t count) {
    // 9,999,999 is still written in full; 10,000,000 is the first count that is shortened.
    constexpr int64_t kShortFrom = 10'000'000;
    return count < kShortFrom ? std::to_string(count) : ItemUtil::formatItemCount(count);
}

void Purse::refresh() {
    constexpr float kHeight = 30, kIcon = 30, kMin = 92;
    const bool canBuy = m_item.id == ItemId::kGold || m_item.id == ItemId::kDiamond;
    m_icon->setFixedSize({kIcon, kIcon});
    showItemIcon(*m_icon, m_item.id);
    m_count->setString(textOf(Owned::count(m_item.id)));
    const float afterCount = canBuy ? 32 : 14;
    // The text must be set before its width is read here. A count 40 wide needs 30 + 10 + 40 + 32
    // = 112 with a plus sign. Without one it needs 94, and shorter texts stop at the minimum of
    // 92.
    const float width = std::max(kMin, kIcon + 10 + m_count->getContentSize().width + afterCount);
    setContentSize({width, kHeight});
    m_icon->setPosition(kIcon / 2, kHeight / 2);
    m_count->setPosition(width - afterCount, kHeight / 2);
    m_plus->setPosition(width - 15, kHeight / 2);
    m_plus->setVisible(canBuy);
    // The handlers here and below hold a copy of the id. That is enough because show() calls
    // refresh(), which sets the handler again for the new item.
    if (!canBuy) return explainItem(*this, [id = m_item.id] { return id; });
    onTap([id = m_item.id] {
        if (id == ItemId::kDiamond)
            g_scene->openDialog("System.RechargeMainUI");
        else
            Owned::exchangeGold();
    });
}

// ---------------------------------------------------------------- Cost and Price

void Cost::init() {
    constexpr float kCell = 52;
    View::init();
    setAnchorPoint({0.5f, 0.5f});
    m_cell = create<ItemNode>();
    m_cell->setCellSize(kCell);
    m_cell->setPosition(kCell / 2, kCell / 2);
    m_name = std::make_shared<Label>("", Label::Style{.size = 16});
    m_owned = number(18);
    m_needed = number(17);
    m_owned->setName("owned");
    addChild(m_cell);
    for (const auto& text : {m_name, m_owned, m_needed}) {
        text->setAnchorPoint({0, 0.5f});
        addChild(text);
    }
    refresh();
}

// Returns true if isPayable() is false for one of the visible costs in `panel` that belong to the button.
bool Cost::isLacking(const Node& panel, const std::string& button) const {
    // Searches the tree below `panel` and stops at the first lacking cost. A Cost is judged by
    // itself and its children are not searched; other nodes are searched recursively.
    return std::ranges::any_of(panel.getChildren(), [&](const std::shared_ptr<Node>& child) {
        // A hidden node is skipped with all its contents, so costs in a hidden section don't make
        // the button grey.
        if (!child->isVisible()) return false;
        const auto* cost = dynamic_cast<const Cost*>(child.get());
        return cost ? std::ranges::count(cost->m_buttons, button) > 0 && !isPayable(cost->getItem())
                    : isLacking(*child, button);
    });
}

void Cost::refreshButtons() const {
    for (const std::string& name : m_buttons) {
        // Climbs to the nearest ancestor in which the button can be found. Costs that share a
        // button should have this ancestor in common, because isLacking() looks only below it.
        // Without such an ancestor, nothing happens.
        const Node* panel = getParent();
        while (panel && !panel->find(name)) panel = panel->getParent();
        if (panel) panel->need<Button>(name).setPayable(!isLacking(*panel, name));
    }
}

void Cost::refresh() {
    // Comes before the early return, so that the buttons are also updated when the cost no longer
    // has an item.
    refreshButtons();
    constexpr float kHeight = 52, kText = 64;
    for (const auto& part : getChildren()) part->setVisible(m_item.id > 0);
    if (m_item.id <= 0) return setContentSize({kText, kHeight});  // there is no item to show
    m_cell->initItem(m_item.id);
    m_name->setString(m_cell->getItemName());
    m_name->setColorId("Q" + std::to_string(m_cell->getQuality()));
    m_owned->setString(ItemUtil::formatItemCount(m_cell->getItemCount()));
    m_owned->setColorId(isEnough() ? "A7" : "R0");
    m_needed->setString("/" + ItemUtil::formatItemCount(m_item.count));
    // The needed count follows directly after the owned one, so its place depends on the new text:
    // with an owned count 30 wide, it starts at 64 + 30 + 1 = 95.
    const float owned = m_owned->getContentSize().width;
    m_name->setPosition(kText, kHeight - 15);
    m_owned->setPosition(kText, kHeight - 38);
    m_needed->setPosition(kText + owned + 1, kHeight - 38);
    setContentSize(
        {kText + std::max(m_name->getContentSize().width, owned + 1 + m_needed->getContentSize().width), kHeight});
}

void Price::init() {
    constexpr float kIcon = 22;
    View::init();
    setAnchorPoint({0.5f, 0.5f});
    m_row = std::make_shared<Flow>(Flow::Kind::Row, 6);
    m_icon = std::make_shared<Sprite>();
    m_icon->setFixedSize({kIcon, kIcon});
    m_count = number(18);
    m_count->setName("count");
    m_row->addChild(m_icon);
    m_row->addChild(m_count);
    addChild(m_row);
    refresh();
}

void Price::showPrice(int itemId, double amount) {
    // An amount of 7.5 is stored as a count of 8 and a fraction of 0.5. The player must therefore
    // own 8, while refresh() shows 8 - 0.5 = 7.5.
    const double whole = std::ceil(amount);
    // Must be set before show(), because show() refreshes the text at once.
    m_fraction = whole - amount;
    show({itemId, static_cast<int64_t>(whole)});
}

void Price::setButton(Button& button, bool mayBuy) {
    // The price doesn't own the button, so the button must exist for as long as refresh() can run.
    m_button = &button;
    m_mayBuy = mayBuy;
    refresh();
}

void Price::refresh() {
    m_row->setVisible(m_item.id > 0);
    showItemIcon(*m_icon, m_item.id);
    m_count->setString(Number::formatFloat(static_cast<double>(m_item.count) - m_fraction, 1));
    m_count->setColorId(isEnough() ? "A2" : "R0");
    setContentSize(m_row->getContentSize());
    // Has no effect until setButton() was called. From then on, each change of the possessions
    // updates the button too.
    if (m_button) m_button->setEnabledLook(m_mayBuy && isPayable(m_item));
}
