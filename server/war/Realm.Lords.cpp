/*
 * Handles proposals between lords as letters, and hands over the towns of a beaten lord. A letter
 * waits in the asker's send_list, the asked lord's request_list or both, depending on which of
 * them are players, and endLetter() removes it everywhere. Accepted letters reach bind() through
 * respond(), which writes the tie to both lords and then removes letters that have become
 * impossible. After a defeat, beat() passes towns on through leave() and changeOwner(). Changed
 * lords and towns are collected in m_newLords and m_newTowns.
 */
#include <algorithm>
#include <cmath>

#include "RepeatedFields.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "legion/Legions.h"
#include "shared/contests/MatchingConfig.h"
#include "shared/war/CityConfig.h"
#include "war/Realm.h"

// Alliances and vassals, and what happens when a lord is defeated.

namespace {

// The relation is what `other` is, or would become, for the owner of the list, so the two sides of
// a letter between a master and a vassal carry opposite values.
msg::msgrelation relationOf(int64_t other, MatchRelationType relation) {
    msg::msgrelation entry;
    entry.set_target_id(other);
    entry.set_relation_type(static_cast<int>(relation));
    return entry;
}

// Deletes the request from or to this lord from a list of requests (`letters`). Returns false if there was none.
template <class List>
bool drop(List& letters, int64_t other) {
    const int before = letters.size();
    eraseIf(letters, [other](const msg::msgrelation& entry) { return entry.target_id() == other; });
    return letters.size() < before;
}

bool isFree(const msg::msgmaprole& role) {
    return role.master() == 0 && role.ally() == 0 && role.colleague_list_size() == 0;
}

using enum MatchRelationType;

// Returns the same relation seen by the other lord: for a vassal (kChen), the other one is the master (kJun).
MatchRelationType turned(MatchRelationType relation) {
    // Alliances and kSingle look the same from both sides and stay as they are.
    return relation == kJun ? kChen : relation == kChen ? kJun : relation;
}

// True if `other` may become what `relation` says: the master (kJun), the vassal (kChen) or the ally of `own`.
bool mayBe(const msg::msgmaprole& own, const msg::msgmaprole& other, MatchRelationType relation) {
    // A lord with one vassal can still take a second one, but with two he can't. A vassal or an
    // ally can't become a master, so there are no chains of vassals.
    constexpr int kMaxVassals = 2;
    const auto canLead = [](const msg::msgmaprole& role) {
        return role.master() == 0 && role.ally() == 0 && role.colleague_list_size() < kMaxVassals;
    };
    switch (relation) {
        case kJun: return isFree(own) && canLead(other);
        case kChen: return canLead(own) && isFree(other);
        case kAlly: return isFree(own) && isFree(other);
        default: return false;
    }
}

}  // namespace

// ---------------------------------------------------------------- alliances and vassals

void Realm::bind(int64_t first, int64_t second, MatchRelationType relation) {
    // Both lords must exist. `relation` is what `second` becomes for `first`: with kJun, `second`
    // is the master. Everything except kAlly and kJun is handled as kChen, so respond() keeps
    // kSingle away from here.
    LordOnMap &own = *lord(first), &other = *lord(second);
    if (relation == kAlly) {
        own.set_ally(second);
        other.set_ally(first);
    } else {
        LordOnMap &master = relation == kJun ? other : own, &vassal = relation == kJun ? own : other;
        vassal.set_master(master.id());
        master.add_colleague_list(vassal.id());
    }
    m_newLords.insert({first, second});
    // Must follow the changes above, because mayBe() reads them: after an alliance, for example,
    // neither lord is free, so their other letters are void.
    endVainLetters();
    for (auto& [town, at] : m_towns) {
        if (areBound(at.owner_id(), first)) m_newTowns.insert(town);  // allies see each other's garrisons
        if (at.attack_list().empty()) continue;
        // The first attacker may just have become a friend of the owner, and then this fight can't
        // go on. The troops at the town are handled again in either case.
        if (areBound(at.owner_id(), at.attack_list(0).owner_id())) endFight(at);
        arriveAgain(at);
    }
}

