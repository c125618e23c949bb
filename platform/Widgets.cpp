/*
 * Builds buttons, tabs, bars, sliders and text inputs from boxes, labels and sprites. The
 * setContentSize methods here also move child nodes, so a constructor that calls one creates the
 * nodes first. Button, Slider and TextInput store what a setter receives and derive their look
 * from it again in refresh(); ProgressBar does this in setPercent(). Slider asks its handler
 * before it takes a value from a touch, while CheckBox and TextInput tell theirs after the change.
 */
#include "platform/Widgets.h"

#include <pango/pango.h>

#include <algorithm>
#include <utility>

#include "platform/Application.h"
#include "platform/Device.h"
#include "platform/Flow.h"
#include "platform/Palette.h"
#include "platform/Sprite.h"
#include "platform/Utf8.h"

namespace {
// The position depends on the parent's size at this moment, so every setContentSize below calls
// this again.
void center(Node& child, const Node& parent, Vec shift = {}) {
    const Size size = parent.getContentSize();
    child.setPosition(Vec{size.width / 2, size.height / 2} + shift);
}
constexpr Vec kMiddle{0.5f, 0.5f};
}  // namespace

// ---------------------------------------------------------------- buttons

Button::Button(std::string text, Kind kind, Size size)
    : m_kind(kind),
      m_box(std::make_shared<ThemeBox>(Look::ButtonSecondary, size)),
      m_label(std::make_shared<Label>(std::move(text), Label::Style{.font = Font::K, .size = 20})) {
    setAnchorPoint(kMiddle);
    setCareful();
    m_face = std::make_shared<Flow>(Flow::Kind::Row, 6);
    m_face->setAnchorPoint(kMiddle);
    m_face->addChild(m_label);
    addChild(m_box);
    addChild(m_face);
    setContentSize(size);
    refresh();
}

void Button::setString(const std::string& text) { m_label->setString(text); }
void Button::setKind(Kind kind) {
    m_kind = kind;
    refresh();
}
void Button::setEnabledLook(bool enabled) {
    m_enabled = enabled;
    refresh();
}

void Button::setPayable(bool payable) {
    if (std::exchange(m_payable, payable) != payable) refresh();
}

void Button::setContentSize(Size size) {
    Node::setContentSize(size);
    m_box->setContentSize(size);
    center(*m_box, *this);
    center(*m_face, *this, {0, 1.5f});  // the centre of the button's face, which is 3 less high than the button
    // The style is read, changed and set again, so that the colour and the shadow from refresh()
    // stay.
    Label::Style style = m_label->getStyle();
    style.size = size.height < 42 ? 18 : 20;
    m_label->setStyle(style);
}

void Button::setPrice(std::shared_ptr<Texture> icon, const std::string& amount) {
    // The first call creates the icon and the amount, and later calls use them again. A null icon
    // hides both, and hasPrice() is false again.
    if (!m_icon) {
        m_icon = std::make_shared<Sprite>();
        m_amount = std::make_shared<Label>("", Label::Style{.font = Font::SB, .size = 18});
        m_amount->setName("price");
        m_face->addChild(m_icon);
        m_face->addChild(m_amount);
    }
    // Both visibilities must be set before the move below, which leaves the icon null.
    m_icon->setVisible(icon != nullptr);
    m_amount->setVisible(icon != nullptr);
    m_icon->setTexture(std::move(icon));
    m_icon->setFixedSize({24, 24});
    m_amount->setString(amount);
    refresh();
}

// One caption for all buttons. While it is empty, no button counts as a claim button. Without that
// test, starts_with would be true for every text.
static std::string g_claimCaption;
void Button::setClaimCaption(std::string caption) { g_claimCaption = std::move(caption); }
bool Button::isCareful() const {
    const bool isClaim = !g_claimCaption.empty() && getString().starts_with(g_claimCaption);
    // With the caption "Claim", a button "Claim all" isn't careful unless it shows a price.
    return Node::isCareful() && (!isClaim || hasPrice());
}
// Buttons with setCareful(false) don't repeat by themselves, because their next click can mean something else.
bool Button::countsEachClick() const {
    // Asks Node::isCareful() and not the override above, so a primary claim button without a price
    // can still count each click.
    return Node::countsEachClick() || (m_kind == Kind::Primary && Node::isCareful() && !hasPrice());
}
bool Button::hasPrice() const { return m_icon && m_icon->isVisible(); }

