#include <nlohmann/json.hpp>

#include "Buildings/TerrBuildManager.h"
#include "UI/ViewUtil.h"

// Opens the expedition through its building, which shows a reason if the player can't enter.
static const ViewUtil::Jump expeditionJump("ExpeditionPanel", [](const nlohmann::json&) {
    if (TerrBuild* relics = TerrBuildManager::instance().getBuildByType(TerrBuildType::kYiJi)) relics->request();
});
