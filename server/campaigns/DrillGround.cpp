/*
 * Keeps the list of campaigns with the player's progress and supplies the rules for two kinds of
 * fights in rooms. Other files add their campaigns to the list by constructing a Campaign. The
 * RoomWar objects decide who may enter, build the enemy and grant the rewards of a victory.
 * Victories in ordinary campaigns add points to the day's state, and openBox() exchanges these
 * points for boxes, either on request or as unclaimed rewards. The hunted beasts are part of the
 * same state and can be made available again a few times.
 */
#include "campaigns/DrillGround.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <set>

#include "Tables.h"
#include "Util/FindIn.h"
#include "activities/Missions.h"
#include "activities/Unclaimed.h"
#include "campaigns/Rooms.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "shared/campaigns/TeamCampaignConfig.h"

// The drill ground (校场): the campaigns that lords fight together in rooms, and the hunt for mythical beasts.

namespace {

constexpr int kRewardTimes = 3, kOwnerTimes = 3, kPoints = 10;
enum ErrorCode {
    kNoMoreChanges = 12507,
    kNoneHunted = 12508,
    kNoBox = 12517
};

// The map is a static variable inside the function because Campaign objects in other files are
// constructed before main(), in an order that C++ doesn't fix between files. This way it exists as
// soon as the first of them needs it.
std::map<int, Campaign::Describe>& others() {
    static std::map<int, Campaign::Describe> all;
    return all;
}

struct CampaignLevels {
    std::map<int, int> won;  // the highest difficulty won, by campaign
    SAVED_AS("CampaignLevels", won);
};
struct CampaignsToday {
    // `fought` also holds the hunt under kBeastCampaign, where it counts just the victories as
    // owner of the room.
    std::map<int, int> fought, scores;  // by campaign
    std::set<int> boxes;
    int changes = 0;             // how often the player has made the hunted beasts available again
    std::map<int, bool> beasts;  // by id; true: the beast was hunted
    SAVED_AS("CampaignsToday", fought, scores, boxes, changes, beasts);
};
CampaignsToday& todayOf(Peer& peer) { return peer.role().today<CampaignsToday>(); }

// Returns the highest difficulty that the player may choose, one above the highest won: 1 without
// a victory, 5 after winning 4, and still 10 after winning 10.
int levelOf(Peer& peer, int campaign) {
    constexpr int kMax = 10;
    return std::min(kMax, valueIn(peer.role().state<CampaignLevels>().won, campaign) + 1);
}

bool isForRooms(const TeamCampaignConfig& row) {
    return row.type != WarfareType::kSingle && row.type != WarfareType::kBoss;
}
bool isOpen(Peer& peer, const TeamCampaignConfig& row) { return attrOf(peer, PlayerAttr::level) >= row.open_level; }

std::map<int, bool>& beastsOf(Peer& peer) {
    auto& beasts = todayOf(peer).beasts;
    // An empty map means that the beasts aren't filled in yet or the level is too low. A player
    // who reaches the level during the day gets them at the next call, so read the beasts through
    // this function and not directly from the state.
    if (beasts.empty() && attrOf(peer, PlayerAttr::level) >= argOf("mythical_campaign_refresh_open_level")) {
        for (const auto& row : MythicalCampaignConfig::rows()) beasts[row.id] = false;
    }
    return beasts;
}
template <class List>
void describeBeasts(Peer& peer, List& list) {
    for (const auto& [id, isHunted] : beastsOf(peer)) {
        auto& beast = *list.Add();
        beast.set_id(id);
        beast.set_is_challenge(isHunted);
    }
}

const Rule progress([](Peer& peer, const msg::msgc12500&, msg::msgs12500& reply) {
    const CampaignsToday& today = todayOf(peer);
    for (const TeamCampaignConfig& row : TeamCampaignConfig::rows()) {
        const Campaign::Describe* describe = findIn(others(), row.id);
        // Registered campaigns are listed at any level, and their function decides what to show.
        // Campaigns in rooms appear once they are open.
        if (!describe && (!isForRooms(row) || !isOpen(peer, row))) continue;
        auto& campaign = *reply.add_copy_progress();
        campaign.set_copy_id(row.id);
        campaign.set_copy_level(levelOf(peer, row.id));
        if (describe) {
            (*describe)(peer, campaign);
            continue;
        }
        // `fought` goes on counting after the last reward, so the difference can become negative.
        campaign.set_reward_times(std::max(0, kRewardTimes - valueIn(today.fought, row.id)));
        campaign.set_scoring(valueIn(today.scores, row.id));
        // The boxes of the day aren't filtered by campaign, so each campaign in rooms carries the
        // full list.
        for (const int box : today.boxes) campaign.add_reward_record(box);
    }
    auto& hunt = *reply.add_copy_progress();
    hunt.set_copy_id(kBeastCampaign);
    hunt.set_captain_reward_times(std::max(0, kOwnerTimes - valueIn(today.fought, kBeastCampaign)));
    describeBeasts(peer, *hunt.mutable_shenshu_list());
});

ItemCounts openBox(Peer& peer, Found<CampaignBoxConfig> row) {
    CampaignsToday& today = todayOf(peer);
    // The insertion comes last because it marks the box as taken. It happens only if the score
    // suffices, and it fails for a box that was opened before.
    if (!row || valueIn(today.scores, row->campaign_id) < row->jifen || !today.boxes.insert(row->id).second)
        refuse(kNoBox);
    return row->reward;
}
const Rule boxClaim([](Peer& peer, const msg::msgc12517& request, msg::msgs12517&) {
    giveItems(peer, openBox(peer, CampaignBoxConfig::find(request.reward_id())));
});
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    // Tries each box through openBox(), which refuses those that aren't earned or are already
    // open. The rules are therefore the same as for a claim by the player.
    for (const CampaignBoxConfig& row : CampaignBoxConfig::rows())
        left.take("校场宝箱", [&] { return openBox(peer, &row); });
});

