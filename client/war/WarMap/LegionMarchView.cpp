/*
 * Two small views that count down marches, one for a single march and one for all enemies on their
 * way to a city. They keep ids instead of pointers and ask the map again every second. When the
 * march or the enemies are gone, a refresh returns early and the last texts stay.
 */
#include "WarMap/LegionMarchView.h"

#include <algorithm>

#include "Util/TimeText.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/WarMapScene.h"
#include "World/MarchDangerView.h"
#include "platform/Label.h"

void LegionMarchView::initNode() {
    setTimer(1, [this] { refreshNode(); }, "refresh", Timer::kForever);
}

void LegionMarchView::refreshNode() {
    const WarMap& map = warMap(GameMapType::kLegionMap);
    const LegionMarch* march = map.getMarch(m_march);
    if (!march) return;
    need<Label>("target").setString(map.getCityName(march->getToCity()));
    need<Label>("costtime").setString(formatTime("H:M:S", march->getLeftTime()));
}

void LegionMarchDangerView::initNode() {
    // The handler gets its own copy of the city and looks for the scene at the time of the tap, as
    // there may be none.
    onTap([city = m_city] {
        if (WarMapScene* scene = WarMapScene::running()) scene->focuseCity(city);
    });
    setTimer(1, [this] { refreshNode(); }, "refresh", Timer::kForever);
}

void LegionMarchDangerView::refreshNode() {
    const WarMap& map = warMap(m_map);
    const auto marches = map.getMarchList(
        [this](const LegionMarch& march) { return march.getToCity() == m_city && march.isEnemyToOur(); });
    if (marches.empty()) return;
    // The minimum needs at least one march, which the return above ensures. With 90, 40 and 65
    // seconds left, the view shows 3 marches and 40 seconds.
    const LegionMarch* first = std::ranges::min(marches, {}, &LegionMarch::getLeftTime);
    showDanger(*this, map.getCityName(m_city), marches.size(), first->getLeftTime());
}
