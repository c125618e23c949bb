#pragma once

#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <string>

// Saves the accounts, the lords and the states of all features in an SQLite database in the player's folder. Fights and
// rooms are not saved.
namespace Storage {
enum class Start {
    kBegun,
    kTaken  // another running server uses this database
};
// Opens the database and loads the accounts and lords.
// - If the file is damaged, the server renames it and uses the last backup, which is made every hour and at the end.
// The players find a mail that says from when the backup is.
// - If damage is found while the server is running, the server also takes the backup, but nothing is lost: everything
// that has changed since then is still in memory and is saved again.
// - If the file can't be opened or written, it stays unchanged. The server runs without saving and tells the players.
Start open();
// Saves what has changed since the last call. If that fails, nothing is written, and the next call tries again.
void save();
void close();  // saves, too
}  // namespace Storage

// Converts saved states to the form that today's code reads. Each migration runs once for each database that is older
// than the migration. Migrations run in the order of their names, which therefore begin with the date:
//
//   const Migration hall("2027-01-05 the hall's level", [](Migration::States& saved) {
//       if (saved.contains("Territory")) saved["Hall"]["level"] = saved["Territory"]["level"];
//   });
class Migration {
public:
    using States = std::map<std::string, nlohmann::json>;  // all states of one lord, or of the world, by name
    Migration(const std::string& name, std::function<void(States& saved)> change);
};
