#pragma once

#include <set>

// The ids of heroes and beasts for whom the player has got fragments, because he already has them. The fragments are
// announced separately, so Scene::showReward() leaves these heroes and beasts out.
std::set<int>& omittedRewards();
