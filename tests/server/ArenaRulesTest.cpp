/*
 * Plays the two ranked ladders, the arena (messages 12200 to 12212) and the peak arena (13200 to
 * 13217), through requests in text form, and checks places, pauses, prices, mails and shops. A
 * typical test stores line-ups, puts lords on chosen places with a command, challenges an entry of
 * the offered list and asks for the state again. The order matters: an arena challenge is refused
 * without a stored defence, and its place and lord must still match the ladder. Time moves on
 * through pass(), whose argument is in seconds.
 */
#include <fmt/format.h>

#include <numeric>

#include "Commands.h"
#include "People.h"
#include "ServerTables.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "battle/LineUps.h"
#include "contests/Ladder.h"
#include "contests/Stars.h"
#include "heroes/Heroes.h"
#include "legion/Legions.h"
#include "proto/Competitive.pb.h"
#include "proto/SuperCompete.pb.h"
#include "shared/items/StoreTables.h"

namespace {

class ArenaRulesTest : public ServerTest {
protected:
    // The tests start at level 60, with enough heroes for three line-ups of six and enough
    // diamonds for the purchases below. A refused purchase therefore comes from a limit or a
    // condition, not from a lack of diamonds.
    ArenaRulesTest() {
        setAttrs(player, {{PlayerAttr::level, 60}});
        command("heroes 75 25");
        giveItems(player, {{Item::diamond, 100000}});
    }
    // Asks the server anew at each call. A test that compares old and new values has to keep the
    // reply before it changes something.
    msg::msgs12200 arena() { return get<msg::msgs12200, msg::msgc12200>(); }
    msg::msgs13200 peak() { return get<msg::msgs13200, msg::msgc13200>(); }
    // Works for entries of both ladders, because it needs just rank_id() and role_id(). The
    // trailing space lets callers append cards() directly.
    static std::string target(const auto& entry) {
        return "rank_id: " + std::to_string(entry.rank_id()) + " role_id: " + std::to_string(entry.role_id()) + " ";
    }
    // The numbers 6 and 12 are the positions of the first hero in the second and third line-up, so
    // the request names heroes 0 to 5, 6 to 11 and 12 to 17. An overlap would be refused, because
    // a hero may fight in one line-up only. Type 1 stores the attackers, type 2 the defenders.
    std::string lineUps(int type) {
        return "type: " + std::to_string(type) + " " + cards("card_list1") + cards("card_list2", 6) +
               cards("card_list3", 12);
    }
};

}  // namespace

TEST_F(ArenaRulesTest, VictoryGivesPlaceOfBeatenLord) {
    EXPECT_EQ(arena().rank_id(), 0);
    // The entry is copied out of the temporary reply. It also preserves the place and the lord
    // from before the fight, with which the results are compared.
    const auto weakest = arena().challenge_member_list(0);
    const std::string attack = target(weakest) + cards();
    EXPECT_EQ(ask<msg::msgc12205>(attack), "err_code: 请先设置阵容");  // the player has no defence yet
    ask<msg::msgc12202>(cards());
    const int64_t coins = countOf(player, 125);
    const auto won = get<msg::msgs12205, msg::msgc12205>(attack);
    EXPECT_EQ(won.report().state(), 1);
    // A player without a place takes over the place of the beaten lord, which is at the same time
    // his best one. The third value counts the challenges made today.
    EXPECT_EQ(std::tuple(won.rank(), won.max_rank(), won.challenge_time()),
              std::tuple(weakest.rank_id(), weakest.rank_id(), 1));
    EXPECT_EQ(won.next_refresh_time(), now() + 600);
    EXPECT_EQ(countOf(player, 125), coins + 4);
    // The state is requested separately, to check that the server has stored what the report of
    // the fight announced.
    const msg::msgs12200 state = arena();
    EXPECT_EQ(std::tuple(state.rank_id(), state.max_rank_id(), state.challenge_times(), state.buy_times(),
                         state.next_refresh_time()),
              std::tuple(won.rank(), won.rank(), 1, 0, now() + 600));
    EXPECT_EQ(timesDone(player, ProgressType::kArenaFought), 1);
    for (const auto& next : won.challenge_member_list()) EXPECT_LT(next.rank_id(), won.rank());
    // The range starts at the player's own place, so he must be the first entry in the answer.
    const std::string own = "start_index: " + std::to_string(won.rank()) + " end_index: 5000";
    const auto ranking = get<msg::msgs12204, msg::msgc12204>(own);
    EXPECT_EQ(ranking.challenge_member_list(0).role_id(), player.role().id);
}

