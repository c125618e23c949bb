#include <nlohmann/json.hpp>

#include "UI/ViewUtil.h"
#include "proto/Player.pb.h"
#include "shared/activities/AchieveTables.h"
#include "shared/activities/OpenTaskConfig.h"
#include "support/GameTest.h"

namespace {

// A mission, and the screen that its link opens.
struct Way {
    std::string of;
    ProgressType progressType{};
    nlohmann::json panel;
    bool isExplained = false;  // the row has `guide_data` or `warming`
};

template <class Row>
void addWays(std::vector<Way>& ways, const char* table) {
    for (const Row& row : Row::rows())
        ways.push_back({table + (" " + std::to_string(row.id)), row.progress_type, row.panel,
                        row.guide_data.is_object() || !row.warming.empty()});
}

std::vector<Way> allWays() {
    std::vector<Way> ways;
    addWays<RoleMissionConfig>(ways, "main line");
    addWays<WeekMissionConfig>(ways, "vitality");
    addWays<LegionTaskConfig>(ways, "legion");
    addWays<BoxMissionConfig>(ways, "record");
    addWays<MeritoriousMissionConfig>(ways, "merit");
    addWays<OpenTaskConfig>(ways, "task");
    return ways;
}

// Returns the name of the screen and the names of its arguments.
std::string shapeOf(const nlohmann::json& panel) {
    std::string shape = panel["name"];
    const nlohmann::json argument = panel.value("arg", nlohmann::json::object());
    for (const auto& entry : argument.items()) shape += " " + entry.key();
    return shape;
}

}  // namespace

// Missions with the same type of progress must open the same screen. Purchases, logins and stages are exceptions.
TEST_F(GameTest, MissionsWithSameProgressTypeOpenSameScreen) {
    using enum ProgressType;
    // By type of progress: the screen, and the first mission that opens it.
    std::map<ProgressType, std::pair<std::string, std::string>> places;
    for (const Way& way : allWays()) {
        if (!way.panel.is_object() || way.progressType == kStageWon || way.progressType == kShopping ||
            way.progressType == kLogin)
            continue;
        const auto& [place, first] = places.try_emplace(way.progressType, shapeOf(way.panel), way.of).first->second;
        EXPECT_EQ(shapeOf(way.panel), place) << way.of << " and " << first;
    }
}

TEST_F(GameTest, EveryMissionLinkOpensExistingScreenAndTab) {
    push<msg::msgs10200>("id: 1 name: '刘备' level: 60");
    std::set<std::string> seen;
    for (const Way& way : allWays()) {
        if (!way.panel.is_object() || !seen.insert(way.panel.dump()).second) continue;
        SCOPED_TRACE(way.of + ": " + way.panel.dump());
        const std::string name = way.panel["name"];
        EXPECT_TRUE(ViewUtil::canJump(name));
        // The test fails if the game reports an error, for example because of an invalid argument.
        ViewUtil::jumpToPanel(name, way.panel.value("arg", nlohmann::json()));
        wait(0.5f);
        scene().closeAllDialog();
        wait(0.5f);
    }
}
