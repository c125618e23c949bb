/*
 * Drives touch, wheel, keyboard and focus handling from end to end, together with the widgets and
 * labels that depend on it. Input events are pushed into the application's Input, a frame handles
 * them, and handlers on scene nodes write short words into a shared log, so the order and number
 * of words show who received what. Many cases depend on time: the click guard inside Input
 * remembers the last click between calls, so the waits and resets before a click matter as much as
 * the click itself. The label tests at the end need no scene; they compare measured widths, cursor
 * places and drawn pixels.
 */
#include "platform/Input.h"

#include "platform/Canvas.h"
#include "platform/Clock.h"
#include "platform/LayoutCheck.h"
#include "platform/Renderer.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "support/GameTest.h"

namespace {

// Scene fixture whose nodes report through `log`. The handlers capture `this`, so they work on any
// node that a test hangs into the scene, and the tests compare the collected text instead of
// counting calls.
class InputTest : public GameTest {
protected:
    using Phase = Input::Phase;
    // Adds a square of 100 x 100 that writes into the log: "NAME! " for a tap and "NAMEx " for a cancelled touch.
    Node& pad(const std::string& name, Vec position, TouchHandler touch = {}, Node* parent = nullptr) {
        auto node = std::make_shared<Node>();
        node->setContentSize({100, 100});
        node->setPosition(position);
        // These two handlers replace whatever the caller has put into `touch`, so callers can
        // choose only the remaining settings, such as isSwallow. A later setTouch() or onTap() on
        // the returned node replaces the logging too.
        touch.onEnded = [this, name](const Touch&) { log += name + "! "; };
        touch.onCancelled = [this, name](const Touch&) { log += name + "x "; };
        node->setTouch(std::move(touch));
        return (parent ? *parent : scene()).add(node);
    }
    // Input::push() only hands over the event; the frame that follows lets the scene react. Tests
    // that need two events in the same frame therefore call push() themselves.
    void touch(Phase phase, Vec at, int id = 0) {
        Application::instance().input().push(phase, id, at);
        frame();
    }
    // Clicks without waiting and returns the log of the nodes that have received the click.
    std::string click(Vec at) {
        // Each half of the click takes one frame, so a click lasts two frames. Emptying the log on
        // return means that the next click is judged by its own words alone.
        touch(Phase::Began, at);
        touch(Phase::Ended, at);
        return std::exchange(log, "");
    }
    // Goes on clicking until a click counts. Returns the time until then, in tenths of a second.
    int waitForClick(Vec at) {
        // The two frames that click() runs, at 60 frames a second. They are subtracted from the
        // waits below, so that the attempts start at even distances.
        constexpr float kClick = 2 / 60.f;
        // A node that writes into the log must lie at this place, because the loop ends only when
        // a click leaves some text, whichever node wrote it.
        for (int tenths = 0;; ++tenths) {
            if (!click(at).empty()) return tenths;
            // Attempts start 0, 0.11, 0.21, 0.31 s and so on after the first one. The extra
            // hundredth puts each attempt just behind a full tenth, so a delay of exactly 0.3 s
            // gives 3: the attempt at 0.21 s is too early and the one at 0.31 s counts.
            wait((tenths == 0 ? 0.11f : 0.1f) - kClick);
        }
    }
    // Each entry ends with a space, so the words stay separable. Apart from click(), the helpers
    // of this class leave the text in place, and a test that goes on must clear it.
    std::string log;
};

}  // namespace

TEST_F(InputTest, TopmostNodeReceivesTouchUnlessItIgnoresTouch) {
    pad("low", {0, 0});
    // `low` covers x from 0 to 100 and `top` from 50 to 150, so a tap at x = 75 hits both. As
    // `top` doesn't swallow the touch, both get it, the upper one first.
    Node& top = pad("top", {50, 0}, {.isSwallow = false});
    tapAt({75, 50});
    EXPECT_EQ(log, "top! low! ");
    log.clear();
    top.setVisible(false);
    tapAt({75, 50});
    EXPECT_EQ(log, "low! ");
    log.clear();
    top.setVisible(true);
    // The new handler set has no onEnded, so `top` can't log any more. Its onBegan declines the
    // touch, which passes on to `low` although isSwallow is back at its default.
    top.setTouch({.onBegan = [](const Touch&) { return false; }});
    tapAt({75, 50});
    EXPECT_EQ(log, "low! ");
}

TEST_F(InputTest, TouchAreaAndLabelOutsideNodeReceiveItsTaps) {
    // Lies below everything else and catches what the other nodes let through, so a missed tap
    // shows up as "ground! " instead of an empty log.
    pad("ground", {0, 0}).setContentSize({900, 500});
    Node& face = pad("face", {100, 100});
    Node& words = face.add(std::make_shared<Label>("武将"));
    // Relative to `face`, which covers 100 to 200 in both directions, this is the world position
    // {120, 40}. The label hangs below the square of its parent, so a tap on it can't hit the
    // parent's own box.
    words.setPosition({20, -60});
    Node& list = scene().add(std::make_shared<Node>());
    list.setContentSize({200, 200});
    list.setPosition(300, 100);
    // The list covers y from 100 to 300, while the plate in it reaches up to 400. Clipping cuts
    // off the upper 100, and this part must not react either.
    list.setClipping(true);
    Node& plate = list.add(std::make_shared<Node>());
    plate.setContentSize({60, 300});
    // The plate belongs to another branch of the scene and has no handler of its own. From now on,
    // its visible part acts for `face`.
    face.addTouchArea(plate);
    // {330, 150} is on the plate within the list, {330, 350} is on the plate but above the list's
    // edge at 300, and {250, 150} is in the gap between `face`, which ends at 200, and the list,
    // which begins at 300.
    const Vec onWords = words.worldBox().getCenterXY(), onPlate{330, 150}, onHiddenPart{330, 350}, between{250, 150};
    const auto tap = [this](Vec at) {
        log.clear();
        tapAt(at);
        return log;
    };
    EXPECT_EQ(tap(onWords), "face! ");
    EXPECT_EQ(tap(onPlate), "face! ");
    EXPECT_EQ(tap(onHiddenPart), "ground! ");
    EXPECT_EQ(tap(between), "ground! ");

    // Replaces the logging handler of pad(), hence "anew! " without "face! ". The area added
    // before keeps working with the new handler.
    face.onTap([this] { log += "anew! "; });
    EXPECT_EQ(tap(onPlate), "anew! ");
    words.setVisible(false);
    EXPECT_EQ(tap(onWords), "ground! ");
    list.setVisible(false);
    EXPECT_EQ(tap(onPlate), "ground! ");
    list.setVisible(true);
    // Keeps the plate alive after its removal, so the next tap meets a touch area that still
    // exists but is no longer in the scene. Without a parent, its own box would cover x from 0 to
    // 60 and y from 0 to 300, including {30, 150}.
    const auto held = plate.shared_from_this();
    plate.removeFromParent();
    EXPECT_EQ(tap({30, 150}), "ground! ") << "the removed plate must not react at its former coordinates";
}

TEST_F(InputTest, TouchIsCancelledWhenFingerIsLiftedOutsideNode) {
    pad("a", {100, 100});
    touch(Phase::Began, {150, 150});
    // x = 300 is outside the square, which ends at 200. The single "ax " in the log also shows
    // that leaving and lifting don't cancel the touch twice.
    touch(Phase::Moved, {300, 150});
    touch(Phase::Ended, {300, 150});
    EXPECT_EQ(log, "ax ");
}

