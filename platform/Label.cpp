#include "platform/Label.h"

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <map>
#include <optional>

#include "platform/Canvas.h"
#include "platform/Renderer.h"
#include "platform/Theme.h"
#include "platform/Utf8.h"

namespace {

// In front of a "<", this character means that the "<" doesn't begin a tag.
constexpr char kPlainMark = '\x01';

struct Character {
    std::string_view text;
    Color color;
    bool ownColor;
    float width;
};

bool isOneOf(std::string_view character, std::string_view set) {
    return !character.empty() && set.find(character) != std::string_view::npos;
}
bool canBeginLine(std::string_view c) { return !isOneOf(c, "·・，。！？、；：）》」』】〉”’…％%,.!?;:)]}"); }
bool canEndLine(std::string_view c) { return !isOneOf(c, "（《「『【〈“‘([{"); }
// Letters and digits of a word stay together, but a line can break between Chinese characters. Accented letters have
// two bytes in UTF-8, and Chinese characters at least three.
bool isWordPart(std::string_view c) { return c.size() <= 2 && c != " "; }

bool canBreak(std::string_view before, std::string_view after) {
    if (isWordPart(before) && isWordPart(after)) return false;
    return after != " " && canBeginLine(after) && canEndLine(before);
}

struct Line {
    size_t begin, end;
    float width;
};

std::vector<Line> breakLines(const std::vector<Character>& characters, float room) {
    std::vector<Line> lines;
    size_t begin = 0, lastBreak = 0;
    float width = 0, widthAtBreak = 0;
    const auto finish = [&](size_t end, float lineWidth) {
        while (end > begin && characters[end - 1].text == " ") lineWidth -= characters[--end].width;
        lines.push_back({begin, end, lineWidth});
    };
    for (size_t i = 0; i < characters.size(); ++i) {
        const Character& c = characters[i];
        if (c.text == "\n") {
            finish(i, width);
            begin = lastBreak = i + 1;
            width = 0;
            continue;
        }
        if (i > begin && canBreak(characters[i - 1].text, c.text)) {
            lastBreak = i;
            widthAtBreak = width;
        }
        if (i > begin && width + c.width > room + 0.01f && c.text != " ") {
            // If a word is longer than a line, it is split.
            if (lastBreak == begin) {
                lastBreak = i;
                widthAtBreak = width;
            }
            finish(lastBreak, widthAtBreak);
            begin = lastBreak;
            width -= widthAtBreak;
        }
        width += c.width;
    }
    if (!characters.empty()) finish(characters.size(), width);
    return lines;
}

// Adds commas to numbers from 10,000 on: "12,480/20,000", "X 20,000", "80,750/20万". Labels with words remain
// unchanged, because they may contain a player's name.
void groupDigits(std::vector<Character>& characters, float commaWidth) {
    constexpr size_t kShortest = 5;
    const auto isDigit = [](const Character& c) { return c.text.size() == 1 && c.text[0] >= '0' && c.text[0] <= '9'; };
    const auto isWord = [](const Character& c) {
        return (c.text.size() > 1 && c.text != "万") ||
               (std::isalpha(static_cast<unsigned char>(c.text[0])) && c.text != "X");
    };
    if (characters.size() < kShortest || std::ranges::any_of(characters, isWord)) return;
    size_t digits = 0;  // digits of the same number to the right of position i
    for (size_t i = characters.size(); i-- > 0;) {
        if (!isDigit(characters[i])) {
            digits = 0;
            continue;
        }
        if (digits == 0) {
            size_t first = i;
            while (first > 0 && isDigit(characters[first - 1])) --first;
            const bool isFraction = first > 0 && characters[first - 1].text == ".";
            if (i - first + 1 < kShortest || isFraction) {
                i = first;
                continue;
            }
        }
        if (digits > 0 && digits % 3 == 0) {
            Character comma = characters[i];
            comma.text = ",";
            comma.width = commaWidth;
            characters.insert(characters.begin() + static_cast<ptrdiff_t>(i) + 1, comma);
        }
        ++digits;
    }
}

constexpr std::string_view kMore = "…";

void cutLine(std::vector<Character>& characters, float room, float more) {
    float width = 0;
    size_t fits = 0, i = 0;  // fits: number of characters that leave space for the dots
    for (; i < characters.size() && characters[i].text != "\n" && width + characters[i].width <= room; ++i) {
        width += characters[i].width;
        if (width + more <= room) fits = i + 1;
    }
    if (i == characters.size()) return;
    Character dots = characters[fits];
    dots.text = kMore;
    dots.width = more;
    characters.resize(fits, dots);
    characters.push_back(dots);
}

// Returns the colour id of a tag such as "<A2>" at this position.
std::optional<std::string_view> tagAt(std::string_view text, size_t i) {
    constexpr size_t kLongest = 12;
    const size_t end = text.find('>', i);
    if (text[i] != '<' || end == std::string_view::npos || end - i > kLongest) return std::nullopt;
    const std::string_view id = text.substr(i + 1, end - i - 1);
    return Theme::isColorId(id) ? std::optional(id) : std::nullopt;
}

// Returns the texture of a text. Each colour has its own texture, because colouring a texture while drawing takes
// longer without a graphics card.
std::shared_ptr<Texture> textureOf(const std::string& text, const Label::Style& style, float letters, Color color,
                                   float lineHeight) {
    static std::map<std::string, std::weak_ptr<Texture>> known;
    char look[96];
    std::snprintf(look, sizeof look, "%d|%g|%g|%g|%x|%g|%02x%02x%02x|", static_cast<int>(style.font), letters,
                  style.outline, style.shadow, style.shadowColor, lineHeight, color.r, color.g, color.b);
    std::weak_ptr<Texture>& place = known[look + text];
    if (auto texture = place.lock()) return texture;
    const float margin = 2 + style.outline;
    const Size size{Fonts::widthOf(style.font, letters, text), lineHeight};
    const Canvas::TextStyle drawn{.font = style.font,
                                  .outline = style.outline,
                                  .shadow = style.shadow,
                                  .shadowInk = {rgb(style.shadowColor), 0.8f}};
    auto texture = std::make_shared<Texture>(
        [=](float scale) {
            const auto whole = [scale](float length) { return std::max(1.f, std::round(length * scale)) / scale; };
            Canvas canvas({whole(size.width), whole(size.height)}, scale, margin);
            canvas.text(text, 0, size.height / 2, letters, color, drawn);
            return canvas.take();
        },
        size, margin);
    place = texture;
    if (known.size() > 4000) std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    return texture;
}

}  // namespace

