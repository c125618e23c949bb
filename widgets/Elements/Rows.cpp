/*
 * Builds the rows of lists: captions with values, comparisons of two values, ranking backgrounds,
 * and a seal over finished entries. Layouts create them through factElements, whose make functions
 * read the attributes and then use the same constructors and methods as C++ code. The constructors
 * add the children from back to front, and the setContentSize() overrides place what depends on
 * the size of the row, so the order of steps in a constructor matters.
 */
#include "Elements/Rows.h"

#include <algorithm>

#include "Elements/Marks.h"
#include "Serialize.h"
#include "platform/Art.h"
#include "platform/Label.h"
#include "platform/Layout.h"
#include "platform/LayoutElement.h"
#include "platform/Widgets.h"

namespace {

template <Fact::Kind kind>
LayoutWidget makeFact(LayoutElement& e) {
    auto fact = std::make_shared<Fact>(kind, e.words(), e.sample("value"));
    fact->setValueColor(e.color("color", "A0"));
    return {.node = fact, .fillsWidth = true};
}

// The button must be added before setMet(), which shows or hides it and moves the value out of its
// way.
LayoutWidget makeCondition(LayoutElement& e) {
    const bool isTime = e.choice<int>("kind", {"condition", "time"}) == 1;
    auto fact = std::make_shared<Fact>(isTime ? Fact::Kind::Time : Fact::Kind::Condition, e.words(), e.sample("value"));
    if (const std::string help = e.phrase("go"); !help.empty()) fact->addGotoButton(help);
    if (!isTime) fact->setMet(e.flag("met", true));
    return {.node = fact, .fillsWidth = true};
}

// The values go through show() and not through the constructor, because only show() hides the
// arrow when `after` is empty.
LayoutWidget makeGrowth(LayoutElement& e) {
    auto growth = std::make_shared<Growth>(e.words());
    growth->show(e.sample("before"), e.sample("after"));
    return {.node = growth, .fillsWidth = true};
}

LayoutWidget makeRankRow(LayoutElement& e) {
    return {.node = std::make_shared<RankRow>(e.integer("place", 0), e.flag("mine"), e.number("middle", 38)),
            .fillsWidth = true};
}

LayoutWidget makeSealed(LayoutElement& e) {
    return {.node = std::make_shared<Sealed>(e.words()), .fillsWidth = true, .fillsHeight = true, .order = 1};
}

const Layout::NewElement factElements[] = {{"Fact", makeFact<Fact::Kind::Line>},
                                           {"FactRow", makeFact<Fact::Kind::Row>},
                                           {"Condition", makeCondition},
                                           {"Growth", makeGrowth},
                                           {"RankRow", makeRankRow},
                                           {"Sealed", makeSealed}};

constexpr float kIndent = 18;

std::shared_ptr<Label> write(Node& row, const char* name, const std::string& text, const Label::Style& style) {
    auto label = std::make_shared<Label>(std::string(), style);
    label->setRichText(text);
    label->setName(name);
    row.addChild(label);
    return label;
}

void placeLeft(Node& node, float distance) {
    node.setAnchorPoint({0, 0.5f});
    node.setPlacement({.left = distance});
}
void placeRight(Node& node, float distance) {
    node.setAnchorPoint({1, 0.5f});  // a longer text grows to the left
    node.setPlacement({.right = distance});
}

}  // namespace

// The first setContentSize() runs before the labels exist and therefore sets only the size. A
// caption starts at 0 in a line, at 18 in a plain row, and at 46 after a mark, which itself starts
// at 16.
Fact::Fact(Kind kind, const std::string& caption, const std::string& value) {
    const bool isLine = kind == Kind::Line, hasMark = kind == Kind::Condition || kind == Kind::Time;
    setAnchorPoint({0.5f, 0.5f});
    setContentSize(isLine ? Size{240, 30} : Size{410, 44});
    if (!isLine) add(std::make_shared<ThemeBox>(Look::ListRow)).setPlacement({0, 0, 0, 0, {}});
    m_caption = write(*this, "caption", caption, {.size = isLine ? 16.f : 18.f, .color = isLine ? "New3" : "A5"});
    m_value = write(*this, "value", value, {.font = Font::SB, .size = 18, .color = kind == Kind::Time ? "B1" : "A0"});
    placeLeft(*m_caption, isLine ? 0 : hasMark ? 46 : kIndent);
    placeRight(*m_value, isLine ? 0 : kIndent);
    if (!hasMark) return;
    m_mark = std::make_shared<Art>(kind == Kind::Time ? "clock" : "tick");
    addChild(m_mark);
    m_mark->setPlacement({.left = 16});
    if (kind == Kind::Condition) setMet(true);
}

void Fact::setContentSize(Size size) {
    constexpr float kOneLine = 50;
    Node::setContentSize(size);
    if (!m_caption) return;
    // The value's width and two indents are kept free. With a width of 410, a caption at 46 and a
    // value 60 wide, the room is 410 - 46 - 60 - 36 = 268. It is measured only here, so after a
    // longer value the size must be set again.
    const float room = size.width - m_caption->getPositionX() - m_value->getContentSize().width - 2 * kIndent;
    m_caption->setTextWidth(size.height > kOneLine ? room : 0);
}

void Fact::setValue(const std::string& value) { m_value->setRichText(value); }

void Fact::setValueColor(const std::string& id) { m_value->setColorId(id); }

