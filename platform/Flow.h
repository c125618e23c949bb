#pragma once

#include "platform/Node.h"

// Places its visible children one after another, again whenever one changes, and is as large as they are. A child
// without any size, such as an empty text, takes no room.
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
    // The width of a column or the height of a row, if it was given one: at least as much as its children need.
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