TEST_F(InputTest, LockCancelsTouchesAndIgnoresNewOnes) {
    pad("a", {100, 100});
    touch(Phase::Began, {150, 150});
    // The finger is still down here. Locking cancels its touch, the later Ended event finds
    // nothing to end, and the tap made under the lock leaves no trace, so the log holds one "ax ".
    scene().lockTouch();
    touch(Phase::Ended, {150, 150});
    tapAt({150, 150});
    EXPECT_EQ(log, "ax ");
    scene().unlockTouch();
    tapAt({150, 150});
    EXPECT_EQ(log, "ax a! ");
}

// The cases mirror the table in ClickGuard.h. Each of them clicks on the first node, replaces it by the second one, and
// goes on clicking at the same place. `tenths` is the time until a click counts, in tenths of a second.
TEST_F(InputTest, SecondClickAtSamePlaceCountsAsInTable) {
    // Says how the node is made and how careful the guard should be with it. Ground and Plus
    // become plain pads; the other kinds become buttons.
    enum Kind {
        Ground,  // anything that isn't careful
        Plus,
        Ivory,
        Red,
        Priced,
        Harmless  // setCareful(false)
    };
    // `tenths` falls into a few classes: 0 for nodes meant for fast clicking, 3 against an
    // accidental double click, 15 when the place means something new. For example, going from
    // "刷新(10,000)" to "刷新(9999)" changes only the number and gives 3, whereas going from "准备" to
    // "开始" changes the words and gives 15.
    const struct {
        const char* what;
        std::pair<Kind, const char*> first, second;
        int tenths;
    } cases[] = {
        {"the same node", {Ground, ""}, {Ground, ""}, 3},
        {"the same plus", {Plus, ""}, {Plus, ""}, 0},
        {"the same button, made anew", {Ivory, "研究"}, {Ivory, "研究"}, 3},
        {"the same red button", {Red, "升级"}, {Red, "升级"}, 0},
        {"the same red button with a price", {Priced, "购买"}, {Priced, "购买"}, 3},
        {"the same button with setCareful(false)", {Harmless, "前往"}, {Harmless, "前往"}, 3},
        {"another number", {Ivory, "刷新(10,000)"}, {Ivory, "刷新(9999)"}, 3},
        {"a new button", {Ground, ""}, {Red, "升级"}, 15},
        {"another caption", {Red, "准备"}, {Red, "开始"}, 15},
        {"a price instead of nothing", {Ivory, "刷新"}, {Priced, "刷新"}, 15},
        {"something harmless", {Red, "升级"}, {Harmless, "确定"}, 3},
        {"a reward", {Ivory, "前往"}, {Ivory, "领取"}, 3},
        {"several rewards", {Red, "领取"}, {Red, "领取"}, 0},
    };
    // The middle of the pad, whose corner is at {100, 100}, and also the position of the buttons,
    // so the first and the second node lie below the same click whatever their kinds are.
    const Vec at{150, 150};
    const auto add = [&](const std::pair<Kind, const char*>& node) -> Node& {
        const auto& [kind, caption] = node;
        if (kind == Ground || kind == Plus) {
            Node& made = pad("pad", {100, 100});
            if (kind == Plus) made.countEachClick();
            return made;
        }
        auto& button = scene().add(
            std::make_shared<Button>(caption, kind == Ivory ? Button::Kind::Secondary : Button::Kind::Primary));
        // The first and the second button are separate objects. They share name and place, so that
        // cases such as "the same button, made anew" differ only in what the table says.
        button.setName("button");
        button.setPosition(at);
        if (kind == Priced) button.setPrice(Theme::drawing("ingot"), "11");
        if (kind == Harmless) button.setCareful(false);
        button.onTap([this] { log += "button! "; });
        return button;
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        // The cases share one guard. Waiting and renewing the buttons keeps the clicks of the
        // previous case from changing the time measured in this one.
        wait(2);
        Application::instance().input().clicks().renewButtons();
        Node& first = add(c.first);
        // The first click has to count, otherwise the time measured below wouldn't start at a
        // click on the first node.
        EXPECT_NE(click(at), "");
        // Drops the scene's hold on the node, so `first` must not be used after this. The second
        // node is added afterwards and takes the place over.
        first.removeFromParent();
        Node& second = add(c.second);
        // A few points off, as a real second click would be. {160, 160} still hits the pad, and
        // the guard must treat it as the same place.
        EXPECT_EQ(waitForClick(at + Vec{10, 10}), c.tenths);
        second.removeFromParent();
    }
}

// The first click is on the ground. Then a dialog opens, and the player clicks on a button or on something harmless, at
// the same place or elsewhere. The numbers are the times until this click counts, in tenths of a second.
TEST_F(InputTest, ClicksWaitAfterDialogHasOpened) {
    // The guard belongs to the application's Input, so the cases below call the same object that
    // judges the clicks.
    ClickGuard& clicks = Application::instance().input().clicks();
    const auto open = [&] { clicks.onDialogOpen("Dialog", 0); };
    // `open` runs right after the click on the ground. The second argument of onDialogOpen()
    // delays the start of the waiting: with 0.5 s, the button elsewhere goes from 3 to 8 and the
    // ground elsewhere from 0 to 5, but the button here stays at 15, which is longer anyway.
    const struct {
        const char* what;
        std::function<void()> open;
        int buttonElsewhere, groundElsewhere, buttonHere, groundHere;
    } cases[] = {
        {"no dialog", [] {}, 0, 0, 15, 3},
        {"the click has opened it", open, 3, 0, 15, 3},
        {"the player sees it later", [&] { clicks.onDialogOpen("Dialog", 0.5f); }, 8, 5, 15, 8},
        {"the second dialog", [&] { open(), open(); }, 15, 3, 15, 3},
        {"it has opened by itself", [&] { open(), wait(1), clicks.surprise(); }, 15, 3, 15, 3},
        {"the buttons mean something else now", [&] { clicks.renewButtons(), open(); }, 15, 3, 15, 3},
    };
    // Both places are on the ground, so a click that counts leaves text in the log whether or not
    // the button is there.
    const Vec here{150, 150}, elsewhere{450, 150};
    pad("ground", {0, 0}).setContentSize({900, 500});
    auto& button = scene().add(std::make_shared<Button>("购买"));
    button.onTap([this] { log += "button! "; });
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        const auto measure = [&](bool isButton, Vec place) {
            // The button is hidden so that the click at `here` reaches the ground. The pause lets
            // earlier waiting times run out, and renewButtons() is needed because the same button
            // object has been clicked in earlier measurements and would otherwise be known.
            button.setVisible(false);
            wait(3);
            clicks.renewButtons();
            click(here);
            // Must come after the click and before the button appears, since the guard judges a
            // dialog by the click that came before it.
            c.open();
            button.setVisible(isButton);
            button.setPosition(place);
            // A click on the button that comes too early must not fall through to the ground below
            // it. waitForClick() takes any text for success and would then return too small a
            // number.
            const int tenths = waitForClick(place);
            // {150, 350} is on the ground, away from both places. This click gets a single attempt
            // without any pause, so it fails if some waiting is left over.
            EXPECT_EQ(click(here + Vec{0, 200}), "ground! ") << "a click that counts must end the surprise";
            return tenths;
        };
        EXPECT_EQ(measure(true, elsewhere), c.buttonElsewhere);
        EXPECT_EQ(measure(false, elsewhere), c.groundElsewhere);
        EXPECT_EQ(measure(true, here), c.buttonHere);
        EXPECT_EQ(measure(false, here), c.groundHere);
    }
}

