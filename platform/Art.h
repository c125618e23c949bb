#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "platform/Node.h"
#include "platform/Texture.h"

class Canvas;

// Something painted: a building, a soldier, a chest, a landscape. data/art/NAME.svg is drawn at the window's scale on
// its first use and then kept as a texture, which all of them share.
//
//   map.add(std::make_shared<Art>("city-main", "legion3")).setPosition(480, 260);
//
// The file's own origin lies on the node's position: the foot of what stands, the middle of a sign, the upper left
// corner of what lies flat.
//
// TONES replace the colours of a picture that comes in several; the shades between them follow. They are names from
// data/art/tones.json ("attackers"), "quality1" to "quality8", or colours: "C9982B", "C9982B/F4DC94/6B4A0E" (middle,
// light, dark). Without any the picture has those of its file.
class Art : public Node {
public:
    // `scale`: drawn so much larger or smaller, as crisp as in its own size.
    struct Picture {
        std::string name, tones;
        float scale = 1;
        bool isMirrored = false;  // left becomes right; without a graphics card, turning a texture takes long

        // "coin", "city-main:legion3", "soldier-foot::1.12"; with a scale below 0 it is mirrored.
        static Picture read(std::string_view text);
    };
    explicit Art(Picture picture);
    explicit Art(const std::string& name, const std::string& tones = "") : Art(Picture{name, tones}) {}

    // Another picture in the same place, in its own size.
    void setArt(Picture picture);
    void setMirrored(bool mirrored);
    void setTones(const std::string& tones);

    static bool exists(const std::string& name);
    // Null when there is no such file; that is logged once.
    static std::shared_ptr<Texture> texture(const Picture& picture);
    // The point that it stands on, as an anchor point.
    static Vec originOf(const std::string& name, bool mirrored = false);
    // What is shown in place of a missing picture ("Map/city_3.png") or figure ("figures/BuBing1"), by the patterns of
    // data/art/stand-ins.json, as Theme::placeholder() reads it; "" where none fits.
    static std::string placeholderOf(const std::string& file);
    // The emblem that stands for an item of this name, "" where none fits.
    static std::string emblemOf(std::string_view itemName);
    static std::string tonesOf(Color middle, Color light, Color dark);
    static Color colorOf(const std::string& tones);  // the middle one
    // As a part of a larger picture, with its origin at (x, y).
    static void paint(Canvas& canvas, const Picture& picture, float x, float y);

    // Pictures that nobody shows any more go.
    static void removeUnused();

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    Picture m_picture;
    std::shared_ptr<Texture> m_texture;
};