void Button::refresh() {
    const bool enabled = looksEnabled();
    const Look look = !enabled                    ? Look::ButtonDisabled
                      : m_kind == Kind::Primary   ? Look::ButtonPrimary
                      : m_kind == Kind::Secondary ? Look::ButtonSecondary
                                                  : Look::ButtonQuiet;
    m_box->setLook(look);
    Label::Style style = m_label->getStyle();
    style.color = !enabled ? "text2" : m_kind == Kind::Primary ? "lit" : m_kind == Kind::Secondary ? "paperInk" : "A0";
    style.shadow = enabled && m_kind == Kind::Primary ? 1 : 0;
    style.shadowColor = rgb(0x460E06);
    m_label->setStyle(style);
    // The icon and the amount are created together, so one test is enough. The constructor calls
    // this before they exist.
    if (!m_icon) return;
    m_icon->setOpacity(enabled ? 255 : 140);
    m_amount->setColorId(style.color);
}

TitleBar::TitleBar(std::string text, bool isCentered) : ThemeBox(Look::TitleBar) {
    auto title = std::make_shared<Label>(
        std::move(text), Label::Style{.font = Font::K, .size = 26, .shadow = 1.5f, .shadowColor = rgb(0x280804)});
    title->setName("title");
    if (isCentered) {
        auto row = std::make_shared<Flow>(Flow::Kind::Row, 20);
        row->setAnchorPoint(kMiddle);
        row->addChild(std::make_shared<ThemeBox>(Look::TitleMark));
        row->addChild(title);
        row->addChild(std::make_shared<ThemeBox>(Look::TitleMark));
        addChild(m_middle = row);
    } else {
        title->setAnchorPoint({0, 0.5f});
        title->setPosition(30, getContentSize().height / 2);
        addChild(title);
    }
}

void TitleBar::setContentSize(Size size) {
    ThemeBox::setContentSize(size);
    if (m_middle) center(*m_middle, *this);
}

// Builds one of the two complete appearances of the tab. The tab switches between them by
// visibility, so texts and sizes must be set on both.
TabButton::Look TabButton::makeLook(const char* name, ::Look look, const Label::Style& style, const std::string& text) {
    Look made{std::make_shared<Node>(), std::make_shared<ThemeBox>(look), std::make_shared<Label>(text, style)};
    made.node->setName(name);
    made.node->addChild(made.box);
    made.node->addChild(made.label);
    addChild(made.node);
    return made;
}

TabButton::TabButton(std::string text, Kind kind, Size size) : m_kind(kind) {
    // The rows are read by the number of the Kind, so they must have the order of the enum. ::Look
    // is the look of a ThemeBox, while Look inside this class is a struct with a node, a box and a
    // label.
    struct {
        ::Look normal, light;
        float size;
        const char* color;
    } const kLooks[] = {{::Look::TabNormal, ::Look::TabLight, 20, "A0"},
                        {::Look::SideTabNormal, ::Look::SideTabLight, 20, "A0"},
                        {::Look::SegmentLight, ::Look::SegmentLight, 18, "New3"}};
    const auto& look = kLooks[static_cast<int>(kind)];
    setAnchorPoint(kMiddle);
    m_normal = makeLook("normal", look.normal, {.font = Font::K, .size = look.size, .color = look.color}, text);
    m_light = makeLook("light", look.light, {.font = Font::K, .size = look.size, .color = "paperInk"}, text);
    m_normal.box->setVisible(kind != Kind::Segment);  // an unselected segment has no background of its own
    m_padlock = std::make_shared<ThemeBox>(::Look::Padlock);
    m_padlock->setVisible(false);
    m_normal.node->addChild(m_padlock);
    setContentSize(size == Size{} ? m_light.box->getContentSize() : size);
    setLight(false);
}