TEST_F(InputTest, ButtonOfNextQuestionIsNew) {
    const Vec at{150, 150};
    Node& question = scene().add(std::make_shared<Node>());
    // The name becomes part of the path that is passed to onDialogOpen() below, which is how the
    // guard can tell which buttons belong to the opened dialog.
    question.setName("Question");
    auto& button = question.add(std::make_shared<Button>("确定"));
    button.setName("ok");
    button.setPosition(at);
    button.onTap([this] { log += "ok! "; });
    wait(1);
    EXPECT_EQ(click(at), "ok! ");
    // Neither the button nor its caption has changed, which would normally give 3 tenths.
    // Announcing the dialog around it makes it a new button, so it takes 15.
    Application::instance().input().clicks().onDialogOpen(question.getPath(), 0);
    EXPECT_EQ(waitForClick(at), 15);
}

// Otherwise, a click on the row that the player has moved below the mouse would be lost.
TEST_F(InputTest, PlaceOfLastClickIsForgottenAfterDragOrWheel) {
    const Vec at{150, 150};
    pad("ground", {100, 100});
    EXPECT_EQ(click(at), "ground! ");
    // The wheel comes between two clicks at the same place without any pause. Without it, the
    // second click would have to wait 3 tenths, as in the table above.
    Application::instance().input().wheel(scene(), at, 1);
    EXPECT_EQ(click(at), "ground! ");
    // Lets the waiting after the last click run out, so that only the drag can influence the click
    // below.
    wait(1);
    drag(at, {350, 150}, 0.1f);
    // Removes what the drag has made the pad write; it ends at x = 350, outside the pad.
    log.clear();
    EXPECT_EQ(click(at), "ground! ") << "a drag is no click at the place where it begins";
}

TEST_F(InputTest, ClickDuringLongFrameCanBeSecondClick) {
    const Vec at{150, 150};
    pad("ground", {100, 100});
    EXPECT_EQ(click(at), "ground! ");
    // Moves the clock without running a frame, as if a single frame had taken two seconds. The
    // next click still counts as a hasty second one and is dropped, although the clock shows a
    // long pause; the one after it counts at once.
    Clock::advance(2);
    EXPECT_EQ(click(at), "");
    EXPECT_EQ(click(at), "ground! ");
}

TEST_F(InputTest, ClickDuringRequestCountsAsLastClick) {
    const Vec at{150, 150};
    scene().lockTouch();
    // The locked scene handles nothing, but the guard still notes time and place of the click. The
    // button that appears there afterwards is therefore new to the player and takes 15 tenths.
    EXPECT_EQ(click(at), "");
    scene().unlockTouch();
    auto& button = scene().add(std::make_shared<Button>("购买"));
    button.setPosition(at);
    button.onTap([this] { log += "button! "; });
    EXPECT_EQ(waitForClick(at), 15);
}

// For example, the second click closes a celebration.
TEST_F(InputTest, ClickedButtonIsNotNewWhenItComesBack) {
    const Vec at{150, 150};
    auto& button = scene().add(std::make_shared<Button>("升阶"));
    button.setPosition(at);
    button.onTap([this] { log += "button! "; });
    wait(1);
    EXPECT_EQ(click(at), "button! ");
    // Added last, so it lies above the button and takes the next click at the same place.
    Node& celebration = pad("celebration", {100, 100});
    wait(1.2f);
    EXPECT_EQ(click(at), "celebration! ");
    celebration.removeFromParent();
    // The player has used this button before it was covered, so it takes 7 tenths, less than the
    // 15 of a new button but more than the 3 of a plain second click.
    EXPECT_EQ(waitForClick(at), 7);
}

// For example, the cards of recruited heroes close by themselves when the player is about to close them.
TEST_F(InputTest, LateClickDoesNotPressLastButtonAgain) {
    const Vec at{150, 150};
    auto& button = scene().add(std::make_shared<Button>("招募"));
    button.setPosition(at);
    button.onTap([this] { log += "button! "; });
    wait(1);
    EXPECT_EQ(click(at), "button! ");
    wait(4);
    // After four seconds, the waiting for a second click is long over. The call tells the guard
    // that the screen has changed by itself, and the button has to wait again, for 7 tenths.
    Application::instance().input().clicks().surprise();
    EXPECT_EQ(waitForClick(at), 7);
}

TEST_F(InputTest, TapIsCancelledIfCaptionChangesMeanwhile) {
    auto& button = scene().add(std::make_shared<Button>("挑战(3)"));
    button.setPosition(150, 150);
    button.onTap([this] { log += "button! "; });
    // The button starts as "挑战(3)". Changing it to "挑战(2)" alters only the number and the tap
    // stands; changing it to "清除" gives the button another meaning while the finger is down, so
    // the tap is dropped.
    for (const auto& [caption, isTap] : {std::pair("挑战(2)", true), {"清除", false}}) {
        wait(2);
        touch(Phase::Began, {150, 150});
        // Comes between the two halves of the tap, after a frame has already registered the touch
        // with the old caption.
        button.setString(caption);
        touch(Phase::Ended, {150, 150});
        EXPECT_EQ(std::exchange(log, ""), isTap ? "button! " : "") << caption;
    }
}

// The finger has moved the button there, so the tap is meant for it.
TEST_F(InputTest, ButtonReactsToTapAfterListWasDragged) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 300}));
    for (int i = 0; i < 6; ++i) {
        auto row = std::make_shared<Node>();
        row->setContentSize({200, 100});
        auto& button = row->add(std::make_shared<Button>(std::to_string(i), Button::Kind::Quiet, Size{200, 100}));
        button.setPosition(100, 50);
        button.onTap([this, i] { log += std::to_string(i); });
        list.pushNode(row);
    }
    // In a list 300 high, row 2 starts at y from 0 to 100. Dragging up by 100 carries it to 100 to
    // 200, so the click at y = 150 meets the button that was below the finger when the drag began.
    drag({100, 50}, {100, 150}, 0.5f);
    wait(0.3f);
    EXPECT_EQ(click({100, 150}), "2");
}

TEST_F(InputTest, TouchIsCancelledWhenNodeIsRemoved) {
    Node& away = pad("a", {100, 100});
    // Keeps the node alive while it has no parent, so that it can be put back below.
    const auto held = away.shared_from_this();
    touch(Phase::Began, {150, 150});
    away.removeFromParent(false);
    // Checked without running a frame: the removal itself cancels the touch. Putting the node back
    // doesn't revive it, so lifting the finger adds nothing to the log.
    EXPECT_EQ(log, "ax ");
    scene().addChild(held);
    touch(Phase::Ended, {150, 150});
    EXPECT_EQ(log, "ax ");
}

TEST_F(InputTest, HiddenNodeIsNotTapped) {
    Node& group = scene().add(std::make_shared<Node>());
    Node& button = pad("a", {100, 100}, {}, &group);
    // Hiding the parent must count as much as hiding the node itself, although the node's own
    // visible flag doesn't change then.
    for (Node* hidden : {&button, &group}) {
        wait(1);
        touch(Phase::Began, {150, 150});
        hidden->setVisible(false);
        touch(Phase::Ended, {150, 150});
        EXPECT_EQ(std::exchange(log, ""), "ax ");
        hidden->setVisible(true);
    }
    wait(1);
    touch(Phase::Began, {150, 150});
    // No frame runs between hiding and showing, and the node is visible again when the finger is
    // lifted, so the touch survives. Cancelling inside setVisible() would lose the tap.
    for (const bool visible : {false, true}) button.setVisible(visible);  // a list shows the row again
    touch(Phase::Ended, {150, 150});
    EXPECT_EQ(log, "a! ");
}

