/*
 * Drives the queue editor with simulated touches and checks where its cards come to rest and which
 * save message is sent. The fixture opens a queue of two heroes; tests that need more rows call
 * openQueue, which puts another dialog into the shared panel pointer. Cards are found by walking
 * the node tree below the scroll view, and places are compared as centres in world coordinates.
 * Tests keep a reference to a card before they drag it, because its index can change with the
 * drop.
 */
#include <ranges>

#include "LineUp/StageHeroItemView.h"
#include "Queues/ListEditorPanel.h"
#include "Queues/QueueRenamePanel.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "shared/heroes/HeroTables.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class QueueEditorTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        setLord(30);
        // 关平 is owned but not queued, so he is the hero that a tap on the first item of
        // ScrollView2 adds.
        own(card(kGuanYu, "quality: 7") + card(kZhaoYun, "quality: 6") + card(kGuanPing));
        push<msg::msgs10208>("queue_list { index: 1 name: 'van' card_id: " + uid(kGuanYu) +
                             " card_id: " + uid(kZhaoYun) + " }");
        panel = &scene().openDialog<ListEditorPanel>({.index = 1});
        wait(1);
        // Drops the messages sent while the dialog opened, so that later checks see those of the
        // test.
        clearSent();
    }
    // Opens a queue with this many heroes.
    void openQueue(size_t count) {
        std::string cards, uids;
        for (const HeroConfig& row : HeroConfig::rows() | std::views::take(count)) {
            cards += card(row.id);
            uids += " card_id: " + uid(row.id);
        }
        own(cards);
        push<msg::msgs10208>("queue_list { index: 2 name: 'rear'" + uids + " }");
        // From here on cardAt and the taps of the test work on queue 2.
        panel = &scene().openDialog<ListEditorPanel>({.index = 2});
        wait(1);
    }
    static std::string uid(int heroId) { return std::to_string(uidOf(heroId)); }
    // Returns a card of the queue; `index` counts from 1.
    Node& cardAt(size_t index) {
        std::vector<Node*> cards;
        // The index follows the depth-first order of the nodes, not their position on the screen.
        // An index beyond the number of cards throws.
        collect(panel->need("ScrollView1"), cards);
        return *cards.at(index - 1);
    }
    static Vec middleOf(const Node& card) { return card.worldBox().getCenterXY(); }
    // Holds the finger still for 0.4 s, then moves it in ten equal steps of one frame each: a way
    // of 200 units becomes 20 per frame. With a short rest the caller goes on while the cards may
    // still be moving.
    void holdAndDrag(Vec from, Vec to, float rest = 0.3f) {
        Input& input = Application::instance().input();
        input.push(Input::Phase::Began, 0, from);
        wait(0.4f);
        for (int step = 1; step <= 10; ++step) {
            input.push(Input::Phase::Moved, 0, from + (to - from) * (static_cast<float>(step) / 10));
            frame();
        }
        input.push(Input::Phase::Ended, 0, to);
        wait(rest);
    }
    static void collect(const Node& node, std::vector<Node*>& cards) {
        for (const auto& child : node.getChildren()) {
            // Stores plain pointers, which are valid as long as the tree keeps these nodes.
            if (dynamic_cast<StageHeroItemView*>(child.get())) cards.push_back(child.get());
            collect(*child, cards);
        }
    }
    ListEditorPanel* panel = nullptr;
};

}  // namespace

TEST_F(QueueEditorTest, DraggedCardSwapsPlaces) {
    holdAndDrag(middleOf(cardAt(1)), middleOf(cardAt(2)));
    tap(*panel, "preservation");
    EXPECT_SENT("msgc10207", "index: 1 name: \"van\" card_id: " + uid(kZhaoYun) + " card_id: " + uid(kGuanYu));
}

TEST_F(QueueEditorTest, CardCanBeDraggedToNextRow) {
    // The two cards of the fixture give no second row to drag to.
    openQueue(8);
    Node& card = cardAt(1);
    const Vec place = middleOf(cardAt(7));
    holdAndDrag(middleOf(card), place);
    EXPECT_EQ(middleOf(card), place);
}

TEST_F(QueueEditorTest, MovingCardFillsPlaceOfRemovedCard) {
    Node &first = cardAt(1), &second = cardAt(2);
    const Vec place = middleOf(first);
    // After the swap the first card heads for place 2 and the second for place 1. The rest of 0.05
    // s is short, so that the second card is removed during this movement; the first one must then
    // turn back to place 1.
    holdAndDrag(place, middleOf(second), 0.05f);
    tap(second, "cancel");
    wait(0.3f);
    EXPECT_EQ(middleOf(first), place);
}