// The client calculates the same sum in ArenaManager::powerOf().
TEST_F(ArenaRulesTest, DefencePowerIsSumOfItsHeroes) {
    ask<msg::msgc12202>(cards());
    ask<msg::msgc13202>(lineUps(2));
    command("arena_place 50");
    std::vector<int64_t> powers;
    // Deputies have a nonzero primary() and can't stand in a line-up themselves, so they are left
    // out. The sums below rely on cards() picking the remaining heroes in this same order.
    for (const msg::msghero& hero : heroesOf(player)) {
        if (hero.primary() == 0) powers.push_back(heroOf(player, hero).power());
    }
    // The start value has 64 bits because std::accumulate() adds in the type of its start value. A
    // plain 0 would make it add in int.
    const int64_t one = std::accumulate(powers.begin(), powers.begin() + 6, int64_t{0});
    EXPECT_EQ(arena().power(), one);
    // The peak arena has three line-ups with six defenders each, hence the first 18 heroes.
    EXPECT_EQ(peak().power(), std::accumulate(powers.begin(), powers.begin() + 18, int64_t{0}));
    const auto ranking = get<msg::msgs12204, msg::msgc12204>("start_index: 50 end_index: 50");
    EXPECT_EQ(ranking.challenge_member_list(0).power(), one);
}

TEST_F(ArenaRulesTest, DailyRewardsArePaidForDaysWithoutServer) {
    ask<msg::msgc12202>(cards());
    command("arena_place 50");
    // Three days pass in a single step. The rewards must still arrive as three letters, dated one
    // day apart, and not as one letter for the whole time.
    pass(3 * 86400);
    const auto paid = letters("竞技场排名奖励");
    ASSERT_EQ(paid.size(), 3);
    EXPECT_EQ(paid[1].time() - paid[0].time(), 86400);
    EXPECT_EQ(paid[0].reward_list(0).num(), 70) << "the reward of the places 31 to 50";
    EXPECT_TRUE(has(paid[0].text(), "第50名"));
}

TEST_F(ArenaRulesTest, NewNamesOnHomeScreenAreSentToAllPlayers) {
    Player& other = meet("Zhang Fei");
    pass(1);
    other.hasReceived("");
    pass(1);
    EXPECT_TRUE(other.names.empty()) << "the names haven't changed";
    // Both names are changed directly in the server's data, without a request that could announce
    // them. The next pass(1) has to notice the differences by itself.
    player.role().info.set_name("Liu Bei");
    command("arena_place 1");
    allLegions().at(get<msg::msgs13213, msg::msgc13213>().group_id()).name = "Taoyuan";
    pass(1);
    // The comparison is exact: one message for each ladder, in this order, and nothing else.
    // ASSERT stops the test here if a text is missing, since the next lines access both by index.
    ASSERT_EQ(other.names, (std::vector<std::string>{"msgs12212", "msgs13213"}));
    EXPECT_TRUE(has(other.texts[0], "name: \"Liu Bei\""));
    EXPECT_TRUE(has(other.texts[1], "group_name: \"Taoyuan\""));
}

TEST_F(ArenaRulesTest, ChallengesHavePauseAndDailyLimit) {
    ask<msg::msgc12202>(cards());
    // The list is requested again for each attack, because a victory changes the player's place
    // and his opponents. The entry from the previous round would no longer be a valid target.
    const auto attack = [&] { return ask<msg::msgc12205>(target(arena().challenge_member_list(0)) + cards()); };
    attack();
    EXPECT_EQ(attack(), "err_code: 还需休整片刻才能再次挑战");
    const int64_t diamonds = countOf(player, Item::diamond);
    // 565 of the 600 seconds have passed. Skipping the remaining 35 costs 2 diamonds and moves the
    // time of the next challenge to the present.
    pass(565);
    EXPECT_EQ(ask<msg::msgc12211>(), fmt::format("next_challenge_time: {}", now()));
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 2);
    // The first challenge was made above, so these four rounds bring the number to the daily limit
    // of five. Each round tries again in the last second of the pause. After the fifth challenge
    // (made is 4) the missing attempts are reported even though the pause is still running.
    for (int made = 1; made < 5; ++made) {
        EXPECT_FALSE(has(attack(), "err_code"));
        pass(599);
        EXPECT_EQ(attack(), made < 4 ? "err_code: 还需休整片刻才能再次挑战" : "err_code: 挑战次数不足");
        pass(1);
    }
    EXPECT_EQ(attack(), "err_code: 挑战次数不足");
    // challenge_time is the number of challenges made, so it stays at 5 after the purchase. The
    // purchase raises the number of permitted challenges instead.
    EXPECT_EQ(ask<msg::msgc12203>("buy_time: 1"), "buy_time: 1 challenge_time: 5");
    // This covers the last purchase alone. The 2 diamonds paid for the skipped pause aren't
    // included.
    EXPECT_EQ(gains(), "元宝 -900");
    EXPECT_FALSE(has(attack(), "err_code"));
    // Purchases two to five cost 1500 diamonds each. The sixth is refused until a higher VIP level
    // raises the limit.
    for (int bought = 1; bought < 5; ++bought) {
        ask<msg::msgc12203>("buy_time: 1");
        EXPECT_EQ(gains(), "元宝 -1500");
    }
    EXPECT_EQ(arena().buy_times(), 5);
    EXPECT_EQ(ask<msg::msgc12203>("buy_time: 1"), "err_code: 今日次数已用完");
    command("vip 3");
    EXPECT_EQ(ask<msg::msgc12203>("buy_time: 1"), "buy_time: 6 challenge_time: 6");
    pass(86400);
    EXPECT_EQ(arena().challenge_times(), 0);
}

