/*
 * Plays through two kinds of legion boss with the requests a client sends. The chapter boss has
 * stages whose soldiers stay lost between fights, and the activity boss is called by an officer,
 * fought by the members and followed by prize draws. The tests set the post, funds or vitality,
 * move the clock to a weekday and hour, and then compare replies with the state reported
 * afterwards. Heroes for the raids come from one list that the fixture uses up, so a refusal can
 * be traced to the rule under test and not to tired heroes.
 */
#include <fmt/format.h>

#include <algorithm>
#include <set>

#include "ServerTest.h"
#include "Util/FindIn.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"
#include "shared/legion/LegionAbossTables.h"

namespace {

// The player leads the first legion and has many heroes.
class LegionBossRulesTest : public ServerTest {
protected:
    LegionBossRulesTest() {
        setAttrs(player, {{PlayerAttr::level, 69}, {PlayerAttr::diamond, 1000}});
        command("heroes 60 20");
        command("post 1");
        for (const msg::msghero& hero : heroesOf(player)) {
            // Heroes with another primary() value are left out, so nextSix() never picks them.
            if (hero.primary() == 0) m_heroes.push_back(hero.id());
        }
    }
    // Returns six heroes who haven't fought yet, as fields of a request.
    std::string nextSix(const char* field) {
        std::string cards;
        // The index moves on through the whole test: the first call takes heroes 0 to 5, the
        // second 6 to 11. Repeating the field name is how the text format fills a repeated field.
        // If the heroes run out, at() throws, so a test with more fights needs more heroes.
        for (int i = 0; i < 6; ++i) cards += std::string(field) + ": " + std::to_string(m_heroes.at(m_next++)) + " ";
        return cards;
    }
    // Gives the reply as text, which suits the refusals. Tests that need the damage or the report
    // call get() with the same request instead.
    std::string raid(int stageId, const std::string& cards) {
        return ask<msg::msgc12115>("chapter_id: 1 stage_id: " + std::to_string(stageId) + " " + cards);
    }
    int64_t countSoldiers(int stage) {
        // Stages are numbered from 1, but the list starts at 0.
        return get<msg::msgs12117, msg::msgc12117>("chapter_id: 1").group_boss().stage_list(stage - 1).force_num();
    }
    LegionState& legion() { return *legionOf(player); }

private:
    std::vector<int64_t> m_heroes;
    size_t m_next = 0;
};

}  // namespace

TEST_F(LegionBossRulesTest, LegionBossChapterOpensOnlyInItsHoursAndForItsPrice) {
    // Weekdays run from 1 for Monday to 7 for Sunday. This is one minute before the chapter's
    // hours begin.
    command("until 1 11:59");
    EXPECT_EQ(ask<msg::msgc12114>("chapter_id: 1"), "err_code: 现在不是挑战的时间");
    command("until 1 12:01");
    EXPECT_EQ(ask<msg::msgc12114>("chapter_id: 4"), "err_code: 现在不是挑战的时间") << "this chapter opens on Tuesday";
    // The hour is right now, but nobody has opened the chapter yet.
    EXPECT_EQ(raid(1, nextSix("card_id_list")), "err_code: 今日首领未开启");
    // The price is 500000, so this is one short. With 600000, the opening below leaves 100000.
    legion().funds = 499999;
    EXPECT_EQ(ask<msg::msgc12114>("chapter_id: 1"), "err_code: 军团资金不足");
    legion().funds = 600000;
    // The funds suffice from here on, so only the post can cause the refusal.
    command("post 3");
    EXPECT_EQ(ask<msg::msgc12114>("chapter_id: 1"), "err_code: 您没有这项权限");
    command("post 1");
    EXPECT_EQ(ask<msg::msgc12114>("chapter_id: 1"), "chapter_id: 1");
    EXPECT_EQ(legion().funds, 100000);
    EXPECT_EQ(ask<msg::msgc12114>("chapter_id: 1"), "chapter_id: 1");
    EXPECT_EQ(legion().funds, 100000) << "the price should be taken only once";
    // The list is emptied first, so the count covers only what arrives during the next second.
    clearReceived();
    pass(1);
    EXPECT_EQ(std::ranges::count(received(), "msgs12117"), 1) << "all members should get the new state";
}

