/*
 * Plays movements, attacks, hits and deaths in a real battle scene and checks what is drawn and
 * when callbacks run. A test sets up both sides with enter(), starts an action through view() or
 * the troop itself, lets time pass with wait(), and then compares positions, soldiers' actions or
 * the children of the effect layer. Callbacks made by note() append to said, so one string shows
 * which of them ran and in which order. The waits lie close to the expected moments, so changed
 * speeds or action times can break these tests.
 */
#include "Battle/BattleSceneView.h"
#include "Battle/HpFigureChangeView.h"
#include "Battle/TroopsPlace.h"
#include "Battle/TroopsView.h"
#include "Obj/ArrowNode.h"
#include "platform/Widgets.h"
#include "support/FightTest.h"
#include "support/OwnFiles.h"

namespace {

// The movements and attacks of troops in the battle scene, and the callbacks at their end.
class TroopsViewTest : public FightTest {
protected:
    // Loops call this once per case. It leaves said as it is, so a loop that compares said must
    // clear it first.
    void enter(const std::string& attackers, const std::string& defenders) {
        // Leaves the previous battle scene first, because closing a battle scene ends the current fight.
        switchScene([] { return std::shared_ptr<Node>(create<Scene>()); });
        // The old scene has to be gone before start(), or its closing would end the new fight.
        frame();
        start(report(attackers, defenders, ""), false);
        switchScene<BattleSceneView>();
        frame();
    }
    // The id combines side and position: 1 is the player's troop at position 1, and 107 gives 107
    // % 100 = 7 on the enemy side. The troop must exist, because its pointer is used unchecked.
    TroopsView& view(int id) { return dynamic_cast<TroopsView&>(player().getTroops(id % 100, id > 100)->getView()); }
    TroopsDisplay::Done note(const std::string& what) {
        return [this, what] { said += what + " "; };
    }
    size_t countArrows() {
        return static_cast<size_t>(
            std::ranges::count_if(player().getEffectLayer()->getChildren(),
                                  [](const auto& node) { return dynamic_cast<ArrowNode*>(node.get()); }));
    }
    // Returns how many soldiers play this action.
    long countSoldiers(int id, const char* action) {
        // The soldiers are the children of the view's second child, so another order of children
        // in the view breaks this helper.
        const Node& crowd = *view(id).getChildren()[1];
        return std::ranges::count(crowd.getChildren(), action, [](const auto& soldier) {
            return dynamic_cast<const Skeleton&>(*soldier).getAction();
        });
    }
    void kill(int index, bool isEnemy) {
        player().getTroops(index, isEnemy)->reduceAttr(AttrType::kHp, 1'000'000, FinalValue{});
    }
    std::string said;
};

}  // namespace

// At "before" nothing may have been reported, and at "after" both callbacks must have run, the hit
// first. For type 3 the hit thus falls between 1 and 1.2 seconds after attack().
TEST_F(TroopsViewTest, FigureAndTimeOfHitDependOnTroopType) {
    struct Case {
        const char* figure;
        int type;
        float before, after;  // seconds until shortly before the hit, and until everything is over
    };
    for (const Case& c : {Case{"BuBing1", 1, 0.25f, 0.7f}, Case{"QiBing1", 2, 0.25f, 0.7f},
                          Case{"GongBing1", 3, 1, 1.2f}, Case{"CheBing1", 4, 0.95f, 1.7f}}) {
        SCOPED_TRACE(c.figure);
        said = "";
        enter(card(kGuanYu, 1, "force_type: " + std::to_string(c.type)), card(kCaoCao, 1));
        const Node& crowd = *view(1).getChildren()[1];
        EXPECT_EQ(dynamic_cast<const Skeleton&>(*crowd.getChildren()[0]).getFile(), c.figure);
        view(1).attack({player().getTroops(1, true)}, note("hit"), note("end"));
        wait(c.before);
        EXPECT_EQ(said, "");
        wait(c.after - c.before);
        EXPECT_EQ(said, "hit end ");
    }
}

