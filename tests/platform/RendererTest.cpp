/*
 * Draws small node trees with a Renderer and compares the result with values worked out by hand. A
 * frame runs through begin(), visit() with a view matrix, and then end(), readPixels() or both.
 * The matrix {s, 0, 0, -s, 0, height} turns the picture over, because nodes count y upwards while
 * the rows of the pixels count downwards. Textures hold a function that makes their pixels on
 * request, so counters captured by these functions reveal when the renderer asks for a picture.
 * Where nothing is drawn, red is 0x0E and green 0x0B.
 */
#include "platform/Renderer.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <functional>
#include <utility>
#include <vector>

#include "platform/Canvas.h"
#include "platform/Clock.h"
#include "platform/DrawnNodes.h"
#include "platform/Label.h"
#include "platform/Node.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"

// A picture whose colours show the position: red rises by one every 10 pixels to the right, green every 10 pixels
// downwards.
static std::shared_ptr<Texture> chart(int width, int height) {
    // Both colours must fit into a byte, so neither side may exceed 2560 pixels: x = 2559 still
    // gives 255, but x = 2560 would wrap to 0. The vector starts with zeros, so blue stays 0.
    return std::make_shared<Texture>(
        [=](float) {
            Pixels pixels{width, height, std::vector<uint8_t>(size_t(width) * size_t(height) * 4)};
            uint8_t* out = pixels.rgba.data();
            for (int y = 0; y < height; ++y) {
                for (int x = 0; x < width; ++x, out += 4) {
                    out[0] = static_cast<uint8_t>(x / 10);
                    out[1] = static_cast<uint8_t>(y / 10);
                    out[3] = 255;
                }
            }
            return pixels;
        },
        Size{static_cast<float>(width), static_cast<float>(height)});
}

TEST(RendererTest, LargePictureShowsCorrectPart) {
    constexpr int kWidth = 2400, kHeight = 1600;
    const auto texture = chart(kWidth, kHeight);
    Renderer renderer(960, 540);
    for (const float scale : {1.f, 0.8f, 2.3f}) {
        // The places put the picture partly outside the screen on different sides, and one has
        // half a pixel, so the visible part starts at varying rows and columns of the texture.
        for (const Vec place : {Vec{0, 0}, Vec{-300.5f, -200}, Vec{200, 100}, Vec{-1000, 300}}) {
            for (const bool isClipped : {false, true}) {
                SCOPED_TRACE(testing::Message() << "scale " << scale << " at " << place.x << " " << place.y
                                                << (isClipped ? ", clipped" : ""));
                Node window;
                window.setPosition(isClipped ? 100 : 0, isClipped ? 80 : 0);
                window.setContentSize({700, 400});
                window.setClipping(isClipped);
                auto& map = window.add(std::make_shared<Sprite>(texture));
                map.setAnchorPoint({0, 0});
                // The map is a child of the window. Subtracting the window's position keeps the
                // map at the same spot on the screen with and without the clip, so one calculation
                // of the expected colours serves both cases.
                map.setPosition(place - window.getPosition());
                map.setScale(scale);
                renderer.begin();
                window.visit(renderer, {{1, 0, 0, -1, 0, 540}});
                const Pixels seen = renderer.readPixels();
                for (const Vec point : {Vec{110, 90}, Vec{480, 270}, Vec{790, 470}, Vec{5, 5}, Vec{950, 530}}) {
                    // Leads from the screen back into the picture. For the point 480, 270 with the
                    // place 200, 100 and scale 0.8, this gives 280 * 1.25 = 350 and 170 * 1.25 =
                    // 212.5, so red should be about 35 and green about (1600 - 212.5) / 10 =
                    // 138.75.
                    const Vec at = (point - place) * (1 / scale);
                    const bool isShown = at.x >= 0 && at.y >= 0 && at.x < kWidth && at.y < kHeight &&
                                         (!isClipped || Rect{100, 80, 700, 400}.isContainsPoint(point));
                    // Points count from the lower edge, rows from the upper one: y = 90 is row
                    // 449.
                    const auto row = static_cast<size_t>(539 - point.y), column = static_cast<size_t>(point.x);
                    const uint8_t* pixel = &seen.rgba[(row * 960 + column) * 4];
                    // The chart rounds down to whole steps, which alone can differ by almost 1
                    // from the exact quotient. The rest of the tolerance is for smoothing between
                    // neighbouring pixels.
                    EXPECT_NEAR(pixel[0], isShown ? at.x / 10 : 0x0E, 1.2f);
                    EXPECT_NEAR(pixel[1], isShown ? (kHeight - at.y) / 10 : 0x0B, 1.2f);
                }
            }
        }
    }
}

