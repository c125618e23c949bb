/*
 * Checks the node tree and what runs on it: coordinates, entering and leaving the scene, taps,
 * actions and timers. Nodes are added to the scene of the fixture, and wait() and frame() then
 * advance the time that moves actions and timers. Order is checked with strings to which handlers
 * append letters. The Timer test needs no scene and calls update() with chosen steps.
 */
#include "platform/Node.h"

#include <tuple>

#include "platform/Action.h"
#include "platform/Skeleton.h"
#include "platform/Timer.h"
#include "support/GameTest.h"

namespace {

// Writes "+NAME" into a log when it enters the scene, and "-NAME" when it leaves.
struct Witness : Node {
    // Keeps a reference to the string, which therefore has to outlive the node's last onEnter() or
    // onExit().
    explicit Witness(std::string& out) : log(out) {}
    void onEnter() override { log += "+" + getName(); }
    void onExit() override { log += "-" + getName(); }
    std::string& log;
};

std::shared_ptr<Node> box(float width, float height, Vec position = {}) {
    auto node = std::make_shared<Node>();
    node->setContentSize({width, height});
    node->setPosition(position);
    return node;
}

}  // namespace

// The anchor is the child's centre, so its box begins at 30 - 10 = 20 and 40 - 5 = 35. The parent
// doubles this and adds its position: 100 + 2 * 20 = 140 and 50 + 2 * 35 = 120.
TEST_F(GameTest, BoundingBoxIncludesScaleRotationAndParents) {
    auto& parent = scene().add(box(200, 100, {100, 50}));
    parent.setScale(2);
    auto& child = parent.add(box(20, 10, {30, 40}));
    child.setAnchorPoint({0.5f, 0.5f});
    EXPECT_EQ(child.getBoundingBox(), (Rect{20, 35, 20, 10}));
    EXPECT_EQ(child.worldBox(), (Rect{140, 120, 40, 20}));
    child.setRotation(90);  // clockwise
    const Rect turned = child.getBoundingBox();
    EXPECT_NEAR(turned.width, 10, 1e-3);
    EXPECT_NEAR(turned.height, 20, 1e-3);
    // The right end lies 10 from the centre and after the turn points down, to y = 40 - 10 = 30 in
    // the parent and 50 + 2 * 30 = 110 in the world.
    const Vec tip = child.convertToWorldSpace({20, 5});  // its right end now points downwards
    EXPECT_NEAR(tip.y, 110, 1e-3);
    EXPECT_NEAR(child.convertToNodeSpace(tip).x, 20, 1e-3);
}

TEST_F(GameTest, ChildrenEnterAndExitWithTheirParent) {
    std::string log;
    const auto parent = std::make_shared<Witness>(log), child = std::make_shared<Witness>(log);
    parent->setName("p");
    child->setName("c");
    parent->addChild(child);
    // The parent is not in the scene yet, so adding a child to it does not count as entering.
    EXPECT_EQ(log, "");
    scene().addChild(parent);
    parent->removeFromParent();
    scene().addChild(parent);
    EXPECT_EQ(log.substr(0, 4), "+p+c");
    // Two entries and one exit of two nodes, with two characters each. The order on exit is left
    // open.
    EXPECT_EQ(log.size(), 12u);
    child->removeFromParent();
    EXPECT_TRUE(log.ends_with("-c"));
    // The scene outlives log, so a parent left in it could write to a string that no longer
    // exists.
    parent->removeFromParent();
}

TEST_F(GameTest, NodeRemovedInItsHandlerExistsUntilEndOfFrame) {
    std::weak_ptr<Node> gone;
    {
        auto node = box(50, 50, {100, 100});
        gone = node;
        // If the handler held a shared_ptr to its own node, the node would keep itself alive and
        // never expire.
        Node* raw = node.get();
        node->onTap([raw] {
            // This takes the node out of the scene, which held the last reference known to the
            // test. The next line still uses the node, so it may not be destroyed before the
            // handler returns.
            raw->removeFromParent();
            raw->setName("still there");
        });
        scene().addChild(std::move(node));
    }
    tapAt({110, 110});
    frame();
    EXPECT_TRUE(gone.expired());
}

