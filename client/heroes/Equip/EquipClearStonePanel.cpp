/*
 * Offers packs from AffinationStoreConfig for ingots. The dialog first shows all packs without a
 * limit and requests the numbers already bought; updateBuyNumber then stores what is left in
 * m_left, which the buy buttons consult at each tap.
 */
#include "Equip/EquipClearStonePanel.h"

#include <algorithm>

#include "Item/ItemRow.h"
#include "Serialize.h"
#include "Store/StoreItemView.h"
#include "Util/FindIn.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(EquipClearStonePanel, "Equip.EquipClearStonePanel");

namespace {
std::string packName(int pack) { return "pack" + std::to_string(pack); }
}  // namespace

void EquipClearStonePanel::initNode() {
    constexpr int kPacks = 3;
    // The number of a pack names its node and is also its key in the table; a node without a row
    // is hidden.
    for (int pack = 1; pack <= kPacks; ++pack) {
        Node& node = need(packName(pack));
        const auto row = AffinationStoreConfig::find(pack);
        node.setVisible(row != nullptr);
        if (!row) continue;
        node.need<ItemRow>("items").show(rewardsOf(row->reward));
        showDiscount(node, row->discount);
        node.need("limit").setVisible(false);
        node.need<Button>("buy").setPrice(Theme::drawing("ingot"), std::to_string(row->price));
        node.need("buy").onTap([this, pack] {
            // A pack without an entry counts as available. This covers unlimited packs and the
            // time before the reply.
            if (valueIn(m_left, pack, 1) <= 0)
                g_scene->showTipByKey("equip_stone_out");
            else
                EquipManager::instance().onReqStoneBuy(pack);
        });
    }
    observe(EquipManager::instance());
    EquipManager::instance().onReqStoneData();
}

void EquipClearStonePanel::updateBuyNumber(const std::map<int, int>& bought) {
    for (const auto& [pack, count] : bought) {
        const auto row = AffinationStoreConfig::find(pack);
        Node* node = find(packName(pack));
        // A limit of 0 stands for an unlimited pack, which gets no entry in m_left and no label.
        if (!row || !node || row->limit_frequency == 0) continue;
        // With a limit of 5 and 3 bought, 2 are left; with 6 bought the result is 0, not -1.
        const int left = m_left[pack] = std::max(0, row->limit_frequency - count);
        auto& limit = node->need<Label>("limit");
        limit.setVisible(true);
        limit.setString(Serialize::format("Store_limit", left, row->limit_frequency));
        limit.setColorId(left > 0 ? "New3" : "R0");
        node->need<Button>("buy").setEnabledLook(left > 0);
    }
}