// With pictures of this size, the integers in SDL's code for triangles come close to an overflow.
TEST(RendererTest, LargeRotatedPictureIsDrawnCorrectly) {
    // The diagonal of the picture is about 1697 pixels, so it fits on the screen of 1800 at any
    // angle and each tested place stays visible.
    constexpr int kSide = 1200, kScreen = 1800;
    Renderer renderer(kScreen, kScreen);
    Sprite map(chart(kSide, kSide));
    map.setPosition(kScreen / 2, kScreen / 2);
    for (const float degrees : {0.f, 30.f, 90.f, 200.f}) {
        map.setRotation(degrees);
        renderer.begin();
        map.visit(renderer, {{1, 0, 0, -1, 0, kScreen}});
        const Pixels seen = renderer.readPixels();
        for (const Vec place : {Vec{20, 30}, Vec{600, 600}, Vec{1180, 20}, Vec{1100, 900}, Vec{20, 1170}}) {
            SCOPED_TRACE(testing::Message() << "turned by " << degrees << ", at " << place.x << " " << place.y);
            // The places are fixed to the picture, so the expected colours stay the same at each
            // angle, and just the pixel to look at moves.
            const Vec at = map.convertToWorldSpace(place);
            const auto row = static_cast<size_t>(kScreen - 1 - at.y), column = static_cast<size_t>(at.x);
            const uint8_t* pixel = &seen.rgba[(row * kScreen + column) * 4];
            EXPECT_NEAR(pixel[0], place.x / 10, 1.2f);
            EXPECT_NEAR(pixel[1], (kSide - place.y) / 10, 1.2f);
        }
    }
}

// A white picture.
static std::shared_ptr<Texture> sheet(Size size) {
    // The canvas is made at the scale the renderer asks for, so the edges are drawn for that scale
    // instead of being stretched from a fixed size.
    return std::make_shared<Texture>(
        [size](float scale) {
            Canvas canvas(size, scale);
            canvas.box(0, 0, size.width, size.height);
            canvas.fill(kWhite);
            return canvas.take();
        },
        size);
}

// Draws one frame of a node with a new renderer, so nothing kept by an earlier renderer can
// influence the pixels.
static Pixels draw(Node& node, int width, int height, float scale = 1) {
    Renderer renderer(width, height);
    // The visible height and the matrix must describe the same scale: 80 pixels at scale 4/3 show
    // 60 units. The renderer derives from this height the scale it passes to textures.
    renderer.setVisibleHeight(static_cast<float>(height) / scale);
    renderer.begin();
    node.visit(renderer, {{scale, 0, 0, -scale, 0, static_cast<float>(height)}});
    return renderer.readPixels();
}

