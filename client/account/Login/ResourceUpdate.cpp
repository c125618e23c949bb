/*
 * Finds out in two requests whether the client must be replaced or its content updated, and then
 * hands the archives to PatchDownloader. The constructor settles the current version and requests
 * the environment file, whose chosen section can move the login server and names the manifest. The
 * manifest yields the sorted list m_archives, and the listener decides whether to call
 * startDownload(). Each applied archive saves its version, from which the next start continues.
 * The answers arrive in callbacks, and the listener learns of each outcome through its methods.
 */
#include "Login/ResourceUpdate.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <optional>

#include "GameChannel.h"
#include "GameSetting.h"
#include "Login/PatchDownloader.h"
#include "Setting.h"
#include "Util/Record.h"
#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Http.h"
#include "platform/Log.h"

using Json = nlohmann::json;

namespace {

constexpr const char* kUpdateServerSite = "https://update.example.invalid/root";
constexpr const char* kVersionFile = "Update/version";
// The version that was removed because the client couldn't start with it. Earlier clients also refused good versions
// and stored them in "UpdateRefused", which isn't read any more. So their players get these updates again.
constexpr const char* kRefused = "RefusedUpdate";

// Returns the update site for packages that use the same site even after failures. Returns "" for other packages.
std::string siteOfPackage() {
    return GameChannel::checkFormatId(ChannelFormatId::kKelvaroIos) ? kUpdateServerSite : "";
}

// Reads the leading number and ignores what follows it, so "12a" gives 12. Text without a leading
// number, or a number too large for the type, gives nullopt.
template <class Number = int>
std::optional<Number> numberOf(const Json& json, const std::string& key) {
    const std::string text = Record::textOr(json, key);
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    return error == std::errc() && !text.empty() ? std::optional(number) : std::nullopt;
}

// Reads the first two numbers of a version such as "1.12", "v1.12" or "1-12".
std::optional<ResourceUpdate::Version> versionOf(const std::string& text) {
    ResourceUpdate::Version version;
    const char* end = text.data() + text.size();
    const auto main =
        std::from_chars(text.data() + std::min(text.size(), text.find_first_of("0123456789")), end, version.main);
    // A single character of any kind is skipped as the separator. "v1.12" gives main 1 and sub 12,
    // and "1.12.3" gives the same, but "5" has no second number and is no version.
    if (main.ec != std::errc() || main.ptr == end) return std::nullopt;
    const auto sub = std::from_chars(main.ptr + 1, end, version.sub);
    return sub.ec == std::errc() ? std::optional(version) : std::nullopt;
}

void moveLoginServer(const Json& section) {
    const std::string host = Record::textOr(section, "ip");
    const auto port = numberOf(section, "port");
    // The host and the port change together or not at all, so an incomplete section can't mix two
    // servers.
    if (host.empty() || !port) return;
    g_serverConfig.loginServerHost = host;
    g_serverConfig.loginServerPort = *port;
}

Json recordOf(ResourceUpdate::Version version) { return {{"main", version.main}, {"sub", version.sub}}; }
void saveVersion(ResourceUpdate::Version version) { Files::saveRecord(kVersionFile, recordOf(version)); }

}  // namespace

ResourceUpdate::Version ResourceUpdate::resourceVersion() {
    const Json record = Files::loadRecord(kVersionFile);
    return {Record::valueOr(record, "main", 1), Record::valueOr(record, "sub", 0)};
}

bool ResourceUpdate::refuseContent() {
    // The version must be read first, because its record lies in the folder that removeContent()
    // deletes.
    const Version version = resourceVersion();
    if (!removeContent()) return false;
    Files::saveRecord(kRefused, recordOf(version));
    return true;
}

bool ResourceUpdate::removeContent() {
    std::error_code failed;
    // On an error, remove_all() returns the largest possible number, which is also above 0, so the
    // error code has to be checked as well. A missing folder gives 0 and therefore false.
    return std::filesystem::remove_all(std::filesystem::path(Files::writablePath()) / "Update", failed) > 0 && !failed;
}

