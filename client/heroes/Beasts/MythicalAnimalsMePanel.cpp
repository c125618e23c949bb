/*
 * Keeps two lists behind two tab buttons: the player's beasts, and the fragments in his bag.
 * Changes of the beasts and of the bag both lead to refresh(), which fills the two lists again
 * from GodBeastManager and DepotManager. The rows hold no state of their own and act on a tap,
 * where they open a dialog or ask the server to make a beast. The new rows then come through the
 * observer events.
 */
#include <nlohmann/json.hpp>

#include "Bag/DepotManager.h"
#include "Bag/ItemModel.h"
#include "Beasts/BeastRow.h"
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"
#include "Serialize.h"
#include "Store/StoreMainPanel.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"

namespace {

// One of the player's beasts.
class OwnedBeastRow : public BeastRow {
public:
    void setModel(int beastId) {
        // The ids come from the manager's own list of owned beasts, so each of them must have a
        // beast. The fragments below have no such guarantee.
        showBeast(mustExist(GodBeastManager::instance().getBeast(beastId)));
        showButton("GodBeast_strengthen", Button::Kind::Secondary,
                   [beastId] { g_scene->openDialog("GodBeast.MythicalAnimalsMeInfoPane", {{"beastId", beastId}}); });
    }
};

// The fragments of a beast. If there are enough and the player doesn't own the beast yet, the button makes the beast.
// Otherwise the button opens the shops (StoreMainPanel).
class BeastPiecesRow : public BeastRow {
public:
    void setModel(const DepotManager::ItemPtr& pieces) {
        // The item id of the fragments leads to the id of their beast. If the manager has no such
        // beast, the row is left unfilled.
        const GameBeast* beast = GodBeastManager::instance().getBeast(beastOfSoul(pieces->getId()));
        if (!beast) return;
        const int beastId = beast->getId(), needed = beast->getMadeNeedNum();
        showPieces(pieces->getId(), pieces->getCount(), needed);
        // The exact number is enough: 50 of 50 fragments make a beast. If the player owns it
        // already, even 80 of 50 lead to the shops, because a beast is made only once.
        if (pieces->getCount() >= needed && !GodBeastManager::instance().isHaveBeast(beastId))
            showButton("GodBeast_make", Button::Kind::Primary,
                       [beastId] { GodBeastManager::instance().onGetMadeBeastRequest(beastId); });
        else
            showButton("GodBeast_obtain", Button::Kind::Secondary,
                       [] { g_scene->openDialog<StoreMainPanel>({.tabs = StoreType::kAnimalShop}); });
    }
};

}  // namespace

// The player's beasts (我的神兽), and the fragments of beasts in his bag.
class MythicalAnimalsMePanel : public Dialog, public GodBeastObserver, public DepotObserver {
public:
    MythicalAnimalsMePanel() { fileName = "MenuScene/NodeUI/MythicalAnimalsMe"; }
    void onGetInfor() override { refresh(); }
    void onGetUpdateBeast(int) override { refresh(); }
    void onGetModifyBeast(int) override { refresh(); }
    // Making a beast leaves the player at the fragments. The tab button only switches the visible
    // list, so refresh() is still needed: the row of this beast must now offer the shops instead
    // of the making.
    void onGetMadeBeast() override {
        selectTabButton(kPieces);
        refresh();
    }
    void itemUpdate(const RewardList&) override { refresh(); }

protected:
    void initNode() override;

private:
    static constexpr const char *kBeasts = "animal", *kPieces = "animalSpall";
    void refresh();
};
REGISTER_DIALOG(MythicalAnimalsMePanel, "GodBeast.MythicalAnimalsMePanel");

void MythicalAnimalsMePanel::initNode() {
    for (const auto& [name, button] : {std::pair{kBeasts, "tep1"}, {kPieces, "tep2"}}) {
        // Each handler sets both nodes, so one list is visible and the other hidden. The
        // comparison is between pointers, not texts. It works because `name` is a copy of kBeasts
        // or kPieces itself.
        addTabButton(name, need(button), [this, name] {
            need("animals").setVisible(name == kBeasts);
            need("pieces").setVisible(name == kPieces);
            return true;
        });
    }
    selectTabButton(kBeasts);
    refresh();
    observe(GodBeastManager::instance());
    observe(DepotManager::instance());
}

// Fills the hidden list too, because the size of the dialog depends on both lengths.
void MythicalAnimalsMePanel::refresh() {
    auto &beasts = need<ScrollView>("animals.scrollView"), &pieces = need<ScrollView>("pieces.scrollView");
    showRows<OwnedBeastRow>(beasts, GodBeastManager::instance().getAllHaveBeastsIdWithSort());
    showRows<BeastPiecesRow>(pieces, DepotManager::instance().getAnimalSpallItemList());
    // Fits the dialog to the longer list, so that its size doesn't depend on the open tab. With
    // lengths of 300 and 800 it takes the 800. If both are equal, it takes the fragments.
    fitToList(*m_csNode, beasts.getLength() > pieces.getLength() ? beasts : pieces);
}
