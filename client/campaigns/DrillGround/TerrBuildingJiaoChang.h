#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include "Buildings/TerrBuild.h"
#include "DrillGround/WarfareManager.h"
#include "Rewards/RewardBox.h"
#include "proto/DailyCopy.names.h"

// A campaign, a beast or a bandit chief that the player can fight, alone or in a room of the drill ground.
struct TeamWar {
    int id = 0;
    WarfareType type = WarfareType::kSingle;
    std::string name;
    int nextHard = 1;
    bool isFought = false;  // the player has already defeated the beast or the chief
    // Only for campaigns:
    bool isOpen = false;
    int leftRewardTimes = 0;  // today
    int score = 0;            // today's points, which open the boxes
    std::vector<RewardBox> boxes;
};

// The drill ground (校场): the building in the territory that opens WarfarePanel. A sign above the building reminds the
// player of campaigns that still have rewards today.
class TerrBuildingJiaoChang : public TerrBuild, public WarfareObserver {
public:
    TerrBuildingJiaoChang(const TerrBuildTypeConfig& config, const TerrBuildManager& manager);

    std::vector<TeamWar> getAllWarfareList(WarfareType type) const;
    // Also finds beasts that aren't available now.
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

    std::vector<TeamWar> m_campaigns;  // in the order of the list
    std::map<int, bool> m_beasts;      // by id, also beasts that aren't available now; true: already hunted
    std::vector<int> m_beastsNow;
    int m_animalWarFightTime = 0, m_rewardPending = 0;
};
