#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <string>
#include <vector>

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

// Lists the fields of a part in the FIELDS of its war. They are saved beside those of the war, so their names must be
// unique.
template <class Part>
struct PartFields {
    Part& part;
};
template <class Part>
PartFields<Part> fieldsOf(Part& part) {
    return {part};
}
template <class Visitor, class Part>
void visitField(Visitor& visitor, const char*, PartFields<Part>&& fields) {
    fields.part.eachField(visitor);
}

// The legion war (军团战): four legions fight for 153 cities. This class has the beginning, the clock (LegionWar.cpp),
// the marches (LegionWar.Marches.cpp) and the sieges (LegionWar.Battles.cpp). Each other feature is a part with its own
// file, which also registers its requests (see LegionWarRules.h).
//
// Call sendChanges() after each request that changes the war. It sends the changes before the reply is sent.
class LegionWar : public WarMap {
public:
    LegionWarBuildings buildings{*this};    // upgrades of buildings, and garrisons
    LegionWarDefences defences{*this};      // towers and walls
    LegionWarRefills refills{*this};        // soldiers for the formations (补兵)
    LegionWarStores stores{*this};          // the food, silver and ore of each player
    LegionWarStrategies strategies{*this};  // legion strategies (军策) and silk bags (锦囊)
    LegionWarShop shop{*this};              // the barracks shop (军营商店)
    LegionWarBox box{*this};                // the war box (战场宝匣)
    LegionWarPoints points{*this};          // points (积分), the ranking, and boxes for points
    LegionWarSettlement settlement{*this};  // the result and the rewards (结算)

    static std::string savedName() { return "LegionWars"; }
    LegionWar() = default;
    LegionWar(int64_t fightTime, const std::vector<WarLegion>& legions);
    LegionWar(const LegionWar&) = delete;  // the parts of a copy would refer to the old war
    bool isValid() const;                  // false for a saved war that no longer fits the tables
    void tick();
    void sendChanges() override;
    // Adds the state of this legion, and the rankings of legions and lords without their servers.
    void addStandings(msg::msgs13519& out, int64_t legionId) const;

    // --- requests
    void enter(WarFighter& self, const msg::msgc13000&, msg::msgs13000& reply);
    void form(WarFighter& self, const msg::msgc13004& request, msg::msgs13004& reply);
    void march(WarFighter& self, const msg::msgc13009& request, msg::msgs13009& reply);
    void speedUpMarch(WarFighter& self, const msg::msgc13016& request, msg::msgs13016& reply);
    void watchSiege(WarFighter& self, const msg::msgc13022& request, msg::msgs13022& reply);
    void listBattles(WarFighter& self, const msg::msgc13026&, msg::msgs13026& reply);
    void watchFight(WarFighter& self, const msg::msgc10305& request, msg::msgs10305& reply);

    // --- for the parts
    static const LegionMapRoomConfig& roomConfig();  // not stored, because the table may be reloaded during a war
    int64_t startTime() const;                       // when the map opens
    bool isDecisive() const;
    bool isAtPeace(const City& city) const;  // some cities are protected until the fighting begins
    const std::string& cityName(int64_t id) const override;
    static int64_t postOf(const msg::legionrole& role);
    // Returns 0 if the player has one of these posts, or the error code.
    int checkPost(const WarFighter& self, const std::vector<int>& allowed) const;
    void sendRole(const msg::legionrole& role) override;
    // Makes the heroes of this troop more tired, or less if `stacks` is negative.
    static void tire(WarFighter& self, const Troop& troop, int stacks);
    static int64_t tirednessOf(const WarFighter& self, const Troop& troop);  // of the most tired hero

protected:
    double vigourOf(const Troop& troop) override;

private:
    // --- the beginning
    void makeLegions(const std::vector<WarLegion>& legions);
    void makeCity(const LegionCityConfig& row);
    void equip(WarFighter& self) override;
    double getSoldierFactor() const override { return m_menEach; }
    std::optional<FightSide> armyOf(const Troop& troop) const override;

    // --- marches
    int checkMarch(const WarFighter& self, const msg::msgc13009& request, const Troop& troop);
    void arrive(const March& march) override;
    void turnBack(const March& march);
    void sendHome(Troop& troop) override;
    void tickMembers();
    void carryOre(const msg::legiongroup& legion, int64_t member);

    // --- sieges
    ReportType reportType() const override { return ReportType::kLegion; }
    void onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) override;
    void onCapture(City& city, int64_t loser) override;
    void setCapitalOwner(int64_t legionId);
    void rest();

    // --- the computer
    int64_t marchInterval() const override { return 32; }
    size_t appealOf(const City& city) const override;
    bool mayMarch(const City& from, const City& to) override;
    double slownessTo(const City& city) const override;

    // --- missions and messages
    // Counts an achievement for the missions of the troop's player. If the computer controls the troop, it counts for
    // the missions that the players of its legion share.
    void countFor(const Troop& troop, ProgressType progressType, int64_t amount);
    void countCities();
    void sendExit(const msg::legionquitgroup& legion) override;

    double m_menEach = 0;        // the result of getSoldierFactor(), computed by the constructor
    int64_t m_capitalOwner = 0;  // id of the legion
    // For each player: how many cities his missions have counted for his legion, by type of building; 0 for all cities.
    std::map<int64_t, std::map<int64_t, int64_t>> m_counted;
    int64_t m_nextWork = 0, m_nextRest = 0;

public:
    MORE_FIELDS(WarMap, m_menEach, m_capitalOwner, m_counted, m_nextWork, m_nextRest, fieldsOf(buildings),
                fieldsOf(defences), fieldsOf(refills), fieldsOf(stores), fieldsOf(strategies), fieldsOf(shop),
                fieldsOf(box), fieldsOf(points), fieldsOf(settlement));
};
