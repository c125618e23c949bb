/*
 * Pays the players when a war is over and shows them the result. Each player who has entered is
 * put on the waiting list, gets the result if he is online, and receives his rewards by mail
 * either way. Those who were offline stay in m_waiting, and the rule at the end of the code sends
 * them the result at login. Places come from sorting all lords by some worth, and the place of a
 * legion from the list of legions that are out, so the war has to be finished first.
 */
#include "war/LegionWarSettlement.h"

#include <algorithm>
#include <array>

#include "Tables.h"
#include "Util/FindIn.h"
#include "items/Pool.h"
#include "proto/LegionMap1.pb.h"
#include "shared/items/ItemConfig.h"
#include "shared/war/EntrantTables.h"
#include "war/LegionWarRules.h"

namespace {

// The order matters twice: the position plus 1 is the type in LegionWarRewardConfig, and
// sendResult fills its three lists in the same order.
constexpr LegionIntegralType kPaidRankings[] = {LegionIntegralType::kLegionTransport, LegionIntegralType::kLegionKill,
                                                LegionIntegralType::kLegionBuild};

template <class Row>
Found<Row> rowFor(int64_t place) {
    // Finds the first row that covers the place, or null if there is none, and then the callers
    // leave out that reward.
    return findIn(Row::rows(), true, [place](const Row& row) { return row.isFor(place); });
}

std::string placeText(const std::string& ranking, int64_t place) {
    return ranking + "第" + std::to_string(place) + "名";
}

}  // namespace

void LegionWarSettlement::pay() {
    // Each player has his own guarded call, so that trouble with one payment doesn't stop the
    // others.
    for (const auto& entry : m_war.players()) runGuarded([&] { pay(entry.second); });
}

void LegionWarSettlement::pay(const WarFighter& self) {
    if (!self.hasEntered) return;
    // Must come before sendResult, which does nothing for players who aren't waiting.
    m_waiting.insert(self.id);
    sendResult(self);
    if (self.own.score() > 0) payRankings(self);  // without points, he gets no rewards for rankings
    self.mailUnopened(m_war.points.unopened(self));
}

void LegionWarSettlement::sendResult(const WarFighter& self) {
    if (!m_waiting.contains(self.id) || !::playerOf(self.id)) return;
    // Removed as soon as he is known to be online, so a later login doesn't show the result again.
    m_waiting.erase(self.id);
    msg::msgs13071 end;
    // Read backwards: the legion that was entered last comes first.
    for (auto legion = m_war.legionsOut().rbegin(); legion != m_war.legionsOut().rend(); ++legion) {
        *end.add_group_list() = *legion;
        end.add_group_rank_list(legion->group_id());
    }
    const std::array lists{end.mutable_wakuang_list(), end.mutable_shadi_list(), end.mutable_jianshe_list()};
    std::set<int64_t> named;
    for (size_t i = 0; i < lists.size(); ++i) {
        constexpr size_t kBest = 3;
        const auto worth = [&](const msg::legionrole& role) { return m_war.points.of(role, kPaidRankings[i]); };
        // The client shows the rewards for these ranks. A player without points gets none.
        if (self.own.score() > 0) end.add_my_rank_list(placeOf(self, worth));
        std::vector<msg::legionrole> best = rank(worth);
        best.resize(std::min(best.size(), kBest));
        for (const msg::legionrole& role : best) {
            lists[i]->Add(role.base().id());
            // A lord can be among the best in several rankings. His id then stands in each list,
            // but his data is sent once.
            if (named.insert(role.base().id()).second) *end.add_role_list() = role.base();
        }
    }
    // Comes after the places in the three rankings, so the list has four entries in the order of
    // the reward types.
    if (self.own.score() > 0) end.add_my_rank_list(placeOfLegion(self));
    self.send(end);
}