// Makes the hunted beasts available again.
const Rule otherBeasts([](Peer& peer, const msg::msgc12522&, msg::msgs12522& reply) {
    constexpr int kMax = 3;
    CampaignsToday& today = todayOf(peer);
    // The call of beastsOf() also fills `today.beasts`, which the next lines use directly.
    if (beastsOf(peer).empty() || today.changes >= kMax) refuse(kNoMoreChanges);
    // Without this check, the player could waste one of the changes while all beasts are still
    // available.
    if (std::ranges::none_of(today.beasts, &std::pair<const int, bool>::second)) refuse(kNoneHunted);
    ++today.changes;
    for (auto& [id, isHunted] : today.beasts) isHunted = false;
    describeBeasts(peer, *reply.mutable_shenshu_list());
});

// ---------------------------------------------------------------- fights in rooms

constexpr int kFirstFoe = 8600;

// A factor for the enemy's strength and for the rewards of campaigns. It rises by a tenth with each difficulty.
double growthAt(int level) { return 1 + 0.1 * (level - 1); }

FightSide foeOf(Peer& peer, int id, int level) {
    FightSide side = foe(peer, id);
    // The first difficulty leaves the strength as it is, and the sixth multiplies it by 1.5.
    for (FightHero& hero : side.heroes) hero.strength *= growthAt(level);
    return side;
}

