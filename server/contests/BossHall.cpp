/*
 * Keeps two kinds of boss in the saved state of the world and lets players fight them through
 * message handlers, the Rule objects. Time moves on in the two clocks: nextTime() tells when a
 * boss needs attention, and letTimePass() then brings a new one, sends a visitor or ends an
 * ownership. Handlers reach a boss through bossOf() and a player's tries through lordIn(), which
 * first credits tries that have become due. Both fights make their refusals before they charge the
 * player or change the boss. bossesFor() also records the owners shown to the player, and
 * fightForOneself relies on that record.
 */
#include <algorithm>

#include "Careers.h"
#include "Commands.h"
#include "Metadatas/ArgConfig.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "proto/wroldboss.pb.h"
#include "shared/battle/BattleUtil.h"
#include "shared/contests/BossTables.h"
#include "social/Mail.h"
#include "territory/Buildings.h"

// The bosses (首领). The lords of the server fight together against the national bosses (全民首领); computer-controlled
// lords do so from time to time. An exclusive boss (专属首领) appears at fixed hours. A lord who fights him without
// defeating him owns him for a while. The next challenger has to beat the owner.

namespace {

using Cards = google::protobuf::RepeatedField<int64_t>;
enum : int {
    kDead = 12401,
    kTwice = 12402,
    kAway = 12403,
    kOwnsOne = 12404,
    kNotSix = 12405
};

msg::msgs12408 bossesFor(Peer& peer);
// Refuses a challenge that isn't possible any more because of other lords. First sends the current bosses, so that the
// page doesn't offer it again.
[[noreturn]] void refuseOutdated(Peer& peer, int code) {
    // Sending has to come first, because refuse() doesn't return. It also notes the present owners
    // as seen, so a second challenge to the same new owner is accepted.
    peer.send(bossesFor(peer));
    refuse(code);
}

void check(Peer& peer, const Cards& cards) {
    checkLineUp(peer, {cards.begin(), cards.end()});
    if (std::ranges::count(cards, 0) > 0 || cards.size() != kLineUpSize) refuse(kNotSix);
}

// ---------------------------------------------------------------- national bosses

struct NationBoss {
    int taken = 0;  // challenges since the boss appeared
    // fellAt is 0 while the boss is alive. nextVisit is 0 only before the first appearance, by
    // which bossOf() recognises a new entry.
    int64_t cameAt = 0, fellAt = 0, nextVisit = 0;
    std::map<int64_t, int> tries;  // number of tries; key: id of the lord
    std::map<int64_t, int64_t> damage;
    FIELDS(taken, cameAt, fellAt, nextVisit, tries, damage);
};
struct NationBosses {
    std::map<int, NationBoss> bosses;
    SAVED_AS("NationBosses", bosses);
};

// Records one challenge by a player or a computer-controlled lord. The boss falls by the number of
// challenges, not by damage: with a challenge_time of 200, the 200th call sets fellAt, however
// little damage was done. The damage is added first, so that the last challenge still counts for
// the first place. On a tie, the lowest id wins.
void take(const WholeNationBossConfig& row, NationBoss& boss, int64_t roleId, int64_t damage) {
    ++boss.tries[roleId];
    boss.damage[roleId] += damage;
    if (++boss.taken < row.challenge_time) return;
    boss.fellAt = now();
    const auto first = std::ranges::max_element(boss.damage, {}, [](const auto& entry) { return entry.second; });
    sendMail(first->first, "全民首领伤害第一", "您对首领造成的伤害位列第一，特此奖赏。", poolOf(row.first_drop));
}

// A computer-controlled lord fights the boss. During the first day, these lords leave as many challenges as one player
// can make.
void visit(const WholeNationBossConfig& row, NationBoss& boss) {
    // With a challenge_time of 200 and, say, 2 tries per life, visits stop at 198 challenges.
    // After the first day they go on, so the boss can fall without any player.
    if (boss.taken >= row.challenge_time - BossHall::kTriesPerLife && now() < boss.cameAt + kDaySeconds) return;
    std::vector<const Lord*> strong;
    for (const Lord& lord : lords()) {
        if (lord.level >= row.level) strong.push_back(&lord);
    }
    if (strong.empty()) return;
    // The lords take turns: the next one comes after kTriesPerLife challenges. Who begins depends on the time at which
    // the boss appeared.
    const auto turn = static_cast<size_t>(boss.cameAt / row.resurrection_time + boss.taken / BossHall::kTriesPerLife);
    // With 2 tries per life, the quotient is the same for 0 and 1 challenges and rises by one at
    // 2. Challenges by players count in taken too, so they also move the turn on.
    const Lord& lord = *strong[turn % strong.size()];
    // If few lords are strong enough, the turn comes round to the same one again. The limit per
    // life holds for him as it does for players.
    if (boss.tries[lord.id] >= BossHall::kTriesPerLife) return;
    // The factor lies between 0.8 and 1.3. For boss 4 after 5 challenges it is (8 + 1 + 1) / 10, a
    // plain strike.
    take(row, boss, lord.id, strikeOf(lord) * (8 + row.id % 3 + boss.taken % 4) / 10);
}

// In seconds: boss 3 is visited every 1800 seconds, which is half an hour.
int64_t visitEvery(const WholeNationBossConfig& row) { return 900 + 300 * row.id; }
// Starts a new life. The assignment wipes tries, damage and fellAt, so the limit per lord begins
// afresh. A nextVisit other than 0 keeps bossOf() from starting yet another life.
void come(const WholeNationBossConfig& row, NationBoss& boss) {
    constexpr int kFirstVisits = 3;
    boss = {.cameAt = now(), .nextVisit = now() + visitEvery(row)};
    for (int i = 0; i < kFirstVisits; ++i) visit(row, boss);
}

NationBoss& bossOf(const WholeNationBossConfig& row) {
    NationBoss& boss = World::instance().states.get<NationBosses>().bosses[row.id];
    if (boss.nextVisit == 0) come(row, boss);
    return boss;
}

int64_t nextTime(const WholeNationBossConfig& row) {
    const NationBoss& boss = bossOf(row);
    return boss.fellAt > 0 ? boss.fellAt + row.resurrection_time : boss.nextVisit;
}
void letTimePass(const WholeNationBossConfig& row) {
    NationBoss& boss = bossOf(row);
    if (boss.fellAt > 0) return come(row, boss);
    // Adding to the old time instead of now() keeps the rhythm. After a long pause, nextTime()
    // still lies in the past, so missed visits are made up one per call.
    boss.nextVisit += visitEvery(row);
    visit(row, boss);
}

// ---------------------------------------------------------------- tries, boxes and crusade orders (讨伐令)

struct BossLord {
    int tries = BossHall::kMaxTries;
    // The time from which the wait for the next try is counted.
    int64_t refreshedAt = 0;
    // Challenges to national bosses so far. They earn the boxes; the ids of those already opened
    // are in boxes.
    int all = 0;
    std::vector<int> boxes;
    std::map<int, int64_t> seen;  // the owners of the exclusive bosses when the player last saw them
    SAVED_AS("BossLord", tries, refreshedAt, all, boxes, seen);
};
struct BossDay {
    int triesBought = 0, ordersBought = 0;
    SAVED_AS("BossDay", triesBought, ordersBought);
};

// Handlers must come through here instead of reading the state directly, or they would miss tries
// that are due. With an interval of 3600 and 8000 seconds gone by, a lord who lacks three tries
// gets two, and the remaining 800 seconds count towards the third.
BossLord& lordIn(Peer& peer) {
    BossLord& lord = peer.role().state<BossLord>();
    const int64_t interval = BossHall::tryInterval();
    while (lord.tries < BossHall::kMaxTries && lord.refreshedAt + interval <= now()) {
        ++lord.tries;
        lord.refreshedAt += interval;
    }
    // While the tries are full, the wait starts anew at each call. So a full stock saves up no
    // time, and the next try is counted from the moment at which one is used.
    if (lord.tries >= BossHall::kMaxTries) lord.refreshedAt = now();
    return lord;
}

const Rule self([](Peer& peer, const msg::msgc12407&, msg::msgs12407& reply) {
    const BossLord& lord = lordIn(peer);
    const BossDay& day = peer.role().today<BossDay>();
    reply.set_challenge_times(lord.tries);
    reply.set_buy_times(day.triesBought);
    reply.set_refresh_time(lord.refreshedAt);
    reply.set_all_times(lord.all);
    reply.mutable_reward_list()->Add(lord.boxes.begin(), lord.boxes.end());
    reply.set_ex_boss_buy_times(day.ordersBought);
});

const Rule buyTry([](Peer& peer, const msg::msgc12409&, msg::msgs12409& reply) {
    constexpr int kADay = 10;
    BossLord& lord = lordIn(peer);
    BossDay& day = peer.role().today<BossDay>();
    // A try can be bought only when none is left. The purchase doesn't touch refreshedAt, so the
    // wait for the next free try goes on as before.
    if (lord.tries > 0 || day.triesBought >= kADay) refuse(kUsedUpToday);
    const auto price = static_cast<int64_t>(ArgConfig::getNumber("whole_nation_boss_times_cost"));
    refuseIf(spend(peer, {{Item::diamond, price}}));
    reply.set_buy_times(++day.triesBought);
    reply.set_challenge_times(++lord.tries);
});

const Rule buyOrders([](Peer& peer, const msg::msgc12413& request, msg::msgs12413& reply) {
    constexpr int kMax = 999;
    // The client names the item, so it must be the one on sale. The bounds keep zero and negative
    // amounts away from the price and the gift.
    if (request.id() != ArgConfig::getNumber("exclusive_boss_item_id") || request.num() < 1 || request.num() > kMax)
        refuse(kFeatureClosed);
    int& bought = peer.role().today<BossDay>().ordersBought;
    // The price depends on the orders already bought today, so bought may rise only after the
    // payment.
    refuseIf(spend(peer, {{Item::diamond, BossHall::orderPrice(bought, request.num())}}));
    giveItems(peer, {{request.id(), request.num()}});
    bought += request.num();
    reply.set_ex_boss_buy_times(bought);
});

const Rule openBox([](Peer& peer, const msg::msgc12414& request, msg::msgs12414& reply) {
    const auto row = WholeNationBossBoxConfig::find(request.id());
    BossLord& lord = lordIn(peer);
    // The challenges are compared, not used up: a lord with 30 of them can open each box whose
    // times is 30 or less, once each.
    if (!row || lord.all < row->times) refuse(kNotEarned);
    if (std::ranges::count(lord.boxes, row->id) > 0) refuse(kPackTaken);
    lord.boxes.push_back(row->id);
    giveItems(peer, row->reward);
    reply.mutable_reward_list()->Add(lord.boxes.begin(), lord.boxes.end());
});

// ---------------------------------------------------------------- a fight against a national boss

const Rule fightForNation([](Peer& peer, const msg::msgc12410& request, msg::msgs12410& reply) {
    constexpr int kFoes = 7000, kRounds = 6;
    const auto row = WholeNationBossConfig::find(request.id());
    if (!row || attrOf(peer, PlayerAttr::level) < row->level) refuse(kFeatureClosed);
    check(peer, request.card_list());
    NationBoss& boss = bossOf(*row);
    BossLord& lord = lordIn(peer);
    if (boss.fellAt > 0) refuseOutdated(peer, kDead);
    // This limit belongs to one life of the boss and ends with it, while lord.tries is the
    // player's own stock for all national bosses. Both must leave room.
    if (boss.tries[peer.role().id] >= BossHall::kTriesPerLife) refuse(kTwice);
    if (lord.tries == 0) refuse(kNoTries);

    const msg::MSGReport report =
        fight(sideOf(peer, request.card_list()), foe(peer, kFoes + row->id), {.rounds = kRounds});
    // A fixed reward takes precedence. Without one, the items are drawn from challenge_drop, or
    // from drop_id if challenge_drop isn't positive.
    const ItemCounts rewards = !row->challenge_reward.empty()
                                   ? ItemCounts(row->challenge_reward)
                                   : drawFromPool(row->challenge_drop > 0 ? row->challenge_drop : row->drop_id);
    // If the stock was full, lordIn() has just set refreshedAt to the present, so the wait for the
    // next try starts here.
    --lord.tries;
    ++lord.all;
    // The damage counts whether the fight was won or lost. This call can also be the one that
    // fells the boss and sends the prize for the most damage.
    take(*row, boss, peer.role().id, damageOf(report));
    giveItems(peer, rewards);
    countMission(peer, ProgressType::kBossFought);
    *reply.mutable_report() = report;
    reply.set_refresh_time(lord.refreshedAt);
    describe(rewards, *reply.mutable_raward_list());
});

const Rule ranking([](Peer&, const msg::msgc12411& request, msg::msgs12411& reply) {
    const auto row = WholeNationBossConfig::find(request.id());
    if (!row) refuse(kFeatureClosed);
    // Players and computer-controlled lords share this map, so both are looked up, and ids that
    // belong to neither are left out. The entries follow the ids, not the damage.
    for (const auto& [roleId, damage] : bossOf(*row).damage) {
        const auto lord = findComputerLord(roleId);
        const auto role = findRole(roleId);
        if (!lord && !role) continue;
        auto& entry = *reply.add_rankinfo();
        entry.set_role_id(roleId);
        entry.set_role_name(lord ? lord->name : role->info.name());
        entry.set_level(lord ? lord->level : role->info.level());
        entry.set_value(damage);
    }
});

// ---------------------------------------------------------------- exclusive bosses

struct OwnedBoss {
    // The scheduled hour of this appearance, not the time at which the clock noticed it. A
    // different result of hoursOf() therefore means that a new boss is due.
    int64_t cameAt = 0;
    double life = 1;               // share of the boss's soldiers that is left
    std::map<int, double> shares;  // share of soldiers that each of the boss's heroes has left; key: id of the hero
    // An ownerId of 0 means that nobody owns the boss.
    int64_t ownerId = 0, since = 0;
    std::string ownerName;
    int ownerLevel = 0;
    FightSide defence;  // line-up of the owner
    FIELDS(cameAt, life, shares, ownerId, since, ownerName, ownerLevel, defence);
};
struct OwnedBosses {
    std::map<int, OwnedBoss> bosses;
    SAVED_AS("OwnedBosses", bosses);
};

// Returns the time at which the boss appeared last, and the next time.
std::pair<int64_t, int64_t> hoursOf(const ExclusiveBossConfig& row) {
    int64_t last = 0;
    // Yesterday is needed before the first hour of the day, tomorrow after the last. The hours in
    // the table must ascend. With hours 12 and 20, the result at 9 o'clock is yesterday's 20 and
    // today's 12; at exactly 12, it is today's 12 and 20.
    for (const int day : {-1, 0, 1}) {
        for (const int hour : row.appear_time) {
            const int64_t time = serverMidnight(now()) + day * kDaySeconds + hour * 3600;
            if (time > now()) return {last, time};
            last = time;
        }
    }
    return {last, last + kDaySeconds};
}

bool isThere(const ExclusiveBossConfig& row, const OwnedBoss& boss) {
    return boss.life > 0 && now() < boss.cameAt + row.continued_time;
}

void own(OwnedBoss& boss, const FightSide& side) {
    boss.ownerId = side.id;
    boss.ownerName = side.name;
    boss.ownerLevel = side.level;
    boss.since = now();
    boss.defence = side;
}

OwnedBoss& bossOf(const ExclusiveBossConfig& row) { return World::instance().states.get<OwnedBosses>().bosses[row.id]; }

// Sent when a lord defeats the boss or when his ownership runs out. An owner who is beaten by
// another lord doesn't get it.
void pay(const ExclusiveBossConfig& row, int64_t roleId) {
    sendMail(roleId, "专属首领奖励", "您击败或占领了专属首领，特此奖赏。", poolOf(row.drop_id));
}

int64_t nextTime(const ExclusiveBossConfig& row) {
    const OwnedBoss& boss = bossOf(row);
    const auto [last, next] = hoursOf(row);
    // A new appearance is due. The past time makes the clock act at once.
    if (boss.cameAt != last) return last;
    // Whichever comes first ends the ownership. If the boss came at 12:00 for two hours and was
    // taken at 13:45 with an occupy_time of 30 minutes, that is 14:00, not 14:15.
    return boss.ownerId > 0 ? std::min({next, boss.since + row.occupy_time, boss.cameAt + row.continued_time}) : next;
}
void letTimePass(const ExclusiveBossConfig& row) {
    OwnedBoss& boss = bossOf(row);
    const int64_t cameAt = hoursOf(row).first;
    // The owner is paid before a new boss overwrites him, and clearing him in the same step keeps
    // him from being paid twice. If only occupy_time has run out, the boss stays, with the losses
    // he has suffered, for the next challenger.
    if (boss.ownerId > 0 && (now() >= boss.since + row.occupy_time || !isThere(row, boss) || boss.cameAt != cameAt))
        pay(row, std::exchange(boss.ownerId, 0));
    if (boss.cameAt == cameAt) return;
    boss = {.cameAt = cameAt};
    // Every third boss is owned by a computer-controlled lord at once, if there is one of a suitable level.
    if (!isThere(row, boss) || row.id % 3 != 2) return;
    // This concerns the ids 2, 5, 8 and so on. For a boss_level of 60, the first lord of level 50
    // to 60 is taken.
    const auto lord = std::ranges::find_if(
        lords(), [&](const Lord& one) { return one.level >= row.boss_level - 10 && one.level <= row.boss_level; });
    boss.life = 0.64;
    if (lord != lords().end()) own(boss, sideOf(*lord));
}

template <class Row>
WorldRule clockOf() {
    return {[](int64_t) {
                int64_t next = kNever;
                for (const Row& row : Row::rows()) next = std::min(next, nextTime(row));
                return next;
            },
            [] {
                for (const Row& row : Row::rows()) {
                    if (nextTime(row) <= now()) letTimePass(row);
                }
            }};
}
const WorldRule clocks[]{clockOf<WholeNationBossConfig>(), clockOf<ExclusiveBossConfig>()};

void describe(Peer& peer, const ExclusiveBossConfig& row, msg::msgexbossinfo& out) {
    const OwnedBoss& boss = bossOf(row);
    // fightForOneself takes this as the owner whom the player knows, so call describe() only for
    // what is really sent to him.
    lordIn(peer).seen[row.id] = boss.ownerId;
    const bool isDead = !isThere(row, boss);
    out.set_boss_id(row.id);
    out.set_dead(isDead);
    // Rounded up, so that a boss with 0.2 percent of his soldiers shows 1 and not 0.
    out.set_hp(static_cast<int>(std::ceil(100 * boss.life)));
    out.set_lift_time(isDead ? hoursOf(row).second : boss.cameAt);
    if (boss.ownerId == 0) return;
    out.mutable_roleinfo()->set_role_id(boss.ownerId);
    out.mutable_roleinfo()->set_role_name(currentName(boss.ownerId, boss.ownerName));
    out.mutable_roleinfo()->set_level(boss.ownerLevel);
    out.mutable_roleinfo()->set_value(boss.since);
}

msg::msgs12408 bossesFor(Peer& peer) {
    msg::msgs12408 all;
    for (const auto& row : WholeNationBossConfig::rows()) {
        NationBoss& boss = bossOf(row);
        auto& entry = *all.add_wn_boss_list();
        entry.set_boss_id(row.id);
        entry.set_challenge_times(boss.taken);
        entry.set_deadtime(boss.fellAt);
        entry.set_role_challenge_times(boss.tries[peer.role().id]);
    }
    for (const auto& row : ExclusiveBossConfig::rows()) describe(peer, row, *all.add_ex_boss_list());
    return all;
}
const Rule list([](Peer& peer, const msg::msgc12408&, msg::msgs12408& reply) { reply = bossesFor(peer); });

const Rule fightForOneself([](Peer& peer, const msg::msgc12412& request, msg::msgs12412& reply) {
    constexpr int kFoes = 7100;
    const auto row = ExclusiveBossConfig::find(request.id());
    if (!row || buildingLevel(peer, TerrBuildType::kGuanfu) < row->level) refuse(kFeatureClosed);
    check(peer, request.card_list());
    OwnedBoss& boss = bossOf(*row);
    if (!isThere(*row, boss)) refuseOutdated(peer, kAway);
    for (const auto& other : ExclusiveBossConfig::rows()) {
        // A lord can own one exclusive boss at a time. This also keeps him from challenging
        // himself.
        if (bossOf(other).ownerId == peer.role().id) refuse(kOwnsOne);
    }
    // A copy is needed, because own() overwrites ownerId before the beaten owner is told.
    const int64_t owner = boss.ownerId;
    // If the page showed one lord and another has taken the boss since, the player would fight
    // someone he didn't choose. If the owner has left meanwhile, the challenge goes on against the
    // boss himself.
    if (owner > 0 && owner != valueIn(lordIn(peer).seen, row->id)) refuseOutdated(peer, kTakenByOther);
    refuseIf(lackOf(peer, {row->item_num}));

    const FightSide side = sideOf(peer, request.card_list());
    FightSide foes = owner > 0 ? boss.defence : foe(peer, kFoes + row->id);
    if (owner > 0) {
        foes.name = currentName(owner, boss.ownerName);
        // The line-up can have been saved with other tables.
        for (FightHero& hero : foes.heroes) hero.heroId = nearestHeroes({hero.heroId}).front();
    } else {
        for (FightHero& hero : foes.heroes) {
            hero.men *= std::max(1.0, growthOfServer());
            // Losses carry over from one challenger to the next. A hero without an entry of his
            // own starts with the share of the whole boss.
            hero.share = valueIn(boss.shares, hero.heroId, boss.life);
        }
    }
    *reply.mutable_report() = fight(side, foes, {.rounds = row->max_round});
    spend(peer, {row->item_num});
    if (owner > 0) {
        if (reply.report().state() == 1) {
            own(boss, side);
            sendMail(owner, "专属首领易主", side.name + "击败了您的守军，夺走了首领" + row->name + "。");
            asPlayer(owner, [](Peer& player) { player.send(bossesFor(player)); });
        }
    } else {
        boss.shares = sharesLeft(reply.report(), foes);
        const auto& men = reply.report().defence();
        // The shares multiply: with 0.8 left before and half of the men surviving this fight, 0.4
        // remains. Fights against an owner don't change life.
        boss.life *= static_cast<double>(men.force_num_result()) / static_cast<double>(men.force_num_init());
        // A challenger becomes the owner even though the boss survived, and is paid later by
        // letTimePass(). A defeated boss has no owner, so the reward is sent at once.
        if (boss.life > 0)
            own(boss, side);
        else
            pay(*row, side.id);
    }
    countMission(peer, ProgressType::kBossFought);
    describe(peer, *row, *reply.mutable_boss_info());
});

// Sets the number of tries that the lord has used. The boxes depend on it.
const Command used("boss_tries", [](Peer& peer, int count) { lordIn(peer).all = count; });

}  // namespace
