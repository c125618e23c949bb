/*
 * Previews what a rebirth or a decomposition returns, and shows the same amounts as a reward once
 * the reply arrives. initNode() fills m_returns per item, and listOf() adds up the entries that
 * are asked for. For equipment that is reborn, the entry comes later through
 * updateEquipClearMaster(), which redraws the list. confirm() sets m_isConfirmed and calls the
 * handler, and only after that do the two reply methods close the dialog.
 */
#include "Recycling/RecyclePreviewPanel.h"

#include <algorithm>

#include "Item/ItemNodes.h"
#include "Serialize.h"
#include "Util/NodeUtil.h"
#include "Util/TableAdd.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"

REGISTER_DIALOG(RecyclePreviewPanel, "Depot.RecyclePreviewPanel");

namespace {
constexpr int64_t kHero = 0;
}  // namespace

bool RecyclePreviewPanel::showPrice(Node& price, bool isHero, int cost) {
    const int64_t cards = isHero ? DepotManager::instance().getItemCount(HeroUtil::kHeroResetItem) : 0;
    price.setVisible(cost > 0);
    showItemIcon(price.need<Sprite>("icon"), cards > 0 ? HeroUtil::kHeroResetItem : ItemId::kDiamond);
    // With three cards held it shows "3 / 1", otherwise the cost in diamonds.
    price.need<Label>("value").setString(cards > 0 ? std::to_string(cards) + " / 1" : std::to_string(cost));
    return cards == 0;
}

void RecyclePreviewPanel::initNode() {
    need<Label>("title").setString(Serialize::text(m_args.reborn ? "recycle_preview_reborn" : "recycle_preview_sell"));
    need<Button>("confirm").setString(
        Serialize::text(m_args.reborn ? "recycle_confirm_reborn" : "recycle_confirm_sell"));
    need("confirm").onTap([this] { confirm(); });

    // A reset card replaces the diamonds, so the handler then gets 0.
    m_pay = showPrice(need("price"), m_args.heroId > 0, m_args.cost) ? m_args.cost : 0;

    bool isPrecious = false;
    if (const Hero* hero = HeroManager::instance().getHero(m_args.heroId)) {
        m_returns[kHero] = hero->getRebornReturn();
        // confirm() repeats this check and shows the error.
        need<Button>("confirm").setEnabledLook(bool(hero->isCanReset()));
    }
    for (const int64_t uid : m_args.uids) {
        const auto item = DepotManager::instance().getItemByUid(uid);
        if (!item) continue;
        isPrecious |= item->getQuality() >= Quality::kOrange;
        // What equipment returns at a rebirth depends on its washing (洗炼). updateEquipClearMaster() computes it when
        // the data has arrived.
        if (!m_args.reborn)
            m_returns[uid] = resolveReturns(*item);
        else if (item->getType() != ItemCommonType::kEquip)
            m_returns[uid] = item->getRebornReturn();
    }
    // A rebirth never shows the warning. When decomposing, one item of orange quality or better is
    // enough.
    need("warning").setVisible(!m_args.reborn && isPrecious);
    showReturns();
    observe(DepotManager::instance());
    observe(HeroManager::instance());
    observe(EquipManager::instance());
    // This comes after the observers are registered, so that the answer isn't missed. The first
    // uid is enough, since a rebirth takes one item.
    if (m_args.reborn && !m_args.uids.empty()) EquipManager::instance().onReqSeeEquipClearData(m_args.uids.front());
}

void RecyclePreviewPanel::updateEquipClearMaster(int64_t uid, int level, int exp) {
    const auto item = DepotManager::instance().getItemByUid(uid);
    // Answers about items outside this dialog are ignored, and so are all answers while
    // decomposing.
    if (!item || !m_args.reborn || std::ranges::find(m_args.uids, uid) == m_args.uids.end()) return;
    m_returns[uid] = item->getRebornReturn(AffinationMasterConfig::getTotalExp(level, exp));
    showReturns();
}

RecyclePreviewPanel::Returns RecyclePreviewPanel::resolveReturns(const BaseItemModel& item) {
    const auto row = item.isFaBaoItemReturnConfig() ? ItemReturnConfig::find(item.getId()) : nullptr;
    // Without listed returns, the item brings its price for each piece: a price of 100 and a count
    // of 5 give 500 of its money type.
    if (!row || row->returns.empty()) return {{item.getPriceMoneyType(), item.getPrice() * item.getCount()}};
    Returns returns;
    tableAdd(returns, row->returns);
    return returns;
}

RewardList RecyclePreviewPanel::listOf(const std::vector<int64_t>& uids) const {
    Returns sum;
    for (const int64_t uid : uids) {
        const auto own = m_returns.find(uid);
        // Equipment whose data hasn't arrived has no entry yet and adds nothing.
        if (own == m_returns.end()) continue;
        tableAdd(sum, own->second);
    }
    RewardList list;
    for (const auto& [item, count] : sum) {
        // Entries without a positive id and count are not shown.
        if (item > 0 && count > 0) list.emplace_back(item, count);
    }
    return list;
}

void RecyclePreviewPanel::showReturns() {
    constexpr int kColumns = 5;
    auto& list = need<ScrollView>("scrollView");
    resetScoolItemNode(list, listOf(m_args.heroId ? std::vector{kHero} : m_args.uids), false, 20, kColumns);
    fitToList(*m_csNode, list);
}

void RecyclePreviewPanel::confirm() {
    // While a recycling is under way, further taps do nothing, so no second request is sent.
    if (DepotManager::instance().isRecycling()) return;
    if (const Hero* hero = HeroManager::instance().getHero(m_args.heroId)) {
        const std::string lock = HeroManager::getResetLockTips();
        // A lock is reported before the hero's own condition, and either one stops the request.
        if (!lock.empty()) return void(g_scene->showTips(lock));
        if (const HeroCheck check = hero->isCanReset(); !check) return g_scene->handleErrorCode(check.error);
    }
    // Must be set before the handler runs, because replies are ignored without it.
    m_isConfirmed = true;
    m_args.handler(m_pay);
}

void RecyclePreviewPanel::finish(const std::vector<int64_t>& uids) {
    // The amounts come from m_returns, limited to the uids in the reply, and not from the server.
    g_scene->showReward(listOf(uids));
    close();
}

void RecyclePreviewPanel::onSellItemNew(const std::vector<int64_t>& uids) {
    // Ignores the result of a batch that another dialog has started.
    const bool isOwn =
        std::ranges::any_of(uids, [this](int64_t uid) { return std::ranges::count(m_args.uids, uid) > 0; });
    if (m_isConfirmed && isOwn) finish(uids);
}

void RecyclePreviewPanel::onHeroReset(int heroId) {
    // The reply names the hero, but his returns are stored under kHero.
    if (m_isConfirmed && heroId == m_args.heroId) finish({kHero});
}