TEST_F(ArenaRulesTest, ChallengeRefusesOtherOpponentsAndInvalidLineUps) {
    EXPECT_EQ(ask<msg::msgc12202>("card_list: 5"), "err_code: 没有这位武将");
    // The first hero is sent alone and then again as part of the full line-up, so he occurs twice.
    EXPECT_EQ(ask<msg::msgc12202>(cards("card_list", 0, 1) + cards()), "err_code: 同一武将不能重复上阵");
    // An id of 0 stands for an empty position. A line-up of nothing but empty positions counts as
    // no line-up.
    EXPECT_EQ(ask<msg::msgc12202>("card_list: 0"), "err_code: 请先设置阵容");
    ask<msg::msgc12202>(cards());
    // This lord really holds the first place, but he isn't offered to a player without a place.
    // The refusal has the same text as for a place with a new holder.
    const auto first = get<msg::msgs12212, msg::msgc12212>("rank_id: 1").challenge_member_list(0);
    EXPECT_EQ(ask<msg::msgc12205>(target(first) + cards()), "err_code: 该名次已经易主，请重新选择对手");
    // Lords near the top can challenge those directly above them. The first lord can challenge the next three.
    const std::map<int, std::vector<int>, std::greater<>> above = {
        {1, {4, 3, 2}}, {2, {1}}, {3, {2, 1}}, {4, {3, 2, 1}}};
    for (const auto& [own, places] : above) {
        command("arena_place " + std::to_string(own));
        std::vector<int> offered;
        // The reply needs a name of its own. Before C++23, a range-based for loop over a member of
        // the temporary reply would read a list that has already been destroyed.
        const auto state = arena();
        for (const auto& entry : state.challenge_member_list()) offered.push_back(entry.rank_id());
        EXPECT_EQ(offered, places) << own;
    }
}

TEST_F(ArenaRulesTest, RefusedChallengeSendsNewHolderOfPlace) {
    Player& other = meet("张翼德", 60);
    ask<msg::msgc12202>(cards());
    // Both opponents are copied before the second player takes their places. The requests below
    // therefore name lords who have been displaced in the meantime.
    const auto oldInArena = arena().challenge_member_list(0);
    const auto oldInPeakArena = peak().challenge_member_list(0);
    Command::run(other, fmt::format("arena_place {}", oldInArena.rank_id()));
    Command::run(other, fmt::format("peak_place {}", oldInPeakArena.rank_id()));
    // 100002 is the role id of the second player in a test. The first one, whom the fixture
    // creates, has 100001.
    const std::string refused = "err_code: 该名次已经易主，请重新选择对手", holder = "member_list { role_id: 100002 ";
    EXPECT_EQ(ask<msg::msgc12205>(target(oldInArena) + cards()), refused);
    EXPECT_TRUE(player.hasReceived(holder));
    // Unlike in the arena, the request contains no heroes. The peak arena takes the attackers from
    // the line-ups on the server.
    EXPECT_EQ(ask<msg::msgc13205>(target(oldInPeakArena)), refused);
    EXPECT_TRUE(player.hasReceived(holder));
}

TEST_F(ArenaRulesTest, LadderNamesAreUnique) {
    std::set<std::string> names;
    // The ladder is read in 50 pages: 1 to 100, 101 to 200 and so on up to 4901 to 5000. The set
    // drops repeated names, so a size of 5000 shows that no place is missing and that no name
    // occurs twice.
    for (int first = 1; first <= 5000; first += 100) {
        const std::string range = "start_index: " + std::to_string(first) + " end_index: " + std::to_string(first + 99);
        const auto ranking = get<msg::msgs12204, msg::msgc12204>(range);
        for (const auto& entry : ranking.challenge_member_list()) names.insert(entry.name());
    }
    EXPECT_EQ(names.size(), 5000u);
}

