/*
 * Makes the small marks of other widgets: words on a themed ground, badges, chests and stars,
 * which layouts can use as elements. Badges, chests and medals derive their height from their
 * width and ignore the height that they are given. Badge and Chest keep what they show in members,
 * and refresh() applies it to the picture after a change of content or size. Their constructors
 * set the size last, because this already calls refresh(), which needs the children.
 */
#include "Elements/Marks.h"

#include <algorithm>

#include "platform/Art.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Utf8.h"

namespace {

// The kind is a template argument, so that each kind has a function of its own with the one
// parameter that the table below expects.
template <TextBadge::Kind kind>
LayoutWidget makeMark(LayoutElement& e) {
    return {.node = std::make_shared<TextBadge>(kind, e.words()), .ownWidth = true, .ownHeight = true};
}
LayoutWidget makeMedal(LayoutElement& e) { return {std::make_shared<TextBadge>(TextBadge::Kind::Medal, e.words())}; }
LayoutWidget makeFlap(LayoutElement& e) {
    LayoutWidget flap = makeMark<TextBadge::Kind::Flap>(e);
    // The negative distances let the flap stick out a little beyond the right and top edges.
    flap.right = -1;
    flap.top = -3;
    flap.order = 1;
    return flap;
}

LayoutWidget makeBadge(LayoutElement& e) { return {std::make_shared<Badge>(e.integer("quality", 1), e.words())}; }

LayoutWidget makeChest(LayoutElement& e) {
    // The words have the same order as Chest::State, because their position selects the state.
    const auto state = e.choice<Chest::State>("state", {"closed", "ready", "taken"});
    return {std::make_shared<Chest>(e.integer("quality", 5), state)};
}

LayoutWidget makeLevelStar(LayoutElement& e) { return {std::make_shared<LevelStar>(e.integer("level", 1))}; }

const Layout::NewElement markElements[] = {{"Tag", makeMark<TextBadge::Kind::Tag>},
                                           {"Seal", makeMark<TextBadge::Kind::Seal>},
                                           {"Plaque", makeMark<TextBadge::Kind::Plaque>},
                                           {"Flap", makeFlap},
                                           {"Medal", makeMedal},
                                           {"Badge", makeBadge},
                                           {"Chest", makeChest},
                                           {"LevelStar", makeLevelStar}};

struct WordStyle {
    Look ground;
    Font font;
    float size, height, around;  // `around`: space beside the word, both sides together
    const char* color;
};
WordStyle styleOf(TextBadge::Kind kind) {
    switch (kind) {
        case TextBadge::Kind::Tag: return {Look::Tag, Font::SB, 15, 22, 14, "lit"};
        case TextBadge::Kind::Flap: return {Look::Flap, Font::SB, 14, 18, 12, "lit"};
        case TextBadge::Kind::Seal: return {Look::Seal, Font::K, 19, 34, 20, "cinnabar3"};
        // The font size of a medal is only a start value: setContentSize() replaces it by one that
        // fits the width. No space is added either, because the width doesn't depend on the word.
        case TextBadge::Kind::Medal: return {Look::Medal, Font::K, 15, 26, 0, "lit"};
        case TextBadge::Kind::Plaque: return {Look::Plaque, Font::SB, 16, 30, 20, "paperInk"};
    }
    // Reached only by a kind without a case above.
    return {};
}

// Limits the quality to the range from 1 to 8: 0 gives "quality1", and 12 gives "quality8".
std::string tones(int quality) { return "quality" + std::to_string(std::clamp(quality, 1, 8)); }

}  // namespace

// ---------------------------------------------------------------- words

TextBadge::TextBadge(Kind kind, const std::string& text)
    : m_kind(kind), m_ground(std::make_shared<ThemeBox>(styleOf(kind).ground)) {
    const WordStyle style = styleOf(kind);
    m_label = std::make_shared<Label>("", Label::Style{.font = style.font, .size = style.size, .color = style.color});
    m_label->setAnchorPoint({0.5f, 0.5f});
    setAnchorPoint({0.5f, 0.5f});
    addChild(m_ground);
    addChild(m_label);
    m_ground->setPlacement({0, 0, 0, 0, {}});
    m_label->setPlacement({});
    if (kind == Kind::Seal) setRotation(-9);
    // A medal needs its width before setString(), which reads the current size to fit the word
    // into it.
    if (kind == Kind::Medal) setContentSize({style.height, style.height});
    setString(text);
}

void TextBadge::setString(const std::string& text) {
    m_label->setString(text);
    // The size remains, but setting it again adapts the font, because the new word can have
    // another number of characters.
    if (m_kind == Kind::Medal) return setContentSize(getContentSize());
    const WordStyle style = styleOf(m_kind);
    // A tag whose word is 30 wide becomes 30 + 14 = 44 wide and 22 high.
    setContentSize({m_label->getContentSize().width + style.around, style.height});
}

