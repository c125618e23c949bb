/*
 * Shows the pieces in the bag beside the worn ones and lets the player compare them, put on the
 * better ones in one tap or go to the recycling panel. Unlike the other pages, it has no selected
 * position: a tap on the left opens the comparison dialog. What counts as better comes from
 * LordEquipManager's getBetterEquips, which feeds the marks, the refusal and wearBest alike.
 */
#include <nlohmann/json.hpp>

#include "Item/ItemNode.h"
#include "LordEquip/LordOverviewTab.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Recycling/RecyclePanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// A piece of equipment in the bag. It is red if the lord's level is too low to wear it.
class LordOverviewItemView : public NodeView {
public:
    LordOverviewItemView() { fileName = "MenuScene/NodeUI/LordEquipAllBagItem"; }
    // The item must have a row in LordEquipConfig, since piece is used without a check.
    void setModel(const DepotManager::ItemPtr& item) {
        const auto piece = LordEquipConfig::find(item->getId());
        item->showIn(need<ItemNode>("item1"));
        need("zhezhaohong").setVisible(piece->level > GamePlayer::instance().getLevel());
        // Captures ids rather than the item. The worn piece is looked up on the tap, so the
        // comparison uses what is worn then; 0 is passed for an empty position.
        onTap([uid = item->getUid(), pos = piece->solt_id] {
            g_scene->openDialog(
                "Awake.LordEquipMasterContrastPanel",
                {{"equipId", uid}, {"posEquipId", LordEquipManager::instance().getPos(pos)->getEquipUid()}});
        });
    }

protected:
    // Keeps the icon from taking the touch, so that a tap on it reaches the whole row.
    void initNode() override { need<ItemNode>("item1").setTouchEnable(false); }
};

// The page with the equipment that the lord wears and the pieces in the bag.
class LordEquipWearTab : public LordOverviewTab {
public:
    LordEquipWearTab() { fileName = "MenuScene/NodeUI/LordEquipAllBag"; }

protected:
    void initNode() override;
    Mark getMark(const GameLordEquipPos& pos) const override;
    void choose(const GameLordEquipPos& pos) override;
    bool isCanSelectLeft() const override { return false; }
    void refreshRight(bool) override {
        // Evaluates the better pieces itself when called, instead of relying on a result from the
        // time of the refresh.
        const auto getRefusal = [] {
            return LordEquipManager::instance().getBetterEquips().empty() ? Serialize::text("LordEquip_noneBetter")
                                                                          : "";
        };
        onTapIf(need<Button>("zhuangbei"), getRefusal, wearBest);
        showRows<LordOverviewItemView>(need("scrollView"), LordEquipManager::instance().getAllEquipBagItem());
    }

private:
    static void wearBest();
};
REGISTER_VIEW(LordEquipWearTab, "Awake.LordEquipWearTab");

void LordEquipWearTab::initNode() {
    LordOverviewTab::initNode();
    need("pingfen").setVisible(true);
    need("fenjie").onTap([] {
        constexpr int kLordEquip = 5;
        g_scene->openDialog<RecyclePanel>({.groupIndx = RecyclePanel::kSell, .selectSubIndex = kLordEquip});
    });
}

LordOverviewTab::Mark LordEquipWearTab::getMark(const GameLordEquipPos& pos) const {
    const bool isBetterThere = LordEquipManager::instance().getBetterEquips().contains(pos.getPos());
    // An empty position announces a wearable piece in words; a position in use gets a red dot for
    // a better one.
    if (pos.getEquipUid() == 0)
        return {.level = pos.getLv(), .hint = isBetterThere ? Serialize::text("LordEquip_canWear") : ""};
    return {.level = pos.getLv(), .hasDot = isBetterThere};
}

// A worn piece opens its dialog. For a locked position, the base class shows the level that it
// needs and returns before it changes the selection. A tap on an open but empty position does
// nothing.
void LordEquipWearTab::choose(const GameLordEquipPos& pos) {
    if (pos.getEquipUid() != 0)
        g_scene->openDialog("Awake.LordEquipMasterContrastPanel", {{"posEquipId", pos.getEquipUid()}});
    else if (pos.isLock())
        LordOverviewTab::choose(pos);
}

// Sends a separate request for each position that has a better piece: with entries for positions 2
// and 5, two requests go out.
void LordEquipWearTab::wearBest() {
    LordEquipManager& equips = LordEquipManager::instance();
    for (const auto& [number, uid] : equips.getBetterEquips()) equips.onModifyLordEquipRequest(number, uid);
}
