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

// The limited-time recruiting (限时招募) of an exclusive hero. Each failed attempt raises the favour (好感度). At the
// highest favour, the next attempt surely succeeds. The player can pay diamonds for another hero. The activity ends for
// the lord after kMaxRecruits attempts.
class ActivityLimitRecruit : public ActivityBase {
public:
    static constexpr int kMaxFavours = 100, kMaxRecruits = 5, kRecruitCost = 350, kRefreshCost = 120;

    explicit ActivityLimitRecruit(int id);
    Observers<LimitRecruitObserver>& recruits() { return m_recruits; }

    // The object must stay after the lord's last attempt. Otherwise the server's next list would create the activity
    // again.
    bool staysAfterEnd() const override { return true; }
    void setTime(int64_t startTime, int64_t endTime, int activityId) override;
    NewActivityState getState() const override;
    std::string getClosedReason() const override;
    std::string getUITypeName(int) const override { return "NewActivity.LimitRecruitTabNode"; }

    int getHeroId() const { return m_heroId.value_or(0); }  // 0: not known yet, or ownsAllHeroes()
    bool ownsAllHeroes() const { return m_heroId == 0; }    // the server has no exclusive hero to offer
    int getFavours() const { return m_favours; }
    int getLeftRecruits() const { return kMaxRecruits - m_recruitTime; }

    void onGetActivityInfoRequest(int activityId) override;
    void onRecruitHeroRequest();
    void onRefreshLimitRecruitRequest();

private:
    void onRecruitHeroReply(const msg::msgs12016& reply);
    void endDraw();

    std::optional<int> m_heroId;  // no value until the server's first reply
    int m_favours = 0, m_recruitTime = 0;
    // The heroes that the lord had before the current draw. No value if no draw is in progress.
    std::optional<std::set<int>> m_owned;
    Observers<LimitRecruitObserver> m_recruits;
};
