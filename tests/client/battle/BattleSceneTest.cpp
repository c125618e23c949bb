/*
 * Plays fights in the real battle scene and reads the result from its widgets, such as hit points,
 * round number, buttons and the queue of armies. enter() goes through the loading scene as the
 * game does; afterwards wait() and frame() advance the time, and tap() presses buttons. The
 * outcome and skips of FightTest record what the fight reports to the outside. The tests also
 * cover effects on the map, the saved speed, and fights that follow each other in one scene.
 * Several depend on the timing of duel(), so changing its actions shifts their waiting times.
 */
#include <nlohmann/json.hpp>
#include <set>

#include "Battle/BattleLoadingScene.h"
#include "Battle/BattleLoadingView.h"
#include "Battle/BattleSceneView.h"
#include "Battle/HpFigureChangeView.h"
#include "Player/GamePlayer.h"
#include "Setting.h"
#include "platform/Files.h"
#include "platform/Widgets.h"
#include "proto/Map.pb.h"
#include "proto/Player.pb.h"
#include "support/FightTest.h"
#include "support/ScreenPictures.h"

namespace {

class BattleSceneTest : public FightTest {
protected:
    // 关羽 attacks after one second, and uses his skill after five seconds.
    msg::MSGReport duel() {
        // The defence has 2000 hit points in total, half of them from the wall. Each skill takes
        // 500 from the hero, so the total goes from 2000 to 1500 and 1000.
        return report(card(kGuanYu, 1) + card(kZhangFei, 2) + "name: \"刘玄德\" level: 45 speed: 324",
                      card(kCaoCao, 1) + card(kWall, 7),
                      "fight { round: 1 " +
                          action(kFriends, kGuanYu, 1, "skill_id: 1 " + hit(kFoes, kCaoCao, 500, 500)) + "} " +
                          "fight { round: 2 " +
                          action(kFriends, kGuanYu, 5, "skill_id: 1001 " + hit(kFoes, kCaoCao, 500, 0)) + "}");
    }
    void enter(const msg::MSGReport& report, PlayMode mode = PlayMode::kStage, const BattleQueue& attackers = {}) {
        switchScene<BattleLoadingScene>({.report = std::make_shared<const msg::MSGReport>(report),
                                         .playMode = mode,
                                         .isImmediate = false,
                                         .attackQueue = attackers});
        frame();  // opens the loading scene
        // Loading takes several frames, so this runs until the battle scene has replaced the
        // loading scene. The limit of 60 frames turns a scene that never opens into a failed
        // assertion instead of an endless loop.
        for (int i = 0; i < 60 && !dynamic_cast<BattleSceneView*>(g_scene); ++i) frame();
        ASSERT_EQ(scene().getName(), "BattleTestSceneView");
    }
    Node& ui() { return scene().need("BattleUI"); }
    // Returns the opacity of the visible colour layer on the map, or 0 if there is none. Hidden
    // layers are skipped because they may keep an opacity from an earlier skill.
    float darkness() {
        float opacity = 0;
        for (const auto& child : scene().need("map").getChildren()) {
            if (dynamic_cast<ColorLayer*>(child.get()) && child->isVisible()) opacity = child->getOpacity();
        }
        return opacity;
    }
};

}  // namespace

TEST_F(BattleSceneTest, SceneShowsHitPointsRoundsAndSkillsUntilFightEnds) {
    enter(duel());
    EXPECT_EQ(textOf(ui(), "role.name"), "刘玄德");
    EXPECT_EQ(textOf(ui(), "role.level"), "45");
    EXPECT_EQ(textOf(ui(), "role.speedNum"), "324");
    EXPECT_EQ(textOf(ui(), "role.hp"), "2000/2000");
    EXPECT_EQ(textOf(ui(), "role.heroNum"), "2");
    EXPECT_EQ(textOf(ui(), "boss.hp"), "2000/2000");  // includes the wall
    EXPECT_EQ(textOf(ui(), "boss.heroNum"), "1");
    wait(4.5f);
    EXPECT_EQ(textOf(ui(), "boss.hp"), "1500/2000");
    // 1500 of 2000 is 75 percent.
    EXPECT_EQ(ui().need<ProgressBar>("boss.hpbar").getPercent(), 75);
    EXPECT_EQ(textOf(ui(), "round.text"), "2");
    EXPECT_EQ(darkness(), 0);
    wait(1.5f);
    EXPECT_GT(darkness(), 200);  // the field is dark during a hero's skill
    EXPECT_TRUE(isShown(scene(), "SkillBanner"));
    wait(3.3f);
    EXPECT_EQ(darkness(), 0);
    EXPECT_EQ(scene().find("SkillBanner"), nullptr);
    EXPECT_EQ(outcome, "");
    wait(2);
    EXPECT_EQ(outcome, "victory");
    EXPECT_EQ(textOf(ui(), "boss.hp"), "1000/2000");  // the scene still shows the end of the fight
    EXPECT_FALSE(manager().isInBattle());
}

