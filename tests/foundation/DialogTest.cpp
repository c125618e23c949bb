/*
 * Tests how dialogs open, stack, take taps and close, alone and together with tips, rewards, tabs
 * and queued pop-ups. Most tests open a dialog in the current scene, let time pass with wait() or
 * frame(), and then tap or press Escape. The exact waits matter, because a dialog that is opening
 * or closing ignores taps and because a repeated click at the same place counts only after a
 * while. A closed dialog is soon destroyed, so tests that look at it afterwards hold a shared
 * pointer. The last part covers dialogs that wait for each other or for an announcement.
 */
#include "Dialog.h"

#include <nlohmann/json.hpp>

#include "Login/ReloginUI.h"
#include "NodeUI.h"
#include "NodeView.h"
#include "Questions/CostConfirmPanel.h"
#include "Questions/TerrCommonConfirmPanel.h"
#include "Rewards/RewardPanel.h"
#include "UI/ConfirmBox.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/PopDialogManager.h"
#include "Util/NodeUtil.h"
#include "platform/Audio.h"
#include "platform/Clock.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Skeleton.h"
#include "platform/Widgets.h"
#include "support/GameTest.h"

namespace {

// Records which dialogs open and close.
struct Watcher : Listener {
    // One string holds both kinds of events, so a test can compare their order as well as their
    // number.
    std::string heard;
    Watcher() {
        listen(dialog_open, [this](Dialog* const& dialog) { heard += "+" + dialog->getName(); });
        listen(dialog_close, [this](Dialog* const& dialog) { heard += "-" + dialog->getName(); });
    }
};

// A tab page with a size, so that its centre differs from its corner when a test checks that it is
// centred.
struct Page : Node {
    Page() { setContentSize({100, 50}); }
};

// A dialog with tabs that writes each switch into a string. The page "shut" is refused, any other
// name gets a new page.
class TabPanel : public Dialog {
public:
    TabPanel() {
        fileName = "UI/ConfirmPanel";
        // The Escape test has three of these open at once. Without this, each new one would
        // replace the one before.
        isMultDialog = true;
    }
    Permission canOpenTabNode(const std::string& name) override {
        return name == "shut" ? Permission{false, "invalidAction"} : Permission{};
    }
    std::shared_ptr<Node> createTabNode(const std::string&) override { return std::make_shared<Page>(); }
    void onTabNodeSwitchIn(Node&, const std::string& name) override { switches += "+" + name; }
    void onTabNodeSwitchOut(Node&, const std::string& name) override { switches += "-" + name; }
    std::string switches;
};

// Clicks while a dialog opens or closes. Those that reach the scene below are counted.
class ClicksTest : public GameTest {
protected:
    struct Panel : Dialog {
        Panel() { fileName = "MenuScene/NodeUI/MailMain"; }
    };
    void SetUp() override {
        GameTest::SetUp();
        // This node fills the screen below the dialogs, so it receives each click that they let
        // through.
        auto& below = scene().add(std::make_shared<Node>());
        below.fillScreen();
        below.onTap([this] { ++taps; });
    }
    // The next frame handles the click.
    static void click(Vec place) {
        // Both phases are queued without a frame between them, so a test can do something else
        // before the click is handled.
        for (const auto phase : {Input::Phase::Began, Input::Phase::Ended})
            Application::instance().input().push(phase, 0, place);
    }
    int taps = 0;
};

}  // namespace

TEST_F(GameTest, ClosingDialogIgnoresTaps) {
    auto& panel = scene().openDialog<ConfirmPanel>();
    int taps = 0;
    panel.need("ok").onTap([&] {
        ++taps;
        panel.close();
    });
    tap(panel, "ok");
    // The panel is still in the scene while it closes, so the second tap lands on the same button.
    tapAt(panel.need("ok").worldBox().getCenterXY());
    EXPECT_EQ(taps, 1);
}

TEST_F(GameTest, ClosingDialogClosesNestedOnesFirst) {
    Watcher watcher;
    auto& panel = scene().openDialog<ConfirmPanel>();
    auto& lower = panel.openDialog<RewardPanel>();
    lower.setName("lower");
    panel.openDialog<RewardPanel>().setName("upper");
    wait(0.5f);
    // The scene finds a dialog by name even if another dialog has opened it.
    EXPECT_NE(scene().getDialog("upper"), nullptr);
    watcher.heard.clear();
    panel.close();
    // The event is sent when a dialog begins to close. Each dialog below begins only after the one
    // above it has gone, which takes less than 0.22 seconds.
    EXPECT_EQ(watcher.heard, "-upper");
    wait(0.22f);
    EXPECT_EQ(watcher.heard, "-upper-lower");
    wait(0.22f);
    EXPECT_EQ(watcher.heard, "-upper-lower-ConfirmPanel");
    // Closing a dialog a second time must not send another event.
    panel.close();
    wait(1);
    EXPECT_EQ(watcher.heard, "-upper-lower-ConfirmPanel");
    EXPECT_TRUE(scene().getAllDialogs().empty());
}

TEST_F(GameTest, OpeningDialogAgainReplacesItUnlessSeveralAreAllowed) {
    Watcher watcher;
    bool isOpen = false;
    auto& first = scene().openDialog<ConfirmPanel>({.text = "first"});
    // The callback runs in the next frame, not inside openDialog(). So the caller still has time
    // to register it.
    first.addOpenCallBack([&] { isOpen = true; });
    EXPECT_FALSE(isOpen);
    frame();
    EXPECT_TRUE(isOpen);
    scene().openDialog<ConfirmPanel>({.text = "second"});
    wait(0.5f);
    EXPECT_EQ(scene().getAllDialogs().size(), 1u);
    EXPECT_EQ(textOf(needDialog("ConfirmPanel"), "text"), "second");
    scene().openDialog<RewardPanel>();
    scene().openDialog<RewardPanel>();
    // One ConfirmPanel is left because the second replaced the first. The two RewardPanels stay
    // side by side.
    EXPECT_EQ(scene().getAllDialogs().size(), 3u);
}

