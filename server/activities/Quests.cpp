/*
 * Quests and crusades go through the same states: new, running, done. A collected quest stays in
 * the list until the next drawing, while a collected crusade is erased. No timer ends them:
 * questsOf() and crusadesOf() bring the saved state up to date whenever it is needed, so handlers
 * must get it from there and not from the role directly. Requests to finish early and to collect
 * serve both kinds and tell them apart by the type in the request.
 */
#include <algorithm>

#include "Tables.h"
#include "Util/Number.h"
#include "account/Vip.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "platform/Random.h"
#include "proto/Quest.pb.h"
#include "shared/activities/QuestTables.h"
#include "shared/activities/QuestTypes.h"

// Daily quests (内政) and crusades (讨伐). If a request changes the daily quests, the server sends their new list
// before the reply.

namespace {

enum ErrorCode {
    kStillRunning = 10501,
    kNoCard = 10506,
    kCollectFirst = 10507
};

constexpr int kNew = static_cast<int>(DailyAchieveState::kNotStart),
              kRunning = static_cast<int>(DailyAchieveState::kUpdating),
              kDone = static_cast<int>(DailyAchieveState::kFinish),
              kCollected = static_cast<int>(DailyAchieveState::kHasReward);

template <class List>
bool isAnyRunning(const List& list) {
    return std::ranges::any_of(list, [](const auto& one) { return one.state() == kRunning; });
}
template <class List>
auto* findIn(List& list, int id) {
    // The pointer leads into the list itself, so handlers change the saved entry through it. Null
    // means that the id isn't in the list.
    const auto found = std::ranges::find_if(list, [id](const auto& one) { return one.id() == id; });
    return found == list.end() ? nullptr : &*found;
}

// Draws some rows of a table. Rows with a higher weight1 are more likely.
template <class Row>
std::vector<Row> draw(const std::vector<Row>& rows) {
    std::vector<std::pair<Row, int>> lots;
    for (const Row& row : rows) lots.emplace_back(row, row.weight1);
    std::vector<Row> drawn;
    while (!lots.empty() && std::ssize(drawn) < kQuestsAtOnce) {
        drawn.push_back(Number::weightRandom(lots));
        // Keeps a row from being drawn twice. A table with no more than kQuestsAtOnce rows is
        // drawn completely.
        std::erase_if(lots, [&](const auto& lot) { return lot.first.id == drawn.back().id; });
    }
    return drawn;
}

// ---------------------------------------------------------------- quests

struct Quests {
    google::protobuf::RepeatedPtrField<msg::msgdailyquest> offer;
    // Counts quests when they are started, not when they are done.
    int started = 0;
    int64_t refreshed = 0, day = 0;
    SAVED_AS("Quests", offer, started, refreshed, day);
    void fitTables() { offer = knownIds<MissionConfig>(offer); }
};
constexpr int kMaxADay = 10;

void drawQuests(Quests& quests) {
    google::protobuf::RepeatedPtrField<msg::msgdailyquest> kept;
    for (const auto& quest : quests.offer) {
        // New and collected quests make room. Running and uncollected ones stay, even into the
        // next day.
        if (quest.state() == kDone || quest.state() == kRunning) *kept.Add() = quest;
    }
    quests.offer = kept;
    for (const MissionConfig& row : draw(MissionConfig::rows())) {
        // Drawing a full set is enough to fill the gaps if the table has that many rows: with 3
        // places and 1 kept quest, at most 1 of the 3 drawn rows is a duplicate, which leaves 2
        // for the 2 free places.
        if (quests.offer.size() >= kQuestsAtOnce || findIn(quests.offer, row.id)) continue;
        auto& quest = *quests.offer.Add();
        quest.set_id(row.id);
        quest.set_totalsecond(static_cast<int>(row.minute * 60));
        quest.set_state(kNew);
        quest.set_title(row.title);
        quest.set_desc(row.desc);
        describe(row.reward, *quest.mutable_item());
    }
}

Quests& questsOf(Peer& peer) {
    Quests& quests = peer.role().state<Quests>();
    // Stores today and compares it with the day of the last call, so the offer changes once a day.
    // A new lord has day 0 and gets his first offer the same way.
    if (std::exchange(quests.day, serverDayNow()) != serverDayNow()) {
        quests.started = 0;
        drawQuests(quests);
    }
    for (auto& quest : quests.offer) {
        if (quest.state() == kRunning && quest.starttime() + quest.totalsecond() <= now()) quest.set_state(kDone);
    }
    return quests;
}

int64_t untilFree(const Quests& quests) {
    // Seconds until the waiting time after the last refresh is over. A lord who has never
    // refreshed has `refreshed` 0 and doesn't wait.
    return std::max<int64_t>(0, quests.refreshed + kRefreshDailyAchieveCD - now());
}

void sendQuests(Peer& peer) {
    const Quests& quests = questsOf(peer);
    msg::msgs10500 reply;
    *reply.mutable_dailyquests() = quests.offer;
    reply.set_totalachievecount(kMaxADay);
    // The running quest isn't done yet. If it was started yesterday, `started` doesn't contain it.
    reply.set_achievecount(std::max(0, quests.started - (isAnyRunning(quests.offer) ? 1 : 0)));
    reply.set_refreshtime(quests.refreshed);
    reply.set_refreshsecondinterval(static_cast<int>(untilFree(quests)));
    peer.send(reply);
}

const Rule state([](Peer& peer, const msg::msgc10500&) { sendQuests(peer); });

const Rule start([](Peer& peer, const msg::msgc10501& request, msg::msgs10501&) {
    Quests& quests = questsOf(peer);
    auto* quest = findIn(quests.offer, request.id());
    if (quests.started >= kMaxADay) refuse(kUsedUpToday);
    // Only one quest runs at a time. The same error also answers an unknown id and a quest that
    // isn't new.
    if (!quest || quest->state() != kNew || isAnyRunning(quests.offer)) refuse(kStillRunning);
    ++quests.started;
    quest->set_state(kRunning);
    quest->set_starttime(static_cast<int>(now()));
    sendQuests(peer);
});

const Rule refresh([](Peer& peer, const msg::msgc10503&, msg::msgs10503&) {
    Quests& quests = questsOf(peer);
    if (isAnyRunning(quests.offer)) refuse(kStillRunning);
    // If done quests fill all places, a drawing would change nothing, so the lord is refused
    // before he pays.
    if (std::ranges::count(quests.offer, kDone, &msg::msgdailyquest::state) >= kQuestsAtOnce) refuse(kConditionNotMet);
    // The price depends on the waiting time that is left, so it must be taken before `refreshed`
    // is set to now.
    refuseIf(spend(peer, {{Item::diamond, questPrice(untilFree(quests))}}));
    quests.refreshed = now();
    drawQuests(quests);
    sendQuests(peer);
});

// ---------------------------------------------------------------- crusades

struct Crusades {
    google::protobuf::RepeatedPtrField<msg::msgcrusade> offer;
    int cards = 0;
    // nextCard is the time at which the next card comes, or 0 while the lord has all cards. From
    // freeRefresh on, a new offer costs nothing.
    int64_t nextCard = 0, freeRefresh = 0;
    // Tells a new lord, who gets all cards at once, from one who has used up his cards.
    bool isInited = false;
    SAVED_AS("Crusades", offer, cards, nextCard, freeRefresh, isInited);
    void fitTables() { offer = knownIds<CrusadeConfig>(offer); }
};
constexpr int64_t kCardEvery = 1800, kFreeEvery = 7200;

bool isFit(const FightHero& hero, const CrusadeConfig& row) { return hero.values.getAttr(row.attribute) >= row.value; }

// Draws some crusades for the lord's level. If he has suitable heroes for some crusades, the others aren't drawn.
std::vector<CrusadeConfig> drawCrusadeRows(Peer& peer) {
    std::vector<FightHero> heroes;
    const FightHeroFactory factory(peer);
    for (const msg::msghero& hero : heroesOf(peer)) heroes.push_back(factory.heroOf(hero));
    std::vector<CrusadeConfig> rows, possible;
    for (const CrusadeConfig& row : CrusadeConfig::rows()) {
        const int level = peer.role().info.level();
        // Both ends of the level range belong to it.
        if (level < row.level.first || level > row.level.second) continue;
        rows.push_back(row);
        if (std::ranges::count_if(heroes, [&](const auto& hero) { return isFit(hero, row); }) >= row.heronum)
            possible.push_back(row);
    }
    // The offer can be short: if the heroes suit only two crusades, just these two are drawn.
    return draw(possible.empty() ? rows : possible);
}

// Keeps only done crusades. A running one would be lost with its heroes and card, so callers make
// sure that none is running.
void drawCrusades(Peer& peer, Crusades& crusades) {
    google::protobuf::RepeatedPtrField<msg::msgcrusade> kept;
    for (const auto& crusade : crusades.offer) {
        if (crusade.state() == kDone) *kept.Add() = crusade;
    }
    crusades.offer = kept;
    for (const CrusadeConfig& row : drawCrusadeRows(peer)) {
        if (crusades.offer.size() >= kQuestsAtOnce || findIn(crusades.offer, row.id)) continue;
        auto& crusade = *crusades.offer.Add();
        crusade.set_id(row.id);
        crusade.set_need_time(row.second);
        crusade.set_state(kNew);
    }
}

Crusades& crusadesOf(Peer& peer) {
    const int max = argOf("complete_num");
    Crusades& crusades = peer.role().state<Crusades>();
    if (!std::exchange(crusades.isInited, true)) crusades.cards = max;
    // Crusades have no daily change. A new offer comes by itself only when the last crusade has
    // left the list.
    if (crusades.offer.empty()) drawCrusades(peer, crusades);
    for (auto& crusade : crusades.offer) {
        if (crusade.state() == kRunning && crusade.start_time() + crusade.need_time() <= now())
            crusade.set_state(kDone);
    }
    // Makes up for the time since the last call. With 2 of 5 cards, nextCard 1000 and now 3000,
    // the lord gets cards for 1000 and 2800, and nextCard becomes 4600.
    for (; crusades.cards < max && crusades.nextCard <= now(); ++crusades.cards) crusades.nextCard += kCardEvery;
    if (crusades.cards >= max) crusades.nextCard = 0;
    return crusades;
}

void takeCards(Crusades& crusades, int count) {
    crusades.cards -= count;
    // Starts the clock only if it stands still, so that using another card doesn't delay the one
    // already on its way.
    if (crusades.nextCard == 0) crusades.nextCard = now() + kCardEvery;
}

const Rule offer([](Peer& peer, const msg::msgc10505&, msg::msgs10505& reply) {
    const Crusades& crusades = crusadesOf(peer);
    *reply.mutable_crusade_list() = crusades.offer;
    reply.set_crusade_card_num(crusades.cards);
    reply.set_reflesh_time(crusades.freeRefresh);
    reply.set_resume_time(crusades.nextCard);
});

const LevelRequirement opening([] { return argOf("open_level"); }, {10506, 10507, 10508});

const Rule sendOut([](Peer& peer, const msg::msgc10506& request, msg::msgs10506& reply) {
    Crusades& crusades = crusadesOf(peer);
    auto* crusade = findIn(crusades.offer, request.id());
    if (crusades.cards <= 0) refuse(kNoCard);
    // Done crusades keep their hero list, so heroes are free again only after the reward has been
    // collected.
    const bool isAway = std::ranges::any_of(crusades.offer, [&request](const msg::msgcrusade& other) {
        return std::ranges::any_of(
            other.heroid_list(), [&request](int hero) { return std::ranges::count(request.heroid_list(), hero) > 0; });
    });
    if (!crusade || crusade->state() != kNew || isAway) refuse(kConditionNotMet);
    const CrusadeConfig& row = *CrusadeConfig::find(request.id());
    const bool areFit = std::ranges::all_of(request.heroid_list(), [&](int hero) {
        const auto his = std::ranges::find(heroesOf(peer), hero, &msg::msghero::type_id);
        // The count refuses a hero who is listed twice, so that one strong hero can't fill two
        // places.
        return std::ranges::count(request.heroid_list(), hero) == 1 && his != heroesOf(peer).end() &&
               isFit(heroOf(peer, *his), row);
    });
    // all_of is also true for an empty list, so the size has to be checked too.
    if (!areFit || request.heroid_list_size() != row.heronum) refuse(kConditionNotMet);
    takeCards(crusades, 1);
    crusade->set_state(kRunning);
    crusade->set_start_time(now());
    *crusade->mutable_heroid_list() = request.heroid_list();
    *reply.mutable_crusade_info() = *crusade;
    reply.set_crusade_card_num(crusades.cards);
    reply.set_resume_time(crusades.nextCard);
});

const Rule newOffer([](Peer& peer, const msg::msgc10507&, msg::msgs10507& reply) {
    Crusades& crusades = crusadesOf(peer);
    if (isAnyRunning(crusades.offer)) refuse(kConditionNotMet);
    if (std::ranges::count(crusades.offer, kDone, &msg::msgcrusade::state) >= kQuestsAtOnce) refuse(kCollectFirst);
    const int64_t price = crusades.freeRefresh > now() ? argOf("refresh_money") : 0;
    // Draws into a copy. If the payment is refused, the lord keeps his old offer.
    Crusades next = crusades;
    drawCrusades(peer, next);
    refuseIf(spend(peer, {{Item::diamond, price}}));
    crusades = std::move(next);
    // A paid refresh leaves the time of the next free one unchanged.
    if (price == 0) crusades.freeRefresh = now() + kFreeEvery;
    *reply.mutable_crusade_list() = crusades.offer;
    reply.set_reflesh_time(crusades.freeRefresh);
});

// Removes the best new crusade from the offer and returns its reward. If none is left, returns the reward of the best
// one that a new offer would contain.
std::vector<std::pair<int, int>> finishBest(Peer& peer, Crusades& crusades) {
    // Higher quality wins, then the lower id: with quality 3, id 7 gives (3, -7) and beats id 9
    // with (3, -9).
    const auto rank = [](const msg::msgcrusade& crusade) {
        return crusade.state() == kNew ? std::pair(CrusadeConfig::find(crusade.id())->quality, -crusade.id())
                                       : std::pair(0, 0);
    };
    const auto best = std::ranges::max_element(crusades.offer, {}, rank);
    if (best == crusades.offer.end() || best->state() != kNew) {
        // These rows don't enter the offer. Only the best reward among them is used.
        const std::vector<CrusadeConfig> more = drawCrusadeRows(peer);
        if (more.empty()) refuse(kConditionNotMet);
        return std::ranges::max(more, {}, &CrusadeConfig::quality).reward;
    }
    const auto reward = CrusadeConfig::find(best->id())->reward;
    crusades.offer.erase(best);
    return reward;
}

const Rule allAtOnce([](Peer& peer, const msg::msgc10508&, msg::msgs10508& reply) {
    Crusades& crusades = crusadesOf(peer);
    const int cards = crusades.cards;
    if (cards <= 0) refuse(kNoCard);
    if (privilegeOf(peer, Privilege::kCrusadeUnlock) <= 0) refuse(kConditionNotMet);
    ItemCounts rewards;
    // Works on a copy, because finishBest() or the payment can still refuse. With 3 cards and 2
    // new crusades, both leave the offer and the third reward comes from a fresh drawing.
    Crusades next = crusades;
    for (int i = 0; i < cards; ++i) addItems(rewards, finishBest(peer, next));
    refuseIf(spend(peer, {{Item::diamond, int64_t{argOf("complete_money")} * cards}}));
    crusades = std::move(next);
    // Must follow the assignment, because `next` still has the old number of cards and would
    // overwrite the new one.
    takeCards(crusades, cards);
    giveItems(peer, rewards);
    countMission(peer, ProgressType::kCrusadeDone, 0, cards);
    describe(rewards, *reply.mutable_item());
});

// ---------------------------------------------------------------- both

const Rule finish([](Peer& peer, const msg::msgc10502& request, msg::msgs10502&) {
    // Only ends the waiting time. The reward still has to be collected with 10504.
    const auto end = [&](auto* one, int64_t price) {
        if (!one || one->state() != kRunning) refuse(kConditionNotMet);
        refuseIf(spend(peer, {{Item::diamond, price}}));
        one->set_state(kDone);
    };
    if (request.type() == kCrusadeType) {
        const auto row = CrusadeConfig::find(request.id());
        // The price of a crusade is fixed in its row and doesn't fall as time passes.
        return end(findIn(crusadesOf(peer).offer, request.id()), row ? row->acceleratemoney : 0);
    }
    auto* quest = findIn(questsOf(peer).offer, request.id());
    // Pays for the seconds left: a quest of 600 seconds started at 1000 has 400 left at 1200.
    // questsOf() has already marked overdue quests as done, so a running one has time left.
    end(quest, quest ? questPrice(quest->starttime() + quest->totalsecond() - now()) : 0);
    sendQuests(peer);
});

const Rule collect([](Peer& peer, const msg::msgc10504& request) {
    const bool isCrusade = request.type() == kCrusadeType;
    msg::msgs10504 reply;
    reply.set_type(request.type());
    ItemCounts rewards;
    if (isCrusade) {
        auto& crusades = crusadesOf(peer).offer;
        const auto crusade = std::ranges::find(crusades, request.id(), &msg::msgcrusade::id);
        if (crusade == crusades.end() || crusade->state() != kDone) refuse(kNotEarned);
        rewards = CrusadeConfig::find(request.id())->reward;
        // Frees the place and the heroes. If the list is now empty, the next call of crusadesOf()
        // draws a new offer.
        crusades.erase(crusade);
    } else {
        auto* quest = findIn(questsOf(peer).offer, request.id());
        if (!quest || quest->state() != kDone) refuse(kNotEarned);
        rewards = MissionConfig::find(request.id())->reward;
        // The quest stays in the list, and its new state keeps it from being collected again.
        quest->set_state(kCollected);
        sendQuests(peer);
    }
    giveItems(peer, rewards);
    describe(rewards, *reply.mutable_item());
    peer.send(reply);
    // Missions count a quest or crusade when its reward is collected, whether the lord has waited
    // or paid to finish it.
    countMission(peer, isCrusade ? ProgressType::kCrusadeDone : ProgressType::kQuestDone);
});

}  // namespace
