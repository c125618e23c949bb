/*
 * Turns the attributes of an XML element into values and reports mistakes with the file and line.
 * The typed readers go through text(), which picks the part for the current copy and records the
 * attribute's name in m_known. checkAttributes() therefore has to run after all reads, because it
 * reports the attributes whose names aren't recorded by then. Once the file is marked as checked,
 * reportProblem() returns at once, while the values are still read in the same way.
 */
#include "platform/LayoutElement.h"

#include <algorithm>
#include <cctype>
#include <cmath>
#include <cstdlib>

#include "platform/Layout.h"
#include "platform/Log.h"
#include "platform/Theme.h"

namespace {

// The static is created at the first call, so it exists whenever setTexts() runs. It stays empty
// until then; words() and phrase() test it first, because calling an empty std::function throws an
// exception.
std::function<const std::string*(const std::string&)>& texts() {
    static std::function<const std::string*(const std::string&)> find;
    return find;
}

// Returns one part of "道具|装备|碎片". If there are fewer parts, returns the last one.
std::string partOf(std::string_view text, int number) {
    // For part 3 of "a|b|c", the loop drops "a|" and then "b|". For part 5 it stops at "c",
    // because no bar is left.
    for (size_t bar = text.find('|'); number > 1 && bar != std::string_view::npos; bar = text.find('|')) {
        text.remove_prefix(bar + 1);
        --number;
    }
    return std::string(text.substr(0, text.find('|')));
}

}  // namespace

void Layout::setTexts(std::function<const std::string*(const std::string&)> find) { texts() = std::move(find); }

std::string LayoutElement::text(const char* name, const char* otherwise) {
    // m_known keeps the pointer and not a copy, so `name` must outlive the element, as a string
    // literal does. The search compares the characters, so a name that is read twice is stored
    // once.
    if (std::ranges::find(m_known, std::string_view(name)) == m_known.end()) m_known.push_back(name);
    const std::string value = m_xml.attribute(name).as_string(otherwise);
    return m_copy > 0 ? partOf(value, m_copy) : value;
}

std::optional<float> LayoutElement::limited(const char* name, float max) {
    const std::string value = text(name);
    if (value.empty()) return std::nullopt;
    char* end = nullptr;
    const float parsed = std::strtof(value.c_str(), &end);
    // strtof() stops at the first character that doesn't belong to a number, so "12px" fails here
    // and is reported as no number. -9000 with a maximum of 5000 is limited to -5000 below. NaN
    // fails both tests and ends at the last report.
    if (!*end && std::abs(parsed) <= max) return parsed;
    if (!*end && !std::isnan(parsed)) {
        reportProblem(std::string(name) + "=\"" + value + "\" should be no more than " +
                      std::to_string(std::lround(max)));
        return std::copysign(max, parsed);
    }
    reportProblem(std::string(name) + "=\"" + value + "\" should be a number");
    return std::nullopt;
}

int LayoutElement::integer(const char* name, int otherwise) {
    constexpr float kMax = 1e9f;  // for ids; a float rounds numbers above 16 million
    const auto value = limited(name, kMax);
    // The cast drops the fraction, so 2.9 gives 2. The limit of 1e9 keeps the value inside a
    // 32-bit int.
    return value ? static_cast<int>(*value) : otherwise;
}

bool LayoutElement::flag(const char* name, bool otherwise) {
    const std::string value = text(name);
    if (!value.empty() && value != "0" && value != "1")
        reportProblem(std::string(name) + "=\"" + value + "\" should be 1 or 0");
    return value.empty() ? otherwise : value == "1";
}

std::string LayoutElement::color(const char* name, const char* otherwise) {
    const std::string value = text(name, otherwise);
    const bool isHex = value.size() == 6 && value.find_first_not_of("0123456789ABCDEFabcdef") == std::string::npos;
    if (!isHex && !Theme::isColorId(value))
        reportProblem(std::string(name) + "=\"" + value +
                      "\" should be a name in Palette.h, a colour's id or six hexadecimal digits");
    return value;
}

