#include <gtest/gtest.h>

#include <cstdlib>

int main(int argc, char** argv) {
    unsetenv("DBUS_SESSION_BUS_ADDRESS");  // so that no test can change the developer's saved passwords
    testing::InitGoogleTest(&argc, argv);
    return RUN_ALL_TESTS();
}
