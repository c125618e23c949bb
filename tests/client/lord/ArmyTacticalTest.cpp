/*
 * Plays the server's part for the army arrays: tests feed protobuf text to the client, tap nodes
 * by path, and check the messages, tips, labels and attributes that follow. Message 14400 brings
 * the arrays, 14401 saves the heroes of one, 14402 raises its stage and 14403 its level; a request
 * and its reply share the number. The manager keeps the arrays between replies, so later steps of
 * a test build on earlier ones. The page and the editor are opened by helpers that wait until the
 * dialog can be tapped.
 */
#include "ArmyArrays/ArmyTacticalManager.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "proto/Armytactical.pb.h"
#include "shared/battle/AttrType.h"
#include "support/HeroTest.h"

namespace {

// The lord has level 66, which opens two of the four arrays.
class ArmyTacticalTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(66);
        // The levels 60, 30 and 1 fix the order of the editor's hero list: Guan Yu is updateItem1,
        // Liu Bei updateItem2 and Zhang Fei updateItem3. Tests that tap these rows depend on it.
        own(card(kGuanYu, "level: 60") + card(kLiuBei, "level: 30") + card(kZhangFei, "level: 1"));
    }
    // Builds one list entry in protobuf text format. The trailing space lets several entries be
    // joined with +, and heroes is a comma-separated list of uids that may be empty, which gives
    // an empty list.
    static std::string array(int id, int power, int level, int stage, const std::string& heroes = {}) {
        return "armytactical_list { armytactical_id: " + std::to_string(id) + " fight_power: " + std::to_string(power) +
               " level: " + std::to_string(level) + " stage: " + std::to_string(stage) + " card_id_list: [" + heroes +
               "] } ";
    }
    void setItems(int count) {
        push<msg::msgs10600>("bag_item_list { id: 1 type_id: 298 num: " + std::to_string(count) + " }");
    }
    static const ArmyTactical& first() { return ArmyTacticalManager::instance().getArmyTactical(1); }
    double maxHp(int heroId) { return hero(heroId).getAttr(AttrType::kMaxHp); }
    // Drops the messages that were sent while the page opened, so that a later check sees just
    // what a tap has sent.
    Node& openTab() {
        Dialog& panel = *scene().openDialog("Awake.LordPanel", {{"tab", 4}});
        wait(0.5f);
        clearSent();
        return panel.need("page.ArmyTacticalView");
    }
    // Unlike openTab, this keeps the sent messages, so a following check for silence also covers
    // the opening of the editor.
    Dialog& openEditor(int array = 1) {
        Dialog& panel = *scene().openDialog("ArmyTactical.ArmyTactQueuePanel", {{"array", array}});
        wait(0.5f);
        return panel;
    }
    static std::string uid(int heroId) { return std::to_string(uidOf(heroId)); }
};

}  // namespace

// Tests both sides of each limit: 49999 and 50000 fight power for the first level, 199 and 200
// flags for the first stage.
TEST_F(ArmyTacticalTest, ArrayLevelNeedsFightPowerAndStageNeedsFlagsAndLordLevel) {
    reply<msg::msgs14400>(array(1, 49999, 0, 0));
    EXPECT_FALSE(first().isCanUpLevel());
    reply<msg::msgs14400>(array(1, 50000, 0, 0));
    EXPECT_TRUE(first().isCanUpLevel());
    // The fight power is far above any need of the earlier steps, so it is level 50, the last one,
    // that prevents a further level.
    reply<msg::msgs14400>(array(1, 9000000, 50, 0));
    EXPECT_FALSE(first().isCanUpLevel());

    setItems(199);
    EXPECT_FALSE(first().isCanUpStage());
    setItems(200);
    EXPECT_TRUE(first().isCanUpStage());
    setLord(59);
    EXPECT_FALSE(first().isCanUpStage());
    setLord(66);
    reply<msg::msgs14400>(array(1, 0, 0, 5));
    EXPECT_FALSE(first().isCanUpStage());
}