TEST_F(QueueEditorTest, CardDroppedOutsideReturnsToItsPlace) {
    const Node& card = cardAt(1);
    const Vec place = middleOf(card), other = middleOf(cardAt(2));
    // The target lies as far beyond the second card as that card is from the first: with centres
    // at x 100 and 200 the drop is at 300, where the queue has no card.
    holdAndDrag(place, other + (other - place));
    EXPECT_NEAR(middleOf(card).x, place.x, 0.5f);
    EXPECT_NEAR(middleOf(card).y, place.y, 0.5f);
}

TEST_F(QueueEditorTest, QueueCanBeEmptiedWhileCardIsDragged) {
    // The drag has its own pointer id, different from the 0 of holdAndDrag, so that the button can
    // be tapped while the card is held.
    constexpr int kOtherFinger = 1;
    Input& input = Application::instance().input();
    const Vec place = middleOf(cardAt(2));
    input.push(Input::Phase::Began, kOtherFinger, place);
    wait(0.4f);
    tap(*panel, "empty");
    // The dragged card has left the queue by now, yet its finger still moves and lifts. Neither
    // event may bring the card back, so the saved queue holds just the hero added afterwards.
    input.push(Input::Phase::Moved, kOtherFinger, place - Vec{40, 0});
    frame();
    input.push(Input::Phase::Ended, kOtherFinger, place - Vec{40, 0});
    frame();
    tap(*panel, "ScrollView2.updateItem1");
    tap(*panel, "preservation");
    EXPECT_SENT("msgc10207", "index: 1 name: \"van\" card_id: " + uid(kGuanYu));
}

TEST_F(QueueEditorTest, RemovingLastCardDoesNotMoveOtherCards) {
    constexpr size_t kFull = 20;
    openQueue(kFull);
    // The last card has to be in view before its button can be tapped.
    panel->need<ScrollView>("ScrollView1").scrollToBottom();
    wait(1);
    const Vec place = middleOf(cardAt(kFull - 1));
    tap(cardAt(kFull), "cancel");
    // Compared right after the tap, without a wait, so a jump of the list would be noticed too.
    EXPECT_EQ(middleOf(cardAt(kFull - 1)), place);
}

TEST_F(QueueEditorTest, RenamingKeepsUnsavedHeroesAfterRefusedSave) {
    tap(*panel, "ScrollView2.updateItem1");
    tap(*panel, "preservation");
    EXPECT_SENT("msgc10207", "index: 1 name: \"van\" card_id: " + uid(kGuanYu) + " card_id: " + uid(kZhaoYun) +
                                 " card_id: " + uid(kGuanPing));
    // The refusal leaves the third hero in the panel but not in the saved queue.
    reply<msg::msgs10207>("err_code: 11501");
    tap(*panel, "rename");
    auto* box = scene().getDialog<QueueRenamePanel>();
    ASSERT_NE(box, nullptr);
    // Lengths 0, 1 and 8 lie just outside the accepted range of 2 to 7 characters.
    const std::pair<const char*, const char*> refusals[] = {
        {"", "名字不能为空!"}, {"x", "名字不能少于2个字!"}, {"abcdefgh", "名字不能多于7个字!"}};
    for (const auto& [name, text] : refusals) {
        wait(2);
        box->need<TextInput>("editor").setString(name);
        tap(*box, "confirm");
        EXPECT_EQ(tips(), (Strings{text}));
    }
    box->need<TextInput>("editor").setString("rear");
    tap(*box, "confirm");
    // Renaming sends the saved heroes, so the unsaved third one is missing here.
    EXPECT_SENT("msgc10207", "index: 1 name: \"rear\" card_id: " + uid(kGuanYu) + " card_id: " + uid(kZhaoYun));
    reply<msg::msgs10207>("queue { index: 1 name: 'rear' card_id: " + uid(kGuanYu) + " card_id: " + uid(kZhaoYun) +
                          " }");
    wait(1);
    // It must be the same panel object, not a new one, because the unsaved hero exists only there.
    // The next save joins the new name with all three heroes.
    ASSERT_EQ(scene().getDialog<ListEditorPanel>(), panel);
    EXPECT_EQ(textOf(*panel, "queue"), "rear");
    tap(*panel, "preservation");
    EXPECT_SENT("msgc10207", "index: 1 name: \"rear\" card_id: " + uid(kGuanYu) + " card_id: " + uid(kZhaoYun) +
                                 " card_id: " + uid(kGuanPing));
}
