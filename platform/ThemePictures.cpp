#include "platform/ThemePictures.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <map>

#include "platform/Art.h"
#include "platform/Palette.h"
#include "platform/Theme.h"
#include "platform/ThemeElements.h"
#include "platform/Utf8.h"

using namespace Palette;

namespace {
using Qualities = Theme::QualityColors;
using TextStyle = Canvas::TextStyle;

void tokenShape(Canvas& c, Theme::ItemShape shape, float x, float y, float r) {
    const auto around = [&](std::initializer_list<Vec> points, float k) {
        std::vector<Vec> placed;
        for (const Vec& p : points) placed.push_back({x + p.x * k, y + p.y * k});
        c.polygon(placed);
    };
    switch (shape) {
        case Theme::ItemShape::Goods:
        case Theme::ItemShape::Money: return c.circle(x, y, r);
        case Theme::ItemShape::Equipment:
            c.newPath();
            c.moveTo(x - r * 0.9f, y - r * 0.94f);
            c.lineTo(x + r * 0.9f, y - r * 0.94f);
            c.lineTo(x + r * 0.9f, y + r * 0.28f);
            c.arc(x, y + r * 0.1f, r * 0.915f, 0.2f, kPi - 0.2f);
            return c.closePath();
        case Theme::ItemShape::Fragment:
            return around({{-1, -1}, {0.25f, -1}, {0.08f, -0.64f}, {0.56f, -0.72f}, {1, -0.2f}, {1, 1}, {-1, 1}},
                          r * 0.95f);
        case Theme::ItemShape::Rune:
            return around({{0, -1.1f}, {1, -0.45f}, {1, 0.45f}, {0, 1.1f}, {-1, 0.45f}, {-1, -0.45f}}, r);
        case Theme::ItemShape::Treasure: {
            std::vector<Vec> points;
            for (int i = 0; i < 8; ++i) {
                const float a = (static_cast<float>(i) + 0.5f) * kPi / 4;
                points.push_back({x + std::cos(a) * r * 1.06f, y + std::sin(a) * r * 1.06f});
            }
            return c.polygon(points);
        }
        case Theme::ItemShape::Pack: return c.roundBox(x - r, y - r * 0.85f, 2 * r, r * 1.75f, 4);
    }
}

constexpr Size kToken{58, 62};
constexpr Vec kTokenMiddle{29, 29.5f};
constexpr float kTokenRadius = 26;

// Draws the paper for the picture of an item, with a rim in the colour of its quality.
void drawToken(Canvas& c, Theme::ItemShape shape, const Qualities& q) {
    const auto [x, y] = kTokenMiddle;
    tokenShape(c, shape, x, y + 2.5f, kTokenRadius);
    c.fill({rgb(0x080504), 0.55f});
    tokenShape(c, shape, x, y, kTokenRadius);
    c.fill(mix(q.frame, q.deep, 0.45f));
    tokenShape(c, shape, x, y, kTokenRadius - 1.6f);
    c.fillVerticalGradient(y - kTokenRadius, y + kTokenRadius,
                           {mix(paper0, q.light, 0.35f), mix(paper1, q.frame, 0.28f)});
}

// People without a country have the colours of the country 群.
std::string tonesOf(Theme::Country country) {
    const auto worn = country == Theme::Country::None ? Theme::Country::Qun : country;
    return "country" + std::to_string(static_cast<int>(worn));
}

}  // namespace

const char* letterOf(Theme::Country country) {
    constexpr const char* kLetters[] = {"", "蜀", "魏", "吴", "群"};
    const auto place = static_cast<size_t>(country);
    return place < std::size(kLetters) ? kLetters[place] : "";
}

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
    static std::map<std::string, std::weak_ptr<Texture>> known;
    if (auto texture = known[key].lock()) return texture;
    if (known.size() > 1000) std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    auto texture = std::make_shared<Texture>(
        [size, margin, draw = std::move(draw)](float scale) {
            Canvas canvas(size, scale, margin);
            draw(canvas);
            return canvas.take();
        },
        size, margin);
    known[key] = texture;
    return texture;
}

