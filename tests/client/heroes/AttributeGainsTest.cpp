/*
 * Fills a scroll view with the current and next attribute values and checks the texts of its rows
 * and the returned row count.
 */
#include "Hero/AttributeGains.h"

#include "platform/ScrollView.h"
#include "shared/battle/AttrType.h"
#include "support/GameTest.h"

TEST_F(GameTest, AttributeGainsAreShownAsWholeNumbers) {
    auto& list = scene().add(create<ScrollView>(Size{400, 200}));
    const AttributeMap now{{AttrType::kPhyAttack, 514.5}}, next{{AttrType::kPhyAttack, 529.2}, {AttrType::kMaxHp, 8.4}};
    const auto row = [&](int place) {
        std::string texts;
        for (const char* text : {"txt2", "txt3", "txt4"}) {
            const std::string path = "updateItem" + std::to_string(place) + ".bg." + text;
            texts += isShown(list, path) ? textOf(list, path) + " " : "";
        }
        return texts;
    };
    EXPECT_EQ(showAttributeGains(list, now, &next), 2);
    wait(0.2f);
    EXPECT_EQ(row(1), "0 8 (8) ");  // a new attribute
    // The gain is 529.2 - 514.5 = 14.7 and appears as 15, while 514.5 itself appears as 514.
    EXPECT_EQ(row(2), "514 529 (15) ");
    // Without next values, the row shows just the current value.
    EXPECT_EQ(showAttributeGains(list, now, nullptr), 1);
    EXPECT_EQ(row(1), "514 ");
}
