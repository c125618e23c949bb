#include "Bench.h"
#include "Home/MenuScene.h"
#include "SameCalls.h"
#include "platform/Application.h"
#include "proto/Achievement.pb.h"
#include "proto/Player.pb.h"

BENCH(frameOfTheHomeScreen) {
    const auto frame = [] { drawFrame(1 / 60.f); };
    const auto letPass = [frame](int frames) {
        while (frames-- > 0) frame();
    };
    msg::msgs10200 player;
    player.set_level(60);  // every button shows
    EventDispatcher::instance().dispatcher(10200, player);
    switchScene<MenuScene>();
    letPass(2);
    EventDispatcher::instance().dispatcher(11900, msg::msgs11900());
    letPass(300);
    return {.name = "a frame of the home screen", .limit = 1.3, .ours = frame, .bare = [calls = callsOf(frame)] {
                for (const auto& call : calls) call();
            }};
}