ResourceUpdate::ResourceUpdate(ResourceUpdateListener& listener)
    : m_listener(listener), m_site(siteOfPackage()), m_http(Http::open()) {
    // The site fixed for the package comes first, then the text from the settings, then the
    // built-in address.
    if (m_site.empty()) m_site = GameSetting::instance().getText("UpdateServerSite");
    if (m_site.empty()) m_site = kUpdateServerSite;
    const Version resources = resourceVersion();
    // On desktops, and if the program's version can't be read, the content's own version is used.
    // The comparison below then never deletes anything.
    const Version package =
        isDesktop() ? resources : versionOf(Device::call("getVersion").value_or("")).value_or(resources);
    // A newly installed program contains newer content than the old download, so the download is deleted.
    if (resources.main < package.main && removeContent()) {
        // This doesn't repeat endlessly: after the restart the folder is gone, so removeContent()
        // returns false and the update check goes on.
        Application::instance().restart();
        return;
    }
    // The downloaded sub version counts only for the same main version. With package 2.3 and
    // content 2.7 the result is 2.7, but with package 3.0 and content 2.7 it is 3.0.
    m_version = {package.main, package.main == resources.main ? resources.sub : package.sub};
    checkEnvironment();
}

ResourceUpdate::~ResourceUpdate() = default;

void ResourceUpdate::checkEnvironment() {
    const std::string channel =
        GameChannel::getMainId() + "-" + GameChannel::getGameId() + "-" + GameChannel::getPfId();
    m_http->get(m_site + "/tolm2/channel-" + channel + "/envcfg.txt", [this](const std::optional<std::string>& body) {
        const Json environment = Files::parse(body.value_or(""));
        if (environment.is_object())
            readEnvironment(environment);
        else
            m_listener.onConfigLost();
    });
}

void ResourceUpdate::readEnvironment(const Json& environment) {
    // A path is relative to the update site and takes precedence over the complete address in
    // "cfgUrl".
    const auto manifestOf = [this](const Json& section) {
        const std::string path = Record::textOr(section, "pathCfgUrl");
        return path.empty() ? Record::textOr(section, "cfgUrl") : m_site + "/" + path;
    };
    if (g_setting.platform == Platform::Ios && environment.contains("audit")) {
        const Json& audit = environment["audit"];
        // The versions are compared as text and must be identical. If they are, the audit section
        // replaces the tester and release sections completely.
        g_serverConfig.isAudit = Record::textOr(audit, "maxMain") == Device::call("getBundleVersion").value_or("");
        if (g_serverConfig.isAudit) {
            moveLoginServer(audit);
            return checkVersion(manifestOf(audit));
        }
    }
    const std::string machine = isDesktop() ? Device::call("getMacAddress").value_or("") : g_setting.macAddress;
    const Json testers = environment.value("testMac", Json::array());
    // A device without a known address is never a tester, even if the list contains an empty
    // entry.
    const bool isTester = !machine.empty() && std::ranges::find(testers, Json(machine)) != testers.end();
    const Json section = environment.value(isTester ? "debug" : "release", Json::object());
    moveLoginServer(section);
    // This must follow moveLoginServer(), because it can replace the host and the port again for
    // one particular version.
    if (section.contains("csinfo")) applyReviewSetup(section["csinfo"]);
    // A section without "maxMain" counts as 0 and refuses no program. With "maxMain" 3, a program
    // of main version 2 is sent to the package address and the manifest isn't requested.
    if (m_version.main < numberOf(section, "maxMain").value_or(0))
        return m_listener.onInvalidVersion(Record::textOr(section, "pkgUrl"));
    checkVersion(manifestOf(section));
}

// Applies only if this build has a censoring value and the setup names a version. The two must be
// equal, unless "csforceup" contains anything other than "", "false" or "0".
void ResourceUpdate::applyReviewSetup(const Json& setup) {
    ServerConfig& config = g_serverConfig;
    const std::string version = Record::textOr(setup, "version");
    if (config.censoring.empty() || version.empty()) return;
    const std::string force = Record::textOr(setup, "csforceup");
    const bool isForced = !force.empty() && force != "false" && force != "0";
    if (config.censoring != version && !isForced) return;
    if (const std::string host = Record::textOr(setup, "loginServerHost" + version); !host.empty())
        config.loginServerHost = host;
    const std::pair<const char*, int*> numbers[] = {{"loginServerPort", &config.loginServerPort},
                                                    {"groupDefault", &config.groupDefault},
                                                    {"groupIndex", &config.groupIndex},
                                                    {"groupSep", &config.groupSep},
                                                    {"groupCount", &config.groupCount}};
    // The version is part of each key: for version "7", the port is read from "loginServerPort7".
    // A missing or unreadable number leaves the present value unchanged.
    for (const auto& [name, field] : numbers) *field = numberOf(setup, name + version).value_or(*field);
}

