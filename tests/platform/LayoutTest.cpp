/*
 * Loads layouts, both the real ones from the layouts folder and short XML samples, and checks the
 * nodes that come out: their boxes, texts, touch areas, reported mistakes and timelines. The
 * LayoutTest cases hand XML to show(), which returns the root of the built tree, and look up nodes
 * by name with need(). That root measures 400 x 300 with y pointing up, and the expected numbers
 * follow from this size. Where a test walks a table, SCOPED_TRACE or the message names the failing
 * case. Timeline tests call Layout::play() first and then let time pass with frame() and wait().
 */
#include "platform/Layout.h"

#include <filesystem>

#include "platform/Files.h"
#include "platform/Flow.h"
#include "platform/Label.h"
#include "platform/LayoutCheck.h"
#include "platform/Sprite.h"
#include "platform/Theme.h"
#include "support/LayoutTest.h"
#include "support/ScreenPictures.h"

namespace {
// The expected Rect goes through the same toString(), so boxes are compared as text and a failure
// prints both.
std::string boxOf(const Node& node) { return node.getBoundingBox().toString(); }
}  // namespace

TEST_F(GameTest, EveryLayoutLoadsWithoutOverlappingTexts) {
    const Layout::Samples samples;
    const auto files = Files::list("layouts");
    // Without this check, an empty or misplaced folder would let the loop pass without loading
    // anything.
    EXPECT_FALSE(files.empty());
    for (const std::string& file : files) {
        SCOPED_TRACE(file);
        // load() takes a name relative to the layouts folder, so the first eight characters of the
        // path are cut off: "layouts/UI/ConfirmBox.xml" becomes "UI/ConfirmBox.xml".
        const auto root = Layout::load(file.substr(std::string("layouts/").size()));
        // ADD_FAILURE() does not end the test, so one run reports the problems of all layouts.
        for (const std::string& untidy : findLayoutProblems(*root)) ADD_FAILURE() << untidy;
    }
}

TEST_F(GameTest, EverySampleLayoutLooksAsBefore) {
    const ScreenPictures pictures;
    const Layout::Samples samples;
    for (const std::string& file : Files::list("layouts/Look")) {
        // stem() drops the folder and the extension: "layouts/Look/A.xml" gives "A", which is
        // loaded as "Look/A" and compared with the picture "layout-A".
        const std::string name = std::filesystem::path(file).stem();
        Node& layout = scene().add(Layout::load("Look/" + name));
        layout.setPlacement({});
        frame();
        pictures.compare("layout-" + name);
        // The scene stays the same for the whole loop, so a layout left in it could show up in the
        // next picture.
        layout.removeFromParent();
    }
}

// An edge attribute is the distance from that edge of the parent. A node with a size but no edges
// is centred, at x = (400 - 100) / 2 = 150 and y = (300 - 40) / 2 = 130, and dx and dy shift it
// from there. A missing size follows from the edges, as in 400 - 10 - 30 = 360, where a missing
// edge counts as 0. Edges hold for the scaled box: at scale 0.5, a width of 100 with right='0'
// begins at 400 - 50 = 350.
TEST_F(LayoutTest, NodeIsPlacedByItsEdges) {
    const struct {
        const char* attributes;
        // Counted from the parent's bottom left corner, so top='20' with a height of 40 gives y =
        // 300 - 20 - 40 = 240.
        Rect box;
    } cases[] = {
        {"w='100' h='40'", {150, 130, 100, 40}},
        {"w='100' h='40' left='10' top='20'", {10, 240, 100, 40}},
        {"w='100' h='40' right='10' bottom='20'", {290, 20, 100, 40}},
        {"w='100' h='40' dx='5' dy='7'", {155, 137, 100, 40}},
        {"left='10' right='30' top='20' bottom='50'", {10, 50, 360, 230}},
        {"left='100'", {100, 0, 300, 300}},
        {"w='100' h='40' left='0' bottom='0' scale='0.5'", {0, 0, 50, 20}},
        {"w='100' h='40' right='0' top='0' scale='0.5'", {350, 280, 50, 20}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.attributes);
        EXPECT_EQ(boxOf(show("<Node name='it' " + std::string(c.attributes) + "/>").need("it")), c.box.toString());
    }
}

TEST_F(LayoutTest, BackgroundStaysAsLargeAsItsParent) {
    Node& parent = show("<Background name='it'/>");
    // The parent changes after loading, so a background that took its size just once would still
    // measure 400 x 300.
    parent.setContentSize({500, 200});
    EXPECT_EQ(boxOf(parent.need("it")), (Rect{0, 0, 500, 200}).toString());
}

