/*
 * Shows one tier at a time, chosen by m_tier. A tab sets that number and calls refresh(), which
 * redraws the tabs' red dots, the three day columns and the hero picture; a change of the activity
 * leads to the same redraw. The panel stores nothing about payments or claims but asks the model,
 * which may be null, and then the days appear locked.
 */
#include "Activity/ActivityManager.h"
#include "Bag/OwnedNote.h"
#include "Dialog.h"
#include "Gifts/ActFirstPayQueueModel.h"
#include "Hero/HeroDisplay.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/activities/RechargeTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/heroes/HeroUtil.h"

// The dialog of the first recharge (首充). It has a tab for each tier and a column for each of the three days.
class ActivityFirstPayPanel : public Dialog, public ActivityManagerObserver {
public:
    struct Args {
        int activityId = 0;  // passed by the button; not used
        FIELDS(named("queue", activityId));
    };
    explicit ActivityFirstPayPanel(const Args&) { fileName = "MenuScene/NodeUI/FirstCharge1"; }
    void onActivityChanged(int activityId) override {
        // Compares with the same key by which activity() finds the model, so changes of other
        // activities cause no redraw.
        if (activityId == NewActivityType::kFirstPay) refresh();
    }

protected:
    void initNode() override;

private:
    // Looked up at each call and not stored, so the panel can't be left holding a pointer to a
    // model that has gone. Callers have to check for null.
    static ActFirstPayQueueModel* activity() {
        return NewActivityManager::instance().getActivity<ActFirstPayQueueModel>(NewActivityType::kFirstPay);
    }
    void refresh();
    void refreshDay(int day);
    void showHero();

    int m_tier = 1;
};
REGISTER_DIALOG(ActivityFirstPayPanel, "NewActivity.ActivityFirstPayPanel");

void ActivityFirstPayPanel::initNode() {
    for (int tier = 1; tier <= ActFirstPayQueueModel::kTiers; ++tier) {
        const std::string name = "tep" + std::to_string(tier);
        addTabButton(name, need(name), [this, tier] {
            m_tier = tier;
            refresh();
            return true;
        });
    }
    for (int day = 1; day <= ActFirstPayQueueModel::kDays; ++day) {
        // The day is fixed in the handler, but m_tier is read at the time of the tap, so one
        // handler per column works for all tiers.
        need("stage.day" + std::to_string(day) + ".lingqu").onTap([this, day] {
            if (activity()) activity()->onPickupActRewardRequest(m_tier, day);
        });
    }
    need("stage.recharge").onTap([] { g_scene->openDialog("System.RechargeMainUI"); });
    observe(ActivityManager::instance());
    // Comes after the loop that adds the tabs. There is no direct call of refresh() here, so the
    // first drawing is left to this tab's handler.
    selectTabButton("tep1");
}

void ActivityFirstPayPanel::refresh() {
    const ActFirstPayQueueModel* model = activity();
    for (int tier = 1; tier <= ActFirstPayQueueModel::kTiers; ++tier)
        refreshRedDot(need("tep" + std::to_string(tier)), model && model->hasRed(tier));
    need<Label>("stage.title").setString(Serialize::text("NewActivity_firstPay_" + std::to_string(m_tier)));
    need<Button>("stage.recharge")
        .setKind(model && model->isPaid(m_tier) ? Button::Kind::Secondary : Button::Kind::Primary);
    for (int day = 1; day <= ActFirstPayQueueModel::kDays; ++day) refreshDay(day);
    showHero();
}

void ActivityFirstPayPanel::refreshDay(int day) {
    const ActFirstPayQueueModel* model = activity();
    Node& column = need("stage.day" + std::to_string(day));
    const bool canTake = model && model->hasRewardCanReceive(m_tier, day);
    const bool isTaken = model && model->hasReceive(m_tier, day);
    column.need<Label>("name").setString(Serialize::text("NewActivity_day" + std::to_string(day)));
    column.need("light").setVisible(canTake);
    column.need("lingqu").setVisible(canTake);
    column.need("yilingqu").setVisible(isTaken);
    // The lock is what remains when a day can neither be taken nor has been taken, which includes
    // the case without a model.
    column.need("suo").setVisible(!canTake && !isTaken);
    const auto row = FirstPayConfig::find(FirstPayConfig::idOf(m_tier, day));
    // The number of cells in the layout ends the loop, not the number of rewards. With two rewards
    // and three cells, the third cell is hidden and the search for a fourth stops the loop;
    // rewards beyond the last cell aren't shown.
    for (size_t i = 0; row; ++i) {
        auto* cell = column.find<ItemNode>("item" + std::to_string(i + 1));
        if (!cell) break;
        cell->setVisible(i < row->reward.size());
        if (i >= row->reward.size()) continue;
        cell->initItem(row->reward[i].first, row->reward[i].second);
        showItemName(column.need<Label>("word" + std::to_string(i + 1) + ".name"), row->reward[i].first);
    }
}

// Shows the hero who is the first reward of the tier. The reward can also be fragments of him.
void ActivityFirstPayPanel::showHero() {
    // The hero comes from the tier's first day, whichever days are already taken.
    const auto row = FirstPayConfig::find(FirstPayConfig::idOf(m_tier, 1));
    if (!row || row->reward.empty()) return;
    const int item = row->reward.front().first;
    auto hero = HeroConfig::find(item);
    // The item wasn't a hero itself, so it is tried as fragments: pieceOf(0) serves as the
    // distance between the two kinds of id. If it were 1000, item 1007 would lead to hero 7.
    if (!hero) hero = HeroConfig::find(item - HeroUtil::pieceOf(0));
    if (!hero) return;
    auto& picture = need<Sprite>("stage.hero");
    // The size is read and fixed before showHeroPicture() runs, because afterwards it could be
    // that of the new picture.
    picture.setFixedSize(picture.getContentSize());
    showHeroPicture(picture, *hero, hero->quality);
    introduceHeroOnTap(picture, hero->id);
    const bool isTaken = activity() && activity()->hasReceive(m_tier, 1);
    // After the first day's reward is taken, the note is emptied, as a warning about owning the
    // item would no longer help the player.
    showOwned(need("stage.pieces"), isTaken ? "" : getOwnedWarning(item));
}
