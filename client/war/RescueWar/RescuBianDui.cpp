/*
 * Shows the player's formations in the rescue war as rows beside the map and registers the dialog
 * that edits them. The list puts a row into each of its places and shows either the row or a lock,
 * depending on the number that the map manager allows. A row redraws when a march is added,
 * updated or deleted, and a timer keeps its countdown moving in between. A row opens the editor
 * through the registered dialog name and passes its own position as "pos".
 */
#include "RescueWar/RescuBianDui.h"

#include <nlohmann/json.hpp>

#include "Player/SecondsUntil.h"
#include "RescueWar/RescueMapManager.h"
#include "Serialize.h"
#include "Util/Text.h"
#include "Util/TimeText.h"
#include "WarMap/LegionBianDuiEditPanel.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

namespace {

// Returns when the formation's march or recovery ends, or 0 if there is neither or this is unknown.
int64_t getEndTime(const LegionTroop& troop) {
    // A march can be missing even in a marching state. The result is then 0, which the callers
    // treat as no countdown.
    switch (troop.getState()) {
        case LegionTroopState::kMarch:
        case LegionTroopState::kReadyBattle: return troop.getMarch() ? troop.getMarch()->getEndTime() : 0;
        case LegionTroopState::kAddHp: return troop.getAddHpEndTime();
        default: return 0;
    }
}

}  // namespace

std::string getRescueTroopStateText(LegionTroopState state) {
    return state == LegionTroopState::kAddHp ? Serialize::text("RescueMap_reviving") : getLegionTroopStateText(state);
}

// ---------------------------------------------------------------- the list

RescuBianDuiNode::RescuBianDuiNode() : LegionBianDuiNode({.map = GameMapType::kRescueMap}) {
    fileName = "RescueEmperor/RescueEmperorTroopsPreview";
}

static Node& placeOf(const Node& strip, int pos) { return strip.need("place" + std::to_string(pos)); }

void RescuBianDuiNode::addTeams() {
    for (int pos = 1; pos <= kMaxBianDuiCount; ++pos) placeOf(*this, pos).add(create<RescuBianDuiView>(pos));
}

void RescuBianDuiNode::refreshNode() {
    LegionBianDuiNode::refreshNode();
    for (int pos = 1; pos <= kMaxBianDuiCount; ++pos) {
        // Positions start at 1, so with a limit of 2 the places 1 and 2 show their rows and place
        // 3 shows the lock. The row is looked up by name, so addTeams must have filled the places
        // before.
        const bool isOpen = pos <= rescueWar().getMaxBianDuiCount();
        placeOf(*this, pos).need("lock").setVisible(!isOpen);
        placeOf(*this, pos).need("RescuBianDuiView").setVisible(isOpen);
    }
}

// ---------------------------------------------------------------- a row

RescuBianDuiView::RescuBianDuiView(int biandui)
    : LegionBianDuiView({.map = GameMapType::kRescueMap, .biandui = biandui}) {
    fileName = "RescueEmperor/RescueEmperorPreviewlist";
}

void RescuBianDuiView::initNode() {
    LegionBianDuiView::initNode();
    // Only the time changes from second to second, so the timer doesn't redraw the rest of the
    // row.
    setTimer(1, [this] { refreshTime(); }, "time", Timer::kForever);
}

void RescuBianDuiView::refreshState(const LegionTroop& troop) {
    const LegionTroopState state = troop.getState();
    // Without an end time, a formation that isn't idle gets the city's name in front of its state,
    // for example while it defends. Otherwise the countdown below takes the place of the city.
    const bool isSomewhere = state != LegionTroopState::kIdle && getEndTime(troop) == 0;
    need<Label>("content.state")
        .setRichText(getLegionTroopStateColor(state) + (isSomewhere ? rescueWar().getCityName(troop.getCityId()) : "") +
                     getRescueTroopStateText(state));
    auto& soldiers = need<Label>("content.soldiers");
    soldiers.setString(Text::formatCount(troop.getTotalHp()));
    soldiers.setColorId(troop.getTotalHp() > 0 ? "New3" : "R0");
    refreshTime();
}

void RescuBianDuiView::refreshTime() {
    // The timer also runs while the formation has no troop. The end is then 0 and the time is
    // hidden.
    const LegionTroop* troop = getModel() ? getModel()->getTroop() : nullptr;
    const int64_t end = troop ? getEndTime(*troop) : 0;
    need("content.time").setVisible(end > 0);
    if (end > 0) need<Label>("content.time").setString(formatTime("H:M:S", secondsUntil(end)));
}

void RescuBianDuiView::openEditor() const {
    g_scene->openDialog("RescueEmperor.RescuBianDuiEditPanel", {{"pos", getArgs().biandui}});
}

// ---------------------------------------------------------------- the editor

// The formation editor of the rescue war. The player can't rename his formations, and the heroes in the list show the
// number of their formation.
class RescuBianDuiEditPanel : public LegionBianDuiEditPanel {
public:
    struct Args {
        int pos = 1;  // the formation that is shown first
        FIELDS(pos);
    };
    explicit RescuBianDuiEditPanel(Args args)
        : LegionBianDuiEditPanel({.map = GameMapType::kRescueMap, .pos = args.pos}) {}

protected:
    void initNode() override {
        // The base class must set up the dialog first, so that its own setup can't show the button
        // again.
        LegionBianDuiEditPanel::initNode();
        need("rename").setVisible(false);
    }
    bool showsTeamNumbers() const override { return true; }
};
REGISTER_DIALOG(RescuBianDuiEditPanel, "RescueEmperor.RescuBianDuiEditPanel");