void TabButton::setString(const std::string& text) {
    m_light.label->setString(text);
    m_normal.label->setString(text);
}

void TabButton::setLight(bool light) {
    m_light.node->setVisible(light);
    m_normal.node->setVisible(!light);
}

void TabButton::setLocked(bool locked) {
    m_padlock->setVisible(locked);
    m_normal.label->setColorId(locked ? "Gray" : "A0");
}

void TabButton::setContentSize(Size size) {
    Node::setContentSize(size);
    for (const Look* look : {&m_light, &m_normal}) {
        look->node->setContentSize(size);
        look->box->setContentSize(size);
        center(*look->box, *this);
        center(*look->label, *this,
               m_kind == Kind::Top    ? Vec{0, -2}
               : m_kind == Kind::Side ? Vec{look == &m_light ? 5.f : 2.f, 0}
                                      : Vec{});
    }
    m_padlock->setPosition(size.width - 13, 14);
}

EntryButton::EntryButton(Theme::Tile tile, const std::string& character, const std::string& caption, float radius)
    : m_icon(std::make_shared<Sprite>(Theme::entryButton(tile, character, radius))),
      m_padlock(std::make_shared<ThemeBox>(Look::Padlock)),
      m_caption(
          std::make_shared<Label>(caption, Label::Style{.font = Font::SB, .size = 16, .color = "lit", .outline = 2})) {
    setAnchorPoint(kMiddle);
    setContentSize({2 * radius, 2 * radius});
    center(add(m_icon), *this);
    center(add(m_caption), *this, {0, -radius - 11});
    // 0.7 is about the sine and cosine of 45 degrees, so the padlock sits on the rim at the lower
    // right. For a radius of 25 it is moved by 17.5 in both directions.
    center(add(m_padlock), *this, Vec{0.7f, -0.7f} * radius);
    m_icon->setName("icon");
    m_caption->setName("caption");
    m_padlock->setVisible(false);
}

void EntryButton::setLocked(bool locked) {
    m_icon->setGray(locked);
    m_caption->setColorId(locked ? "Gray" : "lit");
    m_padlock->setVisible(locked);
}

CheckBox::CheckBox(std::string text)
    : m_on(std::make_shared<ThemeBox>(Look::CheckBoxOn)), m_off(std::make_shared<ThemeBox>(Look::CheckBoxOff)) {
    setAnchorPoint(kMiddle);
    auto label = std::make_shared<Label>(std::move(text), Label::Style{.size = 16});
    const float width = label->getContentSize().width;
    // The box takes 24 and the text begins at 30, so a text 50 wide gives a width of 80. Without a
    // text, just the box remains.
    setContentSize({width > 0 ? 30 + width : 24, 24});
    m_on->setName("gouxuan");
    m_off->setName("weigouxuan");
    for (const auto& box : {m_off, m_on}) {
        box->setPosition(12, 12);
        addChild(box);
    }
    label->setAnchorPoint({0, 0.5f});
    label->setPosition(30, 12);
    addChild(label);
    setSelected(false);
    setTouch({.onEnded =
                  [this](const Touch&) {
                      // The new state is set first, so it already applies when the handler runs. A
                      // call of setSelected() from code doesn't reach the handler.
                      setSelected(!m_selected);
                      if (m_handler) m_handler(m_selected);
                  },
              .isScale = false});
}

void CheckBox::setSelected(bool selected) {
    m_selected = selected;
    m_on->setVisible(selected);
    m_off->setVisible(!selected);
}

// ---------------------------------------------------------------- bars

