/*
 * Checks how a screen is written down as text and how that text is compared with an accepted one.
 * The first tests build small node trees and read them back, including what the player gained in
 * the meantime. The next ones compare pairs of texts, where small differences that come from
 * passing time are allowed. The last one accepts a changed section, saves it and reads the file
 * again.
 */
#include "Transcript.h"

#include <filesystem>

#include "platform/Art.h"
#include "platform/DrawnNodes.h"
#include "platform/Files.h"
#include "platform/Label.h"
#include "platform/Widgets.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

class TranscriptTest : public GameTest {};

TEST_F(TranscriptTest, SectionListsWhatPlayerSeesAndGets) {
    // Sets the starting amount before the transcript exists, so these 100 aren't reported as a
    // gain.
    push<msg::msgs10201>("type: 10 value: 100");
    Transcript transcript("");
    push<msg::msgs10201>("type: 10 value: 120");
    // The amount rises from 120 to 5120 here, but within leaveOut(). The section below therefore
    // reports only the 20 from 100 to 120.
    transcript.leaveOut([this] { push<msg::msgs10201>("type: 10 value: 5120"); });
    auto& gift = scene().add(std::make_shared<Node>());
    gift.setName("gift");
    gift.add(std::make_shared<Label>("贡献币x9000\n兵法书x450"));
    gift.add(std::make_shared<Label>()).setRichText("<A2>★<Gray>★★");
    gift.add(std::make_shared<ProgressRing>()).setPercent(40);
    gift.add(std::make_shared<Button>("领取"));
    scene().add(std::make_shared<Label>("其他"));
    const std::string section = "  贡献币x9000 兵法书x450 | ★☆☆ | 40 % | [领取]\n";
    EXPECT_EQ(transcript.readScreen("gift"), section + "  元宝 +20\n");
    // Ends the count of gains, so the same screen is then read without the line for them.
    transcript.endSection();
    EXPECT_EQ(transcript.readScreen("gift"), section);
}

TEST_F(TranscriptTest, EqualPicturesBesideEachOtherAreCounted) {
    auto& camp = scene().add(std::make_shared<Node>());
    camp.setName("camp");
    constexpr int kMoreThanOneLine = 30;
    for (int i = 0; i < kMoreThanOneLine; ++i) camp.add(std::make_shared<Art>("pine"));
    // Only neighbours are counted together. The last pine stands behind the tent and so gets its
    // own entry instead of making 31.
    for (const char* name : {"tent", "pine"}) camp.add(std::make_shared<Art>(name));
    EXPECT_EQ(Transcript("").readScreen("camp"), "  <pine> ×30 | <tent> | <pine>\n");
}

TEST_F(TranscriptTest, OnlyWhatDependsOnSecondsCanDiffer) {
    // Between 01:00:05 and 00:59:58 lie seven seconds, so they are the same although every part of
    // the time differs. A step from 50 to 53 % is a change, but 3 to 10 % passes beside a
    // countdown with less than a minute left.
    constexpr struct {
        const char *text, *other;
        bool isSame;
    } kCases[] = {{"还剩 01:00:05", "还剩 00:59:58", true},
                  {"还剩 01:00:05", "还剩 02:00:05", false},
                  {"[04:56]", "[04:43]", true},
                  {"争夺 04:56", "争夺 04:43", true},
                  {"20:00开战", "20:30开战", false},
                  {"6天13小时54分31秒", "6天13小时54分2秒", true},
                  {"6天13小时54分31秒", "6天13小时53分31秒", false},
                  {"3天5小时", "3天4小时", true},
                  {"3天5小时", "2天1小时", false},
                  {"50 %", "51 %", true},
                  {"50 %", "53 %", false},
                  {"00:00:56 | 3 %", "00:00:52 | 10 %", true},
                  {"00:24:51 | 3 %", "00:24:47 | 10 %", false},
                  {"2,894,000", "2,894,900", true},
                  {"2,894,000", "2,904,000", false},
                  {"500", "501", false},
                  {"领取 | 500", "[领取] | 500", false},
                  {"领取", "领取 | 500", false}};
    for (const auto& [text, other, isSame] : kCases)
        EXPECT_EQ(Transcript::isSame(text, other), isSame) << text << " and " << other;
}

TEST_F(TranscriptTest, ChangesAreShownWithTextBeforeThem) {
    // The price and the new button are shown with the text before them. The countdown, four
    // seconds later, isn't reported, and neither is the button that only moved to another line.
    EXPECT_EQ(Transcript::findChanges("  招募 | 十次招募 | 6,000 | 还剩 01:00:05\n  [返回]\n",
                                      "  招募 | 十次招募 | 5,700 | 还剩 01:00:01 | [返回] | 帮助\n"),
              "\n    - 十次招募 | 6,000\n    + 十次招募 | 5,700\n    + [返回] | 帮助");
}

TEST_F(TranscriptTest, AcceptedSectionKeepsTextsThatAreStillRight) {
    const std::string file = Files::writablePath() + "/mail.txt";
    std::filesystem::create_directories(Files::writablePath());
    Files::replace(file, "gift\n  还剩 01:00:05 | 500\n");
    Transcript transcript(file);
    // The time differs by seven seconds, so the old one stays. 500 and 450 really differ, so the
    // new number is taken.
    transcript.accept("gift", "  还剩 00:59:58 | 450\n");
    transcript.save();
    // A second transcript reads the file, so this also checks what save() wrote.
    EXPECT_EQ(Transcript(file).getSection("gift"), "  还剩 01:00:05 | 450\n");
}
