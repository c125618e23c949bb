#include <gtest/gtest.h>

#include <cstdlib>
#include <regex>

#include "platform/Files.h"

int main(int argc, char** argv) {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");  // so that no test can change the developer's saved passwords
    testing::InitGoogleTest(&argc, argv);
    // Most tests expect the values of the sample tables. When data/tables contains the final ones, tests/data/tables
    // contains the samples. The tests that check the final tables run in a process of their own.
    const std::regex checksTables("^[^-]*(ServerTablesTest|SourcesTest|EveryTableLoads)");
    if (!std::regex_search(GTEST_FLAG_GET(filter), checksTables)) Files::setSearchPaths({"tests/data", "data"});
    return RUN_ALL_TESTS();
}
