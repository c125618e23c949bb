/*
 * Builds the scrolling list of formations beside a war map and keeps the counter above it up to
 * date. The rows are made once in initNode(), one for each formation the player may have, and each
 * is a registered view that gets the map and its formation number. Events of the map then refresh
 * only the counter here.
 */
#include "WarMap/LegionBianDuiNode.h"

#include <algorithm>

#include "UI/ViewUtil.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/MapPart.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"

void LegionBianDuiNode::addTeams() { addRows(warMap(m_args.map).getMaxBianDuiCount(), "LegionBianDuiView"); }

void LegionBianDuiNode::addRows(int count, const std::string& view) {
    constexpr Size kRow{180, 50};
    constexpr float kGap = 1, kTitle = 34;
    constexpr int kShown = 4;  // the player can scroll to the others
    constexpr Vec kPlace{5, 4};
    // The list is one to four rows high, each with its gap: 2 formations take 2 * 51 = 102, and 7
    // take 4 * 51 = 204 and scroll. With none, the space of one row remains.
    const Size shown{kRow.width, static_cast<float>(std::clamp(count, 1, kShown)) * (kRow.height + kGap)};
    setContentSize({getContentSize().width, kPlace.y + shown.height + kTitle});
    constexpr int kFirstRow = 10;  // the node of the first formation is called Node_10
    auto& list = add(std::make_shared<ScrollView>(shown));
    list.setPosition(kPlace);
    list.setGap(kGap);
    for (int slot = 1; slot <= count; ++slot) {
        const auto row = std::make_shared<Node>();
        row->setContentSize(kRow);
        addMapPart(*row, view, {{"map", static_cast<int>(m_args.map)}, {"biandui", slot}});
        list.pushNode(row);
        // Formation numbers start at 1, so the third row is called Node_12.
        row->setName("Node_" + std::to_string(kFirstRow + slot - 1));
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

void LegionBianDuiNode::initNode() {
    addTeams();
    constexpr float kStays = 30;
    Node& handle = need("zhanchu");
    // Slides the list by its width less 30, so that a strip stays on screen: a list 180 wide moves
    // by 150.
    ViewUtil::slideOnTap(handle, *this, {getContentSize().width - kStays, 0}, &handle.need("arrow"));
}
