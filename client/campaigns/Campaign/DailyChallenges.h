#pragma once

#include <functional>
#include <string>

// Functions for the heroes' stories and the daily copies, in which the number of challenges per day is limited. The
// player can buy more challenges with diamonds, at the prices in TeamCampaignConfig.

// Returns rich text such as "今日剩余挑战次数：4".
std::string challengesLeftText(int left);
// Returns the price of the next purchase in diamonds. `purchasesLeft` is the number of purchases that are left today.
// The price depends on how many the player has already made.
int priceOfChallenge(int campaignId, int purchasesLeft);
// The challenges and purchases that are left today.
struct ChallengesLeft {
    int times = 0, purchases = 0;
    bool operator==(const ChallengesLeft&) const = default;
};
// Asks the player whether he wants to buy a challenge, or shows a tip if he can't buy any more today. If the result of
// `left` has changed when he confirms, nothing is bought.
void askMoreChallenges(int campaignId, std::function<ChallengesLeft()> left, std::function<void()> buy);