TEST_F(InputTest, ButtonHasItsFullSizeAgainAfterTap) {
    // Records the horizontal scale that reaches draw(), including what the tap effect adds on the
    // way. Reading the node's own scale might miss an effect that exists only while drawing.
    struct Drawn : Node {
        void draw(Renderer&, const DrawState& state) override { scale = state.transform.a; }
        float scale = 0;
    };
    Drawn& button = scene().add(std::make_shared<Drawn>());
    button.setContentSize({100, 100});
    button.onTap([] {});
    Renderer renderer(10, 10);
    const auto scaleAfter = [&](float seconds) {
        wait(seconds);
        // Draws the node by hand with a default state, so that any scale other than 1 comes from
        // the node itself. The tiny renderer is enough because draw() here paints nothing.
        button.visit(renderer, {});
        return button.scale;
    };
    touch(Phase::Began, {50, 50});
    EXPECT_LT(scaleAfter(0.2f), 1);
    touch(Phase::Ended, {50, 50});
    // Compared exactly: the effect has to end at full size, not just close to it.
    EXPECT_EQ(scaleAfter(1), 1);
}

TEST_F(InputTest, NodeRemovedByTapHandlerIsNotTapped) {
    const auto low = pad("low", {0, 0}).shared_from_this();
    // Both nodes hold the touch, as `top` doesn't swallow it, and `top` is served first. Its
    // handler removes `low`, which must then get a cancel instead of its tap. The logging of `top`
    // is replaced here, so only "lowx " appears.
    pad("top", {0, 0}).setTouch({.onEnded = [&](const Touch&) { low->removeFromParent(); }, .isSwallow = false});
    tapAt({50, 50});
    EXPECT_EQ(log, "lowx ");
}

TEST_F(InputTest, DragInListScrollsAndDoesNotTapRow) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 200}));
    list.setPosition(100, 100);
    std::vector<ScrollView::Event> events;
    list.setScrollHandler([&](ScrollView::Event event) { events.push_back(event); });
    for (int i = 0; i < 6; ++i) {
        auto row = std::make_shared<Node>();
        row->setContentSize({200, 100});
        row->onTap([this, i] { log += std::to_string(i); });
        list.pushNode(row);
    }
    EXPECT_EQ(list.getInnerSize().height, 600);
    // The list covers 100 to 300 in both directions. Row 0 is at the top, at y from 200 to 300, so
    // this tap hits it.
    tapAt({200, 250});
    EXPECT_EQ(log, "0");
    drag({200, 120}, {200, 220}, 0.5f);
    EXPECT_EQ(log, "0");
    // At the top, the inner position is 200 - 600 = -400. The drag by 100 raises it to -300, plus
    // a little glide, which the tolerance covers.
    EXPECT_NEAR(list.getInnerPosition().y, -300, 12);  // the list still glides a little
    // The glide has to be over, or it could move the list away from the bottom again.
    wait(2);
    list.scrollToBottom();
    EXPECT_EQ(list.getInnerPosition().y, 0);
    EXPECT_EQ(events.back(), ScrollView::Event::BottomReached);
    // At the bottom, row 5 fills y from 100 to 200 of the scene.
    tapAt({200, 150});
    EXPECT_EQ(log, "05");
    // The list ignores a horizontal drag.
    drag({150, 150}, {190, 152}, 0.1f);
    // The drag goes 40 to the side and only 2 up, and it must not move the rows at all.
    EXPECT_EQ(list.getInnerPosition().y, 0);
}

TEST_F(InputTest, ListDoesNotScrollBeyondRowsWhenPanelShrinks) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 400}));
    // Nothing has been pushed yet, so the inner size has to follow the panel from 400 down to 200
    // instead of keeping the old height.
    list.setContentSize({200, 200});
    EXPECT_EQ(list.getInnerSize().height, 200) << "an empty list can't scroll";
    for (int i = 0; i < 3; ++i) {
        auto row = std::make_shared<Node>();
        row->setContentSize({200, 50});
        list.pushNode(row);
    }
    // The three rows need 150, less than the panel's 160. The inner area is at least as high as
    // the panel, and the rows hang from its top edge.
    list.setContentSize({200, 160});
    EXPECT_EQ(list.getInnerSize().height, 160);
    EXPECT_EQ(list.getItems().front()->worldBox().getMaxY(), list.worldBox().getMaxY())
        << "the first row must stay at the top";
}

TEST_F(InputTest, WheelScrollsListUnderMouseUnlessCovered) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 200}));
    for (int i = 0; i < 6; ++i) {
        auto row = std::make_shared<Node>();
        row->setContentSize({200, 100});
        // Makes the rows touchable, so the wheel first meets a row and has to find its way to the
        // list around it.
        row->onTap([] {});
        list.pushNode(row);
    }
    Input& input = Application::instance().input();
    const float top = list.getInnerPosition().y;
    input.wheel(scene(), {100, 100}, -1);
    const float scrolled = list.getInnerPosition().y;
    EXPECT_GT(scrolled, top);
    // Each of the two obstacles is tried separately: first a list that takes no touches, then,
    // with touches allowed again, a pad from 50 to 150 that covers the mouse at {100, 100}.
    list.setTouchEnabled(false);
    input.wheel(scene(), {100, 100}, -1);
    EXPECT_EQ(list.getInnerPosition().y, scrolled);
    list.setTouchEnabled(true);
    pad("cover", {50, 50});
    input.wheel(scene(), {100, 100}, -1);
    EXPECT_EQ(list.getInnerPosition().y, scrolled);
}

TEST_F(InputTest, WheelScrollsHorizontalListUnlessInsideVerticalList) {
    auto& map = scene().add(std::make_shared<Node>());
    map.setContentSize({960, 540});
    bool isZoomed = false;
    // The wheel reaches a node with setTouches() as moved touches, so the flag shows whether a
    // turn of the wheel got as far as the map.
    map.setTouches({.onMoved = [&](const std::vector<Touch>&) { isZoomed = true; }});
    const auto stripIn = [](Node& parent) -> ScrollView& {
        auto& strip = parent.add(std::make_shared<ScrollView>(Size{200, 100}, ScrollView::Direction::Horizontal));
        strip.setInnerSize({600, 100});
        return strip;
    };
    ScrollView& strip = stripIn(scene());
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 200}));
    list.setPosition(300, 0);
    list.setInnerSize({200, 600});
    ScrollView& inner = stripIn(list.getInner());
    // Brings the inner area to y = 0, so that the nested strip at its bottom lies below the mouse
    // at {400, 50}. It also leaves room to scroll back up.
    list.scrollToBottom();
    Input& input = Application::instance().input();
    input.wheel(scene(), {100, 50}, -1);
    // One step of the wheel is 60 points, applied sideways because no vertical list surrounds this
    // strip. Within the vertical list, the same step moves the list, and the nested strip stays at
    // 0.
    EXPECT_EQ(strip.getInnerPosition().x, -60);
    input.wheel(scene(), {400, 50}, 1);
    EXPECT_EQ(inner.getInnerPosition().x, 0);
    EXPECT_EQ(list.getInnerPosition().y, -60);
    EXPECT_FALSE(isZoomed);
    // Only the map is at x = 700, as the strip ends at 200 and the list at 500.
    input.wheel(scene(), {700, 50}, 1);
    EXPECT_TRUE(isZoomed);
}

