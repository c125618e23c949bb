#pragma once

#include <optional>
#include <string>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"

enum class AchieveType {
    kMainLine = 1,
    kTianXiaDaShi = 3,  // world trend
    kGongXun = 7,       // merit
    kWeiWang = 10,      // prestige
    kZhengJi = 12,      // political record
    kGrowGift = 18
};

struct Achieve {
    int id = 0;
    std::string desc;
    int64_t progress = 0, maxProgress = 0;
    bool hasReward = false;                 // finished, its reward not taken yet
    std::vector<std::string> guideSession;  // what the guide says to it
};

struct AchieveObserver {
    virtual void onAchieveChanged(AchieveType) {}
    virtual void onGetAchieveReward() {}
    virtual void onGetGongXunBoxReward() {}
    virtual void onChapterOpen(const Achieve&) {}

protected:
    ~AchieveObserver() = default;
};

// The missions.
class AchieveManager : public BaseModel<AchieveObserver>, public Singleton<AchieveManager> {
public:
    AchieveManager();
    void onGetAchieveInfoRequest(AchieveType type);

    // Null without a mission.
    const Achieve* getCurMainAchieve() const { return m_main ? &*m_main : nullptr; }
    // The first of its open steps, else the mission itself.
    const Achieve* getCurMainSubAchieve() const { return m_steps.empty() ? getCurMainAchieve() : &m_steps.front(); }
    // The open steps up to a mission's, those with a reward first.
    const std::vector<Achieve>& getMainSubAchieve(int /*mission*/) const { return m_steps; }
    void setCurMainAchieve(std::optional<Achieve> achieve, std::vector<Achieve> steps = {});
    int getGongXun() const { return 0; }
    int getMaxGongXun() const { return 300; }
    bool canGongXunReward() const { return false; }
    bool hasGongXunBoxReward() const { return false; }  // every merit box was taken

private:
    std::optional<Achieve> m_main;
    std::vector<Achieve> m_steps;
};
