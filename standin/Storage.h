#pragma once

#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <string>

// The world between two runs of the server: one database in the player's folder, with a row for each account, each lord
// and each of the states that features keep. Fights and rooms under way begin anew.
namespace Storage {
enum class Start {
    kBegun,
    kTaken  // another server has this world
};
// A damaged world is set aside for its copy, which is made each hour and at the end, and its lords find a letter. What
// is found damaged while they play is written anew: all that has changed is in memory. What can't be opened at all is
// left as it is, and the world goes on without being saved; players are told.
Start open();
// What has changed since the last time: all of it, or nothing while that can't be done.
void save();
void close();  // saves, too
}  // namespace Storage

// A step from an older form of the world to today's, once for each world that was saved before it. Steps go by their
// names, which begin with their day:
//
//   const Migration hall("2027-01-05 the hall's level", [](Migration::States& saved) {
//       if (saved.contains("Territory")) saved["Hall"]["level"] = saved["Territory"]["level"];
//   });
class Migration {
public:
    using States = std::map<std::string, nlohmann::json>;  // of one lord, or of the world, by their names
    Migration(const std::string& name, std::function<void(States& saved)> change);
};