ProgressBar::ProgressBar(Size size, Kind kind)
    : m_ground(std::make_shared<ThemeBox>(Look::BarGround)),
      m_fill(std::make_shared<ThemeBox>(Look::BarJade)),
      m_plan(std::make_shared<ThemeBox>(Look::BarPlanned)),
      m_edge(std::make_shared<ColorLayer>(rgb(0xFFFAEB), 217)) {
    setAnchorPoint(kMiddle);
    addChild(m_ground);
    addChild(m_fill);
    addChild(m_plan);
    m_plan->setAnchorPoint({0, 0.5f});
    addChild(m_edge);
    m_fill->setAnchorPoint({0, 0.5f});
    setKind(kind);
    setContentSize(size);
}

void ProgressBar::setKind(Kind kind) {
    constexpr Look kFills[] = {Look::BarJade, Look::BarLife, Look::BarTime};
    m_fill->setLook(kFills[static_cast<int>(kind)]);
}

void ProgressBar::setContentSize(Size size) {
    Node::setContentSize(size);
    m_ground->setContentSize(size);
    center(*m_ground, *this);
    setPercent(m_percent);
}

// Lays out the fill, its edge and the planned part, also after a change of the size, the plan or
// the mirroring. The parts keep a margin of 2. In a bar of 200 x 10 at 50 percent, the fill is 98
// x 6 and reaches from 2 to 100.
void ProgressBar::setPercent(float percent) {
    m_percent = std::clamp(percent, 0.f, 100.f);
    const Size size = getContentSize();
    const float height = size.height - 4, share = m_percent / 100;
    // The fill is at least as wide as it is high, so a tiny share can still be seen.
    const float width = std::max(height, (size.width - 4) * share);
    m_fill->setVisible(m_percent > 0);
    m_fill->setContentSize({width, height});
    m_fill->setPosition(2, size.height / 2);
    m_edge->setVisible(share < 1 && share > 0.03f);
    m_edge->setContentSize({1.5f, height - 1});
    m_edge->setPosition(width - 2, 2.5f);
    constexpr float kGap = 1.5f;
    // The planned share counts from the start of the bar, not from the end of the fill. With 75
    // planned in a bar 200 wide at 50 percent, the part reaches from 101.5 to 149. If the plan
    // isn't above the current share, the end lies before the beginning and the part is hidden.
    const float begin = 2 + (m_percent > 0 ? width + kGap : 0), end = 2 + (size.width - 4) * m_planned / 100;
    m_plan->setVisible(end - begin >= 1);
    if (m_plan->isVisible()) {
        m_edge->setVisible(false);
        m_plan->setContentSize({end - begin, height});
        m_plan->setPosition(begin, size.height / 2);
    }
    // The code above has just placed the visible parts for a bar that fills from the left, so they
    // are turned round once and not back again. A fill from 2 to 100 in a bar 200 wide then lies
    // from 100 to 198.
    if (!m_mirrored) return;
    for (Node* part : std::initializer_list<Node*>{m_fill.get(), m_plan.get(), m_edge.get()})
        part->setPositionX(size.width - part->getPositionX() - part->getContentSize().width);
}

void ProgressBar::setMirrored(bool mirrored) {
    m_mirrored = mirrored;
    setPercent(m_percent);
}

void ProgressBar::setPlanned(float percent) {
    m_planned = std::clamp(percent, 0.f, 100.f);
    setPercent(m_percent);
}

void ProgressBar::runTo(float percent, float time) {
    // Ends an earlier run, so that two of them don't set the percentage in turn. A direct
    // setPercent() doesn't end a run, and its next step overwrites the value.
    stopAllActions();
    const float from = m_percent;
    runAction(
        tween(time, [this, from, percent](float t) { setPercent(from + (percent - from) * t); }).eased(Ease::SineOut));
}

Slider::Slider(Size size)
    : m_bar(std::make_shared<ProgressBar>(Size{size.width, 10})), m_knob(std::make_shared<ThemeBox>(Look::SliderKnob)) {
    setAnchorPoint(kMiddle);
    addChild(m_bar);
    addChild(m_knob);
    setContentSize(size);
    setTouch({.onBegan =
                  [this](const Touch& touch) {
                      slideTo(touch.location);
                      return true;
                  },
              .onMoved = [this](const Touch& touch) { slideTo(touch.location); },
              .isScale = false});
}