// A second attack() must not swallow the callbacks of the first. An archer's hit takes more than 1
// second, so after 0.45 seconds the restart itself has to report hit1 and end1, before anything of
// the second attack.
TEST_F(TroopsViewTest, RestartedAttackStillReportsFirstHit) {
    for (const int type : {1, 3}) {
        SCOPED_TRACE(type);
        said = "";
        enter(card(kGuanYu, 1, "force_type: " + std::to_string(type)), card(kCaoCao, 1));
        const TroopsList targets{player().getTroops(1, true)};
        view(1).attack(targets, note("hit1"), note("end1"));
        wait(0.45f);
        view(1).attack(targets, note("hit2"), note("end2"));
        EXPECT_EQ(said, "hit1 end1 ");
        wait(0.25f);  // the second attack takes its full time, even if arrows of the first one are still flying
        EXPECT_EQ(said, "hit1 end1 ");
        wait(1);
        EXPECT_EQ(said, "hit1 end1 hit2 end2 ");
    }
}

TEST_F(TroopsViewTest, AttackWithoutHitTimeHitsAtItsEnd) {
    // The changed figure has to be written before enter() creates the soldiers.
    OwnFiles files;
    files.write("figures/BuBing1.json", R"({"kind": "figure", "actions": {"Attack": {"time": 0.4}}})");
    enter(card(kGuanYu, 1), card(kCaoCao, 1));
    view(1).attack({player().getTroops(1, true)}, note("hit"), note("end"));
    wait(0.35f);
    EXPECT_EQ(said, "");
    wait(0.1f);
    EXPECT_EQ(said, "hit end ");
}

// Targets on the own side and empty target lists let no arrow fly, yet both callbacks must run,
// and at once: said is compared before time passes.
TEST_F(TroopsViewTest, ArchersOfBothSidesShootOnlyAtEnemies) {
    enter(card(kGuanYu, 1, "force_type: 3") + card(kZhangFei, 2), card(kCaoCao, 1, "force_type: 3") + card(kWall, 7));
    view(1).attack({player().getTroops(2, false)}, note("hit"), note("end"));
    view(1).attack({}, note("hit"), note("end"));
    view(107).attack({}, note("hit"), note("end"));
    EXPECT_EQ(said, "hit end hit end hit end ");
    wait(0.5f);
    EXPECT_EQ(countArrows(), 0u);
    for (const bool isEnemy : {false, true}) {
        view(isEnemy ? 101 : 1).attack({player().getTroops(1, !isEnemy)}, [] {}, [] {});
        wait(0.5f);
        EXPECT_GT(countArrows(), 0u) << isEnemy;
        // Lets the arrows land, so that the second round can't count those of the first.
        wait(1);
    }
}

// Two targets with nine arrows each make 18 arrows. The callbacks still run once for the whole
// attack, not once per target.
TEST_F(TroopsViewTest, WallShootsNineArrowsAtEachTarget) {
    enter(card(kGuanYu, 1) + card(kZhangFei, 5), card(kCaoCao, 1) + card(kWall, 7));
    view(107).attack({player().getTroops(1, false), player().getTroops(5, false)}, note("hit"), note("end"));
    wait(0.5f);
    EXPECT_EQ(countArrows(), 18u);
    wait(0.5f);
    EXPECT_EQ(said, "hit end ");
    EXPECT_EQ(countArrows(), 0u);
}

TEST_F(TroopsViewTest, TroopsWalkToEnemyAndBack) {
    enter(card(kGuanYu, 1), card(kCaoCao, 3));
    const Vec home = view(1).getPosition();
    const Vec front = TroopsPlace::getAttackPoint(*player().getTroops(3, true), *player().getTroops(1, false));
    view(1).forward(front, note("there"));
    wait(0.52f);
    EXPECT_EQ(view(1).getPosition(), front);
    EXPECT_EQ(view(1).getLocalZOrder(), view(103).getLocalZOrder());  // the same drawing order as the target
    view(1).back(note("home"));
    wait(0.52f);
    EXPECT_EQ(view(1).getPosition(), home);
    EXPECT_EQ(view(1).getLocalZOrder(), 1);
    EXPECT_EQ(said, "there home ");
}

TEST_F(TroopsViewTest, NumbersOfAttackerStandAboveThoseOfItsTarget) {
    enter(card(kGuanYu, 1), card(kCaoCao, 1));
    view(1).forward(TroopsPlace::getAttackPoint(*player().getTroops(1, true), *player().getTroops(1, false)), [] {});
    wait(0.6f);
    view(1).showReduceHp(924, false);
    view(101).showReduceHp(3698, false);
    const auto& shown = player().getEffectLayer()->getChildren();
    ASSERT_GE(shown.size(), 2u);
    // New effects are appended, so the last two children are the numbers in the order of the
    // calls: first the attacker's, then the target's.
    const Rect own = (*(shown.end() - 2))->getBoundingBox(), others = shown.back()->getBoundingBox();
    EXPECT_GE(own.y, others.getMaxY() - 6) << "only their empty edges may touch";
}

