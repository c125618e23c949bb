/*
 * Turns washing data into texts and coloured nodes, and finds the reason why a piece can't be
 * washed yet. One colour, looked up from the number of stars, is used for the digits, the picture
 * and the attribute text alike. Nothing is stored here.
 */
#include "Equip/EquipDisplay.h"

#include <string>

#include "Elements/Marks.h"
#include "Equip/Equip.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "shared/heroes/EquipTables.h"
#include "shared/heroes/HeroUtil.h"

std::string EquipWash::getRefusal(const Equip& equip) {
    if (GamePlayer::instance().getLevel() < HeroUtil::ClearOpenLevel)
        return Serialize::format("equip_tips_lock", HeroUtil::ClearOpenLevel);
    // Checked before the slots, so the player isn't told to strengthen a piece that can never be
    // washed.
    if (!equip.isWashable()) return Serialize::text("equip_wash_never");
    const bool hasSlot = AffinationFactorConfig::getOpenSlots(equip.getStrengthLv()) > 0;
    return hasSlot ? "" : Serialize::format("equip_wash_first", AffinationFactorConfig::getStrengthFor(1));
}

void EquipWash::showStar(Node& parent, int star, const char* number, const char* picture) {
    const int color = StarColorConfig::getColor(star);
    auto& label = parent.need<Label>(number);
    label.setString(std::to_string(star));
    label.setColorId("Q" + std::to_string(color));
    parent.need<LevelStar>(picture).setQuality(color);
}

void EquipWash::showAttribute(Node& parent, int washId) {
    const auto row = FoundationAttributeConfig::find(washId);
    // An id without a row leaves the children as they are.
    if (!row) return;
    showStar(parent, row->star_level);
    auto& text = parent.need<Label>("text");
    text.setString("：" + row->attribute_desc);
    text.setColorId("Q" + std::to_string(StarColorConfig::getColor(row->star_level)));
}
