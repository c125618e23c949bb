/*
 * Keeps each lord's cards by level, with their dates and flags for rewards that are still open.
 * Shop products, items and the command all lead to addMembership(), which starts or extends a
 * card. Card rewards leave through take(), which marks them as taken in the same step, whether the
 * player claims them, the day ends or a new card replaces the old one. Privileges are computed on
 * demand from the cards that have not expired.
 */
#include <algorithm>
#include <map>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "account/Recharge.h"
#include "account/Vip.h"
#include "activities/Unclaimed.h"
#include "items/Bag.h"
#include "items/Items.h"
#include "lord/Lord.h"
#include "proto/Vip.pb.h"
#include "shared/lord/NobilityTables.h"
#include "shared/territory/TerrTypes.h"
#include "territory/Buildings.h"

// Membership cards. A card is valid for thirty days. It has a reward for the purchase, one for each day and one for a
// renewal.

namespace {

constexpr int kNoReward = 11701;
enum Reward {
    kActive = 1,
    kDaily = 2,
    kRenewal = 3
};

struct Membership {
    int64_t start = 0, end = 0;
    int64_t paidDay = 0;  // the last day whose reward was taken, as a number of serverDay()
    // True while the reward waits to be taken, not once the player has it.
    bool hasActive = false, hasRenewal = false;
    FIELDS(start, end, paidDay, hasActive, hasRenewal);
};
struct Memberships {
    std::map<int, Membership> cards;  // by level
    SAVED_AS("Memberships", cards);
    void fitTables() { cards = knownIds<VipConfig>(cards); }
};

template <class Work>
void eachRunning(Peer& peer, Work work) {
    for (auto& [level, card] : peer.role().state<Memberships>().cards) {
        if (card.end > now()) work(level, card);
    }
}

void tell(Peer& peer) {
    msg::msgs11700 info;
    eachRunning(peer, [&](int level, const Membership& card) {
        msg::msgvip& told = *info.add_vip_list();
        told.set_id(level);
        told.set_start_time(card.start);
        told.set_end_time(card.end);
        told.set_active_reward(card.hasActive);
        told.set_daily_reward(card.paidDay != serverDayNow());
        told.set_renewal_reward(card.hasRenewal);
    });
    peer.send(info);
}

const RoleRule login(tell);
const Rule asked([](Peer& peer, const msg::msgc11700&) { tell(peer); });

// Each std::exchange() tests and clears in one step, so a second call for the same reward falls
// through to the refusal, as does an unknown `reward`. For the daily one, paidDay moves to today
// and the old value decides.
ItemCounts take(Membership& card, int level, int reward) {
    const VipConfig& row = *VipConfig::find(level);
    if (reward == kActive && std::exchange(card.hasActive, false)) return row.active_reward;
    if (reward == kRenewal && std::exchange(card.hasRenewal, false)) return row.renewal_reward;
    if (reward == kDaily && std::exchange(card.paidDay, serverDayNow()) != serverDayNow()) return row.daily_reward;
    refuse(kNoReward);
}
const UnclaimedRule unclaimed([](Peer& peer, UnclaimedRewards& left) {
    for (auto& [level, card] : peer.role().state<Memberships>().cards) {
        for (const int reward : {kDaily, kActive, kRenewal}) {
            // This rule runs at the end of each day. Unclaimed daily rewards are sent at once, all others only when the
            // card has expired.
            const bool isDue = reward == kDaily ? card.end > serverMidnight(now()) : card.end <= now();
            // A card that ran out at 15:00 today still ends after the last midnight, so it earns
            // the daily reward for this day. Rewards already taken are refused by take() and not
            // sent again.
            if (isDue) left.take("会员卡", [&] { return take(card, level, reward); });
        }
    }
});

const Rule claim([](Peer& peer, const msg::msgc11701& request, msg::msgs11701&) {
    Membership* found = findIn(peer.role().state<Memberships>().cards, request.id());
    if (!found || found->end <= now()) refuse(kNoReward);
    giveItems(peer, take(*found, request.id(), request.type()));
});

const Rule gift([](Peer& peer, const msg::msgc10218& request, msg::msgs10218&) {
    auto& taken = *peer.role().info.mutable_bt_gift_list();
    const auto row = BtVipGiftConfig::find(request.id());
    if (!row || std::ranges::count(taken, request.id()) > 0) refuse(kPackTaken);
    refuseIf(spend(peer, {{Item::diamond, row->cost}}));
    giveItems(peer, row->reward);
    taken.Add(request.id());
});

const Product cards({kSilverCard, kGoldCard, kSupremeCard}, [](Peer& peer, const ShopConfig& product) {
    if (const auto card = findIn(VipConfig::rows(), product.id, &VipConfig::product)) addMembership(peer, card->id);
});
const ItemUse cardItems(ItemCommonType::kTeQuanKa,
                        [](Peer& peer, const ItemConfig& item, const msg::msgc10603& request) {
                            constexpr int kBeforeFirst = 7300;
                            // Item 7302 gives level 2, for instance. Several cards at once extend
                            // each other: the first starts or renews, the rest add thirty days
                            // each.
                            for (int64_t i = 0; i < request.num(); ++i) addMembership(peer, item.id - kBeforeFirst);
                            return ItemCounts();
                        });
const Command vip("vip", [](Peer& peer, int level) { addMembership(peer, level); });

}  // namespace

double privilegeOf(Peer& peer, Privilege privilege) {
    // Row 0 holds the values without a card and is the lower limit. Several cards do not add up;
    // the largest value wins.
    double best = VipConfig::find(0)->getValue(privilege);
    eachRunning(peer, [&](int level, const Membership&) {
        best = std::max(best, VipConfig::find(level)->getValue(privilege));
    });
    const auto title = NobilityTitleConfig::find(titleOf(peer));
    return title && privilege == Privilege::kBuildTime ? best + title->privilege1 : best;
}

const VipConfig& cardOf(Peer& peer) {
    int highest = 0;
    eachRunning(peer, [&](int level, const Membership&) { highest = std::max(highest, level); });
    return *VipConfig::find(highest);
}

void addMembership(Peer& peer, int level) {
    constexpr int64_t kLength = int64_t{30} * 86400;
    if (level < 1) return;
    const VipConfig& row = *VipConfig::find(level);  // without the row, the player keeps his card item
    // Creates an entry with `end` 0 for a first card, which then takes the branch for expired
    // cards.
    Membership& card = peer.role().state<Memberships>().cards[level];
    // Collects the unclaimed rewards before those of the new card replace them. They are sent by mail.
    UnclaimedRewards left;
    left.take("会员卡", [&] { return take(card, level, kRenewal); });
    if (card.end > now()) {
        // The remaining time is kept: a card with 5 days left runs for 35. An unclaimed reward for
        // the purchase stays claimable.
        card.end += kLength;
        card.hasRenewal = true;
    } else {
        left.take("会员卡", [&] { return take(card, level, kActive); });
        // paidDay is kept, so a card bought again on the day of its expiry does not pay the daily
        // reward twice.
        card = {.start = now(), .end = now() + kLength, .paidDay = card.paidDay, .hasActive = true};
    }
    // Must follow the update of `card`, because the queue is opened with the new end.
    if (row.getValue(Privilege::kBuildQueueUnlock) > 0) openBuildQueue(peer, kTerrVipBuildQueueId, card.end);
    left.send(peer);
    tell(peer);
}
