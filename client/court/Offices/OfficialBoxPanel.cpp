/*
 * Lists the TreasureConfig rows that belong to kWuWang, the last row of the table first. The list
 * is filled once in initNode() and doesn't depend on the state of the court.
 */
#include <ranges>

#include "Dialog.h"
#include "Item/ItemNode.h"
#include "Offices/GameOfficialPosition.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/Text.h"
#include "platform/ScrollView.h"
#include "shared/court/OfficialTables.h"

// A list of the gifts of the court (御礼一览). No button opens this dialog.
class OfficialBoxPanel : public Dialog {
public:
    OfficialBoxPanel() { fileName = "MenuScene/NodeUI/OfficialAwardGiftList"; }

protected:
    void initNode() override {
        HelpTips::explainOnTap(need("help"), Serialize::text("Official_BoxPanel_1"));
        auto& list = need<ScrollView>("scrollView");
        for (const TreasureConfig& row : TreasureConfig::rows() | std::views::reverse) {
            if (row.official_id != OfficialType::kWuWang) continue;
            constexpr Size kRoom{148, 110};
            auto holder = std::make_shared<Node>();
            // The holder gives each entry the same room, whatever the size of the item. The item
            // sits at (74, 63), 8 off the centre in height.
            holder->setContentSize(kRoom);
            auto& cell = holder->add(create<ItemNode>(row.prop_id));
            cell.setPosition(kRoom.width / 2, kRoom.height / 2 + 8);
            cell.showName();
            // Only rows marked as precious show their number.
            if (row.precious_prop) cell.setCustomCount("X" + Text::formatCount(row.number));
            list.pushNode(holder, kRoom);
        }
    }
};

REGISTER_DIALOG(OfficialBoxPanel, "Official.OfficialBoxPanel");
