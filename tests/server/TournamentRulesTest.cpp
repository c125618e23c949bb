/*
 * Plays through tournament weeks on a test server: sign-up and preliminaries on Wednesday, the
 * knockout rounds up to the final that evening, and the cross-server tournament from Thursday on.
 * The fixture prepares a lord who may take part, and goTo() moves the time to the stage that a
 * test needs. The tests then compare brackets, rankings, fights, mails, bets and rewards with each
 * other, because the results of the fights aren't known beforehand. Time only moves forward, so
 * whatever a stage requires, such as line-ups or a bet, has to be submitted before the next
 * goTo().
 */
#include <set>

#include "Commands.h"
#include "ServerTest.h"
#include "account/Servers.h"
#include "heroes/Heroes.h"
#include "proto/BetsHonor.pb.h"
#include "proto/CrossServerBattle.pb.h"
#include "war/WarClock.h"

namespace {

// A lord with heroes for five line-ups, on the Wednesday of a tournament.
class TournamentRulesTest : public ServerTest {
protected:
    // Replaces the default player by a lord who meets the conditions for signing up: a sufficient
    // level, heroes, and a server that is old enough. The diamonds are for the bets.
    TournamentRulesTest() {
        auto role = std::make_shared<Role>();
        role->id = 100007;
        role->info.set_name("刘玄德");
        play(role);
        setAttrs(player, {{PlayerAttr::level, 60}});
        command("heroes 60 15");
        command("opened 60");
        giveItems(player, {{Item::diamond, 10000}});
        goTo(3, 11);
    }

    // Lets time pass until this weekday and hour, this week or next week.
    void goTo(int weekday, int hour, int minute = 0) {
        int64_t time = timeThisWeek({weekday, hour, minute, 0});
        // A moment that has already passed means next week's: on Thursday, goTo(1, 12) leads to
        // the following Monday. If the time is exactly now, nothing passes.
        if (time < now()) time += WarCalendar::kWeekSeconds;
        pass(static_cast<double>(time - now()));
    }
    // Writes the line-ups as request fields card_list1 to card_list5, with `each` heroes per
    // line-up, leaving out heroes whose primary() isn't 0. With too few heroes, the later line-ups
    // are short or absent.
    std::string troops(int type, int each = 6) {
        std::string text = "type: " + std::to_string(type);
        int count = 0;
        for (const msg::msghero& hero : heroesOf(player)) {
            if (hero.primary() != 0 || count >= 5 * each) continue;
            // Integer division assigns the line-up: with six heroes each, the heroes 0 to 5 go to
            // card_list1, and hero 6 starts card_list2.
            text += " card_list" + std::to_string(count++ / each + 1) + ": " + std::to_string(hero.id());
        }
        return text;
    }
    // Type 1 is the tournament of the player's own server, type 2 the cross-server one. A
    // tournament is split into zones with a bracket each.
    msg::msgs14604 bracket(int type = 1, int zone = 1) {
        return get<msg::msgs14604, msg::msgc14604>("battle_type: " + std::to_string(type) +
                                                   " battle_index: " + std::to_string(zone));
    }
    // Makes the player's heroes stronger than those of all other lords. Returns the fields of a request that signs up
    // with them.
    std::string strongTroops() {
        command("heroes 200 25");
        command("armour 50 5");
        for (const msg::msghero& hero : heroesOf(player)) {
            command("refine " + std::to_string(hero.type_id()) + " 50");
            command("troop " + std::to_string(hero.type_id()) + " 1 10");
        }
        return troops(1);
    }
    // Returns the number of the player's match on this level, or 0.
    int matchIn(const google::protobuf::RepeatedPtrField<msg::msgweedout_teaminfo>& level) {
        for (const msg::msgweedout_teaminfo& match : level) {
            if (match.role1().id() == player.role().id || match.role2().id() == player.role().id) return match.index();
        }
        return 0;
    }
    // Searches the texts of all messages that are still recorded. A test that wants to see just
    // new ones has to clear player.texts first.
    bool isTold(const std::string& item) {
        return std::ranges::any_of(player.texts, [&](const auto& text) { return has(text, item); });
    }
    bool isIn() { return has(ask<msg::msgc14600>(), "is_signup: 1"); }
};

}  // namespace

