#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/Geometry.h"

struct SDL_Texture;

// Pixels in memory: red, green, blue, alpha, not premultiplied, rows from the top.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;
    int margin = 0;  // so many of them, on each side, lie outside the picture's box
    bool empty() const { return rgba.empty(); }
};

// A picture on its way to the screen. It holds no pixels of its own: it asks its source for them when it is
// first drawn, when the screen lost them or changed its scale, and for its grey copy. So it can be made without a
// window.
class Texture {
public:
    // Gets the screen's pixels per design unit; files come in their own size.
    using Source = std::function<Pixels(float scale)>;
    // In design units. A drawn picture may reach beyond its box by a margin, for its shadow.
    Texture(Source source, Size size, float margin = 0);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    Size size() const { return m_size; }
    // It takes long to draw, so where many such pictures come into sight, some appear a few frames later.
    void setPatient() { m_isPatient = true; }
    bool isPatient() const { return m_isPatient; }

private:
    friend class Renderer;
    static unsigned currentGeneration();
    Source m_source;
    Size m_size;
    float m_margin;
    bool m_isPatient = false;
    SDL_Texture* m_handle[2] = {nullptr, nullptr};  // as it is, grey
    int m_width = 0, m_height = 0, m_border = 0;    // of the handles, in pixels
    float m_scale = 0;                              // that they were made for
    unsigned m_generation = 0;                      // of the renderer that made them
};

// Pictures from files under data/images, each loaded once while somebody uses it.
namespace TextureCache {
// Returns null if there is no such file.
std::shared_ptr<Texture> get(const std::string& file);
bool exists(const std::string& file);
void removeUnused(const std::vector<std::string>& kept = {});
}  // namespace TextureCache
