/*
 * Draws a flag from a cloth picture and a label on top of it. The constructor creates both nodes
 * and then calls show(), which sets picture, text, scale and position together, so the flag can
 * change its number later. Size and mirroring are fixed at construction.
 */
#include "LineUp/TeamFlag.h"

#include "Serialize.h"
#include "Util/Text.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"

static const Layout::NewElement teamFlagElement("TeamFlag", [](LayoutElement& e) {
    return std::make_shared<TeamFlag>(e.integer("number", 0), e.limited("size", 4).value_or(1), e.flag("mirrored"));
});

TeamFlag::TeamFlag(int number, float size, bool isMirrored) : m_size(size), m_isMirrored(isMirrored) {
    m_cloth = std::make_shared<Art>(Art::Picture{"ensign", "", size, isMirrored});
    m_text = std::make_shared<Label>(
        "", Label::Style{.font = Font::SB, .size = 17.5f * size, .color = "lit", .outline = 1.1f});
    addChild(m_cloth);
    addChild(m_text);
    m_text->setAnchorPoint({0.5f, 0.5f});
    show(number);
}

void TeamFlag::show(int number, const std::string& text) {
    // With number 0 and no text, the label stays empty and the cloth gets no team name.
    const std::string word = text.empty() && number > 0 ? std::to_string(number) : text;
    m_cloth->setArt({"ensign", number > 0 ? "team" + std::to_string(number) : "", m_size, m_isMirrored});
    m_text->setString(word);
    // From 10 on, a longer text is drawn smaller. size() counts bytes, so a single Chinese
    // character is longer than 1 too.
    m_text->setScale(word.size() > 1 && number > 9 ? 0.9f : 1);
    // A mirrored flag extends to the left of the pole. Number 2 at size 1.25, mirrored, puts the
    // text at x = -11 * 1.25 = -13.75 and y = 14.4 * 1.25 = 18.
    m_text->setPosition((m_isMirrored ? -1 : 1) * (number > 9 ? 13 : 11) * m_size, 14.4f * m_size);
}

std::string teamNumeral(int number) { return Text::getChar(Serialize::text("PeakContest_numerals"), number); }
