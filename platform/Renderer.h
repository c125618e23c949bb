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

// Draws into the window or, without one, into memory. Rectangles are in the units of the drawing node.
class Renderer {
public:
    explicit Renderer(SDL_Window* window);  // takes the window's size
    Renderer(int width, int height);        // off screen
    ~Renderer();
    Renderer(const Renderer&) = delete;
    Renderer& operator=(const Renderer&) = delete;

    int width() const { return m_width; }
    int height() const { return m_height; }
    float scale() const { return static_cast<float>(m_height) / AppCofing::designSize.height; }  // pixels per unit

    // After the window changed its size: the picture keeps its shape and fills as much of the window as it can.
    void fitWindow(Size visible);
    // From a share of the window to one of the picture, both from the top left.
    Vec inPicture(Vec share) const;
    Vec inWindow(Vec share) const;  // and back

    // `isHurried`: patient textures may wait for the next frame.
    void begin(bool isHurried = false);
    // Draws and shows the frame if it differs from the last one. Returns whether it did.
    bool end();
    // Shows the next frame in any case: the window has lost its picture, or somebody reads it.
    void redraw() { m_mustDraw = true; }
    void savePicture(const std::string& file);
    Pixels readPixels();

    // Draws or reads a picture before it is first seen, so that nothing halts later.
    void load(Texture& texture) { handleOf(texture, false); }

    // The box is that of the picture without its margin; a negative width mirrors it. A texture in its own size lands
    // on whole pixels, so that text and lines stay crisp.
    void drawTexture(const DrawState& state, Texture& texture, const Rect& box, Color tint = kWhite);
    // The texture's two ends keep their width, its middle fills what lies between them.
    void drawStretched(const DrawState& state, Texture& texture, const Rect& box, float ends, Color tint = kWhite);
    void fillRect(const DrawState& state, const Rect& target, Color color);
    void drawRect(const DrawState& state, const Rect& target, Color color, float opacity, float line = 1);

    // Keeps drawing, and its children's, inside the box; boxes nest.
    void pushClip(const DrawState& state, const Rect& box);
    void popClip();

private:
    friend class Texture;
    struct Call;
    struct Corner;
    // Destroys the texture, but not before the current frame has been drawn.
    static void release(SDL_Texture* handle);
    SDL_Texture* handleOf(Texture& texture, bool gray);
    SDL_Texture* prepare(const DrawState& state, Texture& texture, Color tint);
    void copy(SDL_Texture* handle, SDL_Rect part, SDL_FRect to, int flip);  // a part of the texture
    void drawTurned(const DrawState& state, Texture& texture, const Rect& box, float ends, Color tint);
    Rect getSeen() const;  // what may be drawn to, in pixels
    bool isOutside(const DrawState& state, const Rect& box, float margin) const;
    void applyClip();
    void addQuad(SDL_Texture* handle, const Corner* corners);
    void runCalls();

    SDL_Renderer* m_renderer = nullptr;
    SDL_Surface* m_surface = nullptr;
    int m_width = 0, m_height = 0;              // of the picture
    int m_windowWidth = 0, m_windowHeight = 0;  // in pixels; without a window the same
    bool m_cutsFractions = true;                // of pixels, as the software renderer does
    bool m_isHurried = false;
    double m_patientTime = 0;  // what patient textures took in this frame, in seconds
    std::vector<Rect> m_clips;

    // The calls of this frame, and of the last one that was shown.
    std::vector<Call> m_calls, m_shownCalls;
    std::vector<Corner> m_corners, m_shownCorners;  // four for each quad among the calls
    std::array<uint8_t, 4> m_color{};               // of the next call, with its opacity
    bool m_mustDraw = true;
};
