/*
 * Fills the dialog once with a row for each entry of AffinationMasterConfig, in the order of the
 * table, and highlights the entry whose level equals the one the caller passed.
 */
#include "Equip/EquipClearMasterInfoPanel.h"

#include "Equip/EquipDisplay.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/Theme.h"
#include "shared/heroes/EquipTables.h"

REGISTER_DIALOG(EquipClearMasterInfoPanel, "Equip.EquipClearMasterInfoPanel");

void EquipClearMasterInfoPanel::initNode() {
    need("closebutton").onTap([this] { close(); });
    for (const AffinationMasterConfig& level : AffinationMasterConfig::rows()) {
        Node& row = need("rows").add(Layout::load("GameScene/NodeUI/EquipClearMasterValueList"));
        row.need<ThemeBox>("bg").setLook(level.level == m_args.level ? Look::ListRowSelected : Look::ListRow);
        row.need<Label>("level").setString(std::to_string(level.level));
        // An entry without a positive requirement gets a dash, so that no 0 appears as if it were
        // an amount to reach.
        row.need<Label>("exp").setString(level.exp > 0 ? std::to_string(level.exp) : "—");
        EquipWash::showStar(row, level.minStar, "min", "minStar");
        EquipWash::showStar(row, level.maxStar, "max", "maxStar");
    }
}
