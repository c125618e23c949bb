/*
 * Shows the membership cards with their privileges, prices and rewards, and in VipMainPanel also
 * the gifts, on a second tab. Each view fills the parts that depend on the tables once, in
 * initNode(), and the parts that depend on the player in refresh(). Purchases go to SdkManager,
 * reward claims to VipManager and gifts to GamePlayer. From onEnter() on, card views observe
 * VipManager and gift views observe GamePlayer.
 */
#include "Vip/VipPanel.h"

#include <algorithm>
#include <array>

#include "Elements/Marks.h"
#include "Elements/Rows.h"
#include "Item/ItemRow.h"
#include "Questions/CostConfirmPanel.h"
#include "Sdk/SdkManager.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/Number.h"
#include "Util/TimeText.h"
#include "platform/Art.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"
#include "shared/account/ShopConfig.h"

REGISTER_DIALOG(VipPanel, "Vip.VipPanel");
REGISTER_DIALOG(VipMainPanel, "Vip.VipMainPanel");

namespace {

// One privilege as a card shows it: `field` completes the text key of the caption, and `value` is
// ready to display.
struct Line {
    std::string field, value;
};

// `kind` selects the text that the number is put into, so each kind used needs its own Vip_value_
// text.
std::string valueText(const std::string& kind, double value) {
    return Serialize::format("Vip_value_" + kind, Number::formatFloat(value, 1));
}

// Converts the table's units into those of the text: 300 seconds of building become 5 minutes,
// 36000 seconds offline become 10 hours, and a discount of 0.2 becomes 10 * (1 - 0.2) = 8, the
// tenths of the price that remain. Privileges not listed here show only that they are on.
std::string valueText(Privilege privilege, double value) {
    const std::string field = getPrivilegeField(privilege);
    switch (privilege) {
        case Privilege::kBuildTime: return valueText(field, value / 60);
        case Privilege::kTerrOfflineLimit: return valueText(field, value / 3600);
        case Privilege::kFiveRecruitCost: return valueText(field, 10 * (1 - value));
        case Privilege::kAltarRefreshTimes:
        case Privilege::kGlodChangeTimes:
        case Privilege::kStageFightResetTimes:
        case Privilege::kArenaBuyTimes: return valueText("times", value);
        default: return Serialize::text("Vip_value_on");
    }
}

// Returns the card's privileges in the order of the enum, and then those that have their own columns in VipConfig.
std::vector<Line> linesOf(const VipConfig& card) {
    std::vector<Line> lines;
    // The loop relies on kArenaBuyTimes being the last value of the enum; one added after it would
    // not be listed.
    for (int i = 0; i <= static_cast<int>(Privilege::kArenaBuyTimes); ++i) {
        const auto privilege = static_cast<Privilege>(i);
        // The map is searched directly because getValue() returns 0 for a missing entry too, and a
        // missing one must not produce a line.
        const auto value = card.privileges.find(getPrivilegeField(privilege));
        if (value != card.privileges.end()) lines.push_back({value->first, valueText(privilege, value->second)});
    }
    // Only an advantage over row 0 is worth a line: if everybody may open 2 boxes, a card with 2
    // shows nothing and one with 3 does. Row 0 must exist.
    if (card.open_box_num > VipConfig::find(0)->open_box_num)
        lines.push_back({"open_box", std::to_string(card.open_box_num)});
    if (card.toparena_times > 0) lines.push_back({"toparena", valueText("toparena", card.toparena_times)});
    return lines;
}

}  // namespace

// ---------------------------------------------------------------- a card

void VipCardView::initNode() {
    // The layout must contain the nodes fact1 to fact7. Further lines would not be shown.
    constexpr int kLines = 7;
    // Level 1 takes index 0, silver. Raising kCards without adding a name here would leave a null
    // pointer in the array.
    constexpr std::array<const char*, VipManager::kCards> kMetals{"silver", "gold", "red"};
    // The view needs a row for its level, as the pointer is used unchecked here and in refresh().
    const VipConfig& row = *VipConfig::find(m_level);
    need<Art>("ground").setArt({.name = std::string("member-") + kMetals.at(static_cast<size_t>(m_level) - 1)});
    need<Label>("character").setString(row.character);
    need<Label>("name").setString(VipManager::getCardName(m_level));
    const std::vector<Line> lines = linesOf(row);
    for (int i = 1; i <= kLines; ++i) {
        Node& fact = need("fact" + std::to_string(i));
        const bool isUsed = i <= static_cast<int>(lines.size());
        fact.setVisible(isUsed);
        if (!isUsed) continue;
        const Line& line = lines[static_cast<size_t>(i) - 1];
        fact.need<Label>("caption").setString(Serialize::text("Vip_privilege_" + line.field));
        fact.need<Label>("value").setString(line.value);
    }
    const auto product = ShopConfig::find(row.product);
    const std::string price = Number::formatFloat(product ? product->price : 0, 2);
    need<Button>("buy").setString(Serialize::format("Vip_price", price));
    // Buying and renewing are the same purchase of the same product, so both buttons share this
    // handler.
    const auto buy = [id = row.product] { SdkManager::instance().onApplyBillIDRequest(id); };
    need("buy").onTap(buy);
    need("running.renew").onTap(buy);
    need("running.claim").onTap([this] {
        // The card is looked up at the time of the tap, since it may have expired or lost its
        // rewards after the button was drawn.
        const VipCard* card = VipManager::instance().getCard(m_level);
        // The set is ordered by VipReward, so activation comes before daily and daily before
        // renewal. Each tap claims one reward.
        if (card && !card->rewards.empty()) VipManager::instance().onVipRewardRequest(m_level, *card->rewards.begin());
    });
}

