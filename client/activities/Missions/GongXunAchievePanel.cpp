/*
 * Shows the missions for merit or prestige together with a bar of reward boxes. The dialog sets
 * only the title and the help text and puts a GongXunTabNode for the same type into its page. On
 * entering, that node observes AchieveManager, asks for the missions and draws what the manager
 * already has. Later notifications go through refresh(), which updates the box bar first, because
 * the flags for taken boxes are built from the ids that the bar leaves in m_boxes.
 */
#include "Missions/GongXunAchievePanel.h"

#include <algorithm>

#include "Missions/AchieveItemView.h"
#include "Rewards/CommonBox.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

REGISTER_DIALOG(GongXunAchievePanel, "Achieve.GongXunAchievePanel");
REGISTER_DIALOG(WeiWangAchievePanel, "Achieve.WeiWangAchievePanel");
REGISTER_VIEW(GongXunTabNode, "Achieve.GongXunTabNode");

GongXunAchievePanel::GongXunAchievePanel(AchieveType type) : m_type(type) {
    fileName = "MenuScene/NodeUI/TaskMeritoriousBg";
}

void GongXunAchievePanel::initNode() {
    const bool isMerit = m_type == AchieveType::kGongXun;
    need<Label>("title").setString(Serialize::text(isMerit ? "achieve_GongXun_1" : "achieve_WeiWang_1"));
    HelpTips::explainOnTap(need("help"), Serialize::text(isMerit ? "gongxun_task_help" : "achieve_WeiWang_5"));
    need("page").add(create<GongXunTabNode>(m_type)).setPlacement({});
}

void GongXunTabNode::initNode() {
    need<CommonBox>("box").setDescription(
        Serialize::text(m_type == AchieveType::kGongXun ? "achieve_GongXun_2_c" : "achieve_WeiWang_2_c"));
    if (m_type == AchieveType::kWeiWang) need<Label>("tip.note").setString(Serialize::text("achieve_WeiWang_note"));
}

void GongXunTabNode::onEnter() {
    NodeUI::onEnter();
    observe(AchieveManager::instance());
    AchieveManager::instance().onGetAchieveInfoRequest(m_type);
    refresh();
}

// The boxes for prestige depend on the type of the war and the level of its map, so the server sends their ids.
void GongXunTabNode::showBoxBar() {
    auto& bar = need<CommonBox>("box");
    AchieveManager& missions = AchieveManager::instance();
    std::vector<const BoxRow*> boxes;
    if (m_type == AchieveType::kGongXun) {
        boxes = boxesOf<MeritoriousMissionBoxConfig>();
    } else {
        // Ids without a row in the table are skipped, so m_boxes holds just the boxes that can be
        // drawn.
        for (const auto& [id, isTaken] : missions.getWeiWangBoxList()) {
            if (const auto box = LegionWarMissionBoxConfig::find(id)) boxes.push_back(box);
        }
    }
    std::vector<int> ids;
    for (const BoxRow* box : boxes) ids.push_back(box->id);
    // Stores the new ids and compares them with the old ones. With {1, 2} before and after, the
    // bar isn't built again; refresh() still updates its total and taken flags.
    if (std::exchange(m_boxes, ids) == ids) return;
    if (m_type == AchieveType::kGongXun)
        showBoxes(
            bar, boxes, [](const BoxRow& box) { return Serialize::format("achieve_GongXun_4", box.points); },
            [&missions](const BoxRow& box) { missions.onGetGongXunBoxRewardRequest(box.id); });
    else
        showBoxes(
            bar, boxes,
            [&missions](const BoxRow& box) {
                return Serialize::format("achieve_WeiWang_4", missions.getGongXun(AchieveType::kWeiWang), box.points);
            },
            [&missions](const BoxRow& box) { missions.onGetWeiWangBoxRewardRequest(box.id); });
}

void GongXunTabNode::refresh() {
    showBoxBar();
    const AchieveManager& missions = AchieveManager::instance();
    std::vector<bool> taken;
    // The flags must be in the order of m_boxes, because setValue() gets no ids. showBoxBar() has
    // just read the ids from the same list, so at() finds them.
    for (const int id : m_boxes)
        taken.push_back(m_type == AchieveType::kGongXun ? missions.hasGongXunBoxReward(id)
                                                        : missions.getWeiWangBoxList().at(id));
    need<CommonBox>("box").setValue(missions.getGongXun(m_type), taken);
    std::vector<Achieve> achieves;
    if (missions.getGongXun(m_type) < missions.getMaxGongXun())
        achieves = missions.getCurGongXunAchieveWithSort(m_type);
    // Puts missions with a reward to take at the top and otherwise keeps the order: open A,
    // finished B, open C, finished D becomes B, D, A, C.
    if (m_type == AchieveType::kGongXun) std::ranges::stable_partition(achieves, &Achieve::isFinished);
    showRows<AchieveItemView>(need("scrollView"), achieves);
}
