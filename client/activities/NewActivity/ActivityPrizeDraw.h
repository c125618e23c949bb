#pragma once

#include "NewActivity/ActivityBase.h"
#include "NewActivity/PrizeDrawTables.h"
#include "RewardItem.h"
#include "proto/Activity1.names.h"
#include "proto/Bag.names.h"

// What a request for draws has brought.
struct PrizeDraw {
    std::vector<int> places;  // of the wheel, from 1: one for each draw
    RewardList prizes;        // to be shown
};

struct PrizeDrawObserver {
    virtual void onRefreshPrizeDraw(int /*activityId*/) {}
    virtual void onActivityPrizeDraw(int /*activityId*/, const PrizeDraw* /*draw*/) {}  // null: it was refused

protected:
    ~PrizeDrawObserver() = default;
};

// The activity behind a prize wheel. The server decides what is won.
class ActivityPrizeDraw : public ActivityBase {
public:
    static constexpr int kPlaces = 14;  // of the wheel

    explicit ActivityPrizeDraw(int id);
    Observers<PrizeDrawObserver>& draws() { return m_draws; }

    NewActivityState getState() const override;
    std::string getUITypeName(int) const override { return "NewActivity.ActivityPrizeDrawUI"; }
    std::string getCSFileName(int tab) const override;
    std::optional<bool> getAllObjectState() const override { return isUpdating() && isCanPrizeDraw(); }

    const DrawInfoConfig& getInfo() const { return m_info; }
    std::vector<PrizeDrawRow> getDrawItemList() const { return m_info.getPrizes(getOriginalLevel()); }
    int getLeftFreeTimes(ActPrizeDrawType type = ActPrizeDrawType::kOnce) const;
    bool checkHasLeftTimes(int draws) const;
    RewardItem getCost(ActPrizeDrawType type) const;  // what is left to pay after free draws
    std::string getCurKeyItemNumDescr() const;        // "37 / 162"
    int getUsedKeyItemNum() const { return m_allDraws; }
    std::string getHelpTips() const;

    void onGetActivityInfoRequest(int activityId) override;
    void onActivityPrizeDrawRequest(ActPrizeDrawType type);

private:
    int getCurProgress() const;  // keys gained today, or draws left
    bool isCanPrizeDraw() const;
    template <class Reply>
    void listenToInfo();
    template <class Reply>
    void listenToDraw();
    template <class Reply>
    void takeCounts(const Reply& reply);
    template <class List>
    PrizeDraw prizesAt(const List& positions) const;
    void onGetBagDataChange(const msg::msgs10601* push);

    const DrawInfoConfig& m_info;
    int m_gainedKeys = 0, m_drawsToday = 0, m_allDraws = 0, m_usedFreeTimes = 0;
    Observers<PrizeDrawObserver> m_draws;
};