void Slider::setContentSize(Size size) {
    Node::setContentSize(size);
    m_bar->setContentSize({size.width, 10});
    center(*m_bar, *this);
    refresh();
}

void Slider::setValue(float value) {
    m_value = std::clamp(value, 0.f, 1.f);
    refresh();
}

void Slider::slideTo(Vec world) {
    // The knob moves between 5 and the width minus 5, so in a slider 210 wide, x = 105 gives 0.5.
    // refresh() uses the same range the other way round.
    const float wanted = std::clamp((convertToNodeSpace(world).x - 5) / (getContentSize().width - 10), 0.f, 1.f);
    // The handler receives the wanted value and returns the one to use, which setValue() limits to
    // 0 to 1 and refresh() raises to the minimum. setValue() itself doesn't call the handler.
    setValue(m_handler ? m_handler(wanted) : wanted);
}

void Slider::refresh() {
    m_value = std::max(m_value, m_min);
    // With a minimum, the bar shows the minimum as filled and the rest of the value as planned. A
    // minimum of 0.3 and a value of 0.7 give a fill of 30 percent and a planned part up to 70.
    m_bar->setPercent((m_min > 0 ? m_min : m_value) * 100);
    m_bar->setPlanned(m_min > 0 ? m_value * 100 : 0);
    m_knob->setPosition(5 + (getContentSize().width - 10) * m_value, getContentSize().height / 2);
}

void Slider::setMin(float min) {
    m_min = std::clamp(min, 0.f, 1.f);
    refresh();
}

// ---------------------------------------------------------------- text input

TextInput::TextInput(Size size, std::string hint)
    : m_hint(std::move(hint)),
      m_box(std::make_shared<ThemeBox>(Look::Input)),
      m_label(std::make_shared<Label>()),
      m_caretLine(std::make_shared<ColorLayer>(Palette::jade2)) {
    setAnchorPoint(kMiddle);
    setClipping(true);
    addChild(m_box);
    addChild(m_label);
    addChild(m_caretLine);
    setContentSize(size);
    setTouch({.onEnded =
                  [this](const Touch&) {
                      // This comes first, because the refresh in focus() ends a selection. The
                      // selection then lets the next key replace a text that was set by code.
                      focus();
                      if (!m_isTyped) selectLine();
                  },
              .isScale = false});
}

TextInput::~TextInput() {
    // An input that was never on the screen is never removed from it, so its focus must end here.
    if (m_hasFocus) Application::instance().input().setFocus(nullptr);
}

void TextInput::setContentSize(Size size) {
    Node::setContentSize(size);
    m_box->setContentSize(size);
    center(*m_box, *this);
    refresh();
}

void TextInput::setString(std::string text) {
    // A text from code counts as not typed. It is neither shortened to m_maxLength nor reported to
    // m_onChange.
    m_text = Fonts::clean(text);
    m_caret = m_text.size();
    m_isTyped = false;
    refresh();
}
void TextInput::setHint(std::string hint) {
    m_hint = std::move(hint);
    refresh();
}
void TextInput::setPassword(bool password) {
    m_isPassword = password;
    refresh();
}
void TextInput::setCentered(bool centered) {
    m_isCentered = centered;
    refresh();
}

void TextInput::focus() {
    m_hasFocus = true;
    Application::instance().input().setFocus(this);
    refresh();
}

namespace {
bool hasSeveralLines(const TextInput& input) { return input.getContentSize().height >= 60; }

// Collects in the order of the children, which becomes the order of the Tab key. Hidden nodes are
// left out with everything below them.
void collectInputs(Node& node, std::vector<TextInput*>& inputs) {
    if (!node.isVisible()) return;
    if (auto* input = dynamic_cast<TextInput*>(&node)) inputs.push_back(input);
    for (const auto& child : node.getChildren()) collectInputs(*child, inputs);
}
}  // namespace

