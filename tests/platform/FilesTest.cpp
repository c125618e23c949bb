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
    void SetUp() override { Files::setWritablePath((folder / "player").string()); }
    void TearDown() override {
        Files::setSearchPaths(usual);
        fs::remove_all(folder);
    }
    void write(const std::string& name, const std::string& text) {
        fs::create_directories((folder / name).parent_path());
        std::ofstream(folder / name) << text;
    }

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
    EXPECT_EQ(Files::loadRecord("Guide")["step"], 1);
}

// The file may be inaccessible only for a moment.
TEST_F(FilesTest, UnreadableRecordIsNotOverwritten) {
    ASSERT_TRUE(Files::saveRecord("Guide", {{"step", 1}}));
    const fs::path file = folder / "player/Guide", away = folder / "player/away";
    fs::rename(file, away);
    fs::create_symlink(file, file);
    EXPECT_TRUE(Files::loadRecord("Guide").empty());
    fs::rename(away, file);
    EXPECT_FALSE(Files::saveRecord("Guide", {{"step", 2}}));
    EXPECT_EQ(Files::loadRecord("Guide")["step"], 1);
    EXPECT_TRUE(Files::saveRecord("Guide", {{"step", 2}}));
}

TEST_F(FilesTest, JsonWithMoreThanSixtyFourLevelsIsRefused) {
    const auto nested = [](size_t levels) { return std::string(levels, '[') + std::string(levels, ']'); };
    EXPECT_TRUE(Files::parse(nested(64)).is_array());
    EXPECT_TRUE(Files::parse(nested(65)).is_discarded());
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
    EXPECT_EQ(Files::list("texts"), (std::vector<std::string>{"texts/Hero.json", "texts/UI.json"}));
}

// Managers keep pointers to the rows of tables.
TEST_F(FilesTest, LoadedDataStaysWhenSearchFoldersChange) {
    static int loads = 0;
    static FileCache<int> cache([] { return ++loads; });
    const int loaded = *cache;
    Files::setSearchPaths({folder.string()});
    EXPECT_EQ(*cache, loaded);
}

TEST_F(FilesTest, MissingPictureIsFoundInNewSearchFolder) {
    write("images/new.ppm", "P3 1 1 255 0 0 0\n");
    EXPECT_EQ(TextureCache::get("new.ppm"), nullptr);
    Files::setSearchPaths({folder.string()});
    TextureCache::removeUnused();
    EXPECT_NE(TextureCache::get("new.ppm"), nullptr);
    TextureCache::removeUnused();
}

// The substitute is blue, 8 x 8, and has a white overlay in its upper left corner.
TEST_F(FilesTest, FinalPictureGetsSizeAndOverlayOfSubstitute) {
    const Color blue = rgb(0x0000FF), red = rgb(0xFF0000), none = rgb(0);
    const auto fill = [](Color color, float size) {
        return [=](Canvas& canvas) {
            canvas.box(0, 0, size, size);
            canvas.fill(color);
        };
    };
    constexpr float kSize = 8, kMargin = 1;
    const auto substitute =
        std::make_shared<Texture>(Texture::Drawing{fill(blue, kSize), fill(kWhite, 2)}, Size{kSize, kSize}, kMargin);
    // Twice as wide as high and red. The edge can be transparent.
    const auto wide = [](uint8_t alpha) {
        constexpr int kWidth = 32, kHeight = 16;
        Pixels picture{kWidth, kHeight, std::vector<uint8_t>(4 * kWidth * kHeight)};
        for (int i = 0; i < kWidth * kHeight; ++i) {
            const int x = i % kWidth, y = i / kWidth;
            const bool isEdge = x == 0 || x == kWidth - 1 || y == 0 || y == kHeight - 1;
            picture.rgba[4 * i] = 255;
            picture.rgba[4 * i + 3] = isEdge ? alpha : 255;
        }
        return picture;
    };
    write("images/damaged.png", "no picture");
    savePicture(wide(255), (folder / "images/opaque.png").string());
    savePicture(wide(0), (folder / "images/cut-out.png").string());
    Files::setSearchPaths({folder.string()});
    const struct {
        const char* file;
        Color middle, above;
    } cases[] = {{"opaque.png", red, red}, {"cut-out.png", red, none}, {"damaged.png", blue, blue}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.file);
        const auto texture = TextureCache::get(c.file, substitute);
        EXPECT_EQ(texture->size(), substitute->size());
        const Pixels pixels = texture->draw(1);
        ASSERT_EQ(pixels.width, kSize + 2 * kMargin);
        const auto colorAt = [&](size_t x, size_t y) {
            const uint8_t* pixel = &pixels.rgba[4 * ((y + pixels.margin) * pixels.width + x + pixels.margin)];
            return Color{pixel[0], pixel[1], pixel[2]};
        };
        EXPECT_EQ(colorAt(4, 4), c.middle);
        EXPECT_EQ(colorAt(4, 0), c.above);
        EXPECT_EQ(colorAt(0, 0), kWhite);
    }
    EXPECT_EQ(TextureCache::get("opaque.png")->size(), (Size{16, 8}));
    TextureCache::removeUnused();
}