void Realm::apply(RealmPlayer& self, const msg::msgc11112& request, msg::msgs11112&) {
    constexpr int64_t kThinks = 4;
    LordOnMap &own = *lord(self.id), *other = lord(request.target_id());
    if (!other || other == &own || m_fallen.contains(other->id())) refuse(kNoTie);
    const auto relation = static_cast<MatchRelationType>(request.relation_type());
    // kSingle withdraws an earlier letter. This comes before the checks below, so it also works
    // after the fighting has begun.
    if (relation == kSingle) return endLetter(own.id(), other->id());
    if (isFighting() && relation != kAlly) refuse(kNoTie);
    // Only one letter to the same lord can be open at a time.
    const bool isAsked = findIn(own.send_list(), other->id(), &msg::msgrelation::target_id);
    if (isAsked || !mayBe(own, *other, relation)) refuse(kNoTie);
    // The asked lord gets the turned relation: if the asker wants him as master (kJun), his own
    // list shows the asker as a future vassal (kChen).
    msg::msgs11114 push;
    *own.add_send_list() = *push.add_add_send_list() = relationOf(other->id(), relation);
    self.send(push);
    if (const RealmPlayer* asked = player(other->id())) {
        msg::msgs11114 letter;
        *other->add_request_list() = *letter.add_add_request_list() = relationOf(own.id(), turned(relation));
        if (asked->isHere) asked->send(letter);
    } else {
        // A computer-controlled lord gets no entry in his request_list. His answer is queued
        // instead, and tickAnswers() gives it four seconds later.
        m_answers.push_back({now() + kThinks, own.id(), other->id(), relation});
    }
}

// A computer-controlled lord accepts only if he has no more towns than the player.
void Realm::tickAnswers() {
    // Moves the answers that must still wait to the front. The returned range holds the due ones,
    // including those whose time is exactly now.
    const auto due = std::ranges::stable_partition(m_answers, [](const Answer& answer) { return answer.time > now(); });
    // A copy is needed, because endLetter() erases from m_answers, which is also how a due answer
    // leaves the queue.
    const std::vector<Answer> answers(due.begin(), due.end());
    for (const Answer& answer : answers) {
        const LordOnMap &own = *lord(answer.asker), &other = *lord(answer.lord);
        endLetter(own.id(), other.id());
        // With 3 towns each he accepts, with 4 against 3 he declines. A lord without towns
        // declines, too.
        const bool needsHim = other.city_list_size() > 0 && other.city_list_size() <= own.city_list_size();
        // Checked again, because either lord may have made another tie since the request, even
        // through an earlier answer in this loop.
        const bool isAccepted = needsHim && mayBe(own, other, answer.relation);
        respond(own.id(), other.id(), isAccepted ? answer.relation : kSingle);
    }
}

// `relation` is what `asked` becomes for `asker`, and kSingle means that he declined. Only the
// asker is told here, and only if he is a player.
void Realm::respond(int64_t asker, int64_t asked, MatchRelationType relation) {
    if (relation != kSingle) bind(asker, asked, relation);
    msg::msgs11115 news;
    news.set_source_id(asker);
    news.set_target_id(asked);
    news.set_relation_type(static_cast<int>(relation));
    if (const RealmPlayer* one = player(asker)) one->send(news);
}

void Realm::approach(RealmPlayer& self, MatchRelationType relation) {
    LordOnMap& own = *lord(self.id);
    // A copy, because endLetter() changes the list during the loop.
    const auto letters = own.request_list();
    for (const msg::msgrelation& letter : letters) {  // deletes earlier offers of computer-controlled lords
        if (!player(letter.target_id())) endLetter(letter.target_id(), self.id);
    }
    // Takes the first suitable lord in the order of m_lords. If there is none, the earlier offers
    // are gone all the same.
    const auto other = std::ranges::find_if(m_lords, [&](const LordOnMap& role) {
        return !player(role.id()) && role.city_list_size() > 0 && mayBe(own, role, relation);
    });
    if (other == m_lords.end()) return;
    // The offer is stored only in the player's request_list, which is all that answer() reads.
    // endLetter() copes with the missing entry on the other side.
    msg::msgs11114 push;
    *own.add_request_list() = *push.add_add_request_list() = relationOf(other->id(), relation);
    self.send(push);
}

