/*
 * Draws the theme's buttons, captions, landscapes and arrows as textures and finds them by a text
 * description. Theme::drawing splits the description at its colons and uses a built-in function, a
 * maker registered through NewPicture, or Art. The built-in functions pass a key and a draw
 * function to picture, which returns the same texture for equal keys while somebody holds it. Draw
 * functions run later, so they own copies of their values, and whatever changes a drawing must
 * follow from its key.
 */
#include "platform/ThemePictures.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>

#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/Theme.h"
#include "platform/Utf8.h"

using namespace Palette;

namespace {

struct AddedPicture {
    Theme::NewPicture::Maker make;
    bool isSample;
};
// The map is created by the first call, so a NewPicture that is built while static objects of
// other files are set up can already use it.
std::map<std::string, AddedPicture, std::less<>>& addedPictures() {
    static std::map<std::string, AddedPicture, std::less<>> pictures;
    return pictures;
}

std::vector<std::shared_ptr<Texture>>& kept() {
    static std::vector<std::shared_ptr<Texture>> pictures;
    return pictures;
}

}  // namespace

// The views point into the given word, so its characters must outlive the result. Utf8::next moves
// on by at least one byte, so the loop also ends for damaged text.
std::vector<std::string_view> charactersOf(std::string_view word) {
    std::vector<std::string_view> characters;
    for (size_t i = 0; i < word.size();) {
        const size_t end = Utf8::next(word, i);
        characters.push_back(word.substr(i, end - i));
        i = end;
    }
    return characters;
}

std::shared_ptr<Texture> picture(const std::string& key, Size size, float margin, std::function<void(Canvas&)> draw) {
    return picture(key, size, margin, Texture::Layers{std::move(draw)});
}

std::shared_ptr<Texture> picture(const std::string& key, Size size, float margin, Texture::Layers layers) {
    static std::map<std::string, std::weak_ptr<Texture>> known;
    if (auto texture = known[key].lock()) return texture;
    // Expired entries are only removed when the map is large. The lookup above has added an empty
    // entry for this key, which goes too, and the assignment below adds it again.
    if (known.size() > 1000) std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    auto texture = std::make_shared<Texture>(std::move(layers), size, margin);
    known[key] = texture;
    return texture;
}

std::shared_ptr<Texture> slowPicture(const std::string& key, Size size, float margin, Texture::Layers layers) {
    constexpr size_t kMax = 400;
    auto texture = picture(key, size, margin, std::move(layers));
    // Pictures are marked when they are added to kept(), so a marked one isn't added twice.
    if (texture->isPatient()) return texture;
    texture->setPatient();
    // At 400 pictures the oldest 200 are let go, so the next new one leaves 201. Those that a node
    // still holds stay alive.
    if (kept().size() >= kMax) kept().erase(kept().begin(), kept().begin() + kMax / 2);
    kept().push_back(texture);
    return texture;
}

// Only drops the references in kept(), so textures that are held elsewhere stay.
void Theme::removeUnused() { kept().clear(); }

