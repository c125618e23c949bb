/*
 * Takes the lord up three separate ladders, each driven by client requests that check his level
 * and the table conditions before anything is changed. The fame level is a player attribute, while
 * nobility and the king way keep their own saved state in the role. Conditions of nobility are run
 * as missions, so a title can rise only when the missions of the present title are finished. The
 * army bonuses read the stored title and virtues afresh whenever they are summed, so a rise needs
 * no further step to count in battle.
 */
#include <algorithm>
#include <set>

#include "Commands.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "lord/Lord.h"
#include "proto/Kingly.pb.h"
#include "proto/Nobilitytitle.pb.h"
#include "shared/lord/FunctionNoticeTables.h"
#include "shared/lord/KingWayWorth.h"
#include "shared/lord/NobilityTables.h"
#include "shared/lord/PlayerTables.h"

// The lord's own growth: fame (名望), titles of nobility (爵位) and the king way (王道).

namespace {

// The feature needs a row in FunctionNoticeConfig, because the result of the lookup is used at
// once.
bool isOpen(Peer& peer, FunctionOpenId feature) {
    return attrOf(peer, PlayerAttr::level) >= FunctionNoticeConfig::find(static_cast<int>(feature))->open_level;
}

// ---------------------------------------------------------------- fame

const Rule raiseFame([](Peer& peer, const msg::msgc10215&, msg::msgs10215& reply) {
    constexpr int kNotReached = 10215;
    const int level = static_cast<int>(attrOf(peer, PlayerAttr::mingwang_level));
    const auto row = RolePrestigeConfig::find(level);
    // The row of the current level holds what is needed to leave it: at level 3, row 3 is checked
    // and the level becomes 4. Fame is only a threshold here and isn't used up.
    if (!isOpen(peer, FunctionOpenId::kMingWang) || !row || row->isTop() ||
        attrOf(peer, PlayerAttr::mingwang) < row->value || attrOf(peer, PlayerAttr::level) < row->level)
        refuse(kNotReached);
    setAttrs(peer, {{PlayerAttr::mingwang_level, level + 1}});
    countMission(peer, ProgressType::kFameRaised);
    reply.set_level(level + 1);
});

// Sets the fame points only. The fame level still has to be raised by request 10215.
const Command fame("fame", [](Peer& peer, int64_t value) { setAttrs(peer, {{PlayerAttr::mingwang, value}}); });

// ---------------------------------------------------------------- titles

constexpr AchieveType kConditions = AchieveType::kNobility;

struct Nobility {
    int title = 0;
    std::set<int> rewards;  // titles whose reward has been taken
    SAVED_AS("Nobility", title, rewards);
};
Nobility& nobilityOf(Peer& peer) { return peer.role().state<Nobility>(); }

// The row of the present title lists the conditions for the next one. Without a row the list is
// empty, and `rise` then treats the conditions as met.
std::vector<int> conditionsOf(Peer& peer) {
    const auto row = NobilityTitleConfig::find(titleOf(peer));
    return row ? row->promotion_conditions : std::vector<int>();
}
const MissionLine conditions(
    {.type = kConditions, .hasOwnClaim = true, .table = missionsOf<PromotionConditionsConfig>, .offer = conditionsOf});

void tell(const Nobility& nobility, msg::msgs14100& reply) {
    reply.set_level(nobility.title);
    for (const int taken : nobility.rewards) reply.add_reward_list(taken);
}
const Rule title([](Peer& peer, const msg::msgc14100&, msg::msgs14100& reply) { tell(nobilityOf(peer), reply); });
const Command own("nobility", [](Peer& peer, int title) {
    // Title 0 needs no row, so the command can also take the title away. The rewards already taken
    // stay recorded, so climbing again doesn't pay them twice.
    if (title != 0 && !NobilityTitleConfig::find(title)) refuse(kNoCommand);
    nobilityOf(peer).title = title;
    msg::msgs14100 news;
    tell(nobilityOf(peer), news);
    peer.send(news);
    // The title decides which conditions are offered, so the missions must be sent again after it
    // changes.
    sendMissions(peer, kConditions);
});

const Rule rise([](Peer& peer, const msg::msgc14101&, msg::msgs14101& reply) {
    constexpr int kNotReached = 14101;
    Nobility& nobility = nobilityOf(peer);
    const bool isDone = std::ranges::all_of(
        conditionsOf(peer), [&](int id) { return missionState(peer, kConditions, id) == AchieveState::kHaseFinish; });
    // The next title must have a row, which stops the rise at the last one.
    if (!isOpen(peer, FunctionOpenId::kJueWei) || !isDone || !NobilityTitleConfig::find(nobility.title + 1))
        refuse(kNotReached);
    reply.set_level(++nobility.title);
});

const Rule titleReward([](Peer& peer, const msg::msgc14102& request, msg::msgs14102&) {
    Nobility& nobility = nobilityOf(peer);
    const auto row = NobilityTitleConfig::find(request.id());
    // The insertion comes last because it also records the claim: a request refused by the earlier
    // tests leaves no mark, and a second claim fails as the id is already there. With title 3, the
    // rewards 1 to 3 can be taken in any order, but not 4.
    if (!row || row->id > nobility.title || !nobility.rewards.insert(row->id).second) refuse(kNotEarned);
    giveItems(peer, row->reward);
    countMission(peer, ProgressType::kTitleClaimed);
});

// Only the present title counts. Bonuses of lower titles aren't added to it.
const ArmyBonus ofTitle([](Peer& peer, ArmyBonusSum& all) {
    if (const auto row = NobilityTitleConfig::find(titleOf(peer)))
        all.add({row->privilege3.begin(), row->privilege3.end()});
});

// ---------------------------------------------------------------- the king way

struct KingWay {
    int passed = 0;               // the highest stage that he has broken through
    KingWayWorth::Levels levels;  // levels of the virtues in the stage after `passed`
    SAVED_AS("KingWay", passed, levels);
};
KingWay& wayOf(Peer& peer) { return peer.role().state<KingWay>(); }

void tell(const KingWay& way, msg::msgkinglywayinfo& info) {
    const int stage = way.passed + 1;
    info.set_break_stage(way.passed);
    // After the last stage there is no next row, so the last stage itself is shown. With 4 passed,
    // this gives 5, or 4 if there is no row 5.
    info.set_stage(KinglyWayConfig::find(stage) ? stage : way.passed);
    for (const auto& [virtue, level] : way.levels) {
        if (const auto row = MoralityLevelConfig::of(stage, virtue, level)) info.add_id_list(row->id);
    }
}

const RoleRule login([](Peer& peer) {
    msg::msgs12700 push;
    tell(wayOf(peer), *push.mutable_kingly_way_info());
    peer.send(push);
});
const Rule state([](Peer& peer, const msg::msgc12700&, msg::msgs12700& reply) {
    tell(wayOf(peer), *reply.mutable_kingly_way_info());
});

constexpr int kNotYet = 12701;

// Raises a virtue by one level. With `isFar`, it continues as long as the virtue can rise and the lord has the items.
void raise(Peer& peer, KingWay& way, int virtue, bool isFar) {
    // The cost stands in the row of the level to be reached, hence the + 1. The range of `virtue`
    // is tested first, since it comes straight from the request.
    const int stage = way.passed + 1;
    if (virtue < 1 || virtue > KingWayWorth::kVirtues || !KingWayWorth::canRise(stage, way.levels, virtue))
        refuse(kNotYet);
    refuseIf(spend(peer, MoralityLevelConfig::of(stage, virtue, valueIn(way.levels, virtue) + 1)->need_item));
    // The first level has been paid for above, where a lack of items refuses the request. Later
    // levels are paid for in the loop condition, where a lack only ends the loop: with items for
    // two levels, a virtue at 4 stops at 6 without an error.
    do {
        ++way.levels[virtue];
        countMission(peer, ProgressType::kVirtueRaised);
    } while (isFar && KingWayWorth::canRise(stage, way.levels, virtue) &&
             spend(peer, MoralityLevelConfig::of(stage, virtue, way.levels[virtue] + 1)->need_item) == 0);
}

const Rule act([](Peer& peer, const msg::msgc12701& request, msg::msgs12701& reply) {
    constexpr int kRaiseFar = 2, kBreak = 3;
    KingWay& way = wayOf(peer);
    const auto stage = KinglyWayConfig::find(way.passed + 1);
    if (!stage || attrOf(peer, PlayerAttr::level) < stage->open_level) refuse(kNotYet);
    // Any other operation than the break-through raises a virtue, and only kRaiseFar goes on
    // beyond one level.
    if (request.op_type() == kBreak) {
        if (!KingWayWorth::isComplete(stage->id, way.levels)) refuse(kNotYet);
        refuseIf(spend(peer, stage->need_item));
        // Replacing the whole state also clears the levels, which belong to the stage just
        // completed. After stage 3, `passed` is 3 and the virtues start afresh for stage 4.
        way = {.passed = stage->id};
    } else {
        raise(peer, way, request.morality_id(), request.op_type() == kRaiseFar);
    }
    tell(way, *reply.mutable_kingly_way_info());
});

// Raises all virtues of the current stage to their highest level.
const Command virtues("kingway", [](Peer& peer) {
    KingWay& way = wayOf(peer);
    const int stage = way.passed + 1;
    if (!KinglyWayConfig::find(stage)) refuse(kNoCommand);
    // Spends nothing and leaves `passed` alone, so the break-through still has to be requested.
    for (int virtue = 1; virtue <= KingWayWorth::kVirtues; ++virtue)
        way.levels[virtue] = KingWayWorth::topOf(stage, virtue);
    msg::msgs12700 push;
    tell(way, *push.mutable_kingly_way_info());
    peer.send(push);
});

// Stages already passed count in full, the current one by its virtue levels. With 3 passed, stages
// 1 to 3 are added whole and stage 4 in part.
const ArmyBonus ofVirtues([](Peer& peer, ArmyBonusSum& all) {
    const KingWay& way = wayOf(peer);
    for (const KinglyWayConfig& stage : KinglyWayConfig::rows()) {
        if (stage.id <= way.passed) all.add(KingWayWorth::ofStage(stage));
    }
    all.add(KingWayWorth::ofVirtues(way.passed + 1, way.levels));
});

}  // namespace

int titleOf(Peer& peer) { return nobilityOf(peer).title; }
