#include "LogError.h"

#include "platform/Device.h"
#include "platform/Log.h"

void logErrorParts(const std::vector<std::string>& parts) {
    std::string text;
    for (const std::string& part : parts) text += "\t" + part;
    logLine(text);
    Device::reportCrash("gameplayer is not init", text);
}
