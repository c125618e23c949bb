/*
 * Raises a hero's stars by paid attempts, moves him to the next stage once those of his stage are
 * complete, and turns the result into battle strength. All progress lies in the awake message
 * inside the hero, while the rules and prices come from HeroAwak. Both growing requests read the
 * progress with awakeOf, pass needStage, check the rest, pay, and only then write to the hero, so
 * a refused request leaves his stars and stage as they were.
 */
#include <algorithm>
#include <cmath>

#include "Commands.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "platform/Random.h"
#include "proto/Awake.pb.h"
#include "shared/heroes/HeroAwak.h"
#include "shared/heroes/HeroUtil.h"

// The awakening of heroes (觉醒): star positions and stages.

namespace {

const HeroAwak& rulesOf(const msg::msghero& hero) { return HeroAwak::of(static_cast<int>(hero.type_id())); }

// Returns the stage that the hero can work on now. Refuses the request if there is none, or if he lacks stars or the
// required level.
const AwakeConfig& needStage(const msg::msghero& hero, const AwakeData& data) {
    const auto stage = rulesOf(hero).getParagraphInfor(data.level);
    const bool hasStars = hero.starlv() >= HeroUtil::kMaxStarLv * HeroUtil::kPhases;
    // data.awake is set when the last stage is finished. The stage number isn't raised then, so
    // this flag is what ends the work on the hero.
    if (!stage || data.awake || !hasStars || hero.level() < stage->awake_level) refuse(kConditionNotMet);
    return *stage;
}

// Adds an entry for the star if there is none yet. Call it only after the checks and the payment,
// or a refused request would leave an empty entry in the hero.
msg::msgcardwakestar& starIn(msg::msghero& hero, int starId) {
    auto& stars = *hero.mutable_awake()->mutable_star_list();
    const auto known = std::ranges::find(stars, starId, &msg::msgcardwakestar::star_id);
    if (known != stars.end()) return *known;
    stars.Add()->set_star_id(starId);
    return *stars.rbegin();
}

void setStage(msg::msghero& hero, int stage, bool isAwakened) {
    hero.mutable_awake()->set_level(stage);
    hero.mutable_awake()->set_awake(isAwakened);
}

const Rule awakening([](Peer& peer, const msg::msgc12300& request, msg::msgs12300& reply) {
    *reply.mutable_awake() = needHero(peer, request.card_id()).awake();
});
// The player chooses the chance of success. The price depends on the chance, and he also pays if the attempt fails.
const Rule starPosition([](Peer& peer, const msg::msgc12301& request, msg::msgs12301& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    const AwakeData data = awakeOf(hero.awake());
    const AwakeConfig& stage = needStage(hero, data);
    const int starId = request.star_id(), chance = request.success_rate();
    const auto next = rulesOf(hero).getStarInfo(starId, data.getStarLevel(starId) + 1);
    if (!next || !rulesOf(hero).isStarUnlock(data, stage.stage, starId)) refuse(kConditionNotMet);
    // The table's probability is the lower limit in percent: 0.3 allows 30 to 100.
    if (chance > 100 || chance < std::lround(next->probability * 100)) refuse(kConditionNotMet);
    ItemCounts costs = next->need_item;
    // Rounds up: 5 items at a chance of 30 cost (150 + 99) / 100 = 2.
    for (auto& [id, count] : costs) count = (count * chance + 99) / 100;
    refuseIf(spend(peer, costs));

    msg::msgcardwakestar& star = starIn(hero, starId);
    // star_lucky counts the failures since the last success. With a luckycount of 4, the fifth
    // attempt succeeds after four failures, whatever the chance is.
    const bool succeeds = star.star_lucky() >= next->luckycount || randomBetween(1, 100) <= chance;
    star.set_star_level(star.star_level() + (succeeds ? 1 : 0));
    star.set_star_lucky(succeeds ? 0 : star.star_lucky() + 1);
    if (succeeds) countMission(peer, ProgressType::kAwakeningStarLit);
    *reply.mutable_star() = star;
    reply.set_succ(succeeds);
});
const Rule awake([](Peer& peer, const msg::msgc12302& request, msg::msgs12302& reply) {
    msg::msghero& hero = needHero(peer, request.card_id());
    const AwakeData data = awakeOf(hero.awake());
    const AwakeConfig& stage = needStage(hero, data);
    if (rulesOf(hero).calculationPerFect(data, stage.stage).share < 1) refuse(kConditionNotMet);
    refuseIf(spend(peer, stage.need_item));
    const bool isLast = stage.stage == AwakdValue::ParagraphLimit;
    // The last stage keeps its number and only sets the flag.
    setStage(hero, isLast ? stage.stage : stage.stage + 1, isLast);
    *reply.mutable_awake() = hero.awake();
});

const HeroBonus strength([](Peer&, const msg::msghero& card, FightHero& hero) {
    hero.add(rulesOf(card).getAttr(awakeOf(card.awake())));
});
const HeroReset cost([](Peer&, const msg::msghero& hero) {
    const auto items = rulesOf(hero).getRebornReturn(awakeOf(hero.awake()));
    return ItemCounts(items.begin(), items.end());
});

// Command for developers: puts a hero into a stage in which all stars have their highest level.
const Command stars("stars", [](Peer& peer, int heroId, int stage) {
    // The command names the hero by his type, but changeHero needs the id of the lord's own hero.
    const msg::msghero* hero = findIn(heroesOf(peer), heroId, &msg::msghero::type_id);
    const auto row = HeroAwak::of(heroId).getParagraphInfor(stage);
    if (!hero || !row) refuse(kNoCommand);
    changeHero(peer, hero->id(), [row](msg::msghero& changed) {
        setStage(changed, row->stage, false);
        for (const int id : row->paragraph_array) starIn(changed, id).set_star_level(HeroAwak::getStarMaxLevel(id));
    });
});

}  // namespace
