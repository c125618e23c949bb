#pragma once

#include <functional>
#include <map>
#include <nlohmann/json.hpp>
#include <string>

// Saves the accounts, the lords and the features' data (see SAVED_AS) in an SQLite database in the player's folder.
namespace Storage {
enum class Start {
    kBegun,
    kTaken  // another running server uses this database
};
// Opens the database and loads the accounts and lords.
// - If the file is damaged, the server renames it and uses the last backup. Backups are made after the start, every
// hour and at the end. The players get a mail with the time of the backup.
// - If the damage is found while the server is running, the server also uses the backup, but nothing is lost: later
// changes are still in memory and are saved again.
// - If the tables lack rows with which the world was last played, the server first copies it to world.db.1 or the next
// free number. It prints the missing rows, and the command that returns to the copy, in its log and on the terminal.
// - If the file can't be opened or written, for example because a later version of the game has saved it, open() throws
// an exception, and the file stays unchanged.
Start open();
// Saves what has changed since the last call. If that fails, nothing is written, and the next call tries again.
void save();
void close();  // saves, too
}  // namespace Storage

// Converts saved states to the form that today's code reads. When the server first opens a database that is older than
// a migration, it calls the function for each lord and for the world. Migrations run in the order of their names, which
// therefore begin with the date:
//
//   const Migration hall("2027-01-05 the hall's level", [](Migration::States& saved) {
//       if (saved.contains("Territory")) saved["Hall"]["level"] = saved["Territory"]["level"];
//   });
class Migration {
public:
    using States = std::map<std::string, nlohmann::json>;  // all states of one lord, or of the world, by name
    Migration(const std::string& name, std::function<void(States& saved)> change);
};
