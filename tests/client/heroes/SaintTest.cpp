/*
 * Checks how the fight power of the strongest heroes leads to saint levels, how levels open reward
 * boxes, and how the panels and the strip on the home screen show this. Pushed hero cards supply
 * the power, and after a change made directly on a hero the tests call calcSaintFightPower to sum
 * it again. The saint info belongs to the shared heroes object. Tests therefore push a reply and
 * then read either that info or an open dialog, and both must agree with the last valid reply.
 */
#include "Saint/SaintStrongInfoPanel.h"
#include "Saint/SaintStrongNode.h"
#include "Saint/SaintUpgradePanel.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "shared/battle/AttrType.h"
#include "support/HeroTest.h"

namespace {

class SaintTest : public HeroTest {
protected:
    SaintInfo& saint() { return heroes().getSaintInfo(); }
    // Returns the states of all boxes as digits.
    std::string states() {
        // The digit is 0 for a claimed box, 1 for a locked one and 2 for one that can be claimed.
        std::string text;
        for (const SaintInfo::Box& box : saint().getReachRewardList()) text += std::to_string(int(box.state));
        return text;
    }
};

}  // namespace

TEST_F(SaintTest, SaintPowerCountsStrongestHeroesWithoutDeputies) {
    setLord(20);  // at this level eight heroes count
    std::string all;
    const std::vector ids{kGuanYu, kZhangFei, kLiuBei, 10004, kZhaoYun, kHuangZhong, kCaoCao, 10056, 10055, kGuanPing};
    for (size_t i = 0; i < ids.size(); ++i) all += card(ids[i], "level: " + std::to_string(60 - 5 * i));
    push<msg::msgs10400>(all);
    // As a deputy this hero must drop out of both sums, although his level 55 is the second
    // highest of the owned heroes.
    hero(kGuanYu).setDeputy({kZhangFei, 0});
    hero(kLuBu).upgradeLevel(100);  // the player doesn't own this hero
    heroes().calcSaintFightPower();

    std::vector<int64_t> powers;
    for (const int id : ids) {
        if (id != kZhangFei) powers.push_back(hero(id).getFightPower());
    }
    std::ranges::sort(powers, std::greater());
    // Without the deputy nine powers remain, so count must not be greater than 9. The start value
    // int64_t{0} makes accumulate add in 64 bits; a plain 0 would make it add in int.
    const auto sum = [&powers](int count) {
        return std::accumulate(powers.begin(), powers.begin() + count, int64_t{0});
    };
    EXPECT_EQ(saint().getSaintPower(), sum(8));
    EXPECT_EQ(saint().getStrongestPower(), sum(6));
    EXPECT_EQ(saint().getStrongestGroup().size(), 6u);
    EXPECT_EQ(saint().getStrongestGroup().front()->getId(), kGuanYu);
    setLord(99);
    // This is the number of heroes that the lord's level lets count, not the number that the
    // player owns, which is ten.
    EXPECT_EQ(saint().getSaintHeroNum(), 20);
}

TEST_F(SaintTest, SaintBoxesFollowLevelAndClaims) {
    push<msg::msgs10400>(card(kGuanYu));
    EXPECT_SENT("msgc10420", "");
    EXPECT_TRUE(saint().isFullSaintLevel());  // true until the server has sent the level
    const double power = hero(kGuanYu).getAttr(4);
    reply<msg::msgs10420>("saint_level: 3 reward_list: 1");
    // Boxes open at levels 1, 3, 5, 8 and so on. Level 3 reaches the first two, and the first is
    // already claimed, so only the second can be taken. The next target is the level of the third
    // box.
    EXPECT_EQ(states(), "02111111");
    EXPECT_EQ(saint().getTargetLevel(), 5);
    EXPECT_NEAR(hero(kGuanYu).getAttr(4) - power, 6, 1e-9);
    EXPECT_EQ(saint().getRewardListById(1).size(), 0u);
    // The reply to a new level doesn't contain the boxes, and the reply for a box doesn't contain the level.
    reply<msg::msgs10421>("saint_level: 5");
    EXPECT_EQ(states(), "02211111");
    // The reply lists the claimed boxes in full and not only the new one, so box 1 stays claimed.
    reply<msg::msgs10422>("saint_level_id: 2 reward_list: 1 reward_list: 2");
    EXPECT_EQ(saint().getSaintLevel(), 5);
    EXPECT_EQ(states(), "00211111");
    // An error reply contains neither level nor boxes. If it were read as data, the client would
    // forget what has been claimed.
    reply<msg::msgs10420>("err_code: 1");
    EXPECT_EQ(states(), "00211111");
}

