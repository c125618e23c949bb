#pragma once

#include <cstdint>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

class Http;
class PatchDownloader;

// Follows the update of the game's content. Everything comes between frames.
class ResourceUpdateListener {
public:
    struct Progress {
        std::string file;
        int number = 0, count = 0;    // of the archives
        int64_t done = 0, total = 0;  // bytes
        float share() const { return total > 0 ? static_cast<float>(done) / static_cast<float>(total) : 0; }
    };
    virtual void onConfigLost() = 0;                                // the site gave no usable answer
    virtual void onInvalidVersion(const std::string& address) = 0;  // the installed game is too old
    virtual void onNewVersion(int64_t bytesToFetch) = 0;            // startDownload() goes on
    virtual void onDownloadStart() = 0;
    virtual void onDownloading(const Progress& progress) = 0;
    virtual void onUnzipStart(const std::string& file) = 0;
    virtual void onUnziping(const Progress& progress) = 0;
    virtual void onFileLost(const std::string& file) = 0;
    virtual void onUpdateFinish(bool hasNewContent) = 0;

protected:
    ~ResourceUpdateListener() = default;
};

// Asks the update site whether this game may still play and whether there is new content, and fetches it. New content
// lies in "Update/" of the player's folder, in front of what was installed; it is data, never code.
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
    // Of the content that the client runs on.
    static Version resourceVersion();
    // New content has to prove itself: where the client ends twice by a fault, or can't start at all, the installed one
    // holds again, until there is newer content.
    static void beginTrial();     // at the program's start
    static void endTrial();       // it has ended as it should
    static bool refuseContent();  // false when nothing newer was there

    // Back to what was installed. False when nothing newer was there.
    static bool removeContent();

private:
    struct Archive {
        Version version;
        std::string name;
        int64_t size = 0;
        std::string sha256;  // where the manifest has one
    };
    void checkEnvironment();
    void readEnvironment(const nlohmann::json& environment);
    void applyReviewSetup(const nlohmann::json& setup);
    void checkVersion(const std::string& manifestAddress);
    void readManifest(const nlohmann::json& manifest);

    ResourceUpdateListener& m_listener;
    std::string m_site, m_downloadUrl;
    Version m_version;
    std::vector<Archive> m_archives;  // still to be applied, oldest first
    std::unique_ptr<Http> m_http;
    std::unique_ptr<PatchDownloader> m_downloader;
};
