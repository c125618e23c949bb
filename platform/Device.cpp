/*
 * Implements the system functions with SDL for the clipboard, xdg-open for the browser and
 * libsecret for passwords. Passwords are kept twice: a map in memory answers first, and the secret
 * service keeps them beyond the end of the program. Each request to that service goes through
 * askSecretService(), which runs it on a thread of its own and limits the time it may take. Crash
 * reports go to the registered function or, without one, to the standard error output.
 */
#include "platform/Device.h"

#include <SDL.h>
#include <libsecret/secret.h>
#include <spawn.h>

#include <sys/wait.h>

#include <algorithm>
#include <cctype>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <future>
#include <map>
#include <memory>
#include <set>
#include <thread>

#include "platform/Log.h"

namespace {

Device::CrashReporter g_reporter;
std::string g_clipboard;                         // used if there is no window
std::map<std::string, std::string> g_passwords;  // passwords that were saved since the start

// True if the user's default keyring exists and is unlocked. Otherwise the secret service would ask him for a password.
bool isKeyringOpen(GCancellable* patience) {
    g_autoptr(SecretService) service = secret_service_get_sync(SECRET_SERVICE_NONE, patience, nullptr);
    if (!service) return false;
    g_autoptr(SecretCollection) keyring =
        secret_collection_for_alias_sync(service, SECRET_COLLECTION_DEFAULT, SECRET_COLLECTION_NONE, patience, nullptr);
    return keyring && !secret_collection_get_locked(keyring);
}

// Calls the secret service if it answers without a question to the user. Otherwise returns an empty value. The call is
// cancelled after a second.
template <class F>
auto askSecretService(F call) {
    // Shared with the running call, so that this thread can cancel a request that the other thread
    // is waiting for.
    const std::shared_ptr<GCancellable> patience(g_cancellable_new(), g_object_unref);
    // The lambda may capture by reference, because answer.get() below waits for its end before
    // this function returns.
    auto answer = std::async(std::launch::async, [&] {
        // The secret service is reached through the session bus.
        const bool isReady = std::getenv("DBUS_SESSION_BUS_ADDRESS") && isKeyringOpen(patience.get());
        // If the service isn't ready, the result is the empty value of the call's own type: false
        // for savePassword(), "" for loadPassword().
        return isReady ? call(patience.get()) : decltype(call(nullptr))();
    });
    // Cancelling only asks the call to stop. The next line still waits until it has returned.
    if (answer.wait_for(std::chrono::seconds(1)) != std::future_status::ready) g_cancellable_cancel(patience.get());
    return answer.get();
}

const SecretSchema* schema() {
    static const SecretSchema made{"warlords.Account",
                                   SECRET_SCHEMA_NONE,
                                   {{"account", SECRET_SCHEMA_ATTRIBUTE_STRING}, {nullptr, {}}},
                                   0,
                                   nullptr,
                                   nullptr,
                                   nullptr,
                                   nullptr,
                                   nullptr,
                                   nullptr,
                                   nullptr};
    return &made;
}

// Returns the address of the first network card by name, for example "52:54:00:12:34:56".
std::optional<std::string> macAddress() {
    // If the folder can't be opened, this error code takes the place of an exception, the loop
    // doesn't run, and the result is empty.
    std::error_code none;
    std::map<std::string, std::string> addresses;
    for (const auto& card : std::filesystem::directory_iterator("/sys/class/net", none)) {
        std::string address;
        std::ifstream(card.path() / "address") >> address;
        // The loopback device has an address of zeros and is skipped. The map sorts by name, so
        // with "wlan0" and "eth0" the address of "eth0" is returned.
        if (!address.empty() && address != "00:00:00:00:00:00") addresses[card.path().filename()] = address;
    }
    return addresses.empty() ? std::nullopt : std::optional(addresses.begin()->second);
}

// Replaces all characters except letters, digits and common signs by their codes. A space becomes %20.
std::string escapeUrl(const std::string& address) {
    // The percent sign is kept, so that an address that is already escaped isn't escaped twice:
    // "%20" doesn't become "%2520".
    constexpr std::string_view kSigns = "-._~:/?#[]@!&*+,;=%";
    std::string safe;
    for (const char c : address) {
        // Holds either the character itself or a percent sign and two hexadecimal digits, each
        // with the final zero.
        char code[4] = {c, 0};
        if (!std::isalnum(static_cast<unsigned char>(c)) && kSigns.find(c) == std::string_view::npos)
            std::snprintf(code, sizeof code, "%%%02X", static_cast<unsigned char>(c));
        safe += code;
    }
    return safe;
}

}  // namespace

