#include "Dialog.h"
#include "Palace/RescuePalaceManager.h"
#include "RedDot/RedDotManager.h"
#include "Tournament/CompetitionManager.h"

// The red dot on the button of the palace, in the dialog of the court.
static const RedDot doorDot(
    {.node = "OfficialPanel.palace.door", .events = {rescue_palace_refresh, competition_honor_refresh}, .check = [] {
         return RescuePalaceManager::instance().isRedDot() || CompetitionManager::instance().isHaveHonorRed();
     }});

// The palace (群英殿), with three tabs: the throne, the hall of the rescue war and the hall of honour.
class PalacePanel : public Dialog, public RescuePalaceObserver {
public:
    struct Args {
        std::string tab = "tep1";  // the tab that opens first; if it is locked, the throne opens
        FIELDS(tab);
    };
    explicit PalacePanel(Args args) : m_args(std::move(args)) { fileName = "MenuScene/NodeUI/KingPalace"; }

protected:
    void initNode() override {
        observe(RescuePalaceManager::instance());
        for (const std::string tab : {"tep1", "tep2", "tep3"})
            addTabButton(tab, need(tab), [this, tab] { return onTabButtonSelect(tab); });
        onDayPassNotify();
        selectTabButton(m_args.tab);
        if (getCurSelectTab().empty()) selectTabButton("tep1");
    }

    std::shared_ptr<Node> createTabNode(const std::string& name) override {
        return Dialog::createTabNode(name == "tep1"   ? "Throne.ThronePanel"
                                     : name == "tep2" ? "Palace.RescuePalacePanel"
                                                      : "Competition.HonorTab");
    }

private:
    static bool isLock(const std::string& tab) { return tab == "tep2" && !RescuePalaceManager::instance().checkOpen(); }
    bool onTabButtonSelect(const std::string& tab) {
        if (!isLock(tab)) return openTabNode(tab) != nullptr;
        g_scene->showTips(RescuePalaceManager::instance().getOpenTips());
        return false;
    }
    // On a new day, the player can like the leaders of the rescue war again. The request also updates the red dot on
    // the tab of this war.
    void onDayPassNotify() override {
        need("tep2.suo").setVisible(isLock("tep2"));
        RescuePalaceManager::instance().onRescuePalaceInfoRequest();
    }

    const Args m_args;
};

REGISTER_DIALOG(PalacePanel, "Palace.PalacePanel");
