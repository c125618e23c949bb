/*
 * Checks the rules of the campaigns: which stages are open, what fights and sweeps cost, how often
 * they can be repeated, and when boxes and hero visits are available. The tests mostly set up
 * progress with the stages command, which takes the last stage and the number of stars, then send
 * requests and compare the replies with the gains that follow.
 */
#include <fmt/format.h>

#include "ServerTest.h"
#include "account/Vip.h"
#include "heroes/Heroes.h"
#include "proto/Copy.pb.h"
#include "shared/campaigns/StageTables.h"

TEST_F(ServerTest, StageRequiresPreviousStageAndCostsStamina) {
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 2"), "err_code: 关卡尚未开启"));
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 1"), "win: true star: 3"));
    EXPECT_TRUE(has(gains(), "军令 -6, "));
    EXPECT_EQ(received().front(), "msgs10201");
    EXPECT_EQ(received()[received().size() - 2], "msgs10700");  // the server sends the new stars before the result
    // Stage 3 answers below with a lost fight and not with an error, which shows that this fight
    // for stage 2 was won.
    EXPECT_FALSE(has(ask<msg::msgc10701>("copy_id: 2"), "err_code"));
    // A single hero loses, so the next stage stays locked.
    ask<msg::msgc10702>("card_list: 0 card_list: 7012 card_list: 0 card_list: 0 card_list: 0 card_list: 0");
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 3"), "win: false"));
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 4"), "err_code: 关卡尚未开启"));
    command("stages 200 3");
    for (const int level : {89, 90}) {  // the last stage requires level 90
        command("level " + std::to_string(level));
        // The two sides must agree: at level 89 the stage is locked, and at level 90 this error
        // must not come. All stages are completed, so only the level can make the difference.
        EXPECT_EQ(ask<msg::msgc10706>("stage_id: 200") == "err_code: 关卡尚未开启", level == 89) << level;
    }
}

TEST_F(ServerTest, NewHeroTakesFreePositionInCampaign) {
    command("newcomer");  // has three heroes
    pass(1);
    addHeroes(player, {10005});
    pass(1);
    const auto cards = get<msg::msgs10700, msg::msgc10700>().card_list();
    ASSERT_EQ(cards.size(), 6);
    // The three old heroes fill indexes 0 to 2, so the new one must stand at index 3, and index 4
    // must stay empty.
    EXPECT_EQ(std::pair(cards[3], cards[4]), std::pair(heroesOf(player).rbegin()->id(), int64_t{0}));
}

TEST_F(ServerTest, SweepsAreLimitedByRemainingAttempts) {
    EXPECT_TRUE(has(ask<msg::msgc10706>("stage_id: 1"), "err_code: 尚未达到条件"));
    command("stages 1 3");
    // A sweep uses all attempts that are left. Five attempts at 6 each cost 30, and a sixth must
    // not appear.
    const std::string swept = ask<msg::msgc10706>("stage_id: 1");
    EXPECT_TRUE(has(gains(), "军令 -30, "));
    EXPECT_TRUE(has(swept, "times: 5"));
    EXPECT_FALSE(has(swept, "times: 6"));
    EXPECT_TRUE(has(ask<msg::msgc10706>("stage_id: 1"), "err_code: 挑战次数不足"));
    EXPECT_EQ(ask<msg::msgc10707>("stage_id: 1"), "stage_id: 1 challenge_time: 0 reset_time: 1");
    EXPECT_EQ(gains(), "元宝 -20");
    // 17 is enough for two sweeps and leaves 5, which is too little for a third. With 6 there is
    // one more, so three attempts are used in all.
    setAttrs(player, {{PlayerAttr::power, 17}});  // a sweep costs 6
    EXPECT_EQ((get<msg::msgs10706, msg::msgc10706>("stage_id: 1").award_all_list_size()), 2);
    EXPECT_TRUE(has(ask<msg::msgc10706>("stage_id: 1"), "err_code: 军令不足"));
    setAttrs(player, {{PlayerAttr::power, 6}});
    EXPECT_EQ((get<msg::msgs10706, msg::msgc10706>("stage_id: 1").challenge_time()), 3);
    EXPECT_TRUE(has(ask<msg::msgc10700>(), "copy_list { copy_id: 1 star: 3 challenge_time: 3 reset_time: 1 }"));
    const auto resets = static_cast<int>(privilegeOf(player, Privilege::kStageFightResetTimes));
    // The first reset was made above, so the loop starts with the second. A reset is accepted even
    // when no attempt has been used since the last one, and the second costs twice as much as the
    // first.
    for (int reset = 2; reset <= resets; ++reset) {
        EXPECT_EQ(ask<msg::msgc10707>("stage_id: 1"),
                  fmt::format("stage_id: 1 challenge_time: 0 reset_time: {}", reset));
        if (reset == 2) EXPECT_EQ(gains(), "元宝 -40");
    }
    EXPECT_EQ(ask<msg::msgc10707>("stage_id: 1"), "err_code: 挑战次数不足");
}

