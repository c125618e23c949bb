#include "platform/Files.h"
#include "support/FightTest.h"

namespace {

// A way to play a replay.
struct Way {
    const char* name;
    bool isShown;
    double step;  // seconds of the replay per frame
    double skip;  // second at which the player tries to skip the replay, which the server refuses; 0: never
};
constexpr Way kWays[] = {
    {"without a screen", false, 1 / 60.0, 0},
    {"at normal speed", true, 1 / 60.0, 0},
    {"at double speed, with a refused skip", true, 2 / 60.0, 9},
    {"on a slow machine", true, 0.25, 0},
};

}  // namespace

// Plays every report in data/fights to its end. To add a fight, put its report into this folder.
TEST_F(FightTest, RecordedFightsEndWithResultOfServer) {
    const std::vector<std::string> files = Files::list("fights");
    ASSERT_FALSE(files.empty());
    for (const std::string& file : files) {
        msg::MSGReport fight;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(*Files::read(file), &fight)) << file;
        const double length = static_cast<double>(fight.end_time() - fight.start_time());
        for (const Way& way : kWays) {
            SCOPED_TRACE(file + ", " + way.name);
            outcome.clear();
            testing::internal::CaptureStdout();
            start(fight, way.isShown);
            if (way.skip > 0) {
                play(way.skip, way.step);
                manager().exitBattle(true);
                play(5, way.step);
                manager().resumeBattle();
            }
            play(4 * length, way.step);
            const std::string log = testing::internal::GetCapturedStdout();
            EXPECT_EQ(log.find("has no buff"), std::string::npos) << log.substr(0, 2000);
            EXPECT_EQ(outcome, fight.state() == 1 ? "victory" : "defeat");
            EXPECT_EQ(left[0], fight.attack().force_num_result());
            EXPECT_EQ(left[1], fight.defence().force_num_result());
            clock.removeAllTimer();
            views.clear();
        }
    }
}
