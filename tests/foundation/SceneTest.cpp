/*
 * Drives whole scenes through simulated time and input and checks what the player would see. The
 * first part covers what a scene shows above its content: tips, rewards, hero cards, notices and
 * tooltips. Then come delayed dialogs, error codes and loading scenes, whose tasks run one after
 * another while the window keeps its old picture. Time passes only through wait() and frame(), so
 * the tests place their checks just before and just after a limit. Some state, such as waiting
 * rewards and notices, outlives a scene, which the tests show by switching scenes.
 */
#include "Scene.h"

#include "Dialog.h"
#include "GameScene.h"
#include "LoadingScene.h"
#include "Rewards/RewardPanel.h"
#include "Setting.h"
#include "UI/ConfirmPanel.h"
#include "UI/HelpTips.h"
#include "UI/PopDialogManager.h"
#include "platform/Application.h"
#include "platform/Audio.h"
#include "platform/Label.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {
// Counts just the visible direct children with this name. Hidden ones and nodes deeper in the tree
// are left out.
int count(Node& scene, const std::string& name) {
    int found = 0;
    for (const auto& child : scene.getChildren()) found += child->getName() == name && child->isVisible();
    return found;
}
}  // namespace

// ---------------------------------------------------------------- tips and rewards

TEST_F(GameTest, TipsAreLimitedToOnePerSecondExceptMoneyTips) {
    scene().showTips("first");
    wait(0.5f);
    // Half a second after the first tip, the second is refused and not queued. The third comes
    // after 1.1 seconds and is accepted.
    EXPECT_EQ(scene().showTips("second"), nullptr);
    EXPECT_EQ(tips(), std::vector<std::string>{"first"});
    wait(0.6f);
    scene().showTips("third");
    scene().showMoneyTips("+5");
    scene().showMoneyTips("+6");
    EXPECT_EQ(tips().size(), 3u);  // the first tip has been removed
    wait(2);
    EXPECT_TRUE(tips().empty());
    scene().showTips("a long one needs more time");
    wait(2);
    // Two seconds are more than the limit between tips, so here it is the equal text that causes
    // the refusal.
    EXPECT_EQ(scene().showTips("a long one needs more time"), nullptr) << "the same tip is still visible";
    EXPECT_EQ(tips().size(), 1u);
}

// While no dialog is open, a tip appears below the middle of the screen.
TEST_F(GameTest, TipsAppearInTheMiddleAndMoneyTipsAtTheEdge) {
    // Returns how far the tip's center lies above the middle of the screen. The wait also lets the
    // next tip pass the limit of one per second. The texts are long because a short tip would
    // already be removed after 1.1 seconds.
    const auto heightOf = [this](const Node* tip) {
        wait(1.1f);
        return tip->worldBox().getCenterXY().y - Application::instance().visibleCenter().y;
    };
    EXPECT_NEAR(heightOf(scene().showTips("a long answer on a map")), -80, 1);
    scene().openDialog<ConfirmPanel>({.text = "?"});
    EXPECT_NEAR(heightOf(scene().showTips("a long answer in a dialog")), 0, 1);
    EXPECT_EQ(tips().size(), 1u) << "a new tip must replace the old one";
    std::vector<Rect> strips;
    for (int i = 0; i < 5; ++i) scene().showMoneyTips("a message that needs a third of a line");
    for (const auto& child : scene().getChildren()) {
        // The money tips have the same name as the normal tip, so the drawing order tells them
        // apart.
        if (child->getName() == "Tips" && child->getLocalZOrder() == kDialogOrder) strips.push_back(child->worldBox());
    }
    ASSERT_EQ(strips.size(), 5u);
    EXPECT_NEAR(strips[0].y, Application::instance().visibleRect().y, 5);
    for (const Rect& strip : strips) {
        const auto covers = [&](const Rect& other) { return other.isIntersectRect(strip); };
        // A strip always intersects itself, so a count of 1 means that it touches no other strip.
        EXPECT_EQ(std::ranges::count_if(strips, covers), 1) << "messages must not cover each other";
    }
}