int LayoutElement::place(const char* name, std::initializer_list<const char*> words, int otherwise) {
    const std::string value = text(name);
    if (value.empty()) return otherwise;
    const auto found = std::ranges::find(words, value);
    // choice() casts this position to the enum, so the words must stand in the order of the enum's
    // values, counted from 0.
    if (found != words.end()) return static_cast<int>(found - words.begin());
    std::string all;
    for (const char* word : words) all += (all.empty() ? "" : ", ") + std::string(word);
    reportProblem(std::string(name) + "=\"" + value + "\" should be one of " + all);
    return otherwise;
}

// A TitleBar doesn't need a name to be filled by code, because code finds its Label `title`.
bool LayoutElement::isFilledByCode() const {
    return !Layout::Samples::areShown() && (m_xml.attribute("name") || tag() == "TitleBar");
}

std::string LayoutElement::sample(const char* name) {
    // Read even if the sample is then left out. Otherwise checkAttributes() would report the
    // attribute as unknown.
    const std::string value = text(name);
    return isFilledByCode() ? "" : value;
}

int LayoutElement::integerSample(const char* name) {
    const int value = integer(name, 0);
    return isFilledByCode() ? 0 : value;
}

std::string LayoutElement::words() {
    const std::string key = text("key"), sample = text("text");
    // Reads the attribute again, because text() has already cut it down to one part. "a|b|c" has
    // two bars, so copy 4 is reported. A text without a bar serves all copies.
    const std::string_view all = m_xml.attribute(key.empty() ? "text" : "key").value();
    if (const auto bars = std::ranges::count(all, '|'); m_copy > 0 && bars > 0 && bars + 1 < m_copy)
        reportProblem("has no words for copy " + std::to_string(m_copy) + " in \"" + std::string(all) + "\"");
    if (key.empty()) return isFilledByCode() ? "" : sample;
    if (!sample.empty()) reportProblem("has a key and a text: a key is a fixed word, a text a sample");
    // As long as no lookup is set, the key itself counts as the text and isn't reported.
    const std::string* fixed = texts() ? texts()(key) : &key;
    if (!fixed) reportProblem("no text for key=\"" + key + "\" in data/texts");
    return fixed ? *fixed : key;
}

std::string LayoutElement::phrase(const char* name) {
    const std::string value = text(name);
    const std::string* fixed = texts() ? texts()(value) : nullptr;
    // The value may be plain text, so a failed lookup is reported only if it looks like a key:
    // "mail_empty" does, "No mail" doesn't. The unsigned char matters, because std::isalnum() must
    // not get the negative values that bytes of UTF-8 can have.
    const bool isKey = value.find('_') != std::string::npos &&
                       std::ranges::all_of(value, [](unsigned char c) { return c == '_' || std::isalnum(c); });
    if (!fixed && isKey) reportProblem("no text for " + std::string(name) + "=\"" + value + "\" in data/texts");
    return fixed ? *fixed : value;
}

void LayoutElement::reportProblem(const std::string& text) const {
    if (m_file.isChecked) return;
    const auto begin = m_file.text.begin();
    const auto line = 1 + std::count(begin, begin + std::max<ptrdiff_t>(0, m_xml.offset_debug()), '\n');
    reportError("layout " + m_file.name + ".xml:" + std::to_string(line) + ": <" + std::string(tag()) + "> " + text);
}

void LayoutElement::checkAttributes() const {
    if (m_file.isChecked) return;
    for (const auto& attribute : m_xml.attributes()) {
        if (std::ranges::find(m_known, std::string_view(attribute.name())) != m_known.end()) continue;
        std::string known;
        for (const char* name : m_known) known += (known.empty() ? "" : " ") + std::string(name);
        reportProblem("has no attribute " + std::string(attribute.name()) + " here, only: " + known);
    }
}