std::shared_ptr<Texture> Theme::itemPicture(ItemShape shape, int quality, std::string_view character,
                                            const std::string& emblem) {
    const Size size = kToken;
    return picture(
        keyOf("item", static_cast<int>(shape), quality, character, emblem), size, 0,
        [=, sign = std::string(character), q = Theme::quality(quality)](Canvas& c) {
            const auto [x, y] = kTokenMiddle;
            const float r = kTokenRadius;
            const Color edge = mix(q.frame, q.deep, 0.45f), dark = mix(q.deep, ink, 0.25f);
            drawToken(c, shape, q);
            tokenShape(c, shape, x, y, r - 4.5f);
            c.stroke({dark, 0.35f}, 1);
            if (shape == ItemShape::Pack && emblem.empty())
                c.line(x - r + 2, y - r * 0.3f, x + r - 2, y - r * 0.3f, {dark, 0.35f}, 1.2f);
            if (shape == ItemShape::Money) {
                c.roundBox(x - 7, y - 7, 14, 14, 1);
                c.fill(mix(q.deep, ink, 0.5f));
                c.stroke(edge, 1.4f);
            } else if (!emblem.empty()) {
                const bool isTorn = shape == ItemShape::Fragment;
                const Vec shift = isTorn ? Vec{-1.5f, 2} : shape == ItemShape::Equipment ? Vec{0, -2} : Vec{};
                Art::paint(c, {emblem, Art::tonesOf(dark, dark, dark), isTorn ? 0.85f : 1}, x + shift.x, y + shift.y);
            } else {
                c.text(sign, x, y - (shape == ItemShape::Equipment ? 2.f : 0.f), r * 1.16f, dark, Canvas::kCentered);
            }
        });
}

std::shared_ptr<Texture> Theme::heroPiece(const Person& person) {
    if (person.face.art.empty()) return itemPicture(ItemShape::Fragment, person.quality, Utf8::head(person.name, 1));
    return picture("piece", person, "", kToken, 0, [=, q = Theme::quality(person.quality)](Canvas& c) {
        constexpr float kRim = 1.6f, kHead = 0.46f;
        drawToken(c, ItemShape::Fragment, q);
        c.save();
        tokenShape(c, ItemShape::Fragment, kTokenMiddle.x, kTokenMiddle.y, kTokenRadius - kRim);
        c.clip();
        paintFace(c, person.face, kTokenMiddle.x, kTokenMiddle.y + 2, kHead);
        c.restore();
    });
}

std::shared_ptr<Texture> Theme::itemFrame(int quality) {
    return picture(keyOf("frame", quality), {87, 87}, 6, [quality, q = Theme::quality(quality)](Canvas& c) {
        const float s = 87;
        c.roundBox(0, 2.5f, s, s, 6);
        c.fill({rgb(0x060403), 0.55f});
        c.roundBox(0, 0, s, s, 6);
        c.fillVerticalGradient(0, s, {mix(q.frame, q.light, 0.25f), q.frame, mix(q.frame, q.deep, 0.45f)});
        c.roundBox(3, 3, s - 6, s - 6, 4);
        c.fill(lacquer0);
        c.roundBox(4, 4, s - 8, s - 8, 3.5f);
        c.fillVerticalGradient(0, s,
                               {mix(q.deep, lacquer0, 0.5f), mix(q.deep, lacquer0, 0.15f), mix(q.deep, q.frame, 0.3f)});
        if (quality >= 4) {
            const float leg = quality >= 6 ? 17 : 13;
            for (const float x : {0.f, s}) {
                for (const float y : {0.f, s}) {
                    const float sx = x == 0 ? 1 : -1, sy = y == 0 ? 1 : -1;
                    c.polygon({{x, y + sy * 4}, {x + sx * 4, y}, {x + sx * leg, y}, {x, y + sy * leg}});
                    c.fillVerticalGradient(std::min(y, y + sy * leg), std::max(y, y + sy * leg), {q.light, q.frame});
                }
            }
        }
        if (quality >= 6) {
            c.roundBox(6.5f, 6.5f, s - 13, s - 13, 3);
            c.stroke({q.light, 0.55f}, 1);
        }
        if (quality >= 7) {
            for (const float y : {0.f, s}) {
                c.polygon({{s / 2 - 8, y}, {s / 2, y - 5}, {s / 2 + 8, y}, {s / 2, y + 5}});
                c.fillVerticalGradient(y - 5, y + 5, {q.light, q.frame});
                c.stroke({q.deep, 0.8f}, 1);
            }
        }
    });
}

std::shared_ptr<Texture> Theme::cornerMark(std::string_view character) {
    return picture(keyOf("cornerMark", character), {21, 21}, 0, [sign = std::string(character)](Canvas& c) {
        c.roundBox(0, 0, 21, 21, 0, 3, 0, 5);
        c.fillVerticalGradient(0, 21, {paper0, paper1});
        c.text(sign, 10.5f, 10.5f, 17, cinnabar1, Canvas::kCentered);
    });
}

