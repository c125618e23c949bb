#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/Node.h"
#include "platform/Texture.h"

class Canvas;

// A picture that the game draws itself: a building, a soldier, a chest, a landscape. On its first use,
// data/art/NAME.svg is drawn at the window's scale. All nodes with the same picture share the texture.
//
//   map.add(std::make_shared<Art>("city-main", "legion3")).setPosition(480, 260);
//
// The origin of the SVG file is at the position of the node. Usually, this is the foot of standing objects, the centre
// of signs, and the upper left corner of flat pictures.
//
// `tones` replaces the colours of pictures that exist in several colours, including their lighter and darker shades. It
// is a name from data/art/tones.json ("attackers"), "quality1" to "quality8", or a colour: "C9982B", or
// "C9982B/F4DC94/6B4A0E" for the middle, the light and the dark shade. If `tones` is empty, the picture keeps the
// colours of its file.
//
// A file can contain several poses. "people/rider-10001@attack" draws people/rider-10001.svg with the class "attack" at
// its root, and the styles in the file show this pose.
class Art : public Node {
public:
    // `scale` enlarges the picture. The result is as sharp as at the original size.
    struct Picture {
        std::string name, tones;
        float scale = 1;
        // Flips left and right. The texture is created mirrored, so it needn't be flipped in each frame.
        bool isMirrored = false;
        std::string file{};  // the final picture, see pictureOf()
        // For a town whose SVG file has the groups "town" and "flags". A final picture replaces only the town.
        bool hasFlags = false;

        // Reads a picture from a text: "coin", "city-main:legion3" or "soldier-foot::1.12" (name, tones, scale). A
        // negative scale mirrors the picture.
        static Picture read(std::string_view text);
    };
    explicit Art(Picture picture);
    explicit Art(const std::string& name, const std::string& tones = "") : Art(Picture{name, tones}) {}

    // Shows another picture at the same position, in the size of that picture.
    void setArt(Picture picture);
    const std::shared_ptr<Texture>& getTexture() const { return m_texture; }
    void setMirrored(bool mirrored);
    void setTones(const std::string& tones);

    static bool exists(const std::string& name);
    // Returns null if the file doesn't exist. The first time, this is logged.
    static std::shared_ptr<Texture> texture(const Picture& picture);
    // Returns the origin of the SVG file as an anchor point.
    static Vec originOf(const std::string& name, bool mirrored = false);
    // Returns the drawing for a missing picture ("Map/city_3.png") or figure ("figures/BuBing1"), in the format that
    // Theme::drawing() reads. The patterns are in data/art/drawings.json. Returns "" if none of them fits.
    static std::string drawingOf(const std::string& file);
    // Returns the entry for `key` in a list of data/art, for example "helmet" for "将" in the list "entries". Returns
    // "" if there is none.
    static std::string listed(const std::string& list, std::string_view key);
    // Returns the emblem for an item with this name, for example "sword" for emblem-sword.svg, or "" if none fits.
    static std::string emblemOf(std::string_view itemName);
    static std::string tonesOf(Color middle, Color light, Color dark);
    static Color colorOf(const std::string& tones);  // the middle shade
    // Draws the picture into a larger one, with its origin at (x, y). Ignores `isMirrored`.
    static void paint(Canvas& canvas, const Picture& picture, float x, float y);
    // The same as the subject of a texture, which a final picture can replace.
    static Texture::Layers subject(const Picture& picture, float x, float y);

    // Frees the textures that no node uses any more.
    static void removeUnused();

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    Picture m_picture;
    std::shared_ptr<Texture> m_texture;
};
