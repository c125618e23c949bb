/*
 * Drives the hero manager from both sides: server messages are written as protobuf text and
 * delivered with push or reply, and player actions are direct calls to request methods. The
 * results are read from the messages sent, the tips shown, the hero objects and the notes of an
 * observer. The fixture prepares a small roster and then discards whatever that set-up sent, so
 * each test begins with empty records. Both records are emptied as they are read, so a check
 * covers what happened since the previous one. The bond tests at the end mostly call the bond
 * objects directly.
 */
#include "Hero/GameFetter.h"
#include "Skills/PsvSkillSolt.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "proto/Awake.pb.h"
#include "proto/Fatalism.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/Refinemen.pb.h"
#include "proto/Tactics.pb.h"
#include "proto/hero2.pb.h"
#include "shared/battle/AttrType.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class HeroManagerTest : public HeroTest {
protected:
    // Turns notifications into strings in order of arrival, so one comparison checks their kind,
    // order and number. Callbacks without a useful argument note 0. Those about troops drop the
    // hero and note the troop type, so "trained 2" means type 2, not a hero.
    struct Watcher final : HeroObserver {
        Strings heard;
        // The parentheses make the inner sum a std::string first. Without them, two char pointers
        // would be added, which doesn't compile.
        void note(const char* what, int64_t id) { heard.push_back(what + (" " + std::to_string(id))); }
        void onHeroInfoChanged(int id) override { note("info", id); }
        void onAddHero(int id) override { note("add", id); }
        // Keeps the first id alone and needs a list that isn't empty, because front() of an empty
        // vector is undefined.
        void onObtainHero(const std::vector<int>& ids) override { note("obtain", ids.front()); }
        void onUpgradeLevel(int id) override { note("level", id); }
        void onUpgradeStarLv(int id) override { note("star", id); }
        void onTrainSoilder(int, int type) override { note("trained", type); }
        void onUpPhaseSoilder(int, int type) override { note("phase", type); }
        void onAttachSoilder(int, int type) override { note("leads", type); }
        void onGetForceAwake(int id) override { note("troop awake", id); }
        void onResetPsvSkillSlot(int id) override { note("slots", id); }
        void onDeputyChanged(int id) override { note("deputy", id); }
        void onEquipChanged(int id) override { note("equip", id); }
        void onHeroReset(int id) override { note("reset", id); }
        void onClearHeroResetTime() override { note("week", 0); }
        // Packs both numbers into one: hero 10001 and position 1 give 100011. This stays readable
        // while positions have one digit.
        void onEquipPsvSkill(int id, int pos) override { note("skill", id * 10 + pos); }
        void onGetHeroPsvScore(int64_t score) override { note("score", score); }
        void onGetSaintHeroInfo() override { note("saint", 0); }
        void onPickupSaintLevReward() override { note("box", 0); }
        // The bool becomes 1 or 0, so "position 0" stands for a failed attempt.
        void onGetUpdateStarLevel(bool succeeded) override { note("position", succeeded); }
        void onActFateivate(int, int fate) override { note("fate", fate); }
        void onRefineChanged() override { note("refine", 0); }
        void onTacticsChanged() override { note("tactics", 0); }
    };
    void SetUp() override {
        HeroTest::SetUp();
        setLord(30, 100000);
        // Several tests depend on these numbers. Levels 20, 12 and 5 give a clear ranking, starLv
        // 15 leaves room below the maximum, and the two reset counts decide the first prices and
        // the attribute resets left.
        push<msg::msgs10400>(card(kGuanYu, "level: 20 starLv: 15") + card(kZhangFei, "level: 12") +
                             card(kGuanPing, "level: 5") + "point_reset_times: 1 gold_reset_times: 2");
        push<msg::msgs10420>();
        clearSent();
        // The watcher is added after the pushes, so it hears nothing of the set-up.
        heroes().addObserver(watcher);
    }
    // The manager is given a reference to a member of this fixture, so the watcher must be removed
    // before the fixture is destroyed. A test may already have removed it, so a second removal
    // must do no harm.
    void TearDown() override {
        heroes().removeObserver(watcher);
        HeroTest::TearDown();
    }
    // Hands out the notes and leaves an empty list. A call whose result is ignored therefore
    // discards the notes of preparatory steps.
    Strings heard() { return std::exchange(watcher.heard, {}); }
    // Messages name a hero by uid, while most client methods and the notes use the hero id. This
    // gives the uid as text for building messages.
    std::string uid(int heroId) { return std::to_string(uidOf(heroId)); }
    Watcher watcher;
};

}  // namespace

