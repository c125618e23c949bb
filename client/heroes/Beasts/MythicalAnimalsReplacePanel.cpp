/*
 * Offers the beasts without a position and asks GodBeastManager to put the chosen one there. The
 * position travels from the dialog's arguments through showRows into each row, whose button sends
 * it along with the beast's id. The dialog doesn't close on the tap. It waits until the manager,
 * which it observes, reports the change.
 */
#include "Beasts/BeastRow.h"
#include "Beasts/GodBeastManager.h"
#include "Dialog.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "Util/FindIn.h"
#include "Util/NodeUtil.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"

// A beast that can take the position.
class MythicalAnimalsReplaceItemView : public BeastRow {
public:
    explicit MythicalAnimalsReplaceItemView(int pos) : m_pos(pos) {}
    void setModel(int beastId) {
        showBeast(mustExist(GodBeastManager::instance().getBeast(beastId)));
        showButton("GodBeast_place", Button::Kind::Secondary,
                   [this, beastId] { GodBeastManager::instance().onGetModifyBeastRequest(beastId, m_pos); });
    }

private:
    const int m_pos;
};

// The dialog in which the player selects a beast for a position (选择神兽). It offers the beasts that aren't deployed.
class MythicalAnimalsReplacePanel : public Dialog, public GodBeastObserver {
public:
    struct Args {
        int selectPos = 1;
        FIELDS(selectPos);
    };
    explicit MythicalAnimalsReplacePanel(Args args) : m_pos(args.selectPos) {
        fileName = "MenuScene/NodeUI/MythicalAnimalsReplace";
    }
    // The id isn't compared with the tapped beast, so a change that was started elsewhere closes
    // the dialog too.
    void onGetModifyBeast(int) override { close(); }

protected:
    void initNode() override;

private:
    const int m_pos;
};
REGISTER_DIALOG(MythicalAnimalsReplacePanel, "GodBeast.MythicalAnimalsReplacePanel");

void MythicalAnimalsReplacePanel::initNode() {
    const GodBeastManager& beasts = GodBeastManager::instance();
    std::vector<int> free = beasts.getAllHaveBeastsIdWithSort();
    // A result above 0 means that the beast already holds a position, so it is dropped from the
    // offer.
    std::erase_if(free, [&](int beastId) { return beasts.isHavePos(beastId) > 0; });
    auto& list = need<ScrollView>("scrollView");
    showRows<MythicalAnimalsReplaceItemView>(list, free, m_pos);
    fitToList(*m_csNode, list);
    // Without this registration the manager's report wouldn't reach onGetModifyBeast, and the
    // dialog would stay open after a placement.
    observe(GodBeastManager::instance());
}
