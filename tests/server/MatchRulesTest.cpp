/*
 * Plays matches and the team building before them through the same requests that a client sends,
 * and checks tiers, rewards, alliances and war boxes. A test either forms a team by messages, or
 * builds a Realm::Setup and enters the realm directly when it needs certain lords and towns. Time
 * moves only through pass, and commands such as world_end force a result. Answers come back from
 * ask or get, while messages that the server sends unasked are found with last or hasReceived.
 * Lords have to enter a match before the map can be read, and a match has to end before the same
 * lord begins another.
 */
#include <fmt/format.h>
#include <google/protobuf/text_format.h>

#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "contests/MatchTeam.h"
#include "contests/Tier.h"
#include "heroes/Heroes.h"
#include "items/WarBoxes.h"
#include "legion/Legions.h"
#include "proto/Chat.pb.h"
#include "proto/Friend.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/WarBoxConfig.h"
#include "shared/war/CityConfig.h"
#include "shared/war/WorldTables.h"
#include "war/OwnRealm.h"
#include "war/Wars.h"

namespace {

class MatchRulesTest : public ServerTest {
protected:
    // Finds the newest message of this type that the player was sent and parses it back from its
    // text. It relies on player.names and player.texts having matching indexes, so a test that
    // empties only one of them can't use it afterwards.
    template <class Message>
    Message last() {
        Message message;
        // The full name is "msg.msgs11207", for example, but the recorded names lack the package,
        // so the first four characters are cut off.
        const std::string name = message.GetTypeName().substr(4);
        // The index is tested before it is lowered, so the loop runs from the newest entry down to
        // 0 and also ends properly for an empty list.
        for (size_t i = player.names.size(); i-- > 0;) {
            if (player.names[i] != name) continue;
            EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(player.texts[i], &message));
            return message;
        }
        // ADD_FAILURE marks the test as failed but doesn't stop it, so the caller goes on with an
        // empty message.
        ADD_FAILURE() << name << " was not sent";
        return message;
    }
    // Starts a match of these players and five computer-controlled lords. The first two players are allies, and their
    // main towns are neighbours.
    static void playTogether(const std::vector<Peer*>& players) {
        // Towns go to lords by position: players[0] gets 33 and players[1] gets 34. There must be
        // at least two players, because both are read here for the alliance.
        Realm::Setup setup{.towns = {33, 34}, .allies = {{players[0]->role().id, players[1]->role().id}}};
        for (Peer* peer : players) {
            setup.lords.push_back(lordOf(*peer));
            setup.players.push_back(asRealmPlayer(*peer));
        }
        // The computer-controlled lords are added after the players, otherwise they would take the
        // positions that belong to the towns 33 and 34.
        for (int64_t id = 1; id <= 5; ++id) setup.lords.push_back(*findComputerLord(id));
        Realm& realm = wars<Realm>().begin(std::make_shared<Realm>(setup));
        for (Peer* peer : players) enterRealm(*peer, realm);
    }
};

}  // namespace

TEST_F(MatchRulesTest, StarsAndTiersFollowTheScore) {
    const struct {
        int tier, score, tierAfter, scoreAfter;
        // A star needs 20 points on the tiers 2 to 7, and 40 on the highest tier.
    } kCases[] = {{3, 45, 5, 5}, {3, 20, 4, 0}, {4, -5, 3, 15}, {4, -20, 3, 0}, {1, -50, 1, 0}, {25, 90, 25, 10}};
    // Tier 3 with 45 points passes two tiers at 20 each and keeps 5. Tier 4 with -5 falls back to
    // tier 3 and has 20 - 5 = 15 there. Tier 1 can't fall further, so -50 leaves 0. The rows also
    // need setTier to begin at score 0, or the 5 points left by the first row would show up in the
    // second.
    for (const auto& row : kCases) {
        SCOPED_TRACE(row.tier);
        setTier(player, row.tier);
        addScore(player, row.score);
        EXPECT_EQ(tierOf(player).now, row.tierAfter);
        EXPECT_EQ(tierOf(player).score, row.scoreAfter);
    }
    // This belongs to the last row: on the highest tier, 90 points give two stars at 40 each, and
    // 10 remain. The tier itself stays at 25.
    EXPECT_EQ(tierOf(player).star, 2);
}

TEST_F(MatchRulesTest, TierPaysDailySalaryAndOneBox) {
    setTier(player, 5);
    ask<msg::msgc11215>();
    EXPECT_EQ(gains(), "战功 +3000, 犒军酒 +5");
    EXPECT_EQ(ask<msg::msgc11215>(), "err_code: 奖励已经领取");
    ask<msg::msgc11216>("rank_level: 5");
    EXPECT_EQ(gains(), "武将经验 +60000, 升星石 +200, 犒军酒 +3");
    EXPECT_EQ(ask<msg::msgc11216>("rank_level: 5"), "err_code: 奖励已经领取");
    EXPECT_EQ(ask<msg::msgc11216>("rank_level: 6"), "err_code: 尚未达到该官职")
        << "the player hasn't reached this tier";
    // The lord falls below tier 4 before he asks for its box. He has skipped that box so far, so
    // it is still unclaimed.
    setTier(player, 3);
    EXPECT_FALSE(has(ask<msg::msgc11216>("rank_level: 4"), "err_code")) << "his highest tier counts";
    // The list is in order of tiers, not of claims, since box 5 was taken before box 4. The
    // highest tier stays 5 although the lord is now on tier 3.
    EXPECT_EQ(ask<msg::msgc11217>(), "is_reward: true reward_rank_list: 4 reward_rank_list: 5 max_rank: 5");
    pass(86400);
    EXPECT_FALSE(has(ask<msg::msgc11215>(), "err_code")) << "the salary is paid every day";
}

