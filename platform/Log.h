#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

// Writes a line to the standard output. ./play redirects it to the client's log, except with --show and when it runs a
// test script.
void logLine(std::string_view text);
// Writes each text only the first time, for faults that can occur again in each frame.
void logOnce(const std::string& text);

// Returns the names of the functions that are running, one per line below a heading, beginning with the innermost.
std::string callStack();

// Reports an error that no caller can handle. The handler decides what happens, for example a crash report. Without a
// handler, the text is written like that of logLine().
void reportError(std::string_view text);
void setErrorHandler(std::function<void(std::string_view)> handler);

// Calls a handler and catches its exceptions, so that the program continues. Reports the exception and returns false.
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
