/*
 * Drives the bag window, its dialogs and its item cells with taps and server messages, then reads
 * back the visible texts, the tips and the requests that were sent. BagTest fills the bag with a
 * full list (msgs10600) before each test. The tests then change single items with msgs10601, where
 * num: 0 removes an item. Cells are looked up by uid through cell() and viewsOf(), because
 * positions in the list change with sorting and scrolling. The uids, types and counts of the first
 * list are shared by the tests, and many expected texts and numbers follow from them, so changing
 * one record there can break distant tests.
 */
#include "Bag/DepotMainUI.h"

#include "Bag/DepotItemView.h"
#include "Bag/ItemCountDialogs.h"
#include "Bag/ItemSelectPanel.h"
#include "Bag/PropChoosePanel.h"
#include "Item/ItemNode.h"
#include "Item/ItemNodes.h"
#include "Item/ItemTips.h"
#include "RedDot/RedDotManager.h"
#include "Util/NodeUtil.h"
#include "platform/Label.h"
#include "platform/ScrollView.h"
#include "proto/Bag.pb.h"
#include "proto/Player.pb.h"
#include "proto/Shop.pb.h"
#include "support/HeroTest.h"

namespace {

class BagTest : public HeroTest {
protected:
    void SetUp() override {
        HeroTest::SetUp();
        // Items such as the pack 1301 refuse to be used outside the home scene, so tests that tap
        // the use button need this type.
        scene().setType(SceneType::kHomeScene);
        push<msg::msgs10600>(R"(
            bag_item_list { id: 1 type_id: 1001 num: 12 } bag_item_list { id: 2 type_id: 1301 num: 7 }
            bag_item_list { id: 3 type_id: 1302 num: 3 } bag_item_list { id: 4 type_id: 500 num: 4 }
            bag_item_list { id: 20 type_id: 30001 num: 1 strength_level: 10 } bag_item_list { id: 21 type_id: 40001 num: 1 }
            bag_item_list { id: 40 type_id: 49001 num: 35 } bag_item_list { id: 41 type_id: 20001 num: 30 }
            bag_item_list { id: 42 type_id: 20301 num: 5 })");
        // Drops whatever was sent during the setup, so that EXPECT_SENT and EXPECT_NOTHING_SENT
        // see only the requests of the test itself.
        clearSent();
    }
    // Opens the bag at a tab, counted from 1, and lets a second pass before the test touches it.
    // The returned reference is good only while that dialog exists.
    DepotMainUI& open(int tab) {
        auto& bag = scene().openDialog<DepotMainUI>({.tabs = tab});
        wait(1);
        return bag;
    }
    // Returns the cell that shows an item of the bag.
    DepotItemView& cell(DepotMainUI& bag, int64_t uid) {
        // Takes the first match. A uid that the open tab doesn't show ends the test with an
        // exception, so callers need no null check but must have opened the right tab.
        for (DepotItemView* view : viewsOf(bag)) {
            if (view->getItem()->getUid() == uid) return *view;
        }
        throw std::runtime_error("no cell");
    }
    // Collects the cells below a node depth first, in the order of the children, and also searches
    // inside the cells it finds. The pointers don't own the cells, so the tests call this again
    // after a change instead of keeping the list.
    std::vector<DepotItemView*> viewsOf(const Node& node) {
        std::vector<DepotItemView*> views;
        for (const auto& child : node.getChildren()) {
            if (auto* view = dynamic_cast<DepotItemView*>(child.get())) views.push_back(view);
            const auto inner = viewsOf(*child);
            views.insert(views.end(), inner.begin(), inner.end());
        }
        return views;
    }
};

}  // namespace

TEST_F(BagTest, SelectedItemStaysSelectedUntilItIsGone) {
    DepotMainUI& bag = open(1);
    tap(cell(bag, 2));
    EXPECT_EQ(textOf(bag, "detail.name"), "<Q4>虎纹宝匣");
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 1301 num: 6 }");
    EXPECT_EQ(textOf(bag, "detail.name"), "<Q4>虎纹宝匣");
    EXPECT_EQ(textOf(bag, "detail.count"), "6");
    // With count 0 the selected item leaves the bag, and the details must move on to an item that
    // still exists, here the stack of type 1001.
    push<msg::msgs10601>("bag_item_list { id: 2 type_id: 1301 num: 0 }");
    EXPECT_EQ(textOf(bag, "detail.name"), "<Q6>招贤令");
}

