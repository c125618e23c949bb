/*
 * Turns the server's records into the state of the two smithy jobs and prices their immediate
 * completion. Each updateInfo() stores the fields of its own job and then calls the shared
 * update(), which sets materials, acceleration and period.
 */
#include "Smithy/TerrBlackSmithPolyInfo.h"

#include "Metadatas/ArgConfig.h"
#include "Player/GamePlayer.h"
#include "proto/type.pb.h"
#include "proto/type2.pb.h"
#include "shared/territory/TerrSmithTables.h"

void TerrBlackSmithJob::removeAllObjects() {
    m_materials.clear();
    m_accerlated = false;
    // A start time of 0 is what isFree() tests, so this ends the job for all callers.
    setPeriod(0, 0);
}

int64_t TerrBlackSmithJob::getCostByLeftTime() const {
    // The time saved by a master enters the price only if one has helped with this job.
    return smithSkipCost(getStartPrice(), serverTime(), getStartTime(), getEndTime(),
                         m_accerlated ? WorkerPriceConfig::find(1)->derate : 0);
}

void TerrBlackSmithPolyInfo::updateInfo(const msg::skill_mix_msg& record) {
    m_fortune = static_cast<int>(record.fortune_value());
    m_rewards.clear();
    // Without a reward id the list stays empty, which tells callers that the result isn't known
    // yet. Extra rewards with a count of 0 are left out.
    if (record.reward_id() > 0) {
        m_rewards.emplace_back(static_cast<int>(record.reward_id()), record.reward_count());
        for (const auto& reward : record.particular_reward()) {
            if (reward.num() > 0) m_rewards.emplace_back(reward.id(), reward.num());
        }
    }
    update(record);
}

int TerrBlackSmithPolyInfo::getStartPrice() const { return WorkerPriceConfig::find(1)->initialization_price.second; }

void TerrBlackSmithMWenPolyInfo::updateInfo(const msg::alabaster_mix_msg& record) {
    m_drawing = static_cast<int>(record.scroll_typeid());
    update(record);
}

RewardList TerrBlackSmithMWenPolyInfo::getReslut() const {
    constexpr int kUnknownStone = 333;  // row of ItemConfig
    return isFree() ? RewardList() : RewardList{{kUnknownStone, 1}};
}

int TerrBlackSmithMWenPolyInfo::getStartPrice() const {
    return static_cast<int>(ArgConfig::getNumber("inscription_position_price"));
}
