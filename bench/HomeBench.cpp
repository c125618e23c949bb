/*
 * Measures the drawing of the home screen against its bare SDL calls, and counts how many frames
 * are drawn while nothing happens. The counting benchmarks first let a screen come to rest and
 * then return a share instead of comparing two times.
 */
#include "Bag/DepotMainUI.h"
#include "Bench.h"
#include "Home/MenuScene.h"
#include "SameCalls.h"
#include "platform/Application.h"
#include "proto/Achievement.pb.h"
#include "proto/Player.pb.h"

namespace {

void letPass(int frames) {
    while (frames-- > 0) Application::instance().frame(1 / 60.f);
}

// The level must be known before the scene is built, while the second message needs the scene to
// exist. The 300 frames are five seconds in which opening movements can end.
void showHome() {
    msg::msgs10200 player;
    player.set_level(60);  // nearly all buttons are unlocked at this level
    EventDispatcher::instance().dispatcher(10200, player);
    switchScene<MenuScene>();
    letPass(2);
    EventDispatcher::instance().dispatcher(11900, msg::msgs11900());
    letPass(300);
}

// Returns the share of the frames that are drawn while the player does nothing.
double shareOfDrawnFrames() {
    constexpr int kFrames = 600;
    int drawn = 0;
    // A frame counts as drawn if it made at least one recorded SDL call. With 150 such frames of
    // 600 the share is 0.25.
    for (int i = 0; i < kFrames; ++i) drawn += !callsOf([] { letPass(1); }).empty();
    return static_cast<double>(drawn) / kFrames;
}

}  // namespace

BENCH(frameOfTheHomeScreen) {
    showHome();
    const auto frame = [] { drawFrame(1 / 60.f); };
    return {.name = "a frame of the home screen", .limit = 1.3, .ours = frame, .bare = [calls = callsOf(frame)] {
                for (const auto& call : calls) call();
            }};
}

BENCH(restAtTheSignIn) {
    switchScene("Login.LoginScene");
    letPass(300);
    return {.name = "drawn frames at the sign-in", .limit = 0.05, .count = shareOfDrawnFrames};
}

BENCH(restAtHome) {
    showHome();
    return {.name = "drawn frames at home", .limit = 0.4, .count = shareOfDrawnFrames};
}

BENCH(restBelowADialog) {
    showHome();
    g_scene->openDialog<DepotMainUI>();
    letPass(300);
    return {.name = "drawn frames with the bag over home", .limit = 0.05, .count = shareOfDrawnFrames};
}
