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
    const Achieve* getCurMainSubAchieve() const { return getCurMainAchieve(); }
    void setCurMainAchieve(std::optional<Achieve> achieve);
    int getGongXun() const { return 0; }
    int getMaxGongXun() const { return 300; }
    bool canGongXunReward() const { return false; }
    bool hasGongXunBoxReward() const { return false; }  // every merit box was taken

private:
    std::optional<Achieve> m_main;
};
