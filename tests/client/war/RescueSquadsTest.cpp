/*
 * Each test enters the rescue war's map and then plays the server: it pushes or answers messages
 * in text form and reads the labels, buttons and requests that follow. Formations are driven by
 * pushes for one and the same troop, id 31, so a later push changes what an earlier one has set
 * up. Panels are opened on top of the map, and several tests keep both open to see that they
 * follow the same data.
 */
#include "Elements/Marks.h"
#include "RescueWar/RescuBianDui.h"
#include "RescueWar/RescueBoxManager.h"
#include "platform/Widgets.h"
#include "proto/RescueMap.pb.h"
#include "support/RescueTest.h"

// The player's formations in the rescue war, the rewards for killed soldiers, the ranking and the countdown.

namespace {

class RescueSquadsTest : public RescueTest {
protected:
    void clearSent() { link().sent.clear(); }
    // The fields of a push that changes the player's formation.
    static std::string troop(const std::string& state, int hp = 300) {
        // The state is inserted as further fields of the troop, so a caller can append city_id or
        // endtime to it, as in "state: 7 city_id: 1 endtime: ...".
        return "update_troop_list { id: 31 role_id: 100 type: 1 " + state +
               " card_list { id: 7001 card_type: 10001 pos: 1 hp: " + std::to_string(hp) + " max_hp: 900 } }";
    }
    // The second that passes here lets the panel and its lists settle, so callers can read and tap
    // at once.
    Dialog& open(const char* panel, const nlohmann::json& argument) {
        Dialog& dialog = *scene().openDialog(panel, argument);
        wait(1);
        return dialog;
    }
};

}  // namespace

TEST_F(RescueSquadsTest, FormationListShowsStateAndRemainingTime) {
    const Node& strip = enter().need("sceneUI.biandui.RescuBianDuiNode");
    const std::string state = "place1.RescuBianDuiView.content.state", time = "place1.RescuBianDuiView.content.time";
    EXPECT_EQ(textOf(strip, "Text_25"), "1/3");
    const std::string home = war().getCityName(1);
    // The end times are absolute and are computed when the table below is built. The loop over it
    // contains no wait(), so the second case still has its full 60 seconds and shows 00:01:00.
    const auto at = [](int64_t seconds) { return std::to_string(now() + seconds); };
    const struct {
        std::string troop, state, time;
    } cases[] = {
        {"state: 2 city_id: 1", "<New5>" + home + "防守中", ""},
        {"state: 7 city_id: 1 endtime: " + at(60), "<New9>复活中", "00:01:00"},
        {"state: 1 city_id: 1", "<New9>空闲中", ""},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.troop);
        push<msg::msgs14001>(troop(c.troop));
        EXPECT_EQ(textOf(strip, state), c.state);
        // An empty time in the table means that the label must be hidden, not that it shows an
        // empty text.
        EXPECT_EQ(isShown(strip, time), !c.time.empty());
        if (!c.time.empty()) EXPECT_EQ(textOf(strip, time), c.time);
    }
    // The server sends the troop first, and then its march.
    push<msg::msgs14001>(troop("state: 3"));
    push<msg::msgs14010>("update_march_list { id: 70 troop_id: 31 from_city: 1 to_city: 7 starttime: " + at(0) +
                         " endtime: " + at(90) + " }");
    EXPECT_EQ(textOf(strip, state), "<New5>行军中");
    EXPECT_EQ(textOf(strip, time), "00:01:30");
    wait(2);
    // Comparing strings is enough here because the format has a fixed width: 00:01:28 sorts before
    // 00:01:30.
    EXPECT_LT(textOf(strip, time), "00:01:30");
}

TEST_F(RescueSquadsTest, FormationPlacesAreUnlockedByServer) {
    // Only two places are allowed before the map opens, so the third one starts locked in the
    // strip and in the editor.
    push<msg::msgs14023>("geren { group_id: 7 max_count: 2 }");
    const Node& strip = enter().need("sceneUI.biandui.RescuBianDuiNode");
    EXPECT_TRUE(isShown(strip, "place3.lock"));
    Dialog& editor = open("RescueEmperor.RescuBianDuiEditPanel", {{"pos", 2}});
    EXPECT_FALSE(isShown(editor, "rename"));
    EXPECT_TRUE(isShown(editor, "tab3.lock"));
    // A tap on a locked tab must leave the second formation selected, hence the unchanged name
    // below.
    tap(editor, "tab3");
    EXPECT_EQ(textOf(editor, "name"), "第二队列");
    // Strip and editor are both open already, so they have to unlock the third place without being
    // built again.
    push<msg::msgs14023>("geren { group_id: 7 max_count: 3 }");
    EXPECT_FALSE(isShown(strip, "place3.lock"));
    tap(editor, "tab3");
    EXPECT_EQ(textOf(editor, "name"), "第三队列");
}

