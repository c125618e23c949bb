#include "platform/Renderer.h"

#include <SDL.h>
#include <SDL_image.h>

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "platform/Node.h"

namespace {
unsigned g_generation = 0;  // of the renderer that lives now

uint8_t alphaOf(float opacity) { return static_cast<uint8_t>(std::clamp(opacity, 0.f, 1.f) * 255 + 0.5f); }

Color grayOf(Color c) {
    const auto value = static_cast<uint8_t>(0.3f * c.r + 0.59f * c.g + 0.11f * c.b);
    return {value, value, value};
}
}  // namespace

unsigned Texture::currentGeneration() { return g_generation; }

Renderer::Renderer(SDL_Window* window) {
    m_renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
    if (!m_renderer) m_renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
    if (!m_renderer) throw std::runtime_error(SDL_GetError());
    SDL_GetRendererOutputSize(m_renderer, &m_width, &m_height);
    SDL_SetRenderDrawBlendMode(m_renderer, SDL_BLENDMODE_BLEND);
    ++g_generation;
}

Renderer::Renderer(int width, int height) : m_width(width), m_height(height) {
    m_surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    m_renderer = m_surface ? SDL_CreateSoftwareRenderer(m_surface) : nullptr;
    if (!m_renderer) throw std::runtime_error(SDL_GetError());
    SDL_SetRenderDrawBlendMode(m_renderer, SDL_BLENDMODE_BLEND);
    ++g_generation;
}

Renderer::~Renderer() {
    ++g_generation;  // textures know that their handles are gone
    SDL_DestroyRenderer(m_renderer);
    SDL_FreeSurface(m_surface);
}

void Renderer::begin() {
    SDL_SetRenderDrawColor(m_renderer, 0x0E, 0x0B, 0x0A, 255);
    SDL_RenderClear(m_renderer);
}

void Renderer::end() { SDL_RenderPresent(m_renderer); }

SDL_Texture* Renderer::handleOf(Texture& texture, bool gray) {
    if (texture.m_generation != g_generation) {
        texture.m_handle[0] = texture.m_handle[1] = nullptr;
        texture.m_generation = g_generation;
    }
    SDL_Texture*& handle = texture.m_handle[gray];
    if (handle) return handle;
    Pixels pixels = texture.m_source(scale());
    if (pixels.empty()) return nullptr;
    if (gray) {
        for (size_t i = 0; i + 3 < pixels.rgba.size(); i += 4) {
            const Color c = grayOf({pixels.rgba[i], pixels.rgba[i + 1], pixels.rgba[i + 2]});
            pixels.rgba[i] = pixels.rgba[i + 1] = pixels.rgba[i + 2] = c.r;
        }
    }
    // ARGB is what the software renderer blends fastest.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.rgba.data(), pixels.width, pixels.height, 32,
                                                              pixels.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_Surface* converted = SDL_ConvertSurfaceFormat(surface, SDL_PIXELFORMAT_ARGB8888, 0);
    handle = SDL_CreateTextureFromSurface(m_renderer, converted);
    SDL_FreeSurface(converted);
    SDL_FreeSurface(surface);
    if (handle) SDL_SetTextureBlendMode(handle, SDL_BLENDMODE_BLEND);
    return handle;
}

SDL_Texture* Renderer::prepare(const DrawState& state, Texture& texture, Color tint) {
    const uint8_t alpha = alphaOf(state.opacity);
    SDL_Texture* handle = alpha == 0 ? nullptr : handleOf(texture, state.gray);
    if (!handle) return nullptr;
    SDL_SetTextureColorMod(handle, tint.r, tint.g, tint.b);
    SDL_SetTextureAlphaMod(handle, alpha);
    return handle;
}

