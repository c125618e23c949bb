#pragma once

#include <functional>
#include <string>

// What campaigns with so many challenges a day have in common. More of them cost diamonds, each its own price in
// TeamCampaignConfig.

// "今日剩余挑战次数：4"
std::string challengesLeftText(int left);
// Of the next purchase, when so many are left today. The first of a day costs the first price.
int priceOfChallenge(int campaignId, int purchasesLeft);
// What is left of a day.
struct ChallengesLeft {
    int times = 0, purchases = 0;
    bool operator==(const ChallengesLeft&) const = default;
};
// Asks the player, or tells him that there are no more today. What has changed by his answer is asked
// anew, unless a new day has brought free ones.
void askMoreChallenges(int campaignId, std::function<ChallengesLeft()> left, std::function<void()> buy);