TEST_F(MatchRulesTest, InvitedLordGetsReadyAndMatchGivesReward) {
    ask<msg::msgc11201>("relation_type: 1");
    EXPECT_EQ(ask<msg::msgc11201>("relation_type: 1"), "err_code: 您已经在队伍中");
    ask<msg::msgc11200>();
    const auto friends = last<msg::msgs11200>().friend_info_list();
    ASSERT_EQ(friends.size(), 5);  // lords without Role::isNewcomer begin with five friends
    EXPECT_EQ(ask<msg::msgc11209>("friend_id_list: " + std::to_string(friends[0].friend_id())),
              "err_code: 对方无法加入您的队伍");
    // Unlike the first friend, the last one in the list accepts the invitation.
    ask<msg::msgc11209>("friend_id_list: " + std::to_string(friends[4].friend_id()));
    ask<msg::msgc11203>("is_ready: true");
    // The invited lord needs a few seconds: after 3 he isn't ready yet, after 5 in total he is. A
    // start in between must be refused.
    pass(3);
    EXPECT_EQ(ask<msg::msgc11204>(), "err_code: 还有队员没有准备");
    pass(2);
    EXPECT_EQ(ask<msg::msgc11204>(), "");
    EXPECT_EQ(ask<msg::msgc11201>(), "err_code: 您的上一场争霸赛尚未结束");  // the player is already in a match
    const auto map = get<msg::msgs11100, msg::msgc11100>();
    const int64_t started = map.start_time();
    // The ids are kept now because the map is gone after the match. Both lists are sorted before
    // the comparison, so the order in which the lords are sent doesn't matter.
    std::vector<int64_t> onMap;
    for (const auto& role : map.role_list()) onMap.push_back(role.id());
    std::ranges::sort(onMap);
    pass(30);
    EXPECT_EQ(ask<msg::msgc11126>(), "item_id_list: 101 item_id_list: 107 item_num_list: 3000 item_num_list: 500");
    EXPECT_EQ(gains(), "金币 +3000, 战功 +500") << "the first box opens at once";
    reload(World::instance().states);
    EXPECT_EQ(ask<msg::msgc11126>(), "err_code: 没有可以打开的宝箱") << "after a restart, the box is still open";
    command("world_end");
    const msg::msgmapresult result = last<msg::msgs11207>().map_result();
    EXPECT_TRUE(result.is_master());
    EXPECT_EQ(result.rank_level(), tierOf(player).now);
    // Protobuf messages have no equality operator, so rewards are compared as text. Their order
    // counts too.
    const auto textsOf = [](const auto& items) {
        std::vector<std::string> texts;
        for (const auto& item : items) texts.push_back(item.ShortDebugString());
        return texts;
    };
    EXPECT_EQ(textsOf(result.reward().master_reward()), textsOf(result.reward().win_reward()));
    EXPECT_EQ(result.start_time(), started) << "the beginning, not the end";
    std::vector<int64_t> there;
    for (const auto& score : result.score_list()) there.push_back(score.id());
    std::ranges::sort(there);
    EXPECT_EQ(there, onMap) << "the lords who were on the map";
    const auto card = get<msg::msgs10907, msg::msgc10907>("role_id: " + std::to_string(player.role().id));
    EXPECT_EQ(card.friend_detail().battle_info().match_num(), 1);
    EXPECT_EQ(card.friend_detail().battle_info().cur_rank_level(), result.rank_level());
}

TEST_F(MatchRulesTest, MatchRewardGrowsWithTimeAndTowns) {
    // Plays one match and returns the merit (item 107) from its base and time rewards. The lord
    // owns the given number of towns, including his main town, and stays for the given number of
    // seconds.
    const auto merit = [this](double seconds, int towns) {
        ask<msg::msgc11201>();
        ask<msg::msgc11204>();
        const auto map = get<msg::msgs11100, msg::msgc11100>();
        for (const auto& town : map.city_list()) {
            // The counter falls only at towns without an owner, because && stops early at the
            // others. With towns = 1 it reaches 0 at once and nothing is taken; with towns = 4 it
            // allows 3 more towns, which makes 4 with the main town.
            if (town.owner_id() == 0 && --towns > 0) command("world_town " + std::to_string(town.city_id()));
        }
        if (seconds > 0) pass(seconds);
        // State 2 is not a victory, so the lord gets no reward for winning that could hide the
        // effect of time and towns.
        command("world_end 2");
        const msg::msgmapreward reward = last<msg::msgs11207>().map_result().reward();
        EXPECT_EQ(reward.time_reward().empty(), seconds == 0);
        EXPECT_EQ(lettersBrought("奖励补发", 107) > 0, seconds > 0) << "the boxes that he hasn't opened";
        int64_t sum = 0;
        for (const auto& source : {reward.base_reward(), reward.time_reward()}) {
            for (const auto& item : source) sum += item.id() == 107 ? item.num() : 0;
        }
        return sum;
    };
    EXPECT_EQ(merit(0, 1), 0) << "surrendered at once";
    // This match is the base for comparison. The next two change one value each, first the time
    // and then the towns, so each effect is seen by itself.
    const int64_t some = merit(600, 1);
    EXPECT_GT(some, 0);
    EXPECT_GT(merit(1200, 1), some);
    EXPECT_GT(merit(600, 4), some);
}