// The generals in the table are men, for example 卫将军张温.
TEST_F(ArenaRulesTest, GeneralsHavePortraitsOfMen) {
    constexpr int kWomen[] = {14, 18, 24, 30};
    // It is static so that the lambda below can return a reference to it without a capture.
    static LadderPlaces places{.holders = {{0, 0}}};  // only guards
    const Ladder ladder({.places = []() -> LadderPlaces& { return places; }});
    for (const ArenaNPCConfig& general : ArenaNPCConfig::rows()) {
        // min_num serves as the place to look up, so one lord is checked for each row of the
        // table.
        const Lord lord = ladder.at(general.min_num).lord;
        EXPECT_EQ(lord.name, general.name);
        EXPECT_EQ(std::ranges::count(kWomen, lord.icon), 0) << lord.name;
    }
}

// The stars of computer-controlled lords' heroes depend on the level, and they don't change the fight power.
TEST_F(ArenaRulesTest, StarsOfOtherLordsHeroesDependOnLevel) {
    const auto ranking = get<msg::msgs12204, msg::msgc12204>("start_index: 1 end_index: 100");
    int lords = 0;
    for (const auto& entry : ranking.challenge_member_list()) {
        const auto lord = findComputerLord(entry.role_id());
        // Entries that don't belong to a computer-controlled lord are skipped, since the rule for
        // the stars doesn't apply to them.
        if (!lord) continue;
        ++lords;
        // The division drops the remainder: a lord of level 60 and one of level 63 both have
        // heroes with 15 stars.
        for (const auto& card : entry.card_list()) EXPECT_EQ(card.star(), entry.level() / 4);
        const FightSide side = sideOf(*lord);
        EXPECT_EQ(powerOf({withStars(side)}), powerOf({side})) << "stars must not change the fight power";
    }
    // Without this check the test would also succeed if the loop had skipped the whole list.
    EXPECT_GT(lords, 5);
}

TEST_F(ArenaRulesTest, BeatenPlayerLosesPlaceEvenWhenOffline) {
    Player& other = meet("张翼德");
    // The role is fetched while the player is online. It outlives his connection, which the second
    // round cuts by clearing the pointer.
    const auto role = findRole(100002);
    ask<msg::msgc12202>(cards());
    for (const bool isAway : {false, true}) {
        // A single defender makes sure that the challenge succeeds. Both places are set again in
        // each round, because the fight of the first round has swapped them.
        askAs<msg::msgc12202>(other, cardsOf(other, "card_list", 0, 1));
        Command::run(other, "arena_place 1");
        command("arena_place 2");
        // This lets the pause after the first round's challenge run out. The received names are
        // cleared after it, so that messages sent in the meantime aren't counted.
        pass(600);
        if (isAway) role->player = nullptr;
        other.names.clear();
        EXPECT_TRUE(has(ask<msg::msgc12205>("rank_id: 1 role_id: 100002 " + cards()), "rank: 1 max_rank: 1"));
        EXPECT_EQ(other.names.size(), isAway ? 0u : 2u);  // the beaten player gets his new state and the report
        const auto beaten = getAs<msg::msgs12200, msg::msgc12200>(other);
        EXPECT_EQ(std::pair(beaten.rank_id(), beaten.max_rank_id()), std::pair(2, 1)) << "he gets the winner's place";
        EXPECT_EQ(beaten.challenge_member_list(0).role_id(), 100001) << "the beaten player can challenge the winner";
    }
}

TEST_F(ArenaRulesTest, WinnerIsAlsoAmongNewOpponentsOfBeatenPlayer) {
    Player& other = meet("张翼德");
    ask<msg::msgc12202>(cards());
    askAs<msg::msgc12202>(other, cardsOf(other, "card_list", 0, 1));
    command("arena_place 500");
    // The opponents are requested before the other player moves. He then takes one of the offered
    // places, so the player is allowed to challenge him there.
    const auto offered = get<msg::msgs12201, msg::msgc12201>();
    const std::string place = std::to_string(offered.challenge_member_list(0).rank_id());
    Command::run(other, "arena_place " + place);
    EXPECT_TRUE(has(ask<msg::msgc12205>("rank_id: " + place + " role_id: 100002 " + cards()), "rank: " + place));
    // Each request draws new opponents. Five draws make it unlikely that the winner is in the list
    // just by chance.
    for (int time = 0; time < 5; ++time) EXPECT_TRUE(has(askAs<msg::msgc12201>(other), "role_id: 100001 "));
}

