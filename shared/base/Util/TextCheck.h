#pragma once

#include <string>
#include <string_view>

bool isUtf8(std::string_view text);

// True if the text contains a character that isn't allowed in a name or, with `isDescription`, in a description.
bool checkInvalidAscill(std::string_view text, bool isDescription = false);

enum class TextFault {
    kNone,
    kEmpty,
    kShort,
    kLong,
    kInvalid
};
// These functions check a name, for example of a lord or a legion, and a description. The development server uses them,
// too.
TextFault findNameFault(std::string_view name);
TextFault findDescriptionFault(std::string_view text);
bool isCountryName(std::string_view name);  // true for one or two Chinese characters

// Removes everything but letters, digits and Chinese characters. With `onlyChinese`, only Chinese characters stay.
std::string filterSpecChars(std::string_view text, bool onlyChinese = false);