TEST_F(MatchRulesTest, MatchRewardContainsKillsAndAssists) {
    Player& ally = meet("关云长", 57);
    playTogether({&player, &ally});
    // The first argument is the defeated lord, the second the one who defeats him. The player gets
    // one kill here, and the two kills of his ally below count as assists for him.
    realmOf(player)->defeat(1, player.role().id);
    for (const int64_t lord : {2, 3}) realmOf(player)->defeat(lord, ally.role().id);
    command("world_end");
    EXPECT_EQ(gains(), "金币 +13000, 君主经验 +50, 战功 +40000, 兵法书 +20")
        << "this includes the reward for the victory";
    const msg::msgmapresult result = last<msg::msgs11207>().map_result();
    // Maps each title to the lord who holds it. The player has the id 100001 and his ally 100002.
    std::map<int, int64_t> titles;
    for (const auto& score : result.score_list()) {
        for (const int title : score.title_list()) titles[title] = score.id();
    }
    EXPECT_EQ(titles, (std::map<int, int64_t>{{1, 100002}, {2, 100002}, {3, 100002}, {4, 100001}}))
        << "the ally has the most towns, the best rating and the most kills, and the player the most assists";
    const msg::msgmapreward& reward = result.reward();
    std::map<int64_t, int64_t> paid;
    for (const auto& item : reward.kill_reward()) paid[item.id()] = item.num();
    // A kill pays 10 of item 104 and 10000 of item 107, and an assist pays half of that. With one
    // kill and two assists this makes 20 and 20000.
    EXPECT_EQ(paid, (std::map<int64_t, int64_t>{{104, 10 + 2 * 5}, {107, 10000 + 2 * 5000}}));
    const msg::msgmatchscore& own = result.score_list(0);
    // The rating is 50 for the match, 12 for the kill, 5 for each assist and 2 for each town. A
    // lord with only his main town and no kills therefore has 52.
    EXPECT_EQ(std::tuple(own.kill(), own.assist(), own.pingfen()),
              std::tuple(1, 2, 50 + 12 + 2 * 5 + 2 * own.city_num()));
    EXPECT_EQ(std::tuple(own.rank_level(), own.star(), own.score(), result.match_type()), std::tuple(5, 0, 14, 5))
        << "before the match";
    // He had 14 points on tier 5. With 35 more he has 49, which is two stars at 20 points and a
    // rest of 9.
    EXPECT_EQ(std::tuple(result.rank_level(), result.star(), result.score()), std::tuple(7, 0, 9))
        << "35 points more; two stars lead to the next two tiers";
    // The 30 points for the victory and 5 for kills are the 35 points of the previous check.
    EXPECT_EQ(std::tuple(result.win_add_score(), result.kill_add_score(), result.is_ally()), std::tuple(30, 5, true));
}

TEST_F(MatchRulesTest, LostMatchTakesNoMorePointsThanPlayerHas) {
    // A defeat costs 10 points. On tier 1 there is no lower tier to take them from, so only the
    // points at hand are lost: 0 or 4. On tier 2 with score 0 the full 10 are lost, because the
    // lord can fall to tier 1.
    for (const auto& [tier, score, lost] : {std::tuple(1, 0, 0), std::tuple(1, 4, -4), std::tuple(2, 0, -10)}) {
        setTier(player, tier);
        addScore(player, score);
        ask<msg::msgc11201>();
        ask<msg::msgc11204>();
        command("world_end 2");
        EXPECT_EQ(last<msg::msgs11207>().map_result().win_add_score(), lost);
    }
}

TEST_F(MatchRulesTest, SeasonAndCardSumUpMatches) {
    // The defeat stands in third place so that the longest run of victories (2) differs from their
    // total (3).
    for (const char* state : {"1", "1", "2", "1"}) {
        ask<msg::msgc11201>();
        ask<msg::msgc11204>();
        command(std::string("world_end ") + state);
    }
    EXPECT_EQ(timesDone(player, ProgressType::kMatchWon), 3);
    const auto season = [this] { return get<msg::msgs10209, msg::msgc10209>().info(); };
    // The score fits three victories at 30 points and one defeat at -10. The number of towns is 1
    // although four matches were played, so it isn't a sum.
    EXPECT_EQ(season().ShortDebugString(),
              "score: 80 kill: 0 assist: 0 city_num: 1 match_num: 4 win_num: 3 "
              "max_continue_win_num: 2 master_win_num: 3");
    const auto card = [this] {
        const std::string self = "role_id: " + std::to_string(player.role().id);
        return get<msg::msgs10907, msg::msgc10907>(self).friend_detail().battle_info();
    };
    // The card shows the rating divided by ten, as an average over the matches.
    EXPECT_EQ(std::tuple(card().match_num(), card().win_num(), card().max_continue_win_num(), card().pingfen()),
              std::tuple(4, 3, 2, 5.2))
        << "each match has a rating of 52";
    // After 30 days a new season has begun and its counters are empty, while the card still covers
    // all matches.
    pass(30 * 86400);
    EXPECT_EQ(season().match_num(), 0);
    EXPECT_EQ(card().match_num(), 4);
}

