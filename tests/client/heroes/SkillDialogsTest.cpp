/*
 * Tests the dialogs in which a hero learns, transfers and resets passive skills or opens slots,
 * and at the end the marks on items that the player already has. A test pushes hero cards and a
 * bag, opens a dialog, taps through the questions that follow and compares the request that is
 * finally sent. It also gives the server's answer, first the changed data and then the reply. open
 * creates a dialog and drops the requests caused by that, while opened fetches one that a tap has
 * brought up and keeps the requests for the next check.
 */
#include <algorithm>
#include <array>
#include <sstream>

#include "Bag/OwnedNote.h"
#include "Growth/PieceExchangePanel.h"
#include "Hero/HeroSteps.h"
#include "Item/Balance.h"
#include "Item/ItemTips.h"
#include "Recruit/RecruitChoices.h"
#include "Skills/PsvDescripePanel.h"
#include "Skills/PsvLearnPanel.h"
#include "Skills/PsvLearnTips.h"
#include "Skills/PsvResetPanel.h"
#include "Skills/PsvSideView.h"
#include "Skills/PsvSkillSolt.h"
#include "Skills/PsvTransPanel.h"
#include "Skills/SoltUnlockPanel.h"
#include "UI/ConfirmPanel.h"
#include "platform/ScrollView.h"
#include "platform/Widgets.h"
#include "proto/Monster.pb.h"
#include "proto/hero2.pb.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;
// A skill and its book share one id, so these numbers are used both for items in the bag and for
// skills in slots.
constexpr int kLowForce = 60035, kHighForce = 60036, kHighGuard = 60012;

class SkillDialogsTest : public HeroTest {
protected:
    static std::string uid(int heroId) { return std::to_string(uidOf(heroId)); }
    // Word n describes slot n: a skill id, 0 for an open empty slot, or - for a closed one. So
    // "60012 0 0 - 0" gives the positions 1, 2, 3 and 5. pos and skill_id_list are parallel lists
    // and must grow together. The text begins with a space so that it can follow other card fields
    // directly.
    static std::string solts(const std::string& skills) {
        std::string fields;
        int pos = 0;
        std::istringstream words(skills);
        for (std::string id; words >> id;) {
            ++pos;
            if (id != "-") fields += " pos: " + std::to_string(pos) + " skill_id_list: " + id;
        }
        return fields;
    }
    // Fills the bag with these item ids and numbers.
    void setBag(const std::vector<std::pair<int, int>>& items) {
        // The item id also serves as the uid, so each id should be given only once. An empty list
        // empties the bag.
        std::string bag;
        for (const auto& [id, count] : items)
            bag += "bag_item_list { id: " + std::to_string(id) + " type_id: " + std::to_string(id) +
                   " num: " + std::to_string(count) + " } ";
        push<msg::msgs10600>(bag);
    }
    // The message describes the whole lord, so this also sets his level to 60.
    void setDiamonds(int diamonds) {
        push<msg::msgs10200>("id: 1 level: 60 diamond: " + std::to_string(diamonds));
        clearSent();
    }
    template <class D>
    D& open(typename D::Args args) {
        D& dialog = scene().openDialog<D>(std::move(args));
        wait(1);
        clearSent();
        return dialog;
    }
    // Looks the dialog up again at each call. If it is absent, the exception makes this test fail
    // at once, where a null pointer could end the whole run.
    template <class D>
    D& opened() {
        wait(0.5f);
        D* dialog = scene().getDialog<D>();
        if (!dialog) throw std::runtime_error("the expected dialog isn't open");
        return *dialog;
    }
};

}  // namespace

// ---------------------------------------------------------------- slots

