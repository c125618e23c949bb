#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/Fonts.h"
#include "platform/Node.h"
#include "platform/Palette.h"

class Texture;

// Shows text. Lines break at "\n" and, if the style has a width, where the rules for Chinese and European texts allow
// it. The content size is the size of the text; this also works without a window. In Font::SB, large amounts get
// commas: 12,480.
class Label : public Node {
public:
    enum class Align {
        Left,
        Center,
        Right
    };
    struct Style {
        Font font = Font::S;
        float size = 18;
        std::string color = "A0";  // see colorOf()
        float width = 0;           // lines break at this width; 0: never
        float maxWidth = 0;        // a wider text, such as a long name, gets smaller letters; 0: never
        float cut = 0;             // a text that is wider or has several lines is cut and ends with "…"; 0: never
        float lineHeight = 0;      // 0: 1.55 times the size
        float indent = 0;          // free space before the text, for example for a mark
        Align align = Align::Left;
        bool even = false;  // makes the lines about equally long, as in centred texts
        float outline = 0;  // width of a dark line around the letters, for text on pictures
        float shadow = 0;   // distance of the shadow below the letters; 0: no shadow
        Color shadowColor = Palette::ink;
        bool exact = false;  // shows digits without commas, for example in names and account numbers
    };

    explicit Label(std::string text = {}) : Label(std::move(text), Style()) {}
    Label(std::string text, Style style);
    ~Label() override;

    // Shows a text without reading colour tags. Use this for names, chat and other texts that players have written.
    void setString(std::string text);
    // Shows a text with colour tags. In "<A2>12<A0> 个", the number has the colour A2 and the rest has A0.
    void setRichText(std::string text);
    // Returns a text that setRichText() shows unchanged, even if it contains colour tags. Use this to insert names into
    // rich texts.
    static std::string escape(std::string_view text);
    const std::string& getString() const { return m_text; }
    // Returns the text without colour tags, also what is cut off. A line break becomes a space.
    std::string getShownText() const;

    const Style& getStyle() const { return m_style; }
    void setStyle(Style style);
    void setColorId(std::string_view id);
    void setColor(Color color) override;
    void setTextWidth(float width);  // lines break at this width; 0: never
    int getLineCount() const { return static_cast<int>(m_lines.size()); }
    // Returns the place of the cursor in front of the character at this position in bytes: the upper end of its line,
    // measured from the upper left corner of the text.
    Vec getCursorPlace(size_t position) const;

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    struct Line {
        std::shared_ptr<PangoLayoutLine> glyphs;
        float width;
        Vec place;  // upper left corner, measured from the upper left corner of the text
        std::shared_ptr<Texture> texture;
    };
    void layOut();
    void layOut(float letters);
    float lineHeight() const { return m_style.lineHeight > 0 ? m_style.lineHeight : m_style.size * 1.55f; }

    std::string m_text;
    Style m_style;
    float m_letters = 0;  // font size in use; smaller than in the style if the text is wider than maxWidth
    bool m_isRich = false;
    std::vector<Line> m_lines;
};

// Returns the colour for a name in Palette.h ("gold"), an id that texts and tables use ("Q5") or hexadecimal digits
// ("8898BE").
Color colorOf(std::string_view nameOrHex);