// Breaks one condition at a time and restores it before the next check, so that each error has a
// single cause.
TEST_F(TournamentRulesTest, SignUpRequiresFiveLineUpsAndRightStage) {
    EXPECT_EQ(ask<msg::msgc14601>("type: 1 card_list1: 5"), "err_code: 每支队伍都需要有武将");
    const std::string twice = std::to_string(heroesOf(player)[0].id());
    EXPECT_EQ(ask<msg::msgc14601>("type: 1 card_list1: " + twice + " card_list2: " + twice + " card_list3: " + twice +
                                  " card_list4: " + twice + " card_list5: " + twice),
              "err_code: 同一武将不能重复上阵");
    // One day short of the 21 that are required.
    command("opened 20");
    EXPECT_EQ(ask<msg::msgc14601>(troops(1)), "err_code: 开服满21天后才能报名");
    command("opened 60");
    // Level 49 is refused and level 50 accepted, which pins down the limit.
    setAttrs(player, {{PlayerAttr::level, 49}});
    EXPECT_EQ(ask<msg::msgc14601>(troops(1)), "err_code: 功能尚未开启");
    setAttrs(player, {{PlayerAttr::level, 50}});
    EXPECT_TRUE(has(ask<msg::msgc14600>(), "is_signup: 0 battle_index: 0 formation_list"));
    const std::string lineUps = ask<msg::msgc14601>(troops(1));
    EXPECT_TRUE(has(lineUps, "formation_list { formation_index: 5 card_list: "));
    // The state repeats the line-ups exactly as the sign-up reply showed them.
    EXPECT_EQ(ask<msg::msgc14600>(), "is_signup: 1 battle_index: 3 " + lineUps);
    // Sign-up was open at 11:00 and is closed by 14:10.
    goTo(3, 14, 10);
    EXPECT_EQ(ask<msg::msgc14601>(troops(1)), "err_code: 现在不能提交阵容");
}

TEST_F(TournamentRulesTest, StrongestLordBecomesChampion) {
    ask<msg::msgc14601>(strongTroops());
    EXPECT_TRUE(isIn());
    goTo(3, 16);
    // The mail with this title goes to lords who are eliminated, so a lord who got through has
    // none.
    EXPECT_TRUE(letters("海选结果").empty());
    const msg::msgs14604 first = bracket();
    // Sixteen lords make eight matches. The next round stays empty until these have been fought.
    EXPECT_EQ(std::pair(first.rank_16_list_size(), first.rank_8_list_size()), std::pair(8, 0));
    EXPECT_EQ(matchIn(first.rank_16_list()), 1) << "the best lord of the preliminaries is in the first match";
    const auto ranking = get<msg::msgs14602, msg::msgc14602>("battle_index: 1");
    ASSERT_EQ(ranking.rank_list_size(), 25) << "the ranking includes lords who were eliminated";
    for (const auto& lord : ranking.rank_list())
        EXPECT_EQ(serverOf(player, lord.id()), player.role().serverId) << lord.name();
    EXPECT_EQ(ranking.rank_list(0).id(), player.role().id);
    int score = 15 * 3;  // for the victories; quick ones give one or two more
    // Declaring `own` in the loop header keeps the reply alive during the loop. Iterating over a
    // field of a temporary would leave a dangling reference.
    for (const auto own = get<msg::msgs14603, msg::msgc14603>(); const auto& opponent : own.rolereport_list()) {
        for (const auto& fight : opponent.report_list()) {
            const auto replay = get<msg::msgs14606, msg::msgc14606>("report_id: " + std::to_string(fight.id()));
            const int rounds = replay.report_detail().fight_size();
            // A fight of 3 rounds adds two points, one of 5 rounds adds one, and one of 8 adds
            // nothing.
            score += rounds <= 3 ? 2 : rounds <= 6 ? 1 : 0;
        }
    }
    EXPECT_EQ(ranking.rank_list(0).score(), score);
    EXPECT_EQ(ask<msg::msgc14605>("battle_type: 1 battle_index: 1 weed_out_type: 16 team_index: 3"),
              "err_code: 没有这场比赛")
        << "the match hasn't been fought yet";
    goTo(3, 19, 5);
    EXPECT_EQ(matchIn(bracket().rank_8_list()), 1);
    // Line-ups for the cross-server tournament are accepted from a lord who is still in the
    // bracket.
    EXPECT_TRUE(has(ask<msg::msgc14601>(troops(2)), "formation_list"));
    goTo(3, 23, 35);
    // The reward of the champion, sent after the final.
    EXPECT_TRUE(isTold("id: 335 num: 1500"));
    EXPECT_EQ(bracket().chamption().id(), player.role().id);
    goTo(4, 12);
    EXPECT_TRUE(isIn()) << "the best sixteen take part in the cross-server tournament";
    goTo(1, 12);
    EXPECT_FALSE(isIn()) << "the player has to sign up again";
}

