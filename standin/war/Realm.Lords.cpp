/*
 * Handles the ties between lords and the passing of towns, up to a lord's defeat. A request of the
 * player goes through apply into his send list and m_answers, and tickAnswers settles it later; an
 * offer to him goes the other way, from approach into his request list and out through answer.
 * Both paths test mayBe again before they call bind, as either lord may have tied himself
 * meanwhile. Towns change hands through changeOwner, which keeps city lists, reserves and the sets
 * of changed lords and towns in step. Those sets are only filled here and sent by tellChanges.
 */
#include <algorithm>
#include <cmath>

#include "Match/MatchingConfig.h"
#include "Util/FindIn.h"
#include "World/CityConfig.h"
#include "activities/Missions.h"
#include "war/Realm.h"

// What binds lords, and how they end.

namespace {

constexpr int kEmperorsTown = 2;

msg::msgrelation relationOf(int64_t other, MatchRelationType relation) {
    msg::msgrelation entry;
    entry.set_target_id(other);
    entry.set_relation_type(static_cast<int>(relation));
    return entry;
}

template <class List>
void drop(List& requests, int64_t other) {
    eraseIf(requests, [other](const msg::msgrelation& entry) { return entry.target_id() == other; });
}

bool isFree(const msg::msgmaprole& role) {
    return role.master() == 0 && role.ally() == 0 && role.colleague_list_size() == 0;
}

using enum MatchRelationType;

// What the second may become to the first.
bool mayBe(const msg::msgmaprole& own, const msg::msgmaprole& other, MatchRelationType relation) {
    // With one vassal a lord can still take a second; with two in his list canLead fails.
    constexpr int kMostVassals = 2;
    const auto canLead = [](const msg::msgmaprole& role) {
        return role.master() == 0 && role.ally() == 0 && role.colleague_list_size() < kMostVassals;
    };
    // For kJun the other becomes the master, so he needs room while the player must be wholly
    // free; kChen is the reverse. A relation without a case, such as kTongPao, can't be asked for
    // and comes about only by a direct call of bind.
    switch (relation) {
        case kJun: return isFree(own) && canLead(other);
        case kChen: return canLead(own) && isFree(other);
        case kAlly: return isFree(own) && isFree(other);
        default: return false;
    }
}

}  // namespace

// ---------------------------------------------------------------- ties

void Realm::bind(int64_t id, MatchRelationType relation) {
    // Both lords must be on the map, for neither pointer is tested here.
    LordOnMap &own = *lord(player()), &other = *lord(id);
    if (relation == kAlly) {
        own.set_ally(id);
        other.set_ally(player());
    } else {
        // For kTongPao the other joins the player's own master as a fellow vassal, so the player
        // must have a master by then. Among the setup's ties his kJun has to come first.
        LordOnMap& master = relation == kJun ? other : relation == kTongPao ? *lord(own.master()) : own;
        bind(master, relation == kJun ? own : other);
    }
    own.clear_send_list();
    own.clear_request_list();
    m_newLords.insert({player(), id});
    // Being bound lets seen show the garrisons of these towns, so they have to be sent again
    // although nothing in them changed.
    for (const auto& [town, at] : m_towns) {
        if (at.owner_id() == id) m_newTowns.insert(town);  // the player looks into them now
    }
}

void Realm::bind(LordOnMap& master, LordOnMap& vassal) {
    vassal.set_master(master.id());
    master.add_colleague_list(vassal.id());
}

void Realm::apply(const msg::msgc11112& request, msg::msgs11112&) {
    LordOnMap &own = *lord(player()), *other = lord(request.target_id());
    // The lines after a refusal rely on refuse throwing; other is not null from here on.
    if (!other || other == &own || m_fallen.contains(other->id())) refuse(kNoTie);
    const auto relation = static_cast<MatchRelationType>(request.relation_type());
    msg::msgs11114 push;
    // With kSingle the player takes his request back. It must go from m_answers too, or the lord
    // would still answer and be bound.
    if (relation == kSingle) {
        drop(*own.mutable_send_list(), other->id());
        std::erase_if(m_answers, [other](const Answer& answer) { return answer.lord == other->id(); });
        *push.add_del_send_list() = relationOf(other->id(), kSingle);
        return tellRequests(push);
    }
    if (isFighting() && relation != kAlly) refuse(kNoTie);
    // One open request per lord keeps drop exact, as it removes by lord and not by relation.
    const bool isAsked = findIn(own.send_list(), other->id(), &msg::msgrelation::target_id);
    if (isAsked || !mayBe(own, *other, relation)) refuse(kNoTie);
    constexpr int64_t kThinks = 4;
    *own.add_send_list() = *push.add_add_send_list() = relationOf(other->id(), relation);
    // Asked at second 100, the request is due in the first tick at 104 or later.
    m_answers.push_back({now() + kThinks, other->id(), relation});
    tellRequests(push);
}

