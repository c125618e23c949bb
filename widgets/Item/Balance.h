#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "RewardItem.h"
#include "View.h"

class Button;
class Flow;
class ItemNode;
class Label;
class Sprite;

// Returns true if a button with this price should look enabled. That is always the case for diamonds, because a player
// with too few diamonds can go to the recharge shop from there.
bool isPayable(const RewardItem& price);

// Base class of views that show how much of an item or currency the player owns, or whether he can pay a price. They
// update themselves when the player's items or currencies change.
class BalanceView : public View {
public:
    void onEnter() override;

    // Shows another item or another count.
    void show(const RewardItem& item);
    const RewardItem& getItem() const { return m_item; }
    bool isEnough() const;

protected:
    explicit BalanceView(const RewardItem& item) : m_item(item) {}
    virtual void refresh() = 0;

    RewardItem m_item;
};

// Shows how much of a currency or item the player owns, for example in a title bar. A tap on diamonds opens the
// recharge shop. A tap on gold opens the exchange of diamonds for gold, if the lord's level is high enough.
class Purse : public BalanceView {
public:
    explicit Purse(int itemId = 0) : BalanceView({itemId, 0}) {}
    static std::string textOf(int64_t count);  // shortened from 10 million
    void init() override;

protected:
    void refresh() override;

private:
    std::shared_ptr<Sprite> m_icon;
    std::shared_ptr<Label> m_count;
    std::shared_ptr<Node> m_plus;
};

// An item that an action costs: its cell, its name, the owned count and the needed count. In a layout:
//   <Cost name="cost1" id="101" pays="train trainMany"/>
// The buttons in `pays` are grey while isPayable() is false for one of their costs.
class Cost : public BalanceView {
public:
    explicit Cost(const RewardItem& item = {}, std::vector<std::string> buttons = {})
        : BalanceView(item), m_buttons(std::move(buttons)) {}
    void init() override;

protected:
    void refresh() override;

private:
    bool isLacking(const Node& panel, const std::string& button) const;
    void refreshButtons() const;

    const std::vector<std::string> m_buttons;
    std::shared_ptr<ItemNode> m_cell;
    std::shared_ptr<Label> m_name, m_owned, m_needed;
};

// A price next to an offer. The price is red if the player can't pay it.
class Price : public BalanceView {
public:
    explicit Price(const RewardItem& item = {}) : BalanceView(item) {}
    void init() override;
    // For prices with a fraction, which result from discounts.
    void showPrice(int itemId, double amount);
    // Sets the button that pays this price. The button is grey if isPayable() is false for the price, or if `mayBuy` is
    // false.
    void setButton(Button& button, bool mayBuy = true);

protected:
    void refresh() override;

private:
    Button* m_button = nullptr;
    bool m_mayBuy = true;
    double m_fraction = 0;  // `m_item.count` is rounded up; this is the difference to the exact price
    std::shared_ptr<Flow> m_row;
    std::shared_ptr<Sprite> m_icon;
    std::shared_ptr<Label> m_count;
};
