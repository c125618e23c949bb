/*
 * Checks how the client lists, wears, buys and expires the lord's looks: portraits, city skins,
 * marches and other kinds, each with its own ids. Message 10213 brings the owned looks, while
 * 10214 carries a type and an id and serves both for wearing and for buying one. Tests change the
 * owned looks by a reply, then read the rows of the wardrobe, which are sorted anew when a look is
 * gained, worn or expired. End times are absolute server times, so waiting is enough to let a look
 * run out.
 */
#include "Dialog.h"
#include "Looks/LordLook.h"
#include "Player/GamePlayer.h"
#include "Questions/CostConfirmPanel.h"
#include "platform/Widgets.h"
#include "proto/Achievement.pb.h"
#include "proto/Bag.pb.h"
#include "proto/Player.pb.h"
#include "shared/lord/PlayerAttr.h"
#include "support/GameTest.h"

namespace {

class WardrobeTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 42 name: \"刘备\" level: 30 icon: 1 diamond: 5000");
        // Fixes the server time from which the tests count their end times.
        push<msg::msgs10202>("cur_time: 1000000");
        link().sent.clear();
    }
    // The panel starts on its first tab, so only the others need a tap. The two waits take 2
    // seconds in all, which tests with expiring looks must include in their times.
    Dialog& open(int tab) {
        scene().openDialog("Player.ChangeIconPanel");
        wait(1);
        Dialog& panel = needDialog("ChangeIconPanel");
        if (tab > 1) tap(panel, "tep" + std::to_string(tab));
        wait(1);
        link().sent.clear();
        return panel;
    }
    static std::string row(int index, const char* part) {
        return "scrollView.updateItem" + std::to_string(index) + "." + part;
    }
    static std::vector<int> idsOf(PlayerEffectType kind) {
        std::vector<int> ids;
        for (const LordLook& look : looksOf(kind)) ids.push_back(look.id);
        return ids;
    }
};

}  // namespace

TEST_F(WardrobeTest, LooksAreSortedByWornOwnedAndQuality) {
    push<msg::msgs10200>("id: 42 icon: 2");
    // Portraits that players can't choose are missing.
    EXPECT_EQ(idsOf(PlayerEffectType::icon), (std::vector{2, 101, 102, 1, 3}));
    reply<msg::msgs10213>("icon_list { id: 3 end_time: -1 }");
    // Owning portrait 3 lifts it from the last place to the second, right behind the worn one.
    EXPECT_EQ(idsOf(PlayerEffectType::icon), (std::vector{2, 3, 101, 102, 1}));
    // Ids are separate for each kind: owning portrait 3 doesn't affect city skin 3.
    EXPECT_EQ(idsOf(PlayerEffectType::cityicon), (std::vector{1, 2, 3}));
}

// The player has the default appearance even if the list of owned looks doesn't contain it.
TEST_F(WardrobeTest, PlayerCanChangeBackToDefaultSkin) {
    // The reply makes skin 3 both owned and worn, so it takes the first row and the default skin
    // the second.
    reply<msg::msgs10214>("type: 4 id: 3 end_time: -1");
    Dialog& panel = open(4);
    EXPECT_EQ(textOf(panel, row(1, "name")), "至尊特权");
    EXPECT_TRUE(isShown(panel, row(1, "use")));
    EXPECT_EQ(textOf(panel, row(2, "name")), "默认皮肤");
    EXPECT_EQ(textOf(panel, row(2, "time.left")), "永久");
    tap(panel, row(2, "button1"));
    EXPECT_SENT("msgc10214", "type: 4 id: 1");
    reply<msg::msgs10214>("type: 4 id: 1 end_time: -1");
    EXPECT_EQ(textOf(panel, "name"), "默认皮肤");
    EXPECT_EQ(textOf(panel, row(1, "name")), "默认皮肤");
    // The rows have changed places after the reply. A repeated click must not send a second
    // change.
    clickAgain();
    EXPECT_NOTHING_SENT();
}

// The appearance of a city can't change during a match.
TEST_F(WardrobeTest, CitySkinChangeSendsNothingDuringMatch) {
    reply<msg::msgs10214>("type: 4 id: 3 end_time: -1");
    // The map id puts the player into a match. The skin is owned already, so the match alone keeps
    // the client from sending the change.
    push<msg::msgs10200>("id: 42 map_id: 7 cityicon: 3");
    Dialog& panel = open(4);
    tap(panel, row(2, "button1"));
    EXPECT_NE(scene().getDialog<CostConfirmPanel>(), nullptr);
    EXPECT_NOTHING_SENT();
}

