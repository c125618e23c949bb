/*
 * Offers the donations of a legion and the reward boxes that its score fills. initNode sets up
 * what comes from the tables, and refresh updates what changes: the funds, the donations left, the
 * score and whether the player can pay. A tap on a card runs donate, which handles the price
 * before the request goes out. A tap on a box runs openBox, which works out the state of the
 * reward at that moment.
 */
#include "Legion/FamilyDonatePanel.h"

#include <algorithm>

#include "Item/Balance.h"
#include "Item/ItemUtil.h"
#include "Legion/FamilyPanel.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "Player/GamePlayer.h"
#include "Rewards/CommonBox.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "UI/ViewUtil.h"
#include "Util/Text.h"
#include "platform/Widgets.h"
#include "shared/items/ItemIds.h"
#include "shared/legion/FamilyTables.h"

REGISTER_DIALOG(FamilyDonatePanel, "Family.FamilyDonatePanel");

namespace {

// Opens the donations from links such as missions. Without a legion, only FamilyPanel opens. If FamilyPanel is already
// open, it opens again with the activities, so that the player returns to them.
const ViewUtil::Jump donationJump("Family.FamilyDonatePanel", [](const nlohmann::json&) {
    g_scene->openDialog<FamilyPanel>({.tab = g_scene->getDialog<FamilyPanel>() ? "active" : ""});
    if (FamilyManager::instance().hasFamily()) g_scene->openDialog<FamilyDonatePanel>();
});

void donate(const ContributeConfig& row) {
    // Only the first price counts. Each row needs at least one, as at(0) throws on an empty list.
    const auto [item, count] = row.upcost.at(0);
    const CostInfo cost{.cost = count,
                        .okHandler = [id = row.id] { FamilyManager::instance().onFamilyDonateRequest(id); },
                        .title = Serialize::text("family_donation"),
                        .desc = row.name};
    // Gold and diamonds go through GamePlayer, which receives the request as a handler. For other
    // items there is no such step, and the request is sent at once.
    if (item == ItemId::kGold)
        GamePlayer::instance().costGold(cost);
    else if (item == ItemId::kDiamond)
        GamePlayer::instance().costDiamond(cost);
    else
        cost.okHandler();
}

}  // namespace

void FamilyDonatePanel::initNode() {
    HelpTips::explainOnTap(need("help"), Serialize::text("family_donateText"));
    constexpr int kLongest = 99999;  // higher prices are shortened
    for (const ContributeConfig& row : ContributeConfig::rows()) {
        // The layout needs a node for each row of the table: id 2 belongs to the node jishi2.
        Node& card = need("jishi" + std::to_string(row.id));
        card.need<Label>("name").setString(row.name);
        card.need<Label>("score").setString(Serialize::fill(Serialize::text("family_scoreGain"), row.score));
        card.need<Label>("funds").setString("+ " + std::to_string(row.funds));
        card.need<Label>("contribution").setString("+ " + std::to_string(row.contribution));
        auto& button = card.need<Button>("ok");
        const auto [item, count] = row.upcost.at(0);
        button.setPrice(Theme::drawing(item == ItemId::kGold ? "coin" : "ingot"),
                        ItemUtil::customFormatCount(count, kLongest));
        // Captures a reference into the table and not a copy, so the rows must stay in place while
        // the dialog is open.
        button.onTap([&row] { donate(row); });
    }
    std::vector<int64_t> scores;
    // The boxes stand in the order of the table. refresh and openBox rely on this when they match
    // boxes to rows.
    for (const ContributeBoxConfig& row : ContributeBoxConfig::rows()) scores.push_back(row.score);
    auto& boxes = need<CommonBox>("boxes");
    boxes.setBoxes(std::move(scores));
    boxes.setClickHandler([this](int index, RewardState) { openBox(index); });
}

void FamilyDonatePanel::refresh(const FamilyModel& family) {
    const FamilyManager& manager = FamilyManager::instance();
    const bool isNormal = FamilyBuildManager::instance().isInNormalState();
    auto& state = need<Label>("state");
    state.setString(Serialize::text(isNormal ? "family_DonatePanel_1" : "family_DonatePanel_2"));
    state.setColorId(isNormal ? "G2" : "R0");
    need<Label>("funds").setString(Text::formatCount(family.getFunds()));
    // Doesn't fall below 0: with 12 donations made and a limit of 10, it shows 0 left.
    const int left = std::max(kFamilyDonateTimes - manager.getDonateTimes(), 0);
    need<Label>("left").setString(Serialize::format("family_DonatePanel_3", left, kFamilyDonateTimes));
    // One entry per row, in the same order as the scores passed to setBoxes, because only the
    // position links a flag to its box.
    std::vector<bool> taken;
    for (const ContributeBoxConfig& row : ContributeBoxConfig::rows())
        taken.push_back(manager.donationRewardHasReceive(row.id));
    need<CommonBox>("boxes").setValue(family.getDonationScore(), taken);
    for (const ContributeConfig& row : ContributeConfig::rows()) {
        const auto [item, count] = row.upcost.at(0);
        auto& button = need<Button>("jishi" + std::to_string(row.id) + ".ok");
        // Two separate signs: the button turns grey when no donations are left, while setPayable
        // shows whether the player can afford the price.
        button.setEnabledLook(left > 0);
        button.setPayable(isPayable({item, count}));
    }
}

// The bar lights up a box when the legion's score is high enough. To take the reward, the member must also have donated
// often enough himself.
void FamilyDonatePanel::openBox(int index) {
    const FamilyManager& manager = FamilyManager::instance();
    // Boxes count from 1 and rows from 0, so box 3 reads row 2. An index of 0 would wrap to a huge
    // number, and at() would throw.
    const ContributeBoxConfig& row = ContributeBoxConfig::rows().at(static_cast<size_t>(index) - 1);
    const FamilyModel* family = manager.getMyFamily();
    const bool isReached =
        family && family->getDonationScore() >= row.score && manager.getDonateTimes() >= row.frequency;
    // A reward already taken is tested first, as its conditions still hold afterwards. If a box
    // needs a score of 100 and 2 donations, a legion with 120 and a member with 1 donation give
    // kNotFinish.
    g_scene->openDialog<RewardShowPanel>(
        {.title = row.name,
         .state = manager.donationRewardHasReceive(row.id) ? RewardState::kHasReward
                  : isReached                              ? RewardState::kCanReward
                                                           : RewardState::kNotFinish,
         .text = Serialize::format("family_boxNeeds", row.frequency),
         .rewards = rewardsOf(row.reward),
         .handler = [id = row.id] { FamilyManager::instance().onDonateRewardRequest(id); },
         .quality = need<CommonBox>("boxes").getQuality(index)});
}