// Returns the first and the last column of a label with letters of a colour.
static std::pair<int, int> columnsOf(Label& label, bool isRed) {
    constexpr int kWidth = 200, kHeight = 30;
    label.setAnchorPoint({0, 0});
    const Pixels seen = draw(label, kWidth, kHeight);
    // If no pixel matches, the result is {200, 0}, a first column behind the last one.
    int first = kWidth, last = 0;
    for (int i = 0; i < kWidth * kHeight; ++i) {
        const uint8_t *pixel = &seen.rgba[size_t(i) * 4], red = pixel[0], green = pixel[1];
        // The limit of 150 skips the background and faint edges of letters. A letter counts as red
        // if its green is below 70 percent of its red: 200 with 100 is red, 200 with 180 is not.
        if (red < 150 || (green < red * 0.7f) != isRed) continue;
        first = std::min(first, i % kWidth);
        last = std::max(last, i % kWidth);
    }
    return {first, last};
}

TEST(RendererTest, CommasDoNotShiftColoursOfNumbers) {
    Label::Style style{.font = Font::SB};
    Label label("", style);
    label.setRichText("12345<R0>/12345");
    // The width of the first number alone is where the colour should change, so the last light
    // column and the first red one must both lie within 3 pixels of it.
    const float width = Label("12345", style).getContentSize().width;
    EXPECT_NEAR(columnsOf(label, false).second, width, 3);
    EXPECT_NEAR(columnsOf(label, true).first, width, 3);
}

TEST(RendererTest, SameTextCanBeCutAtDifferentPlaces) {
    // Seven characters of size 20 are wider than both limits, so both labels are cut. If the cut
    // were ignored when a drawn text is reused, the second label would end at the place of the
    // first.
    Label narrow("诸葛孔明大先生", {.size = 20, .cut = 60}), wide("诸葛孔明大先生", {.size = 20, .cut = 100});
    EXPECT_NEAR(columnsOf(narrow, false).second, 55, 5);
    EXPECT_NEAR(columnsOf(wide, false).second, 95, 5);
}

// Without a graphics card, SDL draws turned quads without smoothing.
TEST(RendererTest, LinesOfTurnedPictureAreStraight) {
    constexpr int kWidth = 120, kHeight = 80, kFirst = 40, kLast = 80;
    constexpr float kDegrees = 9;
    Sprite line(sheet({90, 3}));
    ThemeBox seal(Look::Seal);
    // The casts give both elements the same type, which the list in the loop needs.
    for (Node* node : {static_cast<Node*>(&line), static_cast<Node*>(&seal)}) {
        SCOPED_TRACE(node == &seal ? "seal" : "line");
        node->setPosition(60, 40);
        node->setRotation(kDegrees);
        const Pixels seen = draw(*node, kWidth, kHeight);
        // Returns the middle of the first line below the upper edge.
        const auto middleAt = [&](int x) {
            // The middle is the mean row, weighted by the light above the background. Rows 40, 41
            // and 42 with 100, 241 and 100 give 18081 / 441 = 41. A column without ink yields 0 /
            // 0, which is no number and makes EXPECT_NEAR fail.
            float ink = 0, sum = 0;
            for (int y = 0; y < kHeight; ++y) {
                const int light = seen.rgba[size_t(y * kWidth + x) * 4] - 0x0E;
                // Dark rows above the line must not end the search, so it stops only once more
                // than 100 of ink has been collected. For the seal, this keeps its inner and lower
                // lines out of the mean.
                if (light < 20 && ink > 100) break;
                ink += static_cast<float>(light);
                sum += static_cast<float>(light * y);
            }
            return sum / ink;
        };
        // Positive angles turn clockwise on the screen, so the line sinks to the right: tan 9° is
        // about 0.158, which makes 6.3 rows over the 40 columns. An edge drawn in steps of whole
        // pixels would leave the tolerance of 0.3.
        const float slope = std::tan(kDegrees * kPi / 180), first = middleAt(kFirst);
        for (int x = kFirst; x <= kLast; ++x)
            EXPECT_NEAR(middleAt(x), first + slope * static_cast<float>(x - kFirst), 0.3f) << "in column " << x;
    }
}