void VipCardView::onEnter() {
    NodeView::onEnter();
    observe(VipManager::instance());
}

// Shows the same reward that a tap on the claim button requests, since both take the first of the
// set. Once that one is claimed, the next refresh moves on to the following one.
void VipCardView::refresh() {
    const VipCard* card = VipManager::instance().getCard(m_level);
    const bool hasReward = card && !card->rewards.empty();
    // A card that the player doesn't have shows the reward for its purchase. An active card without unclaimed rewards
    // shows its daily reward.
    const VipReward next = hasReward ? *card->rewards.begin() : card ? VipReward::kDaily : VipReward::kActive;
    need("buy").setVisible(!card);
    need("running").setVisible(card);
    need("running.claim").setVisible(hasReward);
    need("running.claimed").setVisible(!hasReward);
    need<Label>("rewardName").setString(Serialize::text("Vip_reward" + std::to_string(static_cast<int>(next))));
    need<ItemRow>("rewards").show(rewardsOf(VipConfig::find(m_level)->getReward(next)));
    refreshTime();
}

void VipCardView::refreshTime() {
    // Without a card the old time stays in the label, which refresh() hides together with its
    // parent node.
    if (const VipCard* card = VipManager::instance().getCard(m_level))
        need<Label>("running.time").setString(getFormatDtimeStr(card->getLeftTime()));
}

void VipPanel::initNode() {
    for (int level = 1; level <= VipManager::kCards; ++level) {
        need("cards").add(create<VipCardView>(level)).setName("card" + std::to_string(level));
    }
    HelpTips::explainOnTap(need("help"), Serialize::text("Vip_help"));
}

// ---------------------------------------------------------------- gifts

void VipGiftView::initNode() {
    const BtVipGiftConfig& row = *BtVipGiftConfig::find(m_id);
    need<Label>("name").setString(Serialize::text("Vip_gift" + std::to_string(m_id)));
    need<ItemRow>("rewards").show(rewardsOf(row.reward));
    auto& take = need<Button>("take");
    take.setString(Serialize::text(row.cost > 0 ? "Vip_buyGift" : "Vip_free"));
    if (row.cost > 0) {
        take.setKind(Button::Kind::Secondary);
        take.setPrice(Theme::drawing("ingot"), std::to_string(row.cost));
    }
    take.onTap([id = m_id, cost = row.cost] {
        // Both ways to take a gift end in this request: a free one sends it at once, one with a
        // price only through the confirmation dialog.
        const auto request = [id] { GamePlayer::instance().onGetVipRewardRequest(id); };
        if (cost == 0) return request();
        g_scene->openDialog<CostConfirmPanel>(
            {.cost = cost, .desc = Serialize::text("Vip_askGift"), .okHandler = request, .check = [id] {
                 // True as long as the gift isn't among those already taken.
                 return std::ranges::count(GamePlayer::instance().getVipRewardState(), id) == 0;
             }});
    });
}

void VipGiftView::onEnter() {
    NodeView::onEnter();
    observe(GamePlayer::instance());
}

void VipGiftView::refresh() {
    const bool isTaken = std::ranges::count(GamePlayer::instance().getVipRewardState(), m_id) > 0;
    need("take").setVisible(!isTaken);
    need("claimed").setVisible(isTaken);
    need<Chest>("chest").show(m_id == 1 ? 4 : 5, isTaken ? Chest::State::Taken : Chest::State::Ready);
}

void VipGiftView::onGetVipReward(int giftId) {
    // Every gift view hears of every gift taken, so without this test each of them would show a
    // reward.
    if (giftId != m_id) return;
    refresh();
    g_scene->showReward(rewardsOf(BtVipGiftConfig::find(m_id)->reward));
}

void VipMainPanel::initNode() {
    // The base class fills the "cards" node that the first tab switches to.
    VipPanel::initNode();
    Node& gifts = need("gifts");
    for (const BtVipGiftConfig& row : BtVipGiftConfig::rows())
        gifts.add(create<VipGiftView>(row.id)).setName("gift" + std::to_string(row.id));
    m_tabs.addTabNode(1, need("tab1"), &need("cards"));
    m_tabs.addTabNode(2, need("tab2"), &gifts);
    // Selected last, when both tabs and their contents are known.
    m_tabs.selectTab(1);
}
