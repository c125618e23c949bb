/*
 * Checks how SVG pictures are found, coloured and placed, and how they stand in for missing
 * sprites and figures. Most tests write small files of their own, draw one node on a Screen and
 * compare single pixels with the colours in the file. One test goes through the real art files and
 * the lists that refer to them.
 */
#include "platform/Art.h"

#include <algorithm>
#include <filesystem>
#include <nlohmann/json.hpp>

#include "platform/Canvas.h"
#include "platform/Files.h"
#include "platform/Layout.h"
#include "platform/Renderer.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

namespace {

using nlohmann::json;

class ArtTest : public GameTest {
protected:
    void write(const std::string& name, const std::string& text) { m_files.write(name, text); }

private:
    OwnFiles m_files;
};

// Draws a node on an empty screen of 540 x 540 units and returns the colour at a position; y points upwards.
class Screen {
public:
    // The negative factor and the offset by the height turn the picture over, since y points
    // upwards for nodes but rows of pixels are counted from the top.
    explicit Screen(Node& node, int height = 540) : m_renderer(height, height) {
        const float scale = m_renderer.scale();
        m_renderer.begin();
        node.visit(m_renderer, {{scale, 0, 0, -scale, 0, static_cast<float>(height)}});
        m_pixels = m_renderer.readPixels();
    }
    // With a scale of 1 and a height of 540, y = 105 is in row 435. The position must be inside
    // the screen and y above 0, because y = 0 would give the row after the last one.
    Color at(float x, float y) const {
        const auto column = static_cast<size_t>(x * m_renderer.scale());
        const auto row = static_cast<size_t>(static_cast<float>(m_pixels.height) - y * m_renderer.scale());
        const uint8_t* p = &m_pixels.rgba[(row * size_t(m_pixels.width) + column) * 4];
        return {p[0], p[1], p[2]};
    }

private:
    Renderer m_renderer;
    Pixels m_pixels;
};

// A picture whose origin is at (0, 0). To the right of the origin, there is one square for each tone, one above the
// other.
constexpr const char* kSquares = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-10 -30 40 40">
    <style>.mid{color:#102030}.light{color:#405060}.dark{color:#708090}</style>
    <path class="mid" fill="currentColor" d="M0-10h10v10h-10z"/>
    <path class="light" fill="currentColor" d="M0-20h10v10h-10z"/>
    <path class="dark" fill="currentColor" d="M0-30h10v10h-10z"/></svg>)";

}  // namespace

TEST_F(ArtTest, EveryArtFileCanBeDrawnAndEveryReferencedFileExists) {
    int drawn = 0;
    for (const std::string& file : Files::list("art")) {
        SCOPED_TRACE(file);
        const std::filesystem::path path(file);  // in "art" or in a folder inside it
        // The folder also contains JSON lists, which can't be drawn.
        if (path.extension() != ".svg") continue;
        // The name keeps a folder inside "art" but loses the extension: "art/a/b.svg" becomes
        // "a/b".
        const std::string name = path.lexically_relative("art").replace_extension();
        Canvas canvas({80, 80}, 1);
        Art::paint(canvas, {name, "", 0.5f}, 40, 40);
        const std::vector<uint8_t> pixels = canvas.take().rgba;
        // A canvas on which nothing was painted has only zero bytes.
        EXPECT_TRUE(std::ranges::any_of(pixels, [](uint8_t value) { return value > 0; }));
        ++drawn;
    }
    // Without this check, the test would also pass if no files were found.
    EXPECT_GT(drawn, 200);
    const auto read = [](const char* list) {
        return json::parse(*Files::read(list)).get<std::map<std::string, std::string>>();
    };
    for (const auto& [part, emblem] : read("art/emblems.json")) EXPECT_TRUE(Art::exists("emblem-" + emblem)) << part;
    for (const auto& [character, emblem] : read("art/entries.json"))
        EXPECT_TRUE(Art::exists("entry-" + emblem)) << character;
    // Missions name a character, whose emblem is looked up in the other list, so both steps must
    // succeed.
    for (const auto& [type, character] : read("art/missions.json"))
        EXPECT_NE(Art::listed("entries", character), "") << type;
    for (const json& row : json::parse(*Files::read("art/drawings.json"))) {
        const std::string text = row[1];
        // A drawing with an asterisk is completed by a part of the requested name and can't be
        // checked on its own.
        if (text.find('*') == std::string::npos) EXPECT_TRUE(Theme::drawing(text)) << row;
    }
}