// Who has more towns than the player sees no need for him.
void Realm::tickAnswers() {
    // Those still waiting move to the front in their old order, and due is the tail. It is copied
    // before the erase, which would leave its iterators invalid.
    const auto due =
        std::ranges::stable_partition(m_answers, [this](const Answer& answer) { return answer.time > now(); });
    const std::vector<Answer> answers(due.begin(), due.end());
    m_answers.erase(due.begin(), due.end());
    for (const Answer& answer : answers) {
        LordOnMap &own = *lord(player()), &other = *lord(answer.lord);
        // The request ends before the decision, so a lord who declines doesn't leave it hanging.
        drop(*own.mutable_send_list(), other.id());
        msg::msgs11114 push;
        *push.add_del_send_list() = relationOf(other.id(), answer.relation);
        tellRequests(push);
        // An equal number is enough: if the player has 3 towns, a lord with 1 to 3 may agree,
        // while one with 4 or with none declines.
        if (other.city_list_size() == 0 || other.city_list_size() > towns() || !mayBe(own, other, answer.relation))
            continue;
        bind(other.id(), answer.relation);
        msg::msgs11115 news;
        news.set_source_id(player());
        news.set_target_id(other.id());
        news.set_relation_type(static_cast<int>(answer.relation));
        m_office.send(news);
    }
}

void Realm::approach(MatchRelationType relation) {
    LordOnMap& own = *lord(player());
    msg::msgs11114 push;
    // The swap empties the player's list and fills the message with the old entries in one step,
    // so at most one offer is open after this method.
    push.mutable_del_request_list()->Swap(own.mutable_request_list());  // whoever asked before waits no longer
    const auto other = std::ranges::find_if(m_lords, [&](const LordOnMap& role) {
        return role.id() != player() && role.city_list_size() > 0 && mayBe(own, role, relation);
    });
    // If no lord fits, the message carries just the ended offers; if there were none either, it is
    // empty and isn't sent.
    if (other != m_lords.end())
        *own.add_request_list() = *push.add_add_request_list() = relationOf(other->id(), relation);
    if (push.ByteSizeLong() > 0) tellRequests(push);
}

// To serve somebody is offered while towns are at peace.
void Realm::withdrawOffers() {
    LordOnMap* own = lord(player());
    if (!own) return;
    msg::msgs11114 push;
    // The offers are gathered first and dropped afterwards, because dropping would change the list
    // this loop walks through.
    for (const msg::msgrelation& offer : own->request_list()) {
        if (offer.relation_type() == static_cast<int>(kChen)) *push.add_del_request_list() = offer;
    }
    for (const msg::msgrelation& offer : push.del_request_list()) drop(*own->mutable_request_list(), offer.target_id());
    if (push.del_request_list_size() > 0) tellRequests(push);
}

// While towns are at peace somebody offers to serve him; later one now and then wants an alliance.
void Realm::tickApproaches() {
    constexpr int64_t kFirst = 60, kPause = 600;
    if (isForThrone()) return;
    if (isFighting()) withdrawOffers();
    // Zero means that no time is set yet. With a start at 1000 the first approach is due at 1060;
    // if the tick comes at 1063, the next is due at 1663.
    if (m_nextApproach == 0) m_nextApproach = m_startTime + kFirst;
    if (now() < m_nextApproach) return;
    m_nextApproach = now() + kPause;
    approach(isFighting() ? kAlly : kChen);
}