void TextBadge::setContentSize(Size size) {
    // The other kinds accept any size, but the next setString() replaces it by one that fits the
    // word.
    if (m_kind != Kind::Medal) return Node::setContentSize(size);
    Node::setContentSize({size.width, size.width});
    Label::Style style = m_label->getStyle();
    // Counts characters, not bytes, since a Chinese character has several bytes in UTF-8. With a
    // width of 26, a single character gets the size 14.95, and several get 9.88, so that two of
    // them fit side by side.
    style.size = size.width * (Utf8::count(m_label->getString()) > 1 ? 0.38f : 0.575f);
    m_label->setStyle(style);
}

// ---------------------------------------------------------------- pictures

Badge::Badge(int quality, const std::string& character, float radius)
    : m_quality(quality), m_art(std::make_shared<Art>("badge")) {
    m_label = std::make_shared<Label>(character, Label::Style{.font = Font::K, .color = "lit"});
    m_label->setAnchorPoint({0.5f, 0.5f});
    setAnchorPoint({0.5f, 0.5f});
    addChild(m_art);
    addChild(m_label);
    setContentSize({2 * radius, 2 * radius});
}

void Badge::show(int quality, const std::string& character, const std::string& file) {
    m_quality = quality;
    m_file = file;
    m_label->setString(character);
    refresh();
}

void Badge::setContentSize(Size size) {
    Node::setContentSize({size.width, size.width});
    refresh();
}

std::shared_ptr<Badge> Badge::copy() const {
    auto badge = std::make_shared<Badge>(m_quality, m_label->getString(), getContentSize().width / 2);
    // The constructor takes no file, so show() has to pass it on. Without this, the copy would
    // lose its own picture.
    badge->show(m_quality, m_label->getString(), m_file);
    return badge;
}

void Badge::refresh() {
    const float radius = getContentSize().width / 2;
    // Final pictures have halberds in every size, because artists paint them like the large drawing.
    const bool isLarge = radius >= 24 || Files::exists(m_file);
    m_art->setArt({.name = isLarge ? "badge" : "badge-small", .tones = tones(m_quality), .file = m_file});
    // A radius of 20 shows the small picture in its own size. From 24 on, the large one is used,
    // which begins at 24 / 50 = 0.48. A picture from a file is treated like the large one, even in
    // a tiny badge.
    m_art->setScale(radius / (isLarge ? 50 : 20));  // the radii of the two pictures
    m_art->setPosition(radius, radius);
    Label::Style style = m_label->getStyle();
    // The character and its shadow grow with the badge: a radius of 25 gives a font size of 26.5
    // and a shadow of 1.25.
    style.size = 1.06f * radius;
    style.shadow = radius / 20;
    m_label->setStyle(style);
    m_label->setPosition(radius, radius);
}

Chest::Chest(int quality, State state, float width)
    : m_quality(quality), m_state(state), m_art(std::make_shared<Art>("chest")) {
    setAnchorPoint({0.5f, 0.5f});
    addChild(m_art);
    setContentSize({width, width});
}

void Chest::show(int quality, State state) {
    // Stores the new quality and compares the old one in one step, even if only the state differs.
    // An unchanged chest returns here, because refresh() would start its pulse again from the
    // beginning.
    if (std::exchange(m_quality, quality) == quality && m_state == state) return;
    m_state = state;
    refresh();
}

void Chest::setContentSize(Size size) {
    Node::setContentSize({size.width, size.width * 0.9f});
    refresh();
}

void Chest::refresh() {
    // The state is the index, so the names must keep the order of the enum.
    constexpr const char* kArt[] = {"chest", "chest-ready", "chest-taken"};
    constexpr float kOwnWidth = 48, kBeat = 0.6f;
    const Size size = getContentSize();
    const float scale = size.width / kOwnWidth;
    // The width of the chest goes into the scale of the art. The scale of the node stays free for
    // the pulse, which therefore runs between 1 and 1.06 at any width.
    m_art->setArt({kArt[static_cast<int>(m_state)], tones(m_quality), scale});
    m_art->setPosition(size.width / 2, size.height / 2);
    m_art->setScale(1);
    // Without this, each change of size would add another pulse to a ready chest, and a taken one
    // would go on moving.
    m_art->stopAllActions();
    if (m_state == State::Ready)
        m_art->runAction(repeatForever(
            sequence(scaleTo(kBeat, 1.06f).eased(Ease::SineInOut), scaleTo(kBeat, 1).eased(Ease::SineInOut))));
}

LevelStar::LevelStar(int level) : m_art(std::make_shared<Art>("star-quality")) {
    setAnchorPoint({0.5f, 0.5f});
    setContentSize({20, 20});
    addChild(m_art);
    m_art->setPosition(10, 10);
    setLevel(level);
}

void LevelStar::setLevel(int level) { setQuality(qualityOf(level)); }
// Accepts qualities up to 8, while those that come from levels end at 7.
void LevelStar::setQuality(int quality) { m_art->setArt({"star-quality", tones(quality)}); }

// Levels below 1 count as 1 and those above 10 as 10, so the index stays inside the table. Level 5
// reads the fifth entry, which is quality 3.
int LevelStar::qualityOf(int level) {
    constexpr int kQualities[] = {1, 2, 2, 3, 3, 4, 4, 5, 6, 7};
    return kQualities[std::clamp(level, 1, 10) - 1];
}
