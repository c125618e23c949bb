/*
 * Gives each lord a legion war for the current week and hands his requests on to it. A request
 * goes from a Rule through needWar or warOf to ownWarOf, which makes the office and resumes a
 * saved war, and then to a method of War. Through Office the war asks for legions and heroes and
 * sends its messages, costs, rewards and mails back to the lord. The shared state is the role's
 * OwnWar, whose week decides whether its war still counts.
 */
#include "Hero/HeroTables.h"
#include "war/War.h"

#include <algorithm>

#include "Commands.h"
#include "Report/Report.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "social/Mail.h"
#include "war/KeptWar.h"
#include "war/LegionWar.h"
#include "war/WarClock.h"

// Each lord has a legion war of his own each week, which begins when he enters it.

namespace {

constexpr size_t kLegions = 4, kMostMembers = 8;

class Office : public WarOffice {
public:
    // The role is held by reference, so it must outlive the office. The fight time is held as a
    // function and asked anew at each call, so it follows the calendar.
    Office(Role& role, int64_t (*fightTime)(), ReportType type) : m_role(role), m_fightTime(fightTime), m_type(type) {}

    int64_t now() const override { return ::now(); }
    int64_t fightTime() const override { return m_fightTime(); }
    void send(const google::protobuf::Message& message) override {
        // Without a player there is nobody to tell, and the message is dropped; the war goes on
        // all the same.
        if (m_role.player) m_role.player->send(message);
    }
    int64_t playerId() const override { return m_role.id; }

    // His own legion and three others, with as many men as it takes for the tasks of a war.
    std::vector<WarLegion> legions() const override {
        const int64_t own = m_role.id;
        // A lord without a legion fights for the first one there is, so at least one legion must
        // exist.
        const LegionState* home = legionOf(own) ? legionOf(own) : &allLegions().begin()->second;
        std::vector<const LegionState*> taking{home};
        for (const auto& [id, legion] : allLegions()) {
            if (&legion != home && taking.size() < kLegions) taking.push_back(&legion);
        }
        std::vector<WarLegion> sides;
        size_t volunteer = 0;  // nobody fights for two
        for (const LegionState* legion : taking) {
            WarLegion& side = sides.emplace_back(WarLegion{legion->id, legion->name, {}});
            for (const auto& [id, member] : legion->members) {
                // The lord himself is left out here and put in front at the end, so that the cut
                // below can't drop him.
                if (id != own) side.members.push_back({member.lord, member.post});
            }
            // Lower post values come first, and equal posts keep their order, so the cut below
            // takes the highest values. His own side gets room for 7, since he is its eighth: with
            // 3 comrades it takes up to 4 volunteers. Another legion with 10 members is cut to 8.
            std::ranges::stable_sort(side.members, {}, &WarMember::post);
            // A war has no room for all; a small legion finds volunteers.
            const size_t room = kMostMembers - (legion == home);
            if (side.members.size() > room) side.members.resize(room);
            // The counter runs on from legion to legion, also past loners who have joined a legion
            // meanwhile. When the loners run out, a side stays smaller.
            for (; side.members.size() < room && volunteer < kLoners; ++volunteer) {
                const Lord& lord = *findLoner(volunteer);
                if (!legionOf(lord.id)) side.members.push_back({lord});
            }
        }
        // Asked again because home may be a legion he hasn't joined; then he has no post in it and
        // counts as a plain member. His player must be there, since his lord is read from it.
        const LegionState* joined = legionOf(own);
        sides[0].members.insert(sides[0].members.begin(),
                                {lordOf(*m_role.player), joined ? joined->members.at(own).post : LegionPost::kMember});
        return sides;
    }

    std::optional<WarHero> hero(int64_t uid) const override { return self().hero(uid); }
    void addCompany(FightSide& side) const override { self().addCompany(side); }
    int pay(int itemId, int64_t count) override { return self().pay(itemId, count); }
    void give(const ItemCounts& items) override { self().give(items); }
    void mail(const std::string& title, const std::string& text, const ItemCounts& rewards) override {
        self().mail(title, text, rewards);
    }
    void addPrestige(int64_t prestige) override { self().addPrestige(prestige); }
    void count(Deed deed, int64_t key, int64_t amount) override { self().count(deed, key, amount); }
    void countForComrade(Deed deed, int64_t amount) override {
        if (m_role.player) ::countForComrade(*m_role.player, deed, amount);
    }
    msg::MSGReport fight(const FightSide& attacker, const FightSide& defender, int cityId) override {
        return ::fight(attacker, defender, {.cityId = cityId, .type = static_cast<int>(m_type)});
    }

private:
    // Made for each call from the id alone, so nothing of the player is kept between calls.
    WarPlayer self() const { return {m_role.id}; }

    Role& m_role;
    int64_t (*const m_fightTime)();
    const ReportType m_type;
};

}  // namespace

std::shared_ptr<WarOffice> makeWarOffice(Role& role, int64_t (*fightTime)(), ReportType type) {
    return std::make_shared<Office>(role, fightTime, type);
}

namespace {

// The office isn't saved with the rest, so after a new start ownWarOf has to make it before the
// war can be resumed.
struct OwnWar {
    int64_t week = 0;  // its Monday
    int64_t paid = 0;  // diamonds
    KeptWar<War> war;
    std::shared_ptr<WarOffice> office;
    KEPT("OwnWar", week, paid, war);
};

// Every way to the war leads through here, so a saved war is resumed by whatever asks first. When
// nothing waits, resume does nothing and returns true.
OwnWar& ownWarOf(Peer& peer) {
    OwnWar& own = peer.role().state<OwnWar>();
    if (!own.office) own.office = makeWarOffice(peer.role(), legionWarFightTime, ReportType::kLegion);
    if (!own.war.resume(*own.office)) {
        own.office->mail("军团战返还", "服务器更新后军团战重新开始，战中花费的元宝如数奉还。",
                         {{Item::diamond, own.paid}});
        // Drops what was saved, so that the diamonds are paid back once and not at the next call
        // again. The lord can then begin a new war in the same week.
        own.war.end();
    }
    return own;
}
int64_t thisMonday() { return WarCalendar::getMondayZeroTime(now()); }

}  // namespace

