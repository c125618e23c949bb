#include "platform/Renderer.h"

#include <SDL.h>
#include <SDL_opengl.h>

#include <algorithm>
#include <cmath>
#include <list>
#include <numbers>
#include <stdexcept>
#include <string_view>
#include <utility>

#include "platform/Clock.h"
#include "platform/Node.h"
#include "platform/Palette.h"

// One drawing command for SDL.
struct Renderer::Call {
    enum class Kind {
        Copy,
        Fill,
        Quad,
        Clip,
        Unclip
    };
    Kind kind;
    int flip = 0;
    float angle = 0;  // in degrees, clockwise
    SDL_Texture* texture = nullptr;
    std::array<int, 4> part{};  // part of the texture, or box of the clip: left, top, width, height
    std::array<float, 4> to{};
    std::array<uint8_t, 4> color{};
    bool operator==(const Call&) const = default;
};

struct Renderer::Corner {
    float x, y;                  // position on the screen
    float across = 0, down = 0;  // position in the texture, 0 to 1
    bool operator==(const Corner&) const = default;
};

namespace {
constexpr double kRenewalTime = 0.02;  // seconds per frame for drawing textures again in another size
unsigned g_generation = 1;             // number of the current renderer
bool g_isRecording = false;
std::vector<SDL_Texture*> g_released;  // destroyed at the end of the frame, because its calls may still use them
std::list<Texture*> g_textures;        // those with handles; those that were drawn longest ago come first
size_t g_bytes = 0;                    // memory of their handles

// Called when a renderer begins or ends. All textures then need new handles.
void beginGeneration() {
    ++g_generation;
    g_textures.clear();
    g_bytes = 0;
}

size_t bytesOf(SDL_Texture* handle) {
    int width = 0, height = 0;
    SDL_QueryTexture(handle, nullptr, nullptr, &width, &height);
    return size_t(width) * size_t(height) * 4;
}

uint8_t alphaOf(float opacity) { return static_cast<uint8_t>(std::clamp(opacity, 0.f, 1.f) * 255 + 0.5f); }

// Returns the grey in which nodes with setGray() are drawn. It is mixed with the colour of lacquer and never brighter
// than the given colour.
Color grayOf(Color c) {
    const float light = 0.3f * c.r + 0.59f * c.g + 0.11f * c.b;
    const auto channel = [light](uint8_t lacquer) {
        return static_cast<uint8_t>(std::min(light, 0.5f * (0.55f * light + lacquer)));
    };
    return {channel(Palette::lacquer4.r), channel(Palette::lacquer4.g), channel(Palette::lacquer4.b)};
}
// Makes SDL smooth scaled textures. This applies to textures that are created from now on.
void smoothly() { SDL_SetHint(SDL_HINT_RENDER_SCALE_QUALITY, "linear"); }

// True if the processor computes what OpenGL draws, because there is no graphics card.
bool isOpenGLSlow() {
    if (!SDL_GL_GetCurrentContext()) return false;
    const auto getString = reinterpret_cast<decltype(&glGetString)>(SDL_GL_GetProcAddress("glGetString"));
    const auto* text = getString ? reinterpret_cast<const char*>(getString(GL_RENDERER)) : nullptr;
    const std::string_view name = text ? text : "";
    return std::ranges::any_of(std::array{"llvmpipe", "softpipe", "swrast", "Software Rasterizer"},
                               [name](const char* slow) { return name.find(slow) != std::string_view::npos; });
}
}  // namespace

Renderer::Renderer(SDL_Window* window) {
    smoothly();
    m_renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
    if (m_renderer && isOpenGLSlow()) {
        // SDL's own software renderer needs much less time. With this hint it doesn't show its picture through OpenGL.
        SDL_DestroyRenderer(m_renderer);
        SDL_SetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION, "0");
        m_renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
        if (!m_renderer) {  // Wayland has no other way to show a picture
            SDL_ResetHint(SDL_HINT_FRAMEBUFFER_ACCELERATION);
            m_renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_PRESENTVSYNC);
        }
    }
    if (!m_renderer) m_renderer = SDL_CreateRenderer(window, -1, SDL_RENDERER_SOFTWARE);
    if (!m_renderer) throw std::runtime_error(SDL_GetError());
    SDL_GetRendererOutputSize(m_renderer, &m_width, &m_height);
    SDL_RendererInfo info{};
    SDL_GetRendererInfo(m_renderer, &info);
    m_cutsFractions = info.flags & SDL_RENDERER_SOFTWARE;
    limitTextures(std::min(info.max_texture_width, info.max_texture_height));
    SDL_SetRenderDrawBlendMode(m_renderer, SDL_BLENDMODE_BLEND);
    beginGeneration();
}

