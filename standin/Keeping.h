#pragma once

// The world between two runs of the server: in the player's folder, a record for what all share and one for each lord.
// Fights, rooms and wars under way begin anew.
namespace Keeping {
void load();
void save();  // what has changed
}  // namespace Keeping
