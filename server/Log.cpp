#include "platform/Log.h"
#include "LogError.h"

// Prints the error of a logError() call. The client has its own version of this function.
void logErrorParts(const std::vector<std::string>& parts) {
    std::string text;
    for (const std::string& part : parts) text += part + " ";
    logOnce(text);
}
