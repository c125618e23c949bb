#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "Util/FindIn.h"
#include "WarMap/LegionMapTables.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "war/WarField.h"

// A legion war as one player meets it: his legion and three others fight for 153 cities, everybody else is played by
// the computer. The class knows neither sockets nor players' records: it answers requests and is told the time, and all
// that it needs of the game stands in WarOffice.
//
//   War war(office);
//   war.enter(request, reply);   // fills in the reply, or refuses
//   war.tick();                  // every second: marches arrive, refills end, fights are decided
//
// What a request changes is told by tellChanges(), before its reply goes out. A refill answers by itself, as it is told
// after it.

class War : public WarField {
public:
    explicit War(WarOffice& office);
    War(WarOffice& office, Saved);
    bool isOnTodaysMap() const;  // tables may have changed since it was saved
    // Who has come how far, for the wars' hub. Legions' servers and the player's level are left out.
    void addStandings(msg::msgs13519& out) const;

    // --- the map and its troops (War.Troops.cpp)
    void enter(const msg::msgc13000&, msg::msgs13000& reply);
    void form(const msg::msgc13004& request, msg::msgs13004& reply);
    void refill(const msg::msgc13005& request);
    void cancelRefill(const msg::msgc13006& request, msg::msgs13006& reply);
    void speedUpRefill(const msg::msgc13007& request, msg::msgs13007& reply);
    void dismiss(const msg::msgc13012& request, msg::msgs13012& reply);
    void march(const msg::msgc13009& request, msg::msgs13009& reply);
    void speedUpMarch(const msg::msgc13016& request, msg::msgs13016& reply);
    // --- cities (War.Cities.cpp)
    void trainGuard(const msg::msgc13013& request, msg::msgs13013& reply);
    void hireGuard(const msg::msgc13014& request, msg::msgs13014& reply);
    void trainGuards(const msg::msgc13015& request, msg::msgs13015& reply);
    void convertCity(const msg::msgc13017& request, msg::msgs13017& reply);
    void clearCity(const msg::msgc13018& request, msg::msgs13018& reply);
    void helpUpgrade(const msg::msgc13019& request, msg::msgs13019& reply);
    void upgradeCity(const msg::msgc13020& request, msg::msgs13020& reply);
    // --- fights (War.Battles.cpp)
    void watchSiege(const msg::msgc13022& request, msg::msgs13022& reply);
    void listBattles(const msg::msgc13026&, msg::msgs13026& reply);
    void watchFight(const msg::msgc10305& request, msg::msgs10305& reply);
    // --- stratagems, boxes (War.Extras.cpp), the shop (War.Shop.cpp)
    void usePlan(const msg::msgc13028& request, msg::msgs13028& reply);
    void endPlanPause(const msg::msgc13029& request, msg::msgs13029& reply);
    void showShop(const msg::msgc13060&, msg::msgs13060& reply);
    void buyForSelf(const msg::msgc13061& request, msg::msgs13061& reply);
    void buyForAll(const msg::msgc13062& request, msg::msgs13062& reply);
    void takeShopReward(const msg::msgc13063& request, msg::msgs13063& reply);
    void showBox(const msg::msgc13064&, msg::msgs13064& reply);
    void takePointsReward(const msg::msgc13065& request, msg::msgs13065& reply);
    void takeLegionReward(const msg::msgc13066&, msg::msgs13066& reply);

    void tellChanges() override;
    void tick();

    // --- for developers and roads
    void addPoints(int64_t points);

private:
    void tellOwn();  // the player's formations, stores, points
    void tellPoints();
    void countCities();
    void tellExit(const msg::legionquitgroup& legion) override;

    // --- the beginning
    void makeLegions();
    void makeCity(const LegionCityConfig& row);
    void setBuilding(City& city, LegionBuildType type, int level);

    // --- the end (War.End.cpp)
    int64_t pointsOf(const msg::legionrole& role, LegionIntegralType source) const {
        return valueIn(m_earned, std::pair(role.base().id(), static_cast<int>(source)));
    }
    void settle();
    bool isReady(const LegionWarLegionIntegralConfig& stage) const;  // its box, for the player
    bool isLegionRewardReady() const;

    // --- looking things up
    int64_t startTime() const;
    bool isDecisive() const;
    bool isAtPeace(const City& city) const;  // until the fighting begins
    double techOf(const City& city, LegionTechType tech, LegionTechAttrType attr) const;
    bool holds(LegionStrategyType type, int64_t cityId) const;
    bool holdsFor(LegionStrategyType type, int64_t legionId) const;
    int checkPost(const std::vector<int>& allowed) const;
    bool fits(LegionStrategyType plan, int64_t legionId, const City& city) const;  // as that legion uses it
    static double planArg(LegionStrategyType type, size_t index = 0);

    // --- marches
    int checkMarch(const msg::msgc13009& request, const Troop& troop);
    void arrive(const March& march) override;
    void sendHome(Troop& troop) override;
    void endRefill(Troop& troop, bool isDone);
    void tickTroops();

