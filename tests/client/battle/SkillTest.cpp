/*
 * Plays short reports and compares the steps that the fixture writes into log, such as "1 attack"
 * or "101 -50". The number is the position of the troops, with 100 added for the enemy. The
 * helpers build reports as protobuf text from the inside out: reactions go into a target, targets
 * into an effect, effects into an action and actions into a round. A test passes the result to
 * start, advances the time with play and then reads the log and the attributes. Buffs have to be
 * added after start, because the troops don't exist earlier.
 */
#include "Skill/SkillCommon.h"

#include "Skill/AttrBuff.h"
#include "platform/Node.h"
#include "support/FightTest.h"

namespace {

// Infantry walks to its target and back, which adds the steps "forward" and "back" to the log.
// Archers and siege cars attack from where they stand.
constexpr int kInfantry = 1, kArcher = 3, kSiegeCar = 4;

class SkillTest : public FightTest {
protected:
    static std::string soldiers(int type) { return "force_type: " + std::to_string(type); }
    // Ends with a space, like the other helpers, so that the parts can simply be joined.
    static std::string effect(int id, const std::string& targets) {
        return "effect_list { effect_id: " + std::to_string(id) + " " + targets + " } ";
    }
    // `value` is the change that is displayed, and `final` is what the target has afterwards.
    // `more` ends up inside the braces of the target, which is where a reaction belongs.
    static std::string target(int owner, int hero, int value, int final, const std::string& more = {}) {
        return "target { target_owner_id: " + std::to_string(owner) + " target_card_type: " + std::to_string(hero) +
               " effect_value: " + std::to_string(value) + " effect_value_final: " + std::to_string(final) + " " +
               more + " } ";
    }
    // Returns a reaction to a hit, for example a counter-attack. It affects `hero`, and `source` has caused it. `left`
    // is the number of soldiers that `hero` has afterwards.
    static std::string reaction(int effectId, int owner, int hero, int sourceOwner, int source, int value, int left) {
        return "anti { effect_id: " + std::to_string(effectId) + " target_owner_id: " + std::to_string(owner) +
               " target_card_type: " + std::to_string(hero) + " source_owner_id: " + std::to_string(sourceOwner) +
               " source_card_type: " + std::to_string(source) + " effect_value: " + std::to_string(value) +
               " target_card_force_num: " + std::to_string(left) + " } ";
    }
    // All actions share one round and play in the order of the text.
    static std::string round(const std::string& actions) { return "fight { round: 1 " + actions + "} "; }

    void onBuffActiveEnded(AttrBuff& buff) override { say(buff.getTroops(), "buff over"); }
    Node* getEffectLayer() override { return layer.get(); }
    // Owned by the fixture, since getEffectLayer hands out a plain pointer. It belongs to no scene
    // until a test adds it.
    const std::shared_ptr<Node> layer = std::make_shared<Node>();
};

}  // namespace

TEST_F(SkillTest, StepsOfAttackDependOnTroopsAndSkill) {
    struct Case {
        const char* what;
        int soldiers, skill;
        const char* log;
    };
    // The same hit of 100 is used in each case and arrives as two hits of 50. Only the steps
    // around it change. A passive or unknown skill has no steps of its own, but its damage must
    // still be applied and the action must still end, or the rest of the report would never play.
    for (const Case& c : {
             Case{"an attack with walking", kInfantry, 1, "1 forward\n1 attack\n101 -50\n101 -50\n1 back\n1 home\n"},
             Case{"arrows", kArcher, 1, "1 attack\n101 -50\n101 -50\n1 home\n"},
             Case{"a hero's skill", kInfantry, 1001, "1 burst\n101 -50\n101 -50\n1 home\n"},
             Case{"a passive skill", kInfantry, 1000, "101 -50\n101 -50\n1 home\n"},
             Case{"an unknown skill", kInfantry, 424242, "101 -50\n101 -50\n1 home\n"},
         }) {
        SCOPED_TRACE(c.what);
        log.clear();
        start(report(card(kGuanYu, 1, soldiers(c.soldiers)), card(kCaoCao, 1, soldiers(kInfantry)),
                     round(action(kFriends, kGuanYu, 0,
                                  "skill_id: " + std::to_string(c.skill) + " " + hit(kFoes, kCaoCao, 100, 900)))));
        play(4);
        EXPECT_EQ(log, c.log);
        // Ends this fight, so that the next case starts with new troops.
        manager().clear();
    }
}