TEST_F(LayoutTest, MedalIsAlwaysSquare) {
    EXPECT_EQ(show("<Medal name='it' w='30' text='将'/>").need("it").getContentSize(), (Size{30, 30}));
}

TEST_F(LayoutTest, ImageKeepsItsSizeWhenPictureChanges) {
    for (const char* size : {"w='30' h='30'", "w='44' h='40'"}) {  // the coin's own picture is 28 x 28
        SCOPED_TRACE(size);
        auto& image = show("<Image name='it' drawing='coin' " + std::string(size) + "/>").need<Sprite>("it");
        const Size given = image.getContentSize();
        // A sprite that took over the size of each new texture would lose the size given in the
        // layout here.
        image.setTexture(Theme::drawing("item:粮:2"));
        EXPECT_EQ(image.getContentSize(), given);
    }
}

TEST_F(LayoutTest, ChildrenMoveWithEdgesWhenParentGrows) {
    Node& root = show("<Panel/><Node name='foot' w='100' h='40' bottom='10'/><Note name='more' right='20' top='5'/>");
    // The node foot has no left or right edge, so it is centred again at (600 - 100) / 2 = 250.
    // The note keeps its distance to the right and top edges, which puts its corner at 600 - 20 =
    // 580 and 500 - 5 = 495.
    root.setContentSize({600, 500});
    // The Panel has no name in the XML and is still found as "bg".
    EXPECT_EQ(boxOf(root.need("bg")), (Rect{0, 0, 600, 500}).toString());
    EXPECT_EQ(boxOf(root.need("foot")), (Rect{250, 10, 100, 40}).toString());
    auto& text = root.need<Label>("more");
    text.setString("这一行越来越长");  // the text grows away from the edge that is given
    EXPECT_FLOAT_EQ(text.getBoundingBox().getMaxX(), 580);
    EXPECT_FLOAT_EQ(text.getBoundingBox().getMaxY(), 495);
}

// Three children of width 40 with two gaps of 10 make a row of 140, with the third at x = 100. If
// a2 is hidden, its gap goes too: the third moves to 50 and the row shrinks to 90. A column fills
// from the top, so its third child is at y = 0. In a grid of two columns the third child starts a
// second row, and align='end' moves this unfilled row to the right. Columns without a child take
// no width, as the grid with seven columns shows.
TEST_F(LayoutTest, GroupLeavesNoGapForHiddenChild) {
    const struct {
        // Just the opening tag; the loop adds the children and the closing tag.
        const char* group;
        // An empty string hides nothing.
        const char* hidden;
        Rect third;  // position of the third of three children of 40 x 20
        Size size;
    } cases[] = {
        {"<Row name='it' gap='10'>", "", {100, 0, 40, 20}, {140, 20}},
        {"<Row name='it' gap='10'>", "a2", {50, 0, 40, 20}, {90, 20}},
        {"<Column name='it' gap='10'>", "", {0, 0, 40, 20}, {40, 80}},
        {"<Column name='it' gap='10'>", "a1", {0, 0, 40, 20}, {40, 50}},
        {"<Column name='it' gap='10' w='100' align='end'>", "", {60, 0, 40, 20}, {100, 80}},
        {"<Grid name='it' columns='2' gap='10' rowGap='4'>", "", {0, 0, 40, 20}, {90, 44}},
        {"<Grid name='it' columns='2' gap='10' rowGap='4'>", "a1", {50, 0, 40, 20}, {90, 20}},
        {"<Grid name='it' columns='2' gap='10' rowGap='4' align='end'>", "", {50, 0, 40, 20}, {90, 44}},
        {"<Grid name='it' columns='7' gap='10' align='end'>", "", {100, 0, 40, 20}, {140, 20}},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(std::string(c.group) + c.hidden);
        // In "<Row name='it' gap='10'>" the first space is at index 4, so three characters from
        // index 1 give "Row" for the closing tag.
        const std::string tag = std::string(c.group).substr(1, std::string(c.group).find(' ') - 1);
        Node& group = show(c.group + std::string("<Node name='a' times='3' w='40' h='20'/></") + tag + ">").need("it");
        // The copies made by times='3' are called a1, a2 and a3. The child is hidden after
        // loading, so the group has to arrange itself again before the boxes are read.
        if (*c.hidden) group.need(c.hidden).setVisible(false);
        EXPECT_EQ(boxOf(group.need("a3")), c.third.toString());
        EXPECT_EQ(group.getContentSize(), c.size);
    }
}