TEST_F(SkillDialogsTest, TapOnSkillSlotOpensDialogForItsState) {
    own(card(kGuanYu, "quality: 7 level: 25" + solts("60012 0")));
    auto& panel = open<PsvTransPanel>({});  // any dialog that can contain the view
    auto& view = panel.add(create<PsvSoltView>());
    view.setPosition(480, 270);
    view.setModel(hero(kGuanYu).getSoltByPos(4));
    tap(view);
    EXPECT_EQ(tips(), (Strings{"武将40级解锁"}));
    // Slot 2 is open and empty. With kOnlyOpen a tap must not lead to learning, but with the
    // default use below it must.
    view.setModel(hero(kGuanYu).getSoltByPos(2), PsvSoltView::Use::kOnlyOpen);
    tap(view);
    EXPECT_FALSE(scene().getDialog<PsvLearnPanel>());
    view.setModel(hero(kGuanYu).getSoltByPos(2));
    tap(view);
    EXPECT_EQ(textOf(opened<PsvLearnPanel>(), "heroName"), "关羽");
    opened<PsvLearnPanel>().close();
    wait(0.5f);
    view.setModel(hero(kGuanYu).getSoltByPos(1));
    tap(view);
    auto& book = opened<PsvDescripePanel>();
    EXPECT_EQ(textOf(book, "title"), "高级固法");
    EXPECT_EQ(textOf(book, "yizhuangbei"), "关羽");
    EXPECT_FALSE(isShown(book, "button"));  // the skill can only be locked in the dialog for learning
    book.close();
    view.setModel(hero(kGuanYu).getSoltByPos(1), PsvSoltView::Use::kNone);
    wait(0.5f);
    // Only the beginning of the touch is sent and not its end, so the finger rests on the view for
    // half a second.
    Application::instance().input().push(Input::Phase::Began, 0, view.worldBox().getCenterXY());
    wait(0.5f);
    EXPECT_TRUE(scene().getDialog<ItemTips>());  // the tooltip describes the skill
}

TEST_F(SkillDialogsTest, SkillSlotOpensOnlyWithFullPrice) {
    own(card(kGuanYu, "quality: 7 level: 25" + solts("0")));
    push<msg::msgs10200>("id: 1 level: 60 gold: 20000");
    // This is one fragment less than the slot costs. The gold is already enough, as the same
    // amount pays for the slot later in the test.
    setBag({{kGuanYu + 10000, 9}});
    auto& panel = open<SoltUnlockPanel>({.heroId = kGuanYu, .solt = 2});
    EXPECT_EQ(textOf(panel, "title"), "解锁第2被动技能槽位");
    EXPECT_EQ(textOf(panel, "need1.value"), "9/10");
    EXPECT_FALSE(isShown(panel, "need3"));
    tap(panel, "queding");
    EXPECT_EQ(tips(), (Strings{"条件未满足，无法解锁"}));
    tap(panel, "need1.go");
    opened<PieceExchangePanel>().close();
    setBag({{kGuanYu + 10000, 10}});
    push<msg::msgs10601>();
    wait(1);
    EXPECT_FALSE(isShown(panel, "need1.go"));
    tap(panel, "queding");
    EXPECT_SENT("msgc10419", "card_id: " + uid(kGuanYu) + " skill_pos: 2");
    // The dialog closes right after the request, without waiting for the reply.
    EXPECT_TRUE(panel.isClosing());
}

// ---------------------------------------------------------------- learning