TEST_F(SkillTest, EffectStartsAfterPreviousEffect) {
    // The first effect kills one enemy and wounds the other. The second has no targets and must
    // not hold up the third, which names the dead enemy again without any visible result for him.
    start(report(
        card(kGuanYu, 1, soldiers(kArcher)), card(kCaoCao, 1) + card(kXiahouDun, 2),
        round(action(kFriends, kGuanYu, 0,
                     "skill_id: 1 " + effect(4, target(kFoes, kCaoCao, 1000, 0) + target(kFoes, kXiahouDun, 100, 900)) +
                         effect(11, "") +
                         effect(54, target(kFoes, kCaoCao, 1, 0) + target(kFoes, kXiahouDun, 200, 700))))));
    play(1.1);  // the animation of the first effect is half over
    EXPECT_EQ(log, "1 attack\n101 -500\n102 -50\n");
    play(3);
    // Skips the 8 characters of "102 -50" with its line break, to read only what came later. Enemy
    // 102 had 950 after the first half of the effect and ends at 700, so he is shown losing 250:
    // the outstanding 50 and the 200 of the third effect.
    EXPECT_EQ(log.substr(log.find("102 -50\n") + 8), "101 -500\n101 dead\n102 -250\n1 home\n101 removed\n");
    EXPECT_EQ(troops(kXiahouDun, true).getAttr(AttrType::kHp), 700);
}

TEST_F(SkillTest, OnlyNormalDamageIsSplitBetweenHits) {
    // This reaction belongs to the target himself and costs him nothing: he keeps his 300.
    const std::string isDodged = reaction(3, kFoes, kCaoCao, kFriends, kGuanYu, 0, 300);
    struct Case {
        const char* what;
        int effect, value, final;
        std::string more;
        const char* log;
    };
    // Each case starts with 300 hit points. Damage of 101 is split into 51 and 50, the odd point
    // going first. Damage of 500 is cut down to the 300 that are there, so twice 150 is shown. For
    // the maximum of soldiers, the value is 50 both times, and the sign depends on whether the
    // final number lies above or below 300.
    for (const Case& c : {
             Case{"damage", 4, 101, 199, "", "101 -51\n101 -50\n"},
             Case{"more damage than hit points", 4, 500, 0, "", "101 -150\n101 -150\n101 dead\n"},
             Case{"a critical hit", 2, 101, 199, "", "101 crit 101\n"},
             Case{"a critical hit that misses", 2, 101, 300, isDodged, "101 dodged\n"},
             Case{"healing", 7, 40, 320, "", "101 +40\n"},
             Case{"a higher maximum of soldiers", 12, 50, 350, "", "101 +50\n"},
             Case{"a lower maximum of soldiers", 12, 50, 250, "", "101 -50\n"},
             Case{"an immune target", 4, 0, 300, "effect_result: 4", "101 immune\n101 immune\n"},
         }) {
        SCOPED_TRACE(c.what);
        start(
            report(card(kGuanYu, 1, soldiers(kArcher)), card(kCaoCao, 1),
                   round(action(kFriends, kGuanYu, 0,
                                "skill_id: 1 " + effect(c.effect, target(kFoes, kCaoCao, c.value, c.final, c.more))))));
        // Brings the target from 1000 to 300. The log is cleared afterwards, so that it begins
        // with the attack.
        troops(kCaoCao, true).reduceAttr(AttrType::kHp, 700);
        log.clear();
        play(1.8);
        EXPECT_EQ(log.substr(0, 9), "1 attack\n");
        // The attacker can be home before or after the effect is over, depending on its animation.
        // His step is therefore cut out (7 characters), as is the attack at the beginning (9),
        // before the rest is compared.
        const size_t home = log.find("1 home\n");
        ASSERT_NE(home, std::string::npos);
        EXPECT_EQ(log.erase(home, 7).substr(9), c.log);
        // The hit points follow the final number of the report, not the sum of what was shown. The
        // healing displays 40, but leads from 300 to 320.
        EXPECT_EQ(troops(kCaoCao, true).getAttr(AttrType::kHp), c.final);
        manager().clear();
    }
}