TEST_F(BagTest, VisibleItemIsSelectedWhenSelectedOneIsGone) {
    std::string swords;
    // Sixty swords with a count of 1 each take up sixty cells, enough to scroll the list away from
    // its top.
    for (int uid = 100; uid < 160; ++uid)
        swords += "bag_item_list { id: " + std::to_string(uid) + " type_id: 30001 num: 1 } ";
    push<msg::msgs10601>(swords);
    DepotMainUI& bag = open(2);
    auto& list = bag.need<ScrollView>("scrollView");
    list.scrollToPercent(60);
    // Finds the uid in the topmost, leftmost cell that isn't cut off at the upper edge of the
    // list. The y axis points up, so -y sorts higher rows first and x breaks the tie: cells at
    // (10, 300), (110, 300) and (10, 200) give the pairs (-300, 10) < (-300, 110) < (-200, 10).
    const auto firstWhole = [&] {
        DepotItemView* first = nullptr;
        for (DepotItemView* view : viewsOf(bag)) {
            const Rect box = view->worldBox();
            if (!view->isVisible() || box.getMaxY() > list.worldBox().getMaxY()) continue;
            if (!first || std::pair(-box.y, box.x) < std::pair(-first->worldBox().y, first->worldBox().x)) first = view;
        }
        return first->getItem()->getUid();
    };
    const int64_t chosen = firstWhole();
    tap(cell(bag, chosen));
    push<msg::msgs10601>("bag_item_list { id: " + std::to_string(chosen) + " type_id: 30001 num: 0 }");
    // The swords all have the same type, so the name in the details can't tell which one is
    // selected. The uid in the sell request can.
    tap(bag, "detail.sell");
    tap(needDialog<ItemSellUI>(), "confirm");
    // firstWhole() runs again here, after the removal, and so returns the item that now stands
    // first in view. A selection that jumped to the start of the whole list would send another
    // uid.
    EXPECT_SENT("msgc10602", "id: " + std::to_string(firstWhole()) + " num: 1");
}

// The server sends the whole bag again after a lost connection.
TEST_F(BagTest, OpenBagSelectsNewItemWhenWholeBagIsReplaced) {
    DepotMainUI& bag = open(1);
    tap(cell(bag, 2));
    // A full list replaces the bag, so the selected uid 2 is gone without a separate message with
    // count 0. The only item left is uid 9, whose count of 8 must appear in the details.
    push<msg::msgs10600>("bag_item_list { id: 9 type_id: 1302 num: 8 }");
    EXPECT_EQ(textOf(bag, "detail.count"), "8");
}

TEST_F(BagTest, CostCellUpdatesOwnedCountOnRefresh) {
    auto& cell = scene().add(create<ItemNode>(1001, 20));
    // Switches the cell from a plain count to owned/needed: 12 pieces of type 1001 are in the bag
    // and 20 are asked for.
    cell.showNeedNum();
    EXPECT_EQ(textOf(cell, "count"), "12/20");
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 1001 num: 15 }");
    cell.refresh();
    EXPECT_EQ(textOf(cell, "count"), "15/20");
    // Giving the cell a new item also ends the owned/needed display. Otherwise the text would
    // still contain a slash instead of the bare 3.
    cell.initItem(1201, 3);
    EXPECT_EQ(textOf(cell, "count"), "3");
}

TEST_F(BagTest, EachBagTabRemembersItsSelectedItem) {
    DepotMainUI& bag = open(1);
    tap(cell(bag, 2));
    // Nothing has been tapped on the second tab yet, so it shows an item it selected itself. Going
    // back must restore uid 2, not the item that the first tab would select by default.
    tap(bag, "tep2");
    EXPECT_EQ(textOf(bag, "detail.name"), "<Q7>和氏璧");
    tap(bag, "tep1");
    EXPECT_EQ(textOf(bag, "detail.name"), "<Q4>虎纹宝匣");
}

