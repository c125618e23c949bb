/*
 * Drives the war map's dialogs with server messages in protobuf text and checks what they show and
 * which requests leave the client. The fixture gives the player seven heroes, and its helpers
 * build the messages for a formation and for silver. Many tests follow one pattern: open a dialog,
 * change the state behind it, then tap. The dialog must judge the tap by the new state, and a
 * price that has risen since the question was asked must stop the request. Waits between steps let
 * tips vanish and closing dialogs disappear, since later lookups would otherwise find the old
 * ones.
 */
#include "Hero/HeroManager.h"
#include "LegionWar/LegionTroopsAddHpPanel.h"
#include "Questions/CostConfirmPanel.h"
#include "UI/ConfirmPanel.h"
#include "WarMap/LegionBianDuiEditPanel.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "proto/Group.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/LegionMap1.pb.h"
#include "support/HeroTest.h"
#include "support/OwnFiles.h"
#include "support/WarTest.h"

// The dialogs for formations, cities and legion strategies (军策) in the legion war.

namespace {

class WarTroopsTest : public WarTest {
protected:
    // One hero more than a formation holds. The helper troop() uses the first six, so 10152 stays
    // outside the formation it builds.
    static constexpr int kHeroes[] = {10001, 10002, 10003, 10005, 10006, 10051, 10152};
    // A card's id differs from its hero type: type 10001 gets the card id 7010001. Messages about
    // cards need both.
    static std::string uid(int heroId) { return std::to_string(7000000 + heroId); }

    void SetUp() override {
        WarTest::SetUp();
        std::string cards;
        for (const int hero : kHeroes)
            cards += "hero_list { id: " + uid(hero) + " type_id: " + std::to_string(hero) + " level: 10 } ";
        push<msg::msgs10400>(cards);
        push<msg::msgs10420>();
        // Requests caused by the set-up are dropped here, so that EXPECT_NOTHING_SENT covers the
        // test's own steps.
        clearSent();
    }
    void clearSent() {
        while (!nextSent().empty()) {
        }
    }
    // The first formation: six heroes, each with `hp` of 1,000 soldiers.
    static std::string troop(int state, int hp, const std::string& more = "") {
        // The text in `more` lands among the fields of the troop, before its cards, which is where
        // an end time belongs. The state decides what the dialogs offer: here 1 is idle, 2 is
        // filled and standing in a city, 3 is marching, 4 is fighting and 7 is being refilled.
        std::string text =
            "update_troop_list { id: 31 role_id: 100 city_id: 3 type: 1 state: " + std::to_string(state) + " " + more;
        for (int i = 0; i < 6; ++i)
            text += " card_list { id: " + uid(kHeroes[i]) + " card_type: " + std::to_string(kHeroes[i]) +
                    " pos: " + std::to_string(i + 1) + " hp: " + std::to_string(hp) + " max_hp: 1000 }";
        return text + " }";
    }
    // Resource type 2 is silver. Other tests send type 1 for food and type 3 for ore through the
    // same message. The value is the new total.
    void silver(int64_t amount) { push<msg::msgs13031>("res_type: 2 res_value: " + std::to_string(amount)); }
    Dialog& open(const char* panel, const nlohmann::json& argument) {
        Dialog& dialog = *scene().openDialog(panel, argument);
        wait(1);
        return dialog;
    }
};

// A war in which soldiers cost twice as much, and the barracks loses two for each one.
class ExpensiveRefillTest : public WarTroopsTest {
protected:
    void SetUp() override {
        // The first group keeps the key, and just the value behind it changes from [1] to [2].
        // Both edits come before the base set-up, so whatever it loads from the tables already has
        // the doubled values.
        m_files.replace("tables/ArgConfig.json", R"((legion_war_mending_coin_coefficient", "arg": )\[1\])", "$1[2]");
        m_files.replace("tables/ArgConfig.json", R"((legion_war_mending_troops_coefficient", "arg": )\[1\])", "$1[2]");
        WarTroopsTest::SetUp();
    }

private:
    // Belongs to the fixture, so the edited tables last for the whole test.
    OwnFiles m_files;
};

}  // namespace

