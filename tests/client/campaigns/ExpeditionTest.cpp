/*
 * Drives the expedition through pushed server states and taps, and compares the manager's data,
 * the dialogs, the flying texts and the requests. A state message carries the chapter, its guards
 * and boss, the events, the heroes and the used items; smaller messages then change single parts
 * of it or fill an event with content. The tests check what such a message may overwrite, since a
 * new state must neither lose content that came separately nor keep claims or item uses that the
 * server no longer reports. ExpeditionManager is shared by all dialogs, so most tests begin with a
 * full state.
 */
#include <nlohmann/json.hpp>

#include "Activity/NewActivityManager.h"
#include "Buildings/TerrBuildManager.h"
#include "Expedition/ExpeditionManager.h"
#include "Expedition/ExpeditionTips.h"
#include "Fight/StageFailedPanel.h"
#include "Fight/StageVictoryPanel.h"
#include "Home/MenuScene.h"
#include "Serialize.h"
#include "UI/ViewUtil.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity.pb.h"
#include "proto/expedition.pb.h"
#include "support/Activities.h"
#include "support/HeroTest.h"

namespace {

// A lord with four heroes in the third chapter. The guards of this chapter are 31 to 34, and the boss is 35.
class ExpeditionTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(40);
        // Level, stars and quality never rise from one hero to the next. The expected order of the
        // heroes, the row numbers given to chooseHero() and the cave conditions rest on these
        // values.
        own(card(kGuanYu, "level: 40 starLv: 15 quality: 7") + card(kZhangFei, "level: 36 starLv: 10 quality: 7") +
            card(kLiuBei, "level: 20 quality: 7") + card(kCaoCao, "level: 10 quality: 7"));
    }
    static ExpeditionManager& manager() { return ExpeditionManager::instance(); }

    // Each number is the share of soldiers left, from 0 for a defeated guard to 1. levels({0, 1})
    // describes guard 31 as defeated, guard 32 as unhurt and boss 35 as unhurt. Events are
    // attached to guard 31 only. The text ends with a space, so that more fields can follow.
    static std::string levels(const std::vector<double>& guards, double boss = 1, const std::string& events = {}) {
        std::string text = "chapter_info { chapter_index: 3 ";
        for (size_t i = 0; i < guards.size(); ++i)
            text += "normal_level_list { config_id: " + std::to_string(31 + i) +
                    " npc_hp_left: " + std::to_string(guards[i]) + " " + (i == 0 ? events : "") + " } ";
        return text + "boss_level { config_id: 35 npc_hp_left: " + std::to_string(boss) + " } } ";
    }
    // The type decides which content the tests send for the event: 1 is a quiz, 2 an offer, 3 a
    // cave, 4 a merchant and 5 a treasure house.
    static std::string event(int index, int type) {
        return "event_list { index: " + std::to_string(index) + " type: " + std::to_string(type) + " state: 1 } ";
    }
    // The server names heroes by uid, not by hero id, hence the conversion.
    static std::string hp(int heroId, double left) {
        return "card_info { id: " + std::to_string(uidOf(heroId)) + " hp: " + std::to_string(left) + " } ";
    }
    static std::string whole() { return hp(kGuanYu, 1) + hp(kZhangFei, 1) + hp(kLiuBei, 1) + hp(kCaoCao, 1); }
    // Also discards the requests that the client sends in answer to the state. A test that wants
    // to check those has to push the state itself.
    void hear(const std::string& state) {
        push<msg::msgs14900>(state);
        clearSent();
    }
    // Changes one hero through the small message, which shows losses on the screen, whereas hear()
    // delivers a whole state.
    void setHp(int heroId, double left) {
        push<msg::msgs14920>("card_id: " + std::to_string(uidOf(heroId)) + " hp_percent: " + std::to_string(left));
    }
    // Taps a place for a hero, and chooses the hero in this row of the list.
    void chooseHero(Node& panel, std::string_view place, int row) {
        tap(panel, place);
        wait(0.5f);
        Dialog& heroes = needDialog("ExpeditionHeroChoosePanel");
        tap(heroes, "ScrollView.updateItem" + std::to_string(row));
        // Confirms the choice; the tap on the row alone doesn't hand the hero to the panel.
        tap(heroes, "button2");
        wait(0.5f);
    }
    // Returns the heroes with their remaining soldiers, for example "关羽 0.5, 张飞 1.0".
    static std::string slots() {
        std::string text;
        // to_string() writes six decimals, and the first three characters are kept: 0.5 becomes
        // "0.500000" and then "0.5". This cuts off and doesn't round, so 0.05 would read "0.0".
        for (const ExpeditionHeroSlot& slot : manager().getSlotList())
            text += (text.empty() ? "" : ", ") + slot.getHero()->getName() + " " +
                    std::to_string(slot.getHp()).substr(0, 3);
        return text;
    }
    // Returns the texts about rewards and about lost or regained soldiers that fly over the screen.
    std::string flying() {
        std::string text;
        for (const auto& child : scene().getChildren()) {
            if (child->getName() != "RewardTips") continue;
            // A tip without a visible count adds just its name. Each tip is followed by a space,
            // which the expected texts must contain at their end too.
            text += textOf(*child, "name") + (child->need("count").isVisible() ? textOf(*child, "count") : "") + " ";
        }
        return text;
    }
    // Opens the dialog for an event of guard 31. The default index is the one in kEvent.
    Dialog& open(const std::string& dialog, int index = 1) {
        Dialog& opened = *scene().openDialog("Expedition." + dialog, {{"level", 31}, {"index", index}});
        wait(0.5f);
        return opened;
    }
    // Dialogs are looked up by their short name, without the "Expedition." that is needed to open
    // them.
    bool isOpen(const std::string& dialog) { return scene().getDialog(dialog); }
    // Names the event that most tests use. It serves as a whole message and as the beginning of
    // longer ones, which then add a space and their own fields.
    static constexpr const char* kEvent = "level_config_id: 31 event_index: 1";
};

}  // namespace