TEST_F(InputTest, ListArrowsScrollByPage) {
    for (const auto direction : {ScrollView::Direction::Vertical, ScrollView::Direction::Horizontal}) {
        const bool isLying = direction == ScrollView::Direction::Horizontal;
        SCOPED_TRACE(isLying);
        auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 200}, direction));
        // The pads fill the whole inner area, so any tap that an arrow lets through would show up
        // in the log.
        for (int i = 0; i < 6; ++i) pad(std::to_string(i), {}, {}, &list.getInner()).setContentSize({1000, 1000});
        list.setInnerSize(isLying ? Size{1000, 0} : Size{0, 1000});
        // Waits until the page has turned and returns the distance from the beginning. A
        // horizontal list begins at x = 0 and goes negative; a vertical one begins at y = 200 -
        // 1000 = -800, so 800 is added.
        const auto scrolled = [&] {
            wait(0.5f);
            return isLying ? -list.getInnerPosition().x : 800 + list.getInnerPosition().y;
        };
        // `on` is at the edge where the list continues, `back` at the opposite one. Vertical lists
        // continue downwards, hence y = 15 for `on`.
        const Vec on = isLying ? Vec{185, 100} : Vec{100, 15}, back = isLying ? Vec{15, 100} : Vec{100, 185};
        auto& below = list.getInner().add(std::make_shared<Button>());
        below.setAnchorPoint({0.5f, 0.5f});
        // Converts the scene position to the inner area: in the vertical list, {100, 15} - {0,
        // -800} = {100, 815}. The button thus starts exactly below the arrow.
        below.setPosition(on - list.getInnerPosition());
        below.onTap([this] { log += "below! "; });
        EXPECT_TRUE(findUntappableButtons(list).empty()) << "a button below an arrow can be scrolled into view";
        tapAt(on);
        // A page is 160 of the 200 visible points, so a part of the old page stays in view.
        EXPECT_NEAR(scrolled(), 160, 1);
        tapAt(on);
        EXPECT_NEAR(scrolled(), 320, 1);
        tapAt(back);
        EXPECT_NEAR(scrolled(), 160, 1);
        EXPECT_EQ(log, "") << "the arrows must not let taps pass to the rows";
        tapAt(back);
        // Called only for its pause. The list must have arrived at 0 before the next tap.
        scrolled();
        tapAt(back);  // the list is already at its beginning
        // At the beginning there is no arrow for going back, so the tap reaches the row below it.
        // Taking the text out also leaves an empty log for the second direction.
        EXPECT_NE(std::exchange(log, ""), "");
        list.removeFromParent();
    }
}

TEST_F(InputTest, ShortListStaysWhenPageTurns) {
    for (const auto direction : {ScrollView::Direction::Vertical, ScrollView::Direction::Horizontal}) {
        auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 200}, direction));
        list.turnPage(1);
        wait(0.5f);
        // Without content there is nowhere to go, so turning the page must leave the inner
        // position at zero in both directions.
        EXPECT_EQ(list.getInnerPosition(), Vec{});
    }
}

TEST_F(InputTest, MouseDragsScrollBarAndFingerDragsRows) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 216}));
    list.setInnerSize({0, 2160});
    // Returns how far the list went during the drag and how far it went on after the release. At
    // the top, the inner position is 216 - 2160 = -1944, so adding 1944 gives the way from the
    // top.
    const auto pull = [&](int id, Vec from, float way) {
        list.scrollToTop();
        touch(Phase::Began, from, id);
        for (int i = 1; i <= 10; ++i) touch(Phase::Moved, from + Vec{0, way * static_cast<float>(i) / 10}, id);
        touch(Phase::Ended, from + Vec{0, way}, id);
        const float before = list.getInnerPosition().y;
        wait(1);
        return std::pair(2160 - 216 + before, list.getInnerPosition().y - before);
    };
    // x = 192 is on the scroll bar at the right edge. Moving the mouse by 88 must scroll by 1944 /
    // 2 = 972, and the bar must not glide after the release.
    const auto [way, glide] = pull(Touch::kMouse, {192, 200}, -88);
    EXPECT_NEAR(way, (2160 - 216) / 2, 1) << "half of the scroll bar is half of the list";
    EXPECT_EQ(glide, 0);
    EXPECT_GT(pull(Touch::kMouse, {150, 100}, 60).first, 40);
    // The same place with a finger drags the rows instead. Pulling down at the top of the list has
    // no effect, whereas the mouse would have moved the bar; pulling up scrolls as usual.
    EXPECT_EQ(pull(0, {192, 100}, -60).first, 0);
    EXPECT_GT(pull(0, {192, 100}, 60).first, 40);
}

TEST_F(InputTest, ListSendsEndedEventOnceWhenItStops) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 200}));
    list.setInnerSize({200, 5000});
    int ends = 0;
    list.setScrollHandler([&](ScrollView::Event event) { ends += event == ScrollView::Event::Ended; });
    // Each movement is made twice, first undisturbed and then stopped by a finger. `ends` is 0 and
    // then 1, so the scrolling to a percentage goes to 0 and then to 50 and has a way to go the
    // second time.
    const std::pair<const char*, std::function<void()>> movements[] = {
        {"a fling", [&] { drag({100, 50}, {100, 150}, 0.1f); }},
        {"by itself", [&] { list.scrollToPercent(50 * static_cast<float>(ends), 0.3f); }},
        {"the wheel", [&] { list.onWheel(-1); }},
    };
    for (const auto& [what, move] : movements) {
        SCOPED_TRACE(what);
        ends = 0;
        move();
        wait(5);
        EXPECT_EQ(ends, 1);
        // If a finger stops the list, the event is sent when the finger is lifted.
        move();
        wait(0.1f);
        touch(Phase::Began, {100, 100});
        // Read after the frame that has handled the finger. From there on, the list must stand
        // still until the finger is lifted, and then the second Ended event follows.
        const float held = list.getInnerPosition().y;
        wait(0.3f);
        EXPECT_EQ(list.getInnerPosition().y, held);
        touch(Phase::Ended, {100, 100});
        wait(0.1f);
        EXPECT_EQ(ends, 2);
    }
}

TEST_F(InputTest, PagesFollowFingerInScaledPanel) {
    auto& panel = scene().add(std::make_shared<Node>());
    // At half scale, a page of 600 is 300 wide on the screen. Finger movements are in screen
    // points, so the pages have to convert them.
    panel.setScale(0.5f);
    auto& pages = panel.add(std::make_shared<PageView>(Size{600, 200}));
    for (int i = 0; i < 3; ++i) {
        auto page = std::make_shared<Node>();
        page->setContentSize({600, 200});
        pages.addPage(page);
    }
    const Node& first = *pages.getChildren().front()->getChildren().front();
    // Kept as a number because the page itself is removed by clear() further down, while the place
    // is needed for comparison at the end.
    const float x = first.worldBox().x;
    touch(Phase::Began, {200, 50});
    touch(Phase::Moved, {140, 50});
    // 60 on the screen is 120 within the panel. Without the conversion, the page would move by
    // only 30 and lag behind the finger.
    EXPECT_FLOAT_EQ(first.worldBox().x, x - 60);
    touch(Phase::Ended, {140, 50});
    // Pages are counted from 0, so this is the second one.
    EXPECT_EQ(pages.getCurrentPage(), 1);
    // The finger touches the page while it still moves.
    touch(Phase::Began, {200, 50});
    touch(Phase::Moved, {220, 50});
    const float held = first.worldBox().x;
    wait(0.5f);
    // The page was still on its way when the finger caught it, and it must not go on while it is
    // held. After the release it settles at x - 300, one page further.
    EXPECT_EQ(first.worldBox().x, held);
    touch(Phase::Ended, {220, 50});
    wait(0.5f);
    EXPECT_FLOAT_EQ(first.worldBox().x, x - 300);

    pages.setTouchEnabled(false);
    drag({200, 50}, {20, 50});
    EXPECT_EQ(pages.getCurrentPage(), 1);
    pages.clear();
    EXPECT_EQ(pages.getPageCount(), 0);
    auto page = std::make_shared<Node>();
    page->setContentSize({600, 200});
    pages.addPage(page);
    // Page 1 was current before clear(). The new page has to appear at the first place, not where
    // the old scroll position would put it.
    EXPECT_FLOAT_EQ(page->worldBox().x, x);
}

