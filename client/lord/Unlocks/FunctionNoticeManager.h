#pragma once

#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Unlocks/FunctionNoticeTables.h"
#include "proto/Player.names.h"

class Sprite;

void showFunctionIcon(Sprite& icon, const FunctionNoticeConfig& row);

inline constexpr Event<> function_reward_changed{"function_reward_changed"};

// A feature that makes the lord stronger says here whether he can do and pay something there now:
//
//   static const FeatureUpgrade drumStep(FunctionOpenId::kDrum, canFeedDrum);
struct FeatureUpgrade {
    using Check = bool (*)();
    FeatureUpgrade(FunctionOpenId id, Check check);
    static bool isAvailable(int id);  // never where nobody asks, nor before the feature opens
    static bool isAvailable(FunctionOpenId id) { return isAvailable(static_cast<int>(id)); }
    static const FunctionNoticeConfig* largest();  // of the steps that wait; null when there is none
};

struct FunctionNoticeObserver {
    virtual void onGetFunctionReward(int /*id*/) {}

protected:
    ~FunctionNoticeObserver() = default;
};

// Which features are open to the player. Those without a row are.
class FunctionNoticeManager : public BaseModel<FunctionNoticeObserver>, public Singleton<FunctionNoticeManager> {
public:
    FunctionNoticeManager();

    bool checkOpen(int id) const;
    bool checkOpen(FunctionOpenId id) const { return checkOpen(static_cast<int>(id)); }
    std::string getOpenTips(int id) const;  // "20级开启"
    std::string getOpenTips(FunctionOpenId id) const { return getOpenTips(static_cast<int>(id)); }
    int getOpenLevel(int id) const;
    int getOpenLevel(FunctionOpenId id) const { return getOpenLevel(static_cast<int>(id)); }
    // The next feature that the lord's level will open; null when all are open.
    const FunctionNoticeConfig* getFunctionNoticeForHomeUI() const;

    // A feature that has opened pays once.
    bool canGetReward(const FunctionNoticeConfig& row) const;
    bool isRewarded(int id) const;
    void onGetRewardRequest(int id);

private:
    void onGetRewardReply(const msg::msgs10216& reply);
};
