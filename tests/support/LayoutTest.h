#pragma once

#include <string>

#include "platform/Layout.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

// Layouts that a test writes itself.
class LayoutTest : public GameTest {
protected:
    // The tree, samples included, of a layout of 400 x 300 with this content, as a part of the scene.
    Node& show(const std::string& content) {
        m_files.write("layouts/Sample.xml", "<Layout w=\"400\" h=\"300\">\n" + content + "\n</Layout>");
        const Layout::Samples samples;
        return scene().add(Layout::load("Sample"));
    }

private:
    OwnFiles m_files;
};