// Rewards from several replies also appear one after another, even if the replies arrive together.
TEST_F(GameTest, RewardsAppearOneAfterAnotherAndManyOpenPanel) {
    scene().showReward({{101, 5}, {102, 6}});
    scene().showReward({{103, 7}});
    for (int flying = 1; flying <= 3; ++flying) {
        // One more reward is visible after each half second: 1 at once, 2 after 0.51 and 3 after
        // 1.02 seconds. The third comes from the second call, so both calls share one queue.
        EXPECT_EQ(count(scene(), "RewardTips"), flying);
        wait(0.51f);
    }
    EXPECT_EQ(scene().getDialog<RewardPanel>(), nullptr);
    wait(3);
    EXPECT_EQ(count(scene(), "RewardTips"), 0);
    // Three rewards in a single call open the panel. Above, three rewards spread over two calls
    // didn't.
    scene().showReward({{101, 5}, {102, 6}, {103, 7}});
    EXPECT_EQ(count(scene(), "RewardTips"), 0);
    EXPECT_NE(scene().getDialog<RewardPanel>(), nullptr);
    scene().showReward({});
}

TEST_F(GameTest, NewDialogCoversRewards) {
    // Gives the position among the scene's children. A child further back in the list is drawn
    // later and covers the earlier ones.
    const auto place = [this](const std::string& name) {
        return std::ranges::find(scene().getChildren(), name, [](const auto& child) { return child->getName(); });
    };
    scene().showReward({{101, 5}});
    scene().showMoneyTips("+5");
    scene().openDialog<ConfirmPanel>({.text = "?"});
    EXPECT_LT(place("RewardTips"), place("ConfirmPanel"));
    EXPECT_LT(place("Tips"), place("ConfirmPanel"));
}

// While a wheel of fortune turns, the reward must stay secret. If the player leaves the screen, the next scene shows
// it.
TEST_F(GameTest, RewardsWaitWhileTipsAreDisabled) {
    // Both rounds hold back a reward and then release it, first by enabling tips again, then by
    // switching the scene.
    for (const bool leaves : {false, true}) {
        scene().setIsEnableShowTips(false);
        scene().showReward({{101, 5}});
        wait(0.5f);
        EXPECT_EQ(scene().find("RewardTips"), nullptr);
        if (leaves)
            switchScene<GameScene>();
        else
            scene().setIsEnableShowTips(true);
        wait(0.5f);
        EXPECT_NE(scene().find("RewardTips"), nullptr);
        // Lets the reward disappear, so that the next round doesn't find it.
        wait(5);
    }
}

TEST_F(GameTest, HeroCardsAreShownOneAfterAnother) {
    scene().showCard({{10001, false}, {10001, true}});
    scene().showCard({{10001, false}});
    int shown = 0;
    // The limit of 20 rounds makes a queue that never ends fail the test instead of blocking it.
    for (int i = 0; i < 20 && !scene().isShowHeroCardFinish(); ++i, ++shown) wait(1);
    EXPECT_TRUE(scene().isShowHeroCardFinish());
    EXPECT_GT(shown, 4);  // the three cards took more than four seconds
    scene().setIsEnableShowTips(false);
    scene().showCard({{10001, false}});
    // While tips are disabled, a waiting card must not count as unfinished. Code that waits for
    // the end of the cards would otherwise wait as long as the tips are disabled.
    EXPECT_TRUE(scene().isShowHeroCardFinish());
}

// The player gets fragments instead of the first hero. The hero's card has already shown this.
TEST_F(GameTest, HeroConvertedToFragmentsIsNotShownAsReward) {
    scene().showCard({{10001, true}, {10002, false}});
    for (int i = 0; i < 20 && !scene().isShowHeroCardFinish(); ++i) wait(1);
    scene().showReward({{10001, 1}, {10002, 1}});
    // Two rewards are given but one appears: the converted hero 10001 is left out.
    EXPECT_EQ(count(scene(), "RewardTips"), 1);
}

TEST_F(GameTest, NoticesAreShownByPriorityAndSurviveSceneSwitch) {
    // Finds the text that is currently running. Without a strip in the scene, the result is empty.
    const auto shown = [this] {
        const Label* label = nullptr;
        for (const auto& child : scene().getChildren()) {
            if (Node* strip = child->find("strip")) label = dynamic_cast<Label*>(strip->getChildren().front().get());
        }
        return label ? label->getString() : "";
    };
    scene().addNoticeBoard("showing");
    // These four notices arrive while "showing" runs. They must not interrupt it, even with a
    // higher priority.
    for (const auto& [text, priority] : {std::pair("0", 0), std::pair("3", 3), std::pair("5", 5), std::pair("5b", 5)})
        scene().addNoticeBoard(text, priority);
    std::string order;
    for (int i = 0; i < 40; ++i) {
        // The text is checked twice a second but added only when it changes, so a notice that runs
        // for several seconds appears once in the order.
        if (!order.ends_with(shown() + " ")) order += shown() + " ";
        wait(0.5f);
        // Stops as soon as "5b" is visible, so that "3" and "0" are still waiting when the scene
        // changes.
        if (order.ends_with("5b ")) break;
    }
    // The higher priority comes first, and notices of equal priority keep the order in which they
    // were added.
    EXPECT_EQ(order, "showing 5 5b ");
    switchScene<GameScene>();
    frame();
    EXPECT_EQ(shown(), "");
    scene().addNoticeBoard("new");
    // The new notice starts the queue again, but "3" from the old scene has a higher priority and
    // goes first.
    EXPECT_EQ(shown(), "3");
}