// Everybody gets a fifth of the first item in the campaign's first box. The owner of the room also gets a fifth of the
// second item, if there is one. Both rise with the difficulty. From the fourth victory of a day in the same campaign,
// players get only points.
RoomRewards rewardsFor(Peer& peer, const Room& room) {
    constexpr int kShare = 5;
    CampaignsToday& today = todayOf(peer);
    // Comes before the early return, because points are granted for each victory, even without
    // items.
    today.scores[room.copyId] += kPoints;
    const auto box = findIn(CampaignBoxConfig::rows(), room.copyId, &CampaignBoxConfig::campaign_id);
    // The counter must be on the left of the condition: it rises even if the campaign has no box.
    // Its old values 0, 1 and 2 still bring items.
    if (today.fought[room.copyId]++ >= kRewardTimes || !box) return {};
    const auto shareOf = [&](size_t part) {
        const auto [item, count] = box->reward[part];
        // For example, 50 items at the third difficulty give 50 * 1.2 / 5 = 12.
        return std::pair(item, static_cast<int>(std::lround(count * growthAt(room.copyLevel) / kShare)));
    };
    RoomRewards rewards;
    rewards.all.push_back(shareOf(0));
    if (box->reward.size() > 1) rewards.owner.push_back(shareOf(1));
    return rewards;
}

const RoomWar campaigns(TeamType::kWarTeam, 0,
                        {.refusal =
                             [](Peer& peer, const Room& room) {
                                 const auto row = TeamCampaignConfig::find(room.copyId);
                                 // Difficulties that were already won stay open. The row is tested
                                 // first because the expressions after it dereference it.
                                 const bool isReached =
                                     row && room.copyLevel >= 1 && room.copyLevel <= levelOf(peer, row->id);
                                 return isReached && isForRooms(*row) && isOpen(peer, *row) ? 0 : RoomError::kNotOpen;
                             },
                         .foe = [](Peer& peer,
                                   const Room& room) { return foeOf(peer, kFirstFoe + room.copyId, room.copyLevel); },
                         .win =
                             [](Peer& peer, const Room& room) {
                                 int& won = peer.role().state<CampaignLevels>().won[room.copyId];
                                 // A victory at a lower difficulty must not take back what the
                                 // player has reached.
                                 won = std::max(won, room.copyLevel);
                                 return rewardsFor(peer, room);
                             }});

// In these rooms `copyLevel` isn't a difficulty but the id of a beast in MythicalCampaignConfig.
// The difficulty is the column `hard` of that row.
const RoomWar hunt(TeamType::kWarTeam, kBeastCampaign,
                   {.refusal =
                        [](Peer& peer, const Room& room) {
                            // Finds nothing if the level is too low or the id is unknown. The
                            // functions below rely on this, because they use the row of the beast
                            // without a check.
                            const bool* isHunted = findIn(beastsOf(peer), room.copyLevel);
                            return isHunted && !*isHunted ? 0 : RoomError::kNotOpen;
                        },
                    .foe =
                        [](Peer& peer, const Room& room) {
                            constexpr int kWild = 10, kFirstBeast = 100000;
                            // The last two digits number the beast: an id ending in 03 leads to
                            // the foe 8600 + 10 + 3 = 8613 and the beast 100003.
                            const int beast = room.copyLevel % 100;
                            FightSide side = foeOf(peer, kFirstFoe + kWild + beast,
                                                   MythicalCampaignConfig::find(room.copyLevel)->hard);
                            side.beastId = kFirstBeast + beast;
                            side.beastLevel = side.level;
                            return side;
                        },
                    .win = [](Peer& peer, const Room& room) -> RoomRewards {
                        constexpr int kSouls = 302;  // row of ItemConfig
                        constexpr int kCount = 100;
                        beastsOf(peer)[room.copyLevel] = true;
                        const int count = kCount * MythicalCampaignConfig::find(room.copyLevel)->hard;
                        const bool isOwner = room.ownerId == peer.role().id;
                        // The order matters: the counter rises only for the owner, so victories in
                        // the rooms of others don't use up the owner's rewards. The first three
                        // victories as owner bring the second portion.
                        if (!isOwner || todayOf(peer).fought[kBeastCampaign]++ >= kOwnerTimes)
                            return {{{kSouls, count}}, {}};
                        return {{{kSouls, count}}, {{kSouls, count}}};
                    }});

}  // namespace

// Stores the function in the shared map and keeps nothing in the object. A second campaign with
// the same id would replace the first.
Campaign::Campaign(int id, Describe describe) { others()[id] = std::move(describe); }