TEST_F(BagTest, UnavailableItemButtonsShowReason) {
    // Owning Guan Yu is what makes the 30 fragments of type 20001 (uid 41) unfit for synthesis in
    // the third case.
    push<msg::msgs10400>(card(kGuanYu));
    push<msg::msgs10420>();
    // Turns uid 1 into type 1002, which can't be used directly. The uid stays the same, so the
    // first case can still find its cell.
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 1002 num: 12 }");
    // The loop expects that nothing is sent, so requests caused by the messages above have to be
    // dropped first.
    clearSent();
    struct {
        int tab;
        int64_t uid;
        const char *button, *tip;
    } cases[] = {{1, 1, "detail.use", "该道具不能直接使用"},
                 {2, 20, "detail.strengthen", "该装备已强化到最高等级"},
                 {3, 41, "detail.synthesize", "已拥有，无需合成"}};
    for (const auto& [tab, uid, button, tip] : cases) {
        DepotMainUI& bag = open(tab);
        tap(cell(bag, uid));
        tap(bag, button);
        EXPECT_EQ(tips(), std::vector<std::string>{tip});
        // The bag itself must stay on top: a refused button opens no dialog for a count.
        EXPECT_EQ(scene().getTopDialog(), &bag);
        EXPECT_NOTHING_SENT();
        // Each case expects exactly one tip, so time has to pass before the next case shows its
        // own.
        wait(3);
    }
    // The bag shows how many fragments the hero's next star needs.
    EXPECT_EQ(textOf(needDialog<DepotMainUI>(), "detail.count"), "30/20");
}

TEST_F(BagTest, DetailsShowOnlyButtonsThatFitTheItem) {
    struct {
        int tab;
        int64_t uid;
        std::string buttons;
    } cases[] = {{1, 1, "sell use "},         {1, 4, "use "},  {2, 20, "sell strengthen "}, {2, 21, "cultivate "},
                 {3, 40, "sell synthesize "}, {3, 42, "sell "}};
    for (const auto& [tab, uid, buttons] : cases) {
        DepotMainUI& bag = open(tab);
        tap(cell(bag, uid));
        // Joins the names of the visible buttons in the order of the list below, each followed by
        // a space. The expected strings must keep that order and the trailing space. No case
        // expects "resolve", so the test also fails if that button appears.
        std::string shown;
        for (const char* button : {"sell", "use", "strengthen", "synthesize", "cultivate", "resolve"}) {
            if (isShown(bag, std::string("detail.") + button)) shown += std::string(button) + " ";
        }
        EXPECT_EQ(shown, buttons) << uid;
    }
    DepotMainUI& props = open(1);
    tap(cell(props, 4));
    tap(props, "detail.use");  // a ticket opens the dialog where it can be used
    EXPECT_NE(scene().getDialog("ActivityLivelyTurnTablePanel"), nullptr);
    // The first list contains nothing that belongs on the fourth tab. The tab then shows its hint
    // for an empty list and hides the details, as there is no item to describe.
    DepotMainUI& bag = open(4);
    EXPECT_TRUE(isShown(bag, "empty"));
    EXPECT_FALSE(isShown(bag, "detail"));
}

TEST_F(BagTest, SellDialogSendsChosenCountAndShowsReward) {
    DepotMainUI& bag = open(1);
    tap(cell(bag, 1));
    tap(bag, "detail.sell");
    auto& panel = needDialog<ItemSellUI>();
    tap(panel, "selector.max");
    // The price is for the whole chosen count: 12 pieces at 500 each make 6000.
    EXPECT_EQ(textOf(panel, "price"), "6000");
    tap(panel, "selector.reduce");
    tap(panel, "confirm");
    // One step down from the maximum of 12 leaves 11, and the request must carry this count, not
    // the maximum chosen before.
    EXPECT_SENT("msgc10602", "id: 1 num: 11");
    // The amount in the reply doesn't have to match the price in the dialog, since the test only
    // checks that a reward is shown.
    push<msg::msgs10602>("money_type: 8 money_num: 600");
    EXPECT_NE(scene().find("RewardTips"), nullptr);
}