TEST_F(WarTroopsTest, FormationEditorSavesOnlySixHeroesAndKeepsDraft) {
    auto& editor = scene().openDialog<LegionBianDuiEditPanel>({.pos = 2});
    wait(1);
    EXPECT_EQ(textOf(editor, "name"), "第二队列");
    tap(editor, "save");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips().back(), "请先上阵武将");
    wait(3);  // until the tip has disappeared
    // Taps all seven heroes. One of them is already in the first formation.
    for (int cell = 1; cell <= 7; ++cell) tap(editor, "list.updateItem" + std::to_string(cell));
    tap(editor, "save");
    // The request is kept as text for two purposes: its card_list entries are counted, and the
    // later save must produce exactly the same text.
    const std::string sent = nextSent();
    size_t heroes = 0;
    // Moving one character past each match keeps find from returning the same entry again.
    for (size_t at = 0; (at = sent.find("card_list", at)) != std::string::npos; ++at) ++heroes;
    EXPECT_EQ(heroes, 6u);
    reply<msg::msgs13004>("biandui_info { pos: 2 name: 'b' troop_id: 99 }");  // the map doesn't contain this troop yet
    tap(editor, "save");
    // The server's answer names troop 99, which the map doesn't know yet. If the editor reloaded
    // its heroes from the map at this point, the draft would be lost and the second request would
    // differ.
    EXPECT_EQ(nextSent(), sent);
    reply<msg::msgs13004>("biandui_info { pos: 2 name: 'b' troop_id: 99 }");
    wait(3);  // until the tip has disappeared
    // Tapping an occupied place takes its hero out. Five heroes are left, one too few to save.
    tap(editor, "place1");
    tap(editor, "save");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips().back(), "武将个数不足");
}

TEST_F(WarTroopsTest, FormationEditorAsksBeforeItDropsUnsavedHeroes) {
    // The first round closes an untouched editor, which must happen without a question. The second
    // round has a draft, so closing must ask first.
    for (const bool isChanged : {false, true}) {
        Dialog& editor = scene().openDialog<LegionBianDuiEditPanel>({.pos = 2});
        wait(1);
        for (int cell = 1; isChanged && cell <= 7; ++cell) tap(editor, "list.updateItem" + std::to_string(cell));
        // A closed dialog leaves the scene. This shared pointer keeps the object alive, so that
        // isOpen can still be called on it.
        const auto hold = editor.shared_from_this();
        tap(editor, "close");
        EXPECT_EQ(editor.isOpen(), isChanged);
        if (!isChanged) continue;
        tap(needDialog<ConfirmPanel>(), "cancel");
        wait(0.5f);
        // Cancelling the question returns to the editor with the draft intact. Once the server has
        // confirmed the save, nothing is unsaved and the editor closes at once.
        tap(editor, "save");
        reply<msg::msgs13004>("biandui_info { pos: 2 name: 'b' troop_id: 99 }");
        tap(editor, "close");
        EXPECT_FALSE(editor.isOpen());
    }
}

TEST_F(WarTroopsTest, RefillIsLimitedBySoldiersInBarracks) {
    push<msg::msgs13001>(troop(2, 400));
    // Enough silver for every refill below, so the number of soldiers in the barracks is the limit
    // under test.
    silver(100000);
    Dialog& refill = open("Map.LegionTroopsAddHpPanel", {{"city", 3}, {"biandui", 1}});
    tap(refill, "right");
    EXPECT_EQ(tips().back(), "请主公先补兵");
    tap(refill, "fill");
    // Six heroes with 400 of 1000 soldiers each are filled up: 6 * 1000 = 6000.
    EXPECT_EQ(textOf(refill, "total"), "6000");
    // Another player takes soldiers from the barracks, so there aren't enough for the last heroes.
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 7 level: 1 force_num: 1500 }");
    // The 1500 soldiers go to the heroes in order: 600, 600 and 300, then none for the other
    // three. With the 6 * 400 already there, the total is 2400 + 1500 = 3900.
    EXPECT_EQ(textOf(refill, "total"), "3900");
    tap(refill, "card2");  // selecting a hero doesn't change the numbers
    EXPECT_EQ(textOf(refill, "total"), "3900");
    tap(refill, "right");
    const std::string sent = nextSent();
    EXPECT_NE(sent.find("hp_list: 600 hp_list: 600 hp_list: 300 hp_list: 0 hp_list: 0 hp_list: 0"), std::string::npos)
        << sent;
    reply<msg::msgs13005>("index: 1");
    tap(refill, "right");  // a second tap before the troop has been updated
    EXPECT_NOTHING_SENT();
    std::string refilled = troop(7, 400, "endtime: " + std::to_string(now() + 90));
    const std::string price = textOf(refill, "price");
    // The accepted order has left the draft, and the troop's update hasn't arrived yet, so there
    // is nothing to price in between.
    EXPECT_EQ(price, "0");
    // find returns the first match, so the soldiers on their way are added to the first hero's
    // card alone. This is where the price of at least 600 comes from.
    refilled.insert(refilled.find("max_hp"), "res_type: 1 res_num: 600 ");
    push<msg::msgs13001>(refilled);
    // After the update, the button under the mouse has a new meaning. The second click of a double
    // click was meant for the old one and must have no effect.
    clickAgain();
    EXPECT_EQ(refill.getTopDialog(), nullptr) << "a double click doesn't ask for diamonds";
    EXPECT_EQ(textOf(refill, "times.time"), "00:01:30");
    EXPECT_GE(std::stoi(textOf(refill, "price")), 600) << "the price of the refill is still shown";
    EXPECT_FALSE(isShown(refill, "fill"));
}