// Both lords attack with their first three heroes, and defend with the next three.
TEST_F(ArenaRulesTest, PeakArenaChallengeIsFoughtByAttackersAgainstDefenders) {
    Player& other = meet("张翼德", 60);
    for (Player* lord : {&player, &other}) {
        // Puts one hero into each of the three line-ups. three(0) uses heroes 0, 1 and 2, three(3)
        // uses heroes 3, 4 and 5, so attackers and defenders have no hero in common.
        const auto three = [lord](int first) {
            return cardsOf(*lord, "card_list1", first, 1) + cardsOf(*lord, "card_list2", first + 1, 1) +
                   cardsOf(*lord, "card_list3", first + 2, 1);
        };
        askAs<msg::msgc13202>(*lord, "type: 1 " + three(0));
        askAs<msg::msgc13202>(*lord, "type: 2 " + three(3));
    }
    Command::run(other, "peak_place 1");
    command("peak_place 2");
    const auto challenge = get<msg::msgs13205, msg::msgc13205>("rank_id: 1 role_id: 100002");
    const auto& fight = challenge.report().report_list(0);
    // Gets the id of the hero from the request text that cardsOf() builds: substr(2) skips the
    // characters before the number, and std::stoll() stops after its last digit. The report
    // contains types instead of ids, hence the lookup.
    const auto hero = [](Player& lord, int index) {
        return findHero(lord, std::stoll(cardsOf(lord, "", index, 1).substr(2)))->type_id();
    };
    // If the server mixed up the line-ups, hero 3 would attack here or hero 0 would defend.
    EXPECT_EQ(fight.attack().card_list(0).card_type(), hero(player, 0));
    EXPECT_EQ(fight.defence().card_list(0).card_type(), hero(other, 3));
}

TEST_F(ArenaRulesTest, BeatenPlayerCanChallengeWinnerInPeakArena) {
    Player& other = meet("张翼德", 60);
    // The defence is weak on purpose, with one hero in each line-up, against six attackers in each
    // line-up of the player.
    askAs<msg::msgc13202>(other, "type: 2 " + cardsOf(other, "card_list1", 0, 1) + cardsOf(other, "card_list2", 1, 1) +
                                     cardsOf(other, "card_list3", 2, 1));
    ask<msg::msgc13202>(lineUps(1));
    Command::run(other, "peak_place 1");
    command("peak_place 2");
    EXPECT_TRUE(has(ask<msg::msgc13205>("rank_id: 1 role_id: 100002"), "rank: 1"));
    EXPECT_TRUE(has(askAs<msg::msgc13200>(other), "challenge_member_list { role_id: 100001 "));
}

TEST_F(ArenaRulesTest, FirstOfPeakArenaGetsPortraitForOneDay) {
    const std::string portrait = "type: 1 id: 101", frame = "type: 3 id: 201";
    EXPECT_EQ(ask<msg::msgc10214>(portrait), "err_code: 尚未拥有该外观");
    ask<msg::msgc13202>(lineUps(2));
    command("peak_place 1");
    // Goes exactly to the start of the next day, when the first lord of the ladder gets his
    // reward.
    pass(static_cast<double>(newDay(now()) - now()));
    for (const std::string& look : {portrait, frame}) EXPECT_TRUE(has(ask<msg::msgc10214>(look), look));
    const auto looks = get<msg::msgs10213, msg::msgc10213>();
    // The portrait lasts until the last second of the day that has just begun.
    EXPECT_EQ(findIn(looks.icon_list(), 101, &msg::msgroleiconinfo::id)->end_time(), newDay(now()) - 1);
    EXPECT_TRUE(findIn(looks.effect_list(), 201, &msg::msgroleiconinfo::id));
    command("peak_place 1");
    // The day is passed in two steps, so that the server also runs in the very second in which the
    // portrait ends. The renewal one second later must not cost him the frame he is wearing.
    pass(86399);
    pass(1);
    EXPECT_EQ(attrOf(player, PlayerAttr::effect), 201) << "he is first for another day and still wears the frame";
    // Another lord is first at the next change of day. The player's frame is then taken off (0),
    // and his portrait is replaced.
    Command::run(meet("张翼德", 60), "peak_place 1");
    pass(86400);
    EXPECT_EQ(attrOf(player, PlayerAttr::effect), 0);
    EXPECT_NE(attrOf(player, PlayerAttr::icon), 101);
}

