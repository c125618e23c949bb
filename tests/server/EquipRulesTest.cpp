/*
 * Strengthens, wears, ascends, washes, levels and resets equipment through requests, then compares
 * the replies with the stored items and heroes. Pieces are put straight into the bag with the
 * strength and luck a test needs, and their uid links the requests to the later lookups. An item
 * and its wearer refer to each other, so the tests on wearing check both sides. Costs are read
 * with gains right after the request they belong to, before another request is sent.
 */
#include "ServerTest.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Hero.pb.h"
#include "proto/Wash.pb.h"
#include "proto/hero2.pb.h"
#include "proto/type2.pb.h"

namespace {
// A kSword piece turns into kBronze when it ascends.
constexpr int kSword = 32001, kBronze = 32002;

class EquipRulesTest : public ServerTest {
protected:
    void SetUp() override { setAttrs(player, {{PlayerAttr::level, 50}}); }
    // Builds a piece in the wanted state, so that no test has to reach it by chance or at a price.
    // The returned uid is what requests and findItem expect.
    int64_t sword(int strength = 0, int luck = 0) {
        msg::msgbagitem item;
        item.set_type_id(kSword);
        item.set_num(1);
        item.set_strength_level(strength);
        item.set_process(luck);
        return addItem(player, item);
    }
    static std::string number(int64_t value) { return std::to_string(value); }
};
}  // namespace

TEST_F(EquipRulesTest, FullLuckGuaranteesStrengthening) {
    giveItems(player, {{151, 5000}, {Item::gold, 9000000}});
    // With 40 luck the first attempt has to succeed, which raises the strength by one and sets the
    // luck back to 0.
    const int64_t uid = sword(0, 40);
    EXPECT_EQ(ask<msg::msgc10406>("strengthen_type: 1 id: " + number(uid)), "succ: true id: " + number(uid));
    EXPECT_EQ(gains(), "金币 -15000, 强化石 -9");
    EXPECT_EQ(findItem(player, uid)->process(), 0);
    EXPECT_EQ(findItem(player, uid)->strength_level(), 1);
    // A failed attempt raises the luck instead of the level.
    for (int i = 0; i < 40 && findItem(player, uid)->strength_level() < 3; ++i) {
        // A copy keeps the old values for comparison after the request. Chance decides here, so
        // both outcomes are checked: success adds one level and clears the luck, failure adds 5
        // luck. Eight failures lead from 0 to the 40 that made the first attempt certain, and the
        // limit of 40 rounds keeps the loop finite.
        const auto before = *findItem(player, uid);
        const bool succeeded =
            ask<msg::msgc10406>("strengthen_type: 1 id: " + number(uid)).find("succ: true") != std::string::npos;
        EXPECT_EQ(findItem(player, uid)->strength_level(), before.strength_level() + succeeded);
        EXPECT_EQ(findItem(player, uid)->process(), succeeded ? 0 : before.process() + 5);
    }
    EXPECT_EQ(findItem(player, uid)->strength_level(), 3);
    // A piece of this type that already has strength 10 can't be strengthened further.
    EXPECT_EQ(ask<msg::msgc10406>("strengthen_type: 1 id: " + number(sword(10))), "err_code: 该装备暂时无法培养");
}

TEST_F(EquipRulesTest, EquipmentMovesToHeroWhoPutsItOn) {
    const auto put = [this](int64_t hero, int pos, int64_t piece) {
        return ask<msg::msgc10404>("id: " + number(hero) + " pos: " + number(pos) + " equip_id: " + number(piece));
    };
    // equips_pos and equips_id run in parallel, so the index of position 1 in the first list
    // selects the uid in the second. If the position isn't listed, the index equals the list's
    // size and the result is 0.
    const auto wornBy = [this](int64_t uid) {
        const msg::msghero& hero = *findHero(player, uid);
        const auto place = std::ranges::find(hero.equips_pos(), 1) - hero.equips_pos().begin();
        return place < hero.equips_id_size() ? hero.equips_id(static_cast<int>(place)) : 0;
    };
    constexpr int64_t kGuan = 7001, kZhang = 7002;
    const int64_t first = sword(), second = sword();
    // A sword fits position 1 only, so position 2 refuses it.
    EXPECT_EQ(put(kGuan, 2, first), "err_code: 尚未达到条件");
    put(kGuan, 1, first);
    put(kGuan, 1, second);
    EXPECT_EQ(wornBy(kGuan), second);
    EXPECT_EQ(findItem(player, first)->equip_card_id(), 0);
    const int64_t treasure = findHero(player, kGuan)->magic_weapon_id();
    EXPECT_NE(treasure, 0);
    // The sword is still on the first hero. Putting it on the second must take it off the first,
    // without touching the treasure he wears.
    put(kZhang, 1, second);
    EXPECT_EQ(wornBy(kGuan), 0);
    EXPECT_EQ(findHero(player, kGuan)->magic_weapon_id(), treasure);
    EXPECT_EQ(wornBy(kZhang), second);
    EXPECT_EQ(findItem(player, second)->equip_card_id(), kZhang);
    const std::string both = " item_id: " + number(treasure) + " is_equip: ";
    // Treasures have a request of their own, but they move between heroes in the same way.
    ask<msg::msgc10438>("card_id: 7002" + both + "true");
    EXPECT_EQ(findHero(player, kGuan)->magic_weapon_id(), 0);
    EXPECT_EQ(findItem(player, treasure)->equip_card_id(), kZhang);
    EXPECT_EQ(timesDone(player, ProgressType::kTreasureWorn), 1);
    ask<msg::msgc10416>("card_id: 7002");
    EXPECT_EQ(wornBy(kZhang), second) << "a reset hero keeps his equipment";
    EXPECT_EQ(findHero(player, kZhang)->magic_weapon_id(), treasure);
    ask<msg::msgc10438>("card_id: 7002" + both + "false");
    EXPECT_EQ(findItem(player, treasure)->equip_card_id(), 0);
}