TEST(RendererTest, TurnedPictureIsComplete) {
    Sprite picture(sheet({61, 40}));
    picture.setPosition(60, 60);
    for (const float scale : {1.f, 0.5f, 1.5f}) {
        for (const float degrees : {0.f, 3.f, 45.f, 90.f, 180.f}) {
            SCOPED_TRACE(testing::Message() << scale << " times as large, turned by " << degrees);
            picture.setScale(scale);
            picture.setRotation(degrees);
            const Pixels seen = draw(picture, 120, 120);
            // Each pixel adds the share of it that is covered, from 0 for the background to 1 for
            // white, so smoothed edges count in part. At scale 0.5, the sum should be 2440 * 0.25
            // = 610, give or take 18. A missing strip or one drawn twice would show up here.
            float area = 0;
            for (size_t i = 0; i < seen.rgba.size(); i += 4)
                area += static_cast<float>(seen.rgba[i] - 0x0E) / (255 - 0x0E);
            EXPECT_NEAR(area, 61 * 40 * scale * scale, 61 * 40 * scale * scale * 0.03f);
        }
    }
}

TEST(RendererTest, FilledAreaCoversSamePixelsAsPicture) {
    for (const float scale : {1.f, 4 / 3.f, 0.9f}) {
        // The fractions put the edges between pixels, so the way of rounding matters.
        for (const Rect box :
             {Rect{10.3f, 5.8f, 30.4f, 20.9f}, Rect{12.7f, 7.5f, 19.6f, 1.2f}, Rect{3, 4, 1.5f, 33.3f}}) {
            SCOPED_TRACE(testing::Message() << box.width << " x " << box.height << ", scale " << scale);
            Sprite picture(sheet({box.width, box.height}));
            ColorLayer area(kWhite);
            area.setContentSize({box.width, box.height});
            for (Node* node : {static_cast<Node*>(&picture), static_cast<Node*>(&area)}) {
                node->setAnchorPoint({0, 0});
                node->setPosition(box.x, box.y);
            }
            // The comparison is exact: a picture and a plain area must be rounded to the same
            // pixels and have the same edges, or they would not line up side by side.
            EXPECT_EQ(draw(picture, 80, 80, scale).rgba, draw(area, 80, 80, scale).rgba);
        }
    }
}

TEST(RendererTest, RectOutlineHasNoGaps) {
    RectOutline outline({30, 20}, kWhite);
    outline.setAnchorPoint({0, 0});
    // Steps of 0.1 units are 0.13 pixels at scale 4/3, so the outline is tried at many positions
    // within a pixel.
    for (float x = 10; x < 11; x += 0.1f) {
        outline.setPosition(x, 10.3f + x);
        const Pixels seen = draw(outline, 80, 80, 4 / 3.f);
        const auto ink = std::ranges::count(seen.rgba, 255) - 80 * 80;  // without the alpha of all pixels
        EXPECT_EQ(ink, 3 * (40 * 27 - 36 * 23)) << x;
    }
}

// A damaged layout can contain extreme sizes. The renderer must not use up the memory or read outside of a picture.
TEST(RendererTest, ExtremeSizesDoNotCrashRenderer) {
    Renderer renderer(300, 200);
    Node window;
    window.setContentSize({300, 200});
    window.setClipping(true);
    const std::vector<std::shared_ptr<Node>> shown = {std::make_shared<Sprite>(chart(300, 200)),
                                                      std::make_shared<ThemeBox>(Look::Panel, Size{200, 100}),
                                                      std::make_shared<Field>()};
    // The field covers the other extreme, since it is almost nothing even before it is scaled
    // down.
    shown[2]->setContentSize({1e-6f, 1e-6f});
    for (const auto& node : shown) window.add(node).setPosition(150, 100);
    for (const float scale : {1e-6f, 20.f, 1e3f, 1e5f, 1e9f, 1e20f}) {
        for (const float degrees : {0.f, 30.f}) {
            for (const float mirror : {1.f, -1.f}) {
                SCOPED_TRACE(testing::Message() << scale * mirror << " times as large, turned by " << degrees);
                for (const auto& node : shown)
                    node->setRotation(degrees), node->setScaleX(scale * mirror), node->setScaleY(scale);
                // The scales of window and child multiply. At 1e20 the product would be 1e40, more
                // than a float can hold, so there the window keeps its size and the child alone is
                // extreme.
                window.setScale(scale < 1e10f ? scale : 1);  // also scales the clip
                // Nothing is compared afterwards: the test passes if each of these frames can be
                // drawn without a crash.
                renderer.begin();
                window.visit(renderer, {{1, 0, 0, -1, 0, 200}});
            }
        }
    }
}