TEST_F(InputTest, RemovedRowLeavesNoGapAndKeepsScrollPosition) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 200}));
    std::vector<std::shared_ptr<Node>> rows;
    for (int i = 0; i < 8; ++i) {
        rows.push_back(std::make_shared<Node>());
        rows.back()->setContentSize({200, 50});
        list.pushNode(rows.back());
    }
    // Eight rows of 50 make 400, so the top is at 200 - 400 = -200. At -150 the list is scrolled
    // by one row, and rows[0] is hidden.
    list.setInnerPosition({0, -150});  // rows[1] to rows[4] are visible
    const float top = rows[1]->worldBox().y;
    list.removeNode(*rows[2]);
    EXPECT_EQ(rows[2]->getParent(), nullptr);
    // The list loses 50 of its height, so its inner position has to change for the visible rows to
    // stay. rows[1] keeps its place, and rows[3] moves up from top - 100 to top - 50.
    EXPECT_EQ(rows[1]->worldBox().y, top);
    EXPECT_EQ(rows[3]->worldBox().y, top - 50);
    // The names follow the current order and are given anew after a removal, so the third place
    // now belongs to rows[3].
    EXPECT_EQ(list.find("scrollNode2"), rows[3].get());
    EXPECT_EQ(list.getInnerSize().height, 350);
    // Removing a row that is no longer in the list has no effect; the seven others stay.
    list.removeNode(*rows[2]);
    EXPECT_EQ(list.getItems().size(), 7u);
    // The rows are transparent as soon as the call returns and fade in afterwards. After one
    // second, even the last row has to be fully visible.
    list.runItemAppearAction();
    EXPECT_EQ(rows[3]->getOpacity(), 0);
    wait(1);
    EXPECT_EQ(rows[7]->getOpacity(), 255);
}

TEST_F(InputTest, VerticalDragOnHorizontalStripScrollsOuterList) {
    auto& list = scene().add(std::make_shared<ScrollView>(Size{200, 200}));
    std::vector<ScrollView*> strips;
    for (int i = 0; i < 6; ++i) {
        auto strip = std::make_shared<ScrollView>(Size{200, 100}, ScrollView::Direction::Horizontal);
        auto wide = std::make_shared<Node>();
        wide->setContentSize({600, 100});
        strip->pushNode(wide);
        // Plain pointers are enough here, as the list keeps the strips alive.
        strips.push_back(strip.get());
        list.pushNode(strip);
    }
    const float top = list.getInnerPosition().y;
    drag({100, 50}, {100, 150}, 0.3f);
    // The finger went 100 up, starting on a horizontal strip. The outer list has to take over this
    // drag, and 80 leaves some room for the distance before a drag is recognised.
    EXPECT_GT(list.getInnerPosition().y, top + 80);
    wait(2);
    list.scrollToTop();
    // Starts on the first strip, which fills y from 100 to 200 after scrolling to the top. This
    // time the strip moves and the list stays.
    drag({150, 150}, {50, 150}, 0.3f);
    EXPECT_LT(strips[0]->getInnerPosition().x, -80);
    EXPECT_EQ(list.getInnerPosition().y, top);
}

TEST_F(InputTest, MapReceivesAllFingersAndDragOnMapIsNoTap) {
    auto& map = scene().add(std::make_shared<Node>());
    map.setContentSize({960, 540});
    size_t maxWidth = 0;
    // Remembers the largest number of fingers that arrived in one call, so separate calls for
    // single fingers wouldn't reach 2.
    map.setTouches(
        {.onMoved = [&](const std::vector<Touch>& touches) { maxWidth = std::max(maxWidth, touches.size()); }});
    pad("house", {100, 100}, {}, &map);
    tapAt({150, 150});
    EXPECT_EQ(log, "house! ");
    log.clear();
    wait(1);
    Input& input = Application::instance().input();
    touch(Phase::Began, {150, 150}, 1);
    touch(Phase::Began, {500, 150}, 2);
    // Both moves are pushed before a single frame, so the map can see them together.
    input.push(Phase::Moved, 1, {170, 150});
    input.push(Phase::Moved, 2, {480, 150});
    frame();
    EXPECT_EQ(maxWidth, 2u);
    touch(Phase::Ended, {170, 150}, 1);
    touch(Phase::Ended, {480, 150}, 2);
    // The first finger ends at {170, 150}, still on the house, yet the drag on the map has
    // cancelled its tap. The second finger began beside the house and adds nothing.
    EXPECT_EQ(log, "housex ");
}

// ---------------------------------------------------------------- widgets

TEST_F(InputTest, TextInputLimitsLengthAndHidesPasswords) {
    auto& input = scene().add(std::make_shared<TextInput>());
    input.setPosition(300, 300);
    input.setMaxLength(4);
    Input& keys = Application::instance().input();
    // No text input has the focus yet, so these letters must not end up in it.
    keys.text("lost");
    EXPECT_EQ(input.getString(), "");
    tapAt({300, 300});
    keys.text("刘备");
    // Two of four characters are used, so only "玄德" fits and the rest is cut off. The whole text
    // isn't refused.
    keys.text("玄德公");
    EXPECT_EQ(input.getString(), "刘备玄德");
    // Puts the cursor before "德", so Backspace takes "玄" out of the middle.
    keys.key("Left", true);
    keys.key("Backspace", true);
    EXPECT_EQ(input.getString(), "刘备德");
    keys.key("Ctrl+A", true);
    // Must leave the selection from Ctrl+A alone; otherwise the text that follows would be
    // appended instead of replacing it.
    keys.key("A", true);  // the key event comes before the text
    keys.text("曹操");
    EXPECT_EQ(input.getString(), "曹操");
    keys.key("Ctrl+A", true);
    // Ends the selection and leaves the cursor at the end, so the next character is appended.
    keys.key("Right", true);
    keys.text("德");
    EXPECT_EQ(input.getString(), "曹操德");
    keys.key("Ctrl+A", true);
    keys.key("Backspace", true);
    EXPECT_EQ(input.getString(), "");
    keys.text("刘备德");
    input.setPassword(true);
    std::string shown;
    // Collects the text of all labels below a node, however deep they are. It is a std::function
    // because it has to call itself.
    std::function<void(const Node&)> read = [&](const Node& node) {
        if (const auto* label = dynamic_cast<const Label*>(&node)) shown += label->getString();
        for (const auto& child : node.getChildren()) read(*child);
    };
    read(input);
    EXPECT_EQ(shown.find("刘"), std::string::npos);
    // The return value says whether the key was used. The second Escape returns false, so
    // something else may react to it.
    EXPECT_TRUE(keys.key("Escape", true)) << "the first Escape only ends the input";
    EXPECT_FALSE(input.hasFocus());
    EXPECT_FALSE(keys.key("Escape", true));
    tapAt({300, 300});
    tapAt({900, 10});
    EXPECT_FALSE(input.hasFocus());

    tapAt({300, 300});
    // Keeps the input alive after its removal, so that its text can be checked. Removing it must
    // also take it out of the way of the keyboard.
    const auto hold = input.shared_from_this();
    input.removeFromParent();
    keys.text("公");
    EXPECT_EQ(input.getString(), "刘备德");
}

