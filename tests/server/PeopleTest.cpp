/*
 * Checks the computer-controlled lords, their legions and portraits, the ranking boards, and
 * presence of players on the server. A typical test changes the server or the player with
 * command(), then compares the protocol's answers, read through ask() or get(), with server-side
 * results such as lords() and legionOf(). Ranks are read from a fresh answer after each change, so
 * the order of commands and requests matters. Commands such as "opened 49" change the age of the
 * server and with it the levels of lords, so a test that compares two ages keeps a copy of the
 * earlier list.
 */
#include "People.h"

#include <algorithm>
#include <functional>
#include <set>

#include "ServerTest.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Servers.h"
#include "contests/Tier.h"
#include "legion/Legions.h"
#include "platform/Files.h"
#include "proto/Activity1.pb.h"
#include "proto/Friend.pb.h"
#include "proto/Group1.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Rank.pb.h"
#include "shared/contests/MatchNpcConfig.h"
#include "war/LegionWarRules.h"

TEST_F(ServerTest, LordsHaveUniqueNamesAndLegions) {
    std::set<std::string> names;
    for (const Lord& lord : lords()) {
        // The second member is false if the name was already in the set, so a repeated name fails
        // here.
        EXPECT_TRUE(names.insert(lord.name).second) << lord.name;
        // This is an ASSERT because the pointer is dereferenced below, and a lord without a legion
        // would crash the test.
        ASSERT_NE(legionOf(lord.id), nullptr) << lord.name;
        const std::string card = ask<msg::msgc10907>("role_id: " + std::to_string(lord.id));
        EXPECT_NE(card.find("hero_list"), std::string::npos) << lord.name;
        EXPECT_NE(card.find("group_id: " + std::to_string(legionOf(lord.id)->id)), std::string::npos) << lord.name;
    }
    EXPECT_EQ(lords().size(), 49u);
    EXPECT_EQ(firstLegions().size(), 27u);
    for (const FirstLegion& legion : firstLegions()) EXPECT_EQ(legionOf(legion.leader)->id, legion.id) << legion.name;
}

TEST_F(ServerTest, OtherLordsHaveThirtyDifferentHeroes) {
    std::set<std::pair<int, int>> first;  // country and leading hero
    for (const Lord& lord : lords()) {
        std::set<int> heroes;
        for (int lineUp = 1; lineUp <= 5; ++lineUp) {
            // Five line-ups of six heroes make 30 entries, so the set reaches 30 only if no hero
            // repeats within a line-up or between two of them.
            const std::vector<int> six = lord.heroes(lineUp);
            heroes.insert(six.begin(), six.end());
        }
        EXPECT_EQ(heroes.size(), 30u) << lord.name;
        // The same hero leading lords of two countries counts as two pairs.
        first.emplace(static_cast<int>(lord.id % 4), lord.heroes().front());
    }
    EXPECT_GE(first.size(), 40u) << "most lords have different leading heroes";
}

TEST_F(ServerTest, PortraitsOfLordsAreDrawnAndNeighboursDiffer) {
    std::set<int> portraits;
    for (size_t n = 0; n < 100; ++n) {
        EXPECT_TRUE(Files::exists("art/lord-" + std::to_string(commonPortrait(n)) + ".svg")) << n;
        // 100 numbers share 27 portraits, so portraits must repeat, but a repeat may not fall on
        // two neighbouring numbers.
        EXPECT_NE(commonPortrait(n), commonPortrait(n + 1)) << n;
        portraits.insert(commonPortrait(n));
    }
    EXPECT_EQ(portraits.size(), 27u);
}