TEST_F(MatchRulesTest, LordsInMatchHaveSimilarLevels) {
    // The ranges aren't symmetrical: level 28 allows two levels below and one above, level 57 two
    // on both sides, and level 83 three below and one above.
    for (const auto& [level, low, high] : {std::tuple(28, 26, 29), std::tuple(57, 55, 59), std::tuple(83, 80, 84)}) {
        SCOPED_TRACE(level);
        command("level " + std::to_string(level));
        ask<msg::msgc11201>();
        ask<msg::msgc11204>();
        const auto map = get<msg::msgs11100, msg::msgc11100>();
        EXPECT_GE(map.role_list_size(), 8);
        for (const auto& role : map.role_list()) {
            EXPECT_GE(role.level(), low) << role.name();
            EXPECT_LE(role.level(), high) << role.name();
            const auto card = get<msg::msgs10907, msg::msgc10907>("role_id: " + std::to_string(role.id()));
            // The map and the lord's card get the server id separately, so both must name the same
            // server.
            EXPECT_EQ(role.server_id(), card.friend_detail().server_id()) << role.name();
        }
        command("world_end");
    }
}

TEST_F(MatchRulesTest, MainTownChangesBetweenMatches) {
    command("level 62");  // MatchingRoomConfig lists no main towns for this level
    std::set<int64_t> homes;
    for (int match = 0; match < 4; ++match) {
        ask<msg::msgc11201>();
        ask<msg::msgc11204>();
        homes.insert(get<msg::msgs11100, msg::msgc11100>().main_city());
        command("world_end");
    }
    // The towns may repeat, so one repetition in four matches is accepted.
    EXPECT_GE(homes.size(), 3);
}

TEST_F(MatchRulesTest, TeamMembersBeginInNeighbouringTowns) {
    for (const int level : {28, 62}) {  // MatchingRoomConfig lists main towns for level 28, but not for level 62
        command("level " + std::to_string(level));
        // The team is put together directly and handed to playMatch, so no invitations or waiting
        // for readiness are needed.
        msg::msgroominfo team = roomOfOne(player);
        team.add_role_list()->set_role_id(1);
        team.add_role_list()->set_role_id(2);
        team.add_master(player.role().id);
        playMatch(team);
        const auto map = get<msg::msgs11100, msg::msgc11100>();
        const auto& beside = CityConfig::find(map.main_city())->neighborhood;
        std::set<int64_t> homes;
        for (const int64_t id : {1, 2}) homes.insert(findIn(map.role_list(), id, &msg::msgmaprole::id)->main_city());
        // The lords 1 and 2 must have different towns. Without this check, both could be in the
        // same neighbouring town and the loop below would still pass.
        EXPECT_EQ(homes.size(), 2u);
        for (const int64_t home : homes) EXPECT_EQ(std::ranges::count(beside, home), 1) << home;
        command("world_end");
    }
}

TEST_F(MatchRulesTest, PlayerHasComradesOnlyIfTeamIncludesLegionMember) {
    command("post 1");
    std::set<bool> seen;
    for (const Lord& lord : lords()) {
        const LegionState* legion = legionOf(lord.id);
        const bool isComrade = legion && legion->id == legionOf(player)->id;
        // Only the first lord of each kind gets a match, so two matches are enough for the whole
        // list. The player himself is skipped before the insertion; otherwise he would count as
        // his own comrade and use up that case.
        if (lord.id == player.role().id || !seen.insert(isComrade).second) continue;
        msg::msgroominfo team = roomOfOne(player);
        team.add_role_list()->set_role_id(lord.id);
        playMatch(team);
        EXPECT_EQ(selfOf(player).hasComrades, isComrade) << lord.name;
        command("world_end");
    }
    // Makes sure that both kinds of lords were found, since the loop would also pass if one kind
    // were missing.
    EXPECT_EQ(seen.size(), 2u);
}

TEST_F(MatchRulesTest, NewCaptainStartsMatchWhenAllAreReady) {
    ask<msg::msgc11201>("relation_type: 1");
    ask<msg::msgc11209>("friend_id_list: 58 relation_type: 1");
    ask<msg::msgc11203>("is_ready: true");
    // Lord 58 is controlled by the computer and needs this time to join and get ready.
    pass(5);
    // The player hands the team over and sends no start request himself, so the msgs11204 counted
    // below comes from the new captain. It must arrive exactly once.
    ask<msg::msgc11210>("target_id: 58");
    EXPECT_EQ(last<msg::msgs11208>().room().owner_id(), 58);
    pass(3);
    EXPECT_EQ(std::ranges::count(received(), "msgs11204"), 1);
}

TEST_F(MatchRulesTest, OnlyLeaderStartsMatchAndChangesTeam) {
    command("level 57");
    Player& member = meet("关云长", 57);
    ask<msg::msgc11201>("relation_type: 1");
    ask<msg::msgc11209>("friend_id_list: 100002 relation_type: 1");
    askAs<msg::msgc11202>(member, "friend_id: 100001 agree: true");
    constexpr const char* kOnlyLeader = "err_code: 只有队长才能进行此操作";
    EXPECT_EQ(askAs<msg::msgc11204>(member), kOnlyLeader);
    // The target decides who may send this request. A member can't send away the captain, but with
    // his own id, as below, he leaves the team.
    EXPECT_EQ(askAs<msg::msgc11206>(member, "target_id: 100001"), kOnlyLeader);
    EXPECT_EQ(askAs<msg::msgc11210>(member, "target_id: 100002"), kOnlyLeader);
    // The captain passes the check that stopped the member, and is refused only because the member
    // isn't ready.
    EXPECT_EQ(ask<msg::msgc11204>(), "err_code: 还有队员没有准备");
    askAs<msg::msgc11206>(member, "target_id: 100002");
    EXPECT_EQ(ask<msg::msgc11206>("target_id: 100002"), "err_code: 查无此人") << "the member has left the team";
    EXPECT_EQ(ask<msg::msgc11210>("target_id: 100002"), "err_code: 查无此人");
}