TEST_F(TroopsViewTest, WordOfReboundMovesWithTroop) {
    enter(card(kGuanYu, 1), card(kCaoCao, 1));
    view(1).forward(TroopsPlace::getAttackPoint(*player().getTroops(1, true), *player().getTroops(1, false)), [] {});
    wait(0.6f);
    view(1).showMark(TroopsMark::kFantan);
    // The word belongs to the effect layer and not to the troop's view, so it doesn't move along
    // by itself. The copied pointer keeps it alive for the checks below.
    const auto word = player().getEffectLayer()->getChildren().back();  // in front of all troops
    const Vec apart = word->getPosition() - view(1).getPosition();
    view(1).back([] {});
    wait(0.3f);
    ASSERT_TRUE(word->isRunning());
    // Makes sure that the troop has moved more than 20 units. A word that stayed behind would then
    // miss the tolerance of 10 in the next check.
    EXPECT_LT(view(1).getPosition().x,
              TroopsPlace::getAttackPoint(*player().getTroops(1, true), *player().getTroops(1, false)).x - 20);
    EXPECT_NEAR(word->getPosition().x, view(1).getPosition().x + apart.x, 10);  // at most one frame late
}

// A rebound kills the attacker when he already walks back.
TEST_F(TroopsViewTest, TroopKilledOnItsWayHomeFallsThere) {
    enter(card(kGuanYu, 1), card(kCaoCao, 1) + card(kXiahouDun, 2));
    view(1).forward(TroopsPlace::getAttackPoint(*player().getTroops(1, true), *player().getTroops(1, false)), [] {});
    wait(0.6f);
    player().getTroops(1, false)->back(true);
    wait(0.2f);
    // The walk takes about half a second, so the troop is now between both ends. The 0.6 seconds
    // after its death would be enough to get home, so an unchanged position proves that the walk
    // was stopped.
    const Vec there = view(1).getPosition();
    kill(1, false);
    wait(0.6f);
    EXPECT_EQ(view(1).getPosition(), there);
}

TEST_F(TroopsViewTest, NumbersOfSimultaneousCriticalHitsDoNotOverlap) {
    enter(card(kGuanYu, 1), card(kCaoCao, 1) + card(kXiahouDun, 2) + card(kZhangFei, 3));
    const auto numbers = [this] {
        std::vector<Rect> boxes;
        for (const auto& child : player().getEffectLayer()->getChildren()) {
            if (dynamic_cast<const HpFigureChangeView*>(child.get())) boxes.push_back(child->getBoundingBox());
        }
        return boxes;
    };
    view(101).showReduceHp(3698, true);
    wait(0.3f);
    ASSERT_EQ(numbers().size(), 1u);
    const float alone = numbers()[0].width;
    // The first number must have vanished, because the count of 3 below includes all numbers in
    // the layer.
    wait(2);
    for (const int id : {101, 102, 103}) view(id).showReduceHp(3698, true);
    wait(0.3f);
    const std::vector<Rect> boxes = numbers();
    ASSERT_EQ(boxes.size(), 3u);
    for (size_t i = 0; i < boxes.size(); ++i) {
        EXPECT_LT(boxes[i].width, 0.6f * alone);
        for (size_t other = 0; other < i; ++other) EXPECT_FALSE(boxes[i].isIntersectRect(boxes[other])) << i << other;
    }
}

TEST_F(TroopsViewTest, SkillEffectReportsItsHitsEvenIfTroopIsRemoved) {
    // The callback gets the count first and the index second, but the text shows index/count.
    const auto hit = [this](int count, int index) {
        said += std::to_string(index) + "/" + std::to_string(count) + " ";
    };
    enter(card(kGuanYu, 1), card(kCaoCao, 1) + card(kXiahouDun, 2));
    view(101).addSkillEffect(1, hit, note("end"));
    wait(0.6f);
    EXPECT_EQ(said, "1/1 end ");
    said = "";
    // Without an animation the hit and the end are reported before the call returns.
    view(101).addSkillEffect(3, hit, note("end"));  // effect 3 has no animation
    EXPECT_EQ(said, "1/1 end ");
    said = "";
    view(102).addSkillEffect(1, hit, note("end"));
    player().removeTroops(*player().getTroops(2, true));
    wait(0.1f);
    EXPECT_EQ(said, "1/1 end ");
}

