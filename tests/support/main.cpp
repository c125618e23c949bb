#include <gtest/gtest.h>

#include <cstdlib>

int main(int argc, char** argv) {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");  // the developer's own passwords are no playground
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
