/*
 * Fills and hides the condition lines of a panel and gives a building's picture to a sprite.
 */
#include "Territory/TerrUtil.h"

#include "Territory/TerrBuild.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

void TerrUtil::colorCondText(Node& panel, int line, bool isMet, const std::string& label, const std::string& value) {
    auto& text = panel.need<Label>("condition" + std::to_string(line));
    text.setVisible(true);
    // Both texts are escaped, so a tag such as <R0> within them can't change the colours.
    text.setRichText("<A5>" + Label::escape(label) + "　" + (isMet ? "<A1>" : "<R0>") + Label::escape(value));
}

void TerrUtil::hideCondText(Node& panel) {
    // A panel may lack either line; find then gives null.
    for (const char* line : {"condition1", "condition2"}) {
        if (Node* text = panel.find(line)) text->setVisible(false);
    }
}

void TerrUtil::setBuildingImage(Sprite& image, const TerrBuild& build) { image.setImage(build.getImage()); }
