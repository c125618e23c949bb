/*
 * Checks which addresses Device passes to the desktop and how it keeps passwords. The first test
 * puts its own xdg-open at the front of PATH and restores PATH at the end.
 */
#include "platform/Device.h"

#include <gtest/gtest.h>
#include <sys/stat.h>
#include <unistd.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>

namespace fs = std::filesystem;

// A script replaces the desktop's program for opening addresses. It writes the number of its arguments and the
// arguments into a pipe, which the test reads.
TEST(DeviceTest, OpenUrlRefusesOtherSchemesAndUsesNoShell) {
    const fs::path folder = fs::temp_directory_path() / ("warlords-open-" + std::to_string(getpid()));
    fs::create_directories(folder);
    const fs::path told = folder / "told", program = folder / "xdg-open";
    // Opening a pipe for reading blocks until the script opens it for writing, so the test needs
    // no waiting loop.
    ASSERT_EQ(mkfifo(told.c_str(), 0600), 0);
    std::ofstream(program) << "#!/bin/sh\nprintf '%s\\n' \"$#\" \"$@\" > " << told.string() << "\n";
    fs::permissions(program, fs::perms::owner_all);
    const std::string path = std::getenv("PATH");
    setenv("PATH", (folder.string() + ":" + path).c_str(), 1);

    for (const char* refused :
         {"file:///etc/passwd", "javascript:alert(1)", "--help", "", "/bin/sh", "ftp://a.example"})
        EXPECT_FALSE(Device::openUrl(refused)) << refused;

    // The leading "1" in the result proves that spaces and the line break didn't split the
    // address. The existing %20 stays as it is, while a space becomes %20 and $ becomes %24.
    ASSERT_TRUE(Device::openUrl("https://a.example/x?a=1&b=%20c; touch $(id) 'q'\n--help"));
    std::ostringstream heard;
    heard << std::ifstream(told).rdbuf();
    EXPECT_EQ(heard.str(), "1\nhttps://a.example/x?a=1&b=%20c;%20touch%20%24%28id%29%20%27q%27%0A--help\n");

    setenv("PATH", path.c_str(), 1);
    fs::remove_all(folder);
}

TEST(DeviceTest, PasswordsAreKeptOnlyInMemoryWithoutSecretService) {
    Device::savePassword("liubei", "taoyuan");
    Device::savePassword("caocao", "");
    EXPECT_EQ(Device::loadPassword("liubei"), "taoyuan");
    // An unknown name gives an empty string.
    EXPECT_EQ(Device::loadPassword("sunquan"), "");
}
