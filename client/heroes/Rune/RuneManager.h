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
    virtual void onRuneModify() {}  // a slot got or lost its rune
    virtual void onRuneMake(const msg::msgs10462& /*made*/) {}
    virtual void onRuneReset(const std::shared_ptr<RuneItemModel>& /*result*/) {}  // it isn't in the bag
    virtual void onRuneSave(int64_t /*uid*/) {}                                    // the rune is now what came of it
    virtual void onUnlockRuneSolt(const PsvSkillSolt& /*solt*/) {}
    virtual void onGetRuneMakeValueReward() {}

protected:
    ~RuneObserver() = default;
};

// The runes: what the player does with them.
class RuneManager : public BaseModel<RuneObserver>, public Singleton<RuneManager> {
public:
    static constexpr int kMaxQuality = 6;  // nothing is made of these

    RuneManager();
    std::shared_ptr<RuneItemModel> getRune(int64_t uid) const;  // null when the bag holds none by it
    // Those in no hero's slot; sorted: the best first.
    std::vector<std::shared_ptr<RuneItemModel>> getAllHaveBagRunesWithSort(bool sort) const;

    // Each making adds to what has melted together; when it is full, it pays.
    static int64_t getMeltingValue();
    static int64_t getMeltingCap();

    // Asks the player, then takes the rune apart.
    void runeSell(const RuneItemModel& rune, std::function<void()> closeFun = nullptr);
    void onRuneModifyRequest(int64_t runeUid, const PsvSkillSolt& solt);  // 0 takes off what is there
    void onRuneMakeRequest(const std::vector<int64_t>& uids);
    void onRuneResetRequest(int64_t uid, bool usesRareItem);
    void onRuneSaveRequest(int64_t uid);
    void onUnlockRuneSoltRequest(const PsvSkillSolt& solt);
    void onGetRuneMakeValueRewardRequest();
};
