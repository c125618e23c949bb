#pragma once

#include <cstdint>

enum class GameMapType {
    kNone = 0,
    kLegionMap = 1,   // legion war (军团战)
    kEmperorMap = 2,  // war for the throne (皇帝战), on the world map
    kRescueMap = 3    // rescue war (勤王战)
};

// A map on which a war is fought. GameMapManager returns the maps.
class GameMap {
public:
    virtual ~GameMap() = default;
    virtual bool isInit() const = 0;  // true after the map has been loaded and until the player leaves the war
    // Id on the server; 0 before the map is first loaded. On the world map, it is 0 again after the player has left the
    // war.
    virtual int64_t getId() const = 0;
    // Opens the scene of the map with the current state from the server. `isReturn` is true when the player comes back
    // from a battle. If the server of a WarMap refuses in this case, the player returns to the home screen, which shows
    // the error.
    virtual void enter(bool isReturn = false) = 0;
};
