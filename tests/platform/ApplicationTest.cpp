/*
 * Checks the application as a whole: size of the window, input, redrawing, sound and functions
 * posted by other threads. The tests share the single Application instance, so each opens it with
 * its own settings and closes it at the end. Time passes only through frame(). Input is pushed
 * into SDL's event queue and takes effect in the next frame.
 */
#include "platform/Application.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>
#include <gtest/gtest.h>

#include <atomic>
#include <cstdlib>
#include <thread>
#include <utility>

#include "platform/Renderer.h"
#include "platform/ScrollView.h"

TEST(ApplicationTest, ScreenFillsWindowAndShowsAtLeast720x540Units) {
    Application& application = Application::instance();
    struct Case {
        int width, height;
        float visibleWidth, visibleHeight;
    };
    // The scale is the smaller one of width / 720 and height / 540. For 960x1040 it is 4/3, which
    // shows 720 x 780 units; for 1600x400 it is 400 / 540, which shows 2160 x 540.
    for (const auto& [width, height, visibleWidth, visibleHeight] :
         {Case{960, 540, 960, 540}, Case{960, 1040, 720, 780}, Case{800, 600, 720, 540}, Case{1600, 400, 2160, 540}}) {
        SCOPED_TRACE(testing::Message() << width << "x" << height);
        application.open({.width = width, .height = height, .window = false}, [] {}, [] {});
        EXPECT_FLOAT_EQ(application.visibleSize().width, visibleWidth);
        EXPECT_FLOAT_EQ(application.visibleSize().height, visibleHeight);
        application.close();
    }
}

TEST(ApplicationTest, WindowIsNoLargerThanScreen) {
    // SDL reads these variables when it starts its subsystems, so they must be set before open().
    setenv("SDL_VIDEODRIVER", "dummy", 1);  // this driver has a screen of 1024x768 pixels
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Application& application = Application::instance();
    for (const int wanted : {5000, 0}) {  // 0: a size that suits the screen
        SCOPED_TRACE(wanted);
        application.open({.title = "test", .width = wanted, .height = wanted}, [] {}, [] {});
        application.frame(0.01f, false);
        EXPECT_EQ(application.windowSize().width, 1024);
        EXPECT_GE(application.windowSize().height, 720);
        EXPECT_LT(application.windowSize().height, 768) << "there must be space for the title bar";
        application.close();
    }
}

TEST(ApplicationTest, ListGlidesAfterStepOfMouseWheel) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Application& application = Application::instance();
    application.open({.title = "test", .width = 960, .height = 540}, [] {}, [] {});
    const auto list = std::make_shared<ScrollView>(Size{2000, 2000});
    // The content is 2000 units higher than the list, so a step of the wheel doesn't reach the
    // end.
    list->setInnerSize({2000, 4000});
    application.switchScene([list] { return list; });
    application.frame(0.01f, false);
    // The start position is stored when the lambda is created, so each call gives the distance
    // covered since then.
    const auto scrolled = [&list, top = list->getInnerPosition().y] { return list->getInnerPosition().y - top; };
    SDL_Event step{};
    step.type = SDL_MOUSEWHEEL;
    step.wheel.preciseY = -1;
    SDL_PushEvent(&step);
    application.frame(0.01f, false);
    EXPECT_GT(scrolled(), 0);
    // The first frame covers only a part of the way. The 30 frames below take 0.3 s, enough to
    // finish the 60 units of one step.
    EXPECT_LT(scrolled(), 30);
    for (int i = 0; i < 30; ++i) application.frame(0.01f, false);
    EXPECT_NEAR(scrolled(), 60, 0.01f);
    SDL_PushEvent(&step);
    application.frame(0.01f, false);
    // The second step has just begun to glide. Without the click, the next frame would move the
    // list further.
    const float before = scrolled();
    SDL_Event click{};
    click.type = SDL_MOUSEBUTTONDOWN;
    click.button.button = SDL_BUTTON_LEFT;
    SDL_PushEvent(&click);
    application.frame(0.01f, false);
    EXPECT_EQ(scrolled(), before) << "a click stops the list";
    application.close();
}