Renderer::Renderer(int width, int height) : m_width(width), m_height(height) {
    smoothly();
    m_surface = SDL_CreateRGBSurfaceWithFormat(0, width, height, 32, SDL_PIXELFORMAT_ARGB8888);
    m_renderer = m_surface ? SDL_CreateSoftwareRenderer(m_surface) : nullptr;
    if (!m_renderer) throw std::runtime_error(SDL_GetError());
    SDL_SetRenderDrawBlendMode(m_renderer, SDL_BLENDMODE_BLEND);
    beginGeneration();
}

Renderer::~Renderer() {
    beginGeneration();
    g_isRecording = false;
    g_released.clear();
    SDL_DestroyRenderer(m_renderer);
    SDL_FreeSurface(m_surface);
}

void Renderer::updateSize() {
    SDL_GetRendererOutputSize(m_renderer, &m_width, &m_height);
    m_hasNewSize = true;
    redraw();
}

void Renderer::begin(bool isHurried) {
    ++m_frame;
    m_isHurried = isHurried;
    m_patientTime = 0;
    m_renewalTime = std::exchange(m_hasNewSize, false) ? kRenewalTime : 0;
    m_clips.clear();  // an exception can have ended the last frame early
    m_calls.clear();
    m_corners.clear();
    g_isRecording = true;
}

bool Renderer::end() {
    const bool isKept = std::exchange(m_isKept, false) && !m_mustDraw;
    const bool isNew =
        !isKept && (std::exchange(m_mustDraw, false) || m_calls != m_shownCalls || m_corners != m_shownCorners);
    if (isNew) {
        runCalls();
        SDL_RenderPresent(m_renderer);
        std::swap(m_calls, m_shownCalls);
        std::swap(m_corners, m_shownCorners);
    }
    g_isRecording = false;
    for (SDL_Texture* handle : std::exchange(g_released, {})) SDL_DestroyTexture(handle);
    releaseOldest();
    return isNew;
}

void Renderer::runCalls() {
    SDL_RenderSetClipRect(m_renderer, nullptr);
    SDL_SetRenderDrawColor(m_renderer, 0x0E, 0x0B, 0x0A, 255);
    SDL_RenderClear(m_renderer);
    const Corner* corner = m_corners.data();
    for (const Call& call : m_calls) {
        const auto [r, g, b, alpha] = call.color;
        const SDL_Rect part{call.part[0], call.part[1], call.part[2], call.part[3]};
        const SDL_FRect to{call.to[0], call.to[1], call.to[2], call.to[3]};
        switch (call.kind) {
            case Call::Kind::Copy:
                SDL_SetTextureColorMod(call.texture, r, g, b);
                SDL_SetTextureAlphaMod(call.texture, alpha);
                if (call.flip == SDL_FLIP_NONE && call.angle == 0)
                    SDL_RenderCopyF(m_renderer, call.texture, &part, &to);
                else
                    SDL_RenderCopyExF(m_renderer, call.texture, &part, &to, call.angle, nullptr,
                                      static_cast<SDL_RendererFlip>(call.flip));
                break;
            case Call::Kind::Fill:
                SDL_SetRenderDrawColor(m_renderer, r, g, b, alpha);
                SDL_RenderFillRectF(m_renderer, &to);
                break;
            case Call::Kind::Quad: {
                if (call.texture) {
                    SDL_SetTextureColorMod(call.texture, 255, 255, 255);
                    SDL_SetTextureAlphaMod(call.texture, 255);
                }
                SDL_Vertex corners[4];
                for (SDL_Vertex& vertex : corners) {
                    vertex = {{corner->x, corner->y}, {r, g, b, alpha}, {corner->across, corner->down}};
                    ++corner;
                }
                constexpr int kOrder[6] = {2, 3, 0, 3, 1, 0};
                SDL_RenderGeometry(m_renderer, call.texture, corners, 4, kOrder, 6);
                break;
            }
            case Call::Kind::Clip: SDL_RenderSetClipRect(m_renderer, &part); break;
            case Call::Kind::Unclip: SDL_RenderSetClipRect(m_renderer, nullptr); break;
        }
    }
}

