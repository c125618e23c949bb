#pragma once

#include <string>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

struct PeakContestObserver {
    virtual void updateFirstGroup() {}

protected:
    ~PeakContestObserver() = default;
};

// Its two shops: that of the day, and that for the best places ever reached.
enum class PeakContestShopType {
    Peak,
    Honor
};

// The peak arena.
class PeakContestManager : public BaseModel<PeakContestObserver>, public Singleton<PeakContestManager> {
public:
    int getMyMaxRank() const { return 0; }  // the best place that the player ever had; 0: none yet
    void reqBuyPeakShop(int slot, int goodsId);
    void reqBuyHonorShop(int slot, int itemId);
    std::string getFirstGroupName() const { return {}; }  // the leading legion
};
