#pragma once

#include <algorithm>

#include "shared/heroes/ArmTables.h"

// A package of materials, and how often the player has bought it. The price depends on this number. No screen uses this
// class yet.
class GameArmsCost {
public:
    explicit GameArmsCost(const ArmPackageConfig& config) : m_config(config) {}

    int getId() const { return m_config.id; }
    int getItemId() const { return m_config.item_id; }
    int getItemNum() const { return m_config.item_num; }
    int getCostId() const { return m_config.cost_id; }
    int getCostMoney() const { return getCostMoney(m_buyCount + 1); }
    int getCostMoney(int purchase) const {
        const auto& prices = m_config.price;
        const int last = static_cast<int>(prices.size());
        return last == 0 ? 0 : prices[static_cast<size_t>(std::clamp(purchase, 1, last) - 1)];
    }

    int getBuyCount() const { return m_buyCount; }
    void setBuyCount(int count) { m_buyCount = count; }
    int getDiscount() const { return m_discount; }  // in tenths: 10 is the full price
    void setDiscount(int discount) { m_discount = discount; }

private:
    const ArmPackageConfig& m_config;
    int m_buyCount = 0, m_discount = 10;
};
