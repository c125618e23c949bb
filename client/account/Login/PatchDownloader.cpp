/*
 * Works through a list of archives, one at a time, and reports each stage through a single
 * callback. For each archive, next() decides between downloading and using a file that is already
 * complete, check() verifies it and creates the unpacker, and update() then unpacks it step by
 * step until the files can be moved and the next archive begins. The position in the list,
 * m_index, advances only after an archive is in place. An existing m_unpacker is the sign that
 * unpacking is in progress.
 */
#include "Login/PatchDownloader.h"

#include <filesystem>
#include <nlohmann/json.hpp>

#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/Http.h"
#include "platform/Log.h"
#include "platform/Unpacker.h"

namespace fs = std::filesystem;

namespace {
fs::path updateFolder() { return fs::path(Files::writablePath()) / "Update"; }
fs::path asideFolder() { return fs::path(Files::writablePath()) / "Unpacked"; }

// This file stores the name and the size of the last archive whose download was started. If a new archive has the same
// name but another size, the old partial download must not be continued.
constexpr const char* kBegun = "PatchBegun";
nlohmann::json editionOf(const std::string& name, int64_t size) { return {{"name", name}, {"size", size}}; }
}  // namespace

bool PatchDownloader::isBareName(const std::string& name) {
    return !name.empty() && name != "." && name != ".." && name.find_first_of("/\\:") == std::string::npos;
}

std::string PatchDownloader::patchFile(const std::string& name) {
    return (fs::path(Files::writablePath()) / "Patch" / name).string();
}

// A missing file counts as 0 bytes. If the record holds size 100 and the manifest now says 120 for
// the same name, the result is also 0, whatever is on the disk.
int64_t PatchDownloader::presentSize(const std::string& name, int64_t size) {
    std::error_code none;
    const auto present = fs::file_size(patchFile(name), none);
    return none || Files::loadRecord(kBegun) != editionOf(name, size) ? 0 : static_cast<int64_t>(present);
}

PatchDownloader::PatchDownloader(std::string baseAddress, std::vector<Archive> archives, Report report)
    : m_baseAddress(std::move(baseAddress)),
      m_archives(std::move(archives)),
      m_report(std::move(report)),
      m_http(Http::open()) {
    std::error_code ignored;  // without the folder, the download fails and reports the error
    fs::create_directories(fs::path(Files::writablePath()) / "Patch", ignored);
    Application::instance().addToUpdateList(*this);
    // This can call the report before the constructor returns, for example with kAllDone if the
    // list is empty.
    next();
}

PatchDownloader::~PatchDownloader() { Application::instance().removeFromUpdateList(*this); }

void PatchDownloader::next() {
    const int number = static_cast<int>(m_index) + 1;
    // After the last of 3 archives, m_index is 3 and number is 4, so 3 is reported.
    if (m_index == m_archives.size()) return m_report(State::kAllDone, number - 1, 0, 0);
    const Archive& archive = current();
    const int64_t present = presentSize(archive.name, archive.size);
    // A file that belongs to another edition or is too long is deleted, and the download starts from the beginning.
    std::error_code stays;
    if (present == 0 || present > archive.size) fs::remove(patchFile(archive.name), stays);
    if (stays) return fail();
    // A complete file from an earlier run needs no request, but it is still verified.
    if (present == archive.size) return check();
    // The record must be written before the first bytes arrive. Otherwise presentSize() would not
    // recognise a partial file after an interruption.
    Files::saveRecord(kBegun, editionOf(archive.name, archive.size));
    const std::string separator = m_baseAddress.ends_with('/') ? "" : "/";
    m_http->download(
        m_baseAddress + separator + archive.name, patchFile(archive.name), archive.size,
        [this, number](int64_t done, int64_t total) { m_report(State::kDownloading, number, done, total); },
        [this](bool succeeded) {
            if (succeeded)
                check();
            else
                // Unlike fail(), this keeps the partial file, so that the next attempt can continue it.
                m_report(State::kFailed, static_cast<int>(m_index) + 1, 0, 0);
        });
}

void PatchDownloader::check() {
    const Archive& archive = current();
    const std::string file = patchFile(archive.name);
    // With a checksum, the file must match it exactly. Without one, the size and the archive's own
    // structure have to do.
    const bool isWhole = presentSize(archive.name, archive.size) == archive.size &&
                         (archive.sha256.empty() ? isIntactArchive(file) : sha256Of(file) == archive.sha256);
    if (!isWhole) return fail();
    try {
        // Files left over from an interrupted unpacking would otherwise be moved to "Update/"
        // together with the new ones.
        fs::remove_all(asideFolder());
        m_unpacker = std::make_unique<Unpacker>(file, asideFolder().string());
    } catch (const std::exception& error) {
        logLine(error.what());
        fail();
    }
}

void PatchDownloader::fail() {
    // Without the reset, update() would go on stepping the failed archive.
    m_unpacker.reset();
    std::error_code ignored;
    fs::remove(patchFile(current().name), ignored);
    fs::remove_all(asideFolder(), ignored);
    m_report(State::kFailed, static_cast<int>(m_index) + 1, 0, 0);
}

void PatchDownloader::update(float) {
    if (!m_unpacker) return;
    try {
        const bool goesOn = m_unpacker->step();
        m_report(State::kUnpacking, static_cast<int>(m_index) + 1, m_unpacker->done(), m_unpacker->total());
        if (goesOn) return;
        // An archive without a checksum must contain at least one file. With a matching checksum,
        // an empty one is accepted.
        if (current().sha256.empty() && m_unpacker->files() == 0) throw std::runtime_error("archive: no files");
        m_unpacker.reset();
        putInPlace();
    } catch (const std::exception& error) {
        logLine(error.what());
        return fail();
    }
    ++m_index;
    next();
}

// The order matters if the client stops halfway. The archive is removed last, so until `applied`
// has run, the next start finds the complete file and can unpack it again without a download.
void PatchDownloader::putInPlace() {
    if (fs::exists(asideFolder())) {
        for (const auto& entry : fs::recursive_directory_iterator(asideFolder())) {
            if (!entry.is_regular_file()) continue;
            // The path below the separate folder is kept, so "Unpacked/a/b" becomes "Update/a/b"
            // and replaces a file that is already there.
            const fs::path target = updateFolder() / entry.path().lexically_relative(asideFolder());
            fs::create_directories(target.parent_path());
            fs::rename(entry.path(), target);
        }
        fs::remove_all(asideFolder());
    }
    if (current().applied) current().applied();
    fs::remove(patchFile(current().name));
}
