#pragma once

#include <memory>
#include <string>

// Unpacks an archive into a folder, an entry a step. Only plain files and folders inside that folder are made: an
// absolute path, one that leads out or a link ends the work.
class Unpacker {
public:
    Unpacker(const std::string& archive, std::string folder);
    ~Unpacker();

    // False when nothing is left to do. Throws for an archive that is damaged or breaks the rules.
    bool step();
    int64_t done() const;                  // bytes of the archive that are read
    int files() const { return m_files; }  // that were unpacked
    int64_t total() const { return m_total; }

private:
    struct Reader;
    std::unique_ptr<Reader> m_reader;
    std::string m_folder;
    int64_t m_total;
    int m_files = 0;
};

// Whether an archive holds what was once packed: by the checksum of a compressed file, or by the two lists that a ZIP
// file has of its entries, whose contents the Unpacker checks. A bare TAR file can't tell.
bool isIntactArchive(const std::string& file);

// Of a file, in hexadecimal digits.
std::string sha256Of(const std::string& file);
