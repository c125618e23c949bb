#pragma once

#include <functional>
#include <string>

class Scene;

// The reason why something failed: an error code, as in the server's replies, or the key of a text.
struct ErrorCode {
    int code = 0;
    std::string key;
    bool isKey = false;
    ErrorCode(int value = 0) : code(value) {}                           // NOLINT: callers pass plain codes and keys
    ErrorCode(std::string text) : key(std::move(text)), isKey(true) {}  // NOLINT
    ErrorCode(const char* text) : ErrorCode(std::string(text)) {}       // NOLINT
    bool isError() const { return code != 0 || !key.empty(); }
    std::string toString() const { return isKey ? key : std::to_string(code); }
};

struct ErrorOptions {
    bool notips = false;  // don't show the text of the error; a function of ErrorFlows can still show it
    // Replaces the function that ErrorFlows has for the code. It is called if `check` returns true or `nocheck` is set.
    std::function<void()> callback;
    std::function<bool()> check;
    bool nocheck = false;
};

// Functions for errors that do more than show their text: for example, a lack of diamonds (元宝) leads to the recharge.
// The features register these functions at their start.
namespace ErrorFlows {
using Flow = std::function<void(Scene& scene, const ErrorOptions& options)>;
void add(int code, Flow flow);
const Flow* find(int code);
void clear();
}  // namespace ErrorFlows
