#pragma once

#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Player.names.h"
#include "shared/lord/FunctionNoticeTables.h"

class Sprite;

void showFunctionIcon(Sprite& icon, const FunctionNoticeConfig& row);

inline constexpr Event<> function_reward_changed{"function_reward_changed"};

// Registers a check for a feature. The check returns true if the player can now use the feature to make the lord or his
// heroes stronger:
//
//   static const FeatureUpgrade drumStep(FunctionOpenId::kDrum, canRise);
struct FeatureUpgrade {
    using Check = bool (*)();
    FeatureUpgrade(FunctionOpenId id, Check check);
    static bool isAvailable(int id);  // true if the feature is open and its check finds a possible upgrade
    static bool isAvailable(FunctionOpenId id) { return isAvailable(static_cast<int>(id)); }
    // Returns the available feature with the smallest `order`, or null.
    static const FunctionNoticeConfig* largest();
};

struct FunctionNoticeObserver {
    virtual void onGetFunctionReward(int /*id*/) {}

protected:
    ~FunctionNoticeObserver() = default;
};

// Checks which features are open, and requests the rewards for opened features. A feature without a row in
// FunctionNoticeConfig is always open.
class FunctionNoticeManager : public BaseModel<FunctionNoticeObserver>, public Singleton<FunctionNoticeManager> {
public:
    FunctionNoticeManager();

    bool checkOpen(int id) const;
    bool checkOpen(FunctionOpenId id) const { return checkOpen(static_cast<int>(id)); }
    std::string getOpenTips(int id) const;  // for example "20级开启"
    std::string getOpenTips(FunctionOpenId id) const { return getOpenTips(static_cast<int>(id)); }
    int getOpenLevel(int id) const;
    int getOpenLevel(FunctionOpenId id) const { return getOpenLevel(static_cast<int>(id)); }
    // Returns the next feature that a higher lord level opens and that the home screen announces; null if there is
    // none.
    const FunctionNoticeConfig* getFunctionNoticeForHomeUI() const;

    // True if a feature is open and has a reward that the player hasn't taken.
    bool canGetReward(const FunctionNoticeConfig& row) const;
    bool isRewarded(int id) const;
    void onGetRewardRequest(int id);

private:
    void onGetRewardReply(const msg::msgs10216& reply);
};
