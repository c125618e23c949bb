#pragma once

#include <functional>
#include <optional>
#include <string>

// What the machine offers beside screen and network. Phones answer more than a desktop does.
namespace Device {

// Calls by name: "getVersion", "getChannelId", "openUrl" ... On a desktop most of them answer nothing; "isLogined" is
// "true", "getMacAddress" that of the first network card.
std::optional<std::string> call(const std::string& name, const std::string& argument = {});

void setClipboard(const std::string& text);
std::string getClipboard();
// http and https only; never through a shell.
bool openUrl(const std::string& address);

// Passwords, in the desktop's secret service where one runs, else in memory; never in a file of the game.
void savePassword(const std::string& account, const std::string& password);
std::string loadPassword(const std::string& account);

using CrashReporter = std::function<void(const std::string& title, const std::string& content)>;
void setCrashReporter(CrashReporter reporter);
void reportCrash(const std::string& title, const std::string& content);

}  // namespace Device
