/*
 * Checks the bag's data without its window: how DepotManager applies server messages, counts and
 * sorts items, refuses or sends requests, and tells its observers what happened. DepotTest
 * registers a Watcher that writes each notification down as text, and record() builds the entries
 * of the bag messages. Many tests follow the same path: push a list, call the manager, compare the
 * sent request, push the reply and compare what the Watcher heard. The tests for FabaoUtil and
 * ItemUtil at the end need no bag and check calculations and the tables behind them.
 */
#include "Bag/DepotManager.h"

#include "Equip/EquipManager.h"
#include "Treasures/FabaoManager.h"
#include "proto/Bag.pb.h"
#include "proto/Player.pb.h"
#include "proto/hero2.pb.h"
#include "shared/battle/AttrType.h"
#include "shared/heroes/HeroTables.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

namespace {

class DepotTest : public GameTest {
protected:
    // Turns each notification into one string, so that a single comparison covers the kind, the
    // content and the order of the calls.
    struct Watcher final : DepotObserver {
        std::vector<std::string> heard;
        // Puts a space before each entry, so an empty list leaves just the word, as in "update",
        // and a gain of two gives "update 1001x2".
        static std::string text(const RewardList& list) {
            std::string all;
            for (const RewardItem& item : list) all += " " + std::to_string(item.id) + "x" + std::to_string(item.count);
            return all;
        }
        void itemUpdate(const RewardList& gains) override { heard.push_back("update" + text(gains)); }
        void sellItem(const RewardList& list) override { heard.push_back("sell" + text(list)); }
        void useItem(const RewardList& list) override { heard.push_back("use" + text(list)); }
        void synthesizeSpall(const RewardList& list) override { heard.push_back("make" + text(list)); }
        // Unlike the other notifications, this one carries the uids of the recycled items and not
        // the rewards.
        void onSellItemNew(const std::vector<int64_t>& uids) override {
            std::string all = "recycled";
            for (const int64_t uid : uids) all += " " + std::to_string(uid);
            heard.push_back(all);
        }
    };
    void SetUp() override {
        GameTest::SetUp();
        bag.addObserver(watcher);
    }
    // Returns what was heard and empties the list, so each comparison covers only what came after
    // the previous one. Some tests call it just to discard earlier notifications.
    std::vector<std::string> heard() { return std::exchange(watcher.heard, {}); }
    void clearSent() {
        // nextSent() takes one request at a time and returns an empty string when none is left.
        while (!nextSent().empty()) {
        }
    }

    DepotManager& bag = DepotManager::instance();
    Watcher watcher;
};

// Builds one entry of a bag message, for example "bag_item_list { id: 1 type_id: 116 num: 5 } ".
// The space at the end lets entries be joined with +, and more adds fields inside the braces.
std::string record(int64_t uid, int id, int64_t count, const std::string& more = {}) {
    return "bag_item_list { id: " + std::to_string(uid) + " type_id: " + std::to_string(id) +
           " num: " + std::to_string(count) + " " + more + "} ";
}

using Strings = std::vector<std::string>;

}  // namespace

TEST_F(DepotTest, ItemChangesUpdateBagAndNotifyWithGains) {
    push<msg::msgs10600>(record(1, 1001, 3) + record(2, 1002, 5));
    // Covers the possible changes in one message: a stack that grows from 3 to 5, one that is used
    // up, a new one, and two entries with count 0 for uids that the bag doesn't know.
    push<msg::msgs10601>(record(1, 1001, 5) + record(2, 1002, 0) + record(3, 1003, 7) + record(4, 1003, 0) +
                         record(5, 30001, 0));
    // The full list is reported without gains, as nothing in it counts as newly received. After
    // that, only increases are listed: 2 more of type 1001 and 7 of type 1003.
    EXPECT_EQ(heard(), (Strings{"update", "update 1001x2 1003x7"}));
    EXPECT_EQ(bag.getItemCount(1001), 5);
    EXPECT_EQ(bag.getItemByUid(2), nullptr);
    // The bag has never contained the items 4 and 5.
    for (const int64_t uid : {4, 5}) EXPECT_EQ(bag.getItemByUid(uid), nullptr);
    // Equipment is also kept by EquipManager, which mustn't create an entry for a count of 0
    // either.
    EXPECT_EQ(EquipManager::instance().getEquip(5), nullptr);
    // An empty full list is valid and empties the bag.
    push<msg::msgs10600>();
    EXPECT_EQ(bag.getItemCount(1001), 0);
}