TEST_F(GameTest, LongPressShowsTooltipUntilFingerIsLifted) {
    auto& label = scene().add(std::make_shared<Label>("?????"));
    label.setPosition(300, 300);
    bool hasTip = false;
    // The function is asked anew at each press. Without a value, no tooltip opens, which the first
    // press shows.
    Scene::handleHelpTips(label, [&]() -> std::optional<HelpTip> {
        return hasTip ? std::optional(HelpTip{.text = "explained"}) : std::nullopt;
    });
    Input& input = Application::instance().input();
    const auto press = [&] {
        input.push(Input::Phase::Began, 0, {300, 300});
        wait(0.5f);
    };
    press();
    EXPECT_EQ(scene().getDialog("HelpTips"), nullptr);
    input.push(Input::Phase::Ended, 0, {300, 300});
    hasTip = true;
    press();
    ASSERT_NE(scene().getDialog("HelpTips"), nullptr);
    // The finger is lifted far away from the label, and the tooltip must close all the same.
    input.push(Input::Phase::Ended, 0, {10, 10});
    wait(0.5f);
    EXPECT_EQ(scene().getDialog("HelpTips"), nullptr);
}

TEST_F(GameTest, TooltipClosesWhenItsNodeIsUpdatedDuringTouch) {
    auto& label = scene().add(std::make_shared<Label>("?????"));
    label.setPosition(300, 300);
    const auto explain = [&] {
        Scene::handleHelpTips(label, [] { return std::optional(HelpTip{.text = "explained"}); });
    };
    Input& input = Application::instance().input();
    for (const bool isRemoved : {false, true}) {
        explain();
        input.push(Input::Phase::Began, 0, {300, 300});
        wait(0.5f);
        ASSERT_NE(scene().getDialog("HelpTips"), nullptr);
        // The label loses or replaces its touch handler while the finger is down. The handler that
        // opened the tooltip can't be relied on to see the end of the touch, yet the tooltip must
        // not stay open.
        isRemoved ? label.removeTouch() : explain();
        input.push(Input::Phase::Ended, 0, {300, 300});
        wait(0.5f);
        EXPECT_EQ(scene().getDialog("HelpTips"), nullptr) << isRemoved;
    }
}