TEST_F(LegionBossRulesTest, LegionBossKeepsLossesAndEachHeroFightsOnce) {
    // Removes the computer-controlled members, so that the player fights alone.
    std::erase_if(legion().members, [](const auto& one) { return findComputerLord(one.first); });
    command("until 1 12:01");
    ask<msg::msgc12114>("chapter_id: 1");
    // The full strength, against which all later losses are measured.
    const int64_t all = countSoldiers(1);
    const std::string six = nextSix("card_id_list");
    const auto first = get<msg::msgs12115, msg::msgc12115>("chapter_id: 1 stage_id: 1 " + six);
    EXPECT_GT(first.damage(), 0);
    // While the fight is still running, the stage names its report, but both soldier numbers are
    // equal.
    EXPECT_EQ((get<msg::msgs12117, msg::msgc12117>("chapter_id: 1").group_boss().stage_list(0).ShortDebugString()),
              fmt::format("stage_id: 1 init_force_num: {0} force_num: {0} fight_state: 1 report_id: {1}", all,
                          first.report().id()))
        << "the losses should count only when the fight is over";
    const auto raids = get<msg::msgs12125, msg::msgc12125>("chapter_id: 1");
    EXPECT_EQ(std::pair(raids.challenge_times(), raids.challenge_card_list_size()), std::pair(1, 6));
    // These heroes are fresh, so the refusal comes from the fight that is still going on at this
    // stage.
    EXPECT_EQ(raid(1, nextSix("card_id_list")), "err_code: 有成员正在攻打此营");
    // The reverse case: stage 3 is free, but these six have fought already.
    EXPECT_EQ(raid(3, six), "err_code: 出战的武将不符合要求");
    // After this time the first fight is over and its losses have been subtracted. With 1000
    // soldiers and a damage of 300, the next fight would start with 700.
    pass(300);
    EXPECT_EQ(countSoldiers(1), all - first.damage());
    const auto second = get<msg::msgs12115, msg::msgc12115>("chapter_id: 1 stage_id: 1 " + nextSix("card_id_list"));
    EXPECT_EQ(second.report().defence().force_num_init(), all - first.damage());

    // The ranking adds up both fights, although no time has passed since the second one began.
    EXPECT_TRUE(has(ask<msg::msgc12116>("type: 1 chapter_id: 1"),
                    "damage: " + std::to_string(first.damage() + second.damage())));
    EXPECT_EQ(ask<msg::msgc12159>("chapter_id: 1"), "err_code: 尚未达到领取条件") << "the chapter isn't over yet";
    command("until 1 14:01");
    // Counted before the claim, because only the difference shows what the reward brought.
    const int64_t before = countOf(player, 127);
    EXPECT_EQ(ask<msg::msgc12159>("chapter_id: 1"), "chapter_id: 1 reward_times: 1");
    EXPECT_GE(countOf(player, 127) - before, 3000) << "he should get the reward for the first place in his legion";
    EXPECT_EQ(ask<msg::msgc12159>("chapter_id: 1"), "err_code: 您今日已经领取");
}

// The boss can't get back soldiers that he has lost in an earlier fight, for example by healing.
TEST_F(LegionBossRulesTest, LegionBossNeverGainsSoldiersInFight) {
    // Without these members nobody else attacks the stage, so the player's damage alone must
    // explain every change in the count.
    std::erase_if(legion().members, [](const auto& one) { return findComputerLord(one.first); });
    command("opened 200");
    command("until 1 12:01");
    ask<msg::msgc12114>("chapter_id: 1");
    for (int fight = 0; fight < 5; ++fight) {
        // Read anew in each round, because each fight must start exactly where the last one ended.
        // The five rounds use 30 different heroes.
        const int64_t before = countSoldiers(2);
        const auto fought = get<msg::msgs12115, msg::msgc12115>("chapter_id: 1 stage_id: 2 " + nextSix("card_id_list"));
        EXPECT_GE(fought.damage(), 0) << fight;
        EXPECT_EQ(fought.report().defence().force_num_init(), before) << fight;
        pass(300);
        EXPECT_EQ(countSoldiers(2), before - fought.damage()) << fight;
    }
}

// The client describes these two enemies with 控制 and 群体治疗.
TEST_F(LegionBossRulesTest, LegionBossesUseTheirDescribedSkills) {
    std::erase_if(legion().members, [](const auto& one) { return findComputerLord(one.first); });
    command("opened 200");
    // Each row has its own weekday, on which its chapter opens. The rows are in the order of the
    // week, since the clock moves forward from one to the next.
    const struct {
        const char *time, *chapter, *stage;
        int skill;
    } kCases[] = {{"until 1 12:01", "chapter_id: 1 ", "stage_id: 2 ", 1207},
                  {"until 3 12:01", "chapter_id: 2 ", "stage_id: 6 ", 1214}};
    for (const auto& row : kCases) {
        command(row.time);
        // Every opening costs 500000, so the funds are filled up again for each row.
        legion().funds = 600'000;
        ask<msg::msgc12114>(row.chapter);
        const auto fought =
            get<msg::msgs12115, msg::msgc12115>(std::string(row.chapter) + row.stage + nextSix("card_id_list"));
        std::set<int64_t> cast;
        for (const auto& round : fought.report().fight()) {
            for (const auto& action : round.action_list()) {
                // Only the defender's own actions count. A hero who casts the same skill must not
                // make the test pass.
                if (action.owner_id() == fought.report().defence().id()) cast.insert(action.skill_id());
            }
        }
        // One use in any round is enough.
        EXPECT_TRUE(cast.contains(row.skill)) << row.stage;
    }
}

