/*
 * Fills a lord step card with a caption and one row per attribute. The AttributeMap overload turns
 * the map into texts, puts the all-heroes prefix before each name and hands them to the other
 * overload. That one pairs each text with a colour and lets showRows build the rows in the card's
 * `attributes` list.
 */
#include "Lord/LordSteps.h"

#include "Elements/Rows.h"
#include "Hero/HeroDisplay.h"
#include "Serialize.h"
#include "UI/ShowRows.h"
#include "platform/Label.h"

namespace {
struct Line {
    AttrText text;
    std::string color;
};
class LordStepRow : public Fact {
public:
    explicit LordStepRow(float width) {
        need<Label>("caption").setStyle({.size = 15, .color = "New3"});
        need<Label>("value").setStyle({.font = Font::SB, .size = 17});
        setContentSize({width, 28});
    }
    void setModel(const Line& line) {
        need<Label>("caption").setString(line.text.name);
        setValue(line.text.value);
        setValueColor(line.color);
    }
};
}  // namespace

void showLordStep(const Node& card, const std::string& caption, const std::vector<AttrText>& texts) {
    constexpr float kBar = 20;  // room for the scroll bar
    card.need<Label>("caption").setString(caption);
    std::vector<Line> lines;
    // The card's node name selects the colour of the values: a card named `next` gets A7, a card
    // with another name A0. Renaming the node in the layout therefore changes the colour.
    for (const AttrText& text : texts) lines.push_back({text, card.getName() == "next" ? "A7" : "A0"});
    Node& list = card.need("attributes");
    const float width = list.getContentSize().width - kBar;
    showRows(list, std::move(lines), [width] { return create<LordStepRow>(width); });
}

void showLordStep(const Node& card, const std::string& caption, const AttributeMap& attributes) {
    std::vector<AttrText> texts = getAttrTexts(attributes);
    for (AttrText& text : texts) text.name = Serialize::text("Lord_allHeroes") + "  " + text.name;
    showLordStep(card, caption, texts);
}
