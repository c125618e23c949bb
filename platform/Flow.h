#pragma once

#include "platform/Node.h"

// Arranges its visible children in a row, a column or a grid, and repeats this when a child is added, removed, shown,
// hidden or resized. The size of the node follows from its children. Children without a size, such as empty texts, take
// no space.
class Flow : public Node {
public:
    enum class Kind {
        Row,
        Column,
        Grid
    };
    enum class Align {
        Start,
        Center,
        End
    };
    explicit Flow(Kind kind, float gap = 8, int columns = 1, Align align = Align::Center)
        : m_kind(kind), m_gap{gap, gap}, m_columns(columns), m_align(align) {}

    Kind getKind() const { return m_kind; }
    void setRowGap(float gap) { m_gap.height = gap; }
    void setColumns(int columns) {
        m_columns = columns;
        arrange();
    }
    // The minimum width of a column or height of a row, as set with setContentSize(); 0 if none was set.
    float getBreadth() const { return m_breadth; }
    void setContentSize(Size size) override;
    void arrange();

protected:
    void onChildChanged() override { arrange(); }

private:
    Kind m_kind;
    Size m_gap;
    int m_columns;
    Align m_align;
    float m_breadth = 0;
    bool m_arranging = false;
};
