#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "platform/Node.h"

enum class Font {
    K,   // brush-like: titles, buttons, tabs, single characters
    S,   // everything else
    SB,  // numbers
};

// Text of one size, with line breaks at "\n" and, given a width, between characters where Chinese and
// European rules allow it. Its content size is that of the text; it measures itself without a window.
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
        float lineHeight = 0;      // 0: 1.55 times the size
        Align align = Align::Left;
        float outline = 0;  // an ink line around the letters, for text on pictures
        bool shadow = false;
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

    const Style& getStyle() const { return m_style; }
    void setStyle(Style style);
    void setColorId(std::string_view id);
    void setColor(Color color) override;
    void setTextWidth(float width);  // wraps there
    void setAlign(Align align);
    int getLineCount() const;

protected:
    void draw(Renderer& renderer, const DrawState& state) override;

private:
    struct Line;
    void layOut();

    std::string m_text;
    Style m_style;
    bool m_isRich = false;
    std::vector<Line> m_lines;
};