Color colorOf(std::string_view idOrHex) {
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(idOrHex.data(), idOrHex.data() + idOrHex.size(), value, 16);
    const bool isHex = idOrHex.size() == 6 && error == std::errc() && end == idOrHex.data() + idOrHex.size();
    return isHex ? rgb(value) : Theme::color(idOrHex);
}

Label::Label(std::string text, Style style) : m_text(std::move(text)), m_style(std::move(style)) {
    setAnchorPoint({0.5f, 0.5f});
    Node::setColor(colorOf(m_style.color));
    layOut();
}
Label::~Label() = default;

void Label::setString(std::string text) {
    if (text == m_text && !m_isRich) return;
    m_text = std::move(text);
    m_isRich = false;
    layOut();
}

void Label::setRichText(std::string text) {
    if (text == m_text && m_isRich) return;
    m_text = std::move(text);
    m_isRich = true;
    layOut();
}

std::string Label::getShownText() const {
    std::string text;
    for (const Run& run : m_runs) text += run.text;
    return text;
}

std::string Label::escape(std::string_view text) {
    std::string safe;
    for (const char c : text) {
        if (c == kPlainMark) continue;
        if (c == '<') safe += kPlainMark;
        safe += c;
    }
    return safe;
}

void Label::setStyle(Style style) {
    m_style = std::move(style);
    Node::setColor(colorOf(m_style.color));
    layOut();
}

void Label::setColorId(std::string_view id) {
    m_style.color = id;
    setColor(colorOf(id));
}