TEST_F(TournamentRulesTest, WeakLordIsOutAfterPreliminaries) {
    command("opened 400");  // on a server of this age, the other lords are much stronger
    // One hero per line-up is the smallest valid entry and makes an early defeat nearly certain.
    ask<msg::msgc14601>(troops(1, 1));
    // The preliminaries are still running at 15:20 and are decided by 15:35.
    goTo(3, 15, 20);
    EXPECT_TRUE(isIn());
    goTo(3, 15, 35);
    const std::vector<msg::msgmail> news = letters("海选结果");
    EXPECT_FALSE(isIn());
    EXPECT_EQ(matchIn(bracket().rank_16_list()), 0);
    EXPECT_EQ((get<msg::msgs14603, msg::msgc14603>("battle_index: 1").rolereport_list_size()), 3)
        << "the player can see his fights";
    const auto ranking = get<msg::msgs14602, msg::msgc14602>("battle_index: 1");
    const auto& own = *std::ranges::find(ranking.rank_list(), player.role().id, &msg::msgauditionroleinfo::id);
    // The first sixteen go on to the bracket, so an eliminated lord must be ranked below them.
    EXPECT_GT(own.rank(), 16);
    ASSERT_EQ(news.size(), 1u);
    // The mail must agree with the ranking. For 20 points and rank 19 it has to contain
    // "积20分，名列第19".
    EXPECT_TRUE(has(news[0].text(), "积" + std::to_string(own.score()) + "分，名列第" + std::to_string(own.rank())));
    goTo(3, 17, 5);
    EXPECT_EQ(ask<msg::msgc14601>(troops(2)), "err_code: 现在不能提交阵容")
        << "line-ups of eliminated players are refused";
    goTo(3, 23, 35);
    EXPECT_FALSE(isTold("id: 335 "));
    EXPECT_NE(bracket().chamption().id(), player.role().id);
    goTo(5, 12);
    EXPECT_EQ(letters("海选结果").size(), 1u) << "no mail from the cross-server tournament";
}

// Plays one tournament per hero level and works out the expected reward from the bracket, as
// nobody can say in advance how far the lord gets.
TEST_F(TournamentRulesTest, RewardDependsOnLevelOfDefeat) {
    std::set<int64_t> different;
    for (const int level : {60, 90, 120, 160}) {
        command("heroes " + std::to_string(level) + " 20");
        // In the first round the lord is already at this time. Later rounds go on to the next
        // Wednesday.
        goTo(3, 11);
        ask<msg::msgc14601>(troops(1));
        goTo(3, 23, 35);
        const auto mails = letters("演武奖励");
        const msg::msgs14604 all = bracket();
        int64_t points = 0;
        // The rounds run from the first to the final, so a later one overwrites the reward of an
        // earlier one. A lord found among the last 16 and the last 8, but not the last 4, ends
        // with 500. The first element names the type std::pair because the braces alone couldn't.
        for (const auto& [matches, reward] : {std::pair(&all.rank_16_list(), 300),
                                              {&all.rank_8_list(), 500},
                                              {&all.rank_4_list(), 800},
                                              {&all.rank_2_list(), 1200}}) {
            if (matchIn(*matches) > 0) points = reward;
        }
        if (all.chamption().id() == player.role().id) points = 1500;
        ASSERT_FALSE(mails.empty());
        EXPECT_EQ(mails.back().reward_list(0).num(), points) << level;
        different.insert(points);
    }
    // If all four levels led to the same reward, the comparison in the loop would prove little.
    EXPECT_GT(different.size(), 1u);
}