TEST_F(GameTest, TooltipOpensUnderRestingMouseAndClosesWhenItLeaves) {
    auto& label = scene().add(std::make_shared<Label>("?????"));
    Scene::handleHelpTips(label, [] { return std::optional(HelpTip{.text = "explained"}); });
    Input& input = Application::instance().input();
    const Vec there{300, 300}, elsewhere{600, 100};
    // Moves the mouse, lets time pass and tells whether a tooltip is open afterwards.
    const auto move = [&](Vec place, float seconds) {
        input.push(Input::Phase::Moved, Touch::kMouse, place);
        wait(seconds);
        return scene().getDialog("HelpTips") != nullptr;
    };
    // Two frames are enough for a click, so a tooltip found here can't come from resting the
    // mouse.
    const auto click = [&](Vec place) {
        input.push(Input::Phase::Began, Touch::kMouse, place);
        frame();
        input.push(Input::Phase::Ended, Touch::kMouse, place);
        frame();
        return scene().getDialog("HelpTips") != nullptr;
    };
    // Each entry is one reason to close a tooltip that was opened by a resting mouse. The loop
    // below opens a new tooltip for each of them.
    const std::pair<const char*, std::function<void()>> ends[] = {
        {"the mouse leaves the node", [&] { move(elsewhere, 0.05f); }},
        {"the node moves away", [&] { label.setPosition(300, 320); }},
        {"the node is hidden", [&] { label.setVisible(false); }},
        {"a dialog opens", [&] { scene().openDialog("UI.ConfirmPanel"); }},
        {"a key is pressed", [&] { EXPECT_FALSE(input.key("Escape", true)) << "Escape must also reach the dialog"; }},
        {"the screen is tapped", [&] { tapAt(elsewhere); }},
    };
    // The mouse is already there when the label arrives under it. A tooltip needs a movement of
    // the mouse on the node first.
    move(there, 0.1f);
    label.setPosition(there);
    wait(1);
    EXPECT_EQ(scene().getDialog("HelpTips"), nullptr) << "no tooltip if the node moves under a resting mouse";
    EXPECT_FALSE(move(there, 0.2f));
    // The tooltip opens after a rest of between 0.2 and 0.4 seconds. Since the first 0.2 seconds
    // weren't enough, this also shows that a repeated movement to the same place doesn't restart
    // the delay.
    EXPECT_TRUE(move(there, 0.2f));
    for (const auto& [what, end] : ends) {
        SCOPED_TRACE(what);
        // Undoes what the previous entry did: it may have opened a dialog, hidden the label or
        // moved it. Then the mouse leaves and returns, so that the rest is measured from the
        // start.
        scene().closeAllDialog();
        label.setVisible(true);
        label.setPosition(there);
        EXPECT_FALSE(move(elsewhere, 0.5f));
        EXPECT_FALSE(move(there, 0.2f));
        EXPECT_TRUE(move(there, 0.2f));
        end();
        wait(0.05f);
        EXPECT_EQ(scene().getDialog("HelpTips"), nullptr);
    }
    scene().closeAllDialog();
    move(elsewhere, 0.5f);
    EXPECT_TRUE(click(there)) << "a click must open the tooltip at once";
    // Unlike a tooltip from resting, this one must still be open after a second.
    wait(1);
    EXPECT_NE(scene().getDialog("HelpTips"), nullptr);
    // Here the key is used up, so Escape doesn't also close a dialog below.
    EXPECT_TRUE(input.key("Escape", true)) << "Escape must close only the clicked tooltip";
    wait(0.05f);
    EXPECT_EQ(scene().getDialog("HelpTips"), nullptr);

    bool isTapped = false;
    auto& button = scene().add(create<Node>());
    button.setContentSize({80, 40});
    button.setPosition(elsewhere);
    button.onTap([&] { isTapped = true; });
    // About 0.07 seconds have passed since the tooltip was closed by Escape, so it can still be
    // fading out when the button is clicked.
    move(elsewhere, 0.02f);
    click(elsewhere + Vec{40, 20});
    EXPECT_TRUE(isTapped) << "a tooltip that fades out must not block taps";
}

TEST_F(GameTest, TooltipDoesntCoverItsNode) {
    auto& button = scene().add(create<Node>());
    button.setContentSize({80, 40});
    // The button stands at the lower edge, in the middle and, with its height of 40 subtracted,
    // directly at the upper edge. At the edges there is room for the text on one side only.
    for (const float y : {0.f, 300.f, scene().getContentSize().height - 40}) {
        button.setPosition(300, y);
        auto& tip = scene().openDialog<HelpTips>({.text = "explained", .node = button.weak_from_this()});
        EXPECT_FALSE(tip.need("text").worldBox().isIntersectRect(button.worldBox())) << y;
    }
}

TEST_F(GameTest, TouchIsUnlockedInNewScene) {
    scene().lockTouch();
    switchScene<GameScene>();
    frame();
    EXPECT_FALSE(scene().isTouchLocked());
}

namespace {
// Records the calls of the scenes below: a digit for init() and a minus for leaving the first
// scene.
std::string g_order;
struct FirstScene : Scene {
    void init() override { g_order += "1"; }
    void onExit() override {
        g_order += "-";
        Scene::onExit();
    }
};
struct SecondScene : Scene {
    void init() override { g_order += "2"; }
};
// Fails during the switch, after the old scene has already been left.
struct BrokenScene : Scene {
    void init() override { throw std::runtime_error("broken"); }
};
}  // namespace

