/*
 * Runs the campaign: fights, sweeps, resets, star boxes and visits to heroes. The normal and the
 * elite campaign share their code through templates, whose parameter Normal or Elite selects the
 * tables and the offset of the saved keys. Progress is kept in Campaign, and attempts and resets
 * in Day. Actions on a stage first go through isOpen() or refusal(), and only then are costs taken
 * and results stored.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "battle/LineUps.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Copy.pb.h"
#include "shared/campaigns/StageTables.h"

// The campaign with its normal and elite stages. The server sends changes of the bag, the stamina and the stages before
// the reply to a fight.

namespace {

// The tables of the normal and the elite campaign. Both number their stages and chapters from 1. In the saved data, the
// elite ones have higher keys.
struct Normal {
    using Stage = StageConfig;
    using Chapter = StageChapterConfig;
    using Reset = StageResetConfig;
    // These offsets are added to the ids of the tables before anything is saved.
    static constexpr int kStageKey = 0, kChapterKey = 0;
};
struct Elite {
    using Stage = StageEliteConfig;
    using Chapter = StageEliteBoxConfig;
    using Reset = StageEliteResetConfig;
    // Elite stage 12 is saved as 1012 and elite chapter 3 as 103. The keys stay distinct as long
    // as the normal campaign has at most 1000 stages and 100 chapters.
    static constexpr int kStageKey = 1000, kChapterKey = 100;
};

struct Tries {
    // `made` goes back to 0 with a reset, while `resets` counts on, because it determines the
    // price of the next one.
    int made = 0, resets = 0;
    FIELDS(made, resets);
};
struct Campaign {
    std::map<int, int> stars;             // by key of the stage
    std::set<std::pair<int, int>> boxes;  // opened boxes: key of the chapter, number of the box
    std::map<int, std::set<int>> visits;  // positions of the visited heroes, by chapter
    google::protobuf::RepeatedField<int64_t> lineUp;
    int heroes = 0;  // number of the lord's heroes at the last call of placeNewHeroes()
    SAVED_AS("Campaign", stars, boxes, visits, lineUp, heroes);
};
struct Day {
    // Uses the same keys as Campaign::stars.
    std::map<int, Tries> tries;
    SAVED_AS("Day", tries);
};

// Returns the saved progress and fills the line-up if it is empty. Use this function instead of
// reading the state directly, so that the line-up is there.
Campaign& stateOf(Peer& peer) {
    Campaign& state = peer.role().state<Campaign>();
    // A new lord's line-up contains his first heroes, at most six.
    constexpr int kPlaces = 6;
    // This also applies if the player saved an empty list: the next call fills it again. A list of
    // zeros isn't empty and stays as it is.
    if (state.lineUp.empty()) {
        for (const msg::msghero& hero : heroesOf(peer)) {
            if (hero.primary() == 0 && state.lineUp.size() < kPlaces) state.lineUp.Add(hero.id());
        }
        // The zeros mark free positions. placeNewHeroes() looks for them.
        state.lineUp.Resize(kPlaces, 0);
    }
    return state;
}

template <class Set>
int starsOf(Peer& peer, int stageId) {
    return valueIn(stateOf(peer).stars, Set::kStageKey + stageId);
}
// Returns a reference for changing the numbers, and creates the entry if it is missing.
// sendState() only reads, so it uses valueIn() instead.
template <class Set>
Tries& triesOf(Peer& peer, int stageId) {
    return peer.role().today<Day>().tries[Set::kStageKey + stageId];
}

// Sends the whole state of both campaigns, not just what has changed. For each chapter it goes
// through all stages of the table and picks out those that belong to it.
void sendState(Peer& peer) {
    const Campaign& state = stateOf(peer);
    const Day& day = peer.role().today<Day>();
    msg::msgs10700 reply;
    // The first parameter has no content. Its type alone tells the lambda which tables and keys to
    // use.
    const auto add = [&]<class Set>(Set, auto& chapters) {
        for (const auto& row : Set::Chapter::rows()) {
            msg::msgchapter& chapter = *chapters.Add();
            chapter.set_chapter_id(row.id);
            for (const auto& [key, level] : state.boxes) {
                // The saved keys contain the offset, so normal chapter 3 doesn't pick up the boxes
                // of elite chapter 3, which have key 103.
                if (key == Set::kChapterKey + row.id) chapter.add_reward_list(level);
            }
            for (const auto& stage : Set::Stage::rows()) {
                if (stage.chapter_id != row.id) continue;
                const Tries tries = valueIn(day.tries, Set::kStageKey + stage.id);
                msg::msgcopy& copy = *chapter.add_copy_list();
                copy.set_copy_id(stage.id);
                copy.set_star(starsOf<Set>(peer, stage.id));
                copy.set_challenge_time(tries.made);
                copy.set_reset_time(tries.resets);
            }
        }
    };
    add(Normal(), *reply.mutable_chapter_list());
    add(Elite(), *reply.mutable_elite_chapter_list());
    *reply.mutable_card_list() = state.lineUp;
    for (const auto& [chapter, heroes] : state.visits) {
        msg::msgscardvist& visits = *reply.add_cardvisit_list();
        visits.set_copy_id(chapter);
        for (const int pos : heroes) visits.add_visit_index_list(pos);
        visits.set_times(static_cast<int>(heroes.size()));
    }
    reply.set_last_refresh_time(now());
    peer.send(reply);
}

// Puts new heroes into the free positions of the line-up.
void placeNewHeroes(Peer& peer) {
    Campaign& state = stateOf(peer);
    const auto& heroes = heroesOf(peer);
    // Stores the new number in any case, even if nothing is placed. If the number was 4 and is now
    // 6, the heroes at index 4 and 5 are the new ones. This relies on new heroes being appended to
    // the end of the list.
    const int known = std::exchange(state.heroes, heroes.size());
    // A known number of 0 means that this is the first call. The heroes who are already there then
    // don't count as new.
    if (known == 0 || known >= heroes.size()) return;
    bool hasChanged = false;
    for (int i = known; i < heroes.size(); ++i) {
        const auto place = std::ranges::find(state.lineUp, 0);
        if (place == state.lineUp.end()) break;
        *place = heroes[i].id();
        hasChanged = true;
    }
    if (hasChanged) sendState(peer);
}

const RoleRule login([](Peer& peer) { sendState(peer); }, placeNewHeroes);
const Rule asked([](Peer& peer, const msg::msgc10700&) { sendState(peer); });

const Rule saving([](Peer& peer, const msg::msgc10702& request, msg::msgs10702&) {
    // Has to come before the assignment, so that a refused line-up doesn't replace the saved one.
    checkLineUp(peer, {request.card_list().begin(), request.card_list().end()});
    stateOf(peer).lineUp = request.card_list();
});

// A stage is open if the lord has the level and has stars in the stage before it. The first stage
// has no predecessor and needs only the level. An elite stage also needs its unlock_stage to be
// open in the normal campaign, but no stars there.
template <class Set>
bool isOpen(Peer& peer, Found<typename Set::Stage> stage) {
    if (!stage || peer.role().info.level() < stage->level_limit) return false;
    // For Normal, this branch isn't compiled, which ends the recursion of the template.
    if constexpr (std::is_same_v<Set, Elite>) {
        if (!isOpen<Normal>(peer, StageConfig::find(stage->unlock_stage))) return false;
    }
    return !Set::Stage::find(stage->id - 1) || starsOf<Set>(peer, stage->id - 1) > 0;
}

// Returns why the lord can't fight for a stage, or 0 if he can.
template <class Set>
int refusal(Peer& peer, Found<typename Set::Stage> stage) {
    // Must be the first check: it also catches a stage that doesn't exist, and the lines below
    // dereference `stage`.
    if (!isOpen<Set>(peer, stage)) return kStageClosed;
    if (triesOf<Set>(peer, stage->id).made >= stage->challenge_times) return kNoTries;
    return attrOf(peer, PlayerAttr::power) < stage->power_cost ? kPowerLack : 0;
}

// Takes the stamina and counts the attempt without checking either. Callers must have got 0 from
// refusal() right before.
template <class Set>
void pay(Peer& peer, const StageRow& stage) {
    setAttrs(peer, {{PlayerAttr::power, attrOf(peer, PlayerAttr::power) - stage.power_cost}});
    ++triesOf<Set>(peer, stage.id).made;
}

// Fights for a stage with the saved line-up. The fight comes before pay(), so a line-up that
// fightersOf() refuses costs nothing. A lost fight costs the same stamina and attempt as a
// victory, but gives no items or stars.
template <class Set>
void challenge(Peer& peer, int stageId, auto& reply) {
    const auto stage = Set::Stage::find(stageId);
    refuseIf(refusal<Set>(peer, stage));
    Campaign& state = stateOf(peer);
    // The opponent's id is 1000 plus this key: 1012 for normal stage 12, and 2012 for elite stage
    // 12.
    const int key = Set::kStageKey + stageId;
    *reply.mutable_report() = fight(fightersOf(peer, state.lineUp), foe(peer, 1000 + key));
    reply.set_win(reply.report().state() == 1);
    const ItemCounts items = reply.win() ? dropsOf(stage->drop_id) : ItemCounts();
    pay<Set>(peer, *stage);
    if (reply.win()) {
        reply.set_star(starsFor(reply.report()));
        int& stars = state.stars[key];
        // A worse result doesn't lower the saved one: after three stars, a victory with one star
        // leaves three. The reply still shows the stars of this fight.
        stars = std::max(stars, reply.star());
        giveItems(peer, items);
        describe(items, *reply.mutable_item());
        countMission(peer, ProgressType::kStageWon, key);
    }
    reply.mutable_copy()->set_copy_id(stageId);
    reply.mutable_copy()->set_star(reply.star());
    reply.mutable_copy()->set_win(reply.win());
    // Comes after all changes, so that the client receives the new stars and attempts.
    sendState(peer);
}
const Rule normalFight([](Peer& peer, const msg::msgc10701& request, msg::msgs10701& reply) {
    challenge<Normal>(peer, request.copy_id(), reply);
});
const Rule eliteFight([](Peer& peer, const msg::msgc10708& request, msg::msgs10708& reply) {
    challenge<Elite>(peer, request.copy_id(), reply);
});
const Rule skipping([](Peer&, const msg::msgc10704&, msg::msgs10704&) {});  // every player can skip the replay

// Wins a stage up to ten times without a fight, which requires three stars in it. Each run costs
// as much as a normal fight and draws its own items.
template <class Set>
void sweep(Peer& peer, int stageId, auto& reply) {
    constexpr int kMax = 10, kAllStars = 3;
    const auto stage = Set::Stage::find(stageId);
    refuseIf(refusal<Set>(peer, stage));
    if (starsOf<Set>(peer, stageId) < kAllStars) refuse(kConditionNotMet);
    ItemCounts all;
    // The conditions are checked again before each run, because pay() changes them. With three
    // attempts left but stamina for two, there are two runs. The check above guarantees at least
    // one.
    for (int run = 1; run <= kMax && refusal<Set>(peer, stage) == 0; ++run) {
        const ItemCounts items = dropsOf(stage->drop_id);
        pay<Set>(peer, *stage);
        auto& record = *reply.add_award_all_list();
        record.set_times(run);
        describe(items, *record.mutable_award_list());
        all.insert(all.end(), items.begin(), items.end());
    }
    // The items of all runs are given together, while the reply lists them run by run.
    giveItems(peer, all);
    reply.set_challenge_time(triesOf<Set>(peer, stageId).made);
    countMission(peer, ProgressType::kStageWon, Set::kStageKey + stageId, reply.award_all_list_size());
}
const Rule normalSweep([](Peer& peer, const msg::msgc10706& request, msg::msgs10706& reply) {
    sweep<Normal>(peer, request.stage_id(), reply);
});
const Rule eliteSweep([](Peer& peer, const msg::msgc10710& request, msg::msgs10710& reply) {
    sweep<Elite>(peer, request.stage_id(), reply);
});

template <class Set>
void reset(Peer& peer, int stageId, auto& reply) {
    if (!isOpen<Set>(peer, Set::Stage::find(stageId))) refuse(kStageClosed);
    // A reference, so the assignment below changes the saved numbers directly.
    Tries& tries = triesOf<Set>(peer, stageId);
    if (tries.resets >= privilegeOf(peer, Privilege::kStageFightResetTimes)) refuse(kNoTries);
    // The price depends on the resets made so far. The payment has to come before the change of
    // `tries`: if it is refused, the attempts stay used.
    refuseIf(spend(peer, {{Item::diamond, mustExist(stepOf(Set::Reset::rows(), tries.resets)).reset_cost}}));
    tries = {.made = 0, .resets = tries.resets + 1};
    reply.set_challenge_time(0);
    reply.set_reset_time(tries.resets);
}
const Rule normalReset([](Peer& peer, const msg::msgc10707& request, msg::msgs10707& reply) {
    reset<Normal>(peer, request.stage_id(), reply);
});
const Rule eliteReset([](Peer& peer, const msg::msgc10711& request, msg::msgs10711& reply) {
    reset<Elite>(peer, request.stage_id(), reply);
});

// Opens one of the three star boxes of a chapter. Unlike in a fight, the reply is sent before the
// items are given, so the handlers below have no reply parameter.
template <class Set, class Reply>
void openBox(Peer& peer, int chapterId, int level) {
    const auto chapter = Set::Chapter::find(chapterId);
    // The limits for `level` also protect the access to the tables, where box 1 has index 0.
    if (!chapter || level < 1 || level > 3) refuse(kNotEarned);
    int stars = 0;
    for (const auto& stage : Set::Stage::rows()) {
        // Adds up the best results of all stages in the chapter.
        if (stage.chapter_id == chapterId) stars += starsOf<Set>(peer, stage.id);
    }
    const auto place = static_cast<size_t>(level - 1);
    const bool isReached = stars >= chapter->reward_starlv.at(place);
    // emplace() checks and marks the box in one step: `second` is false if it was already open.
    // Because of the ||, a box whose stars aren't reached isn't marked.
    if (!isReached || !stateOf(peer).boxes.emplace(Set::kChapterKey + chapterId, level).second) refuse(kNotEarned);
    const ItemCounts items = poolOf(chapter->drop_id.at(place));
    Reply reply;
    reply.set_chapter_id(chapterId);
    reply.set_index(level);
    describe(items, *reply.mutable_item_list());
    peer.send(reply);
    giveItems(peer, items);
    countMission(peer, ProgressType::kStarBox);
}
const Rule normalBox([](Peer& peer, const msg::msgc10703& request) {
    openBox<Normal, msg::msgs10703>(peer, request.chapter_id(), request.index());
});
const Rule eliteBox([](Peer& peer, const msg::msgc10709& request) {
    openBox<Elite, msg::msgs10709>(peer, request.chapter_id(), request.index());
});

// The player visits a random hero of a chapter whom he hasn't visited yet.
const Rule visit([](Peer& peer, const msg::msgc10705& request, msg::msgs10705& reply) {
    const auto chapter = StageChapterConfig::find(request.copy_id());
    if (!chapter || chapter->diamond_cost.empty()) refuse(kStageClosed);
    Campaign& state = stateOf(peer);
    for (const StageConfig& stage : StageConfig::rows()) {
        // Every stage of the chapter needs an entry in `stars`, which a victory creates.
        if (stage.chapter_id == request.copy_id() && !state.stars.contains(stage.id)) refuse(kStageClosed);
    }
    // Positions count from 1, as in the saved visits and the reply, but the list of the table from
    // 0.
    const auto heroAt = [chapter](int pos) { return chapter->heor_list[static_cast<size_t>(pos - 1)][0]; };
    // Must be read before the next line, because the access with [] creates an entry for this
    // chapter.
    const bool isFirstOfAll = state.visits.empty();
    std::set<int>& visited = state.visits[request.copy_id()];
    std::vector<int> left;
    for (int pos = 1; pos <= static_cast<int>(chapter->heor_list.size()); ++pos) {
        // Positions whose hero isn't in HeroConfig can't be drawn.
        if (!visited.contains(pos) && HeroConfig::find(heroAt(pos))) left.push_back(pos);
    }
    if (left.empty()) refuse(kConditionNotMet);
    std::vector<int> strangers;
    std::ranges::copy_if(left, std::back_inserter(strangers), [&](int pos) {
        return std::ranges::count(heroesOf(peer), heroAt(pos), &msg::msghero::type_id) == 0;
    });
    // On his very first visit, the lord gets a hero whom he doesn't have yet, if there is one.
    if (isFirstOfAll && !strangers.empty()) left = strangers;
    // The price depends on the visits made in this chapter: the first visit costs the first entry,
    // the second visit the second.
    const int64_t price = chapter->diamond_cost.at(visited.size());
    // Payment comes before the draw, so a lord with too few diamonds gets no hero and the visit
    // isn't recorded. A price of 0 skips the payment.
    refuseIf(price > 0 ? spend(peer, {{Item::diamond, price}}) : 0);
    const int pos = randomOf(left);
    visited.insert(pos);
    const int heroId = heroAt(pos);
    addHero(peer, heroId);
    reply.set_card_id(heroId);
    reply.set_card_index(pos);
    reply.set_time(static_cast<int>(visited.size()));
});

// "stages 12 3" gives the first 12 stages three stars each, and "stages 1012 3" the first 12 elite stages. "stages 120
// 3 1" also marks the boxes of their chapters as opened.
const Command stages("stages", [](Peer& peer, int last, int stars, int boxes) {
    // The size of the number selects the campaign: 1000 is still a normal stage, 1001 the first
    // elite stage.
    const bool isElite = last > Elite::kStageKey;
    const int first = isElite ? Elite::kStageKey : Normal::kStageKey;
    for (int id = 1; first + id <= last; ++id) {
        const auto stage = StageConfig::find(id);
        // Ends the loop if the number is higher than the number of stages.
        if (!stage) break;
        // Overwrites the saved stars, so unlike a fight, the command can also lower them.
        stateOf(peer).stars[first + id] = stars;
        const int chapter = (isElite ? Elite::kChapterKey : Normal::kChapterKey) + stage->chapter_id;
        for (int level = 1; boxes > 0 && level <= 3; ++level) stateOf(peer).boxes.emplace(chapter, level);
    }
    sendState(peer);
});

}  // namespace