// Children with a lower order come first, and those with the same order stay as they were added: a
// with -1, then b and c with 2.
TEST_F(GameTest, ChildrenAreSortedByOrderAndFoundByPath) {
    auto& root = scene().add(std::make_shared<Node>());
    for (const auto& [name, order] : {std::pair("b", 2), std::pair("a", -1), std::pair("c", 2)}) {
        auto child = std::make_shared<Node>();
        child->setName(name);
        root.addChild(child, order);
    }
    std::string order;
    for (const auto& child : root.getChildren()) order += child->getName();
    EXPECT_EQ(order, "abc");
    EXPECT_EQ(root.getMaxLocalZOrder(), 2);
    auto unnamed = std::make_shared<Node>(), deep = std::make_shared<Node>();
    deep->setName("deep");
    unnamed->addChild(deep);
    root.need("b").addChild(unnamed);
    // The path skips the unnamed node between b and deep.
    EXPECT_EQ(root.find("b.deep"), deep.get());
    EXPECT_THROW(root.need("b.deeper"), std::runtime_error);
}

TEST_F(GameTest, ActionsRunInOrderAndEndAtExactValues) {
    auto& node = scene().add(box(10, 10));
    std::string log;
    node.runAction(sequence(delay(0.1f), call([&] { log += "a"; }), parallel(moveBy(0.2f, {100, 0}), fadeTo(0.1f, 50)),
                            repeat(call([&] { log += "b"; }), 3), call([&] { log += "c"; })));
    wait(0.05f);
    EXPECT_EQ(log, "");
    wait(0.5f);
    EXPECT_EQ(log, "abbbc");
    EXPECT_FLOAT_EQ(node.getPositionX(), 100);
    EXPECT_FLOAT_EQ(node.getOpacity(), 50);
    EXPECT_FALSE(node.hasRunningActions());
}

// A shake is kept apart from the position, so the position stays at 100, 100 throughout. The
// second shake starts at 0.15 seconds and ends at 0.45. At 0.35 the first has ended but must not
// clear the offset of the second.
TEST_F(GameTest, EveryMoveActionEndsAtItsTarget) {
    auto& node = scene().add(box(10, 10, {100, 100}));
    node.runAction(shake(0.3f, 20, 20));
    wait(0.15f);
    node.runAction(shake(0.3f, 20, 20));
    EXPECT_NE(node.getShake(), Vec{});
    wait(0.2f);
    EXPECT_NE(node.getShake(), Vec{});
    EXPECT_EQ(node.getPosition(), (Vec{100, 100}));
    wait(0.2f);
    EXPECT_EQ(node.getShake(), Vec{});
    node.runAction(shake(0.3f, 20, 20));
    frame();
    // Stopping halfway must also clear the offset, or the node would stay displaced.
    node.stopAllActions();
    EXPECT_EQ(node.getShake(), Vec{});

    node.runAction(parallel(bezierBy(0.3f, {0, 200}, {50, 200}, {50, 10}), rotateBy(0.3f, 90)));
    wait(0.15f);
    // The control points lie 200 above the start, so halfway the curve reaches about y = 251,
    // higher than both its ends at 100 and 110.
    EXPECT_GT(node.getPositionY(), 200);
    wait(0.3f);
    EXPECT_EQ(node.getPosition(), (Vec{150, 110}));
    EXPECT_FLOAT_EQ(node.getRotation(), 90);
}

TEST_F(GameTest, ActionsPauseWhileNodeIsRemovedWithoutCleanup) {
    auto node = box(10, 10);
    scene().addChild(node);
    node->runAction(moveBy(1, {100, 0}));
    wait(0.5f);
    // With false the action is kept but gets no time outside the scene, so the second that passes
    // now does not count.
    node->removeFromParent(false);
    wait(1);
    EXPECT_NEAR(node->getPositionX(), 50, 3);
    scene().addChild(node);
    wait(1);
    EXPECT_FLOAT_EQ(node->getPositionX(), 100);
    node->runAction(moveBy(1, {100, 0}));
    // Without the argument the action is dropped, so adding the node again does not move it on to
    // 200.
    node->removeFromParent();
    scene().addChild(node);
    wait(2);
    EXPECT_FLOAT_EQ(node->getPositionX(), 100);
}