// Each case compares two marks that must agree: the one of the whole feature and the red dot of
// array 1 on the page.
TEST_F(ArmyTacticalTest, ArmyArrayIsMarkedWhileItCanBeImproved) {
    const std::string full = uid(kGuanYu);
    const struct {
        const char* what;
        int power, level, flags;
        std::string heroes;
        bool isMarked;
    } cases[] = {{"no heroes, and no strong hero is free", 0, 0, 0, "", false},
                 {"too little fight power", 40000, 0, 0, full, false},
                 {"a free hero has the missing fight power", 49999, 0, 0, full, true},
                 {"all heroes are in arrays", 49999, 0, 0, full + ", " + uid(kZhangFei), false},
                 {"enough fight power for a level", 50000, 0, 0, full, true},
                 {"enough flags for a stage, but no level", 10, 0, 200, full, false},
                 {"enough flags for a stage", 10, 1, 200, full, true}};
    for (const auto& c : cases) {
        setItems(c.flags);
        // Liu Bei is always in array 2, so he never counts as free. With Guan Yu in array 1, only
        // Zhang Fei is left to add the one point that 49999 lacks, and he is too weak to add the
        // 10000 that 40000 lacks.
        reply<msg::msgs14400>(array(1, c.power, c.level, 0, c.heroes) + array(2, 10, 0, 0, uid(kLiuBei)));
        EXPECT_EQ(FeatureUpgrade::isAvailable(FunctionOpenId::kArmyArrays), c.isMarked) << c.what;
        EXPECT_EQ(isShown(openTab(), "arrays.array1.hongdian"), c.isMarked) << c.what;
        // The page is closed so that the next case opens a new one.
        needDialog("LordPanel").close();
        wait(0.5f);
    }
    // An array without heroes is marked if the strongest heroes who are in no array have enough fight power for its
    // next level. Heroes in an array count with their current fight power, even if the server has last reported less.
    hero(kGuanYu).addAttr(AttrType::kMaxHp, 1000000);
    // The added HP changes the fight power only after this recalculation, and the loop below
    // depends on the new value.
    hero(kGuanYu).updateFightPower();
    for (const bool isIdle : {true, false}) {
        // If Guan Yu is idle, he could fill the empty array 1, while array 2 with Liu Bei stays
        // too weak. Otherwise he stands in array 2, where his current fight power replaces the
        // reported 10 and allows a level.
        reply<msg::msgs14400>(array(1, 0, 0, 0) + array(2, 10, 0, 0, isIdle ? uid(kLiuBei) : full));
        EXPECT_TRUE(FeatureUpgrade::isAvailable(FunctionOpenId::kArmyArrays));
        EXPECT_EQ(ArmyTacticalManager::instance().getArmyTactical(2).isCanUpLevel(), !isIdle);
    }
}

TEST_F(ArmyTacticalTest, OpenArraysStrengthenAllHeroes) {
    const double before = maxHp(kGuanYu);
    // Array 3 has the highest level and stage but opens only at lord level 72. It must add nothing
    // at level 66, so the whole gain comes from array 1.
    reply<msg::msgs14400>(array(1, 0, 1, 0) + array(3, 0, 50, 5));
    EXPECT_NEAR(maxHp(kGuanYu) - before, 17.85, 1e-6);
    reply<msg::msgs14402>("armytactical_id: 1 level: 1 stage: 2");
    // Stage 2 raises the gain of the same level by 15%: 17.85 * 1.15 = 20.5275.
    EXPECT_NEAR(maxHp(kGuanYu) - before, 20.5275, 1e-6);
    // A stage only multiplies what the level gives, so stage 5 without a level adds nothing.
    reply<msg::msgs14400>(array(1, 0, 0, 5));
    EXPECT_NEAR(maxHp(kGuanYu), before, 1e-6);
}

TEST_F(ArmyTacticalTest, ArraysAreRequestedWhenLordPassesTheirLevel) {
    setLord(59);
    clearSent();
    // At level 59 no array is open yet, so even a direct call must not send a request.
    ArmyTacticalManager::instance().onArmyTactInfoRequest();
    EXPECT_NOTHING_SENT();
    push<msg::msgs10201>("type: 4 value: 61");
    std::string asked;
    // The new level may cause other requests too, so all sent messages are joined and searched,
    // whatever their order.
    for (std::string sent = nextSent(); !sent.empty(); sent = nextSent()) asked += sent;
    EXPECT_NE(asked.find("msgc14400"), std::string::npos) << asked;
}

