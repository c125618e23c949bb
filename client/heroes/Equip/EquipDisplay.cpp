#include "Equip/EquipDisplay.h"

#include <string>

#include "Hero/HeroDisplay.h"
#include "platform/Label.h"
#include "platform/Marks.h"

void showAttributeLines(Node& column, const Equip::Attributes& attributes) {
    std::vector<std::pair<int, double>> lines;
    for (const auto& [attrId, value] : attributes) lines.emplace_back(attrId, value);
    showAttributes(column, lines, false);
}

void EquipWash::showStar(Node& parent, int star, const char* number, const char* picture) {
    const int color = StarColorConfig::getColor(star);
    auto& label = parent.need<Label>(number);
    label.setString(std::to_string(star));
    label.setColorId("Q" + std::to_string(color));
    parent.need<LevelStar>(picture).setQuality(color);
}

void EquipWash::showAttribute(Node& parent, int washId) {
    const FoundationAttributeConfig* row = FoundationAttributeConfig::find(washId);
    if (!row) return;
    showStar(parent, row->star_level);
    auto& text = parent.need<Label>("text");
    text.setString("：" + row->attribute_desc);
    text.setColorId("Q" + std::to_string(StarColorConfig::getColor(row->star_level)));
}
