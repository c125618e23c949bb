/*
 * Lets the player donate to the legion and collect the boxes that its common score opens.
 * initNode() lays out cards and boxes once from the config tables, while refresh() brings in what
 * changes: funds, score, donations left and the state of each box. A tap on a card ends in a
 * donation request to FamilyManager, and a tap on a box opens its own dialog. That dialog checks
 * the player's own donations as well as the legion's score.
 */
#include "Family/FamilyDonatePanel.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "Bag/ItemRow.h"
#include "Depot/ItemIds.h"
#include "Depot/ItemUtil.h"
#include "Family/FamilyBuildManager.h"
#include "Family/FamilyTables.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "UI/HelpTips.h"
#include "Util/Text.h"
#include "platform/Marks.h"
#include "platform/Widgets.h"

REGISTER_DIALOG(FamilyDonatePanel, "Family.FamilyDonatePanel");
REGISTER_DIALOG(FamilyDonateReward, "Family.FamilyDonateReward");

void from_json(const nlohmann::json& json, FamilyDonateReward::Args& args) { args.key = json.value("key", 0); }

namespace {

std::string boxName(int id) { return "boxLock" + std::to_string(id); }

// The length of the bar.
int getMaxScore() { return std::ranges::max(ContributeBoxConfig::rows(), {}, &ContributeBoxConfig::score).score; }

// Charges the first entry of upcost only, and at(0) throws for a row without one. Gold and
// diamonds go through GamePlayer, which receives the request as okHandler; for another item the
// request is sent straight away.
void donate(const ContributeConfig& row) {
    const auto [item, count] = row.upcost.at(0);
    const CostInfo cost{.cost = count,
                        .okHandler = [id = row.id] { FamilyManager::instance().onFamilyDonateRequest(id); },
                        .title = Serialize::text("family_donation"),
                        .desc = row.name};
    if (item == ItemId::kGold)
        GamePlayer::instance().costGold(cost);
    else if (item == ItemId::kDiamond)
        GamePlayer::instance().costDiamond(cost);
    else
        cost.okHandler();
}

}  // namespace

void FamilyDonatePanel::initNode() {
    m_csNode->need("help").onTap([this] {
        g_scene->openDialog<HelpTips>(
            {.text = Serialize::text("family_donateText"), .node = m_csNode->need("help").weak_from_this()});
    });
    for (const ContributeConfig& row : ContributeConfig::rows()) {
        // The scene needs a card for each row, named "jishi" and the row's id. refresh() finds the
        // buttons by the same names.
        Node& card = m_csNode->need("jishi" + std::to_string(row.id));
        card.need<Label>("name").setString(row.name);
        card.need<Label>("score").setString(Serialize::fill(Serialize::text("family_scoreGain"), row.score));
        card.need<Label>("funds").setString("+ " + std::to_string(row.funds));
        card.need<Label>("contribution").setString("+ " + std::to_string(row.contribution));
        auto& button = card.need<Button>("ok");
        const auto [item, count] = row.upcost.at(0);
        button.setPrice(Theme::placeholder(item == ItemId::kGold ? "coin" : "ingot"), ItemUtil::formatItemCount(count));
        // The row is captured by reference, so the table has to keep its rows in place for as long
        // as the card can be tapped.
        button.onTap([&row] { donate(row); });
    }
    // Each box stands where the score has to be that opens it.
    const float length = m_csNode->need("bar").getContentSize().width;
    for (const ContributeBoxConfig& row : ContributeBoxConfig::rows()) {
        Node& box = m_csNode->need(boxName(row.id));
        // With a bar 600 long and a highest score of 300, a box for 100 points stands at 200. The
        // box with the highest score stands at the end, where the bar is full.
        box.setPositionX(length * static_cast<float>(row.score) / static_cast<float>(getMaxScore()));
        box.need<Label>("score").setString(std::to_string(row.score));
        box.onTap([id = row.id] { g_scene->openDialog<FamilyDonateReward>({.key = id}); });
    }
}

void FamilyDonatePanel::refresh(const FamilyModel& family) {
    const FamilyManager& manager = FamilyManager::instance();
    // One built building in low maintenance is enough to turn the text and colour.
    const bool isNormal = FamilyBuildManager::instance().isInNormalState();
    auto& state = m_csNode->need<Label>("state");
    state.setString(Serialize::text(isNormal ? "family_DonatePanel_1" : "family_DonatePanel_2"));
    state.setColorId(isNormal ? "G2" : "R0");
    m_csNode->need<Label>("funds").setString(Text::formatCount(family.getFunds()));
    // Never below 0, even if more donations are counted than the limit allows. With a limit of 3,
    // one donation leaves 2.
    const int left = std::max(kFamilyDonateTimes - manager.getDonateTimes(), 0);
    m_csNode->need<Label>("left").setString(Serialize::format("family_DonatePanel_3", left, kFamilyDonateTimes));
    const int score = family.getDonationScore();
    m_csNode->need<Label>("score").setString(std::to_string(score));
    // The score can pass that of the last box: 450 of 300 would be 150 percent and is cut to 100.
    m_csNode->need<ProgressBar>("bar").setPercent(
        std::min(100.f * static_cast<float>(score) / static_cast<float>(getMaxScore()), 100.f));
    // The legion's score alone lights a box; to open it takes some donations of one's own, too.
    for (const ContributeBoxConfig& row : ContributeBoxConfig::rows())
        m_csNode->need<Chest>(boxName(row.id) + ".chest")
            .setState(manager.donationRewardHasReceive(row.id) ? Chest::State::Taken
                      : score >= row.score                     ? Chest::State::Ready
                                                               : Chest::State::Closed);
    // The limit is shared by all cards, so their buttons change together.
    for (const ContributeConfig& row : ContributeConfig::rows())
        m_csNode->need<Button>("jishi" + std::to_string(row.id) + ".ok").setEnabledLook(left > 0);
}

// ---------------------------------------------------------------- a box

void FamilyDonateReward::initNode() {
    const ContributeBoxConfig* row = ContributeBoxConfig::find(m_args.key);
    // Without a row the button gets no handler, and refresh() treats the box as not open.
    if (!row) return;
    m_csNode->need<Label>("title").setString(row->name);
    m_csNode->need("scrollView").setVisible(false);
    m_csNode->need<ItemRow>("itemtipslist").show(rewardsOf(row->reward));
    m_csNode->need<Label>("condition").setString(Serialize::format("family_boxNeeds", row->frequency));
    m_csNode->need("lingqu").onTap([this] {
        // Only the key is sent. The dialog closes without waiting for the answer.
        FamilyManager::instance().onDonateRewardRequest(m_args.key);
        close();
    });
}

void FamilyDonateReward::refresh(const FamilyModel& family) {
    const FamilyManager& manager = FamilyManager::instance();
    const ContributeBoxConfig* row = ContributeBoxConfig::find(m_args.key);
    const bool isTaken = manager.donationRewardHasReceive(m_args.key);
    // Both conditions count. For a box that needs 2 donations and 100 points, 2 donations at 90
    // points still leave it closed.
    const bool isOpen = row && manager.getDonateTimes() >= row->frequency && family.getDonationScore() >= row->score;
    // Exactly one of the three is shown: taken, ready to take, or the condition that isn't met
    // yet.
    m_csNode->need("yilingqu").setVisible(isTaken);
    m_csNode->need("lingqu").setVisible(isOpen && !isTaken);
    m_csNode->need("condition").setVisible(!isOpen && !isTaken);
}