void Realm::answer(const msg::msgc11113& request, msg::msgs11113&) {
    LordOnMap &own = *lord(player()), *other = lord(request.target_id());
    const auto asked = std::ranges::find(own.request_list(), request.target_id(), &msg::msgrelation::target_id);
    if (!other || asked == own.request_list().end()) refuse(kNoTie);
    // The relation is read before the drop, which removes the entry that asked points to.
    const auto relation = static_cast<MatchRelationType>(asked->relation_type());
    drop(*own.mutable_request_list(), other->id());
    msg::msgs11114 push;
    *push.add_del_request_list() = relationOf(other->id(), relation);
    tellRequests(push);
    // The offer is gone whatever he replies; 1 alone accepts it.
    if (request.answer() != 1) return;
    if (!mayBe(own, *other, relation)) refuse(kNoTie);
    bind(other->id(), relation);
}

// ---------------------------------------------------------------- the end of a lord

void Realm::changeOwner(Town& at, int64_t owner) {
    // The keys of m_reserves are the player's towns, which towns() counts, so every change of
    // owner has to pass through here. An owner who is no lord, such as 0, leaves the town
    // nobody's.
    const int id = at.city_id();
    if (LordOnMap* old = lord(at.owner_id())) {
        eraseFrom(*old->mutable_city_list(), id);
        m_newLords.insert(old->id());
    }
    // This reads the old owner and must stay above set_owner_id. A town given to the player who
    // already holds it loses its reserve, for it is entered anew with 0.
    if (at.owner_id() == player()) m_reserves.erase(id);
    at.set_owner_id(owner);
    at.clear_state_list();
    at.clear_auto_times();
    at.clear_auto_change_force();
    if (LordOnMap* next = lord(owner)) {
        next->add_city_list(id);
        m_mostTowns[owner] = std::max(m_mostTowns[owner], next->city_list_size());
        m_newLords.insert(owner);
        if (isForThrone() && id == kEmperorsTown) meetEmperor(*next);
    }
    if (owner == player()) m_reserves.emplace(id, 0);
    // What a scout saw is void under a new owner, so the town has to be scouted again.
    m_searched.erase(id);
    m_newTowns.insert(id);
    m_isStoreNew = true;
}

void Realm::leave(Town& at, int64_t owner) {
    // Each army's remaining men are sent to whoever owns that army, who needn't be the owner of
    // the town.
    for (const Army& army : at.army_list()) sendHome(army.owner_id(), army.cur_hp());
    at.clear_army_list();
    changeOwner(at, owner);
}

// He waits for no answer any more, nor does anybody for his.
void Realm::endLetters(int64_t other) {
    LordOnMap& own = *lord(player());
    msg::msgs11114 push;
    const auto end = [other](auto& letters, auto* ended) {
        // The letters are copied into the message before drop removes them from the list.
        for (const msg::msgrelation& letter : letters) {
            if (letter.target_id() == other) *ended->Add() = letter;
        }
        drop(letters, other);
    };
    end(*own.mutable_send_list(), push.mutable_del_send_list());
    end(*own.mutable_request_list(), push.mutable_del_request_list());
    // Without this tickAnswers could still settle a request to a lord who has fallen.
    std::erase_if(m_answers, [other](const Answer& answer) { return answer.lord == other; });
    if (push.ByteSizeLong() > 0) tellRequests(push);
}

void Realm::untie(LordOnMap& loser) {
    // A tie is recorded on both sides, so each lord is searched for the loser before the loser's
    // own fields are cleared. All of them are marked as changed, tied or not.
    for (LordOnMap& role : m_lords) {
        eraseFrom(*role.mutable_colleague_list(), loser.id());
        if (role.master() == loser.id()) role.clear_master();
        if (role.ally() == loser.id()) role.clear_ally();
        m_newLords.insert(role.id());
    }
    loser.clear_master();
    loser.clear_ally();
    loser.clear_colleague_list();
}

