/*
 * Fills a scroll list with one row per hammer of the table and fills it again whenever DrumManager
 * reports new hammers or the bag changes. The position from Args travels through the panel into
 * each row, which compares its hammer with the one placed there and sends the position along with
 * a use request. A tap changes nothing in the rows themselves: the server's reply reaches
 * DrumManager, whose notification leads back to refresh().
 */
#include <algorithm>
#include <nlohmann/json.hpp>

#include "Dialog.h"
#include "Drum/DrumManager.h"
#include "Hero/HeroDisplay.h"
#include "Hero/HeroManager.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "LordCard/RoleChangePlayerItemChoicePanel.h"
#include "NodeUI.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/TimeText.h"
#include "platform/Widgets.h"

// The dialog in which the player chooses the hammer (神槌) for a position of the war drum. Each item activates its
// hammer for some days.
class BattleDrumGodHammerPanel : public Dialog, public DrumObserver, public DepotObserver {
public:
    struct Args {
        int pos = 1;
        FIELDS(pos);
    };
    explicit BattleDrumGodHammerPanel(Args args) : m_pos(args.pos) {
        fileName = "MenuScene/NodeUI/BattleDrumGodHammer";
    }
    void onGetHammerList() override { refresh(); }
    // The bag matters here because getIdleHammers() also counts hammers whose item the player
    // holds, which decides the look of btnactive.
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
    const int m_pos;
};
REGISTER_DIALOG(BattleDrumGodHammerPanel, "Drum.BattleDrumGodHammerPanel");

namespace {

class BattleDrumGodHammerColumnItem : public NodeUI {
public:
    explicit BattleDrumGodHammerColumnItem(int pos) : m_pos(pos) {
        fileName = "MenuScene/NodeUI/BattleDrumGodHammerColumn";
    }
    void setModel(const DrumHammerConfig& row);

protected:
    void initNode() override;

private:
    void showTime();

    const int m_pos;
    const DrumHammerConfig* m_row = nullptr;
    // Rewrites the remaining time between two refreshes, without rebuilding the list.
    SecondTick m_tick{[this] { showTime(); }};
};

void BattleDrumGodHammerColumnItem::initNode() {
    // The handlers read m_row when tapped, so they are set once and still follow the row that
    // setModel() stored last.
    for (const char* button : {"btnactive", "btnadd"})
        need(button).onTap([this] { g_scene->openDialog<RoleChangePlayerItemChoicePanel>({m_row->item}); });
    need("btnuse").onTap([this] { DrumManager::instance().onUseGodHammerRequest(m_row->id, m_pos); });
}

void BattleDrumGodHammerColumnItem::setModel(const DrumHammerConfig& row) {
    m_row = &row;
    need<ItemNode>("item").initItem(row.item_id);
    showItemName(need<Label>("hammername"), row.item_id);
    showAttributeLines(*this, row.attribute);

    const GodHammerState state = DrumManager::instance().getHammerState(row.id);
    need("btnactive").setVisible(state == GodHammerState::kLock);
    // For a locked hammer, idle means that its item is in the bag. While all positions are filled
    // the list is empty, so the button then has the secondary look even if the item is there.
    const bool isIdle = std::ranges::count(DrumManager::instance().getIdleHammers(), row.id) > 0;
    need<Button>("btnactive").setKind(isIdle ? Button::Kind::Primary : Button::Kind::Secondary);
    need("btnuse").setVisible(state == GodHammerState::kActivated);
    // Highlight the button only if this hammer is better than the one in the position.
    const auto worthOf = [](int hammer) { return HeroManager::getAttrKeyFightPower(drumAttr(0, {hammer})); };
    // The levels start at 1, so level 0 leaves out the drum's own attributes. An empty position
    // gives id 0, and drumAttr() skips ids without a row. With equal power the button stays
    // secondary.
    const bool isBetter = worthOf(row.id) > worthOf(DrumManager::instance().getHammerAt(m_pos));
    need<Button>("btnuse").setKind(isBetter ? Button::Kind::Primary : Button::Kind::Secondary);
    need("btnadd").setVisible(state == GodHammerState::kUse);
    need("time").setVisible(state != GodHammerState::kLock);
    need<Label>("status").setString(Serialize::text("Drum_state" + std::to_string(static_cast<int>(state))));
    need<Label>("status").setColorId(state == GodHammerState::kLock  ? "Gray"
                                     : state == GodHammerState::kUse ? "A1"
                                                                     : "A2");
    showTime();
}

void BattleDrumGodHammerColumnItem::showTime() {
    // Null before the first setModel() and for a hammer that the server hasn't listed; the label
    // then keeps its text.
    const auto* hammer = m_row ? DrumManager::instance().getHammerById(m_row->id) : nullptr;
    if (!hammer) return;
    // An end at 1000 leaves 60 seconds at server time 940, and 0 instead of -10 at 1010.
    const int64_t left = std::max<int64_t>(hammer->time() - serverTime(), 0);
    need<Label>("time").setString(formatDTime(Serialize::text("Drum_time"), left));
}

}  // namespace

void BattleDrumGodHammerPanel::initNode() {
    observe(DrumManager::instance());
    observe(DepotManager::instance());
    refresh();
}

void BattleDrumGodHammerPanel::refresh() {
    // The rows keep pointers to their configs, so the range has to yield the table's own elements
    // and not copies.
    showRows<BattleDrumGodHammerColumnItem>(need("scroll"), std::views::all(DrumHammerConfig::rows()), m_pos);
}
