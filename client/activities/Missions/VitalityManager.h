#pragma once

#include <map>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Missions/Achieve.h"
#include "proto/Achievement.names.h"
#include "proto/Group.names.h"

// For red dots: a new list; missions were finished or claimed; a box was taken.
inline constexpr Event<> weekly_achieve_refresh{"weekly_achieve_refresh"};
inline constexpr Event<> weekly_achieve_changed{"weekly_achieve_changed"};
inline constexpr Event<> weekly_box_reward{"weekly_box_reward"};
inline constexpr Event<> family_achieve_changed{"family_achieve_changed"};

// What boxes are for, as the server numbers it.
enum class VitalityBoxType {
    kDaily = 1,
    kWeekly = 2,
    kMember = 1,  // of a legion
    kFamily = 2
};

struct VitalityObserver {
    virtual void onGetAchieveInfo(AchieveType) {}  // a new list
    virtual void onAchieveChanged(AchieveType, int /*id*/) {}
    virtual void onGetAchieveReward(AchieveType, int /*id*/) {}
    virtual void onGetBoxReward(int /*box*/, VitalityBoxType) {}
    virtual void onGetFamilyTaskInfo() {}
    virtual void onGetFamilyBoxReward(int /*box*/, VitalityBoxType) {}

protected:
    ~VitalityObserver() = default;
};

// Vitality: the points that missions bring, and the boxes that open for them. The lord has some of his own, by the day
// and by the week, and others that he earns for his legion.
class VitalityManager : public BaseModel<VitalityObserver>, public Singleton<VitalityManager>, public AchieveStore {
public:
    VitalityManager();

    // Those with a reward first, then those under way.
    std::vector<Achieve> getAchieveWithSort(AchieveType type) const;

    // --- his own
    bool isInited() const;  // the list is today's
    int getVitalityInDay() const;
    int getVitalityInWeek() const { return m_week; }
    bool isDailyBoxReward(int index) const { return m_dayBoxes.contains(index); }
    bool isBoxReward(int index) const { return m_weekBoxes.contains(index); }
    void onGetAchieveInfoRequest();
    void onGetBoxRewardRequest(int index, VitalityBoxType type);

    // --- the legion's. The ids of boxes are those of LegionTaskBoxConfig.
    int getVitalityInFamily() const { return m_family; }
    int getVitalityInFamilyMember() const { return m_member; }
    bool isFamilyBoxReward(int boxId) const { return m_familyBoxes.contains(boxId); }
    void onGetFamilyTaskInfoRequest();  // also brings the missions
    void onGetFamilyBoxRewardRequest(int boxId, VitalityBoxType type);
    void cleanAllFamilyAchieves();  // he has left the legion

private:
    void onGetAchieveInfoReply(const msg::msgs11900& reply);
    void onAchieveChangeNotify(const msg::msgs11901& push);
    void onGetAchieveRewardReply(const msg::msgs11902& reply);
    void onGetBoxRewardReply(const msg::msgs11906& reply);
    void onGetFamilyTaskInfoReply(const msg::msgs12128& reply);
    void onGetFamilyBoxRewardReply(const msg::msgs12129& reply);

    int64_t m_listTime = 0;
    int m_week = 0, m_family = 0, m_member = 0;
    std::set<int> m_dayBoxes, m_weekBoxes, m_familyBoxes;  // taken
    std::set<int> m_familyOffer;                           // what the legion does today
};