// An empty result doesn't mean that nothing happened: "openUrl" and "setTextToClipboard" do their
// work and then reach the last line, as unknown names do.
std::optional<std::string> Device::call(const std::string& name, const std::string& argument) {
    if (name == "isLogined") return "true";
    if (name == "getMacAddress") return macAddress();
    if (name == "openUrl") openUrl(argument);
    if (name == "setTextToClipboard") setClipboard(argument);
    return std::nullopt;
}

void Device::setClipboard(const std::string& text) {
    if (SDL_WasInit(SDL_INIT_VIDEO))
        SDL_SetClipboardText(text.c_str());
    else
        g_clipboard = text;
}

std::string Device::getClipboard() {
    if (!SDL_WasInit(SDL_INIT_VIDEO)) return g_clipboard;
    // SDL hands over memory that must be released with SDL_free(), so the text is copied first.
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

bool Device::hasScreenKeyboard() { return SDL_HasScreenKeyboardSupport(); }

bool Device::openUrl(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        logLine("not opened, because it isn't a web address: " + address);
        return false;
    }
    char program[] = "xdg-open";
    std::string argument = escapeUrl(address);
    // The address is one element of the argument list, which ends with a null pointer. No shell
    // splits or interprets it.
    char* arguments[] = {program, argument.data(), nullptr};
    pid_t process = 0;
    if (posix_spawnp(&process, program, nullptr, nullptr, arguments, environ) != 0) return false;
    // A child process that has ended remains as a zombie until someone waits for it. A detached
    // thread does this, so that the game doesn't stop meanwhile. The result true therefore only
    // means that xdg-open was started.
    std::thread([process] { waitpid(process, nullptr, 0); }).detach();
    return true;
}

void Device::savePassword(const std::string& account, const std::string& password) {
    // Comes first, so that loadPassword() finds the password in this session even if the service
    // is locked, missing or too slow.
    g_passwords[account] = password;
    askSecretService([=](GCancellable* patience) {
        return secret_password_store_sync(schema(), SECRET_COLLECTION_DEFAULT, "Warlords", password.c_str(), patience,
                                          nullptr, "account", account.c_str(), nullptr);
    });
}

std::string Device::loadPassword(const std::string& account) {
    if (const auto known = g_passwords.find(account); known != g_passwords.end()) return known->second;
    // What the service returns isn't added to g_passwords, so the next call for this account asks
    // again.
    return askSecretService([=](GCancellable* patience) {
        char* secret = secret_password_lookup_sync(schema(), patience, nullptr, "account", account.c_str(), nullptr);
        std::string password = secret ? secret : "";
        secret_password_free(secret);
        return password;
    });
}

void Device::setCrashReporter(CrashReporter reporter) { g_reporter = std::move(reporter); }
void Device::reportCrash(const std::string& title, const std::string& content) {
    // Without a reporter, the same content is printed only once, even under another title. A
    // reporter receives every repetition.
    static std::set<std::string> printed;
    if (g_reporter)
        g_reporter(title, content);
    else if (printed.insert(content).second)
        std::fprintf(stderr, "id = %s \n content = %s\n", title.c_str(), content.c_str());
}
