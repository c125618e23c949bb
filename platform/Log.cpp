#include "platform/Log.h"

#include <cstdio>

namespace {
std::function<void(std::string_view)>& errorHandler() {
    static std::function<void(std::string_view)> handler;
    return handler;
}
}  // namespace

void logLine(std::string_view text) {
    std::fwrite(text.data(), 1, text.size(), stdout);
    std::fputc('\n', stdout);
    std::fflush(stdout);
}

void reportError(std::string_view text) {
    if (errorHandler())
        errorHandler()(text);
    else
        logLine(text);
}

void setErrorHandler(std::function<void(std::string_view)> handler) { errorHandler() = std::move(handler); }
