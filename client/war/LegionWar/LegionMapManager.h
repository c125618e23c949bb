#pragma once

#include <string>
#include <utility>
#include <vector>

#include "BarracksShop/GameWarShopData.h"
#include "Base/Singleton.h"
#include "LegionWar/LegionIntegralBox.h"
#include "LegionWar/LegionStateEntry.h"
#include "LegionWar/LegionStrategy.h"
#include "WarMap/WarMap.h"
#include "proto/LegionMap.names.h"
#include "proto/LegionMap1.names.h"
#include "proto/legiontype.names.h"

enum class LegionBoxState {
    kFuture = 1,  // the boxes are announced, but haven't appeared yet
    kAppear = 2,  // the boxes are in three cities
    kEnd = 3      // there is no box
};

// A lord in the ranking by points.
struct IntegralRank {
    int64_t roleId = 0, value = 0;
    std::string name, legionName;
};

// The map of the legion war (军团战). If the server sends the map type kEmperorMap, the ids of the cities begin with
// 1001, see LegionCityConfig. WarMap.h describes the parts that all wars have.
class LegionMapManager : public WarMap, public Singleton<LegionMapManager> {
public:
    LegionMapManager();

    // --- the map
    const LegionMapRoomConfig& getConfig() const;
    int getCityInitLevel() const override { return getConfig().initial_city_level; }
    int getCityMaxLevel() const override { return getConfig().city_max_level; }
    int64_t getStartTime() const override;
    int64_t getJueZhanTime() const override;
    std::pair<int, int> getCityRange() const override;
    const std::vector<int>& getCityCeils(int id) const override;
    std::pair<int64_t, int64_t> getKuangdongTime() const;  // when the small and the large ore caves (矿洞) are empty
    MarchCosts getMarchCosts(LegionTransType transType, int toCity, bool isJice) const override;

    // --- the player's stores and their limits
    int64_t getRes(LegionMapResType type) const;
    int64_t getRoleMaxRes(LegionMapResType type) const;

    // --- costs and times
    int64_t getAddHpCostTime(int64_t hp, int cityId) const;  // seconds for these soldiers, without the minimum
    int64_t getRefillTime(int64_t hp, int cityId) const;     // seconds for a whole refill
    int64_t getAddHpCostCoin(int64_t hp, int heroId) const;  // silver
    // Ore that a hero can carry; `maxHp` is his maximum number of soldiers.
    int64_t getTransMaxMineral(int64_t maxHp) const;
    int64_t getTransMineralCostCoin(int64_t mineral) const;  // silver
    int getMaxMarchAddSpeedTime() const;
    int getMarchAddSpeedCost() const;  // diamonds
    int64_t getMinJianSheDuFightPower() const { return getConfig().min_fight_power; }

    // --- legion strategies (军策)
    const LegionStrategy* getJunCe(LegionStrategyType type) const;
    std::vector<const LegionStrategy*> getJunCeList() const;
    struct CityStrategies {
        std::vector<const LegionStrategy*> all;  // the active strategies that the city shows
        const LegionStrategy* first = nullptr;   // the one that ends first; null if there is none
    };
    CityStrategies getEffectJunCesInCity(int cityId) const;
    bool isUsedOnCity(LegionStrategyType type, int cityId) const override;
    bool isUsedByOursOnCity(LegionStrategyType type, int cityId) const override;
    bool isJunceEffectInLegion(LegionStrategyType type) const override { return m_states.isJunceEffectInLegion(type); }
    LegionStateEntryController& getStateEntryController() { return m_states; }

    // --- the box (战场宝匣) that appears in cities
    Found<LegionWarBoxConfig> getWarBox() const;  // the announced or current box; null if there is none
    struct BoxTime {
        LegionBoxState state = LegionBoxState::kEnd;
        int64_t seconds = 0;  // seconds until the next state
    };
    BoxTime getWarBoxLeftTime() const;
    const std::vector<int>& getAppearCitys() const { return m_warBoxCitys; }
    // True if the player has closed the dialog about the box with the close button in this war. This is saved in a
    // file.
    bool getBoxIsHaveAppear() const;
    void setBoxIsHaveAppear(bool seen);