// A player who comes in the last minutes still finds an enemy, even if the other members are strong.
TEST_F(LegionBossRulesTest, ComputerMembersLeaveEnemiesForPlayer) {
    // The player gives up the lead and the first member in the map takes it, because a chapter is
    // opened only by someone whose post allows it.
    command("post 5");
    legion().members.begin()->second.post = LegionPost::kLeader;
    // Equal high power for everyone makes the members strong enough to defeat whole stages before
    // the player arrives.
    for (auto& [id, member] : legion().members) member.lord.power = 40'000;
    // The chapter is still open at this time, so the player's own raid below is accepted.
    command("until 1 13:55");
    EXPECT_GT(countSoldiers(2), 0);
    // Soldier counts don't go below zero, so a sum of 0 means that both stages are empty.
    EXPECT_EQ(countSoldiers(1) + countSoldiers(3), 0) << "the other members should have defeated these enemies";
    EXPECT_GT((get<msg::msgs12115, msg::msgc12115>("chapter_id: 1 stage_id: 2 " + nextSix("card_id_list"))).damage(),
              0);
}

// The computer-controlled members also play when the player does nothing.
TEST_F(LegionBossRulesTest, ComputerMembersOpenChapterFightAndDraw) {
    // As in the test above, another member must hold the leader's post, or nobody could open the
    // chapter without the player.
    command("post 5");
    legion().members.begin()->second.post = LegionPost::kLeader;
    command("until 1 13:59");
    const auto boss = get<msg::msgs12117, msg::msgc12117>("chapter_id: 1").group_boss();
    EXPECT_TRUE(boss.boss_state());
    EXPECT_GE((get<msg::msgs12116, msg::msgc12116>("type: 1 chapter_id: 1").rank_list_size()), 3);

    // The activity boss can't be called with less vitality than this.
    command("vitality 3000");
    command("until 1 19:59");
    const auto called = get<msg::msgs12160, msg::msgc12160>();
    EXPECT_TRUE(called.isopen());
    EXPECT_GT(called.challenge_num(), 3);
    // The draws take place in the evening, after the fights counted above.
    command("until 1 23:00");
    EXPECT_GT((get<msg::msgs12160, msg::msgc12160>().luckdarytimes_list_size()), 3);
}

TEST_F(LegionBossRulesTest, ActivityBossRequiresLevel) {
    player.role().isNewcomer = true;
    // Vitality and time already fit, so that the level alone decides about the requests below.
    command("vitality 3000");
    command("until 7 10:01");
    // One level too low; at 69 the same call succeeds.
    setAttrs(player, {{PlayerAttr::level, 68}});
    const std::string heroes = nextSix("card_list");
    EXPECT_EQ(ask<msg::msgc12162>(), "err_code: 功能尚未开启");
    EXPECT_EQ(ask<msg::msgc12163>(heroes), "err_code: 功能尚未开启");
    EXPECT_EQ(ask<msg::msgc12164>("type: 1"), "err_code: 功能尚未开启");
    for (const std::string& info : {ask<msg::msgc12160>(), ask<msg::msgc12161>()})
        EXPECT_FALSE(has(info, "err_code")) << "the client sends these requests at every level";
    setAttrs(player, {{PlayerAttr::level, 69}});
    EXPECT_EQ(ask<msg::msgc12162>(), "");
}