TEST_F(EquipRulesTest, MasterBonusNeedsThreeStrongPiecesOrThirtyWashedStars) {
    std::vector<int64_t> pieces;
    for (const int typeId : {kSword, 35001, 38001}) {
        msg::msgbagitem item;
        item.set_type_id(typeId);
        item.set_strength_level(7);
        pieces.push_back(addItem(player, item));
    }
    const auto put = [this](size_t pos, int64_t piece) {
        ask<msg::msgc10404>("id: 7001 pos: " + std::to_string(pos) + " equip_id: " + number(piece));
    };
    // The lambda counts positions from 1, while the vector of pieces starts at 0.
    for (size_t i = 0; i < 3; ++i) put(i + 1, pieces[i]);
    const auto master = [this](int type) {
        return get<msg::msgs12805, msg::msgc12805>("card_id: 7001 type: " + number(type)).strength_id();
    };
    EXPECT_EQ(master(1), 4);
    changeItem(player, pieces[1], [](msg::msgbagitem& item) { item.set_strength_level(4); });
    EXPECT_EQ(master(1), 2) << "the weakest piece counts";
    // Adds to the attributes already there, so repeated calls for a piece accumulate.
    const auto wash = [&](size_t piece, int times) {
        changeItem(player, pieces[piece], [times](msg::msgbagitem& item) {
            for (int i = 0; i < times; ++i) item.add_wash_attribute()->set_wash_id(3);  // three stars
        });
    };
    // Stars are summed over the pieces, unlike strength, where the weakest decides: 5 + 4
    // attributes of three stars make 27, which is too few, and the tenth makes 30.
    wash(0, 5);
    wash(2, 4);
    EXPECT_EQ(master(2), 0);
    wash(2, 1);
    EXPECT_EQ(master(2), 1);
    // A piece id of 0 empties the position.
    put(3, 0);
    EXPECT_EQ(master(1), 0) << "a piece is missing";
}

TEST_F(EquipRulesTest, AscentRefusesSameMaterialTwice) {
    const int64_t uid = sword(4), a = sword(), b = sword(3), c = sword(), stones = countOf(player, 151);
    // Holds two of the three materials and ends at the third id, which each call appends. The
    // refused calls must use up nothing, or the last one would lack its materials.
    const std::string request = "source_item_id: " + number(uid) + " cailiao_item_id_list: " + number(a) +
                                " cailiao_item_id_list: " + number(b) + " cailiao_item_id_list: ";
    EXPECT_EQ(ask<msg::msgc10415>(request + number(b)), "err_code: 物品不足");    // the same piece twice
    EXPECT_EQ(ask<msg::msgc10415>(request + number(uid)), "err_code: 物品不足");  // the ascending piece itself
    EXPECT_EQ(ask<msg::msgc10415>(request + number(c)), request + number(c));
    EXPECT_EQ(findItem(player, uid)->type_id(), kBronze);
    EXPECT_EQ(findItem(player, uid)->strength_level(), 4);
    EXPECT_EQ(findItem(player, c), nullptr);
    EXPECT_GT(countOf(player, 151), stones) << "the stones for a strengthened material are returned";
}

