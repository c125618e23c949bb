/*
 * Claims missions, chapters and boxes through messages, and checks that a reward is refused before
 * it is earned and after it is paid. The command "finish" completes a mission without playing it,
 * and 11902 then claims it. Claims of types 7 and 5 also add points, which open the boxes of 11908
 * and 11906.
 */
#include "StandinTest.h"
#include "proto/Achievement.pb.h"
#include "proto/Copy.pb.h"
#include "proto/Group.pb.h"

TEST_F(StandinTest, WhatIsDoneCountsForMissionsAndTheirRewardIsPaidOnce) {
    // State 2 is a mission still under way. After one copy is played, the same mission is pushed
    // with num 1 and state 1, which can be claimed.
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 1"), "type: 1 id: 101 num: 0 state: 2"));
    EXPECT_EQ(ask<msg::msgc11902>("type: 1 id: 101"), "err_code: 10712");
    ask<msg::msgc10701>("copy_id: 1");
    const auto pushed = std::ranges::find(told(), "msgs11901");
    // The test has to stop here if nothing was pushed, since the place found is used as an index
    // below.
    ASSERT_NE(pushed, told().end());
    EXPECT_TRUE(has(player.texts[static_cast<size_t>(pushed - told().begin())], "type: 1 id: 101 num: 1 state: 1"));
    EXPECT_EQ(ask<msg::msgc11902>("type: 1 id: 101"), "type: 1 id: 101");
    EXPECT_TRUE(has(ask<msg::msgc11902>("type: 1 id: 101"), "err_code: 10712"));
}

TEST_F(StandinTest, AChapterOpensTheNextOne) {
    EXPECT_TRUE(has(ask<msg::msgc11902>("type: 1 id: 201"), "err_code: 10712"));
    // Chapter 1 comes last and needs no "finish", because claiming its four missions completes it.
    // Mission 201 stays hidden until the chapter itself is claimed.
    for (const char* id : {"101", "102", "103", "104", "1"}) {
        EXPECT_FALSE(has(ask<msg::msgc11900>("type: 1"), " id: 201 ")) << id;
        if (std::string(id) != "1") command(std::string("finish 1 ") + id);
        EXPECT_FALSE(has(ask<msg::msgc11902>(std::string("type: 1 id: ") + id), "err_code")) << id;
    }
    EXPECT_EQ(told().back(), "msgs11900");
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 1"), " id: 201 "));
}

TEST_F(StandinTest, PointsOfMissionsOpenBoxes) {
    EXPECT_TRUE(has(ask<msg::msgc11908>("box_id: 1"), "err_code: 10712"));
    int merit = 0;
    for (int id = 11001; id <= 11005; ++id) {
        command("finish 7 " + std::to_string(id));
        // Five missions at 10 points bring 10, 20 and so on up to 50, which is enough for box 1.
        merit += 10;
        EXPECT_TRUE(has(ask<msg::msgc11902>("type: 7 id: " + std::to_string(id)), "gongxun: " + std::to_string(merit)));
    }
    EXPECT_EQ(ask<msg::msgc11908>("box_id: 1"), "box_id: 1");
    EXPECT_TRUE(has(ask<msg::msgc11908>("box_id: 1"), "err_code: 10712"));
    // Vitality is counted for the day and for the week.
    for (int id = 1; id <= 10; ++id) {
        command("finish 5 " + std::to_string(id));
        ask<msg::msgc11902>("type: 5 id: " + std::to_string(id));
    }
    EXPECT_EQ(ask<msg::msgc11906>("box_id: 2 type: 1"), "box_id: 2 type: 1");
    EXPECT_EQ(ask<msg::msgc11906>("box_id: 1 type: 2"), "box_id: 1 type: 2");
    pass(86400);
    // Box 1 of the day was never claimed, so this refusal shows that the day's points are gone.
    // The missions are back under way as well.
    EXPECT_TRUE(has(ask<msg::msgc11906>("box_id: 1 type: 1"), "err_code: 10712"));
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 5"), "state: 2"));
}
