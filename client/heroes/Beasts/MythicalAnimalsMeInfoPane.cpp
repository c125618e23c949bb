/*
 * Frames the level tab and the star tab for one of the player's beasts. The page of the base class
 * is a beast id here, and m_tab names the open tab. show() passes the beast on to that tab, then
 * updates the red dots on both tab buttons and the bar or the stars. When the server raises the
 * beast that is shown, onGetUpLv() lets the open tab play its effect.
 */
#include <algorithm>

#include "Beasts/BeastGrowthTab.h"
#include "Beasts/BeastPanel.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

// The dialog that raises the level or the stars of the player's beasts.
class MythicalAnimalsMeInfoPane : public BeastPanel {
public:
    struct Args {
        // A caller that passes only beastId, as the list of the player's beasts does, gets the
        // level tab.
        GodBeastManagerTabType tabType = GodBeastManagerTabType::kLv;
        int beastId = 0;  // 0: the player's first beast
        FIELDS(tabType, beastId);
    };
    explicit MythicalAnimalsMeInfoPane(Args args);
    void onGetUpLv(int beastId) override;

protected:
    void initNode() override;
    std::vector<int> getPages() const override { return GodBeastManager::instance().getAllHaveBeastsId(); }
    void show(const GameBeast& beast) override;
    void onAddTabNode(Node& page, const std::string&) override { page.setPlacement({.left = 360, .top = 68}); }

private:
    void addTab(const char* button, const char* tab);
    // The result is null if there is no such node or if it isn't a BeastGrowthTab, so callers must
    // test it.
    BeastGrowthTab* getTab() const { return dynamic_cast<BeastGrowthTab*>(getTabNode(m_tab)); }

    std::string m_tab;
};
REGISTER_DIALOG(MythicalAnimalsMeInfoPane, "GodBeast.MythicalAnimalsMeInfoPane");

namespace {
constexpr const char *kLevelTab = "GodBeast.MythicalAnimalsMeInfoLvTab",
                     *kStarTab = "GodBeast.MythicalAnimalsMeInfoStarTab";
}

MythicalAnimalsMeInfoPane::MythicalAnimalsMeInfoPane(Args args)
    : BeastPanel(args.beastId), m_tab(args.tabType == GodBeastManagerTabType::kStar ? kStarTab : kLevelTab) {
    fileName = "MenuScene/NodeUI/MythicalAnimalsMeInfo";
}

void MythicalAnimalsMeInfoPane::initNode() {
    const std::vector<int> owned = getPages();
    // An id that the player doesn't own, such as the default 0, is replaced by his first beast.
    // This comes before BeastPanel::initNode(), so that the base class starts with a valid page.
    // Without any beasts m_page stays as it is, because front() of an empty vector is undefined.
    if (!owned.empty() && std::ranges::count(owned, m_page) == 0) m_page = owned.front();
    addTab("tep1", kLevelTab);
    addTab("tep2", kStarTab);
    selectTabButton(m_tab);
    BeastPanel::initNode();
}

void MythicalAnimalsMeInfoPane::addTab(const char* button, const char* tab) {
    // The order matters: m_tab must name the new tab before refresh(), because getTab() and show()
    // go by m_tab, and the node must be open before it can receive the beast.
    addTabButton(tab, need(button), [this, tab] {
        m_tab = tab;
        openTabNode(tab);
        refresh();
        return true;
    });
}

void MythicalAnimalsMeInfoPane::show(const GameBeast& beast) {
    if (BeastGrowthTab* tab = getTab()) tab->setModel(beast.getId());
    refreshRedDot(need("tep1"), beast.isCanUpLv());
    refreshRedDot(need("tep2"), beast.isCanUpStar());
    need("zhenNode").setVisible(GodBeastManager::instance().isHavePos(beast.getId()) > 0);

    // The bar needs a next level to run towards. At the top level, the level tab shows the stars
    // too, as the star tab does.
    const bool hasBar = m_tab == kLevelTab && MythicalAnimalsExpConfig::find(beast.getLv() + 1);
    need("lv_node").setVisible(hasBar);
    need("star_node").setVisible(!hasBar);
    // With 2 stars, "step1" and "step2" are visible and the later steps are hidden. Each step is
    // set every time, because the beast before may have had more stars.
    for (int star = 1; star <= GameBeast::getMaxStarLv(); ++star)
        need("star_node.step" + std::to_string(star)).setVisible(star <= beast.getStarLv());
    const int64_t max = beast.getMaxExp();
    need<Label>("lv_node.level").setString(Serialize::format("GodBeast_levelMark", beast.getLv()));
    need<Label>("lv_node.exp").setString(std::to_string(beast.getExp()) + "/" + std::to_string(max));
    // A maximum of 0 would divide by zero, so the share is 0 then. Experience can exceed the
    // maximum: 150 of 100 gives 1.5, which the bar caps at 100 percent, while the label above it
    // still reads 150/100.
    const float share = max > 0 ? static_cast<float>(beast.getExp()) / static_cast<float>(max) : 0;
    need<ProgressBar>("lv_node.bar").runTo(100 * std::min(share, 1.f));
}

void MythicalAnimalsMeInfoPane::onGetUpLv(int beastId) {
    // The event can be for a beast other than the one on the screen. Its rise plays no effect
    // here.
    if (beastId == m_page && getTab()) getTab()->celebrate();
}