TEST_F(ExpensiveRefillTest, CostsAreMultipliedByCoefficients) {
    const auto store = [this](int soldiers) {
        push<msg::msgs13002>(
            "city_list { city_id: 3 build_type: 2 group_id: 7 level: 1 force_num: " + std::to_string(soldiers) + " }");
    };
    // Filling six heroes takes 3600 soldiers, and at two for one the barracks loses 7200. With
    // 8000 in store, the refill isn't cut short.
    store(8000);
    push<msg::msgs13001>(troop(2, 400));
    silver(1000000);
    Dialog& refill = open("Map.LegionTroopsAddHpPanel", {{"city", 3}, {"biandui", 1}});
    tap(refill, "fill");
    int price = 0;
    // Each hero has its own price per soldier, so the sum is built hero by hero: the coefficient
    // 2, times 600 missing soldiers, times that price.
    for (int i = 0; i < 6; ++i) price += 2 * 600 * HeroManager::instance().getHero(kHeroes[i])->getRecruitCost();
    EXPECT_EQ(textOf(refill, "price"), std::to_string(price));
    store(1500);
    // The barracks now covers 1500 / 2 = 750 soldiers, so the total is 2400 + 750 = 3150.
    EXPECT_EQ(textOf(refill, "total"), std::to_string(6 * 400 + 1500 / 2));
}

// Taps on a dialog that is closing must cause no errors.
TEST_F(WarTroopsTest, DialogsCloseForUnknownCity) {
    constexpr int kNowhere = 999;
    push<msg::msgs13001>(troop(2, 400));
    silver(100000);
    for (const char* name : {"LegionTroopsAddHpPanel", "LegionTroopsAddMinePanel", "LegionTroopsPanel"}) {
        SCOPED_TRACE(name);
        Dialog& dialog = *scene().openDialog("Map." + std::string(name), {{"city", kNowhere}});
        // The dialog may leave the scene while the loop is still tapping it, so the test holds its
        // own reference.
        const auto hold = dialog.shared_from_this();
        for (const char* button : {"plus", "minus", "fill"}) {
            // The three dialogs have different buttons, and tapping a missing one would be an
            // error of the test.
            if (dialog.find(button)) tap(dialog, button);
        }
        wait(1);
        EXPECT_EQ(scene().getDialog(name), nullptr);
    }
}

TEST_F(WarTroopsTest, CityTabsKeepTheirPosition) {
    Dialog& panel = open("Map.LegionTroopsPanel", {{"city", 3}});
    // The height is measured before the switch and compared exactly, so even a small jump of the
    // tabs is noticed.
    const float place = panel.need("tab2").worldBox().y;
    tap(panel, "tab2");
    wait(1);
    EXPECT_TRUE(isShown(panel, "guard"));
    EXPECT_EQ(panel.need("tab2").worldBox().y, place);
}

