#include <map>

#include "platform/Canvas.h"
#include "platform/Grounds.h"
#include "platform/Label.h"
#include "platform/LayoutWidgets.h"
#include "platform/Marks.h"
#include "platform/Rows.h"
#include "platform/Stone.h"
#include "platform/Widgets.h"

// The layout elements for rows with texts, marks and backgrounds.

namespace {

using MakeLook = LayoutWidget (*)(LayoutElement& e);
constexpr int kAbove = 1;  // drawn above its neighbours, wherever it is in the file

// ---------------------------------------------------------------- rows

template <Fact::Kind kind>
LayoutWidget makeFact(LayoutElement& e) {
    auto fact = std::make_shared<Fact>(kind, e.words(), e.sample("value"));
    fact->setValueColor(e.color("color", "A0"));
    return {.node = fact, .fillsWidth = true};
}

LayoutWidget makeCondition(LayoutElement& e) {
    const bool isTime = e.choice<int>("kind", {"condition", "time"}) == 1;
    auto fact = std::make_shared<Fact>(isTime ? Fact::Kind::Time : Fact::Kind::Condition, e.words(), e.sample("value"));
    if (const std::string help = e.phrase("go"); !help.empty()) fact->addGotoButton(help);
    if (!isTime) fact->setMet(e.flag("met", true));
    return {.node = fact, .fillsWidth = true};
}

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
    auto sealed = std::make_shared<Sealed>(e.words(), e.number("seal", 66));
    // `foot` is the distance of the seal from the bottom. Upright cards use it, so that the seal is where the button
    // was.
    if (const auto foot = e.number("foot")) sealed->getChildren().front()->setPlacement({.bottom = *foot});
    return {.node = sealed, .fillsWidth = true, .fillsHeight = true, .order = kAbove};
}

// ---------------------------------------------------------------- marks

template <TextBadge::Kind kind>
LayoutWidget makeMark(LayoutElement& e) {
    return {.node = std::make_shared<TextBadge>(kind, e.words()), .ownWidth = true, .ownHeight = true};
}
LayoutWidget makeMedal(LayoutElement& e) { return {std::make_shared<TextBadge>(TextBadge::Kind::Medal, e.words())}; }
LayoutWidget makeFlap(LayoutElement& e) {
    LayoutWidget flap = makeMark<TextBadge::Kind::Flap>(e);
    flap.right = -1;
    flap.top = -3;
    flap.order = kAbove;
    return flap;
}

LayoutWidget makeBadge(LayoutElement& e) { return {std::make_shared<Badge>(e.integer("quality", 1), e.words())}; }

LayoutWidget makeChest(LayoutElement& e) {
    const auto state = e.choice<Chest::State>("state", {"closed", "ready", "taken"});
    return {std::make_shared<Chest>(e.integer("quality", 5), state)};
}

LayoutWidget makeLevelStar(LayoutElement& e) { return {std::make_shared<LevelStar>(e.integer("level", 1))}; }

// ---------------------------------------------------------------- backgrounds

LayoutWidget makeShine(LayoutElement& e) {
    return {.node = std::make_shared<Shine>(e.integer("quality", 5), e.number("from", 0.5f)),
            .fillsWidth = true,
            .fillsHeight = true};
}
// A free place for the card of a player, with a dashed outline on the landscape.
LayoutWidget makeSeat(LayoutElement&) {
    const auto draw = [](Canvas& c, Size size) {
        constexpr Color kPencil = rgb(0x6B5534);
        const auto [w, h] = size;
        c.notchedBox(0, 0, w, h, 10);
        c.fill({rgb(0xFFF8E4), 0.28f});
        c.notchedBox(0, 0, w, h, 10, 1);
        c.strokeDashed({kPencil, 0.8f}, 1.6f, 6, 5);
    };
    return {.node = std::make_shared<DrawnGround>("seat", draw), .fillsWidth = true, .fillsHeight = true};
}
LayoutWidget makeCrest(LayoutElement& e) {
    const Crest::Style style{
        .from = e.number("from", 0.33f), .art = e.text("art", "field"), .land = e.number("land", 0)};
    return {.node = std::make_shared<Crest>(e.integer("quality", 5), style), .fillsWidth = true, .fillsHeight = true};
}
LayoutWidget makeSlab(LayoutElement& e) {
    const auto scrolls = e.choice<int>("scrolls", {"none", "top", "both"});
    auto slab = std::make_shared<Slab>(
        Slab::Style{.crack = e.number("crack", 0), .scrolls = scrolls, .light = e.number("light", 0.5f)});
    slab->setChosen(e.flag("chosen"));
    return {.node = slab, .fillsWidth = true, .fillsHeight = true};
}
LayoutWidget makePainting(LayoutElement& e) {
    return {std::make_shared<Painting>(e.text("art", "field-tall"), e.number("plate", 0))};
}

LayoutWidget makeStone(std::shared_ptr<DrawnGround> stone) {
    return {.node = std::move(stone), .fillsWidth = true, .fillsHeight = true};
}
LayoutWidget makeHollow(LayoutElement&) { return makeStone(Stone::hollow()); }
LayoutWidget makeRim(LayoutElement& e) { return makeStone(Stone::rim(colorOf(e.color("color", "A2")))); }
LayoutWidget makeGleam(LayoutElement&) { return makeStone(Stone::gleam()); }
LayoutWidget makeVein(LayoutElement& e) { return {Stone::vein(e.flag("lit"))}; }

}  // namespace

std::optional<LayoutWidget> makeLookWidget(LayoutElement& e) {
    static const std::map<std::string_view, MakeLook> all{
        {"Fact", makeFact<Fact::Kind::Line>},
        {"FactRow", makeFact<Fact::Kind::Row>},
        {"Condition", makeCondition},
        {"Growth", makeGrowth},
        {"RankRow", makeRankRow},
        {"Sealed", makeSealed},
        {"Tag", makeMark<TextBadge::Kind::Tag>},
        {"Seal", makeMark<TextBadge::Kind::Seal>},
        {"Plaque", makeMark<TextBadge::Kind::Plaque>},
        {"Flap", makeFlap},
        {"Medal", makeMedal},
        {"Badge", makeBadge},
        {"Chest", makeChest},
        {"LevelStar", makeLevelStar},
        {"Shine", makeShine},
        {"Seat", makeSeat},
        {"Crest", makeCrest},
        {"Painting", makePainting},
        {"Slab", makeSlab},
        {"Hollow", makeHollow},
        {"Rim", makeRim},
        {"Gleam", makeGleam},
        {"Vein", makeVein},
    };
    const auto found = all.find(e.tag());
    return found == all.end() ? std::nullopt : std::optional(found->second(e));
}