TEST_F(SkillDialogsTest, LearningQuestionIsTurnedOffSeparatelyForLockedSkill) {
    own(card(kGuanYu, "quality: 7 level: 45" + solts("60012 60037")));
    setBag({{kLowForce, 3}, {kHighForce, 3}});
    setDiamonds(300);
    auto& panel = open<PsvLearnPanel>({.heroId = kGuanYu});
    tap(panel, "tab2");
    EXPECT_EQ(textOf(panel, "bookList.updateItem1.name"), "低级智力");  // he has learned this skill
    EXPECT_TRUE(isShown(panel, "bookList.updateItem1.xuehui"));
    tap(panel, "learn.xuexibutton");
    EXPECT_EQ(tips(), (Strings{"已学会该技能"}));
    wait(1);
    tap(panel, "bookList.updateItem2");
    tap(panel, "learn.xuexibutton");
    auto& question = opened<PsvLearnTips>();
    EXPECT_EQ(textOf(question, "text"), "是否确定让<New7>关羽<A0>学习技能<New9>低级武力<A0>吗？");
    EXPECT_TRUE(isShown(question, "tishi"));
    // This turns off the question only for learning without a lock. It must not silence the
    // question about a locked skill further down.
    tap(question, "prices.notips");
    tap(question, "ok");
    EXPECT_SENT("msgc10418", "card_id: " + uid(kGuanYu) + " item_type_id: 60035");
    push<msg::msgs10407>(card(kGuanYu, "quality: 7 level: 45" + solts("60012 60035")));
    push<msg::msgs10601>("bag_item_list { id: 60035 type_id: 60035 num: 2 }");
    // When the reply arrives, slot 2 already holds the new skill. The panel must have remembered
    // the old one to name it as lost.
    reply<msg::msgs10418>("card_id: " + uid(kGuanYu) + " skill_pos: 2");
    EXPECT_SENT("msgc10444", "");
    EXPECT_EQ(textOf(panel, "lost"), "失去 低级智力");
    EXPECT_EQ(textOf(panel, "bookList.updateItem1.name"), "低级武力");
    wait(1);

    // With a locked skill the question appears again, and the lock has its own price.
    for (const bool isLocked : {true, false, true}) {  // the same button locks the skill and releases it
        // Locking needs no reply from the server. The client keeps the lock and sends it as
        // lock_pos with the learning request. After the three rounds the skill is locked.
        tap(panel, "solts.skill1");
        tap(opened<PsvDescripePanel>(), "button");
        tap(opened<ConfirmPanel>(), "ok");
        wait(1);
        EXPECT_EQ(isShown(panel, "solts.skill1.suoding"), isLocked);
    }
    EXPECT_TRUE(isShown(panel, "learn.lockbook.spend"));
    panel.need<ScrollView>("bookList").scrollToBottom();
    tap(panel, "tab3");  // another list begins at its top
    tap(panel, "bookList.updateItem2");
    tap(panel, "learn.xuexibutton");
    EXPECT_EQ(textOf(opened<PsvLearnTips>(), "prices.note"), "当前武将已进行技能锁定，学习技能时需要消耗300 元宝");
    // One diamond is missing, so "ok" sends nothing and offers a recharge. The question stays
    // open, and the same dialog is used again below.
    setDiamonds(299);
    tap(opened<PsvLearnTips>(), "ok");
    EXPECT_NOTHING_SENT();
    needDialog("TerrCommonConfirmPanel").close();  // leads to the recharge dialog
    wait(1);
    // With one scroll the price in diamonds disappears, and with none it returns. The order
    // matters: the loop has to end with 0 so that the lock is then paid with diamonds.
    for (const int scrolls : {1, 0}) {
        push<msg::msgs10601>("bag_item_list { id: 9021 type_id: 9021 num: " + std::to_string(scrolls) + " }");
        EXPECT_EQ(isShown(panel, "learn.lockbook.spend"), scrolls == 0) << "one scroll pays for the lock";
    }
    setDiamonds(300);
    tap(opened<PsvLearnTips>(), "ok");
    EXPECT_SENT("msgc10418", "card_id: " + uid(kGuanYu) + " item_type_id: 60036 lock_pos: 1");
    // The error reply ends this request without changing hero or bag, so the same book can be
    // learned again below.
    reply<msg::msgs10418>("err_code: 10418");

    panel.close();
    wait(1);
    // The lock lasts only as long as the panel. Otherwise the last request of this test would
    // still contain lock_pos.
    EXPECT_EQ(hero(kGuanYu).getPsvSlotLock(), 0);
    clearSent();
    auto& again = open<PsvLearnPanel>({.heroId = kGuanYu});
    tap(again, "tab3");
    tap(again, "bookList.updateItem2");
    tap(again, "learn.xuexibutton");  // the question for learning without a lock is turned off
    wait(1);
    EXPECT_SENT("msgc10418", "card_id: " + uid(kGuanYu) + " item_type_id: 60036");
}