TEST(ApplicationTest, WindowIsDrawnAgainWhenItsPictureMayBeLostButNotAfterEachClick) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Application& application = Application::instance();
    application.open({.title = "test", .width = 960, .height = 540}, [] {}, [] {});
    // The frame handles the waiting events first. The result of end() then tells whether a picture
    // was really drawn.
    const auto isDrawn = [&application] {
        application.frame(0.01f, false);
        application.renderer()->begin();
        return application.renderer()->end();
    };
    // The first picture has to be drawn in any case. It also ends the initial state, so that the
    // events below are the only reason for another one.
    EXPECT_TRUE(isDrawn());
    for (const auto& [kind, isDrawnAgain] : {std::pair{SDL_WINDOWEVENT_TAKE_FOCUS, false},
                                             {SDL_WINDOWEVENT_LEAVE, false},
                                             {SDL_WINDOWEVENT_EXPOSED, true}}) {
        SCOPED_TRACE(kind);
        SDL_Event event{};
        event.type = SDL_WINDOWEVENT;
        event.window.event = static_cast<Uint8>(kind);
        SDL_PushEvent(&event);
        EXPECT_EQ(isDrawn(), isDrawnAgain);
    }
    application.close();
}

TEST(ApplicationTest, GameHasSoundWhileItsWindowIsOpen) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    // The function returns how often the audio device has been opened, which is 0 while it is
    // closed.
    const auto countDevices = [] { return Mix_QuerySpec(nullptr, nullptr, nullptr); };
    Application& application = Application::instance();
    application.open({.title = "test"}, [] {}, [] {});
    EXPECT_EQ(countDevices(), 1);
    application.close();
    EXPECT_EQ(countDevices(), 0);
}

// The system doesn't report the end of such a drag if the button is released outside the window.
TEST(ApplicationTest, DragEndsWhenWindowLosesFocus) {
    setenv("SDL_VIDEODRIVER", "dummy", 1);
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    Application& application = Application::instance();
    application.open({.title = "test", .width = 960, .height = 540}, [] {}, [] {});
    const auto pages = std::make_shared<PageView>(Size{960, 540});
    for (int i = 0; i < 3; ++i) pages->addPage(std::make_shared<Node>());
    application.switchScene([pages] { return pages; });
    application.frame(0.01f, false);
    const auto mouse = [&application](Uint32 type, int x) {
        // SDL_Event is a union, so the position has to be written to the member that belongs to
        // the type. Each event gets its own frame and is handled before the next one.
        SDL_Event event{};
        event.type = type;
        if (type == SDL_MOUSEMOTION)
            event.motion.x = x;
        else
            event.button.button = SDL_BUTTON_LEFT, event.button.x = x;
        SDL_PushEvent(&event);
        application.frame(0.01f, false);
    };
    mouse(SDL_MOUSEBUTTONDOWN, 600);
    mouse(SDL_MOUSEMOTION, 560);
    SDL_Event away{};
    away.type = SDL_WINDOWEVENT;
    away.window.event = SDL_WINDOWEVENT_FOCUS_LOST;
    SDL_PushEvent(&away);
    application.frame(0.01f, false);
    // The drag is over, and 40 of 960 pixels are too few to turn the page.
    EXPECT_EQ(pages->getCurrentPage(), 0) << "the mouse has moved by only 40 pixels";
    // No button counts as pressed any more, so this long movement and the release must not turn
    // the page either.
    mouse(SDL_MOUSEMOTION, 100);
    mouse(SDL_MOUSEBUTTONUP, 100);
    EXPECT_EQ(pages->getCurrentPage(), 0);
    // The same movement after a new press does turn the page, so the lost focus has ended just the
    // one drag.
    mouse(SDL_MOUSEBUTTONDOWN, 600);
    mouse(SDL_MOUSEMOTION, 100);
    mouse(SDL_MOUSEBUTTONUP, 100);
    EXPECT_EQ(pages->getCurrentPage(), 1);
    application.close();
}

TEST(ApplicationTest, FunctionsFromAnotherThreadRunOnGameThread) {
    constexpr int kCount = 20'000;
    Application& application = Application::instance();
    application.open({.window = false, .draws = false}, [] {}, [] {});
    int ran = 0;
    std::atomic<bool> isDone = false;
    std::thread other([&, game = std::this_thread::get_id()] {
        // The counter is a plain int, which works because the functions run one after the other on
        // the game thread. One that ran on the other thread would add 0 and make the sum too
        // small.
        for (int i = 0; i < kCount; ++i) application.post([&ran, game] { ran += std::this_thread::get_id() == game; });
        isDone = true;
    });
    while (!isDone) application.frame(0.01f);
    other.join();
    // Functions may have been posted after the last frame of the loop. This frame must run
    // whatever is left, or the count falls short.
    application.frame(0.01f);
    EXPECT_EQ(ran, kCount);
    application.close();
}