// With his main town he loses all others. The victor gets as many as his tier allows, and its share of the stores.
void Realm::beat(LordOnMap& loser, int64_t by, const Town& last) {
    constexpr int kFood = 8000, kCoins = 4000;  // for a beginner; ten levels bring as much again
    const LordOnMap* victor = lord(by);
    // A victor of rank 0 counts as tier 1. Without a victor there is no tier, hence neither towns
    // nor stores are handed over.
    const MatchingConfig* tier = victor ? MatchingConfig::find(std::max(victor->cur_rank_level(), 1)) : nullptr;
    // A copy, since leave takes each town out of the loser's list while the loop runs.
    const std::vector<int> towns(loser.city_list().begin(), loser.city_list().end());
    int taken = 0;
    for (const int id : towns) {
        Town& at = town(id);
        if (m_sieges.contains(id)) continue;  // that goes when it is decided
        // Where the tier allows 2 towns and 5 can be left, the first two go to the victor and the
        // other three to nobody. Besieged ones don't use up the allowance.
        const bool isGiven = tier && taken < static_cast<int>(tier->belongcity_count);
        leave(at, isGiven ? by : 0);
        taken += isGiven;
    }
    const int64_t id = loser.id();
    if (victor) ++m_kills[by];
    m_fallen[id] = now();
    m_newLords.insert(id);
    endLetters(id);
    if (!isForThrone()) untie(loser);  // a team stays one without its leader
    msg::msgs11132 news;
    news.set_id(id);
    news.set_name(loser.name());
    news.set_kill_id(by);
    news.set_kill_name(victor ? victor->name() : "");
    // Level 10 gives 2, so the food is 16000 times the tier's share; level 20 gives 3.
    const double wealth = 1 + loser.level() / 10.0;
    news.set_food(std::lround(tier ? kFood * wealth * tier->belongcity_food : 0));
    news.set_coin(std::lround(tier ? kCoins * wealth * tier->belongcity_coin : 0));
    // The one added stands for the last town, which in letFall has passed over before the loop
    // counts.
    news.set_city_num(taken + 1);
    news.set_city_name(CityConfig::find(last.city_id())->name);
    if (by == player()) {
        m_food += static_cast<double>(news.food());
        m_copper += static_cast<double>(news.coin());
        m_isStoreNew = true;
        m_office.count(Deed::kPlayerBeaten, 0, 1);
    }
    m_office.send(news);
    if (id == player()) m_isLost = true;
}

std::vector<Realm::Deeds> Realm::deeds() const {
    std::vector<Deeds> all;
    for (const LordOnMap& role : m_lords) {
        Deeds& deeds = all.emplace_back();
        deeds.lord = role;
        deeds.kills = valueIn(m_kills, role.id());
        deeds.fallen = valueIn(m_fallen, role.id());
        deeds.mostTowns = std::max(valueIn(m_mostTowns, role.id()), role.city_list_size());
        // The kills of everybody bound to this lord count as his assists. His own are left out by
        // hand, because areBound holds for a lord and himself.
        for (const auto& [id, kills] : m_kills) deeds.assists += id != role.id() && areBound(id, role.id()) ? kills : 0;
    }
    std::ranges::stable_partition(all, [this](const Deeds& one) { return one.lord.id() == player(); });
    return all;
}

bool Realm::hasComrades() const {
    const int64_t legion = lord(player())->group_id();
    return legion > 0 && std::ranges::any_of(m_setup.ties, [&](const auto& tie) {
               return lord(tie.first) && lord(tie.first)->group_id() == legion;
           });
}

void Realm::surrender(const msg::msgc11119&, msg::msgs11119&) {
    // In a fight for the throne his towns become nobody's at once; otherwise they stay as they are
    // and just the loss is noted.
    if (isForThrone()) beat(*lord(player()), 0, town(lord(player())->main_city()));
    m_isLost = true;
}

// ---------------------------------------------------------------- for developers and roads

void Realm::beginFight() {
    if (isFighting()) return;
    m_fightTime = m_startTime;  // long over, whatever the client's clock says
    msg::msgs11131 push;
    push.set_fight_time(m_fightTime);
    m_office.send(push);
}

void Realm::giveTown(int id, int64_t owner) {
    Town& at = town(id);
    // Unlike in leave, the garrison vanishes and nobody is sent home.
    at.clear_army_list();
    changeOwner(at, owner > 0 ? owner : player());
    tellChanges();
}

void Realm::letFall(int64_t loser, int64_t victor) {
    LordOnMap& beaten = *lord(loser);
    // The main town goes first, so that beat finds only the others in the list. What beat changes
    // is told at the next tellChanges, as giveTown has already sent its own.
    giveTown(beaten.main_city(), victor);
    beat(beaten, victor, town(beaten.main_city()));
}
