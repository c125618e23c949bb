/*
 * Lets the player switch between two heroes and exchange items for the chosen one. Selecting a tab
 * stores its number and redraws the dialog, and the exchange button reads that number at the
 * moment of the tap. The hero isn't stored anywhere: it follows from the first reward of the tab's
 * exchange row.
 */
#include "Activity/ActivityRows.h"
#include "Activity/ActivitySeparatedPanel.h"
#include "Bag/OwnedNote.h"
#include "Hero/HeroDisplay.h"
#include "Item/Balance.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

// The dialog of the hero exchange (铜雀台). It has two tabs, each with a hero.
class ActivityAssassinsPanel : public ActivitySeparatedPanel {
public:
    explicit ActivityAssassinsPanel(Args args) : ActivitySeparatedPanel(args) {
        fileName = "MenuScene/NodeUI/ActivityAssassins";
    }

protected:
    void initNode() override;
    void refresh() override;

private:
    static constexpr int kTabs = 2;
    // The tabs show the exchanges in reverse order.
    ActivityExchangeModel* rowOf(int tab) const {
        // Tab 1 shows exchange 2 and tab 2 shows exchange 1. Without the activity the result is
        // null, which callers have to check.
        return activity() ? activity()->getExchange(kTabs + 1 - tab) : nullptr;
    }
    static Found<HeroConfig> heroOf(const ActivityExchangeModel& row);
    int m_tab = 1;
};
REGISTER_DIALOG(ActivityAssassinsPanel, "Activity.ActivityAssassinsPanel");

Found<HeroConfig> ActivityAssassinsPanel::heroOf(const ActivityExchangeModel& row) {
    const RewardList rewards = row.getRewardList();
    // The id of the first reward is used as the hero's id. An exchange without rewards has no
    // hero.
    return rewards.empty() ? nullptr : HeroConfig::find(rewards.front().id);
}

void ActivityAssassinsPanel::initNode() {
    ActivitySeparatedPanel::initNode();
    for (int tab = 1; tab <= kTabs; ++tab) {
        auto& button = need<TabButton>("tab" + std::to_string(tab));
        button.setVisible(true);
        const auto hero = rowOf(tab) ? heroOf(*rowOf(tab)) : nullptr;
        if (hero) button.setString(hero->name);
        addTabButton(std::to_string(tab), button, [this, tab] {
            m_tab = tab;
            refresh();
            return true;
        });
    }
    // Comes after the loop, because a tab must have been added before it can be selected.
    selectTabButton("1");
    need("change.exchange").onTap([this] {
        if (ActivityExchangeModel* row = rowOf(m_tab)) row->requestExchange();
    });
}

void ActivityAssassinsPanel::refresh() {
    onUpdateActivity(m_args.queue);
    // Both red dots are updated, not just the chosen one, so the player sees that the other hero
    // is available.
    for (int tab = 1; tab <= kTabs; ++tab)
        refreshRedDot(need("tab" + std::to_string(tab)), rowOf(tab) && rowOf(tab)->isOpening());
    const ActivityExchangeModel* row = rowOf(m_tab);
    if (!row) return;
    if (const auto hero = heroOf(*row)) {
        showHeroPicture(need<Sprite>("hero"), *hero, hero->quality);
        introduceHeroOnTap(need("hero"), hero->id);
        // The warning about an owned hero matters only before the exchange. If it is empty, the
        // label describes what the hero is for instead.
        const std::string note = row->isCompleted() ? "" : getOwnedWarning(hero->id);
        need<Label>("info").setString(note.empty() ? Serialize::format("Activity_heroFor", hero->name) : note);
    }
    // The cost with its button and the note for a completed exchange take turns, so only one of
    // them is visible.
    need("change").setVisible(!row->isCompleted());
    need("convertibility").setVisible(row->isCompleted());
    if (const RewardList costs = row->getNeedItemList(); !costs.empty()) need<Cost>("change.num").show(costs.front());
}
