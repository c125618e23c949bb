/*
 * Covers the rooms in which lords meet for joint fights, and some rules for looks and names. A
 * room is opened, filled by invitation, by a call in the chat or from the list, and its owner
 * starts the fight when the line-ups are saved and the others are ready. Computer-controlled lords
 * act only as time passes, so the tests use pass() to give them time to join and get ready. A
 * second lord from meet() takes the part of another real player and sends his requests with
 * askAs().
 */
#include <algorithm>

#include "Commands.h"
#include "People.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Bag.pb.h"
#include "proto/Chat.pb.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Player.pb.h"
#include "proto/Rank.pb.h"
#include "proto/TeamFight.pb.h"

TEST_F(ServerTest, DrillGroundRewardsPlayerAfterJointFight) {
    // This campaign opens at level 18.
    EXPECT_EQ(ask<msg::msgc12501>("copy_id: 1 copy_level: 1"), "err_code: 现在无法参加这场战斗");
    command("level 30");
    // The first difficulty must be completed before the second.
    EXPECT_EQ(ask<msg::msgc12501>("copy_id: 1 copy_level: 2"), "err_code: 现在无法参加这场战斗");
    EXPECT_TRUE(has(ask<msg::msgc12501>("copy_id: 1 copy_level: 1"), "owner_id: "));
    ask<msg::msgc12509>("friend_id: 60");
    // The owner needs a saved line-up before he can start, which is why the heroes and the line-up
    // follow.
    EXPECT_EQ(ask<msg::msgc12504>(), "err_code: 请先布阵");
    command("heroes 30 6");
    ask<msg::msgc12508>(cards());
    // Enough time for the invited lord to join but not to get ready, as the refusals below show.
    // He is ready two seconds later.
    pass(2.5);
    EXPECT_EQ(ask<msg::msgc12502>("team_id: 25"), "err_code: 您已在队伍中")
        << "he can't join another room while somebody is in his own";
    EXPECT_EQ(ask<msg::msgc12509>("friend_id: 25"), "err_code: 队伍已满或已解散") << "the room has only two places";
    EXPECT_EQ(ask<msg::msgc12504>(), "err_code: 队员尚未全部准备");
    pass(2);
    // Counted after the waiting, so that only the fight lies between the two counts.
    const int64_t gold = countOf(player, Item::gold);
    const auto fight = get<msg::msgs12504, msg::msgc12504>();
    EXPECT_TRUE(fight.iswin());
    EXPECT_GT(fight.report_id_list_size(), 0);
    ASSERT_EQ(fight.fight_player_size(), 2);
    for (const auto& lord : fight.fight_player())
        EXPECT_GT(lord.force_num_init(), 0) << "the soldiers of both lords should be known, even before their fight";
    EXPECT_GT(countOf(player, Item::gold), gold);
    const auto progress = get<msg::msgs12500, msg::msgc12500>();
    // The victory at difficulty 1 has opened difficulty 2, which was refused at the start.
    EXPECT_EQ(progress.copy_progress(0).copy_level(), 2);
    EXPECT_EQ(progress.copy_progress(0).scoring(), 10);
    EXPECT_EQ(progress.copy_progress(0).reward_times(), 2) << "two more victories are rewarded today";
    EXPECT_EQ(ask<msg::msgc12517>("reward_id: 1"), "reward_id: 1");
    EXPECT_EQ(gains(), "金币 +400000, 武将经验 +10000");
    // A reward can be taken only once.
    EXPECT_EQ(ask<msg::msgc12517>("reward_id: 1"), "err_code: 积分不足，或宝箱已领取");
    EXPECT_TRUE(has(ask<msg::msgc12500>(), "reward_record: 1"));
}