// ---------------------------------------------------------------- heroes

TEST_F(ExpeditionTest, HeroesComeFromLastListStrongestFirst) {
    hear(levels({1}) + whole());
    EXPECT_EQ(slots(), "关羽 1.0, 张飞 1.0, 刘备 1.0, 曹操 1.0");
    hear(levels({1}) + hp(kZhangFei, 0.5) + hp(kGuanYu, 0));
    // The second list replaces the first, so 刘备 and 曹操 are gone. 关羽 is the stronger one, but
    // stands last because he has fallen.
    EXPECT_EQ(slots(), "张飞 0.5, 关羽 0.0");
    hear(levels({1}));  // without a list of heroes, the old one stays
    EXPECT_EQ(slots(), "张飞 0.5, 关羽 0.0");
    // Neither push may change anything: the first is for a hero without a slot, the second carries
    // no usable number. The slots must read as before.
    setHp(kLuBu, 0.5);  // 吕布 isn't in the expedition
    setHp(kGuanYu, std::numeric_limits<double>::quiet_NaN());
    EXPECT_EQ(slots(), "张飞 0.5, 关羽 0.0");
}

TEST_F(ExpeditionTest, LossesAreShownExceptDuringFight) {
    hear(levels({1}) + whole());
    const double max = hero(kGuanYu).getAttr(AttrType::kMaxHp);
    setHp(kGuanYu, 0.5);
    // Rounds down also below zero. With a maximum of 4001, half of it is -2000.5 and is shown as
    // -2001, where a plain cast would give -2000.
    EXPECT_EQ(flying(), "兵力 " + std::to_string(static_cast<int64_t>(std::floor(-max / 2))) + " ");
    // Lets the text disappear, since flying() would otherwise return the old and the new one
    // together.
    wait(5);
    setHp(kGuanYu, 0.75);
    // The text shows the difference to the last known value: 0.75 - 0.5 is a quarter of the
    // maximum.
    EXPECT_EQ(flying(), "兵力 +" + std::to_string(static_cast<int64_t>(std::floor(max / 4))) + " ");
    wait(5);
    // From this request on, losses are stored but not shown, because they would reveal the result
    // of the fight before its replay.
    manager().onChallengeLevelRequest(uidOf(kGuanYu), 31);
    setHp(kGuanYu, 0.1);  // arrives before the replay
    EXPECT_EQ(flying(), "");
    EXPECT_EQ(manager().getSlot(uidOf(kGuanYu))->getHp(), 0.1);
    // A refused fight has no replay, so the error must end the silence. Otherwise later losses
    // would stay hidden.
    reply<msg::msgs14901>("err_code: 14901");
    setHp(kGuanYu, 0.05);
    EXPECT_NE(flying(), "");
}

// The list keeps its order for more than one second after the loss, and 张飞 takes the first place
// before two have passed.
TEST_F(ExpeditionTest, FallenHeroMovesDownAfterShortDelay) {
    hear(levels({1}) + whole());
    scene().openDialog("Expedition.ExpeditionPanel");
    setHp(kGuanYu, 0);
    const auto first = [] { return manager().getSlotList(true).front().getImageId(); };
    wait(1);
    EXPECT_EQ(first(), kGuanYu);
    wait(1);
    EXPECT_EQ(first(), kZhangFei);
}

