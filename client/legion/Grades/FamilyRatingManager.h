#pragma once

#include <map>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Hero/AttributeMap.h"
#include "Legion/FamilyManager.h"
#include "proto/Achievement.names.h"
#include "proto/Group1.names.h"

struct FamilyRatingObserver {
    virtual void onGetRatingInfo() {}
    virtual void onRatingUp() {}         // the legion has a new grade
    virtual void onGetRatingReward() {}  // one was claimed
    // The pledge for a war.
    virtual void onGetCastInfo() {}  // how it stands, or how far the legion has come
    virtual void onSetCast() {}      // it was chosen
    virtual void onCastReward() {}
    // Science.
    virtual void onScienceResearch(int /*id*/) {}
    virtual void onScienceUp(int /*id*/) {}

protected:
    ~FamilyRatingObserver() = default;
};

// A science, or the pledge for a war: for red dots.
inline constexpr Event<> science_change{"science_change"};

// What the player's legion has achieved: its grade with the military ranks and rewards, the pledge for a war, and the
// science of its troops. The data lie in the legion itself.
class FamilyRatingManager : public BaseModel<FamilyRatingObserver>,
                            public Singleton<FamilyRatingManager>,
                            private FamilyObserver {
public:
    FamilyRatingManager();

    // Null without a legion, and until its record has come.
    const GameRatingData* getRatingData() const;
    // What the player's military rank gives to all his heroes.
    const AttributeMap& getRatingAttr() const { return m_rankAttr; }
    bool ratingHaveReward() const;  // or the player can raise the legion's grade
    void onGetRatingInfoRequest();
    void onRatingUpRequest();
    void onGetMilltaryRequest(int64_t roleId, int rank);
    void onGetRatingRewardRequest(FamilyRatingRewardType kind, int id = 0);  // the week's needs no id

    // --- the pledge for a war
    int getCastNameProgress() const;  // of the one that is chosen
    bool hasCastRed(GameMapType war) const;
    void onGetCastInfoRequest();
    void onGetCastInfoScheduleRequest();
    void onSetCastRequest(int id);
    void onCastRewardRequest(GameMapType war);

    // --- science, in FamilyRatingManager.Science.cpp
    const GameScienceData* getScienceData() const;  // null as long as the rating is
    AttributeMap getScienceAttr(FamilyScienceTab troops) const;
    // The player can raise one of those for these troops: for the legion, for himself.
    bool scienceResearchRed(FamilyScienceTab troops) const;
    bool scienceUpRed(FamilyScienceTab troops) const;
    bool scienceHaveReward() const;
    void onScienceRequest();
    void onScienceResearchRequest(int id);  // for the legion
    void onScienceUpRequest(int id);        // the player's own

private:
    void onGetFamilyInfoChange(bool hasFamily) override;
    void onGetMyFamilyInfo() override;
    void onMyFamilyChange() override;
    void updateAllHeroRatingAttr();

    void onGetRatingInfoReply(const msg::msgs12146& reply);
    void onRatingUpReply(const msg::msgs12147& reply);
    void onGetMilltaryReply(const msg::msgs12148& reply);
    void onGetRatingRewardReply(const msg::msgs12149& reply);
    void onGetCastInfoReply(const msg::msgs12150& reply);
    void onGetCastInfoScheduleReply(const msg::msgs11900& reply);
    void onCastRewardReply(const msg::msgs12152& reply);

    void listenToScience();
    void updateAllHeroScienceAttr();

    bool m_isAsked = false;  // how this legion stands
    AttributeMap m_rankAttr;
    std::map<FamilyScienceTab, AttributeMap> m_scienceAttr;
    std::map<int, int> m_castProgress;  // by pledge
};