// Selects the text if it has one line. A text of several lines isn't selected, because the next key would delete all of
// it.
void TextInput::selectLine() { refresh(!m_text.empty() && !hasSeveralLines(*this)); }

// Moves the focus to the next text input in the smallest group around this one that contains several of them, and
// selects its text.
void TextInput::focusNext() {
    std::vector<TextInput*> inputs;
    for (Node* group = getParent(); group && inputs.size() < 2; group = group->getParent()) {
        // The larger group contains the inputs of the smaller one again, so the list begins anew.
        inputs.clear();
        collectInputs(*group, inputs);
    }
    if (inputs.size() < 2) return;
    const auto self = std::ranges::find(inputs, this);  // the end if this input has been hidden
    TextInput& next = self == inputs.end() || self + 1 == inputs.end() ? *inputs.front() : **(self + 1);
    next.focus();
    next.selectLine();
}

void TextInput::onFocusLost() {
    m_hasFocus = false;
    refresh();
}

// Typing, deleting and pasting all come through here. The caret is a position in bytes. The
// handler is called last, when the text and its display are up to date.
void TextInput::change(std::string text, size_t caret) {
    m_text = std::move(text);
    m_caret = caret;
    m_isTyped = true;
    refresh();
    if (m_onChange) m_onChange(m_text);
}

namespace {
// Returns the nearest positions before and after this one where the cursor can be. They are never inside an emoji,
// which can consist of several characters.
std::pair<size_t, size_t> placesAround(const std::string& text, size_t position) {
    // Pango fills one entry for each character and one for the end of the text, so the vector must
    // be that long.
    std::vector<PangoLogAttr> characters(static_cast<size_t>(Utf8::count(text)) + 1);
    pango_get_log_attrs(text.data(), static_cast<int>(text.size()), -1, nullptr, characters.data(),
                        static_cast<int>(characters.size()));
    size_t before = 0, i = 0;
    // The attributes count characters, while positions count bytes, so i goes along in bytes. In
    // "aéb", where é has two bytes, position 3 gives 1 and 4.
    for (const PangoLogAttr& character : characters) {
        if (character.is_cursor_position && i > position) return {before, i};
        if (character.is_cursor_position && i < position) before = i;
        i = Utf8::next(text, i);
    }
    return {before, text.size()};
}
}  // namespace

void TextInput::onText(const std::string& typed) {
    std::string added = Fonts::clean(typed);
    // Also removes line breaks and tabs from pasted text. Where char is signed, the bytes of
    // characters outside ASCII are negative, and the test for 0 keeps them.
    std::erase_if(added, [](char c) { return c >= 0 && c < ' '; });
    const std::string before = m_isAllSelected ? "" : m_text.substr(0, m_caret);
    const std::string after = m_isAllSelected ? "" : m_text.substr(m_caret);
    const int room = std::max(0, m_maxLength - Utf8::count(before + after));
    if (m_maxLength > 0 && Utf8::count(added) > room) {
        // Takes one character more than fits and goes back to the last cursor position before the
        // end, which doesn't split an emoji. With room for 2, "abcd" becomes "abc" and then "ab".
        // An emoji of three characters is left out as a whole.
        added = Utf8::head(added, room + 1);
        added.resize(placesAround(added, added.size()).first);
    }
    if (!added.empty()) change(before + added + after, before.size() + added.size());
}