TEST_F(ExpeditionTest, CaveAcceptsOnlyLivingHeroesWhoMeetConditions) {
    hear(levels({1}) + hp(kGuanYu, 1) + hp(kZhangFei, 0.1) + hp(kLiuBei, 0) + hp(kCaoCao, 1));
    using Conditions = ExpeditionUtil::Conditions;
    // Each condition is a pair of type and value, and a hero has to meet all of them. Type 1 is a
    // minimum level: 30 admits 关羽 with 40 and 张飞 with 36, but not 曹操 with 10. Type 5 asks for one
    // particular hero. 刘备 is missing even from the case without conditions, because he has no
    // soldiers left, while 张飞 with 0.1 still counts as living. The last case is empty because 曹操
    // meets {4, 2} but not level 20.
    const std::pair<Conditions, std::string> kCases[] = {
        {{}, "关羽 张飞 曹操 "},   {{{1, 30}}, "关羽 张飞 "},         {{{2, 3}}, "关羽 "},     {{{4, 2}}, "曹操 "},
        {{{5, kGuanYu}}, "关羽 "}, {{{1, 20}, {4, 1}}, "关羽 张飞 "}, {{{1, 20}, {4, 2}}, ""},
    };
    for (const auto& [conditions, expected] : kCases) {
        std::string able;
        for (const ExpeditionTarget& one : ExpeditionUtil::filterAlive(manager().getSlotList(), conditions))
            able += HeroConfig::find(one.heroId)->name + " ";
        EXPECT_EQ(able, expected);
    }
    // The result is the id of the required hero who is missing, or 0 if he is there. 吕布 isn't in
    // the expedition, so his own id comes back.
    EXPECT_EQ(ExpeditionUtil::checkHeroCondition({{5, kLuBu}}), kLuBu);
    // Only the first required hero counts.
    EXPECT_EQ(ExpeditionUtil::checkHeroCondition({{5, kGuanYu}, {5, kLuBu}}), 0);
}

// ---------------------------------------------------------------- the map and its fights

TEST_F(ExpeditionTest, HeroWhoBecameDeputyIsRemovedFromChallenge) {
    hear(levels({1}) + whole());
    Dialog& guard = *scene().openDialog("Expedition.ExpeditionChallengePanel", {{"level", 31}});
    wait(0.5f);
    // Row 2 is 张飞, the second strongest.
    chooseHero(guard, "selectbg", 2);
    EXPECT_TRUE(isShown(guard, "hero1"));
    // 张飞 becomes a deputy of 关羽 while the panel already holds him as its choice. The choice is
    // therefore checked again at the tap: no request goes out, the place is emptied, and the
    // player is told to choose.
    push<msg::msgs10407>(
        card(kGuanYu, "starLv: 15 quality: 7 deputy_pos: 1 deputy_id: " + std::to_string(uidOf(kZhangFei))));
    clearSent();
    tap(guard, "button");
    EXPECT_EQ(nextSent(), "");
    EXPECT_EQ(tips(), std::vector<std::string>{"请选择挑战的武将"});
    EXPECT_FALSE(isShown(guard, "hero1"));
}

TEST_F(ExpeditionTest, MapShowsBossAfterGuardsAndThenNextChapter) {
    Dialog& map = *scene().openDialog("Expedition.ExpeditionPanel", {{"queue", 115}});
    wait(0.5f);
    EXPECT_SENT("msgc14900", "");
    tap(map, "item3.icon");  // the client hasn't received the state yet
    EXPECT_FALSE(isOpen("UseExpeditionItemPanel"));

    // Guard 31 is defeated and has two events, guard 32 still stands. So the map hides the first
    // guard, shows the second and keeps the boss back.
    hear(levels({0, 1}, 1, event(1, 1) + event(3, 5)) + whole());
    EXPECT_EQ(textOf(map, "textzj"), "第3章");
    EXPECT_EQ(map.need("events1").getChildren().size(), 2u);
    EXPECT_EQ(map.need("events1").getChildren()[1]->getPosition(), (Vec{80, -40}));
    EXPECT_FALSE(isShown(map, "boss1.GuardView.boss"));
    EXPECT_TRUE(isShown(map, "boss2.GuardView.boss"));
    EXPECT_FALSE(isShown(map, "boss"));
    EXPECT_TRUE(manager().hasFinRecord(31));
    // Removes one event by its index, without a new state. The other event of the guard stays.
    push<msg::msgs14918>("level_config_id: 31 event_index: 3");
    EXPECT_EQ(map.need("events1").getChildren().size(), 1u);

    hear(levels({0, 0}) + whole());
    EXPECT_TRUE(isShown(map, "boss"));
    EXPECT_FALSE(isShown(map, "buttonnext"));
    // The button to the next chapter needs a defeated boss; beaten guards alone, as in the state
    // before, aren't enough.
    hear(levels({0, 0}, 0) + whole());
    EXPECT_FALSE(isShown(map, "boss"));
    tap(map, "buttonnext");
    wait(0.5f);
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc14902", "");
    // The reply holds no new chapter, so the client must ask for the state again.
    reply<msg::msgs14902>();
    EXPECT_SENT("msgc14900", "");
    EXPECT_FALSE(isShown(map, "last"));
    // The boss has no npc_hp_left here, which reads as 0, so he is defeated. In any earlier
    // chapter the button would now appear.
    hear("chapter_info { chapter_index: 10 boss_level { config_id: 105 } }");  // the last chapter
    EXPECT_FALSE(isShown(map, "buttonnext"));
    EXPECT_TRUE(isShown(map, "last"));
}