TEST_F(GameTest, DialogFadesInFromInvisible) {
    // With the delay of 0.2 seconds, the dialog must stay invisible at first and not flash up
    // before it fades in.
    for (const float wait : {0.f, 0.2f}) {
        Dialog* panel = nullptr;
        // The timer opens the dialog within a frame, so the first value is taken from the very
        // frame in which it appears.
        scene().setTimer(0,
                         [&] { panel = scene().openDialog("UI.ConfirmPanel", nlohmann::json{{"delayTime", wait}}); });
        std::vector<float> seen;
        for (int i = 0; i < 30; ++i) {
            frame();
            // Either the dialog or its content can fade. The product is 0 if one of them is
            // invisible, and 255 * 255 only if both are fully visible.
            seen.push_back(panel->getOpacity() * panel->m_csNode->getOpacity());
        }
        EXPECT_EQ(seen.front(), 0);
        EXPECT_TRUE(std::ranges::is_sorted(seen));
        EXPECT_EQ(seen.back(), 255 * 255);
    }
}

// If the layout lacks an animation, the dialog must open and close without it. Otherwise the player would wait forever.
TEST_F(GameTest, DialogOpensAndClosesWithoutItsAnimations) {
    struct Panel : Dialog {
        Panel() {
            fileName = "UI/ConfirmPanel";
            openAnimation = closeAnimation = "missing";
        }
    };
    auto& panel = scene().openDialog<Panel>();
    // Keeps the panel alive after it has left the scene, so that its parent can be checked.
    const auto held = panel.shared_from_this();
    wait(0.1f);
    EXPECT_TRUE(panel.isOpen());
    panel.close();
    wait(0.1f);
    EXPECT_EQ(panel.getParent(), nullptr);
}

TEST_F(GameTest, ErrorsDoNotKeepDialogFromOpeningOrClosing) {
    struct BrokenScene : Scene {
        void resumeGame() override { throw std::runtime_error("scene"); }
    };
    switchScene<BrokenScene>();
    frame();
    // This is a reference to a list that fills up later. The check at the end therefore sees the
    // errors of all steps.
    const auto& errors = expectErrors();
    Watcher watcher;
    auto& panel = scene().openDialog<ConfirmPanel>();
    panel.addOpenCallBack([] { throw std::runtime_error("open"); });
    wait(0.5f);
    EXPECT_TRUE(panel.acceptsTaps());
    panel.addCloseCallback([](Dialog&) { throw std::runtime_error("close"); });
    panel.close();
    wait(0.5f);
    EXPECT_EQ(scene().find("ConfirmPanel"), nullptr);
    EXPECT_EQ(watcher.heard, "+ConfirmPanel-ConfirmPanel");
    // Each exception is reported once, and none of them prevents the events for opening and
    // closing.
    EXPECT_EQ(errors, (std::vector<std::string>{"open", "scene", "close"}));
}

TEST_F(GameTest, ConfirmDialogGrowsWithItsText) {
    const auto check = [](auto& panel) {
        // The height with a text of one line. Longer texts must be measured from this height and
        // not from the current one, or the panel would grow again with each call.
        const float own = panel.m_csNode->getContentSize().height;
        const std::string lines = "一行\n又一行\n第三行\n第四行";
        panel.setString(lines);
        const float high = panel.m_csNode->getContentSize().height;
        EXPECT_GT(high, own);
        panel.setString(lines);  // the same text again
        EXPECT_EQ(panel.m_csNode->getContentSize().height, high);
        panel.setString("一行");
        EXPECT_EQ(panel.m_csNode->getContentSize().height, own);
    };
    check(scene().openDialog<ConfirmPanel>({.text = "?"}));
    check(scene().openDialog<CostConfirmPanel>({.cost = 5, .desc = "?"}));
}

TEST_F(GameTest, TapBesideDialogClosesItOnlyWithQuickExit) {
    // A tap at the place that clickAgain() uses later. It comes before the dialog, like a click on
    // the button that opens it.
    tapAt({5, 5});
    auto& panel = scene().openDialog<ConfirmPanel>();
    panel.isQuickExit = true;
    wait(0.15f);
    clickAgain();  // the second tap of a double tap on the button that opened the dialog
    EXPECT_FALSE(panel.isClosing());
    wait(0.3f);
    // This tap lands inside the panel. Quick exit applies only to taps beside it.
    tapAt(Application::instance().visibleCenter());
    EXPECT_FALSE(panel.isClosing());
    tapAt({5, 5});
    wait(0.5f);
    EXPECT_EQ(scene().getDialog<ConfirmPanel>(), nullptr);
}

TEST_F(GameTest, EscapeClosesTopDialogOnlyWhenItAcceptsTaps) {
    auto& panel = scene().openDialog<ConfirmPanel>();
    int crossed = 0;
    // Escape works on this panel through its "close" button, so the counter shows when it reaches
    // the panel.
    panel.need("close").onTap([&] { ++crossed; });
    auto& nested = panel.openDialog<RewardPanel>();
    // The nested dialog closes by quick exit instead. While it is in front, the counter of the
    // panel below must stay at 0.
    nested.isQuickExit = true;
    scene().leaveTopDialog();
    EXPECT_FALSE(nested.isClosing()) << "a dialog that is still opening must ignore Escape";
    wait(0.5f);
    scene().lockTouch();
    scene().leaveTopDialog();
    EXPECT_FALSE(nested.isClosing()) << "Escape must not work while touches are locked";
    scene().unlockTouch();
    scene().leaveTopDialog();
    EXPECT_TRUE(nested.isClosing());
    EXPECT_EQ(crossed, 0);
    // The nested dialog has to be gone before Escape can reach the panel below it.
    wait(0.5f);
    scene().leaveTopDialog();
    EXPECT_EQ(crossed, 1);
}

TEST_F(GameTest, EscapeClosesSeveralDialogsInQuickSuccession) {
    std::vector<std::shared_ptr<Node>> dialogs;
    // The pointers keep the dialogs alive until the test ends, although they close one after
    // another.
    for (int i = 0; i < 3; ++i) dialogs.push_back(scene().openDialog<TabPanel>().shared_from_this());
    const auto countOpen = [this] { return scene().getAllDialogs().size(); };
    wait(0.5f);
    // There is only one frame between the key presses. A dialog that is closing no longer counts
    // as open, so the next press goes to the one below it.
    for (const size_t left : {2u, 1u, 0u}) {
        scene().leaveTopDialog();
        frame();
        EXPECT_EQ(countOpen(), left);
    }
}

