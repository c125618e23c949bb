#pragma once

#include <string>

#include "platform/Layout.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

// A fixture for tests that write their own layouts.
class LayoutTest : public GameTest {
protected:
    // Shows a layout of 400 x 300 with this content in the scene, with the sample texts and pictures of its nodes.
    Node& show(const std::string& content) {
        m_files.write("layouts/Sample.xml", "<Layout w=\"400\" h=\"300\">\n" + content + "\n</Layout>");
        const Layout::Samples samples;
        return scene().add(Layout::load("Sample"));
    }

    OwnFiles m_files;
};