TEST_F(EquipRulesTest, WashingNeedsDecisionAndOpenSlot) {
    giveItems(player, {{137, 500}, {Item::gold, 900000}});
    const int64_t uid = sword(2);
    const std::string slot = "item_uid: " + number(uid) + " index: ";
    // Strength 2 opens the first slot but not the second.
    EXPECT_EQ(ask<msg::msgc12801>(slot + "2"), "err_code: 该装备暂时无法培养");
    const std::string reply = ask<msg::msgc12801>(slot + "1");
    ASSERT_EQ(reply.rfind(slot + "1 wash_id: ", 0), 0u) << reply;
    // stoi stops at the first character after the digits, so further fields in the reply do no
    // harm.
    const std::string washId = number(std::stoi(reply.substr((slot + "1 wash_id: ").size())));
    EXPECT_EQ(gains(), "金币 -50000, 洗炼石 -35");
    // The first result still waits for a decision, and until then the slot can't be washed again.
    EXPECT_EQ(ask<msg::msgc12801>(slot + "1"), "err_code: 该装备暂时无法培养");
    const std::string look = ask<msg::msgc12800>("item_uid: " + number(uid));
    EXPECT_NE(look.find("current_wash_attribute { index: 1 wash_id: " + washId + " }"), std::string::npos) << look;
    // Type 1 accepts the new attribute, and type 2 in the loop below rejects it.
    ask<msg::msgc12802>(slot + "1 type: 1 wash_id: " + washId);
    ASSERT_EQ(findItem(player, uid)->wash_attribute_size(), 1);
    EXPECT_EQ(number(findItem(player, uid)->wash_attribute(0).wash_id()), washId);
    // The first washing already gave 10 exp, so i = 0 expects 20. At i = 8 the sum reaches 100,
    // which becomes level 1 with 0 exp. Rejecting each result frees the slot for the next round.
    for (int i = 0; i < 9; ++i) {
        const auto washed = get<msg::msgs12801, msg::msgc12801>(slot + "1");
        const int next = washed.wash_id();
        EXPECT_EQ(washed.washmaster().exp(), (i + 2) * 10 % 100);
        EXPECT_EQ(ask<msg::msgc12802>(slot + "1 type: 2 wash_id: " + number(next)), slot + "1 wash_id: 0");
    }
    EXPECT_TRUE(has(ask<msg::msgc12800>("item_uid: " + number(uid)),
                    "wash_attribute { index: 1 wash_id: " + washId + " } washmaster { level: 1 exp: 0 }"))
        << "rejected attributes also raise the washing level";
    EXPECT_EQ(timesDone(player, ProgressType::kEquipWashed), 10);
    // A reset returns a part of the costs, but only once.
    EXPECT_TRUE(has(ask<msg::msgc10442>("type: 1 item_id: " + number(uid)), "equip_reborn_num: 1"));
    // At 35 stones each, the ten washings cost 350, of which 250 come back.
    EXPECT_TRUE(has(gains(), "洗炼石 +250"));
    // Nothing was invested since the last reset, so the price is the whole change.
    ask<msg::msgc10442>("type: 1 item_id: " + number(uid));
    EXPECT_EQ(gains(), "元宝 -50");  // only the first reset is free
    ask<msg::msgc12801>(slot + "1");
    ask<msg::msgc10442>("type: 1 item_id: " + number(uid));
    EXPECT_FALSE(has(ask<msg::msgc12800>("item_uid: " + number(uid)), "current_wash_attribute"));
    // At login, the server sends the numbers from which the client calculates the next price.
    RoleRule::runLogin(player);
    // Three resets were made above, and the free one counts too.
    const std::string counts = "type: 4 equip_reborn_num: 3 jewelry_reborn_num: 0";
    EXPECT_EQ(std::ranges::count(player.texts, counts), 1);
}

TEST_F(EquipRulesTest, WashingStonesHaveDailyLimit) {
    // Enough for several purchases at 1350, so the refusal below comes from the limit and not from
    // the price.
    setItems(Item::diamond, 10000);
    EXPECT_EQ(ask<msg::msgc12804>("buy_type: 2"), "buy_type: 2 buy_time: 1");
    EXPECT_EQ(gains(), "元宝 -1350, 金币 +500000, 洗炼石 +300");
    EXPECT_EQ(ask<msg::msgc12804>("buy_type: 2"), "err_code: 尚未达到条件");
    EXPECT_TRUE(has(ask<msg::msgc12803>(), "buy_type: 2 buy_time: 1"));
    pass(86400);
    EXPECT_EQ(ask<msg::msgc12804>("buy_type: 2"), "buy_type: 2 buy_time: 1");
}

TEST_F(EquipRulesTest, EquipmentLevelIsLimitedByLordLevel) {
    giveItems(player, {{275, 9000}});
    const int64_t uid = sword(), stones = countOf(player, 275);
    // up_level is the number of levels to add, not the level to reach: 0 + 51 would exceed the
    // lord's 50.
    EXPECT_EQ(ask<msg::msgc10445>("up_level: 51 item_id: " + number(uid)), "err_code: 该装备暂时无法培养");
    ask<msg::msgc10445>("up_level: 12 item_id: " + number(uid));
    EXPECT_EQ(findItem(player, uid)->level(), 12);
    // The first ten levels cost 20 stones each and the next two 25 each, 250 in all.
    EXPECT_EQ(countOf(player, 275), stones - 10 * 20 - 2 * 25);
    // With a million stones, only the lord's level can refuse 12 + 39 = 51, while 12 + 38 = 50 is
    // just allowed.
    setItems(275, 1'000'000);
    EXPECT_EQ(ask<msg::msgc10445>("up_level: 39 item_id: " + number(uid)), "err_code: 该装备暂时无法培养");
    ask<msg::msgc10445>("up_level: 38 item_id: " + number(uid));
    EXPECT_EQ(findItem(player, uid)->level(), 50);
    // Counts successful requests, not levels or refusals.
    EXPECT_EQ(timesDone(player, ProgressType::kEquipRaised), 2);
    ask<msg::msgc10442>("type: 1 item_id: " + number(uid));
    EXPECT_EQ(findItem(player, uid)->level(), 0);
}