void Renderer::release(Texture& texture) {
    if (texture.m_generation != g_generation) return;  // SDL destroys all handles together with the renderer
    for (SDL_Texture*& handle : texture.m_handle) {
        if (!handle) continue;
        g_bytes -= bytesOf(handle);
        if (g_isRecording)
            g_released.push_back(handle);
        else
            SDL_DestroyTexture(handle);
        handle = nullptr;
    }
    g_textures.erase(texture.m_place);
    texture.m_generation = 0;
}

void Renderer::releaseOldest() const {
    // Twice as much as any single screen needs. With less, the game would draw the same pictures again and again.
    constexpr size_t kBase = 100 << 20, kWindows = 20;
    const size_t limit = kBase + kWindows * size_t(m_width) * size_t(m_height) * 4;
    while (g_bytes > limit && g_textures.front()->m_frame != m_frame) release(*g_textures.front());
}

float Renderer::scaleFor(const Texture& texture) const {
    if (m_largestTexture == 0) return scale();
    constexpr float kRounding = 2;  // pixels that rounding can add to the picture with its margin
    const float side = std::max(texture.m_size.width, texture.m_size.height) + 2 * texture.m_margin;
    return std::min(scale(), (static_cast<float>(m_largestTexture - 2 * rim()) - kRounding) / side);
}

SDL_Texture* Renderer::handleOf(Texture& texture, bool gray) {
    if (texture.m_generation != g_generation) texture.m_handle[0] = texture.m_handle[1] = nullptr;
    const float scale = scaleFor(texture);
    const bool isRenewal = texture.m_handle[gray] && texture.m_scale != scale;
    const bool isLater = isRenewal && m_isHurried && m_renewalTime >= kRenewalTime;
    if (texture.m_scale != scale && !isLater) release(texture);
    if (texture.m_generation != g_generation) {
        texture.m_generation = g_generation;
        texture.m_scale = scale;
        texture.m_place = g_textures.insert(g_textures.end(), &texture);
    } else if (texture.m_frame != m_frame) {
        g_textures.splice(g_textures.end(), g_textures, texture.m_place);
    }
    texture.m_frame = m_frame;
    SDL_Texture*& handle = texture.m_handle[gray];
    if (handle) return handle;
    constexpr double kPatientTime = 0.004;  // seconds per frame for drawing patient textures, see Texture::setPatient()
    if (m_isHurried && !isRenewal && texture.m_isPatient && m_patientTime > kPatientTime) return nullptr;
    const double begin = Clock::steady();
    Pixels pixels = texture.draw(scale);
    const double time = Clock::steady() - begin;
    if (isRenewal)
        m_renewalTime += time;
    else if (texture.m_isPatient)
        m_patientTime += time;
    if (pixels.empty()) return nullptr;
    if (gray) {
        for (size_t i = 0; i + 3 < pixels.rgba.size(); i += 4) {
            const Color c = grayOf({pixels.rgba[i], pixels.rgba[i + 1], pixels.rgba[i + 2]});
            pixels.rgba[i] = pixels.rgba[i + 1] = pixels.rgba[i + 2] = c.r;
        }
    }
    texture.m_width = pixels.width;
    texture.m_height = pixels.height;
    texture.m_border = pixels.margin;
    // The pixels are converted to ARGB, which the software renderer blends fastest.
    SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.rgba.data(), pixels.width, pixels.height, 32,
                                                              pixels.width * 4, SDL_PIXELFORMAT_RGBA32);
    SDL_Surface* framed = SDL_CreateRGBSurfaceWithFormat(0, pixels.width + 2 * rim(), pixels.height + 2 * rim(), 32,
                                                         SDL_PIXELFORMAT_ARGB8888);
    SDL_SetSurfaceBlendMode(surface, SDL_BLENDMODE_NONE);
    SDL_Rect inside{rim(), rim(), pixels.width, pixels.height};
    SDL_BlitSurface(surface, nullptr, framed, &inside);
    handle = SDL_CreateTextureFromSurface(m_renderer, framed);
    SDL_FreeSurface(framed);
    SDL_FreeSurface(surface);
    // The new texture can have the address of a destroyed one. Then end() wouldn't notice that the picture has changed.
    // This call equals none of the next frame.
    m_shownCalls.assign(1, {.kind = Call::Kind::Copy});
    if (handle) {
        g_bytes += bytesOf(handle);
        SDL_SetTextureBlendMode(handle, SDL_BLENDMODE_BLEND);
        SDL_SetTextureScaleMode(handle, SDL_ScaleModeLinear);
    }
    return handle;
}

