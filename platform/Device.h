#pragma once

#include <functional>
#include <optional>
#include <string>

// Functions of the operating system: clipboard, browser, saved passwords, and calls that phones support. Also reports
// errors.
namespace Device {

// Calls a function of the phone by its name: "getVersion", "getChannelId", "openUrl" ... On desktops, most of these
// calls return nothing. "isLogined" returns "true", and "getMacAddress" the address of the first network card.
std::optional<std::string> call(const std::string& name, const std::string& argument = {});

void setClipboard(const std::string& text);
std::string getClipboard();
// True if a keyboard appears on the screen when a text input gets the focus.
bool hasScreenKeyboard();
// Opens the address in the browser. Only http and https are allowed, and the address is never part of a shell command.
bool openUrl(const std::string& address);

// Stores a password in the desktop's secret service, or only in memory if there is none. Passwords are never written to
// a file of the game.
void savePassword(const std::string& account, const std::string& password);
std::string loadPassword(const std::string& account);

using CrashReporter = std::function<void(const std::string& title, const std::string& content)>;
void setCrashReporter(CrashReporter reporter);
void reportCrash(const std::string& title, const std::string& content);

}  // namespace Device
