#pragma once

#include <map>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/SecondTick.h"
#include "Base/Singleton.h"
#include "Missions/Achieve.h"
#include "proto/Achievement.names.h"

// For red dots and others who only want to know that something changed. `_refresh`: a new list; `_changed`: missions
// went on or were claimed.
inline constexpr Event<> achieve_change{"achieve_change"};  // any reward was taken
inline constexpr Event<> main_achieve_refresh{"main_achieve_refresh"};
inline constexpr Event<> main_achieve_changed{"main_achieve_changed"};
inline constexpr Event<> gongxun_achieve_refresh{"gongxun_achieve_refresh"};
inline constexpr Event<> gongxun_achieve_changed{"gongxun_achieve_changed"};  // political record too, at a claim
inline constexpr Event<> gongxun_box_reward{"gongxun_box_reward"};
inline constexpr Event<> zhengji_achieve_refresh{"zhengji_achieve_refresh"};
inline constexpr Event<> activity_gift_state_changed{"activity_gift_state_changed"};

// Missions are told by type and id: lists replace the objects.
struct AchieveObserver {
    virtual void onRefreshAchieve(AchieveType) {}  // a new list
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

// The missions of the types that no other feature keeps: the main line, merit, prestige, a legion's war, political
// record, gifts and offers.
class AchieveManager : public BaseModel<AchieveObserver>, public Singleton<AchieveManager>, public AchieveStore {
public:
    AchieveManager();

    static bool isValidAchieveType(AchieveType type);  // one of them
    std::vector<Achieve> getAchieveWithSort(AchieveType type) const;
    bool isHaveGiftDayBox() const { return m_hasGiftDayBox; }

    void onGetAchieveInfoRequest(AchieveType type);
    void onGetRewardRequest(const Achieve& achieve);
    void onGetGiftDayBoxRequest();

    // --- the main line
    const Achieve* getCurMainAchieve() const;     // the head of the open chapter; null at the end
    const Achieve* getCurMainSubAchieve() const;  // the first open step, else the head
    // The open steps up to a head, those with a reward first.
    std::vector<Achieve> getMainSubAchieve(int head) const;

    // --- merit, and prestige in a legion's war: chains of missions, and boxes
    int getGongXun(AchieveType type = AchieveType::kGongXun) const;
    int getMaxGongXun() const;  // of both
    // The current mission of each chain. The last one of a chain stays until the next list.
    std::vector<Achieve> getCurGongXunAchieveWithSort(AchieveType type = AchieveType::kGongXun) const;
    bool isCanRewardGongXunBox(int index) const;
    bool hasGongXunBoxReward(int index) const { return m_merit.boxes.contains(index); }
    bool hasGongXunBoxReward() const;                                       // every box was taken
    bool canGongXunReward(AchieveType type = AchieveType::kGongXun) const;  // a box or a mission waits
    void onGetGongXunBoxRewardRequest(int index);
    const std::map<int, bool>& getWeiWangBoxList() const { return m_weiWangBoxes; }  // id -> taken
    void onGetWeiWangBoxRewardRequest(int boxId);

    // --- missions of a whole legion, each until so many seconds after the fight has begun
    struct WarTime {
        int64_t start = 0, end = 0;  // of the fight, 0 without one
    };
    WarTime getWarTime() const;   // of the war on whose map the player is
    int getTxdsCurIndex() const;  // the mission that runs, 0 for none
    int64_t getLeftTime(const Achieve& achieve) const;
    bool getJtdsIsEnd() const;  // the time of the last one is over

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
        std::set<int> boxes;  // taken
    } m_merit;
    int m_weiWang = 0;
    std::map<int, bool> m_weiWangBoxes;
    std::map<AchieveType, std::set<int>> m_claimed;  // since the last list

    int64_t m_warStart = 0;  // at the last list
    int m_warStep = 0;
    bool m_isWarOver = false;
    SecondTick m_tick{[this] { checkWarTime(); }};
};
