/*
 * Checks the small nodes that show costs, prices and balances, and the row of reward cells. The
 * tests put the nodes into the scene first and then push player or bag messages, so the nodes have
 * to update themselves. Colors are compared by their style codes, where R0 marks an amount that
 * the player can't pay.
 */
#include "Item/Balance.h"

#include "Item/ItemNode.h"
#include "Item/ItemRow.h"
#include "Item/ItemTips.h"
#include "Questions/CostConfirmPanel.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "support/HeroTest.h"

namespace {
constexpr int kGold = 101, kMerit = 107, kStone = 1002;
}

TEST_F(HeroTest, CostsPricesAndBalancesUpdateWhenPlayerGetsItems) {
    push<msg::msgs10200>("id: 1 level: 60 gold: 500");
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 1002 num: 12 }");
    auto& cost = scene().add(create<Cost>(RewardItem(kStone, 35)));
    auto& price = scene().add(create<Price>(RewardItem(kGold, 480)));
    auto& purse = scene().add(create<Purse>(kGold));
    const auto colorOf = [](Node& node, const char* label) { return node.need<Label>(label).getStyle().color; };
    // Text and color are joined into one string, so "12R0" means 12 owned in the color for too
    // few: 35 are needed.
    EXPECT_EQ(textOf(cost, "owned") + colorOf(cost, "owned"), "12R0");
    EXPECT_EQ(colorOf(price, "count"), "A2");
    EXPECT_EQ(textOf(purse, "count"), "500");

    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 1002 num: 40 }");
    EXPECT_EQ(textOf(cost, "owned") + colorOf(cost, "owned"), "40A7");
    EXPECT_TRUE(cost.isEnough());
    // The value is the new balance and not a change: 500 becomes 20, which no longer covers the
    // price of 480.
    push<msg::msgs10201>("type: 9 value: 20");  // gold
    EXPECT_EQ(colorOf(price, "count"), "R0");
    EXPECT_EQ(textOf(purse, "count"), "20");
    EXPECT_TRUE(purse.hasTouch());

    // A touch on the balance of battle merit shows the item's description.
    auto& merit = scene().add(create<Purse>(kMerit));
    merit.setPosition(300, 300);
    Application::instance().input().push(Input::Phase::Began, 0, merit.worldBox().getCenterXY());
    wait(0.5f);
    EXPECT_NE(scene().getDialog<ItemTips>(), nullptr);
}

TEST_F(HeroTest, ConfirmationShowsPriceInRedIfDiamondsAreMissing) {
    push<msg::msgs10200>("id: 1 level: 60 diamond: 100");
    // Having exactly the price is enough: 100 of 100 keeps the normal color, 101 turns red.
    for (const auto& [cost, color] : {std::pair(100, "A2"), {101, "R0"}})
        EXPECT_EQ(
            scene().openDialog<CostConfirmPanel>({.cost = cost}).need<Label>("prices.price.cost").getStyle().color,
            color);
}

TEST_F(HeroTest, ButtonIsGreyUntilAllItsCostsCanBePaid) {
    push<msg::msgs10200>("id: 1 level: 60 gold: 500");
    auto& panel = scene().add(std::make_shared<Node>());
    auto& button = panel.add(std::make_shared<Button>("", Button::Kind::Primary));
    button.setName("raise");
    // Both costs name the same button, so it must stay grey as long as either can't be paid. The
    // gold is sufficient from the start and only the stones are missing.
    auto& gold = panel.add(create<Cost>(RewardItem(kGold, 480), std::vector<std::string>{"raise"}));
    auto& stones = panel.add(create<Cost>(RewardItem(kStone, 35), std::vector<std::string>{"raise"}));
    EXPECT_FALSE(button.looksEnabled());
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 1002 num: 35 }");
    EXPECT_TRUE(button.looksEnabled());
    gold.show({kGold, 501});
    EXPECT_FALSE(button.looksEnabled());
    // An empty item asks for nothing, so this cost stops holding the button back.
    gold.show({});
    EXPECT_TRUE(button.looksEnabled());
    stones.show({kStone, 36});
    EXPECT_FALSE(button.looksEnabled());
}

TEST_F(HeroTest, ItemRowReusesItsCellsForNewItems) {
    auto& row = scene().add(create<ItemRow>(ItemRow::Look{.size = 60}));
    row.show({{kGold, 5}, {kStone, 3}});
    const Node* first = row.getChildren().front().get();
    // Two cells of 60 and a gap of 8 make 128.
    EXPECT_FLOAT_EQ(row.getContentSize().width, 128);
    row.show({{kStone, 9}});
    ASSERT_EQ(row.getChildren().size(), 1u);
    // The same address shows that the first cell was filled again and not replaced. The second
    // cell has to go, because the new list has one item.
    EXPECT_EQ(row.getChildren().front().get(), first);
    EXPECT_EQ(row.need<ItemNode>("cell1.item").getItemId(), kStone);
    EXPECT_EQ(textOf(row, "cell1.item.count"), "9");
}