TEST_F(ExpeditionTest, FightShowsRewardAndReturnsToExpeditionWhileItIsOpen) {
    // In the second round the expedition ends 5 seconds after kNow. The waits below add up to more
    // than 14 seconds, so it is over by the time the player returns, and its panel must not open
    // again.
    for (const bool runs : {true, false}) {
        SCOPED_TRACE(runs);
        push<msg::msgs12009>(listed(NewActivityType::kExpedition, kNow - 9, kNow + (runs ? 900 : 5)));
        hear(levels({0}) + whole());
        scene().openDialog("Expedition.ExpeditionPanel");
        // Level 0 stands for the boss, here and in the request below. The state has one guard,
        // already beaten, so the boss can be fought.
        Dialog& guard = *scene().openDialog("Expedition.ExpeditionChallengePanel", {{"level", 0}});
        wait(0.5f);
        tap(guard, "button");
        EXPECT_EQ(tips(), std::vector<std::string>{"请选择挑战的武将"});
        chooseHero(guard, "selectbg", 2);
        // Replaces 张飞 from row 2 with 关羽 from row 1, whose uid the request must then carry.
        chooseHero(guard, "hero1", 1);  // exchanges the hero
        clearSent();
        tap(guard, "button");
        EXPECT_SENT("msgc14901", "card_id: " + std::to_string(uidOf(kGuanYu)) + " level_config_id: 0");
        // This fight is already over when its report arrives.
        reply<msg::msgs14901>("fight_report { id: 5 state: 1 start_time: 1 end_time: 2 }");
        wait(3);
        EXPECT_FALSE(isOpen("ExpeditionPanel"));
        ASSERT_TRUE(isOpen("StageVictoryPanel"));
        // The boss goes by 0 in the request, but his reward comes from the entry 35 of the
        // configuration.
        EXPECT_EQ(needDialog("StageVictoryPanel").need("reward").getChildren().size(),
                  RemainsConfig::find(35)->reward.size());
        wait(6);
        tap(needDialog("StageVictoryPanel"), "board");
        wait(1);
        reply<msg::msgs11900>();
        wait(2);
        EXPECT_EQ(scene().getName(), "MenuScene");
        EXPECT_EQ(isOpen("ExpeditionPanel"), runs);
        // Leaves nothing open for the second round, which looks up the same dialogs again.
        scene().closeAllDialog();
        wait(1);
    }
}

// The report contains only the soldiers at the beginning of the fight, not their maximum. The push with the hero's
// losses can arrive before the report.
TEST_F(ExpeditionTest, WoundedHeroBeginsFightWithHisRemainingSoldiers) {
    hear(levels({0.25}) + hp(kGuanYu, 0.5));
    manager().onChallengeLevelRequest(uidOf(kGuanYu), 31);
    // This value already includes the losses of the fight. If it were used, the maximum would come
    // out as 1000 / 0.1 = 10000 instead of 2000.
    setHp(kGuanYu, 0.1);
    // The end time lies far ahead, so the fight is still running when it is shown, unlike in the
    // test before.
    reply<msg::msgs14901>(
        "fight_report { id: 5 state: 1 start_time: 1 end_time: 9999999999 "
        "attack { id: 1 card_list { card_type: 10001 init_pos: 1 force_num: 1000 } } "
        "defence { id: 2 card_list { card_type: 10051 init_pos: 1 force_num: 1000 } } }");
    // Goes on frame by frame, so that the numbers are read as soon as the fight appears. The limit
    // of 60 frames keeps the loop from running forever if it doesn't.
    for (int i = 0; i < 60 && !scene().find("BattleUI"); ++i) frame();
    const Node& fight = scene().need("BattleUI");
    // The maximum is the number at the beginning divided by the share left before the fight: 1000
    // / 0.5 = 2000 for the hero and 1000 / 0.25 = 4000 for the guard.
    EXPECT_EQ(textOf(fight, "role.hp"), "1000/2000");
    EXPECT_EQ(textOf(fight, "boss.hp"), "1000/4000");
    const BattlePlayer& player = BattleDataManager::instance().getPlayer();
    EXPECT_EQ(player.getTroopsMaxHp(true), 4000);  // the maximum for the guard's health bar
}

