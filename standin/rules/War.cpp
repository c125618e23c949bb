/*
 * Ties a War to the server for each role. Office is the side that a War sees: it gives time,
 * legions and heroes, and takes payments, gifts and messages. The role's state holds the office
 * and this week's war; ownWarOf drops a war of another week, and warOf begins one when it is
 * needed. Client requests, the clock and the developer commands all reach the war through these
 * two.
 */
#include "war/War.h"
#include "Hero/HeroTables.h"

#include <algorithm>

#include "Commands.h"
#include "Heroes.h"
#include "Items.h"
#include "LegionWar.h"
#include "Legions.h"
#include "Missions.h"
#include "Report/Report.h"
#include "Tables.h"

// Each lord has a legion war of his own each week, which begins when he enters it.

namespace {

// Sides are filled up to this number with volunteers. A legion with more lords of its own keeps
// them all.
constexpr int kMostMembers = 8;
constexpr int kLegionFunds = 126, kFundsLack = 12205;

// Holds the role by reference, so it must not outlive it. Sending, giving and counting do nothing
// while the role has no player, but legions, hero and pay need one.
class Office : public WarOffice {
public:
    explicit Office(Role& role) : m_role(role) {}

    // The :: is needed, or the method would call itself without end.
    int64_t now() const override { return ::now(); }
    int64_t fightTime() const override { return legionWarFightTime(); }
    void send(const google::protobuf::Message& message) override {
        if (m_role.player) m_role.player->send(message);
    }
    int64_t playerId() const override { return m_role.id; }

    // His own legion and the three strongest others, with as many men as it takes for the tasks of a war.
    std::vector<WarLegion> legions() const override {
        Lord own = lordOf(*m_role.player);
        // A lord whose legion isn't found fights for the first legion of the list.
        const Legion* home = findLegion(own.legion) ? findLegion(own.legion) : &::legions().front();
        std::vector<WarLegion> sides{{home->id, home->name, {{own, 1}}}};
        for (const Legion& legion : ::legions()) {
            if (legion.id != home->id && sides.size() < 4) sides.push_back({legion.id, legion.name, {}});
        }
        std::vector<const Lord*> others;  // volunteers of legions that don't take part
        for (const Lord& lord : lords()) {
            // The lord himself is already in his side and is skipped. The first lord found for an
            // empty side gets 1, later ones 5.
            const auto side = std::ranges::find(sides, lord.legion, &WarLegion::id);
            if (side == sides.end())
                others.push_back(&lord);
            else if (lord.id != own.id)
                side->members.push_back({lord, side->members.empty() ? 1 : 5});
        }
        for (WarLegion& side : sides) {
            // Sides are filled in turn, so when volunteers run short the later ones go without.
            // With members 3, 8 and 6 and six volunteers, the first takes five and the third one.
            while (side.members.size() < kMostMembers && !others.empty()) {
                side.members.push_back({*others.back(), 5});
                others.pop_back();
            }
        }
        return sides;
    }

    std::optional<WarHero> hero(int64_t uid) const override {
        const msg::msghero* hero = findHero(*m_role.player, uid);
        if (!hero) return std::nullopt;
        const HeroConfig* row = HeroConfig::find(hero->type_id());
        // A value grows evenly with level: base 20 and growth 2 at level 10 give 40, which as
        // power becomes 2000 on the card.
        const auto stat = [&](double HeroConfig::*base, double HeroConfig::*growth) {
            return row->*base + row->*growth * static_cast<double>(hero->level());
        };
        WarHero found;
        found.card.set_id(uid);
        found.card.set_card_type(hero->type_id());
        found.card.set_star(hero->starlv());
        found.card.set_level(hero->level());
        found.card.set_fight_power(static_cast<int64_t>(stat(&HeroConfig::power, &HeroConfig::power_growth) * 50));
        found.card.set_max_hp(static_cast<int64_t>(stat(&HeroConfig::chief, &HeroConfig::chief_growth) * 10));
        // A phase of 0 counts as 1, so force type 3 looks up arm 3001. Without such a row the
        // soldier price keeps its default.
        const int phase = std::max(1, static_cast<int>(hero->force_type_level()));
        const ArmConfig* arm = ArmConfig::find(static_cast<int>(hero->force_type()) * 1000 + phase);
        if (arm) found.soldierPrice = std::max(1, arm->arms_cost);
        return found;
    }

