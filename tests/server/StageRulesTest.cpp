#include "ServerTest.h"
#include "heroes/Heroes.h"
#include "proto/Copy.pb.h"
#include "shared/campaigns/StageTables.h"

TEST_F(ServerTest, StageRequiresPreviousStageAndCostsStamina) {
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 2"), "err_code: 10713"));
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 1"), "win: true star: 3"));
    EXPECT_TRUE(has(gains(), "103 -6, "));
    EXPECT_EQ(received().front(), "msgs10201");
    EXPECT_EQ(received()[received().size() - 2], "msgs10700");  // the server sends the new stars before the result
    EXPECT_FALSE(has(ask<msg::msgc10701>("copy_id: 2"), "err_code"));
    // A single hero loses, so the next stage stays locked.
    ask<msg::msgc10702>("card_list: 0 card_list: 7012 card_list: 0 card_list: 0 card_list: 0 card_list: 0");
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 3"), "win: false"));
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 4"), "err_code: 10713"));
}

TEST_F(ServerTest, SweepsAreLimitedByRemainingAttempts) {
    EXPECT_TRUE(has(ask<msg::msgc10706>("stage_id: 1"), "err_code: 10712"));
    command("stages 1 3");
    const std::string swept = ask<msg::msgc10706>("stage_id: 1");
    EXPECT_TRUE(has(gains(), "103 -30, "));
    EXPECT_TRUE(has(swept, "times: 5"));
    EXPECT_FALSE(has(swept, "times: 6"));
    EXPECT_TRUE(has(ask<msg::msgc10706>("stage_id: 1"), "err_code: 10711"));
    EXPECT_EQ(ask<msg::msgc10707>("stage_id: 1"), "stage_id: 1 challenge_time: 0 reset_time: 1");
    EXPECT_EQ(gains(), "102 -20");
    setAttrs(player, {{PlayerAttr::power, 17}});  // a sweep costs 6
    EXPECT_EQ((get<msg::msgs10706, msg::msgc10706>("stage_id: 1").award_all_list_size()), 2);
    EXPECT_TRUE(has(ask<msg::msgc10706>("stage_id: 1"), "err_code: 10703"));
    setAttrs(player, {{PlayerAttr::power, 6}});
    EXPECT_EQ((get<msg::msgs10706, msg::msgc10706>("stage_id: 1").challenge_time()), 3);
}

TEST_F(ServerTest, EliteStagesHaveTheirOwnStarsAndAttempts) {
    command("level 60");
    command("stages 3 3");
    EXPECT_TRUE(has(ask<msg::msgc10710>("stage_id: 1"), "err_code: 10712"));
    EXPECT_TRUE(has(ask<msg::msgc10708>("copy_id: 2"), "err_code: 10713"));
    command("stages 1004 3");
    EXPECT_FALSE(has(ask<msg::msgc10710>("stage_id: 4"), "err_code"));
    EXPECT_TRUE(has(gains(), "103 -36, 101 +18000, "));
    EXPECT_TRUE(has(ask<msg::msgc10710>("stage_id: 4"), "err_code: 10711"));
    // An elite stage is locked as long as its stage in the normal campaign is locked.
    EXPECT_TRUE(has(ask<msg::msgc10708>("copy_id: 5"), "err_code: 10713"));
    EXPECT_TRUE(has(ask<msg::msgc10706>("stage_id: 3"), "times: 1"));
}

TEST_F(ServerTest, ChapterBoxesAndVisitsRequireCompletedChapter) {
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 1"), "err_code: 10712"));
    EXPECT_TRUE(has(ask<msg::msgc10705>("copy_id: 1"), "err_code: 10713"));
    command("stages 10 1");
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 1"), "item_list"));
    EXPECT_EQ(gains(), "101 +10000, 102 +30");
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 1"), "err_code: 10712"));
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 2"), "err_code: 10712"));
    EXPECT_TRUE(has(ask<msg::msgc10705>("copy_id: 1"), "time: 1"));
    EXPECT_EQ(received().front(), "msgs10407");  // the first visit is free; the hero is sent before the reply
    EXPECT_TRUE(has(ask<msg::msgc10705>("copy_id: 1"), "time: 2"));
    EXPECT_TRUE(has(gains(), "102 -100, "));
}

TEST_F(ServerTest, FirstVisitGivesNewHero) {
    const std::vector<std::vector<int>>& heroes = StageChapterConfig::find(1)->heor_list;
    for (const auto& stranger : heroes) {
        command("newcomer");
        command("stages 10 1");
        for (const auto& hero : heroes) {
            if (hero != stranger) addHero(player, hero[0]);
        }
        EXPECT_TRUE(has(ask<msg::msgc10705>("copy_id: 1"), "card_id: " + std::to_string(stranger[0])));
    }
}
