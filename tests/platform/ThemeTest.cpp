/*
 * Draws theme pictures, stretched boxes and moving nodes with a Renderer and checks the pixels
 * that are read back. The drawing tests place a node and pass it through drawn(), and most of them
 * then find its extent with shownBox(). That function takes the top left pixel as the background,
 * so a tested node has to leave this corner free. Checks that depend on the scale run for the
 * window heights in kHeights, where 540 design units fill the height. The tests of colours,
 * qualities and sample names compare return values and need no renderer.
 */
#include "platform/Theme.h"

#include <cmath>

#include "Pictures/ThemeItems.h"
#include "Pictures/ThemePeople.h"
#include "platform/DrawnNodes.h"
#include "platform/Renderer.h"
#include "platform/Sprite.h"
#include "platform/ThemeElements.h"

namespace {
constexpr int kHeights[] = {540, 720, 810};  // scales 1, 4/3 and 1.5

// Draws a node on an empty screen.
Pixels drawn(Renderer& renderer, Node& node) {
    const float scale = renderer.scale();
    renderer.begin();
    // The matrix turns design units, with y upwards from the bottom edge, into pixel rows that
    // count down from the top. In a window of height 810 the scale is 1.5, and y = 200 lands on
    // row 810 - 300 = 510.
    node.visit(renderer, {{scale, 0, 0, -scale, 0, static_cast<float>(renderer.height())}});
    return renderer.readPixels();
}

Color at(const Pixels& pixels, int x, int y) {
    // Rows follow each other without padding, with four bytes per pixel. At a width of 960, the
    // pixel (100, 2) starts at byte (2 * 960 + 100) * 4 = 8080. The fourth byte, alpha, is dropped
    // here.
    const uint8_t* p = &pixels.rgba[(size_t(y) * size_t(pixels.width) + size_t(x)) * 4];
    return {p[0], p[1], p[2]};
}
int alphaAt(const Pixels& pixels, int x, int y) {
    return pixels.rgba[(size_t(y) * size_t(pixels.width) + size_t(x)) * 4 + 3];
}

// The area that a node has changed on the screen. `right` and `bottom` are the last changed column and row.
struct Box {
    int left, top, right, bottom;
};
Box shownBox(const Pixels& pixels) {
    const Color ground = at(pixels, 0, 0);
    // The box starts inside out, so the first changed pixel sets all four sides. If nothing has
    // changed, `right` stays below `left`, and callers can test for that.
    Box box{pixels.width, pixels.height, -1, -1};
    for (int y = 0; y < pixels.height; ++y) {
        for (int x = 0; x < pixels.width; ++x) {
            if (at(pixels, x, y) == ground) continue;
            box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x), std::max(box.bottom, y)};
        }
    }
    return box;
}

// The names only label failures, so several pictures may share one. The returned pointers keep the
// textures alive, which lets a caller draw the same objects with one renderer after another.
std::vector<std::pair<std::string, std::shared_ptr<Texture>>> allPictures() {
    using namespace Theme;
    std::vector<std::pair<std::string, std::shared_ptr<Texture>>> all;
    for (const int quality : {1, 4, 6, 8}) all.emplace_back("frame", itemFrame(quality));
    for (const auto shape : {ItemShape::Goods, ItemShape::Money, ItemShape::Equipment, ItemShape::Fragment,
                             ItemShape::Treasure, ItemShape::Pack})
        all.emplace_back("item", itemPicture(shape, 6, "令"));
    for (const auto tile : {Tile::Feature, Tile::Activity, Tile::System})
        all.emplace_back("entry", entryButton(tile, "将", 25));
    all.emplace_back("card", heroCard({"关羽", 6, Country::Shu}, {230, 358}));
    all.emplace_back("nameless card", heroCard({"", 1}, {115, 160}));
    all.emplace_back("face", heroFace({"诸葛亮", 5}));
    all.emplace_back("portrait", portrait({"赵云", 5}, 118));
    // This person has a picture path, unlike the ones above, so the same functions are also called
    // with a picture to load.
    const Person faced{"关羽", 6, Country::Shu, {"people/hero-10001", 112, 120}};
    all.emplace_back("his portrait", portrait(faced, 58));
    all.emplace_back("his rising portrait", risingPortrait(faced, 118));
    all.emplace_back("his face", heroFace(faced, true));
    all.emplace_back("his piece", heroPiece(faced));
    all.emplace_back("his card", heroCard(faced, {230, 358}));
    all.emplace_back("his small card", smallCard(faced, {122, 146}, true));
    all.emplace_back("drawn item", drawnItem("equip-30001", 5));
    for (const char* emblem : {"sword", ""}) all.emplace_back("skill", skillPicture(4, "攻", emblem));
    all.emplace_back("corner", cornerMark("三"));
    all.emplace_back("field", field("garden", {700, 236}));
    all.emplace_back("ring", effectRing());
    for (const char* text : {"item:令:6", "hero:关羽:5", "card:关羽:5:9", "entry:包", "word:开始", "title:困难",
                             "mark:连击", "coin", "war-banner:2:120:1:曹", "city-main:legion2", "stamina"})
        all.emplace_back(text, drawing(text));
    return all;
}
}  // namespace

