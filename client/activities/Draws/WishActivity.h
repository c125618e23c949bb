#pragma once

#include <vector>

#include "Draws/TicketCost.h"
#include "Draws/WheelActivity.h"
#include "Rewards/RewardBox.h"
#include "proto/Activity1.names.h"

// What somebody on the server has won.
struct WishRecord {
    std::string name, item;
    int count = 0;
};

// A wheel for tickets, one draw or ten; diamonds buy those that are missing. The server has several pools of prizes,
// tells who has won, and gives boxes for what draws bring in.
class WishActivity : public WheelActivity, public BoxActivity {
public:
    using WheelActivity::WheelActivity;

    virtual TicketCost getTickets(ActPrizeDrawType type) const = 0;
    RewardItem getCost(ActPrizeDrawType type) const override { return getTickets(type).toPay(); }
    ActPrizeDrawType getMultiType() const override { return ActPrizeDrawType::kTenTimes; }

    const std::vector<WishRecord>& getRewardStringList() const { return m_records; }
    int getScore() const { return m_score; }  // what opens the boxes
    std::vector<RewardBox> getRewardList() const override;
    virtual bool hasRewardCanReceive() const;
    std::optional<bool> getAllObjectState() const override { return isUpdating() && hasRewardCanReceive(); }

protected:
    virtual std::vector<RewardBox> getBoxes() const = 0;  // of the pool, whatever was taken
    int getPool() const { return m_pool; }
    template <class Reply>
    void takeInfo(const Reply& reply, int score);
    template <class Reply>
    void listenToDraws();
    void onBoxTaken(int boxId);

private:
    PrizeDraw drawOf(const RewardList& won) const;

    int m_pool = 1, m_score = 0;
    std::vector<int> m_taken;
    std::vector<WishRecord> m_records;
};

struct AnimalTableObserver {
    virtual void onExchangeAnimal() {}

protected:
    ~AnimalTableObserver() = default;
};

// One of those who prayed most.
struct WishRank {
    int64_t id = 0;
    std::string name;
    int icon = 0;
    int64_t devotion = 0, blessing = 0;
    float devotionShare = 0, blessingShare = 0;  // of all that are ranked, in percent
};

// The wishing wheel of the beasts. Its draws bring luck and devotion; those who have most of that can be blessed. Soul
// pieces of its great prize can be exchanged for those of other beasts.
class ActivitykAnimalTable : public WishActivity {
public:
    explicit ActivitykAnimalTable(int id);
    Observers<AnimalTableObserver>& exchanges() { return m_exchanges; }

    std::string getName(int tab = 0) const override;
    std::string getPanelName() const override { return "Activity.AnimalsTurnTableMainPanel"; }
    std::string getUITypeName(int tab) const override;
    std::vector<PrizeWheel::Prize> getPrizes() const override;
    std::string getHelpTips() const override;
    TicketCost getTickets(ActPrizeDrawType type) const override;
    bool hasRewardCanReceive() const override;
    int getLuckBestReward() const;  // the beast that is the great prize

    const std::vector<WishRank>& getRanking() const { return m_ranking; }
    int64_t getDevoutNum() const { return m_devotion; }  // the player's own
    int64_t getBlessNum() const;
    int getBlessTimes() const { return m_blessTimes; }  // that he can still give

    void onGetActivityInfoRequest(int activityId) override;
    void onActivityPrizeDrawRequest(ActPrizeDrawType type) override;
    void onGetTurnBoxRequest(int boxId) override;
    void onBlessingRequest(int rank);
    void onExchangeRequest(int itemId, int64_t count);

protected:
    std::vector<RewardBox> getBoxes() const override;

private:
    void onGetActivityInfoReply(const msg::msgs12056& reply);

    std::vector<WishRank> m_ranking;
    int64_t m_devotion = 30;  // with which everybody begins
    int m_blessTimes = 0;
    int64_t m_exchanged = 0;  // what was asked for last
    Observers<AnimalTableObserver> m_exchanges;
};

// The wheel of the red heroes, with boxes for draws made.
class ActivitykRedHeroTable : public WishActivity {
public:
    explicit ActivitykRedHeroTable(int id);

    std::string getPanelName() const override { return "Activity.RedHeroTurnTableMainPanel"; }
    std::string getUITypeName(int) const override { return "NewActivity.RedHeroTurnTableNode"; }
    std::vector<PrizeWheel::Prize> getPrizes() const override;
    std::string getHelpTips() const override;
    TicketCost getTickets(ActPrizeDrawType type) const override;

    void onGetActivityInfoRequest(int activityId) override;
    void onActivityPrizeDrawRequest(ActPrizeDrawType type) override;
    void onGetTurnBoxRequest(int boxId) override;

protected:
    std::vector<RewardBox> getBoxes() const override;
};