// 曹操 finishes his counter-attack before he attacks again, whether his troops walk to the enemy or shoot.
TEST_F(SkillTest, CounterAttackPlaysOnceBeforeNextAction) {
    // The hit carries two reactions. The first is the counter-attack, which costs the attacker 30
    // and leaves him 970. The second goes from the attacker to himself and gives him the point of
    // anger that is checked below.
    const std::string strike =
        "skill_id: 1 " + effect(1, target(kFoes, kCaoCao, 100, 900,
                                          reaction(52, kFriends, kGuanYu, kFoes, kCaoCao, 30, 970) +
                                              reaction(19, kFriends, kGuanYu, kFriends, kGuanYu, 1, 0)));
    // The defender's own action follows at once. It takes 100 from the 970 that the counter-attack
    // has left, hence 870.
    const std::string actions = action(kFriends, kGuanYu, 0, strike) +
                                action(kFoes, kCaoCao, 0, "skill_id: 1 " + hit(kFriends, kGuanYu, 100, 870));
    // Here the defender is the one who walks. He has to be home from the counter-attack before he
    // sets out again.
    start(report(card(kGuanYu, 1, soldiers(kSiegeCar)), card(kCaoCao, 1, soldiers(kInfantry)), round(actions)));
    play(8);
    EXPECT_EQ(log,
              "1 attack\n101 -50\n101 -50\n1 home\n"
              "101 counter\n101 forward\n101 attack\n101 back\n1 -30\n101 home\n"
              "101 forward\n101 attack\n1 -50\n1 -50\n101 back\n101 home\n");
    EXPECT_EQ(troops(kGuanYu).getAttr(AttrType::kAngerValue), 1);
    manager().clear();

    log.clear();
    // The same actions with the troops exchanged: now the attacker walks, and the defender strikes
    // from his place.
    start(report(card(kGuanYu, 1, soldiers(kInfantry)), card(kCaoCao, 1, soldiers(kSiegeCar)), round(actions)));
    play(8);
    EXPECT_EQ(log,
              "1 forward\n1 attack\n101 -50\n101 -50\n1 back\n1 home\n"
              "101 attack\n101 home\n"
              "101 attack\n1 -30\n1 -50\n1 -50\n101 home\n");
}

TEST_F(SkillTest, LateCounterAttackPlaysIfHeroIsAlive) {
    // The animation of the hit lasts longer than the attack. When it ends, another hero is already acting.
    const std::string reactions = reaction(52, kFriends, kGuanYu, kFoes, kCaoCao, 30, 970);
    for (const bool isDeadByThen : {false, true}) {
        SCOPED_TRACE(isDeadByThen);
        log.clear();
        start(report(card(kGuanYu, 1, soldiers(kArcher)) + card(kZhangFei, 2, soldiers(kArcher)),
                     card(kCaoCao, 1, soldiers(kArcher)),
                     round(action(kFriends, kGuanYu, 0,
                                  "skill_id: 1 " + effect(2, target(kFoes, kCaoCao, 100, 900, reactions))) +
                           action(kFriends, kZhangFei, 0,
                                  "skill_id: 1 " + effect(54, target(kFoes, kCaoCao, 900, isDeadByThen ? 0 : 800))))));
        play(5);
        // If the second hero kills the defender in the meantime, the waiting counter-attack is
        // dropped and its 30 damage with it.
        EXPECT_EQ(troops(kGuanYu).getAttr(AttrType::kHp), isDeadByThen ? 1000 : 970);
        // First and last occurrence are the same, so there is no second counter-attack. That there
        // is one at all follows from the 970 above.
        EXPECT_EQ(log.find("101 attack"), isDeadByThen ? std::string::npos : log.rfind("101 attack"));
        // A counter-attack that is waiting or dropped must not keep the report from finishing.
        EXPECT_TRUE(player().isFinish());
        manager().clear();
    }
}

// The combo is an action of its own, with a buff_id instead of a skill_id. Its 100 damage arrives
// in one piece, while the normal attack after it is split. Infantry goes home in between and walks
// twice.
TEST_F(SkillTest, ComboPlaysAsSeparateAttack) {
    for (const int type : {kInfantry, kArcher}) {
        SCOPED_TRACE(type);
        log.clear();
        start(report(
            card(kGuanYu, 1, soldiers(type)), card(kCaoCao, 1),
            round(action(kFriends, kGuanYu, 0, "buff_id: 1001 " + effect(90003, target(kFoes, kCaoCao, 100, 900))) +
                  action(kFriends, kGuanYu, 0, "skill_id: 1 " + hit(kFoes, kCaoCao, 100, 800)))));
        // The action refers to buff 1001, so the hero gets that buff before anything is played.
        troops(kGuanYu).generateBuff({.effectValue = 1001});
        play(6);
        EXPECT_EQ(log, type == kArcher ? "1 combo\n1 attack\n101 -100\n1 home\n1 attack\n101 -50\n101 -50\n1 home\n"
                                       : "1 forward\n1 combo\n1 attack\n101 -100\n1 back\n1 home\n"
                                         "1 forward\n1 attack\n101 -50\n101 -50\n1 back\n1 home\n");
        manager().clear();
    }
}