TEST(ThemeTest, ColourIdsReturnTheirColours) {
    // `given` is the result of color(), and `painted` is what painted() makes of that result. For
    // example, Q2 gives 0x00FF06 but is painted as 0x86DD6E, while A0 stays the same. An unknown
    // or empty id gives the same colour as A0.
    const struct {
        const char* id;
        uint32_t given, painted;
    } cases[] = {{"A0", 0xF1E7D3, 0xF1E7D3},   {"New13", 0xE2D6C0, 0xE2D6C0}, {"GreenAttr", 0x9BE38A, 0x9BE38A},
                 {"Q1", 0xFFFFFF, 0xFFFFFF},   {"Q2", 0x00FF06, 0x86DD6E},    {"QQ3", 0x31CCFF, 0x6CCAF5},
                 {"Q4", 0x9C00FF, 0xC893FF},   {"QQ7", 0xFFB400, 0xFFBA4D},   {"Q8", 0xFE0000, 0xFF7A66},
                 {"Nope", 0xF1E7D3, 0xF1E7D3}, {"", 0xF1E7D3, 0xF1E7D3}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.id);
        EXPECT_EQ(Theme::color(c.id), rgb(c.given));
        EXPECT_EQ(Theme::painted(Theme::color(c.id)), rgb(c.painted));
    }
    EXPECT_TRUE(Theme::isColorId("QQ8"));
    EXPECT_FALSE(Theme::isColorId("Q9"));
}

TEST(ThemeTest, ThemeElementIsNotCutOffAtAnyScale) {
    for (const int height : kHeights) {
        for (size_t i = 0; i < kLookCount; ++i) {
            SCOPED_TRACE("look " + std::to_string(i) + ", window " + std::to_string(height));
            const ElementStyle& style = elementStyle(static_cast<Look>(i));
            ASSERT_TRUE(style.draw);
            // The element is drawn straight onto a canvas with its own size and margin, without a
            // ThemeBox, so the edge of the canvas is where its margin ends.
            Canvas canvas(style.size, static_cast<float>(height) / 540, style.margin);
            style.draw(canvas, style.size.width, style.size.height);
            const Pixels pixels = canvas.take();
            int shown = 0, cut = 0;
            for (int y = 0; y < pixels.height; ++y) {
                for (int x = 0; x < pixels.width; ++x) {
                    const bool isEdge = x == 0 || y == 0 || x == pixels.width - 1 || y == pixels.height - 1;
                    shown += alphaAt(pixels, x, y) > 10;
                    // Elements without a margin may fill their canvas up to the edge and aren't
                    // checked. For the others, a faint rest of up to 20 of 255 may touch the edge,
                    // as at the end of a soft shadow.
                    cut += pixels.margin > 0 && isEdge && alphaAt(pixels, x, y) > 20;
                }
            }
            EXPECT_GT(shown, 0);
            EXPECT_EQ(cut, 0) << "the element is cut off, because its margin is too small";
        }
    }
}

