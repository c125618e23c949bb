/*
 * Shows the player's own office and salary above a list with a row for each office. A tap on the
 * button just sends a request to OfficialManager; the dialog changes when the manager reports back
 * through an observer method, and refresh then rebuilds it all from the manager's current state.
 * The rows read from the manager too and mark the player's own office.
 */
#include <ranges>

#include "Dialog.h"
#include "NodeView.h"
#include "Offices/Courtier.h"
#include "Offices/OfficialManager.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"

// The list of the daily salaries (俸禄) of all offices. Officials collect their salary here.
class OfficialSalaryPanel : public Dialog, public OfficialObserver {
public:
    OfficialSalaryPanel() { fileName = "MenuScene/NodeUI/OfficialSalary"; }

    void onGetReward(OfficialSearchType) override { refresh(); }
    void onGetOfficialInfo() override { refresh(); }

protected:
    void initNode() override;

private:
    void refresh();
};
REGISTER_DIALOG(OfficialSalaryPanel, "Official.OfficialSalaryPanel");

namespace {

class OfficialSalaryItemView : public NodeView {
public:
    OfficialSalaryItemView() { fileName = "MenuScene/NodeUI/OfficialSalaryList"; }
    void setModel(int office) {
        const OfficialManager& court = OfficialManager::instance();
        const bool isOwn = office == court.getMyPower();
        need<ThemeBox>("bg").setLook(isOwn ? Look::ListRowSelected : Look::ListRow);
        need<Label>("name").setString(court.getPowerData().getName(office));
        need<Label>("name").setColorId(isOwn ? "G2" : "A0");
        court.getPowerData().refreshOfficialPawerAttr(*this, office, false);
    }
};

}  // namespace

void OfficialSalaryPanel::initNode() {
    need("own.button").onTap([] {
        OfficialManager& court = OfficialManager::instance();
        // Asked again at the tap, because the button stays visible with a disabled look when there
        // is no salary to collect.
        if (court.isCanSalary()) court.onGetRewardRequest(OfficialSearchType::kSalary);
    });
    observe(OfficialManager::instance());
    refresh();
}

void OfficialSalaryPanel::refresh() {
    const OfficialManager& court = OfficialManager::instance();
    const GameOfficialPosition& office = court.getPowerData();
    const std::string& name = GamePlayer::instance().getRoleName();
    need<Label>("role").setString(name);
    auto& figure = need<Sprite>("figure");
    figure.setTexture(officialPicture(name, office.getId(), figure.getContentSize()));

    // Players without an office have no salary of their own here, so the list gets more room.
    Node& own = need("own");
    own.setVisible(!court.myIsEmpty());
    constexpr float kTop = 62, kBelowOwn = 228;
    // Hiding the own part moves the top of the list from 228 to 62, a gain of 166; the other
    // margins stay the same.
    Placement place{.left = 202, .right = 16, .top = court.myIsEmpty() ? kTop : kBelowOwn, .bottom = 14};
    need("tray").setPlacement(place);
    // The own part is filled even while hidden, so these calls also run for a player without an
    // office.
    own.need<Label>("title").setString(office.getName());
    own.need<Label>("desc").setString(office.getOfficialDesc());
    office.refreshOfficialPawerAttr(own, office.getId());
    auto& button = own.need<Button>("button");
    button.setEnabledLook(court.isCanSalary());
    button.setString(Serialize::text(court.isCanSalary() ? "Official_SalaryPanel_2" : "Official_SalaryPanel_3"));

    std::vector<int> offices;
    // The rows keep the order in which the pairs arrive; the position itself is not passed on.
    for (const auto& [position, id] : GameOfficialPosition::getOfficialIds()) offices.push_back(id);
    showRows<OfficialSalaryItemView>(need("tray.scrollView"), offices);
}
