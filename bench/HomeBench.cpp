#include <SDL.h>
#include <dlfcn.h>

#include <functional>
#include <optional>
#include <vector>

#include "Bench.h"
#include "Home/MenuScene.h"
#include "platform/Application.h"
#include "proto/Achievement.pb.h"
#include "proto/Player.pb.h"

// The home screen against the very calls to SDL that draw it: this program's own SDL functions stand in front of the
// library's and write them down while a frame is recorded.

namespace {
bool g_isRecording = false;
std::vector<std::function<void()>> g_calls;

template <class F>
F* real(const char* name, F*) {
    return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name));
}
template <class T>
std::optional<T> copyOf(const T* value) {
    return value ? std::optional(*value) : std::nullopt;
}
template <class T>
const T* pointerTo(const std::optional<T>& value) {
    return value ? &*value : nullptr;
}
}  // namespace

#define REAL(function) static const auto call = real(#function, &function)

int SDL_RenderCopy(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Rect* from, const SDL_Rect* to) {
    REAL(SDL_RenderCopy);
    if (g_isRecording)
        g_calls.push_back(
            [=, f = copyOf(from), t = copyOf(to)] { call(renderer, texture, pointerTo(f), pointerTo(t)); });
    return call(renderer, texture, from, to);
}
int SDL_RenderCopyF(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Rect* from, const SDL_FRect* to) {
    REAL(SDL_RenderCopyF);
    if (g_isRecording)
        g_calls.push_back(
            [=, f = copyOf(from), t = copyOf(to)] { call(renderer, texture, pointerTo(f), pointerTo(t)); });
    return call(renderer, texture, from, to);
}
int SDL_RenderFillRectF(SDL_Renderer* renderer, const SDL_FRect* box) {
    REAL(SDL_RenderFillRectF);
    if (g_isRecording) g_calls.push_back([=, b = copyOf(box)] { call(renderer, pointerTo(b)); });
    return call(renderer, box);
}
int SDL_RenderGeometry(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Vertex* corners, int cornerCount,
                       const int* order, int count) {
    REAL(SDL_RenderGeometry);
    if (g_isRecording) {
        g_calls.push_back([=, c = std::vector(corners, corners + cornerCount), o = std::vector(order, order + count)] {
            call(renderer, texture, c.data(), cornerCount, o.data(), count);
        });
    }
    return call(renderer, texture, corners, cornerCount, order, count);
}
int SDL_RenderClear(SDL_Renderer* renderer) {
    REAL(SDL_RenderClear);
    if (g_isRecording) g_calls.push_back([=] { call(renderer); });
    return call(renderer);
}
void SDL_RenderPresent(SDL_Renderer* renderer) {
    REAL(SDL_RenderPresent);
    if (g_isRecording) g_calls.push_back([=] { call(renderer); });
    call(renderer);
}

BENCH(frameOfTheHomeScreen) {
    const auto frame = [] { Application::instance().frame(1 / 60.f); };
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
    g_isRecording = true;
    frame();
    g_isRecording = false;
    return {.name = "a frame of the home screen", .limit = 1.3, .ours = frame, .bare = [] {
                for (const auto& call : g_calls) call();
            }};
}