TEST(ThemeTest, ThemePicturesAreRedrawnForNewWindow) {
    const auto pictures = allPictures();
    std::map<Texture*, float> widths;  // in design units
    for (const int height : kHeights) {
        // The renderer is new for each height, but the textures stay the same, so each texture has
        // to adapt to a window that it wasn't drawn for before. The window is square, which puts
        // its centre at (270, 270) in design units at each scale.
        Renderer renderer(height, height);
        for (const auto& [name, texture] : pictures) {
            SCOPED_TRACE(name + ", window " + std::to_string(height));
            ASSERT_TRUE(texture);
            Sprite sprite(texture);
            sprite.setPosition(270, 270);
            const Box box = shownBox(drawn(renderer, sprite));
            ASSERT_GE(box.right, box.left);
            const float width = static_cast<float>(box.right - box.left + 1) / renderer.scale();
            // emplace() stores a width only if the texture has none yet, and otherwise returns the
            // stored one. The window of 540 therefore sets the expected width, and the later ones
            // are compared with it: 150 pixels there should become about 225 pixels at scale 1.5,
            // which is 150 units again. The tolerance covers rounding to whole pixels.
            EXPECT_NEAR(widths.emplace(texture.get(), width).first->second, width, 2.5f);
        }
    }
    // An unknown kind gives no picture. The texts below have a known kind, but some of their parts
    // are empty.
    EXPECT_FALSE(Theme::drawing("nothing:1"));
    Renderer renderer(100, 100);
    for (const char* empty : {"word:", "coin::0", "hero:"}) {
        Sprite sprite(Theme::drawing(empty));
        drawn(renderer, sprite);  // must not read or write outside of the picture
    }
}

TEST(ThemeTest, DrawingShowsQuality) {
    // This compares the texture objects, not their pixels: two qualities must not share one
    // texture.
    for (const std::string kind : {"item:令:", "hero:关羽:", "card:关羽:"})
        EXPECT_NE(Theme::drawing(kind + "1"), Theme::drawing(kind + "6")) << kind;
}

// In the game, an Image with a name doesn't show samples.
TEST(ThemeTest, OnlyPicturesThatCodeReplacesAreSamples) {
    for (const char* text : {"hero:10001:5", "card:关羽:6:1", "item:令:6"}) EXPECT_TRUE(Theme::isSample(text)) << text;
    for (const char* text : {"stamina", "entry:包", "coin", "card-back", ""})
        EXPECT_FALSE(Theme::isSample(text)) << text;
}

TEST(ThemeTest, OnlyMiddleOfThemeElementIsStretched) {
    for (const int height : kHeights) {
        Renderer renderer(height * 2, height);
        const auto button = [&](float width) {
            ThemeBox box(Look::ButtonPrimary, {width, 52});
            // With the anchor in a corner, both buttons begin at the same point whatever their
            // width, so their left ends can be compared column by column. The wider one ends at 60
            // + 600 = 660 units and fits into the window of 1080.
            box.setAnchorPoint({0, 0});
            box.setPosition(60, 120);
            return drawn(renderer, box);
        };
        const Pixels narrow = button(120), wide = button(600);
        const Box a = shownBox(narrow), b = shownBox(wide);
        ASSERT_EQ(a.left, b.left);
        ASSERT_EQ(a.bottom, b.bottom);
        // An end is taken as 16 design units wide, which is 16, 21 or 24 pixels at the three
        // scales.
        const int corner = static_cast<int>(16 * renderer.scale());
        int different = 0, uneven = 0;
        for (int y = a.top; y <= a.bottom; ++y) {
            for (int x = 0; x < corner; ++x) {
                different += at(narrow, a.left + x, y) != at(wide, b.left + x, y);
                // The right ends lie at different columns, so they are compared by their distance
                // from the right side.
                different += at(narrow, a.right - x, y) != at(wide, b.right - x, y);
            }
            // Each pixel is compared with the first middle pixel of its own row. Colours may
            // change from top to bottom, but not along the row.
            for (int x = b.left + corner; x <= b.right - corner; ++x)
                uneven += at(wide, x, y) != at(wide, b.left + corner, y);
        }
        EXPECT_EQ(different, 0);
        EXPECT_EQ(uneven, 0);
    }
}

