/*
 * Checks the awakening of a hero at two levels: the rules in HeroAwak, which turn a progress
 * record into bonuses, returned items and unlocked stars, and the dialogs, which spend items to
 * raise stars and complete stages. The fixture owns one hero, whose progress then changes through
 * server replies. Rule tests build a record with `with` and need no dialog. Dialog tests first
 * send a reply with the wanted progress, open a panel, tap, and compare the tips or the request.
 */
#include <nlohmann/json.hpp>

#include "Awakening/AwakDisplay.h"
#include "Item/Balance.h"
#include "Util/Text.h"
#include "platform/Widgets.h"
#include "proto/Awake.pb.h"
#include "shared/heroes/HeroAwak.h"
#include "support/HeroTest.h"

using namespace AttrType;

namespace {

using Strings = std::vector<std::string>;

class AwakeningTest : public HeroTest {
protected:
    static constexpr int kLuXun = 10105, kStone = 133;

    void SetUp() override {
        // The base fixture must be ready before the lord and the card are set. Lord level 80 and
        // hero level 70 are high enough for the second stage, which requires hero level 60.
        HeroTest::SetUp();
        setLord(80);
        own(card(kLuXun, "level: 70 starLv: 25"));
    }
    // Returns the progress with these levels of the five stars in the first stage.
    static AwakeData with(std::vector<int> levels, int stage = 1) {
        AwakeData data{.level = stage};
        // Star ids start at 1, so levels[0] belongs to star 1. The ids stay those of the first
        // stage, even if `stage` is higher.
        for (size_t i = 0; i < levels.size(); ++i) data.stars[static_cast<int>(i) + 1].level = levels[i];
        return data;
    }
    static std::string uid() { return std::to_string(uidOf(kLuXun)); }
    void setItems(int stones, int pieces) {
        // Type 133 is the stone (kStone), and 20105 is the hero's piece.
        push<msg::msgs10600>("bag_item_list { id: 1 type_id: 133 num: " + std::to_string(stones) +
                             " } bag_item_list { id: 2 type_id: 20105 num: " + std::to_string(pieces) + " }");
    }
    Dialog& open(const char* dialog, const nlohmann::json& argument) {
        Dialog& opened = *scene().openDialog(dialog, argument);
        wait(1);
        // Requests made on opening are dropped, so that later checks see only the effect of taps.
        clearSent();
        return opened;
    }

    // Initialised when the fixture is constructed, which is before SetUp runs. The rules depend on
    // the hero's id and not on the owned card.
    const HeroAwak& rules = HeroAwak::of(kLuXun);
};

}  // namespace

TEST_F(AwakeningTest, StageBonusGrowsWithStarsAndAtEachThreshold) {
    struct Case {
        std::vector<int> levels;
        double share;
        size_t steps;
    };
    // A star has at most 4 levels here, so five stars have 20. {4, 1} gives 5/20 = 0.25, {4, 2}
    // gives 6/20 = 0.3 and reaches the first threshold, and 17/20 = 0.85 has passed two. The third
    // needs the full share of 1.
    for (const Case& c : {Case{{}, 0, 0}, Case{{4, 1}, 0.25, 0}, Case{{4, 2}, 0.3, 1}, Case{{4, 4, 4, 4, 1}, 0.85, 2},
                          Case{{4, 4, 4, 4, 4}, 1, 3}}) {
        const auto [share, steps] = rules.calculationPerFect(with(c.levels), 1);
        EXPECT_EQ(share, c.share);
        EXPECT_EQ(steps, c.steps) << c.share;
    }
    EXPECT_TRUE(rules.getAttr(with({})).empty());
    EXPECT_TRUE(rules.getRebornReturn(with({})).empty());
    EXPECT_EQ(valueIn(rules.getAttr(with({4, 1})), kPhyDefAddRatio), 0);
    // The threshold bonus comes at once with 6/20 = 0.3; at 5/20, the attribute is still absent.
    EXPECT_EQ(valueIn(rules.getAttr(with({4, 2})), kPhyDefAddRatio), 0.03);

    // Stars with their highest level give the full attributes of a stage. The awakening adds more, even if the record
    // contains no stars.
    const AwakeData complete = with({4, 4, 4, 4, 4}), awakened = with({}, 2);
    EXPECT_EQ(rules.getAttr(complete), rules.getParagraphFullAttr(1));
    EXPECT_EQ(rules.getAttr(awakened), rules.getParagraphData(1));
    // Being in stage 2 proves that stage 1 is complete, so its three thresholds count although the
    // record has no stars.
    EXPECT_EQ(rules.calculationPerFect(awakened, 1).steps, 3u);
    EXPECT_EQ(valueIn(rules.getAttr(complete), kFirst), 0);
    EXPECT_EQ(valueIn(rules.getAttr(awakened), kFirst), 10);
    const auto before = rules.getRebornReturn(complete), after = rules.getRebornReturn(awakened);
    EXPECT_EQ(valueIn(after, kStone), valueIn(before, kStone));
    // A rebirth also returns the 150 items of type 134 that the awakening cost. The stones are the
    // same, since they were spent on the stars.
    EXPECT_EQ(valueIn(after, 134) - valueIn(before, 134), 150);
}