void TextInput::onKey(const std::string& key) {
    const auto [before, after] = placesAround(m_text, m_caret);
    if (key == "Return" || key == "Keypad Enter") {
        // A lock only blocks touches. Without this check, the Return key could send a request again.
        if (m_onReturn && !Application::instance().input().isLocked()) m_onReturn();
    } else if (key == "Escape") {
        // Until the player has typed something, the key closes the dialog at once.
        if (m_isTyped) Application::instance().input().setFocus(nullptr);
    } else if (key == "Tab") {
        focusNext();
    } else if (key == "Ctrl+A") {
        refresh(!m_text.empty());
    } else if (m_isAllSelected && (key == "Backspace" || key == "Delete")) {
        // Must be tested before the cases below, which delete at the cursor only.
        change("", 0);
    } else if (key == "Backspace" && m_caret > 0) {
        change(m_text.substr(0, before) + m_text.substr(m_caret), before);
    } else if (key == "Delete") {
        change(m_text.substr(0, m_caret) + m_text.substr(after), m_caret);
    } else if (key == "Left") {
        m_caret = before;
        refresh();
    } else if (key == "Right") {
        m_caret = after;
        refresh();
    } else if (key == "Home" || key == "End") {
        m_caret = key == "Home" ? 0 : m_text.size();
        refresh();
    } else if (key == "Ctrl+V") {
        onText(Device::getClipboard());
    }
}

// Every change of the text or the cursor calls this without `selectsAll`, which ends the selection.
void TextInput::refresh(bool selectsAll) {
    constexpr float kPadding = 12;
    m_isAllSelected = selectsAll;
    const Size size = getContentSize();
    const auto shown = [this](std::string_view text) {
        std::string dots;
        for (int i = Utf8::count(text); m_isPassword && i > 0; --i) dots += "•";
        return m_isPassword ? dots : std::string(text);
    };
    m_box->setLook(m_hasFocus ? Look::InputFocus : Look::Input);
    const bool isHint = m_text.empty();
    m_label->setString(isHint ? m_hint : shown(m_text));
    m_label->setColorId(isHint ? "Gray" : "A0");
    const float room = size.width - 2 * kPadding;
    const bool wraps = hasSeveralLines(*this);
    m_label->setTextWidth(wraps ? room : 0);
    // The place is looked up in the shown text, where each dot takes 3 bytes. With the cursor
    // after two characters of a password, the offset is 6.
    const Vec caret = m_label->getCursorPlace(shown(std::string_view(m_text).substr(0, m_caret)).size());
    const float width = m_label->getContentSize().width;
    // If the text is longer than the box, it is shifted so that the cursor stays visible.
    const float left =
        m_isCentered && width < room ? (size.width - width) / 2 : kPadding - std::max(0.f, caret.x - room);
    m_label->setAnchorPoint({0, 0.5f});
    // A box 200 wide has room for 176. With the cursor at 200 in a longer text, the label begins
    // at -12 and the cursor stands at 188, where the right padding begins.
    m_label->setPosition(left, size.height / 2);
    m_caretLine->setVisible(m_hasFocus);
    m_caretLine->setPosition(left + caret.x, size.height / 2 - 11);
    if (wraps) {
        const float line = m_label->getStyle().size * 1.55f;
        // In a box 100 high, a short text has its top at 94. If the cursor's line begins at 100
        // and is 31 high, the top rises to 137, so that line ends 6 above the lower edge.
        const float top = std::max(size.height, caret.y + line + kPadding) - kPadding / 2;
        m_label->setAnchorPoint({0, 1});
        m_label->setPosition(kPadding, top);
        m_caretLine->setPosition(kPadding + caret.x, top - caret.y - line / 2 - 11);
    }
    // Read after the label has its final place, because the caret line is also the highlight that
    // covers a selected text.
    const Rect text = m_label->getBoundingBox();
    if (m_isAllSelected) m_caretLine->setPosition(text.x, text.y);
    m_caretLine->setContentSize(m_isAllSelected ? Size{text.width, text.height} : Size{1.5f, 22});
    // The old blinking would change the opacity that is set below. Because it starts again with
    // each refresh, the cursor stays visible for half a second after a key.
    m_caretLine->stopAllActions();
    m_caretLine->setOpacity(m_isAllSelected ? 90 : 255);
    if (m_hasFocus && !m_isAllSelected)
        m_caretLine->runAction(repeatForever(sequence(delay(0.5f), fadeTo(0, 0), delay(0.5f), fadeTo(0, 255))));
}