TEST_F(WardrobeTest, LockedLookIsBoughtUnlockedByItemOrShowsItsSource) {
    Dialog& panel = open(1);
    // Looks up the row by name, because the order depends on what is worn and owned. FAIL leaves
    // only this lambda, so the test goes on after a missing name.
    const auto choose = [&](const char* name) {
        for (int i = 1; i <= 4; ++i) {
            if (textOf(panel, row(i, "name")) == name) return tap(panel, row(i, "button2"));
        }
        FAIL() << name;
    };
    choose("巅峰战神");
    EXPECT_EQ(tips(), std::vector<std::string>{"巅峰竞技场第1名"});
    tap(panel, "tep3");
    wait(1);
    choose("经典特效");
    wait(1);
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc10214", "type: 3 id: 101");
    // The server refuses the purchase, so the effect stays locked.
    reply<msg::msgs10214>("err_code: 10214");
    wait(2);
    tap(panel, "tep1");
    wait(1);
    // Without a suitable item in the bag, the button only tells where the portrait comes from.
    // With one, it opens the choice of items.
    choose("皇帝");
    EXPECT_EQ(tips().back(), "获得途径：皇帝俸禄");
    EXPECT_EQ(panel.getDialog("RoleChangePlayerItemChoicePanel"), nullptr);
    push<msg::msgs10600>("bag_item_list { id: 9 type_id: 1079 num: 1 }");
    choose("皇帝");
    wait(1);
    Dialog& choice = needDialog("RoleChangePlayerItemChoicePanel");
    // The button to confirm appears only after an item has been chosen.
    EXPECT_FALSE(isShown(choice, "button1"));
    tap(choice, "scrollviewnode.item1.bg");
    // The bag becomes empty while the choice is open. The client must look at the bag again on the
    // tap instead of relying on the item chosen before.
    push<msg::msgs10600>();
    tap(choice, "button1");
    EXPECT_EQ(tips().back(), "所选道具不足");
    EXPECT_NOTHING_SENT();
    push<msg::msgs10600>("bag_item_list { id: 9 type_id: 1079 num: 1 }");
    tap(choice, "button1");
    // The item is named by its id in the bag, 9, and not by its type 1079.
    EXPECT_SENT("msgc10603", "id: 9 num: 1 type_id: 0");
}

TEST_F(WardrobeTest, RemainingTimeOfLookCountsDown) {
    const int64_t now = GamePlayer::instance().getServerTime();
    // At most the two largest units are shown: 3661 seconds beyond a day are 1 hour, 1 minute and
    // 1 second, of which only the hour appears. A time in the past gives an empty text.
    const std::pair<int64_t, const char*> cases[] = {{now + kDaySeconds + 3661, "1天1小时"},
                                                     {now + 3599, "59分59秒"},
                                                     {now + 45, "45秒"},
                                                     {now - 5, ""},
                                                     {GamePlayer::kPermanent, "永久"}};
    for (const auto& [end, text] : cases) EXPECT_EQ((LordLook{.endTime = end}.getTimeText()), text);

    GamePlayer::instance().onGameDataLoadFinishNotify();  // starts the check for expired skins
    wait(0.2f);
    push<msg::msgs11900>();
    wait(1);
    // The waits up to the first check add up to about 3.2 seconds, so the look is still valid
    // there. After 6 more seconds its end has passed.
    reply<msg::msgs10214>("type: 5 id: 3 end_time: " + std::to_string(now + 6));
    Dialog& panel = open(5);
    EXPECT_EQ(textOf(panel, row(1, "name")), "御驾亲征");
    EXPECT_TRUE(isShown(panel, row(1, "jiahao")));
    wait(6);  // the look expires
    EXPECT_EQ(textOf(panel, row(1, "name")), "默认行军");
    EXPECT_EQ(textOf(panel, "name"), "默认行军");
}

// If an expired look still counted as owned, a tap on its button would buy it again without a question.
TEST_F(WardrobeTest, ExpiredLookIsNoLongerOwned) {
    const int64_t now = GamePlayer::instance().getServerTime();
    // Opening the panel takes 2 of the 4 seconds, so the look is owned at first and expired after
    // the next wait.
    reply<msg::msgs10214>("type: 3 id: 101 end_time: " + std::to_string(now + 4));
    Dialog& panel = open(3);
    EXPECT_FALSE(isShown(panel, row(1, "button2")));
    wait(4);
    EXPECT_TRUE(isShown(panel, row(1, "button2")));
    // The value 0 takes off the worn effect, so neither row may be marked as in use.
    push<msg::msgs10201>("type: 25 value: 0");
    EXPECT_FALSE(isShown(panel, row(1, "use")));
    EXPECT_FALSE(isShown(panel, row(2, "use")));
}

// If diamonds are missing, the client leads to the shop. For looks that have no price, the server decides.
TEST_F(WardrobeTest, LookPreviewBuysOnlyAffordableLook) {
    // Look 101 costs more than 2000 and at most 3000 diamonds, so the first two cases differ only
    // in whether the player can pay. Look 201 is requested even with no diamonds.
    const struct {
        int look, diamonds;
        const char *button, *sent;
    } cases[] = {{101, 3000, "购 买", "msgc10214 {type: 3 id: 101}"},
                 {101, 2000, "购 买", ""},
                 {201, 0, "更 换", "msgc10214 {type: 3 id: 201}"}};
    for (const auto& [look, diamonds, button, sent] : cases) {
        SCOPED_TRACE(diamonds);
        GamePlayer::instance().setDiamond(diamonds);
        scene().openDialog("Player.AvatarPreviewPanel", {{"type", 3}, {"id", look}});
        wait(1);
        Dialog& panel = needDialog("AvatarPreviewPanel");
        EXPECT_EQ(panel.need<Button>("xingxiang").getString(), button);
        tap(panel, "xingxiang");
        EXPECT_EQ(nextSent(), sent);
        // The reply comes in each case, even if nothing was asked, to check that the open preview
        // shows a look as worn once the server grants it.
        reply<msg::msgs10214>("type: 3 id: " + std::to_string(look) + " end_time: -1");
        EXPECT_TRUE(isShown(panel, "use"));
        scene().closeAllDialog();
        wait(1);
        // An empty list takes the looks away again. Otherwise look 101 would still be owned in the
        // second case and not be for sale.
        reply<msg::msgs10213>("");
    }
}
