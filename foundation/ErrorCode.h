#pragma once

#include <functional>
#include <string>

class Scene;

// Why something failed: a server's code, or the key of a text for what the client found out itself.
struct ErrorCode {
    int code = 0;
    std::string key;
    bool isKey = false;
    ErrorCode(int value = 0) : code(value) {}                           // NOLINT: codes and keys are given as they are
    ErrorCode(std::string text) : key(std::move(text)), isKey(true) {}  // NOLINT
    ErrorCode(const char* text) : ErrorCode(std::string(text)) {}       // NOLINT
    bool isError() const { return code != 0 || !key.empty(); }
    std::string toString() const { return isKey ? key : std::to_string(code); }
};

struct ErrorOptions {
    bool notips = false;             // no tip with the code's text
    std::function<void()> callback;  // runs in place of the code's own flow, if `check` says so or `nocheck` is set
    std::function<bool()> check;
    bool nocheck = false;
};

// Codes that lead somewhere instead of only showing their text: the feature that owns the flow adds it at its start.
namespace ErrorFlows {
using Flow = std::function<void(Scene& scene, const ErrorOptions& options)>;
void add(int code, Flow flow);
const Flow* find(int code);
void clear();
}  // namespace ErrorFlows