TEST_F(ServerTest, CardsOfBestLordsDiffer) {
    command("opened 60");
    const auto board = get<msg::msgs11600, msg::msgc11600>("type: 2 start_index: 1 end_index: 5");
    ASSERT_EQ(board.rank_list_size(), 5);
    // Places count from 1 and the end is inclusive, so 2 to 3 gives two rows, and row 0 here is
    // row 1 of the whole board.
    const auto part = get<msg::msgs11600, msg::msgc11600>("type: 2 start_index: 2 end_index: 3");
    ASSERT_EQ(part.rank_list_size(), 2);
    EXPECT_EQ(part.rank_list(0).role_id(), board.rank_list(1).role_id());
    std::set<int64_t> kills, titles;
    for (const auto& place : board.rank_list()) {
        const auto card = get<msg::msgs10907, msg::msgc10907>("role_id: " + std::to_string(place.role_id()));
        const msg::msgfrienddetail& lord = card.friend_detail();
        kills.insert(lord.battle_info().kill());
        titles.insert(lord.battle_info().title_num_list(1).title_num());
        // The division drops the remainder: a lord of level 79 needs at least 15 stars.
        EXPECT_GE(lord.hero_list(0).starlv(), lord.level() / 5) << "stars of the first hero";
    }
    EXPECT_EQ(kills.size(), 5u);
    // Among five lords, one pair may have the same number of titles, whereas the kills must all
    // differ.
    EXPECT_GE(titles.size(), 4u);
}

TEST_F(ServerTest, RankingsAreSortedAndCanBeLimitedToOneServer) {
    // Server 0 stands for all servers. The high end index brings the whole board, which the lookup
    // by self_rank below needs.
    const auto board = [this](int type, int server) {
        return get<msg::msgs11600, msg::msgc11600>("type: " + std::to_string(type) +
                                                   " start_index: 1 end_index: 9999 " +
                                                   "server_id: " + std::to_string(server));
    };
    player.role().serverId = 1003;
    for (const int type : {1, 3}) {
        const auto all = board(type, 0), own = board(type, player.role().serverId);
        // The pairs must fall from row to row, with ties allowed: (5, 20) may stand before (5, 10)
        // but not after it.
        EXPECT_TRUE(std::ranges::is_sorted(all.rank_list(), std::greater(), [](const auto& place) {
            return std::pair(place.rank_first_key(), place.rank_second_key());
        }));
        std::vector<int64_t> expected, ids;
        for (const auto& place : all.rank_list()) {
            // The order of the full board is kept, so the comparison of ids also proves that the
            // limited board ranks its lords in the same order.
            if (serverOf(player, place.role_id()) == player.role().serverId) expected.push_back(place.role_id());
        }
        // Some lords must come from other servers. Otherwise the test would pass even if the
        // server in the request were ignored.
        EXPECT_LT(std::ssize(expected), all.rank_list_size());
        for (const auto& place : own.rank_list()) ids.push_back(place.role_id());
        EXPECT_EQ(ids, expected);
        for (const auto* ranking : {&all, &own}) {
            // Ranks start at 1 and rows at 0. On the limited board, the rank must be the place
            // among the lords of that server.
            const auto& self = ranking->rank_list(ranking->self_rank() - 1);
            EXPECT_EQ(self.role_id(), player.role().id);
            EXPECT_EQ(std::pair(self.role_name(), self.role_level()),
                      std::pair(player.role().info.name(), player.role().info.level()));
        }
    }
}

// The names, portraits and levels of the lords in MatchNpcConfig don't change with the age of the server.
TEST_F(ServerTest, WarlordsOfFirstMatchesMatchTheirTable) {
    // The age is moved on first, so that a level that grew with the server would differ from the
    // table.
    command("opened 49");
    ASSERT_EQ(warlords().size(), MatchNpcConfig::rows().size());
    for (const Lord& lord : warlords()) {
        const auto& npc = *MatchNpcConfig::find(lord.id);
        EXPECT_EQ(std::tuple(lord.name, lord.icon, lord.level), std::tuple(npc.name, npc.icon, npc.level));
        // Unlike the lords in lords(), these belong to no legion, and their cards must be
        // available all the same.
        EXPECT_EQ(legionOf(lord.id), nullptr) << lord.name;
        EXPECT_FALSE(has(ask<msg::msgc10907>("role_id: " + std::to_string(lord.id)), "err_code")) << lord.name;
    }
}

TEST_F(ServerTest, InformationAboutPlayerIsAvailable) {
    const std::string own = std::to_string(player.role().id);
    const std::string card = ask<msg::msgc10907>("role_id: " + own);
    // Position 0 means that the answer starts with the player's own record.
    EXPECT_EQ(card.find("friend_detail { id: " + own), 0u) << card;
    EXPECT_EQ(card.find("role_group { group_id"), std::string::npos);  // the player has no legion yet
    EXPECT_EQ(ask<msg::msgc10907>("role_id: 61"), "err_code: 查无此人");
}

