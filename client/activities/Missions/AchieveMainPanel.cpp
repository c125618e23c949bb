/*
 * Builds the tabs of the mission dialog from the table kPages. initNode() goes through the table
 * once: it marks locked pages, chooses the page to open first and gives each tab a handler that
 * requests the data and opens the page. The names in the table must match the tab nodes of the
 * layout.
 */
#include "Missions/AchieveMainPanel.h"

#include "Match/MatchManager.h"
#include "Metadatas/ArgConfig.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"

REGISTER_DIALOG(AchieveMainPanel, "Achieve.AchieveMainPanel");

namespace {

struct Page {
    const char *tab, *path;
    const char* level = nullptr;  // key in ArgConfig: the lord's level that opens the page
    const char* help = nullptr;
    void (*ask)() = nullptr;  // requests the data of the page when it is opened
    bool (*opensEarly)() = nullptr;
    // A page without a key gets level 0 and is therefore open from the start.
    int openLevel() const { return level ? static_cast<int>(ArgConfig::getNumber(level)) : 0; }
    bool isLocked() const { return GamePlayer::instance().getLevel() < openLevel() && !(opensEarly && opensEarly()); }
    void showRequiredLevel() const { g_scene->showTips(Serialize::format("achieve_MainPanel_1_c", openLevel())); }
};
constexpr Page kPages[] = {
    {"daily", "Achieve.DailyTabNode"},
    {"weekly", "Achieve.WeeklyTabNode", nullptr, "weekly_help"},
    {"box", "Achieve.TaskContendBoxPanel", "achievements_box_open_level", "achieve_box_help",
     [] { MatchManager::instance().onGetBoxInfoRequest(); },
     [] { return !MatchManager::instance().getAllBox().empty(); }},  // matches give boxes at any level
    {"crusade", "Achieve.CrusadeTabNode", "open_level"},
};

}  // namespace

void AchieveMainPanel::initNode() {
    m_tabNodeParent = &need("page");
    Node& help = need("help");
    // The fallback has to be a page without a level, because selectTabButton() would otherwise run
    // into the lock.
    std::string first = "weekly";
    for (const Page& page : kPages) {
        Node& tab = need(page.tab);
        if (Node* lock = tab.find("suo")) lock->setVisible(page.isLocked());
        if (page.tab == m_args.tab) {
            if (page.isLocked())
                page.showRequiredLevel();  // the requested page is locked, so the dialog opens with the vitality page
            else
                first = page.tab;
        }
        addTabButton(page.tab, tab, [this, &page, &help] {
            // Tested again at the tap, because the player's level or the boxes can have changed
            // since the dialog opened.
            if (page.isLocked()) {
                page.showRequiredLevel();
                return false;
            }
            if (page.ask) page.ask();
            help.setVisible(page.help != nullptr);
            if (page.help) HelpTips::explainOnTap(help, Serialize::text(page.help));
            return openTabNode(page.path) != nullptr;
        });
    }
    // Comes after the loop, when the handlers exist and the requested page has been checked.
    selectTabButton(first);
}