TEST_F(TournamentRulesTest, RewardsArePaidOnceAfterWeeksOffline) {
    ask<msg::msgc14601>(strongTroops());
    // Both tournaments take place within this single call, so the server has to work through every
    // stage that falls into it.
    pass(15 * kDaySeconds);
    EXPECT_TRUE(isTold("id: 335 num: 1500"));
    EXPECT_TRUE(isTold("id: 101006")) << "rewards of the cross-server tournament";
    // Without this, isTold() would still find the reward that was sent before.
    player.texts.clear();
    pass(1);
    EXPECT_FALSE(isTold("id: 335")) << "the rewards must not be sent again";
}

TEST_F(TournamentRulesTest, RewardsArePaidAfterWeeksWithoutServer) {
    ask<msg::msgc14601>(strongTroops());
    // Three weeks go by in one step, and the reward for the week of the sign-up must still arrive.
    pass(21.0 * kDaySeconds);
    EXPECT_TRUE(player.hasReceived("id: 335 "));
}

TEST_F(TournamentRulesTest, SavedFightsMatchResultsInBracket) {
    ask<msg::msgc14601>(strongTroops());
    goTo(3, 17, 35);
    const std::string match = "battle_type: 1 battle_index: 1 weed_out_type: 16 team_index: 3";
    const auto fights = get<msg::msgs14605, msg::msgc14605>(match);
    // Matches are numbered from 1 but the list starts at 0, so team_index 3 is element 2.
    const msg::msgweedout_teaminfo result = bracket().rank_16_list(2);
    int won = 0;
    // State 1 means that the first lord won the fight. The remaining fights count for the second
    // lord.
    for (const auto& fight : fights.simplereport_list()) won += fight.state() == 1;
    EXPECT_EQ(std::pair(won, fights.simplereport_list_size() - won),
              std::pair(result.role1_win_count(), result.role2_win_count()));
    // Asking again must return the same fights. Fighting them anew for each request would give
    // other ids.
    EXPECT_EQ((get<msg::msgs14605, msg::msgc14605>(match).simplereport_list(0).id()), fights.simplereport_list(0).id());
    // The server must save the fights. Here it restarts.
    reload(World::instance().states);
    EXPECT_EQ((get<msg::msgs14605, msg::msgc14605>(match).simplereport_list_size()), fights.simplereport_list_size());
    // The rounds themselves, not just the list of fights, must survive the restart.
    const auto replay = get<msg::msgs14606, msg::msgc14606>("battle_type: 1 battle_index: 1 report_id: " +
                                                            std::to_string(fights.simplereport_list(0).id()));
    EXPECT_GT(replay.report_detail().fight_size(), 0);
    const auto ownFights = [this] { return get<msg::msgs14603, msg::msgc14603>("battle_index: 1"); };
    // The first opponent's name stands for the whole set of fights when the two tournaments are
    // compared.
    const auto opponent = [&] { return ownFights().rolereport_list(0).report_list(0).defence().name(); };
    EXPECT_EQ(ownFights().rolereport_list_size(), 3);
    const std::string before = opponent();
    goTo(4, 16);
    EXPECT_NE(opponent(), before) << "the opponents in the cross-server tournament are different";
}

// Nobody signs up here and the server reaches the required age after Wednesday, yet the bracket
// must be complete, including a champion.
TEST_F(TournamentRulesTest, BracketIsFullAsSoonAsServerIsOldEnough) {
    goTo(5, 12);
    command("opened 20");
    EXPECT_EQ(bracket().rank_16_list_size(), 0);
    command("opened 21");
    EXPECT_EQ(bracket().rank_16_list_size(), 8);
    EXPECT_EQ(bracket(2).rank_16_list_size(), 8) << "the cross-server tournament";
    EXPECT_NE(bracket().chamption().id(), 0);
}