// The skill has two places for anger. An anger of 3 lights both and adds "X3", which is the whole
// anger and not the excess of 1.
TEST_F(TroopsViewTest, TroopFlagShowsNameAngerAndHitPoints) {
    struct Case {
        int anger;
        int lit, places;
        const char* more;  // the number that appears if the anger exceeds the cost of the skill
    };
    for (const Case& c : {Case{0, 0, 2, ""}, Case{1, 1, 2, ""}, Case{2, 2, 2, ""}, Case{3, 2, 2, "X3"}}) {
        SCOPED_TRACE(c.anger);
        enter(card(kGuanYu, 1, "force_type: 1 init_anger: " + std::to_string(c.anger)), card(kCaoCao, 1));
        int lit = 0, places = 0;
        for (int i = 1; i <= 4; ++i) {
            lit += isShown(view(1), "energlist.energ" + std::to_string(i));
            places += isShown(view(1), "energlist.energbg" + std::to_string(i));
        }
        EXPECT_EQ(lit, c.lit);
        EXPECT_EQ(places, c.places);
        EXPECT_EQ(isShown(view(1), "energlist.number") ? textOf(view(1), "energlist.number") : "", c.more);
    }
    EXPECT_EQ(textOf(view(1), "heroname"), "关\n羽");
    player().getTroops(1, false)->reduceAttr(AttrType::kHp, 250);
    wait(0.5f);
    EXPECT_EQ(textOf(view(1), "hp"), "750");
    EXPECT_NEAR(view(1).need<ProgressBar>("hpbar").getPercent(), 75, 0.01);
}

// With type 3, the 16 figures split into 15 that attack and 1 that cheers; type 4 has a single
// figure. There is no wait, so attack() must set the actions before it returns.
TEST_F(TroopsViewTest, HeroOfArchersGivesSignInsteadOfAttacking) {
    for (const auto& [type, attacking, cheering] : {std::tuple{1, 16, 0}, {3, 15, 1}, {4, 1, 0}}) {
        SCOPED_TRACE(type);
        enter(card(kGuanYu, 1, "force_type: " + std::to_string(type)), card(kCaoCao, 1));
        view(1).attack({player().getTroops(1, true)}, [] {}, [] {});
        EXPECT_EQ(countSoldiers(1, "Attack"), attacking);
        EXPECT_EQ(countSoldiers(1, "Cheer"), cheering);
    }
}

TEST_F(TroopsViewTest, SoldiersKeepTheirPlaceWhenTheyAvoidHit) {
    enter(card(kGuanYu, 1), card(kCaoCao, 1));
    view(1).hitted(false);
    EXPECT_EQ(countSoldiers(1, "Stand"), 16);
    view(1).hitted(true);
    EXPECT_EQ(countSoldiers(1, "Hit"), 16);
}

// The wall at position 7 still stands when the soldiers cheer, so it doesn't count as an enemy
// that has to die.
TEST_F(TroopsViewTest, SoldiersCheerFromDeathOfLastEnemyUntilNewTroopsArrive) {
    enter(card(kGuanYu, 1), card(kCaoCao, 1) + card(kXiahouDun, 2) + card(kWall, 7));
    kill(1, true);
    EXPECT_EQ(countSoldiers(1, "Cheer"), 0);
    kill(2, true);
    wait(2);
    EXPECT_EQ(countSoldiers(1, "Cheer"), 16);
    player().troopsResurgence(*player().getTroops(2, true));
    EXPECT_EQ(countSoldiers(1, "Stand"), 16);
}

TEST_F(TroopsViewTest, DeadLeaveRemainsOncePerPlace) {
    enter(card(kGuanYu, 1), card(kCaoCao, 1) + card(kXiahouDun, 2));
    const auto countRemains = [&] {
        return std::ranges::count_if(view(1).getParent()->getChildren(),
                                     [](const auto& node) { return node->getName().starts_with("remains"); });
    };
    for (int life = 0; life < 2; ++life) {
        kill(1, true);
        wait(2);
        EXPECT_EQ(countRemains(), 1);
        player().troopsResurgence(*player().getTroops(1, true));
        // The hit points let the second pass kill the troop again at the same place, where the
        // remains must not pile up.
        player().getTroops(1, true)->addAttr(AttrType::kHp, 100);
    }
}