TEST_F(ArtTest, TonesReplaceColoursOfArtFile) {
    write("art/squares.svg", kSquares);
    // Tones are a known name, one colour, or three colours in the order middle, light and dark.
    // Any other text leaves the colours of the file as they are.
    const struct {
        const char* tones;
        uint32_t middle, light, dark;
    } cases[] = {{"", 0x102030, 0x405060, 0x708090},         {"attackers", 0x2F8A70, 0x9AD8BF, 0x174A3D},
                 {"quality6", 0xDB4432, 0xFFC6B4, 0x4E1410}, {"00FF00/0000FF/FF0000", 0x00FF00, 0x0000FF, 0xFF0000},
                 {"808080", 0x808080, 0xC6C6C6, 0x41403F},  // the light and the dark tone are computed from one colour
                 {"nobody", 0x102030, 0x405060, 0x708090},   {"red;fill:url(x)", 0x102030, 0x405060, 0x708090}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.tones);
        Art art("squares", c.tones);
        art.setPosition(100, 100);
        const Screen screen(art);
        // The origin of the picture is at (100, 100) and each square is 10 units high, so the
        // points at 105, 115 and 125 are the centres of the three squares.
        EXPECT_EQ(screen.at(105, 105), rgb(c.middle));
        EXPECT_EQ(screen.at(105, 115), rgb(c.light));
        EXPECT_EQ(screen.at(105, 125), rgb(c.dark));
    }
}

TEST_F(ArtTest, ArtOriginIsAtPositionWhenScaledOrMirrored) {
    write("art/squares.svg", kSquares);
    // In a layout 400 units high, top = 300 puts the first origin at (100, 100), and the scale
    // makes its squares 20 units wide. The second origin is at (300, 50), with squares that extend
    // to the left.
    write("layouts/Test/Art.xml", R"(<Layout w="400" h="400">
        <Art name="squares" left="100" top="300" scale="2"/>
        <Art name="other" art="squares" mirrored="1" right="100" bottom="50"/></Layout>)");
    const auto layout = Layout::load("Test/Art");
    // The lower left corner of the layout is now at that of the screen, so positions in both are
    // the same.
    layout->setAnchorPoint({0, 0});
    // The larger screen has 1.5 pixels for each unit, yet the same positions must show the same
    // colours.
    for (const int height : {540, 810}) {
        const Screen screen(*layout, height);
        EXPECT_EQ(screen.at(102, 102), rgb(0x102030));
        EXPECT_EQ(screen.at(118, 158), rgb(0x708090));
        EXPECT_EQ(screen.at(298, 52), rgb(0x102030));
        EXPECT_EQ(screen.at(292, 78), rgb(0x708090));
        // Just beyond each origin, on the side without squares, the background must be visible.
        EXPECT_EQ(screen.at(98, 102), screen.at(10, 10));
        EXPECT_EQ(screen.at(302, 52), screen.at(10, 10));
    }
}