TEST(RendererTest, SlowPicturesAppearOneAfterAnotherInHurriedFrames) {
    const FrozenClock clock;
    Renderer renderer(300, 100);
    Node row;
    int drawn = 0;
    for (int i = 0; i < 3; ++i) {
        const auto slow = std::make_shared<Texture>(
            [&drawn](float) {
                ++drawn;
                // Time stands still except for this call, so each picture seems to cost exactly 10
                // ms, however fast the computer is.
                Clock::advance(0.01);
                return Pixels{10, 10, std::vector<uint8_t>(400, 255)};
            },
            Size{10, 10});
        // A patient texture may be missing for some frames. Without this call, a picture that has
        // no older version is drawn even in a hurried frame.
        slow->setPatient();
        row.add(std::make_shared<Sprite>(slow)).setPosition(50 + 100 * static_cast<float>(i), 50);
    }
    const auto draw = [&](bool isHurried) {
        renderer.begin(isHurried);
        row.visit(renderer, {{1, 0, 0, -1, 0, 100}});
        return drawn;
    };
    // The counter is not reset between frames: each hurried frame adds one picture, the unhurried
    // one adds the rest, and the last frame finds all three ready.
    EXPECT_EQ(draw(true), 1);
    EXPECT_EQ(draw(true), 2);
    EXPECT_EQ(draw(false), 3);  // a frame that is saved as a file contains all pictures
    EXPECT_EQ(draw(true), 3);
}

TEST(RendererTest, CoveringPictureKeepsItsProportions) {
    constexpr int kWidth = 1600;
    Renderer renderer(960, 540);
    Sprite picture(chart(kWidth, 540));
    picture.setAnchorPoint({0, 0});
    picture.cover({960, 540});
    renderer.begin();
    picture.visit(renderer, {{1, 0, 0, -1, 0, 540}});
    const Pixels seen = renderer.readPixels();
    // The height already fits, so the scale stays 1 and the surplus of 1600 - 960 = 640 pixels is
    // cut equally on both sides. Column 480 thus shows 480 + 320 = 800, which is red 80. A
    // squeezed picture would show 800 there too, but not at the outer columns.
    for (const int x : {5, 480, 950}) EXPECT_NEAR(seen.rgba[static_cast<size_t>(x) * 4], (x + 320) / 10, 1) << x;
}

TEST(RendererTest, PictureOutsideClipIsNotDrawn) {
    Renderer renderer(100, 100);
    bool isDrawn = false;
    Node window;
    window.setContentSize({50, 50});
    window.setClipping(true);
    auto& hidden = window.add(std::make_shared<Sprite>(std::make_shared<Texture>(
        [&isDrawn](float) {
            isDrawn = true;
            return Pixels{10, 10, std::vector<uint8_t>(400, 255)};
        },
        Size{10, 10})));
    // The flag is not reset, so the place outside the clip must be tried first.
    const auto drawAt = [&](Vec place) {
        hidden.setPosition(place);
        renderer.begin();
        window.visit(renderer, {{1, 0, 0, -1, 0, 100}});
        return isDrawn;
    };
    // Centred at 70, the picture spans 65 to 75 and misses the clip, which ends at 50. At 54 it
    // starts at 49, and a strip of one pixel is enough to need it.
    EXPECT_FALSE(drawAt({70, 25}));
    EXPECT_TRUE(drawAt({54, 25}));
}

