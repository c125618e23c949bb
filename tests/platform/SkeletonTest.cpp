/*
 * Plays actions of figures in a scene and compares what their listener reports with the expected
 * text. show() writes the figure's file if it gets data, adds the figure and connects the
 * listener, which appends to `heard`, and the tests then let time pass in frames. As `heard` is
 * one growing string, a comparison checks order and number of the events together.
 */
#include "platform/Skeleton.h"

#include "platform/Files.h"
#include "platform/Sprite.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

namespace {

class SkeletonTest : public GameTest {
protected:
    // Shows a figure. Its events are written into `heard`, for example "Fire end ".
    Skeleton& show(const std::string& data = {}) {
        // The file must exist before the figure is created, since the figure reads it by its name.
        // Without data, no file is written.
        if (!data.empty()) m_files.write("figures/GuanYu.json", data);
        auto& figure = scene().add(std::make_shared<Skeleton>("GuanYu"));
        figure.setListener({.onAnimationComplete = [this] { heard += "end "; },
                            .onAnimationEvent = [this](const std::string& event) { heard += event + " "; }});
        return figure;
    }

    // Runs one frame of this length.
    void pass(float seconds) { Application::instance().frame(seconds); }

    std::string heard;
    OwnFiles m_files;
};

// The events are out of order on purpose: they must be reported by time, not by their place in the
// file. The last one falls exactly on the end of the action.
constexpr const char* kData =
    R"({"kind": "figure", "name": "关羽", "country": 1, "actions": {
        "Attack": {"time": 1, "events": [[0.5, "half"], [0, "begin"], [1, "last"]]}, "Stand": {"time": 0.4}}})";

}  // namespace

TEST_F(SkeletonTest, FigureEventsComeAtTimesOfFile) {
    Skeleton& figure = show(kData);
    figure.play("Attack");
    pass(0.01f);
    EXPECT_EQ(heard, "begin ");
    pass(0.48f);
    EXPECT_EQ(heard, "begin ");
    pass(0.02f);
    EXPECT_EQ(heard, "begin half ");
    pass(5);
    // The action is not repeated, so a second long frame must add nothing.
    pass(5);
    EXPECT_EQ(heard, "begin half last end ");
}

TEST_F(SkeletonTest, LongFrameOrHighSpeedSkipsNoFigureEvents) {
    Skeleton& figure = show(kData);
    figure.setSpeed(2);
    figure.play("Attack", true);
    // The frame covers two full rounds of one second and 0.2 seconds of a third, which is past its
    // event at 0 but not at 0.5.
    pass(1.1f);  // 2.2 seconds at the figure's speed
    EXPECT_EQ(heard, "begin half last end begin half last end begin ");
}

TEST_F(SkeletonTest, FrozenFigureDoesNotAdvance) {
    Skeleton& figure = show(kData);
    figure.play("Stand");
    figure.setFrozen(true);
    pass(1);
    EXPECT_EQ(heard, "");
    figure.setFrozen(false);
    pass(0.5f);
    EXPECT_EQ(heard, "end ");
}

TEST_F(SkeletonTest, ListenerCanStartActionOrRemoveFigure) {
    Skeleton& figure = show(kData);
    // This replaces the listener from show(), so the events within the action are not recorded.
    // The figure is removed from inside its own callback, and the test does not touch it
    // afterwards.
    figure.setListener({.onAnimationComplete = [&] {
        heard += figure.getAction() + " ";
        if (figure.getAction() == "Stand")
            figure.removeFromParent();
        else
            figure.play("Stand", true);
    }});
    figure.play("Attack");
    // Attack ends after one second, but the rest of the frame is not spent on Stand, or its end
    // would be heard too.
    pass(3);
    EXPECT_EQ(heard, "Attack ");
    // Three seconds would hold seven rounds of Stand, yet its end comes once because the figure is
    // removed.
    pass(3);
    EXPECT_EQ(heard, "Attack Stand ");
}

TEST_F(SkeletonTest, MarchingSoldierMovesLegs) {
    auto& soldier = scene().add(std::make_shared<Skeleton>("BuBing1"));
    const auto nameOfPicture = [&] {
        return dynamic_cast<const Sprite&>(*soldier.getChildren().at(0)).getTexture()->name;
    };
    soldier.play("Move", true);
    const std::string first = nameOfPicture();
    pass(0.25f);  // one step
    EXPECT_NE(nameOfPicture(), first);
}