TEST_F(WarTroopsTest, TrainingOfGarrisonIsCancelledWhenPriceHasRisen) {
    const auto setUnits = [this](const std::string& units) {
        push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 7 level: 1 " + units + " }");
    };
    const std::string unit = "cf_list { config_id: 10111 quality: 1 } ";
    // Plenty of diamonds, so that a refused training can have no other cause than the changed
    // price.
    GamePlayer::instance().setDiamond(90'000);
    setUnits(unit);
    Dialog& panel = open("Map.LegionTroopsPanel", {{"city", 3}});
    tap(panel, "tab2");
    // The first round adds a second unit while the question is open, which raises the price for
    // the whole garrison. The second round starts with both units and changes nothing, so the
    // request goes out. The note names the price for a single unit and is the same in both rounds.
    for (const bool hasRisen : {true, false}) {
        tap(panel, "guard.train");
        Dialog* question = scene().getDialog("CostConfirmPanel");
        ASSERT_NE(question, nullptr);
        EXPECT_EQ(textOf(*question, "prices.note"), "单支训练每级只需150元宝");
        // The question still holds the price for one unit. Pressing ok must compare it with the
        // current price and refuse instead of silently charging more.
        if (hasRisen) setUnits(unit + unit);
        tap(*question, "ok");
        if (hasRisen) {
            EXPECT_NOTHING_SENT();
            EXPECT_EQ(tips().back(), "价格已经变动");
        } else {
            EXPECT_SENT("msgc13015", "city_id: 3");
        }
        // The answered question has to vanish first, or getDialog could find it again in the next
        // round.
        wait(1);
    }
}

// Another member of the legion has paid for the unit, so the waiting time for the next one has begun.
TEST_F(WarTroopsTest, NextGarrisonUnitIsNotHiredWhenPriceHasRisen) {
    const auto setWait = [this](int seconds) {
        push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 7 level: 1 cf_next_time: " +
                             std::to_string(now() + seconds) + " }");
    };
    GamePlayer::instance().setDiamond(90'000);
    setWait(70);
    Dialog& panel = open("Map.LegionTroopsPanel", {{"city", 3}});
    tap(panel, "tab2");
    tap(panel, "guard.cooling.clear");
    // The price follows the remaining wait. About 69 seconds are left after opening the panel, and
    // 14 fits one diamond for each 5 seconds, rounded up. The next test gets 20 for about 99
    // seconds in the same way.
    EXPECT_EQ(textOf(needDialog<CostConfirmPanel>(), "prices.price.cost"), "14");
    // The wait grows from about 70 to 180 seconds after the player has seen the price of 14.
    // Accepting that question must not pay for the longer wait.
    setWait(180);
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(tips(), std::vector<std::string>{"价格已经变动"});
}