// The game doesn't stand still while it draws all pictures again.
TEST(RendererTest, OldPicturesAreStretchedUntilNewOnesAreReady) {
    const FrozenClock clock;
    Renderer renderer(400, 100);
    renderer.setVisibleHeight(100);
    std::vector<float> scales;
    Node row;
    for (int i = 0; i < 3; ++i) {
        const auto slow = std::make_shared<Texture>(
            [&scales](float scale) {
                scales.push_back(scale);
                Clock::advance(0.03);
                return Pixels{10, 10, std::vector<uint8_t>(400, 255)};
            },
            Size{10, 10});
        row.add(std::make_shared<Sprite>(slow)).setPosition(50 + 100 * static_cast<float>(i), 50);
    }
    const auto draw = [&](bool isHurried) {
        // Clearing the list first makes each call return just the scales requested in its own
        // frame.
        scales.clear();
        renderer.begin(isHurried);
        const float scale = renderer.scale();
        row.visit(renderer, {{scale, 0, 0, -scale, 0, 100}});
        renderer.end();
        return scales;
    };
    // Even in a hurried frame, all three are drawn although they take 90 ms, because these
    // textures are not patient.
    EXPECT_EQ(draw(true), (std::vector{1.f, 1.f, 1.f}));  // there are no old pictures yet
    renderer.updateSize();
    // Showing 200 units on 100 pixels halves the scale, so the pictures made for scale 1 no longer
    // match. The next frame makes do with them, and the following frames replace one each.
    renderer.setVisibleHeight(200);
    EXPECT_TRUE(draw(true).empty()) << "the first frame appears at once";
    EXPECT_EQ(draw(true), std::vector{0.5f});
    // The third picture is at 250, 50. At scale 0.5 that is column 125 and row 100 - 25 = 75.
    EXPECT_EQ(renderer.readPixels().rgba[(75 * 400 + 125) * 4], 255) << "the last picture is visible";
    EXPECT_EQ(draw(true), std::vector{0.5f});
    EXPECT_EQ(draw(false), std::vector{0.5f});  // a frame that is saved as a file contains only new pictures
    EXPECT_TRUE(draw(true).empty());
}