TEST_F(LayoutTest, ColumnWithWidthStretchesRowsAndWrapsTexts) {
    Node& root = show(
        "<Column name='it' left='50' right='50'><ListRow name='row' h='44'/>"
        "<Label name='text' text='以州牧之名颁下的招贤文书，盖有朱印。持令可招揽天下名将。'/></Column>");
    // The column is 400 - 50 - 50 = 300 wide and passes this width on to the row. The long text
    // has to wrap within it. When the root grows to 500, the row follows to 400.
    EXPECT_FLOAT_EQ(root.need("it.row").getContentSize().width, 300);
    EXPECT_GT(root.need<Label>("it.text").getLineCount(), 1);
    EXPECT_LE(root.need("it.text").getContentSize().width, 300);
    root.setContentSize({500, 300});
    EXPECT_FLOAT_EQ(root.need("it.row").getContentSize().width, 400);

    // Sizes are also passed down across a row: the outer tray has no height and takes the 60 of
    // the row, and the inner tray has no size at all and fills the outer one.
    const Node& row =
        show("<Row name='it' h='60'><Tray name='tray' w='80'><Tray name='inner'/></Tray></Row>").need("it");
    EXPECT_EQ(row.need("tray.inner").getContentSize(), (Size{80, 60}));
}

// The sample text in the layout decides the format of later texts: with a number as the sample,
// "88888" is shown with commas, with a name it is not. exact='1' turns the commas off even for a
// number.
TEST_F(LayoutTest, LayoutShowsCommasOnlyInAmounts) {
    const std::pair<const char*, const char*> cases[] = {
        {"<Number name='it' text='5'/>", "88,888"},
        {"<Number name='it' text='刘玄德'/>", "88888"},
        {"<Number name='it' exact='1' text='10000028461973'/>", "88888"},
    };
    for (const auto& [layout, shown] : cases) {
        auto& label = show(layout).need<Label>("it");
        label.setString("88888");
        EXPECT_EQ(label.getShownText(), shown) << layout;
    }
}

// A list such as 道具|装备|碎片 gives each copy its own value. The list for hidden has two values for
// three copies; the third copy is hidden, so the list does not start again from the front.
TEST_F(LayoutTest, TimesAttributeCreatesCopiesWithOwnValues) {
    Node& root = show(
        "<Row><Button name='tep' times='3'><Label name='text' text='道具|装备|碎片'/><RedDot "
        "hidden='0|1'/></Button></Row>");
    EXPECT_EQ(root.need<Label>("tep2.text").getString(), "装备");
    EXPECT_TRUE(isShown(root, "tep1.hongdian"));
    EXPECT_FALSE(isShown(root, "tep3.hongdian"));
    EXPECT_EQ(root.find("tep4"), nullptr);
}

TEST_F(LayoutTest, AreaAttributeAddsTouchAreas) {
    const Node& root = show(
        "<Strip name='line' left='0' w='200' h='40' top='0'><Node name='box' w='44' h='40' left='0' "
        "area='line'/></Strip>"
        "<Node name='face' w='44' h='44' left='0' bottom='0' area='name rank'/>"
        "<Row left='100' bottom='0'><Node name='name' w='50' h='44'/></Row><Node name='rank' w='50' h='44' "
        "right='0'/>");
    Node &box = root.need("line.box"), &face = root.need("face");
    for (Node* node : {&box, &face}) node->onTap([] {});
    // Asks whether the node takes a touch at the centre of another node. The centre of line is at
    // x = 100, while box itself ends at x = 44, so a hit there can come only from the area
    // attribute.
    const auto isTouchedIn = [&root](const Node& node, const char* area) {
        return node.isTouched(root.need(area).worldBox().getCenterXY());
    };
    EXPECT_TRUE(isTouchedIn(box, "line"));
    EXPECT_TRUE(isTouchedIn(face, "name"));
    EXPECT_TRUE(isTouchedIn(face, "rank"));
    // The areas of face are the two names it lists; the strip used by box must not count for it.
    EXPECT_FALSE(isTouchedIn(face, "line"));
}