TEST_F(GameTest, EscapeClosesTooltipBeforeDialog) {
    auto& panel = scene().openDialog<ConfirmPanel>();
    wait(0.5f);
    scene().openDialog<HelpTips>({.text = "explained"});
    wait(0.5f);
    scene().leaveTopDialog();
    wait(0.5f);
    // One press closes the tooltip alone. The panel would need a second one.
    EXPECT_EQ(scene().getDialog<HelpTips>(), nullptr);
    EXPECT_FALSE(panel.isClosing());
}

// The button of a ConfirmBox can start a download, delete files or restart the client.
TEST_F(GameTest, EscapeDoesntConfirmMessageBox) {
    int confirmed = 0;
    scene().openDialog<ConfirmBox>({.tips = "a", .onConfirm = [&] { ++confirmed; }});
    wait(0.5f);
    // This dialog has a single answer, so Escape must neither give it nor close the dialog.
    scene().leaveTopDialog();
    EXPECT_EQ(confirmed, 0);
    EXPECT_NE(scene().getDialog<ConfirmBox>(), nullptr);
}

// The card of the new hero covers the whole screen, also the button that closes the dialog.
TEST_F(GameTest, EscapeKeepsDialogOpenBelowHeroCard) {
    auto& panel = scene().openDialog<ConfirmPanel>();
    wait(0.5f);
    scene().showCard({{10001, false}});
    scene().leaveTopDialog();
    EXPECT_FALSE(panel.isClosing());
}

TEST_F(GameTest, DialogBlocksTouchesBelowIt) {
    int taps = 0;
    auto& below = scene().add(std::make_shared<Label>("button"));
    below.setPosition(Application::instance().visibleCenter());
    below.onTap([&] { ++taps; });
    auto& panel = scene().openDialog<ConfirmPanel>();
    wait(0.5f);
    // The panel covers the centre, so the label there must not get the tap. The same tap works
    // once the panel has closed.
    tapAt(Application::instance().visibleCenter());
    EXPECT_EQ(taps, 0);
    panel.close();
    wait(0.5f);
    tapAt(Application::instance().visibleCenter());
    EXPECT_EQ(taps, 1);
}

// The player taps "confirm" twice, and the reply to the first request closes the panel while his finger is on the
// button.
TEST_F(GameTest, TapIsIgnoredIfDialogClosesBeforeFingerIsLifted) {
    int taps = 0;
    auto& panel = scene().openDialog<ConfirmPanel>();
    auto& button = panel.add(std::make_shared<Label>("button"));
    const Vec place = Application::instance().visibleCenter();
    button.setPosition(place);
    button.onTap([&] { ++taps; });
    wait(0.5f);
    // This first tap shows that the button works. Otherwise the last check would also pass with a
    // button that can't be hit.
    tapAt(place);
    EXPECT_EQ(taps, 1);
    Application::instance().input().push(Input::Phase::Began, 0, place);
    frame();
    // The panel closes between the two phases of the touch. The finger is then lifted over a
    // button that is still on the screen but no longer counts.
    panel.close();
    Application::instance().input().push(Input::Phase::Ended, 0, place);
    frame();
    EXPECT_EQ(taps, 1);
}

TEST_F(GameTest, DialogOpensAndClosesWhileSceneIsPaused) {
    // With a factor of 0, time stands still for the scene. Dialogs and tips must run on real time,
    // or they would stay half open or never disappear.
    scene().setTimeScale(std::make_shared<TimeScale>(TimeScale{0}));
    auto& panel = scene().openDialog<ConfirmPanel>();
    scene().showTips("a tip");
    wait(0.5f);
    EXPECT_TRUE(panel.acceptsTaps());
    EXPECT_EQ(panel.getOpacity() * panel.m_csNode->getOpacity(), 255 * 255);
    panel.close();
    wait(2);
    EXPECT_EQ(scene().find("ConfirmPanel"), nullptr);
    EXPECT_TRUE(tips().empty());
}

TEST_F(GameTest, DialogOpensAndClosesWhenItsActionsAreStopped) {
    auto& panel = scene().openDialog<ConfirmPanel>();
    // Takes a dialog only because addCloseCallback() passes one. It always stops the actions of
    // this panel and of its content.
    const auto stop = [&panel](Dialog&) {
        panel.stopAllActions();
        panel.m_csNode->stopAllActions();
    };
    stop(panel);
    wait(0.05f);
    // The first stop comes before the dialog begins to appear, this one in the middle of it. In
    // both cases the dialog must still end fully visible.
    stop(panel);
    wait(0.5f);
    EXPECT_EQ(panel.getOpacity() * panel.m_csNode->getOpacity(), 255 * 255);
    panel.addCloseCallback(stop);
    panel.close();
    wait(0.5f);
    EXPECT_EQ(scene().find("ConfirmPanel"), nullptr);
}

TEST_F(GameTest, DialogAddedAsChildClosesWithTapBesideIt) {
    // This dialog doesn't go through openDialog(), so quick exit must work without the steps that
    // belong to it.
    auto panel = create<ConfirmPanel>(ConfirmPanel::Args{});
    panel->isQuickExit = true;
    scene().addChild(panel);
    tapAt({5, 5});
    wait(0.5f);
    EXPECT_EQ(panel->getParent(), nullptr);
}

// The input would get the focus a moment after the dialog has opened.
TEST_F(GameTest, DialogWithFocusedInputCanCloseAtOnce) {
    struct Panel : Dialog {
        Panel() { fileName = "GameScene/NodeUI/ListPreservation"; }
    };
    auto& panel = scene().openDialog<Panel>();
    wait(0.35f);
    // The dialog closes before the delayed focus is due. If the focus were still set afterwards,
    // it would belong to an input that is gone.
    panel.close();
    wait(0.5f);
    EXPECT_EQ(Application::instance().input().focus(), nullptr);
}

