/*
 * Plays missions through the server's requests, and checks the mission tables against the rules
 * and against each other. In the tests with a player, command() sets up a state such as a level or
 * a finished mission, ask() sends a request and returns the answer as text, pass() moves the time
 * on in seconds, and gains() tells which items changed. A mission is first counted, then claimed
 * with msgc11902, and for some types the claim adds points that open boxes. The tests of tables
 * need no player, but one of them reads the source code of the server to find out what is counted.
 */
#include <fmt/format.h>

#include <filesystem>
#include <fstream>
#include <regex>
#include <sstream>

#include "ServerTest.h"
#include "Tables.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "legion/Legions.h"
#include "proto/Achievement.pb.h"
#include "proto/Activity1.pb.h"
#include "proto/Challenge.pb.h"
#include "proto/Copy.pb.h"
#include "proto/Group.pb.h"
#include "proto/Hero.pb.h"
#include "proto/Match.pb.h"
#include "shared/activities/AchieveTables.h"
#include "shared/activities/OpenTaskConfig.h"
#include "shared/campaigns/StageTables.h"
#include "shared/legion/RatingTables.h"
#include "shared/territory/TerrTables.h"
#include "support/OwnFiles.h"

TEST_F(ServerTest, WonStageCountsForMissionThatPaysOnce) {
    // State 2 is a mission that isn't done yet, and state 1 is one whose reward is waiting, as the
    // refused and the accepted claim below show.
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 1"), "type: 1 id: 102 num: 0 state: 2"));
    EXPECT_EQ(ask<msg::msgc11902>("type: 1 id: 102"), "err_code: 尚未达到领取条件");
    ask<msg::msgc10701>("copy_id: 1");
    const auto pushed = std::ranges::find(received(), "msgs11901");
    // The position of this message is used as an index below, and the end of the list would point
    // behind the last text.
    ASSERT_NE(pushed, received().end());
    // The names in received() and the texts in player.texts have the same order. If the push is
    // the third message, its text is texts[2].
    EXPECT_TRUE(has(player.texts[static_cast<size_t>(pushed - received().begin())], "type: 1 id: 102 num: 1 state: 1"));
    EXPECT_EQ(ask<msg::msgc11902>("type: 1 id: 102"), "type: 1 id: 102");
    EXPECT_EQ(gains(), "金币 +10000, 君主经验 +30");
    // A reward that was already taken gives the same error as a mission that isn't done.
    EXPECT_TRUE(has(ask<msg::msgc11902>("type: 1 id: 102"), "err_code: 尚未达到领取条件"));
}

TEST_F(ServerTest, ClaimedChapterOpensNextOne) {
    EXPECT_TRUE(has(ask<msg::msgc11902>("type: 1 id: 201"), "err_code: 尚未达到领取条件"));
    // The chapter itself is mission 1 and must come last, because its progress is the number of
    // its claimed steps. The four claims before it finish it, so it needs no command.
    for (const char* id : {"101", "102", "103", "104", "1"}) {
        EXPECT_FALSE(has(ask<msg::msgc11900>("type: 1"), " id: 201 ")) << id;
        if (std::string(id) != "1") command(std::string("finish 1 ") + id);
        EXPECT_FALSE(has(ask<msg::msgc11902>(std::string("type: 1 id: ") + id), "err_code")) << id;
    }
    // The claim of the chapter must make the server send the whole list, since the next chapter
    // adds new missions to it.
    EXPECT_EQ(received().back(), "msgs11900");
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 1"), " id: 201 "));
}

