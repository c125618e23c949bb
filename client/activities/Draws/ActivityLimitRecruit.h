#pragma once

#include <optional>
#include <set>

#include "Activity/ActivityBase.h"
#include "Scene.h"
#include "proto/Activity.names.h"

struct LimitRecruitObserver {
    virtual void onLimitRecruitHero(const HeroCard& /*hero*/) {}

protected:
    ~LimitRecruitObserver() = default;
};

// An exclusive hero for a limited time. Each attempt to recruit him raises the favour that makes the next one sure; for
// a few diamonds he is replaced. After so many attempts it is over for the lord.
class ActivityLimitRecruit : public ActivityBase {
public:
    static constexpr int kMaxFavours = 100, kMaxRecruits = 5, kRecruitCost = 350, kRefreshCost = 120;

    explicit ActivityLimitRecruit(int id);
    Observers<LimitRecruitObserver>& recruits() { return m_recruits; }

    bool isKept() const override { return true; }  // or each list of the server's would begin it anew
    void setTime(int64_t startTime, int64_t endTime, int activityId) override;
    NewActivityState getState() const override;
    std::string getClosedReason() const override;
    std::string getUITypeName(int) const override { return "NewActivity.LimitRecruitTabNode"; }

    int getHeroId() const { return m_heroId.value_or(0); }  // 0: unknown, or ownsAllHeroes()
    bool ownsAllHeroes() const { return m_heroId == 0; }    // the server has no exclusive hero left to offer
    int getFavours() const { return m_favours; }
    int getLeftRecruits() const { return kMaxRecruits - m_recruitTime; }

    void onGetActivityInfoRequest(int activityId) override;
    void onRecruitHeroRequest();
    void onRefreshLimitRecruitRequest();

private:
    void onRecruitHeroReply(const msg::msgs12016& reply);
    void endDraw();

    std::optional<int> m_heroId;  // empty until the server's first reply
    int m_favours = 0, m_recruitTime = 0;
    std::optional<std::set<int>> m_owned;  // whom the lord had when he asked; nothing while no reply is due
    Observers<LimitRecruitObserver> m_recruits;
};
