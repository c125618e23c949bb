/*
 * Works out what the barracks shop sells, at what price and to whom, by joining the state kept
 * here with the config tables. The key leads to a shop number, and that number with a slot selects
 * the goods. Limits and prices also depend on the purchases stored for the slot. The personal and
 * the legion tab have separate tables and lists, and the type chooses between them. Rewards
 * compare the points with thresholds from a table of their own.
 */
#include "BarracksShop/GameWarShopData.h"

#include <algorithm>
#include <set>

#include "Util/FindIn.h"
#include "shared/war/LegionMapTables.h"

namespace {

// Returns the highest slot number of the shop instead of the number of its rows, so gaps count as
// slots: rows for slots 1, 2 and 4 give 4. A shop without rows gives 0.
template <class Row>
int slotsOf(int shop) {
    int count = 0;
    for (const Row& row : Row::rows()) {
        if (row.shop_num == shop) count = std::max(count, row.solt);
    }
    return count;
}

}  // namespace

int GameWarShopData::getWarShopId() const {
    const auto row = LegionWarShopTypeConfig::find(m_key);
    return row ? row->personal_shop_num : 1;
}

int GameWarShopData::getMaxSolt(FamilyWarShopType type) const {
    const int shop = getWarShopId();
    return type == FamilyWarShopType::kPersonal ? slotsOf<LegionWarPersonalShopConfig>(shop)
                                                : slotsOf<LegionWarShareShopConfig>(shop);
}

const std::vector<GameWarShopData::Slot>& GameWarShopData::getWarShopList(FamilyWarShopType type) const {
    return type == FamilyWarShopType::kPersonal ? m_personal : m_share;
}

void GameWarShopData::setWarShopList(FamilyWarShopType type, std::vector<Slot> bought) {
    for (int solt = 1; solt <= getMaxSolt(type); ++solt) {
        // Missing slots are appended, so the list isn't sorted by slot. With three slots, {3, 2}
        // becomes {3, 2}, {1, 0}, {2, 0}.
        if (std::ranges::count(bought, solt, &Slot::solt) == 0) bought.push_back({solt, 0});
    }
    (type == FamilyWarShopType::kPersonal ? m_personal : m_share) = std::move(bought);
}

int GameWarShopData::getBuyNum(FamilyWarShopType type, int solt) const {
    const std::vector<Slot>& list = getWarShopList(type);
    const auto slot = std::ranges::find(list, solt, &Slot::solt);
    return slot == list.end() ? 0 : slot->num;
}

Found<LegionWarGoods> GameWarShopData::getGoods(FamilyWarShopType type, int solt) const {
    if (type == FamilyWarShopType::kPersonal) return LegionWarPersonalShopConfig::of(getWarShopId(), solt);
    return LegionWarShareShopConfig::of(getWarShopId(), solt);
}

int GameWarShopData::getLeftBuyTimes(FamilyWarShopType type, int solt) const {
    const auto goods = getGoods(type, solt);
    // Stays at 0 if the count exceeds the limit: 6 purchases with a limit of 5 would otherwise
    // give -1.
    return goods ? std::max(0, goods->limit_time - getBuyNum(type, solt)) : 0;
}

int GameWarShopData::getBuyPrice(FamilyWarShopType type, int solt) const {
    const auto goods = getGoods(type, solt);
    // The number of purchases so far selects the price step. An empty slot has no price and gives
    // 0.
    const int* price = goods ? stepOf(goods->price, std::max(0, getBuyNum(type, solt))) : nullptr;
    return price ? *price : 0;
}

bool GameWarShopData::isPostAllowed(FamilyWarShopType type, int solt, FamilyTitle post) const {
    if (type == FamilyWarShopType::kPersonal) return true;
    const auto goods = LegionWarShareShopConfig::of(getWarShopId(), solt);
    // An empty list of posts lets every post buy, but an empty slot lets nobody buy.
    return goods && (goods->buy_power.empty() || std::ranges::count(goods->buy_power, static_cast<int>(post)) > 0);
}

void GameWarShopData::setWarShareShopIntegral(int64_t integral) {
    // Clamps before the cast, because a large 64-bit value could wrap to a wrong int. 250 becomes
    // 200, and -5 becomes 0.
    m_integral = static_cast<int>(std::clamp<int64_t>(integral, 0, kMaxIntegral));
}

bool GameWarShopData::isRewardReached(const ScoreReward& reward) const {
    const auto row = LegionWarShopJifenConfig::find(reward.id);
    // A reward whose id isn't in the table counts as not reached.
    return row && m_integral >= row->jifen;
}
bool GameWarShopData::hasReward() const {
    return std::ranges::any_of(m_scoreRewards,
                               [this](const ScoreReward& reward) { return !reward.isGet && isRewardReached(reward); });
}
// Also true while the list of rewards is empty.
bool GameWarShopData::hasRewardCompleted() const { return std::ranges::all_of(m_scoreRewards, &ScoreReward::isGet); }

std::vector<int> GameWarShopData::getRewardStageList() {
    // The set sorts the thresholds and drops duplicates. getScore() needs this order for its
    // binary search.
    std::set<int> stages;
    for (const LegionWarShopJifenConfig& row : LegionWarShopJifenConfig::rows()) stages.insert(row.jifen);
    return {stages.begin(), stages.end()};
}

int GameWarShopData::getScore(int integral) {
    const std::vector<int> stages = getRewardStageList();
    // Looks for a threshold strictly above the points. With 50, 100 and 200, 50 points give 100,
    // and 200 points give 200 again.
    const auto next = std::ranges::upper_bound(stages, integral);
    return stages.empty() ? 0 : next == stages.end() ? stages.back() : *next;
}