TEST_F(ExpeditionTest, JumpToExpeditionWorksOnlyWhileItIsOpen) {
    for (const auto& build : TerrBuildManager::instance().getAllBuildings()) build->updateState();
    ViewUtil::jumpToPanel("ExpeditionPanel", nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"活动未开启"});
    push<msg::msgs12009>(listed(NewActivityType::kExpedition, kNow - 9, kNow + 900));
    EXPECT_SENT("msgc14900", "");  // needed for the sign above the building
    clearSent();
    // The same news a second time must not cause another request. The loop looks at all sent
    // messages, since other commands are allowed.
    push<msg::msgs12009>(listed(NewActivityType::kExpedition, kNow - 9, kNow + 900));
    for (const FakeLink::Sent& sent : link().sent) EXPECT_NE(sent.command, 14900);
    ViewUtil::jumpToPanel("ExpeditionPanel", nullptr);
    EXPECT_TRUE(isOpen("ExpeditionPanel"));
}

// ---------------------------------------------------------------- items

TEST_F(ExpeditionTest, ItemsNameReasonWhenTheyCannotBeUsed) {
    // Each case has the heroes, the item's number and the expected refusal, which is empty if the
    // item can be used. Item 1 needs a fallen hero. Item 2 needs a living one who has lost
    // soldiers: with shares 0 and 1 nobody is wounded, with 0 and 0 all have fallen, and 0 and 0.5
    // will do.
    const std::tuple<std::string, int, std::string> kCases[] = {
        {whole(), 1, "当前没有阵亡武将"},
        {hp(kGuanYu, 0), 1, ""},
        {whole(), 2, "当前没有受伤的武将"},
        {hp(kGuanYu, 0) + hp(kLiuBei, 1), 2, "当前没有受伤的武将"},
        {hp(kGuanYu, 0) + hp(kLiuBei, 0), 2, "全部武将都已阵亡"},
        {hp(kGuanYu, 0) + hp(kLiuBei, 0.5), 2, ""},
        {whole(), 3, ""},
        {whole(), 4, ""},
    };
    for (const auto& [heroes, item, refusal] : kCases) {
        hear(levels({1}) + heroes);
        // Items are numbered from 1, but the list starts at 0.
        EXPECT_EQ(manager().getItemUseInfo()[static_cast<size_t>(item) - 1].getRefusal(), refusal) << heroes << item;
    }
    hear("chapter_info { chapter_index: 10 }");
    // Index 3 is item 4, which is refused in chapter 10. In chapter 3 above it could be used.
    EXPECT_EQ(manager().getItemUseInfo()[3].getRefusal(), "已是最后的章节");
}

TEST_F(ExpeditionTest, SwordCanTargetOnlyUndefeatedGuards) {
    setItems(9013, 2);
    hear(levels({1, 1}) + whole() + "item_use_info { id: 9013 use_times: 1 }");
    Dialog& panel = *scene().openDialog("Expedition.UseExpeditionItemPanel", {{"item", 3}});
    wait(0.5f);
    // Shows the uses that are left, not those made: 2 - 1 = 1.
    EXPECT_EQ(textOf(panel, "cishu"), "本轮使用次数：1/2");
    EXPECT_FALSE(isShown(panel, "button"));
    tap(panel, "targets.scrollview.updateItem2");
    tap(panel, "button");
    EXPECT_SENT("msgc14903", "item_id: 9013 target: 32");
    // The client counts this use and drops guard 32 from the targets by itself, before the
    // requested state arrives.
    reply<msg::msgs14903>("item_id: 9013");
    EXPECT_SENT("msgc14900", "");
    EXPECT_EQ(textOf(panel, "cishu"), "本轮使用次数：0/2");
    EXPECT_FALSE(isShown(panel, "targets.scrollview.updateItem2"));
    // Guard 31 is still a target, but no uses are left, so the tap ends in a tip instead of a
    // request.
    tap(panel, "targets.scrollview.updateItem1");
    tap(panel, "button");
    EXPECT_EQ(tips(), std::vector<std::string>{"本轮的使用次数达到上限"});
    // The number of the server replaces the client's own.
    hear(levels({0, 0}) + "item_use_info { id: 9013 use_times: 1 }");
    EXPECT_EQ(textOf(panel, "cishu"), "本轮使用次数：1/2");
    // Both guards are defeated in this state, so the first row is now the boss.
    tap(panel, "targets.scrollview.updateItem1");
    tap(panel, "button");
    EXPECT_SENT("msgc14903", "item_id: 9013 target: 0");  // the boss
    hear(levels({0, 0}));                                 // a new week, in which the player hasn't used any items
    EXPECT_EQ(textOf(panel, "cishu"), "本轮使用次数：2/2");
}

