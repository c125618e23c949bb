#pragma once

#include "proto/KingWarSignUp.pb.h"
#include "proto/RescueMap.pb.h"
#include "shared/war/RescueRankType.h"
#include "war/WarMap.h"

struct RescueEmperorBoxRewardConfig;

// A rescue war (勤王战): four legions with a main city each, and fifteen other cities. A formation gets all its
// soldiers when it is stationed in the main city. A defeated formation is available again after a minute. All cities
// are protected until the fighting begins.
class RescueWar : public WarMap {
public:
    static std::string savedName() { return "RescueWars"; }
    RescueWar() = default;
    RescueWar(int64_t fightTime, const std::vector<WarLegion>& legions);
    bool isValid() const;  // false for a saved war that no longer fits the tables
    // Adds the state of this legion, and the rankings of legions and lords without their servers.
    void addStandings(msg::msgs13516& out, int64_t legionId) const;

    void enter(WarFighter& self, const msg::msgc14000&, msg::msgs14000& reply);
    void form(WarFighter& self, const msg::msgc14004& request, msg::msgs14004& reply);
    // Sends its reply itself, before the changes.
    void garrison(WarFighter& self, const msg::msgc14005& request);
    void march(WarFighter& self, const msg::msgc14009& request, msg::msgs14009& reply);
    void listFights(WarFighter&, const msg::msgc14022& request, msg::msgs14022& reply);
    void investigate(WarFighter&, const msg::msgc14026& request, msg::msgs14026& reply);
    void takeBox(WarFighter& self, const msg::msgc14027& request, msg::msgs14027& reply);
    void showKills(WarFighter& self, const msg::msgc14029&, msg::msgs14029& reply);
    void watchFight(WarFighter&, const msg::msgc14030& request, msg::msgs14030& reply);

    void sendChanges() override;
    void sendRole(const msg::legionrole& role) override;
    const std::string& cityName(int64_t id) const override;
    void tick();

    // --- for developers and roads
    void addKills(const WarFighter& self, int64_t soldiers);

private:
    struct LordResult {
        int64_t soldiers = 0, squads = 0, streak = 0;  // killed soldiers, defeated troops, longest winning streak
        int64_t of(RescueRankType type) const;
        FIELDS(soldiers, squads, streak);
    };
    struct Place {
        msg::legionrole role;
        int64_t value = 0;
    };
    std::vector<Place> ranking(RescueRankType type) const;  // the best lord comes first
    void addRanking(RescueRankType type, msg::legionrankinfo& out) const;
    void sendRankings();
    void sendKills(const WarFighter& self) const;
    void sendExit(const msg::legionquitgroup& legion) override;

    void equip(WarFighter& self) override;
    void endPeace();
    void endRevivals();
    void sendHome(Troop& troop) override;
    ReportType reportType() const override { return ReportType::kRescue; }
    int64_t countFit(const std::vector<int64_t>& troops) const;  // how many of these troops have soldiers
    void credit(const Troop& troop, int64_t killed, bool hasWon);
    void onSiege(const City& city) override { m_cityFights.erase(city.city_id()); }
    void onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) override;
    int64_t marchInterval() const override { return 12; }
    int64_t attackInterval() const override { return 12; }
    // Limits the soldiers of each hero in a player's formation.
    int64_t maxSoldiersOfHero() const override { return 800; }
    bool mayMarch(const City& from, const City& to) override;
    int64_t worthOf(const msg::legiongroup& legion) const override;
    void fightUnseen();
    void settle(const WarFighter& self);
    bool isReached(const WarFighter& self, const RescueEmperorBoxRewardConfig& box) const;
    static bool isTaken(const WarFighter& self, const RescueEmperorBoxRewardConfig& box);

    int64_t m_decisiveTime = 0, m_endTime = 0, m_unseenUntil = 0;
    bool m_isPeace = true;
    std::map<int64_t, LordResult> m_deeds;  // by lord
    std::map<int64_t, std::vector<msg::msgfightinfo>> m_cityFights;

public:
    MORE_FIELDS(WarMap, m_decisiveTime, m_endTime, m_unseenUntil, m_isPeace, m_deeds);
};
