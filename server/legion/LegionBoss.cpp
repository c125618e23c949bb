#include <algorithm>
#include <map>
#include <set>

#include "Careers.h"
#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "battle/Fight.h"
#include "battle/LineUps.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"
#include "shared/heroes/HeroTables.h"
#include "shared/legion/LegionBossTables.h"
#include "social/Talk.h"

// The boss of the legion (军团boss). He has several chapters with three enemies each. A chapter can be fought on one
// day of the week. All members of the legion fight the same enemies, whose losses stay.

namespace {

enum BossError {
    kIsFought = 12262,
    kIsBeaten = 12263
};

struct Enemy {
    std::map<int, double> shares;  // the part of his soldiers that each hero still has; empty: no losses yet
    int64_t all = 0, left = 0;
    // The latest fight. Until it ends, players see the number of soldiers that the enemy had before it.
    int64_t reportId = 0, endTime = 0, before = 0;
    FIELDS(shares, all, left);

    bool isFought() const { return now() < endTime; }
    bool isBeaten() const { return all > 0 && left <= 0; }
};

// The state of a legion in today's chapter.
struct BossDay {
    int64_t openTime = 0, clearTime = 0;  // 0: not opened or not won yet
    std::map<int, Enemy> enemies;         // by id of the stage
    std::map<int64_t, int64_t> damage;    // by id of the member
    std::map<int64_t, int> fights;        // number of fights of each computer-controlled member
    FIELDS(openTime, clearTime, enemies, damage, fights);
};
struct LegionBosses {
    std::map<int64_t, Daily<BossDay>> all;  // by legion id
    SAVED_AS("LegionBosses", all);
};
// What a lord has done in today's chapter.
struct BossRaids {
    int times = 0, rewards = 0;
    std::set<int64_t> heroes;
    SAVED_AS("BossRaids", times, rewards, heroes);
};
struct BossNews {
    std::string told;
};

BossDay& dayOf(const LegionState& legion) {
    return World::instance().states.get<LegionBosses>().all[legion.id].in(serverDayNow());
}
const LegionStagePrepareConfig* todays() {
    const auto found = std::ranges::find_if(LegionStagePrepareConfig::rows(),
                                            [](const auto& row) { return row.getFightWindow(now()).has_value(); });
    return found == LegionStagePrepareConfig::rows().end() ? nullptr : &*found;
}
bool isFoughtNow(const LegionStagePrepareConfig& row) {
    const DayWindow window = *row.getFightWindow(now());
    return window.from <= now() && now() < window.to;
}
// Refuses the request if the chapter can't be fought now.
const LegionStagePrepareConfig& needChapter(int id) {
    const LegionStagePrepareConfig* row = todays();
    if (!row || row->id != id || !isFoughtNow(*row)) refuse(LegionError::kNotNow);
    return *row;
}

// The special strength of each enemy, as LegionStageConfig::special_text describes it. The six strengths of the first
// two chapters repeat from the third chapter on.
struct StrongPoint {
    int attrId;
    double amount;
    int skill = 0;  // skill of the first hero; 0: his own skill
};
const StrongPoint& strongPointOf(int stageId) {
    using namespace AttrType;
    constexpr int kStunning = 1207, kHealing = 1214;
    static constexpr StrongPoint kAll[] = {{kCritRatio, 0.3},        {kBurstBonus, 0.4, kStunning},
                                           {kDamageBlockRatio, 0.3}, {kDodge, 0.2},
                                           {kBothDefAddRatio, 0.3},  {kHpAddRatio, 0, kHealing}};
    return kAll[static_cast<size_t>(stageId - 1) % std::size(kAll)];
}

FightSide sideOfEnemy(int stageId) {
    constexpr int kFirst = 7200;
    const StrongPoint& strong = strongPointOf(stageId);
    FightSide side = foe(kFirst + stageId);
    side.heroes.front().skill = strong.skill;
    for (FightHero& hero : side.heroes) {
        hero.strength *= growthOfServer();
        hero.values = hero.worth();
        hero.add({{strong.attrId, strong.amount}});
    }
    return side;
}
Enemy& enemyOf(BossDay& day, int stageId) {
    Enemy& enemy = day.enemies[stageId];
    if (enemy.all == 0) {
        for (const FightHero& hero : sideOfEnemy(stageId).heroes) enemy.all += hero.maxSoldiers();
        enemy.left = enemy.all;
    }
    return enemy;
}

// ---------------------------------------------------------------- state

msg::msgs12117 infoOf(Peer& peer, const LegionStagePrepareConfig& row) {
    msg::msgs12117 info;
    info.set_chapter_id(row.id);
    info.set_reward_times(peer.role().today<BossRaids>().rewards);
    const bool isToday = &row == todays();
    BossDay nothing, &day = isToday && legionOf(peer) ? dayOf(*legionOf(peer)) : nothing;
    info.mutable_group_boss()->set_boss_state(day.openTime > 0);
    for (const int id : row.stage.at(0)) {
        const Enemy& enemy = enemyOf(day, id);
        auto& stage = *info.mutable_group_boss()->add_stage_list();
        stage.set_stage_id(id);
        stage.set_init_force_num(enemy.all);
        stage.set_force_num(enemy.isFought() ? enemy.before : enemy.left);
        stage.set_fight_state(enemy.isFought());
        stage.set_report_id(enemy.isFought() ? enemy.reportId : 0);
    }
    return info;
}

const Rule info([](Peer& peer, const msg::msgc12117& request) {
    if (const auto row = LegionStagePrepareConfig::find(request.chapter_id())) peer.send(infoOf(peer, *row));
});

// Sends each change of the chapter to all members who are online.
const RoleRule news(nullptr, [](Peer& peer) {
    const LegionStagePrepareConfig* row = todays();
    if (!row || !legionOf(peer) || dayOf(*legionOf(peer)).openTime == 0) return;
    const msg::msgs12117 info = infoOf(peer, *row);
    std::string& told = peer.role().state<BossNews>().told;
    if (std::exchange(told, info.SerializeAsString()) != told) peer.send(info);
});

msg::msgs12125 raidsOf(Peer& peer, int chapterId) {
    msg::msgs12125 state;
    state.set_chapter_id(chapterId);
    if (!todays() || todays()->id != chapterId) return state;
    const BossRaids& raids = peer.role().today<BossRaids>();
    state.set_challenge_times(raids.times);
    for (const int64_t uid : raids.heroes) state.add_challenge_card_list(uid);
    return state;
}
const Rule raids([](Peer& peer, const msg::msgc12125& request) { peer.send(raidsOf(peer, request.chapter_id())); });

bool open(LegionState& legion, const LegionStagePrepareConfig& row) {
    if (legion.funds < row.funds) return false;
    legion.funds -= row.funds;
    dayOf(legion).openTime = now();
    return true;
}

const Rule opening([](Peer& peer, const msg::msgc12114& request, msg::msgs12114&) {
    refuseIf(checkPower(peer, &FamilyPowerConfig::open_stage));
    const LegionStagePrepareConfig& row = needChapter(request.chapter_id());
    LegionState& legion = ownLegion(peer);
    if (dayOf(legion).openTime == 0 && !open(legion, row)) refuse(LegionError::kNoFunds);
});

// ---------------------------------------------------------------- fights

// Fights against an enemy, for a player or a computer-controlled member. The server stores the result at once, but
// until the fight ends, members see the number of soldiers that the enemy had before it.
msg::MSGReport raid(const LegionState& legion, const LegionStagePrepareConfig& row, int stageId,
                    const FightSide& side) {
    constexpr double kFrantic = 1.3;
    constexpr int kRounds = 4;  // short, because other members have to wait
    BossDay& day = dayOf(legion);
    const auto isStanding = [&](int id) { return !enemyOf(day, id).isBeaten(); };
    Enemy& enemy = enemyOf(day, stageId);
    FightSide defence = sideOfEnemy(stageId);
    for (FightHero& hero : defence.heroes) {
        hero.isWorn = true;
        hero.share = valueIn(enemy.shares, hero.heroId, 1.0);
        if (!std::ranges::any_of(LegionStageConfig::find(stageId)->frantic_decide, isStanding)) continue;
        hero.strength *= kFrantic;
        hero.men /= kFrantic;  // `strength` also raises the number of soldiers, which must stay the same
    }
    const msg::MSGReport report = fight(side, defence, {.rounds = kRounds});
    enemy.before = enemy.left;
    enemy.shares = sharesLeft(report, defence);
    enemy.left = report.defence().force_num_result();
    enemy.reportId = report.id();
    enemy.endTime = report.end_time();
    day.damage[side.id] += report.defence().force_num_init() - enemy.left;
    const int main = row.stage.at(0).at(1);
    if (stageId == main && enemy.isBeaten()) {
        day.clearTime = enemy.endTime;
        postAsMember(legion, "boss", "", enemy.endTime);
    }
    return report;
}

void checkEnemy(const LegionState& legion, const LegionStagePrepareConfig& row, int stageId) {
    BossDay& day = dayOf(legion);
    if (day.openTime == 0 || std::ranges::count(row.stage.at(0), stageId) == 0) refuse(LegionError::kBossClosed);
    const Enemy& enemy = enemyOf(day, stageId);
    if (enemy.isFought()) refuse(kIsFought);
    if (enemy.isBeaten()) refuse(kIsBeaten);
}

const Rule challenge([](Peer& peer, const msg::msgc12115& request, msg::msgs12115& reply) {
    constexpr size_t kSix = 6;
    const LegionStagePrepareConfig& row = needChapter(request.chapter_id());
    const LegionState& legion = ownLegion(peer);
    checkEnemy(legion, row, request.stage_id());
    BossRaids& own = peer.role().today<BossRaids>();
    if (own.times >= row.challenge_times) refuse(LegionError::kNoMoreToday);
    checkLineUp(peer, {request.card_id_list().begin(), request.card_id_list().end()});
    const std::set<int64_t> cards(request.card_id_list().begin(), request.card_id_list().end());
    const LegionStageConfig& stage = *LegionStageConfig::find(request.stage_id());
    const FightHeroFactory factory(peer);
    const auto isFit = [&](int64_t uid) {
        const msg::msghero* hero = findHero(peer, uid);
        if (!hero || own.heroes.contains(uid)) return false;
        const int country = HeroConfig::find(hero->type_id())->country;
        return std::ranges::count(stage.country_id, country) > 0 && factory.heroOf(*hero).power() >= stage.power;
    };
    if (cards.size() != kSix || !std::ranges::all_of(cards, isFit)) refuse(LegionError::kUnfitHeroes);
    *reply.mutable_report() = raid(legion, row, request.stage_id(), sideOf(peer, request.card_id_list()));
    ++own.times;
    own.heroes.insert(cards.begin(), cards.end());
    reply.set_damage(reply.report().defence().force_num_init() - reply.report().defence().force_num_result());
    countMission(peer, ProgressType::kBossFought);
});

// Lets the strongest computer-controlled member who hasn't fought attack one of today's enemies. `place` is 1 to 3.
const Command comrade("legion_raid", [](Peer& peer, int place) {
    const LegionStagePrepareConfig* row = todays();
    if (!row || place < 1 || place > 3) refuse(kNoCommand);
    const int stageId = row->stage.at(0).at(static_cast<size_t>(place) - 1);
    const LegionState& legion = ownLegion(peer);
    checkEnemy(legion, *row, stageId);
    std::vector<const Lord*> fresh;
    for (const auto& [id, member] : legion.members) {
        if (findComputerLord(id) && !dayOf(legion).damage.contains(id)) fresh.push_back(&member.lord);
    }
    if (fresh.empty()) refuse(kNoCommand);
    raid(legion, *row, stageId, sideOf(*std::ranges::max(fresh, {}, &Lord::power)));
});

// True if computer-controlled members must leave the enemy in the main camp alone, so that they don't defeat him before
// a player of the legion has fought.
bool isSpared(const LegionState& legion, const Enemy& enemy) {
    constexpr double kLeft = 0.4;  // below this part of his soldiers, the members wait for a player
    const bool hasPlayerFought =
        std::ranges::any_of(dayOf(legion).damage, [](const auto& entry) { return !findComputerLord(entry.first); });
    return !hasPlayerFought && static_cast<double>(enemy.left) < kLeft * static_cast<double>(enemy.all);
}

// Called every seven minutes. A computer-controlled leader opens the chapter. After that, one computer-controlled
// member fights each time, the strongest first. Each member can fight three times. They attack the main camp last.
void letMembersFight(LegionState& legion, const LegionStagePrepareConfig& row) {
    constexpr int kLineUps = 3;
    BossDay& day = dayOf(legion);
    if (day.openTime == 0) {
        constexpr int kReserve = 7;  // the legion keeps the upkeep of this many days
        if (computerLeaderOf(legion) && legion.canSpare(row.funds, kReserve)) open(legion, row);
        return;
    }
    const std::vector<int>& stages = row.stage.at(0);
    for (const int stageId : {stages.at(0), stages.at(2), stages.at(1)}) {
        const Enemy& enemy = enemyOf(day, stageId);
        if (enemy.isBeaten()) continue;
        if (enemy.isFought() || (stageId == stages.at(1) && isSpared(legion, enemy))) return;
        const auto comrades = computerMembersAt(legion, now());
        const auto next = std::ranges::find_if(
            comrades, [&](const LegionMember* member) { return day.fights[member->lord.id] < kLineUps; });
        if (next == comrades.end()) return;
        const Lord& lord = (*next)->lord;
        raid(legion, row, stageId, armiesOf(lord, kLineUps).at(static_cast<size_t>(day.fights[lord.id]++)));
        return;
    }
}

const WorldRule comrades(every(420), [] {
    const LegionStagePrepareConfig* row = todays();
    if (!row || !isFoughtNow(*row)) return;
    for (auto& [id, legion] : allLegions()) {
        if (hasPlayer(legion)) letMembersFight(legion, *row);
    }
});

// ---------------------------------------------------------------- rankings and rewards

std::vector<msg::msgbossrank> membersByDamage(const LegionState& legion) {
    std::vector<msg::msgbossrank> list;
    for (const auto& [id, damage] : dayOf(legion).damage) {
        if (!legion.members.contains(id)) continue;
        msg::msgbossrank& row = list.emplace_back();
        row.set_id(id);
        row.set_name(legion.members.at(id).lord.name);
        row.set_damage(damage);
    }
    std::ranges::stable_sort(list, std::greater(), &msg::msgbossrank::damage);
    return list;
}

// Returns the time that a legion needed for the chapter; 0 if it hasn't won. For legions without a player the time is
// made up; it is usually shorter if their level is higher.
int64_t secondsOf(const LegionState& legion, const LegionStagePrepareConfig& row) {
    constexpr int64_t kSlowest = 9000, kLevel = 700, kApart = 37;
    const BossDay& day = dayOf(legion);
    if (hasPlayer(legion)) return day.clearTime > 0 && day.clearTime <= now() ? day.clearTime - day.openTime : 0;
    const int64_t seconds = kSlowest - kLevel * legion.level() + kApart * legion.id;
    const DayWindow window = *row.getFightWindow(now());
    return window.from + seconds <= std::min(now(), window.to) ? seconds : 0;
}

std::vector<msg::msgbossrank> legionsByTime(const LegionStagePrepareConfig& row) {
    std::vector<msg::msgbossrank> list;
    if (now() < row.getFightWindow(now())->from) return list;
    for (const auto& [id, legion] : allLegions()) {
        if (hasPlayer(legion) && dayOf(legion).openTime == 0) continue;
        msg::msgbossrank& entry = list.emplace_back();
        entry.set_id(id);
        entry.set_name(legion.name);
        entry.set_seconds(secondsOf(legion, row));
    }
    std::ranges::stable_sort(list, {},
                             [](const auto& entry) { return std::pair(entry.seconds() <= 0, entry.seconds()); });
    return list;
}

constexpr int kMembers = 1, kLegions = 2;
std::vector<msg::msgbossrank> rankingOf(const LegionState& legion, int type) {
    return type == kMembers ? membersByDamage(legion) : legionsByTime(*todays());
}

const Rule ranking([](Peer& peer, const msg::msgc12116& request, msg::msgs12116& reply) {
    const LegionState& legion = ownLegion(peer);
    if (!todays() || todays()->id != request.chapter_id()) return;
    for (const msg::msgbossrank& row : rankingOf(legion, request.type())) *reply.add_rank_list() = row;
});

template <class Row>
void addReward(ItemCounts& all, const LegionState& legion, int type, int64_t id) {
    const auto ranks = rankingOf(legion, type);
    const auto found = std::ranges::find(ranks, id, &msg::msgbossrank::id);
    const int rank = found == ranks.end() ? 0 : static_cast<int>(found - ranks.begin()) + 1;
    if (const Row* row = findRankReward<Row>(todays()->id, rank)) addItems(all, row->reward);
}

ItemCounts takeReward(Peer& peer) {
    const LegionState& legion = ownLegion(peer);
    const LegionStagePrepareConfig* row = todays();
    int& taken = peer.role().today<BossRaids>().rewards;
    if (!row || !dayOf(legion).damage.contains(peer.role().id)) refuse(kNotEarned);
    if (taken > 0) refuse(LegionError::kTaken);
    ++taken;
    ItemCounts items;
    addReward<LegionBossRankConfig>(items, legion, kLegions, legion.id);
    addReward<PersonalBossRankConfig>(items, legion, kMembers, peer.role().id);
    if (dayOf(legion).clearTime > 0) addItems(items, row->reward);
    return items;
}
const Rule reward([](Peer& peer, const msg::msgc12159& request) {
    const LegionStagePrepareConfig* row = todays();
    if (!row || row->id != request.chapter_id() || !row->isRewardTime(now())) refuse(kNotEarned);
    const ItemCounts items = takeReward(peer);
    msg::msgs12159 reply;
    reply.set_chapter_id(request.chapter_id());
    reply.set_reward_times(peer.role().today<BossRaids>().rewards);
    peer.send(reply);
    giveItems(peer, items);
});
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    left.take("军团boss", [&] { return takeReward(peer); });
});

}  // namespace
