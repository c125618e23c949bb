#pragma once

#include <cstdint>

enum class GameMapType {
    kNone = 0,
    kLegionMap = 1,   // legion war (军团战)
    kEmperorMap = 2,  // emperor war (皇帝战), on the world map
    kRescueMap = 3    // rescue war (勤王战)
};

// A map on which a war is fought. GameMapManager returns the maps.
class GameMap {
public:
    virtual ~GameMap() = default;
    // True after the map has been loaded, until the war is over for the player.
    virtual bool isInit() const = 0;
    // Id on the server; 0 before the map is first loaded. For the world map, it is 0 whenever isInit() is false.
    virtual int64_t getId() const = 0;
    // Opens the scene of the map with the current state from the server. `isReturn` is true when the player comes back
    // from the replay of a fight. If the server refuses to send a WarMap after a replay, the home screen opens and
    // shows the error.
    virtual void enter(bool isReturn = false) = 0;
};