TEST_F(WarTroopsTest, SingleGarrisonUnitIsTrainedOrHired) {
    GamePlayer::instance().setDiamond(90'000);
    Dialog& panel = open("Map.LegionTroopsPanel", {{"city", 3}});
    push<msg::msgs13002>(
        "city_list { city_id: 3 build_type: 2 group_id: 7 level: 1 cf_list { config_id: 10111 quality: 1 } "
        "cf_list { config_id: 10111 quality: 2 } cf_next_time: " +
        std::to_string(now() + 100) + " }");
    tap(panel, "tab2");
    // List nodes count from 0 and positions on the server from 1, so scrollNode1 is the unit at
    // pos 2.
    tap(panel, "guard.units.scrollNode1.raise");
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc13013", "city_id: 3 pos: 2");
    reply<msg::msgs13013>("city_id: 3 pos: 2");
    wait(1);
    tap(panel, "guard.cooling.clear");
    EXPECT_EQ(textOf(needDialog<CostConfirmPanel>(), "prices.price.cost"), "20");
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc13014", "city_id: 3");
}

TEST_F(WarTroopsTest, MarchListShowsSoldiersAndSpeedsUpMarch) {
    GamePlayer::instance().setDiamond(1000);
    const auto march = [this](int times) {
        push<msg::msgs13010>("update_march_list { id: 5 troop_id: 31 from_city: 3 to_city: 6 res_type: 1 endtime: " +
                             std::to_string(now() + 60) + " addspeedtime: " + std::to_string(times) + " }");
    };
    push<msg::msgs13001>(troop(3, 400));
    Dialog& list = open("Map.LegionMarchListPanel", {});
    // A troop in the marching state isn't enough for a row. The list is built from the marches,
    // and none has been sent yet.
    EXPECT_TRUE(isShown(list, "empty"));
    march(2);
    EXPECT_FALSE(isShown(list, "empty"));
    // One frame is enough to fill the new row. A longer wait would take a second off the expected
    // 00:01:00.
    frame();
    const std::string row = "list.updateItem1.";
    EXPECT_EQ(textOf(list, row + "hero1") + textOf(list, row + "amount1"), "关羽400");
    EXPECT_EQ(textOf(list, row + "time"), "00:01:00");
    tap(list, row + "speedup");
    EXPECT_EQ(textOf(needDialog<CostConfirmPanel>(), "prices.price.cost"), "20");
    tap(needDialog<CostConfirmPanel>(), "ok");
    EXPECT_SENT("msgc13016", "march_id: 5");
    reply<msg::msgs13016>("march_id: 5");
    march(3);
    // All three permitted accelerations are used up, so the button shows 0 of 3 and a tap must not
    // even open the question.
    EXPECT_EQ(list.need<Button>(row + "speedup").getString(), "加速(0/3)");
    wait(1);
    tap(list, row + "speedup");
    EXPECT_EQ(scene().getDialog<CostConfirmPanel>(), nullptr);
}

// Speeding up costs diamonds, and the question doesn't name the march.
TEST_F(WarTroopsTest, MarchUnderMouseKeepsItsPlaceWhenAnotherArrives) {
    GamePlayer::instance().setDiamond(1000);
    // Three marches are needed: when march 5 arrives, 7 would move up into the second row, where
    // march 6 had been.
    for (const char* id : {"5", "6", "7"}) {
        push<msg::msgs13010>("update_march_list { id: " + std::string(id) + " troop_id: 31 from_city: 3 to_city: 6 " +
                             "res_type: 1 endtime: " + std::to_string(now() + 60) + " }");
    }
    push<msg::msgs13001>(troop(3, 400));
    Dialog& list = open("Map.LegionMarchListPanel", {});
    wait(1);
    aimAt(list, "list.updateItem2.speedup");
    // The position is stored before the list changes. The later tap goes to this point on the
    // screen and not to a widget's name, because after the change the name could belong to another
    // row.
    const Vec place = list.need("list.updateItem2.speedup").worldBox().getCenterXY();
    push<msg::msgs13010>("arrive_march_list: 5");
    tapAt(place);
    tap(needDialog<CostConfirmPanel>(), "ok");
    // The row under the mouse must still be march 6. Had the rows closed up, the player would have
    // paid for march 7.
    EXPECT_SENT("msgc13016", "march_id: 6");
}

TEST_F(WarTroopsTest, SiegeDialogCountsOnlyTroopsWithSoldiers) {
    Dialog& siege = open("Map.LegionBattleLogPanel", {{"city", 3}});
    EXPECT_SENT("msgc13022", "city_id: 3");
    // Builds a troop with two cards. The second has no soldiers left but still counts towards the
    // maximum, so the bar reads hp out of 900 + 100 = 1000.
    const auto side = [](const char* list, int state, int hp) {
        return std::string(list) +
               " { role_info { name: 'a' } group_name: 'b' troop { state: " + std::to_string(state) +
               " card_list { hp: " + std::to_string(hp) + " max_hp: 900 } card_list { hp: 0 max_hp: 100 } } } ";
    };
    reply<msg::msgs13022>("city_id: 3 " + side("attack_troop_list", 4, 0) + side("attack_troop_list", 4, 300) +
                          side("guard_troop_list", 2, 900));
    wait(0.5f);
    // There are two attacking troops, but the one with 0 soldiers isn't counted, so one stands
    // against one.
    EXPECT_EQ(textOf(siege, "counter.attacking") + ":" + textOf(siege, "counter.defending"), "1:1");
    // Both attackers have state 4. The number of soldiers decides between fallen and fighting, not
    // the state.
    EXPECT_EQ(textOf(siege, "attackers.updateItem1.fighting"), "已阵亡");
    EXPECT_EQ(textOf(siege, "attackers.updateItem2.fighting"), "交战中");
    EXPECT_EQ(textOf(siege, "attackers.updateItem2.hp"), "300/1000");
    EXPECT_TRUE(isShown(siege, "guards.updateItem1.defending"));
    EXPECT_FALSE(isShown(siege, "guards.updateItem1.fighting"));
}

TEST_F(WarTroopsTest, OreLoadIsLimitedByStoreAndHeroes) {
    // An idle troop without soldiers can be loaded in city 2, although its record names city 3.
    push<msg::msgs13001>(troop(1, 0));
    silver(100000);
    // The smaller limit wins: a store of 20 gives 20, and a store of 5000 gives what six heroes
    // can carry, 6 * 6 = 36. The type of the list comes from the first pair, which is why the
    // second can do without it.
    for (const auto& [ore, loaded] : {std::pair{20, "20"}, {5000, "36"}}) {  // each hero with 1,000 soldiers carries 6
        push<msg::msgs13002>(
            "city_list { city_id: 2 build_type: 8 group_id: 7 level: 1 ore_num: " + std::to_string(ore) + " }");
        tap(open("Map.LegionTroopsPanel", {{"city", 2}}), "troops.list.scrollNode0.refill");
        wait(1);
        Dialog& load = needDialog("LegionTroopsAddMinePanel");
        tap(load, "fill");
        // The price equals the amount loaded, so one string is expected twice. As `loaded` is a
        // character pointer, the space has to be a std::string for the addition to compile.
        EXPECT_EQ(textOf(load, "total") + " " + textOf(load, "price"), loaded + std::string(" ") + loaded);
        load.close();
        wait(1);
    }
}

TEST_F(WarTroopsTest, ChosenBuildingIsBuiltIfOreSuffices) {
    push<msg::msgs12109>("group_id: 7");
    // Title 1 is the post in the legion that the player holds while building.
    reply<msg::msgs12102>("group_info { group_id: 7 member_list { id: 100 title: 1 } }");
    push<msg::msgs13002>("city_list { city_id: 2 build_type: 0 group_id: 7 level: 1 }");
    Dialog& panel = open("Map.LegionCityRemakePanel", {{"city", 2}});
    // The number in the button's name isn't the building type: type4 selects the tower that is
    // sent as build_type 5.
    tap(panel, "type4");
    EXPECT_EQ(textOf(panel, "name"), "弩塔1级");
    tap(panel, "build");
    EXPECT_EQ(tips().back(), "矿产不足");
    push<msg::msgs13031>("res_type: 3 res_value: 1000000");
    // The request expected below must be the first in the queue, so anything sent earlier is
    // removed.
    clearSent();
    tap(panel, "build");
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc13017", "city_id: 2 build_type: 5");
}

TEST_F(WarTroopsTest, LateTapOnCancelDoesNotDismissFormation) {
    // While the troop is being refilled, the left button cancels the refill.
    push<msg::msgs13001>(troop(7, 400, "endtime: " + std::to_string(now() + 90)));
    Dialog& refill = open("Map.LegionTroopsAddHpPanel", {{"city", 3}, {"biandui", 1}});
    // The refill ends just before the tap. The same button now dismisses the formation, so a tap
    // that comes too soon after the change is ignored. After 1.5 seconds it counts as intended.
    push<msg::msgs13001>(troop(2, 1000));
    tap(refill, "left");
    EXPECT_NOTHING_SENT();
    wait(1.5f);
    tap(refill, "left");
    EXPECT_SENT("msgc13012", "index: 1");
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 8 level: 1 }");
    wait(1);
    EXPECT_EQ(scene().getDialog("LegionTroopsAddHpPanel"), nullptr);  // the city is lost
}