TEST_F(LayoutTest, LayoutMistakeIsReportedWithLineAndExpectedValue) {
    const struct {
        const char* content;
        const char* error;
    } cases[] = {
        {"<Knob/>", "Sample.xml:2: <Knob> is no element"},
        {"\n<Bar percentage='5'/>",
         "Sample.xml:3: <Bar> has no attribute percentage here, only: kind mirrored percent "},
        {"<Bar percent='half'/>", "percent=\"half\" should be a number"},
        {"<Bar hidden='yes'/>", "hidden=\"yes\" should be 1 or 0"},
        {"<Button kind='first'/>", "kind=\"first\" should be one of primary, secondary, quiet"},
        {"<Label color='A9'/>", "color=\"A9\" should be a name in Palette.h, a colour's id or six hexadecimal digits"},
        {"<Label key='no_such_text'/>", "no text for key=\"no_such_text\""},
        {"<Image drawing='cloud'/>", "drawing=\"cloud\" names no picture"},
        {"<Row><Node name='a'/></Row><Node name='a'/>", "is the second child called a"},
        {"<Row><Bar left='5'/></Row>", "has no attribute left here"},
        {"<Bar times='2'/>", "need a Row, Column or Grid"},
        {"<Row><Tab times='3' text='道具|装备'/></Row>", "has no words for copy 3 in \"道具|装备\""},
        {"<Label>确定</Label>", "holds loose text"},
        {"<Timeline time='1'><Track node='bg' to='1'/></Timeline>", "moves \"bg\", which is missing"},
        {"<Node area='plate'/>", "is touched in \"plate\", which is missing"},
        {"<Bar scale='2000'/>", "scale=\"2000\" should be no more than 16"},
        {"<Row><Bar times='1e30'/></Row>", "times=\"1e30\" should be no more than 200"},
        {"<Bar w='nan'/>", "w=\"nan\" should be a number"},
        {"<Include layout='Sample'/>", "includes itself"},
        {"<Bar>", "Sample.xml:3: "},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.content);
        auto& errors = expectErrors();
        // The list collects errors across cases, so it is emptied before each one.
        errors.clear();
        show(c.content);
        // One mistake must give exactly one error. ASSERT also ends the test before errors[0] is
        // read from an empty list.
        ASSERT_EQ(errors.size(), 1u);
        EXPECT_NE(errors[0].find(c.error), std::string::npos) << errors[0];
        show("");
    }
}