TEST_F(ExpeditionTest, ClaimedRewardsFollowLastStateOfServer) {
    hear(levels({1}) + "kill_npc_count: 5 achievement_reward_list: 1");
    // Writes one digit for each of the first three boxes: 0 is taken, 1 is locked and 2 can be
    // taken. "021" means that the first is taken, that 5 kills are enough for the second, and that
    // the third needs more.
    const auto states = [] {
        std::string text;
        for (const RewardBox& box : manager().getAchieveList()) text += std::to_string(static_cast<int>(box.state));
        return text.substr(0, 3);
    };
    EXPECT_EQ(states(), "021");
    reply<msg::msgs14919>("reward_id: 2");
    EXPECT_EQ(states(), "001");
    EXPECT_FALSE(manager().canAchievePickup());
    hear(levels({1}) + "kill_npc_count: 1");
    // One kill is enough for the first box only. It can be taken again, because this state lists
    // no claimed rewards; the claims known before must not survive it.
    EXPECT_EQ(states(), "211");
}

// ---------------------------------------------------------------- events

TEST_F(ExpeditionTest, EachRightAnswerGivesItsOwnReward) {
    hear(levels({0}, 1, event(1, 1)) + whole());
    Dialog& quiz = open("ExpeditionEventPanel");
    EXPECT_SENT("msgc14904", kEvent);
    push<msg::msgs14905>(std::string(kEvent) +
                         " question_list { id: 1 } question_list { id: 2 } question_list { id: 3 }");
    EXPECT_TRUE(isShown(quiz, "operation3"));
    tap(quiz, "operation3.button2");
    wait(0.5f);
    clickAgain();  // a slow second click must not answer the first question
    EXPECT_NOTHING_SENT();
    wait(1);
    // Answers one question and returns the reward texts. They are read right after the reply,
    // since they vanish during the waits that follow. A result of 1 means right and 2 means wrong.
    const auto answer = [&](int id, int option, int result, const std::string& progress) {
        EXPECT_EQ(textOf(quiz, "jindu.num"), progress);
        tap(quiz, "operation4.button" + std::to_string(option) + ".text");
        const std::string said =
            std::string(kEvent) + " question_id: " + std::to_string(id) + " choose: " + std::to_string(option);
        EXPECT_SENT("msgc14912", said);
        reply<msg::msgs14912>(said + " result: " + std::to_string(result));
        const std::string reward = flying();
        wait(0.5f);
        tap(quiz, "operation4.button4.text");  // the question stays visible for a while, but can't be answered again
        EXPECT_NOTHING_SENT();
        wait(4);
        return reward;
    };
    EXPECT_EQ(answer(1, 3, 1, "1/3"), "遗迹币X 15 金币X 5000 ");
    EXPECT_EQ(answer(2, 1, 1, "2/3"), "遗迹币X 20 升星石X 2 ");
    // A wrong answer brings no reward, but still finishes the quiz: as the last of three it closes
    // the dialog and removes the event.
    EXPECT_EQ(answer(3, 1, 2, "3/3"), "");
    EXPECT_FALSE(isOpen("ExpeditionEventPanel"));
    EXPECT_EQ(manager().getEvent({31, 1}), nullptr);
}

TEST_F(ExpeditionTest, DeclinedOfferGivesNoReward) {
    for (const bool isAccepted : {false, true}) {
        // Brings the event back for the second round, because both answers use it up.
        hear(levels({0}, 1, event(1, 2)) + whole());
        Dialog& offer = open("ExpeditionEventPanel");
        push<msg::msgs14906>(std::string(kEvent) + " talk_id: 3");
        clearSent();
        tap(offer, isAccepted ? "operation3.button2" : "operation3.button1");
        EXPECT_SENT("msgc14911", std::string(kEvent) + " choose: " + (isAccepted ? "1" : "0"));
        // The reply names only the event, not the choice. The client has to remember what the
        // player answered to know whether to show a reward.
        reply<msg::msgs14911>(kEvent);
        EXPECT_EQ(flying(), isAccepted ? "遗迹钥匙X 3 " : "");
        EXPECT_EQ(manager().getEvent({31, 1}), nullptr);
        wait(1);
        EXPECT_FALSE(isOpen("ExpeditionEventPanel"));
    }
}