TEST_F(BattleSceneTest, FightLooksAsBefore) {
    const ScreenPictures pictures;
    enter(duel());
    wait(3);
    pictures.compare("fight");
}

TEST_F(BattleSceneTest, FieldStaysDarkDuringSkillOfHeroHealedBefore) {
    const std::string healed =
        "buff_id: 1007 effect_list { effect_id: 13104 target { target_owner_id: 1 "
        "target_card_type: 10001 effect_value: 100 effect_value_final: 1000 } }";
    enter(report(card(kGuanYu, 1), card(kCaoCao, 1),
                 "fight { round: 1 " + action(kFriends, kGuanYu, 1, healed) +
                     action(kFriends, kGuanYu, 1, "skill_id: 1001 " + hit(kFoes, kCaoCao, 500, 500)) + "}"));
    // Waits until the skill has darkened the field, for at most 600 frames. If it never gets dark,
    // the assertion in the next loop fails on its first pass.
    for (int i = 0; i < 600 && darkness() < 200; ++i) frame();
    // From here until the hit changes the hit points, no frame may be bright. The healing came
    // just before and has its own end, which must not switch off the darkness of the skill. The
    // check of the outcome ends the loop if the hit never comes.
    while (textOf(ui(), "boss.hp") == "1000/1000" && outcome.empty()) {
        frame();
        ASSERT_GT(darkness(), 200);
    }
    wait(3);
    EXPECT_EQ(darkness(), 0);
}

TEST_F(BattleSceneTest, ReasonForHigherDamageIsShownLeftOfNumber) {
    const std::string blow =
        "skill_id: 1 effect_list { effect_id: 2 target { target_owner_id: 2 "
        "target_card_type: 10051 effect_value: 500 effect_value_final: 500 } }";
    enter(report(card(kGuanYu, 1), card(kCaoCao, 1, "force_type: 3"),
                 "fight { round: 1 " + action(kFriends, kGuanYu, 1, blow) + "}"));
    int together = 0;
    for (int i = 0; i < 300; ++i) {
        frame();
        const Node *number = nullptr, *reason = nullptr;
        for (const auto& child : scene().need("effects").getChildren()) {
            const auto* sprite = dynamic_cast<const Sprite*>(child.get());
            // HpFigureChangeView is itself a Sprite, so the cast tells the number apart from the
            // other sprite, which shows the reason.
            if (sprite) (dynamic_cast<const HpFigureChangeView*>(sprite) ? number : reason) = sprite;
        }
        // The number changes its size during its animation. Positions are compared only in frames
        // where it has its normal size, since the distance of 70 refers to that.
        if (!number || !reason || number->getScale() != 1) continue;
        ++together;
        EXPECT_LT(reason->worldBox().getMaxX(), number->worldBox().getCenterXY().x - 70);  // to the left of the digits
    }
    // Without this the test would also pass if the two sprites were never visible together.
    EXPECT_GT(together, 5);
}

TEST_F(BattleSceneTest, SimultaneousShakesDoNotAddUp) {
    enter(duel());
    float max = 0;
    for (int i = 0; i < 40; ++i) {
        // Added up, these would reach 5 + 20 + 5 = 30. The strongest must win regardless of the
        // order, so a weak shake comes before and after it: more than 5 shows that the last one
        // didn't replace it, and at most 20 that nothing was added.
        player().shake(5, 5, 0.3f);
        player().shake(20, 20, 0.3f);
        player().shake(5, 5, 0.3f);
        frame();
        max = std::max(max, std::abs(scene().need("map").getShake().x));
    }
    EXPECT_GT(max, 5);
    EXPECT_LE(max, 20);
}

