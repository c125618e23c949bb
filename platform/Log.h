#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

// One line on the console.
void logLine(std::string_view text);

// The functions that are running, one a line, the innermost first.
std::string callStack();

// An error that no caller can handle. The game installs what happens then (a trace, a crash report);
// without a handler the text goes to the console.
void reportError(std::string_view text);
void setErrorHandler(std::function<void(std::string_view)> handler);

// Runs one handler, timer, update or message. What it throws ends it alone and is reported.
template <class F>
bool guarded(F&& f) {
    try {
        f();
        return true;
    } catch (const std::exception& e) {
        reportError(e.what());
    } catch (...) {
        reportError("unknown exception");
    }
    return false;
}