TEST_F(SkillDialogsTest, LearningQuestionTurnedOffWithFreeSlotStillWarnsOfReplacedSkill) {
    own(card(kGuanYu, "quality: 7 level: 45" + solts("60012 0")));
    setBag({{kLowForce, 3}, {kHighForce, 3}});
    auto& panel = open<PsvLearnPanel>({.heroId = kGuanYu});
    tap(panel, "tab2");
    tap(panel, "owned");
    tap(panel, "learn.xuexibutton");
    // Slot 2 is free, so no skill would be lost and there is no warning. Turning off this question
    // therefore doesn't mean that the player agrees to lose a skill later.
    EXPECT_FALSE(isShown(opened<PsvLearnTips>(), "tishi"));
    tap(opened<PsvLearnTips>(), "prices.notips");
    tap(opened<PsvLearnTips>(), "ok");
    EXPECT_SENT("msgc10418", "card_id: " + uid(kGuanYu) + " item_type_id: 60035");
    push<msg::msgs10407>(card(kGuanYu, "quality: 7 level: 45" + solts("60012 60035")));
    reply<msg::msgs10418>("card_id: " + uid(kGuanYu) + " skill_pos: 2");
    wait(1);
    clearSent();
    tap(panel, "tab3");
    tap(panel, "bookList.updateItem1");
    tap(panel, "learn.xuexibutton");
    EXPECT_TRUE(isShown(opened<PsvLearnTips>(), "tishi"));
    EXPECT_NOTHING_SENT();
}

// 关羽 has learned an advanced skill and could open a second slot. The only skill book in the bag is a common one.
TEST_F(SkillDialogsTest, SlotIsOfferedBeforeSkillIsReplaced) {
    own(card(kGuanYu, "quality: 7 level: 25" + solts("60036")));
    push<msg::msgs10200>("id: 1 level: 60 gold: 20000");
    setBag({{60037, 1}, {kGuanYu + 10000, 10}});
    // Reads the warning before the tap on "ok", since the question may be gone afterwards. The
    // error reply leaves the book in the bag and the hero as he was, so the second call starts
    // from the same book.
    const auto learn = [this] {
        auto& question = opened<PsvLearnTips>();
        const bool warns = isShown(question, "tishi");
        tap(question, "ok");
        EXPECT_SENT("msgc10418", "card_id: " + uid(kGuanYu) + " item_type_id: 60037");
        reply<msg::msgs10418>("err_code: 10418");
        wait(3);
        return warns;
    };
    // If the player doesn't open the slot, the question warns him that the hero will lose a skill.
    auto& panel = open<PsvLearnPanel>({.heroId = kGuanYu});
    // The offer appears by itself with the learning panel. Closing it only puts it off, because
    // the tap on the learning button brings it back.
    opened<SoltUnlockPanel>().close();
    wait(1);
    EXPECT_TRUE(isShown(panel, "solts.skill1.risk"));
    tap(panel, "learn.xuexibutton");
    EXPECT_EQ(opened<SoltUnlockPanel>().need<Button>("quxiao").getString(), "直接学习");
    tap(opened<SoltUnlockPanel>(), "quxiao");
    EXPECT_TRUE(learn());
    // A new panel begins afresh and offers the slot again, although the player has refused it
    // before.
    scene().closeAllDialog();
    wait(1);
    open<PsvLearnPanel>({.heroId = kGuanYu});
    tap(opened<SoltUnlockPanel>(), "queding");
    EXPECT_SENT("msgc10419", "card_id: " + uid(kGuanYu) + " skill_pos: 2");
    // With slot 2 open and empty, the book no longer threatens the skill in slot 1. So the risk
    // mark goes away and the question comes without a warning.
    push<msg::msgs10407>(card(kGuanYu, "quality: 7 level: 25" + solts("60036 0")));
    reply<msg::msgs10419>("card_id: " + uid(kGuanYu) + " skill_pos: 2");
    wait(3);
    clearSent();
    EXPECT_FALSE(isShown(needDialog<PsvLearnPanel>(), "solts.skill1.risk"));
    tap(needDialog<PsvLearnPanel>(), "learn.xuexibutton");
    EXPECT_FALSE(learn());
}

