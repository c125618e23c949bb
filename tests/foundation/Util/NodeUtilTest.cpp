/*
 * Checks the helpers that arrange and decorate nodes: rows, numbered texts, panels that fit their
 * list, red dots, item cells and effects. Most tests build a small tree, call a helper and read
 * positions, sizes or the number of children. Several call the same helper again on the same node,
 * because it must then change or replace what it made before instead of adding to it.
 */
#include "Item/ItemNodes.h"
#include "Util/NodeUtil.h"

#include "Item/ItemNode.h"
#include "Looks/PlayerPictures.h"
#include "platform/Grounds.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "support/GameTest.h"

TEST_F(GameTest, RowLayoutSupportsAnyAnchorAndScale) {
    // Bounding boxes are compared below because the position of a node depends on its anchor,
    // while its left edge doesn't.
    const auto box = [](float width, float anchor, float scale) {
        auto node = create<Node>();
        node->setContentSize({width, 10});
        node->setAnchorPoint({anchor, 0});
        node->setScale(scale);
        return node;
    };
    const auto first = box(40, 0, 1), second = box(40, 0.5f, 2), third = box(20, 1, 1);
    const auto lefts = [&] {
        return std::vector{first->getBoundingBox().x, second->getBoundingBox().x, third->getBoundingBox().x};
    };
    // The scaled widths 40, 80 and 20 and two gaps of 10 make 160. The remaining 40 of 200 are
    // shared by both sides, so the row starts at 20, and the others follow at 20 + 40 + 10 = 70
    // and 70 + 80 + 10 = 160.
    linearLayoutNodes(10, {first.get(), second.get(), third.get()}, 200);
    EXPECT_EQ(lefts(), (std::vector<float>{20, 70, 160}));
    // With a width of 0 the row isn't centred but starts at the last argument.
    linearLayoutNodes(10, {first.get(), second.get(), third.get()}, 0, 5);
    EXPECT_EQ(lefts(), (std::vector<float>{5, 55, 145}));
}

TEST_F(GameTest, UnusedNumberedTextsAreHidden) {
    auto& page = scene().add(create<Node>());
    for (int i = 1; i <= 3; ++i) page.add(create<Label>("old")).setName("text" + std::to_string(i));
    resetTexts(page, {"first", "second"});
    EXPECT_EQ(textOf(page, "text2"), "second");
    EXPECT_FALSE(isShown(page, "text3"));
    // The fourth text has no label and is ignored, and the hidden third label must appear again.
    resetTexts(page, {"1", "2", "3", "4"});
    EXPECT_EQ(textOf(page, "text3"), "3");
    EXPECT_TRUE(isShown(page, "text3"));
}

TEST_F(GameTest, PanelHeightFollowsRowsOfList) {
    auto& panel = scene().add(create<Node>());
    panel.setContentSize({400, 400});
    auto& list = panel.add(create<ScrollView>());
    // The list keeps these distances to the panel's edges, so the panel is always 60 + 20 = 80
    // higher than the list.
    list.setPlacement({.left = 0, .right = 0, .top = 60, .bottom = 20});
    const auto heightFor = [&](int rows) {
        list.clear();
        for (int i = 0; i < rows; ++i) {
            auto row = create<Node>();
            row->setContentSize({400, 70});
            list.pushNode(row);
        }
        fitToList(panel, list);
        return panel.getContentSize().height;
    };
    // Two rows of 70 and the 80 around the list make 220.
    EXPECT_EQ(heightFor(2), 220);
    // The rows move with the list: the first one is still at the list's upper edge.
    EXPECT_EQ(list.getItems().front()->worldBox().getMaxY(), list.worldBox().getMaxY());
    // Twenty rows would need 1480, so the height stops at its upper limit and the list has to
    // scroll.
    EXPECT_EQ(heightFor(20), 508);
    EXPECT_EQ(list.getItems().front()->worldBox().getMaxY(), list.worldBox().getMaxY());
    EXPECT_EQ(heightFor(0), 340);
    panel.add(create<EmptyState>());
    // A panel with a picture for the empty state doesn't get lower than without rows, although two
    // rows would need just 220.
    EXPECT_EQ(heightFor(2), 340);
}

TEST_F(GameTest, RedDotStaysInCornerWhenNodeChangesItsSize) {
    auto& node = scene().add(create<Node>());
    node.setContentSize({100, 40});
    const Node& dot = createRedDotTo(node);
    // The dot is 4 units inside the upper right corner. It follows the new size below without
    // another call.
    EXPECT_EQ(dot.getPosition(), (Vec{96, 36}));
    node.setContentSize({150, 60});
    EXPECT_EQ(dot.getPosition(), (Vec{146, 56}));
}

TEST_F(GameTest, ItemHolderReusesItsCell) {
    auto& holder = scene().add(create<Node>());
    holder.setContentSize({100, 80});
    ItemNode& cell = creatItemNode(holder, {101, 5});
    EXPECT_EQ(cell.getPosition(), (Vec{50, 40}));
    // The addresses are compared: the second call must return the same cell with another item, not
    // a new one on top.
    EXPECT_EQ(&creatItemNode(holder, {102, 5}), &cell);
    EXPECT_EQ(cell.getItemId(), 102);
}

TEST_F(GameTest, BoxGlowsUntilRewardIsTaken) {
    auto& box = scene().add(create<Node>());
    createBoxEffect(true, box);
    EXPECT_EQ(box.getChildren().size(), 1u);
    EXPECT_FALSE(box.isGray());
    // Once the reward is taken, the effect is removed and the box turns grey.
    createBoxEffect(false, box, 1, true);
    EXPECT_EQ(box.getChildren().size(), 0u);
    EXPECT_TRUE(box.isGray());
}

TEST_F(GameTest, NamesAndValuesAreInTwoColumns) {
    auto& view = scene().add(std::make_shared<ScrollView>(Size{300, 60}));
    resetScoolSize(view, "攻击\n防御\n兵力", "+5\n+1200\n+30%");
    const auto& texts = view.getItems().front()->getChildren();
    EXPECT_EQ(texts[0]->getBoundingBox().x, 14);
    // Both columns keep 14 units from their side: 300 - 14 = 286.
    EXPECT_EQ(texts[1]->getBoundingBox().getMaxX(), 286);
    EXPECT_EQ(texts[0]->getBoundingBox().getMaxY(), texts[1]->getBoundingBox().getMaxY());
    // Three lines are higher than the view, so the inner size must grow for them to be reachable
    // by scrolling.
    EXPECT_GT(view.getInnerSize().height, 60);
}

TEST_F(GameTest, RedDotIsHiddenAndShownAgain) {
    auto& button = scene().add(create<Node>());
    for (const bool show : {true, false, true}) {
        refreshRedDot(button, show);
        EXPECT_EQ(isShown(button, "hongdian"), show);
    }
    // Three calls leave one child, so the dot is hidden and reused instead of being created anew.
    EXPECT_EQ(button.getChildren().size(), 1u);
}

TEST_F(GameTest, NewPortraitEffectReplacesOldOne) {
    auto& portrait = scene().add(create<Node>());
    // Effect 0 stands for none and removes the previous one.
    for (const auto& [effect, count] : {std::pair{101, 1u}, {201, 1u}, {0, 0u}}) {
        setPlayerEffectNodeTo(portrait, effect);
        EXPECT_EQ(portrait.getChildren().size(), count) << effect;
    }
}