// Begins a war when there is none for this week, so whoever only wants to look uses findWar. A new
// war starts with nothing paid; otherwise a later refund would include the diamonds of an earlier
// one.
War& warOf(Peer& peer) {
    OwnWar& own = ownWarOf(peer);
    if (!findWar(peer)) {
        own.week = thisMonday();
        own.paid = 0;
        own.war.begin(std::make_shared<War>(*own.office));
    }
    return *own.war.get();
}
// Null also while last week's war is still held: its week is the Monday before, which no longer
// equals this one.
const War* findWar(Peer& peer) {
    const OwnWar& own = ownWarOf(peer);
    return own.week == thisMonday() ? own.war.get() : nullptr;
}
std::vector<WarLegion> warLegionsOf(Peer& peer) { return ownWarOf(peer).office->legions(); }

namespace {

using namespace msg;

// Only who has entered it takes part.
War& needWar(Peer& peer) {
    // This has to come first, since warOf would begin a war for somebody who never entered.
    if (!findWar(peer)) refuse(kNotInWar);
    return warOf(peer);
}
// What can be looked at, also once his legion is out.
struct View : Rule {
    template <class Request, class Reply>
    View(void (War::*ask)(const Request&, Reply&))
        : Rule([ask](Peer& peer, const Request& request, Reply& reply) { (needWar(peer).*ask)(request, reply); }) {}
};
// What he does in the war: refused once his legion is out, and followed by the changes it made.
// The diamonds it cost are added up for the refund in ownWarOf.
struct Act : Rule {
    template <class Request, class Reply>
    Act(void (War::*ask)(const Request&, Reply&))
        : Rule([ask](Peer& peer, const Request& request, Reply& reply) {
              War& war = needWar(peer);
              if (war.isOut()) refuse(kOutOfWar);
              const int64_t diamonds = countOf(peer, Item::diamond);
              (war.*ask)(request, reply);
              war.tellChanges();
              // The cost is the difference in what he holds: 500 before and 380 after add 120. If
              // a reward raises 500 to 550, the maximum makes it 0, so gains don't lessen the
              // refund.
              ownWarOf(peer).paid += std::max<int64_t>(0, diamonds - countOf(peer, Item::diamond));
          }) {}
};
const View views[]{&War::watchSiege, &War::listBattles, &War::watchFight, &War::showShop, &War::showBox};
const Act acts[]{&War::form,        &War::cancelRefill,   &War::speedUpRefill,    &War::dismiss,
                 &War::march,       &War::speedUpMarch,   &War::trainGuard,       &War::hireGuard,
                 &War::trainGuards, &War::convertCity,    &War::clearCity,        &War::upgradeCity,
                 &War::helpUpgrade, &War::usePlan,        &War::endPlanPause,     &War::buyForSelf,
                 &War::buyForAll,   &War::takeShopReward, &War::takePointsReward, &War::takeLegionReward};
// It has a request but no reply, so it doesn't fit the table of acts, whose methods take both.
const Rule refill([](Peer& peer, const msgc13005& request) { needWar(peer).refill(request); });
const Rule enter([](Peer& peer, const msgc13000& request, msgs13000& reply) {
    if (!fightsInLegionWar(peer)) refuse(kNotInWar);
    // The war must exist before the maps are brought up to now. It is looked up again afterwards
    // instead of keeping this reference, because a war can be ended or replaced in between.
    warOf(peer);
    liveOnMaps(peer);  // until now
    warOf(peer).enter(request, reply);
});

// The war lives its seconds first and is dropped after that, so that last week's war still gets
// those it missed. One begun at second 1000 counts as lived to 999, so its first second is 1000.
const LivingMap map([](Peer& peer) {
    OwnWar& own = ownWarOf(peer);
    own.war.live();
    if (own.week != thisMonday()) own.war.end();
});

// --- for developers and roads. What is begun before the map is entered is there from the start.

const Command fightNow("war_fight", [](Peer& peer) { warOf(peer).beginFight(); });
// A first formation of the lord's best six, full of soldiers, in a city.
const Command muster("war_muster", [](Peer& peer, int cityId) {
    // Begins the war if need be, since the request below goes through the rules as if the client
    // had sent it. The formation has index 1, which is the one then put into the city.
    warOf(peer);
    const std::vector<int64_t> best = bestHeroes(peer);
    msgc13004 request;
    request.set_index(1);
    request.set_name("先锋");
    request.mutable_card_list()->Add(best.begin(), best.end());
    Rules::handle(peer, 13004, request.SerializeAsString());
    warOf(peer).muster(1, cityId);
});
const Command city("war_city",
                   [](Peer& peer, int cityId) { warOf(peer).giveCity(cityId, warOf(peer).playersLegion()); });
const Command enemy("war_enemy", [](Peer& peer, int cityId) { warOf(peer).attack(cityId); });
const Command points("war_points", [](Peer& peer, int count) { warOf(peer).addPoints(count); });
const Command out("war_out", [](Peer& peer) { warOf(peer).putOut(warOf(peer).playersLegion()); });

}  // namespace
