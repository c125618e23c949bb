#include "Battle/BattleSceneConfig.h"

#include "Metadatas/Table.h"
#include "platform/Texture.h"

REGISTER_TABLE(BattleSceneConfig);
REGISTER_TABLE(BattleSoilderConfig);

std::string BattleSceneConfig::Image::fileIn(const std::string& land) const {
    return land.empty() || TextureCache::exists(file) ? file : file + " " + land;
}
