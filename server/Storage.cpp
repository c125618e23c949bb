/*
 * Keeps the world in one SQLite database and restores it at the next start. Opening takes the lock
 * file, creates missing tables, runs the migrations and builds the accounts and lords, whose
 * states are read when first used. Saving writes what has changed, marks it as saved once
 * everything is written, and makes a backup if one is due. When the file is damaged, it is renamed
 * and the backup takes its place. While g_world is null, no database is open and save() does
 * nothing.
 */
#include "Storage.h"

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <cerrno>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <optional>
#include <regex>
#include <set>
#include <sstream>
#include <system_error>

#include "Database.h"
#include "Server.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "proto/Chat.pb.h"
#include "shared/social/ChatTypes.h"
#include "social/Mail.h"

namespace fs = std::filesystem;

namespace {

constexpr int64_t kWorld = 0;  // the owner of states that belong to no lord

// The json_valid checks find damaged values that SQLite's check of the pages doesn't find.
constexpr const char* kTables[] = {
    "CREATE TABLE IF NOT EXISTS account (name TEXT PRIMARY KEY, password TEXT)",
    "CREATE TABLE IF NOT EXISTS lord (id INTEGER PRIMARY KEY, account TEXT, server INT, newcomer INT, "
    "info TEXT CHECK (json_valid(info)))",
    "CREATE TABLE IF NOT EXISTS state (lord INTEGER, name TEXT, value TEXT CHECK (json_valid(value)), "
    "PRIMARY KEY (lord, name))",
    // Values that could not be read when they were loaded. They are stored so that a developer can repair them.
    "CREATE TABLE IF NOT EXISTS unread (lord INTEGER, name TEXT, value TEXT, time INTEGER)",
    // The names of the migrations that have run.
    "CREATE TABLE IF NOT EXISTS reform (name TEXT PRIMARY KEY)"};

std::unique_ptr<Database> g_world;
int g_lock = -1;                    // the lock file; it prevents two servers from using one database
bool g_hasCopy = false;             // a backup exists that was made since the server started
// 0 makes the next save() create a backup at once.
int64_t g_nextCopy = 0;             // when the next backup is due, in milliseconds
std::string g_fault;                // why saving fails; empty if it works
std::map<int64_t, size_t> g_lords;  // by lord: the fingerprint of his saved row in the table "lord"
std::set<std::string> g_accounts;   // accounts that have been saved

// Fields of World that are saved as a state.
struct Clockwork {
    // Copies of fields of World: saveAll() fills them before each save, and load() puts them back.
    // An openTime of 0 means that no such state was saved.
    int64_t nextRoleId = 0, openTime = 0, shift = 0;
    SAVED_AS("Clockwork", nextRoleId, openTime, shift);
};

std::map<std::string, std::function<void(Migration::States&)>>& migrations() {
    // Created at the first call, so that Migration objects in other files can register during
    // static initialization. The map sorts by name, so migrations run in the order of their names.
    static std::map<std::string, std::function<void(Migration::States&)>> all;
    return all;
}

fs::path fileOf(const std::string& name) { return fs::path(Files::writablePath()) / "Server" / name; }
const std::string kFile = "world.db", kCopy = "world.copy";

std::string textOf(const nlohmann::json& json) {
    // Invalid UTF-8 is replaced by U+FFFD. With the default handler, dump() would throw, and one
    // bad character would stop the whole save.
    return json.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

void put(Database& world, int64_t owner, const std::string& name, const std::string& json) {
    // States::changes() gives "null" for a removed part, so its row is deleted.
    if (json == "null") return world.run("DELETE FROM state WHERE lord = ? AND name = ?", owner, name);
    world.run("INSERT OR REPLACE INTO state VALUES (?, ?, ?)", owner, name, json);
}

// ---------------------------------------------------------------- damage

void setAside(const std::string& fault) {
    // The database must be closed before this, as the callers ensure. The time in the name keeps
    // files from earlier damage apart.
    const std::string aside = fileOf(kFile).string() + "." + std::to_string(now()) + ".damaged";
    std::printf("the database is damaged (%s); it was renamed to %s\n", fault.c_str(), aside.c_str());
    fs::rename(fileOf(kFile), aside);
    // The WAL file can contain changes that aren't in the main file yet, so it moves along with
    // it. Neither file may stay behind, because SQLite would take it for a part of the backup that
    // gets the old name. Either can be absent, so errors are ignored.
    std::error_code ignored;
    fs::rename(fileOf(kFile + "-wal"), aside + "-wal", ignored);
    fs::remove(fileOf(kFile + "-shm"), ignored);
}
// Puts the backup in the place of the database. Returns the time of the backup, or nothing if there is none.
std::optional<int64_t> takeCopy() {
    std::error_code none;
    const auto made = std::chrono::file_clock::to_sys(fs::last_write_time(fileOf(kCopy), none));
    if (none) return {};
    // The backup is moved, not copied, so it can be used only once. If it turns out to be damaged
    // too, the next call finds none.
    fs::rename(fileOf(kCopy), fileOf(kFile));
    return std::chrono::duration_cast<std::chrono::seconds>(made.time_since_epoch()).count();
}

// Writes to a draft and renames it at the end. If check() or copyTo() throws, an earlier file of
// this name stays as it was.
void copyWorldTo(const std::string& file) {
    const fs::path draft = fileOf(kCopy + ".new");
    fs::remove(draft);
    g_world->check();
    g_world->copyTo(draft);
    fs::rename(draft, fileOf(file));
}
void makeBackup() {
    constexpr int64_t kEvery = 3600 * 1000;
    // Set before the copy is made, so that after a failure the next attempt comes an hour later
    // and not at every save.
    g_nextCopy = Clock::now() + kEvery;
    copyWorldTo(kCopy);
    g_hasCopy = true;
}

// If the file was damaged while the server is running, replaces it with the backup. Later changes are still in memory,
// so everything in memory is marked to be saved again.
void mend(const Database::Fault& fault) {
    // Only a backup made since the start will do. What changed after it is in memory, and states
    // that weren't loaded haven't changed. An older backup could lack changes from a previous run
    // that nobody has loaded. The flag is cleared because the backup is used up: a second fault
    // before the next backup goes to the caller.
    if (!fault.isDamaged() || !std::exchange(g_hasCopy, false)) throw fault;
    g_world.reset();
    setAside(fault.what());
    takeCopy();
    g_nextCopy = 0;
    g_world = std::make_unique<Database>(fileOf(kFile));
    // Without these entries, saveAll() writes the rows of all accounts and lords again, as the
    // backup may lack them.
    g_lords.clear();
    g_accounts.clear();
    World::instance().states.saveAgain();
    for (const auto& [name, account] : World::instance().accounts) {
        for (const auto& role : account.roles) role->states.saveAgain();
    }
}
// Runs the work again after a repair, so the work must bear being repeated from its beginning. A
// fault in the second run goes to the caller.
template <class Work>
auto mending(Work work) {
    try {
        return work();
    } catch (const Database::Fault& fault) {
        mend(fault);
    }
    return work();
}

States statesOf(int64_t owner) {
    // Runs each time a state is first used, perhaps long after loading. So it captures only the
    // owner and looks at g_world anew, which mend() can have replaced. With no database open, the
    // state gets its default values.
    return States([owner](const std::string& name) {
        const auto rows = mending([&] {
            return g_world ? g_world->rows("SELECT value FROM state WHERE lord = ? AND name = ?", owner, name)
                           : std::vector<Database::Row>();
        });
        return rows.empty() ? nlohmann::json() : Files::parse(rows[0][0]);
    });
}

// ---------------------------------------------------------------- older worlds

void migrate(Database& world, bool isNew) {
    std::set<std::string> done;
    for (const auto& row : world.rows("SELECT name FROM reform")) done.insert(row[0]);
    // A name without a registered migration stops the start. So a migration must stay in the code
    // as long as worlds exist that have run it.
    for (const std::string& name : done) {
        if (!migrations().contains(name))
            throw std::runtime_error("a later version of the game has saved it (" + name + "); update this version");
    }
    for (const auto& [name, change] : migrations()) {
        if (done.contains(name)) continue;
        world.run("INSERT INTO reform VALUES (?)", name);
        // A new world has no old values, so the migrations are only noted as done.
        if (isNew) continue;
        // This includes the world itself, which is owner 0. Parts of states are entries of their
        // own here, with names such as "Wars 7".
        for (const auto& owner : world.rows("SELECT DISTINCT lord FROM state")) {
            Migration::States states;
            for (const auto& row : world.rows("SELECT name, value FROM state WHERE lord = ?", owner.number(0)))
                states[row[0]] = Files::parse(row[1]);
            // Comparing with the old values limits the writing to what changed. If a migration
            // moves the value of "A" to "B", the first loop deletes A and the second inserts B.
            const Migration::States before = states;
            change(states);
            for (const auto& [state, value] : before) {
                if (!states.contains(state))
                    world.run("DELETE FROM state WHERE lord = ? AND name = ?", owner.number(0), state);
            }
            for (const auto& [state, value] : states) {
                const auto old = before.find(state);
                if (old == before.end() || old->second != value) put(world, owner.number(0), state, textOf(value));
            }
        }
    }
}

// ---------------------------------------------------------------- missing rows

// The ids of all rows with which the world was last played. For each table, this is a text such as " 1 2 3 ".
struct PlayedRows {
    std::map<std::string, std::string> tables;
    SAVED_AS("PlayedRows", tables);
};

std::map<std::string, std::string> readIds() {
    std::map<std::string, std::string> tables;
    for (const std::string& file : Files::list("tables")) {
        // ordered_json keeps the columns in the order of the file, while plain json would sort the
        // keys of an object and front() could be another column. A file with invalid JSON doesn't
        // throw here; it counts as a table without rows.
        const auto table = nlohmann::ordered_json::parse(Files::read(file).value_or(""), nullptr, false);
        std::string& ids = tables[fs::path(file).stem()] = " ";
        if (!table.contains("rows")) continue;
        for (const auto& row : table["rows"]) {
            if (!row.empty()) ids += row.front().dump() + " ";  // the first column is the id
        }
    }
    return tables;
}

// If rows are missing, fitTables() removes for good what belongs to them. So the world is copied first.
void copyIfRowsAreMissing() {
    static FileCache<std::map<std::string, std::string>> known(readIds);
    std::string missing;
    // The new ids replace the old ones in the state at once, but the database keeps the old ones
    // until the next save. So the copy made below still contains them. A new world has no old ids,
    // and the loop doesn't run.
    for (const auto& [table, ids] : std::exchange(World::instance().states.get<PlayedRows>().tables, *known)) {
        const std::string now = valueIn(*known, table);
        if (ids == now) continue;
        std::istringstream old(ids);
        std::string gone;
        // The spaces around the id prevent 1 from being found in 11. If the ids were " 1 2 3 " and
        // are now " 1 3 4 ", `gone` is " 2"; the added row 4 doesn't matter.
        for (std::string id; old >> id;) gone += now.find(" " + id + " ") == std::string::npos ? " " + id : "";
        if (!gone.empty()) missing += (missing.empty() ? "" : ", ") + table + gone;
    }
    if (missing.empty()) return;
    constexpr size_t kShown = 300;
    // Cuts at a space, so that no id is shown in part.
    if (missing.size() > kShown) missing = missing.substr(0, missing.rfind(' ', kShown)) + " ...";
    // Takes the first free number, so that earlier copies aren't overwritten.
    int number = 1;
    while (fs::exists(fileOf(kFile + "." + std::to_string(number)))) ++number;
    const std::string copy = kFile + "." + std::to_string(number);
    copyWorldTo(copy);
    // The folder stands in single quotes in the shell command, so each quote in it must close the
    // string, add an escaped quote and open it again.
    const std::string folder = std::regex_replace(fs::absolute(fileOf("")).string(), std::regex("'"), R"('\'')");
    // flock waits for the lock that the running server holds. The command also removes the WAL
    // files of the old database, which don't fit the copy.
    const std::string text =
        "The tables in data/tables lack rows with which this world was played: " + missing +
        "\nSaved data that belongs to them can be lost. When the rows are back, this command returns to a "
        "copy of the world as it is now. It waits until the game has ended:\n(cd '" +
        folder + "' && flock lock sh -c 'cp " + copy + " world.new && rm -f world.db-* && mv world.new world.db')\n";
    for (std::FILE* output : {stdout, stderr}) std::fputs(text.c_str(), output);  // the log and the terminal
}

// ---------------------------------------------------------------- loading

std::shared_ptr<Role> lordOf(const Database::Row& row) {
    auto role = std::make_shared<Role>();
    role->id = row.number(0);
    role->serverId = static_cast<int>(row.number(2));
    role->isNewcomer = row.number(3) != 0;
    role->states = statesOf(role->id);
    try {
        from_json(Files::parse(row[4]), role->info);
    } catch (const std::exception& fault) {
        std::printf("a part of lord %ld can't be read and was reset: %s\n", role->id, fault.what());
        g_world->run("INSERT INTO unread VALUES (?, 'info', ?, ?)", role->id, row[4], now());
        // Keeps the fields that were read before the error. They are merged last, so that single
        // values among them win over the initial data. The id is set again at the end, because
        // either message can have changed it.
        const auto read = role->info;
        role->info.Clear();
        for (const auto& message : readInitialData(*role, "role")) role->info.MergeFrom(*message);
        role->info.MergeFrom(read);
        role->info.set_id(role->id);
    }
    return role;
}

void load() {
    // The tables and migrations belong in one unit of work: a migration's name must not be stored
    // without its changes.
    g_world->together([&] {
        for (const char* table : kTables) g_world->run(table);
        migrate(*g_world, g_world->rows("SELECT 1 FROM account LIMIT 1").empty());
    });
    World& world = World::instance();
    world.states = statesOf(kWorld);
    if (const auto& saved = world.states.get<Clockwork>(); saved.openTime > 0) {
        world.nextRoleId = std::max(world.nextRoleId, saved.nextRoleId);
        world.openTime = saved.openTime;
        world.setShift(saved.shift);
    }
    for (const auto& row : g_world->rows("SELECT name, password FROM account")) {
        world.accounts[row[0]] = {row[0], row[1], {}};
        g_accounts.insert(row[0]);
    }
    // Must follow the accounts, because at() throws for an unknown one. The order by id also
    // becomes the order of the roles in each account.
    for (const auto& row : g_world->rows("SELECT id, account, server, newcomer, info FROM lord ORDER BY id"))
        world.accounts.at(row[1]).roles.push_back(lordOf(row));
}

void begin(const fs::path& path) {
    try {
        g_world = std::make_unique<Database>(path);
        g_world->check();
        load();
        copyIfRowsAreMissing();
    } catch (...) {
        // Removes what a failed load has left, so that beginSound() can try again without mixing
        // lords of the damaged file with those of the backup.
        g_world.reset();
        World::instance().accounts.clear();
        World::instance().states = {};
        throw;
    }
}

// Opens the database. If it is damaged, the backup is used; if that is damaged too, an empty database.
void beginSound() {
    // Stays empty if the first attempt succeeds. If the backup is damaged as well, the second
    // takeCopy() empties it again, and the new world gets no mail about a restored backup.
    std::optional<int64_t> copied;
    for (;;) {
        try {
            begin(fileOf(kFile));
            break;
        } catch (const Database::Fault& fault) {
            if (!fault.isDamaged()) throw;
            setAside(fault.what());
            copied = takeCopy();
        }
    }
    if (!copied) return;
    const std::string text = "服务器的存档曾经损坏，现已恢复到" + serverdate("%m月%d日%H:%M", *copied) +
                             "的备份。此后的进度未能找回，敬请谅解。";
    for (const auto& [name, account] : World::instance().accounts) {
        for (const auto& role : account.roles) sendMail(role->id, "存档恢复", text);
    }
}

// ---------------------------------------------------------------- saving

void saveStates(int64_t owner, States& states) {
    // Must come before the inserts below, or it would delete the new rows too.
    if (states.isNew()) g_world->run("DELETE FROM state WHERE lord = ?", owner);
    for (const States::Change& change : states.changes()) {
        // Must come before put(), which overwrites or deletes the unreadable value.
        if (change.replacesUnread)
            g_world->run("INSERT INTO unread SELECT lord, name, value, ? FROM state WHERE lord = ? AND name = ?", now(),
                         owner, change.name);
        put(*g_world, owner, change.name, change.json);
    }
}

size_t fingerprintOf(const Role& role) {
    // Contains everything that can change in the lord's row. It is compared only within one run,
    // since std::hash can give other values in the next.
    return std::hash<std::string>()(role.info.SerializePartialAsString() + std::to_string(role.isNewcomer));
}

void saveAll() {
    World& world = World::instance();
    world.states.get<Clockwork>() = {world.nextRoleId, world.openTime, world.shift()};
    // These three lists collect what was written. They take effect only after together() has
    // returned, so if it throws, everything still counts as unsaved and the next save repeats it.
    std::vector<States*> saved{&world.states};
    std::map<int64_t, size_t> lords;
    std::vector<std::string> accounts;
    g_world->together([&] {
        saveStates(kWorld, world.states);
        for (const auto& [name, account] : world.accounts) {
            if (!g_accounts.contains(name)) {
                g_world->run("INSERT OR REPLACE INTO account VALUES (?, ?)", name, account.password);
                accounts.push_back(name);
            }
            for (const auto& role : account.roles) {
                if (!role->states.isTouched()) continue;
                const size_t now = fingerprintOf(*role);
                // load() doesn't fill g_lords, so a loaded lord's row is written once when his
                // states are first touched, even if it is unchanged.
                if (const auto before = g_lords.find(role->id); before == g_lords.end() || before->second != now)
                    g_world->run("INSERT OR REPLACE INTO lord VALUES (?, ?, ?, ?, ?)", role->id, name, role->serverId,
                                 role->isNewcomer, textOf(role->info));
                lords[role->id] = now;
                saveStates(role->id, role->states);
                saved.push_back(&role->states);
            }
        }
    });
    for (States* states : saved) states->confirmSaved();
    for (const auto& [id, fingerprint] : lords) g_lords[id] = fingerprint;
    g_accounts.insert(accounts.begin(), accounts.end());
}

void note(const std::string& fault) {
    // Prints only when the fault changes, not at each failed save.
    if (fault != g_fault)
        std::printf("the world %s\n", fault.empty() ? "is saved again" : ("is not saved: " + fault).c_str());
    g_fault = fault;
}

// ---------------------------------------------------------------- warning players

struct Told {
    // Has no saved name, so it stays in memory and isn't written to the database.
    bool isUnsaved = false;
};
void tell(Peer& peer) {
    bool& isUnsaved = peer.role().state<Told>().isUnsaved;
    // Returns if the player already knows the current situation. Otherwise the flag flips, so each
    // change between failing and working sends one message.
    if (isUnsaved == !g_fault.empty()) return;
    isUnsaved = !isUnsaved;
    msg::msgs10800 push;
    push.mutable_chat()->set_channel(static_cast<int>(ChatChannelType::kSystem));
    push.mutable_chat()->set_type(static_cast<int>(ChatType::kBroadcast));
    push.mutable_chat()->set_content(isUnsaved
                                         ? "服务器无法保存进度，请检查磁盘空间和文件夹权限。此后的收获可能会丢失。"
                                         : "服务器已恢复保存进度。");
    peer.send(push);
}
// The reset makes tell() repeat the warning if saving still fails.
const RoleRule warning([](Peer& peer) { peer.role().state<Told>() = {}; }, tell);

}  // namespace

Storage::Start Storage::open() {
    fs::create_directories(fileOf(""));
    // O_CLOEXEC keeps programs started by the server from inheriting the file and holding the lock
    // after the server has ended.
    const int lock = ::open(fileOf("lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (lock < 0) throw std::system_error(errno, std::generic_category(), fileOf("lock"));
    if (flock(lock, LOCK_EX | LOCK_NB) != 0) return ::close(lock), Start::kTaken;
    // The lock must be held before beginSound(), which can rename files that another server might
    // be using.
    g_lock = lock;
    beginSound();
    return Start::kBegun;
}

void Storage::save() {
    if (!g_world) return;
    try {
        mending([] {
            saveAll();
            if (Clock::now() >= g_nextCopy) makeBackup();
        });
        note("");
    } catch (const std::exception& fault) {
        // The error ends here and the game goes on. Unsaved changes stay marked, so the next
        // save() tries them again.
        note(fault.what());
    }
}

void Storage::close() {
    // Makes the last save() create a backup as well, whatever the time of the previous one.
    g_nextCopy = 0;
    save();
    g_world.reset();
    g_hasCopy = false;
    g_nextCopy = 0;
    g_lords.clear();
    g_accounts.clear();
    // Released last, when the database is closed, so that a waiting server or command finds
    // complete files.
    if (g_lock >= 0) ::close(std::exchange(g_lock, -1));
}

Migration::Migration(const std::string& name, std::function<void(States&)> change) {
    // migrate() sees only what is registered before Storage::open(). emplace() doesn't replace an
    // entry, so a second use of a name is noticed here.
    if (!migrations().emplace(name, std::move(change)).second)
        throw std::logic_error("two migrations have the same name: " + name);
}