SDL_Texture* Renderer::prepare(const DrawState& state, Texture& texture, Color tint) {
    const uint8_t alpha = alphaOf(state.opacity);
    SDL_Texture* handle = alpha == 0 ? nullptr : handleOf(texture, state.gray);
    m_color = {tint.r, tint.g, tint.b, alpha};
    return handle;
}

Rect Renderer::getSeen() const {
    return m_clips.empty() ? Rect{0, 0, static_cast<float>(m_width), static_cast<float>(m_height)} : m_clips.back();
}

bool Renderer::isOutside(const DrawState& state, const Rect& box, float margin) const {
    const Affine& t = state.transform;
    const Vec a = t.apply({box.x, box.y}), b = t.apply({box.getMaxX(), box.getMaxY()});
    const float reach = margin * std::max(std::abs(t.a), std::abs(t.d));
    const Rect seen = getSeen();
    return std::min(a.x, b.x) - reach >= seen.getMaxX() || std::max(a.x, b.x) + reach <= seen.x ||
           std::min(a.y, b.y) - reach >= seen.getMaxY() || std::max(a.y, b.y) + reach <= seen.y;
}

namespace {
// Limits a picture to the visible range from `low` to `high`, along one axis. `from` and `length` are the part of the
// picture, `place` and `extent` its position and size on the screen.
void cutTo(float low, float high, bool isMirrored, int& from, int& length, float& place, float& extent) {
    const float step = extent / static_cast<float>(length);  // size of one pixel of the picture on the screen
    const float end = place + extent;
    const float before = isMirrored ? end - high : low - place, until = isMirrored ? end - low : high - place;
    // One more pixel at each end, because smoothing mixes in the neighbouring pixels.
    const auto whole = static_cast<float>(length);
    const float first = std::clamp(std::floor(before / step) - 1, 0.f, whole - 1);
    const float last = std::clamp(std::ceil(until / step) + 1, first + 1, whole);
    place = isMirrored ? end - last * step : place + first * step;
    extent = (last - first) * step;
    from += static_cast<int>(first);
    length = static_cast<int>(last - first);
}

// False for extremely large pictures, for which the software renderer would use up the memory.
bool isDrawable(float width, float height) { return std::max(1.f, width) * std::max(1.f, height) <= 1e8f; }
}  // namespace

void Renderer::copy(SDL_Texture* handle, SDL_Rect part, SDL_FRect to, int flip) {
    if (part.w < 1 || !(to.w > 0 && to.h > 0)) return;
    // If a picture is larger than the screen, only its visible part is drawn. Without a graphics card, stretching the
    // whole picture takes long.
    if (to.w > static_cast<float>(m_width) || to.h > static_cast<float>(m_height)) {
        const Rect seen = getSeen();
        cutTo(seen.x, seen.getMaxX(), flip & SDL_FLIP_HORIZONTAL, part.x, part.w, to.x, to.w);
        cutTo(seen.y, seen.getMaxY(), flip & SDL_FLIP_VERTICAL, part.y, part.h, to.y, to.h);
        if (!isDrawable(to.w, to.h)) return;
    }
    if (m_cutsFractions) {
        const float left = std::round(to.x), top = std::round(to.y);
        to = {left, top, std::round(to.x + to.w) - left, std::round(to.y + to.h) - top};
    }
    m_calls.push_back({.kind = Call::Kind::Copy,
                       .flip = flip,
                       .texture = handle,
                       .part = {part.x + rim(), part.y + rim(), part.w, part.h},
                       .to = {to.x, to.y, to.w, to.h},
                       .color = m_color});
}

