/*
 * Fills, moves, opens and closes a hero's passive skill slots. A hero holds two parallel lists:
 * pos has the slot numbers, and skill_id_list has the skill at the same index, with 0 for an open
 * but empty slot. Code that adds or drops a slot must change both lists together. The rules check
 * the request, take the payment and then change the hero, so a refused request leaves him as he
 * was. Counters of earlier transfers and closings set the price of the next one.
 */
#include <algorithm>
#include <map>

#include "Metadatas/ArgConfig.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Hero.pb.h"
#include "proto/hero2.pb.h"
#include "shared/heroes/PsvSkillTables.h"
#include "shared/heroes/SoltCost.h"

// The passive skills of heroes: learning them from skill books, transferring them to another hero, and their slots. The
// server sends the changed bag and heroes before the reply. When slots are closed, it sends only the bag, and the
// client updates the hero itself.

namespace {

constexpr int kCannotLearn = 10418, kCannotOpen = 10419, kSlotClosed = 10426, kNothingToClose = 10437;

struct SkillScore {
    int64_t score = 0;  // rises when a new skill replaces an advanced (高级) or unique (无双) one
    SAVED_AS("SkillScore", score);
};

// When the score is full, the lord gets a skill book of his choice.
void addSkillScore(Peer& peer, int points) {
    constexpr int kBookOfChoice = 9106;  // row of ItemConfig
    int64_t& score = peer.role().state<SkillScore>().score;
    score += points;
    const int64_t full = argOf("skill_jifen_limit");
    if (score < full) return;
    // The remainder counts toward the next book: with a limit of 100, a score of 95 that gains 12
    // leaves 7. One subtraction is enough as long as the limit is at least 12, the most points
    // that one call adds.
    score -= full;
    giveItems(peer, {{kBookOfChoice, 1}});
}

bool knows(const msg::msghero& hero, int64_t skillId) { return std::ranges::count(hero.skill_id_list(), skillId) > 0; }

// Returns the price for keeping a locked skill while the hero learns another one.
ItemCounts lockCostOf(Peer& peer) {
    const std::vector<double> item = ArgConfig::getList("skill_lock_item"),
                              price = ArgConfig::getList("skill_lock_item_cost");
    const int id = static_cast<int>(item.at(0));
    const auto count = static_cast<int64_t>(item.at(1));
    // There is no mixed payment. If 2 pieces are needed and the lord has 1, he keeps it and pays
    // twice the unit price in the other currency.
    if (countOf(peer, id) >= count) return {{id, count}};
    return {{static_cast<int>(price.at(0)), static_cast<int64_t>(price.at(1)) * count}};
}

const Rule learn([](Peer& peer, const msg::msgc10418& request, msg::msgs10418& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    const int bookId = static_cast<int>(request.item_type_id());
    const auto book = PassiveSkillConfig::find(bookId);
    // Counts the lord's heroes who know this skill, because equipment_num limits how many of them
    // can have it.
    const auto learners =
        std::ranges::count_if(heroesOf(peer), [bookId](const auto& other) { return knows(other, bookId); });
    std::vector<int> places, free;
    // Both hold indexes into the hero's lists, not slot numbers. The locked slot is in neither, so
    // its skill can't be replaced. An empty slot is preferred, and a known skill is overwritten
    // only if `free` is empty.
    for (int i = 0; i < hero.pos_size(); ++i) {
        if (hero.pos(i) == request.lock_pos()) continue;
        places.push_back(i);
        if (hero.skill_id_list(i) == 0) free.push_back(i);
    }
    if (!book || places.empty() || knows(hero, bookId) || learners >= book->equipment_num) refuse(kCannotLearn);
    ItemCounts costs{{bookId, 1}};
    if (request.lock_pos() > 0) std::ranges::copy(lockCostOf(peer), std::back_inserter(costs));
    refuseIf(spend(peer, costs));

    const int place = randomOf(free.empty() ? places : free);
    const auto replaced = PassiveSkillTakeConfig::find(hero.skill_id_list(place));
    if (replaced && replaced->quality >= 2) addSkillScore(peer, randomBetween(5, 12));
    hero.set_skill_id_list(place, bookId);
    pushHero(peer, hero);
    countMission(peer, ProgressType::kSkillLearned);
    reply.set_skill_pos(static_cast<int>(hero.pos(place)));
});

const Rule score([](Peer& peer, const msg::msgc10444&, msg::msgs10444& reply) {
    reply.set_score(peer.role().state<SkillScore>().score);
});

const Rule openSlot([](Peer& peer, const msg::msgc10419& request, msg::msgs10419&) {
    msg::msghero& hero = needHero(peer, request.card_id());
    const auto row = soltOf<PassiveSoltConfig>(hero, request.skill_pos());
    if (std::ranges::count(hero.pos(), request.skill_pos()) > 0) refuse(kCannotOpen);
    payForSolt(peer, hero, row, kCannotOpen);
    hero.add_pos(request.skill_pos());
    hero.add_skill_id_list(0);
    pushHero(peer, hero);
});

// The first transfer of a week is free. Later ones cost an item or, without it, diamonds.
ItemCounts transferCostOf(Peer& peer) {
    constexpr int kScroll = 130;  // row of ItemConfig
    const int times = thisWeek<SkillMoves>(peer).times;
    if (times == 0) return {};
    if (countOf(peer, kScroll) > 0) return {{kScroll, 1}};
    return {{Item::diamond, ChangeSkillConfig::priceAfter(times)}};
}

const Rule moveSkills([](Peer& peer, const msg::msgc10423& request, msg::msgs10423&) {
    msg::msghero &source = needHero(peer, request.source_cardid()), &target = needHero(peer, request.target_cardid());
    // The slot number is the key because the same slot can stand at different indexes in the two
    // heroes.
    std::map<int64_t, int64_t> skills;  // by slot
    for (int i = 0; i < source.pos_size(); ++i) {
        if (source.skill_id_list(i) > 0) skills[source.pos(i)] = source.skill_id_list(i);
    }
    const auto isOpen = [&](const auto& skill) { return std::ranges::count(target.pos(), skill.first) > 0; };
    // Without the comparison of addresses, a transfer from a hero to himself would write his
    // skills and then erase them below.
    if (&source == &target || skills.empty() || !std::ranges::all_of(skills, isOpen)) refuse(kSlotClosed);
    refuseIf(spend(peer, transferCostOf(peer)));
    ++thisWeek<SkillMoves>(peer).times;
    // A slot for which the source has no skill becomes 0, because operator[] adds a zero for a
    // missing key. With skill A in slot 1 and B in slot 3, a target with the slots 1, 2 and 3 ends
    // with A, 0, B and loses its own skills.
    for (int i = 0; i < target.pos_size(); ++i) target.set_skill_id_list(i, skills[target.pos(i)]);
    for (int64_t& skill : *source.mutable_skill_id_list()) skill = 0;
    msg::msgs10407 push;  // one message for both heroes
    *push.add_hero_list() = source;
    *push.add_hero_list() = target;
    peer.send(push);
});

const Rule closeSlots([](Peer& peer, const msg::msgc10437& request, msg::msgs10437& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    std::map<int, int64_t> returns;
    // The result is built in a copy, so that the hero stays unchanged if there is nothing to close
    // or the payment fails.
    msg::msghero after = hero;
    after.clear_pos();
    after.clear_skill_id_list();
    for (int i = 0; i < hero.pos_size(); ++i) {
        if (hero.skill_id_list(i) > 0) {
            after.add_pos(hero.pos(i));
            after.add_skill_id_list(hero.skill_id_list(i));
        } else if (const auto row = soltOf<PassiveSoltConfig>(hero, hero.pos(i))) {
            // Returns for the same item are added up over the closed slots. An empty slot without
            // a row is closed too, but returns nothing.
            for (const auto& [id, count] : SoltCost::ofClosing(*row, static_cast<int>(hero.type_id())))
                returns[id] += count;
        }
    }
    if (after.pos_size() == hero.pos_size()) refuse(kNothingToClose);
    msg::msgs10400& list = heroListOf(peer);
    refuseIf(spend(peer, {{Item::diamond, ResetSkillConfig::priceAfter(list.skill_pos_reset_times())}}));
    list.set_skill_pos_reset_times(list.skill_pos_reset_times() + 1);
    hero = after;
    const ItemCounts items(returns.begin(), returns.end());
    giveItems(peer, items);
    describe(items, *reply.mutable_reward_list());
});

}  // namespace

// Checks the conditions of a slot and takes the price for opening it. The caller passes the row
// that it looked up and its own error code, which also answers a missing row. Conditions of kinds
// other than level and star are ignored.
void payForSolt(Peer& peer, const msg::msghero& hero, Found<SoltRow> row, int refusal) {
    enum {
        kLevel = 1,
        kStar = 2
    };
    if (!row) refuse(refusal);
    for (const auto& [kind, value] : row->condition) {
        if ((kind == kLevel && hero.level() < value) || (kind == kStar && hero.starlv() < value)) refuse(refusal);
    }
    refuseIf(spend(peer, SoltCost::ofOpening(*row, static_cast<int>(hero.type_id()))));
}
