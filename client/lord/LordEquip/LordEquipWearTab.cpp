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

// A piece of equipment in the bag; red: the lord is too young for it.
class LordOverviewItemView : public NodeView {
public:
    LordOverviewItemView() { fileName = "MenuScene/NodeUI/LordEquipAllBagItem"; }
    void setModel(const DepotManager::ItemPtr& item) {
        const LordEquipConfig* piece = LordEquipConfig::find(item->getId());
        need<ItemNode>("item1").initItem(*item);
        need("zhezhaohong").setVisible(piece->level > GamePlayer::instance().getLevel());
        onTap([uid = item->getUid(), pos = piece->solt_id] {
            g_scene->openDialog(
                "Awake.LordEquipMasterContrastPanel",
                {{"equipId", uid}, {"posEquipId", LordEquipManager::instance().getPos(pos)->getEquipUid()}});
        });
    }

protected:
    void initData() override { need<ItemNode>("item1").setTouchEnable(false); }
};

// What the lord wears, and what else lies in the bag.
class LordEquipWearTab : public LordOverviewTab {
public:
    LordEquipWearTab() { fileName = "MenuScene/NodeUI/LordEquipAllBag"; }

protected:
    void initNode() override;
    Mark getMark(const GameLordEquipPos& pos) const override;
    void choose(const GameLordEquipPos& pos) override;
    bool isCanSelectLeft() const override { return false; }
    void refreshRight(bool) override {
        const auto whyNot = [] { return findBetter().empty() ? Serialize::text("LordEquip_noneBetter") : ""; };
        onTapIf(need<Button>("zhuangbei"), whyNot, wearBest);
        showRows<LordOverviewItemView>(need("scrollView"), LordEquipManager::instance().getAllEquipBagItem());
    }

private:
    static std::map<int, int64_t> findBetter();  // equipment by the position that is the better for it
    static void wearBest();
};
REGISTER_VIEW(LordEquipWearTab, "Awake.LordEquipWearTab");

void LordEquipWearTab::initNode() {
    LordOverviewTab::initNode();
    need("fenjie").onTap([] {
        constexpr int kLordEquip = 5;
        g_scene->openDialog<RecyclePanel>({.groupIndx = RecyclePanel::kSell, .selectSubIndex = kLordEquip});
    });
}

LordOverviewTab::Mark LordEquipWearTab::getMark(const GameLordEquipPos& pos) const {
    const bool isBetterThere = pos.getBetterEquipUid() != 0;
    if (pos.getEquipUid() == 0)
        return {.level = pos.getLv(), .hint = isBetterThere ? Serialize::text("LordEquip_canWear") : ""};
    return {.level = pos.getLv(), .hasDot = isBetterThere};
}

void LordEquipWearTab::choose(const GameLordEquipPos& pos) {
    if (pos.getEquipUid() != 0)
        g_scene->openDialog("Awake.LordEquipMasterContrastPanel", {{"posEquipId", pos.getEquipUid()}});
    else if (pos.isLock())
        LordOverviewTab::choose(pos);
}

std::map<int, int64_t> LordEquipWearTab::findBetter() {
    std::map<int, int64_t> better;
    for (const auto& [number, pos] : LordEquipManager::instance().getPositions()) {
        const int64_t uid = pos.isLock() ? 0 : pos.getBetterEquipUid();
        if (uid != 0) better[number] = uid;
    }
    return better;
}

void LordEquipWearTab::wearBest() {
    for (const auto& [number, uid] : findBetter()) LordEquipManager::instance().onModifyLordEquipRequest(number, uid);
}