TEST_F(MatchRulesTest, ChatInvitationLeadsToItsTeam) {
    // The player accepts without having been invited by message. The id of the captain alone leads
    // to the team, as it does for an invitation in the chat.
    ask<msg::msgc11202>("friend_id: 58 agree: true");
    const msg::msgroominfo room = last<msg::msgs11208>().room();
    EXPECT_EQ(room.relation_type(), 3);
    EXPECT_EQ(room.owner_id(), 58);
    // He leaves the team first, so that the next refusal is about his level and not about a team
    // that he is still in.
    ask<msg::msgc11206>("target_id: " + std::to_string(player.role().id));
    EXPECT_EQ(ask<msg::msgc11202>("friend_id: 22 agree: true"), "err_code: 您的等级不符合该队伍的要求");
}

TEST_F(MatchRulesTest, TeamOfTwoPlayersEntersSameMatch) {
    const auto role = std::make_shared<Role>();
    role->id = 100002;
    role->info.set_name("关云长");
    role->info.set_level(player.role().info.level());
    World::instance().accounts["comrade"].roles = {role};
    Player comrade;
    comrade.enter(role);
    // Handles a request of the comrade as if his client had sent it. His names are emptied first,
    // so wasTold finds only what he has received since his latest request.
    const auto answers = [&comrade](int command, const google::protobuf::Message& request) {
        comrade.names.clear();
        Rules::handle(comrade, command, request.SerializeAsString());
    };
    const auto wasTold = [&comrade](const char* name) { return std::ranges::count(comrade.names, name) > 0; };
    msg::msgc11202 yes;
    yes.set_friend_id(player.role().id);
    yes.set_agree(true);

    ask<msg::msgc11201>("relation_type: 1");
    ask<msg::msgc11209>("friend_id_list: 100002 relation_type: 1");
    EXPECT_TRUE(wasTold("msgs11205"));
    // The refusal is a copy of the acceptance with one field changed, so both answer the same
    // captain.
    msg::msgc11202 no = yes;
    no.set_agree(false);
    answers(11202, no);
    EXPECT_EQ(last<msg::msgs11202>().friend_id(), 100002) << "the captain gets the refusal";
    ask<msg::msgc11209>("friend_id_list: 100002 relation_type: 1");
    answers(11202, yes);
    ASSERT_EQ(last<msg::msgs11208>().room().role_list_size(), 2) << "the captain gets the new member";
    // A member who was sent away can come back.
    ask<msg::msgc11206>("target_id: 100002");
    EXPECT_TRUE(wasTold("msgs11206"));
    ask<msg::msgc11209>("friend_id_list: 100002 relation_type: 1");
    answers(11202, yes);

    msg::msgc11203 ready;
    ready.set_is_ready(true);
    answers(11203, ready);
    // The comrade is ready but isn't the captain, so his request must not begin a match.
    answers(11204, msg::msgc11204());
    EXPECT_EQ(matchOf(player), nullptr) << "only the captain can start the match";
    ask<msg::msgc11203>("is_ready: true");
    // Emptied once more, so that the msgs11204 found below can only result from the captain's
    // request.
    comrade.names.clear();
    ask<msg::msgc11204>();
    EXPECT_TRUE(wasTold("msgs11204"));
    EXPECT_NE(matchOf(comrade), nullptr);
    const auto map = get<msg::msgs11100, msg::msgc11100>();
    EXPECT_EQ(realmOf(comrade), realmOf(player)) << "both are in the same match";
    const auto* vassal = findIn(map.role_list(), role->id, &msg::msgmaprole::id);
    ASSERT_TRUE(vassal);
    // The captain of the team is the master of its members in the match.
    EXPECT_EQ(vassal->master(), player.role().id);
    // The account was put into the shared World by this test, so the test also removes it.
    World::instance().accounts.erase("comrade");
}

// Two players invite a third one, who has a team of his own. He refuses both invitations, but can still accept them in
// his chat.
TEST_F(MatchRulesTest, PlayerWithTwoInvitationsCanJoinEitherTeam) {
    command("level 57");
    Player &second = meet("关云长", 57), &called = meet("张翼德", 57);
    for (Player* who : {&player, &second, &called}) askAs<msg::msgc11201>(*who, "relation_type: 3");
    called.hasReceived("");
    // Both invitations are sent before the first answer. The second one must therefore survive
    // that the player joins the other team in between.
    for (Player* who : {&player, &second}) {
        EXPECT_FALSE(has(askAs<msg::msgc11209>(*who, "friend_id_list: 100003 relation_type: 3"), "err_code"));
        EXPECT_TRUE(called.hasReceived("type: 6 from_role { id: " + std::to_string(who->role().id)))
            << "the invitation stays in the chat";
    }
    for (Player* who : {&player, &second}) {
        const std::string caller = "friend_id: " + std::to_string(who->role().id);
        askAs<msg::msgc11202>(called, caller + " agree: false");
        EXPECT_TRUE(who->hasReceived("friend_id: 100003 agree: false"));
        EXPECT_FALSE(has(askAs<msg::msgc11202>(called, caller + " agree: true"), "err_code"));
        EXPECT_TRUE(who->hasReceived("role_id: 100003")) << "the captain gets the new member";
        // The captain whose team the player hasn't joined in this round.
        Player& other = who == &player ? second : player;
        EXPECT_EQ(askAs<msg::msgc11209>(other, "friend_id_list: 100003"), "err_code: 对方无法加入您的队伍")
            << "the player isn't alone any more";
        // The player leaves the team again. This lets him accept the other invitation in the next
        // round, and shows here that the used one is no longer valid.
        askAs<msg::msgc11206>(called, "target_id: 100003");
        EXPECT_EQ(askAs<msg::msgc11202>(called, caller + " agree: true"), "err_code: 队伍已满或已解散")
            << "an invitation can be accepted only once";
    }
}

