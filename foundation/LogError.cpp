#include "LogError.h"

#include "Scene.h"
#include "platform/Device.h"
#include "platform/Log.h"

static std::function<std::string()> g_getTitle;

void setReportTitle(std::function<std::string()> getTitle) { g_getTitle = std::move(getTitle); }

void logErrorParts(const std::vector<std::string>& parts) {
    std::string trace = callStack();
    if (!parts.empty()) trace += "\n";
    for (const std::string& part : parts) trace += "\t" + part;
    const std::string line(40, '-');
    logOnce(line + "\n" + trace + "\n" + line);
    std::string title = g_getTitle ? g_getTitle() : "";
    if (title.empty()) title = "gameplayer is not init";
    if (g_scene) g_scene->pauseGame();
    Device::reportCrash(title, trace);
}