TEST_F(ServerTest, BothPlayersInRoomGetRewards) {
    command("level 30");
    command("heroes 30 6");
    Player& other = meet("赵云", 30);
    Command::run(other, "heroes 30 6");
    // Kept as text because the number is used both in requests and in searches.
    const std::string room =
        std::to_string(get<msg::msgs12501, msg::msgc12501>("copy_id: 1 copy_level: 1").team_info().team_id());
    ask<msg::msgc12508>(cards());
    const auto guest = get<msg::msgs12515, msg::msgc12515>().friend_list(0);
    EXPECT_EQ(guest.friend_id(), 100002) << "players should be listed before computer-controlled lords";
    EXPECT_EQ(std::pair(guest.friend_level(), guest.online()), std::pair(30, true));
    // The lord with the highest id in the first legion. The player joins that legion on the next
    // line, which makes him a comrade.
    const Lord& comrade = **std::ranges::max_element(firstLegions().front().members, {}, &Lord::id);
    join(allLegions().at(1), lordOf(player));
    // With the space at the end, a longer id that begins with the same digits doesn't match.
    const std::string own = "friend_id: " + std::to_string(comrade.id) + " ";
    EXPECT_TRUE(has(ask<msg::msgc12515>(), own)) << "the list should also contain the members of his own legion";
    EXPECT_EQ(ask<msg::msgc12509>("friend_id: 100002"), "friend_id: 100002");
    EXPECT_TRUE(other.hasReceived(room)) << "the invitation should appear in the chat";
    EXPECT_TRUE(has(askAs<msg::msgc12502>(other, "team_id: " + room), "role_id: 100002"));
    EXPECT_TRUE(player.hasReceived("role_id: 100002"));
    EXPECT_EQ(ask<msg::msgc12504>(), "err_code: 队员尚未全部准备");
    // The guest has to save a line-up before he can declare himself ready, so the order of the
    // next two requests matters.
    EXPECT_EQ(askAs<msg::msgc12503>(other, "is_ready: true"), "err_code: 请先布阵");
    askAs<msg::msgc12508>(other, cardsOf(other));
    askAs<msg::msgc12503>(other, "is_ready: true");
    EXPECT_EQ(askAs<msg::msgc12504>(other), "err_code: 只有队长才能进行此操作")
        << "only the owner of the room can start the fight";
    const int64_t gold = countOf(player, Item::gold), others = countOf(other, Item::gold);
    // The owner gets the result as a reply and the guest gets it without asking.
    EXPECT_TRUE(has(ask<msg::msgc12504>(), "iswin: true"));
    EXPECT_TRUE(other.hasReceived("iswin: true"));
    EXPECT_GT(countOf(player, Item::gold), gold) << "the reward should arrive before the player can close the game";
    EXPECT_GT(countOf(other, Item::gold), others);

    // The other player leaves and doesn't return. The server still runs rules for him, see asPlayer(). This must not
    // keep him in the room.
    other.leave();
    // Runs an empty rule for him in each of the 40 seconds, so that the server has a reason to
    // take him for active.
    for (int second = 0; second < 40; ++second) {
        asPlayer(100002, [](Peer&) {});
        pass(1);
    }
    EXPECT_FALSE(has(ask<msg::msgc12516>(), "100002"));
    EXPECT_EQ(ask<msg::msgc12509>("friend_id: 100002"), "err_code: 对方无法加入您的队伍") << "he is offline";
    const auto guests = get<msg::msgs12515, msg::msgc12515>().friend_list();
    const auto* gone = findIn(guests, 100002, &msg::msgfriendinfo::friend_id);
    // The lord must still be listed, only as offline. The check also guards the pointer that is
    // used below.
    ASSERT_TRUE(gone);
    EXPECT_FALSE(gone->online());
}

// Both players have a room of their own, in the drill ground or in a tower, and each invites the other.
TEST_F(ServerTest, PlayerWithOwnRoomCanAcceptInvitation) {
    Player& other = meet("赵云", 60);
    for (Player* lord : {&player, &other}) {
        Command::run(*lord, "level 60");
        Command::run(*lord, "heroes 60 6");
    }
    // Type 1 is the drill ground and the others are towers. Their requests differ, so the three
    // functions below hide the difference and the checks stay the same.
    for (const int type : {1, 2, 3}) {
        SCOPED_TRACE(type);
        const bool isGround = type == 1;
        const std::string kind = "team_type: " + std::to_string(type);
        // Opens a room for the lord and returns its number.
        const auto open = [&](Player& lord) {
            if (isGround)
                return getAs<msg::msgs12501, msg::msgc12501>(lord, "copy_id: 1 copy_level: 1").team_info().team_id();
            return getAs<msg::msgs13701, msg::msgc13701>(lord, "op_type: 1 def_team_id: 1 " + kind)
                .team_list(0)
                .team_id();
        };
        // An invitation to a tower names the room. In the drill ground only the invited lord is
        // given.
        const auto call = [&](Player& lord, int64_t room, Player& friendly) {
            const std::string whom = "friend_id: " + std::to_string(friendly.role().id);
            return isGround ? askAs<msg::msgc12509>(lord, whom)
                            : askAs<msg::msgc13708>(lord, whom + " team_id: " + std::to_string(room));
        };
        const auto come = [&](Player& lord, int64_t room) {
            const std::string where = "team_id: " + std::to_string(room);
            return isGround ? askAs<msg::msgc12502>(lord, where)
                            : askAs<msg::msgc13701>(lord, "op_type: 2 " + kind + " " + where);
        };
        // Both rooms exist and both invitations are sent before anybody moves, so the player has
        // to give up his own room to accept.
        const int64_t own = open(player), others = open(other);
        EXPECT_FALSE(has(call(player, own, other), "err_code"));
        EXPECT_FALSE(has(call(other, others, player), "err_code"));
        EXPECT_EQ(come(player, own), "err_code: 您已在队伍中") << "he is already in this room";
        // The reply lists the owner of the other room, so the player has really changed rooms.
        EXPECT_TRUE(has(come(player, others), "role_id: 100002"));
        EXPECT_TRUE(other.hasReceived("role_id: " + std::to_string(player.role().id)));
        if (!isGround) {  // only the owner of the room can change it and send others away
            const std::string room = "team_id: " + std::to_string(others) + " ";
            EXPECT_EQ(ask<msg::msgc13704>(room + "role_id: 100002"), "err_code: 只有队长才能进行此操作");
            EXPECT_EQ(ask<msg::msgc13707>(room + "is_open: true"), "err_code: 只有队长才能进行此操作");
            // The player is 100001 here. The owner may send him away, and he is told about it.
            askAs<msg::msgc13704>(other, room + "role_id: 100001");
            EXPECT_TRUE(player.hasReceived(room + "role_id: 100001"));
        }
        EXPECT_EQ(come(other, own), "err_code: 队伍已满或已解散") << "the room should have closed when its owner left";
    }
}

