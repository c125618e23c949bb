#include <algorithm>
#include <optional>

#include "Tables.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/Group1.pb.h"
#include "shared/legion/FamilyPowerConfig.h"
#include "shared/legion/RatingTables.h"
#include "social/Chat.h"
#include "war/LegionWarRules.h"
#include "war/WarClock.h"

// The legion's pledge (投名状) for the legion war: an officer chooses a task, and the members can collect a reward when
// it is done.

namespace {

constexpr AchieveType kPledges = AchieveType::kTouMingZhuang;

struct Choice {
    int id = 0;  // 0 until an officer has chosen
    FIELDS(id);
};
struct LegionPledges {
    std::map<int64_t, Weekly<Choice>> all;  // by legion
    SAVED_AS("LegionPledges", all);
};
int& choiceOf(const LegionState& legion) {
    return World::instance().states.get<LegionPledges>().all[legion.id].in(serverWeekNow()).id;
}
int choiceOf(Peer& peer) {
    const LegionState* legion = legionOf(peer);
    return legion ? choiceOf(*legion) : 0;
}

// Returns one task of each grade. The tasks change every week.
std::vector<int> offerFor(GameMapType war) {
    std::map<int, std::vector<int>> byGrade;
    for (const LegionAdvancedTaskConfig& row : LegionAdvancedTaskConfig::rows()) {
        if (row.type == war) byGrade[row.factor].push_back(row.id);
    }
    std::vector<int> offer;
    for (const auto& [grade, ids] : byGrade)
        offer.push_back(ids[static_cast<size_t>(serverWeekNow() + grade) % ids.size()]);
    return offer;
}

// The state that the server has last sent to the player. Before his first request, there is none.
struct PledgeNews {
    bool isOffered = false;
    int id = 0, reward = 0;
    bool operator==(const PledgeNews&) const = default;
};

bool isChoosing(int64_t time = now()) {
    return WarCalendar::phaseOf(warWeekOf(kLegionWar), openServerTime(), time).state == KingWarBtnState::kPrepare;
}
// True if the legion takes part in the war of this week. The other legions can't reach any of the goals.
bool takesPart(const LegionState* legion) { return legion && legionWars().of(legion->id); }

enum RewardState {
    kReady = 1,
    kNotReady = 2,
    kTaken = 3
};
RewardState stateOf(Peer& peer) {
    const auto state = missionState(peer, kPledges, choiceOf(peer));
    return state == AchieveState::kHaseReward ? kTaken : state == AchieveState::kHaseFinish ? kReady : kNotReady;
}
// After the choice, the tasks are shown until the week ends, because the reward is collected there.
PledgeNews newsFor(Peer& peer) {
    const int choice = choiceOf(peer);
    const bool isTime = warPhaseOf(kLegionWar).state >= KingWarBtnState::kPrepare;
    return {choice != 0 || (isTime && takesPart(legionOf(peer))), choice, stateOf(peer)};
}

void sendPledge(Peer& peer) {
    const PledgeNews news = *(peer.role().state<std::optional<PledgeNews>>() = newsFor(peer));
    msg::msgs12150 reply;
    reply.set_id(news.id);
    reply.set_reward_state(news.reward);
    if (news.isOffered) {
        for (const int id : offerFor(GameMapType::kLegionMap)) reply.add_task_list(id);
        for (const int id : offerFor(GameMapType::kEmperorMap)) reply.add_task_list2(id);
    }
    peer.send(reply);
}

// Each member can get the reward only once a week, even if he joins another legion.
const MissionLine pledges({
    .type = kPledges,
    .name = "投名状",
    .hasOwnClaim = true,
    .table = missionsOf<LegionAdvancedTaskConfig>,
    .since = MissionLine::Since::ThisWeek,
    .offer =
        [](Peer& peer) {
            const int id = choiceOf(peer);
            const auto paid = claimedMissions(peer, kPledges);
            const bool isHis = id != 0 && (paid.empty() || paid.front().id == id);
            return isHis ? std::vector<int>{id} : std::vector<int>();
        },
    .isShared = true,
});

// Sends the choice of the legion and the state of the reward when they have changed.
const RoleRule news(nullptr, [](Peer& peer) {
    const auto& told = peer.role().state<std::optional<PledgeNews>>();
    if (told && *told != newsFor(peer)) sendPledge(peer);
});

const Rule info([](Peer& peer, const msg::msgc12150&) { sendPledge(peer); });

void choose(const LegionState& legion, int id) {
    choiceOf(legion) = id;
    postLegionNews(legion, "本军团已立下投名状：" + LegionAdvancedTaskConfig::find(id)->task_text);
}

const Rule choice([](Peer& peer, const msg::msgc12151& request, msg::msgs12151& reply) {
    refuseIf(checkPower(peer, &FamilyPowerConfig::select));
    const std::vector<int> offer = offerFor(GameMapType::kLegionMap);
    const bool isOpen = isChoosing() && takesPart(legionOf(peer));
    if (!isOpen || std::ranges::count(offer, request.id()) == 0) refuse(kConditionNotMet);
    if (choiceOf(peer) != 0) refuse(LegionError::kDoneByOther);
    choose(*legionOf(peer), request.id());
    reply.set_id(request.id());
});

// If no player has chosen, a computer-controlled officer chooses a task that suits the level of the legion. Players who
// may choose have the first half of the preparation phase for it. If a player leads the legion, they have the whole
// phase except the last minute.
constexpr int kMinute = 60;
int64_t nextChoice(int64_t after) {
    const int64_t next = every(kMinute)(after);
    return isChoosing(next) ? next : atTimeOf(kLegionWar, &WarWeek::sign_up_end_time)(after);
}
const WorldRule leaders(nextChoice, [] {
    if (!isChoosing()) return;
    const auto hasOfficer = [](const LegionState& legion, bool isPlayed) {
        return std::ranges::any_of(legion.members, [isPlayed](const auto& one) {
            return (findComputerLord(one.first) == nullptr) == isPlayed &&
                   FamilyPowerConfig::find(one.second.post)->select == 1;
        });
    };
    const WarWeek war = warWeekOf(kLegionWar);
    const int64_t end = timeThisWeek(war.fight_start_time), half = (timeThisWeek(war.sign_up_end_time) + end) / 2;
    for (const auto& [id, legion] : allLegions()) {
        if (!takesPart(&legion) || !hasPlayer(legion) || !hasOfficer(legion, false) || choiceOf(legion) != 0) continue;
        if (now() < (computerLeaderOf(legion) ? half : end - kMinute) && hasOfficer(legion, true)) continue;
        constexpr int kStrong = 3;  // level of the legion for the second task
        choose(legion, offerFor(GameMapType::kLegionMap).at(legion.level() < kStrong ? 0 : 1));
    }
});

const Rule claim([](Peer& peer, const msg::msgc12152&, msg::msgs12152& reply) {
    if (stateOf(peer) != kReady) refuse(kNotEarned);
    const ItemCounts reward = takeMission(peer, kPledges, choiceOf(peer));
    peer.role().state<std::optional<PledgeNews>>() = newsFor(peer);
    giveItems(peer, reward);
    describe(reward, *reply.mutable_reward_list());
    reply.set_reward_state(kTaken);
});

}  // namespace
