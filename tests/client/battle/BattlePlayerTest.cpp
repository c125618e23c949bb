/*
 * Runs fights without the battle scene and checks the rules by which the player of a report moves
 * from action to action. Each test builds a report from cards and actions, starts it and lets time
 * pass with play(); the hit points, the states of the troops, the log and the outcome then show
 * what happened. Some tests drive a single BattlePerformer directly to cover death, revival, late
 * hits and lost callbacks. Others go through the manager, which loads reports and handles requests
 * to skip.
 */
#include "Player/GamePlayer.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"
#include "support/FightTest.h"

TEST_F(FightTest, ActionsStartAtTheirTimeAndOneAfterAnother) {
    start(report(card(kGuanYu, 1) + card(kZhangFei, 2), card(kCaoCao, 1),
                 "fight { round: 1 " + action(kFriends, kGuanYu, 1, "skill_id: 1 " + hit(kFoes, kCaoCao, 100, 900)) +
                     action(kFriends, kZhangFei, 1, "skill_id: 1 " + hit(kFoes, kCaoCao, 100, 800)) + "} " +
                     // Round 2 is missing, and 夏侯惇 isn't in the fight.
                     "fight { round: 3 " + action(kFoes, kXiahouDun, 2, "skill_id: 1") +
                     action(kFoes, kCaoCao, 2, "skill_id: 1 " + hit(kFriends, kGuanYu, 300, 700)) + "}"));
    // The first action is due at 1 second: 0.9 stops just before it, and the next 0.2 go just past
    // it.
    play(0.9);
    EXPECT_EQ(troops(kCaoCao, true).getAttr(AttrType::kHp), 1000);
    EXPECT_EQ(troops(kGuanYu).getState(), TroopsState::kFree);
    play(0.2);
    EXPECT_NE(troops(kGuanYu).getState(), TroopsState::kFree);
    // Both actions have time 1, but the second hero has to wait until the first one's action is
    // over.
    EXPECT_EQ(troops(kZhangFei).getState(), TroopsState::kFree);
    play(8.5);
    EXPECT_EQ(troops(kCaoCao, true).getAttr(AttrType::kHp), 800);
    EXPECT_EQ(troops(kGuanYu).getAttr(AttrType::kHp), 700);
    // The index has moved past the last round in the report, number 3. The gap at round 2 and the
    // action of the absent hero didn't stop it.
    EXPECT_EQ(player().getRoundIndex(), 4);
    // 700 left for the wounded hero plus the untouched 1000 of the other.
    EXPECT_EQ(player().getTroopsLeftHp(false), 1700);
    EXPECT_EQ(outcome, "");
    play(1);
    EXPECT_EQ(outcome, "victory");
    EXPECT_EQ(player().getTroops(1, false), nullptr);  // the BattlePlayer has removed all troops
}

TEST_F(FightTest, FightEndsNormallyDespiteInvalidRoundNumber) {
    // The largest 32-bit number and both limits of 64 bits, where adding one or narrowing the type
    // would give a wrong round.
    for (const char* round : {"2147483647", "9223372036854775807", "-9223372036854775808"}) {
        outcome.clear();
        start(report(card(kGuanYu, 1), card(kCaoCao, 1),
                     "fight { round: " + std::string(round) + " " +
                         action(kFriends, kGuanYu, 1, "skill_id: 1 " + hit(kFoes, kCaoCao, 100, 900)) + "}"));
        play(20);
        EXPECT_EQ(outcome, "victory");
    }
}

TEST_F(FightTest, DrumsDelayFirstAction) {
    start(
        report(card(kGuanYu, 1), card(kCaoCao, 1) + "drum_data { level: 3 }",
               "fight { round: 1 " + action(kFriends, kGuanYu, 0, "skill_id: 1 " + hit(kFoes, kCaoCao, 1, 999)) + "}"),
        false);
    // The action has time 0, yet the hit lands only between 1.9 and 2.1 seconds, because the drums
    // come first.
    play(1.9);
    EXPECT_EQ(troops(kCaoCao, true).getAttr(AttrType::kHp), 1000);
    play(0.2);
    EXPECT_EQ(troops(kCaoCao, true).getAttr(AttrType::kHp), 999);
}

