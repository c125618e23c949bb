#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/Application.h"

class Http;
class Unpacker;

// Downloads archives into "Patch/" and unpacks them into "Update/", one after another. Each archive is first unpacked
// into a separate folder, and its files are moved to "Update/" when all of them are unpacked. A damaged archive is
// deleted, so that the next attempt downloads it again.
class PatchDownloader final : public Updatable {
public:
    struct Archive {
        std::string name;
        int64_t size = 0;
        std::string sha256;             // "" if the manifest has none
        std::function<void()> applied;  // called when the archive's files are in "Update/"
    };
    enum class State {
        kDownloading = 1,
        kUnpacking = 3,
        kAllDone = 4,
        kFailed = 101
    };
    // Reports the progress in bytes. `archive` is the number of the archive, from 1.
    using Report = std::function<void(State state, int archive, int64_t done, int64_t total)>;

    PatchDownloader(std::string baseAddress, std::vector<Archive> archives, Report report);
    ~PatchDownloader();

    void update(float dt) override;

    // Returns true if the name is a file name without a path. The names come from the update site, so a path could
    // overwrite other files.
    static bool isBareName(const std::string& name);
    static std::string patchFile(const std::string& name);
    // Returns how many bytes of this archive are already downloaded. Returns 0 if the last started download was for an
    // archive with another name or size.
    static int64_t presentSize(const std::string& name, int64_t size);

private:
    void next();
    void check();
    void fail();
    void putInPlace();
    const Archive& current() const { return m_archives[m_index]; }

    std::string m_baseAddress;
    std::vector<Archive> m_archives;
    Report m_report;
    size_t m_index = 0;
    std::unique_ptr<Http> m_http;
    std::unique_ptr<Unpacker> m_unpacker;
};
