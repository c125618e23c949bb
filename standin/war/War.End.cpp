/*
 * Closes the war for the player: settle builds the final message with the best of each kind of
 * deed, mails the rewards and adds the score to his prestige. All rankings share one list of
 * roles, which rankBy sorts anew each time, so whatever reads that list has to do so before the
 * next call. The message is sent last, after the mails.
 */
#include <algorithm>
#include <array>
#include <set>

#include "Tables.h"
#include "Util/FindIn.h"
#include "WarWeek/EntrantTables.h"
#include "items/Pool.h"
#include "war/War.h"

// What the war has brought the player, once it is over for all.

namespace {

// Gives the first row that claims the place, or null where none does; both callers then send no
// mail.
template <class Row>
const Row* rowFor(int64_t place) {
    return findIn(Row::rows(), true, [place](const Row& row) { return row.isFor(place); });
}

std::string placeText(const std::string& ranking, int64_t place) {
    return ranking + "第" + std::to_string(place) + "名";
}

}  // namespace

void War::settle() {
    if (m_own.score() == 0) return;  // he wasn't there
    std::vector<msg::legionrole> roles = allRoles();
    // Sorts the shared list and gives the player's place in it, counted from 1: index 4 is place
    // 5. It is 0 if he isn't listed or has no points. Ties keep the order left by the sorting
    // before.
    const auto rankBy = [&](const auto& pointsOf) {
        std::ranges::stable_sort(roles, std::greater(), pointsOf);
        const auto self =
            std::ranges::find(roles, m_office.playerId(), [](const auto& role) { return role.base().id(); });
        return self == roles.end() || pointsOf(*self) == 0 ? 0 : static_cast<int>(self - roles.begin()) + 1;
    };

    msg::msgs13071 end;
    // Read backwards, so the legion that was the last to quit stands first.
    for (auto legion = m_quit.rbegin(); legion != m_quit.rend(); ++legion) {
        *end.add_group_list() = *legion;
        end.add_group_rank_list(legion->group_id());
    }
    constexpr LegionIntegralType kDeeds[] = {LegionIntegralType::kLegionTransport, LegionIntegralType::kLegionKill,
                                             LegionIntegralType::kLegionBuild};
    // Must keep the order of kDeeds, since one index picks both the deed and its list, and that
    // index plus 1 picks the reward row.
    const std::array lists{end.mutable_wakuang_list(), end.mutable_shadi_list(), end.mutable_jianshe_list()};
    std::set<int64_t> named;
    std::map<int, int64_t> rewards;
    for (size_t i = 0; i < lists.size(); ++i) {
        constexpr size_t kBest = 3;
        const int place = rankBy([&](const msg::legionrole& role) { return pointsOf(role, kDeeds[i]); });
        end.add_my_rank_list(place);
        // The roles are still sorted by this deed, so the first three are its best. Someone who is
        // among the best in several lists is described only once, thanks to the set.
        for (const msg::legionrole& role : roles) {
            if (lists[i]->size() == kBest) break;
            lists[i]->Add(role.base().id());
            if (named.insert(role.base().id()).second) *end.add_role_list() = role.base();
        }
        const int paid = place == 0 ? LegionWarRewardConfig::kOthers : place;
        const auto* reward = LegionWarRewardConfig::of(m_room, static_cast<int>(i) + 1, paid);
        // The same item won for several deeds is summed up, so that one mail holds it all.
        for (const auto& [item, count] : reward->reward_list) rewards[item] += count;
    }
    m_office.mail("军团战结算", "军团战中运矿、杀敌、建设，各有所赏。", ItemCounts(rewards.begin(), rewards.end()));

    const auto* own = findIn(m_quit, m_own.group_id(), &msg::legionquitgroup::group_id);
    const auto* ofLegion = own ? rowFor<LegionMapRuleRewardConfig>(own->rank()) : nullptr;
    if (ofLegion && m_own.score() >= ofLegion->personal_score)
        m_office.mail("军团排名奖励", placeText("军团战军团", own->rank()), ofLegion->reward_list);
    const int place = rankBy([](const msg::legionrole& role) { return role.score(); });
    if (const auto* row = rowFor<LegionMapPersonRuleRewardConfig>(place))
        m_office.mail("个人排名奖励", placeText("军团战个人", place), row->reward_list);
    const LegionMapGuarRuleRewardConfig& shares = LegionMapGuarRuleRewardConfig::rows().front();
    // Whole steps count, up to a limit: with a score of 2500, a step of 1000 and a limit of 10 the
    // reward is given twice, with a limit of 1 once. Below the first step there is no mail.
    if (const int64_t count = std::min<int64_t>(m_own.score() / shares.personal_score, shares.condition_list)) {
        ItemCounts sum(shares.reward_list);
        for (auto& [item, number] : sum) number *= count;
        m_office.mail("积分累计奖励", "军团战个人积分" + std::to_string(m_own.score()), sum);
    }
    ItemCounts unopened;
    for (const LegionWarLegionIntegralConfig& stage : LegionWarLegionIntegralConfig::rows()) {
        if (isReady(stage)) addItems(unopened, stage.reward_list);
    }
    if (isLegionRewardReady()) addItems(unopened, ArgConfig::getPairs("legion_war_special_task_reward"));
    sendUnopened(unopened);
    m_office.addPrestige(m_own.score());
    m_office.send(end);
}