// SDL's software renderer draws quads with the nearest pixels of the texture, which makes edges jagged. But it smooths
// a turned copy. This function adds such a copy. It returns false if the picture needs a quad, because it is skewed or
// very large. `size` is the size of the texture with its rim, in pixels. `across` and `down` are design units per
// pixel.
bool Renderer::copyTurned(SDL_Texture* handle, const Affine& t, const Rect& box, Size size, float across, float down) {
    constexpr float kMaxReach = 1400;  // in pixels; SDL turns the whole picture, even if little of it is visible
    const float x = std::hypot(t.a, t.b), y = std::hypot(t.c, t.d);
    float width = size.width * std::abs(across) * x, height = size.height * std::abs(down) * y;
    const float reach = std::hypot(width, height) / 2;
    if (!m_cutsFractions || std::abs(t.a * t.c + t.b * t.d) > 0.001f * x * y || !(reach < kMaxReach)) return false;
    if (std::abs(width - size.width) < 1 && std::abs(height - size.height) < 1)
        width = size.width, height = size.height;
    width = std::round(width), height = std::round(height);
    const Vec middle = t.apply({box.x + box.width / 2, box.y + box.height / 2});
    if (width < 1 || height < 1 ||
        !Rect{middle.x - reach, middle.y - reach, 2 * reach, 2 * reach}.isIntersectRect(getSeen()))
        return true;
    const bool isMirrored = (t.a * t.d - t.b * t.c) * box.width * box.height > 0;
    const float degrees = std::atan2(t.c * box.height, -t.d * box.height) * 180 / std::numbers::pi_v<float>;
    m_calls.push_back({.kind = Call::Kind::Copy,
                       .flip = isMirrored ? SDL_FLIP_HORIZONTAL : SDL_FLIP_NONE,
                       .angle = std::round(degrees * 100) / 100,  // SDL draws multiples of 90 degrees without smoothing
                       .texture = handle,
                       .part = {0, 0, static_cast<int>(size.width), static_cast<int>(size.height)},
                       .to = {std::round(middle.x - width / 2), std::round(middle.y - height / 2), width, height},
                       .color = m_color});
    return true;
}

// Draws a quad. The corners are: top left, bottom left, top right, bottom right. SDL's software renderer multiplies the
// area of the quad by the texture position of the last corner of each triangle, and the result must fit into an int.
// Therefore the last corner of both triangles is the top left one.
void Renderer::addQuad(SDL_Texture* handle, const Corner* corners) {
    m_calls.push_back({.kind = Call::Kind::Quad, .texture = handle, .color = m_color});
    m_corners.insert(m_corners.end(), corners, corners + 4);
}

void Renderer::drawTexture(const DrawState& state, Texture& texture, const Rect& box, Color tint) {
    const Affine& t = state.transform;
    if (!t.isUpright()) return drawTurned(state, texture, box, 0, tint);
    if (isOutside(state, box, texture.m_margin)) return;
    SDL_Texture* handle = prepare(state, texture, tint);
    if (!handle) return;
    SDL_FRect to{t.a * box.x + t.tx, t.d * box.getMaxY() + t.ty, t.a * box.width, -t.d * box.height};
    int flip = SDL_FLIP_NONE;
    if (to.w < 0) to.x += to.w, to.w = -to.w, flip |= SDL_FLIP_HORIZONTAL;
    if (to.h < 0) to.y += to.h, to.h = -to.h, flip |= SDL_FLIP_VERTICAL;
    const auto border = static_cast<float>(texture.m_border);
    const auto width = static_cast<float>(texture.m_width), height = static_cast<float>(texture.m_height);
    const float innerWidth = width - 2 * border, innerHeight = height - 2 * border;
    if (std::abs(to.w - innerWidth) < 1 && std::abs(to.h - innerHeight) < 1) {
        to = {std::round(to.x) - border, std::round(to.y) - border, width, height};
    } else {
        const float x = to.w / innerWidth, y = to.h / innerHeight;
        to = {to.x - border * x, to.y - border * y, width * x, height * y};
    }
    copy(handle, {0, 0, texture.m_width, texture.m_height}, to, flip);
}

