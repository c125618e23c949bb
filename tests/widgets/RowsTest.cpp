/*
 * Builds conditions, seals and chests from layout texts, and checks what they show by comparing
 * boxes, centres and scales.
 */
#include "Elements/Rows.h"

#include "Elements/Marks.h"
#include "platform/Label.h"
#include "support/LayoutTest.h"

TEST_F(LayoutTest, ConditionShowsHelpButtonUntilItIsMet) {
    auto& condition =
        show("<Condition name='hall' text='官府等级' value='9级' met='0' go='去升级'/>").need<Fact>("hall");
    const auto& value = condition.need<Label>("value");
    EXPECT_TRUE(isShown(condition, "go"));
    EXPECT_LE(value.getBoundingBox().getMaxX(), condition.need("go").getBoundingBox().x);
    condition.show("10级", true);
    EXPECT_FALSE(isShown(condition, "go"));
    EXPECT_EQ(value.getString(), "10级");
    // The hidden button still has its box, so this proves that the value now uses the place that
    // it had to leave free before.
    EXPECT_GT(value.getBoundingBox().getMaxX(), condition.need("go").getBoundingBox().x);
}

TEST_F(LayoutTest, SealIsInPlaceOfButton) {
    Node& root = show("<Button name='take' right='14' bottom='10' text='领取'/><Sealed name='taken' text='已领取'/>");
    // The seal is a child of the element, so its centre and that of the button are compared in
    // world coordinates.
    const Vec seal = root.need("taken").getChildren().front()->worldBox().getCenterXY();
    const Vec button = root.need("take").worldBox().getCenterXY();
    EXPECT_NEAR(seal.x, button.x, 1);
    EXPECT_NEAR(seal.y, button.y, 1);
}

TEST_F(LayoutTest, ChestPulsatesOnlyUntilItIsTaken) {
    auto& chest = show("<Chest name='chest' state='ready'/>").need<Chest>("chest");
    const Node& picture = *chest.getChildren().front();
    wait(0.3f);
    // After 0.3 of the 0.6 seconds in which the chest grows, its scale is between 1 and 1.06.
    EXPECT_GT(picture.getScale(), 1);
    chest.setState(Chest::State::Taken);
    wait(0.3f);
    EXPECT_EQ(picture.getScale(), 1);
}
