#pragma once

#include <initializer_list>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

// A layout file that is read once and built from as often as its tree is wanted.
struct LayoutFile {
    std::string name, text;
    pugi::xml_document document;
    bool isChecked = false;  // its mistakes were reported when it was first built
};

// One element of a layout, for the code that makes a node of it. It reports what it can't read, and in the end every
// attribute that nobody asked for.
class LayoutElement {
public:
    // `copy`: which one it is, from 1, where an element stands for several: it then takes its part of "a|b|c".
    LayoutElement(const LayoutFile& file, pugi::xml_node xml, int copy = 0) : m_file(file), m_xml(xml), m_copy(copy) {}

    const LayoutFile& file() const { return m_file; }
    pugi::xml_node xml() const { return m_xml; }
    std::string_view tag() const { return m_xml.name(); }
    int copy() const { return m_copy; }

    std::string text(const char* name, const char* otherwise = "");
    std::optional<float> number(const char* name) { return limited(name, 5000); }
    float number(const char* name, float otherwise) { return number(name).value_or(otherwise); }
    // One that goes from -most to most: what lies beyond is reported and cut.
    std::optional<float> limited(const char* name, float max);
    int integer(const char* name, int otherwise);
    bool flag(const char* name, bool otherwise = false);
    // A colour's id, or its hexadecimal digits.
    std::string color(const char* name, const char* otherwise);
    // One of some words, by its place in the list.
    template <class E>
    E choice(const char* name, std::initializer_list<const char*> words, E otherwise = E{}) {
        return static_cast<E>(place(name, words, static_cast<int>(otherwise)));
    }
    // Whether code fills it in, and the layout isn't looked at by itself: what it would show meanwhile is left out.
    bool isFilledByCode() const;
    std::string sample(const char* name);
    int integerSample(const char* name);
    // What is written on it: the fixed words of `key`, or the sample `text`.
    std::string words();
    // A further fixed word: a key of data/texts, or a sample.
    std::string phrase(const char* name);

    void reportProblem(const std::string& text) const;
    void checkAttributes() const;

private:
    int place(const char* name, std::initializer_list<const char*> words, int otherwise);

    const LayoutFile& m_file;
    pugi::xml_node m_xml;
    int m_copy;
    std::vector<const char*> m_known;
};
