#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "Util/FindIn.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "shared/war/LegionMapTables.h"
#include "war/LegionWarBox.h"
#include "war/LegionWarBuildings.h"
#include "war/LegionWarDefences.h"
#include "war/LegionWarPoints.h"
#include "war/LegionWarRefills.h"
#include "war/LegionWarSettlement.h"
#include "war/LegionWarShop.h"
#include "war/LegionWarStores.h"
#include "war/LegionWarStrategies.h"
#include "war/WarMap.h"

// The legion war (军团战): four legions fight for 153 cities.
//
//   war.enter(self, request, reply);   // fills in the reply, or refuses the request
//   war.tick();                        // moves marches, ends refills, decides fights; see next()
//
// Call sendChanges() after each request that changes the war. It sends the changes before the reply is sent. Only
// refill() sends its reply itself, before the changes.

// The fields of a part are saved beside those of the war, under their own names. So these must be unique.
template <class Part>
struct FieldsOf {
    Part& part;
};
template <class Part>
FieldsOf<Part> fieldsOf(Part& part) {
    return {part};
}
template <class Visitor, class Part>
void visitField(Visitor& visitor, const char*, FieldsOf<Part>&& fields) {
    fields.part.eachField(visitor);
}

class LegionWar : public WarMap {
public:
    static std::string savedName() { return "LegionWars"; }
    LegionWar() = default;
    LegionWar(const LegionWar&) = delete;  // the parts refer to their war
    LegionWar(int64_t fightTime, const std::vector<WarLegion>& legions);
    bool isValid() const;  // false for a saved war that no longer fits the tables
    // Adds the state of this legion, and the rankings of legions and lords without their servers.
    void addStandings(msg::msgs13519& out, int64_t legionId) const;

    // --- the map (War.cpp) and its troops (War.Troops.cpp)
    void enter(WarFighter& self, const msg::msgc13000&, msg::msgs13000& reply);
    void form(WarFighter& self, const msg::msgc13004& request, msg::msgs13004& reply);
    void march(WarFighter& self, const msg::msgc13009& request, msg::msgs13009& reply);
    void speedUpMarch(WarFighter& self, const msg::msgc13016& request, msg::msgs13016& reply);
    // --- cities (War.Cities.cpp)
    // --- fights (War.Battles.cpp)
    void watchSiege(WarFighter& self, const msg::msgc13022& request, msg::msgs13022& reply);
    void listBattles(WarFighter& self, const msg::msgc13026&, msg::msgs13026& reply);
    void watchFight(WarFighter& self, const msg::msgc10305& request, msg::msgs10305& reply);
    // --- legion strategies, boxes (War.Extras.cpp), the shop (War.Shop.cpp)

    void sendChanges() override;
    void sendRole(const msg::legionrole& role) override;
    void tick();

    const std::string& cityName(int64_t id) const override {
        return LegionCityConfig::find(static_cast<int>(id))->city_name;
    }

    // --- for developers and roads

    LegionWarBuildings buildings{*this};
    LegionWarDefences defences{*this};
    LegionWarRefills refills{*this};
    LegionWarStores stores{*this};
    LegionWarStrategies strategies{*this};
    LegionWarShop shop{*this};
    LegionWarBox box{*this};
    LegionWarPoints points{*this};
    LegionWarSettlement settlement{*this};

    double vigourOf(const Troop& troop) override;

    static void sendOwn(const WarFighter& self);  // his own data, such as formations, stores and points
    void countCities();
    void sendExit(const msg::legionquitgroup& legion) override;

    // --- the beginning
    void makeLegions(const std::vector<WarLegion>& legions);
    void equip(WarFighter& self) override;
    void makeCity(const LegionCityConfig& row);

    // --- the end and the rewards (War.End.cpp, War.Extras.cpp)

    // --- looking things up
    static const LegionMapRoomConfig& roomConfig();  // not stored, because the table may be reloaded during a war
    int64_t startTime() const;
    bool isDecisive() const;
    bool isAtPeace(const City& city) const;  // some cities are protected until the fighting begins
    static int64_t postOf(const msg::legionrole& role);
    int checkPost(const WarFighter& self, const std::vector<int>& allowed) const;

    // --- marches
    int checkMarch(const WarFighter& self, const msg::msgc13009& request, const Troop& troop);
    void arrive(const March& march) override;
    void sendHome(Troop& troop) override;

    // --- battles
    void turnBack(const March& march);
    void setCapitalOwner(int64_t legionId);
    ReportType reportType() const override { return ReportType::kLegion; }
    void onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) override;
    void onCapture(City& city, int64_t loser) override;
    int64_t marchInterval() const override { return 32; }
    size_t appealOf(const City& city) const override;
    bool mayMarch(const City& from, const City& to) override;

    // --- cities and extras
    void tickExtras();
    void tickMembers();
    void carryOre(const msg::legiongroup& legion, int64_t member);
    // Makes the heroes of this troop more tired, or less if `stacks` is negative.
    void tire(WarFighter& self, const Troop& troop, int stacks);
    static int64_t tirednessOf(const WarFighter& self, const Troop& troop);  // of the most tired hero
    void rest();
    double getSoldierFactor() const override { return m_menEach; }
    std::optional<FightSide> armyOf(const Troop& troop) const override;
    double slownessTo(const City& city) const override;
    // Counts an achievement for the missions of the troop's player. If the computer controls the troop, it counts for
    // the missions that the players of its legion share.
    void countFor(const Troop& troop, ProgressType progressType, int64_t amount);

private:
    double m_menEach = 0;  // the result of getSoldierFactor(), computed by the constructor
    int64_t m_capitalOwner = 0;
    // For each player: how many cities his missions have counted for his legion, by type of building; 0 for all cities.
    std::map<int64_t, std::map<int64_t, int64_t>> m_counted;

    int64_t m_nextWork = 0, m_nextRest = 0;

public:
    MORE_FIELDS(WarMap, m_menEach, m_capitalOwner, m_counted, m_nextWork, m_nextRest, fieldsOf(buildings),
                fieldsOf(defences), fieldsOf(refills), fieldsOf(stores), fieldsOf(strategies), fieldsOf(shop),
                fieldsOf(box), fieldsOf(points), fieldsOf(settlement));
};
