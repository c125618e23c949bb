/*
 * Shows the beast at one position and lets the player replace it, remove it, or open the dialog
 * for its level or stars. The page of the base class is a position here and not a beast id, and
 * getBeast() looks up the beast at that position each time. That is why a replaced beast needs no
 * change of m_page. getPages() offers only the occupied positions.
 */
#include <nlohmann/json.hpp>

#include "Beasts/BeastPanel.h"
#include "Util/NodeUtil.h"
#include "platform/Widgets.h"

// The dialog for the beast at a position. If the player replaces the beast, the dialog shows the new one.
class MythicalAnimalsItemInfoPanel : public BeastPanel {
public:
    struct Args {
        int selectPos = 1;
        FIELDS(selectPos);
    };
    explicit MythicalAnimalsItemInfoPanel(Args args) : BeastPanel(args.selectPos) {
        fileName = "MenuScene/NodeUI/MythicalAnimalsItemInfo";
    }

protected:
    void initNode() override;
    std::vector<int> getPages() const override;
    const GameBeast* getBeast() const override { return GodBeastManager::instance().getBeastPos(m_page); }
    void show(const GameBeast& beast) override;

private:
    void grow(GodBeastManagerTabType tab);
};
REGISTER_DIALOG(MythicalAnimalsItemInfoPanel, "GodBeast.MythicalAnimalsItemInfoPanel");

void MythicalAnimalsItemInfoPanel::initNode() {
    // The lambdas read m_page when the player taps, so they act on the position that is shown
    // then, not on the one that the dialog was opened with.
    need("button1").onTap(
        [this] { g_scene->openDialog("GodBeast.MythicalAnimalsReplacePanel", {{"selectPos", m_page}}); });
    need("button2").onTap([this] {
        if (!getBeast()) return;
        // Beast 0 clears the position. This leaves no beast to show at this page, so the dialog
        // closes.
        GodBeastManager::instance().onGetModifyBeastRequest(0, m_page);
        close();
    });
    need("about.shuxing.button1").onTap([this] { grow(GodBeastManagerTabType::kLv); });
    need("about.shuxing.button2").onTap([this] { grow(GodBeastManagerTabType::kStar); });
    BeastPanel::initNode();
}

void MythicalAnimalsItemInfoPanel::grow(GodBeastManagerTabType tab) {
    // The position can be empty by the time of the tap. Then there is no beast to raise, and
    // nothing opens.
    if (const GameBeast* beast = getBeast())
        g_scene->openDialog("GodBeast.MythicalAnimalsMeInfoPane", {{"tabType", tab}, {"beastId", beast->getId()}});
}

// Returns the positions that have a beast.
std::vector<int> MythicalAnimalsItemInfoPanel::getPages() const {
    // With beasts at positions 1 and 3, the result is {1, 3}, so position 2 is not a page.
    std::vector<int> positions;
    for (int pos = 1; pos <= GodBeastManager::getMaxPos(); ++pos) {
        if (GodBeastManager::instance().getBeastPos(pos)) positions.push_back(pos);
    }
    return positions;
}

void MythicalAnimalsItemInfoPanel::show(const GameBeast& beast) {
    showAbout(beast, beast.getLv(), beast.getAttrStr());
    auto &level = need<Button>("about.shuxing.button1"), &star = need<Button>("about.shuxing.button2");
    const bool canRise = beast.isCanUpLv(), canGainStar = beast.isCanUpStar();
    refreshRedDot(level, canRise);
    refreshRedDot(star, canGainStar);
    // At most one of the two buttons is primary, and the level goes first. If both are possible,
    // the level button is primary and the star button secondary, but both have a red dot.
    level.setKind(canRise ? Button::Kind::Primary : Button::Kind::Secondary);
    star.setKind(canGainStar && !canRise ? Button::Kind::Primary : Button::Kind::Secondary);
}