namespace {
// A click beside the question opens it. Clicks on "ok" are counted.
class QuestionTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        Node& price = scene().add(std::make_shared<Node>());
        price.fillScreen();
        price.onTap([this] { ask(); });
        // Opens the question once to learn where "ok" lies, since the tests click there before the
        // question exists.
        m_ok = ask().need("ok").worldBox().getCenterXY();
        scene().closeAllDialog();
        // Lets the effects of this first question on later clicks run out before the test begins.
        wait(2);
    }
    Dialog& ask() {
        return scene().openDialog<ConfirmPanel>({.okHandler = [this] { ++m_answers; }});
    }
    // Clicks on the place of "ok" without waiting, and returns how often the question has been confirmed.
    int clickOk() {
        for (const auto phase : {Input::Phase::Began, Input::Phase::Ended}) {
            Application::instance().input().push(phase, 0, m_ok);
            frame();
        }
        // Resets the counter, so each call returns only the answers since the last one.
        return std::exchange(m_answers, 0);
    }

private:
    Vec m_ok;
    int m_answers = 0;
};
}  // namespace

// At the fourth click, the player has seen the question for two seconds.
TEST_F(QuestionTest, SecondAndThirdClickAtSamePlaceDoNotConfirm) {
    // The first click hits the node below and opens the question. With the wait and two frames,
    // the clicks are about 0.7 seconds apart, so the others come after 0.7, 1.4 and 2.1 seconds.
    for (const int expected : {0, 0, 0, 1}) {
        EXPECT_EQ(clickOk(), expected);
        wait(0.67f);
    }
}

TEST_F(QuestionTest, ClickBeforeQuestionHasOpenedDoesNotDelayNextOne) {
    tapAt({5, 5});
    // This click comes too early and is ignored. It must not start a new waiting time, so the
    // click half a second later already confirms.
    EXPECT_EQ(clickOk(), 0);
    wait(0.5f);
    EXPECT_EQ(clickOk(), 1);
}

// If the question opens by itself, the click was meant for something else.
TEST_F(QuestionTest, QuestionThatOpensByItselfIgnoresFirstClicksUnlessPlayerWantsIt) {
    for (const bool isWanted : {false, true}) {
        SCOPED_TRACE(isWanted);
        // This tap opens a first question, which is closed again below. The question under test
        // comes from the queue and not from a tap.
        tapAt({5, 5});
        wait(0.5f);
        tapAt({5, 5});  // beside the question, which does nothing
        scene().closeAllDialog();
        wait(1);
        PopDialogManager::instance().addPopDialog(
            {.name = "question", .func = [this] { return &ask(); }, .isWanted = isWanted});
        wait(0.5f);
        // A question that the player wants takes the click after half a second. The other one
        // ignores it and takes the next one, more than a second later.
        EXPECT_EQ(clickOk(), isWanted);
        wait(1.1f);
        if (!isWanted) EXPECT_EQ(clickOk(), 1);
        wait(2);
    }
}

// The player is about to confirm the question when it disappears.
TEST_F(QuestionTest, QuestionClosesAtMidnightAndClickForItDoesNotHitButtonBelow) {
    tapAt({5, 5});
    int bought = 0;
    auto& button = scene().add(std::make_shared<Button>("购买"));
    button.onTap([&] { ++bought; });
    // The button lies exactly below "ok", so a click meant for the question would buy something.
    button.setPosition(needDialog<ConfirmPanel>().need("ok").worldBox().getCenterXY());
    // The question has been open for long enough to take a click. What is ignored below is
    // therefore due to its closing.
    wait(3);
    EventDispatcher::instance().dispatcher(day_passed);
    wait(0.3f);
    EXPECT_EQ(scene().getDialog<ConfirmPanel>(), nullptr);
    EXPECT_EQ(clickOk(), 0);
    EXPECT_EQ(bought, 0);
    // The place is blocked only for a short time. About 1.5 seconds after the question has closed,
    // the button works again.
    wait(1.2f);
    clickOk();
    EXPECT_EQ(bought, 1);
}

TEST_F(QuestionTest, QuestionClosesWithDialogThatHasAskedIt) {
    auto& offer = scene().openDialog<RewardPanel>();
    wait(0.5f);
    ask();
    wait(0.5f);
    offer.close();
    // There is no wait before this check: the question must begin to close together with the
    // dialog that asked it.
    EXPECT_EQ(scene().getDialog<ConfirmPanel>(), nullptr);

    auto& other = scene().openDialog<RewardPanel>();
    wait(0.5f);
    ask();
    // Unlike above, no time passes between the question and the closing. Such a question belongs
    // to the closing itself and must stay.
    other.close();  // some dialogs ask while they close
    EXPECT_NE(scene().getDialog<ConfirmPanel>(), nullptr);
}

TEST_F(GameTest, SlowSecondClickDoesNotCancelQuestion) {
    for (const char* way : {"cancel", "close"}) {
        // Opens the question only to find the place of the button, which is tapped before the real
        // question opens.
        const Vec place = scene().openDialog<ConfirmPanel>().need(way).worldBox().getCenterXY();
        scene().closeAllDialog();
        wait(0.5f);
        tapAt(place);
        const Dialog& question = scene().openDialog<ConfirmPanel>();
        wait(0.5f);
        // Half a second after the first click, the same place now holds "cancel" or "close". The
        // click must not count as an answer.
        clickAgain();
        EXPECT_TRUE(question.isOpen()) << way;
        scene().closeAllDialog();
        wait(0.5f);
    }
}

// A dialog with results often has a button that does the same again and opens the next results.
TEST_F(GameTest, SlowSecondClickDoesNotPressSameButtonOfNextDialog) {
    // The counter is static because the functions of a local class can't use ordinary variables of
    // the test around it.
    static int taps;
    struct Results : Dialog {
        Results() { fileName = "MenuScene/NodeUI/TerrTechnUpgrade"; }
        void initNode() override {
            need("open.levelup").onTap([] {
                ++taps;
                g_scene->openDialog<Results>();
            });
        }
    };
    // A static variable keeps its value if the test runs again in the same process.
    taps = 0;
    tap(scene().openDialog<Results>(), "open.levelup");
    // The first tap has set the counter to 1 and opened the next dialog. A click after 0.75
    // seconds is ignored, the one after 1.5 seconds presses the button there.
    for (const int expected : {1, 2}) {
        wait(0.75f);
        clickAgain();
        EXPECT_EQ(taps, expected);
    }
}