TEST_F(DepotTest, TokenChangeSendsEventWithNewCount) {
    struct Ear : Listener {
    } ear;
    std::vector<int64_t> told;
    // The event is sent only when type 116 is affected. The message about type 1001 therefore adds
    // nothing to the list, while a removal reports 0 and a full list reports its own count.
    ear.listen(item_zml_changed, [&](int64_t count) { told.push_back(count); });
    push<msg::msgs10601>(record(1, 116, 5));
    push<msg::msgs10601>(record(2, 1001, 5));
    push<msg::msgs10601>(record(1, 116, 0));
    push<msg::msgs10600>(record(3, 116, 2));  // after a new login
    EXPECT_EQ(told, (std::vector<int64_t>{5, 0, 2}));
}

TEST_F(DepotTest, ItemCountDependsOnKindOfItem) {
    push<msg::msgs10200>("id: 1 gold: 500 diamond: 20 power: 8 jungong: 6");
    // Three items of type 16001 are in the bag, but the one with an equip_card_id is worn by a
    // hero and doesn't count as available.
    push<msg::msgs10600>(record(1, 1001, 3) + record(2, 1001, 9) + record(3, 16001, 1) + record(4, 16001, 1) +
                         record(5, 16001, 1, "equip_card_id: 77") + record(6, 30001, 1));
    push<msg::msgs10201>("type: 8 value: 70");
    // Ids such as 101 and 102 are read from the player's data and the others from the bag. Type
    // 1001 has two entries with 3 and 9, and the result is 3, not their sum. The equipment 30001
    // yields 0 although one piece is owned.
    const std::map<int, int64_t> amounts{{101, 500}, {102, 20},  {103, 8},   {108, 70}, {176, 6},
                                         {1001, 3},  {16001, 2}, {30001, 0}, {252, 0},  {1003, 0}};
    for (const auto& [id, amount] : amounts) EXPECT_EQ(bag.getItemOrResCount(id), amount) << id;
    EXPECT_FALSE(bag.isItemOrResEnough(102, 21));
    EXPECT_TRUE(bag.isItemOrResEnough(16001, 2));  // although this item doesn't stack
    // The result works as a bool and also carries the reason for a refusal.
    EXPECT_EQ(bag.isItemOrResEnough(102, 21).error, "diamondLack");
    // The gold is exactly enough, but 4 pieces of type 1001 are asked for and 3 are counted. The
    // tip names the item that is missing.
    EXPECT_FALSE(bag.getItemOrResEnought({{101, 500}, {1001, 4}}, true));
    EXPECT_EQ(tips(), Strings{"所需招贤令不足"});
    // The item counts again when no hero wears it.
    push<msg::msgs10601>(record(5, 16001, 1));
    EXPECT_EQ(bag.getItemOrResCount(16001), 3);
}

TEST_F(DepotTest, EquipmentChangesReachBagAndEquipManager) {
    push<msg::msgs10600>(record(6, 30001, 1, "strength_level: 9 ") + record(7, 40001, 1));
    const auto sword = std::static_pointer_cast<EquipItemModel>(bag.getItemByUid(6));
    // Both managers must share one object. With two copies, a change could reach the bag and leave
    // the equipment screens with old values.
    ASSERT_EQ(sword, EquipManager::instance().getEquip(6)->getItem());
    EXPECT_TRUE(sword->canReborn());
    EXPECT_TRUE(sword->canUsedForStrength());
    push<msg::msgs10601>(record(6, 30001, 1, "strength_level: 10 ") + record(7, 40001, 0));
    // The pointer was fetched before the message, so this also shows that the existing object is
    // updated in place. Level 10 is the limit, level 9 was still allowed.
    EXPECT_FALSE(sword->canUsedForStrength());
    EXPECT_EQ(sword->getRebornReturn(15),
              (std::map<int, int64_t>{{101, 3000000 + 2 * 40000}, {137, 2 * 25}, {151, 5960}}));
    // Removing the treasure from the bag has to remove it from FabaoManager too.
    EXPECT_EQ(FabaoManager::instance().getFabao(7), nullptr);
    // Ascended equipment keeps its uid and isn't reported as a new item.
    heard();
    push<msg::msgs10601>(record(6, 30002, 1));
    EXPECT_EQ(heard(), Strings{"update"});
    // The old pointer shows the new name, so even a change of the type keeps the same object here.
    EXPECT_EQ(sword->getName(), "锁子甲");
}