    // --- battles
    void thin(Troop& troop, double left);  // so much of each hero's men
    void shootArrows();
    void shootAt(Troop& troop, double share);
    void meetAmbush(Troop& troop, int64_t cityId);
    void meetWall(Troop& troop, const City& land);
    void turnBack(const March& march);
    void plunder(City& land, int64_t loser);
    void setCapitalOwner(int64_t legionId);
    void onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) override;
    void onCapture(City& city, int64_t loser) override;
    bool mayMarch(const City& from, const City& to) const override;
    const std::string& cityName(int64_t id) const override {
        return LegionCityConfig::find(static_cast<int>(id))->city_name;
    }

    // --- cities and extras
    bool hasFullGarrison(const City& city) const;
    void addGarrison(City& city);
    msg::chengfang* garrison(City& city, int64_t pos);
    void trainTo(msg::chengfang& unit, int quality);
    void raiseCity(City& city);
    void tickCities();
    void letComradesBuild();
    void tickExtras();
    void tickBox();
    void tickPlans();
    void tickStores();
    void tickRanking();
    void tickComrades();
    void carryOre(const msg::legiongroup& legion, int64_t comrade);
    void helpBuild(const msg::legiongroup& legion, int64_t comrade);
    void tickPlansOfOthers();
    void addEffect(LegionStrategyType type, int64_t legionId, int64_t cityId);
    void burn(const msg::legionjunce& fire);
    void endEffects(const std::function<bool(const msg::legionjunce&)>& test);
    void tire(const Troop& troop, int stacks);  // the player's heroes; below 0 they recover
    void rest();
    void delayMarches(int64_t cityId);  // of its enemies
    double vigourOf(const Troop& troop) const override;
    int menEach() const override { return 10; }
    double slownessTo(const City& city) const override;
    // Points for what somebody has done, as far as one kind of deeds brings any.
    void credit(int64_t roleId, LegionIntegralType source, int64_t amount);
    // For the legion's missions.
    void countFor(const Troop& troop, Deed deed, int64_t amount);
    void tellPointsOf(const msg::legiongroup& legion);
    void addBags(int64_t bags);
    int64_t nextBags() const;  // when the countdown ends that players see
    void addStore(LegionMapResType type, int64_t amount);
    void setStore(LegionMapResType type, int64_t value);
    double roomFor(const City& land) const;  // ore
    int64_t storeOf(LegionMapResType type) const;
    int64_t mostOf(LegionMapResType type) const;
    int takeStore(LegionMapResType type, int64_t amount);
    const LegionWarShopTypeConfig* shopPeriod() const;
    void renewShop();
    int64_t shopOverTime() const;
    template <class Goods>
    void buy(const auto& request, auto& reply, std::map<int, int>& bought);
    void addSlots(google::protobuf::RepeatedPtrField<msg::msgkingwarshopsoltinfo>& list,
                  const std::map<int, int>& bought) const;
    void addScoreRewards(google::protobuf::RepeatedPtrField<msg::msgkingwarshopjifenrewardinfo>& list) const;
    ItemCounts giveGoods(const ItemCounts& items);

    const LegionMapRoomConfig& m_room;
    std::vector<msg::legionjunce> m_effects;
    std::map<std::pair<int64_t, int>, int64_t> m_earned;  // points by lord and LegionIntegralType
    int64_t m_capitalOwner = 0;
    std::map<int64_t, int64_t> m_counted;  // the legion's cities by their building, 0 for all, as missions know them

    struct Refill {
        int64_t coins = 0, soldiers = 0;
        int cityId = 0;
        FIELDS(coins, soldiers, cityId);
    };
    std::map<int64_t, Refill> m_refills;  // by troop

    std::map<int, int> m_personalBought, m_shareBought;  // by slot
    int m_shopPeriod = 0;                                // whose purchases these are
    int64_t m_shopPoints = 0;
    std::set<int> m_scoreRewards;  // claimed ones
    std::vector<int64_t> m_boxCities;
    int m_box = 0;
    struct Breach {
        double damage = 0;
        int64_t time = 0;  // of the last blow
        FIELDS(damage, time);
    };
    std::map<int64_t, Breach> m_breaches;  // by city
    int64_t m_nextRanking = 0, m_nextWork = 0, m_nextPlan = 0, m_nextBags = 0, m_nextYield = 0, m_nextHunger = 0,
            m_nextRest = 0, m_nextBuild = 0, m_lastArrows = 0;

public:
    MORE_FIELDS(WarField, m_effects, m_earned, m_capitalOwner, m_counted, m_refills, m_personalBought, m_shareBought,
                m_shopPeriod, m_shopPoints, m_scoreRewards, m_boxCities, m_box, m_breaches, m_nextRanking, m_nextWork,
                m_nextPlan, m_nextBags, m_nextYield, m_nextHunger, m_nextRest, m_nextBuild, m_lastArrows);
};