// The player is first in both arenas, with a weak defence.
TEST_F(ArenaRulesTest, OtherLordsChallengePlayerAtNight) {
    command("opened 100");
    ask<msg::msgc12202>(cards("card_list", 0, 1));
    ask<msg::msgc13202>("type: 2 " + cards("card_list1", 0, 1) + cards("card_list2", 1, 1) + cards("card_list3", 2, 1));
    command("arena_place 1");
    command("post 5");
    command("peak_place 1");
    // Counted before the nights, so that the last check can show that other members of the legion
    // have gained places.
    const int comrades = peak().group_num_on_rank();
    constexpr int kNights = 5;
    clearReceived();
    for (int night = 0; night < kNights; ++night) pass(86400);
    EXPECT_GT(std::ranges::count(received(), "msgs11001"), kNights) << "there must be mails about challenges, too";
    for (const char* state : {"msgs12200", "msgs13200"}) EXPECT_GT(std::ranges::count(received(), state), 0) << state;
    const auto state = arena();
    EXPECT_GT(state.rank_id(), 1);
    // A lord must not be offered himself as an opponent.
    EXPECT_EQ(std::ranges::count(state.challenge_member_list(), player.role().id, &msg::msgcompetitive::role_id), 0);
    EXPECT_GT(peak().rank_id(), 1);
    // The size is checked first, because report_list(0) requires at least one fight. The
    // defender's id tells attacks on the player from his own challenges.
    const auto isAgainstHim = [this](const auto& list) {
        return list.report_list_size() > 0 && list.report_list(0).defence().id() == player.role().id;
    };
    const auto fights = get<msg::msgs12210, msg::msgc12210>();
    EXPECT_TRUE(std::ranges::any_of(fights.report_list(), isAgainstHim));
    EXPECT_GT((get<msg::msgs13211, msg::msgc13211>().report_list_size()), 0);
    EXPECT_GT(peak().group_num_on_rank(), comrades) << "members of his legion climb, too";
}

TEST_F(ArenaRulesTest, ArenaRewardsAreSentDaily) {
    const auto isPaid = [this] {
        return std::ranges::any_of(player.texts, [](const auto& text) { return has(text, "id: 125 num: 100"); });
    };
    pass(1);
    command("arena_place 7");
    pass(1);
    EXPECT_FALSE(isPaid());
    // Any 86400 seconds contain exactly one change of day, whatever the time at the start. The
    // place itself, taken a moment before, pays nothing yet.
    pass(86400);
    EXPECT_TRUE(isPaid());
}

TEST_F(ArenaRulesTest, PeakArenaIsWonWithTwoOfThreeFights) {
    const auto weakest = peak().challenge_member_list(0);
    EXPECT_EQ(peak().challenge_member_list_size(), 4);
    // If the player hasn't chosen line-ups yet, they contain his strongest heroes.
    EXPECT_EQ(std::pair(peak().attack_lineup_size(), peak().defened_lineup_size()), std::pair(3, 3));
    EXPECT_EQ(peak().attack_lineup(2).card_list_size(), 6);
    // If a hero in these suggested line-ups becomes a deputy, another hero takes his place.
    const int64_t deputy = peak().attack_lineup(2).card_list(5);
    // The last hero of the third line-up becomes a deputy of the first hero of the first one. The
    // suggestion must close the gap, so the sizes are checked as well as his absence.
    findHero(player, deputy)->set_primary(peak().attack_lineup(0).card_list(0));
    const auto without = peak();
    for (const msg::msglineup& lineUp : without.attack_lineup()) {
        EXPECT_EQ(lineUp.card_list_size(), 6);
        EXPECT_EQ(std::ranges::count(lineUp.card_list(), deputy), 0);
    }
    ask<msg::msgc13202>("type: 1 " + cards("card_list1"));
    EXPECT_EQ(ask<msg::msgc13205>(target(weakest)), "err_code: 请先设置阵容");  // two line-ups are empty
    // Line-up 1 contains heroes 0 to 5 and line-up 3 would start with hero 5, so he would fight
    // twice. Duplicates are looked for across the three line-ups, not just within one.
    EXPECT_EQ(ask<msg::msgc13202>("type: 1 " + cards("card_list1") + cards("card_list3", 5)),
              "err_code: 同一武将不能重复上阵");
    ask<msg::msgc13202>(lineUps(1));
    const auto won = get<msg::msgs13205, msg::msgc13205>(target(weakest));
    EXPECT_EQ(won.report().report_list_size(), 3);
    EXPECT_GE(won.report().res(), 2);
    EXPECT_EQ(won.rank(), weakest.rank_id());
    EXPECT_EQ(won.next_refresh_time(), now() + 600);
    // Here challenge_time is the number of challenges left, in contrast to the arena: 9 remain
    // after the first one. The loop below shows the same, as each purchase adds one, up to 12.
    EXPECT_EQ(std::pair(won.challenge_time(), won.day_challenge_times()), std::pair(9, 1));
    EXPECT_EQ(std::tuple(won.max_rank(), won.week_challenge_times(), won.up_rank_num()), std::tuple(won.rank(), 1, 0))
        << "he had no place before";
    EXPECT_EQ(timesDone(player, ProgressType::kPeakArenaFought), 1);
    EXPECT_EQ(won.reward_list_size(), 3);
    EXPECT_EQ(gains(), "武将经验 +10000, 战功 +6000, 巅峰币 +4");
    EXPECT_TRUE(has(ask<msg::msgc13211>(), won.report().ShortDebugString()));
    for (int bought = 1; bought <= 3; ++bought)
        EXPECT_EQ(ask<msg::msgc13203>(), fmt::format("buy_time: {} challenge_time: {}", bought, 9 + bought));
    EXPECT_EQ(gains(), "元宝 -100") << "the price rises with the third purchase";
    EXPECT_EQ(std::tuple(peak().challenge_times(), peak().buy_times(), peak().next_refresh_time()),
              std::tuple(12, 3, now() + 600));
    // No time has passed since the fight, so the whole pause of 600 seconds is skipped, for 20
    // diamonds.
    EXPECT_EQ(ask<msg::msgc13212>(), fmt::format("next_challenge_time: {}", now()));
    EXPECT_EQ(gains(), "元宝 -20");
}