// A new saint level makes the heroes stronger, so that another level may become possible.
TEST_F(SaintTest, FurtherSaintLevelsAreRequestedAutomatically) {
    setLord(60);
    own(card(kGuanYu, "level: 60 starLv: 25"));
    reply<msg::msgs10421>("saint_level: 1");
    // Counted after the reply, so it starts from level 1. The request contains this number of
    // further levels, not the level to be reached.
    const int more = saint().getLevelsAhead();
    ASSERT_GT(more, 0);
    EXPECT_SENT("msgc10421", "up_saint_level: " + std::to_string(more));
    reply<msg::msgs10421>("saint_level: 1");  // if the level doesn't rise, the client doesn't repeat the request
    EXPECT_NOTHING_SENT();
}

TEST_F(SaintTest, SaintInfoIsNotRequestedAgainBeforeReply) {
    // The second call must be held back while the first is unanswered. If it were sent, the check
    // for nothing sent would find it.
    heroes().onGetSaintHeroInfoRequest();
    heroes().onGetSaintHeroInfoRequest();
    EXPECT_SENT("msgc10420", "");
    EXPECT_NOTHING_SENT();
    // Even a failed reply must end the waiting, or the new lord level below couldn't cause another
    // request.
    reply<msg::msgs10420>("err_code: 1");
    push<msg::msgs10201>("type: 4 value: 33");  // the lord has a new level
    EXPECT_SENT("msgc10420", "");
}

TEST_F(SaintTest, SaintProgressIsMeasuredBetweenLevels) {
    setLord(60);
    push<msg::msgs10400>(card(kGuanYu, "level: 60 starLv: 25"));
    const int64_t power = saint().getSaintPower();
    // The checks below need more power than the first level costs. If the tables no longer allow
    // that, the test stops here.
    ASSERT_GT(power, SaintLevelConfig::find(1)->militarypower);
    EXPECT_TRUE(saint().canUpgradeSaintLev());
    EXPECT_EQ(saint().getSaintProgress().done, saint().getSaintProgress().width);
    reply<msg::msgs10421>("saint_level: 30");
    EXPECT_FALSE(saint().canUpgradeSaintLev());
    // No level follows 30, so the width is 0, and code that divides by it must check for that.
    EXPECT_EQ(saint().getSaintProgress().width, 0);
}

TEST_F(SaintTest, SaintPanelShowsCurrentAndNextLevel) {
    reply<msg::msgs10420>();
    auto& panel = scene().openDialog<SaintUpgradePanel>();
    EXPECT_EQ(textOf(panel, "shengji.num1.level") + textOf(panel, "shengji.num1.valuewu"), "0级0");
    EXPECT_EQ(textOf(panel, "shengji.num2.level") + textOf(panel, "shengji.num2.valueyu"), "1级1");
    tap(panel, "help");
    wait(0.5f);
    ASSERT_NE(scene().getDialog("HelpTips"), nullptr);
    tap(panel, "closebg");
    wait(1);
    reply<msg::msgs10420>("saint_level: 30");
    EXPECT_EQ(scene().getDialog("HelpTips"), nullptr);  // the tap that closed the panel also closed the tooltip
    auto& full = scene().openDialog<SaintUpgradePanel>();
    EXPECT_FALSE(isShown(full, "shengji"));
    EXPECT_EQ(textOf(full, "manji.level"), "满级 30级");
}