// A click in the bag opens a question about the number of items. A second one would lie beside this dialog.
TEST_F(GameTest, SlowSecondClickBesideDialogClosesItOnlyWithoutCross) {
    struct Panel : Dialog {
        struct Args {
            bool hasCross = false;
        };
        explicit Panel(Args args) {
            // The first layout has a "close" button and the second one doesn't. This is the only
            // difference between the two cases.
            fileName = args.hasCross ? "UI/ConfirmPanel" : "UI/RewardPanel";
            isQuickExit = true;
        }
    };
    for (const bool hasCross : {true, false}) {
        SCOPED_TRACE(hasCross);
        tapAt({5, 5});
        const Dialog& panel = scene().openDialog<Panel>({hasCross});
        const auto kept = panel.shared_from_this();  // otherwise a closed dialog would be destroyed
        wait(0.6f);
        clickAgain();
        // With a cross, the player has another way to close the dialog, so the click after 0.6
        // seconds is ignored. Without one, it closes the dialog at once.
        EXPECT_EQ(panel.isClosing(), !hasCross);
        wait(1);
        clickAgain();
        EXPECT_TRUE(panel.isClosing());
        wait(1);
    }
}

// Otherwise, the question would jump up and down while the player drags the border of the window.
TEST_F(GameTest, QuestionStaysInMiddleWhileWindowIsResized) {
    Application& game = Application::instance();
    // The size has to be set first, because the place of "ok" depends on it.
    game.resize(600, 800);
    const Vec ok = scene().openDialog<ConfirmPanel>().need("ok").worldBox().getCenterXY();
    scene().closeAllDialog();
    wait(0.5f);
    // The tap lies where "ok" will appear, so the test covers a question that opens below the last
    // click.
    tapAt(ok);
    const auto& question = scene().openDialog<ConfirmPanel>();
    wait(0.5f);
    for (const int height : {790, 780, 770, 800}) {
        game.resize(600, height);
        EXPECT_EQ(question.m_csNode->worldBox().getCenterXY().y, game.visibleSize().height / 2) << height;
    }
}

// For example, the menu of a legion member opens beside the member.
TEST_F(GameTest, DialogKeepsPlaceThatItHasChosen) {
    struct Panel : Dialog {
        Panel() { fileName = "MenuScene/NodeUI/TerrTechnUpgrade"; }
        // The place is set while the dialog is being built. Opening it afterwards must not move it
        // back to the middle.
        void initNode() override { m_csNode->setPosition(300, 200); }
    };
    const Panel& panel = scene().openDialog<Panel>();
    wait(0.5f);
    EXPECT_EQ(panel.m_csNode->getPosition(), (Vec{300, 200}));
}

TEST_F(ClicksTest, ClickAfterClosingDialogCountsAtOnceUnlessAtSamePlace) {
    auto& panel = scene().openDialog<Panel>();
    wait(1);
    tap(panel, "close");
    // This click lies where the "close" button was and comes right after it, so it is taken for a
    // double click. A click elsewhere needs no waiting time.
    clickAgain();
    EXPECT_EQ(taps, 0);
    click({100, 100});
    frame();
    EXPECT_EQ(taps, 1);
}

// The player has seen what is below the menu.
TEST_F(ClicksTest, ClickAfterClosingMenuWithoutDarkMaskCountsAtSamePlace) {
    for (const bool isDark : {true, false}) {
        auto& menu = scene().openDialog<ConfirmPanel>();
        menu.isQuickExit = true;
        // Without a mask, the player could see what lies below, so a click there is intended even
        // at the same place.
        if (!isDark) menu.maskOpacity = 0;
        wait(1);
        tapAt({5, 5});
        EXPECT_TRUE(menu.isClosing());
        clickAgain();
        // The dark menu comes first and leaves the counter at 0. The single tap is therefore from
        // the menu without a mask.
        EXPECT_EQ(taps, isDark ? 0 : 1);
        wait(1);
    }
}

TEST_F(GameTest, OpeningDialogCancelsCurrentTouches) {
    int taps = 0;
    auto& button = scene().add(std::make_shared<Label>("button"));
    button.setPosition(200, 200);
    button.onTap([&] { ++taps; });
    Input& input = Application::instance().input();
    input.push(Input::Phase::Began, 1, {200, 200});
    frame();
    // The dialog opens while the finger is down. Lifting the finger afterwards must not count as a
    // tap on the button.
    scene().openDialog<ConfirmPanel>();
    input.push(Input::Phase::Ended, 1, {200, 200});
    frame();
    EXPECT_EQ(taps, 0);
}

TEST_F(GameTest, TapOnTooltipTextDoesntReachNodeBelow) {
    auto& ground = scene().add(std::make_shared<ColorLayer>());
    int taps = 0;
    ground.onTap([&] { ++taps; });
    const auto explain = [this] {
        scene().openDialog<HelpTips>({.text = "explained"});
        wait(0.5f);
    };
    explain();
    // A tap on the text closes the tip and goes no further. The tap beside it, further down,
    // closes the tip and also reaches the ground.
    tapAt(Application::instance().visibleCenter());
    EXPECT_EQ(scene().getDialog("HelpTips"), nullptr);
    EXPECT_EQ(taps, 0);
    wait(0.5f);  // until the first tip has closed
    explain();
    tapAt({10, 10});
    EXPECT_EQ(scene().getDialog("HelpTips"), nullptr);
    EXPECT_EQ(taps, 1);
}

TEST_F(GameTest, OnlyTopDialogDarkensScreen) {
    // The mask has to be the first child of the dialog, since its opacity is read here.
    const auto darkness = [](Dialog& dialog) { return dialog.getChildren().front()->getOpacity(); };
    auto& lower = scene().openDialog<ConfirmPanel>();
    auto& upper = lower.openDialog<RewardPanel>();
    // The tooltip is in front but has no mask, so it must not take the darkness away from the
    // dialog below it.
    scene().openDialog<HelpTips>({.text = "without a mask"});
    wait(0.5f);
    EXPECT_EQ(darkness(lower), 0);
    EXPECT_EQ(darkness(upper), upper.maskOpacity);
    upper.close();
    wait(0.5f);
    EXPECT_EQ(darkness(lower), lower.maskOpacity);
    // A full mask is the background of the dialog and not a shadow. It stays when another dialog
    // opens above it.
    lower.maskOpacity = 255;  // the background of a dialog that fills the screen
    lower.openDialog<RewardPanel>();
    wait(0.5f);
    EXPECT_EQ(darkness(lower), 255);
}

