#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Util/ToText.h"

// Reports an error with the call stack: on the console, to the running scene, and with player, server and versions to
// the crash reporter. Any number of values of any kind.
void logErrorParts(const std::vector<std::string>& parts);
// Who was playing, where and what: the login knows it. Empty while nobody plays.
void setReportTitle(std::function<std::string()> getTitle);

template <class... A>
void logError(const A&... values) {
    logErrorParts({toText(values)...});
}