TEST_F(ServerTest, FoundedLegionAppearsInRankingsAndWars) {
    player.role().info.set_total_recharge_num(1000000);
    command("give 102 100000");
    // This request founds the legion. The ASSERT stops the test if that failed, because all later
    // checks look for it.
    ask<msg::msgc12101>("name: '桃园' desc: ''");
    ASSERT_NE(legionOf(player), nullptr);
    // The text form of a message writes bytes outside ASCII as octal escapes, so the UTF-8 name is
    // searched for in that form.
    const std::string own = "group_name: \"\\346\\241\\203\\345\\233\\255\"";  // 桃园
    const std::string id = std::to_string(player.role().id);
    EXPECT_TRUE(has(ask<msg::msgc10907>("role_id: " + id), own));                         // the player's card
    EXPECT_TRUE(has(ask<msg::msgc11600>("type: 1 start_index: 1 end_index: 999"), own));  // a ranking of lords
    // Rank 0 would mean that the new legion has no place. A rank such as 10 doesn't match this
    // text.
    EXPECT_FALSE(has(ask<msg::msgc11600>("type: 4 start_index: 1 end_index: 1"), "self_rank: 0"));
    const auto isOwn = [this](const LegionState& legion) { return &legion == legionOf(player); };
    const std::vector<WarLegion> sides = groupLegions(isOwn, [](int64_t) { return false; }).at(0);
    ASSERT_EQ(sides.size(), 4u);
    EXPECT_EQ(sides[0].name, "桃园");
    EXPECT_EQ(sides[0].members[0].lord.id, player.role().id);
    EXPECT_EQ(sides[0].members[0].post, LegionPost::kLeader);
    // Even the side of the legion just founded must have eight members.
    for (const WarLegion& side : sides) EXPECT_EQ(side.members.size(), 8u) << side.name;
}

TEST_F(ServerTest, RankingsSortPlayerByLevel) {
    const auto place = [this] {
        return get<msg::msgs11600, msg::msgc11600>("type: 3 start_index: 1 end_index: 1").self_rank();
    };
    size_t comrades = 0;  // members of legions who aren't in lords()
    for (const auto& [id, legion] : allLegions()) {
        comrades += static_cast<size_t>(std::ranges::count_if(
            legion.members, [](const auto& one) { return !findIn(lords(), one.first, &Lord::id); }));
    }
    command("level 1");
    // At level 1 everyone else stands before the player: 49 lords and, for example, 200 comrades
    // would put him in place 250.
    EXPECT_EQ(place(), lords().size() + comrades + 1);
    command("level 79");
    EXPECT_EQ(place(), 3);
    // The level stays 79, so the step from third to second place comes from the stronger heroes.
    command("heroes 100 25");
    EXPECT_EQ(place(), 2) << "the strongest lord of his level comes first";
    // In the rankings of the first week, the player competes with lords of similar progress.
    const auto leader = [this](const std::string& ranking) {
        return get<msg::msgs12051, msg::msgc12051>("activity_id: " + ranking);
    };
    const std::string name = "刘玄德";
    player.role().info.set_name(name);
    command("level 1");
    command("tier 1");
    pass(3 * 86400);
    // The player must not lead yet. This shows that the later success is due to the changes made
    // in between.
    EXPECT_NE(leader("67").name(), name);
    EXPECT_NE(leader("68").name(), name);
    command("level 99");
    command("tier 25");
    addScore(player, 1000);
    EXPECT_EQ(place(), 1);
    EXPECT_NE(leader("67").name(), name);  // the saint level counts, not the lord's own level
    command("heroes 60 5");
    // Ranking 67 must then report this saint level, 8, as the leader's value, while ranking 68
    // reports the tier, 25.
    ask<msg::msgc10421>("up_saint_level: 8");
    EXPECT_EQ(leader("67").name(), name);
    EXPECT_EQ(leader("67").value(), 8);
    EXPECT_EQ(leader("68").name(), name);
    EXPECT_EQ(leader("68").value(), 25);
}

