/*
 * Checks when red dots are computed and where they appear. Two RedDot objects are bound to node
 * paths inside CourtPanel, and their check functions read the flag petitionWaits. The tests set
 * this flag, send an event or open a node, let a frame pass and then look for the dot on the node.
 * The counter checks reveals how often the throne's function really ran.
 */
#include "Dialog.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "support/GameTest.h"

namespace {

class CourtPanel : public Dialog {
public:
    CourtPanel() { setName("CourtPanel"); }

protected:
    void initNode() override { add(std::make_shared<Node>()).setName("throne"); }
    std::shared_ptr<Node> createTabNode(const std::string& name) override {
        auto page = std::make_shared<Node>();
        page->setName(name);
        return page;
    }
};

// The tests and the red dot share this event. Its value doesn't matter to the check, which reads
// petitionWaits.
constexpr Event<int> court_change{"court_change"};
bool petitionWaits = false;
int checks = 0;

const RedDot throne({.node = "CourtPanel.throne", .events = {court_change, "court_7_opened"}, .check = [] {
                         ++checks;
                         return petitionWaits;
                     }});

// Without events, this dot can appear only because its node is opened.
const RedDot hall({.node = "CourtPanel.hall", .check = [] { return petitionWaits; }});

class RedDotTest : public GameTest {
protected:
    void SetUp() override {
        // The base class must set up the test first. The flag is a global variable, so it is reset
        // before the red dots are initialized.
        GameTest::SetUp();
        petitionWaits = false;
        RedDotManager::instance().initRedDots();
    }
    void tell() { EventDispatcher::instance().dispatcher(court_change, 1); }
    bool isLit() { return hasRedDot(*findNode("CourtPanel.throne")); }
};

}  // namespace

TEST_F(RedDotTest, RedDotIsCheckedOncePerFrame) {
    scene().openDialog<CourtPanel>();
    wait(0.5f);
    EXPECT_FALSE(isLit());
    checks = 0;
    wait(1);
    // A second without events passes without a check, so the function isn't polled.
    EXPECT_EQ(checks, 0);
    petitionWaits = true;
    // Five events within one frame are combined into a single check.
    for (int i = 0; i < 5; ++i) tell();
    frame();
    EXPECT_EQ(checks, 1);
    EXPECT_TRUE(isLit());
    petitionWaits = false;
    EventDispatcher::instance().dispatcher(Event<>{"court_7_opened"});
    frame();
    EXPECT_FALSE(isLit());
}

// The old dialog still exists for a moment when the new one opens.
TEST_F(RedDotTest, RedDotIsShownWhenDialogIsOpenedAgain) {
    petitionWaits = true;
    scene().openDialog<CourtPanel>();
    wait(0.5f);
    auto& again = scene().openDialog<CourtPanel>();
    wait(0.5f);
    // Asks the new dialog directly, because a search by path could find the old one.
    EXPECT_TRUE(hasRedDot(again.need("throne")));
}

TEST_F(RedDotTest, RedDotIsShownOnTabPageOpenedLater) {
    petitionWaits = true;
    auto& panel = scene().openDialog<CourtPanel>();
    wait(0.5f);
    panel.openTabNode("hall");
    frame();
    EXPECT_TRUE(hasRedDot(panel.need("hall")));
}

TEST_F(RedDotTest, RedDotIsNotCheckedWithoutItsNode) {
    frame();
    checks = 0;
    tell();
    frame();
    // The event arrives, but there is no panel to show a dot on, so the check function isn't
    // called.
    EXPECT_EQ(checks, 0);
    EXPECT_EQ(findNode("CourtPanel"), nullptr);
}