TEST_F(BagTest, UseDialogSendsRequestThatFitsTheItem) {
    push<msg::msgs10601>("bag_item_list { id: 5 type_id: 2002 num: 2 } bag_item_list { id: 6 type_id: 9041 num: 4 }");
    // The same taps lead to different requests. A normal stack sends its full count of 12, type
    // 9041 sends 1 although 4 are owned, and type 2002 goes out as msgc11303, which has other
    // fields.
    struct {
        int64_t uid;
        const char *request, *fields;
    } cases[] = {{1, "msgc10603", "id: 1 num: 12 type_id: 0"},
                 {6, "msgc10603", "id: 6 num: 1 type_id: 0"},  // recharge cards are used one at a time
                 {5, "msgc11303", "index: 2 item_num: 2 gold: 0"}};
    for (const auto& [uid, request, fields] : cases) {
        auto& panel = scene().openDialog<ItemUseUI>({.uid = uid});
        tap(panel, "selector.max");
        tap(panel, "confirm");
        EXPECT_SENT(request, fields);
        push<msg::msgs10603>();
        wait(1);
    }
}

TEST_F(BagTest, RechargeCardMentionsRebateUntilItIsUsedUp) {
    push<msg::msgs10601>("bag_item_list { id: 6 type_id: 9041 num: 4 }");
    // Opens the use dialog for the card, reads the first label in its description and reports
    // whether it mentions the rebate. The dialog is opened anew for each check, so the text is
    // built from the player data of that moment.
    const auto says = [this] {
        auto& dialog = scene().openDialog<ItemUseUI>({.uid = 6});
        const auto& page = dialog.need<ScrollView>("info").getItems().front();
        // The text is copied before the dialog closes, because page and the label belong to the
        // dialog. The cast to a reference throws if the first child is no longer a label.
        const std::string text = dynamic_cast<const Label&>(*page->getChildren().front()).getString();
        dialog.close();
        wait(1);
        return text.find("返利") != std::string::npos;
    };
    push<msg::msgs10200>("id: 1 name: 'a'");
    EXPECT_TRUE(says());
    // With these recharge numbers the rebate no longer applies, and the same card must drop the
    // sentence about it.
    push<msg::msgs10200>("id: 1 name: 'a' total_recharge_num: 600 last_recharge_num: 6");
    EXPECT_FALSE(says());
}

// After the only pack is opened, the next item moves into the details with its use button in the
// same place. A quick second click would then hit an item that the player didn't choose.
TEST_F(BagTest, SecondClickDoesNotUseNextItem) {
    push<msg::msgs10601>("bag_item_list { id: 7 type_id: 1011 num: 1 }");
    DepotMainUI& bag = open(1);
    tap(cell(bag, 7));
    tap(bag, "detail.use");
    EXPECT_SENT("msgc10603", "id: 7 num: 1 type_id: 0");
    push<msg::msgs10601>("bag_item_list { id: 7 type_id: 1011 num: 0 }");
    reply<msg::msgs10603>();
    // The button has to be visible again here. Otherwise the ignored click below would prove
    // nothing.
    EXPECT_TRUE(isShown(bag, "detail.use"));
    // The first click comes 0.8 seconds after the reply and must be ignored. The second comes
    // another 0.8 seconds later and must open the use dialog for the item that is now selected.
    for (const bool counts : {false, true}) {
        wait(0.8f);
        clickAgain();
        EXPECT_EQ(scene().getDialog<ItemUseUI>() != nullptr, counts);
    }
}

TEST_F(BagTest, SinglePackIsOpenedWithoutDialog) {
    push<msg::msgs10601>("bag_item_list { id: 7 type_id: 1011 num: 1 } bag_item_list { id: 8 type_id: 1062 num: 1 }");
    DepotMainUI& bag = open(1);
    tap(cell(bag, 7));
    tap(bag, "detail.use");
    EXPECT_SENT("msgc10603", "id: 7 num: 1 type_id: 0");
    reply<msg::msgs10603>();
    EXPECT_EQ(tips(), std::vector<std::string>{"使用成功"});
    // Owning just one isn't enough to skip the dialog: a single item of type 1062 still opens
    // ItemUseUI and sends nothing yet.
    tap(cell(bag, 8));
    tap(bag, "detail.use");
    EXPECT_NOTHING_SENT();
    EXPECT_NE(scene().getDialog<ItemUseUI>(), nullptr);
}

