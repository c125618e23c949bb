/*
 * Runs two independent jobs for a player, a fusion and an inscription, which use up three
 * materials and end at a set time. Both share the helpers that check materials, start the clock,
 * shorten it with a hired master's help and charge for the rest. A fusion draws its result at the
 * start and keeps it hidden, whereas an inscription is drawn when it is collected, from the
 * fortune stored at its start. Fortune adds weights to these draws; it rises through elixirs and
 * through help between lords, and belongs to the day, while the jobs are kept beyond it.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "People.h"
#include "ServerTables.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "platform/Random.h"
#include "proto/Fuwen.pb.h"
#include "proto/Hero.pb.h"
#include "shared/items/ItemConfig.h"
#include "shared/items/ItemIds.h"
#include "shared/territory/TerrSmithTables.h"
#include "shared/territory/TerrTypes.h"

// The smithy (铁匠铺) fuses skill books and makes inscriptions. The client receives the result only when the job is
// finished.

namespace {

constexpr int kCannotFuse = 10424, kCannotAsk = 10427, kCannotSpeedUp = 10431, kFortuneIsFull = 10434, kSoldOut = 10435,
              kCannotMake = 10453, kNotDone = 10455, kInscriptionNotDone = 1;
constexpr int kMaterials = 3;
// The listed requests begin a job, hire masters, call for help, or buy and drink elixirs.
// Collecting, speeding up and finishing a job aren't listed, nor is helping others.
const LevelRequirement opening([] { return kSmithOpenLevel; },
                               {10424, 10425, 10427, 10434, 10435, 10436, 10453, 10454});

// A job with timestamp 0 means that the place is free: begin() sets the timestamp, and Clear()
// resets it after the result has been handed over.
struct Smithy {
    msg::skill_mix_msg fusion;
    msg::alabaster_mix_msg making;
    int fusionHelps = 0, makingHelps = 0;  // how often hired masters can still help
    int64_t hiredUntil = 0;
    // Needed because the draw can take place on a later day, when SmithyToday no longer holds this
    // value.
    int makingFortune = 0;  // fortune when the inscription was begun
    SAVED_AS("Smithy", fusion, making, fusionHelps, makingHelps, hiredUntil, makingFortune);
};
struct SmithyToday {
    int fortune = 0, callsForHelp = 0;
    int64_t lastCall = 0;
    std::map<int, int> boughtElixirs;
    std::vector<msg::helpinfo> received, needed;
    // Kept apart from `needed`, because help() removes answered requests there. Without this set,
    // a lord who has been helped would ask again on the same day.
    std::set<int64_t> askers;  // the computer-controlled lords who have asked for help
    SAVED_AS("SmithyToday", fortune, callsForHelp, lastCall, boughtElixirs, received, needed, askers);
};
Smithy& smithyOf(Peer& peer) { return peer.role().state<Smithy>(); }
SmithyToday& todayOf(Peer& peer) { return peer.role().today<SmithyToday>(); }

constexpr int kMaxFortune = 100;
// Anything above the limit is lost: 95 and a gain of 10 give 100.
void raiseFortune(Peer& peer, int value) {
    int& fortune = todayOf(peer).fortune;
    fortune = std::clamp(fortune + value, 0, kMaxFortune);
}
const Command fortune("fortune",
                      [](Peer& peer, int value) { todayOf(peer).fortune = std::clamp(value, 0, kMaxFortune); });

// ---------------------------------------------------------------- jobs

// Returns the types of the three materials. Several of them can come from the same stack of the bag.
std::vector<int> materialsOf(Peer& peer, const google::protobuf::RepeatedField<int64_t>& uids, bool (*fits)(int id),
                             int refusal) {
    // This only checks the stacks and takes nothing, so the callers can still refuse for other
    // reasons. They take the materials later with takeEach().
    std::vector<int> ids;
    for (const int64_t uid : uids) {
        const msg::msgbagitem* item = findItem(peer, uid);
        if (!item || item->lock() || !fits(static_cast<int>(item->type_id()))) refuse(refusal);
        ids.push_back(static_cast<int>(item->type_id()));
    }
    if (ids.size() != kMaterials) refuse(refusal);
    return ids;
}
// A stack that supplies two of the materials is listed twice, with one unit each. A `drawing` of 0
// means that there is none to take.
void takeEach(Peer& peer, const google::protobuf::RepeatedField<int64_t>& uids, int64_t drawing = 0) {
    std::vector<std::pair<int64_t, int64_t>> units;
    for (const int64_t uid : uids) units.emplace_back(uid, 1);
    if (drawing != 0) units.emplace_back(drawing, 1);
    refuseIf(takeItems(peer, units));
}

// The sum selects the rule for the job: qualities 3, 4 and 5 are looked up as 12. The ids must
// have a row in ItemConfig.
int qualityOf(const std::vector<int>& items) {
    int sum = 0;
    for (const int id : items) sum += ItemConfig::find(id)->quality;
    return sum;
}

// Clear() removes what an earlier job left, such as its is_accelerate mark, so fields that aren't
// set here have to be filled in after this call.
template <class Job>
void begin(Job& job, const std::vector<int>& items, int time) {
    job.Clear();
    job.mutable_mix_item_id_list()->Assign(items.begin(), items.end());
    job.set_timestamp(now());
    job.set_end_time(now() + time);
}

// A job can be helped once, and a finished one not at all, so no help is wasted on it. The end
// never moves into the past: with `saved` at 600, a job with 1000 seconds left keeps 400, and one
// with 400 left ends now.
template <class Job>
void speedUp(Job& job, int& helps, int saved) {
    if (helps < 1 || job.is_accelerate() != 0 || job.end_time() <= now()) refuse(kCannotSpeedUp);
    --helps;
    job.set_is_accelerate(1);
    job.set_end_time(std::max(now(), job.end_time() - saved));
}

// Takes the price but leaves the job as it is; the callers hand over the result right afterwards.
// A free place has end time 0 and is refused like a finished job.
template <class Job>
void payForRest(Peer& peer, const Job& job, int startPrice) {
    if (job.end_time() <= now()) refuse(kNotDone);
    const int saved = job.is_accelerate() != 0 ? WorkerPriceConfig::find(1)->derate : 0;
    refuseIf(spend(peer, {{Item::diamond, smithSkipCost(startPrice, now(), job.timestamp(), job.end_time(), saved)}}));
}

// New helps are added to those left over, so 2 left and 5 hired make 7. The new total is returned
// for the reply.
int hire(Peer& peer, int& helps, int offer, bool isEngraver) {
    const auto engraver = InscriptionCreatorConfig::find(offer);
    const auto melter = WorkerFrequencyPriceConfig::find(offer);
    if (!engraver || !melter) refuse(kCannotSpeedUp);
    refuseIf(spend(peer, {isEngraver ? engraver->price : melter->price}));
    return helps += engraver->frequency;
}

// --- fusions

void drawBook(msg::skill_mix_msg& job, const InosculateSkillConfig& rule, const LuckyConfig& luck) {
    constexpr int kOrdinary = 51000, kAdvanced = 61000;  // rows of DropConfig
    constexpr int kPages = 61999;                        // row of ItemConfig
    constexpr int kPageCount = 5;
    // Takes the weights by value, because the lucky ones are appended and the table must stay
    // unchanged. A value in both lists gets both weights: (0, 70) and (1, 30) with a lucky (1, 20)
    // give the value 1 a chance of 50 in 120.
    const auto draw = [](WeightPairs weights, const WeightPairs& lucky) {
        weights.insert(weights.end(), lucky.begin(), lucky.end());
        return drawByWeight(weights);
    };
    const int kind = draw(rule.weight, luck.arise_weight);
    // Kind 1 gives two ordinary books, 2 one advanced book, 4 two advanced books, and any other
    // kind one ordinary book.
    const bool isAdvanced = kind == 2 || kind == 4, isDouble = kind == 1 || kind == 4;
    job.set_reward_id(drawFromPool(isAdvanced ? kAdvanced : kOrdinary).front().first);
    job.set_reward_count(isDouble ? 2 : 1);
    // The pages are a separate draw and come in addition to the books, whatever their kind.
    if (draw(rule.particular, luck.arise_particular) != PreviewRewardConfig::kExtra) return;
    auto& pages = *job.add_particular_reward();
    pages.set_id(kPages);
    pages.set_num(kPageCount);
}

// Returns the fusion as the client may see it: without its result until it is finished.
msg::skill_mix_msg fusionOf(Peer& peer) {
    // Works on a copy, because collect() still needs the result in the saved job. Replies that
    // contain the fusion have to use this function.
    msg::skill_mix_msg job = smithyOf(peer).fusion;
    if (job.end_time() <= now()) return job;
    job.clear_reward_id();
    job.clear_reward_count();
    job.clear_particular_reward();
    return job;
}

const Rule fuse([](Peer& peer, const msg::msgc10424& request, msg::msgs10424& reply) {
    if (smithyOf(peer).fusion.timestamp() != 0) refuse(kCannotFuse);
    const auto books = materialsOf(peer, request.need_item_list(), InosculateSkillConfig::takes, kCannotFuse);
    const auto rule = InosculateSkillConfig::of(qualityOf(books));
    if (!rule) refuse(kCannotFuse);
    // The job is built aside and stored after takeEach(), so that a refusal there leaves the place
    // free.
    msg::skill_mix_msg job;
    begin(job, books, rule->time);
    // For 0, the client would use the fortune of the current day.
    job.set_fortune_value(std::max(1, todayOf(peer).fortune));
    // The draw uses the true fortune, not the raised value above: at 0 the client is told 1, but
    // the weights are those for 0.
    drawBook(job, *rule, LuckyConfig::of(todayOf(peer).fortune));
    takeEach(peer, request.need_item_list());
    smithyOf(peer).fusion = job;
    countMission(peer, ProgressType::kForgeStarted);
    reply.set_fortune_value(todayOf(peer).fortune);
    *reply.mutable_mix_data() = fusionOf(peer);
});

// Shared by the normal and the paid way, which check beforehand that there is something to
// collect. `job` refers to the saved state, so Clear() must come last. Reading the first extra
// reward is enough, because drawBook() adds at most one.
void collect(Peer& peer, msg::msgs10426& reply) {
    msg::skill_mix_msg& job = smithyOf(peer).fusion;
    reply.set_new_skill_id(static_cast<int>(job.reward_id()));
    reply.set_reward_count(static_cast<int>(job.reward_count()));
    ItemCounts made{{reply.new_skill_id(), reply.reward_count()}};
    if (job.particular_reward_size() > 0) {
        reply.set_item_id(job.particular_reward(0).id());
        reply.set_item_num(static_cast<int>(job.particular_reward(0).num()));
        made.emplace_back(reply.item_id(), reply.item_num());
    }
    giveItems(peer, made);
    job.Clear();
}

const Rule collectBook([](Peer& peer, const msg::msgc10426& request, msg::msgs10426& reply) {
    const msg::skill_mix_msg& job = smithyOf(peer).fusion;
    // The timestamp identifies the job, so a repeated or late request can't collect the next one.
    // The test for 0 is needed because a request with timestamp 0 would match a free place.
    if (job.timestamp() == 0 || job.timestamp() != request.timestamp() || job.end_time() > now()) refuse(kNotDone);
    collect(peer, reply);
});
const Rule finishBook([](Peer& peer, const msg::msgc10430&, msg::msgs10430& reply) {
    // This also refuses when there is no fusion or it is already finished, so collect() always
    // finds a job here.
    payForRest(peer, smithyOf(peer).fusion, WorkerPriceConfig::find(1)->initialization_price.second);
    collect(peer, *reply.mutable_receive_data());
});

const Rule speedUpBook([](Peer& peer, const msg::msgc10431&, msg::msgs10431& reply) {
    Smithy& smithy = smithyOf(peer);
    speedUp(smithy.fusion, smithy.fusionHelps, WorkerPriceConfig::find(1)->derate);
    reply.set_hire_npc_times(smithy.fusionHelps);
    *reply.mutable_mix_data() = fusionOf(peer);
});
const Rule hireMelter([](Peer& peer, const msg::msgc10436& request, msg::msgs10436& reply) {
    reply.set_hire_npc_times(hire(peer, smithyOf(peer).fusionHelps, request.type_id(), false));
});
const Rule hireForATime([](Peer& peer, const msg::msgc10425& request, msg::msgs10425& reply) {
    const auto master = WorkerPriceConfig::find(request.id());
    if (!master) refuse(kCannotSpeedUp);
    refuseIf(spend(peer, {master->price}));
    // Extends from the later of now and the current end, so no paid time is lost. With a time of
    // 300 at server time 400, a hire that lasts until 1000 becomes 1300, and one that ended at 100
    // becomes 700.
    reply.set_end_time(smithyOf(peer).hiredUntil = std::max(now(), smithyOf(peer).hiredUntil) + master->time);
});

// --- inscriptions

bool isInscription(int id) {
    // An inscription is made from three existing ones, so this is the test for its materials. An
    // id without a row fails it.
    const auto row = ItemConfig::find(id);
    return row && row->itype == ItemCommonType::kInscription;
}
const Rule engrave([](Peer& peer, const msg::msgc10453& request, msg::msgs10453& reply) {
    msg::alabaster_mix_msg& job = smithyOf(peer).making;
    const msg::msgbagitem* drawing = findItem(peer, request.scroll_id());
    // The type is read now, because it goes into the job after takeEach() has taken the drawing
    // from the bag.
    const int drawingId = drawing ? static_cast<int>(drawing->type_id()) : 0;
    if (job.timestamp() != 0 || !InscriptionItemConfig::find(drawingId)) refuse(kCannotMake);
    const auto stones = materialsOf(peer, request.material_list(), isInscription, kCannotMake);
    const auto rule = InscriptionQualityConfig::of(qualityOf(stones));
    if (!rule) refuse(kCannotMake);
    // Comes before begin(), which writes directly to the saved job; a refusal here must not leave
    // a job behind.
    takeEach(peer, request.material_list(), request.scroll_id());
    begin(job, stones, rule->time);
    // Set after begin(), whose Clear() would erase it.
    job.set_scroll_typeid(drawingId);
    smithyOf(peer).makingFortune = todayOf(peer).fortune;
    countMission(peer, ProgressType::kForgeStarted);
    *reply.mutable_mix_data() = job;
});

// Returns the inscription, and the chips if there are any.
ItemCounts drawInscription(Peer& peer) {
    constexpr int kPositions = 8, kFirst = 120000;
    constexpr int kChips = 308;  // row of ItemConfig
    const msg::alabaster_mix_msg& job = smithyOf(peer).making;
    const std::vector<int> stones(job.mix_item_id_list().begin(), job.mix_item_id_list().end());
    const int appointed = InscriptionItemConfig::find(job.scroll_typeid())->solt;
    // A drawing can fix the position; with 0 it is drawn from 1 to 8.
    const int position = appointed > 0 ? appointed : randomBetween(1, kPositions);
    // Can be dereferenced because engrave refuses stones whose quality sum has no rule.
    const InscriptionQualityConfig& rule = *InscriptionQualityConfig::of(qualityOf(stones));
    const InscriptionLuckyConfig& luck = InscriptionLuckyConfig::of(smithyOf(peer).makingFortune);
    WeightPairs qualities = rule.inscription_quality_weight, chips;
    std::ranges::copy(luck.arise_weight, std::back_inserter(qualities));
    // The extras of the rule and of the fortune go into one draw. Its value is the number of
    // chips, so the item named in the rows isn't used.
    for (const auto* extras : {&rule.extra_produce, &luck.arise_particular}) {
        for (const auto& [item, count, weight] : *extras) chips.emplace_back(count, weight);
    }
    // The id combines position and quality: position 3 and quality 5 give 120000 + 30 + 5 =
    // 120035. The inscription goes first because collectInscription() returns the id of the first
    // entry.
    ItemCounts made{{kFirst + position * 10 + drawByWeight(qualities), 1}};
    // A drawn count of 0 means no chips.
    if (const int count = drawByWeight(chips)) made.emplace_back(kChips, count);
    return made;
}
// Returns the id of the inscription.
int collectInscription(Peer& peer, const ItemCounts& made) {
    giveItems(peer, made);
    smithyOf(peer).making.Clear();
    return made.front().first;
}

const Rule pickUpInscription([](Peer& peer, const msg::msgc10455&, msg::msgs10455& reply) {
    const msg::alabaster_mix_msg& job = smithyOf(peer).making;
    // A free place has end time 0 and would pass for finished, so the timestamp is tested as well.
    if (job.timestamp() == 0 || job.end_time() > now()) refuse(kInscriptionNotDone);
    reply.set_reward_id(collectInscription(peer, drawInscription(peer)));
});
const Rule finishInscription([](Peer& peer, const msg::msgc10456&, msg::msgs10456& reply) {
    // drawInscription() needs the stones and the drawing of a job, so a free place has to be
    // refused before it and not just in payForRest().
    if (smithyOf(peer).making.timestamp() == 0) refuse(kNotDone);
    // Drawing changes nothing in the job. If the payment is refused, this result is dropped and
    // the next attempt draws anew.
    const ItemCounts made = drawInscription(peer);
    payForRest(peer, smithyOf(peer).making, argOf("inscription_position_price"));
    reply.set_reward_id(collectInscription(peer, made));
});

// Inscriptions have their own helps and their own time saving. The job can be sent whole, because
// it holds no result yet.
const Rule speedUpInscription([](Peer& peer, const msg::msgc10457&, msg::msgs10457& reply) {
    Smithy& smithy = smithyOf(peer);
    speedUp(smithy.making, smithy.makingHelps, InscriptionCreatorConfig::find(1)->derate);
    reply.set_hire_npc_times(smithy.makingHelps);
    *reply.mutable_mix_data() = smithy.making;
});
const Rule hireEngraver([](Peer& peer, const msg::msgc10454& request, msg::msgs10454& reply) {
    reply.set_hire_npc_times(hire(peer, smithyOf(peer).makingHelps, request.id(), true));
});
const Rule sendMaking([](Peer& peer, const msg::msgc10452&, msg::msgs10452& reply) {
    reply.set_hire_npc_times(smithyOf(peer).makingHelps);
    *reply.mutable_mix_data() = smithyOf(peer).making;
});

// ---------------------------------------------------------------- fortune

msg::msgs10429 describeFusion(Peer& peer) {
    msg::msgs10429 reply;
    const Smithy& smithy = smithyOf(peer);
    const SmithyToday& today = todayOf(peer);
    reply.set_hire_npc_id(1);
    reply.set_hire_end_time(smithy.hiredUntil);
    reply.set_hire_npc_times(smithy.fusionHelps);
    reply.set_fortune_value(today.fortune);
    reply.set_send_help_times(today.callsForHelp);
    reply.set_last_send_help_time(today.lastCall);
    for (const auto& [id, times] : today.boughtElixirs) {
        auto& elixir = *reply.add_buy_fortune_data();
        elixir.set_type_id(id);
        elixir.set_buy_times(times);
    }
    *reply.mutable_mix_data() = fusionOf(peer);
    return reply;
}
const Rule sendFusion([](Peer& peer, const msg::msgc10429&) { peer.send(describeFusion(peer)); });

const LuckyItemConfig& elixirOf(int itemId) {
    const auto elixir = findIn(LuckyItemConfig::rows(), itemId, &LuckyItemConfig::item_id);
    if (!elixir) refuse(kSoldOut);
    return *elixir;
}

const Rule drink([](Peer& peer, const msg::msgc10434& request, msg::msgs10434& reply) {
    const LuckyItemConfig& elixir = elixirOf(request.type_id());
    const msg::msgbagitem* item = findItem(peer, request.id());
    // The item must be of the requested type; otherwise a request could use up one item and gain
    // the fortune of another.
    if (todayOf(peer).fortune >= kMaxFortune || (item && item->type_id() != elixir.item_id)) refuse(kFortuneIsFull);
    refuseIf(takeItem(peer, request.id(), request.num()));
    // Multiplied before dividing: if 5 units are worth 10, 3 units give 30 / 5 = 6, while 3 / 5 in
    // whole numbers would give 0.
    raiseFortune(peer, elixir.lucky_value * request.num() / elixir.use_num);
    reply.set_fortune_value(todayOf(peer).fortune);
});

const Rule buyElixirs([](Peer& peer, const msg::msgc10435& request, msg::msgs10435& reply) {
    const LuckyItemConfig& elixir = elixirOf(request.type_id());
    // The entry is created with 0 on first use. The reference lets the purchase be counted after
    // the payment.
    int& bought = todayOf(peer).boughtElixirs[elixir.item_id];
    // Elixirs are sold in portions of exactly use_num, and buy_num limits the portions per day,
    // not the units.
    if (request.buy_count() != elixir.use_num || bought >= elixir.buy_num) refuse(kSoldOut);
    // The price of a unit depends on how many portions were bought today: after two purchases, row
    // 3 applies. The elixir's id, counted from 1, selects the column.
    const int price = DrugPriceConfig::find(bought + 1)->price.at(elixir.id - 1);
    refuseIf(spend(peer, {{Item::diamond, int64_t{price} * request.buy_count()}}));
    ++bought;
    giveItems(peer, {{elixir.item_id, request.buy_count()}});
    reply.set_buy_times(bought);
});

// ---------------------------------------------------------------- help

constexpr int kFriend = 1, kMember = 2;

// Describes either side: the helper in `received`, or the asker in `needed`.
msg::helpinfo describeHelp(const Lord& lord, int type) {
    msg::helpinfo help;
    help.set_timestamp(now());
    help.set_type(type);
    help.set_role_id(lord.id);
    help.set_icon(lord.icon);
    help.set_role_name(lord.name);
    return help;
}

// Returns the friends, or the members of the legion, who are online.
std::vector<Lord> helpersOf(Peer& peer, int type) {
    std::vector<Lord> all;
    // Any type other than kFriend is treated as the legion, so a type from a request needs its own
    // check, as in callForHelp. Without a legion the list stays empty.
    if (type == kFriend) {
        all = friendsOf(peer);
    } else if (const LegionState* legion = legionOf(peer)) {
        for (const auto& [id, member] : legion->members) all.push_back(currentLord(member.lord));
    }
    // The members of the legion include the player himself, who must not ask or help himself.
    std::erase_if(all, [own = peer.role().id](const Lord& lord) { return lord.id == own || !isOnline(lord.id); });
    return all;
}

// Every day, up to two computer-controlled lords among the player's friends and legion members ask him for help, if he
// has the level for the smithy.
void askByOthers(Peer& peer) {
    constexpr size_t kMax = 2;
    SmithyToday& today = todayOf(peer);
    if (attrOf(peer, PlayerAttr::level) < kSmithOpenLevel) return;
    for (const int type : {kFriend, kMember}) {
        for (const Lord& lord : helpersOf(peer, type)) {
            // The insertion comes last, so that only computer-controlled lords within the limit
            // are recorded. It fails for a lord who has already asked today, for example as a
            // friend who is also a member.
            if (today.askers.size() < kMax && findComputerLord(lord.id) && today.askers.insert(lord.id).second)
                today.needed.push_back(describeHelp(lord, type));
        }
    }
}

// Sends the help that the player has received, and the requests of others that he can answer.
void sendHelp(Peer& peer) {
    msg::msgs10432 lists;
    SmithyToday& today = todayOf(peer);
    for (const auto& help : today.received) *lists.add_receive_help_list() = help;
    // The names are refreshed in the saved entries too, since a lord may have changed his name
    // after asking.
    for (auto& help : today.needed) {
        help.set_role_name(currentName(help.role_id(), help.role_name()));
        *lists.add_need_help_list() = help;
    }
    peer.send(lists);
}
const Rule listHelp([](Peer& peer, const msg::msgc10432&) {
    askByOthers(peer);
    sendHelp(peer);
});

void takeHelp(Peer& peer, const Lord& helper, int type) {
    auto& received = todayOf(peer).received;
    // Beyond the daily limit the help has no effect: no entry, no fortune and no message.
    if (received.size() >= TerrPolyMaxHelpTime) return;
    received.push_back(describeHelp(helper, type));
    raiseFortune(peer, HelpConfig::find(type)->lucky.second);
    peer.send(describeFusion(peer));
    sendHelp(peer);
}
// Helps the lords for whom `isMeant` returns true. If such a lord is a player, this raises his fortune, within the
// limits of takeHelp().
void help(Peer& peer, const std::function<bool(const msg::helpinfo&)>& isMeant) {
    const Lord own = lordOf(peer);
    // The request is removed whether or not the asker could still use the help. takeHelp() works
    // on the asker's lists, not on the one being filtered here, because players never receive
    // their own requests.
    std::erase_if(todayOf(peer).needed, [&](const msg::helpinfo& asker) {
        if (!isMeant(asker)) return false;
        asPlayer(asker.role_id(), [&](Peer& other) { takeHelp(other, own, static_cast<int>(asker.type())); });
        return true;
    });
}
const Rule helpOne([](Peer& peer, const msg::msgc10428& request, msg::msgs10428&) {
    help(peer, [&](const msg::helpinfo& asker) { return asker.role_id() == request.roleid(); });
});
const Rule helpAll([](Peer& peer, const msg::msgc10433&, msg::msgs10433&) {
    help(peer, [](const msg::helpinfo&) { return true; });
});

// Asks the friends or members who are online, except players who have blocked the asking player. Players can answer
// until midnight. If there are computer-controlled lords among them, one of these helps after a few seconds.
const Rule callForHelp([](Peer& peer, const msg::msgc10427& request, msg::msgs10427&) {
    constexpr double kSoon = 5;
    SmithyToday& today = todayOf(peer);
    const int type = request.type();
    std::vector<Lord> helpers = helpersOf(peer, type);
    // All of this is checked before the call is counted, so a refused one uses up neither the
    // daily number nor the waiting time.
    if (today.callsForHelp >= TerrPolyMaxBegTime || now() < today.lastCall + TerrSendHelpCDTime ||
        !HelpConfig::find(type) || helpers.empty())
        refuse(kCannotAsk);
    ++today.callsForHelp;
    today.lastCall = now();
    const Lord own = lordOf(peer);
    for (const Lord& lord : helpers) {
        asPlayer(lord.id, [&](Peer& other) {
            auto& needed = todayOf(other).needed;
            // Removes an earlier request by the same lord, of either type, so that he is listed at
            // most once and can't be helped twice for repeated calls.
            std::erase_if(needed, [&](const msg::helpinfo& asker) { return asker.role_id() == own.id; });
            if (!hasBlocked(lord.id, own.id)) needed.push_back(describeHelp(own, type));
            sendHelp(other);
        });
    }
    // The players have been asked above; from here on, `helpers` holds just the
    // computer-controlled lords.
    std::erase_if(helpers, [](const Lord& lord) { return !findComputerLord(lord.id); });
    if (helpers.empty()) return;
    // The type and the helper are captured by value, because this runs after the locals are gone.
    // The limit in takeHelp() is tested at that later time.
    after(peer, kSoon, [type, helper = randomOf(helpers)](Peer& player) { takeHelp(player, helper, type); });
});

}  // namespace
