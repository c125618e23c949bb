/*
 * Runs a weekly journey through chapters of guards, in which single heroes fight and their wounds
 * remain. All progress lies in Relics, which relicsOf() starts anew when the week changes;
 * requests that change it first pass enter(). When a guard falls, beat() grants the reward and
 * puts events in his place, which the player then settles through the rules for questions, offers,
 * caves, merchants and treasure houses. Once the boss is defeated, or with a special item, goOn()
 * leads to the next chapter and drops the remaining events. Rewards that were earned but not taken
 * are collected by takePrizes() and the rule for unclaimed chests.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "activities/Activities.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "proto/expedition.pb.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/campaigns/ExpeditionTables.h"
#include "shared/heroes/HeroTables.h"

// The expedition into the relics (遗迹). It starts again each week. Heroes and guards keep their losses from fight to
// fight.

namespace {

constexpr int kActivity = NewActivityType::kExpedition;
enum ErrorCode {
    kFallen = 14901,
    kBossStands = 14902,
    kGuardsStand = 14903,
    kNoEvent = 14904,
    kUsedUp = 14905,
    kNoTarget = 14906,
    kUnfit = 14907,
    kSoldOut = 14908,
    kNoFavour = 14909,
    kNoOpenings = 14910,
    kNotOpen = 14911
};

// An event that appears in the place of a defeated guard.
struct Find {
    ExpEventTarget kind = ExpEventTarget::kQuestion;
    // Ids in the event's table: open questions, an offer, a cave, a merchant's goods, or the prizes of a treasure
    // house.
    std::vector<int> rows;
    // Stays kUnknown until a hero explores the cave. It is kRecluse as long as the hermit's gift
    // waits to be taken.
    CaveSubEvent outcome = CaveSubEvent::kUnknown;
    std::map<int, int> done;  // number of purchases by goods, or the opened boxes
    std::set<int> won;        // prizes that the player has got
    // Grows with purchases from the merchant up to the argument `remains_favorable`, the value
    // that opens his special prizes.
    int favour = 0;
    // Diamonds spent at this merchant. Taking a prize doesn't reduce the sum.
    int64_t spent = 0;
    FIELDS(kind, rows, outcome, done, won, favour, spent);
};

// The player's state for one week. The counters go on through all chapters and aren't reset by
// goOn().
struct Relics {
    int64_t begin = 0;  // start of the week
    int chapter = nearestId<RemainsLevelConfig>(1);
    // Share of soldiers left, by id in RemainsConfig; guards without an entry have no losses.
    std::map<int, double> guards;
    std::map<int64_t, double> heroes;  // share of soldiers left, by hero; heroes without an entry have no losses
    std::map<int, int> used;           // number of uses, by item
    // `beaten` decides how many events a guard leaves, `finds` their kinds and rows, `fights` the
    // order of messages, and `caves` the next outcome in a cave.
    int beaten = 0, finds = 0, fights = 0, caves = 0;
    std::set<int> claimed;
    // The key is the guard's id times ten plus the number, as keyOf() calculates it.
    std::map<int, Find> events;  // the key contains the guard and a number: 112 is the second event of guard 11
    SAVED_AS("Relics", begin, chapter, guards, heroes, used, beaten, finds, fights, caves, claimed, events);
    // Brings the chapter back to an id in the table, because row() dereferences the result of
    // find() without a check.
    void fitTables() { chapter = nearestId<RemainsLevelConfig>(chapter); }

    bool isStanding(int guard) const { return valueIn(guards, guard, 1.0) > 0; }
    const RemainsLevelConfig& row() const { return *RemainsLevelConfig::find(chapter); }
};

ActivityWindow thisWeekOnly(Peer&, int) {
    // Monday is day 1, so on a Wednesday this goes back two days from midnight. The window ends
    // with the last second of Sunday.
    const int64_t monday = serverMidnight(now()) - (ServerDate(now()).weekdayFromMonday() - 1) * kDaySeconds;
    return {monday, monday + 7 * kDaySeconds - 1};
}
const Activity expedition({.id = kActivity, .window = thisWeekOnly});

Relics& relicsOf(Peer& peer) {
    auto& relics = peer.role().state<Relics>();
    const auto window = windowOf(peer, kActivity);
    if (!window) refuse(kNotOpen);
    // The start of the week identifies the saved state. If it differs, the assignment resets all
    // other fields to their defaults: first chapter, no losses, no events, nothing used or
    // claimed.
    if (relics.begin != window->begin) relics = {.begin = window->begin};
    return relics;
}
// Like relicsOf(), but refuses the request if the expedition is closed or the lord's level is too low.
Relics& enter(Peer& peer) {
    if (!isRunning(peer, kActivity) || attrOf(peer, PlayerAttr::level) < argOf("remains_openlevel")) refuse(kNotOpen);
    return relicsOf(peer);
}

// Refuses the request if the hero is a deputy.
const msg::msghero& fighterOf(Peer& peer, int64_t uid) {
    // Deputies have a positive `primary`. They take no part here, and tell() leaves them out as
    // well.
    const msg::msghero& hero = needHero(peer, uid);
    if (hero.primary() > 0) refuse(kNoHero);
    return hero;
}

// The number of an event must stay below this. Number 10 of guard 11 would give the key 120, which
// reads as number 0 of guard 12.
constexpr int kIndexes = 10;
int keyOf(int level, int index) { return level * kIndexes + index; }
template <class Request>
int keyOf(const Request& request) {
    const bool isIndex = request.event_index() > 0 && request.event_index() < kIndexes;
    if (!isIndex || !RemainsConfig::find(request.level_config_id())) refuse(kNoEvent);
    return keyOf(request.level_config_id(), request.event_index());
}
template <class Request>
Find& findFor(Relics& relics, const Request& request, ExpEventTarget kind) {
    // The kind must match as well, because the ids in `rows` belong to a different table for each
    // kind.
    Find* find = findIn(relics.events, keyOf(request));
    if (!find || find->kind != kind) refuse(kNoEvent);
    return *find;
}

// ---------------------------------------------------------------- state

void describe(const Relics& relics, int guard, msg::msg_level_info& out) {
    out.set_config_id(guard);
    out.set_npc_hp_left(valueIn(relics.guards, guard, 1.0));
    for (const auto& [key, find] : relics.events) {
        // The division recovers the guard from the key, and the remainder below recovers the
        // number: 112 belongs to guard 11 and is number 2.
        if (key / kIndexes != guard) continue;
        auto& event = *out.add_event_list();
        event.set_index(key % kIndexes);
        event.set_type(static_cast<int>(find.kind));
        event.set_state(1);
    }
}

// Sends the whole state of the expedition. Guards and heroes without an entry are reported with a
// share of 1.
void tell(Peer& peer) {
    const Relics& relics = relicsOf(peer);
    msg::msgs14900 reply;
    auto& chapter = *reply.mutable_chapter_info();
    chapter.set_chapter_index(relics.row().id);
    for (const int guard : relics.row().guards) describe(relics, guard, *chapter.add_normal_level_list());
    describe(relics, relics.row().boss, *chapter.mutable_boss_level());
    for (const msg::msghero& hero : heroesOf(peer)) {
        if (hero.primary() > 0) continue;
        auto& card = *reply.add_card_info();
        card.set_id(hero.id());
        card.set_hp(valueIn(relics.heroes, hero.id(), 1.0));
    }
    for (const auto& [item, times] : relics.used) {
        auto& info = *reply.add_item_use_info();
        info.set_id(item);
        info.set_use_times(times);
    }
    reply.set_kill_npc_count(relics.beaten);
    for (const int id : relics.claimed) reply.add_achievement_reward_list(id);
    peer.send(reply);
}
const Rule asked([](Peer& peer, const msg::msgc14900&) { tell(peer); });

// Changes of a hero's soldiers go through this function, so that the saved share and the one that
// the player sees stay the same.
void setHero(Peer& peer, int64_t uid, double share) {
    relicsOf(peer).heroes[uid] = share;
    msg::msgs14920 push;
    push.set_card_id(uid);
    push.set_hp_percent(share);
    peer.send(push);
}

// ---------------------------------------------------------------- events in the place of defeated guards

// Returns ids of `count` rows. The next turn returns the rows after them.
template <class Row>
std::vector<int> some(int turn, size_t count) {
    // Takes the table as a ring. With 10 rows and a count of 3, turn 1 returns the rows at
    // positions 3, 4 and 5, and turn 3 those at 9, 0 and 1. A table shorter than `count` returns
    // each row once, and an empty one returns nothing.
    const auto& rows = Row::rows();
    std::vector<int> ids;
    for (size_t i = 0; i < std::min(count, rows.size()); ++i)
        ids.push_back(rows[(static_cast<size_t>(turn) * count + i) % rows.size()].id);
    return ids;
}

// Fills in the kind and its rows and leaves the other fields at their defaults. The number of rows
// depends on the kind: one for an offer or a cave, several for the others.
Find makeFind(ExpEventTarget kind, int turn) {
    constexpr size_t kQuestions = 3, kGoods = 8, kPrizes = 6;
    switch (kind) {
        case ExpEventTarget::kQuestion:
            return {.kind = kind, .rows = some<RemainsQuestionBankConfig>(turn, kQuestions)};
        case ExpEventTarget::kPush: return {.kind = kind, .rows = some<RemainsPushConfig>(turn, 1)};
        case ExpEventTarget::kCave: return {.kind = kind, .rows = some<RemainsCaveConfig>(turn, 1)};
        case ExpEventTarget::kMystery: return {.kind = kind, .rows = some<RemainsBusinessmanConfig>(turn, kGoods)};
        case ExpEventTarget::kTreasure: return {.kind = kind, .rows = some<RemainsTreasureConfig>(turn, kPrizes)};
    }
    // Reached if the number cast to a kind has no case above. refuse() doesn't return, so no
    // result is needed here.
    refuse(kNoEvent);
}

// A defeated guard leaves one event, every second guard two, and the boss none. The kinds of events follow each other
// in a fixed order.
void beat(Peer& peer, const RemainsConfig& guard) {
    constexpr int kKinds = 5;
    Relics& relics = relicsOf(peer);
    // Must be 0 and not a missing entry, because a missing one means a guard without losses.
    relics.guards[guard.id] = 0;
    ++relics.beaten;
    giveItems(peer, guard.reward);
    countMission(peer, ProgressType::kWardenBeaten);
    // The boss has already raised `beaten`, so he still shifts which later guards leave two
    // events.
    if (guard.id == relics.row().boss) return;
    // `beaten` includes this guard: an odd number gives 2 - 1 = 1 event and an even number 2. Each
    // event advances `finds`, so two events of one guard differ in kind. If `finds` is 7, the kind
    // is 7 % 5 + 1 = 3 and the turn is 7 / 5 = 1, so the rows change after each round of five
    // kinds.
    for (int index = 1; index <= 2 - relics.beaten % 2; ++index, ++relics.finds)
        relics.events[keyOf(guard.id, index)] =
            makeFind(static_cast<ExpEventTarget>(relics.finds % kKinds + 1), relics.finds / kKinds);
}

// Returns the guard whom the player attacks. If `level` is 0, this is the boss, who can be attacked only when all other
// guards are defeated.
const RemainsConfig& guardOf(const Relics& relics, int64_t level) {
    const auto& guards = relics.row().guards;
    const int guard = level == 0 ? relics.row().boss : static_cast<int>(level);
    // The id comes from the player, so it must belong to the current chapter. The boss can't be
    // named by his id unless he is also in the list of guards; he is chosen with 0.
    const bool isThere = level == 0 || std::ranges::count(guards, guard) > 0;
    if (!isThere || !relics.isStanding(guard)) refuse(kNoTarget);
    if (level == 0 && std::ranges::any_of(guards, [&](int other) { return relics.isStanding(other); }))
        refuse(kGuardsStand);
    return *RemainsConfig::find(guard);
}

// ---------------------------------------------------------------- fights, next chapter

const Rule challenge([](Peer& peer, const msg::msgc14901& request) {
    constexpr int kFoes = 8000;
    Relics& relics = enter(peer);
    const RemainsConfig& guard = guardOf(relics, request.level_config_id());
    const int64_t uid = fighterOf(peer, request.card_id()).id();
    // The share is read before the fight, and a hero at 0 can't fight until an item revives him.
    const double share = valueIn(relics.heroes, uid, 1.0);
    if (share <= 0) refuse(kFallen);
    google::protobuf::RepeatedField<int64_t> cards;
    cards.Add(uid);
    FightSide own = sideOf(peer, cards), foes = foe(peer, kFoes + guard.id);
    // Both sides enter with the losses of earlier fights. On the enemy's side, the share is kept
    // for one hero, the first.
    own.heroes.front().share = share;
    foes.heroes.front().share = valueIn(relics.guards, guard.id, 1.0);
    msg::msgs14901 reply;
    *reply.mutable_fight_report() = fight(own, foes);
    // One card was sent into the fight, so the first entry is this hero.
    const double left = sharesLeft(reply.fight_report(), own).begin()->second;
    // The server sends the hero's remaining soldiers alternately before and after the reply.
    const bool isEarly = ++relics.fights % 2 == 0;
    if (isEarly) setHero(peer, uid, left);
    // The guard may be defeated even if the hero has fallen.
    if (const double rest = sharesLeft(reply.fight_report(), foes).begin()->second; rest > 0)
        relics.guards[guard.id] = rest;
    else
        beat(peer, guard);
    peer.send(reply);
    if (!isEarly) setHero(peer, uid, left);
});

ItemCounts takePrize(Find& merchant, Found<RemainsSuperPrizeConfig> row) {
    // purchase() caps the favour at this same argument, so the prizes open exactly when the favour
    // is full.
    if (merchant.favour < argOf("remains_favorable")) refuse(kNoFavour);
    // Each prize compares its price with the whole sum spent, so one large sum can earn several
    // prizes. The insertion comes last, because it marks the prize as taken.
    if (!row || merchant.spent < row->yuanbao_cost || !merchant.won.insert(row->id).second) refuse(kNotEarned);
    return row->reward;
}
ItemCounts takeHermitsGift(Find& cave) {
    if (cave.outcome != CaveSubEvent::kRecluse) refuse(kNotEarned);
    // Passes the old outcome to getReward() and resets the field in the same step, so a second
    // attempt is refused above. The event itself stays in the map, and the caller has to remove
    // it.
    return RemainsCaveConfig::find(cave.rows.front())->getReward(std::exchange(cave.outcome, CaveSubEvent::kUnknown));
}
// Collects what caves and merchants still owe the player. The other kinds of events have nothing
// earned that could be left over. The usual functions do the work, so their conditions hold here
// too.
void takePrizes(Relics& relics, UnclaimedRewards& left) {
    for (auto& [key, find] : relics.events) {
        if (find.kind == ExpEventTarget::kCave) left.take("隐士的赠礼", [&] { return takeHermitsGift(find); });
        if (find.kind != ExpEventTarget::kMystery) continue;
        for (const RemainsSuperPrizeConfig& row : RemainsSuperPrizeConfig::rows())
            left.take("商人的珍藏", [&] { return takePrize(find, &row); });
    }
}

// Moves the lord to the next chapter. Merchants and hermits stay behind, so he gets the rewards that he has earned
// there by mail.
void goOn(Peer& peer, Relics& relics) {
    // Checked before anything changes. Chapters must have consecutive ids, because the next one is
    // simply the id plus one.
    if (!RemainsLevelConfig::find(relics.chapter + 1)) refuse(kNoTarget);
    UnclaimedRewards left;
    takePrizes(relics, left);
    left.send(peer);
    ++relics.chapter;
    // Must come after takePrizes() and send(), because the prizes are taken from these events. The
    // losses of the heroes and the entries of the old guards remain.
    relics.events.clear();
}
const Rule next([](Peer& peer, const msg::msgc14902&, msg::msgs14902&) {
    Relics& relics = enter(peer);
    // The boss can be attacked only after the other guards have fallen, so checking him alone
    // covers the whole chapter.
    if (relics.isStanding(relics.row().boss)) refuse(kBossStands);
    goOn(peer, relics);
});

const Rule useItem([](Peer& peer, const msg::msgc14903& request, msg::msgs14903&) {
    constexpr double kRevived = 0.5;
    Relics& relics = enter(peer);
    // Pairs of an item and the number of uses that a week allows. The position in this argument
    // decides what an item does, so its order must not change.
    const auto items = ArgConfig::getPairs("remains_item_usetimes");
    const auto item = std::ranges::find(items, request.item_id(), &std::pair<int, int>::first);
    if (item == items.end()) refuse(kNoTarget);
    int& times = relics.used[item->first];
    if (times >= item->second) refuse(kUsedUp);
    const auto type = item - items.begin();  // revival, medicine, sword, wings
    // Called in each branch after the checks, so that a refused use costs nothing.
    const auto pay = [&] { refuseIf(spend(peer, {{item->first, 1}})); };
    if (type <= 1) {
        const double share = valueIn(relics.heroes, fighterOf(peer, request.target()).id(), 1.0);
        // Revival needs a fallen hero, and medicine one who is wounded but still standing, with a
        // share between 0 and 1.
        if (type == 0 ? share > 0 : share <= 0 || share >= 1) refuse(kNoTarget);
        pay();
        // Revival brings back half of the soldiers, and medicine all of them.
        setHero(peer, request.target(), type == 0 ? kRevived : 1);
    } else if (type == 2) {
        // The sword defeats a guard without a fight but obeys the same rules as an attack: 0 means
        // the boss, and he has to wait until the others have fallen.
        const RemainsConfig& guard = guardOf(relics, request.target());
        pay();
        beat(peer, guard);
    } else {
        // goOn() checks this too, but by then the item would already be spent. Unlike the request
        // for the next chapter, this way doesn't need a defeated boss.
        if (!RemainsLevelConfig::find(relics.chapter + 1)) refuse(kNoTarget);
        pay();
        goOn(peer, relics);
    }
    // Counted last, when nothing can be refused any more. The reference still holds, because
    // goOn() doesn't touch `used`.
    ++times;
});

ItemCounts takeChest(Peer& peer, Found<RemainsAchievementConfig> row) {
    Relics& relics = enter(peer);
    // `beaten` counts the guards of all chapters in this week, bosses included. The insertion is
    // last, so the chest is marked only if it is really earned.
    if (!row || relics.beaten < row->count || !relics.claimed.insert(row->id).second) refuse(kNotEarned);
    return row->reward;
}
const Rule achievement([](Peer& peer, const msg::msgc14919& request, msg::msgs14919&) {
    giveItems(peer, takeChest(peer, RemainsAchievementConfig::find(request.reward_id())));
});
const UnclaimedRule chests([](Peer& peer, UnclaimedRewards& left) {
    for (const RemainsAchievementConfig& row : RemainsAchievementConfig::rows()) {
        // Until the week ends, the player can still claim the chests, so they don't count as left
        // over before that.
        if (isWeekEnd()) left.take("遗迹宝箱", [&] { return takeChest(peer, &row); });
    }
    if (isWeekEnd()) takePrizes(relicsOf(peer), left);
});

// ---------------------------------------------------------------- events

void describe(const Find& find, msg::msgs14905& push) {
    // The functions named describe() from here on differ in the type of the message, and send()
    // picks the right one through its template parameter.
    for (const int id : find.rows) push.add_question_list()->set_id(id);
}
void describe(const Find& find, msg::msgs14906& push) { push.set_talk_id(find.rows.front()); }
void describe(const Find& find, msg::msgs14907& push) {
    push.mutable_hole_info()->set_hole_id(find.rows.front());
    push.mutable_hole_info()->set_hole_event_id(static_cast<int>(find.outcome));
}
void describe(const Find& find, msg::msgs14908& push) {
    auto& shop = *push.mutable_shop_info();
    // `rows` holds the goods on offer, and `done` supplies the number of purchases, which is 0 for
    // goods without an entry.
    for (const int id : find.rows) {
        auto& goods = *shop.add_shop_item_list();
        goods.set_id(id);
        goods.set_buy_times(valueIn(find.done, id));
    }
    for (const int id : find.won) shop.add_super_reward_list(id);
    shop.set_favorable_value(find.favour);
    shop.set_gold_cost(find.spent);
}
void describe(const Find& find, msg::msgs14910& push) {
    // Four parallel lists with one entry for each box. The state of a box and the state of the
    // prize beside it are independent: prizes are drawn by chance, so the first box may have
    // contained the fourth prize.
    auto& boxes = *push.mutable_box_info();
    for (int box = 1; box <= static_cast<int>(find.rows.size()); ++box) {
        const int prize = find.rows[static_cast<size_t>(box) - 1];
        boxes.add_box_id_list(box);
        boxes.add_box_state_list(find.done.contains(box));
        boxes.add_reward_id_list(prize);
        boxes.add_reward_state_list(find.won.contains(prize));
    }
}

template <class Push>
void send(Peer& peer, int key, const Find& find) {
    Push push;
    push.set_level_config_id(key / kIndexes);
    push.set_event_index(key % kIndexes);
    push.set_state(1);
    describe(find, push);
    peer.send(push);
}

const Rule event([](Peer& peer, const msg::msgc14904& request, msg::msgs14904&) {
    const int key = keyOf(request);
    // Uses relicsOf() instead of enter(), because looking at an event changes nothing in it.
    const Find* find = findIn(relicsOf(peer).events, key);
    if (!find) refuse(kNoEvent);
    // The order must follow the values of ExpEventTarget, which start at 1. A new kind needs an
    // entry here as well as a case in makeFind().
    constexpr void (*kPushes[])(Peer&, int, const Find&) = {
        send<msg::msgs14905>, send<msg::msgs14906>, send<msg::msgs14907>, send<msg::msgs14908>, send<msg::msgs14910>};
    kPushes[static_cast<int>(find->kind) - 1](peer, key, *find);
});

const Rule offer([](Peer& peer, const msg::msgc14911& request, msg::msgs14911&) {
    Relics& relics = enter(peer);
    const auto& row = *RemainsPushConfig::find(findFor(relics, request, ExpEventTarget::kPush).rows.front());
    // Any other choice declines the offer. The event disappears in both cases, but if the player
    // can't pay, the request ends here and the offer remains.
    if (request.choose() == 1) {
        refuseIf(spend(peer, row.turn_in));
        giveItems(peer, row.reward);
    }
    relics.events.erase(keyOf(request));
});

const Rule answer([](Peer& peer, const msg::msgc14912& request, msg::msgs14912& reply) {
    constexpr int kRight = 1, kWrong = 2;
    Relics& relics = enter(peer);
    Find& quiz = findFor(relics, request, ExpEventTarget::kQuestion);
    // Removes the question before the answer is judged, so a wrong answer can't be repeated. It
    // also refuses questions that don't belong to this event or were answered before.
    if (std::erase(quiz.rows, request.question_id()) == 0) refuse(kNoEvent);
    const auto& row = *RemainsQuestionBankConfig::find(request.question_id());
    reply.set_result(row.correct_answer == request.choose() ? kRight : kWrong);
    if (reply.result() == kRight) giveItems(peer, row.reward);
    if (quiz.rows.empty()) relics.events.erase(keyOf(request));
});

bool meets(const msg::msghero& hero, ExpCondType type, int value) {
    constexpr int kPhases = 5;
    switch (type) {
        case ExpCondType::kLevel: return hero.level() >= value;
        // Five steps of `starlv` make one star here, rounded down: 14 counts as two stars.
        case ExpCondType::kStar: return hero.starlv() / kPhases >= value;
        case ExpCondType::kQuality: return hero.quality() >= value;
        case ExpCondType::kCountry: return HeroConfig::find(hero.type_id())->country == value;
        case ExpCondType::kId: return hero.type_id() == value;
    }
    // A condition of an unknown type counts as met.
    return true;
}

const Rule explore([](Peer& peer, const msg::msgc14913& request) {
    constexpr CaveSubEvent kOutcomes[] = {CaveSubEvent::kRecluse, CaveSubEvent::kReward, CaveSubEvent::kBleeding,
                                          CaveSubEvent::kDeath};
    constexpr double kBled = 0.7;
    Relics& relics = enter(peer);
    Find& cave = findFor(relics, request, ExpEventTarget::kCave);
    // The cave has been explored and the hermit is waiting. A second visit would replace his gift
    // with another outcome.
    if (cave.outcome != CaveSubEvent::kUnknown) refuse(kNoEvent);
    const auto& row = *RemainsCaveConfig::find(cave.rows.front());
    const msg::msghero& hero = fighterOf(peer, request.card_id());
    const double share = valueIn(relics.heroes, hero.id(), 1.0);
    if (share <= 0) refuse(kFallen);
    for (const auto& [type, value] : row.hero_condition) {
        if (!meets(hero, static_cast<ExpCondType>(type), value)) refuse(kUnfit);
    }
    // The outcomes follow each other in the order of the array, counted over all caves of the
    // week, so the fifth cave has a hermit like the first. The counter moves on after the last
    // refusal, so a failed attempt doesn't skip an outcome.
    const CaveSubEvent outcome = kOutcomes[relics.caves++ % std::ssize(kOutcomes)];
    msg::msgs14913 reply;
    reply.set_level_config_id(request.level_config_id());
    reply.set_event_index(request.event_index());
    reply.set_card_id(hero.id());
    reply.set_hole_event_id(static_cast<int>(outcome));
    if (outcome == CaveSubEvent::kRecluse) {
        cave.outcome = outcome;  // the event stays, because the player can still take the hermit's gift
    } else {
        // Bleeding and death can bring a reward too, since getReward() is asked for each outcome.
        giveItems(peer, row.getReward(outcome));
        // `cave` refers to the erased entry and must not be used after this.
        relics.events.erase(keyOf(request));
    }
    peer.send(reply);
    // Takes 30 percent of what the hero still has: 0.8 becomes 0.56. Bleeding therefore wounds but
    // never kills. Both changes are sent after the reply.
    if (outcome == CaveSubEvent::kBleeding) setHero(peer, hero.id(), share * kBled);
    if (outcome == CaveSubEvent::kDeath) setHero(peer, hero.id(), 0);
});

const Rule hermit([](Peer& peer, const msg::msgc14914& request, msg::msgs14914&) {
    Relics& relics = enter(peer);
    // The gift must be taken before the event is erased, because it is read from there.
    giveItems(peer, takeHermitsGift(findFor(relics, request, ExpEventTarget::kCave)));
    relics.events.erase(keyOf(request));
});

const Rule purchase([](Peer& peer, const msg::msgc14915& request) {
    constexpr int kForAny = 10, kDiamondsAPoint = 10;
    Find& merchant = findFor(enter(peer), request, ExpEventTarget::kMystery);
    // The request names the goods by their `position` in the table and not by the id, while `rows`
    // and `done` use ids.
    const auto goods = std::ranges::find_if(
        merchant.rows, [&](int id) { return RemainsBusinessmanConfig::find(id)->position == request.shop_item_id(); });
    if (goods == merchant.rows.end()) refuse(kNoEvent);
    const auto& row = *RemainsBusinessmanConfig::find(*goods);
    int& bought = merchant.done[row.id];
    if (bought >= row.buy_limit) refuse(kSoldOut);
    const auto& [currency, price] = row.cost_item;
    // Paid before the counter rises, so a purchase that fails for lack of money leaves the stock
    // and the favour unchanged.
    refuseIf(spend(peer, {{currency, price}}));
    ++bought;
    const int diamonds = currency == Item::diamond ? price : 0;
    merchant.spent += diamonds;
    // A purchase adds 10 points, and one more for each full 10 diamonds: a price of 250 diamonds
    // adds 10 + 25 = 35, and a price in another currency adds 10.
    merchant.favour = std::min(argOf("remains_favorable"), merchant.favour + kForAny + diamonds / kDiamondsAPoint);
    countMission(peer, ProgressType::kShopping);
    msg::msgs14915 reply;
    reply.set_level_config_id(request.level_config_id());
    reply.set_event_index(request.event_index());
    reply.set_shop_item_id(request.shop_item_id());
    peer.send(reply);
    giveItems(peer, {{row.shop_item.first, row.shop_item.second}});
});

const Rule prize([](Peer& peer, const msg::msgc14916& request, msg::msgs14916&) {
    Find& merchant = findFor(enter(peer), request, ExpEventTarget::kMystery);
    giveItems(peer, takePrize(merchant, RemainsSuperPrizeConfig::find(request.reward_id())));
});

const Rule openBox([](Peer& peer, const msg::msgc14917& request, msg::msgs14917& reply) {
    Find& house = findFor(enter(peer), request, ExpEventTarget::kTreasure);
    const auto opened = static_cast<int>(house.done.size());
    // Boxes are numbered from 1 to the number of prizes in the house.
    const bool isThere = request.box_index() >= 1 && request.box_index() <= static_cast<int>(house.rows.size());
    if (!isThere || house.done.contains(request.box_index())) refuse(kNoTarget);
    if (opened >= argOf("remains_treasure_opentimes")) refuse(kNoOpenings);
    std::vector<std::pair<int, int>> left;
    // Prizes already won are left out and the rest have equal weights, so the choice of the box
    // has no influence on the prize. Each opened box adds one prize to `won`, so as long as a box
    // is closed, a prize is left to draw.
    for (const int id : house.rows) {
        if (!house.won.contains(id)) left.emplace_back(id, 1);
    }
    reply.set_reward_id(drawByWeight(left));
    const auto& [item, count] = RemainsTreasureConfig::find(reply.reward_id())->treasure;
    // The first box is free, and each further one costs a key. The payment comes before the box
    // and the prize are marked, so without a key nothing is used up.
    if (opened > 0) refuseIf(spend(peer, {{argOf("remains_treasure_key"), 1}}));
    house.done[request.box_index()] = 1;
    house.won.insert(reply.reward_id());
    giveItems(peer, {{item, count}});
});

// ---------------------------------------------------------------- for developers

// "relics 2 3" starts the second chapter with three guards defeated. The fifth guard is the boss.
const Command chapter("relics", [](Peer& peer, int number, int beaten) {
    if (!RemainsLevelConfig::find(number)) refuse(kNoCommand);
    Relics& relics = relicsOf(peer);
    relics.chapter = number;
    // Drops the events without sending any prizes, unlike goOn().
    relics.events.clear();
    std::vector<int> guards = relics.row().guards;
    guards.push_back(relics.row().boss);
    // Gives every guard of the chapter an entry, so that old losses are overwritten. With 3, the
    // positions 0 to 2 are defeated and the rest have all their soldiers. No events appear and
    // `beaten` stays as it was, because beat() isn't called.
    for (size_t i = 0; i < guards.size(); ++i) relics.guards[guards[i]] = static_cast<int>(i) < beaten ? 0 : 1;
    tell(peer);
});

// "relic_event 4 0" adds an event of the fourth kind in the place of the first guard, who must be defeated. The second
// number selects the rows of the event's table.
const Command leaves("relic_event", [](Peer& peer, int kind, int turn) {
    Relics& relics = relicsOf(peer);
    const int guard = relics.row().guards.front();
    if (relics.isStanding(guard) || !RemainsEventConfig::find(kind)) refuse(kNoCommand);
    // Looks for the first free number, so events that the guard already left aren't replaced.
    int index = 1;
    while (relics.events.contains(keyOf(guard, index))) ++index;
    // The right side of an assignment is evaluated first, so if makeFind() refuses, no empty event
    // remains in the map.
    relics.events[keyOf(guard, index)] = makeFind(static_cast<ExpEventTarget>(kind), turn);
    tell(peer);
});

// "relic_hero 10001 50" sets the remaining soldiers of a hero to 50 percent.
const Command wounds("relic_hero", [](Peer& peer, int heroId, int percent) {
    for (const msg::msghero& hero : heroesOf(peer)) {
        // Picks the first hero of this type. Dividing by 100.0 keeps the fraction, so 50 becomes
        // 0.5.
        if (hero.type_id() == heroId) return setHero(peer, hero.id(), percent / 100.0);
    }
    refuse(kNoCommand);
});

}  // namespace
