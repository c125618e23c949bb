#pragma once

#include <initializer_list>
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

// The text of a layout file. It is kept for the next time that the layout is loaded.
struct LayoutFile {
    std::string name, text;
    pugi::xml_document document;
    bool isChecked = false;  // after the first loading; later ones don't report mistakes again
};

// Reads the attributes of an element of a layout. Reports invalid values and, in checkAttributes(), attributes that
// have not been read.
class LayoutElement {
public:
    // `copy` is the number of the copy, from 1, if the element or one around it has the attribute `times`. The
    // functions then return the part for this copy from "a|b|c".
    LayoutElement(const LayoutFile& file, pugi::xml_node xml, int copy = 0) : m_file(file), m_xml(xml), m_copy(copy) {}

    const LayoutFile& file() const { return m_file; }
    pugi::xml_node xml() const { return m_xml; }
    std::string_view tag() const { return m_xml.name(); }
    int copy() const { return m_copy; }

    std::string text(const char* name, const char* otherwise = "");
    std::optional<float> number(const char* name) { return limited(name, 5000); }
    float number(const char* name, float otherwise) { return number(name).value_or(otherwise); }
    // Reads a number from -max to max. A number outside this range is reported and limited.
    std::optional<float> limited(const char* name, float max);
    int integer(const char* name, int otherwise);
    bool flag(const char* name, bool otherwise = false);
    // Reads the id of a colour or six hexadecimal digits.
    std::string color(const char* name, const char* otherwise);
    // Reads one of the given words and returns its position in the list as an enum value.
    template <class E>
    E choice(const char* name, std::initializer_list<const char*> words, E otherwise = E{}) {
        return static_cast<E>(place(name, words, static_cast<int>(otherwise)));
    }
    // True if code will fill the element, because it has a name. Its samples are then left out. Returns false while
    // Layout::Samples are shown.
    bool isFilledByCode() const;
    std::string sample(const char* name);
    int integerSample(const char* name);
    // Returns the text for `key`. Without a key, returns the sample in `text`, or "" if code will fill the element.
    std::string words();
    // Returns the text of the attribute `name`, which contains a key of data/texts or the text itself.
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
