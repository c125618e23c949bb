/*
 * Checks that a condition's row hides its help button once the condition is met and lets the value
 * use the space.
 */
#include "Elements/Rows.h"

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
    // The value now extends beyond the left edge of the hidden button.
    EXPECT_GT(value.getBoundingBox().getMaxX(), condition.need("go").getBoundingBox().x);
}