TEST_F(HeroManagerTest, HeroesAreFoundByTypeAndOwnedHeroesByUid) {
    EXPECT_EQ(heroes().getHeroGotCount(), 3);
    EXPECT_EQ(heroes().getHeroByUid(uidOf(kGuanYu)), &hero(kGuanYu));
    // A hero the player doesn't own still has an object, with level 1, phase 0 and uid 0. Asking
    // twice must give the same object and must not raise the number of owned heroes.
    const Hero& cao = hero(kCaoCao);
    EXPECT_EQ(std::tuple(cao.isGot(), cao.getLevel(), cao.getTotalPhase(), cao.getUid()), std::tuple(false, 1, 0, 0));
    EXPECT_EQ(&cao, &hero(kCaoCao));
    EXPECT_EQ(heroes().getHeroGotCount(), 3);
    std::vector<int> order;
    for (const Hero* one : heroes().getAllHeroGotWithSort()) order.push_back(one->getId());
    EXPECT_EQ(order, (std::vector{kGuanYu, kZhangFei, kGuanPing}));
    // The predicate selects the heroes to keep. The highest level here is 20, so nobody passes and
    // the list is empty.
    EXPECT_EQ(heroes().getAllHeroGotWithSort([](const Hero& one) { return one.getLevel() > 50; }).size(), 0u);
    expectErrors();
    EXPECT_EQ(heroes().getHero(4711), nullptr);
}

// One pending request blocks both the ten-level and the single-level form, as they share command
// 10401. An error reply must end the wait too, or the player could no longer level up after one
// failure.
TEST_F(HeroManagerTest, LevelRequestIsNotRepeatedBeforeReply) {
    heroes().onUpgradeMultiLevelRequest(kGuanYu);
    EXPECT_SENT("msgc10401", "id: " + uid(kGuanYu) + " card_level: 10");
    EXPECT_FALSE(scene().isTouchLocked());
    heroes().onUpgradeMultiLevelRequest(kGuanYu);
    heroes().onUpgradeLevelRequest(kGuanYu);
    EXPECT_NOTHING_SENT();
    // A reply with an error shows a tip but must not notify observers, since the hero is
    // unchanged.
    reply<msg::msgs10401>("err_code: 10703");
    EXPECT_EQ(tips(), Strings{"军令不足"});
    EXPECT_EQ(heard(), Strings{});
    heroes().onUpgradeLevelRequest(kGuanYu);
    EXPECT_SENT("msgc10401", "id: " + uid(kGuanYu) + " card_level: 1");
    // The new level comes from the card in the reply: 20 before, 21 after the single-level
    // request.
    reply<msg::msgs10401>(card(kGuanYu, "level: 21", "card"));
    EXPECT_EQ(hero(kGuanYu).getLevel(), 21);
    EXPECT_EQ(heard(), Strings{"level 10001"});
}

TEST_F(HeroManagerTest, ImpossibleRequestsShowTipAndAreNotSent) {
    heroes().onUpgradeStarLvRequest(kCaoCao);
    EXPECT_EQ(tips(), Strings{"尚未拥有该武将"});
    wait(2);
    // Raises the hero to the last star level, so that the next request has nothing left to ask
    // for.
    reply<msg::msgs10402>(card(kGuanYu, "starLv: 25", "card"));
    heroes().onUpgradeStarLvRequest(kGuanYu);
    EXPECT_EQ(tips(), Strings{"武将已达最高星级"});
    // The player doesn't own 曹操, so his uid is 0. With this uid, the first request would empty the position.
    heroes().onUpdateDeputyRequest(kGuanYu, 1, kCaoCao);
    heroes().onUpdateEquipRequest(kCaoCao, 1, 5);
    EXPECT_NOTHING_SENT();
    // Hero id 0 is the intended way to empty a position and is sent. This is why an unowned hero,
    // whose uid is also 0, has to be stopped earlier.
    heroes().onUpdateDeputyRequest(kGuanYu, 1, 0);
    EXPECT_SENT("msgc10405", "id: " + uid(kGuanYu) + " pos: 1 card_id: 0");
}

