#pragma once

#include <map>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Missions/Achieve.h"
#include "proto/Achievement.names.h"

// Events for red dots and other code that doesn't need details. For main missions and merit, `_refresh` is sent after a
// new list, and `_changed` after a change of progress or a claimed reward.

// The player has taken the reward of a mission, or a reward box for vitality. VitalityManager sends this event, too.
inline constexpr Event<> achieve_change{"achieve_change"};
inline constexpr Event<> main_achieve_refresh{"main_achieve_refresh"};
inline constexpr Event<> main_achieve_changed{"main_achieve_changed"};
inline constexpr Event<> gongxun_achieve_refresh{"gongxun_achieve_refresh"};
// Also sent when the reward of a mission for prestige or political record is taken.
inline constexpr Event<> gongxun_achieve_changed{"gongxun_achieve_changed"};
inline constexpr Event<> gongxun_box_reward{"gongxun_box_reward"};
inline constexpr Event<> zhengji_achieve_refresh{"zhengji_achieve_refresh"};
inline constexpr Event<> activity_gift_state_changed{"activity_gift_state_changed"};

// Observers get the type and id of a mission. They must not store pointers to missions, because a new list replaces the
// objects.
struct AchieveObserver {
    // Called when the server has sent a new list. For 军团大势, also called when another mission becomes the current
    // one, or when the time is over.
    virtual void onRefreshAchieve(AchieveType) {}
    virtual void onAchieveChanged(AchieveType, const std::vector<int>& /*ids*/) {}
    virtual void onRemoveAchieve(AchieveType, int /*id*/) {}
    virtual void onGetAchieveReward(AchieveType, int /*id*/) {}
    virtual void onChapterOpen(int /*head*/) {}
    virtual void onGetGongXunBoxReward(int /*box*/) {}
    virtual void onGetWeiWangBoxReward() {}
    virtual void onGetGiftDayBox() {}

protected:
    ~AchieveObserver() = default;
};

// Stores the missions that don't belong to another feature: main missions (主线任务), merit (功勋), prestige (军威),
// the missions of a legion in a war (军团大势), political record (政绩), gift packs and limited-time offers.
class AchieveManager : public BaseModel<AchieveObserver>, public Singleton<AchieveManager>, public AchieveStore {
public:
    AchieveManager();

    static bool isValidAchieveType(AchieveType type);  // this manager handles messages about the type
    std::vector<Achieve> getAchieveWithSort(AchieveType type) const;
    bool isHaveGiftDayBox() const { return m_hasGiftDayBox; }

    void onGetAchieveInfoRequest(AchieveType type);
    void onGetRewardRequest(const Achieve& achieve);
    void onGetGiftDayBoxRequest();

    // --- main missions (主线任务). A chapter has a main mission and several steps.
    const Achieve* getCurMainAchieve() const;  // main mission of the open chapter; null if no chapter is open
    // Returns the first step of getMainSubAchieve() for the open chapter, or the main mission if no step is left.
    const Achieve* getCurMainSubAchieve() const;
    // Returns the steps of the chapter with the main mission `head`, and of earlier chapters, that aren't claimed yet.
    // Finished steps come first.
    std::vector<Achieve> getMainSubAchieve(int head) const;

    // --- merit (功勋), and prestige (军威) in a legion war. Both have chains of missions and reward boxes.
    int getGongXun(AchieveType type = AchieveType::kGongXun) const;
    int getMaxGongXun() const;  // points for the last box; the same for merit and prestige
    // Returns the current mission of each chain. A chain whose last mission was claimed stays until the next list
    // arrives.
    std::vector<Achieve> getCurGongXunAchieveWithSort(AchieveType type = AchieveType::kGongXun) const;
    bool isCanRewardGongXunBox(int index) const;
    bool hasGongXunBoxReward(int index) const { return m_merit.boxes.contains(index); }
    bool hasGongXunBoxReward() const;  // all merit boxes have been taken
    // The reward of a box or mission can be taken.
    bool canGongXunReward(AchieveType type = AchieveType::kGongXun) const;
    void onGetGongXunBoxRewardRequest(int index);
    const std::map<int, bool>& getWeiWangBoxList() const { return m_weiWangBoxes; }  // by box id; true if taken
    void onGetWeiWangBoxRewardRequest(int boxId);

    // --- missions of a whole legion in a war (军团大势). Each has a time limit that starts with the fight.
    struct WarTime {
        int64_t start = 0, end = 0;  // server time of the fight; 0 if no map is loaded
    };
    WarTime getWarTime() const;   // for the war whose map is loaded
    int getTxdsCurIndex() const;  // id of the current mission; 0 for none
    int64_t getLeftTime(const Achieve& achieve) const;
    bool getJtdsIsEnd() const;  // the time of the last mission is over

private:
    void onGetAchieveInfoReply(const msg::msgs11900& reply);
    void onAchieveChangeNotify(const msg::msgs11901& push);
    void onGetRewardReply(const msg::msgs11902& reply);
    void onGetGiftDayBoxReply(const msg::msgs11911& reply);
    void onDayPassed();
    void updateMainAchieve();

    void onGetGongXunBoxRewardReply(const msg::msgs11908& reply);
    void onGetWeiWangBoxRewardReply(const msg::msgs11910& reply);
    void setWeiWang(const msg::msggroupwarrolearg& info);
    void setClaimed(AchieveType type, int id);
    void checkWarTime();

    int m_mainAchieve = 0;
    bool m_hasGiftDayBox = false;

    struct Merit {
        int total = 0;
        std::set<int> boxes;  // taken boxes
    } m_merit;
    int m_weiWang = 0;
    std::map<int, bool> m_weiWangBoxes;
    // Missions claimed since the server last sent all missions of the type.
    std::map<AchieveType, std::set<int>> m_claimed;

    int64_t m_warStart = 0;  // start of the fight in the legion war; set when the legion's missions arrive
    int m_warStep = 0;
    bool m_isWarOver = false;
    SecondTick m_tick{[this] { checkWarTime(); }};
};
