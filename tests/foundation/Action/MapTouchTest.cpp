#include "Action/SlideScaleContaner.h"
#include "platform/Application.h"
#include "support/GameTest.h"

// A map of 2000 x 1500 on the screen of 960 x 540.
class MapTouchTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        map = &scene().add(create<Node>());
        map->setContentSize({2000, 1500});
        map->setPosition(-500, -500);
        touch.emplace(*map);
        touch->setSlideHandler([this](Vec) { ++slides; });
    }
    void finger(Input::Phase phase, int id, Vec place) { Application::instance().input().push(phase, id, place); }
    // Moves the finger by these steps, one per frame, and lifts it after `rest` seconds.
    void fling(Vec from, const std::vector<Vec>& steps, float rest = 1 / 60.f) {
        finger(Input::Phase::Began, 0, from);
        frame();
        for (const Vec step : steps) {
            finger(Input::Phase::Moved, 0, from = from + step);
            frame();
        }
        wait(rest - 1 / 60.f);
        finger(Input::Phase::Ended, 0, from);
        frame();
    }
    float glide(float seconds) {
        const Vec before = map->getPosition();
        for (float time = 0; time < seconds; time += 1 / 60.f) touch->update(1 / 60.f);
        return (map->getPosition() - before).length();
    }

    Node* map = nullptr;
    std::optional<SlideScaleContaner> touch;
    int slides = 0;
};

TEST_F(MapTouchTest, MapFollowsFingerAndAlwaysCoversScreen) {
    drag({400, 300}, {450, 280});
    EXPECT_EQ(map->getPosition(), (Vec{-450, -520}));
    EXPECT_GT(slides, 0);
    drag({100, 100}, {900, 500});
    EXPECT_EQ(map->getPosition(), (Vec{0, -120}));
    for (int i = 0; i < 3; ++i) drag({900, 500}, {100, 20});
    EXPECT_EQ(map->getPosition(), (Vec{960 - 2000, 540 - 1500}));
}

TEST_F(MapTouchTest, MapGlidesOnAfterFastSwipe) {
    // The last move, by 16 units, began 0.04 seconds before the finger was lifted. So the speed is sqrt(16 / 0.04) = 20
    // units per second.
    fling({400, 300}, {{30, 0}, {16, 0}}, 0.04f - 1 / 60.f);
    const float x = map->getPositionX();
    touch->update(0.5f);
    EXPECT_NEAR(map->getPositionX() - x, 10, 0.01f);
    touch->update(0.5f);
    EXPECT_NEAR(map->getPositionX() - x, 10, 0.01f) << "the map must stop when its movement along one axis has ended";

    fling({400, 300}, {{20, 20}, {30, 30}});
    EXPECT_GT(glide(0.5f), 10);
    // A finger stops the map. If the finger is lifted without having moved, the map glides on.
    finger(Input::Phase::Began, 0, {300, 300});
    frame();
    EXPECT_EQ(glide(0.5f), 0);
    finger(Input::Phase::Ended, 0, {300, 300});
    frame();
    EXPECT_GT(glide(0.5f), 10);
}

TEST_F(MapTouchTest, FingerLiftedFromLockedMapDoesNotCountLater) {
    finger(Input::Phase::Began, 0, {300, 300});
    frame();
    touch->setTouchEnable(false);
    finger(Input::Phase::Ended, 0, {300, 300});
    frame();
    touch->setTouchEnable(true);
    finger(Input::Phase::Began, 1, {400, 300});
    frame();
    const float x = map->getPositionX();
    finger(Input::Phase::Moved, 1, {450, 300});
    frame();
    EXPECT_EQ(map->getPositionX(), x + 50) << "one finger must move the map, not zoom it";
    finger(Input::Phase::Ended, 1, {450, 300});
    frame();
}

TEST_F(MapTouchTest, MapBouncesAtEdge) {
    map->setPosition(-120, -500);
    fling({300, 300}, {{10, 10}, {100, 100}});
    while (map->getPositionX() < 0) ASSERT_GT(glide(1 / 60.f), 0);
    glide(1 / 60.f);
    EXPECT_LT(map->getPositionX(), 0);
}

TEST_F(MapTouchTest, TwoFingersZoomMapAroundTheirMiddle) {
    using enum Input::Phase;
    std::vector<float> scales;
    touch->setScaleHandler([&scales](float scale) { scales.push_back(scale); });
    const Vec middle{480, 270};
    const Vec under = map->convertToNodeSpace(middle);
    finger(Began, 0, {320, 270});
    finger(Began, 1, {640, 270});
    frame();
    // At half the distance between the fingers, the map has half of its area. It can't become smaller than the
    // screen.
    finger(Moved, 0, {400, 270});
    finger(Moved, 1, {560, 270});
    frame();
    EXPECT_NEAR(map->getScale(), std::sqrt(0.5f), 1e-4f);
    EXPECT_NEAR(map->convertToNodeSpace(middle).x, under.x, 0.1f);
    finger(Moved, 0, {470, 270});
    finger(Moved, 1, {490, 270});
    frame();
    EXPECT_NEAR(map->getScale(), 0.48f, 1e-4f);
    EXPECT_EQ(scales.size(), 2u);
    const Rect covered = map->worldBox();
    EXPECT_LE(covered.x, 0.01f);
    EXPECT_GE(covered.getMaxX(), 959.9f);

    // The remaining finger has no effect until a second one touches the map.
    finger(Ended, 1, {490, 270});
    frame();
    const Vec place = map->getPosition();
    finger(Moved, 0, {300, 100});
    frame();
    EXPECT_EQ(map->getPosition(), place);
    // One finger can rest while the other one zooms.
    finger(Began, 1, {310, 100});
    frame();
    finger(Moved, 1, {700, 100});
    frame();
    EXPECT_GT(map->getScale(), 0.9f);
}

TEST_F(MapTouchTest, WheelZoomsMapAroundMouse) {
    const Vec mouse{300, 200};
    const Vec under = map->convertToNodeSpace(mouse);
    Application::instance().input().wheel(scene(), mouse, -2);
    EXPECT_LT(map->getScale(), 0.9f);
    EXPECT_NEAR(map->convertToNodeSpace(mouse).x, under.x, 0.1f);
    Application::instance().input().wheel(scene(), mouse, 2);
    EXPECT_NEAR(map->getScale(), 1, 1e-4f);
}

TEST_F(MapTouchTest, MapCanBeRemovedDuringTouch) {
    fling({400, 300}, {{20, 20}, {30, 30}});
    // The map is removed while two fingers touch it, and is added again later.
    finger(Input::Phase::Began, 0, {300, 300});
    finger(Input::Phase::Began, 1, {500, 300});
    frame();
    auto held = map->shared_from_this();
    held->removeFromParent();
    frame();
    finger(Input::Phase::Ended, 0, {300, 300});
    finger(Input::Phase::Ended, 1, {500, 300});
    frame();
    scene().addChild(held);
    const float x = map->getPositionX();
    drag({400, 300}, {450, 300});
    EXPECT_EQ(map->getPositionX(), x + 50);

    held->removeFromParent();
    held.reset();
    frame();
    touch->update(0.1f);
}
