/*
 * Two small views that count down marches, each from a layout and a timer that ticks once a
 * second. Every tick asks the map again, so the views hold an id and no pointer to a march. When
 * there is nothing left to show, the last text stays, and taking the view away is left to its
 * owner.
 */
#include "Map/LegionMarchView.h"

#include <algorithm>

#include "Map/LegionMapManager.h"
#include "Map/WarMapScene.h"
#include "Util/TimeText.h"
#include "platform/Label.h"

void LegionMarchView::onEnter() {
    // The layout is loaded once, though the view may enter more than once.
    if (!m_csNode) {
        setContentSize(loadLayout("LegionScene/NodeUI/LegionMarchingItem").getContentSize());
        m_csNode->setPlacement({.left = 0, .bottom = 0});
    }
    setTimer(
        1, [this] { refresh(); }, "refresh", Timer::kForever);
    refresh();
}

void LegionMarchView::refresh() {
    const WarMap& map = LegionMapManager::instance();
    const LegionMarch* march = map.getMarch(m_march);
    if (!march) return;
    m_csNode->need<Label>("target").setString(map.getCityName(march->getToCity()));
    m_csNode->need<Label>("costtime").setString(formatTime("H:M:S", march->getLeftTime()));
}

void LegionMarchDangerView::onEnter() {
    if (!m_csNode) {
        setContentSize(loadLayout("LegionScene/NodeUI/LegionDangerous").getContentSize());
        m_csNode->setPlacement({.left = 0, .bottom = 0});
    }
    // The city is captured by value, so the tap needs nothing of this view.
    onTap([city = m_city] {
        if (WarMapScene* scene = WarMapScene::running()) scene->focuseCity(city);
    });
    setTimer(
        1, [this] { refresh(); }, "refresh", Timer::kForever);
    refresh();
}

void LegionMarchDangerView::refresh() {
    const WarMap& map = LegionMapManager::instance();
    const auto marches = map.getMarchList(
        [this](const LegionMarch& march) { return march.getToCity() == m_city && march.isEnemyToOur(); });
    if (marches.empty()) return;
    m_csNode->need<Label>("name1").setString(map.getCityName(m_city));
    m_csNode->need<Label>("number").setString("×" + std::to_string(marches.size()));
    // The minimum needs a list that is not empty, which the return above ensures. With 90, 40 and
    // 300 seconds left, the view shows ×3 and counts from 40.
    const LegionMarch* first = std::ranges::min(marches, {}, &LegionMarch::getLeftTime);
    m_csNode->need<Label>("time").setString(formatTime("H:M:S", first->getLeftTime()));
}