TEST_F(SkillTest, BuffHitsAllTargetsAtOnceAndReportsItsEnd) {
    // Three actions of the same buff. The first hurts two heroes and has a second effect that
    // fails, the next one removes the sign of the buff, and the last one plays when the sign is
    // already gone.
    start(report(
        card(kGuanYu, 1), card(kCaoCao, 1) + card(kXiahouDun, 2),
        round(action(kFoes, kCaoCao, 0,
                     "buff_id: 1006 " +
                         effect(90015, target(kFoes, kCaoCao, 10, 990) + target(kFoes, kXiahouDun, 20, 980)) +
                         "effect_list { effect_id: 90015 effect_result: 4 " + target(kFoes, kCaoCao, 1, 1) + "}") +
              action(kFoes, kCaoCao, 0, "buff_id: 1006 action_result: 5") +
              // A treasure can have the effect of a buff without adding the buff.
              action(kFoes, kCaoCao, 0, "buff_id: 1006 " + effect(90015, target(kFoes, kCaoCao, 1, 989))))));
    troops(kCaoCao, true).generateBuff({.effectValue = 1006});
    // A hundredth of a second is enough for all three actions, because actions of a buff don't
    // wait for each other. The ends of the buffs come later and are compared separately.
    player().update(0.01);
    EXPECT_EQ(log, "101 immune\n101 -10\n102 -20\n101 buff sign removed\n101 -1\n");
    log.clear();
    play(1);
    EXPECT_EQ(log, "101 buff over\n101 buff over\n");
}

TEST_F(SkillTest, RevivedHeroIsNotKilledAgainBySameHit) {
    // The blow of 1000 has the final number 0, and the revival comes after it with 300. What is
    // left of the blow must not bring the hero back to 0.
    start(report(card(kGuanYu, 1, soldiers(kArcher)), card(kCaoCao, 1),
                 round(action(kFriends, kGuanYu, 0, "skill_id: 1 " + effect(4, target(kFoes, kCaoCao, 1000, 0))) +
                       action(kFoes, kCaoCao, 0, "buff_id: 1002 " + effect(90004, target(kFoes, kCaoCao, 300, 300))))));
    troops(kCaoCao, true).generateBuff({.effectValue = 1002});
    play(5);
    EXPECT_EQ(troops(kCaoCao, true).getAttr(AttrType::kHp), 300);
    // Checked in addition to the hit points, because a hero could have soldiers again and still be
    // treated as dead.
    EXPECT_TRUE(troops(kCaoCao, true).isAlive());
    EXPECT_NE(log.find("101 revived"), std::string::npos);
}

TEST_F(SkillTest, WallSkipsEffectsThatFail) {
    // The wall has position 7 and appears as 107. Its first effect fails, so that target is only
    // shown as immune and the 100 damage isn't applied, but the second effect must still play. The
    // second action has no effects at all and just ends.
    start(report(card(kGuanYu, 1) + card(kZhangFei, 2), card(kCaoCao, 1) + card(1000, 7, ""),
                 round(action(kFoes, 1000, 0,
                              "skill_id: 1000 effect_list { effect_id: 1 effect_result: 4 " +
                                  target(kFriends, kGuanYu, 100, 900) + "} " +
                                  effect(1, target(kFriends, kZhangFei, 100, 900))) +
                       action(kFoes, 1000, 0, "skill_id: 1000"))));
    play(3);
    EXPECT_EQ(log, "107 attack\n107 immune\n2 -50\n2 -50\n107 home\n107 home\n");
}

TEST_F(SkillTest, BeastIsVisibleOnlyDuringItsSkill) {
    start(report(card(kGuanYu, 1), card(kCaoCao, 1) + card(100004, 8, "fight_card_type: 1"),
                 round(action(kFoes, 100004, 0, "skill_id: 1002 " + effect(73, target(kFriends, kGuanYu, 100, 900))))));
    // The fixture's layer isn't part of the scene by itself, and the beast is put into this layer.
    scene().addChild(layer);
    play(1.1);
    // After 1.1 seconds, the beast is visible but hasn't done any damage yet, so the log is still
    // empty.
    EXPECT_EQ(layer->getChildren().size(), 1u);
    EXPECT_EQ(log, "");
    play(1);
    wait(0.5f);  // the beast fades out
    EXPECT_EQ(layer->getChildren().size(), 0u);
    EXPECT_EQ(log, "1 -50\n1 -50\n108 home\n");
}

TEST_F(SkillTest, LastEnemyIsRemovedBeforeFightEnds) {
    start(report(card(kGuanYu, 1, soldiers(kArcher)), card(kCaoCao, 1),
                 round(action(kFriends, kGuanYu, 9, "skill_id: 1 " + effect(4, target(kFoes, kCaoCao, 1000, 0))))));
    // Long enough for the blow, the death, the removal of the body and the result. The result must
    // not cut off the removal.
    play(15);
    EXPECT_EQ(outcome, "victory");
    EXPECT_NE(log.find("101 removed"), std::string::npos);
}