TEST_F(SaintTest, ClaimedSaintBoxMovesToEnd) {
    reply<msg::msgs10420>("saint_level: 3");
    auto& panel = *scene().openDialog("SaintBoxRewardPanel");
    wait(1);
    auto& list = panel.need<ScrollView>("scrollView");
    const auto rows = [&list] {
        std::string levels;
        for (const auto& row : list.getItems()) levels += row->need<Label>("level").getString();
        return levels;
    };
    EXPECT_EQ(rows(), "1级3级5级8级12级16级20级30级");
    tap(*list.getItems()[2], "button");  // this box is locked
    EXPECT_NOTHING_SENT();
    tap(*list.getItems()[0], "chest");
    EXPECT_SENT("msgc10422", "saint_level_id: 1");
    reply<msg::msgs10422>("saint_level_id: 1 reward_list: 1");
    wait(0.1f);
    reply<msg::msgs10422>("saint_level_id: 1 reward_list: 1");  // the rows are still being added
    wait(1);
    // There are eight rows again. The second reply came while the list was being filled and must
    // neither double rows nor drop them.
    EXPECT_EQ(rows(), "3级5级8级12级16级20级30级1级");
    EXPECT_FALSE(isShown(*list.getItems().back(), "button"));
    EXPECT_TRUE(isShown(*list.getItems().back(), "yilingqu"));
}

TEST_F(SaintTest, StrongestPowerPanelOpensHeroWithLeastProgress) {
    using Panel = SaintStrongNode;
    setLord(50);
    push<msg::msgs10400>(card(kGuanYu,
                              "level: 30 starLv: 20 pos: 1 pos: 2 pos: 3 pos: 4 skill_id_list: 60036 "
                              "skill_id_list: 60037 skill_id_list: 60039 skill_id_list: 0") +
                         card(kZhangFei, "level: 40"));
    reply<msg::msgs10420>();
    const std::vector<const Hero*> both{&hero(kGuanYu), &hero(kZhangFei)}, guan{&hero(kGuanYu)};
    // The levels 30 and 40 make 70. The full value of 300 is six heroes at the lord's level 50, so
    // places without a hero lower the progress too.
    EXPECT_NEAR(Panel::progressOf(SaintPowerAction::kLevel, both).percent, 70.0 / 300 * 100, 1e-9);
    EXPECT_NEAR(Panel::progressOf(SaintPowerAction::kSkill, guan).percent, 2.6 / 4 * 100, 1e-9);
    // An empty group must give 0 and not the result of a division by zero.
    EXPECT_EQ(Panel::progressOf(SaintPowerAction::kSoilder, {}).percent, 0);

    auto& panel = scene().openDialog<SaintStrongInfoPanel>();
    wait(1);
    EXPECT_EQ(textOf(panel, "cond1.percent"), "23.33%");
    tap(panel, "cond1.button");
    wait(1);
    Dialog* hero30 = scene().getDialog("HeroPanel");
    ASSERT_NE(hero30, nullptr);
    EXPECT_EQ(textOf(*hero30, "GrowTabNode.level"), "30");
    hero30->close();
    wait(1);
    // Now the levels 31 and 40 make 71, against 6 times 10, which is 60. That would be more than
    // 118%, so the display has to stop at 100.00%.
    setLord(10);
    push<msg::msgs10420>();
    hero(kGuanYu).upgradeLevel(31);
    heroes().calcSaintFightPower();
    EXPECT_EQ(textOf(panel, "cond1.percent"), "100.00%");
    tap(panel, "cond1.button");
    EXPECT_EQ(tips(), std::vector<std::string>{"已达等级上限"});
    // The player is new, so the page for troops is still locked.
    GamePlayer::instance().setRoleCreateTime(GamePlayer::instance().getServerTime());
    tap(panel, "cond5.button");
    EXPECT_EQ(scene().getDialog("HeroPanel"), nullptr);
}

