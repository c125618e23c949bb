#include "Equip/EquipDisplay.h"

#include <string>

#include "Equip/EquipTables.h"
#include "platform/Label.h"
#include "platform/Marks.h"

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