TEST_F(HeroManagerTest, HeroRequestsContainExpectedFields) {
    // These are uids, not hero ids. Some requests below take the uid and others the hero id, but
    // the message contains the uid in both cases.
    const int64_t guan = uidOf(kGuanYu), zhang = uidOf(kZhangFei);
    const std::string card = "card_id: " + uid(kGuanYu);
    // The refinement request receives item type 1002 but must send the uid of the stack, 88, so
    // the stack has to be in the bag first.
    push<msg::msgs10600>("bag_item_list { id: 88 type_id: 1002 num: 3 }");
    const struct {
        std::function<void()> ask;
        std::string command, text;
    } cases[] = {
        {[&] { heroes().onEquipFabaoRequest(guan, 5); }, "10438", "item_id: 5 " + card + " is_equip: true"},
        {[&] { heroes().onTakeOffFabaoRequest(guan, 5); }, "10438", "item_id: 5 " + card + " is_equip: false"},
        {[&] { heroes().onAddAttrPointRequest(kGuanYu, {4, 3, 2, 1}); }, "10408",
         card + " point_list: 4 point_list: 3 point_list: 2 point_list: 1"},
        {[&] { heroes().onAttachSoilderRequest(guan, 3, 2); }, "10413", card + " type: 3 awake_force_index: 2"},
        {[&] { heroes().onEquipPsvSkillRequest(60036, guan, 4); }, "10418", card + " item_type_id: 60036 lock_pos: 4"},
        {[&] { heroes().onTransPsvSkillRequest(guan, zhang); }, "10423",
         "source_cardID: " + uid(kGuanYu) + " target_cardID: " + uid(kZhangFei)},
        {[&] { heroes().onGetUpdateStarLevelRequest(guan, 3, 35); }, "12301", card + " star_id: 3 success_rate: 35"},
        {[&] { heroes().onRefineWearRequest(kGuanYu, 1002, 2); }, "14201",
         "hero_id: " + uid(kGuanYu) + " item_id: 88 pos: 2"},
        {[&] { heroes().onTacticsWearRequest(0, guan, 2); }, "14801", "item_uid: 0 " + card + " pos: 2"},
    };
    // No reply arrives between the cases. The first two share command 10438 and both are sent, so
    // this command doesn't wait for its reply as 10401 does.
    for (const auto& c : cases) {
        c.ask();
        EXPECT_SENT("msgc" + c.command, c.text);
    }
}

TEST_F(HeroManagerTest, TroopRepliesUpdateHero) {
    const std::string guan = "card_id: " + uid(kGuanYu);
    heroes().onMultiTrainSoilderRequest(uidOf(kGuanYu), 2, 10);
    EXPECT_SENT("msgc10411", guan + " type: 2 card_time: 10");
    // The wait belongs to the command and not to the hero: while 10411 is pending, training
    // another hero is held back as well.
    heroes().onMultiTrainSoilderRequest(uidOf(kGuanYu), 2, 10);
    heroes().onTrainSoilderRequest(uidOf(kZhangFei), 1);
    EXPECT_NOTHING_SENT();
    reply<msg::msgs10411>("err_code: 10703");
    heroes().onTrainSoilderRequest(uidOf(kGuanYu), 2);
    EXPECT_SENT("msgc10411", guan + " type: 2 card_time: 1");

    // Type 2 has to lead before the power is measured. Otherwise the difference below could
    // include the change of troops and not just the five trained points.
    reply<msg::msgs10413>(guan + " type: 2 awake_force_index: 3");
    const double power = hero(kGuanYu).getAttr(AttrType::kPower);
    reply<msg::msgs10411>(guan + " type: 2 point_list: 5");
    EXPECT_NEAR(hero(kGuanYu).getAttr(AttrType::kPower) - power, 5, 1e-9);
    // The reply names the type but no phase, so the client itself must count up to phase 2.
    reply<msg::msgs10412>(guan + " type: 2");
    EXPECT_EQ(hero(kGuanYu).getCurSoilder()->getPhase(), 2);
    reply<msg::msgs10443>(guan + " force_type: 2");  // the reply names no awakened troop, so number 3 stays chosen
    EXPECT_EQ(hero(kGuanYu).getCurentAwakeSoilder()->getPhase(), 1);
    EXPECT_EQ(hero(kGuanYu).getCurentAwakeSoilder()->getSelectSkill(), 3);
    // The failed training at the start leaves no note. Each of the four successful replies leaves
    // exactly one.
    EXPECT_EQ(heard(), (Strings{"leads 2", "trained 2", "phase 2", "troop awake 10001"}));
}

TEST_F(HeroManagerTest, AttributePointsAreAddedAndReset) {
    const double power = hero(kGuanYu).getAttr(AttrType::kPower);
    // The first entry of the point list belongs to power, so 3 points raise it by exactly 3.
    reply<msg::msgs10408>(card(kGuanYu, "point_list: 3", "card"));
    EXPECT_NEAR(hero(kGuanYu).getAttr(AttrType::kPower) - power, 3, 1e-9);
    EXPECT_EQ(heroes().getLeftAttrPointClearTime(), 1);
    // The second pass resets a hero without points when no reset is left. The power must stay at
    // its base value and the counter at 0 instead of falling to -1.
    for (int i = 0; i < 2; ++i) {
        reply<msg::msgs10409>(card(kGuanYu, "", "card"));
        EXPECT_NEAR(hero(kGuanYu).getAttr(AttrType::kPower), power, 1e-9);
        EXPECT_EQ(heroes().getLeftAttrPointClearTime(), 0);
    }
}