TEST_F(BagTest, CountRisesWhilePlusButtonIsHeld) {
    auto& panel = scene().openDialog<ItemUseUI>({.uid = 1});
    wait(0.5f);
    const auto count = [&] { return textOf(panel, "selector.count"); };
    // The dialog starts at a count of 1, so one tap gives 2.
    tap(panel, "selector.add");
    EXPECT_EQ(count(), "2");
    Input& input = Application::instance().input();
    const Vec button = panel.need("selector.add").worldBox().getCenterXY();
    // A tap would release the button at once, so the test sends the two phases itself and lets
    // time pass between them.
    input.push(Input::Phase::Began, 0, button);
    wait(0.6f);
    // Holding the button for 0.6 seconds adds two steps, from 2 to 4.
    EXPECT_EQ(count(), "4");
    input.push(Input::Phase::Ended, 0, button);
    frame();
    // Letting go ends the repetition and doesn't count as another tap, so the count stays at 4.
    EXPECT_EQ(count(), "4");
    tap(panel, "selector.add10");
    // Ten more would be 14, but uid 1 has only 12 pieces. The count stops there and the button for
    // the maximum turns grey.
    EXPECT_EQ(count(), "12");
    EXPECT_TRUE(panel.need("selector.max").isGray());
    tap(panel, "selector.reduce10");
    EXPECT_EQ(count(), "2");
}

TEST_F(BagTest, PacksAndTicketsHaveRedDotsInBag) {
    RedDotManager::instance().initRedDots();
    // Removes a pack from which the player can choose a sword, and a ticket. Both would have a red dot.
    push<msg::msgs10601>("bag_item_list { id: 3 type_id: 1302 num: 0 }");
    // Both removals are needed so that the first tab starts without a dot. Otherwise the cases
    // below couldn't tell whether their own item caused it.
    push<msg::msgs10601>("bag_item_list { id: 4 type_id: 500 num: 0 }");
    DepotMainUI& bag = open(1);
    // The pair holds the dots of the first tab, which has the packs and tickets, and of the third
    // tab, which has the fragments.
    const auto dots = [&] { return std::pair(hasRedDot(bag.need("tep1")), hasRedDot(bag.need("tep3"))); };
    // The red dot is for the 30 fragments of Guan Yu. For fragments of a sword, the tab has none.
    EXPECT_EQ(dots(), std::pair(false, true));
    // Once the hero is owned, his fragments no longer call for attention, so the third tab is
    // expected without a dot from here on.
    own(card(kGuanYu));
    // Packs with a hero, equipment, skill books, diamonds and materials, and a ticket for the wheel.
    for (const auto& [id, calls] :
         {std::pair("1011", true), {"1030", true}, {"51000", true}, {"390", true}, {"247", false}, {"500", true}}) {
        const std::string item = std::string("bag_item_list { id: 50 type_id: ") + id;
        push<msg::msgs10601>(item + " num: 1 }");
        // The dots are checked after a short wait and not directly after the message.
        wait(0.1f);
        EXPECT_EQ(dots(), std::pair(calls, false)) << id;
        // The cell of the item must agree with its tab, so that the player finds the item that
        // caused the dot.
        EXPECT_EQ(hasRedDot(*cell(bag, 50).getChildren().front()), calls) << id;
        // Removing the item must also clear the dot. This brings the bag back to its starting
        // state for the next type under the same uid 50.
        push<msg::msgs10601>(item + " num: 0 }");
        wait(0.1f);
        EXPECT_EQ(dots(), std::pair(false, false));
    }
}