TEST_F(GameTest, EndlessAnimationsBelowADarkDialogStandStillUntilItCloses) {
    const auto addTo = [](Node& parent, int order = 0) {
        Node& node = parent.add(std::make_shared<Node>(), order);
        // One turn takes 10 seconds, so the node turns by 7.2 degrees during the 0.2 seconds in
        // which turns() watches it.
        node.runAction(repeatForever(rotateBy(10, 360)));
        return &node;
    };
    const auto addEffect = [this] {
        // No effect has this name. What appears instead has a child that moves or fades, and the
        // test watches this child.
        auto& effect = scene().add(createEffect("no such effect", {.isLoop = true}));
        return effect.getChildren()[0].get();
    };
    const auto turns = [this](const Node& node) {
        const float rotation = node.getRotation(), opacity = node.getOpacity();
        wait(0.2f);
        // Looks at the opacity too, because an effect may blink instead of turning.
        return node.getRotation() != rotation || node.getOpacity() != opacity;
    };
    auto& winner = scene().add(std::make_shared<Skeleton>("BuBing1"));
    winner.play("Cheer", true);
    // Counts how often the animation ends within a second. The listener is removed afterwards
    // because it refers to a local variable.
    const auto cheers = [&] {
        int jumps = 0;
        winner.setListener({.onAnimationComplete = [&jumps] { ++jumps; }});
        wait(1);
        winner.setListener({});
        return jumps > 0;
    };
    EXPECT_TRUE(cheers());
    // The sign has the order kWaitOrder. Unlike the other nodes of the scene, it must go on
    // turning below any number of dialogs.
    const Node *below = addTo(scene()), *effect = addEffect(), *sign = addTo(scene(), kWaitOrder);
    EXPECT_TRUE(turns(*below) && turns(*effect) && turns(*sign));
    auto& lower = scene().openDialog<ConfirmPanel>();
    const Node* inLower = addTo(lower);
    wait(0.5f);
    EXPECT_TRUE(turns(*inLower) && turns(*sign));
    const float rotation = below->getRotation();
    // The last node is added while the dialog is already open. It must stand still too, not only
    // those that were there before.
    EXPECT_FALSE(turns(*below) || turns(*effect) || turns(*addTo(scene())) || cheers());
    auto& upper = lower.openDialog<RewardPanel>();
    const Node* inUpper = addTo(upper);
    wait(0.5f);
    EXPECT_TRUE(turns(*inUpper) && turns(*sign));
    EXPECT_FALSE(turns(*inLower) || turns(*below));
    upper.close();
    wait(0.3f);
    EXPECT_TRUE(turns(*inLower));
    lower.close();
    wait(0.3f);
    // The node has had at most the 0.3 seconds since the dialog closed, which is 10.8 degrees. If
    // it had turned all the time, it would be more than 100 degrees further.
    EXPECT_NEAR(below->getRotation(), rotation, 12);  // it continues where it stopped
    EXPECT_TRUE(turns(*below) && turns(*effect));
    // A tooltip doesn't darken the screen, so nothing below it has to stop.
    scene().openDialog<HelpTips>({.text = "明亮"});
    wait(0.5f);
    EXPECT_TRUE(turns(*below));
}

TEST_F(GameTest, DialogsAreAboveOverlaysAndBelowTips) {
    scene().showTips("a tip");
    // The question opens before the normal panel and must still be above it, so the order of
    // opening doesn't decide here.
    auto& question = scene().openDialog<TerrCommonConfirmPanel>();  // is drawn above normal dialogs
    auto& overlay = scene().add(std::make_shared<ColorLayer>());
    overlay.setTouch({});
    const auto above = [](Node& a, Node& b) { return a.getLocalZOrder() > b.getLocalZOrder(); };
    auto& panel = scene().openDialog<ConfirmPanel>();
    EXPECT_TRUE(above(panel, overlay));
    EXPECT_TRUE(above(question, panel));
    EXPECT_TRUE(above(scene().need("Tips"), question));
}

TEST_F(GameTest, SceneSwitchRemovesOpenDialogs) {
    Watcher watcher;
    scene().openDialog<ConfirmPanel>();
    wait(0.5f);
    watcher.heard.clear();
    switchScene("GameScene");
    frame();
    EXPECT_TRUE(scene().getAllDialogs().empty());
    // The dialogs disappear together with their scene and don't send the event for closing.
    EXPECT_EQ(watcher.heard, "");
}

TEST_F(GameTest, TabPagesAreCreatedOnceAndReused) {
    auto& panel = scene().openDialog<TabPanel>();
    Node* first = panel.openTabNode("one");
    Node* second = panel.openTabNode("two");
    // A refused page gives null and one tip. The page "two" stays open, as the next switch shows.
    EXPECT_EQ(panel.openTabNode("shut"), nullptr);
    EXPECT_EQ(tips().size(), 1u);
    EXPECT_FALSE(first->isVisible());
    EXPECT_TRUE(second->isVisible());
    EXPECT_EQ(second->worldBox().getCenterXY(), panel.m_csNode->worldBox().getCenterXY());
    EXPECT_EQ(panel.openTabNode("one"), first);
    panel.openTabNode("one");
    // Opening the current page again counts as leaving and entering it, hence the "-one+one" at
    // the end. The refused page leaves no trace.
    EXPECT_EQ(panel.switches, "+one-one+two-two+one-one+one");

    panel.addTabButton("yes", panel.need("ok"));
    // The function decides whether the tab may be selected. It refuses, so "yes" stays selected.
    panel.addTabButton("no", panel.need("cancel"), [] { return false; });
    tap(panel, "ok");
    EXPECT_EQ(panel.getCurSelectTab(), "yes");
    tap(panel, "cancel");
    EXPECT_EQ(panel.getCurSelectTab(), "yes");
}

TEST_F(GameTest, MissingTabPageShowsTip) {
    struct Panel : Dialog {
        Panel() { fileName = "UI/ConfirmPanel"; }
    };
    auto& panel = scene().openDialog<Panel>();
    EXPECT_EQ(panel.openTabNode("Feature.ToCome"), nullptr);
    EXPECT_EQ(tips().size(), 1u);
}