TEST_F(HeroManagerTest, RepliesChangeDeputiesAndEquipment) {
    // A hero's card names equipment by item uid only, so the piece must be in the bag before the
    // hero wears it.
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 30001 num: 1 }");
    // Positions in messages start at 1 and array indexes at 0, so deputy_pos 2 fills the second
    // entry and the first stays 0.
    reply<msg::msgs10405>(card(kGuanYu, "deputy_pos: 2 deputy_id: " + uid(kGuanPing), "card"));
    EXPECT_EQ(hero(kGuanYu).getDeputyWithPos(), (std::array{0, kGuanPing}));
    // This message replaces the equipment and deputies of the card as a whole. The deputy is
    // repeated here to keep him; the later reply leaves out both lists, so the piece comes off and
    // the deputy is released.
    reply<msg::msgs10404>(card(
        kGuanYu, "level: 20 starLv: 15 equips_pos: 1 equips_id: 1 deputy_pos: 2 deputy_id: " + uid(kGuanPing), "card"));
    EXPECT_EQ(hero(kGuanYu).getEquipUid(1), 1);
    // The link must be kept on both sides: the deputy knows his primary hero, and loses that entry
    // when the other card no longer names him.
    EXPECT_EQ(hero(kGuanPing).getPrimaryHero(), kGuanYu);
    EXPECT_EQ(heard(), (Strings{"deputy 10001", "info 10001", "equip 10001"}));
    const double attack = hero(kGuanYu).getAttr(AttrType::kPhyAttack);
    reply<msg::msgs10404>(card(kGuanYu, "level: 20 starLv: 15", "card"));
    EXPECT_EQ(hero(kGuanYu).getEquipUid(1), 0);
    EXPECT_EQ(hero(kGuanPing).getPrimaryHero(), 0);
    EXPECT_LT(hero(kGuanYu).getAttr(AttrType::kPhyAttack), attack);
}

TEST_F(HeroManagerTest, RemovedPieceNoLongerStrengthensHero) {
    // The text ends inside an open brace on purpose. Each use adds its own amount or wearer and
    // then closes the entry; the treasure text begins with that closing brace.
    const std::string piece = "bag_item_list { id: 1 type_id: 30001 strength_level: 5 ";
    const std::string treasure = " } bag_item_list { id: 2 type_id: 71001 num: 1 ";
    push<msg::msgs10600>(piece + "num: 1" + treasure + "}");
    const double power = double(hero(kGuanYu).getFightPower());
    // A piece can leave the hero in three ways: its amount drops to 0, it has no wearer any more,
    // or another hero wears it. Each must empty the position.
    for (const std::string& left :
         {piece + "num: 0 }", piece + "num: 1 }", piece + "num: 1 equip_card_id: " + uid(kZhangFei) + " }"}) {
        // Every pass dresses the hero again, because the previous one took the piece away or even
        // removed it from the bag.
        push<msg::msgs10601>(piece + "num: 1 equip_card_id: " + uid(kGuanYu) + treasure +
                             "equip_card_id: " + uid(kGuanYu) + " }");
        reply<msg::msgs10404>(
            card(kGuanYu, "level: 20 starLv: 15 equips_pos: 1 equips_id: 1 magic_weapon_id: 2", "card"));
        const double dressed = double(hero(kGuanYu).getFightPower());
        heard();
        // Only the bag changes here and no hero card follows, so the manager must find the wearer
        // itself, take the piece off and recalculate his power.
        push<msg::msgs10601>(left);
        EXPECT_EQ(heard(), Strings{"equip 10001"}) << left;
        // The first number is the emptied position, the second the treasure with uid 2, which must
        // stay.
        EXPECT_EQ(std::pair(hero(kGuanYu).getEquipUid(1), hero(kGuanYu).getFabaoUid()), std::pair(0l, 2l));
        EXPECT_LT(double(hero(kGuanYu).getFightPower()), dressed);
        EXPECT_GT(double(hero(kGuanYu).getFightPower()), power);  // he still has the treasure
    }
}

TEST_F(HeroManagerTest, PrimaryHeroListedBeforeDeputyGetsHisBonus) {
    push<msg::msgs10407>(card(kZhaoYun, "level: 30 starLv: 15 deputy_pos: 1 deputy_id: " + uid(kHuangZhong)));
    expectErrors().clear();  // the deputy is still missing
    // The first card names a deputy whose own card comes later in the same message. The bonus must
    // therefore be worked out after both heroes are known, and amounts to at least a tenth of the
    // deputy's original power.
    push<msg::msgs10400>(card(kZhaoYun, "level: 30 starLv: 15 deputy_pos: 1 deputy_id: " + uid(kHuangZhong)) +
                         card(kHuangZhong, "level: 30 primary: " + uid(kZhaoYun)));
    const Hero &zhao = hero(kZhaoYun), &huang = hero(kHuangZhong);
    EXPECT_TRUE(huang.isDeputy());
    EXPECT_GE(zhao.getDeputyAttrValue(kHuangZhong, AttrType::kPower), 0.1 * huang.getOriginalAttr(AttrType::kPower));
    zhao.check();
    huang.check();
}