TEST_F(FightTest, FightInProgressStartsAtCurrentAction) {
    struct Case {
        int late;             // seconds from the beginning of the fight to the player's entry; can be negative
        int hp, soon, after;  // hit points on entry, a moment later, and four seconds later
    };
    // The actions are at the preparation, at 2 and at 6 seconds. Someone who enters after 3
    // seconds finds the first two already applied (800), and the third starts at once instead of
    // at its own time. Someone who is 30 seconds early sees the preparation first and the action
    // of second 2 within the next four seconds.
    for (const Case& c : {Case{-30, 1000, 900, 800}, Case{3, 800, 700, 700}, Case{30, 700, 700, 700}}) {
        SCOPED_TRACE(c.late);
        begin = GamePlayer::instance().getServerTime() - c.late;
        start(report(card(kGuanYu, 1), card(kCaoCao, 1),
                     "prepare { " + action(kFriends, kGuanYu, 0, "skill_id: 1 " + hit(kFoes, kCaoCao, 100, 900)) +
                         "} fight { round: 1 " +
                         action(kFriends, kGuanYu, 2, "skill_id: 1 " + hit(kFoes, kCaoCao, 100, 800)) +
                         action(kFriends, kGuanYu, 6, "skill_id: 1 " + hit(kFoes, kCaoCao, 100, 700)) + "}"),
              false, PlayMode::kArena, true);
        const auto hp = [this] { return troops(kCaoCao, true).getAttr(AttrType::kHp); };
        EXPECT_EQ(hp(), c.hp);
        player().update(0.01);
        if (c.late == 30) {
            EXPECT_EQ(outcome, "victory");  // all actions were already over
            continue;
        }
        EXPECT_EQ(hp(), c.soon);
        play(3.9);
        EXPECT_EQ(hp(), c.after);
        // Removes this fight, so that the next case loads its report into an empty manager.
        manager().clear();
    }
}

TEST_F(FightTest, DeadTroopsIgnoreFurtherActions) {
    start(report(card(kGuanYu, 1), card(kCaoCao, 1), ""));
    BattlePerformer& dying = troops(kGuanYu);
    int steps = 0;
    dying.setState(TroopsState::kAttack);
    dying.forward({}, [&] { ++steps; });
    dying.reduceAttr(AttrType::kHp, 1000, FinalValue{0, 1});
    EXPECT_EQ(steps, 1);  // the death ends the walk at once
    // A dead performer still has to call back, since the caller waits for the end of each step. It
    // does so immediately and without moving, so the log gets no line for these calls.
    dying.attack({}, true, [&] { ++steps; });
    dying.back(true, [&] { ++steps; });
    dying.reduceAttr(AttrType::kHp, 0, FinalValue{0, 1});
    EXPECT_EQ(steps, 3);
    play(3);
    // The walk was cut short by the death, and its callback must not run a second time when its
    // normal duration is over.
    EXPECT_EQ(steps, 3);
    EXPECT_EQ(log, "1 forward\n1 -1000\n1 dead\n1 home\n1 removed\n");
    EXPECT_FALSE(dying.isAlive());
    EXPECT_EQ(player().getTroopsCount(false), 0);
}

TEST_F(FightTest, HeroRevivedWhileDyingIsNotRemoved) {
    start(report(card(kGuanYu, 1), card(kCaoCao, 1), ""));
    BattlePerformer& fallen = troops(kGuanYu);
    fallen.dead();
    play(1);
    player().troopsResurgence(fallen);
    fallen.addAttr(AttrType::kHp, 300, FinalValue{300, 1});
    EXPECT_EQ(player().getTroopsLeftHp(false), 300);
    // Two seconds have passed since the death. The second death below shows that removal takes at
    // most 1.6 seconds, so the first one would have happened by now if the revival hadn't
    // cancelled it.
    play(1);
    EXPECT_EQ(log.find("removed"), std::string::npos);
    fallen.dead();
    play(1.6);
    EXPECT_NE(log.find("removed"), std::string::npos);
}

TEST_F(FightTest, OlderHitPointsDoNotReplaceNewerOnes) {
    start(report(card(kGuanYu, 1), card(kCaoCao, 1), ""));
    BattlePerformer& struck = troops(kGuanYu);
    // FinalValue holds the resulting value and its order. The result wins over the amount: 1000
    // becomes 700, and the log shows -300 instead of -100.
    struck.reduceAttr(AttrType::kHp, 100, FinalValue{700, 3});
    struck.reduceAttr(AttrType::kHp, 200, FinalValue{800, 2});  // arrives late, because its animation was longer
    // Order 1 is older than 3, so the hit points stay at 700, but the healing is still shown as
    // +50. The late damage above leaves no trace in the log.
    struck.addAttr(AttrType::kHp, 50, FinalValue{1000, 1});
    EXPECT_EQ(struck.getAttr(AttrType::kHp), 700);
    // Order 1 is accepted here although the hit points are already at order 3: they don't hold
    // back other attributes.
    struck.reduceAttr(AttrType::kAngerValue, 1, FinalValue{2, 1});
    EXPECT_EQ(struck.getAttr(AttrType::kAngerValue), 2);
    EXPECT_EQ(log, "1 -300\n1 +50\n");
}

