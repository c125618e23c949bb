/*
 * Checks how fights follow one another without leaving the battle scene. Each test starts a first
 * fight, offers the manager further ones as queued battles or server pushes, and then lets time
 * pass with play, wait and frame. A queued battle that carries its report can load directly, while
 * one with only an id has to be fetched with request 10302, which the tests reply to through
 * answer. The ids in loaded show which follow-up fights began, and outcome stays empty until the
 * whole series has a result. The last two tests look at the army queues instead of the timing.
 */
#include "Battle/BattleLoadingScene.h"
#include "Battle/BattleLoadingView.h"
#include "proto/Fight.pb.h"
#include "proto/Map.pb.h"
#include "support/FightTest.h"

namespace {

class SeveralFightsTest : public FightTest {
protected:
    // Returns a report with this id, result and defender.
    msg::MSGReport fight(int64_t id, int state, int defender) {
        // The defender stands at position 2, so the log calls him 102: enemies are logged as their
        // position plus 100.
        msg::MSGReport made = report(card(kGuanYu, 1), card(defender, 2), "");
        made.set_id(id);
        made.set_state(state);
        return made;
    }
    // With an error code, the report stays unset in the reply, so the battle gets nothing that it
    // could play.
    void answer(int code, const msg::MSGReport& report) {
        msg::msgs10302 reply;
        reply.set_err_code(code);
        if (code == 0) *reply.mutable_report() = report;
        link().arrive(10302, reply.SerializeAsString());
    }
    // Adds a space after each id, so that comparing with "6 " proves both that fight 6 was loaded
    // and that no other fight was.
    void onLoadBattleFinish(int64_t id) override { loaded += std::to_string(id) + " "; }
    std::string loaded;
};

}  // namespace

TEST_F(SeveralFightsTest, FightsPlayInOrderAndLastOneDecidesResult) {
    // Fight 6 brings its report along and needs no request. Fight 7 has only an id, so its report
    // must be requested when its turn comes.
    manager().addBattleForWarfare(
        {.reportId = 6, .report = std::make_shared<const msg::MSGReport>(fight(6, 2, kXiahouDun))});
    manager().addBattleForWarfare({.reportId = 7});
    start(fight(5, 1, kCaoCao), true, PlayMode::kWarfare);
    play(11);
    wait(1.9f);
    // The first fight is won (state 1), but its victory must not be reported while other fights
    // are waiting. The pause ends between 1.9 and 2.2 seconds after play.
    EXPECT_EQ(outcome, "");
    EXPECT_EQ(loaded, "");  // there is a pause between two fights
    wait(0.3f);
    EXPECT_EQ(loaded, "6 ");
    // 曹操 survived the first fight, but isn't in the next report.
    EXPECT_EQ(player().getTroopsByHeroId(true, kCaoCao), nullptr);
    // Only the new defender counts, with his full 1000. Troops left over from the first fight
    // would raise the sum.
    EXPECT_EQ(player().getTroopsLeftHp(true), 1000);
    EXPECT_NE(log.find("102 removed"), std::string::npos);

    play(11);
    frame();
    EXPECT_SENT("msgc10302", "report_id: 7");
    answer(0, fight(99, 1, kCaoCao));  // a report that the battle hasn't requested
    wait(3);
    EXPECT_EQ(loaded, "6 ");
    // The error drops fight 7 and ends the series. Fight 6 had state 2, so the outcome is a defeat
    // although fight 5 was won.
    answer(3, {});
    wait(3);
    EXPECT_EQ(outcome, "defeat");  // the result of the last fight that could be loaded
}

TEST_F(SeveralFightsTest, EnemyOfRoomKeepsHisInitialTroopsForAllFights) {
    // Sets how many soldiers the defender has before and after the fight.
    const auto withMen = [this](int64_t id, int64_t before, int64_t after) {
        msg::MSGReport made = fight(id, 2, kCaoCao);
        made.mutable_defence()->set_force_num_init(before);
        made.mutable_defence()->set_force_num_result(after);
        return made;
    };
    manager().addBattleForWarfare(
        {.reportId = 6, .report = std::make_shared<const msg::MSGReport>(withMen(6, 600, 480))});
    start(withMen(5, 1000, 600), true, PlayMode::kWarfare);
    play(11);
    wait(2.2f);
    ASSERT_EQ(loaded, "6 ");
    // The initial number stays at the 1000 of the first fight and isn't replaced by the 600 with
    // which the second one begins. The remaining number comes from the newest report.
    EXPECT_EQ(manager().getDefenderInfo().initHp, 1000);
    EXPECT_EQ(manager().getDefenderInfo().leftHp, 480);
}