TEST_F(HeroManagerTest, NewHeroesShowCardsAndNotifyObservers) {
    struct Hearer : Listener {
        std::vector<int> ids;
    } tutorial;
    // The callback keeps a reference to the local listener, so it may only run while this test
    // does.
    tutorial.listen(add_hero, [&tutorial](const std::vector<int>& ids) { tutorial.ids = ids; });
    // The display ends after two cards, so items 20000 and 30000 get no card of their own. The
    // text "X 40" belongs to the fragments, item 20002.
    push<msg::msgs10407>(card(kZhaoYun) +
                         "item_list { id: 20002 num: 40 } item_list { id: 20000 } item_list { id: 30000 }");
    EXPECT_EQ(heard(), (Strings{"info 10005", "add 10005", "obtain 10005"}));
    EXPECT_EQ(tutorial.ids, std::vector{kZhaoYun});
    EXPECT_SENT("msgc10420", "");
    EXPECT_FALSE(scene().isShowHeroCardFinish());
    wait(2.5f);
    EXPECT_FALSE(scene().isShowHeroCardFinish());  // a second card shows the hero for whom the player gets fragments
    wait(2.5f);
    EXPECT_TRUE(scene().isShowHeroCardFinish());
    EXPECT_EQ(textOf(scene(), "RewardTips.count"), "X 40");
    reply<msg::msgs10420>();
    heard();
    const int64_t strongest = heroes().getStrongestPower();
    // The hero is already owned, so the push counts as a mere update: no "add" or "obtain", no
    // card request to the server, but a higher strongest power.
    push<msg::msgs10407>(card(kZhaoYun, "level: 2"));
    EXPECT_EQ(heard(), Strings{"info 10005"});
    EXPECT_GT(heroes().getStrongestPower(), strongest);
    EXPECT_NOTHING_SENT();
}

TEST_F(HeroManagerTest, OnlyFragmentsOfOwnedBeastAreAnnounced) {
    push<msg::msgs10407>("item_list { id: 101009 num: 200 }");
    EXPECT_TRUE(scene().isShowHeroCardFinish()) << "beasts have no cards";
    scene().showReward({{100009, 1}});  // for example when the player opens a letter with the beast
    // The projection compares node names. One node is left over from the fragments; the complete
    // beast must not add a second, and the count "X 200" shows that it is still the first.
    EXPECT_EQ(std::ranges::count(scene().getChildren(), "RewardTips", [](const auto& one) { return one->getName(); }),
              1);
    EXPECT_EQ(textOf(scene(), "RewardTips.count"), "X 200");
}

TEST_F(HeroManagerTest, ResetAndTransferPricesRestartEachWeek) {
    // The roster said that two resets were used, so the next one is the third and costs what entry
    // 3 says.
    EXPECT_EQ(heroes().getHeroResetCost(), ResetHeroConfig::find(3)->price);
    // Seven resets would lead to entry 8, but the price stops rising at entry 5. The reply
    // contains no card, so the client sets the level back to 1 by itself.
    reply<msg::msgs10416>("card_id: " + uid(kGuanYu) + " gold_reset_times: 7");
    EXPECT_EQ(hero(kGuanYu).getLevel(), 1);
    EXPECT_EQ(heroes().getHeroResetCost(), ResetHeroConfig::find(5)->price);
    EXPECT_EQ(tips(), Strings{"你的武将关羽已经重置成功"});

    // Indexed by the transfers already made this week. The first is free, then the price rises
    // from 150 to 3000 and stays there. Each reply in the loop counts as one transfer.
    const int prices[] = {0, 150, 300, 600, 1500, 3000, 3000};
    for (int times = 0; times < 7; ++times) {
        EXPECT_EQ(heroes().getNextPsvSkillTransCost(), prices[times]);
        EXPECT_EQ(heroes().getLeftTransFreeTimes(), times == 0 ? 1 : 0);
        reply<msg::msgs10423>("source_cardID: " + uid(kGuanYu) + " target_cardID: " + uid(kZhangFei));
    }

    // The test begins on a Wednesday. The new week begins on Monday.
    EXPECT_EQ(heroes().getLeftAttrPointClearTime(), 1);
    heard();
    // A new day alone must not clear the weekly counters.
    EventDispatcher::instance().dispatcher(day_passed_withoutnet);
    EXPECT_EQ(heard(), Strings{});
    constexpr int64_t kMonday = 1'700'409'600'000;  // 2023-11-20 00:00 in UTC+8
    // The server time has to change before the event, because it decides whether the new day also
    // begins a new week.
    push<msg::msgs10202>("cur_time: " + std::to_string(kMonday));
    heard();
    EventDispatcher::instance().dispatcher(day_passed_withoutnet);
    EXPECT_EQ(heard(), Strings{"week 0"});
    EXPECT_EQ(heroes().getHeroResetCost(), 0);
    EXPECT_EQ(heroes().getLeftTransFreeTimes(), 1);
}

