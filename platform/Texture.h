#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "platform/Geometry.h"

struct SDL_Texture;

// A picture in memory: red, green, blue and alpha (not premultiplied), row by row from the top.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint8_t> rgba;
    int margin = 0;  // width of the border around the picture's box, in pixels
    bool empty() const { return rgba.empty(); }
};

// A picture that the renderer can draw. The source creates its pixels when the renderer needs them, so textures can be
// created without a window. The renderer frees pictures that haven't been shown for a long time. So the source can be
// called again at any time, also for a grey copy, for another scale and for a new renderer, and must return the same
// picture.
class Texture {
public:
    // `scale`: pixels per design unit. Pictures from data/images ignore it and have their own size.
    using Source = std::function<Pixels(float scale)>;
    // The size and the margin are in design units. The margin is a border outside of the picture's box, for example for
    // a shadow.
    Texture(Source source, Size size, float margin = 0);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    Size size() const { return m_size; }
    std::string name;  // of a picture from data/art: "city-main:legion3"
    // For a picture that takes long to draw. If many of these appear at the same time, some of them are shown a few
    // frames later.
    void setPatient() { m_isPatient = true; }
    bool isPatient() const { return m_isPatient; }

private:
    friend class Renderer;
    Source m_source;
    Size m_size;
    float m_margin;
    bool m_isPatient = false;
    SDL_Texture* m_handle[2] = {nullptr, nullptr};  // in colour and in grey
    int m_width = 0, m_height = 0, m_border = 0;    // size and margin of the handles in pixels
    float m_scale = 0;                              // the scale for which the handles were made
    unsigned m_generation = 0;                      // number of the renderer that made the handles; 0: none
    unsigned m_frame = 0;                           // the renderer's last frame with this texture
    std::list<Texture*>::iterator m_place;          // in the renderer's list of textures with handles
};

// Pictures from files in data/images. Each file has one texture until removeUnused() or Files::clearCaches().
namespace TextureCache {
// Returns null if there is no such file, or if it is no picture.
std::shared_ptr<Texture> get(const std::string& file);
bool exists(const std::string& file);
void removeUnused(const std::vector<std::string>& kept = {});
}  // namespace TextureCache