// Deletes offers that the player could accept only before the fighting: to become his vassal or his master. Offers of
// an alliance remain.
void Realm::withdrawOffers(const RealmPlayer& self) {
    const auto letters = lord(self.id)->request_list();
    for (const msg::msgrelation& offer : letters) {
        if (offer.relation_type() != static_cast<int>(kAlly)) endLetter(offer.target_id(), self.id);
    }
}

// In a match, the player gets offers from computer-controlled lords if he can accept them: before the fighting begins,
// a lord offers to become his vassal. Later, one offers an alliance every ten minutes.
void Realm::tickApproaches(RealmPlayer& self) {
    constexpr int64_t kFirst = 60, kPause = 600;
    if (isEmperorWar()) return;
    if (isFighting()) withdrawOffers(self);
    // Zero means that no time is set yet. With a start at 1000, the first offer comes at 1060 and
    // the next at 1660 or later, as the pause counts from the actual offer.
    if (self.nextApproach == 0) self.nextApproach = m_startTime + kFirst;
    if (now() < self.nextApproach) return;
    self.nextApproach = now() + kPause;
    approach(self, isFighting() ? kAlly : kChen);
}

void Realm::answer(RealmPlayer& self, const msg::msgc11113& request, msg::msgs11113&) {
    const LordOnMap &own = *lord(self.id), *other = lord(request.target_id());
    const auto* asked = findIn(own.request_list(), request.target_id(), &msg::msgrelation::target_id);
    if (!other || !asked) refuse(kNoTie);
    // Must be read before endLetter(), which deletes the entry that `asked` points to.
    const auto relation = static_cast<MatchRelationType>(asked->relation_type());
    // The letter is used up whatever happens next, even if the acceptance is refused below.
    endLetter(other->id(), self.id);
    if (request.answer() != 1) return respond(other->id(), self.id, kSingle);
    // After the fighting has begun, only alliances are possible.
    const bool isTooLate = isFighting() && relation != kAlly;
    if (isTooLate || !mayBe(own, *other, relation)) refuse(kNoTie);
    // The list says what the asker would become, but respond() needs the role of the player. If
    // the asker offers to be a vassal (kChen), this passes kJun, and bind() makes the player the
    // master.
    respond(other->id(), self.id, turned(relation));
}

void Realm::endLetter(int64_t from, int64_t to) {
    const auto end = [this](int64_t reader, auto* letters, int64_t other, auto added) {
        // A side without this letter gets no message. This is normal for computer-controlled
        // lords, whose side is not stored.
        if (!drop(*letters, other)) return;
        msg::msgs11114 push;
        *(push.*added)() = relationOf(other, kSingle);
        const RealmPlayer* one = player(reader);
        if (one && one->isHere) one->send(push);
    };
    end(from, lord(from)->mutable_send_list(), to, &msg::msgs11114::add_del_send_list);
    end(to, lord(to)->mutable_request_list(), from, &msg::msgs11114::add_del_request_list);
    // Also cancels a queued answer, so that a withdrawn request isn't accepted later.
    std::erase_if(m_answers, [&](const Answer& answer) { return answer.asker == from && answer.lord == to; });
}

