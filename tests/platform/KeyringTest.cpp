#include <gio/gio.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <map>
#include <mutex>
#include <set>
#include <string>
#include <thread>

#include "platform/Device.h"

namespace {

// A session bus with a keyring. It replies to libsecret as far as the test needs it, and stores the names of the calls.
struct Keyring {
    bool isLocked = false;
    std::mutex mutex;
    std::set<std::string> calls;

    bool wasCalled(const std::string& name) {
        const std::lock_guard lock(mutex);
        return calls.contains(name);
    }
};

GDBusMessage* answer(GDBusConnection* bus, GDBusMessage* message, gboolean isIncoming, gpointer data) {
    if (!isIncoming || g_dbus_message_get_message_type(message) != G_DBUS_MESSAGE_TYPE_METHOD_CALL) return message;
    auto& keyring = *static_cast<Keyring*>(data);
    const std::lock_guard lock(keyring.mutex);
    const std::string name = *keyring.calls.insert(g_dbus_message_get_member(message)).first;
    const std::map<std::string, const char*> replies = {
        {"Hello", "(':1.1',)"},
        {"GetNameOwner", "(':1.2',)"},
        {"StartServiceByName", "(uint32 1,)"},
        {"ReadAlias", "(objectpath '/login',)"},
        {"GetAll", keyring.isLocked ? "({'Locked': <true>},)" : "({'Locked': <false>},)"}};
    const auto known = replies.find(name);
    g_autoptr(GDBusMessage) reply = known == replies.end()
                                        ? g_dbus_message_new_method_error_literal(message, "a.test", "not needed")
                                        : g_dbus_message_new_method_reply(message);
    if (known != replies.end()) g_dbus_message_set_body(reply, g_variant_new_parsed(known->second));
    g_dbus_connection_send_message(bus, reply, G_DBUS_SEND_MESSAGE_FLAGS_NONE, nullptr, nullptr);
    g_object_unref(message);
    return nullptr;
}

gboolean accept(GDBusServer*, GDBusConnection* bus, gpointer keyring) {
    g_dbus_connection_add_filter(static_cast<GDBusConnection*>(g_object_ref(bus)), answer, keyring, nullptr);
    return TRUE;
}

}  // namespace

// If libsecret looks for a password in a locked keyring, the desktop asks the player to unlock it. For this, libsecret
// first opens a session.
TEST(KeyringTest, PasswordIsSearchedOnlyInUnlockedKeyring) {
    // GLib ends the process if the session bus disappears, so the bus stays until the process ends.
    static auto& keyring = *new Keyring;
    g_autofree char* id = g_dbus_generate_guid();
    GDBusServer* bus =
        g_dbus_server_new_sync("unix:tmpdir=/tmp", G_DBUS_SERVER_FLAGS_NONE, id, nullptr, nullptr, nullptr);
    ASSERT_TRUE(bus);
    g_signal_connect(bus, "new-connection", G_CALLBACK(accept), &keyring);
    g_dbus_server_start(bus);
    std::thread([] { g_main_loop_run(g_main_loop_new(nullptr, FALSE)); }).detach();
    setenv("DBUS_SESSION_BUS_ADDRESS", g_dbus_server_get_client_address(bus), 1);

    keyring.isLocked = true;
    EXPECT_EQ(Device::loadPassword("zhangfei"), "");
    EXPECT_TRUE(keyring.wasCalled("ReadAlias"));
    EXPECT_FALSE(keyring.wasCalled("OpenSession"));
    keyring.isLocked = false;
    EXPECT_EQ(Device::loadPassword("zhangfei"), "");
    EXPECT_TRUE(keyring.wasCalled("OpenSession"));
    unsetenv("DBUS_SESSION_BUS_ADDRESS");
}
