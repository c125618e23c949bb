#pragma once

#include <functional>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// Files that ship with the game are found by their name below one of the resource folders; what the game
// writes lies in the player's own folder.
namespace Files {
// Folders are searched in this order; updates come first.
void setSearchPaths(std::vector<std::string> folders);
const std::vector<std::string>& searchPaths();
// The place of a resource, empty when there is none: find("texts/UI.json").
std::string find(const std::string& name);
bool exists(const std::string& name);
std::optional<std::string> read(const std::string& name);
// All files of that name: an update's, then the installed one, for what has to work with a damaged update too.
std::vector<std::string> readAll(const std::string& name);
// JSON from files and servers; discarded when it is none or is nested too deeply to be handled.
nlohmann::json parse(std::string_view text);
// The name under which a package stores a sound: its data/NormalToRenameMap.json gives other names to some.
std::string storedName(const std::string& name);
// Names of the files below a folder ("tables"), of all resource folders, sorted.
std::vector<std::string> list(const std::string& folder);

std::string playerFolder();  // the player's own, as desktops arrange it
void setWritablePath(std::string folder);
const std::string& writablePath();

// The file becomes this text at once or not at all.
bool replace(const std::string& path, std::string_view text);

// Small records, JSON objects saved and loaded whole. A record is replaced at once or not at all, and never by who
// could not read it.
bool saveRecord(const std::string& name, const nlohmann::json& record);
// Empty when there is none or it can't be read; the latter is logged and the file kept aside.
nlohmann::json loadRecord(const std::string& name);

// Everything made from files is forgotten: at a restart of the client, since an update may have brought new ones, and
// when the folders change.
void clearCaches();
void onClearCaches(std::function<void()> forget);
}  // namespace Files

// Something made from files, on its first use, for as long as they stay the same.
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