TEST(RendererTest, FrameIsDrawnOnlyIfItDiffersFromTheLastOne) {
    Renderer renderer(100, 100);
    const auto square = [](uint8_t light) {
        return std::make_shared<Texture>([light](float) { return Pixels{10, 10, std::vector<uint8_t>(400, light)}; },
                                         Size{10, 10});
    };
    Node window;
    window.setContentSize({50, 50});
    auto& sprite = window.add(std::make_shared<Sprite>(square(255)));
    // The picture reaches from 45 to 55 in height and so sticks out of the window, which ends at
    // 50. Once the window clips, the upper half disappears. That is why row 48 is checked before
    // the changes and row 52 after them.
    sprite.setPosition(45, 50);
    const auto draw = [&] {
        renderer.begin();
        window.visit(renderer, {{1, 0, 0, -1, 0, 100}});
        // The result of end() tells whether the frame had to be drawn.
        return renderer.end();
    };
    const auto lightAt = [&](size_t x, size_t y) { return renderer.readPixels().rgba[(y * 100 + x) * 4]; };
    EXPECT_TRUE(draw());
    EXPECT_FALSE(draw());
    EXPECT_EQ(lightAt(45, 48), 255);
    // The changes add up, since none is taken back before the loop ends. After each one, the first
    // frame must be drawn and an identical second one must not.
    const std::vector<std::pair<const char*, std::function<void()>>> changes{
        {"moved", [&] { sprite.setPosition(46, 50); }},      {"tinted", [&] { sprite.setColor({200, 255, 255}); }},
        {"faded", [&] { sprite.setOpacity(200); }},          {"turned", [&] { sprite.setRotation(30); }},
        {"turned further", [&] { sprite.setRotation(40); }}, {"clipped", [&] { window.setClipping(true); }},
        {"asked for", [&] { renderer.redraw(); }},
    };
    for (const auto& [name, change] : changes) {
        SCOPED_TRACE(name);
        change();
        EXPECT_TRUE(draw());
        EXPECT_FALSE(draw());
    }
    // The new texture often gets the address of the old one.
    sprite.setRotation(0);
    sprite.setOpacity(255);
    sprite.setColor(kWhite);
    for (const uint8_t light : {255, 100, 255}) {
        // Letting go of the old texture first allows the new one to take its address. A comparison
        // of addresses alone would then miss the change.
        sprite.setTexture(nullptr);
        sprite.setTexture(square(light));
        EXPECT_TRUE(draw());
        // The value fills all four bytes, so the picture of 100 is also transparent with alpha
        // 100. Over the background this gives 14 + 86 * 100 / 255, about 47.
        EXPECT_NEAR(lightAt(45, 52), light == 255 ? 255 : 0x0E + (100 - 0x0E) * 100 / 255, 2);
    }
    // readPixels() draws a frame for which end() is never called. So the next frame must be drawn, even if it equals
    // the last one that was shown.
    sprite.setVisible(false);
    renderer.begin();
    window.visit(renderer, {{1, 0, 0, -1, 0, 100}});
    EXPECT_EQ(lightAt(45, 52), 0x0E);
    sprite.setVisible(true);
    EXPECT_TRUE(draw());
    EXPECT_EQ(lightAt(45, 52), 255);
}

TEST(RendererTest, TextureReleasedWhileDrawingIsStillShown) {
    struct Drawing : Node {
        void draw(Renderer& renderer, const DrawState& state) override {
            // The texture is gone as soon as draw() returns, before the frame is finished. The
            // renderer must therefore keep what it needs of it until then.
            Texture texture([](float) { return Pixels{10, 10, std::vector<uint8_t>(400, 255)}; }, Size{10, 10});
            renderer.drawTexture(state, texture, {0, 0, 10, 10});
        }
    };
    Renderer renderer(20, 20);
    Drawing drawing;
    renderer.begin();
    drawing.visit(renderer, {{1, 0, 0, -1, 0, 20}});
    renderer.end();
    EXPECT_EQ(renderer.readPixels().rgba[(15 * 20 + 5) * 4], 255);
}

// Without this, SDL refuses the ground of the home screen on some graphics cards.
TEST(RendererTest, PictureIsStretchedIfItWouldBeLargerThanGraphicsCardAllows) {
    constexpr int kLargest = 100;
    constexpr float kMargin = 5.3f;
    Renderer renderer(300, 200);
    renderer.limitTextures(kLargest);
    renderer.setVisibleHeight(200);
    for (const float width : {250.f, 143.7f, 60.f}) {
        SCOPED_TRACE(width);
        std::vector<int> drawn;  // the width of each picture with its margin, in pixels
        Sprite picture(std::make_shared<Texture>(
            [&drawn, width](float scale) {
                Canvas canvas({width, 40}, scale, kMargin);
                canvas.box(0, 0, width, 40);
                canvas.fill(kWhite);
                const Pixels pixels = canvas.take();
                // Recording the width at each request shows both how large the picture was made
                // and how often.
                drawn.push_back(pixels.width);
                return pixels;
            },
            Size{width, 40}, kMargin));
        picture.setPosition(150, 100);
        for (int frame = 0; frame < 2; ++frame) {
            renderer.begin();
            picture.visit(renderer, {{1, 0, 0, -1, 0, 200}});
            renderer.end();
        }
        // The second frame must reuse the reduced picture. If the renderer compared its scale with
        // the unlimited one, it would draw the picture again in each frame.
        ASSERT_EQ(drawn.size(), 1u);
        EXPECT_LE(drawn[0], kLargest);
        // The picture may not be made much smaller than needed: the two wide ones must use at
        // least 92 of the 100 pixels, and the one of 60 must keep its full resolution.
        EXPECT_GE(drawn[0], std::min(kLargest - 8, static_cast<int>(width)));
        const Pixels seen = renderer.readPixels();
        int white = 0;
        // Counts the white pixels in the middle row. Stretching must bring the picture back to its
        // full width, while the transparent margin does not count.
        for (size_t x = 0; x < 300; ++x) white += seen.rgba[(100 * 300 + x) * 4] > 128;
        EXPECT_NEAR(white, width, 4);
    }
}