TEST_F(BagTest, SynthesisSendsFragmentsForWholeItems) {
    DepotMainUI& bag = open(3);
    EXPECT_TRUE(isShown(*cell(bag, 40).getChildren().front(), "hongdian"));  // enough fragments for a sword
    tap(cell(bag, 40));
    EXPECT_EQ(textOf(bag, "detail.price.value"), "8");
    tap(bag, "detail.synthesize");
    auto& panel = needDialog<ItemSynthesizeUI>();
    tap(panel, "selector.max");
    // A sword takes 10 fragments, so 35 are enough for 3 swords and 5 are left over.
    EXPECT_EQ(textOf(panel, "selector.count"), "3");
    tap(panel, "confirm");
    // The request names the fragments by their type and not by uid 40, which is why id is 0. It
    // counts fragments, not swords: 3 times 10 is 30.
    EXPECT_SENT("msgc10604", "id: 0 target_id: 49001 use_num: 30");
    wait(1);
    push<msg::msgs10604>("get_item { id: 30001 num: 3 }");
    EXPECT_EQ(textOf(scene(), "RewardTips.count"), "X 3");
    // A hero is made without a dialog for the number.
    tap(cell(bag, 41));
    // All 30 fragments go into one hero, so there is no count to choose and the request is sent
    // directly.
    tap(bag, "detail.synthesize");
    EXPECT_SENT("msgc10604", "id: 0 target_id: 20001 use_num: 30");
}

TEST_F(BagTest, ChoicePackSendsChosenReward) {
    DepotMainUI& bag = open(1);
    tap(cell(bag, 3));
    tap(bag, "detail.use");
    auto& panel = needDialog<ItemSelectPanel>();
    wait(0.5f);
    // The confirm button stays hidden until a reward is chosen, so a pack can't be opened without
    // a choice.
    EXPECT_FALSE(isShown(panel, "confirm"));
    // Selects the second of three rewards, which stand in one row.
    const Rect list = panel.need("scrollView").worldBox();
    tapAt(list.getCenterXY());
    wait(0.5f);
    tap(panel, "selector.add");
    tap(panel, "confirm");
    // id and num describe the packs, two of the three owned, while type_id is the chosen reward.
    EXPECT_SENT("msgc10603", "id: 3 num: 2 type_id: 1002");
    push<msg::msgs10603>("get_item_id: 1002 get_item_num: 2");
    EXPECT_EQ(textOf(scene(), "RewardTips.count"), "X 2");
}

TEST_F(BagTest, UsedStratagemShowsItsReward) {
    open(1);
    push<msg::msgs11303>("item_id: 2001 item_num: 2");
    EXPECT_EQ(textOf(scene(), "RewardTips.name"), "银币");
    // Two pieces of the stratagem bring 20000 silver, so the shown count is the total and not the
    // amount for one piece.
    EXPECT_EQ(textOf(scene(), "RewardTips.count"), "X 20000");
}

// Lists reuse their cells while the player scrolls.
TEST_F(BagTest, ReusedBagCellShowsNothingOfPreviousItem) {
    // Without the hero, the cell for uid 41 wouldn't be in the state of an owned hero that the
    // list below asks for.
    push<msg::msgs10400>(card(kGuanYu));
    // Writes down what a cell shows as text: the string of each visible label and a "|" for each
    // visible node. A hidden node is left out with everything below it. An extra visible node
    // changes the result even if it has no text, but a wrong picture or color doesn't.
    const auto look = [](const Node& cell) {
        std::string all;
        // A std::function, because the lambda has to call itself for the children.
        const std::function<void(const Node&)> add = [&](const Node& node) {
            if (!node.isVisible()) return;
            if (const auto* label = dynamic_cast<const Label*>(&node)) all += label->getString();
            all += "|";
            for (const auto& child : node.getChildren()) add(*child);
        };
        add(cell);
        return all;
    };
    const auto show = [](DepotItemView& view, int64_t uid) {
        view.setModel({.item = DepotManager::instance().getItemByUid(uid)});
    };
    // A stack, strengthened equipment, a treasure, fragments of equipment, and fragments of a hero whom the player has.
    constexpr int64_t kItems[] = {1, 20, 21, 40, 41};
    // Goes through all 25 ordered pairs, including an item followed by itself. The order matters,
    // since a part shown for the first item may be one that the second never touches.
    for (const int64_t before : kItems) {
        for (const int64_t now : kItems) {
            const auto used = create<DepotItemView>(nullptr), fresh = create<DepotItemView>(nullptr);
            show(*used, before);
            show(*used, now);
            show(*fresh, now);
            EXPECT_EQ(look(*used), look(*fresh)) << before << " " << now;
        }
    }
}

