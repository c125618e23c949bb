#pragma once

#include <cstdint>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

class Http;
class PatchDownloader;

// Receives the progress of ResourceUpdate. The methods are called on the main thread, between two frames.
class ResourceUpdateListener {
public:
    struct Progress {
        std::string file;
        int number = 0, count = 0;    // number of the current archive, from 1; number of all archives
        int64_t done = 0, total = 0;  // bytes
        float share() const { return total > 0 ? static_cast<float>(done) / static_cast<float>(total) : 0; }
    };
    virtual void onConfigLost() = 0;                                // the update site sent no valid configuration
    virtual void onInvalidVersion(const std::string& address) = 0;  // the installed program is too old
    virtual void onNewVersion(int64_t bytesToFetch) = 0;            // startDownload() continues
    virtual void onDownloadStart() = 0;
    virtual void onDownloading(const Progress& progress) = 0;
    virtual void onUnzipStart(const std::string& file) = 0;
    virtual void onUnziping(const Progress& progress) = 0;
    virtual void onFileLost(const std::string& file) = 0;
    virtual void onUpdateFinish(bool hasNewContent) = 0;

protected:
    ~ResourceUpdateListener() = default;
};

// Asks the update site whether the installed program is still supported and whether there is new content, and downloads
// this content into "Update/" in the player's folder. Files in "Update/" replace the installed ones with the same name.
// They contain only data, never program code.
class ResourceUpdate {
public:
    explicit ResourceUpdate(ResourceUpdateListener& listener);
    ~ResourceUpdate();
    ResourceUpdate(const ResourceUpdate&) = delete;
    ResourceUpdate& operator=(const ResourceUpdate&) = delete;

    void startDownload();

    struct Version {
        int main = 1, sub = 0;
        auto operator<=>(const Version&) const = default;
    };
    // Returns the version of the content that the client currently uses.
    static Version resourceVersion();
    // New content is on trial until the client has ended normally once. If the client crashes twice, or can't start at
    // all, the new content is removed and the client uses the installed content. The same version isn't downloaded
    // again.
    static void beginTrial();     // called at the start of the program
    static void endTrial();       // called when the program ends normally
    static bool refuseContent();  // returns false if there was no new content

    // Deletes the downloaded content, so that the client uses the installed content. Returns false if there was nothing
    // to delete.
    static bool removeContent();

private:
    struct Archive {
        Version version;
        std::string name;
        int64_t size = 0;
        std::string sha256;  // "" if the manifest has none
    };
    void checkEnvironment();
    void readEnvironment(const nlohmann::json& environment);
    void applyReviewSetup(const nlohmann::json& setup);
    void checkVersion(const std::string& manifestAddress);
    void readManifest(const nlohmann::json& manifest);

    ResourceUpdateListener& m_listener;
    std::string m_site, m_downloadUrl;
    Version m_version;
    std::vector<Archive> m_archives;  // not yet downloaded, oldest first
    std::unique_ptr<Http> m_http;
    std::unique_ptr<PatchDownloader> m_downloader;
};
