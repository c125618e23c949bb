#include "Transcript.h"

#include <filesystem>

#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

class TranscriptTest : public GameTest {
protected:
    // Returns the difference between the screen and a transcript with this section. The player has gained 20 diamonds.
    std::string findChange(const std::string& section) {
        const std::string file = Files::writablePath() + "/mail.txt";
        std::filesystem::create_directories(Files::writablePath());
        Files::replace(file, "gift\n" + section);
        push<msg::msgs10201>("type: 10 value: 100");
        const Transcript transcript(file);
        push<msg::msgs10201>("type: 10 value: 120");
        return transcript.findChange("gift");
    }
};

TEST_F(TranscriptTest, RoadFailsWhenPlayerSeesOrGetsSomethingElse) {
    scene().add(std::make_shared<Label>("还剩 01:00:05"));
    scene().add(std::make_shared<Button>("领取"));
    EXPECT_EQ(findChange("  还剩 01:00:05 | [领取]\n  元宝 +20\n"), "");
    EXPECT_EQ(findChange("  还剩 00:59:58 | [领取]\n  元宝 +20\n"), "") << "some seconds don't matter";
    for (const char* other : {"  还剩 02:00:05 | [领取]\n  元宝 +20\n", "  还剩 01:00:05 | (领取)\n  元宝 +20\n",
                              "  还剩 01:00:05 | [领取]\n  元宝 +2\n", "  还剩 01:00:05 | [领取]\n", ""})
        EXPECT_NE(findChange(other), "") << other;
}