void Renderer::drawTexture(const DrawState& state, Texture& texture, const Rect& target, Color tint, const Rect& part) {
    const Affine& t = state.transform;
    const bool whole = part.width == 0;
    const Size size = texture.fullSize();
    if (t.isUpright()) {
        SDL_FRect to{t.a * target.x + t.tx, t.d * target.getMaxY() + t.ty, t.a * target.width, -t.d * target.height};
        int flip = SDL_FLIP_NONE;
        if (to.w < 0) to.x += to.w, to.w = -to.w, flip |= SDL_FLIP_HORIZONTAL;
        if (to.h < 0) to.y += to.h, to.h = -to.h, flip |= SDL_FLIP_VERTICAL;
        // What lies off the screen costs nothing.
        if (to.x >= static_cast<float>(m_width) || to.y >= static_cast<float>(m_height) || to.x + to.w <= 0 ||
            to.y + to.h <= 0)
            return;
        SDL_Texture* handle = prepare(state, texture, tint);
        if (!handle) return;
        SDL_Rect from{};
        if (!whole) {
            int width = 0, height = 0;
            SDL_QueryTexture(handle, nullptr, nullptr, &width, &height);
            const float sx = static_cast<float>(width) / size.width, sy = static_cast<float>(height) / size.height;
            from = {static_cast<int>(part.x * sx), static_cast<int>(part.y * sy),
                    std::max(1, static_cast<int>(part.width * sx)), std::max(1, static_cast<int>(part.height * sy))};
        }
        if (flip == SDL_FLIP_NONE)
            SDL_RenderCopyF(m_renderer, handle, whole ? nullptr : &from, &to);
        else
            SDL_RenderCopyExF(m_renderer, handle, whole ? nullptr : &from, &to, 0, nullptr,
                              static_cast<SDL_RendererFlip>(flip));
        return;
    }
    SDL_Texture* handle = prepare(state, texture, kWhite);
    if (!handle) return;
    SDL_SetTextureAlphaMod(handle, 255);
    const SDL_Color color{tint.r, tint.g, tint.b, alphaOf(state.opacity)};
    const float u0 = whole ? 0 : part.x / size.width, u1 = whole ? 1 : part.getMaxX() / size.width;
    const float v0 = whole ? 0 : part.y / size.height, v1 = whole ? 1 : part.getMaxY() / size.height;
    const auto corner = [&](float x, float y, float u, float v) {
        const Vec p = t.apply({x, y});
        return SDL_Vertex{{p.x, p.y}, color, {u, v}};
    };
    const SDL_Vertex corners[4] = {corner(target.x, target.getMaxY(), u0, v0),
                                   corner(target.getMaxX(), target.getMaxY(), u1, v0),
                                   corner(target.getMaxX(), target.y, u1, v1), corner(target.x, target.y, u0, v1)};
    const int order[6] = {0, 1, 2, 0, 2, 3};
    SDL_RenderGeometry(m_renderer, handle, corners, 4, order, 6);
}

bool Renderer::isCrisp(const DrawState& state) const {
    const Affine& t = state.transform;
    return t.isUpright() && std::abs(t.a - scale()) < 0.001f && std::abs(t.d + scale()) < 0.001f;
}

void Renderer::drawCrisp(const DrawState& state, Texture& texture, Vec lowerLeft, Color tint) {
    const Size size = texture.fullSize();
    if (!isCrisp(state)) return drawTexture(state, texture, {lowerLeft.x, lowerLeft.y, size.width, size.height}, tint);
    const Vec corner = state.transform.apply({lowerLeft.x, lowerLeft.y + size.height});
    if (corner.x >= static_cast<float>(m_width) || corner.y >= static_cast<float>(m_height) ||
        corner.x + size.width * scale() <= 0 || corner.y + size.height * scale() <= 0)
        return;
    SDL_Texture* handle = prepare(state, texture, tint);
    if (!handle) return;
    SDL_Rect to{static_cast<int>(std::lround(corner.x)), static_cast<int>(std::lround(corner.y)), 0, 0};
    SDL_QueryTexture(handle, nullptr, nullptr, &to.w, &to.h);
    SDL_RenderCopy(m_renderer, handle, nullptr, &to);
}

void Renderer::drawStretched(const DrawState& state, Texture& texture, const Rect& target, float ends, Color tint) {
    const Size size = texture.fullSize();
    if (!state.transform.isUpright() || state.transform.a <= 0 || state.transform.d >= 0) {
        const float middle = target.width - 2 * ends;
        drawTexture(state, texture, {target.x, target.y, ends, target.height}, tint, {0, 0, ends, size.height});
        drawTexture(state, texture, {target.x + ends, target.y, middle, target.height}, tint,
                    {ends, 0, size.width - 2 * ends, size.height});
        drawTexture(state, texture, {target.getMaxX() - ends, target.y, ends, target.height}, tint,
                    {size.width - ends, 0, ends, size.height});
        return;
    }
    SDL_Texture* handle = prepare(state, texture, tint);
    if (!handle) return;
    int width = 0, height = 0;
    SDL_QueryTexture(handle, nullptr, nullptr, &width, &height);
    // Whole pixels: the three parts meet without a seam.
    const Vec a = state.transform.apply({target.x, target.getMaxY()}),
              b = state.transform.apply({target.getMaxX(), target.y});
    const int left = static_cast<int>(std::lround(a.x)), right = static_cast<int>(std::lround(b.x));
    const int top = static_cast<int>(std::lround(a.y));
    const int tall = isCrisp(state) ? height : static_cast<int>(std::lround(b.y)) - top;
    const int end = static_cast<int>(std::lround(ends * static_cast<float>(width) / size.width));
    const int shown = std::min(static_cast<int>(std::lround(ends * state.transform.a)), (right - left) / 2);
    const SDL_Rect parts[3] = {{0, 0, end, height}, {end, 0, width - 2 * end, height}, {width - end, 0, end, height}};
    const SDL_Rect places[3] = {{left, top, shown, tall},
                                {left + shown, top, right - left - 2 * shown, tall},
                                {right - shown, top, shown, tall}};
    for (int i = 0; i < 3; ++i) {
        if (places[i].w > 0) SDL_RenderCopy(m_renderer, handle, &parts[i], &places[i]);
    }
}