TEST_F(FightTest, FightContinuesWhenActionNeverReportsItsEnd) {
    auto& errors = expectErrors();
    start(report(card(kGuanYu, 1), card(kCaoCao, 1), ""));
    BattlePerformer& stuck = troops(kGuanYu);
    // First the end of a step gets lost, then the end of the whole skill.
    stuck.forward({}, [&stuck] { stuck.setState(TroopsState::kAttack); });
    for (const size_t reported : {1, 2}) {
        // Without its timers the performer can't report that it is done. Only the time limit is
        // left, which expires between 19 and 20.5 seconds, logs one error and lets the fight go
        // on. In the first pass this runs the callback of the walk, which sets the attack state,
        // and the second pass then waits for the limit of the skill.
        clock.removeAllTimer();
        play(19);
        EXPECT_EQ(errors.size(), reported - 1);
        play(1.5);
        EXPECT_EQ(errors.size(), reported);
    }
    play(1);  // the troops return to their place
    EXPECT_EQ(stuck.getState(), TroopsState::kFree);
    play(1);
    EXPECT_EQ(outcome, "victory");
}

TEST_F(FightTest, SkipIsRequestedOnceAndFightContinuesWhenRefused) {
    start(
        report(card(kGuanYu, 1), card(kCaoCao, 1),
               "fight { round: 1 " + action(kFriends, kGuanYu, 1, "skill_id: 1 " + hit(kFoes, kCaoCao, 1, 999)) + "}"));
    manager().exitBattle(true);
    manager().exitBattle(true);
    EXPECT_EQ(skips, "1");
    // The fight stands still while the request is open; otherwise the hit at 1 second would have
    // landed long ago. resumeBattle() continues it and allows a new request.
    play(20);
    EXPECT_EQ(outcome, "");
    EXPECT_EQ(troops(kCaoCao, true).getAttr(AttrType::kHp), 1000);
    manager().resumeBattle();
    play(5);
    EXPECT_EQ(troops(kCaoCao, true).getAttr(AttrType::kHp), 999);
    manager().exitBattle(true);
    EXPECT_EQ(skips, "11");
    manager().resumeBattle();
    play(20);
    EXPECT_EQ(outcome, "victory");
    manager().exitBattle(true);  // the fight is already over
    EXPECT_EQ(skips, "11");
}

TEST_F(FightTest, TroopsGetPositionAndAttributesFromReport) {
    msg::MSGReport fight = report(card(kGuanYu, 6, "force_type: 4 force_type_level: 3"),
                                  card(kCaoCao, 4, "quality: 7 init_anger: 2") + card(1000, 7) +
                                      card(100004, 8, "fight_card_type: 1") + card(kXiahouDun, 0),
                                  "");
    BattleDataManager::Attributes attributes;
    msg::msgreportcard& record = *attributes.Add();
    // Matches the defending card at position 4. Its maximum is replaced by 5000, while the current
    // hit points stay at the 1000 of the report.
    record.set_pos(4);
    for (const auto& [id, value] : {std::pair(AttrType::kMaxHp, 5000), {AttrType::kPower, 300}}) {
        record.add_index_list(id);
        record.add_value_list(value);
    }
    record.add_index_list(AttrType::kDodge);  // this attribute has no value
    manager().loadReport(fight, {}, attributes);
    manager().prepareBattle(false, PlayMode::kStage);

    const BattlePerformer &attacker = troops(kGuanYu), &defender = troops(kCaoCao, true), &wall = troops(1000, true);
    EXPECT_EQ(std::tuple(attacker.getId(), attacker.getX(), attacker.getY()), std::tuple(6, -2, 3));
    // Type 4 and level 3 from the card select the row 4003.
    EXPECT_EQ(attacker.getSoilderConfig()->id, 4003);
    EXPECT_EQ(attacker.getHeroQuality(), Quality::kGreen);
    // Defenders get 100 added to their position, so that position 4 becomes 104 and can't collide
    // with an attacker's id.
    EXPECT_EQ(std::tuple(defender.getId(), defender.getX(), defender.getY()), std::tuple(104, 2, 1));
    EXPECT_EQ(defender.getAttr(AttrType::kMaxHp), 5000);
    EXPECT_EQ(defender.getAttr(AttrType::kHp), 1000);
    EXPECT_EQ(defender.getAttr(AttrType::kAngerValue), 2);
    EXPECT_EQ(std::tuple(wall.getId(), wall.getX(), wall.getY(), wall.getSoilderId()), std::tuple(107, 1, 7, 0));
    EXPECT_TRUE(troops(100004, true).isMonster());
    EXPECT_EQ(player().getTroopsByHeroId(true, kXiahouDun), nullptr);  // a position that doesn't exist
    // The wall's soldiers count, but the wall isn't counted as a hero. The beast doesn't count at all.
    EXPECT_EQ(player().getTroopsLeftHp(true), 2000);
    EXPECT_EQ(player().getTroopsCount(true), 1);
}