void LegionWarSettlement::payRankings(const WarFighter& self) {
    std::map<int, int64_t> rewards;
    int type = 0;
    for (const LegionIntegralType ranking : kPaidRankings) {
        const int place = placeOf(self, [=, this](const auto& role) { return m_war.points.of(role, ranking); });
        // Place 0 means that he has done nothing of this kind; the row for all others applies
        // then.
        const int paid = place == 0 ? LegionWarRewardConfig::kOthers : place;
        // The type runs from 1 to 3. Rewards are summed by item, so 100 of an item from each of
        // two rankings become a single entry of 200.
        for (const auto& [item, count] : LegionWarRewardConfig::of(LegionWar::roomConfig(), ++type, paid)->reward_list)
            rewards[item] += count;
    }
    self.mail("军团战结算", "军团战中运矿、杀敌、建设，各有所赏。军团大势与军威中尚未领取的奖励，将于周日随信送达。",
              ItemCounts(rewards.begin(), rewards.end()));

    payPlaceOfLegion(self);
    const int place = placeOf(self, &msg::legionrole::score);
    if (const auto row = rowFor<LegionMapPersonRuleRewardConfig>(place))
        self.mail("个人排名奖励", placeText("军团战个人", place), row->reward_list);
    const LegionMapGuarRuleRewardConfig& shares = LegionMapGuarRuleRewardConfig::rows().front();
    // One share for each full personal_score, up to condition_list shares. If these are 100 and
    // 20, a score of 750 gives 7 shares and 5000 gives 20. Without a full share there is no mail.
    if (const int64_t count = std::min<int64_t>(self.own.score() / shares.personal_score, shares.condition_list)) {
        ItemCounts sum(shares.reward_list);
        for (auto& [item, number] : sum) number *= count;
        self.mail("积分累计奖励", "军团战个人积分" + std::to_string(self.own.score()), sum);
    }
    self.addPrestige(self.own.score());
}

// Members of the three best legions also get seals if they have enough points.
void LegionWarSettlement::payPlaceOfLegion(const WarFighter& self) {
    // This is type 4, which follows the three personal rankings.
    constexpr int kRanking = std::size(kPaidRankings) + 1;
    constexpr int kSeal = 265;  // row of ItemConfig
    const int place = placeOfLegion(self);
    std::string text = placeText("军团战军团", place);
    ItemCounts sum(LegionWarRewardConfig::of(LegionWar::roomConfig(), kRanking, place)->reward_list);
    if (const auto row = rowFor<LegionMapRuleRewardConfig>(place)) {
        ItemCounts seals(row->reward_list);
        // Of this row only the seals are used. The other rewards for the legion's place come from
        // LegionWarRewardConfig.
        std::erase_if(seals, [](const auto& item) { return item.first != kSeal; });
        if (self.own.score() >= row->personal_score)
            addItems(sum, seals);
        else
            text += "。个人积分" + std::to_string(self.own.score()) + "，未满" + std::to_string(row->personal_score) +
                    "，不授" + ItemConfig::find(kSeal)->name;
    }
    self.mail("军团排名奖励", text, sum);
}

// Returns the rank of the player's legion. Only for wars that are over.
int LegionWarSettlement::placeOfLegion(const WarFighter& self) const {
    // Each legion whose members are paid must be in legionsOut by now, the winner included.
    return static_cast<int>(
        mustExist(findIn(m_war.legionsOut(), self.legion(), &msg::legionquitgroup::group_id)).rank());
}

int LegionWarSettlement::placeOf(const WarFighter& self, const Worth& worth) const {
    const std::vector<msg::legionrole> roles = rank(worth);
    const auto own = std::ranges::find(roles, self.id, [](const auto& role) { return role.base().id(); });
    // Lords with equal worth get different places: 50, 50 and 0 give the places 1, 2 and 0.
    return own == roles.end() || worth(*own) == 0 ? 0 : static_cast<int>(own - roles.begin()) + 1;
}

std::vector<msg::legionrole> LegionWarSettlement::rank(const Worth& worth) const {
    std::vector<msg::legionrole> roles = m_war.allRoles();
    // The sort is stable, so lords with equal worth keep the order of allRoles, and the places in
    // the result agree with those that are paid.
    std::ranges::stable_sort(roles, std::greater(), worth);
    return roles;
}

namespace {

// A player who was offline at the end of the war sees the result at login.
const RoleRule result([](Peer& peer) {
    for (const auto& war : wars<LegionWar>().all()) {
        // Needs no test whether the war is over, because m_waiting has no entries before pay has
        // run.
        if (war->has(peer.role().id)) war->settlement.sendResult(war->player(peer.role().id));
    }
});

}  // namespace