TEST_F(SkillDialogsTest, BestUsefulSkillBookIsRecommended) {
    // known has the format of solts, bag that of setBag, and book is the id that should be
    // recommended, with 0 for none. what names the case when a check fails.
    const struct {
        const char* what;
        std::string known;
        std::vector<std::pair<int, int>> bag;
        int book;
    } cases[] = {{"a common book, but he has the advanced skill", "60036 0", {{60035, 1}}, 0},
                 {"an advanced book, and he has the common skill", "60035 0", {{60036, 1}, {60037, 1}}, 60036},
                 {"an advanced book that isn't recommended for him", "0", {{60035, 1}, {60038, 1}}, 60038},
                 {"two advanced books, one of them recommended", "0", {{60012, 1}, {60034, 1}, {60038, 1}}, 60034},
                 {"no book", "0", {}, 0}};
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        own(card(kGuanYu, "quality: 7 level: 45" + solts(c.known)));
        setBag(c.bag);
        // The result is null if no book is worth learning, which the table writes as 0. canTake
        // must give the same answer, or the two would contradict each other in front of the
        // player.
        const HeroPsvSkill* book = HeroSteps::findBook(hero(kGuanYu));
        EXPECT_EQ(book ? book->getId() : 0, c.book);
        EXPECT_EQ(HeroSteps::canTake(hero(kGuanYu), HeroStep::kSkill), c.book > 0);
    }
}

TEST_F(SkillDialogsTest, LearnPanelListsFollowFiltersAndBag) {
    own(card(kGuanYu, "quality: 7 level: 45 deputy_pos: 1 deputy_id: " + uid(kGuanPing)) +
        card(kGuanPing, "quality: 4 primary: " + uid(kGuanYu)) + card(kLiuBei, "quality: 7"));
    auto& panel = open<PsvLearnPanel>({.heroId = kGuanPing});
    EXPECT_EQ(textOf(panel, "heroName"), "关平");
    // After this switch the panel shows the main hero instead of his deputy.
    tap(panel, "deputies");
    EXPECT_EQ(textOf(panel, "heroName"), "关羽");
    tap(panel, "owned");
    wait(1);
    EXPECT_FALSE(isShown(panel, "learn.book"));
    tap(panel, "learn.xuexibutton");
    EXPECT_EQ(tips(), (Strings{"请选择技能书"}));
    // The list must follow the bag while it is open, so the new book appears without another tap
    // on the filter.
    push<msg::msgs10601>("bag_item_list { id: 1 type_id: 60036 num: 1 }");
    wait(1);
    EXPECT_EQ(textOf(panel, "bookList.updateItem1.name"), "高级武力");
}

// Otherwise the next tap on 学习 would use up a book that the player hasn't chosen.
TEST_F(SkillDialogsTest, NoBookIsChosenAfterLastCopyWasLearned) {
    // This name hides the fixture's function hero, which therefore can't be called in this test.
    const std::string hero = "quality: 7 level: 45";
    own(card(kGuanYu, hero + solts("60012 0")));
    setBag({{kLowForce, 1}, {60037, 1}});
    auto& panel = open<PsvLearnPanel>({.heroId = kGuanYu});
    tap(panel, "tab2");
    tap(panel, "owned");
    EXPECT_EQ(panel.need<Cost>("learn.book").getItem().id, kLowForce);
    tap(panel, "learn.xuexibutton");
    tap(opened<PsvLearnTips>(), "ok");
    // A count of 0 removes the last copy. The list moves up, and 60037 now stands in the first
    // row, where the learned book was. That row must not count as chosen, although the first book
    // was chosen by itself when the filter was set.
    push<msg::msgs10601>("bag_item_list { id: 60035 type_id: 60035 num: 0 }");
    push<msg::msgs10407>(card(kGuanYu, hero + solts("60012 60035")));
    reply<msg::msgs10418>("card_id: " + uid(kGuanYu) + " skill_pos: 2");
    wait(1);
    EXPECT_EQ(textOf(panel, "bookList.updateItem1.name"), "低级智力");
    EXPECT_FALSE(isShown(panel, "learn.book"));
    tap(panel, "learn.xuexibutton");
    EXPECT_EQ(tips().back(), "请选择技能书");
}

// ---------------------------------------------------------------- transfer and reset

