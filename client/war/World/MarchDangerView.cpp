/*
 * Keeps a warning about enemy marches to one city up to date. Adding a march, removing a known one
 * and entering the view all lead to refresh(), which prunes the list and then either calls the
 * remove handler or shows the count with the shortest time and sets a timer for its next run.
 */
#include "World/MarchDangerView.h"

#include "Registry.h"
#include "Util/TimeText.h"
#include "platform/Label.h"

REGISTER_VIEW(MarchDangerView, "World.MarchDangerView");

void showDanger(const Node& view, const std::string& city, size_t marches, int64_t leftTime) {
    if (auto* name = view.find<Label>("name1")) name->setString(city);
    view.need<Label>("number").setString("×" + std::to_string(marches));
    view.need<Label>("time").setString(formatTime("H:M:S", leftTime));
}

void MarchDangerView::init() {
    View::init();
    Node& layout = loadLayout(m_args.isOnMap ? "LegionScene/NodeUI/LegionDangerous" : "GameScene/NodeUI/MarchDanger");
    setContentSize(layout.getContentSize());
    layout.setPlacement({.left = 0, .bottom = 0});
    layout.onTap([this] {
        if (m_onTouch) m_onTouch(m_args.cityId);
    });
}

void MarchDangerView::addArmy(const MarchArmy& march) {
    // Drop the entry with the same id first, so that an updated march isn't counted twice.
    std::erase_if(m_args.armyList, [&march](const MarchArmy& known) { return known.id == march.id; });
    m_args.armyList.push_back(march);
    refresh();
}
void MarchDangerView::removeArmy(int64_t id) {
    if (std::erase_if(m_args.armyList, [id](const MarchArmy& known) { return known.id == id; }) > 0) refresh();
}

void MarchDangerView::refresh() {
    std::vector<MarchArmy>& marches = m_args.armyList;
    // Marches that have arrived leave the list here, even without a call of removeArmy().
    std::erase_if(marches, [](const MarchArmy& march) { return march.getLeftTime() == 0 || !march.isEnemyToMyCity(); });
    if (marches.empty()) {
        if (m_onRemove) m_onRemove(m_args.cityId);
        return;
    }
    const MarchArmy& first = std::ranges::min(marches, {}, &MarchArmy::endTime);
    showDanger(*this, WorldCity::getNameOf(m_args.cityId), marches.size(), first.getLeftTime());
    setTimer(1, [this] { refresh(); }, "refresh");
}