void Realm::endVainLetters() {
    // Looking at the players is enough, because each letter has an entry in the list of at least
    // one player.
    for (const auto& [id, one] : m_players) {
        // A copy, so that endLetter() can delete from the real lists while these loops run.
        const LordOnMap own = *lord(id);
        const auto isVain = [&](const msg::msgrelation& letter) {
            return m_fallen.contains(id) || m_fallen.contains(letter.target_id()) ||
                   !mayBe(own, *lord(letter.target_id()), static_cast<MatchRelationType>(letter.relation_type()));
        };
        for (const msg::msgrelation& letter : own.send_list()) {
            if (isVain(letter)) endLetter(id, letter.target_id());
        }
        for (const msg::msgrelation& letter : own.request_list()) {
            if (isVain(letter)) endLetter(letter.target_id(), id);
        }
    }
}

// ---------------------------------------------------------------- the defeat of a lord

void Realm::changeOwner(Town& at, int64_t owner) {
    // Owner 0 means that the town belongs to nobody. The garrison is not touched here, so callers
    // must clear it first.
    const int id = at.city_id();
    if (LordOnMap* old = lord(at.owner_id())) {
        eraseFrom(*old->mutable_city_list(), id);
        m_newLords.insert(old->id());
    }
    // Erased even if the next owner is a player, because emplace() below would keep an old value
    // instead of starting at 0.
    m_reserves.erase(id);
    at.set_owner_id(owner);
    at.clear_state_list();
    at.clear_auto_times();
    at.clear_auto_change_force();
    if (LordOnMap* next = lord(owner)) {
        next->add_city_list(id);
        // Keeps the highest number of towns he ever had; later losses don't lower it.
        m_mostTowns[owner] = std::max(m_mostTowns[owner], next->city_list_size());
        m_newLords.insert(owner);
        if (isEmperorWar() && id == kEmperorsTown) meetEmperor(*next);
    }
    if (player(owner)) m_reserves.emplace(id, 0);
    for (auto& [role, one] : m_players) {
        one.searched.erase(id);
        one.hasResourcesChanged = true;
    }
    m_newTowns.insert(id);
}

void Realm::leave(Town& at, int64_t owner) {
    // The soldiers go back to their owners before the list is cleared. giveTown() leaves out this
    // step.
    for (const Army& army : at.army_list()) sendHome(army.owner_id(), army.cur_hp());
    at.clear_army_list();
    changeOwner(at, owner);
}

