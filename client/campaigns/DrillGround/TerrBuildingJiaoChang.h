#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include "Buildings/TerrBuild.h"
#include "DrillGround/WarfareManager.h"
#include "Rewards/RewardBox.h"
#include "proto/DailyCopy.names.h"

// A war that begins at the drill ground: a campaign, the hunt for a mythical beast, or the bandits' chief at a place of
// the territory.
struct TeamWar {
    int id = 0;
    WarfareType type = WarfareType::kSingle;
    std::string name;
    int nextHard = 1;
    bool isFought = false;  // the beast or the chief
    // Of campaigns:
    bool isOpen = false;
    int leftRewardTimes = 0;  // today
    int score = 0;            // which opens the boxes
    std::vector<RewardBox> boxes;
};

// The drill ground, the way to the campaigns. Its sign shows while one of them still has something to give.
class TerrBuildingJiaoChang : public TerrBuild, public WarfareObserver {
public:
    TerrBuildingJiaoChang(const TerrBuildTypeConfig& config, const TerrBuildManager& manager);

    std::vector<TeamWar> getAllWarfareList(WarfareType type) const;
    // Also a beast that can't be hunted now.
    std::optional<TeamWar> getWarfare(int id) const;
    TeamWar getBossWar(int posId) const;
    int getAnimalWarFightTime() const { return m_animalWarFightTime; }

    std::shared_ptr<TerrBuildView> createView() const override;
    int getHelpListCount() const override { return m_rewardPending; }
    std::string getHelpListText() const override;
    void onHelpFuncionEvent() override { request(); }
    Dialog* request(TerrBuildRequestMode mode = TerrBuildRequestMode::kOther) override;

    void onFightResult(const WarfareResult& result) override;

    static void onGetWarfareInfoRequest();
    void onPickupWarBoxRewardRequest(int boxId);
    void onRefreshAnimalWarRequest(int type);

private:
    using Beasts = google::protobuf::RepeatedPtrField<msg::msgshenshucopy>;
    void onGetWarfareInfoReply(const msg::msgs12500& reply);
    void onPickupWarBoxRewardReply(const msg::msgs12517& reply);
    void onRefreshAnimalWarReply(const msg::msgs12522& reply);
    void setBeasts(const Beasts& beasts);
    void notifyChange() { notifyObservers(&TerrUpgradeObserver::onInfoChanged, *this); }

    std::vector<TeamWar> m_campaigns;  // as they are listed
    std::map<int, bool> m_beasts;      // whether each that ever came was hunted
    std::vector<int> m_beastsNow;
    int m_animalWarFightTime = 0, m_rewardPending = 0;
};