TEST_F(InputTest, ClickSelectsTextThatPlayerHasNotChanged) {
    auto& input = scene().add(std::make_shared<TextInput>());
    input.setPosition(300, 300);
    Input& keys = Application::instance().input();
    input.setString("dev");
    // The second tap must not drop the selection made by the first, so "刘备" replaces "dev"
    // completely.
    for (int click = 0; click < 2; ++click) tapAt({300, 300});
    keys.text("刘备");
    EXPECT_EQ(input.getString(), "刘备");
    // Now the player has typed the text, so a tap only places the cursor and the next character is
    // appended.
    tapAt({300, 300});
    keys.text("德");
    EXPECT_EQ(input.getString(), "刘备德");
    // The greater height gives an input with several lines. There a tap doesn't select the text,
    // even though code has set it.
    input.setContentSize({240, 80});
    input.setString("桃园");
    tapAt({300, 300});
    keys.text("结义");
    EXPECT_EQ(input.getString(), "桃园结义") << "a text of several lines";
}

TEST_F(InputTest, TabLeavesHiddenTextInput) {
    TextInput* inputs[3];
    for (TextInput*& input : inputs) input = &scene().add(std::make_shared<TextInput>());
    Input& keys = Application::instance().input();
    inputs[2]->focus();
    // The focused input becomes hidden. Tab has to leave it for the first one, then go to the
    // second, and then skip the hidden third one and return to the first.
    inputs[2]->setVisible(false);
    keys.key("Tab", true);
    EXPECT_TRUE(inputs[0]->hasFocus());
    keys.key("Tab", true);
    EXPECT_TRUE(inputs[1]->hasFocus());
    keys.key("Tab", true);
    EXPECT_TRUE(inputs[0]->hasFocus());
}

TEST_F(InputTest, LongTextScrollsToCursor) {
    auto& input = scene().add(std::make_shared<TextInput>());
    input.setPosition(300, 300);
    input.setContentSize({240, 80});
    const auto isLabel = [](const auto& child) { return dynamic_cast<const Label*>(child.get()) != nullptr; };
    // The first label among the children is the one that shows the text. The two stars go from the
    // iterator to the shared pointer and on to the node.
    const Node& text = **std::ranges::find_if(input.getChildren(), isLabel);
    Input& keys = Application::instance().input();
    tapAt({300, 300});
    for (int i = 0; i < 100; ++i) keys.text("字");
    // The cursor is at the end, so the lower edge of the text must not lie below the box. After
    // Home, the upper edge must not lie above it, which brings the first line into view.
    EXPECT_GE(text.worldBox().y, input.worldBox().y);
    keys.key("Home", true);
    EXPECT_LE(text.worldBox().getMaxY(), input.worldBox().getMaxY());
}

TEST_F(InputTest, TextInputTreatsEmojiAsOneCharacter) {
    auto& input = scene().add(std::make_shared<TextInput>());
    input.focus();
    Input& keys = Application::instance().input();
    // Each of these is one picture made of several code points: two for the hand with its skin
    // tone, two for the flag, and five for the family, with its joiners.
    const std::string thumb = "👍🏽", flag = "🇨🇳", family = "👨‍👩‍👧";
    keys.text("刘" + thumb + flag + family);
    keys.key("Backspace", true);
    EXPECT_EQ(input.getString(), "刘" + thumb + flag);
    // The cursor is behind the flag. Two steps to the left pass the flag and the hand as wholes,
    // so Delete removes the hand with its skin tone.
    keys.key("Left", true);
    keys.key("Left", true);
    keys.key("Delete", true);
    EXPECT_EQ(input.getString(), "刘" + flag);
    keys.key("Right", true);
    input.setMaxLength(8);  // The server counts each part of an emoji.
    // The limit counts code points: 1 + 2 for "刘" and the flag, and 5 for the family, make exactly
    // 8. The second flag no longer fits and is left out as a whole.
    keys.text(family + flag);
    EXPECT_EQ(input.getString(), "刘" + flag + family);
}

TEST_F(InputTest, CheckBoxHandlerReceivesNewState) {
    auto& box = scene().add(std::make_shared<CheckBox>());
    box.setPosition(300, 300);
    std::vector<bool> told;
    box.setHandler([&told](bool selected) { told.push_back(selected); });
    tapAt({300, 300});
    EXPECT_TRUE(box.isSelected());
    tapAt({300, 300});
    // The handler gets the state after the change, once for each tap.
    EXPECT_EQ(told, (std::vector{true, false}));
}

TEST_F(InputTest, FocusEndsWhenUnusedTextInputIsDestroyed) {
    // The only owner is a temporary that dies at the end of this statement, so Input must not keep
    // a pointer to it.
    std::make_shared<TextInput>()->focus();
    EXPECT_EQ(Application::instance().input().focus(), nullptr);
}

TEST_F(InputTest, SliderUsesValueReturnedByHandler) {
    auto& slider = scene().add(std::make_shared<Slider>(Size{200, 26}));
    slider.setPosition(300, 300);
    // The handler may correct the value that the player wants. Setting a value from code goes past
    // it, which is why 0.2 stays.
    slider.setHandler([](float wanted) { return wanted < 0.5f ? 0.5f : wanted; });
    slider.setValue(0.2f);  // code can set any value
    EXPECT_FLOAT_EQ(slider.getValue(), 0.2f);
    // The slider is 200 wide around x = 300, so x = 210 is close to its left end and the handler
    // raises the value to 0.5. The next drag goes beyond the right end and stops at 1.
    drag({300, 300}, {210, 300});
    EXPECT_FLOAT_EQ(slider.getValue(), 0.5f);
    drag({300, 300}, {500, 300});
    EXPECT_FLOAT_EQ(slider.getValue(), 1);
}

TEST(LabelTest, BreaksLinesWhereBothScriptsAllow) {
    const Label::Style narrow{.size = 20, .width = 100};
    // At size 20, five of these characters fill a line of 100, so ten make exactly two lines.
    EXPECT_EQ(Label("一二三四五六七八九十", narrow).getLineCount(), 2);
    EXPECT_EQ(Label("一二三四五，六七", narrow).getLineCount(), 2);
    // A line must not begin with a comma.
    const Label comma("一二三四五，六", narrow);
    // The comma would be the first character of the second line. It has to take the character
    // before it along; letting it stick out beyond the width isn't allowed.
    EXPECT_LE(comma.getContentSize().width, 100);
    EXPECT_EQ(Label("one two three four", {.size = 20, .width = 90}).getLineCount(), 3);
    // The box is as wide as its longest line. Equal widths mean that the break is at the space and
    // not next to an accented letter.
    EXPECT_EQ(Label("aa résumé", {.size = 20, .width = 75}).getContentSize().width,
              Label("résumé", {.size = 20}).getContentSize().width);
    EXPECT_EQ(Label("a\n\nb", narrow).getLineCount(), 3);
    EXPECT_LE(Label("一二三四五六七八九十", {.size = 20, .width = 100, .indent = 15}).getContentSize().width, 100);
    // A word without any place to break is split anyway when it is too long for a line.
    EXPECT_GT(Label("Wwwwwwwwwwwwwwwwwwwwwwww", narrow).getLineCount(), 1);
}

TEST(LabelTest, CenteredTextIsSplitIntoEvenLines) {
    const Label::Style left{.size = 20, .width = 100}, centred{.size = 20, .width = 100, .align = Label::Align::Center};
    const Label one("一二三四五六", left), even("一二三四五六", centred);
    EXPECT_EQ(one.getLineCount(), even.getLineCount());
    // Left-aligned, six characters would be split into 5 + 1. Centred text keeps the two lines but
    // splits them into 3 + 3, so the box is as wide as three characters.
    EXPECT_FLOAT_EQ(even.getContentSize().width, Label("一二三", Label::Style{.size = 20}).getContentSize().width);
    // The line break in the text stays: one line for "一" and two even lines for the other six
    // characters.
    EXPECT_EQ(Label("一\n二三四五六七", centred).getLineCount(), 3);
}