TEST_F(ExpeditionTest, CaveGivesRewardOnlyForGoodOutcomes) {
    RemainsCaveConfig cave;
    cave.super_reward = {{178, 3}};
    cave.nomal_reward = {{178, 2}};
    using enum CaveSubEvent;
    EXPECT_EQ(std::pair(cave.getReward(kRecluse), cave.getReward(kReward)),
              std::pair(cave.super_reward, cave.nomal_reward));
    cave.reward = {{178, 9}};  // replaces both
    // The comparison relies on the order of the enum: the outcomes declared before kReward give
    // nothing, kReward and those after it give the reward.
    for (const CaveSubEvent outcome : {kUnknown, kBleeding, kDeath, kReward, kRecluse})
        EXPECT_EQ(cave.getReward(outcome).empty(), outcome < kReward);
}

TEST_F(ExpeditionTest, HermitStaysUntilGiftIsTaken) {
    hear(levels({0}, 1, event(1, 3)) + whole());
    Dialog& cave = open("ExpeditionEventPanel");
    // This cave demands 吕布, who isn't in the expedition, so there is no place to choose a hero.
    push<msg::msgs14907>(std::string(kEvent) + " hole_info { hole_id: 4 }");
    EXPECT_EQ(textOf(cave, "operation1.tips"), "需要派遣将领吕布方可开启");
    EXPECT_FALSE(isShown(cave, "daoju2"));
    // Replaces the content of the same event with a cave that these heroes can enter. The button
    // to enter stays hidden until a hero has been chosen.
    push<msg::msgs14907>(std::string(kEvent) + " hole_info { hole_id: 3 }");
    EXPECT_FALSE(isShown(cave, "operation2"));
    clearSent();
    chooseHero(cave, "daoju2.empty", 1);
    // The second choice counts: 张飞 from row 2 takes the place of 关羽.
    chooseHero(cave, "daoju2.hero", 2);  // exchanges the hero
    tap(cave, "operation2");
    const std::string sent = std::string(kEvent) + " card_id: " + std::to_string(uidOf(kZhangFei));
    EXPECT_SENT("msgc14913", sent);
    // This outcome doesn't end the event. The button changes its text, and its next tap sends
    // another request; the reward is shown and the dialog closed after the reply to that one.
    reply<msg::msgs14913>(sent + " hole_event_id: 4");
    EXPECT_EQ(cave.need<Button>("operation2").getString(), "领取奖励");
    tap(cave, "operation2");
    EXPECT_SENT("msgc14914", kEvent);
    reply<msg::msgs14914>(kEvent);
    EXPECT_EQ(flying(), "遗迹币X 160 金创药X 3 升星石X 12 ");
    wait(1);
    EXPECT_FALSE(isOpen("ExpeditionEventPanel"));
}

TEST_F(ExpeditionTest, EventKeepsItsContentAndDialogClosesWhenEventEnds) {
    const std::string events = event(1, 4) + event(2, 4);
    hear(levels({0}, 1, events) + whole());
    Dialog& merchant = open("ExpeditionEventStorePanel");
    // Both merchants have goods at the first position.
    push<msg::msgs14908>("level_config_id: 31 event_index: 2 shop_info { shop_item_list { id: 1 } }");
    push<msg::msgs14908>(std::string(kEvent) +
                         " shop_info { shop_item_list { id: 9 buy_times: 1 } favorable_value: 100 }");
    wait(0.5f);
    clearSent();
    // One of three has been bought, so 3 - 1 = 2 are left.
    EXPECT_EQ(textOf(merchant, "ScrollView.updateItem1.num"), "限购（2/3)");
    EXPECT_TRUE(isShown(merchant, "box"));
    tap(merchant, "ScrollView.updateItem1.buybutton");
    EXPECT_EQ(tips(), std::vector<std::string>{"所需遗迹币不足"});
    // The number 1 is the position of the goods, whose own id is 9. The reward must come from this
    // merchant, not from the other, who also has goods there.
    reply<msg::msgs14915>(std::string(kEvent) + " shop_item_id: 1");
    EXPECT_EQ(flying(), "金创药X 2 ");
    EXPECT_SENT("msgc14904", kEvent);

    // The state lists both events without their goods. The merchant's content has to be carried
    // over, or the progress would be lost.
    hear(levels({0}, 1, events) + whole());
    EXPECT_EQ(textOf(merchant, "jindutiao.num"), "100/100");
    // Event 1 is missing from this state, so its dialog closes. Event 2 remains and still has the
    // content that was pushed for it before.
    hear(levels({0}, 1, event(2, 4)) + whole());
    wait(0.5f);
    EXPECT_FALSE(isOpen("ExpeditionEventStorePanel"));
    EXPECT_NE(manager().getEvent({31, 2})->getContent<ExpeditionMerchant>(), nullptr);
}

