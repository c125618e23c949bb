/*
 * Keeps the state of a shop and works out from the server time when its items run out.
 * updateInfo() merges messages; between them, endPeriods() moves the state on, and isDataValid()
 * then stays false until new items have been merged. Common shops follow a repeating period and
 * the legion's shops a fixed hour of the day, while the lord's equipment comes from a table.
 */
#include "Store/StoreModels.h"

#include <algorithm>

#include "Bag/DepotManager.h"
#include "Metadatas/ArgConfig.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "Scene.h"
#include "Serialize.h"
#include "Store/StoreManager.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "shared/items/StoreTables.h"

void StoreBaseModel::updateInfo(const StoreInfo& info) {
    // A whole reply replaces the items, so slots that the server no longer sends disappear.
    if (info.isWhole) {
        m_objects.clear();
        m_favour = info.favour.value_or(0);
    }
    for (StoreSlot slot : info.slots) {
        // The table can supply what a message leaves out, so it is read before the check for an
        // item.
        slot.readTable();
        if (slot.itemId > 0) m_objects.insert_or_assign(slot.id, std::move(slot));
    }
    if (info.endTime) m_endTime = *info.endTime;
    if (info.totalBuyTimes) m_totalBuyTimes = info.totalBuyTimes;
}

const StoreSlot* StoreBaseModel::getObjectBy(const std::function<bool(const StoreSlot&)>& test) {
    const Slots& slots = getAllObjects();
    const auto found = std::ranges::find_if(slots, [&](const auto& entry) { return test(entry.second); });
    return found == slots.end() ? nullptr : &found->second;
}

int64_t StoreBaseModel::getLeftTime() const { return std::max<int64_t>(0, m_endTime - serverTime()); }

StoreKind::Limits StoreBaseModel::getFavourLimits() const {
    const auto limits = kindOf(m_type).limits;
    return limits ? limits(GamePlayer::instance().getLevel()) : StoreKind::Limits();
}

int StoreBaseModel::getLeftBuyTimes() const {
    return std::max(0, kStoreShareTotalBuyTime - m_totalBuyTimes.value_or(0));
}

// ---------------------------------------------------------------- common shops

void StoreCommonModel::updateInfo(const StoreInfo& info) {
    StoreBaseModel::updateInfo(info);
    if (!info.period) return;
    m_period = *info.period;
    m_isOld = false;
    m_endTime = 0;
    if (m_period.length <= 0) return;
    // With begin 1000, length 600 and server time 2300, two periods have passed, and the items
    // change at 1000 + 3 * 600 = 2800. A begin in the future counts as no period passed.
    const int64_t passed = std::max<int64_t>(0, serverTime() - m_period.begin) / m_period.length;
    m_endTime = m_period.begin + (passed + 1) * m_period.length;
}

bool StoreCommonModel::endPeriods() {
    if (m_endTime == 0 || m_period.length <= 0 || getLeftTime() > 0) return false;
    // More than one period can have ended since the last call. With an end time of 2800, length
    // 600 and server time 3500, `ended` is 2: the next end is 4000, and two free refreshes are
    // added, up to maxFree.
    const int64_t ended = (serverTime() - m_endTime) / m_period.length + 1;
    m_endTime += ended * m_period.length;
    m_period.free = static_cast<int>(std::min<int64_t>(m_period.free + ended, m_period.maxFree));
    m_isOld = true;
    return true;
}

int64_t StoreCommonModel::getTokenCount() const { return DepotManager::instance().getItemCount(kindOf(m_type).token); }

int StoreCommonModel::getRefreshPrice() const { return refreshOf(m_type, m_period.paid).price; }

void StoreCommonModel::requestRefresh() const {
    const auto refresh = [type = m_type] { StoreManager::instance().onRefreshCommonStoreRequest(type); };
    if (m_period.free > 0 || getTokenCount() > 0) return refresh();
    const int price = getRefreshPrice();
    g_scene->openDialog<CostConfirmPanel>(
        {.cost = price,
         .desc = Serialize::text("Store_refreshList"),
         .notips = "StoreCommon" + std::to_string(static_cast<int>(m_type)) + std::to_string(price),
         .okHandler = [refresh, price] {
             if (GamePlayer::instance().checkDiamond(price)) refresh();
         }});
}

// ---------------------------------------------------------------- shops of the legion

void StoreFamilyModel::updateInfo(const StoreInfo& info) {
    constexpr int64_t kNewGoods = 21 * 3600 + 30 * 60;  // 21:30, in seconds since midnight
    StoreBaseModel::updateInfo(info);
    if (!info.isWhole) return;
    m_deadline = serverMidnight(serverTime()) + kNewGoods;
    // Items that arrive at 22:00 are valid until 21:30 of the next day.
    if (m_deadline <= serverTime()) m_deadline += kDaySeconds;
}

bool StoreFamilyModel::isDataValid() const { return serverTime() < m_deadline; }

bool StoreFamilyModel::endPeriods() {
    if (m_deadline == 0 || isDataValid()) return false;
    // The 0 makes this report the end once, while isDataValid() stays false until a whole update
    // sets a new deadline.
    m_deadline = 0;
    return true;
}

// ---------------------------------------------------------------- the lord's equipment

const StoreBaseModel::Slots& StoreHeroModel::getAllObjects() {
    const int level = GamePlayer::instance().getLevel();
    for (const LordEquipShopConfig& row : LordEquipShopConfig::rows()) {
        // Stopping here requires rows sorted by rising level. try_emplace() keeps existing slots,
        // so later calls only add rows that a new level has unlocked.
        if (row.level > level) break;
        m_objects.try_emplace(row.id, StoreSlot{.store = m_type,
                                                .id = row.id,
                                                .itemId = row.item_id,
                                                .itemNum = row.item_num,
                                                .costId = row.cost_id,
                                                .cost = row.cost_num,
                                                .maxBuyTimes = 0});
    }
    return m_objects;
}
