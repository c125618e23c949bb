#include "Activity/ActivityHall.h"
#include "Item/ItemRow.h"
#include "Login/LoginManager.h"
#include "Login/LoginUtil.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "platform/Device.h"
#include "platform/Http.h"
#include "platform/Widgets.h"
#include "proto/Player.pb.h"
#include "shared/activities/QueueTables.h"

// A partner's web shop for phone cards (电话卡). A player who has visited the shop can take a gift. The server knows
// whether he has visited it.

namespace {

class ActSimpleQueueModel : public ActivityQueueBaseModel {
public:
    using ActivityQueueBaseModel::ActivityQueueBaseModel;
    void initRows() override { addRows<ActivityRowModel<AdrewardConfig>, AdrewardConfig>(); }
    void setCurNum(const ActivityInfo& info) override;
    bool isDirty() const override { return false; }  // the state is only requested at login and when the gift is taken
    // The red dot also appears before the player's first visit to the shop.
    std::optional<bool> getAllObjectState() const override {
        return isUpdating() && !m_isTaken && !GamePlayer::instance().checkChanelId(GamePlayerChanelId::kTessarin);
    }
    // Without a shop, the page is only available if the player has visited the shop before. He may still have a gift to
    // take.
    std::string getClosedReason() const override {
        return getShopUrl().empty() && !m_hasVisited ? Serialize::text("Activity_notOpen")
                                                     : ActivityQueueBaseModel::getClosedReason();
    }
    std::string getUITypeName(int) const override { return "Activity.ActivityPhoneCardUI"; }
    bool getIsCanGetCard() const { return m_hasVisited; }
    bool getIsAlreadyHaveCard() const { return m_isTaken; }
    // Returns the shop's address with the player's ids. Empty if there is no shop.
    static std::string getShopUrl();

private:
    bool m_hasVisited = false, m_isTaken = false;
};
const QueueActivity<ActSimpleQueueModel> simple("Simple");

void ActSimpleQueueModel::setCurNum(const ActivityInfo& info) {
    const auto* reply = info.as<msg::msgs10217>();
    if (!reply) return;
    m_hasVisited = reply->is_click() == 1;
    m_isTaken = reply->is_received() == 1;
}

std::string ActSimpleQueueModel::getShopUrl() {
    constexpr int kShop = 7;
    const auto row = ActivityUIRuleConfig::find(kShop);
    if (!row || row->url.empty()) return "";
    const auto server = LoginManager::instance().getLoginServer();
    const GamePlayer& player = GamePlayer::instance();
    // `data` must already be encoded in the table.
    return row->url + "serverId=" + std::to_string(server ? server->getId() : 0) +
           "&roleId=" + std::to_string(player.getPlayerID()) +
           "&gameCode=1&userCode=" + Http::encode(player.getUserCode()) +
           "&data=" + (LoginUtil::getPackageId() == 0 ? row->data : row->package_data);
}

}  // namespace

class ActivityPhoneCardUI : public ActivityPage {
public:
    explicit ActivityPhoneCardUI(Args args) : ActivityPage(args) { fileName = "MenuScene/NodeUI/ActivityPhoneCard"; }
    void refresh() override;

protected:
    void initNode() override;
};
REGISTER_VIEW(ActivityPhoneCardUI, "Activity.ActivityPhoneCardUI");

void ActivityPhoneCardUI::refresh() {
    const auto* model = activity<ActSimpleQueueModel>();
    if (!model) return;
    need<Label>("act_title").setString(model->getName());
    if (const ActivityBaseModel* gift = model->getNextObject()) need<ItemRow>("rewards").show(gift->getRewardList());
    need("look").setVisible(!ActSimpleQueueModel::getShopUrl().empty());
    need("yilingqu").setVisible(model->getIsAlreadyHaveCard());
    need("lingqu").setVisible(!model->getIsAlreadyHaveCard());
    need<Button>("lingqu").setEnabledLook(model->getIsCanGetCard());
}

void ActivityPhoneCardUI::initNode() {
    need("look").onTap([] { Device::openUrl(ActSimpleQueueModel::getShopUrl()); });
    need("lingqu").onTap([this] {
        const auto* model = activity<ActSimpleQueueModel>();
        if (model && model->getIsCanGetCard() && !model->getIsAlreadyHaveCard())
            ActivityManager::instance().onGetPhoneCardRequest(1);
    });
}
