/*
 * Builds a small archive in memory with libarchive, either a gzip-compressed pax tar or a zip, and
 * returns its bytes as a string.
 */
#pragma once

#include <archive.h>
#include <archive_entry.h>

#include <string>
#include <vector>

// An entry for pack(), which creates archives like those on an update server.
struct Entry {
    std::string name, content;
    // For AE_IFLNK, `content` is the target of the link instead of data.
    int type = AE_IFREG;
    // If this isn't empty, the entry is a hard link to that name, and `content` isn't written.
    std::string hardlink = {};
};

inline std::string pack(const std::vector<Entry>& entries, bool isZip = false) {
    // The whole archive has to fit into these 64 KiB.
    std::string bytes(1 << 16, '\0');
    size_t size = 0;
    archive* out = archive_write_new();
    if (isZip) {
        archive_write_set_format_zip(out);
    } else {
        archive_write_set_format_pax(out);
        archive_write_add_filter_gzip(out);
    }
    archive_write_open_memory(out, bytes.data(), bytes.size(), &size);
    for (const Entry& entry : entries) {
        archive_entry* header = archive_entry_new();
        archive_entry_set_pathname(header, entry.name.c_str());
        archive_entry_set_filetype(header, static_cast<unsigned>(entry.type));
        archive_entry_set_perm(header, 0644);
        if (entry.type == AE_IFLNK) archive_entry_set_symlink(header, entry.content.c_str());
        if (!entry.hardlink.empty()) archive_entry_set_hardlink(header, entry.hardlink.c_str());
        const bool hasContent = entry.type == AE_IFREG && entry.hardlink.empty();
        // The size belongs to the header, so it must be set before the header is written. Links
        // and folders have none.
        archive_entry_set_size(header, hasContent ? static_cast<int64_t>(entry.content.size()) : 0);
        archive_write_header(out, header);
        if (hasContent) archive_write_data(out, entry.content.data(), entry.content.size());
        archive_entry_free(header);
    }
    // Closing flushes the compressor and writes the end of the archive, so `size` is final only
    // after this.
    archive_write_close(out);
    archive_write_free(out);
    return bytes.substr(0, size);
}