TEST_F(HeroManagerTest, HeroStatesComeFromWorldMapAndEndWithMatch) {
    // The field name must be spelled as in the message definition, or the text can't be parsed.
    // Uid 4711 belongs to nobody and state 9 is unknown; neither may disturb the valid entry for
    // the first hero.
    push<msg::msgs11116>("chagne_list { id: " + uid(kGuanYu) +
                         " state: 2 city_id: 7 } chagne_list { id: 4711 state: 3 }"
                         " chagne_list { id: " +
                         uid(kZhangFei) + " state: 9 }");
    EXPECT_EQ(hero(kGuanYu).getState(), HeroState::kInMarch);
    EXPECT_EQ(hero(kGuanYu).getCityId(), 7);
    EXPECT_EQ(hero(kZhangFei).getState(), HeroState::kInFree);
    push<msg::msgs11207>();
    EXPECT_EQ(hero(kGuanYu).getState(), HeroState::kInFree);
    EXPECT_EQ(hero(kGuanYu).getCityId(), 0);
    // The emperor war ends without msgs11207.
    push<msg::msgs10201>("type: 11 value: 5");
    push<msg::msgs11116>("chagne_list { id: " + uid(kGuanYu) + " state: 3 city_id: 7 }");
    EXPECT_EQ(hero(kGuanYu).getState(), HeroState::kInGarrison);
    // Value 0 for type 11 must free the heroes just as the end of a normal match does.
    push<msg::msgs10201>("type: 11 value: 0");
    EXPECT_EQ(hero(kGuanYu).getState(), HeroState::kInFree);
}

TEST_F(HeroManagerTest, LearnedSkillIsReadFromHeroPush) {
    // Without a third argument no position is locked, and the message leaves out lock_pos.
    heroes().onEquipPsvSkillRequest(60036, uidOf(kGuanYu));
    EXPECT_SENT("msgc10418", "card_id: " + uid(kGuanYu) + " item_type_id: 60036");
    // The reply below contains only the position. The skill, and its name in the tip, come from
    // this card, so the push has to arrive first.
    push<msg::msgs10407>(card(kGuanYu, "level: 20 pos: 1 skill_id_list: 60036"));
    heard();
    reply<msg::msgs10418>("card_id: " + uid(kGuanYu) + " skill_pos: 1");
    EXPECT_EQ(tips(), Strings{"关羽学会了技能高级武力"});
    EXPECT_SENT("msgc10444", "");
    reply<msg::msgs10444>("score: 12");
    EXPECT_EQ(heard(), (Strings{"skill 100011", "score 12"}));

    // The reset closes the open slots without a skill.
    push<msg::msgs10407>(card(kGuanYu, "level: 20 pos: 1 pos: 2 skill_id_list: 60036 skill_id_list: 0"));
    reply<msg::msgs10437>("card_id: " + uid(kGuanYu) + " reward_list { id: 1002 num: 3 }");
    EXPECT_TRUE(hero(kGuanYu).getSoltByPos(1)->isUnlock());
    EXPECT_FALSE(hero(kGuanYu).getSoltByPos(2)->isUnlock());
    EXPECT_EQ(heroes().getHasResetPassvieSkillTimes(), 1);
    EXPECT_EQ(heard(), (Strings{"info 10001", "slots 10001"}));
}

TEST_F(HeroManagerTest, RefinementOfOneHeroStrengthensAllHeroes) {
    // The test brings its own source, so the expected number doesn't depend on the configuration:
    // every hero gains as much power as the giver has refinement levels, here 7.
    const HeroSource refinement({.give = [](const Hero&) { return AttributeMap(); },
                                 .isPersonal = true,
                                 .share =
                                     [](const Hero& giver) {
                                         const double level = giver.getRefine().level;
                                         return AttrByReach{{HeroAddType::All, {{AttrType::kPower, level}}}};
                                     }});
    const double power = hero(kZhangFei).getAttr(AttrType::kPower);
    // Position 4 is stored at index 3.
    reply<msg::msgs14203>("hero_id: " + uid(kGuanYu) + " refinemen_info { item_list { pos: 4 cur_num: 1 } }");
    EXPECT_EQ(hero(kGuanYu).getRefine().items, (std::array{0, 0, 0, 1}));
    reply<msg::msgs14202>("hero_id: " + uid(kGuanYu) + " refinemen_info { level: 7 }");
    // The reply names one hero and the check reads another: a shared bonus must also refresh the
    // attributes of heroes not mentioned in the message.
    EXPECT_NEAR(hero(kZhangFei).getAttr(AttrType::kPower) - power, 7, 1e-9);
    EXPECT_EQ(heard(), (Strings{"refine 0", "refine 0"}));
}

