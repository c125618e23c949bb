/*
 * Runs the normal and the elite campaign through shared templates, where a Set names the tables
 * and Reply the message to answer with. A fight or a sweep first asks refusal, then lets pay book
 * the stamina and the try, and hands out the drops. Stars, boxes, visits and the line-up are kept
 * for good, while tries and resets belong to the day. sendState builds the client's whole picture
 * from the tables and this state, at login, on request and after a fight.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "Heroes.h"
#include "Items.h"
#include "Missions.h"
#include "Pool.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "platform/Random.h"
#include "proto/Copy.pb.h"

// The campaign. What changes goes out before the reply: bag, stamina, the state of the stages.

namespace {

enum ErrorCode {
    kNoPower = 10703,
    kNoTries = 10711,
    kNotReached = 10712,
    kNotOpen = 10713
};

// The tables of the normal and the elite campaign.
struct Set {
    const char *stages, *chapters, *resets;
    // The stage that needs no earlier one to be won; refusal and the stages command both rely on
    // it.
    int firstStage;
};
constexpr Set kNormal{"StageConfig", "StageChapterConfig", "StageResetConfig", 1};
constexpr Set kElite{"StageEliteConfig", "StageEliteBoxConfig", "StageEliteResetConfig", 1001};

struct Tries {
    // A reset clears made but raises resets, which limits and prices further resets on the same
    // day.
    int made = 0, resets = 0;
};
struct Campaign {
    std::map<int, int> stars;             // by stage; elite ones have ids of their own
    // Pairs of a chapterKey and the level of a box, so a pair that is present means the box was
    // opened.
    std::set<std::pair<int, int>> boxes;  // elite chapters are 100 more
    // Positions in the chapter's heor_list, counted from 1.
    std::map<int, std::set<int>> visits;  // by chapter
    google::protobuf::RepeatedField<int64_t> lineUp;
};
struct Day {
    std::map<int, Tries> tries;
};

Campaign& stateOf(Peer& peer) {
    Campaign& state = peer.role().state<Campaign>();
    // A new lord's best six.
    constexpr int kPlaces = 6;
    // Done only while the line-up is empty. The zeros fill it up to six places, so it isn't chosen
    // again at the next call, even for a lord with fewer heroes; an empty line-up saved later
    // brings the choice back.
    if (state.lineUp.empty()) {
        for (const msg::msghero& hero : heroesOf(peer)) {
            if (hero.primary() == 0 && state.lineUp.size() < kPlaces) state.lineUp.Add(hero.id());
        }
        state.lineUp.Resize(kPlaces, 0);
    }
    return state;
}

int starsOf(Peer& peer, int stageId) {
    const auto& stars = stateOf(peer).stars;
    return valueIn(stars, stageId);
}

// Elite chapter 3 becomes 103, apart from normal chapter 3 in the same set. The address is
// compared, so pass kNormal or kElite itself, not a copy.
int chapterKey(const Set& set, int chapterId) { return chapterId + (&set == &kElite ? 100 : 0); }

void sendState(Peer& peer) {
    const Campaign& state = stateOf(peer);
    const Day& day = peer.role().today<Day>();
    msg::msgs10700 reply;
    const auto add = [&](const Set& set, auto& chapters) {
        for (const auto& row : rowsOf(set.chapters)) {
            msg::msgchapter& chapter = *chapters.Add();
            chapter.set_chapter_id(row["id"]);
            for (const auto& [key, level] : state.boxes) {
                if (key == chapterKey(set, chapter.chapter_id())) chapter.add_reward_list(level);
            }
            for (const auto& stage : rowsOf(set.stages)) {
                if (stage["chapter_id"] != row["id"]) continue;
                const int id = stage["id"];
                // Looked up without inserting, so that describing the stages doesn't create an
                // entry for each; a missing one means no tries and no resets today.
                const auto tries = day.tries.find(id);
                msg::msgcopy& copy = *chapter.add_copy_list();
                copy.set_copy_id(id);
                copy.set_star(starsOf(peer, id));
                copy.set_challenge_time(tries == day.tries.end() ? 0 : tries->second.made);
                copy.set_reset_time(tries == day.tries.end() ? 0 : tries->second.resets);
            }
        }
    };
    add(kNormal, *reply.mutable_chapter_list());
    add(kElite, *reply.mutable_elite_chapter_list());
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

const RoleRule login([](Peer& peer) { sendState(peer); });
const Rule<msg::msgc10700> asked([](Peer& peer, const msg::msgc10700&) { sendState(peer); });

const Rule<msg::msgc10702> saving([](Peer& peer, const msg::msgc10702& request) {
    stateOf(peer).lineUp = request.card_list();
    msg::msgs10702 reply;
    *reply.mutable_card_list() = request.card_list();
    peer.send(reply);
});

// Why the lord may not fight for a stage; 0 if he may.
int refusal(Peer& peer, const Set& set, const nlohmann::json& stage) {
    // Must come first, since the tests below read columns of the row.
    if (stage.is_null()) return kNotOpen;
    const auto& stars = stateOf(peer).stars;
    const int id = stage["id"];
    if (peer.role().info.level() < stage["level_limit"].get<int>()) return kNotOpen;
    // A stage is won if it has an entry in stars. Ids run on without gaps for this: 1005 needs
    // 1004, while 1 and 1001 need nothing.
    if (id > set.firstStage && !stars.contains(id - 1)) return kNotOpen;
    // The index creates an entry with zero tries on first use, which counts as untouched.
    if (peer.role().today<Day>().tries[id].made >= stage["challenge_times"].get<int>()) return kNoTries;
    return attrOf(peer, PlayerAttr::power) < stage["power_cost"].get<int>() ? kNoPower : 0;
}

// Checks nothing by itself, so refusal must have returned 0 for the same stage just before.
void pay(Peer& peer, const nlohmann::json& stage) {
    setAttrs(peer, {{PlayerAttr::power, attrOf(peer, PlayerAttr::power) - stage["power_cost"].get<int64_t>()}});
    ++peer.role().today<Day>().tries[stage["id"].get<int>()].made;
}

template <class Reply>
void challenge(Peer& peer, const Set& set, int stageId) {
    const nlohmann::json stage = rowOf(set.stages, "id", stageId);
    if (const int error = refusal(peer, set, stage)) return refuse<Reply>(peer, error);
    // Paid before the fight, so a defeat costs the same stamina and try as a victory.
    pay(peer, stage);
    Campaign& state = stateOf(peer);
    Reply reply;
    *reply.mutable_report() =
        fight(sideOf(peer, state.lineUp), bandits(stage["name"], stageId % 1000, &set == &kElite ? 40 : 1));
    reply.set_win(reply.report().state() == 1);
    if (reply.win()) {
        reply.set_star(starsFor(state.lineUp));
        // Creating the entry is also what opens the next stage. A worse victory later doesn't
        // lower the stars.
        int& stars = state.stars[stageId];
        stars = std::max(stars, reply.star());
        // Fetched once and used for both the bag and the reply, so the client is shown exactly
        // what it was given.
        const ItemCounts items = dropsOf(stage["drop_id"]);
        giveItems(peer, items);
        describe(items, *reply.mutable_item());
        countMission(peer, Deed::kStageWon, stageId);
    }
    reply.mutable_copy()->set_copy_id(stageId);
    // The star is still 0 after a defeat, because only a victory sets it.
    reply.mutable_copy()->set_star(reply.star());
    reply.mutable_copy()->set_win(reply.win());
    sendState(peer);
    peer.send(reply);
}
const Rule<msg::msgc10701> normalFight([](Peer& peer, const msg::msgc10701& request) {
    challenge<msg::msgs10701>(peer, kNormal, request.copy_id());
});
const Rule<msg::msgc10708> eliteFight([](Peer& peer, const msg::msgc10708& request) {
    challenge<msg::msgs10708>(peer, kElite, request.copy_id());
});

template <class Reply>
void sweep(Peer& peer, const Set& set, int stageId) {
    constexpr int kMost = 10, kAllStars = 3;
    const nlohmann::json stage = rowOf(set.stages, "id", stageId);
    // Asked before the stars, and again before each run below; passing here means that at least
    // one run takes place.
    if (const int error = refusal(peer, set, stage)) return refuse<Reply>(peer, error);
    if (starsOf(peer, stageId) < kAllStars) return refuse<Reply>(peer, kNotReached);
    Reply reply;
    ItemCounts all;
    // pay uses up stamina and tries, so each run is checked anew. With 3 tries left there are 3
    // runs, and never more than kMost.
    for (int run = 1; run <= kMost && refusal(peer, set, stage) == 0; ++run) {
        pay(peer, stage);
        const ItemCounts items = dropsOf(stage["drop_id"]);
        auto& record = *reply.add_award_all_list();
        record.set_times(run);
        describe(items, *record.mutable_award_list());
        all.insert(all.end(), items.begin(), items.end());
    }
    // The drops of all runs are handed out together, while the reply lists them run by run.
    giveItems(peer, all);
    reply.set_stage_id(stageId);
    reply.set_challenge_time(peer.role().today<Day>().tries[stageId].made);
    // Each run counts as a victory for the mission.
    countMission(peer, Deed::kStageWon, stageId, reply.award_all_list_size());
    peer.send(reply);
}
const Rule<msg::msgc10706> normalSweep([](Peer& peer, const msg::msgc10706& request) {
    sweep<msg::msgs10706>(peer, kNormal, request.stage_id());
});
const Rule<msg::msgc10710> eliteSweep([](Peer& peer, const msg::msgc10710& request) {
    sweep<msg::msgs10710>(peer, kElite, request.stage_id());
});

template <class Reply>
void reset(Peer& peer, const Set& set, int stageId) {
    constexpr int kMostResets = 2;
    Tries& tries = peer.role().today<Day>().tries[stageId];
    if (tries.resets >= kMostResets) return refuse<Reply>(peer, kNoTries);
    // The resets already made today choose the step of the price: 0 for the first, 1 for the
    // second.
    const auto& price = (*stepOf(rowsOf(set.resets), tries.resets))["reset_cost"];
    if (const int error = spend(peer, {{Item::diamond, price.template get<int64_t>()}}))
        return refuse<Reply>(peer, error);
    // Only after the payment has succeeded. The tries start again, while the count of resets goes
    // on.
    tries = {.made = 0, .resets = tries.resets + 1};
    Reply reply;
    reply.set_stage_id(stageId);
    reply.set_challenge_time(0);
    reply.set_reset_time(tries.resets);
    peer.send(reply);
}
const Rule<msg::msgc10707> normalReset([](Peer& peer, const msg::msgc10707& request) {
    reset<msg::msgs10707>(peer, kNormal, request.stage_id());
});
const Rule<msg::msgc10711> eliteReset([](Peer& peer, const msg::msgc10711& request) {
    reset<msg::msgs10711>(peer, kElite, request.stage_id());
});

template <class Reply>
void openBox(Peer& peer, const Set& set, int chapterId, int level) {
    const nlohmann::json chapter = rowOf(set.chapters, "id", chapterId);
    // The level is checked here because level - 1 indexes the lists of three boxes below.
    if (chapter.is_null() || level < 1 || level > 3) return refuse<Reply>(peer, kNotReached);
    Campaign& state = stateOf(peer);
    int stars = 0;
    // The stars of all stages in the chapter are added up: three stages with 3, 2 and 3 stars make
    // 8.
    for (const auto& stage : rowsOf(set.stages)) {
        if (stage["chapter_id"] == chapterId) stars += starsOf(peer, stage["id"]);
    }
    const auto place = static_cast<size_t>(level - 1);
    const bool isReached = stars >= chapter["reward_starlv"][place].get<int>();
    // The box is noted only if the stars suffice, as the second test isn't run otherwise; a
    // request that comes too early therefore doesn't use it up. A box opened before makes emplace
    // report false.
    if (!isReached || !state.boxes.emplace(chapterKey(set, chapterId), level).second)
        return refuse<Reply>(peer, kNotReached);
    const ItemCounts items = poolOf(chapter["drop_id"][place]);
    Reply reply;
    reply.set_chapter_id(chapterId);
    reply.set_index(level);
    describe(items, *reply.mutable_item_list());
    peer.send(reply);
    giveItems(peer, items);
    countMission(peer, Deed::kStarBox);
}
const Rule<msg::msgc10703> normalBox([](Peer& peer, const msg::msgc10703& request) {
    openBox<msg::msgs10703>(peer, kNormal, request.chapter_id(), request.index());
});
const Rule<msg::msgc10709> eliteBox([](Peer& peer, const msg::msgc10709& request) {
    openBox<msg::msgs10709>(peer, kElite, request.chapter_id(), request.index());
});

// One of those who weren't visited yet, by chance.
const Rule<msg::msgc10705> visit([](Peer& peer, const msg::msgc10705& request) {
    const nlohmann::json chapter = rowOf("StageChapterConfig", "id", request.copy_id());
    // A chapter without heroes to visit has no list here.
    if (chapter.is_null() || !chapter["heor_list"].is_array()) return refuse<msg::msgs10705>(peer, kNotOpen);
    Campaign& state = stateOf(peer);
    // The whole chapter must be won first; a single stage without an entry in stars refuses the
    // visit.
    for (const auto& stage : rowsOf("StageConfig")) {
        if (stage["chapter_id"] == request.copy_id() && !state.stars.contains(stage["id"].get<int>()))
            return refuse<msg::msgs10705>(peer, kNotOpen);
    }
    std::set<int>& visited = state.visits[request.copy_id()];
    std::vector<int> left;
    // Positions count from 1, as in visits and in the reply, hence the - 1 when the list is read
    // below.
    for (int pos = 1; pos <= static_cast<int>(chapter["heor_list"].size()); ++pos) {
        if (!visited.contains(pos)) left.push_back(pos);
    }
    if (left.empty()) return refuse<msg::msgs10705>(peer, kNotReached);
    // The number of earlier visits picks the price, so the first visit uses entry 0. Someone is
    // still left at this point, which keeps the index below the number of heroes.
    const int64_t price = chapter["diamond_cost"][visited.size()];
    if (const int error = price > 0 ? spend(peer, {{Item::diamond, price}}) : 0)
        return refuse<msg::msgs10705>(peer, error);
    // Drawn only after the payment, so a refused visit neither reveals nor uses up a hero.
    const int pos = randomOf(left);
    visited.insert(pos);
    // An entry of the list is itself a list, whose first value is the hero's id.
    const int heroId = chapter["heor_list"][static_cast<size_t>(pos - 1)][0];
    addHero(peer, heroId);
    msg::msgs10705 reply;
    reply.set_copy_id(request.copy_id());
    reply.set_card_id(heroId);
    reply.set_card_index(pos);
    reply.set_time(static_cast<int>(visited.size()));
    peer.send(reply);
});

// The first stages are won: "stages 12 3" with three stars each. Elite ones begin at 1001.
const Command stages("stages", [](Peer& peer, int last, int stars) {
    for (const Set* set : {&kNormal, &kElite}) {
        for (const auto& stage : rowsOf(set->stages)) {
            const int id = stage["id"];
            // One call changes one campaign: "stages 12 3" sets normal stages 1 to 12, "stages
            // 1003 3" sets elite stages 1001 to 1003 and leaves the normal ones alone.
            if (id >= set->firstStage && id <= last && (last > 1000) == (set == &kElite))
                stateOf(peer).stars[id] = stars;
        }
    }
    sendState(peer);
});

}  // namespace
