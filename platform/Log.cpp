/*
 * Writes text to the standard output and flushes each line, collects the names on the call stack,
 * and passes errors to a replaceable handler.
 */
#include "platform/Log.h"

#include <dlfcn.h>
#include <execinfo.h>

#include <array>
#include <cstdio>
#include <set>

#include "platform/TypeName.h"

namespace {
// A local static is created at the first call, so the handler can be used during the
// initialization of other globals.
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

void logOnce(const std::string& text) {
    static std::set<std::string> written;
    if (written.insert(text).second) logLine(text);
}

std::string callStack() {
    std::array<void*, 64> frames;
    const int count = backtrace(frames.data(), frames.size());
    std::string text = "stack traceback:";
    // Starts at 1 to skip callStack() itself. Frames for which dladdr() finds no symbol are left
    // out.
    for (int i = 1; i < count; ++i) {
        Dl_info info{};
        if (!dladdr(frames[size_t(i)], &info) || !info.dli_sname) continue;
        text += "\n\t" + demangled(info.dli_sname);
    }
    return text;
}

void reportError(std::string_view text) {
    if (errorHandler())
        errorHandler()(text);
    else
        logLine(text);
}

void setErrorHandler(std::function<void(std::string_view)> handler) { errorHandler() = std::move(handler); }
