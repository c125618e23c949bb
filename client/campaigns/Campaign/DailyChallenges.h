#pragma once

#include <functional>
#include <string>

// What campaigns with so many challenges a day have in common. More of them cost diamonds, each its own price in
// TeamCampaignConfig.

// "今日剩余挑战次数：4"
std::string challengesLeftText(int left);
// Of the next purchase, when so many are left today. The first of a day costs the first price.
int priceOfChallenge(int campaignId, int purchasesLeft);
// Asks the player, or tells him that there are no more today.
void askMoreChallenges(int campaignId, int purchasesLeft, std::function<void()> buy);