TEST_F(GameTest, TabOpensItsClosedPageAgain) {
    auto& panel = scene().openDialog<TabPanel>();
    panel.addTabButton("one", panel.need("ok"), [&panel] { return panel.openTabNode("one") != nullptr; });
    tap(panel, "ok");
    // The reference stays valid because a closed page is only hidden and is shown again later.
    const Node& page = *panel.getTabNode("one");
    EXPECT_TRUE(page.isShown());
    panel.closeTabNode();
    EXPECT_FALSE(page.isShown());
    // The tab is still the selected one. A tap on it must nevertheless open its page.
    tap(panel, "ok");
    EXPECT_TRUE(page.isShown());
    EXPECT_EQ(panel.switches, "+one-one+one");
}

TEST_F(GameTest, ViewReceivesEventsOnlyWhileItIsInScene) {
    // It has to be static, because the local class below uses it in a member function.
    static constexpr Event<> ping{"ping"};
    struct Panel : NodeUI {
        int heard = 0;
        void initListener() override {
            listen(ping, [this] { ++heard; });
        }
    };
    struct Cell : NodeView {
        Cell() { fileName = "UI/ConfirmPanel"; }
        // Adds a child each time it runs. A second run would change the number of children that
        // the loop compares.
        void initNode() override { need("ok").add(std::make_shared<Node>()).setName("mark"); }
        void refreshNode() override { ++refreshes; }
        int refreshes = 0;
    };
    const auto panel = create<Panel>();
    const auto cell = create<Cell>();
    // The number is taken before the cell first enters the scene, so the content is complete as
    // soon as the cell has been created.
    const size_t parts = cell->need("ok").getChildren().size();
    for (int i = 0; i < 2; ++i) {
        scene().addChild(panel);
        scene().addChild(cell);
        EventDispatcher::instance().dispatcher(ping);
        EXPECT_EQ(cell->need("ok").getChildren().size(), parts);
        EXPECT_EQ(cell->refreshes, i + 1);
        panel->removeFromParent();
        cell->removeFromParent();
        // Nobody may hear this one. Of the four events, only the two sent while the panel is in
        // the scene count.
        EventDispatcher::instance().dispatcher(ping);
    }
    EXPECT_EQ(panel->heard, 2);
}

// ---------------------------------------------------------------- questions and queues

TEST_F(GameTest, PriceQuestionIsSkippedAfterDontAskAgain) {
    std::string answers;
    const auto ask = [&](const char* key) {
        scene().openDialog<CostConfirmPanel>({.cost = 50,
                                              .desc = "?",
                                              .notips = key,
                                              .okHandler = [&] { answers += "y"; },
                                              .cancelHandler = [&] { answers += "n"; }});
        wait(0.5f);
    };
    ask("refresh");
    tap(needDialog("CostConfirmPanel"), "cancel");
    // The player hasn't ticked the box, so cancelling leaves the question switched on.
    EXPECT_FALSE(CostConfirmPanel::existNoTipsKey("refresh"));
    ask("refresh");
    tap(needDialog("CostConfirmPanel"), "prices.notips");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_EQ(answers, "ny");
    EXPECT_TRUE(CostConfirmPanel::existNoTipsKey("refresh"));
    wait(0.5f);
    ask("refresh");
    // The question doesn't open any more, and its handler runs at once as if "ok" had been
    // pressed.
    EXPECT_EQ(answers, "nyy");
    EXPECT_EQ(scene().getDialog("CostConfirmPanel"), nullptr);
    // The choice applies to one key only, so a question with another key still opens.
    ask("another");
    EXPECT_NE(scene().getDialog("CostConfirmPanel"), nullptr);
}

TEST_F(GameTest, DoubleClickPaysOnceIfQuestionIsSwitchedOff) {
    int paid = 0;
    auto& button = scene().add(std::make_shared<Button>("兑换"));
    button.setPosition(50, 50);
    button.onTap([&] {
        scene().openDialog<CostConfirmPanel>(
            {.cost = 50, .desc = "?", .notips = "exchange", .okHandler = [&] { ++paid; }});
    });
    tap(button);
    tap(needDialog("CostConfirmPanel"), "prices.notips");
    tap(needDialog("CostConfirmPanel"), "ok");
    wait(2);
    // The question is now switched off, so this tap pays at once and raises the counter to 2.
    tap(button);
    // The click 0.4 seconds after the payment is taken for a double click and ignored. The next
    // one, about 0.9 seconds after it, pays again.
    for (const int expected : {2, 3}) {
        wait(0.4f);
        clickAgain();
        wait(0.1f);
        EXPECT_EQ(paid, expected);
    }
}

// Players take gifts by clicking on 领取 and on 确定 of the reward window by turns.
TEST_F(GameTest, QuestionIsNotConfirmedWhereRewardWindowIs) {
    // The place of the button in the reward window. The other buttons must begin to the right of
    // its right edge, so that a fast click can't hit them.
    const Rect reward = scene().openDialog<RewardPanel>().need("ok").worldBox();
    for (const auto& [dialog, confirm] : {std::pair("UI.ConfirmPanel", "ok"),
                                          {"UI.CostConfirmPanel", "ok"},
                                          {"System.BuyPowerMain", "buy"},
                                          {"System.GlodMutilChangePanel", "exchange"}}) {
        EXPECT_GT(scene().openDialog(dialog)->need(confirm).worldBox().x, reward.getMaxX()) << dialog;
    }
}

TEST_F(GameTest, PriceDialogDoesntPayWhenOfferIsGone) {
    int paid = 0;
    // The false case must come first. The counter is then 0 after it and 1 after the other, which
    // equals the flag in both rounds.
    for (const bool isThere : {false, true}) {
        auto& panel = scene().openDialog<CostConfirmPanel>(
            {.cost = 50, .desc = "?", .okHandler = [&] { ++paid; }, .check = [isThere] { return isThere; }});
        tap(panel, "ok");
        EXPECT_EQ(paid, isThere);
        wait(0.5f);
    }
}