void Fact::setMet(bool isMet) {
    if (m_mark) m_mark->setArt({isMet ? "tick" : "cross", ""});
    m_value->setColorId(isMet ? "A1" : "R0");
    if (!m_gotoButton) return;
    m_gotoButton->setVisible(!isMet);
    // The button of addGotoButton() covers 8 to 94 from the right edge, so the value ends at 86 +
    // 22 = 108, which leaves a gap of 14.
    placeRight(*m_value, isMet ? kIndent : m_gotoButton->getContentSize().width + 22);
}

void Fact::addGotoButton(const std::string& text) {
    auto button = std::make_shared<Button>(text, Button::Kind::Primary, Size{86, 35});
    button->setName("go");
    addChild(button);
    button->setPlacement({.right = 8});
    m_gotoButton = button;
}

// The row shares ownership but doesn't add the button as a child, so the button keeps its parent
// and its place. A shared_ptr must already own it.
void Fact::setGotoButton(Node& button) { m_gotoButton = button.shared_from_this(); }

Growth::Growth(const std::string& caption, const std::string& before, const std::string& after) {
    setAnchorPoint({0.5f, 0.5f});
    add(std::make_shared<ThemeBox>(Look::Card)).setPlacement({0, 0, 0, 0, {}});
    placeLeft(*write(*this, "caption", caption, {.size = 17, .color = "New3"}), kIndent);
    m_before = write(*this, "before", before, {.font = Font::SB, .size = 19});
    m_before->setAnchorPoint({1, 0.5f});
    m_arrow = std::make_shared<ThemeBox>(Look::Chevron);
    addChild(m_arrow);
    m_after = write(*this, "after", after, {.font = Font::SB, .size = 20, .color = "G2"});
    placeRight(*m_after, kIndent);
    // Must come last, because the override uses m_before and m_arrow without a check.
    setContentSize({475, 44});
}

void Growth::show(const std::string& before, const std::string& after) {
    m_before->setRichText(before);
    m_after->setRichText(after);
    m_arrow->setVisible(!after.empty());
}

void Growth::setContentSize(Size size) {
    constexpr float kBefore = 0.56f;  // right end of the old value, as a share of the width
    Node::setContentSize(size);
    // The old value is anchored at its right end. In a row with a width of 475 it ends at 266, and
    // the arrow is placed at 294.
    m_before->setPosition(size.width * kBefore, size.height / 2);
    m_arrow->setPosition(size.width * kBefore + 28, size.height / 2);
}

Sealed::Sealed(const std::string& text) : ThemeBox(Look::Shade) {
    add(std::make_shared<TextBadge>(TextBadge::Kind::Seal, text)).setPlacement({});
}

// Centres the seal over the first Button among the direct children of the parent. This can't
// happen in the constructor, where there is no parent yet. Without a button, the seal keeps its
// first placement.
void Sealed::onEnter() {
    ThemeBox::onEnter();
    const auto& siblings = getParent()->getChildren();
    const auto button =
        std::ranges::find_if(siblings, [](const auto& node) { return dynamic_cast<const Button*>(node.get()); });
    if (button == siblings.end()) return;
    Node& seal = *getChildren().front();
    const Vec middle = (*button)->getBoundingBox().getCenterXY();
    const Size size = seal.getContentSize();
    // Turns the middle of the button into distances from the edges of this node, which must have
    // the same origin as its parent. With a width of 410, a middle at 350 and a seal 80 wide,
    // `right` is 410 - 350 - 40 = 20.
    seal.setPlacement(
        {.right = getContentSize().width - middle.x - size.width / 2, .bottom = middle.y - size.height / 2});
}

// ---------------------------------------------------------------- rankings

RankRow::RankRow(int place, bool isMine, float middle)
    : m_middle(middle),
      m_ground(std::make_shared<ThemeBox>(Look::RankEven)),
      m_ribbon(std::make_shared<Node>()),
      m_number(std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 20, .maxWidth = 50})) {
    setAnchorPoint({0.5f, 0.5f});
    m_number->setName("place");
    m_number->setAnchorPoint({0.5f, 0.5f});
    addChild(m_ground);
    addChild(m_ribbon);
    addChild(m_number);
    // The row takes the background's own size before the placement below ties the background to
    // the edges of the row.
    setContentSize(m_ground->getContentSize());
    m_ground->setPlacement({.left = 0, .right = 0, .top = 0, .bottom = 0});
    setPlace(place, isMine);
}

// Can be called again for another place, since the old ribbon is removed first. The look of the
// player's own row wins over that of the first three, but the ribbon stays: place 2 with isMine
// gets RankMine and the picture place-2. In other rows, place 4 has a background, place 5 has
// none, and place 0 counts as even.
void RankRow::setPlace(int place, bool isMine) {
    constexpr Look kFirst[] = {Look::RankFirst, Look::RankSecond, Look::RankThird};
    const Look* first = place >= 1 && place <= 3 ? &kFirst[place - 1] : nullptr;
    m_ground->setVisible(isMine || first || place % 2 == 0);
    m_ground->setLook(isMine ? Look::RankMine : first ? *first : Look::RankEven);
    m_ribbon->removeAllChildren();
    if (first) m_ribbon->addChild(std::make_shared<Art>("place-" + std::to_string(place)));
    m_number->setString(place > 0 ? std::to_string(place) : isMine ? Serialize::text("Rank_unranked") : "-");
    m_number->setColorId(first ? "paperInk" : isMine ? "A2" : "A0");
}

void RankRow::setContentSize(Size size) {
    Node::setContentSize(size);
    m_ribbon->setPosition(m_middle, size.height / 2 - 2);
    // In the visual middle of the ribbon, which has a notch at the bottom.
    m_number->setPosition(m_middle, size.height / 2 + 1);
}
