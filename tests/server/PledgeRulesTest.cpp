/*
 * Checks the weekly pledge of a legion: who may choose it and when, whose progress counts and how
 * the reward is paid. The tests set the player's post and the stage of the war, read the offer
 * with message 12150, choose with 12151 and take the reward with 12152. The choice has to come
 * before any progress, which is made by the "finish" command or by counting missions.
 */
#include <algorithm>

#include "ServerTest.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "legion/Legions.h"
#include "proto/Achievement.pb.h"
#include "proto/Group1.pb.h"
#include "shared/legion/RatingTables.h"

TEST_F(ServerTest, PledgeIsChosenBeforeWarAndPaysOnce) {
    constexpr const char* kNotNow = "err_code: 尚未达到条件";
    constexpr const char* kNotReached = "err_code: 尚未达到领取条件";
    command("post 1");
    command("war 1 2");
    EXPECT_FALSE(has(ask<msg::msgc12150>(), "task_list"));
    EXPECT_EQ(ask<msg::msgc12151>("id: 6"), kNotNow);
    command("war 1 3");
    const auto offer = get<msg::msgs12150, msg::msgc12150>().task_list();
    ASSERT_EQ(offer.size(), 3);
    const std::string chosen = "id: " + std::to_string(offer[1]);
    command("post 5");
    EXPECT_TRUE(has(ask<msg::msgc12151>(chosen), "err_code"));
    command("post 1");
    EXPECT_EQ(ask<msg::msgc12151>("id: 101"), kNotNow);
    // The refused attempt with post 5 must have left the pledge open, since the same request
    // succeeds now.
    EXPECT_EQ(ask<msg::msgc12151>(chosen), chosen);
    EXPECT_EQ(ask<msg::msgc12151>("id: " + std::to_string(offer[0])), "err_code: 已有其他成员抢先办理")
        << "an officer has chosen";

    EXPECT_EQ(ask<msg::msgc12152>("type: 1"), kNotReached);
    command("finish 11 " + std::to_string(offer[1]));
    pass(1);
    EXPECT_EQ(std::ranges::count(received(), "msgs12150"), 1);
    EXPECT_TRUE(has(ask<msg::msgc12152>("type: 1"), "reward_state: 3"));
    EXPECT_EQ(gains(), "战功 +50000, 兵法书 +50, 洗炼石 +100");
    EXPECT_EQ(ask<msg::msgc12152>("type: 1"), kNotReached);
    // The pledge doesn't pay a second time as a mission.
    EXPECT_EQ(ask<msg::msgc11902>("type: 11 " + chosen), "err_code: 尚未达到领取条件");

    command("war 1 3");
    // The same position of both offers is compared. The extra parentheses keep the comma between
    // the template arguments from splitting the macro's arguments.
    EXPECT_NE((get<msg::msgs12150, msg::msgc12150>().task_list(1)), offer[1])
        << "the next week must have other pledges";
}

TEST_F(ServerTest, MembersSeePledgeOfLeaderUntilWeekEnds) {
    command("post 2");
    command("war 1 3");
    EXPECT_EQ((get<msg::msgs12150, msg::msgc12150>().id()), 0) << "a player who is deputy can choose first";
    // The player lets an hour pass without choosing, and then the legion must have a pledge
    // without him.
    pass(3600);
    const int chosen = get<msg::msgs12150, msg::msgc12150>().id();
    EXPECT_GT(chosen, 0);
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 11"), "id: " + std::to_string(chosen)));
    command("finish 11 " + std::to_string(chosen));
    command("until 7 12:00");
    EXPECT_EQ((get<msg::msgs12150, msg::msgc12150>().task_list_size()), 3)
        << "the pledge stays until the end of the week";
    EXPECT_TRUE(has(ask<msg::msgc12152>("type: 1"), "reward_state: 3"));
}

TEST_F(ServerTest, ComputerControlledDeputyChoosesPledgeInLastMinute) {
    command("post 1");
    const auto chosen = [this] { return get<msg::msgs12150, msg::msgc12150>().id(); };
    command("war 1 3");
    command("until 4 18:58");
    EXPECT_EQ(chosen(), 0);
    // Nobody has chosen at 18:58, and a minute later the choice must be made.
    pass(60);
    EXPECT_GT(chosen(), 0);
}

// All members must see the same progress.
TEST_F(ServerTest, PledgeProgressCountsForAllMembers) {
    command("post 1");
    Player& other = meet("赵云", 60);
    join(*legionOf(player), lordOf(other));
    command("war 1 3");
    const auto offer = get<msg::msgs12150, msg::msgc12150>().task_list();
    // The sums below need a pledge whose counts are added up, so types up to kBuildingsHeld are
    // passed over.
    const auto addsUp = [](int id) {
        return LegionAdvancedTaskConfig::find(id)->progress_type > ProgressType::kBuildingsHeld;
    };
    const auto chosen = std::ranges::find_if(offer, addsUp);
    ASSERT_NE(chosen, offer.end());
    ask<msg::msgc12151>("id: " + std::to_string(*chosen));
    const auto& row = *LegionAdvancedTaskConfig::find(*chosen);
    const auto count = [&](Peer& who, int64_t number) {
        countMission(who, static_cast<ProgressType>(row.progress_type), row.key1, number);
    };
    const auto progress = [&](Player& who) { return askAs<msg::msgc11900>(who, "type: 11"); };
    for (Player* one : {&player, &other}) countFromMember(*one, row.progress_type, 100);
    // The two calls above must leave 100 together, not 200. With a goal of 500, 100 + 399 gives
    // 499, one short of it.
    count(other, row.progress - 101);
    EXPECT_TRUE(has(progress(player), "num: " + std::to_string(row.progress - 1)));
    EXPECT_EQ(progress(player), progress(other));
    EXPECT_EQ(ask<msg::msgc12152>("type: 1"), "err_code: 尚未达到领取条件");
    // Older messages are removed, so that the check below can only find a push caused by the next
    // count.
    clearReceived();
    count(other, row.progress);
    EXPECT_TRUE(player.hasReceived("state: 1")) << "the progress must be pushed immediately";
    // A count of zero after the goal is reached must not take the reward away from either member.
    count(other, 0);
    for (Player* one : {&player, &other}) EXPECT_TRUE(has(askAs<msg::msgc12152>(*one, "type: 1"), "reward_state: 3"));
}