TEST_F(SkillDialogsTest, TransferPreviewDoesNotChangeHeroes) {
    // The source has skills in slots 1 and 3. The target has only two slots, so he can't take the
    // third skill until another card opens a slot for him.
    own("skill_move_times: 3 " + card(kGuanYu, "quality: 7 level: 45" + solts("60012 0 60036")) +
        card(kZhangFei, "quality: 7 level: 45" + solts("60037 60035")));
    setDiamonds(600);
    auto& panel = open<PsvTransPanel>({.sourceId = kGuanYu});
    tap(panel, "confirm");
    EXPECT_EQ(tips(), (Strings{"请选择武将"}));
    wait(1);
    tap(panel, "target.need");
    tap(needDialog("StageSelectHeroPanel"), "CardScrollView.updateItem1");
    wait(1);
    EXPECT_TRUE(isShown(panel, "target.solts.skill1.risk"));
    tap(panel, "confirm");
    EXPECT_EQ(tips(), (Strings{"目标武将的技能槽尚未解锁"}));
    push<msg::msgs10407>(card(kZhangFei, "quality: 7 level: 45" + solts("60037 60035 0")));
    wait(1);
    const int64_t power = hero(kZhangFei).getFightPower();
    tap(panel, "confirm");
    auto& preview = opened<PsvTransResultPreviewPanel>();
    // The target takes over the source's slots one by one. Slot 3 gets a new skill, slot 2 becomes
    // empty, and his own two skills are listed as lost.
    EXPECT_TRUE(isShown(preview, "solts.skill3.fresh"));
    EXPECT_TRUE(isShown(preview, "solts.skill2.tianjiajineng"));  // the source hero has no skill in this slot
    EXPECT_TRUE(isShown(preview, "lost.skills.cell2"));
    EXPECT_NE(textOf(preview, "cardPlace.card.power"), std::to_string(power));
    EXPECT_EQ(hero(kZhangFei).getFightPower(), power);
    // Only the source hero has this skill. If the preview changed the real target, the count would
    // be 2.
    EXPECT_EQ(heroes().getPsvSkill(kHighGuard)->getHeroCount(), 1);

    // Reads the price anew at each call, because it depends on the bag: one scroll pays for the
    // transfer, and without it the price is 600 diamonds.
    const auto priceOf = [&] { return preview.need<Cost>("price.cost").getItem(); };
    constexpr int kScroll = 130;
    setBag({{kScroll, 1}});
    EXPECT_EQ(priceOf().id, kScroll);
    setBag({});
    EXPECT_EQ(priceOf().count, 600);
    tap(preview, "confirm");
    tap(needDialog("CostConfirmPanel"), "ok");
    EXPECT_SENT("msgc10423", "source_cardID: " + uid(kGuanYu) + " target_cardID: " + uid(kZhangFei));
    reply<msg::msgs10423>("source_cardID: " + uid(kGuanYu) + " target_cardID: " + uid(kZhangFei));
    EXPECT_TRUE(isShown(panel, "source.need"));
    wait(5);
    EXPECT_FALSE(scene().getDialog<PsvTransResultPreviewPanel>());
}

TEST_F(SkillDialogsTest, SlotResetShowsReturnedItems) {
    // Slots 1, 2, 3 and 5 are open and slot 4 is closed. Only open slots without a skill are
    // reset, so slot 1 stays.
    own(card(kGuanYu, "quality: 7 level: 45 starLv: 20" + solts("60012 0 0 - 0")));
    auto& panel = open<PsvResetPanel>({.heroId = kGuanYu});
    // The left side shows the hero as he is and the right side as he will be, so slot 2 is still
    // open on the left but closed on the right.
    EXPECT_TRUE(isShown(panel, "left.solts.skill2.kept"));
    EXPECT_TRUE(isShown(panel, "right.solts.skill2.unlock"));
    EXPECT_FALSE(isShown(panel, "left.solts.skill1.kept"));
    tap(panel, "reset");
    auto& question = opened<PsvResetConfirmPanel>();
    // The reset closes the empty slots 2, 3 and 5 and returns their price. Slots 2 and 3 cost 25 fragments together.
    // For each fragment, the player gets 8 universal ones.
    EXPECT_EQ(textOf(question, "items.cell1.item.count"), "10万");
    EXPECT_EQ(textOf(question, "items.cell2.item.count"), "100");
    EXPECT_EQ(textOf(question, "items.cell3.item.count"), "200");
    tap(question, "ok");
    EXPECT_SENT("msgc10437", "card_id: " + uid(kGuanYu));
    // No new card is pushed here, so the reply alone must make the client close the empty slots.
    reply<msg::msgs10437>("card_id: " + uid(kGuanYu));
    EXPECT_TRUE(isShown(panel, "left.solts.skill2.unlock"));
    wait(1);
    tap(panel, "reset");
    EXPECT_EQ(tips(), (Strings{"没有可以重置的技能槽"}));
    // The new card opens slot 2 again. The panel must notice this while it is open, or the next
    // tap would show the tip and no question.
    push<msg::msgs10407>(card(kGuanYu, "quality: 7 level: 45" + solts("60012 0")));
    wait(1);
    tap(panel, "reset");
    tap(opened<PsvResetConfirmPanel>(), "cancel");
    EXPECT_NOTHING_SENT();
    wait(1);
    tap(panel, "left.card.cancel");
    EXPECT_TRUE(isShown(panel, "left.need"));
    EXPECT_FALSE(isShown(panel, "right.need"));  // the player can choose a hero only on the left side
}

