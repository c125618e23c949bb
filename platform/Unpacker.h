#pragma once

#include <memory>
#include <string>

// Unpacks an archive into a folder. Each call of step() unpacks one entry. Only normal files and folders inside the
// target folder are allowed. For links, absolute paths and paths that lead out of the folder, step() throws an
// exception.
class Unpacker {
public:
    Unpacker(const std::string& archive, std::string folder);
    ~Unpacker();

    // Returns true if an entry has been unpacked, and false at the end of the archive. Throws an exception if the
    // archive is damaged or contains a forbidden entry.
    bool step();
    int64_t done() const;                  // bytes of the archive that have been read
    int files() const { return m_files; }  // number of files that have been unpacked
    int64_t total() const { return m_total; }

private:
    struct Reader;
    std::unique_ptr<Reader> m_reader;
    std::string m_folder;
    int64_t m_total;
    int m_files = 0;
};

// Returns false if damage is found in a TAR file. A compressed one has a checksum. Without compression, this only
// checks that the end of the file isn't missing. ZIP files aren't checked here, because the Unpacker compares their
// checksums.
bool isIntactArchive(const std::string& file);

// Returns the checksum of a file in hexadecimal digits.
std::string sha256Of(const std::string& file);