TEST_F(ServerTest, NewRoomShowsFightPowerOfSavedLineUp) {
    command("level 30");
    command("heroes 30 6");
    ask<msg::msgc12501>("copy_id: 1 copy_level: 1");
    ask<msg::msgc12508>(cards());
    // The player leaves the room. The line-up isn't sent again for the next one, so the power
    // shown there must come from the saved heroes.
    ask<msg::msgc12514>();
    const auto room = get<msg::msgs12501, msg::msgc12501>("copy_id: 1 copy_level: 1").team_info();
    EXPECT_GT(room.role_list(0).fight_power(), 0);
}

TEST_F(ServerTest, HigherDifficultyGivesMoreGold) {
    command("level 64");
    command("heroes 60 12");
    std::vector<int64_t> pay;
    // The third fight repeats the first difficulty: its reward must fall back from 88000 to 80000,
    // so it depends on the chosen difficulty and not on the highest one reached.
    for (const char* hard : {"1", "2", "1"}) {  // an easier difficulty can be repeated
        ask<msg::msgc12501>(std::string("copy_id: 1 copy_level: ") + hard);
        ask<msg::msgc12508>(cards());
        const auto fight = get<msg::msgs12504, msg::msgc12504>();
        ASSERT_TRUE(fight.iswin());
        pay.push_back(fight.raward_list(0).num());
        // Leaves the room before the next one is opened.
        ask<msg::msgc12514>();
    }
    EXPECT_EQ(pay, (std::vector<int64_t>{80000, 88000, 80000}));
}

TEST_F(ServerTest, BeastsToHuntCanBeChangedOnlyAfterHunt) {
    command("level 64");
    command("heroes 60 12");
    EXPECT_EQ(ask<msg::msgc12522>("type: 1"), "err_code: 尚未讨伐神兽，无需更换");
    // One complete hunt, from opening the room to leaving it. The player hunts alone.
    const auto hunt = [this] {
        ask<msg::msgc12501>("copy_id: 11 copy_level: 101");
        ask<msg::msgc12508>(cards());
        EXPECT_TRUE((get<msg::msgs12504, msg::msgc12504>().iswin()));
        ask<msg::msgc12514>();
    };
    for (int changes = 0; changes < 3; ++changes) {
        hunt();
        const std::string beasts = ask<msg::msgc12522>("type: 1");
        // After a change no beast may count as hunted, so both texts are checked.
        EXPECT_TRUE(has(beasts, "is_challenge: false"));
        EXPECT_FALSE(has(beasts, "is_challenge: true"));
        // After the third change the daily limit is used up too, so the reason for a refusal would
        // no longer be certain.
        if (changes < 2)
            EXPECT_EQ(ask<msg::msgc12522>("type: 1"), "err_code: 尚未讨伐神兽，无需更换") << "only once per hunt";
    }
    // Another hunt removes the first reason for a refusal, so only the limit is left.
    hunt();
    EXPECT_EQ(ask<msg::msgc12522>("type: 1"), "err_code: 今日更换次数已用完") << "only three times a day";
}