void Realm::untie(LordOnMap& loser) {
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

// A lord who loses his main town loses all other towns, too. The victor's tier (MatchingConfig) decides how many of
// them the victor gets, and how much food and copper.
void Realm::beat(LordOnMap& loser, int64_t by, const Town& last) {
    constexpr int kFood = 8000, kCoins = 4000;  // each ten levels of the defeated lord add the same amount again
    // Null if nobody has beaten him, as after surrender(). Then `tier` is null too, all towns
    // become ownerless, and there is no food or copper.
    const LordOnMap* victor = lord(by);
    const auto tier = victor ? MatchingConfig::find(std::max(victor->cur_rank_level(), 1)) : nullptr;
    // A copy, because changeOwner() removes each town from the lord's own list.
    const std::vector<int> towns(loser.city_list().begin(), loser.city_list().end());
    int taken = 0;
    for (const int id : towns) {
        Town& at = town(id);
        if (m_sieges.contains(id)) continue;  // changes its owner when the fight is decided
        // If the tier allows two towns and four are not under siege, the first two go to the
        // victor and the other two to nobody.
        const bool isGiven = tier && taken < static_cast<int>(tier->belongcity_count);
        leave(at, isGiven ? by : 0);
        countHeld(at);
        taken += isGiven;
    }
    const int64_t id = loser.id();
    if (victor) ++m_kills[by];
    // Must be set before endVainLetters(), which recognizes the letters of a beaten lord by it.
    m_fallen[id] = now();
    m_newLords.insert(id);
    endVainLetters();
    if (!isEmperorWar()) untie(loser);  // in the emperor war, the team remains together
    msg::msgs11132 news;
    news.set_id(id);
    news.set_name(loser.name());
    news.set_kill_id(by);
    news.set_kill_name(victor ? victor->name() : "");
    // At level 25 this is 3.5, so the food is 28000 times the share of the tier.
    const double wealth = 1 + loser.level() / 10.0;
    news.set_food(std::lround(tier ? kFood * wealth * tier->belongcity_food : 0));
    news.set_coin(std::lround(tier ? kCoins * wealth * tier->belongcity_coin : 0));
    // The main town is added, because defeat() has already given it to the victor and the loop no
    // longer sees it. With two more towns, the news says 3.
    news.set_city_num(taken + 1);
    news.set_city_name(CityConfig::find(last.city_id())->name);
    if (RealmPlayer* one = player(by)) {
        one->food += static_cast<double>(news.food());
        one->copper += static_cast<double>(news.coin());
        one->hasResourcesChanged = true;
        one->count(ProgressType::kPlayerBeaten, 0, 1);
    }
    sendToAll(news);
    const RealmPlayer* beaten = player(id);
    // No mail after a surrender, nor to a player who is present on the map and gets the news
    // there.
    if (!victor || !beaten || (beaten->isHere && playerOf(id))) return;
    const std::string war = isEmperorWar() ? "皇帝战" : "争霸赛";
    beaten->mail(war, "主城" + news.city_name() + "失守，被" + victor->name() + "攻占，您已退出" + war + "。", {});
}

std::vector<Realm::LordResult> Realm::lordResults(int64_t first) const {
    std::vector<LordResult> all;
    for (const LordOnMap& role : m_lords) {
        LordResult& lordResult = all.emplace_back();
        lordResult.lord = role;
        lordResult.kills = valueIn(m_kills, role.id());
        lordResult.fallen = valueIn(m_fallen, role.id());
        // The current number counts as well, because m_mostTowns is updated only when a lord gains
        // a town.
        lordResult.maxTowns = std::max(valueIn(m_mostTowns, role.id()), role.city_list_size());
        // Sums the kills of the lords bound to him, without his own: bound lords with 1 and 2
        // kills give him 3 assists.
        for (const auto& [id, kills] : m_kills)
            lordResult.assists += id != role.id() && areBound(id, role.id()) ? kills : 0;
    }
    // Puts the lord `first` at the front; the others keep their order.
    std::ranges::stable_partition(all, [first](const LordResult& one) { return one.lord.id() == first; });
    return all;
}

void Realm::surrender(RealmPlayer& self, const msg::msgc11119&, msg::msgs11119&) {
    // A lord who has already fallen is left alone, so a repeated request has no effect.
    if (!m_fallen.contains(self.id)) beat(*lord(self.id), 0, town(lord(self.id)->main_city()));
}

// ---------------------------------------------------------------- for developers and roads

void Realm::beginFight() {
    if (isFighting()) return;
    m_fightTime = m_startTime;  // not now(), because the clock of a client may be slow
    msg::msgs11131 push;
    push.set_fight_time(m_fightTime);
    sendToAll(push);
}

void Realm::giveTown(int id, int64_t owner) {
    if (owner != 0 && !lord(owner)) refuse(kNoTie);
    Town& at = town(id);
    at.clear_army_list();
    changeOwner(at, owner);
    // Needed here, because commands call this directly and not through RealmRule, which sends the
    // changes after a request.
    sendChanges();
}

void Realm::giveTowns(int count, int64_t owner) {
    for (const auto& [id, at] : m_towns) {
        const LordOnMap* old = lord(at.owner_id());
        // The count is tested last, so that towns he already owns and main towns of lords don't
        // use it up. If there are too few suitable towns, he gets fewer.
        if (at.owner_id() != owner && !(old && old->main_city() == id) && count-- > 0) giveTown(id, owner);
    }
}

void Realm::defeat(int64_t loser, int64_t victor) {
    LordOnMap& beaten = *lord(loser);
    // The main town changes hands first, so that it isn't among the towns that beat() distributes.
    // An unknown victor is refused here, before anything has changed.
    giveTown(beaten.main_city(), victor);
    beat(beaten, victor, town(beaten.main_city()));
}