TEST_F(DepotTest, InvalidItemRequestsShowTipAndAreNotSent) {
    push<msg::msgs10600>(record(1, 1001, 3) + record(2, 1301, 2) + record(3, 49001, 35) + record(4, 20001, 30) +
                         record(5, 50001, 1) + record(6, 20301, 99));
    clearSent();
    bag.sellItem(1, 2);
    EXPECT_SENT("msgc10602", "id: 1 num: 2");
    // A count of 0 is sent as 1. The last argument is the chosen reward.
    bag.useItem(2, 0, 30001);
    EXPECT_SENT("msgc10603", "id: 2 num: 1 type_id: 30001");
    bag.onBuyItemInUniversalStoreRequest(3, 7);
    EXPECT_SENT("msgc10607", "buy_type: 3 buy_index: 7");
    bag.synthesizeSpall(3, 3);
    // Three items at 10 fragments each use 30 of the 35.
    EXPECT_SENT("msgc10604", "id: 0 target_id: 49001 use_num: 30");
    // The refusals cover a count above the 3 owned, a negative count, an item that can't be sold,
    // an unknown uid, using 3 of 2 packs, and using fragments. Synthesis fails for 4 items because
    // they need 40 fragments and 35 are there. It also fails for type 20301, although there are 99
    // pieces.
    struct {
        std::function<void()> act;
        const char* tip;
    } refusals[] = {{[&] { bag.sellItem(1, 4); }, "无法进行此操作"},  {[&] { bag.sellItem(1, -1); }, "无法进行此操作"},
                    {[&] { bag.sellItem(2, 1); }, "无法进行此操作"},  {[&] { bag.sellItem(99, 1); }, "无法进行此操作"},
                    {[&] { bag.useItem(2, 3); }, "无法进行此操作"},   {[&] { bag.useItem(3, 1); }, "无法进行此操作"},
                    {[&] { bag.synthesizeSpall(3, 4); }, "碎片不足"}, {[&] { bag.synthesizeSpall(6, 1); }, "碎片不足"}};
    for (const auto& refusal : refusals) {
        // Several refusals give the same tip, so time passes before each one to make sure that
        // tips() lists the new tip alone.
        wait(2);
        refusal.act();
        EXPECT_EQ(tips(), Strings{refusal.tip});
        EXPECT_NOTHING_SENT();
    }
}

TEST_F(DepotTest, ItemRepliesNotifyWithReceivedItems) {
    // Types and amounts are parallel lists, matched by position. Type 8 becomes item 101 and type
    // 13 becomes 110. Type 99 is unknown and is skipped together with its amount, without shifting
    // the entries after it.
    push<msg::msgs10602>("money_type: 8 money_type: 99 money_type: 13 money_num: 100 money_num: 1 money_num: 7");
    // An item with amount 0 is left out, and the second resource_num is ignored because it has no
    // type beside it.
    push<msg::msgs10603>(
        "get_item_id: 1001 get_item_id: 1002 get_item_num: 0 get_item_num: 2 resource_type: 101 "
        "resource_num: 50 resource_num: 6");
    push<msg::msgs10604>("get_item { id: 30001 num: 1 }");
    // A reply with an error code notifies nobody, even if it contains rewards.
    push<msg::msgs10602>("err_code: 99999 money_type: 8 money_num: 1");
    EXPECT_EQ(heard(), (Strings{"sell 101x100 110x7", "use 1002x2 101x50", "make 30001x1"}));
    push<msg::msgs10442>("type: 6 reward_list { id: 1001 num: 4 }");  // the reply for a recycled rune
    EXPECT_EQ(textOf(scene(), "RewardTips.count"), "X 4");
}