TEST_F(GameTest, OldSceneReturnsWhenNewSceneThrows) {
    g_order = "";
    switchScene<FirstScene>();
    frame();
    auto& errors = expectErrors();
    for (int i = 0; i < 2; ++i) {
        switchScene<BrokenScene>();
        frame();
        // Takes the errors out of the list, so that the second round again expects exactly one.
        EXPECT_EQ(std::exchange(errors, {}), std::vector<std::string>{"broken"});
        EXPECT_NE(dynamic_cast<FirstScene*>(g_scene), nullptr);
        EXPECT_EQ(Application::instance().scene(), g_scene);
    }
    switchScene<SecondScene>();
    frame();
    // After each failure the first scene is initialized again, so "1" and "-" appear three times
    // before the second scene starts with "2".
    EXPECT_EQ(g_order, "1-1-1-2");
}

TEST_F(GameTest, VoiceSignIsCreatedOnceAndRemoved) {
    scene().showVoiceState(0);
    // Counted while the state is 0, so the number doesn't include the sign.
    const size_t before = scene().getChildren().size();
    scene().showVoiceState(1);
    scene().showVoiceState(2);
    // The change from state 1 to 2 changes the existing sign instead of adding another one.
    EXPECT_EQ(scene().getChildren().size(), before + 1);
    EXPECT_EQ(textOf(scene(), "VoiceStateView.text"), "松开手指，取消发送");
    scene().showVoiceState(0);
    EXPECT_EQ(scene().getChildren().size(), before);
}

// ---------------------------------------------------------------- delayed dialogs

TEST_F(GameTest, DelayedDialogOpensOnceAndOnlyInItsScene) {
    std::string opened;
    // Registers a dialog that leaves its letter in the text when it opens. An empty scene name
    // means that it may open in any scene.
    const auto add = [&](const char* name, const char* text, const char* onScene = "") {
        Scene::addDelayDialog({name, [&opened, text](Scene&) { opened += text; }, onScene});
    };
    add("Panel", "a");
    // The same name is already waiting, so "b" must neither replace "a" nor open after it.
    add("Panel", "b");
    add("Other", "c", "WorldScene");
    add("Last", "d", "EmptyScene");
    scene().setName("EmptyScene");
    // There are as many checks as calls of add(), so a missing letter isn't just still waiting for
    // its turn.
    for (int i = 0; i < 4; ++i) scene().checkDelayDialog();
    EXPECT_EQ(opened, "ad");
}

namespace {
// Neither type sets a name itself, so the lookup below has to work with the names of the classes.
struct FirstPlain : Dialog {};
struct SecondPlain : Dialog {};
}  // namespace

TEST_F(GameTest, DialogIsFoundByClassNameWithAnyFolder) {
    Scene::addDelayDialog<FirstPlain>();
    Scene::addDelayDialog<SecondPlain>();
    scene().checkDelayDialog();
    scene().checkDelayDialog();
    EXPECT_NE(scene().getDialog("FirstPlain"), nullptr);
    EXPECT_NE(scene().getDialog("SecondPlain"), nullptr);
    // The folder is ignored and only the part after the last dot chooses the class. An unknown
    // class gives a null pointer.
    EXPECT_NE(scene().openDialog("Elsewhere.HelpTips"), nullptr);
    EXPECT_EQ(scene().openDialog("UI.NoSuchPanel"), nullptr);
}

// ---------------------------------------------------------------- errors

TEST_F(GameTest, ErrorCodeShowsItsTipOrDialog) {
    // One error with the exact tip and top dialog it must lead to. An empty text means that none
    // may appear.
    struct Case {
        ErrorCode error;
        std::string tip;
        std::string dialog;
        bool notips = false;
    };
    // Errors come as numbers or as keys, and an unknown one is shown as it is. With notips the
    // text disappears but the dialog still opens, as the rows for "powerLack" and "foodLack" show.
    const std::vector<Case> cases{{99999, "错误码:99999", ""},
                                  {99999, "", "", true},
                                  {"noSuchKey", "错误码:noSuchKey", ""},
                                  {"", "错误码:", ""},
                                  {"invalidAction", "无法进行此操作", ""},
                                  {"hadFamily", "您已经加入了军团", ""},
                                  {"diamondLack", "", "TerrCommonConfirmPanel"},
                                  {"powerLack", "", "BuyPowerMain", true},
                                  {10703, "军令不足", "BuyPowerMain"},
                                  {11103, "银币不足", "UsePlanPanel"},
                                  {"foodLack", "", "UsePlanPanel", true}};
    for (const Case& c : cases) {
        SCOPED_TRACE(c.error.toString());
        scene().handleErrorCode(c.error, {.notips = c.notips});
        EXPECT_EQ(tips(), c.tip.empty() ? std::vector<std::string>() : std::vector{c.tip});
        const Dialog* top = scene().getTopDialog();
        EXPECT_EQ(top ? top->getName() : "", c.dialog);
        scene().closeAllDialog();
        // Lets the tip disappear, as the next row compares the complete list of tips. It also gets
        // past the limit of one tip per second.
        wait(2);
    }
    // If coins are missing during a legion war, the client doesn't offer a stratagem.
    scene().setType(SceneType::kLegionScene);
    // The same code opened UsePlanPanel in the table above.
    scene().handleErrorCode(11103);
    EXPECT_EQ(scene().getTopDialog(), nullptr);
}

