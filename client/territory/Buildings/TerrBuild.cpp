/*
 * Turns the server's records and the configuration rows into a building's state, production and
 * speed-up cost. updateInfo() keeps the products that wait to be collected and passes level, state
 * and times on to TerrUpgradeModel. Through getRow() and isNotLockedBy(), the base class gets the
 * data of a level and the answer to an opening condition. getCurProduction() prefers the amounts
 * from the last record and otherwise estimates them from the time.
 */
#include "Buildings/TerrBuild.h"

#include <cmath>

#include "Buildings/TerrBuildManager.h"
#include "Buildings/TerrUtil.h"
#include "Player/GamePlayer.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "Vip/PrivilegeManager.h"
#include "proto/Building.pb.h"
#include "shared/heroes/HeroWorth.h"

void TerrBuild::updateInfo(const msg::msglandbuild& record, bool keepsProduction) {
    // Without amounts the list is reset, not emptied: getCurProduction() then estimates from the
    // time, whereas a list that lacks the product means that nothing can be collected.
    if (record.reward_item_num_size() > 0)
        m_rewardList = TerrUtil::sumsOf(record.reward_item_id(), record.reward_item_num());
    else
        m_rewardList.reset();
    Info info{record.id(), Number::toCount(record.level()), static_cast<TerrObjectState>(record.state()),
              Number::toAmount(record.start_time()), Number::toAmount(record.end_time())};
    if (record.has_last_auto_time() && !keepsProduction)
        info.last_auto_time = Number::toAmount(record.last_auto_time());
    TerrUpgradeModel::updateInfo(info);
}

std::string TerrBuild::getImage() const {
    if (!m_descConfig.pic.empty()) return m_descConfig.pic;
    return "GameScene/building" + std::to_string(static_cast<int>(getType())) + ".png";
}

Found<TerrBuildConfig> TerrBuild::getBuildRow(int level) const {
    // At level 0 the row comes from config_id, whose last two digits are also the level at which
    // the building opens: 1203 gives openingLevel() 3.
    return level == 0 ? TerrBuildConfig::find(m_descConfig.config_id) : TerrBuildConfig::of(getConfigId(), level);
}
Found<TerrLevelRow> TerrBuild::getRow(int level) const { return getBuildRow(level); }

// Unknown kinds of conditions count as not fulfilled, so the building stays locked.
bool TerrBuild::isNotLockedBy(const TerrCondition& condition) const {
    const auto [kind, argument] = condition;
    switch (kind) {
        case TerrConditionType::kNone: return true;
        case TerrConditionType::kPlayerLev: return argument <= GamePlayer::instance().getLevel();
        case TerrConditionType::kTerrMainBuildLev: return argument <= m_manager.getBuildLevel(TerrBuildType::kGuanfu);
        default: return false;
    }
}

// ---------------------------------------------------------------- production

TerrBuild::Yield TerrBuild::yieldOf(Found<TerrBuildConfig> row) const {
    // Only the first product of a row counts. A missing row gives item 0, which hasProduction()
    // takes for no production.
    if (!row || row->build_num.empty()) return {};
    return {row->build_num.front().first, row->build_num.front().second * kProductFactor};
}
TerrBuild::Yield TerrBuild::getProduction() const { return yieldOf(getBuildRow(getLevel())); }
TerrBuild::Yield TerrBuild::getNextLevProduction() const { return yieldOf(getBuildRow(getLevel() + 1)); }

bool TerrBuild::hasProduction() const {
    const Yield yield = getProduction();
    return yield.itemId > 0 && yield.count > 0;
}

TerrBuild::Yield TerrBuild::getCurProduction() const {
    if (getLevel() <= 0 || !hasProduction()) return {};
    // This is the amount per hour at first. It is replaced below by a waiting amount or scaled by
    // the elapsed steps, so less than one full interval gives 0.
    Yield yield = getProduction();
    if (m_rewardList) {
        const auto waiting = m_rewardList->find(yield.itemId);
        return waiting == m_rewardList->end() ? Yield{} : Yield{yield.itemId, waiting->second};
    }
    // The last record of the building contained no amount, so it is calculated from the time since the production
    // began, in whole steps.
    yield.count = yield.count * (getProductTime() / kTerrBuildProductIntervalInView) / kProductRefreshTimeFactor;
    return yield;
}

void TerrBuild::requestonGetReward(bool locks) {
    if (hasProduction()) TerrBuildManager::instance().onGetBuildGeneralRewardRequest(*this, locks);
}

AttributeMap TerrBuild::getBuildAtrrNum() const {
    // The level has to be checked, because getBuildRow(0) returns the row for the opening and
    // would give heroes attributes from an unbuilt building.
    const auto row = getLevel() > 0 ? getBuildRow(getLevel()) : nullptr;
    return row ? HeroWorth::ofBuilding(*row) : AttributeMap();
}

std::string TerrBuild::getHelpListText() const { return Serialize::text("Territory_help"); }

// ---------------------------------------------------------------- speed-up

int64_t TerrBuild::getAccerlateCost(int64_t seconds) const {
    // The free seconds are subtracted before the price is calculated: with 900 seconds left and
    // 300 free, the formula gets 600.
    return TerrFormula::kBuildAccSkipCost(seconds -
                                          PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kBuildTime));
}

bool TerrBuild::isInFreeTime() const {
    // The limit itself is included: with 300 free seconds, an upgrade with exactly 300 left is
    // already free.
    return getLeftTime() <= PrivilegeManager::instance().getPrivilegeNumBy(Privilege::kBuildTime);
}
