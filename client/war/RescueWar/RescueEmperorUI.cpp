/*
 * Adapts the shared overlay of war maps to the rescue war. The base class's init() runs first, so
 * that the help button, the covers and the narrow layout work on nodes that are already there. The
 * other methods answer questions of the base class.
 */
#include "RescueWar/RescueEmperorUI.h"

#include <nlohmann/json.hpp>

#include "RescueWar/RescuBianDui.h"
#include "RescueWar/RescuBoxAndRank.h"
#include "Scene.h"

void RescueEmperorUI::init() {
    WarMapUI::init();
    need("smallmap.help").onTap([] { g_scene->openDialog("RescueEmperor.RescueWarRulePanel"); });
    cover({"kills", "rank"});
    if (isNarrow()) {  // on tablets, the warnings get a line of their own
        need("Dangerous").setPlacement({.right = 220, .top = 86});
        need("broadcast").setPlacement({.left = 222, .right = 220, .top = 126});
        need("kills").setContentSize({224, 56});
        need("kills").setPlacement({.left = 272, .top = 8});
        need("rank").setPlacement({.left = 8, .top = 126});
        need("chat_node").setContentSize({230, 50});
        need("chat_node").setPlacement({.left = 8, .bottom = 2});
    }
    m_csNode->addChild(create<RescuBoxAndRank>(*m_csNode));
}

std::shared_ptr<Node> RescueEmperorUI::createFormationList() const { return create<RescuBianDuiNode>(); }

std::vector<const char*> RescueEmperorUI::getNormalGroups() const {
    return {"player_info", "chat_node", "goto", "smallmap", "biandui", "kills", "rank"};
}

// Has to fit the positions in init(). A narrow screen counts 220, the right margin of "Dangerous"
// there; a wide one counts 528 + 220 = 748.
float RescueEmperorUI::getWidthBesideDangers() const {
    constexpr float kLordAndKills = 528, kMap = 220;
    return isNarrow() ? kMap : kLordAndKills + kMap;
}