TEST_F(SeveralFightsTest, SceneWaitsForNextFightOfCityUntilPlayerQuits) {
    push<msg::msgs11100>("city_list { city_id: 12 fighting_state: 1 }");
    msg::MSGReport first = fight(5, 1, kCaoCao);
    first.set_city_id(12);
    // The first pass ends the wait by news from the server, the second by the player. The order
    // matters, because the first pass has to restore the state of the city for the second.
    for (const bool quits : {false, true}) {
        SCOPED_TRACE(quits);
        outcome.clear();
        start(first, false, PlayMode::kWorld);
        play(11);
        wait(5);
        EXPECT_EQ(outcome, "");
        EXPECT_NE(scene().getDialog<BattleLoadingView>(), nullptr);
        if (quits) {
            manager().exitBattle(true);
            EXPECT_EQ(skips, "1");
            manager().clear();  // in the game, this happens when the battle scene is left
        } else {
            // Neither of these two battles may end the wait or lead to a request. The check at the
            // end of the test covers the requests.
            manager().addBattle({.cityId = 11, .reportId = 8});  // another city
            manager().addBattle({.cityId = 12});                 // a fight without a report
            wait(3);
            // Without fighting_state, the city counts as peaceful. No further fight can come, so
            // the result of the first one is shown.
            push<msg::msgs11118>("city { city_id: 12 }");
            frame();
            EXPECT_EQ(outcome, "victory");
            // City 12 is fighting again, otherwise the scene would have no reason to wait in the
            // second pass.
            push<msg::msgs11118>("city { city_id: 12 fighting_state: 1 }");
        }
        wait(1);
        EXPECT_EQ(scene().getDialog<BattleLoadingView>(), nullptr);
    }
    EXPECT_NOTHING_SENT();
}

// The server announces the second fight before the first one is shown, and doesn't announce it again.
TEST_F(SeveralFightsTest, FightThatBeganWhileLoadingIsPlayedNext) {
    push<msg::msgs11100>("city_list { city_id: 12 fighting_state: 1 report_id: 5 }");
    push<msg::msgs11118>("city { city_id: 12 fighting_state: 1 report_id: 6 }");
    msg::MSGReport first = fight(5, 1, kCaoCao);
    first.set_city_id(12);
    start(first, false, PlayMode::kWorld);
    play(11);
    wait(0.5f);
    // The manager has to remember report 6 from the push that came before the start, because
    // nothing mentions it afterwards.
    EXPECT_SENT("msgc10302", "report_id: 6");
    answer(0, fight(6, 2, kXiahouDun));
    wait(3);
    EXPECT_EQ(loaded, "6 ");
}

TEST_F(SeveralFightsTest, QueueOmitsArmyThatFightsNow) {
    msg::MSGReport first = fight(5, 1, kCaoCao);
    first.set_city_id(12);
    first.mutable_attack()->set_object_id(31);
    start(first, false, PlayMode::kWorld);
    // Army 31 is the attacker of the current report and 32 has the owner 0. Both are left out, so
    // only 33 remains.
    manager().setAttackQueue({{.id = 31, .ownerId = 1}, {.id = 32, .ownerId = 0}, {.id = 33, .ownerId = 4}});
    ASSERT_EQ(manager().getAttackQueue().size(), 1u);
    EXPECT_EQ(manager().getAttackQueue().front().id, 33);
    // Report 5 is the fight that is already on the screen. Adding it again brings a new queue,
    // which replaces the old one.
    manager().addBattle({.cityId = 12, .reportId = 5, .attackQueue = {{.id = 34}}});
    EXPECT_EQ(manager().getAttackQueue().front().id, 34);
}

// Lord 14 has no fight of his own, so he is at the end of the queue.
TEST_F(SeveralFightsTest, ReplyWithSeveralReportsBecomesQueueOfFights) {
    // A stand-alone type is enough for argsOf, as long as it has these two accessors.
    struct {
        google::protobuf::RepeatedPtrField<msg::MSGReport> reports;
        google::protobuf::RepeatedPtrField<msg::msgfightplayer> players;
        const auto& report_list() const { return reports; }
        const auto& fight_player() const { return players; }
    } reply;
    for (const int id : {11, 12, 13, 14}) {
        reply.players.Add()->set_id(id);
        if (id == 14) continue;
        *reply.reports.Add() = fight(id, 1, kCaoCao);
        // The id of the attacker equals the id of the lord, which connects a report with its entry
        // in the list of players.
        reply.reports.rbegin()->mutable_attack()->set_id(id);
    }
    const auto args = BattleLoadingScene::argsOf(reply, PlayMode::kWarfare);
    const auto idsOf = [](const BattleQueue& queue) {
        std::vector<int64_t> ids;
        for (const BattleArmy& army : queue) ids.push_back(army.id);
        return ids;
    };
    EXPECT_EQ(args.report->id(), 11);
    EXPECT_EQ(idsOf(args.attackQueue), (std::vector<int64_t>{11, 12, 13, 14}));
    // The first of the three reports is the fight to start with, so two are left. Each later fight
    // has a queue without the lords who fought before it: 12 to 14 for the second, 13 and 14 for
    // the third.
    ASSERT_EQ(args.nextBattles.size(), 2u);
    EXPECT_EQ(idsOf(args.nextBattles[0].attackQueue), (std::vector<int64_t>{12, 13, 14}));
    EXPECT_EQ(idsOf(args.nextBattles[1].attackQueue), (std::vector<int64_t>{13, 14}));
    EXPECT_EQ(idsOf(args.nextBattles[1].defenceQueue), std::vector<int64_t>{2});
}