TEST_F(GameTest, PopUpsOpenOneAfterAnotherByPriority) {
    PopDialogManager& queue = PopDialogManager::instance();
    std::string order;
    // With onlyone, a second entry of the same name is dropped. An entry with a list of scenes
    // waits for one of them.
    const auto add = [&](const char* name, DialogLevel level, std::vector<std::string> scenes = {}) {
        queue.addPopDialog({.name = name,
                            .func = [&order, name]() -> Dialog* {
                                order += name;
                                return &g_scene->openDialog<RewardPanel>();
                            },
                            .level = level,
                            .scenes = std::move(scenes),
                            .onlyone = true});
    };
    add("a", DialogLevel::kForLevel);
    add("b", DialogLevel::kForLevel);
    add("b", DialogLevel::kForLevel);
    add("c", DialogLevel::kTopLevel);
    add("d", DialogLevel::kTopLevel, {"WorldScene"});
    // There is one round more than dialogs that can open, so a repeated "b" or a "d" in the wrong
    // scene would show up.
    for (int i = 0; i < 4; ++i) {
        wait(0.5f);
        scene().closeAllDialog();
    }
    // "a" comes first because it was alone in the queue. After it, "c" overtakes "b" by its level.
    EXPECT_EQ(order, "acb");
}

TEST_F(GameTest, PopUpWaitsUntilOtherDialogsAreClosed) {
    auto& panel = scene().openDialog<ConfirmPanel>();
    // Without a function, the queue opens the dialog that the name stands for.
    PopDialogManager::instance().addPopDialog({.name = "UI.RewardPanel", .bCheck = true});
    wait(0.5f);
    EXPECT_EQ(scene().getDialog<RewardPanel>(), nullptr);
    panel.close();
    wait(0.5f);
    EXPECT_NE(scene().getDialog<RewardPanel>(), nullptr);
}

namespace {
// A dialog that counts as an announcement: other dialogs and tips wait until it has closed.
class VictoryDialog : public Dialog {
public:
    VictoryDialog() { isAnnouncement = true; }
};
}  // namespace

TEST_F(GameTest, DialogsAndTipsWaitUntilAnnouncementCloses) {
    const Node& earlier = *scene().showTips("earlier");
    Dialog& moment = scene().openDialog<VictoryDialog>();
    wait(0.5f);
    EXPECT_LT(earlier.getLocalZOrder(), moment.getLocalZOrder());
    wait(2);  // until the earlier tip has disappeared
    Scene& now = scene();
    now.showTips("later");
    // From here on, everything is requested while the announcement is open: a tip, a reward, a
    // dialog and an entry in the queue.
    now.showReward({{101, 5}});
    auto& news = now.openDialog<ConfirmPanel>();
    PopDialogManager::instance().addPopDialog({.name = "UI.RewardPanel"});
    wait(0.5f);
    EXPECT_TRUE(tips().empty());
    // The dialog already exists but is held back. It lies below the announcement and stays
    // invisible until that has closed.
    EXPECT_FALSE(news.isOpen());
    EXPECT_FALSE(news.isVisible()) << "the new dialog would take taps on the announcement";
    EXPECT_EQ(now.getDialog<RewardPanel>(), nullptr);
    EXPECT_LT(news.getLocalZOrder(), moment.getLocalZOrder());
    moment.close();
    wait(0.3f);
    // Nothing that had to wait is lost. Closing the announcement releases the tip, the dialog and
    // the queued entry together.
    EXPECT_EQ(tips(), std::vector<std::string>{"later"});
    EXPECT_TRUE(news.isOpen() && news.isVisible());
    EXPECT_NE(now.getDialog<RewardPanel>(), nullptr);
}

TEST_F(ClicksTest, DialogOpenedByTapAppearsAboveAnnouncement) {
    Dialog& moment = scene().openDialog<VictoryDialog>();
    Node& offer = moment.add(std::make_shared<Node>());
    offer.setContentSize({100, 50});
    // Uses the same queue whose entry had to wait in the test before. Here the player asks for the
    // dialog by tapping on the announcement, so it opens at once.
    offer.onTap([] { PopDialogManager::instance().addPopDialog({.name = "UI.RewardPanel"}); });
    wait(0.4f);
    // Too early: the player may still be tapping on the previous screen, and would miss the announcement.
    click(offer.worldBox().getCenterXY());
    // After this wait, the announcement has been open for about a second and takes taps.
    wait(0.6f);
    EXPECT_EQ(scene().getDialog<RewardPanel>(), nullptr);
    tapAt(offer.worldBox().getCenterXY());
    wait(0.5f);
    const auto* asked = scene().getDialog<RewardPanel>();
    ASSERT_NE(asked, nullptr);
    EXPECT_TRUE(asked->acceptsTaps());
    EXPECT_GE(asked->getLocalZOrder(), moment.getLocalZOrder());
}

// Rewards appear above an open dialog, but a dialog that opens later covers them. A notice waits until no dialog is
// open, because it would cover the tabs.
TEST_F(GameTest, RewardsAndNoticesDontCoverNewDialog) {
    auto& panel = scene().openDialog<ConfirmPanel>();
    scene().showReward({{101, 5}});
    const Node& gain = scene().need("RewardTips");
    EXPECT_GE(gain.getLocalZOrder(), panel.getLocalZOrder());
    panel.openDialog<ConfirmPanel>();
    EXPECT_LT(gain.getLocalZOrder(), panel.getLocalZOrder());
    const auto isNewsShown = [this] {
        // The notice isn't found by a name of its own but by its part "strip", in whichever child
        // of the scene it lies.
        return std::ranges::any_of(scene().getChildren(), [](const auto& child) { return child->find("strip"); });
    };
    scene().addNoticeBoard("news");
    EXPECT_FALSE(isNewsShown());
    panel.close();
    wait(1);
    EXPECT_TRUE(isNewsShown());
}

TEST_F(GameTest, LostConnectionDialogOpensAboveAnnouncement) {
    Dialog& moment = scene().openDialog<VictoryDialog>();
    wait(0.5f);
    // This dialog can't wait like others do, because the player has to deal with the lost
    // connection first.
    auto& question = scene().openDialog<ReloginUI>();
    wait(0.5f);
    EXPECT_TRUE(question.acceptsTaps() && question.isVisible());
    EXPECT_GT(question.getLocalZOrder(), moment.getLocalZOrder());
}
