/*
 * Shows the player's formations in a war, one row for each slot he may have, with the number in
 * use out of the most. The rows are settled once in initNode; refreshNode rewrites only the count.
 */
#include "Map/LegionBianDuiNode.h"

#include "Map/GameMapManager.h"
#include "Map/MapPart.h"
#include "UI/ViewUtil.h"
#include "platform/Label.h"

namespace {
constexpr int kRows = 4, kFirstRow = 10;  // as the layout names them
}

void LegionBianDuiNode::initNode() {
    const int slots = warMap(m_args.map).getMaxBianDuiCount();
    for (int slot = 1; slot <= kRows; ++slot) {
        Node& row = need("Node_" + std::to_string(kFirstRow + slot - 1));
        // With at most 3 formations, Node_10 to Node_12 take slots 1 to 3 and Node_13 is hidden.
        // Slots beyond the fourth have no row.
        row.setVisible(slot <= slots);
        if (slot <= slots)
            addMapPart(row, "LegionBianDuiView", {{"map", static_cast<int>(m_args.map)}, {"biandui", slot}});
    }
}

void LegionBianDuiNode::onEnter() {
    observe(warMap(m_args.map));
    NodeView::onEnter();
}

void LegionBianDuiNode::refreshNode() {
    const WarMap& map = warMap(m_args.map);
    need<Label>("Text_25").setString(std::to_string(map.getBianDuiCount()) + "/" +
                                     std::to_string(map.getMaxBianDuiCount()));
}

void LegionBianDuiNode::initTouchEvent() {
    constexpr float kAway = 160;
    Node& handle = need("zhanchu");
    ViewUtil::slideOnTap(handle, *this, {kAway, 0}, &handle.need("arrow"));
}