TEST_F(DepotTest, RecyclingNotifiesAfterItsLastReply) {
    push<msg::msgs10600>(record(1, 40001, 1) + record(2, 16001, 1) + record(3, 120011, 1) + record(4, 30001, 1));
    clearSent();
    heard();
    // One request goes out per item, and its type depends on the kind of item: 3 for the treasure,
    // 8 for the tactics item and 7 for the inscription.
    bag.onSellItemNewRequest({{1}, {2}, {3}}, ItemOperation::kSell);
    EXPECT_SENT("msgc10442", "item_id: 1 type: 3");
    EXPECT_SENT("msgc10442", "item_id: 2 type: 8");
    EXPECT_SENT("msgc10442", "item_id: 3 type: 7");
    bag.onSellItemNewRequest({{1}}, ItemOperation::kSell);  // a second tap
    // While replies are outstanding, another request is refused, so a second tap can't recycle
    // anything twice.
    EXPECT_NOTHING_SENT();
    push<msg::msgs10442>("type: 3");
    // The error reply counts as an answer too. Otherwise the manager would keep waiting after the
    // third reply.
    push<msg::msgs10442>("err_code: 99999");
    EXPECT_TRUE(heard().empty());
    push<msg::msgs10442>("type: 7");
    // The observers are told once, after the last reply, and only about the items that were
    // recycled. Uid 2 is missing because its request failed.
    EXPECT_EQ(heard(), Strings{"recycled 1 3"});

    // Without an operation, all items go into a single request, with uids and counts as parallel
    // lists. One reply then completes it.
    bag.onSellItemNewRequest({{4, 1}, {2, 5}});
    EXPECT_SENT("msgc10606", "item_id: 4 item_id: 2 item_count: 1 item_count: 5");
    push<msg::msgs10606>();
    EXPECT_EQ(heard(), Strings{"recycled 4 2"});
    // Items that can't be reset aren't sent. A reply without a request notifies nobody.
    bag.onSellItemNewRequest({{4}}, ItemOperation::kReborn);
    EXPECT_NOTHING_SENT();
    bag.onSellItemNewRequest({{4}}, ItemOperation::kSell);  // equipment is recycled with msgc10606
    EXPECT_NOTHING_SENT();
    push<msg::msgs10442>("type: 1");
    EXPECT_TRUE(heard().empty());
}

TEST_F(DepotTest, ResetPriceRisesWithNumberOfResets) {
    const auto cost = [&] { return bag.getRecycleCost(RecycleTargetType::kEquip); };
    EXPECT_EQ(cost(), 0);
    // The price depends on the number of earlier resets: none is free, and two make the next one
    // cost 100.
    push<msg::msgs10442>("type: 1 equip_reborn_num: 2");
    EXPECT_EQ(cost(), 100);
    push<msg::msgs10442>("type: 7");  // contains no number of resets
    // Replies about treasures don't change the number for equipment.
    push<msg::msgs10442>("type: 2 equip_reborn_num: 0");
    EXPECT_EQ(cost(), 100);
    push<msg::msgs10442>("type: 1 equip_reborn_num: 12");
    // Twelve resets cost no more than two, so the price has an upper limit.
    EXPECT_EQ(cost(), 100);
    push<msg::msgs10442>("type: 2 jewelry_reborn_num: 1");
    // Treasures have a counter of their own: one reset gives 50, whatever the number for equipment
    // is.
    EXPECT_EQ(bag.getRecycleCost(RecycleTargetType::kFabao), 50);
}

TEST_F(DepotTest, HeroResetHasSamePricesInBothTables) {
    std::vector<int> prices;
    for (const ResetHeroConfig& row : ResetHeroConfig::rows()) prices.push_back(row.price);
    // The same prices are stored in two tables, and this fails as soon as only one of them is
    // changed. The order of the rows counts as well.
    EXPECT_EQ(RecoveryConfig::find(101)->price, prices);
}

