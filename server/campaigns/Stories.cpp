/*
 * Lets a player fight through stages that are grouped in chapters and collect rewards for stars
 * and for the number of fights. What he has earned for good is kept in Stories, and the counters
 * of the day are in StoriesToday. A challenge uses the line-up that was saved by an earlier
 * request. Its stars open the next stage, permit sweeps and earn the star boxes. Challenges and
 * sweeps draw on the same tries and both count towards the daily boxes.
 */
#include <algorithm>
#include <map>
#include <set>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "battle/LineUps.h"
#include "campaigns/DrillGround.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "proto/Challenge.pb.h"
#include "shared/campaigns/StageTables.h"
#include "shared/campaigns/TeamCampaignConfig.h"

// The heroes' stories (名将传). All stages share one number of challenges per day.

namespace {

constexpr int kTries = 6, kAllStars = 3;
constexpr int kCampaign = 4;  // row of TeamCampaignConfig

struct Stories {
    std::map<int, int> stars;             // by stage
    std::set<std::pair<int, int>> boxes;  // chapter and box
    std::set<int> starBoxes;
    google::protobuf::RepeatedField<int64_t> lineUp;
    SAVED_AS("Stories", stars, boxes, starBoxes, lineUp);
};
struct StoriesToday {
    // Each fight or sweep moves one from left to made, while a purchase raises only left and
    // bought. After 2 purchases and 5 fights, left is 6 + 2 - 5 = 3 and made is 5.
    int left = kTries, made = 0, bought = 0;
    std::set<int> boxes;
    SAVED_AS("StoriesToday", left, made, bought, boxes);
};

Stories& stateOf(Peer& peer) { return peer.role().state<Stories>(); }
StoriesToday& todayOf(Peer& peer) { return peer.role().today<StoriesToday>(); }

// The list has one price per purchase, so its length is also the daily limit. With 3 prices and 1
// purchase made, 2 are left and the next costs prices()[1].
const std::vector<int>& prices() { return TeamCampaignConfig::find(kCampaign)->change_cost; }
int purchasesLeft(const StoriesToday& today) { return static_cast<int>(prices().size()) - today.bought; }

int starsOf(Peer& peer, int stageId) {
    // The const reference rules out operator[], so looking up a stage without a victory adds no
    // entry to the saved map.
    const auto& stars = stateOf(peer).stars;
    return valueIn(stars, stageId);
}

// Returns the player's stars in a chapter; 0: in all chapters.
int sumOfStars(Peer& peer, int chapterId = 0) {
    int sum = 0;
    // Goes through the table because the saved map doesn't know the chapter of a stage. Saved
    // stars of a stage that isn't in the table don't count.
    for (const auto& stage : ChallengeStageStageConfig::rows()) {
        if (chapterId == 0 || stage.chapter_id == chapterId) sum += starsOf(peer, stage.id);
    }
    return sum;
}

// Appends in ascending order and doesn't clear the list first, so the target should be empty.
template <class Set, class List>
void copy(const Set& from, List& to) {
    for (const int value : from) to.Add(value);
}

const Campaign stages(kCampaign, [](Peer& peer, msg::dailycopyprogress& progress) {
    // Below the level of the first chapter, the number of tries stays unset in the progress
    // message.
    if (peer.role().info.level() >= ChallengeStageChapterConfig::rows()[0].level_limit)
        progress.set_reward_times(todayOf(peer).left);
});

const Rule state([](Peer& peer, const msg::msgc12600&, msg::msgs12600& reply) {
    const Stories& stories = stateOf(peer);
    const StoriesToday& today = todayOf(peer);
    for (const auto& row : ChallengeStageChapterConfig::rows()) {
        auto& chapter = *reply.add_chapter_list();
        chapter.set_chapter_id(row.id);
        // The set holds the boxes of all chapters as pairs, so those of other chapters are skipped
        // here.
        for (const auto& [id, box] : stories.boxes) {
            if (row.id == id) chapter.add_cap_rew_list(box);
        }
        for (const auto& stage : ChallengeStageStageConfig::rows()) {
            if (stage.chapter_id != row.id) continue;
            auto& record = *chapter.add_stage_list();
            record.set_stage_id(stage.id);
            record.set_star(starsOf(peer, stage.id));
        }
    }
    reply.set_challenge_times(today.left);
    reply.set_challenged_times(today.made);
    // The client gets the purchases that are still possible, not those already made.
    reply.set_reset_times(purchasesLeft(today));
    // This is the free number without purchases, so the tries left can be higher: a purchase
    // before the first fight gives 7 of 6.
    reply.set_max_times(kTries);
    copy(stories.starBoxes, *reply.mutable_total_rew_list());
    copy(today.boxes, *reply.mutable_challenge_rew_list());
    *reply.mutable_card_list() = stories.lineUp;
});

const Rule saving([](Peer& peer, const msg::msgc12602& request, msg::msgs12602&) {
    // The check comes before the assignment, so a refused line-up leaves the saved one as it was.
    checkLineUp(peer, {request.card_list().begin(), request.card_list().end()});
    stateOf(peer).lineUp = request.card_list();
});

const Rule challenge([](Peer& peer, const msg::msgc12601& request, msg::msgs12601& reply) {
    const auto stage = ChallengeStageStageConfig::find(request.stage_id());
    StoriesToday& today = todayOf(peer);
    // Stage 1 has no predecessor. Any other stage needs all stars in the stage with the id before
    // it, even across chapters: stage 9 needs 3 stars in stage 8. So the ids must follow each
    // other without gaps. The test for a missing stage must come first because the level test
    // reads its chapter.
    if (!stage || (request.stage_id() > 1 && starsOf(peer, request.stage_id() - 1) < kAllStars) ||
        attrOf(peer, PlayerAttr::level) < ChallengeStageChapterConfig::find(stage->chapter_id)->level_limit)
        refuse(kStageClosed);
    if (today.left <= 0) refuse(kNoTries);
    Stories& stories = stateOf(peer);
    *reply.mutable_report() = fight(fightersOf(peer, stories.lineUp), foe(peer, 3000 + request.stage_id()));
    auto& record = *reply.mutable_stage();
    record.set_stage_id(request.stage_id());
    record.set_win(reply.report().state() == 1);
    reply.set_win(record.win());
    const ItemCounts items = record.win() ? dropsOf(stage->drop_id) : ItemCounts();
    // A defeat costs a try as well and counts towards the daily boxes.
    --today.left;
    ++today.made;
    if (record.win()) {
        int& stars = stories.stars[request.stage_id()];
        // Only an improvement is stored: a victory with 2 stars leaves an earlier 3 in place. For
        // a first victory, operator[] has just created the entry with 0.
        stars = std::max(stars, starsFor(reply.report()));
        giveItems(peer, items);
        describe(items, *reply.mutable_item());
        countMission(peer, ProgressType::kChallengeWon);
    }
    // This is the best result so far, not that of this fight. After a defeat, the client still
    // gets the stars won earlier.
    record.set_star(starsOf(peer, request.stage_id()));
    reply.set_challenge_times(today.left);
    reply.set_challenged_times(today.made);
});
const Rule skipping([](Peer&, const msg::msgc12604&, msg::msgs12604&) {});  // every player can skip the replay

const Rule sweep([](Peer& peer, const msg::msgc12605& request, msg::msgs12605& reply) {
    StoriesToday& today = todayOf(peer);
    // No fight takes place, so an earlier victory with all stars is what entitles the player to
    // the drops.
    if (starsOf(peer, request.stage_id()) < kAllStars) refuse(kConditionNotMet);
    if (today.left <= 0) refuse(kNoTries);
    // The drops are determined once and kept, so the reply shows the same items that go into the
    // bag.
    const ItemCounts items = dropsOf(ChallengeStageStageConfig::find(request.stage_id())->drop_id);
    --today.left;
    ++today.made;
    describe(items, *reply.add_award_all_list()->mutable_award_list());
    reply.set_challenge_time(today.left);
    reply.set_challenged_times(today.made);
    giveItems(peer, items);
    countMission(peer, ProgressType::kChallengeWon);
});

const Rule purchase([](Peer& peer, const msg::msgc12606&, msg::msgs12606& reply) {
    StoriesToday& today = todayOf(peer);
    if (purchasesLeft(today) <= 0) refuse(kNoTries);
    // The check above keeps the index inside the price list. The counters change only after the
    // payment, so a player who can't pay keeps his state.
    refuseIf(spend(peer, {{Item::diamond, prices()[static_cast<size_t>(today.bought)]}}));
    ++today.bought;
    ++today.left;
    reply.set_challenge_times(today.left);
    reply.set_reset_times(purchasesLeft(today));
});

const Rule starBox([](Peer& peer, const msg::msgc12603& request, msg::msgs12603& reply) {
    Stories& stories = stateOf(peer);
    ItemCounts items;
    if (request.op_type() == 1) {
        const auto chapter = ChallengeStageChapterConfig::find(request.chapter_id());
        // The client counts boxes from 1. An index of 0 becomes a huge number in the cast, which
        // the size check then refuses.
        const auto box = static_cast<size_t>(request.index() - 1);
        // emplace must stay last, because it marks the box as taken while it tests whether it was
        // taken before. If it came earlier, a player with too few stars would lose the box. The
        // lists drop_id and reward_starlv belong together by position.
        if (!chapter || box >= chapter->drop_id.size() ||
            sumOfStars(peer, request.chapter_id()) < chapter->reward_starlv[box] ||
            !stories.boxes.emplace(request.chapter_id(), request.index()).second)
            refuse(kNotEarned);
        items = poolOf(chapter->drop_id[box]);
    } else {
        const auto row = ChallengeStageStarsConfig::find(request.index());
        // These boxes count the stars of all chapters. Here, too, the insertion comes last, so
        // that only an earned box is marked.
        if (!row || sumOfStars(peer) < row->reward_starlv || !stories.starBoxes.insert(request.index()).second)
            refuse(kNotEarned);
        items = row->reward;
    }
    describe(items, *reply.mutable_item_list());
    copy(stories.starBoxes, *reply.mutable_total_rew_list());
    giveItems(peer, items);
});

// Tests and marks a box in one step, for requests as well as for unclaimed rewards, so neither way
// can pay a box that the other has already paid that day.
ItemCounts openDailyBox(StoriesToday& today, Found<ChallengeStageDailyboxConfig> row) {
    if (!row || today.made < row->daily_times || !today.boxes.insert(row->id).second) refuse(kNotEarned);
    return row->reward;
}
const Rule dailyBox([](Peer& peer, const msg::msgc12607& request) {
    StoriesToday& today = todayOf(peer);
    const ItemCounts reward = openDailyBox(today, ChallengeStageDailyboxConfig::find(request.index()));
    msg::msgs12607 reply;
    reply.set_index(request.index());
    describe(reward, *reply.mutable_item_list());
    copy(today.boxes, *reply.mutable_challenge_rew_list());
    // The reply goes out before the items are given.
    peer.send(reply);
    giveItems(peer, reward);
});
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    // Every box is tried, and openDailyBox refuses those that aren't earned or are already taken.
    for (const auto& row : ChallengeStageDailyboxConfig::rows())
        left.take("名将传挑战宝箱", [&] { return openDailyBox(todayOf(peer), &row); });
});

// "stories 9" gives the first nine stages all stars, and "stories 9 2" gives them two stars each.
const Command stories("stories", [](Peer& peer, int last, int stars) {
    // Overwrites the saved stars instead of keeping the best, so the command can also lower them.
    for (int id = 1; id <= last; ++id) stateOf(peer).stars[id] = stars > 0 ? stars : kAllStars;
});

}  // namespace