TEST_F(ArenaRulesTest, PeakArenaRewardsCanBeCollectedOnce) {
    // A value of 1 means that there is nothing to collect, 0 that a reward is waiting.
    EXPECT_EQ(std::pair(peak().is_get_role_reward(), peak().is_get_group_reward()), std::pair(1, 1));
    EXPECT_EQ(ask<msg::msgc13214>(), "err_code: 尚未达到领取条件");
    command("post 1");
    command("peak_place 300 6");
    EXPECT_EQ(std::pair(peak().is_get_role_reward(), peak().is_get_group_reward()), std::pair(0, 0));
    EXPECT_GE(peak().group_num_on_rank(), 7);
    // The first round collects both rewards, and the second one must be refused.
    for (const bool isPaid : {false, true}) {
        EXPECT_EQ(ask<msg::msgc13214>() == "err_code: 尚未达到领取条件", isPaid);
        EXPECT_EQ(ask<msg::msgc13215>() == "err_code: 尚未达到领取条件", isPaid);
    }
    pass(86400);
    EXPECT_EQ(peak().is_get_role_reward(), 0);
    // peak_fights adds to the challenges already made. The daily reward 2 needs five of them, so
    // it is refused after 4 and paid after 4 + 1. The weekly reward below continues the same
    // count: 5 + 14 = 19 is too few, and one more makes 20.
    command("peak_fights 4");
    EXPECT_EQ(ask<msg::msgc13217>("type: 1 id: 2"), "err_code: 尚未达到领取条件");
    command("peak_fights 1");
    EXPECT_TRUE(has(ask<msg::msgc13217>("type: 1 id: 2"), "day_reward_record: 2"));
    EXPECT_EQ(gains(), "战功 +10000, 巅峰币 +5");
    EXPECT_EQ(ask<msg::msgc13217>("type: 1 id: 2"), "err_code: 尚未达到领取条件");
    command("peak_fights 14");
    EXPECT_EQ(ask<msg::msgc13217>("type: 2 id: 1"), "err_code: 尚未达到领取条件") << "19 of 20 challenges";
    command("peak_fights 1");
    EXPECT_TRUE(has(ask<msg::msgc13217>("type: 2 id: 1"), "week_reward_record: 1"));
    const msg::msgs13200 state = peak();
    EXPECT_EQ(std::tuple(state.day_reward_record(0), state.week_reward_record(0), state.week_challenge_times()),
              std::tuple(2, 1, 20));
}

