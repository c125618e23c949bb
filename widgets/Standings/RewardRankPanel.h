#pragma once

#include <string>
#include <vector>

#include "Dialog.h"

// Base class of rankings that pay rewards every Monday. A tap on a chest shows the reward of this place. The player's
// own place is shown below the list.
class RewardRankPanel : public Dialog {
public:
    struct Place {
        int rank = 0;  // 0: not in the ranking
        std::string name, value;
        RewardList rewards;
    };

protected:
    void initNode() override;
    void show(std::vector<Place> places, Place own);
};