TEST_F(ServerTest, OnlyLeaderOfHuntUsesUpLeaderRewards) {
    Player& other = meet("赵云", 64);
    for (Player* lord : {&player, &other}) {
        Command::run(*lord, "level 64");
        Command::run(*lord, "heroes 60 6");
    }
    // The player opens the room, which makes him the leader. The other lord only joins.
    const std::string room =
        std::to_string(get<msg::msgs12501, msg::msgc12501>("copy_id: 11 copy_level: 101").team_info().team_id());
    ask<msg::msgc12508>(cards());
    askAs<msg::msgc12502>(other, "team_id: " + room);
    askAs<msg::msgc12508>(other, cardsOf(other));
    askAs<msg::msgc12503>(other, "is_ready: true");
    ASSERT_TRUE((get<msg::msgs12504, msg::msgc12504>().iswin()));
    // The leader gets twice the reward of his companion.
    EXPECT_EQ(gains(), "兽魂 +200");
    EXPECT_EQ(other.gains(), "兽魂 +100");
    // The hunt is the last entry in the progress list.
    const auto left = [](const msg::msgs12500& reply) {
        return reply.copy_progress().rbegin()->captain_reward_times();
    };
    // The leader has used one of three rewards, while the other lord keeps his three although he
    // fought too.
    EXPECT_EQ(left(get<msg::msgs12500, msg::msgc12500>()), 2);
    EXPECT_EQ(left(getAs<msg::msgs12500, msg::msgc12500>(other)), 3);
}

TEST_F(ServerTest, PlayersCanAnswerCallBeforeComputerLords) {
    command("level 30");
    Player& other = meet("赵云", 30);
    const std::string id =
        std::to_string(get<msg::msgs12501, msg::msgc12501>("copy_id: 1 copy_level: 1").team_info().team_id());
    ask<msg::msgc10803>("channel: 3 type: 8 content: 'room " + id + "'");
    EXPECT_TRUE(other.hasReceived("room " + id));
    // Ten seconds after the call the place is still free, so a real player has time to answer.
    pass(10);
    EXPECT_EQ((get<msg::msgs12516, msg::msgc12516>().team().role_list_size()), 1);
    // He names only the campaign and not a room. The reply is empty, so the next check looks at
    // what the owner was told.
    EXPECT_EQ(askAs<msg::msgc12513>(other, "copy_id: 1"), "")
        << "the room with the other player should come first in the list";
    EXPECT_TRUE(player.hasReceived("role_id: 100002"));
    // The other lord leaves and is then invited back, but he never answers.
    askAs<msg::msgc12514>(other);
    ask<msg::msgc12509>("friend_id: 100002");
    pass(22);
    pass(5);
    // 27 seconds after the invitation nobody may have taken the place. Ten seconds later a
    // computer-controlled lord must have.
    EXPECT_EQ((get<msg::msgs12516, msg::msgc12516>().team().role_list_size()), 1)
        << "the place of the invited player should stay free for a while";
    pass(5);
    pass(5);
    EXPECT_EQ((get<msg::msgs12516, msg::msgc12516>().team().role_list_size()), 2)
        << "a computer-controlled lord should have joined";
}

TEST_F(ServerTest, SecondCallDoesNotDelayAnswerToFirst) {
    command("level 30");
    command("heroes 30 6");
    Player& other = meet("赵云", 30);
    ask<msg::msgc12501>("copy_id: 1 copy_level: 1");
    pass(0.5);
    // Seconds after each call. The client allows a call about every 30 seconds.
    for (const double pause : {29.6, 3.0}) {
        ask<msg::msgc10803>("channel: 3 type: 8 content: 'room'");
        EXPECT_TRUE(other.hasReceived("room"));
        pass(pause);
    }
    pass(2);
    EXPECT_EQ((get<msg::msgs12516, msg::msgc12516>().team().role_list_size()), 2);
}

TEST_F(ServerTest, JoinedRoomMatchesListedRoom) {
    command("level 64");
    for (const int campaign : {2, 8, 11}) {  // campaign 11 contains the beasts
        const auto rooms = get<msg::msgs12512, msg::msgc12512>("copy_id: " + std::to_string(campaign)).team_list();
        // The last room is used below, so the list must not be empty.
        ASSERT_GT(rooms.size(), 0) << campaign;
        const msg::msgteaminfo& last = *rooms.rbegin();
        const auto joined =
            get<msg::msgs12502, msg::msgc12502>("team_id: " + std::to_string(last.team_id())).team_info();
        EXPECT_EQ(joined.copy_id(), campaign);
        EXPECT_EQ(joined.copy_level(), last.copy_level());
        EXPECT_EQ(joined.owner_id(), last.owner_id());
        // The owner and the player.
        EXPECT_EQ(joined.role_list_size(), 2);
        // The player has to leave before he can join a room of the next campaign.
        ask<msg::msgc12514>();
    }
    const auto beasts = get<msg::msgs12512, msg::msgc12512>("copy_id: 11");
    EXPECT_EQ(beasts.team_list().rbegin()->copy_level(), 103);  // there are rooms for each beast
}

