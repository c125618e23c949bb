#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "platform/Application.h"

class Http;
class Unpacker;

// Fetches archives into "Patch/" and unpacks them, one after another, into "Update/". An archive is unpacked aside,
// moved into place and only then counts as applied; one that fails is deleted, so that it can be fetched again.
class PatchDownloader final : public Updatable {
public:
    struct Archive {
        std::string name;
        int64_t size = 0;
        std::string sha256;             // "" if unknown
        std::function<void()> applied;  // its files are in place
    };
    enum class State {
        kDownloading = 1,
        kUnpacking = 3,
        kAllDone = 4,
        kFailed = 101
    };
    // The archive counts from 1.
    using Report = std::function<void(State state, int archive, int64_t done, int64_t total)>;

    PatchDownloader(std::string baseAddress, std::vector<Archive> archives, Report report);
    ~PatchDownloader();

    void update(float dt) override;

    // Names of archives come from outside: a bare file name, or nothing.
    static bool isBareName(const std::string& name);
    static std::string patchFile(const std::string& name);
    // Of what is there of this archive; what lies there of another edition doesn't count.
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
