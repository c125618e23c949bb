#include "Bag/OwnedNote.h"
#include "Dialog.h"
#include "Gifts/ActOnlineTimeQueueModel.h"
#include "Hero/HeroDisplay.h"
#include "Serialize.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"

// The dialog of the free hero (赠将), whom the player gets after some online time. If the client learns of the activity
// while the home screen is open, the dialog opens by itself to announce the hero.
class ActivityGiveHeroPanel : public Dialog, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int queue = 0;       // id of the activity
        bool param = false;  // true if the dialog has opened by itself
        FIELDS(queue, param);
    };
    explicit ActivityGiveHeroPanel(Args args) : m_args(args) { fileName = "MenuScene/NodeUI/ActivityCome"; }
    void onUpdateActivity(int) override { refresh(); }
    void onActivityChanged(int) override { refresh(); }
    void onPickupActReward(int activityId, int) override {
        if (activityId == m_args.queue) close();
    }

protected:
    void initNode() override;
    void onTouchMask(const Touch&) override {
        if (m_hasTried || need("time").isVisible()) close();
    }

private:
    ActOnlineTimeQueueModel* queue() const { return ActOnlineTimeQueueModel::find(m_args.queue); }
    void refresh();

    const Args m_args;
    // The player has tapped "take"; he can then close the dialog even if the server has refused.
    bool m_hasTried = false;
};
REGISTER_DIALOG(ActivityGiveHeroPanel, "Activity.ActivityGiveHeroPanel");

void ActivityGiveHeroPanel::initNode() {
    observe(ActivityManager::instance());
    closeWith("waitbutton");
    need("lingqu").onTap([this] {
        m_hasTried = true;
        if (ActivityBaseModel* gift = queue() ? queue()->getCurObj() : nullptr) gift->requestPickUp();
    });
    if (!queue()) return;
    observe(*queue());
    need<Label>("title").setString(queue()->getName());
    for (const auto& [id, gift] : queue()->getAllObjects()) {
        const RewardList rewards = gift->getRewardList();
        const auto hero = rewards.empty() ? nullptr : HeroConfig::find(rewards.front().id);
        if (!hero) continue;
        showHeroPicture(need<Sprite>("hero"), *hero, hero->quality);
        introduceHeroOnTap(need("hero"), hero->id);
        showOwned(need("pieces"), getOwnedWarning(hero->id));
        need<Label>("text").setString(Serialize::format("Activity_heroComes", hero->name));
    }
    refresh();
}

void ActivityGiveHeroPanel::refresh() {
    if (!queue()) return;
    const ActivityBaseModel* gift = queue()->getCurObj();
    const bool isReady = gift && gift->isOpening(), isAnnounced = m_args.param && !isReady;
    need("waitbutton").setVisible(isAnnounced);
    for (const char* name : {"time", "timebg", "close"}) need(name).setVisible(!isReady && !isAnnounced);
    need<Label>("time").setString(Serialize::text("Activity_countdown") + queue()->getCurDescNum());
    need("wait").setVisible(!isReady);
    need("lingqu").setVisible(isReady);
}
