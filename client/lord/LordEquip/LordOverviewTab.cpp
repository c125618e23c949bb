/*
 * Draws the left side that the pages share and keeps the selected position. Each refresh marks the
 * positions through the page's getMark, adds up the score and then hands over to the page's
 * refreshRight. Taps lead to choose, which changes the selection and refreshes; changes to the
 * equipment, the depot or the player arrive through the observers and end in the same refresh.
 */
#include "LordEquip/LordOverviewTab.h"

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Offices/Courtier.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Sprite.h"

// Sets the grey state both ways, because the same cell is reused when a piece is put on or taken
// off.
void showWorn(ItemNode& cell, const GameLordEquipPos& pos) {
    const int worn = pos.getEquipId();
    cell.initItem(worn > 0 ? worn : pos.getNormalEquipId());
    cell.setShowGray(worn == 0);
}

void showWornName(Label& name, const GameLordEquipPos& pos) {
    if (pos.getEquipId() > 0) return showItemName(name, pos.getEquipId());
    name.setString(pos.getName());
    name.setColorId("Gray");
}

// A page calls this first from its own initNode. The refresh at the end already runs the page's
// getMark and refreshRight, so these can't rely on anything that the page sets up after this call.
void LordOverviewTab::initNode() {
    for (const auto& [number, pos] : LordEquipManager::instance().getPositions()) {
        Node& place = need("item" + std::to_string(number));
        place.need<ItemNode>("icon").setTouchEnable(false);
        place.need<ItemNode>("icon").hideMark();
        // Keeps the number and looks the position up on the tap, so no reference into the
        // manager's data is held.
        place.onTap([this, number] { choose(mustExist(LordEquipManager::instance().getPos(number))); });
    }
    showLord(need<Sprite>("zhugong"));
    need("pingfen.icongongming").onTap([] { g_scene->openDialog("Awake.LordEquipMasterPanel"); });
    refresh();
}

void LordOverviewTab::initListener() {
    observe(LordEquipManager::instance());
    observe(DepotManager::instance());
    observe(GamePlayer::instance());
}

// A locked position can't become the selected one; the tip names the lord's level that opens it.
void LordOverviewTab::choose(const GameLordEquipPos& pos) {
    if (pos.isLock()) return void(g_scene->showTips(Serialize::format("achieve_MainPanel_1_c", pos.getLvLimit())));
    m_selectPos = pos.getPos();
    refresh();
}

void LordOverviewTab::refresh(bool hasGrown) {
    int64_t score = 0;
    for (const auto& [number, pos] : LordEquipManager::instance().getPositions()) {
        refreshPos(pos);
        // Locked positions add nothing to the score.
        if (!pos.isLock()) score += pos.getAttrScore(pos.getEquipId());
    }
    need<Label>("pingfen.numpingfen").setString(Serialize::fill("%d", score));
    refreshRight(hasGrown);
}

void LordOverviewTab::refreshPos(const GameLordEquipPos& pos) {
    const Node& place = need("item" + std::to_string(pos.getPos()));
    const bool isLocked = pos.isLock();
    // getMark isn't asked about a locked position, so pages needn't handle that case. The level
    // stays 0 and the marks stay off.
    const Mark mark = isLocked ? Mark{.hint = std::to_string(pos.getLvLimit()) + Serialize::text("Awake_OverviewTab_1"),
                                      .hintColor = "New3"}
                               : getMark(pos);
    auto& cell = place.need<ItemNode>("icon");
    showWorn(cell, pos);
    cell.setToEquip(mark.level, 0);
    place.need("choose").setVisible(isCanSelectLeft() && !isLocked && pos.getPos() == m_selectPos);
    place.need("lock").setVisible(isLocked);
    place.need("tip").setVisible(!mark.hint.empty());
    place.need<Label>("tip.text").setString(mark.hint);
    place.need<Label>("tip.text").setColorId(mark.hintColor);
    place.need("raise").setVisible(mark.canRise);
    refreshRedDot(cell, mark.hasDot);
}
