/*
 * Finds and reads resources in the search folders, and writes the player's records to the writable
 * path. Resource lookups go through findFile(), where the first folder with a match wins. Records
 * are written to a draft that then takes the place of the old file. loadRecord() remembers in
 * g_unread which files it couldn't read, and saveRecord() checks this, so a record should be
 * loaded before it is saved.
 */
#include "platform/Files.h"

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>

#include "platform/Log.h"

namespace fs = std::filesystem;

namespace {
// Roads expect the values of the sample tables, so tests and tools/road set SAMPLES. tests/support/main.cpp says more.
std::vector<std::string> installedFolders() {
    if (std::getenv("SAMPLES")) return {"tests/data", "data"};
    return {"data"};
}
std::vector<std::string> g_searchPaths = installedFolders();
std::string g_writablePath = ".";
std::set<fs::path> g_unread;  // records that exist but couldn't be read; saveRecord() doesn't replace them

std::optional<std::string> readFile(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    if (!in) return std::nullopt;
    // An empty file gives an empty text, not an empty optional, which stands for a file that
    // couldn't be opened.
    std::ostringstream text;
    text << in.rdbuf();
    return std::move(text).str();
}

// Final pictures and animations are in the folder images/. Roads ignore them, because they expect the drawings.
fs::path findFile(const std::string& name) {
    static const bool hasImages = !std::getenv("SAMPLES");
    std::error_code ignored;
    for (const std::string& folder : g_searchPaths) {
        const fs::path path = fs::path(folder) / name, picture = fs::path(folder) / "images" / name;
        // The picture wins only within its own folder. A plain file in an earlier folder still
        // comes before a picture in a later one.
        if (hasImages && fs::is_regular_file(picture, ignored)) return picture;
        if (fs::is_regular_file(path, ignored)) return path;
    }
    return {};
}

// A static variable in a function exists from the first call on. Global FileCache objects in other
// files can thus register before the variables of this file are initialized.
std::vector<std::function<void()>>& caches() {
    static std::vector<std::function<void()>> all;
    return all;
}
}  // namespace

void Files::setSearchPaths(std::vector<std::string> folders) { g_searchPaths = std::move(folders); }
const std::vector<std::string>& Files::searchPaths() { return g_searchPaths; }

std::string Files::find(const std::string& name) { return name.empty() ? std::string() : findFile(name).string(); }

bool Files::exists(const std::string& name) { return !find(name).empty(); }

std::optional<std::string> Files::read(const std::string& name) {
    const std::string path = find(name);
    return path.empty() ? std::nullopt : readFile(path);
}

std::vector<std::string> Files::readAll(const std::string& name) {
    std::vector<std::string> texts;
    for (const std::string& folder : g_searchPaths) {
        std::error_code ignored;
        // Unlike find(), this doesn't look into images/.
        const fs::path path = fs::path(folder) / name;
        if (!fs::is_regular_file(path, ignored)) continue;
        if (auto text = readFile(path)) texts.push_back(std::move(*text));
    }
    return texts;
}

nlohmann::json Files::parse(std::string_view text) {
    constexpr int kDeepest = 64;
    bool isInText = false;
    // Counts the open brackets before the real parser runs. Brackets within a text don't count,
    // and the character after a backslash is skipped there, so that \" doesn't end the text.
    for (int i = 0, depth = 0; i < static_cast<int>(text.size()); ++i) {
        const char c = text[static_cast<size_t>(i)];
        if (c == '"')
            isInText = !isInText;
        else if (isInText)
            i += c == '\\';
        else if (c == '[' || c == '{')
            ++depth;
        else if (c == ']' || c == '}')
            --depth;
        // 64 levels are accepted; the 65th open bracket ends the scan.
        if (depth > kDeepest) return nlohmann::json::value_t::discarded;
    }
    // The last argument turns exceptions off, so that invalid text gives a discarded value.
    return nlohmann::json::parse(text, nullptr, false);
}

std::string Files::storedName(const std::string& name) {
    static FileCache<std::map<std::string, std::string>> names([] {
        std::map<std::string, std::string> map;
        // Without the file, "{}" gives an empty map, and each sound keeps its name.
        guarded([&map] { map = parse(read("NormalToRenameMap.json").value_or("{}")); });
        return map;
    });
    const auto stored = names->find(name);
    return stored == names->end() ? name : stored->second;
}

std::vector<std::string> Files::list(const std::string& folder) {
    // The set sorts the names and merges files that exist in several search folders.
    std::set<std::string> names;
    std::error_code ignored;
    for (const std::string& root : g_searchPaths) {
        for (const auto& entry : fs::recursive_directory_iterator(fs::path(root) / folder, ignored)) {
            if (entry.is_regular_file()) names.insert(entry.path().lexically_relative(root).generic_string());
        }
    }
    return {names.begin(), names.end()};
}

// Functions are never removed from this list, so what they capture, such as a FileCache, must
// still exist at the last clearCaches().
void Files::onClearCaches(std::function<void()> forget) { caches().push_back(std::move(forget)); }
void Files::clearCaches() {
    for (const auto& forgetOne : caches()) forgetOne();
}

std::string Files::playerFolder() {
    // A variable that isn't set counts as empty. With only HOME=/home/player, the result is
    // /home/player/.local/share/warlords.
    const auto folder = [](const char* variable) { return std::string(std::getenv(variable) ?: ""); };
    const std::string data = folder("XDG_DATA_HOME"), home = folder("HOME");
    return (data.empty() ? (home.empty() ? "." : home) + "/.local/share" : data) + "/warlords";
}
void Files::setWritablePath(std::string folder) { g_writablePath = std::move(folder); }
const std::string& Files::writablePath() { return g_writablePath; }

bool Files::replace(const std::string& path, std::string_view text) {
    // The draft is in the same folder, because a rename works only within one file system. It
    // replaces the old file in one step.
    const std::string draft = path + ".new";
    std::error_code error;
    {
        std::ofstream out(draft, std::ios::binary | std::ios::trunc);
        out << text;
        // Buffered text may be written only now, so an error such as a full disk might show only
        // after closing.
        out.close();
        if (!out) {
            fs::remove(draft, error);
            return false;
        }
    }
    fs::rename(draft, path, error);
    return !error;
}

bool Files::saveRecord(const std::string& name, const nlohmann::json& record) {
    const fs::path path = fs::path(g_writablePath) / name;
    if (g_unread.contains(path)) return false;
    std::error_code ignored;
    fs::create_directories(path.parent_path(), ignored);
    // Invalid UTF-8 is written as a replacement character; by default, dump() would throw.
    return replace(path.string(), record.dump(1, ' ', false, nlohmann::json::error_handler_t::replace));
}

nlohmann::json Files::loadRecord(const std::string& name) {
    const fs::path path = fs::path(g_writablePath) / name;
    const auto text = readFile(path);
    std::error_code unknown;
    // If even the existence can't be determined, the file counts as unreadable, so that
    // saveRecord() doesn't overwrite it.
    if (!text && (fs::exists(path, unknown) || unknown)) {
        logLine("can't be read and won't be changed: " + path.string());
        g_unread.insert(path);
        return nlohmann::json::object();
    }
    // The file was read or doesn't exist, so saving is allowed again.
    g_unread.erase(path);
    if (!text) return nlohmann::json::object();
    nlohmann::json record = parse(*text);
    // Valid JSON that isn't an object, such as a list, also counts as damaged.
    if (record.is_object()) return record;
    std::error_code ignored;
    fs::rename(path, path.string() + ".damaged", ignored);
    logLine("damaged file renamed to *.damaged: " + path.string());
    return nlohmann::json::object();
}