TEST_F(RescueSquadsTest, IdleFormationIsStationedAndMarches) {
    RescueEmperorScene& map = enter();
    Dialog& troops = open("RescueEmperor.RescuTroopsPanel", {{"city", 1}});
    const std::string row = "list.updateItem1.";
    EXPECT_FALSE(isShown(troops, row + "garrison"));
    // A troop that is being revived, here with 0 hp, can't be stationed; its row shows the
    // remaining time instead.
    push<msg::msgs14001>(troop("state: 7 city_id: 1 endtime: " + std::to_string(now() + 60), 0));
    EXPECT_FALSE(isShown(troops, row + "garrison"));
    EXPECT_TRUE(isShown(troops, row + "time"));
    // State 1 without a city is the idle troop, the one case here in which the button appears.
    push<msg::msgs14001>(troop("state: 1", 900));
    tap(troops, row + "garrison");
    EXPECT_SENT("msgc14005", "index: 1 city_id: 1");
    reply<msg::msgs14005>("index: 1 city_id: 1");  // the reply arrives before the push with the troop
    push<msg::msgs14001>(troop("state: 2 city_id: 1", 900));
    EXPECT_FALSE(isShown(troops, row + "garrison"));
    tap(troops, row + "march");
    wait(1);
    EXPECT_EQ(map.getShowMode(), ShowMode::kSelect);
    Dialog& line = open("RescueEmperor.RescuEmbattlePanel",
                        {{"biandui", 1}, {"fromCity", 1}, {"toCity", 7}, {"resList", {900, 0, 0, 0, 0, 0}}});
    EXPECT_EQ(textOf(line, "bg3.totalhp"), "900");
    EXPECT_EQ(textOf(line, "march.time"), "00:01:40");
    EXPECT_FALSE(isShown(line, "bg3.cost"));
    tap(line, "Battlebutton");
    // The first nine characters are just the name of the request, so its fields are left open.
    EXPECT_EQ(nextSent().substr(0, 9), "msgc14009");
    // The reply alone has to close the panel and end the selection of a target, as no push with a
    // march follows.
    reply<msg::msgs14009>("march_id: 5");
    wait(1);
    EXPECT_EQ(scene().getDialog("RescuEmbattlePanel"), nullptr);
    EXPECT_NE(map.getShowMode(), ShowMode::kSelect);
}

TEST_F(RescueSquadsTest, StationButtonIsHiddenOutsideMainCity) {
    enter();
    push<msg::msgs14001>(troop("state: 1"));
    Dialog& troops = open("RescueEmperor.RescuTroopsPanel", {{"city", 2}});
    EXPECT_TRUE(isShown(troops, "list.updateItem1.name"));
    EXPECT_FALSE(isShown(troops, "list.updateItem1.garrison"));
    // The city of the open panel now belongs to legion 8, which must close the panel without a
    // tap.
    push<msg::msgs14002>("city_list { city_id: 2 group_id: 8 }");
    wait(1);
    EXPECT_EQ(scene().getDialog("RescuTroopsPanel"), nullptr);
}

// ---------------------------------------------------------------- kills, ranking and countdown

TEST_F(RescueSquadsTest, KillsUnlockBoxesOfMapLevel) {
    const Node& map = enter();
    auto& boxes = RescueBoxManager::instance();
    EXPECT_EQ(textOf(map, "sceneUI.kills.count"), "0/5千");
    push<msg::msgs14029>("kill_force: 15000");
    // 15000 kills are 1.5万, and the goal moves on to the next box that isn't reached yet, at
    // 20000.
    EXPECT_EQ(textOf(map, "sceneUI.kills.count"), "1.5万/2万");
    tap(scene(), "sceneUI.kills");
    wait(1);
    Dialog& panel = needDialog("RescuRewardPanel");
    // Opening the panel may have sent requests of its own. Without them the next check sees only
    // the one for the box.
    clearSent();
    tap(panel, "scrollView.scrollNode0.button");
    EXPECT_SENT("msgc14027", "box_id: 101");
    // A refused request must not mark box 101 as taken, so a reward is still waiting.
    reply<msg::msgs14027>("err_code: 14027");
    EXPECT_TRUE(boxes.getIsCanReward());
    // Box 102 is confirmed twice. The repetition must not count as a third box, or isAllTaken()
    // could become true too early.
    for (const int id : {101, 102, 102}) reply<msg::msgs14027>("box_id: " + std::to_string(id));
    EXPECT_FALSE(boxes.getIsCanReward());
    EXPECT_FALSE(boxes.isAllTaken());
    for (const int id : {103, 104, 105, 106}) reply<msg::msgs14027>("box_id: " + std::to_string(id));
    EXPECT_TRUE(boxes.isAllTaken());  // boxes of other map levels don't count
}

TEST_F(RescueSquadsTest, RankingShowsPlayersOwnRank) {
    const Node& map = enter();
    // The list arrives unsorted, with 5 points before 90000. The rows are ordered by value, so the
    // player's second entry becomes place 1.
    push<msg::msgs14028>(R"(rank_info { type: 4 list { roleid: 200 value: 5 role_name: "孙权" }
                            list { roleid: 100 value: 90000 role_name: "刘备" } })");
    const std::string mine = "sceneUI.rank.mine.RescueRankRow.";
    EXPECT_EQ(textOf(map, "sceneUI.rank.list.updateItem1.name"), "刘备");
    EXPECT_EQ(textOf(map, mine + "place"), "1");
    EXPECT_EQ(textOf(map, mine + "value"), "9万");
    // No ranking has been sent for this tab, so the rows of the first one must not remain and the
    // player counts as not ranked.
    tap(scene(), "sceneUI.rank.tep3");
    EXPECT_FALSE(isShown(map, "sceneUI.rank.list.updateItem1"));
    EXPECT_TRUE(isShown(map, mine + "notRanked"));
}

TEST_F(RescueSquadsTest, CountdownAppearsOnlyShortlyBeforeFight) {
    const Node& map = enter();
    EXPECT_FALSE(isShown(map, "sceneUI.smallmap.timetips"));  // the war is over
    // The scene stays open during both calls of load(), so the tip has to follow the new start of
    // the war: 60 seconds before it reads 01:00, two hours before it is hidden.
    load({}, 60);
    EXPECT_EQ(textOf(map, "sceneUI.smallmap.timetips.time"), "布阵 01:00");
    load({}, 7200);  // long before the war
    EXPECT_FALSE(isShown(map, "sceneUI.smallmap.timetips"));
}
