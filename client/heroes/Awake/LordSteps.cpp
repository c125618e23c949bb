/*
 * Turns attributes into rows of text for a list. showLordStep writes the caption of a card and
 * picks the colour, then leaves the list to showForAllHeroes, which makes one line for each
 * attribute text and lets showRows create the views.
 */
#include "Awake/LordSteps.h"

#include "Hero/HeroDisplay.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"
#include "platform/Rows.h"

namespace {
// A row receives a single model, so the colour travels with each text although it is the same for
// the whole list.
struct Line {
    AttrText text;
    std::string color;
};
class LordStepRow : public Fact {
public:
    explicit LordStepRow(float width) {
        auto& caption = need<Label>("caption");
        caption.setStyle({.size = 15, .color = "New3"});
        setContentSize({width, 28});
    }
    void setModel(const Line& line) {
        need<Label>("caption").setString(Serialize::text("Lord_allHeroes") + "  " + line.text.name);
        setValue(line.text.value);
        setValueColor(line.color);
    }
};
}  // namespace

void showForAllHeroes(Node& scrollView, const AttributeMap& attributes, const std::string& color) {
    constexpr float kBar = 12;  // room for the scroll bar
    std::vector<Line> lines;
    for (AttrText& text : getAttrTexts(attributes)) lines.push_back({std::move(text), color});
    const float width = scrollView.getContentSize().width - kBar;
    // The rows are created through this function because their constructor needs the width, which
    // depends on the list they are shown in.
    showRows(scrollView, std::move(lines), [width] { return create<LordStepRow>(width); });
}

void showLordStep(const Node& card, const std::string& caption, const AttributeMap& attributes) {
    card.need<Label>("caption").setString(caption);
    // The colour follows from the name of the node: the card called "next" gets A7, every other
    // card A0.
    showForAllHeroes(card.need("attributes"), attributes, card.getName() == "next" ? "A7" : "A0");
}