TEST_F(ArmyTacticalTest, ArrayPageRaisesLevelAndStageOrShowsReason) {
    setItems(200);
    reply<msg::msgs14400>(array(1, 50000, 0, 0, uid(kGuanYu)) + array(2, 10, 0, 5));
    Node& tab = openTab();
    EXPECT_EQ(textOf(tab, "field.power"), "50000/50000");
    EXPECT_TRUE(isShown(tab, "field.hero1.hero"));
    EXPECT_TRUE(isShown(tab, "field.hero2.add"));
    tap(tab, "btnRefresh");
    EXPECT_SENT("msgc14403", "armytactical_id: 1");
    reply<msg::msgs14403>("armytactical_id: 1 fight_power: 50000 level: 1");
    EXPECT_EQ(textOf(tab, "steps.now.attributes.updateItem1.value"), "17");
    EXPECT_EQ(textOf(tab, "steps.next.attributes.updateItem1.value"), "37");
    // The reply to a level-up contains no heroes. The client must keep the ones it knows instead
    // of emptying the array.
    EXPECT_TRUE(isShown(tab, "field.hero1.hero"));
    // The fight power is still 50000, which was enough for level 1 but isn't for level 2, so the
    // client answers with a tip and asks nothing of the server.
    tap(tab, "btnRefresh");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"军阵战力不足"});
    wait(2);
    tap(tab, "btnStage");
    EXPECT_SENT("msgc14402", "armytactical_id: 1");
    reply<msg::msgs14402>("armytactical_id: 1 fight_power: 50000 level: 1 stage: 1");

    // A tap on a locked array names the lord level that opens it.
    tap(tab, "arrays.array3");
    EXPECT_EQ(tips(), std::vector<std::string>{"72级解锁"});
    tap(tab, "arrays.array2");
    // Array 2 has stage 5, the last one, so a label replaces the button.
    EXPECT_FALSE(isShown(tab, "btnStage"));
    EXPECT_TRUE(isShown(tab, "lbMaxStage"));
}

TEST_F(ArmyTacticalTest, ArrayPageShowsAttributeWithStageBonus) {
    setLord(78);
    reply<msg::msgs14400>(array(4, 0, 50, 4));
    Node& tab = openTab();
    tap(tab, "arrays.array4");
    // The level's own value is shown without the stage bonus. The stage text below includes it:
    // 2.00% * 130% = 2.60%.
    EXPECT_EQ(textOf(tab, "steps.now.attributes.updateItem1.value"), "2.00%");
    EXPECT_EQ(textOf(tab, "stage.effect"), "助阵效果：<A0>130%（全体武将伤害减免：2.60%）");
    // The text contains no attribute, because the array has no next level.
    EXPECT_EQ(textOf(tab, "next.effect"), "助阵效果：<A7>150%");
    EXPECT_FALSE(isShown(tab, "steps.next"));
    EXPECT_TRUE(isShown(tab, "yimanji"));
}

// Moving a hero changes two arrays, and one tap on save must send both. The old array goes first,
// so that the hero is never in two arrays at once.
TEST_F(ArmyTacticalTest, MovedHeroIsRemovedFromOldArrayBeforeNewOneIsSaved) {
    reply<msg::msgs14400>(array(1, 0, 0, 0, uid(kGuanYu) + ", " + uid(kZhangFei)) + array(2, 0, 0, 0));
    auto& panel = openEditor();
    tap(panel, "save");  // there are no changes
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"阵容没有变化，无需保存"});
    wait(5);
    // A tap on a placed hero takes him out of the array. Zhang Fei stays in array 1, which is why
    // he is refused for array 2 below, while Guan Yu is accepted.
    tap(panel, "team.hero1.itembg");
    tap(panel, "teams.team2");
    tap(panel, "heroList.updateItem3.hero.itembg");
    EXPECT_EQ(tips(), std::vector<std::string>{"该武将已上阵"});
    tap(panel, "heroList.updateItem1.hero.itembg");
    EXPECT_EQ(textOf(panel, "teams.team1.name"), "生阵（未保存）");
    tap(panel, "save");
    EXPECT_SENT("msgc14401", "armytactical_id: 1 card_id_list: " + uid(kZhangFei));
    EXPECT_SENT("msgc14401", "armytactical_id: 2 card_id_list: " + uid(kGuanYu));
    EXPECT_TRUE(panel.isOpen());
}