// Plays the recorded fights (data/fights) with all animations. If an animation didn't report its end, the fight would
// get stuck and the client would log an error.
TEST_F(BattleSceneTest, RecordedFightsEndInSceneWithResultOfServer) {
    for (const std::string& file : Files::list("fights")) {
        SCOPED_TRACE(file);
        msg::MSGReport fight;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(*Files::read(file), &fight));
        outcome.clear();
        enter(fight);
        tap(ui(), "acceleratebutton");
        const int length = static_cast<int>(fight.end_time() - fight.start_time());
        // Steps of a twentieth of a second, 20 for each second of the recorded fight. At double
        // speed the fight has to finish within its original length, and the limit ends the loop if
        // it gets stuck.
        for (int i = 0; i < 20 * length && outcome.empty(); ++i) Application::instance().frame(1 / 20.f, false);
        EXPECT_EQ(outcome, fight.state() == 1 ? "victory" : "defeat");
        // The hit points left on both sides must agree with the server as well, not just the
        // winner.
        EXPECT_EQ(left[0], fight.attack().force_num_result());
        EXPECT_EQ(left[1], fight.defence().force_num_result());
        // The tap above saved double speed for this player. If that stayed, the tap in the next
        // fight would switch back to normal speed.
        Files::saveRecord("accelerate", nlohmann::json::object());
    }
}

TEST_F(BattleSceneTest, FightEndsWhenSceneIsLeft) {
    enter(duel());
    switchScene("Home.MenuScene");
    frame();
    EXPECT_FALSE(manager().isInBattle());
    EXPECT_EQ(player().getTroops(1, false), nullptr);
    // Leaving the scene ends the fight without a result, so neither victory nor defeat may be
    // reported.
    EXPECT_EQ(outcome, "");
}

// Dialogs and tips above the battle keep their normal speed.
TEST_F(BattleSceneTest, DoubleSpeedDoesNotAffectDialogs) {
    enter(duel());
    tap(ui(), "acceleratebutton");
    EXPECT_EQ(textOf(ui(), "acceleratebutton.accelerate"), "x2");
    float fight = 0, dialogs = 0;
    // Equal timers on the map and on the interface measure how fast time runs for each. In one
    // second the map has to count about 2 and the interface about 1.
    for (const auto& [node, time] : {std::pair{&scene().need("map"), &fight}, {&ui(), &dialogs}}) {
        node->setTimer(0.1f, [time] { *time += 0.1f; }, "", Timer::kForever);
    }
    wait(1);
    EXPECT_NEAR(fight, 2, 0.15);
    EXPECT_NEAR(dialogs, 1, 0.15);
    // After 5.8 seconds the fight is over only because of the double speed; at normal speed it
    // takes more than nine.
    wait(4.8f);
    EXPECT_EQ(outcome, "victory");
}

TEST_F(BattleSceneTest, SpeedIsSavedPerKindOfFight) {
    // The speeds are stored under the player's id, so this player reads and writes the key 7 and
    // must leave the entry of player 8 alone.
    push<msg::msgs10200>("id: 7");
    struct Case {
        const char* saved;
        PlayMode mode;
        const char *speed, *after;  // speed when the scene opens, and the saved data after a tap on the button
    };
    using enum PlayMode;
    for (const Case& c : {
             Case{"{}", kStage, "x1", R"({"7":{"stage":2}})"},
             Case{R"({"7":{"stage":2},"8":{"stage":1}})", kStage, "x2", R"({"7":{"stage":1},"8":{"stage":1}})"},
             Case{R"({"7":{"stage":2}})", kArena, "x1", R"({"7":{"arena":2,"stage":2}})"},
             Case{R"({"8":{"stage":2}})", kStage, "x1", R"({"7":{"stage":2},"8":{"stage":2}})"},
             Case{R"({"7":2})", kWarSingle, "x2", R"({"7":{"warSingle":1}})"},  // format of an older client
             Case{R"({"7":{"stage":2}})", kReport, "x1", R"({"7":{"stage":2}})"},
             // The values in the following files are damaged.
             Case{R"({"7":{"stage":0}})", kStage, "x1", R"({"7":{"stage":2}})"},
             Case{R"({"7":0})", kStage, "x1", R"({"7":{"stage":2}})"},
             Case{R"({"7":{"stage":"2"}})", kStage, "x1", R"({"7":{"stage":2}})"},
             Case{R"({"7":{"stage":99}})", kStage, "x1", R"({"7":{"stage":2}})"},
         }) {
        SCOPED_TRACE(std::string(c.saved) + " in mode " + std::to_string(static_cast<int>(c.mode)));
        // Has to be written before the scene opens, because the scene sets its initial speed from
        // it.
        Files::saveRecord("accelerate", nlohmann::json::parse(c.saved));
        enter(duel(), c.mode);
        EXPECT_EQ(textOf(ui(), "acceleratebutton.accelerate"), c.speed);
        tap(ui(), "acceleratebutton");
        // The json object sorts its keys, so "arena" comes before "stage" although it was added
        // later, and the text can be compared directly.
        EXPECT_EQ(Files::loadRecord("accelerate").dump(), c.after);
    }
}