std::shared_ptr<Texture> Theme::entryButton(Tile tile, std::string_view character, float radius) {
    return picture(keyOf("entry", static_cast<int>(tile), character, radius), {2 * radius, 2 * radius}, 3,
                   [tile, r = radius, sign = std::string(character)](Canvas& c) {
                       struct Colors {
                           Color top, foot, text;
                           Ink ring;
                       };
                       const Colors colors =
                           tile == Tile::Feature    ? Colors{lacquer4, lacquer1, Palette::text1, {bronze2, 0.4f}}
                           : tile == Tile::Activity ? Colors{cinnabar2, cinnabar1, lit, {lit, 0.4f}}
                                                    : Colors{paper0, paper1, paperInk, {paper2, 0.5f}};
                       c.circle(r, r + 3, r);
                       c.fill({rgb(0x1E140C), 0.38f});
                       c.circle(r, r, r);
                       c.fillVerticalGradient(0, 2 * r, {bronze2, bronze1, bronze0});
                       c.circle(r, r, r - 0.5f);
                       c.stroke({rgb(0x1E140C), 0.7f}, 1);
                       c.circle(r, r, r - 3);
                       c.fillVerticalGradient(0, 2 * r, {colors.top, colors.foot});
                       c.stroke({rgb(0x140C08), 0.55f}, 1);
                       if (r >= 22) {
                           const float ring = r - 7.5f;
                           for (int i = 0; i < 4; ++i) {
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
                       TextStyle style = Canvas::kCentered;
                       if (tile != Tile::System) style.shadow = 1.2f;
                       style.shadowInk = {rgb(0x140A06), 0.8f};
                       c.text(sign, r, r, r * (tile == Tile::System ? 1.12f : 1), colors.text, style);
                   });
}

std::shared_ptr<Texture> Theme::banner(std::string_view name, Country country, float h, bool mirrored) {
    const Size size{h * 0.9f, h * 1.15f};
    return picture(
        keyOf("banner", name, static_cast<int>(country), h, mirrored), size, 0,
        [=, title = std::string(name)](Canvas& c) {
            const std::string tones = tonesOf(country);
            const Color color = Art::colorOf(tones);
            const float s = mirrored ? -1 : 1, x = size.width / 2, y = size.height - h * 0.1f;
            c.ellipse(x, y, h * 0.36f, h * 0.09f);
            c.fill({rgb(0x2E2A25), 0.28f});
            c.line(x, y, x, y - h, rgb(0x4A3525), h * 0.035f);
            c.circle(x, y - h, h * 0.035f);
            c.fill(bronze2);
            const float near = x + s * h * 0.02f, far = near + s * h * 0.36f, top = y - h * 0.95f, tall = h * 0.5f;
            c.polygon({{near, top},
                       {far, top},
                       {far, top + tall},
                       {(near + far) / 2, top + tall * 0.86f},
                       {near, top + tall}});
            c.fillVerticalGradient(y - h, y - h * 0.4f, {mix(color, kWhite, 0.14f), mix(color, ink, 0.25f)});
            c.stroke({bronze2, 0.9f}, 1.2f);
            // The name is written downwards.
            const auto letters = charactersOf(title);
            const auto count = static_cast<float>(letters.size());
            const float step = std::min(tall * 0.8f / std::max(1.f, count), h * 0.2f);
            float middle = top + tall * 0.43f - step * (count - 1) / 2;
            for (const std::string_view letter : letters) {
                c.text(letter, (near + far) / 2, middle, count > 1 ? step * 0.98f : h * 0.266f, lit, Canvas::kCentered);
                middle += step;
            }
            c.translate(x, y);
            if (mirrored) c.mirror();
            for (const Vec& place : {Vec{-0.2f, -0.03f}, Vec{0.17f, -0.02f}, Vec{0, 0.04f}})
                Art::paint(c, {"soldier-foot", tones, h * 0.0072f}, place.x * h, place.y * h);
        });
}

std::shared_ptr<Texture> Theme::troopFlag(int letters, Country country, float scale) {
    constexpr float kPole = 6, kTop = 15, kCloth = 32, kStep = 27;
    const float tall = kStep * static_cast<float>(std::max(1, letters)) + 14;
    const Size size{44, kTop + std::max(110.f, tall + 3)};
    return picture(
        keyOf("troop flag", letters, static_cast<int>(country), scale), {size.width * scale, size.height * scale}, 0,
        [=](Canvas& c) {
            c.scale(scale);
            const Color outline = rgb(0x2A211B);
            const Color color = Art::colorOf(tonesOf(country));
            c.line(kPole, kTop - 8, kPole, kTop + 106, outline, 5);
            c.line(kPole, kTop - 8, kPole, kTop + 106, rgb(0x8A6238), 2.6f);
            c.circle(kPole, kTop - 9, 4);
            c.fill(bronze2);
            c.stroke(outline, 1.4f);
            const float left = kPole + 1, right = left + kCloth, foot = kTop + tall;
            c.polygon({{left, kTop}, {right, kTop}, {right, foot}, {left + kCloth / 2, foot - 8}, {left, foot}});
            c.fillVerticalGradient(kTop, foot, {mix(color, ink, 0.2f), mix(color, ink, 0.55f)});
            c.stroke(outline, 3.4f);
            c.stroke(bronze2, 1.6f);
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

std::shared_ptr<Texture> Theme::stamina() {
    return picture("stamina", {30, 30}, 0, [](Canvas& c) {
        c.circle(15, 15, 14);
        c.fillVerticalGradient(1, 29, {jade1, jade0});
        c.stroke(jade0, 1);
        c.text("令", 15, 15, 16, rgb(0xF4FBEF), Canvas::kCentered);
    });
}

static std::shared_ptr<Texture> written(const char* kind, std::string_view caption, float size, Color color,
                                        float outline) {
    const float width = Fonts::widthOf(Font::K, size, caption);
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
    return picture(keyOf("field", art, size.width, size.height), size, 0, [=](Canvas& c) {
        Art::Picture ground = Art::Picture::read(art);
        const auto whole = Art::texture(ground);
        if (!whole) return;
        c.save();
        c.roundBox(0, 0, size.width, size.height, 6);
        c.clip();
        // The landscape "field" is stretched to this size, and a low picture shows less of its sky. Other landscapes
        // are only enlarged if they are too small.
        const float width = size.width / whole->size().width, height = size.height / whole->size().height;
        const float sky = art == "field" ? kSky * std::max(0.f, 1 - height) : 0;
        if (art == "field")
            c.scale(width, size.height / (whole->size().height - sky));
        else
            ground.scale = std::max({1.f, width, height});
        Art::paint(c, ground, 0, -sky);
        c.restore();
        c.roundBox(0.5f, 0.5f, size.width - 1, size.height - 1, 6);
        c.stroke(bronze1, 1);
    });
}

// Draws the arrow for a value that rises or falls. It points to the left, and the node that shows it is rotated.
static std::shared_ptr<Texture> changeArrow(bool rises) {
    return picture(keyOf("change", rises), {20, 18}, 0, [rises](Canvas& c) {
        c.polygon({{0, 9}, {11, 0}, {11, 5}, {20, 5}, {20, 13}, {11, 13}, {11, 18}});
        c.fillVerticalGradient(0, 18, {rises ? rgb(0xBFF0A6) : cinnabar3, rises ? rgb(0x5FA25A) : cinnabar2});
    });
}

std::shared_ptr<Texture> Theme::placeholder(std::string_view description) {
    std::vector<std::string> parts;
    for (size_t begin = 0; begin <= description.size();) {
        const size_t end = std::min(description.find(':', begin), description.size());
        parts.emplace_back(description.substr(begin, end - begin));
        begin = end + 1;
    }
    const auto part = [&](size_t i) { return i < parts.size() ? parts[i] : std::string(); };
    const auto number = [&](size_t i, int otherwise) {
        return part(i).empty() ? otherwise : std::atoi(part(i).c_str());
    };
    const std::string kind = part(0), name = part(1);
    if (kind == "item") return itemPicture(ItemShape::Goods, number(2, 1), Utf8::head(name, 1));
    if (kind == "hero") {
        const int id = number(1, 0);  // 0 if the text contains a name instead of an id
        const Person hero{id > 0 ? "" : std::string(Utf8::head(name, 1)), number(2, 1), Country::None, faceOfHero(id)};
        return portrait(hero, static_cast<float>(number(3, 58)));
    }
    if (kind == "card") {
        const int country = std::clamp(number(3, 0), 0, static_cast<int>(Country::Qun));
        return heroCard({name, number(2, 1), static_cast<Country>(country)},
                        {static_cast<float>(number(4, 230)), static_cast<float>(number(5, 358))});
    }
    if (kind == "entry") return entryButton(Tile::Feature, Utf8::head(name, 1), static_cast<float>(number(2, 25)));
    if (kind == "word") return word(name, static_cast<float>(number(2, 20)));
    if (kind == "title") return title(name, static_cast<float>(number(2, 34)));
    if (kind == "mark") return wordMark(name);
    if (kind == "stamina") return stamina();
    if (kind == "rise" || kind == "fall") return changeArrow(kind == "rise");
    return Art::texture(Art::Picture::read(description));
}