TEST(ThemeTest, ThemeElementIsRedrawnWithNewLook) {
    Renderer renderer(200, 100);
    ThemeBox row(Look::ListRow, {100, 40}), chosen(Look::ListRowSelected, {100, 40});
    for (ThemeBox* box : {&row, &chosen}) box->setPosition(100, 50);
    // The row has to be drawn once with its old look. Otherwise the test would pass even if a
    // finished drawing were kept after setLook().
    drawn(renderer, row);
    row.setLook(Look::ListRowSelected);
    EXPECT_EQ(drawn(renderer, row).rgba, drawn(renderer, chosen).rgba);
}

// The thin rim of an element must look the same on all sides, wherever the element is.
TEST(ThemeTest, ThemeElementRimIsEqualOnAllSides) {
    for (const int height : kHeights) {
        Renderer renderer(height * 2, height);
        for (const float shift : {0.f, 0.3f, 0.5f, 0.7f}) {
            SCOPED_TRACE("window " + std::to_string(height) + ", shift " + std::to_string(shift));
            // The odd size and the shifts put sides between whole pixels: at scale 4/3, a width of
            // 101 becomes 134.67 pixels. A side that is blended differently from the others would
            // show here.
            ThemeBox box(Look::Input, {101, 41});
            box.setPosition(300 + shift, 200 + shift);
            const Pixels pixels = drawn(renderer, box);
            const Box shown = shownBox(pixels);
            // The samples are taken at the middle of each side, away from the corners.
            const int x = (shown.left + shown.right) / 2, y = (shown.top + shown.bottom) / 2;
            for (int i = 0; i < 4; ++i) {
                // `i` counts pixels inwards from each side. The red channel alone is compared,
                // with a tolerance of 6.
                const int left = at(pixels, shown.left + i, y).r;
                EXPECT_NEAR(left, at(pixels, shown.right - i, y).r, 6);
                EXPECT_NEAR(left, at(pixels, x, shown.top + i).r, 6);
                EXPECT_NEAR(left, at(pixels, x, shown.bottom - i).r, 6);
            }
        }
    }
}

TEST(ThemeTest, ProgressRingShowsPercentAndLightHasTail) {
    Renderer renderer(960, 540);
    ProgressRing ring(60);
    // At height 540 the scale is 1, so y = 440 is pixel row 540 - 440 = 100. The points below lie
    // about 26 pixels from (100, 100), to the upper right, lower right and upper left. At 25
    // percent only the first of them may be filled.
    ring.setPosition(100, 440);
    ring.setPercent(25);
    const Pixels quarter = drawn(renderer, ring);
    const auto isJade = [&quarter](int x, int y) {
        const Color c = at(quarter, x, y);
        return c.g > c.r + 30;
    };
    EXPECT_TRUE(isJade(118, 81));  // upper right
    EXPECT_FALSE(isJade(118, 119));
    EXPECT_FALSE(isJade(82, 81));

    MovingLight light;
    light.setPosition(300, 300);
    const Box still = shownBox(drawn(renderer, light));
    // The light moves 100 units in ten steps within one second, and the scale is 1. Its right side
    // has to follow by exactly 100 pixels, while its left side must still be less than 20 pixels
    // from where it began, because the tail reaches back that far.
    for (int i = 1; i <= 10; ++i) {
        light.update(0.1f);
        light.setPosition(300 + 10 * float(i), 300);
    }
    const Box moving = shownBox(drawn(renderer, light));
    EXPECT_EQ(moving.right, still.right + 100);
    EXPECT_LT(moving.left, still.left + 20);
}