TEST_F(ArtTest, MissingPictureIsReplacedByMatchingPattern) {
    write("art/squares.svg", kSquares);
    // The first matching row wins, so the special pattern for cities has to precede the general
    // one. The text matched by the asterisk is inserted into the drawing: "5" gives "quality5".
    write("art/drawings.json", R"([["Map/city_*.png", "squares"], ["Map/*.png", "squares:quality*:0.5"], "nonsense"])");
    const std::vector<std::string>& errors = expectErrors();
    EXPECT_EQ(Art::drawingOf("Map/city_3.png"), "squares");
    EXPECT_EQ(Art::drawingOf("Map/5.png"), "squares:quality5:0.5");
    EXPECT_EQ(Art::drawingOf("Map/city_.pn"), "");
    EXPECT_EQ(Art::drawingOf("Other/city_3.png"), "");
    EXPECT_EQ(errors.size(), 1u);  // for the row "nonsense"

    Sprite sprite("Map/5.png");
    // The view box measures 40 x 40 and the drawing asks for a scale of 0.5.
    EXPECT_EQ(sprite.getContentSize(), (Size{20, 20}));
}

TEST_F(ArtTest, ItemEmblemDependsOnEndOfName) {
    // The gift contains the name of the stone, but its ending decides. The word for fragments at
    // the end and a volume after the dot are passed over to find the item itself.
    const std::pair<const char*, const char*> cases[] = {{"精铁剑", "sword"},
                                                         {"强化石礼包", "gift"},
                                                         {"强化石", "stone-strong"},
                                                         {"青龙刀碎片", "glaive"},
                                                         {"枪谱·三卷", "manual-spear"},
                                                         {"某某", ""},
                                                         {"", ""}};
    for (const auto& [name, emblem] : cases) EXPECT_EQ(Art::emblemOf(name), emblem) << name;
}

TEST_F(ArtTest, MissingSoldierFigureHasColoursOfItsSide) {
    write("art/squares.svg", kSquares);
    // This picture has a fixed fill instead of a tone, so its colour is the same on both sides and
    // shows which file was used.
    write("art/squares-attack.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-10 -30 40 40">
        <path fill="#ABCDEF" d="M0-30h10v30h-10z"/></svg>)");
    write("art/drawings.json", R"([["figures/Soldier*", "squares"]])");
    const auto soldier = std::make_shared<Skeleton>("Soldier1");
    soldier->setPosition(100, 100);
    soldier->play("Stand", true);
    EXPECT_EQ(Screen(*soldier).at(105, 105), rgb(0x102030));
    soldier->setMirrored(true);
    // The mirrored figure extends to the left of its origin, hence x = 95, and has the colours of
    // the other side.
    EXPECT_EQ(Screen(*soldier).at(95, 105), rgb(0xC4452C));
    soldier->play("Attack");
    soldier->update(0.25f);
    // During an attack, the file whose name ends in "-attack" replaces the standing picture.
    EXPECT_EQ(Screen(*soldier).at(95, 105), rgb(0xABCDEF));
}

TEST_F(ArtTest, FileWithLargeEmbeddedPictureIsDrawn) {
    // Spaces in the data of a path have no meaning, so the shape stays a simple square, however
    // long the attribute is.
    const std::string spaces(10'000'001, ' ');  // an attribute as long as that of a picture of 7.5 MB
    write("art/large.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 -10 10 10">
        <path fill="#102030" d="M0-10h10v10h-10z)" +
                               spaces + "\"/></svg>");
    Art art("large");
    art.setPosition(100, 100);
    EXPECT_EQ(Screen(art).at(105, 105), rgb(0x102030));
}

TEST_F(ArtTest, PoseChangesStylesOfPicture) {
    write("art/rider.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="-10 -30 40 40">
        <style>.attack .horse{color:#ABCDEF}</style>
        <path class="horse" color="#102030" fill="currentColor" d="M0-30h10v30h-10z"/></svg>)");
    // The "@" passes the current action to the picture as a class. The rule for ".attack .horse"
    // then matches and overrides the colour attribute of the path.
    write("art/drawings.json", R"([["figures/Hero*", "rider@"]])");
    const auto hero = std::make_shared<Skeleton>("Hero1");
    hero->setPosition(100, 100);
    hero->play("Stand");
    EXPECT_EQ(Screen(*hero).at(105, 105), rgb(0x102030));
    hero->play("Attack");
    hero->update(0.25f);
    EXPECT_EQ(Screen(*hero).at(105, 105), rgb(0xABCDEF));
}

// A figure without a file once stayed too small if it was mirrored before its first action.
TEST_F(ArtTest, FigureHasFullSizeIfMirroredBeforeFirstAction) {
    // Neither name has a file or a drawing, so both figures use the general substitute. They
    // differ only in being mirrored before play().
    Skeleton plain("Unknown"), mirrored("Unknown");
    mirrored.setMirrored(true);
    for (Skeleton* figure : {&plain, &mirrored}) {
        figure->play("Stand", true);
        EXPECT_EQ(figure->getChildren().front()->getScale(), 1);
        EXPECT_GT(figure->getContentSize().height, 100);
    }
}
