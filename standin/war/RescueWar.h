#pragma once

#include "RescueWar/RescueRankType.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/RescueMap.pb.h"
#include "war/WarField.h"

struct RescueEmperorBoxRewardConfig;

// A rescue war as one player meets it: four legions, each with a main city at the edge of the land, and fifteen cities
// between them. Squads are full of soldiers once they take their post in the main city; who is beaten is back after a
// minute. Until the fighting begins all cities are at peace.
class RescueWar : public WarField {
public:
    explicit RescueWar(WarOffice& office);
    RescueWar(WarOffice& office, Saved) : WarField(office) {}
    bool isOnTodaysMap() const;  // tables may have changed since it was saved
    // Who has come how far, for the wars' hub. Servers are left out.
    void addStandings(msg::msgs13516& out) const;

    void enter(const msg::msgc14000&, msg::msgs14000& reply);
    void form(const msg::msgc14004& request, msg::msgs14004& reply);
    void garrison(const msg::msgc14005& request);  // answers by itself: what has changed is told after it
    void march(const msg::msgc14009& request, msg::msgs14009& reply);
    void listFights(const msg::msgc14022& request, msg::msgs14022& reply);
    void investigate(const msg::msgc14026& request, msg::msgs14026& reply);
    void takeBox(const msg::msgc14027& request, msg::msgs14027& reply);
    void showKills(const msg::msgc14029&, msg::msgs14029& reply);
    void watchFight(const msg::msgc14030& request, msg::msgs14030& reply);

    void tellChanges() override;
    void tick();

    // --- for developers and roads
    void addKills(int64_t soldiers);

private:
    struct Deeds {
        int64_t soldiers = 0, squads = 0, streak = 0;  // the longest one
        int64_t of(RescueRankType type) const;
        FIELDS(soldiers, squads, streak);
    };
    struct Place {
        msg::legionrole role;
        int64_t value = 0;
    };
    std::vector<Place> ranking(RescueRankType type) const;  // the first comes first
    void addRanking(RescueRankType type, msg::legionrankinfo& out) const;
    void tellRankings();
    void tellKills();
    void tellExit(const msg::legionquitgroup& legion) override;

    void endPeace();
    void endRevivals();
    void sendHome(Troop& troop) override;
    void credit(const Troop& troop, int64_t killed, bool hasWon);
    void onSiege(const City& city) override { m_cityFights.erase(city.city_id()); }
    void onDuel(Troop& attacker, Troop& guard, const City& city, const Duel& duel) override;
    int64_t attackInterval() const override { return 12; }
    // So that whoever has lived long doesn't roll over all others with a single squad.
    int64_t mostMenOfHero() const override { return 800; }
    bool mayMarch(const City& from, const City& to) const override;
    const std::string& cityName(int64_t id) const override;
    int64_t worthOf(const msg::legiongroup& legion) const override;
    void fightUnseen();
    void settle();
    bool isReached(const RescueEmperorBoxRewardConfig& box) const;
    bool isTaken(const RescueEmperorBoxRewardConfig& box) const;

    int64_t m_decisiveTime = 0, m_endTime = 0, m_unseenUntil = 0;
    bool m_isPeace = true;
    std::map<int64_t, Deeds> m_deeds;  // by role
    std::map<int64_t, std::vector<msg::msgfightinfo>> m_cityFights;

public:
    MORE_FIELDS(WarField, m_decisiveTime, m_endTime, m_unseenUntil, m_isPeace, m_deeds);
};