// The factor is set on the parent and applies to the child's actions and timers: 100 per second
// becomes 200, and 10 beats become 20. The node shares the TimeScale object, so a later change of
// factor takes effect without another call.
TEST_F(GameTest, TimeScaleChangesSpeedOfNodeAndChildren) {
    auto& battle = scene().add(std::make_shared<Node>());
    const auto speed = std::make_shared<TimeScale>(TimeScale{2});
    battle.setTimeScale(speed);
    auto& soldier = battle.add(box(10, 10));
    int beats = 0;
    soldier.setTimer(0.1f, [&] { ++beats; }, "beat", Timer::kForever);
    soldier.runAction(moveBy(10, {1000, 0}));
    wait(1);
    EXPECT_NEAR(soldier.getPositionX(), 200, 5);
    EXPECT_NEAR(beats, 20, 1);
    speed->factor = 0;
    wait(1);
    EXPECT_NEAR(soldier.getPositionX(), 200, 5);
}

TEST_F(GameTest, TimerEndsWhenNodeIsRemoved) {
    const auto node = create<Node>();
    scene().addChild(node);
    int beats = 0;
    node->setTimer(0.1f, [&] { ++beats; }, "beat", Timer::kForever);
    wait(0.15f);
    node->removeFromParent();
    scene().addChild(node);
    wait(0.3f);
    EXPECT_EQ(beats, 1);
}

// At 0.5 seconds only beat runs. At 1 second the second timer called key runs, as it replaced the
// first, and removes victim before its turn; then beat follows.
TEST(TimerTest, TimerWithSameKeyIsReplacedAndListenersCanChangeTimers) {
    Timer timer;
    std::string log;
    timer.setTimer(1, [&] { log += "first"; }, "key");
    timer.setTimer(
        1,
        [&] {
            log += "a";
            // This replaces the timer that is running right now. Even with a delay of 0, the new
            // one waits for the next update().
            timer.setTimer(0, [&] { log += "c"; }, "key");
            timer.removeTimer("victim");
        },
        "key");
    timer.setTimer(1, [&] { log += "victim"; }, "victim");
    timer.setTimer(0.5f, [&] { log += "."; }, "beat", 3);
    timer.update(0.5f);
    EXPECT_EQ(log, ".");
    timer.update(0.5f);
    EXPECT_EQ(log, ".a.");
    timer.update(0.1f);
    EXPECT_EQ(log, ".a.c");
    // Five seconds cover many beats, but beat was set to run three times and has one run left, so
    // a single dot is added.
    timer.update(5);
    EXPECT_TRUE(timer.empty());
    EXPECT_EQ(log, ".a.c.");
}

TEST_F(GameTest, ExceptionInTimerDoesNotStopOtherTimers) {
    auto& errors = expectErrors();
    int ran = 0;
    scene().setTimer(0, [] { throw std::runtime_error("broken"); });
    scene().setTimer(0, [&] { ++ran; });
    wait(0.1f);
    // A delay of 0 means once in the next frame, not in each of the frames that pass here.
    EXPECT_EQ(ran, 1);
    EXPECT_EQ(errors, std::vector<std::string>{"broken"});
}

TEST_F(GameTest, EndlessAnimationsAdvanceTogetherTwentyTimesPerSecond) {
    std::vector<std::shared_ptr<Node>> nodes{box(10, 10), box(10, 10), std::make_shared<Skeleton>("no such effect")};
    for (const auto& node : nodes) {
        scene().addChild(node);
        if (auto* effect = dynamic_cast<Skeleton*>(node.get()))
            effect->play("animation", true);
        else
            node->runAction(repeatForever(moveBy(1, {100, 0})));
        // Each animation starts one frame after the one before, so they would change in different
        // frames if each counted its own steps.
        frame();
    }
    const auto look = [&] {
        return std::tuple(nodes[0]->getPositionX(), nodes[1]->getPositionX(), nodes[2]->getChildren()[0]->getOpacity());
    };
    const float begin = nodes[0]->getPositionX();
    int changes = 0;
    for (int i = 0; i < 60; ++i) {
        // The tuple differs as soon as one of the three nodes changes. Sixty frames make one
        // second, so about 20 changes mean that all three step in the same frames; otherwise the
        // count would be higher.
        const auto before = look();
        frame();
        changes += look() != before;
    }
    EXPECT_NEAR(changes, 20, 1);
    // Twenty steps of 5 make 100; the tolerance leaves room for one step more or less.
    EXPECT_NEAR(nodes[0]->getPositionX() - begin, 100, 6);
}
