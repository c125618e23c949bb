#pragma once

#include <vector>

#include "Draws/TicketCost.h"
#include "Draws/WheelActivity.h"
#include "Rewards/RewardBox.h"
#include "proto/Activity1.names.h"

// A rare prize that a lord has won. The page of the wheel lists these prizes.
struct WishRecord {
    std::string name, item;
    int count = 0;
};

// Base class of the wishing wheels. One or ten draws cost tickets, and diamonds pay for missing tickets. The server has
// several pools of prizes. Draws raise a score, which opens reward boxes.
class WishActivity : public WheelActivity, public BoxActivity {
public:
    using WheelActivity::WheelActivity;

    virtual TicketCost getTickets(ActPrizeDrawType type) const = 0;
    RewardItem getCost(ActPrizeDrawType type) const override { return getTickets(type).toPay(); }
    ActPrizeDrawType getMultiType() const override { return ActPrizeDrawType::kTenTimes; }

    const std::vector<WishRecord>& getRewardStringList() const { return m_records; }
    int getScore() const { return m_score; }  // opens the reward boxes
    std::vector<RewardBox> getRewardList() const override;
    virtual bool hasRewardCanReceive() const;
    std::optional<bool> getAllObjectState() const override { return isUpdating() && hasRewardCanReceive(); }

protected:
    virtual std::vector<RewardBox> getBoxes() const = 0;  // all boxes that are offered now, without their states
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

// A lord in the ranking by devotion.
struct WishRank {
    int64_t id = 0;
    std::string name;
    int icon = 0;
    int64_t devotion = 0, blessing = 0;
    float devotionShare = 0, blessingShare = 0;  // in percent of the sum of all ranked lords
};

// The wishing wheel of the beasts (神兽祈愿). Draws raise the lord's luck (幸运值) and devotion (虔诚). Players can
// bless (祝福) the lords with the most devotion. Fragments of the main prize can be exchanged for fragments of other
// beasts.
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
    int getLuckBestReward() const;  // id of the beast that is the main prize

    const std::vector<WishRank>& getRanking() const { return m_ranking; }
    int64_t getDevoutNum() const { return m_devotion; }  // devotion of the player's lord
    int64_t getBlessNum() const;
    int getBlessTimes() const { return m_blessTimes; }  // how many blessings the player can still give today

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
    int64_t m_devotion = 30;  // every lord begins with 30
    int m_blessTimes = 0;
    int64_t m_exchanged = 0;  // number of fragments in the last request
    Observers<AnimalTableObserver> m_exchanges;
};

// The wheel of the red heroes (魔将召唤), with reward boxes for the number of draws.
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
