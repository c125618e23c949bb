#include <algorithm>

#include "ServerTables.h"
#include "activities/Activities.h"
#include "heroes/Heroes.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Activity.pb.h"
#include "shared/activities/ActivityTypes.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemIds.h"

// Recruiting for a limited time (限时招募). The lord is offered an exclusive hero. When he recruits another hero, his
// favour grows, and the exclusive hero becomes more likely.

namespace {

constexpr int kId = NewActivityType::kLimitRecruit, kMaxFavours = 100, kMaxRecruits = 5;
constexpr int kPrice = 350, kOtherHero = 120;
constexpr int kNobodyElse = 12017;  // error code: the lord has all other exclusive heroes

const Activity recruiting({.id = kId, .window = byCalendar});

struct LimitRecruit {
    int heroId = 0;  // 0: not chosen yet, or the lord has all exclusive heroes
    int favours = 0, recruits = 0;
    SAVED_AS("LimitRecruit", heroId, favours, recruits);
    void fitTables() {
        if (!LimitRecruitConfig::find(heroId)) heroId = 0;
    }
};

bool isOwned(Peer& peer, int heroId) { return std::ranges::count(heroesOf(peer), heroId, &msg::msghero::type_id) > 0; }

// Returns an exclusive hero whom the lord doesn't have, but not `except`. 0: there is none.
int chooseHero(Peer& peer, int except) {
    std::vector<std::pair<int, int>> heroes;
    for (const LimitRecruitConfig& row : LimitRecruitConfig::rows()) {
        if (!row.orange || row.fe_weight == 0 || row.id == except || isOwned(peer, row.id)) continue;
        heroes.emplace_back(row.id, row.fe_weight);
    }
    return drawByWeight(heroes);
}

LimitRecruit& stateOf(Peer& peer) {
    if (!isRunning(peer, kId)) refuse(kConditionNotMet);
    LimitRecruit& state = stateIn<LimitRecruit>(peer, kId);
    // If the lord gets the offered hero elsewhere, the offer stays until he has all exclusive heroes.
    if (state.heroId == 0 || (isOwned(peer, state.heroId) && chooseHero(peer, state.heroId) == 0))
        state.heroId = chooseHero(peer, 0);
    return state;
}

// Draws a hero. The probability of the exclusive hero is `favours` percent, but at least 3.
int recruit(const LimitRecruit& state) {
    constexpr int kAtLeast = 3;
    if (randomBetween(1, kMaxFavours) <= std::max(state.favours, kAtLeast)) return state.heroId;
    std::vector<std::pair<int, int>> heroes;
    for (const LimitRecruitConfig& row : LimitRecruitConfig::rows()) {
        if (row.re_weight > 0 && row.id != state.heroId) heroes.emplace_back(row.id, row.re_weight);
    }
    return drawByWeight(heroes);
}

const Rule info([](Peer& peer, const msg::msgc12015&, msg::msgs12015& reply) {
    const LimitRecruit& state = stateOf(peer);
    reply.set_activity_id(kId);
    reply.set_recruit_time(state.recruits);
    reply.set_favours(state.favours);
    if (state.heroId != 0) reply.add_show_card_id(state.heroId);
});

const Rule draw([](Peer& peer, const msg::msgc12016&, msg::msgs12016& reply) {
    constexpr int kFavour = 10;  // multiplied by the column `favours` of the recruited hero
    LimitRecruit& state = stateOf(peer);
    if (state.recruits >= kMaxRecruits) refuse(kConditionNotMet);
    if (state.heroId == 0) refuse(kNobodyElse);
    const int heroId = recruit(state), quality = HeroConfig::find(heroId)->quality;
    const int favour = LimitRecruitConfig::find(heroId)->favours;
    ItemCounts pieces;  // if the lord already has the hero
    if (isOwned(peer, heroId)) pieces = {{ItemId::kAnyPiece, UniversalConfig::of(quality)->conversion_count}};
    refuseIf(spend(peer, {{Item::diamond, kPrice}}));
    ++state.recruits;
    state.favours = heroId == state.heroId ? 0 : std::min(state.favours + kFavour * favour, kMaxFavours);
    if (pieces.empty()) addHeroes(peer, {heroId});
    giveItems(peer, pieces);
    if (heroId == state.heroId) state.heroId = chooseHero(peer, heroId);
    reply.add_card_id(heroId);
    reply.set_favours(state.favours);
    reply.set_recruit_time(state.recruits);
});

const Rule otherHero([](Peer& peer, const msg::msgc12017&, msg::msgs12017& reply) {
    LimitRecruit& state = stateOf(peer);
    const int heroId = chooseHero(peer, state.heroId);
    if (heroId == 0) refuse(kNobodyElse);
    refuseIf(spend(peer, {{Item::diamond, kOtherHero}}));
    state.heroId = heroId;
    state.favours = 0;
    reply.add_card_id(state.heroId);
    reply.set_favours(0);
});

}  // namespace
