#include <nlohmann/json.hpp>

#include "Buildings/TerrBuildManager.h"
#include "UI/ViewUtil.h"

// To the expedition by its building, which says when it can't be entered.
static const ViewUtil::Jump expeditionJump("ExpeditionPanel", [](const nlohmann::json&) {
    if (TerrBuild* relics = TerrBuildManager::instance().getBuildByType(TerrBuildType::kYiJi)) relics->request();
});
