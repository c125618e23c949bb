#include "platform/LayoutWidgets.h"

#include <map>

#include "platform/Art.h"
#include "platform/Flow.h"
#include "platform/Layout.h"
#include "platform/ScrollView.h"
#include "platform/Skeleton.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

namespace {

using NodePtr = std::shared_ptr<Node>;
using Make = LayoutWidget (*)(LayoutElement& e, const Node& parent);

std::map<std::string, Layout::Maker, std::less<>>& ownElements() {
    static std::map<std::string, Layout::Maker, std::less<>> makers;
    return makers;
}

// ---------------------------------------------------------------- words

LayoutWidget makeText(LayoutElement& e, Font font, float size, const char* color, float indent = 0) {
    Label::Style style;
    style.indent = indent;
    style.font = e.choice<Font>("font", {"K", "S", "SB"}, font);
    style.size = e.limited("size", 200).value_or(size);
    style.color = e.color("color", color);
    style.width = e.number("wrap", 0);
    style.lineHeight = e.number("line", 0);
    style.align = e.choice<Label::Align>("align", {"left", "center", "right"});
    style.outline = e.number("outline", 0);
    style.shadow = e.number("shadow", 0);
    auto label = std::make_shared<Label>(std::string(), style);
    label->setRichText(e.words());
    return {.node = label, .ownWidth = true, .ownHeight = true};
}

LayoutWidget makeHeading(LayoutElement& e, const Node&) {
    LayoutWidget heading = makeText(e, Font::K, 17, "E6C68C", 15);
    auto& mark = heading.node->add(std::make_shared<ThemeBox>(Look::HeadingMark));
    mark.setPosition(4, heading.node->getContentSize().height / 2);
    return heading;
}

// ---------------------------------------------------------------- groups

LayoutWidget makeFlow(LayoutElement& e, Flow::Kind kind, float gap, Flow::Align align = Flow::Align::Center) {
    align = e.choice<Flow::Align>("align", {"start", "center", "end"}, align);
    const int columns = kind == Flow::Kind::Grid ? e.whole("columns", 2) : 1;
    auto flow = std::make_shared<Flow>(kind, e.number("gap", gap), columns, align);
    if (kind == Flow::Kind::Grid) flow->setRowGap(e.number("rowGap", gap));
    return {.node = flow, .ownWidth = kind != Flow::Kind::Column, .ownHeight = kind != Flow::Kind::Row};
}

NodePtr makeGroup() {
    auto group = std::make_shared<Node>();
    group->setAnchorPoint({0.5f, 0.5f});
    return group;
}

LayoutWidget makeBody(LayoutElement& e, const Node&) {
    const bool hasButtons = e.xml().parent().child("Buttons");
    return {.node = makeGroup(),
            .fillsWidth = true,
            .fillsHeight = true,
            .left = 16,
            .right = 16,
            .top = 62,
            .bottom = hasButtons ? 84 : 14};
}

LayoutWidget makeTabs(LayoutElement& e, const Node& parent) {
    LayoutWidget tabs = makeFlow(e, Flow::Kind::Row, 8, Flow::Align::End);
    const Node* title = parent.find("title");
    tabs.left = 70 + (title ? title->getContentSize().width : 0);
    tabs.top = 8;
    return tabs;
}

LayoutWidget makeSideTabs(LayoutElement& e, const Node&) {
    LayoutWidget tabs = makeFlow(e, Flow::Kind::Column, 7);
    tabs.left = 16;
    tabs.top = 66;
    return tabs;
}

LayoutWidget makeButtons(LayoutElement& e, const Node&) {
    LayoutWidget buttons = makeFlow(e, Flow::Kind::Row, 32);
    buttons.bottom = 20;
    return buttons;
}

// ---------------------------------------------------------------- what is touched

LayoutWidget makeButton(LayoutElement& e, const Node&) {
    const auto kind = e.choice<Button::Kind>("kind", {"primary", "secondary", "quiet"}, Button::Kind::Secondary);
    auto button = std::make_shared<Button>(e.words(), kind);
    if (e.flag("disabled")) button->setEnabledLook(false);
    return {button};
}

LayoutWidget makeRoundButton(LayoutElement& e, const Node&) {
    enum Kind {
        Plus,
        Minus,
        Left,
        Right,
        Up,
        Down,
        Help
    };
    const Kind kind = e.choice<Kind>("kind", {"plus", "minus", "left", "right", "up", "down", "help"});
    if (kind == Help) return {std::make_shared<Sprite>(Theme::entryButton(Theme::Tile::System, "助", 17))};
    const float size = kind == Plus || kind == Minus ? 32 : 36;
    auto disc = std::make_shared<ThemeBox>(Look::Disc, Size{size, size});
    auto& sign = disc->add(std::make_shared<ThemeBox>(kind == Plus    ? Look::PlusSign
                                                      : kind == Minus ? Look::MinusSign
                                                                      : Look::Arrow));
    sign.setPosition(size / 2, size / 2);
    sign.setRotation(kind == Left ? 180 : kind == Up ? -90 : kind == Down ? 90 : 0);
    return {disc};
}

LayoutWidget makeEntryButton(LayoutElement& e, const Node&) {
    const auto tile = e.choice<Theme::Tile>("kind", {"feature", "activity", "system"});
    const float radius = e.limited("radius", 200).value_or(25);
    NodePtr button = makeGroup();
    button->setContentSize({2 * radius, 2 * radius});
    auto& icon = button->add(std::make_shared<Sprite>(Theme::entryButton(tile, e.text("character"), radius)));
    icon.setPosition(radius, radius);
    icon.setName("icon");
    auto& caption = button->add(std::make_shared<Label>(
        e.words(), Label::Style{.font = Font::SB, .size = 16, .color = "FFF3DF", .outline = 2}));
    caption.setPosition(radius, -11);
    caption.setName("caption");
    return {button};
}

LayoutWidget makeTab(LayoutElement& e, TabButton::Kind kind) {
    auto tab = std::make_shared<TabButton>(e.words(), kind);
    tab->setLight(e.flag("light"));
    if (kind == TabButton::Kind::Side && e.flag("locked")) tab->setLocked(true);
    return {tab};
}

LayoutWidget makeCheckBox(LayoutElement& e, const Node&) {
    auto box = std::make_shared<CheckBox>(e.words());
    box->setSelected(e.flag("selected"));
    return {box};
}

LayoutWidget makeSlider(LayoutElement& e, const Node&) {
    auto slider = std::make_shared<Slider>();
    slider->setValue(e.number("value", 0));
    return {slider};
}

LayoutWidget makeInput(LayoutElement& e, const Node&) {
    auto input = std::make_shared<TextInput>(Size{240, 40}, e.words());
    input->setMaxLength(e.whole("length", 0));
    input->setPassword(e.flag("password"));
    input->setCentered(e.flag("centered"));
    input->setString(e.text("value"));
    return {input};
}

// ---------------------------------------------------------------- what shows something

LayoutWidget makeBar(LayoutElement& e, const Node&) {
    const auto kind = e.choice<ProgressBar::Kind>("kind", {"jade", "life", "time"});
    auto bar = std::make_shared<ProgressBar>(Size{250, 14}, kind);
    bar->setPercent(e.number("percent", 0));
    return {bar};
}

LayoutWidget makeScrollView(LayoutElement& e, const Node&) {
    const auto direction = e.choice<ScrollView::Direction>("direction", {"vertical", "horizontal", "both"});
    auto view = std::make_shared<ScrollView>(Size{}, direction);
    view->setGap(e.number("gap", 0));
    view->setPadding(e.number("padding", 0));
    view->setHintEnabled(e.flag("hint", true));
    return {.node = view, .fillsWidth = true, .fillsHeight = true};
}

LayoutWidget makeImage(LayoutElement& e, const Node&) {
    auto image = std::make_shared<Sprite>();
    const std::string missing = e.text("missing", e.tag() == "Background" ? "dawn" : ""), file = e.text("file");
    if (!missing.empty()) {
        const auto texture = Theme::placeholder(missing);
        if (!texture) e.complain("missing=\"" + missing + "\" names no picture of the theme");
        image->setMissing(texture);
    }
    if (!file.empty()) image->setImage(file);
    return {image};
}

LayoutWidget makeBackground(LayoutElement& e, const Node& parent) {
    LayoutWidget background = makeImage(e, parent);
    static_cast<Sprite&>(*background.node).cover(parent.getContentSize());
    return background;
}

LayoutWidget makeArt(LayoutElement& e, const Node&) {
    // Most need no other name than their picture's.
    const std::string own = e.text("name"), art = e.text("art", own.c_str());
    auto picture = std::make_shared<Art>(Art::Picture{art, e.text("tones"), e.limited("scale", 16).value_or(1)});
    if (!Art::exists(art)) e.complain("art=\"" + art + "\" is no file in data/art");
    picture->setMirrored(e.flag("mirrored"));
    return {.node = picture, .isPainted = true};
}

LayoutWidget makeField(LayoutElement& e, const Node&) {
    const std::string art = e.text("art", "field");
    if (!Art::exists(art)) e.complain("art=\"" + art + "\" is no file in data/art");
    auto field = std::make_shared<Field>(art);
    field->setAnchorPoint({0.5f, 0.5f});
    return {.node = field, .fillsWidth = true, .fillsHeight = true};
}

LayoutWidget makeSkeleton(LayoutElement& e, const Node&) {
    auto figure = std::make_shared<Skeleton>(e.text("figure"));
    figure->play(e.text("action", "animation"), true);
    return {figure};
}

LayoutWidget makeColorLayer(LayoutElement& e, const Node&) {
    auto layer = std::make_shared<ColorLayer>(colorOf(e.color("color", "000000")), e.number("opacity", 255));
    layer->setAnchorPoint({0.5f, 0.5f});
    return {.node = layer, .fillsWidth = true, .fillsHeight = true};
}

// ---------------------------------------------------------------- all of them

template <Look look>
LayoutWidget makeFrame(LayoutElement&, const Node&) {
    return {std::make_shared<ThemeBox>(look)};
}
template <Look look>
LayoutWidget makeGround(LayoutElement&, const Node&) {  // behind other things
    return {.node = std::make_shared<ThemeBox>(look), .fillsWidth = true, .fillsHeight = true};
}
template <Look look>
LayoutWidget makeLine(LayoutElement&, const Node&) {
    return {.node = std::make_shared<ThemeBox>(look), .fillsWidth = true};
}

const std::map<std::string_view, Make>& elements() {
    static const std::map<std::string_view, Make> all{
        {"Label", [](LayoutElement& e, const Node&) { return makeText(e, Font::S, 18, "A0"); }},
        {"Note", [](LayoutElement& e, const Node&) { return makeText(e, Font::S, 16, "New3"); }},
        {"Number", [](LayoutElement& e, const Node&) { return makeText(e, Font::SB, 18, "A0"); }},
        {"Title", [](LayoutElement& e, const Node&) { return makeText(e, Font::K, 26, "A0"); }},
        {"Heading", makeHeading},

        {"Node",
         [](LayoutElement&, const Node&) {
             return LayoutWidget{.node = makeGroup(), .fillsWidth = true, .fillsHeight = true};
         }},
        {"Row", [](LayoutElement& e, const Node&) { return makeFlow(e, Flow::Kind::Row, 8); }},
        {"Column", [](LayoutElement& e, const Node&) { return makeFlow(e, Flow::Kind::Column, 8); }},
        {"Grid", [](LayoutElement& e, const Node&) { return makeFlow(e, Flow::Kind::Grid, 8); }},
        {"Body", makeBody},
        {"Tabs", makeTabs},
        {"SideTabs", makeSideTabs},
        {"Buttons", makeButtons},

        {"Panel",
         [](LayoutElement& e, const Node& parent) {
             LayoutWidget panel = makeGround<Look::Panel>(e, parent);
             panel.name = "bg";
             return panel;
         }},
        {"TitleBar",
         [](LayoutElement& e, const Node&) {
             return LayoutWidget{
                 .node = std::make_shared<TitleBar>(e.words(), e.flag("centered")), .fillsWidth = true, .top = 0};
         }},
        {"Tray", makeGround<Look::Tray>},
        {"Strip", makeGround<Look::Strip>},
        {"ListRow", makeLine<Look::ListRow>},
        {"ListRowSelected", makeLine<Look::ListRowSelected>},
        {"Divider", makeLine<Look::Divider>},
        {"ColorLayer", makeColorLayer},

        {"Button", makeButton},
        {"CloseButton",
         [](LayoutElement&, const Node&) {
             return LayoutWidget{
                 .node = std::make_shared<ThemeBox>(Look::CloseDisc), .name = "close", .right = 11, .top = 7};
         }},
        {"RoundButton", makeRoundButton},
        {"EntryButton", makeEntryButton},
        {"Tab", [](LayoutElement& e, const Node&) { return makeTab(e, TabButton::Kind::Top); }},
        {"SideTab", [](LayoutElement& e, const Node&) { return makeTab(e, TabButton::Kind::Side); }},
        {"CheckBox", makeCheckBox},
        {"Slider", makeSlider},
        {"Input", makeInput},

        {"Bar", makeBar},
        {"ScrollView", makeScrollView},
        {"PageView",
         [](LayoutElement&, const Node&) {
             return LayoutWidget{.node = std::make_shared<PageView>(), .fillsWidth = true, .fillsHeight = true};
         }},
        {"Image", makeImage},
        {"Background", makeBackground},
        {"Art", makeArt},
        {"Field", makeField},
        {"Skeleton", makeSkeleton},
        {"RedDot",
         [](LayoutElement&, const Node&) {
             return LayoutWidget{
                 .node = std::make_shared<ThemeBox>(Look::RedDot), .name = "hongdian", .right = -1, .top = -2};
         }},

        {"Tip", makeFrame<Look::Tip>},
        {"StripMark", makeFrame<Look::StripMark>},
        {"StripMarkReady", makeFrame<Look::StripMarkReady>},
        {"Shelf", makeFrame<Look::Shelf>},
        {"Plate", makeFrame<Look::Plate>},
        {"Bubble", makeFrame<Look::Bubble>},
        {"BubbleJade", makeFrame<Look::BubbleJade>},
        {"RaiseMark", makeFrame<Look::RaiseMark>},
        {"CurrencyBox", makeFrame<Look::CurrencyBox>},
        {"EmptySlot", makeFrame<Look::EmptySlot>},
        {"Disc", makeFrame<Look::Disc>},
        {"Arrow", makeFrame<Look::Arrow>},
        {"StarOn", makeFrame<Look::StarOn>},
        {"StarOff", makeFrame<Look::StarOff>},
        {"StepOn", makeFrame<Look::StepOn>},
        {"StepOff", makeFrame<Look::StepOff>},
        {"LevelDisc", makeFrame<Look::LevelDisc>},
        {"CheckBoxOff", makeFrame<Look::CheckBoxOff>},
        {"CheckBoxOn", makeFrame<Look::CheckBoxOn>},
        {"Chevron", makeFrame<Look::Chevron>},
        {"Padlock", makeFrame<Look::Padlock>},
        {"SelectedFrame", makeFrame<Look::SelectedFrame>},
        {"ButtonFace", makeFrame<Look::ButtonSecondary>},
    };
    return all;
}

}  // namespace

void Layout::addElement(const std::string& name, Maker maker) { ownElements()[name] = std::move(maker); }

std::optional<LayoutWidget> makeLayoutWidget(LayoutElement& e, const Node& parent) {
    if (const auto known = elements().find(e.tag()); known != elements().end()) return known->second(e, parent);
    if (const auto own = ownElements().find(e.tag()); own != ownElements().end()) return LayoutWidget{own->second(e)};
    return std::nullopt;
}