TEST_F(DepotTest, BagListsAreSortedByUse) {
    // The order depends on whether items can be used, and that depends on the scene.
    scene().setType(SceneType::kHomeScene);
    push<msg::msgs10600>(record(1, 1002, 1) + record(2, 1001, 1) + record(3, 1301, 1) + record(4, 2001, 1) +
                         record(5, 49001, 9) + record(6, 49001, 10) + record(7, 20001, 30) + record(8, 20201, 5));
    // Joins the uids without a separator, which is readable only because they have a single digit.
    const auto uids = [](const auto& list) {
        std::string all;
        for (const auto& item : list) all += std::to_string(item->getUid());
        return all;
    };
    EXPECT_EQ(uids(bag.getPropsItemList()), "2341");  // item 1002 can't be used, so it is last
    // Fragments that can be combined come first. Fragments of other items come before those of equipment and heroes.
    EXPECT_EQ(uids(bag.getSpallItemList()), "8675");
    // The filter returns how many pieces of an item are free, and 0 leaves the item out. Here uid
    // 5 has 9 - 8 = 1 free and uid 6 has 10 - 8 = 2.
    const auto free = [](const BaseItemModel& item) { return item.getId() == 49001 ? item.getCount() - 8 : 0; };
    const auto choices = bag.getItemListByFilter(free);
    ASSERT_EQ(choices.size(), 2u);
    EXPECT_EQ(std::pair(choices[0].item->getUid(), choices[0].free), std::pair(int64_t{6}, int64_t{2}));
    // This list has one entry for each free piece, so 1 + 2 gives 3, while the list above has one
    // entry for each item.
    EXPECT_EQ(bag.getItemIdsListByFilter(free).size(), 3u);
}

TEST_F(DepotTest, ItemIsRefusedInSceneWhereItHasNoUse) {
    push<msg::msgs10600>(record(1, 1301, 1) + record(2, 1002, 1));
    const auto pack = bag.getItemByUid(1), stone = bag.getItemByUid(2);
    // Without the argument true, the refusal is silent. The first tip in this test comes from the
    // stone.
    EXPECT_FALSE(pack->canUsed());
    scene().setType(SceneType::kHomeScene);
    EXPECT_TRUE(pack->canUsed(true));
    EXPECT_FALSE(stone->canUsed(true));
    EXPECT_EQ(tips(), Strings{"该道具不能直接使用"});
    wait(2);
    scene().setType(SceneType::kWorldScene);
    // The pack was usable a moment ago. Only the scene has changed, and the tip names the place
    // where it can be used instead of the general reason.
    EXPECT_FALSE(pack->canUsed(true));
    EXPECT_EQ(tips(), Strings{"该道具只能在封地中使用"});
}

TEST_F(DepotTest, RuneAttributesAreAddedUp) {
    push<msg::msgs10600>(record(1, 50001, 1, "msgrunestone_info { atr_id_list: 101 atr_id_list: 401 atr_id_list: 9 }"));
    const auto rune = std::static_pointer_cast<RuneItemModel>(bag.getItemByUid(1));
    // The first two entries raise the same attribute and are added: 525 from 101 and 1050 from 401
    // make 1575. The entry 9 contributes nothing and mustn't cause an error.
    EXPECT_EQ(rune->getAttr(), (AttributeMap{{2, 1575}}));
}

TEST_F(DepotTest, TacticsItemsAreComparedByTheirEffect) {
    push<msg::msgs10600>(record(1, 16001, 1) + record(2, 16002, 1) + record(3, 16001, 1, "equip_card_id: 7") +
                         record(4, 201305, 1) + record(5, 201401, 1));
    // The cast isn't checked, so the uid must belong to a tactics item in the bag. The bag keeps
    // the object alive after the temporary pointer is gone.
    const auto tactics = [&](int64_t uid) -> const TacticsItemModel& {
        return static_cast<const TacticsItemModel&>(*bag.getItemByUid(uid));
    };
    // compareTactics() returns a reference to the better of the two items, so the test compares
    // addresses and not values.
    EXPECT_EQ(&tactics(1).compareTactics(&tactics(2)), &tactics(2));
    // Both items have the same type, and the one whose method is called is returned. The same
    // happens below when there is nothing to compare with.
    EXPECT_EQ(&tactics(1).compareTactics(&tactics(3)), &tactics(1));
    EXPECT_EQ(&tactics(1).compareTactics(nullptr), &tactics(1));
    // Item 5 has a higher quality, but only one of five stars.
    EXPECT_EQ(&tactics(5).compareTactics(&tactics(4)), &tactics(4));
    // The next star takes two more items of the same type and five of type 1002.
    EXPECT_EQ(tactics(1).getUpgradeStarCost(), (ItemPairs{{16001, 2}, {1002, 5}}));
    EXPECT_FALSE(tactics(1).isMaxStar());
    for (const int top : {2, 4}) EXPECT_TRUE(tactics(top).isMaxStar()) << top;  // 16002 has no row for a third star
    EXPECT_EQ(std::pair(tactics(1).isWear(), tactics(3).isWear()), std::pair(false, true));
}