TEST_F(WarTroopsTest, MarchIsRefusedWithoutFood) {
    push<msg::msgs13001>(troop(2, 100));
    const nlohmann::json order{
        {"biandui", 1}, {"fromCity", 3}, {"toCity", 1}, {"resList", {100, 100, 100, 100, 100, 100}}};
    Dialog& send = open("Map.LegionEmbattlePanel", order);
    // Six heroes with 100 soldiers each make 600.
    EXPECT_EQ(textOf(send, "bg3.totalhp"), "600");
    push<msg::msgs13031>("res_type: 1 res_value: 10");
    tap(send, "Battlebutton");
    EXPECT_EQ(tips().back(), "粮草不足");
    push<msg::msgs13031>("res_type: 1 res_value: 10000000");
    tap(send, "Battlebutton");
    // The request holds more than the two cities, so just this part of the text is compared.
    EXPECT_NE(nextSent().find("from_city: 3 to_city: 1"), std::string::npos);
    // The dialog waits for the server to accept the march and closes after that.
    reply<msg::msgs13009>("march_id: 5");
    wait(1);
    EXPECT_EQ(scene().getDialog("LegionEmbattlePanel"), nullptr);
}

TEST_F(WarTroopsTest, HelperDialogOffersOnlyIdleFormations) {
    push<msg::msgs13001>(troop(1, 0));
    Dialog& works = open("Map.LegionCityConstructePanel", {{"city", 3}});
    EXPECT_TRUE(isShown(works, "upgrade"));
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 7 level: 1 tech_state: 2 jianshedu: 240 }");
    EXPECT_FALSE(isShown(works, "upgrade"));
    // With work in progress, the upgrade button gives way to the points collected so far, 240 of
    // the 2400 needed.
    EXPECT_EQ(textOf(works, "building.points"), "240/2400");
    tap(works, "building.slot2");
    Dialog* helpers = scene().getDialog("LegionTechSelectJSDPanel");
    ASSERT_NE(helpers, nullptr);
    // Nothing has been chosen yet, so the tap brings a tip instead of a request.
    tap(*helpers, "free");
    EXPECT_EQ(tips().back(), "请选择加速的编队");
    tap(*helpers, "option3");
    push<msg::msgs13001>(troop(2, 0));  // the formation is busy now
    // A formation that stops being idle can't help, so its tick must vanish while the dialog is
    // open.
    EXPECT_FALSE(isShown(*helpers, "list.scrollNode0.tick"));
    wait(1);
    EXPECT_EQ(textOf(*helpers, "how"), "只有空闲部队可以协助，驻防部队须先解散兵力");
    // The hero drops from level 10 to level 1 and is then alone in the formation. That leaves the
    // formation idle but below the required strength of 1000, so the hint must change from one
    // reason to the other.
    push<msg::msgs10400>("hero_list { id: " + uid(10152) + " type_id: 10152 level: 1 }");
    push<msg::msgs13001>("update_troop_list { id: 31 role_id: 100 city_id: 3 type: 1 state: 1 card_list { id: " +
                         uid(10152) + " card_type: 10152 pos: 1 max_hp: 900 } }");
    wait(1);
    EXPECT_EQ(textOf(*helpers, "how"), "编队战力达到1000才能协助");
}