TEST_F(BagTest, BagAcceptsUidThatChangesItsItemType) {
    // One type for each kind of item that the bag treats differently. Each tab goes through all 49
    // ordered pairs, always under uid 70.
    const int kinds[] = {1001, 49001, 30001, 40001, 50001, 120011, 16001};
    for (int tab = 1; tab <= 4; ++tab) {
        DepotMainUI& bag = open(tab);
        for (const int before : kinds) {
            for (const int after : kinds) {
                const auto turnInto = [&](int id) {
                    push<msg::msgs10601>("bag_item_list { id: 70 type_id: " + std::to_string(id) + " num: 1 }");
                };
                turnInto(before);
                // Depending on its type, the item may belong to another tab. The loop therefore
                // taps the cell only if it is there, while cell() would throw.
                for (DepotItemView* view : viewsOf(bag)) {
                    if (view->getItem()->getUid() == 70) tap(*view);
                }
                // The type changes while the item may be selected, so the open details have to
                // cope with an item of another kind under the same uid.
                turnInto(after);
                // The item is fetched again, because a new type may need another model class. An
                // old pointer could still refer to the former one.
                const auto item = DepotManager::instance().getItemByUid(70);
                ASSERT_EQ(item->getType(), ItemUtil::getType(after));
                ASSERT_EQ(dynamic_cast<RuneItemModel*>(item.get()) != nullptr, after == 50001) << before;
            }
        }
        bag.close();
        wait(1);
    }
}

TEST_F(BagTest, ReservedInscriptionsAreHiddenFromItemChooser) {
    push<msg::msgs10601>(
        "bag_item_list { id: 71 type_id: 120011 num: 1 } bag_item_list { id: 72 type_id: 120011 num: 1 }");
    // Counts the inscriptions that the chooser offers while one entry is reserved. The second
    // argument decides what the reserved key means: with false it is a uid, with true a type id.
    const auto offered = [](int64_t reserved, bool alone) {
        return PropChoosePanel::getItemList(
                   {.checkHandler = [](const BaseItemModel& item) { return item.isInscription(); },
                    .reserved = {{reserved, 1}}},
                   alone)
            .size();
    };
    // As a uid, 71 hides one of the two inscriptions, and 120011 matches no uid, so both remain.
    EXPECT_EQ(std::pair(offered(71, false), offered(120011, false)), std::pair(1ul, 2ul));
    // As a type id, 71 matches nothing, while 120011 hides both although the reserved count is 1.
    EXPECT_EQ(std::pair(offered(71, true), offered(120011, true)), std::pair(2ul, 0ul));
}

TEST_F(BagTest, ItemChooserSubtractsReservedItems) {
    push<msg::msgs10601>(R"(
        bag_item_list { id: 60 type_id: 60035 num: 5 } bag_item_list { id: 61 type_id: 60036 num: 2 }
        bag_item_list { id: 62 type_id: 60118 num: 1 })");
    // The keys are type ids here. Of the 5 pieces of 60035, 2 are reserved and 3 remain. Of 60036
    // both are reserved, so its cell must disappear instead of showing 0.
    auto& chooser = scene().openDialog<PropChoosePanel>({.reserved = {{60035, 2}, {60036, 2}}});
    wait(1);
    const auto offered = [&] {
        std::string all;
        for (DepotItemView* view : viewsOf(chooser)) {
            // A cell for a single piece has an empty count, which is read as 1.
            const std::string count = textOf(*view->getChildren().front(), "count");
            all += std::to_string(view->getItem()->getUid()) + "x" + (count.empty() ? "1" : count) + " ";
        }
        return all;
    };
    EXPECT_EQ(offered(), "60x3 62x1 ");
    // The button turns the order around, and a second tap has to restore the first order exactly.
    tap(chooser, "sort");
    EXPECT_EQ(offered(), "62x1 60x3 ");
    tap(chooser, "sort");
    EXPECT_EQ(offered(), "60x3 62x1 ");
}

