#include "platform/Widgets.h"

Button::Button(std::string, Kind kind, Size size) : m_kind(kind) { setContentSize(size); }
void Button::setString(const std::string&) {}
const std::string& Button::getString() const { return getName(); }
void Button::setKind(Kind kind) { m_kind = kind; }
void Button::setEnabledLook(bool enabled) { m_enabled = enabled; }
void Button::setContentSize(Size size) { Node::setContentSize(size); }
void Button::refresh() {}

TabButton::TabButton(std::string, Kind, Size) {}
void TabButton::setString(const std::string&) {}
void TabButton::setLight(bool) {}
void TabButton::setLocked(bool) {}
void TabButton::setContentSize(Size size) { Node::setContentSize(size); }

CheckBox::CheckBox(std::string) {}
void CheckBox::setSelected(bool selected) { m_selected = selected; }

ProgressBar::ProgressBar(Size, Kind kind) : m_kind(kind) {}
void ProgressBar::setPercent(float percent) { m_percent = percent; }
void ProgressBar::runTo(float percent, float) { m_percent = percent; }
void ProgressBar::draw(Renderer&, const DrawState&) {}

Slider::Slider(Size) {}
void Slider::setValue(float value) { m_value = m_handler ? m_handler(value) : value; }
void Slider::draw(Renderer&, const DrawState&) {}

TextInput::TextInput(Size, std::string) {}
TextInput::~TextInput() = default;
void TextInput::setString(std::string text) { m_text = std::move(text); }
void TextInput::setHint(std::string hint) { m_hint = std::move(hint); }
void TextInput::setPassword(bool password) { m_isPassword = password; }
void TextInput::focus() {}
void TextInput::onText(const std::string& text) { m_text += text; }
void TextInput::onKey(const std::string&) {}
void TextInput::onFocusLost() {}
void TextInput::refresh() {}
