#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Access to files. Resources are files that ship with the game or come with an update. They are found by their name in
// one of the search folders. The game writes its own files to the player's folder.
namespace Files {
// The folders are searched in this order. Folders with updates must come before the installed files. Files that have
// been loaded stay in their caches, because managers keep pointers to the rows of tables.
void setSearchPaths(std::vector<std::string> folders);
const std::vector<std::string>& searchPaths();
// Returns the path of a resource, for example find("texts/UI.json"), or "" if it doesn't exist. The names of pictures
// don't contain the folder images/.
std::string find(const std::string& name);
bool exists(const std::string& name);
std::optional<std::string> read(const std::string& name);
// Returns the contents of this file from all search folders: first the update's version, then the installed one. Use
// this for data that must be available even if an update is damaged.
std::vector<std::string> readAll(const std::string& name);
// Parses JSON. Returns a discarded value (see is_discarded()) if the text is no valid JSON or is nested too deeply.
nlohmann::json parse(std::string_view text);
// Returns the file name of a sound. If the file NormalToRenameMap.json exists, it contains other names for some sounds.
std::string storedName(const std::string& name);
// Returns the names of all files in a resource folder and its subfolders, sorted. For the folder "tables", they begin
// with "tables/".
std::vector<std::string> list(const std::string& folder);

std::string playerFolder();  // the user's folder for data of this game, by the rules of the desktop
void setWritablePath(std::string folder);
const std::string& writablePath();

// Replaces the whole file. If this fails, the old file remains unchanged.
bool replace(const std::string& path, std::string_view text);

// Records are small JSON files in the player's folder, such as settings. saveRecord() replaces the whole file or, if it
// fails, leaves the old one unchanged. It refuses to replace a file that loadRecord() couldn't read.
bool saveRecord(const std::string& name, const nlohmann::json& record);
// Returns an empty object if the file doesn't exist or can't be read. Damaged files are logged and renamed to
// "….damaged".
nlohmann::json loadRecord(const std::string& name);

// Clears the caches of loaded files when the client restarts, because an update may have brought new files.
// onClearCaches() registers a function that clears a cache.
void clearCaches();
void onClearCaches(std::function<void()> forget);
}  // namespace Files

// A value that is created from files on its first use. Files::clearCaches() discards it, and the next use creates it
// again.
template <class T>
class FileCache {
public:
    explicit FileCache(std::function<T()> make = [] { return T(); }) : m_make(std::move(make)) {
        Files::onClearCaches([this] { m_value.reset(); });
    }
    FileCache(const FileCache&) = delete;
    FileCache& operator=(const FileCache&) = delete;

    T& operator*() {
        if (!m_value) m_value.emplace(m_make());
        return *m_value;
    }
    T* operator->() { return &**this; }

private:
    std::function<T()> m_make;
    std::optional<T> m_value;
};
