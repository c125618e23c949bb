#pragma once

#include <string>
#include <string_view>

// True when the text holds a character that a name, or with the flag a description, may not have.
bool checkInvalidAscill(std::string_view text, bool isDescription = false);

enum class TextFault {
    kNone,
    kEmpty,
    kShort,
    kLong,
    kInvalid
};
// What is wrong with the name of a lord, a legion or a line-up, or with what is said about one. The server asks the
// same.
TextFault findNameFault(std::string_view name);
TextFault findDescriptionFault(std::string_view text);

// The text without its special characters; with the flag only its Chinese ones.
std::string filterSpecChars(std::string_view text, bool onlyChinese = false);