TEST_F(WarTroopsTest, CityDialogShowsNextLevelAfterConversion) {
    Dialog& works = open("Map.LegionCityConstructePanel", {{"city", 3}});
    for (const auto& row : works.need("attrs").getChildren())
        EXPECT_NE(textOf(*row, "before"), textOf(*row, "after")) << "the next level must have other values";
    // The label's position at level 1 is the reference for the two changes below.
    const float place = works.need("now").getPosition().x;
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 7 level: 9 }");
    EXPECT_NE(works.need("now").getPosition().x, place);
    push<msg::msgs13002>("city_list { city_id: 3 build_type: 3 group_id: 7 level: 1 }");
    // At level 9 the label had moved. The converted city starts again at level 1, so the layout
    // must return to its first form and not keep the one for level 9.
    EXPECT_EQ(works.need("now").getPosition().x, place);
}

TEST_F(WarTroopsTest, CityUpgradeAsksForOre) {
    const auto setLevel = [this](int level) {
        push<msg::msgs13002>("city_list { city_id: 3 build_type: 2 group_id: 7 level: " + std::to_string(level) + " }");
    };
    push<msg::msgs12109>("group_id: 7");
    reply<msg::msgs12102>("group_info { group_id: 7 member_list { id: 100 title: 1 } }");
    push<msg::msgs13031>("res_type: 3 res_value: 10000");  // enough for the upgrade
    Dialog& works = open("Map.LegionCityConstructePanel", {{"city", 3}});
    for (const bool hasRisen : {true, false}) {
        // Puts the city back to level 1, because the first round leaves it at level 2 and both
        // rounds must ask for the same upgrade.
        setLevel(1);
        tap(works, "upgrade.up");
        auto* question = scene().getDialog<CostConfirmPanel>();
        ASSERT_NE(question, nullptr);
        EXPECT_EQ(question->need<Label>("prices.price.cost").getStyle().color, "A2");
        // Removes whatever opening the question may have sent, so the checks below see the effect
        // of ok alone.
        clearSent();
        if (hasRisen) setLevel(2);  // the next upgrade costs more
        tap(*question, "ok");
        if (hasRisen) {
            EXPECT_NOTHING_SENT();
            EXPECT_EQ(tips().back(), "价格已经变动");
        } else {
            EXPECT_SENT("msgc13020", "city_id: 3 tech_type: 0 state: 1");
        }
        wait(1);
    }
}

TEST_F(WarTroopsTest, TapOnUnavailableStrategyShowsReason) {
    Dialog& plans = open("Map.JunCeUsePanel", {{"city", 6}});
    tap(plans, "list.updateItem1");
    // The wording of the reason is left open. What matters is that exactly one tip appears and no
    // request is sent.
    EXPECT_EQ(tips().size(), 1u);
    EXPECT_NOTHING_SENT();
}

