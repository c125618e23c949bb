#pragma once

#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <string>
#include <vector>

#include "platform/Files.h"

// Lets a test replace files of the game. The destructor removes the files. write(), clear() and the destructor also
// make the game read all tables again, so pointers to their rows become invalid.
class OwnFiles {
public:
    OwnFiles() {
        auto folders = m_usual;
        folders.insert(folders.begin(), m_folder);
        Files::setSearchPaths(std::move(folders));
    }
    ~OwnFiles() {
        Files::setSearchPaths(m_usual);
        clear();
    }
    OwnFiles(const OwnFiles&) = delete;
    OwnFiles& operator=(const OwnFiles&) = delete;

    void clear() {
        std::filesystem::remove_all(m_folder);
        Files::clearCaches();
    }
    void write(const std::string& name, const std::string& text) {
        const auto path = std::filesystem::path(m_folder) / name;
        std::filesystem::create_directories(path.parent_path());
        std::ofstream(path) << text;
        Files::clearCaches();
    }
    // Replaces all matches of a regular expression in a file of the game. `text` can refer to its groups: $1.
    void replace(const std::string& name, const std::string& pattern, const std::string& text) {
        write(name, std::regex_replace(*Files::read(name), std::regex(pattern), text));
    }

private:
    const std::vector<std::string> m_usual = Files::searchPaths();
    const std::string m_folder = std::filesystem::temp_directory_path() / ("own-files-" + std::to_string(getpid()));
};