void Label::setColor(Color color) {
    Node::setColor(color);
    for (Run& run : m_runs) {
        if (!run.ownColor && std::exchange(run.color, color) != color) run.texture = nullptr;
    }
}

void Label::setTextWidth(float width) {
    if (std::exchange(m_style.width, width) != width) layOut();
}

void Label::layOut() {
    layOut(m_style.size);
    const float width = getContentSize().width;
    if (m_style.maxWidth > 0 && width > m_style.maxWidth) layOut(m_style.size * m_style.maxWidth / width);
}

void Label::layOut(float letters) {
    m_letters = letters;
    // 1. Split the text into characters with their colours.
    std::vector<Character> characters;
    Color color = getColor();
    bool ownColor = false;
    const std::string_view text = m_text;
    for (size_t i = 0; i < text.size();) {
        if (m_isRich) {
            if (text[i] == kPlainMark) {
                ++i;
                if (i == text.size()) break;
            } else if (const auto tag = tagAt(text, i)) {
                color = Theme::color(*tag);
                ownColor = true;
                i += tag->size() + 2;
                continue;
            }
        }
        const size_t end = Utf8::next(text, i);
        const std::string_view c = text.substr(i, end - i);
        if (c != "\r")
            characters.push_back({c, color, ownColor, c == "\n" ? 0 : Fonts::widthOf(m_style.font, letters, c)});
        i = end;
    }

    if (m_style.font == Font::SB && !m_style.exact) groupDigits(characters, Fonts::widthOf(m_style.font, letters, ","));

    if (m_style.cut > 0) cutLine(characters, m_style.cut, Fonts::widthOf(m_style.font, letters, kMore));

    // 2. Break the lines. The lines of centred texts, and of others with the style `even`, get similar widths.
    const float room = m_style.width > 0 ? m_style.width - m_style.indent : INFINITY;
    std::vector<Line> lines = breakLines(characters, room);
    if ((m_style.even || m_style.align == Align::Center) && lines.size() > 1 && std::isfinite(room)) {
        float widest = room, narrowest = 0;
        while (widest - narrowest > 1) {
            const float middle = (widest + narrowest) / 2;
            std::vector<Line> tried = breakLines(characters, middle);
            if (tried.size() > lines.size()) {
                narrowest = middle;
            } else {
                widest = middle;
                lines = std::move(tried);
            }
        }
    }

    // 3. Join neighbouring characters of the same colour into runs.
    float widest = 0;
    for (const Line& line : lines) widest = std::max(widest, line.width);
    m_runs.clear();
    float top = 0;
    for (const Line& line : lines) {
        float x = m_style.indent + (m_style.align == Align::Left     ? 0
                                    : m_style.align == Align::Center ? (widest - line.width) / 2
                                                                     : widest - line.width);
        for (size_t i = line.begin; i < line.end; ++i) {
            const Character& c = characters[i];
            const bool joins = i > line.begin && m_runs.back().color == c.color && m_runs.back().ownColor == c.ownColor;
            if (!joins) m_runs.push_back({{}, c.color, c.ownColor, {x, top}, nullptr});
            m_runs.back().text += c.text;
            x += c.width;
        }
        top += lineHeight();
    }
    m_lineCount = static_cast<int>(lines.size());
    setContentSize({lines.empty() ? 0 : m_style.indent + widest, top});
}

void Label::draw(Renderer& renderer, const DrawState& state) {
    const float line = lineHeight();
    // The baseline is on a whole pixel in the texture. So it must also be on a whole pixel of the screen, and the
    // nearest one is used.
    const float baseline = line / 2 + Fonts::baselineOf(m_style.font, m_letters), scale = renderer.scale();
    const float bottom = getContentSize().height - line + std::round(baseline * scale) / scale - baseline;
    for (Run& run : m_runs) {
        if (!run.texture) run.texture = textureOf(run.text, m_style, m_letters, Theme::painted(run.color), line);
        renderer.drawTexture(state, *run.texture, {run.place.x, bottom - run.place.y, run.texture->size().width, line});
    }
}
