/*
 * Checks saved records, the limits of the JSON parser, the lookup in search folders and how
 * finished pictures are combined with drawings. The fixture places everything in a temporary
 * folder, with records in "player". Lookups go through the search paths in order, so tests write
 * their files first and then set the paths. TextureCache is shared by the process, and tests that
 * use it end by removing unused pictures.
 */
#include "platform/Files.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>

#include "platform/Canvas.h"
#include "platform/Texture.h"

namespace fs = std::filesystem;

namespace {

class FilesTest : public testing::Test {
protected:
    // Nothing here creates the folder, so Files has to do so before the first record can be saved.
    void SetUp() override { Files::setWritablePath((folder / "player").string()); }
    void TearDown() override {
        Files::setSearchPaths(usual);
        fs::remove_all(folder);
    }
    void write(const std::string& name, const std::string& text) {
        fs::create_directories((folder / name).parent_path());
        std::ofstream(folder / name) << text;
    }

    // Taken before a test changes the paths, since members are initialized before SetUp.
    const std::vector<std::string> usual = Files::searchPaths();
    const fs::path folder = fs::temp_directory_path() / ("warlords-files-" + std::to_string(getpid()));
};

}  // namespace

TEST_F(FilesTest, SavedRecordIsReadUnchanged) {
    const nlohmann::json record{{"7000001", {{"name", "刘备"}, {"levels", {1, 2, 3}}}}};
    EXPECT_TRUE(Files::saveRecord("HeroData", record));
    EXPECT_EQ(Files::loadRecord("HeroData"), record);
    EXPECT_TRUE(Files::loadRecord("Guide").empty());
}

TEST_F(FilesTest, DamagedRecordIsMovedAsideAndCanBeSavedAgain) {
    // An empty file, JSON that breaks off and bytes that aren't text. From the second round on, an
    // older ".damaged" file is already there and must not prevent the move.
    for (const char* text : {"", "{\"level\": 4", "\x01\xff\x02"}) {
        write("player/HeroData", text);
        EXPECT_TRUE(Files::loadRecord("HeroData").empty());
        EXPECT_FALSE(fs::exists(folder / "player/HeroData"));
        EXPECT_TRUE(fs::exists(folder / "player/HeroData.damaged"));
    }
    EXPECT_TRUE(Files::saveRecord("HeroData", {{"level", 5}}));
    EXPECT_EQ(Files::loadRecord("HeroData")["level"], 5);
}

TEST_F(FilesTest, FailedSaveReturnsFalseAndKeepsOldRecord) {
    ASSERT_TRUE(Files::saveRecord("Guide", {{"step", 1}}));
    fs::create_directories(folder / "player/Guide.new");  // a folder with this name prevents writing the new file
    EXPECT_FALSE(Files::saveRecord("Guide", {{"step", 2}}));
    // The old record survives because the new one is first written to Guide.new and not into Guide
    // itself.
    EXPECT_EQ(Files::loadRecord("Guide")["step"], 1);
}

// The file may be inaccessible only for a moment.
TEST_F(FilesTest, UnreadableRecordIsNotOverwritten) {
    ASSERT_TRUE(Files::saveRecord("Guide", {{"step", 1}}));
    const fs::path file = folder / "player/Guide", away = folder / "player/away";
    fs::rename(file, away);
    // A link to itself exists but can't be opened, not even by root, for whom removed permissions
    // would have no effect.
    fs::create_symlink(file, file);
    EXPECT_TRUE(Files::loadRecord("Guide").empty());
    // Replaces the link by the real record, so the file is readable again.
    fs::rename(away, file);
    // The last load failed, so the caller holds an empty record, and saving it would destroy the
    // real one. After the successful load below, saving works again.
    EXPECT_FALSE(Files::saveRecord("Guide", {{"step", 2}}));
    EXPECT_EQ(Files::loadRecord("Guide")["step"], 1);
    EXPECT_TRUE(Files::saveRecord("Guide", {{"step", 2}}));
}

TEST_F(FilesTest, JsonWithMoreThanSixtyFourLevelsIsRefused) {
    // nested(2) gives "[[]]".
    const auto nested = [](size_t levels) { return std::string(levels, '[') + std::string(levels, ']'); };
    EXPECT_TRUE(Files::parse(nested(64)).is_array());
    EXPECT_TRUE(Files::parse(nested(65)).is_discarded());
    // Brackets inside a string don't count as levels, and the escaped quote doesn't end the
    // string. Its length is 99 brackets, the quote and the brace, which makes 101.
    EXPECT_EQ(Files::parse("{\"a\": \"" + std::string(99, '[') + "\\\"{\"}")["a"].get<std::string>().size(), 101u);
    EXPECT_TRUE(Files::parse("{").is_discarded());
}

TEST_F(FilesTest, FilesOfUpdateReplaceInstalledFiles) {
    write("data/texts/UI.json", "old");
    write("data/texts/Hero.json", "old");
    write("Update/texts/UI.json", "new");
    Files::setSearchPaths({(folder / "Update").string(), (folder / "data").string()});
    EXPECT_EQ(Files::read("texts/UI.json"), "new");
    EXPECT_EQ(Files::read("texts/Hero.json"), "old");
    // The list merges both folders in sorted order and names UI.json once, although both have it.
    EXPECT_EQ(Files::list("texts"), (std::vector<std::string>{"texts/Hero.json", "texts/UI.json"}));
}

