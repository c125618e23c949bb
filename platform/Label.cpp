/*
 * Turns a text into lines with Pango and draws each line from a texture. A change of text, style
 * or width runs layOut(), which replaces tags by colours, adds commas, breaks the lines and places
 * them. A change of colour keeps the lines and only drops their textures. draw() gets missing
 * textures from a cache that the labels share. Pango works at the fixed font size Fonts::kSize, so
 * widths are converted to and from the real letter size.
 */
#include "platform/Label.h"

#include <fmt/format.h>
#include <pango/pango.h>

#include <algorithm>
#include <cctype>
#include <charconv>
#include <cmath>
#include <map>
#include <optional>

#include "platform/Canvas.h"
#include "platform/Renderer.h"
#include "platform/Theme.h"
#include "platform/Utf8.h"

namespace {

// In front of a "<", this character means that the "<" doesn't begin a tag.
constexpr char kPlainMark = '\x01';

// Adds commas to numbers from 10,000 on: "12,480/20,000", "X 20,000", "80,750/20万". Labels with words remain
// unchanged, because they may contain a player's name.
void groupDigits(std::string& text, PangoAttrList* colors) {
    constexpr size_t kShortest = 5;
    const auto isDigit = [](char c) { return c >= '0' && c <= '9'; };
    const auto isWord = [](std::string_view c) {
        return c.size() > 1 ? c != "万" : std::isalpha(static_cast<unsigned char>(c[0])) && c != "X";
    };
    for (size_t i = 0, next; i < text.size(); i = next) {
        next = Utf8::next(text, i);
        if (isWord(std::string_view(text).substr(i, next - i))) return;
    }
    // Runs from the end to the beginning, so an inserted comma doesn't shift digits that are still
    // to be visited: "1234567" becomes "1234,567", then "1,234,567".
    for (size_t begin, end = text.size(); end > 0; end = begin > 0 ? begin - 1 : 0) {
        begin = end;
        while (begin > 0 && isDigit(text[begin - 1])) --begin;
        const bool isFraction = begin > 0 && text[begin - 1] == '.';
        if (end - begin < kShortest || isFraction) continue;
        for (size_t i = end; i > begin + 3;) {
            text.insert(i -= 3, ",");
            // Moves the colours behind the new comma by its one byte.
            pango_attr_list_update(colors, static_cast<int>(i), 0, 1);
        }
    }
}

// Returns the colour id of a tag such as "<A2>" at this position.
std::optional<std::string_view> tagAt(std::string_view text, size_t i) {
    // Includes the "<", so an id can have up to 11 characters. An unknown id isn't a tag and stays
    // visible as text.
    constexpr size_t kLongest = 12;
    const size_t end = text.find('>', i);
    if (text[i] != '<' || end == std::string_view::npos || end - i > kLongest) return std::nullopt;
    const std::string_view id = text.substr(i + 1, end - i - 1);
    return Theme::isColorId(id) ? std::optional(id) : std::nullopt;
}

// Returns the texture of a line. Each colour has its own texture, because colouring a texture while drawing takes
// longer without a graphics card.
std::shared_ptr<Texture> textureOf(const std::shared_ptr<PangoLayoutLine>& line, const Label::Style& style,
                                   float letters, Color color, Size size) {
    // Holds weak references, so the cache doesn't keep unused textures alive. The key must contain
    // each value that changes the drawing; otherwise lines that look different would share a
    // texture.
    static std::map<std::string, std::weak_ptr<Texture>> known;
    const Color shadow = style.shadowColor;
    // The width distinguishes lines that are cut at different places.
    std::string look = fmt::format("{}|{}|{}|{}|{:02x}{:02x}{:02x}|{}|{}|{:02x}{:02x}{:02x}",
                                   static_cast<int>(style.font), letters, style.outline, style.shadow, shadow.r,
                                   shadow.g, shadow.b, size.width, size.height, color.r, color.g, color.b);
    for (const GSList* i = line->runs; i; i = i->next) {
        const auto& run = *static_cast<const PangoLayoutRun*>(i->data);
        const PangoColor* own = Fonts::colorOf(run);
        look += own ? fmt::format("|{:04x}{:04x}{:04x}|", own->red, own->green, own->blue) : "|";
        look.append(pango_layout_get_text(line->layout) + run.item->offset, static_cast<size_t>(run.item->length));
    }
    std::weak_ptr<Texture>& place = known[look];
    if (auto texture = place.lock()) return texture;
    const float margin = 2 + style.outline;
    const Canvas::TextStyle drawn{
        .font = style.font, .outline = style.outline, .shadow = style.shadow, .shadowInk = {style.shadowColor, 0.8f}};
    // Captures by value, so the function can outlive this call. The copy of `line` also keeps its
    // layout alive.
    auto texture = std::make_shared<Texture>(
        [=](float scale) {
            // Rounds to whole pixels, at least one: 10.3 units at scale 1.5 are 15.45 pixels,
            // which become 15 pixels or 10 units.
            const auto whole = [scale](float length) { return std::max(1.f, std::round(length * scale)) / scale; };
            Canvas canvas({whole(size.width), whole(size.height)}, scale, margin);
            canvas.text(*line, 0, size.height / 2, letters, color, drawn);
            return canvas.take();
        },
        size, margin);
    place = texture;
    // The new entry survives this, because `texture` still holds it.
    if (known.size() > 4000) std::erase_if(known, [](const auto& entry) { return entry.second.expired(); });
    return texture;
}

}  // namespace