void ResourceUpdate::checkVersion(const std::string& manifestAddress) {
    m_http->get(manifestAddress, [this](const std::optional<std::string>& body) {
        const Json manifest = Files::parse(body.value_or(""));
        // readManifest() iterates over "assets" without a further check, so it must be an object
        // here.
        if (manifest.is_object() && manifest.value("assets", Json()).is_object())
            readManifest(manifest);
        else
            m_listener.onConfigLost();
    });
}

void ResourceUpdate::readManifest(const Json& manifest) {
    m_downloadUrl = Record::textOr(manifest, "downloadUrl");
    int64_t total = 0, present = 0;
    for (const auto& [key, asset] : manifest["assets"].items()) {
        const auto version = versionOf(key);
        // From version 2.7, the archive 2.8 is taken, but 2.7 is already present and 3.1 needs
        // another program.
        if (!version || version->main != m_version.main || version->sub <= m_version.sub) continue;
        const std::string name = Record::textOr(asset, "name");
        const int64_t size = numberOf<int64_t>(asset, "size").value_or(0);
        // One bad entry rejects the whole manifest, since leaving out an archive would leave a gap
        // in the sequence of updates.
        if (!PatchDownloader::isBareName(name) || size < 0) {
            logLine("refused archive: " + name);
            return m_listener.onConfigLost();
        }
        if (size == 0) continue;  // nothing to fetch
        m_archives.push_back({*version, name, size, Record::textOr(asset, "sha256")});
        total += size;
        // A file that is too long counts with at most the archive's size, so the remaining bytes
        // can't become negative. With sizes 100 and 50 and 40 bytes present, 110 are left to
        // fetch.
        present += std::min(size, PatchDownloader::presentSize(name, size));
    }
    // The manifest's keys come in text order, where "1.10" precedes "1.9". Older archives must be
    // applied first, so that newer files replace theirs.
    std::ranges::sort(m_archives, {}, &Archive::version);
    // Only the newest version is compared, so a later release ends the refusal.
    const bool isRefused = !m_archives.empty() && recordOf(m_archives.back().version) == Files::loadRecord(kRefused);
    if (total <= 0 || isRefused) return m_listener.onUpdateFinish(false);
    m_listener.onNewVersion(total - present);
}

void ResourceUpdate::startDownload() {
    // A ResourceUpdate creates at most one downloader, so repeated calls do nothing.
    if (m_downloader || m_archives.empty()) return;
    std::vector<PatchDownloader::Archive> archives;
    // The version is saved after each archive. If the client stops between 2.8 and 2.9, the next
    // start fetches only 2.9.
    for (const Archive& archive : m_archives)
        archives.push_back(
            {archive.name, archive.size, archive.sha256, [version = archive.version] { saveVersion(version); }});
    // State{} is 0, which is none of the named states, so even a first report of kUnpacking counts
    // as a change and triggers onUnzipStart().
    const auto report = [this, last = PatchDownloader::State{}](PatchDownloader::State state, int number, int64_t done,
                                                                int64_t all) mutable {
        using enum PatchDownloader::State;
        const auto before = std::exchange(last, state);
        if (state == kAllDone) return m_listener.onUpdateFinish(true);
        const std::string& name = m_archives[static_cast<size_t>(number - 1)].name;
        const ResourceUpdateListener::Progress progress{name, number, static_cast<int>(m_archives.size()), done, all};
        if (state == kUnpacking && before != kUnpacking) m_listener.onUnzipStart(name);
        if (state == kFailed) return m_listener.onFileLost(name);
        if (state == kDownloading)
            m_listener.onDownloading(progress);
        else
            m_listener.onUnziping(progress);
    };
    // This must come before the downloader is created, because its constructor already starts the
    // first archive and can report at once.
    m_listener.onDownloadStart();
    m_downloader = std::make_unique<PatchDownloader>(m_downloadUrl, std::move(archives), report);
}