TEST_F(LegionBossRulesTest, ActivityBossRequiresVitalityAndGivesDraws) {
    player.role().info.set_name("Liu Bei");
    command("opened 200");  // the computer-controlled members have become stronger
    command("until 7 10:01");
    EXPECT_EQ((get<msg::msgs12161, msg::msgc12161>().left_free_times()), 3) << "no free draw has been used yet";
    // One point short of the 3000 that a call needs.
    command("vitality 2999");
    EXPECT_EQ(ask<msg::msgc12162>(), "err_code: 军团活跃不足");
    // Fighting is possible only after an officer has called the boss.
    EXPECT_EQ(ask<msg::msgc12163>(nextSix("card_list")), "err_code: 今日首领未开启");
    command("vitality 3000");
    command("post 3");
    EXPECT_EQ(ask<msg::msgc12162>(), "err_code: 您没有这项权限");
    command("post 1");
    EXPECT_EQ(ask<msg::msgc12162>(), "");
    // The order matters: the caller gets his reply first and then the new state that goes to all
    // members.
    EXPECT_EQ(received(), (std::vector<std::string>{"msgs12162", "msgs12160"}));
    EXPECT_EQ(ask<msg::msgc12162>(), "err_code: 已有其他成员抢先办理") << "an officer has called him";
    const std::string one = cards("card_list", 0, 1);
    // The request lists one hero twice.
    EXPECT_EQ(ask<msg::msgc12163>(one + one), "err_code: 同一武将不能重复上阵");
    const auto fought = get<msg::msgs12163, msg::msgc12163>(nextSix("card_list"));
    // The legion's number of fights and the player's own number are both 1, as this is the first
    // fight of the day.
    EXPECT_EQ(std::tuple(fought.challenge_num(), fought.challenge_times(), fought.used_card_list_size()),
              std::tuple(1, 1, 6));
    EXPECT_GT(fought.all_damage(), 0);
    EXPECT_EQ(std::ranges::count(received(), "msgs12160"), 1) << "all members should get the new state";
    const auto state = get<msg::msgs12160, msg::msgc12160>();
    EXPECT_EQ(std::tuple(state.isopen(), state.week_challeng_times(), state.challenge_num(), state.all_damage()),
              std::tuple(true, 1, 1, fought.all_damage()));
    // The six heroes are new, so it is the player's single fight of the day that is used up.
    EXPECT_EQ(ask<msg::msgc12163>(nextSix("card_list")), "err_code: 今日次数已经用完");
    // The boss has been called and fought, but draws wait for the evening.
    EXPECT_EQ(ask<msg::msgc12164>("type: 1"), "err_code: 现在不是挑战的时间");

    command("until 7 20:05");
    EXPECT_EQ(ask<msg::msgc12164>("type: 2"), "err_code: 现在不是挑战的时间") << "paid draws begin later";
    // Three free draws, so the number left falls from 2 to 0.
    for (const int left : {2, 1, 0}) {
        const auto drawn = get<msg::msgs12164, msg::msgc12164>("type: 1");
        EXPECT_EQ(received().back(), "msgs12160") << "all members should get the new state, but only after the reply";
        EXPECT_EQ(drawn.left_free_times(), left);
        // Integer division turns the ids 400 to 499 into 4, the jackpot that the members' fights
        // have reached.
        EXPECT_EQ(drawn.jackpot_id() / 100, 4) << "the other members should have fought all day";
        const LegionActiveItemConfig& prize = *LegionActiveItemConfig::find(drawn.jackpot_id());
        // New records are added at the end, so the last one is this draw.
        EXPECT_EQ(drawn.record().rbegin()->ShortDebugString(),
                  fmt::format("time: {} name: \"Liu Bei\" reward_id: {}", now(), prize.id));
        const auto drawers = drawn.luckdarytimes_list();
        EXPECT_TRUE(std::ranges::is_sorted(drawers, std::greater(), &msg::aboss_role_luckdary_times::times));
        const auto* own = findIn(drawers, player.role().id, &msg::aboss_role_luckdary_times::id);
        ASSERT_TRUE(own);
        // Ranks start at 1 and give the place in the sorted list. With 2 free draws left, the
        // player has drawn 3 - 2 = 1 time.
        EXPECT_EQ(std::pair(own->times(), drawers[own->rank() - 1].id()), std::pair(3 - left, player.role().id));
        const auto* place = findIn(drawn.jackpot(), prize.id, &msg::aboss_reward_jackpot::id);
        ASSERT_TRUE(place);
        // The record holds the draws of all members, so each entry with this prize lowers its
        // stock. A prize with a count of 5 that was drawn twice has 3 left.
        EXPECT_EQ(place->count(),
                  prize.count - std::ranges::count(drawn.record(), prize.id, &msg::aboss_luckdary_record::reward_id));
        EXPECT_EQ(gains(), changeOf(prize.item_id, prize.num));
    }
    EXPECT_EQ(ask<msg::msgc12164>("type: 1"), "err_code: 今日次数已经用完");
    // Six minutes earlier paid draws were still refused.
    command("until 7 20:11");
    ask<msg::msgc12164>("type: 2");
    EXPECT_TRUE(has(gains(), "元宝 -600, "));
    EXPECT_EQ(ask<msg::msgc12164>("type: 2"), "err_code: 3");
    // The member with the most draws gets a mail on the next day.
    command("until 1 0:01");
    // Three free draws and a paid one make four for the player, which must be enough for the first
    // place.
    EXPECT_EQ(lettersBrought("南蛮入侵", Item::gold), 100000);
}
