/*
 * Declares the model behind a prize wheel. Costs and limits are computed on request from the
 * config row and four counters, so no derived value has to be kept up to date. The counters change
 * when a server reply arrives, and the observers are told afterwards.
 */
#pragma once

#include "Draws/WheelActivity.h"
#include "proto/Activity1.names.h"
#include "proto/Bag.names.h"

// A prize wheel. Draws cost keys from the bag, or diamonds.
class ActivityPrizeDraw : public WheelActivity {
public:
    static constexpr int kPlaces = 14;  // number of prizes on the wheel

    explicit ActivityPrizeDraw(int id);
    std::string getUITypeName(int) const override { return "NewActivity.ActivityPrizeDrawUI"; }
    std::string getCSFileName(int tab) const override;
    std::optional<bool> getAllObjectState() const override { return isUpdating() && isCanPrizeDraw(); }

    const DrawInfoConfig& getInfo() const { return m_info; }
    // Built anew on each call, for the level that getOriginalLevel() gives.
    std::vector<PrizeDrawRow> getDrawItemList() const { return m_info.getPrizes(getOriginalLevel()); }
    std::vector<PrizeWheel::Prize> getPrizes() const override;
    int getLeftFreeTimes(ActPrizeDrawType type = ActPrizeDrawType::kOnce) const;
    bool checkHasLeftTimes(int draws) const override;
    RewardItem getCost(ActPrizeDrawType type) const override;
    std::string getCurKeyItemNumDescr() const;  // getCurProgress() and the daily limit, such as "37 / 162"
    int getUsedKeyItemNum() const { return m_allDraws; }
    std::string getHelpTips() const override;

    void onGetActivityInfoRequest(int activityId) override;
    void onActivityPrizeDrawRequest(ActPrizeDrawType type) override;

private:
    int getCurProgress() const;  // keys gained today, or draws left today, see DrawInfoConfig::useResource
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

    // Refers to the row in the config table, which must outlive this object.
    const DrawInfoConfig& m_info;
    // All are 0 before the first reply, so getLeftFreeTimes() then gives the full number from the
    // config.
    int m_gainedKeys = 0, m_drawsToday = 0, m_allDraws = 0, m_usedFreeTimes = 0;
};
