/*
 * Checks the helpers that work without a scene: numbers, durations and dates, text, records,
 * protobuf messages and shapes. The tests are independent of each other and share no state. Most
 * compare a result with a fixed value, often just below and just above a limit; others write data
 * and read it back, or check a geometric property of the result.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "Util/MessageFields.h"
#include "Util/Number.h"
#include "Util/Record.h"
#include "Util/Text.h"
#include "Util/TextCheck.h"
#include "Util/TimeText.h"
#include "platform/Shapes.h"
#include "proto/CampsHalo.pb.h"
#include "proto/Login.pb.h"

using Json = nlohmann::json;

TEST(NumberTest, RoundingToleratesTinyErrors) {
    // A value that misses the half by 0.0000001 still counts as a half, one that misses it by
    // 0.0000002 doesn't. Halves go upwards, also below zero: -2.5 becomes -2.
    const std::map<double, int64_t> cases{{0.4999999, 1}, {2.4999998, 2}, {1.5, 2}, {-2.5, -2}, {-2.6, -3}, {2.4, 2}};
    for (const auto& [value, rounded] : cases) EXPECT_EQ(Number::round(value), rounded) << value;
    // An excess as tiny as 0.0000005 doesn't lift the number to 3.
    EXPECT_EQ(Number::ceilOrFloor(2.0000005, true), 2);
    EXPECT_EQ(Number::ceilOrFloor(2.3, true), 3);
    EXPECT_EQ(Number::ceilOrFloor(2.3, false), 2);
    EXPECT_EQ(Number::ceilOrFloor(0.29 * 100, false), 29);  // 28.999999999999996
    EXPECT_EQ(Number::formatFloat(2.5, 2), "2.5");
    // 1e80 has 81 digits before the point. A decimal place that is zero is left out, like the
    // second one of 2.5 above.
    EXPECT_EQ(Number::formatFloat(1e80, 1).size(), 81u);
}

TEST(NumberTest, NumbersBelowHundredBecomeChineseWords) {
    const std::map<int, std::string> cases{{0, "零"},      {10, "十"},     {15, "十五"}, {20, "二十"},
                                           {31, "三十一"}, {99, "九十九"}, {100, "100"}};
    for (const auto& [number, word] : cases) EXPECT_EQ(Number::numberToWord(number), word);
}

TEST(NumberTest, RandomChoiceFollowsWeights) {
    std::map<char, int> drawn;
    // The weights add up to 10, so 'a' is expected in 200 of 2000 draws, with a standard deviation
    // of about 13. The limits 100 and 320 are so far away that chance practically never breaks the
    // test.
    for (int i = 0; i < 2000; ++i) ++drawn[Number::weightRandom<char>({{'a', 1}, {'b', 0}, {'c', 9}})];
    EXPECT_EQ(drawn['b'], 0);
    EXPECT_GT(drawn['a'], 100);
    EXPECT_LT(drawn['a'], 320);
}

TEST(NumberTest, TwoBitValuesArePackedAndUnpacked) {
    std::vector<int> values(17);
    // One packed number holds 15 values, so index 14 is the last value of the first number, and 15
    // and 16 are in the second one.
    values[0] = 3, values[14] = 2, values[15] = 1, values[16] = 2;
    EXPECT_EQ(Number::unpackBitArray(Number::packBitArray(values)), values);
    // A packed zero yields a single value, not 15 zeros.
    EXPECT_EQ(Number::unpackBitArray({0}), std::vector<int>{0});
    EXPECT_EQ(Number::unpackBitArray({0x7fffffff}).size(), 15u);
}

TEST(TimeTextTest, DurationsAreFormattedAsText) {
    EXPECT_EQ(formatTime("H:M:S", 3725), "01:02:05");
    EXPECT_EQ(formatTime("M:S", 75), "01:15");
    EXPECT_EQ(formatShortTime(3599), "59:59");
    EXPECT_EQ(formatShortTime(3600), "01:00:00");
    // Without a place for days, the hours go on beyond 24.
    EXPECT_EQ(formatTime("H:M:S", 86400 + 3600 + 61), "25:01:01");
    EXPECT_EQ(formatDTime("D天H时M分S秒", 86400 + 3600 + 61), "1天1时1分1秒");
    // An empty day part disappears together with the text after it.
    EXPECT_EQ(formatDTime("D天H时M分S秒", 3600 + 61), "1时1分1秒");
    // Parts separated by colons have two digits, unlike those followed by a Chinese unit.
    EXPECT_EQ(formatDTime("D:H:M:S", 3600 + 61), "01:01:01");
    EXPECT_EQ(getFormatDtimeStr(86399), "23:59:59");
    // From one full day on, days and hours replace the clock format.
    EXPECT_EQ(getFormatDtimeStr(86400), "1天0时");
    EXPECT_EQ(formatSecondInCn(3725), "1时2分5秒");
    EXPECT_EQ(formatSecondInCn(125), "2分5秒");
    // With true, the seconds are left out, and the minutes are not rounded up.
    EXPECT_EQ(formatSecondInCn(59, true), "0分");
    // Minutes are rounded up.
    EXPECT_EQ(secondToDayText(3599), "0时60分");
    // After the day and the hour, 61 s are left, which makes 2 minutes. The rounding isn't carried
    // on to the hours: 3599 s above give 60 minutes, not one hour.
    EXPECT_EQ(secondToDayText(86400 + 3600 + 61), "1天1时2分");
}

TEST(TimeTextTest, ServerDayChangesAtMidnightInChina) {
    // China is 8 hours ahead of UTC, so its midnight is at 16:00 UTC, which is 57600 s after the
    // start of 1970.
    EXPECT_EQ(serverdate("%Y-%m-%d", 57599), "1970-01-01");
    EXPECT_EQ(serverdate("%Y-%m-%d", 57600), "1970-01-02");
    const ServerDate first(0);
    // Time 0 is 8:00 on a Thursday in China. Weekdays count from Sunday = 1, and days of the year
    // from 1.
    EXPECT_EQ(std::tuple(first.hour, first.wday, first.yday), std::tuple(8, 5, 1));
    EXPECT_EQ(formatDate("y-m-d H:M:S", 0), "1970-01-01 08:00:00");
    EXPECT_EQ(formatDate("y年m月d日", 0), "1970年1月1日");
    EXPECT_FALSE(isSameDay(57599, 57600));
    // A daily reset at 5:00 server time.
    constexpr int64_t kFive = 57600 + 5 * 3600;
    EXPECT_FALSE(isNeedDailyUpdate(57600, kFive - 1, 5));
    EXPECT_TRUE(isNeedDailyUpdate(57600, kFive, 5));
    // An update exactly at the reset belongs to the new day, so the next one is due 86400 s later
    // and not a second earlier.
    EXPECT_FALSE(isNeedDailyUpdate(kFive, kFive + 86399, 5));
    // The last argument adds minutes to the hour of the reset: 30 minutes are 1800 s, so it
    // happens at 5:30.
    EXPECT_FALSE(isNeedDailyUpdate(57600, kFive + 1799, 5, 30));
    EXPECT_TRUE(isNeedDailyUpdate(57600, kFive + 1800, 5, 30));
}

TEST(TextTest, TextIsSplitAndTrimmed) {
    using List = std::vector<std::string>;
    EXPECT_EQ(Text::split("@tab@@12@", "@"), (List{"tab", "12"}));
    EXPECT_EQ(Text::split("", "@"), List{});
    // Unlike split(), split_char() keeps an empty part between two separators, but it adds none
    // after the last separator.
    EXPECT_EQ(Text::split_char("a,,b,", ','), (List{"a", "", "b"}));
    EXPECT_EQ(Text::trim(" \t刘 备\n"), "刘 备");
    EXPECT_EQ(Text::trim("  "), "");
    EXPECT_EQ(Text::trimAllSpace(" 洛 阳 "), "洛阳");
}

TEST(TextTest, SubstringsCountCharactersInsteadOfBytes) {
    EXPECT_EQ(Text::utf8Len("ab刘"), 3);
    // Positions start at 1, and the end position is included: 2 to 3 are the second and the third
    // character.
    EXPECT_EQ(Text::getSubString("刘备字玄德", 2, 3), "备字");
    EXPECT_EQ(Text::getChar("刘备", 2), "备");
    // An end position beyond the text is cut to its length.
    EXPECT_EQ(Text::getSubString("刘备", 2, 9), "备");
    // The text ends in the middle of a character.
    EXPECT_EQ(Text::getSubString("\xE5\x88", 1, 2), "\xE5\x88");
}

TEST(TextTest, SpecialCharactersAreRefusedInNames) {
    // The last name is the first character of a Unicode extension block for Chinese, outside the
    // basic range.
    for (const char* name : {"刘备", "liubei7", "㐀"}) EXPECT_FALSE(checkInvalidAscill(name)) << name;
    // A first byte E5 allows two following bytes, so this run of 40 is no valid character.
    const std::string endless = "\xE5" + std::string(40, '\x80');
    for (const std::string& name : {std::string("刘 备"), std::string("a<R0>"), std::string("刘备!"),
                                    std::string("刘\n备"), std::string("😀"), std::string("刘\xE5"), endless})
        EXPECT_TRUE(checkInvalidAscill(name)) << name;
    // With true, the text is a longer one that may have spaces, punctuation and line breaks. Angle
    // brackets, backslashes and control characters are still refused.
    EXPECT_FALSE(checkInvalidAscill("欢迎, 各位!\n今晚攻城。", true));
    for (const char* notice : {"<攻城", "攻城>", "攻\\城", "攻\x01城"})
        EXPECT_TRUE(checkInvalidAscill(notice, true)) << notice;
    // The last text consists of two wide Chinese spaces, which count as blank too. In front of
    // other text, as below, such a space is accepted.
    for (const char* notice : {"", " \n", "　　"}) EXPECT_EQ(findDescriptionFault(notice), TextFault::kEmpty) << notice;
    EXPECT_EQ(findDescriptionFault("　今晚攻城。"), TextFault::kNone);
    EXPECT_EQ(filterSpecChars("刘a备 7!", true), "刘备");
}

TEST(TextTest, TemplatesAreFilledAndLargeCountsShortened) {
    // A percent sign after the name turns 0.25 into 25%, and a name without a value leaves nothing
    // behind.
    EXPECT_EQ(Text::formatTable("{name}: {rate%} of {3}{none}", Json{{"name", "攻"}, {"rate", 0.25}, {"3", 7}}),
              "攻: 25% of 7");
    // One decimal place is kept and the rest is cut off, not rounded: 125,999 is 12.5999 times ten
    // thousand and becomes 12.5. A zero after the point is dropped, as for 1099.
    const std::map<int64_t, std::string> counts{
        {1000, "1000"}, {1099, "1千"}, {9999, "9.9千"}, {10'000, "1万"}, {125'999, "12.5万"}};
    for (const auto& [count, text] : counts) EXPECT_EQ(Text::formatCount(count), text);
}

TEST(RecordTest, RecordIsEqualAfterWritingAndReading) {
    // The id is 2^53 + 1, which a double can't hold. It survives only if whole numbers are never
    // converted to floating point on the way.
    const Json record{
        {"text", "say \"hi\"\\\n\x01"}, {"id", 9007199254740993}, {"list", {1, 2.5, true}}, {"in", {{"7", "seven"}}}};
    EXPECT_EQ(Record::read(Record::tostring(record)), record);
    EXPECT_EQ(Record::tostring(Json::object()), "{}");
    EXPECT_EQ(Record::tostring(Json{{"id", 5}, {"name", "a\"b"}}), R"({["id"]=5,["name"]="a\"b"})");
    EXPECT_EQ(Record::tostring(Json{1, 2}), "{1, 2}");
    EXPECT_EQ(Record::dump(Json::object()), "{\n    \n}\n");
    // A list of plain numbers stays on one line, while the entries of a record get a line each.
    EXPECT_EQ(Record::dump(Json{{{"cells", {1, 2}}, {"color", 3}}}),
              "{\n    {\n        cells={1, 2},\n        color=3\n    }\n}\n");
}

TEST(RecordTest, ReadRefusesCodeAndBrokenData) {
    // Because of the key [9], the result is an object, in which entries without a key are numbered
    // from 1. Hexadecimal numbers and semicolons are accepted, and an entry with the value nil is
    // left out.
    EXPECT_EQ(Record::read("{1, 0x10; {done = true}, [9] = 'x', gone = nil}"),
              (Json{{"1", 1}, {"2", 16}, {"3", {{"done", true}}}, {"9", "x"}}));
    EXPECT_EQ(Record::read(" -1.5e2 "), Json(-150.0));
    // A reader that calls itself for each brace without a limit would run out of stack here. The
    // shorter piece of 100 braces is refused as well, since none of them is closed.
    const std::string deep(100'000, '{');
    for (const std::string& text :
         {std::string("os.exit()"), std::string("{a = b}"), std::string("{1, 2"), std::string("1 2"),
          std::string("{[true]=1}"), std::string("0x-5"), std::string("\"open"), std::string("-"), std::string(), deep,
          deep.substr(0, 100), std::string("{'\\255'}"), std::string("{['\xE5']=1}")})
        EXPECT_FALSE(Record::read(text)) << text.substr(0, 20);
}

TEST(RecordTest, CopyMergesNestedRecords) {
    Json target{{"a", 1}, {"b", {{"x", 1}}}};
    // The number in "a" gives way to the whole record, whereas "b" is a record on both sides and
    // is merged key by key.
    Record::copy(target, {{"a", {{"y", 2}}}, {"b", {{"z", 3}}}});
    EXPECT_EQ(target, (Json{{"a", {{"y", 2}}}, {"b", {{"x", 1}, {"z", 3}}}}));
}

TEST(MessageFieldsTest, NumbersOfAllTypesAreSetAndRead) {
    const auto fill = [](google::protobuf::Message&& message) {
        // The fields are found by name at run time. Setting a field that the message lacks does
        // nothing, and reading it gives 0, hence the pairs (7, 0) below.
        MessageFields::setNumber(message, "id", 7);
        MessageFields::setNumber(message, "err_code", 8);
        return std::pair(MessageFields::getNumber(message, "id"), MessageFields::getNumber(message, "err_code"));
    };
    using Numbers = std::pair<int64_t, int64_t>;
    EXPECT_EQ(fill(msg::msgserver()), Numbers(7, 0)) << "int32, without an error code";
    EXPECT_EQ(fill(msg::msgrole()), Numbers(7, 0)) << "int64, without an error code";
    EXPECT_EQ(fill(msg::msgs13601()), Numbers(7, 8)) << "uint32";
}

TEST(MessageFieldsTest, SharedFieldsAreCopiedIfTargetHasNoValue) {
    msg::msgserver server;
    server.set_id(7);  // an int64 in msgrole
    server.set_name("许昌");
    server.set_port(80);  // msgrole has no such field
    msg::msgrole role;
    MessageFields::copyMissing(server, role);
    EXPECT_EQ(std::pair(role.id(), role.name()), std::pair(int64_t{7}, std::string("许昌")));
    role.set_name("刘备");
    // The role has a name by now, so the second copy must not bring back the one of the server.
    MessageFields::copyMissing(server, role);
    EXPECT_EQ(role.name(), "刘备");

    msg::msgs10001 login;
    *login.mutable_role() = role;
    msg::msgs10005 relogin;
    // A nested message is copied like any other field if the target has none.
    MessageFields::copyMissing(login, relogin);
    EXPECT_EQ(relogin.role().name(), "刘备");
}

TEST(GeometryTest, RectanglesMergeExtendAndIntersect) {
    // The result spans both: the right edge is 20 + 4 = 24 and the upper edge 5 + 30 = 35.
    EXPECT_EQ(Rect({0, 0, 10, 10}).merge({20, 5, 4, 30}), (Rect{0, 0, 24, 35}));
    // The extension is split between opposite sides: 20 more width moves the left edge by 10, and
    // 60 more height moves the lower edge by 30.
    EXPECT_EQ(Rect({100, 100, 40, 40}).centerExtend(20, 60), (Rect{90, 70, 60, 100}));
    const Rect box{0, 0, 10, 10};
    // Edges belong to the rectangle, so a corner is inside and a shared edge is an intersection.
    EXPECT_TRUE(box.isContainsXY(10, 10));
    EXPECT_TRUE(box.isIntersectRect({10, 0, 5, 5}));
    // The ray starts inside and leaves through the right edge. The normal points against the ray,
    // so here it points inwards.
    const Rect::Hit hit = box.raycast({5, 5}, {15, 5});
    EXPECT_TRUE(hit.hit);
    EXPECT_EQ(hit.normal, (Vec{-1, 0}));
    EXPECT_FALSE(box.raycast({-5, 5}, {5, -5}).hit);  // the line touches only the corner
}

TEST(GeometryTest, FanRangeContainsPointsInFrontAndBehind) {
    const FanRange fan = FanRange::create(-30, 30, 100);
    EXPECT_EQ(fan.testPoint(50, 0), 1);
    // The fan also has a mirrored part behind its origin, marked by -1. A wrong angle or a
    // distance above 100 gives 0.
    EXPECT_EQ(fan.testPoint(-50, 0), -1);
    EXPECT_EQ(fan.testPoint(0, 50), 0);
    EXPECT_EQ(fan.testPoint(150, 0), 0);
}

TEST(GeometryTest, TangentPointsLieOnCircle) {
    // The point is 3 to the right of the centre, exactly the radius, so one tangent is the line x
    // = 4. A formula based on slopes would divide by zero there.
    const std::vector<Vec> points = getPointOnCircle({1, 1}, 3, {4, 5});  // one of the two tangents is vertical
    ASSERT_EQ(points.size(), 2u);
    for (const Vec p : points) {
        EXPECT_NEAR(Vec::getDistance(p, {1, 1}), 3, 1e-4);
        // A tangent is perpendicular to the radius at the point of contact, so the dot product is
        // zero.
        EXPECT_NEAR(dotVec(p - Vec{1, 1}, p - Vec{4, 5}), 0, 1e-4);
    }
    // The point is inside the circle, where no tangent exists.
    EXPECT_TRUE(getPointOnCircle({0, 0}, 3, {1, 1}).empty());
}
