#pragma once

#include <map>
#include <set>
#include <vector>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Missions/Achieve.h"
#include "proto/Achievement.names.h"
#include "proto/Group.names.h"

// Events for red dots: a new list has arrived; missions have been finished or claimed; a box has been taken. For the
// legion's vitality, family_achieve_changed is sent in all these cases.
inline constexpr Event<> weekly_achieve_refresh{"weekly_achieve_refresh"};
inline constexpr Event<> weekly_achieve_changed{"weekly_achieve_changed"};
inline constexpr Event<> weekly_box_reward{"weekly_box_reward"};
inline constexpr Event<> family_achieve_changed{"family_achieve_changed"};

// The type of a reward box in messages. The lord's boxes and the legion's boxes use different messages.
enum class VitalityBoxType {
    kDaily = 1,
    kWeekly = 2,
    kMember = 1,  // own vitality of a member of the legion
    kFamily = 2
};

struct VitalityObserver {
    virtual void onGetAchieveInfo(AchieveType) {}  // the server has sent a new list
    virtual void onAchieveChanged(AchieveType, int /*id*/) {}
    virtual void onGetAchieveReward(AchieveType, int /*id*/) {}
    virtual void onGetBoxReward(int /*box*/, VitalityBoxType) {}
    virtual void onGetFamilyTaskInfo() {}
    virtual void onGetFamilyBoxReward(int /*box*/, VitalityBoxType) {}

protected:
    ~VitalityObserver() = default;
};

// Stores vitality (活跃): points that the lord earns with missions and that open reward boxes. The lord has his own
// vitality per day and per week. With other missions he earns vitality for his legion.
class VitalityManager : public BaseModel<VitalityObserver>, public Singleton<VitalityManager>, public AchieveStore {
public:
    VitalityManager();

    // Missions whose reward can be taken come first, then unfinished ones.
    std::vector<Achieve> getAchieveWithSort(AchieveType type) const;

    // --- vitality of the lord
    bool isInited() const;  // the list has arrived today
    int getVitalityInDay() const;
    int getVitalityInWeek() const { return m_week; }
    bool isDailyBoxReward(int index) const { return m_dayBoxes.contains(index); }
    bool isBoxReward(int index) const { return m_weekBoxes.contains(index); }
    void onGetAchieveInfoRequest();
    void onGetBoxRewardRequest(int index, VitalityBoxType type);

    // --- vitality of the legion. The boxes are rows of LegionTaskBoxConfig.
    int getVitalityInFamily() const { return m_family; }
    int getVitalityInFamilyMember() const { return m_member; }
    bool isFamilyBoxReward(int boxId) const { return m_familyBoxes.contains(boxId); }
    void onGetFamilyTaskInfoRequest();  // also requests the missions
    void onGetFamilyBoxRewardRequest(int boxId, VitalityBoxType type);
    void cleanAllFamilyAchieves();  // called when the lord leaves the legion

private:
    void onGetAchieveInfoReply(const msg::msgs11900& reply);
    void onAchieveChangeNotify(const msg::msgs11901& push);
    void onGetAchieveRewardReply(const msg::msgs11902& reply);
    void onGetBoxRewardReply(const msg::msgs11906& reply);
    void onGetFamilyTaskInfoReply(const msg::msgs12128& reply);
    void onGetFamilyBoxRewardReply(const msg::msgs12129& reply);

    int64_t m_listTime = 0;
    int m_week = 0, m_family = 0, m_member = 0;
    std::set<int> m_dayBoxes, m_weekBoxes, m_familyBoxes;  // taken boxes
    std::set<int> m_familyOffer;                           // missions that are available today
};
