/*
 * Works out the effects, conditions and requests of one technology. The effects come from its
 * table row, and the conditions from the rows of its levels. These are compared with the academy's
 * level or with the sum of levels in a layer, which TerrTechnManager adds up. Requests go through
 * the same manager, and nothing here changes the level.
 */
#include "Academy/TerrTechn.h"

#include <algorithm>

#include "Academy/TerrTechnManager.h"
#include "Buildings/TerrBuildManager.h"
#include "Metadatas/Table.h"
#include "Player/GamePlayer.h"
#include "Scene.h"
#include "Serialize.h"
#include "Util/Number.h"
#include "shared/battle/AttrInfo.h"
#include "shared/heroes/HeroWorth.h"

REGISTER_TABLE(TerrTechnsConfig);
REGISTER_TABLE(TerrTechnQueueConfig);

Found<TerrLevelRow> TerrTechn::getRow(int level) const { return TerrTechnQueueConfig::of(getConfigId(), level); }

// ---------------------------------------------------------------- effects

std::string TerrTechn::getAttrDesc(int level) const {
    // A negative level becomes a huge unsigned number, so the one comparison below covers both
    // ends of the list.
    const auto place = static_cast<size_t>(level);
    if (place >= m_descConfig.attr.size()) return "";
    const double value = m_descConfig.attr[place];
    // Percentages are stored as fractions, so 0.08 is shown as 8 with a percent sign. The other
    // types show the value as it is.
    const std::string number = m_descConfig.attr_type == TerrTechnAttrType::kPercent
                                   ? Number::formatFloat(value * 100, 2) + "%"
                                   : Number::formatFloat(value, 2);
    const std::string troops =
        m_descConfig.affect_type > 0 ? Serialize::text("Hero_soilder" + std::to_string(m_descConfig.affect_type)) : "";
    return troops + getAttrName(m_descConfig.affect_id) + "+" + number;
}

AttributeMap TerrTechn::getAttrList(int soilderType) const {
    return HeroWorth::ofTechn(m_descConfig, getLevel(), soilderType);
}

// ---------------------------------------------------------------- conditions

std::vector<TerrCondition> TerrTechn::getConditions() const {
    if (getLevel() > 0) return TerrUpgradeModel::getConditions();
    std::vector<TerrCondition> conditions;
    // The result has exactly two entries, taken from the first condition of rows 0 and 1.
    for (const int level : {0, 1}) {
        const auto row = getRow(level);
        // If a condition is missing, one that is always met takes its place, so that the order remains the same.
        conditions.push_back(row && !row->upcondition.empty() ? row->upcondition.front() : TerrCondition());
    }
    return conditions;
}

bool TerrTechn::isNotLockedBy(const TerrCondition& condition) const {
    const auto [layer, needed] = condition;
    // With kNone, the number is a level of the academy. Otherwise it is a sum of levels: {2, 30}
    // is met once the technologies of layer 2, of the same type as this one, have 30 levels
    // together.
    const int reached = layer == TerrConditionType::kNone
                            ? TerrBuildManager::instance().getBuildLevel(TerrBuildType::kTaiXueYuan)
                            : TerrTechnManager::instance().getTotalLevelsBy(getType(), static_cast<int>(layer));
    return reached >= needed;
}

TerrCondition TerrTechn::getMainCondition() const {
    const auto conditions = getConditions();
    // The search keeps the order of getConditions(), so at level 0 an unmet unlocking condition is
    // reported before that of level 1.
    const auto unmet = std::ranges::find_if_not(conditions, [this](const auto& c) { return isNotLockedBy(c); });
    return unmet == conditions.end() ? getCondition() : *unmet;
}

std::string TerrTechn::getConditionDesc() const {
    const auto [layer, needed] = getMainCondition();
    return layer == TerrConditionType::kNone ? Serialize::format("Techn_needAcademy", needed)
                                             : Serialize::format("Techn_needLayer", static_cast<int>(layer), needed);
}

// ---------------------------------------------------------------- requests

bool TerrTechn::requestUpgrade(TerrUpType type) const {
    // Cost and conditions aren't checked here, so the caller must do it first, as
    // TerrTechnUpgradePanel does. The result true only means that a request went out, not that the
    // server has agreed.
    TerrTechnManager& manager = TerrTechnManager::instance();
    if (type == TerrUpType::kNow) {
        manager.onGetBuildUpgradeNowRequest(getConfigId());
        return true;
    }
    if (manager.getUpgradingTechn()) {
        g_scene->showTipByKey("Techn_busy");
        return false;
    }
    manager.onGetTechnUpgradeRequest(getConfigId());
    return true;
}

void TerrTechn::requestAccerlate() const {
    switch (canAccerlate()) {
        case TerrResponse::kOK: TerrTechnManager::instance().onAccerlateTechnUpRequest(getConfigId()); break;
        case TerrResponse::kFailByTimeEnd: g_scene->showTipByKey("Techn_done"); break;
        case TerrResponse::kFailByCost: GamePlayer::instance().checkDiamond(0, true); break;
        case TerrResponse::kFailByStateErr: g_scene->showTipByKey("Techn_stateError"); break;
        // Other responses end the call without a request or a tip.
        default: break;
    }
}