TEST_F(ExpeditionTest, MerchantGivesPrizeWhenItsExactPriceIsSpent) {
    hear(levels({0}, 1, event(1, 4)) + whole());
    Dialog& merchant = open("ExpeditionEventStorePanel");
    // The bound from both sides: with 99 of 100 spent the prizes can be looked at but not claimed,
    // and with 100 the box gets its red dot and the claim is sent.
    for (const int spent : {99, 100}) {
        SCOPED_TRACE(spent);
        push<msg::msgs14908>(std::string(kEvent) +
                             " shop_info { favorable_value: 100 gold_cost: " + std::to_string(spent) + " }");
        EXPECT_EQ(hasRedDot(merchant.need("box")), spent == 100);
        tap(merchant, "box");
        wait(0.5f);
        Dialog& prizes = needDialog("ExpeditionSuperAwardsPanel");
        clearSent();
        tap(prizes, "ScrollView.updateItem1.button");
        if (spent == 100)
            EXPECT_SENT("msgc14916", std::string(kEvent) + " reward_id: 1");
        else
            EXPECT_NOTHING_SENT();
        prizes.close();
        // Gives the dialog time to close before the next round taps the box again.
        wait(1.5f);
    }
}

TEST_F(ExpeditionTest, EachTreasureHouseHasItsOwnBoxes) {
    hear(levels({0}, 1, event(1, 5) + event(2, 5)) + whole());
    // Fills the second house first. Four of its boxes are open, which uses up its draws, but the
    // first house must not take over any of this.
    push<msg::msgs14910>(
        "level_config_id: 31 event_index: 2 box_info { box_id_list: [1, 2, 3, 4, 5, 6] box_state_list: "
        "[1, 1, 1, 1, 0, 0] reward_id_list: [1, 2, 3, 4, 5, 6] reward_state_list: [1] }");
    Dialog& first = open("ExpeditionTreasurePanel", 1);
    EXPECT_SENT("msgc14904", kEvent);
    tap(first, "box1");  // the client doesn't know the boxes of this house yet
    EXPECT_NOTHING_SENT();
    // No box_state_list means that no box has been opened, so the first draw is free.
    push<msg::msgs14910>(std::string(kEvent) + " box_info { box_id_list: [1, 2] reward_id_list: [1, 2] }");
    EXPECT_EQ(textOf(first, "shengyu"), "本次免费");
    tap(first, "box1");
    EXPECT_SENT("msgc14917", std::string(kEvent) + " box_index: 1");
    reply<msg::msgs14917>(std::string(kEvent) + " box_index: 1 reward_id: 3");
    EXPECT_EQ(flying(), "还魂丹X 1 ");
    EXPECT_SENT("msgc14904", kEvent);
    push<msg::msgs14910>(std::string(kEvent) +
                         " box_info { box_id_list: [1] box_state_list: [1] reward_id_list: [1] }");
    // A house allows four draws, and the free one counts: 4 - 1 = 3 are left.
    EXPECT_EQ(textOf(first, "shengyu"), "剩余次数：3");
    // The tags colour the number of keys owned, 0, in front of the one that is needed.
    EXPECT_EQ(textOf(first, "cost.num"), "<R0>0<A0>/1");
    tap(first, "box2");  // the player has no key
    EXPECT_NOTHING_SENT();
    first.close();
    wait(0.5f);
    Dialog& second = open("ExpeditionTreasurePanel", 2);
    clearSent();
    // Box 5 is still closed, but the four open boxes leave 4 - 4 = 0 draws. The reason given is
    // the lack of draws, not of a key. Only the last tip is compared, because earlier taps may
    // have left others.
    tap(second, "box5");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips().back(), "抽奖次数不足");
}

// A gain gets a plus sign, a loss keeps its minus, and zero stands without a sign.
TEST_F(ExpeditionTest, SoldierChangesAreShownWithSign) {
    for (const auto& [delta, text] :
         std::map<int64_t, std::string>{{-30, "兵力 -30"}, {0, "兵力 0"}, {25, "兵力 +25"}}) {
        showHeroInfoInExp(10001, delta);
        EXPECT_EQ(textOf(scene(), "RewardTips.name"), text);
        // The old text must be gone before the next round, which looks the tip up by the same
        // name.
        wait(5);
    }
}