    int pay(int itemId, int64_t count) override {
        LegionState* legion = legionOf(*m_role.player);
        // Legion funds come out of the legion's common purse; all else, and everything for a lord
        // without a legion, is spent by the player. Lacking funds take nothing.
        if (itemId != kLegionFunds || !legion) return spend(*m_role.player, {{itemId, count}});
        if (legion->funds < count) return kFundsLack;
        legion->funds -= count;
        return 0;
    }
    void give(const ItemCounts& items) override {
        if (m_role.player && !items.empty()) giveItems(*m_role.player, items);
    }
    void count(Deed deed, int64_t key, int64_t amount) override {
        if (m_role.player) countMission(*m_role.player, deed, key, amount);
    }
    msg::MSGReport fight(const FightSide& attacker, const FightSide& defender, int cityId) override {
        return ::fight(attacker, defender, {.cityId = cityId, .type = static_cast<int>(ReportType::kLegion)});
    }

private:
    Role& m_role;
};

// The office stays from week to week, the war doesn't. It is declared after the office and so is
// released first.
struct OwnWar {
    int64_t week = 0;  // its Monday
    std::shared_ptr<Office> office;
    std::shared_ptr<War> war;
};

OwnWar& ownWarOf(Peer& peer) {
    OwnWar& own = peer.role().state<OwnWar>();
    if (!own.office) own.office = std::make_shared<Office>(peer.role());
    // Only drops the old war and starts none, so looking for a war doesn't begin one. A reference
    // from warOf must not be kept, as the war may be gone after Monday.
    if (const int64_t week = WarCalendar::getMondayZeroTime(now()); own.week != week) {
        own.week = week;
        own.war = nullptr;
    }
    return own;
}

}  // namespace

War& warOf(Peer& peer) {
    OwnWar& own = ownWarOf(peer);
    if (!own.war) own.war = std::make_shared<War>(*own.office);
    return *own.war;
}
// Null when no war was begun this week.
const War* findWar(Peer& peer) { return ownWarOf(peer).war.get(); }
std::vector<WarLegion> warLegionsOf(Peer& peer) { return ownWarOf(peer).office->legions(); }

namespace {

using namespace msg;

// Makes a rule from a War method, taking the message types from its signature. Changes are told
// after the method has run, so they include what it did.
struct WarRule : Rule {
    template <class Request, class Reply>
    WarRule(void (War::*ask)(const Request&, Reply&))
        : Rule([ask](Peer& peer, const Request& request, Reply& reply) {
              War& war = warOf(peer);
              (war.*ask)(request, reply);
              war.tellChanges();
          }) {}
};
// Each pointer turns into a WarRule by itself, which needs the constructor to stay without
// explicit.
const WarRule rules[]{
    &War::form,         &War::cancelRefill,   &War::speedUpRefill, &War::dismiss,          &War::march,
    &War::speedUpMarch, &War::trainGuard,     &War::hireGuard,     &War::trainGuards,      &War::convertCity,
    &War::clearCity,    &War::upgradeCity,    &War::helpUpgrade,   &War::watchSiege,       &War::listBattles,
    &War::watchFight,   &War::usePlan,        &War::endPlanPause,  &War::showShop,         &War::buyForSelf,
    &War::buyForAll,    &War::takeShopReward, &War::showBox,       &War::takePointsReward, &War::takeLegionReward};
const Rule refill([](Peer& peer, const msgc13005& request) { warOf(peer).refill(request); });
const Rule enter([](Peer& peer, const msgc13000& request, msgs13000& reply) {
    // Asked before warOf, which would begin a war.
    if (!fightsInLegionWar(peer)) refuse(kNotInWar);
    warOf(peer).enter(request, reply);
});

const RoleRule clock(nullptr, [](Peer& peer) {
    const OwnWar& own = ownWarOf(peer);
    // Last week's war is already dropped here and gets no more ticks.
    if (own.war) own.war->tick();
});

// --- for developers and roads. What is begun before the map is entered is there from the start.

const Command fightNow("war_fight", [](Peer& peer) { warOf(peer).beginFight(); });
// A first formation of the lord's best six, full of soldiers, in a city.
const Command muster("war_muster", [](Peer& peer, int cityId) {
    std::vector<const msghero*> best;
    for (const msghero& hero : heroesOf(peer)) best.push_back(&hero);
    // Best means the highest level. Fewer than six heroes are all taken.
    std::ranges::sort(best, std::greater(), [](const msghero* hero) { return hero->level(); });
    msgc13004 request;
    request.set_index(1);
    request.set_name("先锋");
    for (size_t i = 0; i < std::min<size_t>(best.size(), 6); ++i) request.add_card_list(best[i]->id());
    // The formation is made by the same rule that serves clients, and must be there before the war
    // musters it.
    Rules::handle(peer, 13004, request.SerializeAsString());
    warOf(peer).muster(cityId);
});
const Command city("war_city",
                   [](Peer& peer, int cityId) { warOf(peer).giveCity(cityId, warOf(peer).playersLegion()); });
const Command enemy("war_enemy", [](Peer& peer, int cityId) { warOf(peer).attack(cityId); });
const Command points("war_points", [](Peer& peer, int count) { warOf(peer).addPoints(count); });
const Command out("war_out", [](Peer& peer) { warOf(peer).putOut(warOf(peer).playersLegion()); });

}  // namespace
