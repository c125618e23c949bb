#include "platform/Label.h"

struct Label::Line {};

Label::Label(std::string text, Style style) : m_text(std::move(text)), m_style(std::move(style)) {}
Label::~Label() = default;
void Label::setString(std::string text) { m_text = std::move(text); }
void Label::setRichText(std::string text) { m_text = std::move(text); }
std::string Label::escape(std::string_view text) { return std::string(text); }
void Label::setStyle(Style style) { m_style = std::move(style); }
void Label::setColorId(std::string_view id) { m_style.color = id; }
void Label::setColor(Color color) { Node::setColor(color); }
void Label::setTextWidth(float width) { m_style.width = width; }
void Label::setAlign(Align align) { m_style.align = align; }
int Label::getLineCount() const { return 1; }
void Label::draw(Renderer&, const DrawState&) {}
void Label::layOut() {}