    // --- points
    int64_t getJiFen() const { return m_jifen; }
    int64_t getJifenDetail(LegionIntegralType type) const;
    int64_t getJifenMax(LegionIntegralType type) const;  // the maximum that a player can get from this source
    const std::vector<LegionIntegralBox>& getJifenBoxList() const { return m_jifenBoxes; }
    bool isJifenSpecialBoxRewarded() const { return m_isSpecialBoxRewarded; }
    const std::vector<IntegralRank>& getJifenRankList() const { return m_ranking; }  // from the last push
    int getJiFenRank() const;  // the player's place in the ranking; 0 if he isn't in it

    const GameWarShopData& getGameWarShopData() const { return m_shop; }
    std::string getLuoyangOwnerName() const;

    // --- requests. The caller has to check whether they are allowed. The results arrive with replies and pushes.
    void onGetMapInfoRequest() override;
    void onUpdateBianDuiRequest(int biandui, const std::vector<int64_t>& heroUids, const std::string& name) override;
    void onCreateMarchRequest(const MarchOrder& order) override;
    void onGetCityBattleReportRequest(int cityId) override;
    // Refills a formation. `soldiers` has one number for each card in getCardList(), in the same order.
    void onAddBianDuiResRequest(int biandui, const std::vector<int64_t>& soldiers, int cityId);
    void onUndoAddTroopHpRequest(int biandui);
    void onAddHpSpeedTroopRequest(int biandui);
    void onClearBianDuiHpRequest(int biandui);
    void onMarchAddSpeedRequest(int64_t marchId);
    void onTrainChengFangRequest(int cityId, int pos);
    void onClearChengFangCreateTimeRequest(int cityId);
    void onTrainChengFangOnceKeyRequest(int cityId);
    void onRebuildCityRequest(int cityId, LegionBuildType buildType);
    void onRemoveCityBuildRequest(int cityId);
    void onUpgradeCityRequest(int cityId);
    void onCityUpgradeAddSpeedRequest(int cityId, int pos, int biandui, int addSpeedId, bool isRate);
    void onUseLegionJunCeRequest(int cityId, LegionStrategyType type);
    void onClearJunceUseCDRequest(LegionStrategyType type);
    void onWarShopRequest(bool isTap);  // `isTap` blocks touches until the reply arrives
    void onWarShopBuyRequest(int itemId, int solt, FamilyWarShopType shopType, int cityId);
    void onGetBarracksScoreAwardRequest(int awardId);
    void onPickupJifenBoxRequest(int boxId);
    void onPickupJifenSpecialBoxRequest();

protected:
    void exit() override;
    Found<WarCityRow> findCityRow(int id) const override { return LegionCityConfig::find(id); }
    void openMapScene() override;

private:
    void listenToCitys();
    void listenToStrategies();
    void listenToBoxes();
    void listenToMap();

    void onGetMapInfoReply(const msg::msgs13000& reply);
    void onGeRenInfoChangedNotify(const msg::msgs13023& push);
    void onUpgradeCityReply(const msg::msgs13020& reply);
    void onGetCityBattleReportReply(const msg::msgs13022& reply);
    void onLegionJunCeChangedNotify(const msg::msgs13027& push);
    void onWarShopReply(const msg::msgs13060& reply);
    void onPickupJifenBoxReply(const msg::msgs13065& reply);
    void onGetIntegralRankInfoReply(const msg::msgs13069& push);

    void setRes(LegionMapResType type, int64_t value);
    void takeGeRen(const msg::legiongeren& info);
    void setJifen(int64_t jifen, const Records<msg::score_detail>& details);
    LegionStrategy* findJunCe(int64_t type);
    void setWarBox(int id, std::vector<int> cities);
    void buildJifenBoxes();
    void setLuoYangOwner(int64_t legionId);
    void scheduleClock();
    void scheduleBox();

    std::map<LegionMapResType, int64_t> m_res;
    std::map<LegionStrategyType, LegionStrategy> m_junces;
    LegionStateEntryController m_states{*this};

    int m_warBoxId = 0;
    std::vector<int> m_warBoxCitys;
    int64_t m_jifen = 0;
    std::map<LegionIntegralType, int64_t> m_jifenDetail;
    std::vector<LegionIntegralBox> m_jifenBoxes;
    bool m_isSpecialBoxRewarded = false;
    std::vector<IntegralRank> m_ranking;
    GameWarShopData m_shop;
    int m_orderedFunds = 0;  // the legion's money for the current purchase; subtracted when the server confirms it
    int64_t m_luoYangOwnerId = 0;
};

inline LegionMapManager& legionWar() { return LegionMapManager::instance(); }
