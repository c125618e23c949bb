#pragma once

#include <map>

#include "Base/BaseModel.h"
#include "Base/Singleton.h"
#include "Legion/FamilyManager.h"
#include "proto/Achievement.names.h"
#include "proto/Group1.names.h"
#include "shared/heroes/AttributeMap.h"

struct FamilyRatingObserver {
    virtual void onGetRatingInfo() {}
    virtual void onRatingUp() {}         // the player has raised the legion's grade
    virtual void onGetRatingReward() {}  // a reward was taken
    virtual void onGetCastInfo() {}      // the server has sent the pledge or its progress
    virtual void onSetCast() {}          // the player has chosen a pledge
    virtual void onCastReward() {}
    virtual void onScienceResearch(int /*id*/) {}
    virtual void onScienceUp(int /*id*/) {}

protected:
    ~FamilyRatingObserver() = default;
};

// Sent when the server has sent the sciences or the pledge for a war, when the player has raised a science, and when he
// has taken the reward of the pledge. Red dots listen to this event.
inline constexpr Event<> science_change{"science_change"};

// The grade of the player's legion (军团等级) with its military ranks and rewards, the pledge for a war (投名状), and
// the legion's sciences (军团科技). Most of the data is stored in FamilyModel.
class FamilyRatingManager : public BaseModel<FamilyRatingObserver>,
                            public Singleton<FamilyRatingManager>,
                            private FamilyObserver {
public:
    FamilyRatingManager();

    // Null if the player has no legion, or until the server has sent the legion.
    const GameRatingData* getRatingData() const;
    // Returns the attributes that the player's military rank gives to all his heroes.
    const AttributeMap& getRatingAttr() const { return m_rankAttr; }
    bool ratingHaveReward() const;  // true if a reward can be taken or the player can raise the grade
    void onGetRatingInfoRequest();
    void onRatingUpRequest();
    void onGetMilltaryRequest(int64_t roleId, int rank);
    void onGetRatingRewardRequest(FamilyRatingRewardType kind, int id = 0);  // the weekly reward needs no id

    // --- the pledge for a war (投名状)
    int getCastNameProgress() const;  // progress of the chosen pledge
    bool hasCastRed(GameMapType war) const;
    void onGetCastInfoRequest();
    void onGetCastInfoScheduleRequest();
    void onSetCastRequest(int id);
    void onCastRewardRequest(GameMapType war);

    // --- sciences, implemented in FamilyRatingManager.Science.cpp
    const GameScienceData* getScienceData() const;  // null if getRatingData() is null
    AttributeMap getScienceAttr(FamilyScienceTab troops) const;
    // Red dots: true if the player can raise a science now, for the legion or for himself.
    bool scienceResearchRed(FamilyScienceTab troops) const;
    bool scienceUpRed(FamilyScienceTab troops) const;
    bool scienceHaveReward() const;
    void onScienceRequest();
    void onScienceResearchRequest(int id);  // raises the legion's level of a science
    void onScienceUpRequest(int id);        // raises the player's own level of a science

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

    bool m_isAsked = false;  // the rewards and the pledge of this legion were already requested
    AttributeMap m_rankAttr;
    std::map<FamilyScienceTab, AttributeMap> m_scienceAttr;
    std::map<int, int> m_castProgress;  // by the id of the pledge
};