TEST(RendererTest, PicturesShownLongestAgoAreFreedAndComeBack) {
    const auto square = [](Color color, int& drawn) {
        return std::make_shared<Sprite>(std::make_shared<Texture>(
            [color, &drawn](float scale) {
                ++drawn;
                Canvas canvas({10, 10}, scale);
                canvas.box(0, 0, 10, 10);
                canvas.fill(color);
                return canvas.take();
            },
            Size{10, 10}));
    };
    int drawnVisible = 0, drawnHidden = 0;
    Node window;
    window.add(square(rgb(0x20C040), drawnVisible)).setPosition(10, 40);
    auto& hidden = window.add(square(rgb(0xC04020), drawnHidden));
    hidden.setPosition(30, 40);
    auto& other = window.add(std::make_shared<Sprite>());
    // Together, these need 112 MB. That is more than the renderer keeps for a small window.
    std::vector<std::shared_ptr<Texture>> large;
    for (int i = 0; i < 7; ++i)
        large.push_back(std::make_shared<Texture>(
            [](float) { return Pixels{2000, 2000, std::vector<uint8_t>(16'000'000, 255)}; }, Size{10, 10}));

    const std::vector<std::pair<float, bool>> looks{{1.f, true}, {2.f, false}};  // scale, grey
    std::vector<Pixels> expected;
    for (const auto& [scale, isGray] : looks) {
        hidden.setGray(isGray);
        // These pictures come from renderers with nothing to free, so they show how the window
        // should look after the hidden square has returned.
        expected.push_back(draw(window, 100, 100, scale));
    }
    Renderer renderer(100, 100);
    float scale = 1;
    const auto show = [&] {
        renderer.setVisibleHeight(100 / scale);
        renderer.begin();
        window.visit(renderer, {{scale, 0, 0, -scale, 0, 100}});
        renderer.end();
    };
    show();
    for (size_t i = 0; i < looks.size(); ++i) {
        SCOPED_TRACE(testing::Message() << "scale " << looks[i].first << (looks[i].second ? ", grey" : ""));
        drawnVisible = drawnHidden = 0;
        hidden.setVisible(false);
        // Each large texture is shown for one frame while the hidden square is not, so the square
        // becomes the one shown longest ago. The green square is in each frame and must survive.
        for (const auto& texture : large) {
            other.setTexture(texture);
            show();
        }
        EXPECT_EQ(drawnVisible, 0);
        other.setTexture(nullptr);
        hidden.setVisible(true);
        hidden.setGray(looks[i].second);
        // The scale changes only after drawnVisible has been checked, because a new scale makes
        // the green square be drawn again as well.
        scale = looks[i].first;
        show();
        EXPECT_EQ(drawnHidden, 1);
        EXPECT_EQ(renderer.readPixels().rgba, expected[i].rgba);
    }
    // The sprite has already let go of its texture, so this releases the last owners of the large
    // ones. Being hidden for one frame must then not cost the square its picture, and the counter
    // stays at 1.
    large.clear();
    for (const bool isVisible : {false, true}) {
        hidden.setVisible(isVisible);
        show();
    }
    EXPECT_EQ(drawnHidden, 1) << "there is enough memory again";
}