TEST_F(ServerTest, MissionPointsOpenBoxes) {
    EXPECT_TRUE(has(ask<msg::msgc11908>("box_id: 1"), "err_code: 尚未达到领取条件"));
    int merit = 0;
    // Each of the five missions brings 20 points, so the sum goes 20, 40, 60, 80, 100. The box
    // that was refused at 0 points opens at 100.
    for (int id = 11001; id <= 11005; ++id) {
        command("finish 7 " + std::to_string(id));
        merit += 20;
        EXPECT_TRUE(has(ask<msg::msgc11902>("type: 7 id: " + std::to_string(id)), "gongxun: " + std::to_string(merit)));
    }
    EXPECT_EQ(ask<msg::msgc11908>("box_id: 1"), "box_id: 1");
    EXPECT_EQ(gains(), "金币 +50000, 君主经验 +20, 战功 +5000, 升星石 +50, 犒军酒 +5");
    EXPECT_TRUE(has(ask<msg::msgc11908>("box_id: 1"), "err_code: 尚未达到领取条件"));
    const std::string merits = ask<msg::msgc11900>("type: 7");
    EXPECT_TRUE(has(merits, "reward_box_id: 1 "));
    // Opening a box doesn't spend points: all 100 are still there.
    EXPECT_TRUE(has(merits, " gongxun: 100 }"));
    command("level 40");  // opens all missions for vitality
    // Vitality is counted for the day and for the week.
    for (int id = 1; id <= 10; ++id) {
        command("finish 5 " + std::to_string(id));
        ask<msg::msgc11902>("type: 5 id: " + std::to_string(id));
    }
    // Type 1 is the box for the points of the day, and type 2 is the one for the points of the
    // week.
    EXPECT_EQ(ask<msg::msgc11906>("box_id: 2 type: 1"), "box_id: 2 type: 1");
    EXPECT_EQ(gains(), "将魂 +100, 兵法书 +30, 万能碎片 +2, 技能书匣·初 +1");
    EXPECT_EQ(ask<msg::msgc11906>("box_id: 1 type: 2"), "box_id: 1 type: 2");
    EXPECT_EQ(gains(), "金币 +50000, 元宝 +100, 兵法书 +20, 刷新令 +2");
    pass(86400);
    // Box 1 of the day was not opened above, so this refusal can't come from an earlier claim. The
    // new day has cleared the points.
    EXPECT_TRUE(has(ask<msg::msgc11906>("box_id: 1 type: 1"), "err_code: 尚未达到领取条件"));
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 5"), "state: 2"));
}

TEST_F(ServerTest, PrestigeOpensBoxes) {
    constexpr const char* kRefused = "err_code: 尚未达到领取条件";
    for (int id = 10110; id <= 10114; ++id) {  // each brings ten points
        // The box is tried before each mission, at 0, 10, 20, 30 and 40 points. It must open only
        // after the fifth one, at 50.
        EXPECT_EQ(ask<msg::msgc11910>("box_id: 1011"), kRefused) << id;
        command("finish 10 " + std::to_string(id));
        ask<msg::msgc11902>("type: 10 id: " + std::to_string(id));
        EXPECT_EQ(received().back(), "msgs11900") << "the server must send the new list";
    }
    const auto opened = get<msg::msgs11910, msg::msgc11910>("box_id: 1011");
    EXPECT_EQ(gains(), "战功 +5000, 贡献币 +500, 军功 +50");
    EXPECT_EQ(opened.reward_list_size(), 3);
    EXPECT_TRUE(has(opened.role_arg().ShortDebugString(),
                    "weiwang: 50 box_info { id: 1011 is_get: true } box_info { id: 1012 is_get: false }"));
    // The first box has been opened already, and the second one is still closed at 50 points. The
    // answer is the same in both cases.
    for (const char* box : {"box_id: 1011", "box_id: 1012", "box_id: 1021"})
        EXPECT_EQ(ask<msg::msgc11910>(box), kRefused);
}

TEST_F(ServerTest, LegionMissionsOpenBoxes) {
    command("post 5");
    int points = 0;
    for (const msg::msgprogress& mission : progressOf(player, AchieveType::kFamilyActive)) {
        // The points are added up from the table, to be compared at the end with the number that
        // the server keeps. Each mission of the list must have a row, because the result of find()
        // isn't checked.
        points += LegionTaskConfig::find(mission.id())->points;
        command("finish 8 " + std::to_string(mission.id()));
        ask<msg::msgc11902>("type: 8 id: " + std::to_string(mission.id()));
    }
    EXPECT_EQ(ask<msg::msgc12129>("type: 2 box_id: 2"), "err_code: 尚未达到领取条件")
        << "this box is for his own points";
    ask<msg::msgc12129>("type: 1 box_id: 2");
    EXPECT_EQ(gains(), "兵法书 +30, 升星石 +30, 贡献币 +500, 转运丹 +1");
    const auto state = get<msg::msgs12128, msg::msgc12128>();
    // The opened box must be entered in only one of the two lists.
    EXPECT_EQ(std::tuple(state.reward_list_size(), state.group_reward_list_size()), std::tuple(1, 0));
    // The first number is the lord's own sum, and the second one is the activity of his whole
    // legion.
    EXPECT_EQ(std::tuple(state.personal_task_num(), state.group_task_num()),
              std::tuple(points, legionOf(player)->activity()));
}

