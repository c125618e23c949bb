#include "platform/Device.h"

#include <map>

#include "platform/Log.h"

namespace {
std::map<std::string, std::string> g_passwords;
Device::CrashReporter g_reporter;
std::string g_clipboard;
}  // namespace

std::optional<std::string> Device::call(const std::string&, const std::string&) { return std::nullopt; }
void Device::setClipboard(const std::string& text) { g_clipboard = text; }
std::string Device::getClipboard() { return g_clipboard; }
bool Device::openUrl(const std::string&) { return false; }
void Device::savePassword(const std::string& account, const std::string& password) { g_passwords[account] = password; }
std::string Device::loadPassword(const std::string& account) { return g_passwords[account]; }
void Device::setCrashReporter(CrashReporter reporter) { g_reporter = std::move(reporter); }
void Device::reportCrash(const std::string& title, const std::string& content) {
    if (g_reporter)
        g_reporter(title, content);
    else
        logLine("id = " + title + " \n content = " + content);
}