TEST_F(ServerTest, EliteStagesHaveTheirOwnStarsAndAttempts) {
    command("level 60");
    command("stages 3 3");
    EXPECT_TRUE(has(ask<msg::msgc10710>("stage_id: 1"), "err_code: 尚未达到条件"));
    EXPECT_TRUE(has(ask<msg::msgc10708>("copy_id: 2"), "err_code: 关卡尚未开启"));
    // Elite stages are numbered from 1001 in this command, so this completes the first four of
    // them.
    command("stages 1004 3");
    EXPECT_FALSE(has(ask<msg::msgc10710>("stage_id: 4"), "err_code"));
    EXPECT_TRUE(has(gains(), "军令 -36, 金币 +18000, "));
    EXPECT_TRUE(has(ask<msg::msgc10710>("stage_id: 4"), "err_code: 挑战次数不足"));
    EXPECT_EQ(ask<msg::msgc10711>("stage_id: 4"), "stage_id: 4 challenge_time: 0 reset_time: 1");
    EXPECT_EQ(gains(), "元宝 -50");
    // The first box requires eight stars, the second one sixteen. Both campaigns have boxes of their own.
    EXPECT_TRUE(has(ask<msg::msgc10709>("chapter_id: 1 index: 1"), "item_list"));
    // Four elite stages with three stars make twelve, enough for the first box but not for the
    // second.
    EXPECT_EQ(ask<msg::msgc10709>("chapter_id: 1 index: 2"), "err_code: 尚未达到领取条件");
    // The three normal stages have nine stars of their own, so this box is available although the
    // elite one has been taken.
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 1"), "item_list"));
    // An elite stage is locked as long as its stage in the normal campaign is locked.
    EXPECT_TRUE(has(ask<msg::msgc10708>("copy_id: 5"), "err_code: 关卡尚未开启"));
    EXPECT_TRUE(has(ask<msg::msgc10706>("stage_id: 3"), "times: 1"));
}

TEST_F(ServerTest, ChapterBoxesAndVisitsRequireCompletedChapter) {
    // Seven stages with one star each are one star short of the first box. The eighth stage below
    // makes it available.
    command("stages 7 1");
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 1"), "err_code: 尚未达到领取条件"));
    command("stages 8 1");
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 1"), "item_list"));
    EXPECT_EQ(gains(), "金币 +10000, 元宝 +30");
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 1"), "err_code: 尚未达到领取条件"));
    EXPECT_TRUE(has(ask<msg::msgc10703>("chapter_id: 1 index: 2"), "err_code: 尚未达到领取条件"));
    EXPECT_TRUE(has(ask<msg::msgc10705>("copy_id: 1"), "err_code: 关卡尚未开启"));
    // Visits need all ten stages of the chapter, while the box needed only the stars.
    command("stages 10 1");
    EXPECT_TRUE(has(ask<msg::msgc10705>("copy_id: 1"), "time: 1"));
    EXPECT_EQ(received().front(), "msgs10407");  // the first visit is free; the hero is sent before the reply
    EXPECT_TRUE(has(ask<msg::msgc10705>("copy_id: 1"), "time: 2"));
    EXPECT_TRUE(has(gains(), "元宝 -100, "));
    const auto third = get<msg::msgs10705, msg::msgc10705>("copy_id: 1");
    EXPECT_TRUE(has(gains(), "元宝 -200, "));
    // The index in the reply starts at 1, so one is subtracted. The first number of an entry is
    // the id of the hero.
    EXPECT_EQ(third.card_id(),
              StageChapterConfig::find(1)->heor_list.at(static_cast<size_t>(third.card_index()) - 1)[0]);
    EXPECT_EQ(ask<msg::msgc10705>("copy_id: 1"), "err_code: 尚未达到条件") << "he has visited all heroes";
    const std::string state = ask<msg::msgc10700>();
    EXPECT_TRUE(has(state, "reward_list: 1 }"));
    EXPECT_TRUE(has(state,
                    "cardvisit_list { copy_id: 1 visit_index_list: 1 visit_index_list: 2 visit_index_list: 3 "
                    "times: 3 }"));
}

TEST_F(ServerTest, FirstVisitGivesNewHero) {
    const std::vector<std::vector<int>>& heroes = StageChapterConfig::find(1)->heor_list;
    for (const auto& stranger : heroes) {
        // Each round starts again with a newcomer, since the free visit and the hero from the
        // round before would spoil the result.
        command("newcomer");
        command("stages 10 1");
        for (const auto& hero : heroes) {
            // The player gets all heroes of the chapter but one, so only that one is new to him
            // and the visit must give it.
            if (hero != stranger) addHero(player, hero[0]);
        }
        EXPECT_TRUE(has(ask<msg::msgc10705>("copy_id: 1"), "card_id: " + std::to_string(stranger[0])));
    }
}
