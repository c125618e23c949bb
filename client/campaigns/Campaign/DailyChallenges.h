#pragma once

#include <functional>
#include <string>

// For campaigns with a limited number of challenges per day. The player can buy more challenges with diamonds, at the
// prices in TeamCampaignConfig.

// Returns a text such as "今日剩余挑战次数：4".
std::string challengesLeftText(int left);
// Returns the price of the next purchase in diamonds. `purchasesLeft` is the number of purchases that are left today.
// The price depends on how many the player has already made.
int priceOfChallenge(int campaignId, int purchasesLeft);
// The challenges and purchases that are left today.
struct ChallengesLeft {
    int times = 0, purchases = 0;
    bool operator==(const ChallengesLeft&) const = default;
};
// Asks the player whether he wants to buy a challenge, or shows a tip if he can't buy any more today. If the numbers
// have changed when he confirms, nothing is bought: he is asked again, unless he has challenges now.
void askMoreChallenges(int campaignId, std::function<ChallengesLeft()> left, std::function<void()> buy);