TEST_F(ArenaRulesTest, PeakArenaRewardsLegionMembersWithRequiredLevel) {
    command("post 1");
    command("peak_place 300 6");
    // Adds a new comrade of the given level to the legion and waits for the next change of day. He
    // has no place himself, so his own reward is refused, and the result depends on the legion's
    // reward alone. Level 55 is the lowest that gets it.
    const auto isPaid = [this](int level) {
        Player& comrade = meet("关云长", level);
        join(*legionOf(player), lordOf(comrade));
        pass(86400);
        EXPECT_TRUE(has(askAs<msg::msgc13214>(comrade), "err_code")) << "he isn't on the ladder";
        return !has(askAs<msg::msgc13215>(comrade), "err_code");
    };
    EXPECT_TRUE(isPaid(55));
    EXPECT_FALSE(isPaid(54));
}

TEST_F(ArenaRulesTest, PeakArenaRewardsPlaceAtMidnight) {
    ask<msg::msgc13202>(lineUps(1));
    // Place 51 is just below the border at 50. A single victory therefore takes the player into
    // the better group, which makes a premature change of the waiting reward visible.
    command("peak_place 51");
    const int waiting = peak().role_reward();
    const auto won = get<msg::msgs13205, msg::msgc13205>(target(peak().challenge_member_list(0)));
    EXPECT_LE(won.rank(), 50);
    EXPECT_TRUE(has(gains(), fmt::format("元宝 +{}, ", won.gold_list(0).num()))) << "the diamonds for his best place";
    EXPECT_EQ(peak().role_reward(), waiting) << "the new place counts only from midnight on";
    EXPECT_TRUE(has(ask<msg::msgc13214>(), "id: 161 num: 140 "));
    EXPECT_LT(peak().role_reward(), waiting);
    constexpr int kDays = 5;
    // Each change of day provides a new reward, and the one not collected before is sent by mail.
    // After five days four have been mailed, and the fifth is still waiting.
    pass(kDays * 86400);
    const auto unclaimed = letters("奖励补发");
    EXPECT_EQ(std::ranges::count_if(unclaimed, [](const auto& letter) { return has(letter.text(), "巅峰竞技排名"); }),
              kDays - 1);
    EXPECT_FALSE(has(ask<msg::msgc13214>(), "err_code")) << "the last reward can still be collected";
}

TEST_F(ArenaRulesTest, PeakArenaShopsCheckPricesAndLimits) {
    const auto shop = get<msg::msgs13208, msg::msgc13208>();
    ASSERT_EQ(shop.queue_list_size(), 6);
    giveItems(player, {{161, 100000}});
    // Buys the goods that were in the first slot when the shop was read. The slot and the id of
    // the goods must match, as the refusal for slot 2 with id 99 shows.
    const auto buy = [&] {
        return ask<msg::msgc13209>("trench: 1 config_id: " + std::to_string(shop.queue_list(0).config_id()));
    };
    EXPECT_TRUE(has(buy(), "trench: 1 config_id: " + std::to_string(shop.queue_list(0).config_id()) + " buy_times: 1"));
    EXPECT_EQ(ask<msg::msgc13209>("trench: 2 config_id: 99"), "err_code: 商品已更新，请重新选择");
    const int64_t diamonds = countOf(player, Item::diamond);
    for (int refreshes = 1; refreshes <= 5; ++refreshes)
        EXPECT_TRUE(has(ask<msg::msgc13210>(), "refresh_times: " + std::to_string(refreshes)));
    // The five permitted refreshes cost 2400 diamonds together.
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 2400);
    EXPECT_EQ(ask<msg::msgc13210>(), "err_code: 今日刷新次数已用完");
    // The price is the one in the table, even if the table also contains a discount.
    const auto renewed = get<msg::msgs13208, msg::msgc13208>();
    for (const msg::msgsupercompeteshop& slot : renewed.queue_list()) {
        const auto& goods = *TopArenaCommonShopConfig::find(slot.config_id());
        ask<msg::msgc13209>(fmt::format("trench: {} config_id: {}", slot.trench(), goods.id));
        // The expected text is built from the table: first the price as a loss, then the goods as
        // a gain.
        EXPECT_EQ(gains(), changeOf(goods.price_id, -goods.price_num) + ", " + changeOf(goods.item_id, goods.item_num));
    }
    // This shop requires a place on the ladder. Place 40 is good enough for the item, which can be
    // bought once.
    EXPECT_EQ(ask<msg::msgc13207>("trench: 3 item_id: 1010"), "err_code: 尚未达到购买条件");
    command("peak_place 40");
    EXPECT_TRUE(has(ask<msg::msgc13207>("trench: 3 item_id: 1010"), "trench: 3 buy_times: 1"));
    EXPECT_EQ(gains(), "巅峰币 -1500, 红将卡包·自选 +2");
    EXPECT_EQ(ask<msg::msgc13207>("trench: 3 item_id: 1010"), "err_code: 该商品已售罄");
}