// The damaged files are an empty one, a well-formed one without content and one nested 100,000
// levels deep, where a reader that calls itself for each level could run out of stack. In each
// case the loaded box must still have its "ok" child, and one error must be reported.
TEST_F(LayoutTest, DamagedLayoutOfUpdateIsReplacedByInstalledLayout) {
    std::string nested;
    for (int i = 0; i < 100'000; ++i) nested += "<Node>";
    for (int i = 0; i < 100'000; ++i) nested += "</Node>";
    for (const std::string& damaged : {std::string(), std::string("<Layout/>"), "<Layout>" + nested + "</Layout>"}) {
        m_files.write("layouts/UI/ConfirmBox.xml", damaged);
        expectErrors().clear();
        EXPECT_NE(Layout::load("UI/ConfirmBox")->getChildByName("ok"), nullptr);
        EXPECT_EQ(expectErrors().size(), 1u);
    }
}

TEST_F(LayoutTest, MissingLayoutIsReportedOnceAndNamedInMissingChildError) {
    auto& errors = expectErrors();
    const auto root = Layout::load("Nowhere/Panel.csb");
    // The name with and without the extension means the same layout, so this second load adds no
    // error.
    Layout::load("Nowhere/Panel");
    EXPECT_EQ(errors.size(), 1u);
    // A missing layout still yields a usable node. The child gives the message below something to
    // list.
    root->add(std::make_shared<Node>()).setName("body");
    try {
        root->need("close");
        FAIL();
    } catch (const std::exception& error) {
        EXPECT_STREQ(error.what(), "layout \"Nowhere/Panel\": child \"close\" of \"\" is missing; it has: body");
    }
}

// An empty second string means that no problem may be found. Hidden texts do not count. A label
// across the edge of a button is a problem, as with left='80' at a button that begins at 100,
// while one that lies within the button is not. Buttons from 100 to 200 and from 190 to 290
// overlap by 10.
TEST_F(LayoutTest, OverlappingTextsAndButtonsAreFound) {
    const struct {
        const char* content;
        const char* found;
    } cases[] = {
        {"<Label left='10' top='10' text='战力'/><Label left='50' top='10' text='12'/>", ""},
        {"<Label left='10' top='10' text='战力'/><Label left='30' top='14' text='12'/>", "cover each other"},
        {"<Label left='10' top='10' text='战力'/><Label left='30' top='14' text='12' hidden='1'/>", ""},
        {"<Label left='380' text='战力'/>", "sticks out of the layout"},
        {"<ScrollView h='50'><Node w='900' h='90'><Label left='380' text='战力'/></Node></ScrollView>", ""},
        {"<ScrollView h='50'><Node w='900' h='90'><Label left='620' text='战力'/></Node></ScrollView>", "is cut off"},
        {"<ScrollView h='50' direction='horizontal'><Node w='900'><Label left='380' text='战力'/></Node></ScrollView>",
         ""},
        {"<Row><Image times='9' drawing='item:令:6'/></Row>", "sticks out of the layout"},
        {"<Button w='60' text='全部领取'/>", "sticks out of its button"},
        {"<Button w='100' left='100'/><Label left='80' text='+1.72'/>", "cover each other"},
        {"<Button name='buy' w='100' left='100'/><Label left='130' text='88'/>", ""},
        {"<Button w='100' left='100'/><Button w='100' left='190'/>", "cover each other"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.content);
        const auto found = findLayoutProblems(show(c.content));
        // A pair that overlaps is reported once, not once for each partner.
        ASSERT_EQ(found.size(), *c.found ? 1u : 0u) << testing::PrintToString(found);
        if (*c.found) {
            EXPECT_NE(found[0].find(c.found), std::string::npos) << found[0];
        }
    }
}

// ---------------------------------------------------------------- timelines

TEST_F(LayoutTest, TimelineMovesNodesAndCallsEndHandler) {
    // The x values are offsets from the place in the layout. The centre of bg is at 200, so
    // from='-50' means 150. The second track names no node and moves the root itself.
    Node& root = show(
        "<Node name='bg' w='100' h='100'/>"
        "<Timeline name='start' time='0.4'><Track node='bg' property='x' from='-50' to='0' begin='0.2'/>"
        "<Track property='opacity' from='0' to='255'/></Timeline>");
    int ends = 0;
    Layout::play(root, "start", [&] { ++ends; });
    frame();
    // The track begins after 0.2 seconds, but its from value already holds in the first frame.
    EXPECT_FLOAT_EQ(root.need("bg").getPositionX(), 150);
    wait(0.3f);
    // If the timeline starts again halfway, the node still ends at the position that the layout gives.
    Layout::play(root, "start", [&] { ++ends; });
    // The second run starts at about 0.3 seconds and ends at about 0.7. Now, at about 0.45, one
    // handler has run; at about 0.75 both have.
    wait(0.15f);
    EXPECT_EQ(ends, 1);
    wait(0.3f);
    EXPECT_EQ(ends, 2);
    EXPECT_FLOAT_EQ(root.need("bg").getPositionX(), 200);
    EXPECT_FLOAT_EQ(root.getOpacity(), 255);
}

TEST_F(LayoutTest, MissingTimelineCallsEndHandlerInNextFrame) {
    Node& root = show("");
    auto plain = std::make_shared<Node>();  // a node without a layout
    scene().addChild(plain);
    int ends = 0;
    Layout::play(root, "start", [&] { ++ends; });
    Layout::play(*plain, "", [&] { ++ends; });
    // play() must not call the handler itself, so callers can rely on it coming later even if
    // there is nothing to play.
    EXPECT_EQ(ends, 0);
    frame();
    EXPECT_EQ(ends, 2);
}

TEST_F(LayoutTest, LoopingTimelineEndsWhenNextTimelineStarts) {
    Node& root = show(
        "<Row><Node name='box' times='2' w='50' h='50'>"
        "<Timeline name='Roll' time='0.2'><Track property='rotation' from='10' to='20'/></Timeline>"
        "<Timeline name='Still' time='0'><Track property='rotation' to='0'/></Timeline></Node></Row>");
    Node& box = root.need("box2");
    Layout::play(box, "Roll", nullptr, true);
    wait(1);
    EXPECT_GE(box.getRotation(), 10);
    EXPECT_FLOAT_EQ(root.need("box1").getRotation(), 0);
    Layout::play(box, "Still");
    // If Roll were still running, it would set the rotation back to at least 10 during this
    // second.
    wait(1);
    EXPECT_FLOAT_EQ(box.getRotation(), 0);
}