// ---------------------------------------------------------------- owned items

TEST_F(SkillDialogsTest, OwnedItemsAreMarkedInOffers) {
    constexpr int kHeld = 110115, kLacking = 110125, kGold = 101, kBeast = 100003;
    // The hero has learned both skills, yet only 60101 gets a mark below, and 60012 must stay
    // without one.
    own(card(kGuanYu, "quality: 7 level: 45" + solts("60101 60012")));
    setBag({{kHeld, 1}, {kGold, 5}});
    push<msg::msgs14300>("monster_list { type_id: 100003 level: 1 }");
    // An empty note means no mark. kGold is in the bag and still has none, so owning an item isn't
    // enough by itself.
    const std::pair<int, const char*> notes[] = {{kGuanYu, "已拥有,转为碎片"},
                                                 {kBeast, "已拥有,转为碎片"},
                                                 {kZhangFei, ""},
                                                 {60101, "已学会"},
                                                 {kHighGuard, ""},
                                                 {kHeld, "已拥有"},
                                                 {kLacking, ""},
                                                 {kGold, ""}};
    for (const auto& [item, note] : notes) EXPECT_EQ(getOwnedWarning(item), note) << item;
    EXPECT_EQ(getOwnedMark(kGuanYu), "转为碎片");
    EXPECT_EQ(getOwnedMark(60101), "已学会");
}

TEST_F(SkillDialogsTest, PackIsMarkedAsOwnedOnlyIfPlayerHasAllItsHeroes) {
    constexpr int kChoice = 1010, kOfShu = 1016, kRandom = 1045, kStones = 264;
    constexpr int kZhuGeLiang = 10004, kXuChu = 10054, kLuMeng = 10104, kJiaXu = 10154;
    // Keeps the packs that carry the warning for owned heroes, in the order of the array, so the
    // expected lists must use the same order.
    const auto marked = [] {
        std::vector<int> packs;
        std::ranges::copy_if(std::array{kChoice, kOfShu, kRandom, kStones}, std::back_inserter(packs),
                             [](int pack) { return getOwnedWarning(pack) == "已拥有,转为碎片"; });
        return packs;
    };
    own(card(kZhuGeLiang) + card(kXuChu) + card(kLuMeng));
    // These three heroes complete only kOfShu. kChoice and kRandom also need kJiaXu, and kStones
    // isn't marked in either step.
    EXPECT_EQ(marked(), std::vector{kOfShu});
    own(card(kZhuGeLiang) + card(kXuChu) + card(kLuMeng) + card(kJiaXu));
    EXPECT_EQ(marked(), (std::vector{kChoice, kOfShu, kRandom}));
}

TEST_F(SkillDialogsTest, CountryIsMarkedIfPlayerHasHeroOfItsCardPack) {
    constexpr int kZhuGeLiang = 10004, kLuMeng = 10104;
    own(card(kZhuGeLiang) + card(kLuMeng));
    auto& panel = scene().openDialog<SelectFavourCardPanel>();
    // The two heroes belong to countries 1 and 3, so the odd numbers must be marked and the even
    // ones must not.
    for (int country = 1; country <= 4; ++country)
        EXPECT_EQ(isShown(panel, "node" + std::to_string(country) + ".owned"), country % 2 == 1) << country;
}