TEST_F(BagTest, DetailsListAttributesOfTreasuresAndRunes) {
    push<msg::msgs10601>(R"(
        bag_item_list { id: 30 type_id: 71001 num: 1 msg_magic_weapon_info { level: 1 star: 1 } }
        bag_item_list { id: 50 type_id: 50001 num: 1 msgrunestone_info { atr_id_list: 101 skill_list: 60118 } })");
    DepotMainUI& equips = open(2);
    tap(cell(equips, 30));
    // Reads the first label of the description. It works for the second and the fourth tab alike,
    // as both keep this text in detail.info.
    const auto info = [](const DepotMainUI& bag) {
        const auto& page = bag.need<ScrollView>("detail.info").getItems().front();
        return dynamic_cast<const Label&>(*page->getChildren().front()).getString();
    };
    const std::string treasure = info(equips);
    // The value already contains the bonus for one star: about 220.67 at level 1 plus 5 percent is
    // 231.7, shown without decimals.
    EXPECT_NE(treasure.find("等级属性<A0> 兵力上限 <A2>+231"), std::string::npos) << treasure;
    // The star that has been reached and the next one differ only in their color tag, so the test
    // compares the tags as well.
    EXPECT_NE(treasure.find("<Q5>一星：所有属性增加5%\n<Study1>二星：所有属性增加10%"), std::string::npos) << treasure;
    const std::string rune = info(open(4));
    EXPECT_NE(rune.find("兵力上限 <A2>+525<A0>\n<Q6>无双武力"), std::string::npos) << rune;
}

TEST_F(BagTest, CostCellShowsOwnedAndNeededCount) {
    auto holder = std::make_shared<Node>();
    scene().addChild(holder);
    holder->setPosition(300, 300);
    creatItemNode(*holder, {1001, 5});
    // The second call replaces the cell made by the first, so the holder still has one child. The
    // last argument asks for owned/needed.
    ItemNode& cell = creatItemNode(*holder, {1001, 20}, true);
    EXPECT_EQ(textOf(cell, "count"), "12/20");
    EXPECT_EQ(holder->getChildren().size(), 1u);
    const ItemNode::Need need = cell.showNeedNum();
    // Besides changing the text, showNeedNum() returns the numbers and the uid of the stack they
    // come from.
    EXPECT_EQ(std::tuple(need.owned, need.needed, need.uid), std::tuple(12, 20, 1));

    // The tooltip is shown while a finger rests on the cell, but only if the cell accepts touches.
    const auto press = [&](Input::Phase phase) {
        Application::instance().input().push(phase, 0, cell.worldBox().getCenterXY());
        wait(0.5f);
    };
    press(Input::Phase::Began);
    EXPECT_NE(scene().getDialog<ItemTips>(), nullptr);
    press(Input::Phase::Ended);
    EXPECT_EQ(scene().getDialog<ItemTips>(), nullptr);
    cell.setTouchEnable(false);
    press(Input::Phase::Began);
    EXPECT_EQ(scene().getDialog<ItemTips>(), nullptr);
    press(Input::Phase::Ended);

    const auto costs = std::make_shared<ScrollView>(Size{400, 100});
    scene().addChild(costs);
    resetScoolItemNode(*costs, {{1001, 12}}, true);
    // checkNeedItem() returns true if something is missing. Exactly 12 of 12 is enough, so it
    // returns false here.
    EXPECT_FALSE(checkNeedItem(*costs));
    resetScoolItemNode(*costs, {{1001, 12}, {101, 1}}, true);
    // The player has no gold, so one missing cost is enough for the whole list, and the tip names
    // that item.
    EXPECT_TRUE(checkNeedItem(*costs));
    EXPECT_EQ(tips(), std::vector<std::string>{"所需金币不足"});
}
