#include "platform/Unpacker.h"

#include <archive.h>
#include <archive_entry.h>
#include <glib.h>
#include <zlib.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <filesystem>
#include <fstream>
#include <stdexcept>

namespace fs = std::filesystem;

namespace {
constexpr int64_t kLargestFile = int64_t{1} << 30;

bool leadsOut(const fs::path& path) {
    return path.empty() || path.is_absolute() || std::ranges::find(path, fs::path("..")) != path.end();
}
}  // namespace

struct Unpacker::Reader {
    archive* handle = archive_read_new();
    ~Reader() { archive_read_free(handle); }
    void check(int result) const {
        if (result >= ARCHIVE_WARN) return;
        const char* reason = archive_error_string(handle);
        throw std::runtime_error(std::string("archive: ") + (reason ? reason : "damaged"));
    }
};

Unpacker::Unpacker(const std::string& archive, std::string folder)
    : m_reader(std::make_unique<Reader>()),
      m_folder(std::move(folder)),
      m_total(static_cast<int64_t>(fs::file_size(archive))) {
    // Only these formats are allowed. Otherwise, damaged data could be mistaken for one of the many other formats.
    archive_read_support_filter_gzip(m_reader->handle);
    archive_read_support_format_tar(m_reader->handle);
    archive_read_support_format_zip(m_reader->handle);
    m_reader->check(archive_read_open_filename(m_reader->handle, archive.c_str(), 1 << 16));
}

Unpacker::~Unpacker() = default;
int64_t Unpacker::done() const { return archive_filter_bytes(m_reader->handle, -1); }

bool Unpacker::step() {
    archive_entry* entry = nullptr;
    const int result = archive_read_next_header(m_reader->handle, &entry);
    if (result == ARCHIVE_EOF) return false;
    m_reader->check(result);
    // Names are UTF-8; some archives don't say so.
    const char* name = archive_entry_pathname_utf8(entry);
    if (!name) name = archive_entry_pathname(entry);
    const fs::path path = name ? name : "";
    const auto type = archive_entry_filetype(entry);
    const bool isPlain = (type == AE_IFREG || type == AE_IFDIR) && !archive_entry_hardlink(entry);
    if (leadsOut(path) || !isPlain) throw std::runtime_error("archive: refused entry " + path.string());

    const fs::path target = fs::path(m_folder) / path;
    if (type == AE_IFDIR) {
        fs::create_directories(target);
        return true;
    }
    fs::create_directories(target.parent_path());
    std::ofstream out(target, std::ios::binary | std::ios::trunc);
    std::array<char, 1 << 16> block;
    for (int64_t size = 0;;) {
        const auto read = archive_read_data(m_reader->handle, block.data(), block.size());
        if (read < 0) m_reader->check(ARCHIVE_FATAL);
        if (read == 0) break;
        size += read;
        if (size > kLargestFile) throw std::runtime_error("archive: an entry is too large");
        out.write(block.data(), read);
    }
    if (!out.flush()) throw std::runtime_error("archive: can't write " + target.string());
    ++m_files;
    return true;
}

// Returns true if no damage is found in a TAR file. In a compressed file, zlib compares the checksum. zlib can ignore
// damaged data at the end without an error, so this function also checks that the TAR file ends with an empty block.
// Without compression, this is the only check.
static bool hasSoundChecksum(const std::string& file) {
    constexpr size_t kEmptyBlock = 512;
    const gzFile in = gzopen(file.c_str(), "rb");
    if (!in) return false;
    std::string block(1 << 16, '\0'), end;
    int read = 0;
    while ((read = gzread(in, block.data(), static_cast<unsigned>(block.size()))) > 0) {
        end.append(block, 0, static_cast<size_t>(read));
        end.erase(0, end.size() - std::min(end.size(), kEmptyBlock));
    }
    return gzclose(in) == Z_OK && read == 0 && end == std::string(kEmptyBlock, '\0');
}

bool isIntactArchive(const std::string& file) {
    std::string begin(2, '\0');
    std::ifstream(file, std::ios::binary).read(begin.data(), 2);
    return begin == "PK" || hasSoundChecksum(file);  // ZIP files begin with "PK"
}

std::string sha256Of(const std::string& file) {
    std::ifstream in(file, std::ios::binary);
    GChecksum* sum = g_checksum_new(G_CHECKSUM_SHA256);
    std::array<char, 1 << 16> block;
    while (in.read(block.data(), block.size()) || in.gcount() > 0)
        g_checksum_update(sum, reinterpret_cast<const guchar*>(block.data()), in.gcount());
    std::string digits = g_checksum_get_string(sum);
    g_checksum_free(sum);
    return digits;
}