TEST_F(GameTest, ErrorCallbackReplacesDefaultDialog) {
    int ran = 0;
    const auto run = [&] { ++ran; };
    scene().handleErrorCode(3, {.callback = run, .nocheck = true});
    EXPECT_EQ(scene().getTopDialog(), nullptr);
    scene().handleErrorCode(3, {.callback = run});
    scene().handleErrorCode(3, {.callback = run, .check = [] { return false; }});
    scene().handleErrorCode(3, {.callback = run, .check = [] { return true; }});
    // Two of the four calls run the callback. Passing a callback alone isn't enough, and a check
    // that returns false holds it back.
    EXPECT_EQ(ran, 2);
}

// ---------------------------------------------------------------- loading

namespace {
inline constexpr Event<> arrived{"arrived"};

// Writes a trace of its loading: "s" for each of two simple steps, "w" when the waiting task runs
// and "!" when loading has finished. A complete run gives "ssw!".
class StepScene : public LoadingScene {
public:
    void init() override {
        LoadingScene::init();
        for (int i = 0; i < 2; ++i) addTask([this] { steps += "s"; });
        auto waiting = std::make_unique<AsynchEvent>([this] { steps += "w"; });
        // The task is finished after the event has arrived twice, not as soon as its function has
        // run.
        waiting->waitFor(arrived, 2);
        addTask(std::move(waiting));
    }
    void loadFinish() override {
        LoadingScene::loadFinish();
        steps += "!";
    }
    std::string steps;
};

// Returns true if the window shows a new picture.
bool showScene(Renderer& window) {
    window.begin();
    // Draws the scene at a tenth of its size and upside down, because rows of the window count
    // from the top. The scene's point (0, 0) lands at row 54 and (960, 540) at (96, 0), so a
    // window of 96 x 54 shows that area.
    g_scene->visit(window, {{0.1f, 0, 0, -0.1f, 0, 54}});
    return window.end();
}
}  // namespace

TEST_F(GameTest, LoadingSceneRunsTasksInOrderAndWaitsForReplies) {
    switchScene<StepScene>();
    frame();
    auto& loading = dynamic_cast<StepScene&>(scene());
    const auto state = [&] { return textOf(scene(), "LoadingLayout.progress.state"); };
    const std::string first = loading.steps;
    while (loading.steps.size() < 1) frame();
    // One of three tasks is done.
    EXPECT_EQ(state(), "33%");
    wait(0.1f);
    EXPECT_EQ(loading.steps, "ssw");
    // The third task has run its function but still waits, so just two of three tasks count as
    // done.
    EXPECT_EQ(state(), "66%");
    EXPECT_EQ(Audio::lastMusic(), "Bg_Main.mp3");
    EventDispatcher::instance().dispatcher(arrived);
    wait(0.1f);
    // The first of the two events doesn't finish the task, and its function isn't run again while
    // it waits.
    EXPECT_EQ(loading.steps, "ssw");
    // Touches are locked just before the last event, to show that the end of loading unlocks them.
    scene().lockTouch();
    EventDispatcher::instance().dispatcher(arrived);
    wait(0.1f);
    EXPECT_EQ(loading.steps, "ssw!");
    EXPECT_FALSE(scene().isTouchLocked());
    EXPECT_EQ(scene().find("LoadingLayout"), nullptr);
    // A task that throws an exception isn't repeated, and the next task still runs.
    auto& errors = expectErrors();
    loading.addTask([] { throw std::runtime_error("broken"); });
    loading.addTask([&loading] { loading.steps += "later"; });
    wait(0.1f);
    // Adding tasks after the end starts loading again, so loadFinish() runs a second time and adds
    // another "!".
    EXPECT_EQ(loading.steps, "ssw!later!");
    EXPECT_EQ(errors, std::vector<std::string>{"broken"});
    switchScene<GameScene>();
    frame();
    EXPECT_EQ(Audio::lastMusic(), "");
}

