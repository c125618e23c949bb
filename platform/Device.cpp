#include "platform/Device.h"

#include <SDL.h>
#include <libsecret/secret.h>
#include <spawn.h>

#include <cstdlib>
#include <map>

#include "platform/Log.h"

namespace {

Device::CrashReporter g_reporter;
std::string g_clipboard;                         // where there is no window
std::map<std::string, std::string> g_passwords;  // where no secret service runs

// Asking for a service that does not run would wait for it.
bool hasSecretService() { return std::getenv("DBUS_SESSION_BUS_ADDRESS") != nullptr; }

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

}  // namespace

std::optional<std::string> Device::call(const std::string& name, const std::string& argument) {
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
    char* text = SDL_GetClipboardText();
    std::string copy = text ? text : "";
    SDL_free(text);
    return copy;
}

bool Device::openUrl(const std::string& address) {
    if (!address.starts_with("https://") && !address.starts_with("http://")) {
        logLine("not opened, for it is no web address: " + address);
        return false;
    }
    char program[] = "xdg-open";
    std::string argument = address;
    char* arguments[] = {program, argument.data(), nullptr};
    pid_t process = 0;
    return posix_spawnp(&process, program, nullptr, nullptr, arguments, environ) == 0;
}

void Device::savePassword(const std::string& account, const std::string& password) {
    const bool isSaved = hasSecretService() &&
                         secret_password_store_sync(schema(), SECRET_COLLECTION_DEFAULT, "Warlords", password.c_str(),
                                                    nullptr, nullptr, "account", account.c_str(), nullptr);
    if (!isSaved) g_passwords[account] = password;
}

std::string Device::loadPassword(const std::string& account) {
    if (const auto known = g_passwords.find(account); known != g_passwords.end()) return known->second;
    if (!hasSecretService()) return {};
    char* secret = secret_password_lookup_sync(schema(), nullptr, nullptr, "account", account.c_str(), nullptr);
    std::string password = secret ? secret : "";
    secret_password_free(secret);
    return password;
}

void Device::setCrashReporter(CrashReporter reporter) { g_reporter = std::move(reporter); }
void Device::reportCrash(const std::string& title, const std::string& content) {
    if (g_reporter)
        g_reporter(title, content);
    else
        logLine("id = " + title + " \n content = " + content);
}
