#pragma once

#include <functional>
#include <map>

#include "Base/Singleton.h"
#include "WarMap/GameMap.h"

class WarMap;

// Which maps there are, on which the player is, and the way to each.
class GameMapManager : public Singleton<GameMapManager> {
public:
    GameMapManager();

    GameMap* getMap(GameMapType type) const;  // null for one that is still to come
    GameMapType getMapType() const;           // on which the player is, or none

    void enterLegionMap() const { enter(GameMapType::kLegionMap); }
    void enterEmperorMap() const { enter(GameMapType::kEmperorMap); }
    void enterRescueMap() const { enter(GameMapType::kRescueMap); }
    // Back from a battle to the map of that id; home when there is none.
    void enterMap(int64_t mapId) const;

private:
    void enter(GameMapType type) const;
    std::map<GameMapType, GameMap*> m_maps;
};

// A war brings its map, in its own folder:
//
//   static const MapOfWar rescueMap(GameMapType::kRescueMap, [] { return &rescueWar(); });
struct MapOfWar {
    using Find = std::function<GameMap*()>;
    MapOfWar(GameMapType type, Find find);
};

// For views that serve several wars and keep the map's type: the rescue war's map, else the legion war's.
WarMap& warMap(GameMapType type);
