#include <nlohmann/json.hpp>

#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "LordEquip/LordOverviewTab.h"
#include "Recycling/RecyclePanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "Smithy/LordEquipMakePanel.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "shared/lord/InscriptionTables.h"

namespace {

constexpr int kSlots = 3;

// An inscription in the bag that fits the selected position.
class InscriptionItemView : public View {
public:
    explicit InscriptionItemView(std::function<void(int64_t uid)> choose) : m_choose(std::move(choose)) {}
    void init() override {
        constexpr float kSize = 80;
        View::init();
        setContentSize({kSize, kSize});
        m_cell = &add(create<ItemNode>());
        m_cell->setCellSize(kSize);
        m_cell->setPosition(kSize / 2, kSize / 2);
        m_cell->setTouchEnable(false);
    }
    void setModel(const DepotManager::ItemPtr& stone) {
        stone->showIn(*m_cell);
        onTap([this, uid = stone->getUid()] { m_choose(uid); });
    }

private:
    std::function<void(int64_t uid)> m_choose;
    ItemNode* m_cell = nullptr;
};

}  // namespace

// The page for the inscriptions (铭文) of a position. A new inscription goes into the slot that the player has
// selected, or else into the first free slot.
class LordEquipInscriptionTab : public LordOverviewTab {
public:
    LordEquipInscriptionTab() { fileName = "MenuScene/NodeUI/LordEquipInscription"; }

protected:
    void initNode() override;
    Mark getMark(const GameLordEquipPos& pos) const override {
        return {.hint = pos.getBreakLv() > 0 ? Serialize::format("LordEquip_broken", pos.getBreakLv()) : "",
                .hintColor = "A2"};
    }
    void refreshRight(bool) override;

private:
    void showSlot(int slot);
    void chooseSlot(int slot);
    int getSlot() const;
    int64_t getStone(int slot) const;
    DepotManager::ItemList getFitting() const;
    void openStone(int64_t uid, bool isSet);

    int m_slot = 0;  // 0: the player hasn't selected a slot
};
REGISTER_VIEW(LordEquipInscriptionTab, "Awake.LordEquipInscriptionTab");

void LordEquipInscriptionTab::initNode() {
    for (int slot = 1; slot <= kSlots; ++slot) {
        Node& node = need("mingwen" + std::to_string(slot));
        node.need<ItemNode>("icon").setTouchEnable(false);
        node.onTap([this, slot] { chooseSlot(slot); });
    }
    need("make").onTap(
        [] { g_scene->openDialog<LordEquipMakePanel>({.tab = LordEquipMakePanelTabName::kMingWenMake}); });
    need("info").onTap([] {
        constexpr int kInscription = 6;
        if (Dialog* panel = g_scene->getDialog("LordEquipPanel")) panel->close();
        g_scene->openDialog<RecyclePanel>({.groupIndx = RecyclePanel::kSell, .selectSubIndex = kInscription});
    });
    LordOverviewTab::initNode();
}

// Returns the uid of the inscription in a slot, or 0 if there is none. While the lord wears nothing at the position,
// the slots look empty, and the list below them shows the inscriptions.
int64_t LordEquipInscriptionTab::getStone(int slot) const {
    const GameLordEquipPos& pos = getSelected();
    const int64_t uid = pos.getEquipUid() != 0 ? pos.getInscriptionKeyItem(slot) : 0;
    return DepotManager::instance().getItemByUid(uid) ? uid : 0;
}

int LordEquipInscriptionTab::getSlot() const {
    // The player may have selected another position, which has fewer slots.
    if (m_slot > 0 && (getSelected().getSlotBreakLv(m_slot) || getStone(m_slot) != 0)) return m_slot;
    for (int slot = 1; slot <= kSlots; ++slot) {
        if (getSelected().isSlotOpen(slot) && getStone(slot) == 0) return slot;
    }
    return 0;
}

DepotManager::ItemList LordEquipInscriptionTab::getFitting() const {
    auto stones = DepotManager::instance().getPropsItemListForInScription();
    std::erase_if(stones, [this](const DepotManager::ItemPtr& stone) {
        const auto row = InscriptionConfig::of(getSelected().getPos(), stone->getQuality());
        const bool isShownAbove = getSelected().getEquipUid() != 0 && stone->isEquipToEquip();
        return !row || row->inscription_item != stone->getId() || isShownAbove;
    });
    return stones;
}

void LordEquipInscriptionTab::refreshRight(bool) {
    const GameLordEquipPos& pos = getSelected();
    showWorn(need<ItemNode>("wuqi"), pos);
    showWornName(need<Label>("name"), pos);
    for (int slot = 1; slot <= kSlots; ++slot) showSlot(slot);
    showRows<InscriptionItemView>(need("scrollView"), getFitting(), [this](int64_t uid) { openStone(uid, false); });
}

void LordEquipInscriptionTab::showSlot(int slot) {
    Node& node = need("mingwen" + std::to_string(slot));
    const GameLordEquipPos& pos = getSelected();
    const auto opensAt = pos.getSlotBreakLv(slot);
    const auto stone = DepotManager::instance().getItemByUid(getStone(slot));
    const bool isShut = !stone && !pos.isSlotOpen(slot);
    node.setVisible(opensAt || stone);
    node.need("thread").setVisible(!isShut);
    node.need("add").setVisible(!stone && !isShut);
    node.need("shut").setVisible(isShut);
    node.need("text").setVisible(isShut);
    node.need<Label>("text").setString(Serialize::format("LordEquip_slotNote", opensAt.value_or(0)));
    node.need("choose").setVisible(getSlot() == slot);
    auto& cell = node.need<ItemNode>("icon");
    cell.setVisible(stone != nullptr);
    if (stone) stone->showIn(cell);
}

void LordEquipInscriptionTab::chooseSlot(int slot) {
    m_slot = slot;
    for (int other = 1; other <= kSlots; ++other) showSlot(other);
    if (const int64_t uid = getStone(slot); uid != 0 && getSelected().isSlotOpen(slot)) openStone(uid, true);
}

void LordEquipInscriptionTab::openStone(int64_t uid, bool isSet) {
    g_scene->openDialog("Awake.LordEquipMasterNameplate", {{"inScriptItemid", uid},
                                                           {"m_selectPos", getSelected().getPos()},
                                                           {"m_equipMakeSelectPos", getSlot()},
                                                           {"isReplace", true},
                                                           {"isPutOut", isSet}});
}