Color colorOf(std::string_view nameOrHex) {
    uint32_t value = 0;
    const auto [end, error] = std::from_chars(nameOrHex.data(), nameOrHex.data() + nameOrHex.size(), value, 16);
    // Hex needs exactly six digits. "A2" can be read as hex too, but it is too short, so the theme
    // looks it up.
    const bool isHex = nameOrHex.size() == 6 && error == std::errc() && end == nameOrHex.data() + nameOrHex.size();
    return isHex ? rgb(value) : Theme::color(nameOrHex);
}

Label::Label(std::string text, Style style) : m_text(std::move(text)), m_style(std::move(style)) {
    setAnchorPoint({0.5f, 0.5f});
    Node::setColor(colorOf(m_style.color));
    layOut();
}
Label::~Label() = default;

void Label::setString(std::string text) {
    // The same text must be laid out again if it was rich before, because its tags are now plain
    // text.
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

// Returns the text as the layout has it, without tags and with added commas. What Pango replaces
// by an ellipsis is still included. The lines share one layout, so the first is enough.
std::string Label::getShownText() const {
    std::string text = m_lines.empty() ? "" : pango_layout_get_text(m_lines.front().glyphs->layout);
    std::ranges::replace(text, '\n', ' ');
    return text;
}

// Made for setRichText(), because the loop that removes the marks runs only for rich text. Marks
// that are already in the text are dropped.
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
    // The method of the base class is enough, because layOut() creates new lines without textures.
    Node::setColor(colorOf(m_style.color));
    layOut();
}

void Label::setColorId(std::string_view id) {
    m_style.color = id;
    setColor(colorOf(id));
}

void Label::setColor(Color color) {
    if (color == getColor()) return;
    Node::setColor(color);
    for (Line& line : m_lines) line.texture = nullptr;
}

void Label::setTextWidth(float width) {
    if (std::exchange(m_style.width, width) != width) layOut();
}

void Label::layOut() {
    layOut(m_style.size);
    const float width = getContentSize().width;
    // Shrinks the letters by the measured excess: size 20 with a width of 250 and a limit of 200
    // gives 16.
    if (m_style.maxWidth > 0 && width > m_style.maxWidth) layOut(m_style.size * m_style.maxWidth / width);
}

