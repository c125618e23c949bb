/*
 * Checks what logging leaves behind: the lines of logOnce() on standard output, and the title and
 * content that logError() hands to the crash reporter. The logged values stand at the end of the
 * content, separated by tabs. The title depends on which server messages were pushed before.
 */
#include "LogError.h"

#include "platform/Device.h"
#include "platform/Log.h"
#include "proto/Login.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

TEST(LogTest, RepeatedFaultIsLoggedOnce) {
    testing::internal::CaptureStdout();
    for (const char* text : {"a fault", "a fault", "another fault"}) logOnce(text);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "a fault\nanother fault\n");
}

TEST_F(GameTest, ErrorReportContainsValuesAndPlayer) {
    std::string title, content;
    Device::setCrashReporter([&](const std::string& t, const std::string& c) { title = t, content = c; });
    logError("no hero", nullptr, 3, true, 2.5);
    EXPECT_TRUE(content.ends_with("\n\tno hero\tnil\t3\ttrue\t2.5")) << content;
    push<msg::msgs10000>("server_list { id: 1 name: '虎牢关' }");
    logError();
    EXPECT_FALSE(content.ends_with('\n') || content.ends_with('\t'));
    // The server list alone isn't enough for a title with player data.
    EXPECT_EQ(title, "gameplayer is not init");
    push<msg::msgs10200>("id: 9007199254740993 name: '刘备'");
    logError();
    EXPECT_EQ(title, "ID:9007199254740993,name:刘备,server:虎牢关,version:(1.0)-()");
}