TEST_F(DepotTest, RecyclingIsPossibleAgainAfterLostReply) {
    push<msg::msgs10600>(record(1, 40001, 1) + record(2, 40001, 1));
    clearSent();
    bag.onSellItemNewRequest({{1}}, ItemOperation::kSell);
    EXPECT_SENT("msgc10442", "item_id: 1 type: 3");
    // While a reply is outstanding, new requests are refused. After 16 seconds the manager has
    // stopped waiting, and a lost reply no longer blocks recycling.
    wait(16);
    heard();
    bag.onSellItemNewRequest({{2}}, ItemOperation::kSell);
    EXPECT_SENT("msgc10442", "item_id: 2 type: 3");
    push<msg::msgs10442>("type: 3");
    // The reply belongs to the second request alone. Uid 1 was given up with the first one and
    // mustn't appear here.
    EXPECT_EQ(heard(), Strings{"recycled 2"});
}

TEST_F(DepotTest, NewLoginEndsUnansweredRecycling) {
    push<msg::msgs10600>(record(1, 40001, 1) + record(2, 40001, 1));
    bag.onSellItemNewRequest({{1}, {2}}, ItemOperation::kSell);
    push<msg::msgs10442>("type: 3");
    // One of the two replies is still outstanding when the full list arrives. The list starts a
    // new session, so the manager has to forget the old requests.
    push<msg::msgs10600>(record(2, 40001, 1));  // after a new login
    heard();
    EXPECT_FALSE(bag.isRecycling());
    // A late reply now finds no request that it could complete, so the observers hear nothing.
    push<msg::msgs10442>("type: 3");
    EXPECT_TRUE(heard().empty());
}

TEST(FabaoUtilTest, StarsRaiseAttributesOfTreasureLevelsAndRefinement) {
    // Two stars add 10 percent to the values of the level: 39.5 becomes 43.45 for attribute 101.
    // The values are compared exactly, so the function has to return them with two decimals.
    const AttributePairs plain{{2, 181.88}, {101, 37.5}}, starred{{2, 242.74}, {101, 43.45}};
    EXPECT_EQ(FabaoUtil::getLevelAttributeList(71001, 0, 0), plain);
    EXPECT_EQ(FabaoUtil::getLevelAttributeList(71001, 1, 2), starred);
    EXPECT_EQ(FabaoUtil::getJinglianAttributeList(71001, 1, 2).front().second, 412.58);
    // A level beyond the end of the table gives an empty list and no error.
    EXPECT_TRUE(FabaoUtil::getLevelAttributeList(71001, 101, 0).empty());
    EXPECT_EQ(FabaoUtil::getRebornReturn(71001, 2, 1, 1),
              (std::map<int, int64_t>{{101, 130000}, {254, 160}, {260, 180}}));
    // A treasure that was never improved returns nothing.
    EXPECT_TRUE(FabaoUtil::getRebornReturn(71001, 0, 0, 0).empty());
}

TEST(FabaoUtilTest, TreasureStarBringsAttributeOrSkillLevel) {
    EXPECT_EQ(FabaoUtil::getFabaoMaxStarLevel(71001), 5);
    // Type 1001 isn't a treasure, and its maximum level is 0.
    EXPECT_EQ(FabaoUtil::getFabaoMaxLevel(1001), 0);
    // The result is empty if a star brings neither a new attribute nor a skill level, and also for
    // a step beyond the last star, as from 5 to 6 below.
    EXPECT_FALSE(FabaoUtil::getDifferentBetweenStarLevel(71001, 0, 1));
    EXPECT_FALSE(FabaoUtil::getDifferentBetweenStarLevel(71005, 5, 6));
    EXPECT_EQ(FabaoUtil::getDifferentBetweenStarLevel(71003, 1, 2)->attribute.first, AttrType::kMaxHp);
    const int skill = FabaoUtil::getFabaoSkillId(71005, 3);
    EXPECT_EQ(FabaoUtil::getDifferentBetweenStarLevel(71005, 2, 3)->skill, skill);
    const auto [lines, reached] = FabaoUtil::getSkillDescriptionList(71005, skill);
    ASSERT_EQ(lines.size(), 6u);
    EXPECT_EQ(reached, 4);
    EXPECT_TRUE(lines[3].ends_with("(已激活)")) << lines[3];
    EXPECT_TRUE(lines[4].ends_with("(四星激活)")) << lines[4];
    EXPECT_EQ(FabaoUtil::getSkillDescriptionList(71005, skill, true).reached, 0);
}