TEST_F(SaintTest, StrongestPowerPanelHighlightsPossibleImprovementFirst) {
    setLord(10, 100000);
    push<msg::msgs10400>(card(kGuanYu, "level: 5"));
    auto& panel = scene().openDialog<SaintStrongInfoPanel>();
    const auto marked = [&panel] {
        std::string all;
        // Joins the names of all highlighted gauges, so a single expected name also proves that no
        // second gauge is highlighted.
        for (const std::string gauge : {"cond1", "cond2", "cond3", "cond4", "cond5"}) {
            if (panel.need<Label>(gauge + ".percent").getStyle().color == "New11") all += gauge;
        }
        return all;
    };
    EXPECT_EQ(marked(), "cond1");
    push<msg::msgs10201>("type: 6 value: 0");  // the player has no experience left
    wait(0.1f);
    EXPECT_EQ(marked(), "cond2");
    // With stones and fragments, he can also raise a star. He has the least progress there.
    push<msg::msgs10201>("type: 6 value: 100000");
    wait(0.1f);
    EXPECT_EQ(marked(), "cond1");
    push<msg::msgs10600>(
        "bag_item_list { id: 1 type_id: 113 num: 500 } bag_item_list { id: 2 type_id: 20001 num: 500 }");
    wait(0.1f);
    EXPECT_EQ(marked(), "cond2");
}

TEST_F(SaintTest, PowerChangeIsShownOnHomeScreenForMoment) {
    push<msg::msgs10400>(card(kGuanYu));
    EXPECT_EQ(scene().find("SaintPowerUpEffectView"), nullptr);
    scene().setType(SceneType::kHomeScene);
    hero(kGuanYu).upgradeLevel(9);
    heroes().calcSaintFightPower();
    const Node* view = scene().find("SaintPowerUpEffectView");
    ASSERT_NE(view, nullptr);
    wait(0.8f);
    EXPECT_EQ(textOf(*view, "fightPower"), std::to_string(saint().getStrongestPower()));
    // The new strip replaces the old one.
    hero(kGuanYu).upgradeLevel(10);
    heroes().calcSaintFightPower();
    // find would succeed with two strips as well, so the children are counted by name. The pointer
    // view must not be used from here on, because its strip has been replaced.
    EXPECT_EQ(std::ranges::count(scene().getChildren(), "SaintPowerUpEffectView",
                                 [](const auto& child) { return child->getName(); }),
              1);
    wait(1.8f);
    EXPECT_EQ(scene().find("SaintPowerUpEffectView"), nullptr);
}

// The server first takes off the old item, so that the fight power falls and rises at once.
TEST_F(SaintTest, StripComparesNewItemWithOldOne) {
    push<msg::msgs10400>(card(kGuanYu, "level: 20"));
    scene().setType(SceneType::kHomeScene);
    const auto change = [this](int level) {
        hero(kGuanYu).upgradeLevel(level);
        heroes().calcSaintFightPower();
    };
    const std::string before = std::to_string(saint().getStrongestPower());
    // There is no wait between the two changes. The strip must start from the power at level 20
    // and not from the low value at level 5. Level 15 is still below 20, so the arrow points down.
    change(5);
    change(15);
    const Node* strip = scene().find("SaintPowerUpEffectView");
    ASSERT_NE(strip, nullptr);
    EXPECT_EQ(textOf(*strip, "fightPower"), before);
    EXPECT_EQ(strip->need("jiantou").getRotation(), -90) << "the arrow must point down";
    // Start and end are equal now, so the strip that is already on the screen has to go.
    change(20);
    EXPECT_EQ(scene().find("SaintPowerUpEffectView"), nullptr) << "nothing has changed in the end";
}

TEST_F(SaintTest, BonusAtLoginIsNotShownAsGain) {
    double given = 0;
    // The source reads given through a reference, so each update sees its current value. given is
    // declared first and therefore outlives the source.
    const HeroSource drum({.give = [&given](const Hero&) { return AttributeMap{{AttrType::kPower, given}}; }});
    push<msg::msgs10400>(card(kGuanYu));
    scene().setType(SceneType::kHomeScene);
    const int64_t before = saint().getStrongestPower();
    given = 100;
    heroes().update(drum);
    // The first bonus of a source raises the power without a strip. Only the later step from 100
    // to 200 counts as a gain.
    EXPECT_GT(saint().getStrongestPower(), before);
    EXPECT_EQ(scene().find("SaintPowerUpEffectView"), nullptr);
    given = 200;
    heroes().update(drum);
    EXPECT_NE(scene().find("SaintPowerUpEffectView"), nullptr);
}
