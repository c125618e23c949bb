#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/AppCofing.h"
#include "platform/Color.h"
#include "platform/Texture.h"

struct SDL_FRect;
struct SDL_Rect;
struct SDL_Renderer;
struct SDL_Surface;
struct SDL_Texture;
struct SDL_Window;

struct DrawState;

// Draws into the window or, without a window, into memory. Rectangles are in the coordinates of the node that is being
// drawn.
class Renderer {
public:
    explicit Renderer(SDL_Window* window);  // draws into the window
    Renderer(int width, int height);        // draws into memory
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    int width() const { return m_width; }
    int height() const { return m_height; }
    float scale() const { return static_cast<float>(m_height) / m_visibleHeight; }  // pixels per unit

    // Call this when the size of the window has changed. Reads the new size and draws the next frame.
    void updateSize();
    void setVisibleHeight(float units) { m_visibleHeight = units; }  // the height of the picture in design units
    // Sets the largest width and height of a texture in pixels, which depends on the graphics card. 0: no limit. Larger
    // pictures are drawn smaller and then stretched.
    void limitTextures(int pixels) { m_largestTexture = pixels; }

    // Begins a frame. With `isHurried`, pictures that take long to draw can appear in a later frame, see
    // Texture::setPatient(). After a change of the window's size, the old pictures are then stretched at first, and
    // replaced by sharp ones within the next frames.
    void begin(bool isHurried = false);
    // Draws and shows the frame if it differs from the last one or if redraw() was called. Returns true if the frame
    // was shown.
    bool end();
    // Lets the window keep its last picture instead of showing this frame. Call this between begin() and end(). It has
    // no effect if the window has lost its picture or has a new size.
    void keepPicture() { m_isKept = true; }
    // Draws the next frame even if nothing has changed, for example because the window has lost its picture.
    void redraw() { m_mustDraw = true; }
    void savePicture(const std::string& file);
    Pixels readPixels();

    // Prepares a picture before it is first shown, so that the game doesn't stutter later.
    void load(Texture& texture) { handleOf(texture, false); }

    // `box` is the area of the picture without its margin. A negative width mirrors the picture. A picture in its own
    // size is drawn at whole pixels, so that texts and lines stay sharp.
    void drawTexture(const DrawState& state, Texture& texture, const Rect& box, Color tint = kWhite);
    // Stretches the middle of the texture to the width of the box. The two ends keep their width `ends`.
    void drawStretched(const DrawState& state, Texture& texture, const Rect& box, float ends, Color tint = kWhite);
    void fillRect(const DrawState& state, const Rect& target, Color color);
    void drawRect(const DrawState& state, const Rect& target, Color color, float opacity, float line = 1);

    // Until popClip(), nothing is drawn outside of the box. A clip inside another one can only make the area smaller.
    void pushClip(const DrawState& state, const Rect& box);
    void popClip();

private:
    friend class Texture;
    struct Call;
    struct Corner;
    // Destroys the handles of the texture. While a frame is being drawn, this happens at the end of the frame.
    static void release(Texture& texture);
    // If the handles of all textures need too much memory, destroys those that were drawn longest ago, but none of this
    // frame.
    void releaseOldest() const;
    // Returns the pixels per unit for a picture. These are fewer than scale() if it would be too large for a texture.
    float scaleFor(const Texture& texture) const;
    SDL_Texture* handleOf(Texture& texture, bool gray);
    SDL_Texture* prepare(const DrawState& state, Texture& texture, Color tint);
    void copy(SDL_Texture* handle, SDL_Rect part, SDL_FRect to, int flip);  // draws a part of the texture
    bool copyTurned(SDL_Texture* handle, const Affine& t, const Rect& box, Size size, float across, float down);
    void drawTurned(const DrawState& state, Texture& texture, const Rect& box, float ends, Color tint);
    Rect getSeen() const;  // the area inside all clips, in pixels
    bool isOutside(const DrawState& state, const Rect& box, float margin) const;
    void applyClip();
    void addQuad(SDL_Texture* handle, const Corner* corners);
    void runCalls();

    SDL_Renderer* m_renderer = nullptr;
    SDL_Surface* m_surface = nullptr;
    int m_width = 0, m_height = 0;  // size of the picture in pixels
    float m_visibleHeight = AppCofing::designSize.height;
    int m_largestTexture = 0;
    bool m_cutsFractions = true;  // true for SDL's software renderer, which draws only at whole pixels
    // Width of the transparent rim that the textures get, in pixels. The edges of a turned picture are smoothed in it.
    int rim() const { return m_cutsFractions ? 2 : 0; }
    unsigned m_frame = 0;  // number of the current frame
    bool m_isHurried = false;
    // Seconds spent in this frame on drawing textures that may appear a few frames late, see Texture::setPatient().
    double m_patientTime = 0;
    // Seconds spent in this frame on drawing textures again for the new size of the window. The first frame after a
    // change of the size draws none of them.
    double m_renewalTime = 0;
    bool m_hasNewSize = false;
    std::vector<Rect> m_clips;

    // The calls of this frame, and those of the last frame that was shown.
    std::vector<Call> m_calls, m_shownCalls;
    std::vector<Corner> m_corners, m_shownCorners;  // four for each call of the kind Quad
    std::array<uint8_t, 4> m_color{};               // colour and opacity of the next call
    bool m_mustDraw = true, m_isKept = false;
};