TEST_F(ServerTest, AppearancesCostDiamondsAndExpire) {
    const auto wear = [this](const std::string& look) { return ask<msg::msgc10214>(look); };
    EXPECT_EQ(wear("type: 1 id: 101"), "err_code: 尚未拥有该外观");
    EXPECT_EQ(wear("type: 5 id: 9"), "err_code: 尚未拥有该外观");
    // Exactly the price of the frame, as the balance is 0 afterwards.
    setAttrs(player, {{PlayerAttr::diamond, 2994}});
    // Choosing a frame that can be bought also pays for it. The two looks above were refused
    // instead.
    EXPECT_TRUE(has(wear("type: 3 id: 101"), "type: 3 id: 101 end_time: "));
    EXPECT_EQ(countOf(player, Item::diamond), 0);
    // More days than the frame lasts, so it must be gone.
    pass(8.0 * 86400);
    EXPECT_EQ(attrOf(player, PlayerAttr::effect), 0);

    giveItems(player, {{1062, 2}});
    // Both items are used at once and their days add up. After a day and a half the look would be
    // gone if only one had counted.
    ask<msg::msgc10603>("id: " + std::to_string(uidOf(player, 1062)) + " num: 2");
    EXPECT_EQ(attrOf(player, PlayerAttr::mounticon), 3);
    pass(1.5 * 86400);
    EXPECT_EQ(attrOf(player, PlayerAttr::mounticon), 3);
    // This look has -1 in place of a time when it ends.
    EXPECT_EQ(wear("type: 5 id: 1"), "type: 5 id: 1 end_time: -1");
}

TEST_F(ServerTest, SpareItemsForPermanentLookArePaidInDiamonds) {
    constexpr int kTower = 1059, kForOneDay = 1062;
    setAttrs(player, {{PlayerAttr::diamond, 0}});
    // Returns the whole balance and not what the items brought, so the expected values below are
    // running totals.
    const auto useAll = [this](int item, int count) {
        giveItems(player, {{item, count}});
        ask<msg::msgc10603>("id: " + std::to_string(uidOf(player, item)) + " num: " + std::to_string(count));
        return countOf(player, Item::diamond);
    };
    EXPECT_EQ(useAll(kForOneDay, 2), 0);  // each of the two items gives one day
    // The first item gives the permanent look and the second is spare, which brings 300 diamonds.
    // The one used below is spare as well, so the total becomes 600.
    EXPECT_EQ(useAll(kTower, 2), 300);
    EXPECT_EQ(useAll(kTower, 1), 600);
}

TEST_F(ServerTest, ExpiredFrameIsHiddenFromOthers) {
    Player& other = meet("赵云", 60);
    setAttrs(other, {{PlayerAttr::diamond, 2994}});
    askAs<msg::msgc10214>(other, "type: 3 id: 101");
    // He leaves with the frame on and doesn't come back, so none of his own requests can remove
    // it.
    other.leave();
    const auto seen = [this] {
        const auto board = get<msg::msgs11600, msg::msgc11600>("type: 3 start_index: 1 end_index: 99");
        const auto* place = findIn(board.rank_list(), 100002, &msg::msgrankrank::role_id);
        // -1 means that he isn't on the board at all, which differs from 0 for a lord without a
        // frame.
        return place ? place->role_effect() : -1;
    };
    EXPECT_EQ(seen(), 101);
    pass(8.0 * 86400);
    EXPECT_EQ(seen(), 0) << "the frame should also expire while its owner is offline";
}

TEST_F(ServerTest, RenamingIsRefusedWithoutEnoughDiamonds) {
    setAttrs(player, {{PlayerAttr::diamond, 250}});
    // A forbidden name costs nothing: the 50 diamonds left below are 250 minus the 200 for the one
    // accepted name.
    EXPECT_EQ(ask<msg::msgc10210>("name: \"客服一号\""), "err_code: 名字中有禁用词");
    EXPECT_EQ(ask<msg::msgc10210>("name: \"Xuande\""), "name: \"Xuande\"");
    EXPECT_EQ(countOf(player, Item::diamond), 50);
    // 50 diamonds are too few for another 200, and the name must stay as it was.
    EXPECT_NE(ask<msg::msgc10210>("name: \"Zhaolie\""), "name: \"Zhaolie\"");
    EXPECT_EQ(player.role().info.name(), "Xuande");
}
