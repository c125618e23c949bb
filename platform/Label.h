#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/Fonts.h"
#include "platform/Node.h"

class Texture;

// Text of one size, with line breaks at "\n" and, given a width, where Chinese and European rules allow them. Its
// content size is that of the text; it measures itself without a window. The numbers' font groups large amounts:
// 12,480.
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
        std::string color = "A0";  // a colour id, or 0xRRGGBB as text ("2B211A")
        float width = 0;           // wraps at this width; 0: never
        float maxWidth = 0;        // wider texts get smaller letters, as for long names; 0: never
        float cut = 0;             // one line that ends here, in "…" if there is more; 0: never
        float lineHeight = 0;      // 0: 1.55 times the size
        float indent = 0;          // room for a mark before the text
        Align align = Align::Left;
        bool even = false;  // lines are about as long as one another; those of centred texts always are
        float outline = 0;  // an ink line around the letters, for text on pictures
        float shadow = 0;   // how far down
        uint32_t shadowColor = 0x0E0B0A;
        bool exact = false;  // digits are no amount, but somebody's name or the number of an account
    };

    explicit Label(std::string text = {}) : Label(std::move(text), Style()) {}
    Label(std::string text, Style style);
    ~Label() override;

    // Shows the text as it is: names, chat, everything that players wrote.
    void setString(std::string text);
    // Reads colour tags: "<A2>12<A0> 个" colours what follows, up to the next tag.
    void setRichText(std::string text);
    // Makes a text safe for a place inside a rich one.
    static std::string escape(std::string_view text);
    const std::string& getString() const { return m_text; }
    // What is read on the screen: without tags and line breaks.
    std::string getShownText() const;

    const Style& getStyle() const { return m_style; }
    void setStyle(Style style);
    void setColorId(std::string_view id);
    void setColor(Color color) override;
    void setTextWidth(float width);  // wraps there
    int getLineCount() const { return m_lineCount; }

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    // A piece of one line in one colour.
    struct Run {
        std::string text;
        Color color;
        bool ownColor;  // by a tag; others follow the label's
        Vec place;      // lower left, from the top left of the text
        std::shared_ptr<Texture> texture;
    };
    void layOut();
    void layOut(float letters);
    float lineHeight() const { return m_style.lineHeight > 0 ? m_style.lineHeight : m_style.size * 1.55f; }

    std::string m_text;
    Style m_style;
    float m_letters = 0;  // their size, unless there are too many of them that of the style
    bool m_isRich = false;
    int m_lineCount = 0;
    std::vector<Run> m_runs;
};

// The colour that a style or a layout names: an id of the theme, or hexadecimal digits.
Color colorOf(std::string_view idOrHex);
