/*
 * Turns the world into records and back. load() reads the world's record first, since its accounts
 * name the lords, and then loads each of those from a file of his own. save() goes through the
 * same accounts and rewrites the files whose contents have changed. Both work on the one World
 * instance, and rules keep their own data in the `states` of the world and of each role.
 */
#include "Keeping.h"

#include <cstdio>

#include "Server.h"
#include "Util/Record.h"
#include "platform/Files.h"

namespace {

struct SavedLord {
    int64_t id = 0;
    int serverId = 0;
    // loadLord() also reads this by its name, before the other fields, so the two have to stay
    // alike.
    bool isNewcomer = false;
    msg::msgs10200 info;
    nlohmann::json states = nlohmann::json::object();
    FIELDS(id, serverId, isNewcomer, info, states);
};
struct SavedAccount {
    std::string name, password;
    std::vector<int64_t> lords;
    FIELDS(name, password, lords);
};
struct SavedWorld {
    std::vector<SavedAccount> accounts;
    int64_t nextRoleId = 0, openTime = 0, shift = 0;
    nlohmann::json states = nlohmann::json::object();
    FIELDS(accounts, nextRoleId, openTime, shift, states);
};

constexpr const char* kWorld = "Server/world.json";
std::string fileOf(int64_t lord) { return "Server/lord-" + std::to_string(lord) + ".json"; }

// `written` is empty when the server starts, so the first save writes each record once. A record
// that couldn't be written isn't remembered, and the next save tries it again.
void saveChanged(const std::string& file, const nlohmann::json& record) {
    static std::map<std::string, nlohmann::json> written;
    if (written[file] == record) return;
    if (Files::saveRecord(file, record))
        written[file] = record;
    else
        std::printf("%s can't be written\n", file.c_str());
}

std::shared_ptr<Role> loadLord(int64_t id) {
    const nlohmann::json record = Files::loadRecord(fileOf(id));
    if (record.empty()) return nullptr;
    auto role = std::make_shared<Role>();
    // Read ahead of the rest: readBeginning() gets the role with this flag already set. What it
    // returns is merged into `info` before the lord's own record is read over it.
    role->isNewcomer = Record::valueOr(record, "isNewcomer", false);
    SavedLord saved{.isNewcomer = role->isNewcomer};
    for (const auto& message : readBeginning(*role, "role")) saved.info.MergeFrom(*message);
    FieldReader("lord " + std::to_string(id)).read(record, saved);
    role->id = id;
    role->serverId = saved.serverId;
    role->info = saved.info;
    if (saved.states.is_object()) role->states.read(saved.states);
    return role;
}

}  // namespace

void Keeping::load() {
    const nlohmann::json record = Files::loadRecord(kWorld);
    if (record.empty()) return;
    SavedWorld saved;
    FieldReader("the world").read(record, saved);
    World& world = World::instance();
    // The larger number wins, so that an id already given out isn't given to a second lord: with 5
    // here and 9 in the record it goes on at 9.
    world.nextRoleId = std::max(world.nextRoleId, saved.nextRoleId);
    if (saved.openTime > 0) world.openTime = saved.openTime;
    world.setShift(saved.shift);
    if (saved.states.is_object()) world.states.read(saved.states);
    for (const SavedAccount& one : saved.accounts) {
        Account& account = world.accounts[one.name] = {one.name, one.password, {}};
        for (const int64_t id : one.lords) {
            // A lord without a record is left out, and the next save() doesn't list him any more.
            if (auto role = loadLord(id)) account.roles.push_back(std::move(role));
        }
    }
}

// The lords first: the world's record names them.
void Keeping::save() {
    const World& world = World::instance();
    SavedWorld saved{.nextRoleId = world.nextRoleId, .openTime = world.openTime, .shift = world.shift()};
    saved.states = world.states.write();
    for (const auto& [name, account] : world.accounts) {
        SavedAccount& entry = saved.accounts.emplace_back(SavedAccount{name, account.password, {}});
        for (const auto& role : account.roles) {
            entry.lords.push_back(role->id);
            saveChanged(fileOf(role->id), writeFields(SavedLord{role->id, role->serverId, role->isNewcomer, role->info,
                                                                role->states.write()}));
        }
    }
    saveChanged(kWorld, writeFields(saved));
}
