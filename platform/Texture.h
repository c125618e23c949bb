#pragma once

#include <cstdint>
#include <functional>
#include <list>
#include <memory>
#include <string>
#include <vector>

#include "platform/Geometry.h"

class Canvas;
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
    using Source = std::function<Pixels(float scale)>;  // `scale`: pixels per design unit
    // The layers of a drawing. A final picture replaces only the subject: a person, a thing or a place. The game
    // always draws what it tells about the subject, for example a frame in the colour of its quality, a name or the
    // flags of its owner. Each function can be null except for `subject`.
    struct Layers {
        std::function<void(Canvas&)> subject;
        std::function<void(Canvas&)> ground{};  // behind the subject; if it clips, this also cuts the subject
        std::function<void(Canvas&)> overlay{};
        // The area that belongs to the final picture, for drawings of another shape. Empty: the whole box.
        Rect place{};
        // False if the subject isn't what an artist paints, for example a lord in official robes.
        bool isTemplate = true;
    };
    // The size and the margin are in design units. The margin is a border outside of the picture's box, for example for
    // a shadow.
    Texture(Source source, Size size, float margin = 0);
    Texture(Layers layers, Size size, float margin = 0);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    Size size() const { return m_size; }
    float margin() const { return m_margin; }
    Pixels draw(float scale) const;
    const Layers& layers() const { return m_layers; }
    std::string name;  // of a picture from data/art: "city-main:legion3"
    // For a picture that takes long to draw. If many of these appear at the same time, some of them are shown a few
    // frames later.
    void setPatient() { m_isPatient = true; }
    bool isPatient() const { return m_isPatient; }

private:
    friend class Renderer;
    Source m_source;  // null if there are layers
    Layers m_layers;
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

// Saves the picture without its margin, as a JPEG file if the name ends with ".jpg", otherwise as a PNG file.
void savePicture(Pixels picture, const std::string& file);

// Final pictures: files in the folder images/ of a search folder. Until such a file exists, the game shows a drawing.
// See pictureOf(), which finds the drawing of most files.
namespace TextureCache {
// Returns the drawing with the picture of the file as its subject, or the drawing itself if the file is missing or
// damaged. If most of the picture's edge is opaque, it fills the whole box, and what doesn't fit is cut off. Otherwise,
// it stays whole. Without a drawing, two pixels of the file are one unit.
std::shared_ptr<Texture> get(const std::string& file, const std::shared_ptr<Texture>& drawing = nullptr);
void removeUnused(const std::vector<std::string>& kept = {});
}  // namespace TextureCache