TEST_F(HeroManagerTest, RepliesUpdateFatesStarPositionsAndTactics) {
    const double magic = hero(kGuanYu).getAttr(AttrType::kMagicAttack);
    reply<msg::msgs13101>("card_id: " + uid(kGuanYu) + " fatalism { id: 10001 level: 2 }");
    EXPECT_NEAR(hero(kGuanYu).getAttr(AttrType::kMagicAttack) - magic, 131, 1e-9);
    // A fate with an unknown id changes nothing that can be named, so observers hear id 0.
    reply<msg::msgs13101>("card_id: " + uid(kGuanYu) + " fatalism { id: 4711 level: 2 }");
    // The reply to a failed attempt also contains the star position.
    reply<msg::msgs12301>("card_id: " + uid(kGuanYu) + " star_id: 3 star { star_id: 3 star_level: 1 star_lucky: 20 }");
    EXPECT_EQ(hero(kGuanYu).getAwakeData().stars.at(3).lucky, 20);
    EXPECT_EQ(heard(), (Strings{"fate 10001", "fate 0", "position 0"}));

    // The tactics suits of one hero can strengthen all heroes.
    const HeroSource suits({.give = [](const Hero&) { return AttributeMap(); },
                            .isPersonal = true,
                            .share =
                                [](const Hero& giver) {
                                    // Index 1 is position 2. The item uid itself serves as the
                                    // bonus, so wearing uid 60 there gives every hero 60 power,
                                    // and an empty position gives 0.
                                    const double worn = double(giver.getTactics().items[1]);
                                    return AttrByReach{{HeroAddType::All, {{AttrType::kPower, worn}}}};
                                }});
    const double power = hero(kZhangFei).getAttr(AttrType::kPower);
    reply<msg::msgs14801>("card_id: " + uid(kGuanYu) + " item_uid: 60 pos: 2");
    EXPECT_NEAR(hero(kZhangFei).getAttr(AttrType::kPower) - power, 60, 1e-9);
    // Resetting the giver takes off his tactics, so the other heroes must lose the shared 60 as
    // well.
    reply<msg::msgs10416>("card_id: " + uid(kGuanYu));
    EXPECT_NEAR(hero(kZhangFei).getAttr(AttrType::kPower) - power, 0, 1e-9);
    // This reply replaces the whole list. Two uids fill the first two of five positions and the
    // rest become 0.
    reply<msg::msgs14802>("card_id: " + uid(kGuanYu) + " item_uid_list: 1 item_uid_list: 2");
    EXPECT_EQ(hero(kGuanYu).getTactics().items, (std::array<int64_t, 5>{1, 2, 0, 0, 0}));
}

TEST_F(HeroManagerTest, RepliesForUnknownHeroesAreIgnored) {
    auto& errors = expectErrors();
    reply<msg::msgs10412>("card_id: 4711 type: 1");
    reply<msg::msgs12300>("card_id: 4711");
    // The first entry has an unknown hero type. The second has a valid type but no uid, and
    // without a uid the hero must not count as owned.
    push<msg::msgs10407>("hero_list { id: 99 type_id: 4711 } hero_list { type_id: 10005 }");
    EXPECT_EQ(heard(), Strings{});
    EXPECT_FALSE(hero(kZhaoYun).isGot());
    EXPECT_GE(errors.size(), 4u);
}

TEST_F(HeroManagerTest, TenLevelSwitchIsKeptAfterRestart) {
    heroes().setIsMultiUpgrade(true);
    // The watcher is removed before the restart, so that it isn't registered while the game is
    // taken down.
    heroes().removeObserver(watcher);
    Application::instance().restart();
    frame();
    EXPECT_TRUE(heroes().isMultiUpgrade());
    EXPECT_FALSE(heroes().isShowDeputy());
}

