#pragma once

#include <array>

#include "Activity/ActivityBase.h"
#include "Draws/TicketCost.h"
#include "Rewards/RewardBox.h"
#include "proto/Activity1.names.h"

struct HappyPlayObserver {
    virtual void onGetTurnPlay(const RewardList& /*won*/) {}  // three items for each spin, one per reel

protected:
    ~HappyPlayObserver() = default;
};

// A slot roulette (珍宝转盘 and 藏兵阁). Each spin costs a ticket. The number of spins on a day opens reward boxes.
class ActivityHappyPlay : public ActivityBase, public BoxActivity {
public:
    static constexpr int kReels = 3;

    explicit ActivityHappyPlay(int id);
    Observers<HappyPlayObserver>& spins() { return m_spins; }

    std::string getPanelName() const override { return "Activity.ActivityBingFaPanel"; }
    std::string getUITypeName(int) const override { return "NewActivity.ActivityHappyTurnTabNode"; }
    std::optional<bool> getAllObjectState() const override { return isUpdating() && isCanReward(); }

    std::array<RewardList, kReels> getTurnDatas() const;  // the items on each reel
    RewardList getZhenBaoList() const;                    // the best prizes, for the preview (珍宝预览)
    TicketCost getTickets(int spins) const;
    const std::string& getMsgStr() const { return m_notices; }
    int playCount() const { return m_playCount; }  // spins today
    bool isCanReward() const { return m_hasOpenBox; }
    const RewardBox* getNextBox() const;  // the first box that isn't taken; null if all are
    std::vector<RewardBox> getRewardList() const override { return m_boxes; }

    void onGetActivityInfoRequest(int activityId) override;
    void onGetTurnPlayRequest(int spins);
    void onGetTurnBoxRequest(int boxId) override;

private:
    void refreshBoxes();

    int m_playCount = 0;
    std::string m_notices;  // messages about the best prizes that lords have won, one per line
    std::vector<int> m_taken;
    std::vector<RewardBox> m_boxes;
    bool m_hasOpenBox = false;
    Observers<HappyPlayObserver> m_spins;
};