// ---------------------------------------------------------------- tables

namespace {

// Returns the types of progress that a rule counts. They are the arguments of countMission(), and of count() and
// countFor() in wars.
std::set<int> countedTypes() {
    const auto read = [](const std::filesystem::path& file) {
        std::stringstream code;
        code << std::ifstream(file).rdbuf();
        return code.str();
    };
    // The paths are relative, so the tests must run in the directory that contains shared and
    // server. A file that can't be read gives an empty text. Without this list, no type would
    // count as counted, and all rows with missions would be reported.
    const std::string list = read("shared/activities/MissionTypes.h");
    std::string rules;
    for (const auto& file : std::filesystem::recursive_directory_iterator("server")) {
        if (file.path().extension() == ".cpp") rules += read(file.path());
    }
    std::set<std::string> names;
    const std::regex name("ProgressType::(k\\w+)");
    // The dot and the arrow limit the last two patterns to calls of a member. A call of
    // std::ranges::count() doesn't match.
    for (const std::string call : {"countMission(", "countFor(", ".count(", "->count("}) {
        for (size_t at = rules.find(call); at != std::string::npos; at = rules.find(call, at + 1)) {
            // The text up to the next semicolon is searched, so arguments on several lines and
            // both sides of a choice between two types are found. The type must be written out in
            // the statement as ProgressType::k..., because one that arrives in a variable isn't
            // seen here.
            const std::string statement = rules.substr(at, rules.find(';', at) - at);
            for (std::sregex_iterator i(statement.begin(), statement.end(), name), end; i != end; ++i)
                names.insert((*i)[1]);
        }
    }
    std::set<int> counted;
    // Translates names into the numbers that the tables use: "kName = 12" adds 12 if a rule counts
    // kName. The pattern needs a written number and one space on each side of the equals sign, so
    // an entry in another form would be reported as not counted.
    const std::regex entry("(k\\w+) = (\\d+)");
    for (std::sregex_iterator i(list.begin(), list.end(), entry), end; i != end; ++i) {
        if (names.contains((*i)[1])) counted.insert(std::stoi((*i)[2]));
    }
    return counted;
}

template <class Row>
void expectCounted(const std::set<int>& counted) {
    for (const Row& row : Row::rows()) {
        const int progressType = static_cast<int>(row.progress_type);
        EXPECT_TRUE(counted.contains(progressType)) << typeid(Row).name() << " " << row.id << ": " << progressType;
        // A mission can name a normal stage by its id or an elite stage by its id plus 1000. For
        // example, 1003 is accepted if there is a normal stage 1003 or an elite stage 3. A key of
        // 0 names no stage and isn't looked up.
        constexpr int kElite = 1000;
        if (progressType == static_cast<int>(ProgressType::kStageWon) && row.key1 != 0)
            EXPECT_TRUE(StageConfig::find(row.key1) || StageEliteConfig::find(row.key1 - kElite)) << row.id;
    }
}

}  // namespace

TEST(MissionTablesTest, EveryProgressTypeIsCountedByRule) {
    const std::set<int> counted = countedTypes();
    // If 0 were counted, expectCounted() would accept rows with the type 0.
    EXPECT_FALSE(counted.contains(0));
    expectCounted<RoleMissionConfig>(counted);
    expectCounted<WeekMissionConfig>(counted);
    expectCounted<LegionTaskConfig>(counted);
    expectCounted<BoxMissionConfig>(counted);
    expectCounted<MeritoriousMissionConfig>(counted);
    expectCounted<OpenTaskConfig>(counted);
    expectCounted<LegionAdvancedTaskConfig>(counted);
    expectCounted<LegionWarLegionMissionConfig>(counted);
    expectCounted<LegionWarPrestigeMissionConfig>(counted);
}

