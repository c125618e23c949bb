#include "UI/DragSelectContainer.h"

#include "support/GameTest.h"

namespace {

struct Item : Node, SelectableItem {
    explicit Item(int number, std::string& log) : m_number(number), m_log(log) { setContentSize({100, 100}); }
    void setSelect(bool isSelected) override { m_log += (isSelected ? "+" : "-") + std::to_string(m_number); }
    int m_number;
    std::string& m_log;
};

class DragSelectContainerTest : public GameTest {
protected:
    // Opens a row of three items, 150 apart. The first one is in the middle of the screen. The others are to its right
    // or, in a round row, on both sides.
    DragSelectContainer& open(bool isRound) {
        auto& row = scene().add(create<DragSelectContainer>(
            DragSelectContainer::Info{.width = 400, .height = 100, .space = 50, .isRound = isRound}));
        row.setAnchorPoint({0.5f, 0.5f});
        row.setPosition(middle);
        for (int i = 1; i <= 3; ++i) row.addItemNode(create<Item>(i, log));
        row.setItemToCenter(1);
        wait(1);
        log.clear();
        return row;
    }
    void pull(float x) {
        drag(middle, middle + Vec{x, 0});
        wait(1);
    }

    const Vec middle = {480, 270};
    std::string log;
};

}  // namespace

TEST_F(DragSelectContainerTest, ItemInTheMiddleIsSelectedAfterDrag) {
    auto& row = open(false);
    pull(-140);
    EXPECT_EQ(log, "-1+2");
    pull(-60);  // not far enough
    EXPECT_EQ(log, "-1+2");
    tapAt(middle + Vec{150, 0});
    wait(1);
    pull(-200);  // nothing follows the last one
    row.setNexItemToCenter();
    EXPECT_EQ(log, "-1+2-2+3");
    pull(300);
    EXPECT_EQ(row.getSelected(), 1);
}

TEST_F(DragSelectContainerTest, RoundRowContinuesWithFirstItemAfterLast) {
    auto& row = open(true);
    pull(140);
    EXPECT_EQ(row.getSelected(), 3);
    row.setNexItemToCenter();
    wait(1);
    tapAt(middle - Vec{150, 0});
    wait(1);
    EXPECT_EQ(log, "-1+3-3+1-1+3");
}
