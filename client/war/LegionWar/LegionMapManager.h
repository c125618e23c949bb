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
    kFuture = 1,  // announced
    kAppear = 2,  // it stands on three cities
    kEnd = 3      // there is none
};

// A player in the ranking by points.
struct IntegralRank {
    int64_t roleId = 0, value = 0;
    std::string name, legionName;
};

// The map of the legion war, also when the server plays the emperor's war on it. See WarMap.h for what all wars share.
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
    std::pair<int64_t, int64_t> getKuangdongTime() const;  // when the small ore holes and the others run dry
    MarchCosts getMarchCosts() const override;

    // --- what the player owns on the map, and the most that he can
    int64_t getRes(LegionMapResType type) const;
    int64_t getRoleMaxRes(LegionMapResType type) const;

    // --- costs and times
    int64_t getAddHpCostTime(int64_t hp, int cityId) const;  // seconds, with the decisive phase
    int64_t getAddHpCostCoin(int64_t hp, int heroId) const;  // silver
    int64_t getTransMaxMineral(int64_t maxHp) const;         // ore that so many soldiers can carry
    int64_t getTransMineralCostCoin(int64_t mineral) const;  // silver
    int getMaxMarchAddSpeedTime() const;
    int getMarchAddSpeedCost() const;  // diamonds
    int64_t getMinJianSheDuFightPower() const { return getConfig().min_fight_power; }

    // --- stratagems
    const LegionStrategy* getJunCe(LegionStrategyType type) const;
    std::vector<const LegionStrategy*> getJunCeList() const;
    struct CityStrategies {
        std::vector<const LegionStrategy*> all;  // that the city shows
        const LegionStrategy* first = nullptr;   // that ends first
    };
    CityStrategies getEffectJunCesInCity(int cityId) const;
    bool isUsedOnCity(LegionStrategyType type, int cityId) const override;
    bool isUsedByOursOnCity(LegionStrategyType type, int cityId) const override;
    bool isJunceEffectInLegion(LegionStrategyType type) const override { return m_states.isJunceEffectInLegion(type); }
    LegionStateEntryController& getStateEntryController() { return m_states; }

    // --- the war box
    const LegionWarBoxConfig* getWarBox() const;  // announced or there; null for none
    struct BoxTime {
        LegionBoxState state = LegionBoxState::kEnd;
        int64_t seconds = 0;  // until the next state
    };
    BoxTime getWarBoxLeftTime() const;
    const std::vector<int>& getAppearCitys() const { return m_warBoxCitys; }
    // Whether the player has seen it in this war; that outlasts the client.
    bool getBoxIsHaveAppear() const;
    void setBoxIsHaveAppear(bool seen);

    // --- points
    int64_t getJiFen() const { return m_jifen; }
    int64_t getJifenDetail(LegionIntegralType type) const;
    int64_t getJifenMax(LegionIntegralType type) const;  // the most that a source gives
    const std::vector<LegionIntegralBox>& getJifenBoxList() const { return m_jifenBoxes; }
    bool isJifenSpecialBoxRewarded() const { return m_isSpecialBoxRewarded; }
    const std::vector<IntegralRank>& getJifenRankList() const { return m_ranking; }  // of the last push
    int getJiFenRank() const;  // the player's place in it, 0 for none

    const GameWarShopData& getGameWarShopData() const { return m_shop; }
    std::string getLuoyangOwnerName() const;

    // --- requests. Who asks has checked what it takes; replies and pushes tell the rest.
    void onGetMapInfoRequest() override;
    void onUpdateBianDuiRequest(int biandui, const std::vector<int64_t>& heroUids, const std::string& name) override;
    void onCreateMarchRequest(const MarchOrder& order) override;
    void onGetCityBattleReportRequest(int cityId) override;
    // So many soldiers for each card of the formation's troop, by the cards' order.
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
    void onWarShopRequest(bool isTap);  // only a tap holds the touch until the reply
    void onWarShopBuyRequest(int itemId, int solt, FamilyWarShopType shopType, int cityId);
    void onGetBarracksScoreAwardRequest(int awardId);
    void onPickupJifenBoxRequest(int boxId);
    void onPickupJifenSpecialBoxRequest();

protected:
    void exit() override;
    const WarCityRow* findCityRow(int id) const override { return LegionCityConfig::find(id); }
    void switchToScene() override;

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
    int m_orderedFunds = 0;  // of the legion, that the purchase under way takes
    int64_t m_luoYangOwnerId = 0;
};

inline LegionMapManager& legionWar() { return LegionMapManager::instance(); }