TEST_F(GameTest, WindowKeepsItsPictureUntilSceneHasLoadedForALongTime) {
    Renderer window(96, 54);
    const auto showsNewPicture = [&] { return showScene(window); };
    scene().add(std::make_shared<ColorLayer>(kWhite));
    EXPECT_TRUE(showsNewPicture());
    switchScene<StepScene>();
    frame();
    // The old scene is gone, but the window must keep its picture instead of showing an unfinished
    // one.
    EXPECT_FALSE(showsNewPicture());
    for (int i = 0; i < 2; ++i) EventDispatcher::instance().dispatcher(arrived);
    wait(0.2f);
    EXPECT_TRUE(showsNewPicture());  // the loaded scene

    switchScene<StepScene>();
    frame();
    EXPECT_FALSE(showsNewPicture());
    // Now there is no picture left to keep, so the loading scene must be drawn at once.
    window.redraw();  // the window has lost its picture
    EXPECT_TRUE(showsNewPicture());
    switchScene<StepScene>();
    frame();
    wait(0.7f);
    // A slow load is hidden for a limited time only: after 0.7 seconds the old picture still
    // stands, and after 0.9 the loading screen appears although loading goes on.
    EXPECT_FALSE(showsNewPicture());
    wait(0.2f);
    EXPECT_TRUE(showsNewPicture());
    EXPECT_TRUE(scene().isLoading());
}

TEST_F(GameTest, LoadedSceneIsHiddenUntilWaitingDialogHasAppeared) {
    Renderer window(96, 54);
    const auto showsNewPicture = [&] { return showScene(window); };
    scene().add(std::make_shared<ColorLayer>(kWhite));
    EXPECT_TRUE(showsNewPicture());
    const auto load = [&] {
        // The dialog is registered before the switch, so that it is already waiting when the scene
        // has loaded.
        Scene::addDelayDialog("UI.RewardPanel", nlohmann::json{{101, 5}});
        switchScene<StepScene>();
        frame();
        for (int i = 0; i < 2; ++i) EventDispatcher::instance().dispatcher(arrived);
        wait(0.2f);
        EXPECT_FALSE(scene().isLoading());
        // Loading has ended, yet the picture is still held back. Otherwise the player would
        // briefly see the scene without its dialog.
        EXPECT_FALSE(showsNewPicture());
    };
    load();
    // Opens the waiting dialog. The second load below leaves this call out.
    scene().checkDelayDialog();
    frame();
    EXPECT_FALSE(showsNewPicture()) << "the dialog fades in";
    wait(0.3f);
    EXPECT_TRUE(showsNewPicture());
    scene().openDialog("HelpPanel");
    frame();
    EXPECT_TRUE(showsNewPicture()) << "a later dialog fades in above the visible scene";

    load();
    // The wait for a dialog has a limit too, so a dialog that doesn't open can't hide the scene
    // for good.
    wait(0.8f);  // the dialog never opens
    EXPECT_TRUE(showsNewPicture());
}

TEST_F(GameTest, PopUpWaitsUntilSceneHasLoaded) {
    PopDialogManager::instance().addPopDialog({.name = "UI.RewardPanel", .scenes = {"StepScene"}});
    switchScene<StepScene>();
    frame();
    // The pop-up is limited to scenes of this name, so without the name it would stay away for the
    // wrong reason.
    scene().setName("StepScene");
    wait(0.5f);
    EXPECT_EQ(scene().getTopDialog(), nullptr);
    // Both events finish the waiting task and with it the loading, which is all that held the
    // pop-up back.
    for (int i = 0; i < 2; ++i) EventDispatcher::instance().dispatcher(arrived);
    wait(0.5f);
    EXPECT_NE(scene().getDialog("RewardPanel"), nullptr);
}

// A notice runs in the free space of the scene's overlay, which is created while the scene loads.
TEST_F(GameTest, NoticesWaitUntilSceneHasLoaded) {
    switchScene<StepScene>();
    frame();
    scene().addNoticeBoard("news");
    const auto isShown = [this] {
        return std::ranges::any_of(scene().getChildren(), [](const auto& child) { return child->find("strip"); });
    };
    EXPECT_FALSE(isShown());
    for (int i = 0; i < 2; ++i) EventDispatcher::instance().dispatcher(arrived);
    wait(1);
    EXPECT_TRUE(isShown());
}