TEST_F(MatchRulesTest, PlayerLosesTeamAfterLongDisconnection) {
    ask<msg::msgc11201>("relation_type: 3");
    // Disconnects the player for some seconds, logs him in again and tells whether his team still
    // exists. The role is looked up before he leaves, because the same role has to enter again.
    const auto isInTeamAfter = [this](double seconds) {
        const auto role = findRole(player.role().id);
        player.leave();
        pass(seconds);
        player.enter(role);
        RoleRule::runLogin(player);
        return get<msg::msgs11200, msg::msgc11200>().room().role_list_size() > 0;
    };
    // The order matters: the second call needs the team that has survived the first one. The time
    // limit lies somewhere between 10 and 100 seconds.
    EXPECT_TRUE(isInTeamAfter(10)) << "after a short disconnection";
    EXPECT_FALSE(isInTeamAfter(100));
}

TEST_F(MatchRulesTest, AlliesAreToldAboutReinforcements) {
    Player& mate = meet("关云长", 57);
    playTogether({&player, &mate});
    // std::exchange empties the list while reading it, so each call reports only what the ally has
    // received since the previous call.
    const auto hasRead = [&mate] { return std::ranges::count(std::exchange(mate.names, {}), "msgs10800") > 0; };
    // Sends away the hero at position 2 of the player's main town, so that the ally's army finds a
    // free place there.
    ask<msg::msgc11109>("city_id: 33 pos: 2");
    const auto towns = getAs<msg::msgs11100, msg::msgc11100>(mate).city_list();
    const msg::msgarmy& help = findIn(towns, 34, &msg::msgcity::city_id)->army_list(0);
    askAs<msg::msgc11107>(mate,
                          "from_city_id: 34 to_city_id: 33 pos_list: 2 army_id_list: " + std::to_string(help.id()));
    // The departure of the army isn't reported, only its arrival.
    EXPECT_FALSE(hasRead());
    // True stands for a march to a friendly town; attacks use marchTime(false).
    pass(WorldRules::marchTime(true));
    EXPECT_TRUE(wasAnnounced("关云长的援军已进驻主城"));
    EXPECT_TRUE(hasRead());
    // The player sends the ally's army out of his town, and the ally is told about this as well.
    EXPECT_FALSE(has(ask<msg::msgc11109>("city_id: 33 pos: 2"), "err_code"));
    EXPECT_TRUE(hasRead());
}

// The rival surrenders early. One of the two allies opens the map late, and the other is offline at the end.
TEST_F(MatchRulesTest, PlayersShareOneMatch) {
    Player &mate = meet("关云长", 57), &rival = meet("马超", 57);
    playTogether({&player, &mate, &rival});
    command("world_fight");
    askAs<msg::msgc11119>(rival);
    EXPECT_TRUE(player.hasReceived("role { id: 100003 "));
    rival.hasReceived("");
    pass(1);
    EXPECT_TRUE(rival.hasReceived("state: 2")) << "the match is over for the rival";
    const auto map = getAs<msg::msgs11100, msg::msgc11100>(mate);
    EXPECT_EQ(map.start_time(), (get<msg::msgs11100, msg::msgc11100>().start_time()));
    EXPECT_EQ(findIn(map.role_list(), 100003, &msg::msgmaprole::id)->city_list_size(), 0);
    command("world_town 60");
    const auto away = findRole(player.role().id);
    player.leave();
    // No world_end follows: the match has to end by its own clock during the 200 seconds after
    // this. It must still run when the 80 towns are given to the ally, who gives the command
    // because the player is offline.
    pass(3500);
    Command::run(mate, "world_towns 80");
    pass(200);
    player.enter(away);
    EXPECT_EQ(realmOf(player), nullptr);
    EXPECT_EQ(realmOf(mate), nullptr);
    // Keeps each lord's entry as the first reader got it. For the second reader emplace inserts
    // nothing and returns the stored text, so both texts are compared.
    std::map<int64_t, std::string> read;
    for (Player* who : {&player, &mate}) {
        const auto played = getAs<msg::msgs11214, msg::msgc11214>(*who);
        ASSERT_EQ(played.result_list_size(), 1);
        EXPECT_TRUE(played.result_list(0).is_ally());
        EXPECT_EQ(played.result_list(0).state(), 1) << "one of the allies has the most towns";
        for (msg::msgmatchscore score : played.result_list(0).score_list()) {
            // Star and score are left out, and the rest of the entry must be the same for both
            // readers.
            score.clear_star();
            score.clear_score();
            const auto [first, isFirst] = read.emplace(score.id(), score.ShortDebugString());
            EXPECT_EQ(first->second, score.ShortDebugString());
        }
    }
    // Three players and the five computer-controlled lords of playTogether.
    EXPECT_EQ(read.size(), 8u);
}

