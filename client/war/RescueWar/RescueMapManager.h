#pragma once

#include "Base/Singleton.h"
#include "RescueWar/RescuCity.h"
#include "WarMap/WarMap.h"
#include "proto/RescueMap.names.h"
#include "shared/war/RescueTables.h"

// The map of the rescue war (勤王战), in which four legions fight for 19 cities. WarMap.h describes the parts that the
// legion war has, too. RescueBoxManager stores the player's kills.
class RescueMapManager : public WarMap, public Singleton<RescueMapManager> {
public:
    static constexpr int kCitys = 19;
    RescueMapManager();

    int64_t getStartTime() const override;
    std::pair<int, int> getCityRange() const override { return {1, kCitys}; }
    const std::vector<int>& getCityCeils(int id) const override;
    int getCityInitLevel() const override { return 1; }
    int getCityMaxLevel() const override { return 1; }
    MarchCosts getMarchCosts(LegionTransType, int, bool) const override { return rescueMarchCosts(); }
    const RescuCity* getRescuCity(int id) const { return static_cast<const RescuCity*>(getCity(id)); }

    // --- requests. The results arrive with replies and pushes.
    void onGetMapInfoRequest() override;
    void onUpdateBianDuiRequest(int biandui, const std::vector<int64_t>& heroUids, const std::string& name) override;
    void onCreateMarchRequest(const MarchOrder& order) override;
    void onGetCityBattleReportRequest(int cityId) override;  // the reply goes to ReportObserver::onGetCityBattleReport
    void onGarrisonRequest(int biandui, int cityId);
    void onInvestigateCityInfoRequest(int cityId);

protected:
    void exit() override;
    Found<WarCityRow> findCityRow(int id) const override;
    std::unique_ptr<LegionCity> makeCity(const WarCityRow& row) override;
    void openMapScene() override;

private:
    void onGetMapInfoReply(const msg::msgs14000& reply);
    void listenToWar();
};

inline RescueMapManager& rescueWar() { return RescueMapManager::instance(); }