// The stages of a chapter show which level a lord has there. A step may need a few levels more, but not weeks of play.
TEST(MissionTablesTest, MainLineStepsNeedOnlyOpenFeatures) {
    constexpr int kAhead = 7;
    std::map<int, int> levels;  // by chapter
    // Finds the highest level that the stages of each chapter require. With stages for the levels
    // 10 and 14, the chapter gets 14, and its steps may use features that open up to level 21.
    // This loop must be complete before the next one, since a stage may come late in the table.
    for (const RoleMissionConfig& row : RoleMissionConfig::rows()) {
        const auto stage = StageConfig::find(row.key1);
        if (row.progress_type == ProgressType::kStageWon && stage)
            levels[row.front_id] = std::max(levels[row.front_id], stage->level_limit);
    }
    for (const RoleMissionConfig& row : RoleMissionConfig::rows()) {
        if (row.front_id != 0) {
            // A chapter without any stage has the level 0 here, so its steps may only use features
            // that open up to level 7.
            EXPECT_LE(openLevelOf(row.progress_type), levels[row.front_id] + kAhead) << row.name;
        } else {
            // Rows without a front_id are the chapters themselves. Their progress must be the
            // number of their steps: if it were higher, the chapter could not be finished, and if
            // it were lower, it would end before its last step.
            EXPECT_EQ(row.progress, std::ranges::count(RoleMissionConfig::rows(), row.id, &RoleMissionConfig::front_id))
                << row.name;
        }
        // A step must not ask for a higher level than the building can reach. The type of the
        // building in key1 must have a row, since the result is used without a check.
        if (row.progress_type == ProgressType::kBuildingRaised)
            EXPECT_LE(row.progress, TerrBuildTypeConfig::find(row.key1)->max_level) << row.name;
    }
}

// A lord who plays for an hour a day ends each day with a higher level than in kLevels, see server/data/careers.json.
TEST(MissionTablesTest, FirstDaysTasksNeedOnlyUnlockedFeatures) {
    constexpr int kFirstDays = 9, kLevels[] = {12, 12, 22, 30, 31, 33, 35, 36};
    for (const OpenTaskConfig& row : OpenTaskConfig::rows()) {
        // open_num is the index in kLevels, so it must be from 0 to 7. A task with open_num 3 may
        // only need features that open up to level 30.
        if (row.activity_id == kFirstDays) EXPECT_LE(openLevelOf(row.progress_type), kLevels[row.open_num]) << row.desc;
    }
}

// The player can do all daily missions on their day, and his points are enough for the daily boxes that depend only on
// him.
TEST_F(ServerTest, DailyMissionsAreOpenAndFillTheirBoxes) {
    std::set<int> plans;
    // Checks the missions that the lord has today and returns the sum of their points. The pointer
    // is always null and is never read. It only tells the compiler which table to use, because a
    // call of a lambda can't simply name a template argument.
    const auto offered = [&]<class Row>(AchieveType type, const Row*) {
        int points = 0;
        for (const Row& row : Row::rows()) {
            // The table holds more missions than a lord gets, and those that he wasn't offered
            // must not add points.
            if (!missionState(player, type, row.id)) continue;
            const auto progressType = row.progress_type;
            EXPECT_LE(openLevelOf(progressType), player.role().info.level()) << row.name;
            // This set is filled over all levels and days and is checked only once, at the end.
            if (progressType == ProgressType::kPlanUsed) plans.insert(row.key1);
            points += row.points;
        }
        return points;
    };
    command("post 5");  // some missions need a legion
    for (const int level : {8, 12, 25, 40, 49}) {
        command("level " + std::to_string(level));
        // Ten days at each of the five levels give 50 draws, so that rare missions have a chance
        // to appear too.
        for (int day = 0; day < 10; ++day) {
            pass(86400);  // the server draws new missions
            // The day's missions must reach even the last box, which is why the points of the last
            // row are the limit. For the legion, the limit is box 2.
            EXPECT_GE(offered(AchieveType::kWeekly, static_cast<WeekMissionConfig*>(nullptr)),
                      DayMissionBoxConfig::rows().back().points);
            EXPECT_GE(offered(AchieveType::kFamilyActive, static_cast<LegionTaskConfig*>(nullptr)),
                      LegionTaskBoxConfig::find(2)->points)
                << level;
            // The sum isn't needed here. The call is made for its checks of the levels and for the
            // stratagems that it collects.
            offered(AchieveType::kZhengJi, static_cast<BoxMissionConfig*>(nullptr));
        }
    }
    EXPECT_EQ(plans, (std::set{1, 2, 7, 8, 10})) << "all stratagems except the one that needs a title";
}