// Tests a march that is already fighting, and one that waits behind another march.
TEST_F(MatchRulesTest, AllianceEndsAttackOnAllysTown) {
    for (const bool isSecond : {false, true}) {
        // By position, the player owns town 33, lord 1 owns 34 and lord 2 owns 12.
        Realm::Setup setup{.lords = {lordOf(player), *findComputerLord(1), *findComputerLord(2)},
                           .towns = {33, 34, 12},
                           .players = {asRealmPlayer(player)}};
        enterRealm(player, wars<Realm>().begin(std::make_shared<Realm>(setup)));
        const auto town = [this](int id) {
            // Returns a copy, because the map is a temporary object that ends with this statement.
            return *findIn(get<msg::msgs11100, msg::msgc11100>().city_list(), id, &msg::msgcity::city_id);
        };
        command("world_fight");
        // Puts another march in front, so that the player's own march has to wait at town 34.
        if (isSecond) command("world_attack 34");
        pass(1);
        ask<msg::msgc11107>("from_city_id: 33 to_city_id: 34 pos_list: 1 army_id_list: " +
                            std::to_string(town(33).army_list(0).id()));
        pass(WorldRules::marchTime(false));
        // A bool counts as 0 or 1 here: one march in the first round and two in the second.
        ASSERT_EQ(town(34).attack_list_size(), 1 + isSecond);
        // Lord 1 owns the attacked town, so this alliance makes the player's attack pointless
        // while his army is already there.
        ask<msg::msgc11112>("target_id: 1 relation_type: 3");
        pass(5);
        // Only the player's march disappears. In the second round the other one remains and goes
        // on fighting.
        EXPECT_EQ(town(34).attack_list_size(), isSecond);
        EXPECT_EQ(town(34).fighting_state(), isSecond);
        pass(WorldRules::marchTime(true));
        EXPECT_EQ(town(33).army_list_size(), WorldRules::kTroops)
            << "the hero returns, because town 34 has no free place";
        pass(600);
        // Town 34 still belongs to lord 1 after ten minutes, so the player's ended attack has no
        // late effect.
        EXPECT_EQ(town(34).owner_id(), 1);
        command("world_end");
    }
}

TEST_F(MatchRulesTest, LordInMatchIsBusyForAllPlayers) {
    Player& mate = meet("关云长", 57);
    // Opens a team for the other player, calls for members in the chat and returns the id of the
    // lord who joins, or 0 if nobody comes. At the end the player leaves the team, so the function
    // can be called again.
    const auto whoComes = [&] {
        askAs<msg::msgc11201>(mate, "relation_type: 3");
        askAs<msg::msgc10803>(mate, "channel: 2 type: 6 content: '{}'");
        for (int i = 0; i < 10; ++i) pass(5);  // the free seat is first reserved for other players
        const msg::msgroominfo room = getAs<msg::msgs11200, msg::msgc11200>(mate).room();
        askAs<msg::msgc11206>(mate, "target_id: " + std::to_string(mate.role().id));
        return room.role_list_size() > 1 ? room.role_list(1).role_id() : 0;
    };
    const auto friends = [this] { return get<msg::msgs11200, msg::msgc11200>().friend_info_list(); };
    const auto fights = [](const msg::msgrankinfo& one) { return one.in_map() && one.online(); };
    const int64_t first = whoComes();
    ASSERT_NE(first, 0);
    // If all friends were already in a match, the same check after the match has begun would prove
    // nothing.
    ASSERT_FALSE(std::ranges::all_of(friends(), fights));
    Realm::Setup setup{.lords = {lordOf(player), *findComputerLord(first)}, .players = {asRealmPlayer(player)}};
    for (const msg::msgrankinfo& one : friends()) {
        // The first lord who came is already in the list. He is left out here, so that he isn't in
        // the match twice even if he is a friend.
        if (one.friend_id() != first) setup.lords.push_back(*findComputerLord(one.friend_id()));
    }
    enterRealm(player, wars<Realm>().begin(std::make_shared<Realm>(setup)));
    EXPECT_TRUE(std::ranges::all_of(friends(), fights));
    const int64_t second = whoComes();
    EXPECT_NE(second, 0);
    // The second lord has to be one who isn't in the match, although the match belongs to the
    // player and the call comes from somebody else.
    EXPECT_FALSE(findIn(setup.lords, second, &Lord::id));
}

TEST_F(MatchRulesTest, OnlyOneWarBoxCountsDownAtATime) {
    ask<msg::msgc11212>();
    ASSERT_EQ(last<msg::msgs11212>().box_list_size(), 3);  // ready, counting down, locked
    EXPECT_EQ(ask<msg::msgc11213>("box_index: 3"), "err_code: 已有宝箱正在解锁");
    EXPECT_EQ(ask<msg::msgc11211>("box_index: 2"), "err_code: 宝箱尚未解锁完成");
    // Ends the countdown at once for 40 ingots. Before this, the same box couldn't be opened.
    ask<msg::msgc11218>("box_index: 2");
    EXPECT_EQ(gains(), "元宝 -40");
    ask<msg::msgc11211>("box_index: 2");
    // The box contains merit, and fragments of heroes of the two qualities in its table row.
    const auto rewards = last<msg::msgs11211>().reward_list();
    const WarBoxConfig& box = *WarBoxConfig::find(3);
    ASSERT_EQ(rewards.size(), 3);
    for (const auto& item : rewards) EXPECT_TRUE(has(gains(), changeOf(item.id(), item.num())));
    EXPECT_GE(rewards[0].num(), box.min_merit);
    EXPECT_LE(rewards[0].num(), box.max_merit);
    for (int i = 0; i < 2; ++i) {
        // Fragment items are numbered like their heroes, but shifted by pieceOf(0). Subtracting it
        // from the item id gives the hero id.
        EXPECT_EQ(HeroConfig::find(rewards[i + 1].id() - pieceOf(0))->quality, box.card_quality[i]);
        EXPECT_EQ(rewards[i + 1].num(), box.card_num[i]);
    }
    EXPECT_EQ(ask<msg::msgc11211>("box_index: 2"), "err_code: 宝箱不存在或已经解锁");
    // Two of the three boxes are left, so four more fill the six slots and a fifth is refused.
    for (int free = 4; free > 0; --free) EXPECT_TRUE(addWarBox(player, 1));
    EXPECT_FALSE(addWarBox(player, 1));
}

