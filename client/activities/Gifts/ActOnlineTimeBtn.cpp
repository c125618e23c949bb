#include <nlohmann/json.hpp>

#include "Gifts/ActOnlineTimeQueueModel.h"
#include "Home/MenuButton.h"
#include "Scene.h"
#include "Serialize.h"
#include "UI/PopDialogManager.h"
#include "platform/Label.h"

// A button of the home screen for rewards for online time (在线礼包 and 赠将). It shows the time until the next reward
// and is hidden after the last one. If `unlocked` is set in OpenLevelConfig, a tap takes a reward that is ready without
// opening the dialog. The dialog then also opens by itself if the client learns of the activity while the home screen
// is open, for example when the lord reaches the necessary level.
class ActOnlineTimeBtn : public MenuButton, public ActivityManagerObserver, public ActivityObserver {
public:
    struct Args {
        int id = 0;  // id of the activity
        bool unlocked = false;
        FIELDS(id, unlocked);
    };
    explicit ActOnlineTimeBtn(Args args) : m_args(args) {}
    void onCreateActivity(int activityId) override;
    void onActivityChanged(int activityId) override;
    void onPickupActReward(int activityId, int rowId) override;
    void onUpdateActivity(int) override { showTime(); }
    void onActivityEnded(int) override { refresh(); }
    // Does nothing, because getDefaultVisible() decides whether the button is visible.
    void onRedDotChange(const std::string&, std::optional<bool>) override {}

protected:
    void initTap() override;
    void addCustomListener() override;
    std::optional<bool> getDefaultVisible() const override;
    std::optional<bool> getRedDotValue() const override { return {}; }
    // Keeps the button out of the drawer, because the player should see the countdown.
    int64_t getLeftTime() const override { return 0; }

private:
    ActOnlineTimeQueueModel* queue() const { return ActOnlineTimeQueueModel::find(m_args.id); }
    void showTime();
    void onButtonClick();

    const Args m_args;
};
REGISTER_VIEW(ActOnlineTimeBtn, "Activity.ActOnlineTimeBtn");

void ActOnlineTimeBtn::addCustomListener() {
    observe(ActivityManager::instance());
    if (queue()) observe(*queue());
    showTime();
}

std::optional<bool> ActOnlineTimeBtn::getDefaultVisible() const {
    return queue() && queue()->isUpdating() && queue()->getCurObj();
}

void ActOnlineTimeBtn::showTime() {
    if (!queue()) return;
    const std::string time = queue()->getCurDescNum();
    button().need<Label>("caption").setString(time.empty() ? Serialize::text("Activity_take") : time);
}

void ActOnlineTimeBtn::initTap() {
    button().onTap([this] {
        if (!isPlaying()) onButtonClick();
    });
}

void ActOnlineTimeBtn::onButtonClick() {
    ActivityBaseModel* gift = queue() ? queue()->getCurObj() : nullptr;
    if (!gift || (m_args.unlocked && gift->isOpening() && gift->requestPickUp())) return;
    g_scene->openDialog(queue()->getPanelName(), {{"queue", m_args.id}});
}

void ActOnlineTimeBtn::onCreateActivity(int activityId) {
    if (activityId != m_args.id || !queue()) return;
    observe(*queue());
    if (!m_args.unlocked) return;
    PopDialogManager::instance().addPopDialog(
        {.name = queue()->getPanelName(),
         .arg = std::make_shared<nlohmann::json>(nlohmann::json{{"queue", activityId}, {"param", true}}),
         .scenes = {"MenuScene"},
         .onlyone = true,
         .bCheck = true});
}

void ActOnlineTimeBtn::onActivityChanged(int activityId) {
    if (activityId != m_args.id) return;
    refresh();
    showTime();
}

void ActOnlineTimeBtn::onPickupActReward(int activityId, int rowId) {
    const ActivityBaseModel* gift = activityId == m_args.id && queue() ? queue()->getObject(rowId) : nullptr;
    if (!gift) return;
    g_scene->showReward(gift->getRewardList());
    refresh();
    showTime();
}