TEST_F(BattleSceneTest, ButtonsDependOnKindOfFight) {
    struct Case {
        PlayMode mode;
        bool speed, skip, quit, armies;
    };
    using enum PlayMode;
    std::set<float> speedButtons;
    for (const Case& c :
         {Case{kStage, true, true, false, false}, Case{kWorld, false, false, true, true},
          Case{kReport, true, true, false, false}, Case{kFamilyBoss, false, false, true, false},
          Case{kWarSingleMultiQueue, true, false, false, true}, Case{kRescu, false, true, false, false}}) {
        SCOPED_TRACE(static_cast<int>(c.mode));
        msg::MSGReport fight = duel();
        // The queue is shown only to a player who takes part, so the attacker gets the player's
        // own id.
        fight.mutable_attack()->set_id(GamePlayer::instance().getPlayerID());
        enter(fight, c.mode, {{.id = 32, .ownerId = 7, .isOur = true}});
        EXPECT_EQ(isShown(ui(), "acceleratebutton"), c.speed);
        // Collects the position from each mode that has the button. One value in the set means
        // that it doesn't move when its neighbours are hidden.
        if (c.speed) speedButtons.insert(ui().need("acceleratebutton").worldBox().x);
        EXPECT_EQ(isShown(ui(), "skip"), c.skip);
        EXPECT_EQ(isShown(ui(), "quitbutton"), c.quit);
        EXPECT_EQ(isShown(ui(), "teamMessage"), c.armies);
    }
    EXPECT_EQ(speedButtons.size(), 1u) << "the button must always be at the same place";
}

// If the server refuses the skip, the fight goes on.
TEST_F(BattleSceneTest, SkipButtonPausesFightAndSendsOneRequest) {
    enter(duel());
    tap(ui(), "skip");
    tap(ui(), "skip");
    EXPECT_EQ(skips, "1");
    wait(3);
    // The wait of 3 seconds would have included the first hit, so the unchanged total shows the
    // pause.
    EXPECT_EQ(textOf(ui(), "boss.hp"), "2000/2000");
    manager().resumeBattle();
    wait(3);
    EXPECT_EQ(textOf(ui(), "boss.hp"), "1500/2000");
    tap(ui(), "skip");
    EXPECT_EQ(skips, "11");
    manager().resumeBattle();
    wait(9);
    EXPECT_EQ(outcome, "victory");
    tap(ui(), "skip");
    EXPECT_EQ(skips, "11");  // the fight is already over
}

TEST_F(BattleSceneTest, PlayerCanQuitWhileWaitingForNextFight) {
    // The city is still being fought over, and the report below belongs to the same city. After
    // the end of the duel the scene therefore waits for another fight instead of closing.
    push<msg::msgs11100>("city_list { city_id: 12 fighting_state: 1 }");
    msg::MSGReport fight = duel();
    fight.set_city_id(12);
    enter(fight, PlayMode::kWorld);
    wait(14);
    ASSERT_NE(scene().getDialog<BattleLoadingView>(), nullptr);
    tap(ui(), "quitbutton");
    EXPECT_EQ(skips, "1");
}

TEST_F(BattleSceneTest, NextFightStartsInSameScene) {
    msg::MSGReport next = report(card(kZhangFei, 2) + "name: \"张翼德\" object_id: 32", card(kCaoCao, 4), "");
    // Has to equal the reportId in nextBattles below.
    next.set_id(6);
    const auto army = [](int64_t id) { return BattleArmy{.id = id, .ownerId = 1, .isOur = true, .name = "张翼德"}; };
    msg::MSGReport first = duel();
    first.mutable_attack()->set_object_id(31);
    switchScene<BattleLoadingScene>(
        {.report = std::make_shared<const msg::MSGReport>(first),
         .playMode = PlayMode::kWarfare,
         .isImmediate = false,
         .attackQueue = {army(31), army(32)},
         .nextBattles = {
             {.reportId = 6, .attackQueue = {army(32)}, .report = std::make_shared<const msg::MSGReport>(next)}}});
    wait(1);
    // This kind of fight opens at double speed without a tap, which the waiting times below rely
    // on.
    EXPECT_EQ(textOf(ui(), "acceleratebutton.accelerate"), "x2");
    // Army 31 is the one fighting, as its object_id says, so the first waiting army is 32.
    EXPECT_EQ(textOf(ui(), "teamMessage.ScrollView.scrollNode0.name"), "张翼德");
    wait(9);
    EXPECT_EQ(textOf(ui(), "role.name"), "张翼德");
    // The new report has one hero and no wall on either side, hence 1000 instead of the 2000
    // before.
    EXPECT_EQ(textOf(ui(), "role.hp"), "1000/1000");
    EXPECT_EQ(textOf(ui(), "boss.heroNum"), "1");
    // Army 32 is fighting now and has left the queue.
    EXPECT_EQ(ui().find("teamMessage.ScrollView.scrollNode0"), nullptr);
    wait(6);
    EXPECT_EQ(outcome, "victory");
}

