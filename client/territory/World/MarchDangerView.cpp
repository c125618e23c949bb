/*
 * Shows how many enemy armies march to a city and counts down to the first arrival. Adding an army
 * and entering the scene both lead to refresh, which then keeps itself going by a timer.
 */
#include "World/MarchDangerView.h"

#include "Player/GamePlayer.h"
#include "Registry.h"
#include "Util/TimeText.h"
#include "platform/Label.h"

REGISTER_VIEW(MarchDangerView, "World.MarchDangerView");

void MarchDangerView::init() {
    View::init();
    Node& layout = loadLayout("GameScene/NodeUI/MarchDanger");
    setContentSize(layout.getContentSize());
    layout.setPlacement({.left = 0, .bottom = 0});
    need("bg").onTap([this] {
        if (m_onTouch) m_onTouch(m_cityId);
    });
}

void MarchDangerView::onEnter() { refresh(); }

void MarchDangerView::addArmy(const MarchArmy& march) {
    m_marchList.push_back(march);
    refresh();
}

void MarchDangerView::refresh() {
    const int64_t now = GamePlayer::instance().getServerTime();
    // An army counts as arrived in the very second of its endTime.
    std::erase_if(m_marchList, [now](const MarchArmy& march) { return march.endTime <= now; });
    if (m_marchList.empty()) {
        // Nothing follows the handler but the return, and no new timer is set.
        if (m_onRemove) m_onRemove(m_cityId);
        return;
    }
    const MarchArmy& first = std::ranges::min(m_marchList, {}, &MarchArmy::endTime);
    need<Label>("number").setString("×" + std::to_string(m_marchList.size()));
    need<Label>("time").setString(formatTime("H:M:S", first.endTime - now));
    setTimer(
        1, [this] { refresh(); }, "refresh");
}