void Renderer::fillRect(const DrawState& state, const Rect& target, Color color) {
    if (state.gray) color = grayOf(color);
    const uint8_t alpha = alphaOf(state.opacity);
    const Affine& t = state.transform;
    if (t.isUpright()) {
        const Vec a = t.apply({target.x, target.y}), b = t.apply({target.getMaxX(), target.getMaxY()});
        const SDL_FRect to{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
        SDL_SetRenderDrawColor(m_renderer, color.r, color.g, color.b, alpha);
        SDL_RenderFillRectF(m_renderer, &to);
        return;
    }
    const auto corner = [&](float x, float y) {
        const Vec p = t.apply({x, y});
        return SDL_Vertex{{p.x, p.y}, {color.r, color.g, color.b, alpha}, {0, 0}};
    };
    const SDL_Vertex corners[4] = {corner(target.x, target.y), corner(target.getMaxX(), target.y),
                                   corner(target.getMaxX(), target.getMaxY()), corner(target.x, target.getMaxY())};
    const int order[6] = {0, 1, 2, 0, 2, 3};
    SDL_RenderGeometry(m_renderer, nullptr, corners, 4, order, 6);
}

void Renderer::drawRect(const DrawState& state, const Rect& r, Color color, float opacity, float line) {
    DrawState faded = state;
    faded.opacity *= opacity / 255;
    fillRect(faded, {r.x, r.y, r.width, line}, color);
    fillRect(faded, {r.x, r.getMaxY() - line, r.width, line}, color);
    fillRect(faded, {r.x, r.y + line, line, r.height - 2 * line}, color);
    fillRect(faded, {r.getMaxX() - line, r.y + line, line, r.height - 2 * line}, color);
}

void Renderer::pushClip(const DrawState& state, const Rect& box) {
    const Vec a = state.transform.apply({box.x, box.y}), b = state.transform.apply({box.getMaxX(), box.getMaxY()});
    Rect clip{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
    if (!m_clips.empty()) {
        const Rect& outer = m_clips.back();
        const float x = std::max(clip.x, outer.x), y = std::max(clip.y, outer.y);
        clip = {x, y, std::max(0.f, std::min(clip.getMaxX(), outer.getMaxX()) - x),
                std::max(0.f, std::min(clip.getMaxY(), outer.getMaxY()) - y)};
    }
    m_clips.push_back(clip);
    applyClip();
}

void Renderer::popClip() {
    m_clips.pop_back();
    applyClip();
}

void Renderer::applyClip() {
    if (m_clips.empty()) {
        SDL_RenderSetClipRect(m_renderer, nullptr);
        return;
    }
    const Rect& c = m_clips.back();
    const int x = static_cast<int>(std::lround(c.x)), y = static_cast<int>(std::lround(c.y));
    const SDL_Rect clip{x, y, static_cast<int>(std::lround(c.getMaxX())) - x,
                        static_cast<int>(std::lround(c.getMaxY())) - y};
    SDL_RenderSetClipRect(m_renderer, &clip);
}

Pixels Renderer::readPixels() {
    Pixels pixels{m_width, m_height, std::vector<uint8_t>(size_t(m_width) * size_t(m_height) * 4)};
    SDL_RenderReadPixels(m_renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.rgba.data(), m_width * 4);
    return pixels;
}

void Renderer::savePicture(const std::string& file) {
    Pixels pixels = readPixels();
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.rgba.data(), m_width, m_height, 32, m_width * 4,
                                                              SDL_PIXELFORMAT_RGBA32);
    if (IMG_SavePNG(surface, file.c_str()) != 0) throw std::runtime_error("can't write " + file);
    SDL_FreeSurface(surface);
}
