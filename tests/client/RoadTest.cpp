/*
 * Checks how the text of a road is read into steps, and that a faulty step is refused with its
 * place in the text.
 */
#include "Road.h"

#include <gtest/gtest.h>

TEST(RoadTest, RoadStepIsSplitIntoCommandNameAndRest) {
    const auto steps = readRoad(
        "# a comment\n"
        "\n"
        "server give 1001 3   # another\r\n"
        "  see DepotMainUI.count 剩余 2 次\n"
        "open UI.ConfirmPanel {\"text\": \"a  b\"}\n"
        "restart signed-out");
    ASSERT_EQ(steps.size(), 4u);
    EXPECT_EQ(steps[0].line, 3);
    EXPECT_EQ(steps[0].rest, "give 1001 3");
    EXPECT_EQ(steps[1].name, "DepotMainUI.count");
    EXPECT_EQ(steps[1].rest, "剩余 2 次");
    EXPECT_EQ(steps[2].rest, "{\"text\": \"a  b\"}");
    EXPECT_EQ(steps[3].name, "signed-out");
}

TEST(RoadTest, InvalidRoadStepIsRefusedWithLineNumber) {
    for (const char* step : {"tapp a", "tap", "tap a b", "cut now", "drag a 5", "type a", "wait long", "size 400 300",
                             "server", "follow ways.txt much", "restart now", "power now", "open Nix",
                             "open layout:Nix", "open UI.ConfirmPanel {"}) {
        SCOPED_TRACE(step);
        try {
            readRoad("cut\n" + std::string(step));
            ADD_FAILURE() << "an invalid step was accepted";
        } catch (const std::runtime_error& fault) {
            EXPECT_EQ(std::string(fault.what()).substr(0, 3), "2: ");
        }
    }
}
