/*
 * Turns a layout element into a node, together with hints for placing it: the directions it fills,
 * its distances to the edges and its order. makeLayoutWidget() looks up the tag in the fixed table
 * elements() first, then among the makers registered with Layout::addElement(), and returns
 * nothing if neither has it. The functions in the table read their attributes through
 * LayoutElement, which reports bad values. Some also depend on the parent node or on neighbouring
 * XML elements, so for them the place in the layout matters as well as the attributes.
 */
#include "platform/LayoutWidgets.h"

#include <algorithm>
#include <map>

#include "platform/Application.h"
#include "platform/Art.h"
#include "platform/Canvas.h"
#include "platform/Device.h"
#include "platform/DrawnNodes.h"
#include "platform/Flow.h"
#include "platform/Grounds.h"
#include "platform/Input.h"
#include "platform/Layout.h"
#include "platform/Palette.h"
#include "platform/ScrollView.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "platform/Widgets.h"

namespace {

using NodePtr = std::shared_ptr<Node>;
using Make = LayoutWidget (*)(LayoutElement& e, const Node& parent);

// Created at the first call, so addElement() can run before main(), whatever the order in which
// the files are initialised. std::less<> lets find() take the tag as a string_view without
// building a string.
std::map<std::string, Layout::WidgetMaker, std::less<>>& ownElements() {
    static std::map<std::string, Layout::WidgetMaker, std::less<>> makers;
    return makers;
}

// ---------------------------------------------------------------- words

LayoutWidget makeText(LayoutElement& e, Font font, float size, const char* color, float indent = 0) {
    // The arguments are the defaults of one tag, and the attributes replace them. A Title, for
    // example, starts with Font::K and size 26.
    Label::Style style;
    style.indent = indent;
    style.font = e.choice<Font>("font", {"K", "S", "SB"}, font);
    style.size = e.limited("size", 200).value_or(size);
    style.color = e.color("color", color);
    style.width = e.number("wrap", 0);
    style.maxWidth = e.number("most", 0);
    style.lineHeight = e.number("line", 0);
    style.align = e.choice<Label::Align>("align", {"left", "center", "right"});
    style.even = e.flag("even");
    style.outline = e.number("outline", 0);
    style.shadow = e.number("shadow", 0);
    // If the sample contains no digit, the text can be a name. It is then shown without commas, because a player can
    // call himself 88888.
    const std::string sample = e.text("text");
    // "Li" makes the label exact, "x12" and an empty sample don't, and the attribute `exact`
    // overrides both. The sample is read with text() and not with sample(), so it decides this
    // even in an element that code will fill, where words() leaves it out.
    style.exact = e.flag("exact", !sample.empty() && sample.find_first_of("0123456789") == std::string::npos);
    auto label = std::make_shared<Label>(std::string(), style);
    label->setRichText(e.words());
    return {.node = label, .ownWidth = true, .ownHeight = true};
}

LayoutWidget makeHeading(LayoutElement& e, const Node&) {
    // The indent of 15 keeps the start of the line free for the mark, which is placed at the left
    // edge.
    LayoutWidget heading = makeText(e, Font::K, 17, "head", 15);
    // The mark is a child of the label, so it also moves when code sets a longer text.
    heading.node->add(std::make_shared<ThemeBox>(Look::HeadingMark)).setPlacement({.left = 0});
    return heading;
}

// ---------------------------------------------------------------- groups

LayoutWidget makeFlow(LayoutElement& e, Flow::Kind kind, float gap, Flow::Align align = Flow::Align::Center) {
    align = e.choice<Flow::Align>("align", {"start", "center", "end"}, align);
    // `columns` and `rowGap` are read for a Grid alone. On a Row or Column they stay unknown, so
    // checkAttributes() reports them instead of letting them pass without effect.
    const int columns = kind == Flow::Kind::Grid ? e.integer("columns", 2) : 1;
    auto flow = std::make_shared<Flow>(kind, e.number("gap", gap), columns, align);
    if (kind == Flow::Kind::Grid) flow->setRowGap(e.number("rowGap", gap));
    // A Row has its own width, a Column its own height, and a Grid both. The other direction is
    // left open here.
    return {.node = flow, .ownWidth = kind != Flow::Kind::Column, .ownHeight = kind != Flow::Kind::Row};
}

NodePtr makeGroup() {
    auto group = std::make_shared<Node>();
    group->setAnchorPoint({0.5f, 0.5f});
    return group;
}

LayoutWidget makeBody(LayoutElement& e, const Node&) {
    // Asks the XML and not the parent node, so Buttons count even if they stand after the Body and
    // have no node yet.
    const bool hasButtons = e.xml().parent().child("Buttons");
    return {.node = makeGroup(),
            .fillsWidth = true,
            .fillsHeight = true,
            .left = 16,
            .right = 16,
            .top = 62,
            .bottom = hasButtons ? 84 : 14};
}

// Returns the number of tabs in a group. If there are many, they are smaller.
int countTabs(pugi::xml_node group) {
    int count = 0;
    // A tab with times="3" counts as three, because it stands for three copies. max() makes a tab
    // with 0 or a negative number count as one.
    for (const pugi::xml_node tab : group.children()) count += std::max(1, tab.attribute("times").as_int(1));
    return count;
}
// Five tabs are many in Tabs, eight in another group. The functions for the groups take the gap
// from this and makeTab() takes the size, so the two change together.
bool hasManyTabs(pugi::xml_node group) {
    return countTabs(group) >= (std::string_view(group.name()) == "Tabs" ? 5 : 8);
}

LayoutWidget makeTabs(LayoutElement& e, const Node& parent) {
    LayoutWidget tabs = makeFlow(e, Flow::Kind::Row, hasManyTabs(e.xml()) ? 6 : 8, Flow::Align::End);
    // The title must already be in the parent when the tabs are made. With a title 90 wide the
    // tabs begin at 160, without one at 70.
    const Node* title = parent.find("title");
    tabs.left = 70 + (title ? title->getContentSize().width : 0);
    tabs.top = 8;
    return tabs;
}

LayoutWidget makeSideTabs(LayoutElement& e, const Node&) {
    LayoutWidget tabs = makeFlow(e, Flow::Kind::Column, hasManyTabs(e.xml()) ? 5 : 7);
    tabs.left = 16;
    tabs.top = 66;
    tabs.order = 1;  // the selected tab covers the edge of the tray beside it
    return tabs;
}

LayoutWidget makeButtons(LayoutElement& e, const Node&) {
    LayoutWidget buttons = makeFlow(e, Flow::Kind::Row, 32);
    // Normal buttons are 52 high, so they end 72 above the bottom. That is 12 below the Body,
    // which leaves 84 free if there are Buttons.
    buttons.bottom = 20;
    return buttons;
}

LayoutWidget makeTitleEnd(LayoutElement& e, const Node&) {
    constexpr float kHeight = 34;
    auto row = std::make_shared<Flow>(Flow::Kind::Row, e.number("gap", 10));
    // The height is fixed, while the width starts at 0, because the row is still empty.
    row->setContentSize({0, kHeight});
    return {.node = row, .ownWidth = true, .ownHeight = true, .right = 60, .top = 7, .order = 1};
}

// Inserts another layout.
LayoutWidget makeInclude(LayoutElement& e, const Node&) {
    const std::string file = e.text("layout");
    // Lists the files that are being inserted at this moment. It is static, so nested calls share
    // it: if b includes c and c includes b, the second b is found here and replaced by an empty
    // group, which ends the recursion. Two Includes of one file side by side are allowed, because
    // the first entry is removed before the second is added.
    static std::vector<std::string> open;
    if (std::ranges::count(open, file)) {
        e.reportProblem("includes itself");
        return {.node = makeGroup()};
    }
    open.push_back(file);
    // Also runs if load() throws an exception.
    const std::shared_ptr<void> closing(nullptr, [](void*) { open.pop_back(); });
    // A shared_ptr calls its deleter even for a null pointer, so `closing` removes the entry when
    // the function ends. That happens after load() has returned, so the file counts as open for
    // all of its contents.
    return {.node = Layout::load(file)};
}

// ---------------------------------------------------------------- elements that the player can tap

LayoutWidget makeButton(LayoutElement& e, const Node&) {
    const auto kind = e.choice<Button::Kind>("kind", {"primary", "secondary", "quiet"}, Button::Kind::Secondary);
    auto button = std::make_shared<Button>(e.words(), kind, e.flag("small") ? Size{82, 35} : Size{180, 52});
    if (e.flag("disabled")) button->setEnabledLook(false);
    if (const std::string price = e.text("price"); !price.empty()) {
        // For "ingot:76", the icon is the drawing `ingot` and the price "76". Without a colon,
        // substr() takes the whole value as the icon's name, and the price stays empty after the
        // report.
        const size_t colon = price.find(':');
        const auto icon = Theme::drawing(price.substr(0, colon));
        if (!icon || colon == std::string::npos) e.reportProblem("price=\"" + price + "\" should be like ingot:76");
        // The value has been checked before this line, so a mistake in a sample price is reported
        // even if code will fill the button and the sample isn't shown.
        if (!e.isFilledByCode()) button->setPrice(icon, colon == std::string::npos ? "" : price.substr(colon + 1));
    }
    return {button};
}

LayoutWidget makeRoundButton(LayoutElement& e, const Node&) {
    // The order must match the words in choice() below, which turns the position of a word into
    // the value.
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
    // Returns before the disc is built, so the help button is a single picture without a disc or a
    // sign.
    if (kind == Help) return {std::make_shared<Sprite>(Theme::entryButton(Theme::Tile::System, "助", 17))};
    const float size = kind == Plus || kind == Minus ? 32 : 36;
    auto disc = std::make_shared<ButtonFace>(Look::Disc, Size{size, size});
    disc->countEachClick();
    auto& sign = disc->add(std::make_shared<ThemeBox>(kind == Plus    ? Look::PlusSign
                                                      : kind == Minus ? Look::MinusSign
                                                                      : Look::Arrow));
    sign.setPosition(size / 2, size / 2);
    // Left, up and down share one picture with right, which isn't turned: the arrow points right
    // by itself. Plus and minus also get 0.
    sign.setRotation(kind == Left ? 180 : kind == Up ? -90 : kind == Down ? 90 : 0);
    return {disc};
}

LayoutWidget makeEntryButton(LayoutElement& e, const Node&) {
    const auto tile = e.choice<Theme::Tile>("kind", {"feature", "activity", "system"});
    const std::string caption = e.words();
    return {std::make_shared<EntryButton>(tile, e.text("character"), caption, e.limited("radius", 200).value_or(25))};
}

LayoutWidget makeTab(LayoutElement& e, TabButton::Kind kind) {
    // Asks about the parent element, so each tab comes to the same result as its group.
    const bool isSmall = hasManyTabs(e.xml().parent());
    // A Segment has one size. The other kinds get a fixed size in a crowded group and an empty
    // Size otherwise.
    const Size size = kind == TabButton::Kind::Segment ? Size{74, 30}
                      : !isSmall                       ? Size{}
                      : kind == TabButton::Kind::Top   ? Size{88, 40}
                                                       : Size{92, 48};
    auto tab = std::make_shared<TabButton>(e.words(), kind, size);
    tab->setLight(e.flag("light"));
    // `locked` is read for a SideTab alone, because && stops before flag() for the other kinds. On
    // those, checkAttributes() reports the attribute.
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

// Puts the cursor into the input a moment after it has appeared, as if the player had clicked on it. Before, the second
// click of a double click would end the focus again. If typing opens a keyboard on the screen, the player must tap on
// the input himself, because the keyboard covers a part of the dialog.
void focusSoon(TextInput& input) {
    // The lambda holds a plain reference, so it must not run after the input is gone. For this
    // reason the timer is set on the input itself and not on another node.
    input.setTimer(ClickGuard::kPause, [&input] {
        // Tested when the timer runs and not when it is set, because the player can have chosen
        // another input in the meantime.
        const bool isFree = !Application::instance().input().focus() && !Device::hasScreenKeyboard();
        // A dialog that closes has already removed the touch handlers.
        if (isFree && input.hasTouch() && input.isShown()) input.getTouch()->onEnded({});
    });
}

LayoutWidget makeInput(LayoutElement& e, const Node&) {
    auto input = std::make_shared<TextInput>(Size{240, 40}, e.words());
    input->setMaxLength(e.integer("length", 0));
    input->setPassword(e.flag("password"));
    input->setCentered(e.flag("centered"));
    // Read with text() and not with sample(), so the value is also kept in an input that has a
    // name.
    input->setString(e.text("value"));
    if (e.flag("focused")) focusSoon(*input);
    return {input};
}

// ---------------------------------------------------------------- elements that show data or pictures

LayoutWidget makeBar(LayoutElement& e, const Node&) {
    const auto kind = e.choice<ProgressBar::Kind>("kind", {"jade", "life", "time"});
    auto bar = std::make_shared<ProgressBar>(Size{250, 14}, kind);
    bar->setMirrored(e.flag("mirrored"));
    // Both values are samples. In a bar with a name they are 0 until code sets them, so the game
    // doesn't start with invented progress.
    bar->setPercent(static_cast<float>(e.integerSample("percent")));
    bar->setPlanned(static_cast<float>(e.integerSample("planned")));
    return {bar};
}

LayoutWidget makeRing(LayoutElement& e, const Node&) {
    auto ring = std::make_shared<ProgressRing>(56.f, colorOf(e.color("color", "jade2")), e.number("line", 5));
    // Unlike the values of a Bar, this is no sample and also stays in a ring with a name.
    ring->setPercent(e.number("percent", 0));
    return {ring};
}

LayoutWidget makeScrollView(LayoutElement& e, const Node& parent) {
    constexpr float kRim = 5;
    // Only the direct parent counts. The distance of 8 is the sum of kRim, 5, and the default
    // padding in a tray, 3, so a change to one of them moves the first row.
    const bool isInTray = dynamic_cast<const Tray*>(&parent);  // the first row is then 8 below the edge of the tray
    const auto direction = e.choice<ScrollView::Direction>("direction", {"vertical", "horizontal", "both"});
    auto view = std::make_shared<ScrollView>(Size{}, direction);
    // Kept in a variable because it is also the default of `rowGap`: `gap` alone sets both
    // distances.
    const float gap = e.number("gap", isInTray ? 6 : 0);
    view->setGap(gap);
    view->setRowGap(e.number("rowGap", gap));
    view->setColumns(e.integer("columns", 1));
    view->setPadding(e.number("padding", isInTray ? 3 : 0));
    view->setHintEnabled(e.flag("hint", true));
    LayoutWidget widget{.node = view, .fillsWidth = true, .fillsHeight = true};
    // Keeps the view 5 away from the upper and lower edge of the tray, so rows are cut off before
    // they reach its rim.
    if (isInTray) widget.top = widget.bottom = kRim;
    return widget;
}

LayoutWidget makeImage(LayoutElement& e, const Node&) {
    auto image = std::make_shared<Sprite>();
    // makeBackground() calls this function too, so the tag decides the default: a Background
    // without `drawing` shows "dawn", an Image has no drawing.
    const std::string name = e.text("drawing", e.tag() == "Background" ? "dawn" : "");
    // An empty name isn't a mistake, because the picture can come from `file` instead. Only a name
    // that the theme doesn't have is reported.
    const auto drawing = name.empty() ? nullptr : Theme::drawing(name);
    if (!name.empty() && !drawing) e.reportProblem("drawing=\"" + name + "\" names no picture of the theme");
    image->setImage(e.text("file"), drawing);
    // In an element with a name, heroes and items are samples, which the game shows only after code has set them. Other
    // pictures are visible from the beginning.
    if (e.isFilledByCode() && Theme::isSample(name)) image->setTexture(nullptr);
    return {image};
}

LayoutWidget makeBackground(LayoutElement& e, const Node& parent) {
    LayoutWidget background = makeImage(e, parent);
    // The cast holds because makeImage() puts a Sprite into the node. cover() gets the size that
    // the parent has now, so the parent needs its size before its Background is made.
    static_cast<Sprite&>(*background.node).cover(parent.getContentSize());
    background.fillsWidth = background.fillsHeight = true;
    return background;
}

// A missing file is reported, but its name is returned all the same, so the callers build their
// node in either case.
std::string artOf(LayoutElement& e, const std::string& otherwise) {
    std::string art = e.text("art", otherwise.c_str());
    if (!Art::exists(art)) e.reportProblem("art=\"" + art + "\" is no file in data/art");
    return art;
}

LayoutWidget makeArt(LayoutElement& e, const Node&) {
    const std::string art = artOf(e, e.text("name"));  // by default, the name is also the name of the file
    const Art::Picture picture{art, e.text("tones"), e.limited("scale", 16).value_or(1), e.flag("mirrored")};
    return {.node = std::make_shared<Art>(picture), .isPainted = true};
}

LayoutWidget makeField(LayoutElement& e, const Node&) {
    auto field = std::make_shared<Field>(artOf(e, "field"));
    field->setAnchorPoint({0.5f, 0.5f});
    return {.node = field, .fillsWidth = true, .fillsHeight = true};
}

LayoutWidget makeColorLayer(LayoutElement& e, const Node&) {
    auto layer = std::make_shared<ColorLayer>(colorOf(e.color("color", "000000")), e.number("opacity", 255));
    layer->setAnchorPoint({0.5f, 0.5f});
    return {.node = layer, .fillsWidth = true, .fillsHeight = true};
}

// ---------------------------------------------------------------- simple frames, and the table of elements

template <Look look>
LayoutWidget makeFrame(LayoutElement&, const Node&) {
    // The look is a template argument, so each frame is a plain function that fits the pointer
    // type Make. A lambda that captures the look wouldn't convert to it.
    return {std::make_shared<ThemeBox>(look)};
}
template <Look look>
LayoutWidget makeGround(LayoutElement&, const Node&) {  // as large as its parent
    return {.node = std::make_shared<ThemeBox>(look), .fillsWidth = true, .fillsHeight = true};
}
template <Look look>
LayoutWidget makeLine(LayoutElement&, const Node&) {
    return {.node = std::make_shared<ThemeBox>(look), .fillsWidth = true};
}

// A selected card has a brighter rim.
LayoutWidget makeCard(LayoutElement& e, const Node& parent) {
    // Starts from the ordinary ground and adds the rim as a child, so both kinds of card have the
    // same node and the same placement.
    LayoutWidget card = makeGround<Look::Card>(e, parent);
    if (!e.flag("selected")) return card;
    const auto paint = [](Canvas& canvas, Size size) {
        // Moved in by half a unit on each side: on a card 100 wide, the line runs from 0.5 to 99.5
        // and not along the very edge.
        canvas.roundBox(0.5f, 0.5f, size.width - 1, size.height - 1, 5);
        canvas.stroke(Palette::bronze2, 1.5f);
    };
    card.node->add(std::make_shared<DrawnGround>("card-rim", paint)).setPlacement({0, 0, 0, 0, {}});
    return card;
}

// Built at the first call and not changed afterwards; tags added at run time are kept in
// ownElements(). The lambdas must not capture anything, because the table stores plain function
// pointers.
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
        {"TitleEnd", makeTitleEnd},
        {"Segments",
         [](LayoutElement&, const Node&) {
             return LayoutWidget{.node = std::make_shared<Segments>(), .ownWidth = true, .ownHeight = true};
         }},

        {"Panel",
         [](LayoutElement&, const Node&) {
             return LayoutWidget{
                 .node = std::make_shared<Panel>(), .name = "bg", .fillsWidth = true, .fillsHeight = true};
         }},
        {"TitleBar",
         [](LayoutElement& e, const Node&) {
             // isFilledByCode() is also true for a TitleBar without a name, so words() drops a
             // `text` here unless samples are shown. A title that should stay needs a `key`.
             return LayoutWidget{
                 .node = std::make_shared<TitleBar>(e.words(), e.flag("centered")), .fillsWidth = true, .top = 0};
         }},
        {"Include", makeInclude},
        {"Tray",
         [](LayoutElement&, const Node&) {
             return LayoutWidget{.node = std::make_shared<Tray>(), .fillsWidth = true, .fillsHeight = true};
         }},
        {"Empty",
         [](LayoutElement& e, const Node&) {
             // The three texts differ in an element with a name: words() drops a sample, while
             // phrase() and text() still return their values.
             return LayoutWidget{.node = std::make_shared<EmptyState>(e.words(), e.phrase("note"), e.text("for")),
                                 .order = 1};
         }},
        {"Strip", makeGround<Look::Strip>},
        {"ListRow",
         [](LayoutElement& e, const Node&) {
             const Look look = e.flag("selected") ? Look::ListRowSelected : Look::ListRow;
             return LayoutWidget{.node = std::make_shared<ThemeBox>(look), .fillsWidth = true};
         }},
        {"Card", makeCard},
        {"Divider", makeLine<Look::Divider>},
        {"ColorLayer", makeColorLayer},

        {"Button", makeButton},
        {"CloseButton",
         [](LayoutElement&, const Node&) {
             // The name is given here, as for Panel and RedDot, so the layout doesn't have to
             // repeat it for each one.
             return LayoutWidget{
                 .node = std::make_shared<ThemeBox>(Look::CloseDisc), .name = "close", .right = 11, .top = 7};
         }},
        {"RoundButton", makeRoundButton},
        {"EntryButton", makeEntryButton},
        {"Tab", [](LayoutElement& e, const Node&) { return makeTab(e, TabButton::Kind::Top); }},
        {"SideTab", [](LayoutElement& e, const Node&) { return makeTab(e, TabButton::Kind::Side); }},
        {"Segment", [](LayoutElement& e, const Node&) { return makeTab(e, TabButton::Kind::Segment); }},
        {"CheckBox", makeCheckBox},
        {"Slider", makeSlider},
        {"Input", makeInput},

        {"Bar", makeBar},
        {"Ring", makeRing},
        {"ScrollView", makeScrollView},
        {"PageView",
         [](LayoutElement&, const Node&) {
             return LayoutWidget{.node = std::make_shared<PageView>(), .fillsWidth = true, .fillsHeight = true};
         }},
        {"Image", makeImage},
        {"Background", makeBackground},
        {"Art", makeArt},
        {"Field", makeField},
        {"RedDot",
         [](LayoutElement&, const Node&) {
             // The negative distances move the dot 1 beyond the right edge and 2 above the top, so
             // it sits across the corner. TakeOff does the same with 7 and 8.
             return LayoutWidget{
                 .node = std::make_shared<ThemeBox>(Look::RedDot), .name = "hongdian", .right = -1, .top = -2};
         }},
        {"TakeOff",
         [](LayoutElement&, const Node&) {
             auto cross = std::make_shared<ThemeBox>(Look::TakeOff);
             cross->setCareful();
             return LayoutWidget{.node = cross, .right = -7, .top = -8, .order = 1};
         }},

        {"Tip", makeFrame<Look::Tip>},
        {"Glow", makeFrame<Look::Glow>},
        {"Stripe", makeLine<Look::RankEven>},
        {"Cloud", makeFrame<Look::Cloud>},
        {"PowerStrip", makeFrame<Look::PowerStrip>},
        {"StripMark", makeFrame<Look::StripMark>},
        {"StripMarkReady", makeFrame<Look::StripMarkReady>},
        {"Shelf", makeFrame<Look::Shelf>},
        {"Plate", makeFrame<Look::Plate>},
        {"Bubble", makeFrame<Look::Bubble>},
        {"BubbleJade", makeFrame<Look::BubbleJade>},
        {"Speech", makeFrame<Look::Speech>},
        {"SpeechOwn", makeFrame<Look::SpeechOwn>},
        {"SpeechSystem", makeFrame<Look::SpeechSystem>},
        {"Paper", makeGround<Look::Paper>},
        {"Letter", makeGround<Look::Letter>},
        {"RaiseMark", makeFrame<Look::RaiseMark>},
        {"CurrencyBox", makeFrame<Look::CurrencyBox>},
        {"GapCard", makeFrame<Look::GapCard>},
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
        {"ButtonFace",
         [](LayoutElement&, const Node&) { return LayoutWidget{std::make_shared<ButtonFace>(Look::ButtonSecondary)}; }},
    };
    return all;
}

}  // namespace

void Layout::addElement(const std::string& name, Maker maker, bool grows) {
    // Wraps a maker that returns a bare node, so that ownElements() holds one kind of function.
    // `grows` applies to both directions; a maker that needs just one of them, or margins, has to
    // use the overload with WidgetMaker.
    addElement(name, [make = std::move(maker), grows](LayoutElement& e) {
        return LayoutWidget{.node = make(e), .ownWidth = grows, .ownHeight = grows};
    });
}

// A second call with the same name replaces the first maker. A tag in elements() can't be replaced
// this way, because makeLayoutWidget() looks there first.
void Layout::addElement(const std::string& name, WidgetMaker maker) { ownElements()[name] = std::move(maker); }

std::optional<LayoutWidget> makeLayoutWidget(LayoutElement& e, const Node& parent) {
    if (const auto known = elements().find(e.tag()); known != elements().end()) return known->second(e, parent);
    // These makers get the element but not the parent, so unlike the functions in the table they
    // can't adapt to the node around them.
    if (const auto own = ownElements().find(e.tag()); own != ownElements().end()) return own->second(e);
    return std::nullopt;
}
