/*
 * Words the number of daily challenges that are left and offers more for diamonds.
 * askMoreChallenges() gets the counts through `left`, since they can change while the question is
 * open, and compares them again on confirmation.
 */
#include "Campaign/DailyChallenges.h"

#include "Questions/CostConfirmPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "shared/campaigns/TeamCampaignConfig.h"

std::string challengesLeftText(int left) {
    return "<A5>" + Serialize::text("Stage_challengesLeft") + (left > 0 ? "<A0>" : "<New11>") + std::to_string(left);
}

int priceOfChallenge(int campaignId, int purchasesLeft) {
    const auto row = TeamCampaignConfig::find(campaignId);
    const int prices = row ? static_cast<int>(row->change_cost.size()) : 0;
    // The row lists prices in order of purchase, but the argument counts down: of three prices, 3
    // left reads index 0 and 1 left reads index 2. An unknown campaign or a count out of range
    // gives 0.
    return purchasesLeft >= 1 && purchasesLeft <= prices ? row->change_cost[static_cast<size_t>(prices - purchasesLeft)]
                                                         : 0;
}

void askMoreChallenges(int campaignId, std::function<ChallengesLeft()> left, std::function<void()> buy) {
    const ChallengesLeft asked = left();
    if (asked.purchases <= 0) return g_scene->showTipByKey("Stage_noPurchases");
    g_scene->openDialog<CostConfirmPanel>({
        .cost = priceOfChallenge(campaignId, asked.purchases),
        .desc = Serialize::text("Stage_buyChallenge"),
        .okHandler = buy,
        .check =
            [=] {
                // Runs after this function has returned, hence the captures by copy. If the counts
                // have changed, the player is asked again at the current price, but only if he
                // still has no challenge left.
                const ChallengesLeft now = left();
                const bool isSame = now == asked;
                if (!isSame && now.times <= 0) askMoreChallenges(campaignId, left, buy);
                return isSame;
            },
    });
}