TEST_F(ServerTest, PlayingOverMidnightCountsAsLogin) {
    const auto state = [this] { return missionState(player, AchieveType::kZhengJi, 101); };
    RoleRule::runLogin(player);
    EXPECT_EQ(state(), AchieveState::kHaseFinish);
    // The claim ends the finished state, so the last check can only succeed if the mission is
    // finished anew.
    claimMission(player, AchieveType::kZhengJi, 101);
    // There is no second login after this line. The change of the day alone must count as one.
    pass(86400);
    EXPECT_EQ(state(), AchieveState::kHaseFinish);
}

// Below the required level, the slots stay free for boxes from matches.
TEST_F(ServerTest, UnclaimedMissionsGiveWarBoxesOnlyFromRequiredLevel) {
    const auto boxes = [this] { return get<msg::msgs11212, msg::msgc11212>().box_list_size(); };
    // The levels are the last one below the requirement and the first one that meets it. On both,
    // a finished mission is left unclaimed over midnight, and only at 25 may this add boxes.
    for (const int level : {24, 25}) {
        command("level " + std::to_string(level));
        RoleRule::runLogin(player);
        ASSERT_EQ(missionState(player, AchieveType::kZhengJi, 101), AchieveState::kHaseFinish);
        const int before = boxes();
        pass(86400);
        EXPECT_EQ(boxes() > before, level == 25) << level;
    }
    const int before = boxes();
    // After the last midnight, the mission is finished again, as the test above shows. When the
    // lord claims it himself, he gets exactly one box.
    claimMission(player, AchieveType::kZhengJi, 101);
    EXPECT_EQ(boxes(), before + 1);
}

TEST_F(ServerTest, DailyMissionsStayAfterNewLevel) {
    constexpr AchieveType kRecord = AchieveType::kZhengJi, kLegion = AchieveType::kFamilyActive;
    command("post 5");
    command("level 11");
    const auto missions = [this](AchieveType type) {
        std::set<int> ids;
        for (const msg::msgprogress& one : progressOf(player, type)) ids.insert(one.id());
        return ids;
    };
    for (const int level : {12, 40, 49}) {
        // The missions are noted before the level rises. Afterwards, each of them must still be
        // there, while new ones may join them.
        const std::set<int> records = missions(kRecord), legions = missions(kLegion);
        command("level " + std::to_string(level));
        for (const int id : records) EXPECT_TRUE(missions(kRecord).contains(id)) << level;
        for (const int id : legions) EXPECT_TRUE(missions(kLegion).contains(id)) << level;
        // The next day brings missions for the level just reached, and these are then tested with
        // the next rise.
        pass(86400);
    }
}

TEST_F(ServerTest, NewLevelSendsMissionListAtOnce) {
    command("level 1");
    ask<msg::msgc11900>("type: 5");
    pass(1);
    // The request above was answered with a list of its own. It must be cleared, or the count at
    // the end would include it.
    clearReceived();
    command("level 12");
    pass(1);
    // Exactly one list is expected, so the test also fails if the server sends it twice.
    EXPECT_EQ(std::ranges::count(received(), "msgs11900"), 1);
}

TEST_F(ServerTest, GiftPacksAreSoldFromTheirLevelOn) {
    command("level 29");
    RoleRule::runLogin(player);
    EXPECT_FALSE(missionState(player, AchieveType::kDayGift, 201));
    command("level 30");
    pass(1);
    EXPECT_TRUE(missionState(player, AchieveType::kDayGift, 201));
    EXPECT_EQ(std::ranges::count(received(), "msgs11900"), 1)
        << "the server must send the list, because the client doesn't request it";
    // The payment finishes the mission of the pack, and the claim after it delivers the goods.
    command("recharge 27");
    EXPECT_EQ(ask<msg::msgc11902>("type: 15 id: 201"), "type: 15 id: 201");
    EXPECT_EQ(gains(), "金币 +100000, 兵法书 +270, 兵书匣·小 +1, 元宝箱·小 +2");
    EXPECT_FALSE(missionState(player, AchieveType::kDayGift, 201));
    EXPECT_TRUE(missionState(player, AchieveType::kDayGift, 202)) << "the next pack of the series";
    EXPECT_TRUE(has(ask<msg::msgc12047>(), "mission_id: 1 ")) << "the first purchase must bring an offer";
    command("recharge 87");
    ask<msg::msgc11902>("type: 13 id: 1");
    EXPECT_EQ(received().back(), "msgs11900") << "the server must send the next offer";
}