TEST_F(GameTest, LoadingTaskSendsNoRequestIfReplyHasArrived) {
    int asked = 0;
    AsynchEvent task([&asked] { ++asked; });
    // The task listens from here on, even before it is executed. An event in between already
    // finishes it, so execute() has nothing left to ask for.
    task.waitFor(arrived);
    EventDispatcher::instance().dispatcher(arrived);
    task.execute();
    EXPECT_TRUE(task.isFinish());
    EXPECT_EQ(asked, 0);
}

TEST_F(GameTest, LoadingScreenHidesProgressBarDuringAppReview) {
    struct Typed : LoadingScene {
        struct Args {
            SceneType type{};
        };
        // The type is set in the constructor, before the scene is entered, so it is known when the
        // background is chosen.
        explicit Typed(Args args) { setType(args.type); }
    };
    const auto enter = [this](SceneType type) {
        switchScene<Typed>({type});
        frame();
        return scene().need<Sprite>("LoadingLayout.bg").getImage();
    };
    EXPECT_EQ(enter(SceneType::kLoadingScene), "LoginScene/loading1.jpg");
    EXPECT_EQ(enter(SceneType::kLegionScene), "LoginScene/loading2.jpg");
    EXPECT_TRUE(isShown(scene(), "LoadingLayout.progress.bar"));
    g_setting.platform = Platform::Ios;
    g_serverConfig.isAudit = true;
    enter(SceneType::kHomeScene);
    EXPECT_FALSE(isShown(scene(), "LoadingLayout.progress.bar"));
    // The configuration is global and outlives this scene.
    g_serverConfig.isAudit = false;
}

TEST_F(GameTest, NodeInspectorShowsPathAndFilesOfTouchedNode) {
    auto& panel = scene().openDialog<ConfirmPanel>({.text = "?"});
    wait(0.5f);
    Node* label = scene().getNodePathByPoint(panel.need("ok").worldBox().getCenterXY());
    ASSERT_NE(label, nullptr);
    EXPECT_EQ(static_cast<Label&>(*label).getString(),
              panel.need("ok").getPath() +
                  "\nConfirmPanel\nfoundation/UI/ConfirmPanel.cpp\ndata/layouts/UI/ConfirmPanel.xml");
    // Moves the button 400 higher, where a label above it could leave the screen. The label must
    // be kept inside the visible area.
    panel.need("ok").setPosition(panel.need("ok").getPosition() + Vec{0, 400});
    label = scene().getNodePathByPoint(panel.need("ok").worldBox().getCenterXY());
    EXPECT_LE(label->worldBox().getMaxY(), Application::instance().visibleRect().getMaxY());
}

TEST_F(GameTest, LoadingTaskEndsWhenItsHandlerAcceptsMessage) {
    int heard = 0;
    // Both tasks share this counter, so a call from the destroyed task would show up in it.
    const auto isSecond = [&heard](const msg::msgs10202&) { return ++heard == 2; };
    AsynchEvent task(nullptr);
    task.setDecisionHandler<msg::msgs10202>(isSecond);
    {
        // Destroyed at the end of the block, before the first message. If its handler stayed
        // registered, the first message would already raise the counter to 2.
        AsynchEvent dropped(nullptr);
        dropped.setDecisionHandler<msg::msgs10202>(isSecond);
    }
    push<msg::msgs10202>();
    EXPECT_FALSE(task.isFinish());
    // The first of these messages is accepted and finishes the task. The second must not be heard
    // any more, so the counter stays at 2.
    for (int i = 0; i < 2; ++i) push<msg::msgs10202>();
    EXPECT_TRUE(task.isFinish());
    EXPECT_EQ(heard, 2);
}

TEST_F(GameTest, IterateEventStopsAtCountOrWhenCallbackReturnsTrue) {
    std::string steps;
    IterateEvent counted([&](int i) { steps += std::to_string(i); }, 3);
    // The index starts at 1, so 1 adds "a" and 2 adds "b". The value after the comma is the
    // result: true at 2 ends the task without a count.
    IterateEvent deciding([&](int i) { return steps += "abc"[i - 1], i == 2; });
    for (LoadingTask* task : std::initializer_list<LoadingTask*>{&counted, &deciding}) {
        while (!task->isFinish()) task->execute();
    }
    EXPECT_EQ(steps, "123ab");
}