TEST_F(TournamentRulesTest, BracketKeepsItsLordsWhenOthersBecomeStronger) {
    // Collects the ids in the order of the bracket, so that comparing two lists also notices lords
    // who have merely changed places.
    const auto lords = [this] {
        std::vector<int64_t> ids;
        const msg::msgs14604 all = bracket();
        for (const auto& match : all.rank_16_list()) {
            ids.push_back(match.role1().id());
            ids.push_back(match.role2().id());
        }
        return ids;
    };
    goTo(3, 17, 35);
    const std::vector<int64_t> before = lords();
    ASSERT_EQ(before.size(), 16u);
    // Other lords are stronger on an older server. If the bracket were worked out anew from their
    // present strength, the ids would change.
    command("opened 600");
    EXPECT_EQ(lords(), before);
}

TEST_F(TournamentRulesTest, CrossServerTournamentIncludesSixteenLordsOfOwnServer) {
    ask<msg::msgc14601>(strongTroops());
    goTo(4, 16);
    std::set<int64_t> all;
    int own = 0;
    for (const int zone : {1, 2, 3}) {
        const auto ranking = get<msg::msgs14602, msg::msgc14602>("battle_index: " + std::to_string(zone));
        EXPECT_EQ(ranking.rank_list_size(), 24);
        for (const auto& lord : ranking.rank_list()) {
            // insert() reports false for an id that is already in the set, whichever zone it came
            // from.
            EXPECT_TRUE(all.insert(lord.id()).second) << lord.name() << " fights twice";
            // The comparison adds 1 for each lord of the player's server. The sum covers all three
            // zones, so the sixteen may be spread over them.
            own += serverOf(player, lord.id()) == player.role().serverId;
            EXPECT_GE(lord.level(), 50) << lord.name();
        }
    }
    EXPECT_EQ(own, 16);
    EXPECT_NE(matchIn(bracket(2, 3).rank_16_list()), 0);
}

TEST_F(TournamentRulesTest, BetCostsDiamondsAndPaysPoints) {
    ask<msg::msgc14601>(strongTroops());
    goTo(3, 16);
    const auto sixteen = bracket();
    // Places a bet on a lord of zone 1. By default it concerns the round of the last sixteen, the
    // one open at 16:00.
    const auto bet = [&](int index, int64_t role, int tokens, int type = 16) {
        return ask<msg::msgc14501>("battle_index: 1 index: " + std::to_string(index) +
                                   " betType: " + std::to_string(type) + " role_id: " + std::to_string(role) +
                                   " betNum: " + std::to_string(tokens));
    };
    // Element 1 of the list is match 2, so the bets below use index 2. The player himself is in
    // match 1.
    const int64_t one = sixteen.rank_16_list(1).role1().id(), other = sixteen.rank_16_list(1).role2().id();
    const int64_t diamonds = countOf(player, Item::diamond);
    EXPECT_EQ(bet(1, player.role().id, 1), "err_code: 不能竞猜自己的比赛");
    EXPECT_EQ(bet(2, one, 1, 8), "err_code: 当前已不在竞猜阶段");
    // The lord takes part in match 2 and not in match 3.
    EXPECT_EQ(bet(3, one, 1), "err_code: 没有这场比赛");
    EXPECT_EQ(bet(2, one, 6), "err_code: 竞猜令购买次数已达上限");
    // Refused bets must not cost anything.
    EXPECT_EQ(countOf(player, Item::diamond), diamonds);
    EXPECT_TRUE(has(bet(2, one, 2), "betBuyTime: 2"));
    // A further bet may add tokens for the same lord but not switch to his opponent.
    EXPECT_EQ(bet(2, other, 1), "err_code: 竞猜玩家确定后不能更换，只能追加");
    EXPECT_TRUE(has(bet(2, one, 1), "betNum: 3"));
    EXPECT_EQ(bet(2, one, 3), "err_code: 竞猜令购买次数已达上限") << "only two of the five tokens are left";
    // Three tokens were bought, at 100 diamonds each.
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 300);

    const int64_t points = countOf(player, 335);
    goTo(3, 17, 35);
    const auto news = letters("竞猜结果");
    // With five line-ups per lord, three victories decide a match.
    const bool isRight = bracket().rank_16_list(1).role1_win_count() == 3;
    // A right bet pays 200 points per token and a wrong one 50, so three tokens bring 600 or 150.
    EXPECT_EQ(countOf(player, 335), points + 3 * (isRight ? 200 : 50));
    ASSERT_EQ(news.size(), 1u);
    EXPECT_TRUE(has(news[0].text(), isRight ? "获得竞猜积分600" : "获得竞猜积分150"));
    const auto bets = get<msg::msgs14500, msg::msgc14500>("type: 1");
    // A right bet ends in state 2 and a wrong one in state 3. The number of bought tokens is back
    // at 0 for the next round.
    EXPECT_EQ(std::pair(bets.betsinfos(0).betstate(), bets.betbuytimes()), std::pair(isRight ? 2 : 3, 0));
}

