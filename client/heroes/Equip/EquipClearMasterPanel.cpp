/*
 * Shows how far a hero's equipment has come towards the shared bonuses, with one tab for
 * strengthening and one for washing. Selecting a tab draws the pieces at once from data the client
 * already has, and then requests the level of the bonus. The reply arrives in
 * updateEquipMasterAttr, which fills the block `info` with the current and the next level. Both
 * paths depend on m_select: it decides which values the pieces show and which replies are
 * accepted.
 */
#include "Equip/EquipClearMasterPanel.h"

#include <nlohmann/json.hpp>

#include "Elements/Rows.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

REGISTER_DIALOG(EquipClearMasterPanel, "Equip.EquipClearMasterPanel");

namespace {

// The number of the enum value is part of the node's name, so the values and the names in the
// layout have to change together.
std::string keyOf(const char* key, EquipMasterType type) { return key + std::to_string(static_cast<int>(type)); }

// Shows a level of the bonus. `color` is for its title and its values.
template <class Row>
void showBonus(Node& block, const Row& row, EquipMasterType type, const std::string& titleKey,
               const std::string& color) {
    const std::string& name =
        Serialize::text(type == EquipMasterType::kStrength ? "equip_master_name_1" : "equip_master_name_2");
    auto& title = block.need<Label>("title");
    // The text for a bonus that isn't active yet takes only the name, while the other titles also
    // take the level.
    title.setString(titleKey == "equip_master_closed" ? Serialize::format(titleKey, name)
                                                      : Serialize::format(titleKey, name, row.id));
    title.setColorId(color);
    block.need<Label>("need").setString(Serialize::format(
        type == EquipMasterType::kStrength ? "equip_master_need_1" : "equip_master_need_2", row.level_min));
    const std::pair<int, double> attributes[] = {row.Attribute1, row.Attribute2, row.Attribute3, row.Attribute4};
    // The layout decides how many lines there are: the loop ends at the first missing "attr" node.
    // Lines beyond row.number are hidden, so that no values of an earlier level remain. With
    // number = 2 and four lines, attr1 and attr2 are filled, and attr3 and attr4 disappear.
    for (size_t i = 0; auto* line = block.find<Fact>("attr" + std::to_string(i + 1)); ++i) {
        const bool isUsed = i < std::size(attributes) && static_cast<int>(i) < row.number;
        line->setVisible(isUsed);
        if (!isUsed) continue;
        const auto& [attrId, value] = attributes[i];
        const AttrText text = getAttrStr(attrId, value);
        line->need<Label>("caption").setString(text.name);
        line->setValue(text.value);
        line->setValueColor(color);
    }
}

// Chooses one or two levels to show. With a table of 10 rows, level 0 shows row 1 alone as a
// preview, level 4 shows rows 4 and 5, and level 10 or more shows row 10 alone as complete. The
// highest level is taken from the number of rows, so the levels have to run from 1 without gaps.
template <class Config>
void showBonuses(Node& info, EquipMasterType type, int level) {
    const int top = static_cast<int>(Config::rows().size());
    const bool isSingle = level <= 0 || level >= top;
    const auto now = Config::find(isSingle ? (level <= 0 ? 1 : top) : level);
    const auto next = isSingle ? nullptr : Config::find(level + 1);
    // If only one level is shown, it gets the whole height.
    const float room = info.getContentSize().height, half = info.need("num2").getContentSize().height;
    // The height of `num2` is never changed here, so it can serve as the measure for `num1`, which
    // an earlier call may have enlarged to the whole block.
    info.need("num1").setContentSize({info.getContentSize().width, isSingle ? room : half});
    info.need("num1").setVisible(now != nullptr);
    info.need("num2").setVisible(next != nullptr);
    if (now)
        showBonus(info.need("num1"), *now, type,
                  level <= 0     ? "equip_master_closed"
                  : level >= top ? "equip_master_full"
                                 : "equip_master_level",
                  level <= 0     ? "New8"
                  : level >= top ? "A1"
                                 : "A0");
    if (next) showBonus(info.need("num2"), *next, type, "equip_master_level", "A2");
}

// Returns the sum of the stars of all washed attributes, and the highest possible sum for the same attributes.
std::pair<int, int> starsOf(const Equip& equip) {
    int best = 0;
    for (const auto& [slot, washId] : equip.getClearList()) {
        // An id without a row adds nothing. The maximum can therefore be 0, for example for a
        // piece without washed attributes, and showPieces has to allow for that.
        if (const auto row = FoundationAttributeConfig::find(washId)) best += row->getBest().star_level;
    }
    return {equip.getClearTotalLevel(), best};
}

}  // namespace

