#include "platform/Files.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>

#include "platform/Log.h"

namespace fs = std::filesystem;

namespace {
std::vector<std::string> g_searchPaths{"data"};
int g_generation = 1;
std::string g_writablePath = ".";

std::optional<std::string> readFile(const fs::path& path) {
    std::ifstream in(path, std::ios::binary);
    if (!in) return std::nullopt;
    std::ostringstream text;
    text << in.rdbuf();
    return std::move(text).str();
}
}  // namespace

void Files::setSearchPaths(std::vector<std::string> folders) {
    g_searchPaths = std::move(folders);
    ++g_generation;
}
int Files::generation() { return g_generation; }
const std::vector<std::string>& Files::searchPaths() { return g_searchPaths; }

std::string Files::find(const std::string& name) {
    if (name.empty()) return {};
    std::error_code ignored;
    for (const std::string& folder : g_searchPaths) {
        const fs::path path = fs::path(folder) / name;
        if (fs::is_regular_file(path, ignored)) return path.string();
    }
    return {};
}

bool Files::exists(const std::string& name) { return !find(name).empty(); }

std::optional<std::string> Files::read(const std::string& name) {
    const std::string path = find(name);
    return path.empty() ? std::nullopt : readFile(path);
}

std::string Files::storedName(const std::string& name) {
    static std::map<std::string, std::string> names;
    static int generation = 0;
    if (std::exchange(generation, g_generation) != g_generation) {
        names.clear();
        guarded([] { names = nlohmann::json::parse(read("NormalToRenameMap.json").value_or("{}")); });
    }
    const auto stored = names.find(name);
    return stored == names.end() ? name : stored->second;
}

std::vector<std::string> Files::list(const std::string& folder) {
    std::set<std::string> names;
    std::error_code ignored;
    for (const std::string& root : g_searchPaths) {
        for (const auto& entry : fs::recursive_directory_iterator(fs::path(root) / folder, ignored)) {
            if (entry.is_regular_file()) names.insert(entry.path().lexically_relative(root).generic_string());
        }
    }
    return {names.begin(), names.end()};
}

void Files::setWritablePath(std::string folder) { g_writablePath = std::move(folder); }
const std::string& Files::writablePath() { return g_writablePath; }

bool Files::saveRecord(const std::string& name, const nlohmann::json& record) {
    const fs::path path = fs::path(g_writablePath) / name;
    const fs::path draft = path.string() + ".new";
    std::error_code error;
    fs::create_directories(path.parent_path(), error);
    {
        std::ofstream out(draft, std::ios::binary | std::ios::trunc);
        out << record.dump(1, ' ', false, nlohmann::json::error_handler_t::replace);
        out.close();
        if (!out) {
            fs::remove(draft, error);
            return false;
        }
    }
    fs::rename(draft, path, error);
    return !error;
}

nlohmann::json Files::loadRecord(const std::string& name) {
    const fs::path path = fs::path(g_writablePath) / name;
    const auto text = readFile(path);
    if (!text) return nullptr;
    nlohmann::json record = nlohmann::json::parse(*text, nullptr, false);
    if (!record.is_discarded()) return record;
    std::error_code ignored;
    fs::rename(path, path.string() + ".damaged", ignored);
    logLine("damaged file set aside: " + path.string());
    return nullptr;
}
