#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "proto/Runestone.names.h"

class PsvSkillSolt;
class RuneItemModel;

struct RuneObserver {
    virtual void onRuneModify() {}  // a rune was put into a slot or taken out
    virtual void onRuneMake(const msg::msgs10462& /*made*/) {}
    // A new version of a rune, which isn't saved yet.
    virtual void onRuneReset(const std::shared_ptr<RuneItemModel>& /*result*/) {}
    virtual void onRuneSave(int64_t /*uid*/) {}  // the rune now has the attributes of the new version
    virtual void onUnlockRuneSolt(const PsvSkillSolt& /*solt*/) {}
    virtual void onGetRuneMakeValueReward() {}

protected:
    ~RuneObserver() = default;
};

// Sends requests about runes (符石). DepotManager stores the runes, including those that heroes wear.
class RuneManager : public BaseModel<RuneObserver>, public Singleton<RuneManager> {
public:
    static constexpr int kMaxQuality = 6;  // runes of this quality can't be combined

    RuneManager();
    std::shared_ptr<RuneItemModel> getRune(int64_t uid) const;  // null if the player has no rune with this uid
    // The runes that no hero wears. If `sort` is true, the best first.
    std::vector<std::shared_ptr<RuneItemModel>> getAllHaveBagRunesWithSort(bool sort) const;

    // The melting value (熔炼值) rises each time the player combines runes. When it reaches the cap, the player can
    // claim a reward.
    static int64_t getMeltingValue();
    static int64_t getMeltingCap();

    // Asks for confirmation, then sells the rune.
    void runeSell(const RuneItemModel& rune, std::function<void()> closeFun = nullptr);
    void onRuneModifyRequest(int64_t runeUid, const PsvSkillSolt& solt);  // rune 0 clears the slot
    void onRuneMakeRequest(const std::vector<int64_t>& uids);
    void onRuneResetRequest(int64_t uid, bool usesRareItem);
    void onRuneSaveRequest(int64_t uid);
    void onUnlockRuneSoltRequest(const PsvSkillSolt& solt);
    void onGetRuneMakeValueRewardRequest();
};