TEST_F(ServerTest, SeriesOfGiftPacksOffersOnePackAfterAnother) {
    OwnFiles files;
    // The series runs 701, 1200, 650. Its ids don't rise, so it can only be followed through
    // next_id, and neither sorting nor counting up would give this order. Pack 702 stands alone.
    // The payments of the packs differ in key1, so each purchase finishes just one of them.
    files.write("tables/DayGiftConfig.json", R"({"rows": [
        {"id": 701, "next_id": 1200, "progress_type": 30, "key1": 24, "progress": 1},
        {"id": 1200, "next_id": 650, "progress_type": 30, "key1": 25, "progress": 1},
        {"id": 650, "progress_type": 30, "key1": 26, "progress": 1},
        {"id": 702, "progress_type": 30, "key1": 27, "progress": 1}
    ]})");
    // Pays for a product, claims the pack that belongs to it, and returns the ids of all packs
    // that are on offer afterwards.
    const auto buy = [this](int product, int pack) {
        command(fmt::format("recharge {}", product));
        EXPECT_FALSE(has(ask<msg::msgc11902>(fmt::format("type: 15 id: {}", pack)), "err_code")) << pack;
        std::set<int> offered;
        for (const msg::msgprogress& one : progressOf(player, AchieveType::kDayGift)) offered.insert(one.id());
        return offered;
    };
    EXPECT_EQ(buy(27, 702), (std::set{701, 702})) << "a single pack remains after its purchase";
    // The next pack takes the place of 701, while the single pack isn't affected.
    EXPECT_EQ(buy(24, 701), (std::set{702, 1200}));
    EXPECT_EQ(buy(25, 1200), (std::set{650, 702}));
    // The last pack of the series has no next_id, so it stays on offer after its purchase, just
    // like the single one.
    EXPECT_EQ(buy(26, 650), (std::set{650, 702}));
}

TEST_F(ServerTest, RebornHeroCountsForMissions) {
    // The test compares with this number, so it doesn't depend on what was counted before.
    const int64_t before = timesDone(player, ProgressType::kRecycled);
    ask<msg::msgc10416>("card_id: " + std::to_string(heroesOf(player)[0].id()));
    EXPECT_EQ(timesDone(player, ProgressType::kRecycled), before + 1);
}

TEST_F(ServerTest, DailyChallengesOpenAllBoxes) {
    command("level 60");
    command("stories 3");
    // Each purchase of the day costs 50 more than the one before. The sixth must be refused
    // because there are only five prices.
    for (const int price : {50, 100, 150, 200, 250}) {
        ask<msg::msgc12606>("op_type: 1");
        EXPECT_EQ(gains(), fmt::format("元宝 -{}", price));
    }
    EXPECT_TRUE(has(ask<msg::msgc12606>("op_type: 1"), "err_code"));
    ask<msg::msgc12605>("stage_id: 1 times: 1");
    EXPECT_TRUE(has(gains(), "金币 +3000, 武将经验 +2000, "));
    // Uses up all challenges that are left. The loop ends only when the server refuses one.
    while (!has(ask<msg::msgc12605>("stage_id: 1 times: 1"), "err_code")) {
    }
    const auto state = get<msg::msgs12600, msg::msgc12600>();
    // None are left, and 11 were used: the 6 of the day and the 5 bought above.
    EXPECT_EQ(std::pair(state.challenge_times(), state.challenged_times()), std::pair(0, 6 + 5));
    // This number counts down the purchases that are still possible, as the test with two prices
    // below shows.
    EXPECT_EQ(state.reset_times(), 0) << "all purchases of the day are used";
    for (const auto& box : ChallengeStageDailyboxConfig::rows())
        EXPECT_FALSE(has(ask<msg::msgc12607>("index: " + std::to_string(box.id)), "err_code")) << box.daily_times;
    EXPECT_EQ(gains(), "武将经验 +100000, 天子印 +20");
    EXPECT_EQ((get<msg::msgs12600, msg::msgc12600>().challenge_rew_list_size()), 4);
    EXPECT_EQ(timesDone(player, ProgressType::kChallengeWon), 6 + 5);
    EXPECT_EQ(ask<msg::msgc12601>("stage_id: 1"), "err_code: 挑战次数不足") << "no challenges are left";
}