TEST_F(ArmyTacticalTest, SaveButtonLeadsToNextArrayWithUnsavedChanges) {
    reply<msg::msgs14400>(array(1, 0, 0, 0) + array(2, 0, 0, 0));
    auto& panel = openEditor();
    // Expects a message for the given array and confirms it, because an array counts as saved only
    // after the reply.
    const auto save = [&](int array, int heroId) {
        tap(panel, "save");
        EXPECT_SENT("msgc14401", "armytactical_id: " + std::to_string(array) + " card_id_list: " + uid(heroId));
        reply<msg::msgs14401>("armytactical_id: " + std::to_string(array) + " card_id_list: " + uid(heroId));
    };
    tap(panel, "heroList.updateItem1.hero.itembg");
    tap(panel, "teams.team2");
    tap(panel, "heroList.updateItem2.hero.itembg");
    save(2, kLiuBei);
    // The editor has switched from array 2 to array 1, whose change is still unsaved.
    EXPECT_EQ(textOf(panel, "name"), "生阵");
    tap(panel, "teams.team2");
    tap(panel, "save");  // this array is saved
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>());
    // With nothing to save here but a change elsewhere, the button only switches to that array,
    // without a message or a tip.
    EXPECT_EQ(textOf(panel, "name"), "生阵");
    save(1, kGuanYu);
    EXPECT_EQ(textOf(panel, "name"), "生阵");
    tap(panel, "save");
    EXPECT_EQ(tips(), std::vector<std::string>{"阵容没有变化，无需保存"});
}

TEST_F(ArmyTacticalTest, CrossAsksBeforeItDropsUnsavedArray) {
    reply<msg::msgs14400>(array(1, 0, 0, 0));
    auto& panel = openEditor();
    tap(panel, "heroList.updateItem1.hero.itembg");
    tap(panel, "close");
    // Cancelling keeps the editor and its unsaved hero, so the save below still has something to
    // send.
    tap(needDialog("ConfirmPanel"), "cancel");
    wait(1);
    EXPECT_TRUE(panel.isOpen());
    tap(panel, "save");
    reply<msg::msgs14401>("armytactical_id: 1 card_id_list: " + uid(kGuanYu));
    tap(panel, "close");
    EXPECT_TRUE(panel.isClosing());
}

TEST_F(ArmyTacticalTest, DeputyKeepsHisPlaceInArray) {
    reply<msg::msgs14400>(array(1, 0, 0, 0, uid(kLiuBei) + ", " + uid(kZhangFei)));
    // Liu Bei becomes Guan Yu's deputy after he has been placed. Neither opening the editor nor
    // adding a hero may drop him.
    own(card(kGuanYu, "level: 60 deputy_pos: 1 deputy_id: " + uid(kLiuBei)) + card(kLiuBei) + card(kZhangFei));
    ASSERT_TRUE(hero(kLiuBei).isDeputy());
    auto& panel = openEditor();
    // The name has no suffix for unsaved changes, so the editor has taken over the deputy as he
    // was.
    EXPECT_EQ(textOf(panel, "teams.team1.name"), "生阵");
    tap(panel, "heroList.updateItem1.hero.itembg");
    tap(panel, "save");
    EXPECT_SENT("msgc14401", "armytactical_id: 1 card_id_list: " + uid(kLiuBei) + " card_id_list: " + uid(kZhangFei) +
                                 " card_id_list: " + uid(kGuanYu));
}
