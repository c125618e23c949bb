/*
 * Registers the contest's tables for boxes, prices, rankings and rewards, and decides which
 * line-ups challengers can't see.
 */
#include "shared/contests/PeakContestTables.h"

#include <algorithm>

#include "Metadatas/Table.h"

REGISTER_TABLE(DailyRewardConfig);
REGISTER_TABLE(WeeklyRewardConfig);
REGISTER_TABLE(CommonShopRenovateConfig);
REGISTER_TABLE(TopArenaRankingConfig);
REGISTER_TABLE(TopArenaTimesConfig);
REGISTER_TABLE(TopArenaRewardConfig);
REGISTER_TABLE(TopArenaLegionRewardConfig);

// One matching band is enough, and both of its ends count. A rank outside all bands hides nothing.
bool TopArenaRankingConfig::isHidden(int rank, int troop) {
    return std::ranges::any_of(rows(), [=](const TopArenaRankingConfig& band) {
        // Empty entries must be skipped before front(), which is undefined for an empty vector.
        return band.top <= rank && rank <= band.lowest &&
               std::ranges::any_of(band.pocket_formation,
                                   [=](const auto& entry) { return !entry.empty() && entry.front() == troop; });
    });
}