TEST_F(MatchRulesTest, OldWarBoxesLeaveSlotForNewOneUntilNextDay) {
    ask<msg::msgc11212>();
    // With the three existing boxes there are eight. Six take the slots and two have to wait.
    leaveWarBoxes(player, std::vector(5, 4));  // in addition to the three that the player has
    const auto slots = [this] { return get<msg::msgs11212, msg::msgc11212>().box_list_size(); };
    EXPECT_EQ(slots(), kWarBoxSlots);
    EXPECT_FALSE(addWarBox(player, 1));
    ask<msg::msgc11218>("box_index: 2");
    ask<msg::msgc11211>("box_index: 2");
    // A waiting box doesn't move up when a slot becomes free. The slot stays open for a new box on
    // the same day.
    EXPECT_EQ(slots(), kWarBoxSlots - 1);
    EXPECT_TRUE(addWarBox(player, 1));
    // Slot 2 was filled again by the new box, so it can be opened once more. Four boxes remain,
    // and on the next day the two waiting ones bring the number back to six.
    for (const int slot : {2, 3}) {
        ask<msg::msgc11218>("box_index: " + std::to_string(slot));
        ask<msg::msgc11211>("box_index: " + std::to_string(slot));
    }
    EXPECT_EQ(slots(), kWarBoxSlots - 2);
    pass(86400);
    EXPECT_EQ(slots(), kWarBoxSlots);
}

TEST_F(MatchRulesTest, WarBoxesOfVictoryWithoutSlotFillFirstFreeSlotsNextDay) {
    constexpr int kOfMission = 1;
    ask<msg::msgc11212>();
    // Three of these eight boxes find a slot and five wait, so there is no slot left for the boxes
    // of the victory.
    leaveWarBoxes(player, std::vector(8, kOfMission));  // in addition to the three that the player has
    ask<msg::msgc11201>();
    ask<msg::msgc11204>();
    command("world_end");
    for (const int slot : {1, 2, 3}) {
        ask<msg::msgc11218>("box_index: " + std::to_string(slot));
        ask<msg::msgc11211>("box_index: " + std::to_string(slot));
    }
    const auto boxes = [this] {
        const auto reply = get<msg::msgs11212, msg::msgc11212>();
        std::vector<int64_t> ids;
        for (const msg::msgbox& box : reply.box_list()) ids.push_back(box.box_id());
        return ids;
    };
    const std::vector<int64_t> before(3, kOfMission);
    // The three opened slots are still free, because waiting boxes move up only on the next day.
    ASSERT_EQ(boxes(), before);
    pass(86400);
    // The three boxes that stayed come first. Behind them are the boxes 4 and 3 of the victory,
    // which go ahead of the mission boxes although those have waited longer, and one mission box
    // takes the last place.
    EXPECT_EQ(boxes(), (std::vector<int64_t>{kOfMission, kOfMission, kOfMission, 4, 3, kOfMission}));
}

TEST_F(ServerTest, NewMatchTeamKeepsNoSeatForOldInvitation) {
    command("level 57");
    Player& other = meet("关云长", 57);
    ask<msg::msgc11201>("relation_type: 1");
    ask<msg::msgc11209>("friend_id_list: 100002 relation_type: 1");
    // The invited player leaves without an answer. Then the captain gives up the team by sending
    // his own id and opens a new one, for which the old invitation must not count.
    other.leave();
    ask<msg::msgc11206>("target_id: 100001");
    ask<msg::msgc11201>("relation_type: 1");
    ask<msg::msgc10803>("channel: 2 type: 6 content: '{}'");
    player.hasReceived("");
    pass(5);
    EXPECT_TRUE(player.hasReceived("role_list { role_id: ")) << "another lord joins at once";
}

TEST_F(ServerTest, InvitedPlayerStillFindsSeatAfterHalfAMinute) {
    command("level 57");
    Player& other = meet("关云长", 57);
    ask<msg::msgc11201>("relation_type: 3");
    ask<msg::msgc10803>("channel: 2 type: 6 content: '{}'");
    ask<msg::msgc11209>("friend_id_list: 100002 relation_type: 3");
    // The steps add up to 36 seconds. The call in the chat could bring another lord in this time,
    // but the seat must be kept for the invited player.
    for (int i = 0; i < 12; ++i) pass(3);
    EXPECT_EQ(askAs<msg::msgc11202>(other, "friend_id: 100001 agree: true"), "friend_id: 100001 agree: true");
}

TEST_F(ServerTest, LordAnswersCallForMatchTeam) {
    command("level 57");
    ask<msg::msgc11201>("relation_type: 1");
    ask<msg::msgc10803>("channel: 2 type: 6 content: '{}'");
    // Emptied so that the text found below can only have arrived after the call. A lord has to
    // join and get ready within 5 seconds.
    player.texts.clear();
    pass(5);
    EXPECT_TRUE(player.hasReceived("is_ready: true"));
}
