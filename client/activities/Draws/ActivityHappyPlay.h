#pragma once

#include <array>

#include "Activity/ActivityBase.h"
#include "Draws/TicketCost.h"
#include "Rewards/RewardBox.h"
#include "proto/Activity1.names.h"

struct HappyPlayObserver {
    virtual void onGetTurnPlay(const RewardList& /*won*/) {}  // one item for each reel of each spin

protected:
    ~HappyPlayObserver() = default;
};

// A slot roulette: spins take tickets, and boxes open for the spins of a day.
class ActivityHappyPlay : public ActivityBase, public BoxActivity {
public:
    static constexpr int kReels = 3;

    explicit ActivityHappyPlay(int id);
    Observers<HappyPlayObserver>& spins() { return m_spins; }

    std::string getPanelName() const override { return "Activity.ActivityBingFaPanel"; }
    std::string getUITypeName(int) const override { return "NewActivity.ActivityHappyTurnTabNode"; }
    std::optional<bool> getAllObjectState() const override { return isUpdating() && isCanReward(); }

    std::array<RewardList, kReels> getTurnDatas() const;  // what each reel shows
    RewardList getZhenBaoList() const;                    // the best of it
    TicketCost getTickets(int spins) const;
    const std::string& getMsgStr() const { return m_notices; }
    int playCount() const { return m_playCount; }  // today
    bool isCanReward() const { return m_hasOpenBox; }
    const RewardBox* getNextBox() const;  // the first that wasn't taken; null after the last
    std::vector<RewardBox> getRewardList() const override { return m_boxes; }

    void onGetActivityInfoRequest(int activityId) override;
    void onGetTurnPlayRequest(int spins);
    void onGetTurnBoxRequest(int boxId) override;

private:
    void refreshBoxes();

    int m_playCount = 0;
    std::string m_notices;  // a line for each
    std::vector<int> m_taken;
    std::vector<RewardBox> m_boxes;
    bool m_hasOpenBox = false;
    Observers<HappyPlayObserver> m_spins;
};
