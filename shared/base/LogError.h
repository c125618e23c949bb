#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Util/ToText.h"

// Logs an error with the call stack, and passes it to Device::reportCrash() with player, server and versions. Call it
// through logError(), which accepts several texts and numbers.
void logErrorParts(const std::vector<std::string>& parts);
// Sets the function that describes player, server and versions for the crash reporter. The function returns "" before
// the player's data has arrived.
void setReportTitle(std::function<std::string()> getTitle);

template <class... A>
void logError(const A&... values) {
    logErrorParts({toText(values)...});
}
