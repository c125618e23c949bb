/*
 * Builds the page from which the player reaches the dialogs for his own sciences, for the legion's
 * research and for the additional bonus. The page opens each dialog by its registered name and
 * passes the troop type along as a number where one is needed. The rest of the code runs at
 * program start: it registers red dots for this page and for the tabs of the research dialog,
 * whose checks ask FamilyRatingManager. All these dots share one list of events.
 */
#include "Grades/FamilyRatingManager.h"
#include "Legion/FamilyTabDot.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "NodeView.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "Util/Text.h"
#include "platform/Label.h"

namespace {

// A troop type with the value 1 gives "troops1". The page and the paths of its red dots both use
// this, so a node and its dot can't drift apart.
std::string nodeOf(FamilyScienceTab troops) { return "troops" + std::to_string(static_cast<int>(troops)); }

// The page 科技 of the legion, with buttons for the player's own sciences by troop type, for the legion's research, and
// for the additional bonus.
class FamilyScienceNode : public NodeView {
public:
    FamilyScienceNode() { fileName = "MenuScene/NodeUI/FamilyScience"; }

protected:
    void initNode() override {
        for (const FamilyScienceTab troops : kFamilyScienceTabs)
            need(nodeOf(troops)).onTap([troops] {
                // The key "tab" must match the field in the Args of the dialog that opens.
                g_scene->openDialog("FamilyRating.FamilyScienceUpPanel", {{"tab", static_cast<int>(troops)}});
            });
        need("research").onTap([] { g_scene->openDialog("FamilyRating.FamilyScienceResearchPanel"); });
        need("add").onTap([] { g_scene->openDialog("FamilyRating.FamilyScienceAddPanel"); });
    }
    void refreshNode() override {
        for (const FamilyScienceTab troops : kFamilyScienceTabs)
            need(nodeOf(troops))
                .need<Label>("word")
                .setString(Text::getChar(FamilyManager::instance().getMyFamilyName(), 1));
    }
};
REGISTER_VIEW(FamilyScienceNode, "FamilyRating.FamilyScienceNode");

// ---------------------------------------------------------------- red dots

const FamilyRatingManager& manager() { return FamilyRatingManager::instance(); }
// Must stand above the dots: globals of one source file are initialized in the order of their
// definition, and the dots read this list while they are built.
const std::vector<EventKey> kEvents = {family_change, science_change, family_build_change, player_attr_changed};

const FamilyTabDot tabDot("keji", kEvents, [] { return manager().scienceHaveReward(); });
const RedDot researchDot({
    .node = "FamilyPanel.FamilyScienceNode.research",
    .events = kEvents,
    .check =
        [] {
            return std::ranges::any_of(kFamilyScienceTabs,
                                       [](FamilyScienceTab troops) { return manager().scienceResearchRed(troops); });
        },
});
// Includes the sciences of troop types that no hero of the player leads, because the additional bonus needs all
// sciences.
const FeatureUpgrade scienceStep(FunctionOpenId::kSciences, [] {
    return std::ranges::any_of(kFamilyScienceTabs,
                               [](FamilyScienceTab troops) { return manager().scienceUpRed(troops); });
});
// The value itself doesn't matter. Initializing it runs the loop once at program start, which
// makes two dots per troop type: one for the player's own levels on this page, one for the
// legion's levels on a tab of the research dialog.
const bool byTroops = [] {
    for (const FamilyScienceTab troops : kFamilyScienceTabs) {
        RedDot({.node = "FamilyPanel.FamilyScienceNode." + nodeOf(troops), .events = kEvents, .check = [troops] {
                    return manager().scienceUpRed(troops);
                }});
        RedDot({.node = "FamilyScienceResearchPanel.tep" + std::to_string(static_cast<int>(troops)),
                .events = kEvents,
                .check = [troops] { return manager().scienceResearchRed(troops); }});
    }
    return true;
}();

}  // namespace
