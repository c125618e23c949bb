/*
 * Records the SDL drawing calls of a frame as functions that can repeat them without the game.
 * While callsOf() runs the frame, g_calls points to its list, and each replacement adds its call
 * there before passing it on to SDL. State that a call depends on, such as a texture's colour, is
 * recorded ahead of it. The recorded functions call SDL's own functions directly, so repeating
 * them records nothing.
 */
#include "SameCalls.h"

#include <SDL.h>
#include <dlfcn.h>

#include <array>
#include <map>
#include <optional>

#include "platform/Application.h"
#include "platform/Renderer.h"

// The functions at the end of this file replace SDL functions of the same names. They call the SDL function and, during
// callsOf(), also record the call.

namespace {

// Null except during callsOf(), and then the replacements only pass their calls on.
std::vector<std::function<void()>>* g_calls = nullptr;
// The last colour and alpha recorded for each texture in the current recording.
std::map<SDL_Texture*, std::array<uint8_t, 4>> g_tints;

// RTLD_NEXT skips the definition in this program and finds the next one, which is SDL's. Calling
// SDL by name here would lead back to the replacement without end. The first argument only
// supplies the type.
template <class F>
F* libraryOf(F*, const char* name) {
    return reinterpret_cast<F*>(dlsym(RTLD_NEXT, name));
}

// Records a change of the texture's colour. SDL stores the colour in the texture, not in the drawing call.
void keepTint(SDL_Texture* texture) {
    if (!g_calls || !texture) return;
    std::array<uint8_t, 4> tint{};
    SDL_GetTextureColorMod(texture, &tint[0], &tint[1], &tint[2]);
    SDL_GetTextureAlphaMod(texture, &tint[3]);
    const auto [known, isNew] = g_tints.try_emplace(texture, tint);
    // The first use of a texture is always recorded, because a replay begins with whatever colour
    // the last one left. After that only changes count: the colours A, A, B give two records.
    if (!isNew && known->second == tint) return;
    known->second = tint;
    g_calls->push_back([=] {
        SDL_SetTextureColorMod(texture, tint[0], tint[1], tint[2]);
        SDL_SetTextureAlphaMod(texture, tint[3]);
    });
}

// The caller's rectangle may be gone when the call is repeated, so its value is kept. Null becomes
// an empty optional, and at() turns it back into null, which for SDL means the whole area.
template <class T>
std::optional<T> copyOf(const T* value) {
    return value ? std::optional(*value) : std::nullopt;
}
template <class T>
const T* at(const std::optional<T>& value) {
    return value ? &*value : nullptr;
}

}  // namespace

void drawFrame(float dt) {
    // Must come before frame(), which would otherwise draw nothing if nothing has changed.
    Application::instance().renderer()->redraw();
    Application::instance().frame(dt);
}

std::vector<std::function<void()>> callsOf(const std::function<void()>& frame) {
    std::vector<std::function<void()>> calls;
    // Colours left from an earlier recording would hide the first ones of this frame, and they
    // would be missing in the replay.
    g_tints.clear();
    g_calls = &calls;
    frame();
    // The list is about to leave this function, so nothing may be added through the pointer any
    // more.
    g_calls = nullptr;
    return calls;
}

extern "C" {

int SDL_RenderCopyF(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Rect* source, const SDL_FRect* target) {
    static const auto draw = libraryOf(&SDL_RenderCopyF, "SDL_RenderCopyF");
    // Comes before the drawing call is added, so that a replay sets the colour first.
    keepTint(texture);
    if (g_calls)
        g_calls->push_back(
            [=, from = copyOf(source), to = copyOf(target)] { draw(renderer, texture, at(from), at(to)); });
    return draw(renderer, texture, source, target);
}

int SDL_RenderCopy(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Rect* source, const SDL_Rect* target) {
    static const auto draw = libraryOf(&SDL_RenderCopy, "SDL_RenderCopy");
    keepTint(texture);
    if (g_calls)
        g_calls->push_back(
            [=, from = copyOf(source), to = copyOf(target)] { draw(renderer, texture, at(from), at(to)); });
    return draw(renderer, texture, source, target);
}

int SDL_RenderCopyExF(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Rect* source, const SDL_FRect* target,
                      double angle, const SDL_FPoint* center, SDL_RendererFlip flip) {
    static const auto draw = libraryOf(&SDL_RenderCopyExF, "SDL_RenderCopyExF");
    keepTint(texture);
    if (g_calls)
        g_calls->push_back([=, from = copyOf(source), to = copyOf(target), middle = copyOf(center)] {
            draw(renderer, texture, at(from), at(to), angle, at(middle), flip);
        });
    return draw(renderer, texture, source, target, angle, center, flip);
}

// Copies both arrays, since the caller may reuse or free them once the call returns.
int SDL_RenderGeometry(SDL_Renderer* renderer, SDL_Texture* texture, const SDL_Vertex* vertices, int count,
                       const int* indices, int indexCount) {
    static const auto draw = libraryOf(&SDL_RenderGeometry, "SDL_RenderGeometry");
    keepTint(texture);
    if (g_calls)
        g_calls->push_back(
            [=, corners = std::vector(vertices, vertices + count), order = std::vector(indices, indices + indexCount)] {
                draw(renderer, texture, corners.data(), count, order.data(), indexCount);
            });
    return draw(renderer, texture, vertices, count, indices, indexCount);
}

int SDL_RenderFillRectF(SDL_Renderer* renderer, const SDL_FRect* target) {
    static const auto draw = libraryOf(&SDL_RenderFillRectF, "SDL_RenderFillRectF");
    if (g_calls) {
        // The colour belongs to the renderer, not to the call. It is read now and set again in the
        // replay, as later calls may change it.
        std::array<uint8_t, 4> color{};
        SDL_GetRenderDrawColor(renderer, &color[0], &color[1], &color[2], &color[3]);
        g_calls->push_back([=, to = copyOf(target)] {
            SDL_SetRenderDrawColor(renderer, color[0], color[1], color[2], color[3]);
            draw(renderer, at(to));
        });
    }
    return draw(renderer, target);
}

int SDL_RenderClear(SDL_Renderer* renderer) {
    static const auto draw = libraryOf(&SDL_RenderClear, "SDL_RenderClear");
    if (g_calls) g_calls->push_back([=] { draw(renderer); });
    return draw(renderer);
}

void SDL_RenderPresent(SDL_Renderer* renderer) {
    static const auto draw = libraryOf(&SDL_RenderPresent, "SDL_RenderPresent");
    if (g_calls) g_calls->push_back([=] { draw(renderer); });
    draw(renderer);
}

}  // extern "C"
