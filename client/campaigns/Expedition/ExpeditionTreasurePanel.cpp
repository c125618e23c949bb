/*
 * Lets the player open boxes of a treasure house and shows what lies in them. The taps set up at
 * the start lead to open(), which checks the rules on the client and sends a request; it changes
 * nothing on the screen. What is shown comes from refresh(), which reads the event's content and
 * the number of keys in the depot, and also runs when the depot reports a change.
 */
#include "Bag/DepotManager.h"
#include "Elements/Marks.h"
#include "Expedition/ExpeditionEventDialog.h"
#include "Item/ItemNode.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"

// A treasure house (藏宝阁) with six boxes and their prizes. The player can open some of the boxes: the first is free,
// and each further one costs a key.
class ExpeditionTreasurePanel : public ExpeditionEventDialog, public DepotObserver {
public:
    explicit ExpeditionTreasurePanel(const Args& event) : ExpeditionEventDialog(event) {
        fileName = "MenuScene/NodeUI/RuinsTreasureHouse";
    }
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void initNode() override;
    void refresh() override;
    bool asksAgain() const override { return true; }

private:
    void open(int box);
};
REGISTER_DIALOG(ExpeditionTreasurePanel, "Expedition.ExpeditionTreasurePanel");

void ExpeditionTreasurePanel::initNode() {
    // refresh() returns early while there is no content, so the price has to be hidden from the
    // start.
    need("cost").setVisible(false);
    // Boxes count from 1 in the node names, in getBoxInfo() and in the request alike.
    for (int box = 1; box <= ExpeditionTreasure::kBoxes; ++box) {
        Node& chest = need("box" + std::to_string(box));
        chest.onTap([this, box] { open(box); });
        chest.setCareful();
    }
    observe(DepotManager::instance());
}

void ExpeditionTreasurePanel::refresh() {
    const auto* treasure = getContent<ExpeditionTreasure>();
    if (!treasure) return;
    for (int i = 1; i <= ExpeditionTreasure::kBoxes; ++i) {
        const ExpeditionTreasure::Box box = treasure->getBoxInfo(i);
        const std::string number = std::to_string(i);
        constexpr int kStyle = 3;
        need<Chest>("box" + number + ".chest").setState(box.isOpen ? Chest::State::Taken : Chest::State::Closed);
        createBoxEffect(!box.isOpen, need("box" + number), kStyle);
        // A box whose rewardId has no row in the table shows no prize. Whether a prize is visible
        // doesn't depend on isOpen, and the mark "yiyongyou" depends on isWon alone.
        const auto prize = RemainsTreasureConfig::find(box.rewardId);
        need("item" + number).setVisible(prize != nullptr);
        if (!prize) continue;
        auto& cell = need<ItemNode>("item" + number + ".cell");
        cell.initItem(prize->treasure.first, prize->treasure.second);
        cell.showName();
        need("item" + number + ".yiyongyou").setVisible(box.isWon);
    }
    const int left = treasure->getLeftTimes();
    need<Label>("shengyu").setString(treasure->isFree() ? Serialize::text("Expedition_freeNow")
                                                        : Serialize::format("Expedition_openingsLeft", left));
    // The price is shown just when the next opening takes a key: neither for the free one nor when
    // no openings are left.
    need("cost").setVisible(!treasure->isFree() && left > 0);
    const int key = ExpeditionTreasure::getNeedKey();
    const int64_t keys = DepotManager::instance().getItemCount(key);
    need<ItemNode>("cost.icon").initItem(key);
    // One opening takes one key, so 3 keys give "3/1" with the 3 in colour A7, and none gives
    // "0/1" with the 0 in R0.
    need<Label>("cost.num").setRichText((keys > 0 ? "<A7>" : "<R0>") + std::to_string(keys) + "<A0>/1");
}

void ExpeditionTreasurePanel::open(int box) {
    const auto* treasure = getContent<ExpeditionTreasure>();
    if (!treasure) return;
    // The openings and the box are checked before the key, so a player isn't told about missing
    // keys for a box that he couldn't open anyway.
    if (treasure->getLeftTimes() == 0) return g_scene->showTipByKey("Expedition_noOpenings");
    if (treasure->getBoxInfo(box).isOpen) return g_scene->showTipByKey("Expedition_isOpen");
    const RewardItem key(ExpeditionTreasure::getNeedKey(), 1);
    // The free opening skips the depot check, so it works without any key.
    if (treasure->isFree() || DepotManager::instance().getItemOrResEnought({key}, true))
        manager().onOpenTreasureBoxRequest(m_event, box);
}
