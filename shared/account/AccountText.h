#pragma once

#include <string>

// findNameFault() and findPasswordFault() check the name and the password of a new account. They return the key of an
// error text, or "" if the input is valid. The development server uses the same functions.
namespace AccountText {
inline bool isPlain(const std::string& text) {
    constexpr const char* kPlain = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz";
    return text.find_first_not_of(kPlain) == std::string::npos;
}
inline std::string findNameFault(const std::string& name) {
    if (name.empty()) return "userNameNil";
    if (name.size() < 2) return "userNameShort";
    if (!isPlain(name)) return "userInvalid";
    return name.size() > 15 ? "userNameLong" : "";
}
inline std::string findPasswordFault(const std::string& password) {
    if (password.empty()) return "passwordNil";
    if (password.size() < 6) return "passwordShort";
    if (!isPlain(password)) return "passwordInvalid";
    return password.size() > 20 ? "passwordLong" : "";
}
}  // namespace AccountText

// Error codes with which the login server refuses an account.
namespace LoginError {
inline constexpr int kNoUserAccount = 10006, kPasswordWrong = 10007, kTooManyTries = 10008;
}
