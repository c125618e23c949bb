/*
 * Measures the visible children, derives the widths of columns and heights of rows from them, sets
 * the node's own size and then moves the children into their cells. Rows and columns are treated
 * as grids with a single row or column. Changes of size or children lead to arrange(), and
 * m_arranging stops it from calling itself.
 */
#include "platform/Flow.h"

#include <algorithm>
#include <utility>

void Flow::setContentSize(Size size) {
    // Only a size from outside sets the minimum. If arrange() did so too, a column could never
    // become narrower again.
    if (!m_arranging) m_breadth = m_kind == Kind::Column ? size.width : m_kind == Kind::Row ? size.height : 0;
    Node::setContentSize(size);
    arrange();
}

void Flow::arrange() {
    if (m_arranging) return;
    m_arranging = true;  // setContentSize() below calls arrange() again
    std::vector<Node*> shown;
    for (const auto& child : getChildren()) {
        if (child->isVisible() && child->getContentSize() != Size{}) shown.push_back(child.get());
    }
    const size_t columns = m_kind == Kind::Row ? std::max<size_t>(1, shown.size())
                           : m_kind == Kind::Column
                               ? 1
                               : std::clamp<size_t>(shown.size(), 1, static_cast<size_t>(std::max(1, m_columns)));
    // If a grid is aligned to the end, the gaps of an incomplete last row are at its left.
    const size_t last = shown.size() - shown.size() % columns;
    // Example: 7 children in 3 columns give last = 6 and gaps = 2, so the seventh goes to cell 8,
    // at the right. If the last row is full, no index reaches the gaps.
    const size_t gaps = m_kind == Kind::Grid && m_align == Align::End ? columns - shown.size() % columns : 0;
    const auto cellOf = [&](size_t i) { return i < last ? i : i + gaps; };
    // Each column is at least as wide and each row at least as high as its largest child.
    std::vector<float> widths(columns), heights((shown.size() + columns - 1) / columns);
    for (size_t i = 0; i < shown.size(); ++i) {
        const Rect box = shown[i]->getBoundingBox();
        const size_t cell = cellOf(i);
        widths[cell % columns] = std::max(widths[cell % columns], box.width);
        heights[cell / columns] = std::max(heights[cell / columns], box.height);
    }
    if (m_kind == Kind::Column) widths[0] = std::max(widths[0], m_breadth);
    if (m_kind == Kind::Row && !heights.empty()) heights[0] = std::max(heights[0], m_breadth);
    const auto sum = [](const std::vector<float>& lengths, float gap) {
        // Starts at -gap because the loop adds one gap too many: lengths 10 and 20 with a gap of 8
        // give 38.
        float total = lengths.empty() ? 0 : -gap;
        for (const float length : lengths) total += length + gap;
        return std::max(0.f, total);
    };
    const Size size{shown.empty() ? 0 : sum(widths, m_gap.width), sum(heights, m_gap.height)};
    setContentSize(size);
    const float side = m_align == Align::Start ? 0 : m_align == Align::Center ? 0.5f : 1;
    float y = size.height;
    for (size_t i = 0; i < shown.size(); ++i) {
        const size_t column = cellOf(i) % columns, row = cellOf(i) / columns;
        // y points upwards, so it starts at the top edge and falls at the first child of each row.
        if (i % columns == 0) y -= heights[row] + (row > 0 ? m_gap.height : 0);
        float x = 0;
        for (size_t before = 0; before < column; ++before) x += widths[before] + m_gap.width;
        Node& child = *shown[i];
        const Rect box = child.getBoundingBox();
        const float left = x + (widths[column] - box.width) * (m_kind == Kind::Row ? 0.5f : side);
        const float foot = y + (heights[row] - box.height) * (m_kind == Kind::Row ? 1 - side : 0.5f);
        // Moves the child by the distance from its present box to its place, so its anchor point
        // doesn't matter.
        child.setPosition(child.getPosition() + Vec{left - box.x, foot - box.y});
    }
    m_arranging = false;
}
