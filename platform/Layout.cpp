#include "platform/Layout.h"

#include "platform/Application.h"
#include "platform/Theme.h"

std::shared_ptr<Node> Layout::load(std::string_view fileName) {
    auto root = std::make_shared<Node>();
    loadInto(*root, fileName);
    return root;
}
void Layout::loadInto(Node& root, std::string_view) {
    root.add(std::make_shared<ThemeBox>(Look::Panel, Size{560, 300})).setName("bg");
}
bool Layout::exists(std::string_view) { return true; }
void Layout::play(Node&, std::string_view, std::function<void()> onEnd, bool, float) {
    if (onEnd) Application::instance().post(std::move(onEnd));
}
void Layout::setTexts(std::function<std::string(const std::string&)>) {}
void Layout::addElement(std::string, Maker) {}
void Flow::arrange() {}