TEST_F(HeroManagerTest, HeroFeaturesOpenByDayOrTier) {
    const auto open = [this](int days, int tier) {
        // Day 1 means created now, so n days need n - 1 full days of age: day 4 is 3 * 86400 =
        // 259200 seconds ago.
        GamePlayer::instance().setRoleCreateTime(GamePlayer::instance().getServerTime() - (days - 1) * 86400);
        reply<msg::msgs11200>("rank_level: " + std::to_string(tier));
        const std::tuple now(heroes().isDeputyFuncOpen(), heroes().isSoilderFuncOpen(), heroes().isSkillFuncOpen());
        const FunctionNoticeManager& notices = FunctionNoticeManager::instance();
        // Two classes answer the same question, and the buttons and notices would contradict each
        // other if they disagreed. Each case therefore compares both.
        EXPECT_EQ(now,
                  std::tuple(notices.checkOpen(FunctionOpenId::kDeputies), notices.checkOpen(FunctionOpenId::kTroops),
                             notices.checkOpen(FunctionOpenId::kSkills)));
        return now;
    };
    EXPECT_EQ(open(1, 5), std::tuple(false, false, false));
    // Day and tier are alternatives: a high tier opens deputies and troops on the first day, and
    // the third day opens them without any tier. Skills need more than either of these.
    EXPECT_EQ(open(1, 12), std::tuple(true, true, false));
    EXPECT_EQ(open(3, 0), std::tuple(true, true, false));
    EXPECT_EQ(open(4, 0), std::tuple(true, true, true));
    EXPECT_EQ(heroes().getRefineLockTips(), "开服第3天且君主等级达到40级开放");
}

// --- bonds

TEST_F(HeroManagerTest, PlainBondIsActiveOnlyWithAllHeroes) {
    // The owner counts as present from the start, so the three heroes added below complete the
    // bond.
    const auto bond = HeroManager::createFetter(kGuanYu, 90001);
    bond->addHero(kZhangFei);
    bond->addHero(kCaoCao);
    EXPECT_FALSE(bond->isActive());
    hero(kGuanYu).addAttr(AttrType::kBothDamageAddRatio, 0.1);
    bond->addHero(kLiuBei);
    EXPECT_TRUE(bond->isActive());
    // The value includes what the owner already has of this attribute: 0.1 from the line above
    // plus 0.14 from the bond.
    EXPECT_NEAR(bond->getAttrValue(), 0.1 + 0.14, 1e-9);
    bond->removeHero(kZhangFei);
    EXPECT_FALSE(bond->isActive());
    EXPECT_EQ(bond->getAttrValue(), 0);
    // The bond still remembers the other heroes, so adding the missing one is enough.
    bond->addFetterWithHero({kZhangFei});
    EXPECT_TRUE(bond->isActive());
}

// A red bond needs two heroes of high quality, and the owner counts only if his own quality is
// high. With 吕布 as owner, 关羽 is the second. With 关平 as owner, 关羽 is the first and 张飞 the second.
TEST_F(HeroManagerTest, RedBondCountsOnlyHeroesOfHighQuality) {
    const auto owner = HeroManager::createFetter(kLuBu, 1), low = HeroManager::createFetter(kGuanPing, 1);
    EXPECT_TRUE(owner->isRed());
    for (const auto& bond : {owner.get(), low.get()}) {
        bond->addHero(kGuanPing);
        EXPECT_FALSE(bond->isActive());
        bond->addHero(kGuanYu);
    }
    EXPECT_TRUE(owner->isActive());
    EXPECT_FALSE(low->isActive());  // the quality of 关平 is too low to count
    low->addHero(kZhangFei);
    EXPECT_TRUE(low->isActive());
    // Removing the owner from his own bond has no effect. Once 关羽 leaves too, the owner alone is
    // one hero short.
    owner->removeHero(kLuBu);
    EXPECT_TRUE(owner->isActive());
    owner->removeHero(kGuanYu);
    EXPECT_TRUE(owner->getFetterAttr().empty());
}

TEST_F(HeroManagerTest, BondBonusIsAppliedOnlyOnce) {
    std::map<int, std::unique_ptr<Hero>> copies;
    std::map<int, const Hero*> lineUp;
    for (const int id : {kGuanYu, kZhangFei, kLiuBei}) {
        // These are separate objects, so the bond doesn't touch the heroes of the manager. The map
        // owns them, and the line-up holds plain pointers that are valid only as long as the map.
        copies[id] = Hero::create({.heroId = id, .level = 20});
        lineUp[id] = copies[id].get();
    }
    Hero& guan = *copies[kGuanYu];
    const int64_t power = guan.getFightPower();
    guan.addFetterWithHero(lineUp);
    EXPECT_NEAR(guan.getAttr(AttrType::kBothDamageAddRatio), 0.14, 1e-9);
    // The second call must replace the first bonus: 0.14 again, not 0.28.
    guan.addFetterWithHero(lineUp);
    EXPECT_NEAR(guan.getAttr(AttrType::kBothDamageAddRatio), 0.14, 1e-9);
    EXPECT_GT(guan.getFightPower(), power);
    guan.removeAllFetter();
    EXPECT_EQ(guan.getFightPower(), power);
}