TEST_F(BattleSceneTest, MarkOfEmperorsSkillDoesNotCoverDrum) {
    enter(duel());
    Application& app = Application::instance();
    // A tall, a 4:3 and a wide window, since the layout moves both widgets with the size.
    for (const auto& [width, height] : {std::pair{600, 800}, {960, 720}, {1280, 720}}) {
        app.resize(width, height);
        for (const std::string side : {"1", "2"})
            EXPECT_FALSE(ui().need("drum" + side).worldBox().isIntersectRect(ui().need("buff" + side).worldBox()))
                << width << " " << side;
    }
}

TEST_F(BattleSceneTest, QueueShowsWaitingArmiesOfPlayersSide) {
    push<msg::msgs10200>("id: 7");
    enter(duel(), PlayMode::kWorld);
    EXPECT_FALSE(isShown(ui(), "teamMessage"));  // the player is on neither side

    msg::MSGReport fight = duel();
    fight.mutable_defence()->set_id(7);
    fight.mutable_defence()->set_object_id(31);
    enter(fight, PlayMode::kWorld);
    const auto army = [](int64_t id, const char* name) {
        return BattleArmy{.id = id, .ownerId = 7, .isOur = true, .name = name, .totalHp = 48200};
    };
    EXPECT_FALSE(isShown(ui(), "teamMessage")) << "no army is waiting";
    // Army 31 is already in the fight and isn't listed, so three armies give two rows, starting
    // with 32.
    manager().addBattle({.reportId = 5, .defenceQueue = {army(31, "董卓"), army(32, "赵子龙"), army(33, "庞士元")}});
    EXPECT_TRUE(isShown(ui(), "teamMessage"));
    EXPECT_EQ(textOf(ui(), "teamMessage.ScrollView.scrollNode0.name"), "赵子龙");
    // The closed list lies beyond the left edge of the screen, so its x is negative until a tap on
    // the arrow slides it in.
    const auto isOut = [&] { return ui().need("teamMessage.ScrollView").worldBox().x >= 0; };
    EXPECT_FALSE(isOut());
    tapAt(ui().need("teamMessage.jiantou").worldBox().getCenterXY());
    wait(0.5f);
    EXPECT_TRUE(isOut());
    EXPECT_EQ(textOf(ui(), "teamMessage.ScrollView.scrollNode1.team"), "第2队");
    // A queue for the same report replaces the old one instead of being appended, and surplus rows
    // disappear.
    manager().addBattle({.reportId = 5, .defenceQueue = {army(33, "庞士元")}});
    EXPECT_EQ(textOf(ui(), "teamMessage.ScrollView.scrollNode0.name"), "庞士元");
    EXPECT_EQ(ui().find("teamMessage.ScrollView.scrollNode1"), nullptr);
    // Only the fighting army is left, so nobody is waiting and the whole panel is hidden.
    manager().addBattle({.reportId = 5, .defenceQueue = {army(31, "董卓")}});
    EXPECT_FALSE(isShown(ui(), "teamMessage"));
}

TEST_F(BattleSceneTest, KeysWorkOnlyInDebugMode) {
    for (const bool isDebug : {false, true}) {
        g_setting.isDebug = isDebug;
        enter(duel());
        dynamic_cast<ApplicationListener&>(scene()).onKeyDown("1");
        frame();
        // Either a dialog or a tip counts as a reaction to the key.
        EXPECT_EQ(scene().getTopDialog() != nullptr || !tips().empty(), isDebug);
    }
    // The setting is global and would otherwise stay on for the tests that follow.
    g_setting.isDebug = false;
}