// Draws a texture with any transformation, as a row of three quads. If `ends` is 0, there is only the middle one.
void Renderer::drawTurned(const DrawState& state, Texture& texture, const Rect& box, float ends, Color tint) {
    SDL_Texture* handle = prepare(state, texture, tint);
    if (!handle) return;
    const auto border = static_cast<float>(texture.m_border + rim());
    const auto width = static_cast<float>(texture.m_width + 2 * rim());
    const auto height = static_cast<float>(texture.m_height + 2 * rim());
    // `end` is in pixels of the texture. `across` and `down` are design units per pixel.
    const Affine& t = state.transform;
    const float area = std::abs((t.a * t.d - t.b * t.c) * box.width * box.height);
    if (area * (border + ends * texture.m_scale) > 5e8f) ends = 0;  // avoids an overflow in SDL, see addQuad()
    const float end = ends > 0 ? border + ends * texture.m_scale : 0;
    const float across = ends > 0 ? 1 / texture.m_scale : box.width / (width - 2 * border);
    const float down = box.height / (height - 2 * border);
    if (ends == 0 && copyTurned(handle, t, box, {width, height}, across, down)) return;
    const float left = box.x - border * across, right = box.getMaxX() + border * across;
    const float places[4] = {left, left + end * across, right - end * across, right};
    const float shares[4] = {0, end / width, 1 - end / width, 1};
    Corner corners[8];
    for (int i = 0; i < 4; ++i) {
        const Vec top = t.apply({places[i], box.getMaxY() + border * down});
        const Vec foot = t.apply({places[i], box.y - border * down});
        corners[2 * i] = {top.x, top.y, shares[i], 0};
        corners[2 * i + 1] = {foot.x, foot.y, shares[i], 1};
    }
    for (const int first : {2, 0, 4}) {
        const Corner* quad = corners + first;
        Rect reach{quad->x, quad->y, 0, 0};
        for (int i = 1; i < 4; ++i) reach.merge({quad[i].x, quad[i].y, 0, 0});
        if (reach.isIntersectRect(getSeen()) && isDrawable(reach.width, reach.height)) addQuad(handle, quad);
        if (ends == 0) break;
    }
}

void Renderer::drawStretched(const DrawState& state, Texture& texture, const Rect& box, float ends, Color tint) {
    const Affine& t = state.transform;
    if (!t.isUpright() || t.a <= 0 || t.d >= 0) return drawTurned(state, texture, box, ends, tint);
    if (isOutside(state, box, texture.m_margin)) return;
    SDL_Texture* handle = prepare(state, texture, tint);
    if (!handle) return;
    // Whole pixels, so that there are no gaps between the three parts.
    const Vec a = t.apply({box.x, box.getMaxY()}), b = t.apply({box.getMaxX(), box.y});
    const int width = texture.m_width, height = texture.m_height;
    const auto border = static_cast<float>(texture.m_border);
    const float across = std::abs(t.a / texture.m_scale - 1) < 0.001f ? 1 : t.a / texture.m_scale;
    const float inner = static_cast<float>(height) - 2 * border;
    const float down = std::abs(b.y - a.y - inner) < 1 ? 1 : (b.y - a.y) / inner;
    const float left = std::round(a.x) - std::round(border * across);
    const float right = std::round(b.x) + std::round(border * across);
    const float top = std::round(a.y) - std::round(border * down);
    const float tall = std::round(static_cast<float>(height) * down);
    // If the box is too narrow for both ends, only their outer parts are drawn.
    const float shown =
        std::min(std::round((border + ends * texture.m_scale) * across), std::floor((right - left) / 2));
    const int end = std::min(width / 2, static_cast<int>(std::lround(shown / across)));
    const int middle = std::max(1, width - 2 * end);
    const float last = right - shown;
    copy(handle, {0, 0, end, height}, {left, top, shown, tall}, SDL_FLIP_NONE);
    copy(handle, {width - end, 0, end, height}, {last, top, shown, tall}, SDL_FLIP_NONE);
    // Copies side by side are drawn faster than a stretched one.
    const bool tiles = across == 1 && down == 1 && right - left < 2 * static_cast<float>(m_width);
    for (float x = left + shown; x < last;) {
        const float wide = tiles ? std::min(static_cast<float>(middle), last - x) : last - x;
        copy(handle, {end, 0, tiles ? static_cast<int>(wide) : middle, height}, {x, top, wide, tall}, SDL_FLIP_NONE);
        x += wide;
    }
}

