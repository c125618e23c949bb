/*
 * Builds the lord dialog around a fixed table of pages, each with a test whether it is open and a
 * text for when it isn't. initNode() connects the table to the buttons and opens the page that the
 * caller asked for; whenever a page is switched in, onTabNodeSwitchIn() sets its help text and
 * refreshes it. The red dot at the top watches the same features from outside the dialog.
 */
#include <algorithm>
#include <array>

#include "ArmyArrays/ArmyTacticalManager.h"
#include "Bag/DepotManager.h"
#include "Dialog.h"
#include "Drum/DrumManager.h"
#include "Hero/HeroManager.h"
#include "KingWay/GameKingWayManager.h"
#include "Lord/Fame.h"
#include "Lord/LordTabPage.h"
#include "Nobility/NobilityManager.h"
#include "Player/GamePlayer.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Unlocks/FunctionNoticeManager.h"

static const RedDot doorDot(
    {.node = "sceneUI.panel_btns.empero",
     .events = {kingway_refresh, nobility_refresh, saint_change, bag_changed, player_attr_changed},
     .check = [] {
         using enum FunctionOpenId;
         // The page of nobility isn't in this list because its manager is asked directly below.
         constexpr FunctionOpenId kSteps[] = {kWangDao, kMingWang, kArmyArrays, kDrum};
         return NobilityManager::instance().checkNobility() ||
                std::ranges::any_of(kSteps, [](FunctionOpenId page) { return FeatureUpgrade::isAvailable(page); });
     }});

namespace {

// Plain function pointers keep the table constexpr. They can hold only lambdas without captures.
struct Tab {
    const char* page;
    bool (*isOpen)();
    std::string (*getOpenTips)();
};

// The feature is a template argument so that the lambdas can use it without capturing it; a
// function parameter would have to be captured.
template <FunctionOpenId kFeature>
constexpr Tab noticed(const char* page) {
    return {page, [] { return FunctionNoticeManager::instance().checkOpen(kFeature); },
            [] { return FunctionNoticeManager::instance().getOpenTips(kFeature); }};
}

// Does the same for features whose manager has its own checkOpen() and getOpenTips().
template <class Manager>
constexpr Tab managed(const char* page) {
    return {page, [] { return Manager::instance().checkOpen(); }, [] { return Manager::instance().getOpenTips(); }};
}

// The pages of the buttons tep1 to tep5.
constexpr std::array kTabs{
    noticed<FunctionOpenId::kWangDao>("Awake.KingWayTab"), noticed<FunctionOpenId::kMingWang>("Awake.FameUpTab"),
    noticed<FunctionOpenId::kJueWei>("Nobility.NobilityView"),
    managed<ArmyTacticalManager>("ArmyTactical.ArmyTacticalView"), managed<DrumManager>("Drum.DrumTab")};

}  // namespace

// The lord dialog (君主). Its pages strengthen all heroes: king way (王道), fame (名望), titles of nobility (爵位),
// army arrays (军阵) and war drum (战鼓).
class LordPanel : public Dialog {
public:
    struct Args {
        // Counts from 1, like the names of the buttons; 3 is the page of nobility.
        int tab = 3;
        FIELDS(tab);
    };
    explicit LordPanel(Args args) : m_first(args.tab) { fileName = "MenuScene/NodeUI/KingWay"; }

protected:
    void initNode() override;
    void onTabNodeSwitchIn(Node& page, const std::string& name) override;

private:
    const int m_first;
};
REGISTER_DIALOG(LordPanel, "Awake.LordPanel");

void LordPanel::initNode() {
    m_tabNodeParent = &need("page");
    for (size_t i = 0; i < kTabs.size(); ++i) {
        const Tab& tab = kTabs[i];
        Node& button = need("tep" + std::to_string(i + 1));
        // The lock is set only here, but a tap asks isOpen() again, so a feature that opens in the
        // meantime can be entered.
        button.need("lock").setVisible(!tab.isOpen());
        // Capturing `tab` by reference is fine because it refers to an element of kTabs, which
        // lives as long as the program.
        addTabButton(tab.page, button, [this, &tab] {
            if (tab.isOpen()) return openTabNode(tab.page) != nullptr;
            g_scene->showTips(tab.getOpenTips());
            return false;
        });
    }
    // Numbers out of range go to the nearest page: 0 becomes 1 and 9 becomes 5, so the index stays
    // within 0 to 4.
    const Tab& first = kTabs[static_cast<size_t>(std::clamp(m_first, 1, static_cast<int>(kTabs.size())) - 1)];
    // A locked page opens here anyway. A tap on its button would only show a tip.
    if (!first.isOpen()) openTabNode(first.page);
    selectTabButton(first.page);
}

void LordPanel::onTabNodeSwitchIn(Node& node, const std::string&) {
    // A cast to a reference throws std::bad_cast if it fails, so every page in kTabs must derive
    // from LordTabPage.
    auto& page = dynamic_cast<LordTabPage&>(node);
    HelpTips::explainOnTap(need("wenhao"), page.getHelp());
    page.refresh();
}
