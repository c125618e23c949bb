#pragma once

#include <functional>
#include <map>

#include "Base/Singleton.h"
#include "shared/war/GameMap.h"

class WarMap;

// Returns the maps of the wars, and opens their scenes.
class GameMapManager : public Singleton<GameMapManager> {
public:
    GameMapManager();

    GameMap* getMap(GameMapType type) const;  // null if the war has no map
    // Returns the type of the loaded map, or kNone. The world map is kEmperorMap, also in a ranked match.
    GameMapType getMapType() const;

    void enterLegionMap() const { enter(GameMapType::kLegionMap); }
    void enterEmperorMap() const { enter(GameMapType::kEmperorMap); }
    void enterRescueMap() const { enter(GameMapType::kRescueMap); }
    // Returns from the replay of a fight to the map with this id. Without such a map, the home screen opens.
    void enterMap(int64_t mapId) const;

private:
    void enter(GameMapType type) const;
    std::map<GameMapType, GameMap*> m_maps;
};

// Registers the map of a war:
//
//   static const MapOfWar rescueMap(GameMapType::kRescueMap, [] { return &rescueWar(); });
struct MapOfWar {
    using Find = std::function<GameMap*()>;
    MapOfWar(GameMapType type, Find find);
};

// Returns the rescue war's map for kRescueMap, and the legion war's map for all other types. Views that are used in
// both wars store only the type.
WarMap& warMap(GameMapType type);