TEST_F(TournamentRulesTest, BetShowsNewNameOfRenamedLord) {
    ask<msg::msgc14601>(strongTroops());
    goTo(3, 16);
    Player& other = meet("赵云", 60);
    giveItems(other, {{Item::diamond, 10000}});
    // The bet has to wait until the bracket exists, since the number of the match comes from it.
    askAs<msg::msgc14501>(other, "battle_index: 1 index: " + std::to_string(matchIn(bracket().rank_16_list())) +
                                     " betType: 16 betNum: 1 role_id: " + std::to_string(player.role().id));
    ask<msg::msgc10210>("name: '新君'");
    const auto bets = getAs<msg::msgs14500, msg::msgc14500>(other, "type: 1");
    ASSERT_EQ(bets.betsinfos_size(), 1);
    // The bet was placed under the old name. A copy of the name kept with the bet would fail here.
    EXPECT_EQ(bets.betsinfos(0).role_name(), "新君");
}

TEST_F(TournamentRulesTest, ChampionAcceptsOneLikePerPlayer) {
    goTo(3, 23, 40);
    const auto own = get<msg::msgs14502, msg::msgc14502>();
    // One request brings two messages: the champion of the player's own server, then those of
    // other servers.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs14502", "msgs14503"}));
    msg::msgs14503 others;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(player.texts.back(), &others));
    EXPECT_EQ(others.myhonorinfo_size(), 6);
    pass(7.0 * kDaySeconds);
    get<msg::msgs14502, msg::msgc14502>();
    msg::msgs14503 later;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(player.texts.back(), &later));
    EXPECT_NE(later.myhonorinfo(0).role_id(), others.myhonorinfo(0).role_id()) << "there are new champions each week";
    for (const auto& champion : others.myhonorinfo())
        EXPECT_NE(serverOf(player, champion.role_id()), player.role().serverId) << champion.role_name();
    const std::string role = "roleId: " + std::to_string(own.myhonorinfo().role_id());
    // Reward type 1 is for the own server's champion and type 2 for the others, so a mismatch
    // finds no match.
    EXPECT_EQ(ask<msg::msgc14504>(role + " rewardType: 2"), "err_code: 没有这场比赛");
    EXPECT_FALSE(has(ask<msg::msgc14504>(role + " rewardType: 1"), "err_code"));
    EXPECT_EQ(gains(), "金币 +30000, 技能卷轴 +20, 竞猜积分 +10");
    EXPECT_EQ(ask<msg::msgc14504>(role + " rewardType: 1"), "err_code: 已经为这位冠军点过赞了");
    // The refused second like must not be counted.
    EXPECT_EQ((get<msg::msgs14502, msg::msgc14502>().myhonorinfo().reward_count()), 1);
    // Uses the list of the new week, because the champions in `others` are a week old.
    ask<msg::msgc14504>("rewardType: 2 roleId: " + std::to_string(later.myhonorinfo(0).role_id()));
    EXPECT_EQ(gains(), "金币 +50000, 技能卷轴 +20, 竞猜积分 +20") << "more for champions of other servers";
    command("opened 10");
    EXPECT_FALSE((get<msg::msgs14502, msg::msgc14502>().has_myhonorinfo()))
        << "the server is too young for a tournament";
}