void Renderer::fillRect(const DrawState& state, const Rect& target, Color color) {
    if (state.gray) color = grayOf(color);
    m_color = {color.r, color.g, color.b, alphaOf(state.opacity)};
    const Affine& t = state.transform;
    const Vec a = t.apply({target.x, target.getMaxY()}), b = t.apply({target.getMaxX(), target.y});
    if (t.isUpright()) {
        std::array to{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
        // The size is rounded by itself, like that of pictures. So lines of the same width look the same everywhere.
        if (m_cutsFractions) std::ranges::transform(to, to.begin(), [](float length) { return std::round(length); });
        m_calls.push_back({.kind = Call::Kind::Fill, .to = to, .color = m_color});
        return;
    }
    const Vec foot = t.apply({target.x, target.y}), top = t.apply({target.getMaxX(), target.getMaxY()});
    const Corner corners[4] = {{a.x, a.y}, {foot.x, foot.y}, {top.x, top.y}, {b.x, b.y}};
    addQuad(nullptr, corners);
}

void Renderer::drawRect(const DrawState& state, const Rect& target, Color color, float opacity, float line) {
    DrawState faded = state;
    faded.opacity *= opacity / 255;
    Rect r = target;
    if (const Affine& t = state.transform; m_cutsFractions && t.isUpright()) {
        // Uses whole pixels, so that there are no gaps between the four lines.
        const Vec a = t.apply({r.x, r.y}), b = t.apply({r.getMaxX(), r.getMaxY()});
        r = {std::round(std::min(a.x, b.x)), std::round(std::min(a.y, b.y)), std::round(std::abs(b.x - a.x)),
             std::round(std::abs(b.y - a.y))};
        line = std::max(1.f, std::round(line * std::abs(t.a)));
        faded.transform = {};
    }
    fillRect(faded, {r.x, r.y, r.width, line}, color);
    fillRect(faded, {r.x, r.getMaxY() - line, r.width, line}, color);
    fillRect(faded, {r.x, r.y + line, line, r.height - 2 * line}, color);
    fillRect(faded, {r.getMaxX() - line, r.y + line, line, r.height - 2 * line}, color);
}

void Renderer::pushClip(const DrawState& state, const Rect& box) {
    const Vec a = state.transform.apply({box.x, box.y}), b = state.transform.apply({box.getMaxX(), box.getMaxY()});
    const Rect clip{std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y)};
    const Rect outer = getSeen();
    const float x = std::max(clip.x, outer.x), y = std::max(clip.y, outer.y);
    m_clips.push_back({x, y, std::max(0.f, std::min(clip.getMaxX(), outer.getMaxX()) - x),
                       std::max(0.f, std::min(clip.getMaxY(), outer.getMaxY()) - y)});
    applyClip();
}

void Renderer::popClip() {
    m_clips.pop_back();
    applyClip();
}

void Renderer::applyClip() {
    if (m_clips.empty()) {
        m_calls.push_back({.kind = Call::Kind::Unclip});
        return;
    }
    const Rect& c = m_clips.back();
    const int x = static_cast<int>(std::lround(c.x)), y = static_cast<int>(std::lround(c.y));
    m_calls.push_back({.kind = Call::Kind::Clip,
                       .part = {x, y, static_cast<int>(std::lround(c.getMaxX())) - x,
                                static_cast<int>(std::lround(c.getMaxY())) - y}});
}

Pixels Renderer::readPixels() {
    if (g_isRecording) {
        runCalls();
        redraw();  // the next frame must be drawn, even if it equals the last one
    }
    Pixels pixels{m_width, m_height, std::vector<uint8_t>(size_t(m_width) * size_t(m_height) * 4)};
    SDL_RenderReadPixels(m_renderer, nullptr, SDL_PIXELFORMAT_RGBA32, pixels.rgba.data(), m_width * 4);
    return pixels;
}

void Renderer::savePicture(const std::string& file) { ::savePicture(readPixels(), file); }
