#pragma once

#include <cstdint>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

class Http;
class PatchDownloader;

// Receives the progress of ResourceUpdate. The methods are called on the main thread.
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
    virtual void onNewVersion(int64_t bytesToFetch) = 0;  // new content is available; startDownload() fetches it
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
// An update can't replace the program itself.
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
    // Returns the version of the downloaded content, or 1.0 if nothing has been downloaded.
    static Version resourceVersion();
    // Called when the client can't start. Removes the downloaded content, so that the client uses the installed
    // content. The client then downloads no update while the removed version is the newest one. Returns false if there
    // was nothing to remove.
    static bool refuseContent();

    // Deletes the downloaded content, so that the client uses the installed content. Returns false if there was nothing
    // to delete or an error occurred.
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
    std::vector<Archive> m_archives;  // the archives with new content, oldest first
    std::unique_ptr<Http> m_http;
    std::unique_ptr<PatchDownloader> m_downloader;
};