TEST_F(WarTroopsTest, UnavailableStrategiesAreCrossedOut) {
    Dialog& plans = open("Map.JunCeUsePanel", {{"city", 3}});
    // Both paths end with a dot so that a child's name can follow. refusalOf cuts it off again to
    // tap the item itself.
    const std::string toWar = "list.updateItem6.", cheer = "list.updateItem10.";  // 全军出击, 一鼓作气
    const auto refusalOf = [&](const std::string& plan) {
        wait(3);  // until the last tip has disappeared
        EXPECT_TRUE(isShown(plans, plan + "cross"));
        tap(plans, plan.substr(0, plan.size() - 1));
        EXPECT_EQ(scene().getDialog("ConfirmPanel"), nullptr);
        // Returns an empty string when no tip has appeared, so the comparison fails with a
        // readable message instead of reading from an empty list.
        return tips().empty() ? "" : tips().back();
    };
    EXPECT_FALSE(isShown(plans, toWar + "cross"));
    // The entry runs for another 60 seconds on city 1, while the dialog is open for city 3.
    push<msg::msgs13027>("update_entry_list { id: 1 type: 3008 city_id: 1 group_id: 7 hold_endtime: " +
                         std::to_string(now() + 60) + " }");
    EXPECT_EQ(refusalOf(toWar), "该计策仍在生效") << "used on another city, but it affects the whole legion";

    push<msg::msgs13032>("junce { type: 3012 count: 5 }");
    EXPECT_EQ(refusalOf(cheer), "您的编队没有厌战");
    // The two debuff lists belong together by position: hero type 10001 has a count of 2. With a
    // weary hero in the formation, the strategy has a purpose and its cross disappears.
    push<msg::msgs13023>(
        "geren { group_id: 7 max_count: 3 biandui_list { troop_id: 31 pos: 1 } "
        "debuff_card_type_list: 10001 debuff_count_list: 2 junce_list { type: 3012 count: 5 } }");
    wait(1);
    EXPECT_FALSE(isShown(plans, cheer + "cross"));
    // The strategy costs 400 bags. Exactly 400 is still enough, and 399 is the first value that is
    // refused.
    push<msg::msgs13067>("trick_value: 400");
    wait(1);
    EXPECT_FALSE(isShown(plans, cheer + "cross"));
    push<msg::msgs13067>("trick_value: 399");
    EXPECT_EQ(refusalOf(cheer), "锦囊不足");
    // The stock is still at 399, yet the expected reason is that no hero is weary. This reason
    // therefore comes before the lack of bags.
    push<msg::msgs13023>("geren { group_id: 7 max_count: 3 junce_list { type: 3012 count: 5 } }");
    wait(1);
    EXPECT_EQ(refusalOf(cheer), "您的编队没有厌战") << "the heroes have recovered";
    wait(3);
    // Now several reasons apply at once: no uses left, a pause of 60 seconds, no weary hero and
    // too few bags. The used-up limit must be the one shown.
    push<msg::msgs13032>("junce { type: 3012 count: 0 cd_endtime: " + std::to_string(now() + 60) + " }");
    tap(plans, "list.updateItem10");
    EXPECT_EQ(tips(), std::vector<std::string>{"军策使用次数达到上限"}) << "ending the pause would bring nothing";
    EXPECT_NOTHING_SENT();
}

TEST_F(WarTroopsTest, StrategyIsUsedOnChosenCityAfterConfirmation) {
    Dialog& plans = open("Map.JunCeUsePanel", {{"city", 3}});
    const char* kToWar = "list.updateItem6";  // 全军出击
    tap(plans, kToWar);
    EXPECT_NOTHING_SENT();
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_SENT("msgc13028", "city_id: 3 type: 3008");
    reply<msg::msgs13028>("city_id: 3 type: 3008");
    wait(1);
    tap(plans, kToWar);
    // The bags run short while the question is open. The stock has to be compared again on ok,
    // since it was sufficient when the question appeared.
    push<msg::msgs13067>("trick_value: 199");  // another member has used the bags
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_EQ(tips(), std::vector<std::string>{"锦囊不足"});
    EXPECT_NOTHING_SENT();
}

// As a 32-bit number, this position would be the first formation.
TEST_F(WarTroopsTest, FormationWithInvalidPositionIsIgnored) {
    // The position is 2^32 + 1, and its lower 32 bits are 1. Both messages that can bring
    // formations are tried, because each could overwrite the first one with the name 'x'.
    push<msg::msgs13023>("geren { group_id: 7 max_count: 3 biandui_list { name: 'x' pos: 4294967297 } }");
    reply<msg::msgs13004>("biandui_info { name: 'x' pos: 4294967297 }");
    EXPECT_EQ(legionWar().getBianDui(1)->getName(), "先锋");
}
