/*
 * Builds small layouts from text and checks how trays, panels and hints for empty lists follow the
 * rows of a ScrollView. Rows are added to the live tree, then positions and visibility are read,
 * after some frames where the change takes time. The y axis points up, so getMaxY is the upper
 * edge.
 */
#include "platform/Grounds.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "support/LayoutTest.h"

TEST_F(LayoutTest, TrayBackgroundEndsBelowLastRow) {
    // A row is 44 high, with 6 between rows and 8 above and below them: three rows need 8 + 132 +
    // 12 + 8 = 160. Nine would need 460 and are cut to the tray's 200.
    const struct {
        int rows;
        float height;
    } cases[] = {{0, 0}, {1, 8 + 44 + 8}, {3, 8 + 3 * 44 + 2 * 6 + 8}, {9, 200}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.rows);
        Node& root = show("<Tray name='tray' top='10' h='200'><ScrollView name='list'/></Tray>");
        auto& tray = root.need<Tray>("tray");
        for (int i = 0; i < c.rows; ++i)
            tray.need<ScrollView>("list").pushNode(std::make_shared<ThemeBox>(Look::ListRow, Size{300, 44}));
        EXPECT_FLOAT_EQ(tray.getGround().height, c.height);
        // The upper edge stays in place, so the background grows downwards.
        EXPECT_FLOAT_EQ(tray.getGround().getMaxY(), 200);
    }
    // Without a list, the background fills the whole tray.
    EXPECT_FLOAT_EQ(show("<Tray name='tray' h='200'/>").need<Tray>("tray").getGround().height, 200);
}

TEST_F(LayoutTest, MountainsFillFreeRoomBelowList) {
    Node& root = show(
        "<Panel name='panel'/><Node name='page'><ScrollView name='list'/></Node>"
        "<Node name='other' hidden='1'><Empty/></Node>");
    auto& list = root.need<ScrollView>("page.list");
    // The layout text doesn't contain this node, the panel adds it. The list lies outside the
    // panel, in a sibling node.
    const Node& mountains = root.need("panel.mountains");
    const auto isShown = [&] {
        wait(0.3f);
        return mountains.isVisible();
    };
    EXPECT_FALSE(isShown());
    for (int rows = 1; rows <= 3; ++rows) {
        auto row = std::make_shared<ThemeBox>(Look::ListRow, Size{400, 50});
        list.pushNode(row);
        EXPECT_TRUE(isShown()) << rows;
        // The top of the mountains must stay below the lower edge of the newest row.
        EXPECT_LT(mountains.worldBox().getMaxY(), row->worldBox().y) << rows;
    }
    // A list on a hidden page doesn't count.
    root.need("page").setVisible(false);
    EXPECT_FALSE(isShown());
    root.need("page").setVisible(true);
    EXPECT_TRUE(isShown());
    root.need("other").setVisible(true);
    EXPECT_FALSE(isShown());  // another list is empty and shows its boat
    root.need("other").setVisible(false);
    list.pushNode(std::make_shared<ThemeBox>(Look::ListRow, Size{400, 50}));
    EXPECT_FALSE(isShown());  // too little room
}

TEST_F(LayoutTest, ListKeepsFirstRowAtTopWhenResized) {
    Node& root = show("<ScrollView name='list' top='0' w='300' h='164'/>");
    auto& list = root.need<ScrollView>("list");
    auto row = std::make_shared<ThemeBox>(Look::ListRow, Size{300, 44});
    list.pushNode(row);
    // One height is smaller and one larger than the initial 164, and the row of 44 fits into both.
    for (const float height : {60.f, 200.f}) {
        list.setContentSize({300, height});
        EXPECT_FLOAT_EQ(row->worldBox().getMaxY(), list.worldBox().getMaxY()) << height;
    }
}

TEST_F(LayoutTest, EmptyTextIsHiddenWhenListHasRow) {
    // In the first layout the text finds the list beside it without being told. In the second it
    // sits in another node and names the list with "for".
    for (const char* layout :
         {"<Tray><ScrollView name='list'/></Tray><Empty name='empty' text='还没有人申请加入'/>",
          "<Tray name='tray'><ScrollView name='list'/></Tray><Node><Empty name='empty' for='tray.list'/></Node>"}) {
        SCOPED_TRACE(layout);
        Node& root = show(layout);
        wait(0.5f);
        EXPECT_TRUE(root.need("empty").isVisible());
        Node* tray = root.find("tray");
        auto& list = (tray ? *tray : root).need<ScrollView>("list");
        list.pushNode(std::make_shared<ThemeBox>(Look::ListRow));
        frame();
        // One frame is enough to hide the text, while showing it is given half a second.
        EXPECT_FALSE(root.need("empty").isVisible());
        list.clear();
        wait(0.5f);
        EXPECT_TRUE(root.need("empty").isVisible());
        // The text must come back fully opaque, not stay partly faded.
        EXPECT_FLOAT_EQ(root.need("empty").getOpacity(), 255);
    }
}