void Label::layOut(float letters) {
    m_letters = letters;
    // 1. Replace the colour tags by attributes.
    std::string text = Fonts::clean(m_text);
    PangoAttrList* colors = pango_attr_list_new();
    for (size_t i = 0; m_isRich && i < text.size();) {
        if (const auto tag = tagAt(text, i)) {
            const Color color = Theme::painted(Theme::color(*tag));
            // Pango's channels have 16 bits: 255 * 257 = 65535. No end is set, so the colour lasts
            // until the next tag or the end of the text.
            PangoAttribute* part = pango_attr_foreground_new(color.r * 257, color.g * 257, color.b * 257);
            part->start_index = static_cast<guint>(i);
            pango_attr_list_change(colors, part);  // ends the colour before
            // The 2 stands for the brackets. `i` stays, because another tag can follow directly.
            text.erase(i, tag->size() + 2);
        } else {
            // Removes the mark and then steps over the "<" behind it, without checking it for a
            // tag.
            if (text[i] == kPlainMark) text.erase(i, 1);
            ++i;
        }
    }
    if (m_style.font == Font::SB && !m_style.exact) groupDigits(text, colors);

    // 2. Break the lines. The lines of centred texts, and of others with the style `even`, get similar widths.
    if (const size_t end = text.find('\n'); m_style.cut > 0 && end != std::string::npos)
        text.replace(end, text.size(), "…");
    const auto layout = Fonts::layOut(m_style.font, text, colors);
    const auto breakLines = [&](float width) {
        // Pango takes a negative width as no limit, so an indent larger than the width is raised
        // to 0 first.
        const float units = (std::max(width, 0.f) + 0.01f) / letters * Fonts::kSize;
        pango_layout_set_width(layout.get(), pango_units_from_double(units));
        return pango_layout_get_line_count(layout.get());
    };
    if (m_style.cut > 0) {
        pango_layout_set_ellipsize(layout.get(), PANGO_ELLIPSIZE_END);
        breakLines(m_style.cut);
    } else if (m_style.width > 0) {
        float widest = m_style.width - m_style.indent, narrowest = 0;
        const int count = breakLines(widest);
        if (pango_layout_is_wrapped(layout.get()) && (m_style.even || m_style.align == Align::Center)) {
            // Halves the range until the smallest width with the same number of lines is known to
            // within 1 unit. If 300 and 225 give two lines but 150 gives three, the range is then
            // 150 to 225. `widest` fits at each step.
            while (widest - narrowest > 1) {
                const float middle = (widest + narrowest) / 2;
                (breakLines(middle) > count ? narrowest : widest) = middle;
            }
            // The last attempt may have been too narrow.
            breakLines(widest);
        }
    }

    // 3. Place the lines.
    m_lines.clear();
    float widest = 0;
    // Pango has one line even for an empty text. Skipping it gives the label no lines and the size
    // 0.
    for (GSList* i = text.empty() ? nullptr : pango_layout_get_lines_readonly(layout.get()); i; i = i->next) {
        auto* line = static_cast<PangoLayoutLine*>(i->data);
        // The pointer to the line shares ownership of the layout, which owns the line.
        m_lines.push_back({{layout, line}, Fonts::widthOf(*line, letters), {}, nullptr});
        widest = std::max(widest, m_lines.back().width);
    }
    float top = 0;
    for (Line& line : m_lines) {
        // Lines are aligned to the widest line, not to the width in the style.
        const float room = widest - line.width;
        line.place = {m_style.indent + (m_style.align == Align::Left     ? 0
                                        : m_style.align == Align::Center ? room / 2
                                                                         : room),
                      top};
        top += lineHeight();
    }
    setContentSize({m_lines.empty() ? 0 : m_style.indent + widest, top});
}

Vec Label::getCursorPlace(size_t position) const {
    if (m_lines.empty()) return {m_style.indent, 0};
    int line = 0, x = 0;
    // `position` counts bytes of the laid out text, in which tags are gone and commas added.
    pango_layout_index_to_line_x(m_lines.front().glyphs->layout, static_cast<int>(position), FALSE, &line, &x);
    return m_lines[static_cast<size_t>(line)].place +
           Vec{static_cast<float>(pango_units_to_double(x)) * m_letters / Fonts::kSize, 0};
}

void Label::draw(Renderer& renderer, const DrawState& state) {
    const float height = lineHeight();
    // The baseline is on a whole pixel in the texture. So it must also be on a whole pixel of the screen, and the
    // nearest one is used.
    const float baseline = height / 2 + Fonts::baselineOf(m_style.font, m_letters), scale = renderer.scale();
    // At scale 2, a baseline of 7.3 lies at 14.6 pixels and moves to 15, so the lines shift by 0.2
    // units.
    const float bottom = getContentSize().height - height + std::round(baseline * scale) / scale - baseline;
    for (Line& line : m_lines) {
        const Size size{line.width, height};
        if (!line.texture) line.texture = textureOf(line.glyphs, m_style, m_letters, Theme::painted(getColor()), size);
        // The places of lines count downwards from the top, but drawing counts upwards.
        renderer.drawTexture(state, *line.texture, {line.place.x, bottom - line.place.y, size.width, size.height});
    }
}
