/*
 * Writes requirement lines and a building's picture into existing nodes. colorCondText() makes its
 * line visible again, so hideCondText() has to run before the lines are written, not after.
 */
#include "Buildings/TerrUtil.h"

#include "Buildings/TerrBuild.h"
#include "Elements/Rows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

void TerrUtil::colorCondText(Node& panel, int line, bool isMet, const std::string& label, const std::string& value) {
    auto& row = panel.need<Fact>("condition" + std::to_string(line));
    row.setVisible(true);
    row.need<Label>("caption").setString(label);
    row.show(Label::escape(value), isMet);
}

void TerrUtil::hideCondText(Node& panel) {
    // Only these two lines are hidden, and a panel may lack either.
    for (const char* line : {"condition1", "condition2"}) {
        if (Node* text = panel.find(line)) text->setVisible(false);
    }
}

void TerrUtil::setBuildingImage(Sprite& image, const TerrBuild& build) { image.setImage(build.getImage()); }