TEST(LabelTest, LongNameGetsSmallerLetters) {
    const Label::Style plain{.size = 20}, narrow{.size = 20, .maxWidth = 100};
    EXPECT_EQ(Label("刘玄德", narrow).getContentSize(), Label("刘玄德", plain).getContentSize());
    Label name("诸葛孔明大先生", narrow);
    // Seven characters of size 20 would need about 140, so the letters shrink until the line fits
    // into 100. The height of the label stays that of full-size text.
    EXPECT_NEAR(name.getContentSize().width, 100, 1);
    EXPECT_EQ(name.getContentSize().height, Label("刘", plain).getContentSize().height)
        << "the text must stay in one line";
    // A short text after a long one has to get its full size back.
    name.setString("刘");
    EXPECT_EQ(name.getContentSize(), Label("刘", plain).getContentSize());
}

TEST(LabelTest, LargeAmountsHaveCommasButNamesDoNot) {
    const auto width = [](Font font, const char* text) {
        return Label(text, Label::Style{.font = font}).getContentSize().width;
    };
    // The label adds commas only to what it shows, so its width exceeds that of the raw text by
    // one comma for each group. For example, "+1284000/20000" becomes "+1,284,000/20,000", three
    // commas. Four digits, decimals, times and digits directly after letters stay as they are.
    const float comma = Fonts::widthOf(Font::SB, 18, ",");
    const std::tuple<const char*, int> cases[] = {{"9999", 0},     {"10000", 1},     {"+1284000/20000", 3},
                                                  {"0.123456", 0}, {"刘备12345", 0}, {"a12345", 0},
                                                  {"12:34:56", 0}, {"X 20000", 1}};
    for (const auto& [text, commas] : cases)
        EXPECT_NEAR(width(Font::SB, text) - Fonts::widthOf(Font::SB, 18, text), float(commas) * comma, 0.01f) << text;
    // The same digits in this font get no comma at all.
    EXPECT_FLOAT_EQ(width(Font::S, "12345"), Fonts::widthOf(Font::S, 18, "12345"));
}

TEST(LabelTest, CharactersOfPlayersCannotHideOrTurnRestOfLine) {
    // Malformed UTF-8, separators that could break the line, and controls that could turn its
    // direction. Each must appear as something visible without affecting the characters around it.
    for (const std::string odd : {"\x80", "\xEF\xBF\xBF", "\xED\xA0\x80", "\xF8\x88\x80\x80", "\u2028", "\u2029",
                                  "\u202E", "\u2066", "\u2069"}) {
        SCOPED_TRACE(testing::PrintToString(odd));
        const Label name("刘备"), label("刘" + odd + "备abc");
        EXPECT_EQ(label.getLineCount(), 1);
        EXPECT_GT(label.getContentSize().width, Label("刘备abc").getContentSize().width);
        // Positions count bytes of the shown text, which may differ from the given one. The last
        // three bytes are "abc", so end - 3 is before "a" and end - 1 before "c"; growing x means
        // that they still run from left to right.
        const size_t end = label.getShownText().size();
        EXPECT_LT(label.getCursorPlace(end - 3).x, label.getCursorPlace(end - 1).x);
    }
}

TEST(LabelTest, MissingCharacterIsDrawnInOtherFont) {
    constexpr int kWidth = 140;
    const auto draw = [](const std::string& text, Font font, float x = 0) {
        Canvas canvas({kWidth, 60}, 1);
        canvas.text(text, x, 30, 30, kWhite, {.font = font});
        return canvas.take().rgba;
    };
    for (const Font font : {Font::K, Font::S, Font::SB}) {
        SCOPED_TRACE(static_cast<int>(font));
        const auto nowhere = draw("\U0010ABCD", font);  // No font has this character, so an empty box replaces it.
        EXPECT_NE(draw("ღ", font), nowhere);
        const auto heart = draw("😍", font);
        bool isRed = false;
        // Four bytes per pixel, red first. The text is drawn in white, so a pixel with much red
        // and little green can only come from a coloured picture.
        for (size_t i = 0; i < heart.size(); i += 4) isRed = isRed || (heart[i] > 200 && heart[i + 1] < 100);
        EXPECT_TRUE(isRed);
        // The following character is at the place that the width of the emoji gives it.
        const float x = Fonts::widthOf(font, 30, "刘😍");
        // The last character is drawn once within the line and once alone at the measured x. From
        // there to the right edge, both pictures must agree within rounding.
        const auto line = draw("刘😍备", font), name = draw("备", font, x);
        for (int y = 0; y < 60; ++y) {
            for (auto i = static_cast<size_t>(y * kWidth + std::lround(x)) * 4; i < size_t(y + 1) * kWidth * 4; ++i)
                ASSERT_NEAR(line[i], name[i], 1) << "in row " << y;
        }
    }
}

// Without them, "县尉Ⅰ" would look like "县尉 |".
TEST(LabelTest, RomanNumeralsHaveSerifs) {
    constexpr int kSize = 60;
    for (const Font font : {Font::K, Font::S, Font::SB}) {
        SCOPED_TRACE(static_cast<int>(font));
        Canvas canvas({kSize, kSize}, 1);
        canvas.text("Ⅰ", 10, kSize / 2, 40, kWhite, {.font = font});
        const auto pixels = canvas.take().rgba;
        std::vector<int> widths;  // of the rows from top to bottom
        for (size_t row = 0; row < kSize; ++row) {
            int width = 0;
            // Counts the pixels of a row whose alpha, the fourth byte, is above 100. Empty rows
            // are skipped, so the first entry is the top edge of the numeral.
            for (size_t x = 0; x < kSize; ++x) width += pixels[(row * kSize + x) * 4 + 3] > 100;
            if (width > 0) widths.push_back(width);
        }
        // Stops here if hardly anything was drawn, since the next line reads the first and the
        // middle entry.
        ASSERT_GT(widths.size(), 20u);
        // A plain stroke is equally wide from top to middle; serifs make the top row clearly
        // wider.
        EXPECT_GT(widths.front(), widths[widths.size() / 2] + 4);
        EXPECT_FLOAT_EQ(Fonts::widthOf(font, 20, "县尉Ⅰ"), Fonts::widthOf(font, 20, "县尉一"));
    }
}

TEST(LabelTest, EmojiOfSeveralCharactersIsOnePicture) {
    for (const char* emoji : {"👍🏽", "🇨🇳", "👨‍👩‍👧"})
        EXPECT_EQ(Fonts::widthOf(Font::S, 18, emoji), Fonts::widthOf(Font::S, 18, "👍")) << emoji;
}

TEST(LabelTest, ArabicRunsFromRightToLeftInChineseLine) {
    const Label label("刘مرحبا备");
    // Byte positions: "刘" takes 0 to 3, the five Arabic letters take two bytes each up to 13, and
    // "备" follows. Within the Arabic word, x must fall as the position grows from 5 to 11.
    const auto x = [&](size_t position) { return label.getCursorPlace(position).x; };
    EXPECT_GT(x(5), x(7));
    EXPECT_GT(x(7), x(11));
    EXPECT_GT(x(13), x(5)) << "备 is at the right";
}

TEST(LabelTest, ColourTagsWorkOnlyInRichTexts) {
    Label label;
    label.setRichText("<A2>12<A0> 个");
    Label plain("12 个");
    // The tags take no space, so only "12 个" is measured.
    EXPECT_EQ(label.getContentSize(), plain.getContentSize());
    // escape() keeps the tag in the player's text as plain letters, so it is as wide as in a
    // normal label, which doesn't interpret tags.
    label.setRichText("名: " + Label::escape("<R0>刘"));
    EXPECT_EQ(label.getContentSize(), Label("名: <R0>刘").getContentSize());
}
