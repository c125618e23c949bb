/*
 * Shows one formation as a row with its leader, soldiers and state, and redraws it when the map
 * reports a change of a troop or formation. The row holds only the map and the formation number
 * and looks the formation up each time. Taps either open the editor or move the running map scene
 * to the troop's march or city. Other wars can override the state text, the editor and the
 * reaction for a troop that is nowhere on the map.
 */
#include "WarMap/LegionBianDuiView.h"

#include <algorithm>

#include "Serialize.h"
#include "Util/FindIn.h"
#include "WarMap/GameMapManager.h"
#include "WarMap/LegionBianDuiEditPanel.h"
#include "WarMap/LegionCardView.h"
#include "WarMap/WarMapScene.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

REGISTER_VIEW(LegionBianDuiView, "Map.LegionBianDuiView");

LegionBianDuiView::LegionBianDuiView(Args args) : m_args(args) { fileName = "LegionScene/NodeUI/LegionPreviewlist"; }

const LegionBianDui* LegionBianDuiView::getModel() const { return warMap(m_args.map).getBianDui(m_args.biandui); }

void LegionBianDuiView::onEnter() {
    observe(warMap(m_args.map));
    NodeView::onEnter();
}

void LegionBianDuiView::initNode() {
    setAnchorPoint({0, 0});
    // A formation without heroes still opens the editor, so the player can fill it. Only a missing
    // formation ignores the tap.
    need("bg").onTap([this] {
        if (getModel()) openEditor();
    });
    need("content.icon").onTap([this] { focusTroop(); });
}

void LegionBianDuiView::refreshNode() {
    const LegionBianDui* team = getModel();
    // The leader decides between the two looks of the row: a missing formation and one without a
    // leader both show the empty one.
    const LegionCard* leader = team ? team->getLeader() : nullptr;
    need("content").setVisible(leader != nullptr);
    need("empty").setVisible(!leader);
    if (!leader) return;
    // A formation with a leader must also have a troop; the rest of the row is drawn from it.
    const LegionTroop& troop = mustExist(team->getTroop());
    showPortrait(need<Sprite>("content.icon"), *leader);
    need<Label>("content.name").setString(team->getName());
    refreshState(troop);
    // A maximum of at least 1 avoids a division by zero. A troop with 300 of 1200 soldiers gets 25
    // percent.
    const auto max = static_cast<float>(std::max<int64_t>(troop.getTotalMaxHp(), 1));
    need<ProgressBar>("content.hp").setPercent(static_cast<float>(troop.getTotalHp()) / max * 100);
}

void LegionBianDuiView::refreshState(const LegionTroop& troop) {
    need<Label>("content.state")
        .setRichText(getLegionTroopStateColor(troop.getState()) + warMap(m_args.map).getCityName(troop.getCityId()) +
                     getLegionTroopStateText(troop.getState()));
}

void LegionBianDuiView::openEditor() const {
    g_scene->openDialog<LegionBianDuiEditPanel>({.map = m_args.map, .pos = m_args.biandui});
}

void LegionBianDuiView::onNowhere(const LegionTroop& troop) const {
    // A troop that is marching but has no march id gets no tip, since it doesn't need refilling.
    if (troop.getState() != LegionTroopState::kMarch) g_scene->showTipByKey("LegionTroops_refillFirst");
}

void LegionBianDuiView::focusTroop() const {
    const LegionBianDui* team = getModel();
    const LegionTroop* troop = team ? team->getTroop() : nullptr;
    if (!troop) return;
    WarMapScene* scene = WarMapScene::running();
    // The march is checked first, so a troop with both a march and a city is shown on its way. If
    // no map scene is running, the tap does nothing.
    if (troop->getMarchId() > 0) {  // a march with soldiers or ore
        if (scene) scene->focuseMarch(troop->getMarchId());
    } else if (troop->getCityId() > 0) {
        if (scene) scene->focuseCity(troop->getCityId());
    } else {
        onNowhere(*troop);
    }
}