std::shared_ptr<Texture> Theme::entryButton(Tile tile, std::string_view character, float radius) {
    return picture(keyOf("entry", static_cast<int>(tile), character, radius), {2 * radius, 2 * radius}, 3,
                   [tile, r = radius, sign = std::string(character)](Canvas& c) {
                       struct Colors {
                           Color top, foot, text;
                           Ink ring;
                           const char* tones;
                       };
                       const Colors colors =
                           tile == Tile::Feature
                               ? Colors{lacquer4, lacquer1, Palette::text1, {bronze2, 0.4f}, "entry-feature"}
                           : tile == Tile::Activity ? Colors{cinnabar2, cinnabar1, lit, {lit, 0.4f}, "entry-activity"}
                                                    : Colors{paper0, paper1, paperInk, {paper2, 0.5f}, "entry-system"};
                       // The circles are painted from back to front: a shadow shifted by 3, the
                       // bronze disc, and a face whose radius is 3 smaller, which leaves a bronze
                       // rim.
                       c.circle(r, r + 3, r);
                       c.fill({ink, 0.38f});
                       c.circle(r, r, r);
                       c.fillVerticalGradient(0, 2 * r, {bronze2, bronze1, bronze0});
                       c.circle(r, r, r - 0.5f);
                       c.stroke({ink, 0.7f}, 1);
                       c.circle(r, r, r - 3);
                       c.fillVerticalGradient(0, 2 * r, {colors.top, colors.foot});
                       c.stroke({ink, 0.55f}, 1);
                       constexpr float kShadow = 1.2f;
                       if (const std::string emblem = Art::listed("entries", sign); !emblem.empty()) {
                           constexpr float kDrawnFor = 25;  // the radius of a button that shows the emblem unscaled
                           // A radius of 25 gives a scale of 1, and 50 gives 2. Except on a System
                           // tile, the drawing is painted twice: in the shadow's tones, shifted by
                           // 1.2, and then in the tile's own.
                           Art::Picture drawing{"entry-" + emblem, "entry-shadow", r / kDrawnFor};
                           if (tile != Tile::System) Art::paint(c, drawing, r, r + kShadow);
                           drawing.tones = colors.tones;
                           return Art::paint(c, drawing, r, r);
                       }
                       if (r >= 22) {
                           const float ring = r - 7.5f;
                           for (int i = 0; i < 4; ++i) {
                               // Each arc leaves out 0.28 at both ends of its quarter, so the
                               // first runs from 0.28 to about 1.29 radians, and the gaps measure
                               // 0.56.
                               const float from = static_cast<float>(i) * kPi / 2 + 0.28f, to = from + kPi / 2 - 0.56f;
                               c.newPath();
                               c.arc(r, r, ring, from, to);
                               c.stroke(colors.ring, 1.2f);
                               for (const float a : {from, to}) {
                                   c.circle(r + std::cos(a) * (ring - 2), r + std::sin(a) * (ring - 2), 2);
                                   c.stroke(colors.ring, 1.2f);
                               }
                           }
                       }
                       Canvas::TextStyle style = Canvas::kCentered;
                       if (tile != Tile::System) style.shadow = kShadow;
                       style.shadowInk = {ink, 0.8f};
                       c.text(sign, r, r, r * (tile == Tile::System ? 1.12f : 1), colors.text, style);
                   });
}

std::shared_ptr<Texture> Theme::effectRing() {
    return picture("ring", {120, 120}, 0, [](Canvas& c) {
        c.circle(60, 60, 52);
        c.stroke({bronze2, 0.35f}, 9);
        c.stroke(bronze2, 4);
        c.circle(60, 60, 45);
        c.stroke({gold, 0.6f}, 1.5f);
    });
}

std::shared_ptr<Texture> Theme::waitingSign() {
    return picture("waiting", {120, 120}, 0, [](Canvas& c) {
        c.circle(60, 60, 56);
        c.fill({ink, 0.74f});
        c.circle(60, 60, 40);
        c.stroke(bronze0, 9);
        c.newPath();
        c.arc(60, 60, 40, 0, 1.8f);
        c.stroke(gold, 9);
    });
}

static std::shared_ptr<Texture> written(const char* kind, std::string_view caption, float size, Color color,
                                        float outline) {
    const float width = Fonts::widthOf(Font::K, size, caption);
    // The key leaves out the colour and the outline, because each kind is used with one fixed pair
    // of them. Another pair needs another kind, or it would get the texture of the first.
    return picture(keyOf(kind, caption, size), {width, size * 1.4f}, 2, [=, word = std::string(caption)](Canvas& c) {
        c.text(word, 0, size * 0.7f, size, color, {.font = Font::K, .outline = outline});
    });
}
std::shared_ptr<Texture> Theme::word(std::string_view caption, float size) {
    return written("word", caption, size, lit, 1.7f);
}
std::shared_ptr<Texture> Theme::title(std::string_view caption, float size) {
    return written("title", caption, size, cinnabar1, 0);
}

std::shared_ptr<Texture> Theme::wordMark(std::string_view caption) {
    const float width = Fonts::widthOf(Font::K, 20, caption) + 14;
    return picture(keyOf("mark", caption), {width, 28}, 2, [=, word = std::string(caption)](Canvas& c) {
        c.notchedBox(0, 1, width, 29, 5);
        c.fill({ink, 0.45f});
        c.notchedBox(0, 0, width, 28, 5);
        c.fillVerticalGradient(0, 28, {cinnabar2, cinnabar1});
        c.notchedBox(0, 0, width, 28, 5, 2.5f);
        c.stroke({lit, 0.55f}, 1);
        c.text(word, width / 2, 14, 20, lit, Canvas::kCentered);
    });
}