void EquipClearMasterPanel::initNode() {
    for (const EquipMasterType type : {EquipMasterType::kStrength, EquipMasterType::kClear}) {
        Node& tab = need(keyOf("tab", type));
        // Evaluated once while the dialog is built; the lock icon and the tap handler share the
        // result, so they always agree.
        const bool isLocked =
            type == EquipMasterType::kClear && GamePlayer::instance().getLevel() < HeroUtil::ClearOpenLevel;
        tab.need("suo").setVisible(isLocked);
        tab.onTap([this, type, isLocked] {
            if (isLocked)
                g_scene->showTips(Serialize::format("equip_levelLock", HeroUtil::ClearOpenLevel));
            else
                select(type);
        });
    }
    need("info").setVisible(false);
    // Has to come before select, which sends the request: the reply reaches this dialog only as an
    // observer.
    observe(EquipManager::instance());
    select(m_select);
}

// Sets m_select first, because showPieces reads it and updateEquipMasterAttr compares replies with
// it. Without a hero nothing is requested, and the pieces are shown as missing.
void EquipClearMasterPanel::select(EquipMasterType type) {
    m_select = type;
    for (const EquipMasterType other : {EquipMasterType::kStrength, EquipMasterType::kClear})
        setButtonSelected(need(keyOf("tab", other)), other == type);
    need<Label>("title").setString(
        Serialize::text(type == EquipMasterType::kStrength ? "equip_master_title_1" : "equip_master_title_2"));
    showPieces();
    if (const Hero* hero = HeroManager::instance().getHero(m_args.heroId))
        EquipManager::instance().onReqEquipMaster(hero->getUid(), type);
}

void EquipClearMasterPanel::showPieces() {
    const Hero* hero = HeroManager::instance().getHero(m_args.heroId);
    constexpr const char* kNames[] = {"HeroGrow_weapon", "HeroGrow_clothes", "HeroGrow_horse"};
    // The slot number is used for the node's name and, less 1, as the index into kNames. A further
    // slot therefore needs both a node in the layout and a name in the array.
    for (int pos = EquipPos::kWeapons; pos <= EquipPos::kMax; ++pos) {
        const Equip* equip = hero ? EquipManager::instance().getEquip(hero->getEquipUid(pos)) : nullptr;
        const Node& node = need("nodeEquip.equip" + std::to_string(pos));
        for (const char* part : {"item", "proLv", "jindutiao"}) node.need(part).setVisible(equip != nullptr);
        if (!equip) {
            auto& name = node.need<Label>("name");
            name.setString(Serialize::format("equip_master_missing", Serialize::text(kNames[pos - 1])));
            name.setColorId("R0");
            continue;
        }
        const bool isStrength = m_select == EquipMasterType::kStrength;
        const auto [value, max] =
            isStrength ? std::pair(equip->getStrengthLv(), HeroUtil::kMaxStrengthLv) : starsOf(*equip);
        auto& cell = node.need<ItemNode>("item");
        cell.initItem(equip->getEquipId());
        if (isStrength) cell.setToEquip(equip->getStrengthLv(), equip->getLevel());
        showItemName(node.need<Label>("name"), equip->getEquipId());
        node.need<Label>("proLv").setString(std::to_string(value) + "/" + std::to_string(max));
        // With 12 of 40 possible stars the label reads "12/40" and the bar stands at 30 percent. A
        // maximum of 0 gives an empty bar instead of a division by zero.
        node.need<ProgressBar>("jindutiao").setPercent(max > 0 ? 100.f * float(value) / float(max) : 0);
    }
}

void EquipClearMasterPanel::updateEquipMasterAttr(EquipMasterType type, int level) {
    // Drops a late reply for the tab the player has just left; its levels would otherwise appear
    // under the title of the other tab.
    if (type != m_select) return;
    need<Label>("title1").setString(
        Serialize::text(type == EquipMasterType::kStrength ? "equip_master_progress_1" : "equip_master_progress_2"));
    Node& info = need("info");
    info.setVisible(true);
    // The two tables are separate types but share the field names that showBonus reads. A field
    // renamed in one of them breaks the template for that table.
    if (type == EquipMasterType::kStrength)
        showBonuses<ReinforcementImpactConfig>(info, type, level);
    else
        showBonuses<AffinationImpactConfig>(info, type, level);
}
