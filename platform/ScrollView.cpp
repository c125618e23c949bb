#include "platform/ScrollView.h"

ScrollView::ScrollView(Size size, Direction direction) : m_direction(direction), m_inner(std::make_shared<Node>()) {
    Node::setContentSize(size);
}
void ScrollView::setContentSize(Size size) { Node::setContentSize(size); }
void ScrollView::pushNode(std::shared_ptr<Node> item, Size, int) { m_items.push_back(std::move(item)); }
void ScrollView::clear() { m_items.clear(); }
void ScrollView::setInnerSize(Size size) { m_inner->setContentSize(size); }
void ScrollView::setInnerPosition(Vec position) { m_inner->setPosition(position); }
void ScrollView::scrollToPercent(float, float) {}
bool ScrollView::wantsDrag(const Touch&) const { return m_enabled; }
bool ScrollView::onWheel(float) { return false; }
void ScrollView::update(float) {}
void ScrollView::draw(Renderer&, const DrawState&) {}
void ScrollView::arrange() {}
void ScrollView::notify(Event) {}

PageView::PageView(Size size) { setContentSize(size); }
void PageView::addPage(std::shared_ptr<Node> page) { m_pages.push_back(std::move(page)); }
void PageView::scrollToPage(int index, float) { m_current = index; }
bool PageView::wantsDrag(const Touch&) const { return true; }
