/*
 * Registers the boss tables and reads the shared boss rules from ArgConfig.
 */
#include "shared/contests/BossTables.h"

#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"

REGISTER_TABLE(WholeNationBossConfig);
REGISTER_TABLE(WholeNationBossBoxConfig);
REGISTER_TABLE(ExclusiveBossConfig);

int64_t BossHall::tryInterval() {
    return static_cast<int64_t>(ArgConfig::getNumber("whole_nation_boss_times_recovery_interval"));
}

// The last pair whose `from` is not above `number` wins, so the pairs must be in ascending order.
// With (1, 10) and (5, 20), order 6 costs 20.
int BossHall::orderPrice(int number) {
    int price = 0;
    for (const auto& [from, cost] : ArgConfig::getPairs("exclusive_boss_item_cost")) {
        // While `price` is 0, a pair is taken even if `number` is below its `from`.
        if (price == 0 || number >= from) price = cost;
    }
    return price;
}

// With `bought` 2 and `count` 3, this adds the prices of orders 3, 4 and 5.
int64_t BossHall::orderPrice(int bought, int64_t count) {
    int64_t price = 0;
    for (int i = 1; i <= count; ++i) price += orderPrice(bought + i);
    return price;
}