TEST_F(ServerTest, RankingSortsEqualTiersByScore) {
    const auto place = [this] {
        return get<msg::msgs11600, msg::msgc11600>("type: 1 start_index: 1 end_index: 1").self_rank();
    };
    constexpr int kTier = 18;  // on this tier, a star takes 35 points, and other lords have at most 19
    const auto others = std::ranges::count(lords(), kTier, &Lord::tier);
    // Without another lord on this tier, the last comparison would hold even if the score were
    // ignored.
    ASSERT_GT(others, 0);
    setTier(player, kTier);
    const int last = place();
    // 20 points beat the 19 of the others but stay below the 35 of a star, so the player passes
    // his equals without leaving the tier. If he was in place 30 with five equals, he moves to 25.
    addScore(player, 20);
    EXPECT_EQ(place(), last - others);
}

TEST_F(ServerTest, OtherLordsGainLevelsAfterFirstWeek) {
    constexpr int kHighestLevel = 100;
    constexpr int64_t kDiligent = 41;
    command("opened 7");
    // The copy keeps the old levels for the comparison after the next command. Both lists must
    // have the same order, because the loop pairs them by index.
    const std::vector<Lord> before = lords();
    command("opened 49");
    size_t risen = 0;
    for (size_t i = 0; i < before.size(); ++i) {
        const Lord& lord = lords()[i];
        EXPECT_GE(lord.level, before[i].level) << lord.name;
        EXPECT_LE(lord.level, kHighestLevel) << lord.name;
        // Power and level must rise together, so a lord who stays on his level may not gain power
        // either.
        EXPECT_EQ(lord.power > before[i].power, lord.level > before[i].level) << lord.name;
        risen += lord.level > before[i].level;
    }
    EXPECT_GT(risen, before.size() / 2);
    // At least one lord must stay on his level, although more than half rise.
    EXPECT_LT(risen, before.size());
    // The legion updates the data of its computer-controlled members every hour.
    pass(kDaySeconds);
    EXPECT_EQ(legionOf(kDiligent)->members.at(kDiligent).lord.level, findComputerLord(kDiligent)->level);
    command("opened 7");
    // Going back to the earlier age must restore the earlier level, so the level may not depend on
    // what was shown in between.
    EXPECT_EQ(findComputerLord(kDiligent)->level, findIn(before, kDiligent, &Lord::id)->level);
}

TEST_F(ServerTest, MostLordsAreOnlineInEveningAndFewAtNight) {
    const std::vector<const Lord*> all = allLords();
    const auto share = [&all](int hour) {
        // isOnline() takes the time as an argument, so the clock needn't be moved. Hour 20 is
        // 72,000 seconds after midnight.
        const int64_t time = serverMidnight(now()) + hour * 3600;
        const auto online = std::ranges::count_if(all, [time](const Lord* lord) { return isOnline(lord->id, time); });
        return static_cast<double>(online) / static_cast<double>(all.size());
    };
    EXPECT_GT(share(20), 0.7);
    EXPECT_LT(share(4), 0.05);
}

// Work that the server does for a player doesn't count as his presence.
TEST_F(ServerTest, PlayerHasGoneHalfMinuteAfterLeaving) {
    Player& other = meet("赵云");
    const int64_t id = other.role().id;
    EXPECT_FALSE(hasGone(id));
    other.leave();
    pass(30);
    // This work is done in his name just before the limit. If it counted as presence, hasGone()
    // would still be false a second later.
    EXPECT_TRUE(asPlayer(id, [](Peer& away) { EXPECT_FALSE(away.isThere()); }));
    EXPECT_FALSE(hasGone(id));
    // At exactly 30 seconds he still counts as present, at 31 he is gone.
    pass(1);
    EXPECT_TRUE(hasGone(id));
    EXPECT_FALSE(hasGone(41)) << "a computer-controlled lord";
}

TEST_F(ServerTest, ErrorWithOnePlayerDoesNotAffectOthers) {
    meet("赵云");
    std::vector<int64_t> paid;
    asEachPlayer([&](Peer& one) {
        // The exception must stay inside asEachPlayer(). If it escaped, the test would fail before
        // the comparison below.
        if (&one == &player) throw std::runtime_error("broken");
        paid.push_back(one.role().id);
    });
    // The lord met first has the id after the player's, and he must be the only one paid.
    EXPECT_EQ(paid, std::vector<int64_t>{player.role().id + 1});
}