// Battles react to the event "Fire" and to the end of an attack.
TEST_F(SkeletonTest, MissingFigureStillSendsFireAndEnd) {
    Skeleton& figure = show();
    figure.play("Attack");
    // Without a file, an attack still has exactly one event, and "Dead" has just its end.
    EXPECT_EQ(figure.countEvents("Attack"), 1);
    wait(1);
    EXPECT_EQ(heard, "Fire end ");
    figure.play("Dead");
    wait(2);
    EXPECT_EQ(heard, "Fire end end ");
}

TEST_F(SkeletonTest, MissingFramesOfFigureAreSkipped) {
    m_files.write("images/GuanYu/1.ppm",
                  "P3 2 4 1  1 0 0 1 0 0 1 0 0 1 0 0  1 0 0 1 0 0 1 0 0 1 0 0\n");  // 2 x 4 pixels
    Skeleton& figure = show(R"({"kind": "figure", "actions": {"Attack": {"frames": ["GuanYu/2.ppm"]},
        "Stand": {"frames": ["GuanYu/0.ppm", "GuanYu/1.ppm", "GuanYu/2.ppm"]}}})");
    // Attack names one missing frame, Stand has one usable frame between two missing ones, and
    // Move is not in the file. All must have the size of the one existing picture, at half its
    // pixels: 2 x 4 becomes 1 x 2.
    for (const char* action : {"Attack", "Stand", "Move"}) {
        figure.play(action, true);
        figure.setMirrored(action == std::string("Stand"));  // draws the figure anew
        EXPECT_EQ(figure.getContentSize(), (Size{1, 2})) << action;
    }
}

TEST_F(SkeletonTest, FinalGlowIsLittleLargerThanItsCard) {
    m_files.write("images/Glow.ppm", "P3 1 2 1  1 0 0 1 0 0\n");
    m_files.write("figures/BaoXiang3.json", R"({"actions": {"animation": {"frames": ["Glow.ppm"]}}})");
    auto& glow = scene().add(std::make_shared<Skeleton>("BaoXiang3"));
    glow.play("animation", true);
    const std::pair<Size, float> cards[] = {{{2, 2}, 1}, {{60, 100}, 120}, {{30, 40}, 54}};  // the first is no card
    for (const auto& [card, height] : cards) {
        // A card 100 high gets a glow of 120. The tiny one leaves the glow at its own height of 1,
        // half of its 2 pixels.
        glow.surround(card);
        EXPECT_FLOAT_EQ(glow.getChildren().front()->getBoundingBox().height, height) << card.height;
    }
}

TEST_F(SkeletonTest, DamagedFigureFileIsReportedAndFigureStillPlays) {
    auto& errors = expectErrors();
    // An event must be a pair of time and name. The error is there before play(), so the file is
    // read when the figure is created.
    Skeleton& figure = show(R"({"actions": {"Attack": {"events": ["half"]}}})");
    ASSERT_EQ(errors.size(), 1u);
    EXPECT_NE(errors[0].find("figures/GuanYu.json"), std::string::npos);
    figure.play();
    wait(1);
    EXPECT_EQ(heard, "Fire end ");
}

TEST_F(SkeletonTest, ExtremeNumbersInFigureFileAreLimited) {
    show(R"({"kind": "figure", "country": 1e30, "height": 1e300, "actions": {"Attack": {"time": 1e300,
        "events": [[-1e300, "Fire"]]}}})")
        .play("Attack");
    wait(0.1f);
    EXPECT_EQ(heard, "Fire ");
    // Both files have the same name, so without clearing the caches the second one would not be
    // read.
    Skeleton::clearCache();
    Files::clearCaches();
    auto& errors = expectErrors();
    // Brackets nested this deeply could exhaust the stack of a parser that calls itself for each
    // level.
    show(std::string(100'000, '[')).play("Attack");
    wait(1);
    EXPECT_EQ(errors, std::vector<std::string>{"figures/GuanYu.json is no valid JSON"});
    EXPECT_EQ(heard, "Fire Fire end ");
}