std::shared_ptr<Texture> Theme::field(const std::string& art, Size size) {
    constexpr float kSky = 140;
    const auto clip = [size](Canvas& c) {
        c.roundBox(0, 0, size.width, size.height, 6);
        c.clip();
    };
    const auto drawLand = [=](Canvas& c) {
        Art::Picture ground = Art::Picture::read(art);
        const auto whole = Art::texture(ground);
        if (!whole) return;
        // The landscape "field" is stretched to this size, and a low picture shows less of its sky. Other landscapes
        // are only enlarged if they are too small.
        const float width = size.width / whole->size().width, height = size.height / whole->size().height;
        // For example, a landscape 400 high in a field 200 high has a height factor of 0.5 and
        // loses 70 of its sky. The other 330 are scaled by 200 / 330, and painting at -70 moves
        // the lost part out of the picture.
        const float sky = art == "field" ? kSky * std::max(0.f, 1 - height) : 0;
        if (art == "field")
            c.scale(width, size.height / (whole->size().height - sky));
        else
            ground.scale = std::max({1.f, width, height});
        Art::paint(c, ground, 0, -sky);
    };
    const auto drawRim = [size](Canvas& c) {
        c.roundBox(0.5f, 0.5f, size.width - 1, size.height - 1, 6);
        c.stroke(bronze1, 1);
    };
    return picture(keyOf("field", art, size.width, size.height), size, 0,
                   {.subject = drawLand, .ground = clip, .overlay = drawRim});
}

// Draws the arrow for a value that rises or falls. It points to the left, and the node that shows it is rotated.
static std::shared_ptr<Texture> changeArrow(bool rises) {
    return picture(keyOf("change", rises), {20, 18}, 0, [rises](Canvas& c) {
        c.polygon({{0, 9}, {11, 0}, {11, 5}, {20, 5}, {20, 13}, {11, 13}, {11, 18}});
        c.fillVerticalGradient(0, 18, {rises ? good : cinnabar3, rises ? rgb(0x5FA25A) : cinnabar2});
    });
}

Theme::PictureText::PictureText(std::string_view text) {
    // The loop also runs when begin equals the length, so "a:" gives two parts, the second one
    // empty, and an empty text gives one empty part.
    for (size_t begin = 0; begin <= text.size();) {
        const size_t end = std::min(text.find(':', begin), text.size());
        m_parts.emplace_back(text.substr(begin, end - begin));
        begin = end + 1;
    }
}

// The value `otherwise` only stands in for an empty part. For a part that is no number, atoi
// returns 0.
int Theme::PictureText::number(size_t i, int otherwise) const {
    return part(i).empty() ? otherwise : std::atoi(part(i).c_str());
}

Theme::NewPicture::NewPicture(const std::string& kind, Maker maker, bool isSample) {
    addedPictures()[kind] = {std::move(maker), isSample};
}

bool Theme::isSample(std::string_view description) {
    const auto added = addedPictures().find(description.substr(0, description.find(':')));
    return added != addedPictures().end() && added->second.isSample;
}

std::shared_ptr<Texture> Theme::drawing(std::string_view description) {
    const PictureText text(description);
    const std::string kind = text.part(0), name = text.part(1);
    // The built-in kinds come first, so a kind registered under one of their names is never
    // reached here. In "word:Hello:24" the size is 24, and an empty last part gives 20. A colon
    // ends the caption.
    if (kind == "entry") return entryButton(Tile::Feature, Utf8::head(name, 1), static_cast<float>(text.number(2, 25)));
    if (kind == "word") return word(name, static_cast<float>(text.number(2, 20)));
    if (kind == "title") return title(name, static_cast<float>(text.number(2, 34)));
    if (kind == "mark") return wordMark(name);
    if (kind == "rise" || kind == "fall") return changeArrow(kind == "rise");
    if (const auto added = addedPictures().find(kind); added != addedPictures().end()) return added->second.make(text);
    return Art::texture(Art::Picture::read(description));
}
