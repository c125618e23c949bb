#pragma once

#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "Bag/DepotManager.h"
#include "Player/GamePlayer.h"
#include "View.h"

class Button;
class Flow;
class ItemNode;
class Label;
class Sprite;

// What asks for diamonds leads to where there are more of them: its button is never grey for that.
bool isPayable(const RewardItem& price);

// Views that compare with what the player has, and follow it: they need no refreshing.
class BalanceView : public View, public DepotObserver, public PlayerObserver {
public:
    void onEnter() override;
    void itemUpdate(const RewardList&) override { refresh(); }
    void onPlayerAttrChanged(PlayerAttr, int64_t, int64_t) override { refresh(); }

    // Another item, or another amount of it.
    void show(const RewardItem& item);
    const RewardItem& getItem() const { return m_item; }
    bool isEnough() const;

protected:
    explicit BalanceView(const RewardItem& item) : m_item(item) {}
    virtual void refresh() = 0;

    RewardItem m_item;
};

// How much the player has of a currency or another item, for title bars. Gold and diamonds can be had by a tap.
class Purse : public BalanceView {
public:
    explicit Purse(int itemId = 0) : BalanceView({itemId, 0}) {}
    static std::string textOf(int64_t count);  // exact up to 9999999
    void init() override;

protected:
    void refresh() override;

private:
    std::shared_ptr<Sprite> m_icon;
    std::shared_ptr<Label> m_count;
    std::shared_ptr<Node> m_plus;
};

// One thing that an action takes: its cell, its name, what the player has and what is needed.
// <Cost name="cost1" id="101" pays="train trainMany"/>: these buttons of its panel are grey until he has all of it.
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

// A price beside its goods: red while the player can't pay it.
class Price : public BalanceView {
public:
    explicit Price(const RewardItem& item = {}) : BalanceView(item) {}
    void init() override;
    // One with a fraction, as discounts leave it.
    void showPrice(int itemId, double amount);
    // The button that pays it, beside it in the layout: grey while the player can't, or may not buy at all.
    void setButton(Button& button, bool mayBuy = true);

protected:
    void refresh() override;

private:
    Button* m_button = nullptr;
    bool m_mayBuy = true;
    double m_fraction = 0;  // below the amount that must be there
    std::shared_ptr<Flow> m_row;
    std::shared_ptr<Sprite> m_icon;
    std::shared_ptr<Label> m_count;
};