// Managers keep pointers to the rows of tables.
TEST_F(FilesTest, LoadedDataStaysWhenSearchFoldersChange) {
    static int loads = 0;
    // The loader returns a higher number on each run, so a second load would show up as a changed
    // value.
    static FileCache<int> cache([] { return ++loads; });
    const int loaded = *cache;
    Files::setSearchPaths({folder.string()});
    EXPECT_EQ(*cache, loaded);
}

TEST_F(FilesTest, MissingPictureIsFoundInNewSearchFolder) {
    // A picture of one black pixel, in a format that can be written as plain text.
    write("images/new.ppm", "P3 1 1 255 0 0 0\n");
    EXPECT_EQ(TextureCache::get("new.ppm"), nullptr);
    Files::setSearchPaths({folder.string()});
    // The failed lookup above must not be remembered after this call, or the new folder would not
    // be searched.
    TextureCache::removeUnused();
    EXPECT_NE(TextureCache::get("new.ppm"), nullptr);
    TextureCache::removeUnused();
}

// The subject of the drawing is blue. Behind it, the ground is green, and the right column remains free. The upper left
// corner has a white overlay.
TEST_F(FilesTest, FinalPictureReplacesOnlySubjectOfDrawing) {
    const Color blue = rgb(0x0000FF), red = rgb(0xFF0000), green = rgb(0x00FF00);
    constexpr float kSize = 8, kMargin = 1;
    // The painter copies color and size, because it runs after this call has returned.
    const auto fill = [](Color color, float size) {
        return [=](Canvas& canvas) {
            canvas.box(0, 0, size, size);
            canvas.fill(color);
        };
    };
    const auto ground = [=](Canvas& canvas) {
        fill(green, kSize)(canvas);
        // The clip covers columns 0 to 6 and still applies when the subject is drawn, which keeps
        // column 7 green.
        canvas.box(0, 0, kSize - 1, kSize);
        canvas.clip();
    };
    const auto draw = [&](const Rect& place) {
        return std::make_shared<Texture>(
            Texture::Layers{.subject = fill(blue, kSize), .ground = ground, .overlay = fill(kWhite, 2), .place = place},
            Size{kSize, kSize}, kMargin);
    };
    // Saves a red picture, twice as wide as high. Its edge is transparent above the row `opaque`.
    const auto save = [&](int opaque, const char* file) {
        constexpr int kWidth = 32, kHeight = 16;
        Pixels picture{kWidth, kHeight, std::vector<uint8_t>(4 * kWidth * kHeight)};
        for (int i = 0; i < kWidth * kHeight; ++i) {
            const int x = i % kWidth, y = i / kWidth;
            const bool isEdge = x == 0 || x == kWidth - 1 || y == 0 || y == kHeight - 1;
            // The vector starts with zeros, so only red and alpha have to be set.
            picture.rgba[4 * i] = 255;
            // With opaque 0 the whole edge is solid, with 1 only the top row is transparent, and
            // with 16 the whole edge is.
            picture.rgba[4 * i + 3] = isEdge && y < opaque ? 0 : 255;
        }
        savePicture(picture, (folder / "images" / file).string());
    };
    write("images/damaged.png", "no picture");
    save(0, "card.png");
    save(1, "head.png");  // its shoulders touch the edge at three sides
    save(16, "thing.png");
    Files::setSearchPaths({folder.string()});
    // A picture with a solid edge covers the whole drawing and ignores the place. Others are
    // fitted: 32 x 16 becomes 8 x 4, which centered fills rows 2 to 5, so row 3 is red and rows 0
    // and 6 show the ground. In the place {0, 4, 8, 4} it fills rows 4 to 7, so only row 6 is red.
    // A damaged file leaves the drawing as it was.
    const struct {
        const char* file;
        Rect place;
        Color top, middle, bottom;
    } cases[] = {{"card.png", {}, red, red, red},           {"head.png", {}, green, red, green},
                 {"thing.png", {}, green, red, green},      {"thing.png", {0, 4, 8, 4}, green, green, red},
                 {"card.png", {0, 4, 8, 4}, red, red, red}, {"damaged.png", {}, blue, blue, blue}};
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.file) + " " + c.place.toString());
        const auto texture = TextureCache::get(c.file, draw(c.place));
        EXPECT_EQ(texture->size(), (Size{kSize, kSize}));
        const Pixels pixels = texture->draw(1);
        // At scale 1 the 8 columns and a margin of 1 on both sides give 10.
        ASSERT_EQ(pixels.width, kSize + 2 * kMargin);
        const auto colorAt = [&](size_t x, size_t y) {
            // Skips the margin: (0, 0) is the pixel in row 1 and column 1, at byte 4 * (10 + 1) =
            // 44.
            const uint8_t* pixel = &pixels.rgba[4 * ((y + pixels.margin) * pixels.width + x + pixels.margin)];
            return Color{pixel[0], pixel[1], pixel[2]};
        };
        EXPECT_EQ(colorAt(4, 0), c.top);
        EXPECT_EQ(colorAt(4, 3), c.middle);
        EXPECT_EQ(colorAt(4, 6), c.bottom);
        EXPECT_EQ(colorAt(7, 3), green);
        EXPECT_EQ(colorAt(0, 0), kWhite);
    }
    // Without a drawing the picture keeps its own proportions, with two pixels per unit.
    EXPECT_EQ(TextureCache::get("card.png")->size(), (Size{16, 8}));
    TextureCache::removeUnused();
}