TEST(FabaoUtilTest, TreasureMaxLevelFollowsUpdatedTable) {
    // Asks for the level once before the table is replaced. If the function kept its first result,
    // the check after the update would fail.
    ASSERT_GT(FabaoUtil::getFabaoMaxLevel(71001), 1);
    OwnFiles update;
    // A row id is the treasure's id times 1000 plus the level, so these rows describe the levels 0
    // and 1 of 71001.
    update.write("tables/MagicWeaponLevelConfig.json", R"({"rows": [{"id": 71001000}, {"id": 71001001}]})");
    EXPECT_EQ(FabaoUtil::getFabaoMaxLevel(71001), 1);
}

// The tables must have a row for each level, refinement degree and number of stars of a treasure, beginning with 0. A
// treasure must have a skill at each number of stars or at none.
TEST(FabaoUtilTest, TreasureTablesHaveNoGaps) {
    for (const auto& shown : MagicWeaponShowConfig::rows()) {
        // Dividing by 1000 removes the level from the row id: 71001001 belongs to treasure 71001.
        // As levels begin with 0, a table without gaps has one row more than the maximum.
        const auto counted = [&](const auto& rows) {
            return std::ranges::count_if(rows, [&](const auto& row) { return row.id / 1000 == shown.fabao; });
        };
        EXPECT_EQ(counted(MagicWeaponLevelConfig::rows()), FabaoUtil::getFabaoMaxLevel(shown.fabao) + 1) << shown.fabao;
        EXPECT_EQ(counted(MagicWeaponRefineConfig::rows()), FabaoUtil::getFabaoMaxRefineDegree(shown.fabao) + 1);
        EXPECT_EQ(counted(MagicWeaponStartConfig::rows()), FabaoUtil::getFabaoMaxStarLevel(shown.fabao) + 1);
        for (int star = 0; star <= FabaoUtil::getFabaoMaxStarLevel(shown.fabao); ++star) {
            const int skill = FabaoUtil::getFabaoSkillId(shown.fabao, star);
            // Each number of stars is compared with star 0, so a skill that appears or disappears
            // on the way is reported.
            EXPECT_EQ(skill > 0, FabaoUtil::hasSkillOnFabao(shown.fabao, 0)) << shown.fabao;
            if (skill > 0) EXPECT_NE(FabaoUtil::getSkillName(skill), "") << skill;
        }
    }
}

TEST(ItemUtilTest, ItemPicturesKindsAndCountsFollowTheirIds) {
    EXPECT_EQ(ItemUtil::getIconImage(0), "");
    // An id without a table row still gets a path made from the id, while 0 stands for no item and
    // gives an empty path.
    EXPECT_EQ(ItemUtil::getIconImage(999999), "Icons/Item/999999.png");
    EXPECT_EQ(ItemUtil::getQualityImage(0), "MenuScene/zbkong.png");
    EXPECT_EQ(ItemUtil::getQualityImage(40001), "MenuScene/itemfabao7.png");
    const std::map<int, ItemType> kinds{{101, ItemType::kGameRes},      {20001, ItemType::kHeroSpall},
                                        {49001, ItemType::kEquipSpall}, {20201, ItemType::kPropsSpall},
                                        {2001, ItemType::kPlan},        {1001, ItemType::kProps}};
    for (const auto& [id, kind] : kinds) EXPECT_EQ(ItemUtil::getItemCategory(id), kind) << id;
    // The second argument decides how the count is written: with 100000, 150000 is shortened to 15
    // times ten thousand, and with 5000 it is written out.
    EXPECT_EQ(ItemUtil::customFormatCount(150000, 100000), "15万");
    EXPECT_EQ(ItemUtil::customFormatCount(150000, 5000), "150000");
}
