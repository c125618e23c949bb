#pragma once

#include <string>
#include <vector>

#include "Dialog.h"

// A ranking that pays its places each Monday: a tap on a chest shows what a place brings. The lord's own row stays
// below the list. What is ranked derives from it and fills in the places.
class RewardRankPanel : public Dialog {
public:
    struct Place {
        int rank = 0;  // 0: not among them
        std::string name, value;
        RewardList rewards;
    };

protected:
    void initNode() override;
    void show(std::vector<Place> places, Place own);
};