TEST_F(AwakeningTest, StarIsLockedUntilPreviousStarHasItsLevel) {
    EXPECT_TRUE(rules.isStarUnlock(with({}), 1, 1));
    // Star 2 needs level 2 of star 1, so level 1 isn't enough. The first star has no such
    // condition.
    EXPECT_FALSE(rules.isStarUnlock(with({1}), 1, 2));
    EXPECT_TRUE(rules.isStarUnlock(with({2}), 1, 2));
    EXPECT_FALSE(rules.isStarUnlock(with({2}), 1, 6));  // the star belongs to another stage
}

TEST_F(AwakeningTest, RepliesUpdateAwakeningAndTooHighLevelsAreCut) {
    const double power = hero(kLuXun).getAttr(kIntelligence);
    // The message names the stage in progress, so `level: 2` means one completed awakening. The
    // star level 99 is above the table and is reduced to 5, the highest level of star 8.
    reply<msg::msgs12300>("card_id: " + uid() + " awake { level: 2 star_list { star_id: 8 star_level: 99 } }");
    EXPECT_EQ(hero(kLuXun).getAwakeLevel(), 1);
    EXPECT_EQ(hero(kLuXun).getAwakeData().getStarLevel(8), 5);
    EXPECT_GT(hero(kLuXun).getAttr(kIntelligence), power);
    reply<msg::msgs12300>("card_id: " + uid());  // without `awake` the reply changes nothing
    EXPECT_EQ(hero(kLuXun).getAwakeLevel(), 1);
    // The flag `awake` marks the last stage as complete too. This also replaces the hero's skill.
    reply<msg::msgs12302>("card_id: " + uid() + " awake { level: 3 awake: true }");
    EXPECT_TRUE(hero(kLuXun).isAwakeFull());
    EXPECT_EQ(hero(kLuXun).getSkillId(), 3105);
    EXPECT_EQ(getAwakeTitle(hero(kLuXun), 3).title, "怒气技进阶：夷陵烈火");
    // A hero who can't awaken doesn't change.
    own(card(kZhangFei));
    reply<msg::msgs12302>("card_id: " + std::to_string(uidOf(kZhangFei)) + " awake { level: 3 awake: true }");
    EXPECT_EQ(hero(kZhangFei).getAwakeLevel(), 0);
}

TEST_F(AwakeningTest, HigherChanceCostsMoreAndIsKeptAfterFailure) {
    reply<msg::msgs12300>("card_id: " + uid() + " awake { level: 3 }");
    // 17 stones are just enough for the lowest chance and too few for the next one, which makes
    // the tip below appear.
    setItems(17, 100);
    Dialog& panel = open("AwakStarPanel", {{"heroId", kLuXun}, {"starIndex", 1}, {"paragraphSelect", 3}});
    // Returns by how many percent the chosen chance exceeds the lowest one.
    const auto extra = [&] { return Text::split(textOf(panel, "chance"), "<>%")[4]; };
    const auto costs = [&] {
        return std::pair(panel.need<Cost>("costs.cost1").getItem().count,
                         panel.need<Cost>("costs.cost2").getItem().count);
    };
    EXPECT_EQ(costs(), (std::pair<int64_t, int64_t>(17, 3)));  // 60 % of the full price of 28 and 5
    // The chance is already the lowest one, so `minus` changes nothing.
    tap(panel, "minus");
    EXPECT_EQ(costs().first, 17);
    tap(panel, "plus");
    // One step adds 5 percent. Prices are rounded up: 65 % of 28 is 18.2, which gives 19, and 65 %
    // of 5 is 3.25, which gives 4.
    EXPECT_EQ(costs(), (std::pair<int64_t, int64_t>(19, 4)));
    EXPECT_EQ(extra(), "5");
    tap(panel, "raise");
    EXPECT_EQ(tips(), (Strings{"星纹石不足"}));
    EXPECT_NOTHING_SENT();
    setItems(100, 100);
    tap(panel, "raise");
    // The first star of stage 3 has the id 13 in messages, although the panel was opened with
    // starIndex 1.
    EXPECT_SENT("msgc12301", "card_id: " + uid() + " star_id: 13 success_rate: 65");
    // This reply lacks `succ`, so the attempt failed. The chosen 65 % stays, as the unchanged
    // price of 19 shows. The success below resets the choice to the lowest chance.
    reply<msg::msgs12301>("card_id: " + uid() + " star_id: 13 star { star_id: 13 star_lucky: 1 }");
    EXPECT_EQ(costs().first, 19);
    reply<msg::msgs12301>("card_id: " + uid() + " star_id: 13 star { star_id: 13 star_level: 1 } succ: true");
    EXPECT_EQ(extra(), "0");

    // A tap on the slider chooses the next higher step. The slider can't go below the lowest chance.
    auto& slider = panel.need<Slider>("slider");
    const Rect box = slider.worldBox();
    // Converts a slider value to a screen position. The track starts and ends 5 units inside the
    // box, so 0 and 1 aren't at its edges.
    const auto at = [&](float value) { return Vec{box.x + 5 + (box.width - 10) * value, box.getCenterXY().y}; };
    tapAt(at(0.67f));
    // The value 0.67 moves up to 0.7, which is 15 percent above the lowest chance of 0.55.
    EXPECT_EQ(extra(), "15");
    drag(at(0.67f), at(0.1f));
    EXPECT_NEAR(slider.getValue(), 0.55, 1e-3);
    EXPECT_EQ(extra(), "0");
    drag(at(0.55f), at(1));
    // The slider is at its end, so `plus` can't raise the chance above 100.
    tap(panel, "plus");
    tap(panel, "raise");
    EXPECT_SENT("msgc12301", "card_id: " + uid() + " star_id: 13 success_rate: 100");
}

