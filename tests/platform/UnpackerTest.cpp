/*
 * Writes small archives to a temporary folder, checks them with isIntactArchive() and unpacks them
 * step by step with Unpacker. unpack() returns the result as a map from path to content, in which
 * an empty map stands for a refusal, so a test needs just one comparison. The folder has the
 * process id in its name and is removed with the fixture.
 */
#include "platform/Unpacker.h"

#include <gtest/gtest.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <map>

#include "support/Archive.h"

namespace fs = std::filesystem;

class UnpackerTest : public testing::Test {
protected:
    UnpackerTest() { fs::create_directories(folder); }
    ~UnpackerTest() override { fs::remove_all(folder); }

    // Returns the files in an archive, or nothing if the archive is refused.
    std::map<std::string, std::string> unpack(const std::string& bytes) {
        const fs::path file = folder / "archive", target = folder / "files";
        // Files from an earlier call would otherwise be counted as unpacked.
        fs::remove_all(target);
        // The stream is a temporary object and closes at the end of this statement, so the file is
        // complete before it is read.
        std::ofstream(file, std::ios::binary) << bytes;
        if (!isIntactArchive(file)) return {};
        try {
            Unpacker unpacker(file, target);
            constexpr int kMax = 10;
            int steps = 0;
            while (unpacker.step()) {
                // A logic_error isn't a runtime_error, so it passes the handler below and fails
                // the test instead of looking like a refusal.
                if (++steps > kMax) throw std::logic_error("there is no end to it");
            }
        } catch (const std::runtime_error&) {
            return {};
        }
        std::map<std::string, std::string> files;
        // With an error code, a missing target folder gives an empty range instead of an
        // exception.
        std::error_code none;
        for (const auto& entry : fs::recursive_directory_iterator(target, none)) {
            std::ifstream in(entry.path(), std::ios::binary);
            if (entry.is_regular_file())
                files[entry.path().lexically_relative(target)] = {std::istreambuf_iterator<char>(in), {}};
        }
        return files;
    }

    const fs::path folder = fs::temp_directory_path() / ("unpacker-" + std::to_string(getpid()));
};

// A TAR file with a damaged byte is refused, or all its files are unpacked unchanged. A TAR file without its end is
// refused.
TEST_F(UnpackerTest, DamagedArchiveIsRefusedOrUnpackedCompletely) {
    const std::map<std::string, std::string> whole{
        {"texts/UI.json", "{\"a\": 1}"}, {"tables/A.json", std::string(300, 'a')}, {"b", "b"}};
    std::vector<Entry> entries;
    for (const auto& [name, content] : whole) entries.push_back({name, content});
    const std::string bytes = pack(entries, false);
    ASSERT_EQ(unpack(bytes), whole);
    for (size_t at = 0; at < bytes.size(); ++at) {
        std::string damaged = bytes;
        // XOR with a value other than zero changes the byte in any case: 'a' (0x61) becomes 0x20.
        damaged[at] = static_cast<char>(damaged[at] ^ 0x41);
        const auto files = unpack(damaged);
        EXPECT_TRUE(files.empty() || files == whole) << at;
        EXPECT_TRUE(unpack(bytes.substr(0, at)).empty()) << at;
    }
}

TEST_F(UnpackerTest, ZipWithCommentIsUnpacked) {
    std::string bytes = pack({{"b", "b"}}, true);
    // A ZIP file ends with the length of its comment in two bytes, the low one first, so 5
    // announces the five letters of "hello".
    bytes[bytes.size() - 2] = 5;  // the length of the comment
    EXPECT_EQ(unpack(bytes + "hello"), (std::map<std::string, std::string>{{"b", "b"}}));
}