TEST_F(ServerTest, StoriesSellOneChallengeForEachPriceInTable) {
    OwnFiles files;
    // The first text is a regular expression, so the brackets of the list are escaped. With two
    // prices, there must be two purchases, at 70 and 90, and the third must be refused.
    files.replace("tables/TeamCampaignConfig.json", R"(\[50, 100, 150, 200, 250\])", "[70, 90]");
    EXPECT_TRUE(has(ask<msg::msgc12606>("op_type: 1"), "reset_times: 1"));
    EXPECT_EQ(gains(), "元宝 -70");
    EXPECT_TRUE(has(ask<msg::msgc12606>("op_type: 1"), "reset_times: 0"));
    EXPECT_EQ(gains(), "元宝 -90");
    EXPECT_TRUE(has(ask<msg::msgc12606>("op_type: 1"), "err_code"));
}

TEST_F(ServerTest, StoriesRewardVictoriesAndStars) {
    command("heroes 60 25");
    // Two line-ups are saved one after the other. The one that starts with the first hero comes
    // last, and this is the one that must be found below.
    for (const int first : {6, 0}) ask<msg::msgc12602>(cards("card_list", first));
    EXPECT_TRUE(has(ask<msg::msgc12600>(), cards())) << "the second line-up should replace the first";
    // Six cards and not twelve: the second line-up was not added to the first.
    EXPECT_EQ((get<msg::msgs12600, msg::msgc12600>().card_list_size()), 6);
    command("level 39");
    EXPECT_EQ(ask<msg::msgc12601>("stage_id: 1"), "err_code: 关卡尚未开启");
    command("level 40");
    const auto won = get<msg::msgs12601, msg::msgc12601>("stage_id: 1");
    EXPECT_TRUE(has(gains(), "金币 +3000, 武将经验 +2000, "));
    EXPECT_EQ(won.stage().ShortDebugString(), "stage_id: 1 star: 3 win: true");
    // One of the six challenges of the day is used, and five are left.
    EXPECT_EQ(std::pair(won.challenge_times(), won.challenged_times()), std::pair(5, 1));
    EXPECT_EQ(timesDone(player, ProgressType::kChallengeWon), 1);
    // The first stage now lacks a star. This closes the stage after it and also the request that
    // repeats a won stage without a fight.
    command("stories 1 2");
    EXPECT_EQ(ask<msg::msgc12601>("stage_id: 2"), "err_code: 关卡尚未开启") << "the stage before it needs three stars";
    EXPECT_EQ(ask<msg::msgc12605>("stage_id: 1 times: 1"), "err_code: 尚未达到条件");
    command("stories 6");  // 18 stars, all in the first chapter
    // This reward depends on the stars of all chapters. It is refused at 18 stars and given at 21
    // below, when a seventh stage has three stars.
    EXPECT_EQ(ask<msg::msgc12603>("op_type: 2 index: 1"), "err_code: 尚未达到领取条件");
    EXPECT_TRUE(has(ask<msg::msgc12603>("op_type: 1 chapter_id: 1 index: 5"), "item_list"));
    command("stories 7");
    // The second chapter has only the 3 stars of the seventh stage. The 18 stars of the first
    // chapter must not count for its rewards.
    EXPECT_EQ(ask<msg::msgc12603>("op_type: 1 chapter_id: 2 index: 1"), "err_code: 尚未达到领取条件");
    ask<msg::msgc12603>("op_type: 1 chapter_id: 1 index: 1");
    EXPECT_EQ(gains(), "金币 +10000, 元宝 +20, 王道经 +5");
    ask<msg::msgc12603>("op_type: 2 index: 1");
    EXPECT_EQ(gains(), "金币 +200000, 王道经 +30, 天子印 +50");
    const auto state = get<msg::msgs12600, msg::msgc12600>();
    // One reward for all stars was taken, and two of the first chapter, with the indexes 5 and 1.
    // The six cards of the line-up are still saved after all these changes.
    EXPECT_EQ(
        std::tuple(state.total_rew_list_size(), state.chapter_list(0).cap_rew_list_size(), state.card_list_size()),
        std::tuple(1, 2, 6));
    // The first six stages fill the first chapter, so the seventh is the first stage of the second
    // one.
    EXPECT_EQ(state.chapter_list(1).stage_list(0).star(), 3);
}
