/*
 * Fills the dialogs for the line-up, the damage ranking, the reward boxes and the purchase of
 * crusade orders. They hold no state of the boss hall themselves: they read it from
 * PrincipalBossManager and send the player's requests through it. The ranking and the boxes are
 * drawn again when the manager notifies them of a reply, while the purchase dialog works out its
 * limit once on opening and closes as soon as it has sent its request.
 */
#include "BossHall/PrincipalBossDialogs.h"

#include "Bag/DepotManager.h"
#include "Item/Balance.h"
#include "Item/CountSelector.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Player/OwnStanding.h"
#include "Serialize.h"
#include "platform/Label.h"

REGISTER_DIALOG(PrincipalBossEmbattlePanel, "Boss.PrincipalBossEmbattlePanel");
REGISTER_DIALOG(PrincipalBossRankPanel, "Boss.PrincipalBossRankPanel");
REGISTER_DIALOG(PrincipalRewardPanel, "Boss.PrincipalRewardPanel");
REGISTER_DIALOG(ItemBuyPanel, "Boss.ItemBuyPanel");

void PrincipalBossEmbattlePanel::initBaseInfo() {
    showHead(Serialize::text("Boss_wholeLineUp"), GamePlayer::instance().getRoleName());
}

// ---------------------------------------------------------------- ranking

PrincipalBossRankPanel::PrincipalBossRankPanel(Args args)
    : WarStandingsPanel({.title = "Boss_damageRank", .value = "Boss_damage"}), m_args(args) {}

void PrincipalBossRankPanel::initNode() {
    WarStandingsPanel::initNode();
    // Registers before the request, so that the reply reaches this dialog through
    // onGetBossRankInfo().
    observe(PrincipalBossManager::instance());
    PrincipalBossManager::instance().onGetBossRankRequest(m_args.id);
}

std::vector<WarStanding> PrincipalBossRankPanel::getRankData() const {
    std::vector<WarStanding> standings;
    if (const auto* ranks = PrincipalBossManager::instance().getRankList(m_args.id)) {
        // The manager keeps the list sorted, so the position gives the rank: the first lord finds
        // an empty vector and gets 1. Lords with equal damage get different ranks.
        for (const auto& lord : *ranks)
            standings.push_back({.id = lord.role_id(),
                                 .rank = static_cast<int>(standings.size()) + 1,
                                 .level = lord.level(),
                                 .name = lord.role_name(),
                                 .value = lord.value()});
    }
    return standings;
}

WarStanding PrincipalBossRankPanel::getMyRank() const {
    const int rank = PrincipalBossManager::instance().getSelfRank(m_args.id);
    // getSelfRank() counts in the same list and order as getRankData(), so rank 3 is the element
    // at index 2. Without a rank, the player's standing comes from ownStanding().
    return rank > 0 ? getRankData()[static_cast<size_t>(rank) - 1] : ownStanding();
}

// ---------------------------------------------------------------- boxes

namespace {

class PrincipalRewardItemView : public RewardBoxView {
public:
    explicit PrincipalRewardItemView(const RewardBox& box) : RewardBoxView(Args{.box = box}) {}

protected:
    // The box doesn't change here. The reply updates the manager, whose notification makes the
    // panel draw all boxes again.
    void onPickUpBtnClick() override { PrincipalBossManager::instance().onReceiveBoxRequest(getBox().id); }
};

}  // namespace

void PrincipalRewardPanel::initNode() {
    need<Label>("title").setString(Serialize::text("Boss_boxes"));
    onGetTurnBox();
}

void PrincipalRewardPanel::onGetTurnBox() {
    // Read again on each call, so that the number and the boxes below it come from the same state.
    const int times = PrincipalBossManager::instance().getWholeBossChallegeTime();
    need<Label>("number").setString(Serialize::format("Boss_myTimes", times));
    RewardBoxesPanel::onGetTurnBox();
}

std::shared_ptr<RewardBoxView> PrincipalRewardPanel::createItemView(const RewardBox& box) {
    return create<PrincipalRewardItemView>(box);
}

// ---------------------------------------------------------------- crusade orders

int64_t ItemBuyPanel::priceOf(int64_t count) {
    // The price depends on the orders already bought today, so the same count costs a different
    // amount after another purchase.
    return BossHall::orderPrice(PrincipalBossManager::instance().getExclusiveBossChallegeTime(), count);
}

void ItemBuyPanel::initNode() {
    need<ItemNode>("item").initItem(m_args.itemId);
    showItemName(need<Label>("name"), m_args.itemId);
    need<Label>("count").setString(std::to_string(DepotManager::instance().getItemCount(m_args.itemId)));
    // Also ends the loop below for a player who could pay for more.
    constexpr int kMax = 999;
    const int bought = PrincipalBossManager::instance().getExclusiveBossChallegeTime();
    int64_t left = DepotManager::instance().getItemOrResCount(m_args.costId);
    // Each order has its own price, so the loop pays for them one by one until the money runs out.
    // With 100 in hand and prices of 30, 40 and 50, the rest is 70, 30 and then -20, so two are
    // affordable.
    int affordable = 0;
    while (affordable < kMax && (left -= BossHall::orderPrice(bought + affordable + 1)) >= 0) ++affordable;
    auto& selector = need<CountSelector>("selector");
    selector.setGreyEnabled(true);
    selector.setRefusal(
        [this] { g_scene->showTips(Serialize::format("Draw_lacks", ItemUtil::getName(m_args.costId))); });
    selector.start(affordable, [this](int64_t count) { need<Price>("price").show({m_args.costId, priceOf(count)}); });
    need("confirm").onTap([this, &selector] {
        const int count = static_cast<int>(selector.getCount());
        // Computes the price again and checks it against the current balance, since both may have
        // changed since the dialog opened.
        if (!canPay({{m_args.costId, priceOf(count)}})) return;
        PrincipalBossManager::instance().onBuyChallegeOrderRequest(m_args.itemId, count);
        close();
    });
}
