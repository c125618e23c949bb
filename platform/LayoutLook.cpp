/*
 * Builds the nodes for a small set of layout tags. makeLookWidget() looks up the tag in a table
 * and calls the function found there, which reads its attributes from the element and returns a
 * node with hints on which directions it fills. For another tag the result is empty, so the caller
 * can look elsewhere.
 */
#include <map>

#include "platform/Canvas.h"
#include "platform/Grounds.h"
#include "platform/LayoutWidgets.h"

// The layout elements for rankings and backgrounds.

namespace {

using MakeLook = LayoutWidget (*)(LayoutElement& e);

// ---------------------------------------------------------------- rows

LayoutWidget makeRankRow(LayoutElement& e) {
    return {.node = std::make_shared<RankRow>(e.integer("place", 0), e.flag("mine"), e.number("middle", 38)),
            .fillsWidth = true};
}

// ---------------------------------------------------------------- backgrounds

LayoutWidget makeShine(LayoutElement& e) {
    return {.node = std::make_shared<Shine>(e.integer("quality", 5), e.number("from", 0.5f)),
            .fillsWidth = true,
            .fillsHeight = true};
}
// A free place for the card of a player, with a dashed outline on the landscape.
LayoutWidget makeSeat(LayoutElement&) {
    // Captures nothing and takes its measures from `size` at the time of drawing, so one function
    // serves seats of any size.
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
    // choice<int>() returns the position of the word: 0 for "none", 1 for "top" and 2 for "both".
    // Without the attribute it is 0.
    const auto scrolls = e.choice<int>("scrolls", {"none", "top", "both"});
    auto slab = std::make_shared<Slab>(
        Slab::Style{.crack = e.number("crack", 0), .scrolls = scrolls, .light = e.number("light", 0.5f)});
    slab->setChosen(e.flag("chosen"));
    return {.node = slab, .fillsWidth = true, .fillsHeight = true};
}
LayoutWidget makePainting(LayoutElement& e) {
    // Sets no fill flags, unlike the other backgrounds here.
    return {std::make_shared<Painting>(e.text("art", "field-tall"), e.number("plate", 0))};
}

}  // namespace

std::optional<LayoutWidget> makeLookWidget(LayoutElement& e) {
    // The keys are views of string literals, which live as long as the program. A key made from a
    // temporary string would dangle.
    static const std::map<std::string_view, MakeLook> all{
        {"RankRow", makeRankRow}, {"Shine", makeShine},       {"Seat", makeSeat},
        {"Crest", makeCrest},     {"Painting", makePainting}, {"Slab", makeSlab},
    };
    const auto found = all.find(e.tag());
    return found == all.end() ? std::nullopt : std::optional(found->second(e));
}
