#include "platform/Layout.h"

#include <filesystem>
#include <fstream>

#include "platform/Files.h"
#include "platform/Flow.h"
#include "platform/Label.h"
#include "support/GameTest.h"

namespace {

// Layouts that a test writes itself.
class LayoutTest : public GameTest {
protected:
    void TearDown() override {
        Files::setSearchPaths({"data"});
        GameTest::TearDown();
    }

    // The tree of a layout of 400 x 300 with this content, as a part of the scene.
    Node& show(const std::string& content) {
        const auto folder = std::filesystem::path(Files::writablePath()) / "layouts";
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "Sample.xml") << "<Layout w=\"400\" h=\"300\">\n" << content << "\n</Layout>";
        Files::setSearchPaths({"data", Files::writablePath()});
        return scene().add(Layout::load("Sample"));
    }
};

std::string boxOf(const Node& node) { return node.getBoundingBox().toString(); }

}  // namespace

TEST_F(GameTest, EveryLayoutLoads) {
    const auto files = Files::list("layouts");
    EXPECT_FALSE(files.empty());
    for (const std::string& file : files) {
        SCOPED_TRACE(file);
        Layout::load(file.substr(std::string("layouts/").size()));
    }
}

TEST_F(LayoutTest, ANodeLiesByTheEdgesItWasGiven) {
    const struct {
        const char* attributes;
        Rect box;
    } cases[] = {
        {"w='100' h='40'", {150, 130, 100, 40}},
        {"w='100' h='40' left='10' top='20'", {10, 240, 100, 40}},
        {"w='100' h='40' right='10' bottom='20'", {290, 20, 100, 40}},
        {"w='100' h='40' dx='5' dy='7'", {155, 137, 100, 40}},
        {"left='10' right='30' top='20' bottom='50'", {10, 50, 360, 230}},
        {"left='100'", {100, 0, 300, 300}},
        {"w='100' h='40' left='0' bottom='0' scale='0.5'", {0, 0, 50, 20}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.attributes);
        EXPECT_EQ(boxOf(show("<Node name='it' " + std::string(c.attributes) + "/>").need("it")), c.box.toString());
    }
}
