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

// A place of a contest's shop, as the server has told it.
struct ContestSlot {
    int trench = 0;     // its number
    int config_id = 0;  // of the goods
    int buy_times = 0;  // so far
};

// The peak arena.
class PeakContestManager : public BaseModel<PeakContestObserver>, public Singleton<PeakContestManager> {
public:
    bool isOpen() const;
    int getMyMaxRank() const { return 0; }  // the best place that the player ever had; 0: none yet
    void reqBuyPeakShop(int slot, int goodsId);
    void reqBuyHonorShop(int slot, int itemId);
    std::string getFirstGroupName() const { return {}; }  // the leading legion
};
