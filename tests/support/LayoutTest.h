#pragma once

#include <filesystem>
#include <fstream>
#include <string>

#include "platform/Files.h"
#include "platform/Layout.h"
#include "support/GameTest.h"

// Layouts that a test writes itself.
class LayoutTest : public GameTest {
protected:
    void TearDown() override {
        Files::setSearchPaths({"data"});
        GameTest::TearDown();
    }

    // The tree, samples included, of a layout of 400 x 300 with this content, as a part of the scene.
    Node& show(const std::string& content) {
        const auto folder = std::filesystem::path(Files::writablePath()) / "layouts";
        std::filesystem::create_directories(folder);
        std::ofstream(folder / "Sample.xml") << "<Layout w=\"400\" h=\"300\">\n" << content << "\n</Layout>";
        Files::setSearchPaths({"data", Files::writablePath()});
        const Layout::Samples samples;
        return scene().add(Layout::load("Sample"));
    }
};