TEST_F(AwakeningTest, ConstellationPanelNamesMissingRequirement) {
    reply<msg::msgs12300>("card_id: " + uid() + " awake { star_list { star_id: 1 star_level: 1 } }");
    Dialog& panel = open("AwakTabPanel", {{"heroId", kLuXun}});
    EXPECT_EQ(textOf(panel, "sky.caption"), "一阶▪七煞");
    tap(panel, "sky.chart.star2");
    EXPECT_EQ(tips(), (Strings{"上一星位达到2级，方可解锁本星位"}));
    // The check of tips() expects exactly one text each time, so some time passes between the
    // taps.
    wait(2);
    tap(panel, "sky.awake");
    EXPECT_EQ(tips(), (Strings{"完美度达到100%方可觉醒"}));
    wait(2);
    tap(panel, "sky.forward");
    EXPECT_EQ(tips(), (Strings{"本阶觉醒完成方可开启"}));
    // Star 1 has one level of 20, which is 5 %. The first threshold of 30 % is therefore listed as
    // not active.
    EXPECT_EQ(textOf(panel, "step1.text"), "完美度30%：物防加成+3%(未激活)");

    // After the awakening, the panel shows the next stage if the hero has the required level.
    reply<msg::msgs12302>("card_id: " + uid() + " awake { level: 2 }");
    EXPECT_EQ(textOf(panel, "sky.caption"), "二阶▪破军");
    // The same progress with a hero of level 55: stage 2 requires level 60, so the panel stays at
    // the completed first stage and the arrow explains why.
    own(card(kLuXun, "level: 55 starLv: 25 awake { level: 2 }"));
    Dialog& again = open("AwakTabPanel", {{"heroId", kLuXun}});
    EXPECT_EQ(textOf(again, "sky.caption"), "一阶▪七煞");
    wait(2);
    tap(again, "sky.forward");
    EXPECT_EQ(tips(), (Strings{"武将达到60级后开启本阶"}));
}

TEST_F(AwakeningTest, AwakeButtonSendsOnlyWithEnoughMaterials) {
    reply<msg::msgs12300>("card_id: " + uid() + " awake { level: 1 }");
    Dialog& panel = open("AwakeUpPanel", {{"heroId", kLuXun}, {"paragraphSelect", 1}});
    tap(panel, "awake");
    EXPECT_EQ(tips(), (Strings{"星辰砂不足"}));
    // The awakening needs two kinds of items: the sand of type 134 and the hero's pieces.
    push<msg::msgs10600>(
        "bag_item_list { id: 1 type_id: 134 num: 150 } bag_item_list { id: 2 type_id: 20105 num: 50 }");
    tap(panel, "awake");
    EXPECT_SENT("msgc12302", "card_id: " + uid());
    reply<msg::msgs12302>("card_id: " + uid() + " awake { level: 2 }");
    EXPECT_TRUE(isShown(panel, "done"));
    EXPECT_FALSE(isShown(panel, "awake"));
    // The panel with the result opens by itself, some time after the reply.
    wait(4);
    ASSERT_NE(scene().getDialog("AwakeUpOverPanel"), nullptr);
}
