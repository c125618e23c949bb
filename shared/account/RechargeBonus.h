#pragma once

#include <algorithm>

#include "Util/Number.h"
#include "proto/Player.pb.h"
#include "shared/account/ShopConfig.h"

// Computes the bonus diamonds of a purchase from the player's recharge record. The recharge shop shows the bonus, and
// the development server pays it. A rebate (返利) is a large bonus for one recharge. It becomes available when the
// total recharge reaches the next step in ExcessConfig.
namespace RechargeBonus {

// Returns the next rebate, or null if no rebate is left. The rebate is available when the total recharge has reached
// its `min_price`.
inline const ExcessConfig* getBand(const msg::msgs10200& record) {
    const int64_t total = record.total_recharge_num(), before = total - record.last_recharge_num();
    for (const ExcessConfig& row : ExcessConfig::rows()) {
        if (total <= row.min_price || before < row.min_price) return &row;
    }
    return nullptr;
}
inline bool hasRebate(const msg::msgs10200& record) {
    const ExcessConfig* band = getBand(record);
    return band && record.total_recharge_num() >= band->min_price;
}

inline bool isFirstPay(const msg::msgs10200& record, int productId) {
    return std::ranges::count(record.first_pay_list(), productId) == 0;
}
inline int getBuyTimes(const msg::msgs10200& record, int productId) {
    for (int i = 0; i < std::min(record.diamond_id_size(), record.diamond_buy_times_size()); ++i) {
        if (record.diamond_id(i) == productId) return Number::toCount(record.diamond_buy_times(i));
    }
    return 0;
}

// Returns how many purchases of the pack the current round contains. Rounds begin when no rebate is left. They have
// `tripleCount` purchases, and the purchase after a full round brings three times as many diamonds.
inline int getCycle(const msg::msgs10200& record, const ShopConfig& pack) {
    const auto found = std::ranges::find(record.charge_list(), pack.id, &msg::msgchargeinfo::id);
    const int times = found == record.charge_list().end() ? 0 : found->times();
    return pack.tripleCount < 1 || times < 1 ? 0 : (times - 1) % pack.tripleCount + 1;
}

inline bool isDouble(const msg::msgs10200& record, const ShopConfig& pack) {
    return getBuyTimes(record, pack.id) < pack.doubleCount;
}
// Returns true if the pack has a full round, see getCycle(). Its next purchase then brings three times as many
// diamonds.
inline bool isCycleFull(const msg::msgs10200& record, const ShopConfig& pack) {
    return !getBand(record) && pack.tripleCount > 0 && getCycle(record, pack) == pack.tripleCount;
}
inline bool isTriple(const msg::msgs10200& record, const ShopConfig& pack) {
    return hasRebate(record) || isFirstPay(record, pack.id) || isCycleFull(record, pack);
}
// Returns the bonus diamonds, without the pack's own diamonds.
inline int64_t getBonus(const msg::msgs10200& record, const ShopConfig& pack) {
    const int64_t usual = isDouble(record, pack) ? pack.value : pack.more;
    return isTriple(record, pack) ? int64_t{2} * pack.value + 3 * usual : usual;
}

// Adds a purchase to the record. This can change the bonus of the next purchase.
inline void addPurchase(msg::msgs10200& record, const ShopConfig& pack) {
    if (!getBand(record)) {
        auto& counts = *record.mutable_charge_list();
        const auto found = std::ranges::find(counts, pack.id, &msg::msgchargeinfo::id);
        msg::msgchargeinfo& count = found == counts.end() ? *counts.Add() : *found;
        count.set_id(pack.id);
        count.set_times(Number::toCount(count.times()) + 1);
    }
    const auto place = static_cast<int>(std::ranges::find(record.diamond_id(), pack.id) - record.diamond_id().begin());
    if (place == record.diamond_id_size()) record.add_diamond_id(pack.id);
    while (record.diamond_buy_times_size() <= place) record.add_diamond_buy_times(0);
    record.set_diamond_buy_times(place, getBuyTimes(record, pack.id) + 1);
    const auto price = static_cast<int64_t>(pack.price);
    record.set_last_recharge_num(price);
    record.set_total_recharge_num(record.total_recharge_num() + price);
}

}  // namespace RechargeBonus
