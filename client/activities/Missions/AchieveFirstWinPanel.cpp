/*
 * Shows the missions for the day's first wins in a dialog and on a button, and feeds a red dot.
 * Dialog and button hold only ids and a type. FirstWins::getAchieves() copies the current missions
 * from AchieveManager whenever they are needed, so neither can show an outdated state after a
 * notification. The position in this list decides the row, which is why the tap handlers and
 * refresh() count alike.
 */
#include "Missions/AchieveFirstWinPanel.h"

#include <algorithm>

#include "Item/ItemRow.h"
#include "RedDot/RedDotManager.h"
#include "Serialize.h"
#include "platform/Label.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(AchieveFirstWinPanel, "Achieve.AchieveFirstWinPanel");
REGISTER_VIEW(AchieveFirstWinBtn, "Achieve.AchieveFirstWinBtn");

static constexpr int kDailyFirstWin = 99999;
// Looks at mission 99999 only, whatever ids the button has been given.
static const RedDot dotDot(
    {.node = "sceneUI.huodong.firstwin", .events = {gongxun_achieve_refresh, gongxun_achieve_changed}, .check = [] {
         const Achieve* win = AchieveManager::instance().getAchieve(AchieveType::kGongXun, kDailyFirstWin);
         return win && win->isFinished();
     }});

std::vector<Achieve> FirstWins::getAchieves() const {
    std::vector<Achieve> achieves;
    for (const int id : indices) {
        // A missing mission leaves no gap: if the second of three ids is unknown, the third
        // mission moves into row win2.
        if (const Achieve* achieve = AchieveManager::instance().getAchieve(type, id)) achieves.push_back(*achieve);
    }
    return achieves;
}

// ---------------------------------------------------------------- dialog

void AchieveFirstWinPanel::initNode() {
    // The layout sets the number of rows: the loop ends at the first missing name. Row numbers
    // start at 1, so row i shows achieves[i - 1].
    for (size_t i = 1; Node* row = find("win" + std::to_string(i)); ++i) {
        row->need("lingqu").onTap([this, i] {
            // Read again at the tap, because the missions can have changed since the handler was
            // set.
            const auto achieves = m_args.wins.getAchieves();
            if (i <= achieves.size() && achieves[i - 1].isFinished())
                AchieveManager::instance().onGetRewardRequest(achieves[i - 1]);
            else
                g_scene->showTipByKey("achieve_notDone");
        });
    }
}

void AchieveFirstWinPanel::onEnter() {
    Dialog::onEnter();
    observe(AchieveManager::instance());
    refresh();
}

void AchieveFirstWinPanel::refresh() {
    const auto achieves = m_args.wins.getAchieves();
    for (size_t i = 1; Node* row = find("win" + std::to_string(i)); ++i) {
        row->setVisible(i <= achieves.size());
        if (i > achieves.size()) continue;
        const Achieve& achieve = achieves[i - 1];
        row->need<Label>("desc").setString(achieve.getConfig().des);
        // getProgress() isn't limited for merit missions, so 5 wins of 3 would otherwise appear as
        // 5/3 instead of 3/3.
        row->need<Label>("num").setString(std::to_string(std::min(achieve.getProgress(), achieve.getMaxProgress())) +
                                          "/" + std::to_string(achieve.getMaxProgress()));
        row->need<ItemRow>("items").show(achieve.getRewardList());
        row->need("lingqu").setVisible(!achieve.isClaimed());
        row->need<Button>("lingqu").setEnabledLook(achieve.isFinished());
        row->need("yilingqu").setVisible(achieve.isClaimed());
    }
    // all_of() is true for an empty list, so without the first test the dialog would close before
    // any mission has arrived.
    if (!achieves.empty() && std::ranges::all_of(achieves, &Achieve::isClaimed)) close();
}

// ---------------------------------------------------------------- button

void AchieveFirstWinBtn::initTap() {
    button().onTap([this] {
        if (!isPlaying()) g_scene->openDialog<AchieveFirstWinPanel>({.wins = m_args.wins});
    });
}

void AchieveFirstWinBtn::addCustomListener() { observe(AchieveManager::instance()); }

// True if a reward can be taken, false if none is left. Otherwise there is no value, and the button is shown as usual.
std::optional<bool> AchieveFirstWinBtn::getRedDotValue() const {
    const auto achieves = m_args.wins.getAchieves();
    if (std::ranges::any_of(achieves, &Achieve::isFinished)) return true;
    // One claimed and one running mission give no value. An empty list gives false, like a list
    // with all rewards taken.
    return std::ranges::all_of(achieves, &Achieve::isClaimed) ? std::optional(false) : std::nullopt;
}

void AchieveFirstWinBtn::refreshLook() {
    refreshByEventHandler([this] { onRefreshRedDot(getRedDotValue()); });
}
