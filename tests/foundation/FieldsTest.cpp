/*
 * Checks that structs which list their members with FIELDS or MORE_FIELDS survive the way through
 * JSON. The first test fills a Lord with awkward values, writes it to text, parses the text and
 * reads it into a second Lord, which must compare equal to the first. The second test reads a
 * Prize from five spellings of the same reward, in the way a dialog gets its arguments.
 */
#include <gtest/gtest.h>

#include <nlohmann/json.hpp>

#include "FieldReader.h"
#include "FieldWriter.h"
#include "RewardItem.h"
#include "platform/Log.h"

namespace {

enum class Mood {
    kCalm,
    kAngry = 7
};

struct Horse {
    std::string name;
    int64_t age = 0;
    FIELDS(name, age);
    bool operator==(const Horse&) const = default;
};
struct Rider {
    int level = 1;
    bool operator==(const Rider&) const = default;
    FIELDS(level);
};
struct Lord : Rider {
    std::vector<Horse> stable;
    std::map<int, Horse> lent;
    std::map<std::string, std::vector<int>> marks;
    std::map<Mood, double> moods;
    std::map<std::pair<int, int>, int> distances;
    std::array<Rider, 2> guards;
    std::set<int64_t> friends;
    std::pair<int, std::string> title;
    std::vector<std::tuple<int, int, int>> drops;
    std::optional<Horse> steed;
    // The default is a value, so an empty rank must be read back as empty. If the reader left the
    // member untouched, the second Lord would keep 5 and differ.
    std::optional<int> rank = 5;
    Mood mood = Mood::kCalm;
    bool isAway = false;
    int spouse = 0;
    nlohmann::json other;
    // The base is named first so that its level travels along. The key of spouse in the JSON is
    // "married_to", which the test looks for in the text.
    MORE_FIELDS(Rider, stable, lent, marks, moods, distances, guards, friends, title, drops, steed, rank, mood, isAway,
                named("married_to", spouse), other);
    bool operator==(const Lord&) const = default;
};

struct Prize {
    RewardList rewards;
    std::string title;
    FIELDS(rewards, title);
};

}  // namespace

TEST(FieldsTest, FieldsAreEqualAfterWritingAndReading) {
    Lord lord;
    lord.level = 12;
    lord.stable = {{"赤兔", 9}, {"", 1}};
    lord.lent = {{-3, {"a", 1}}, {40, {}}};
    lord.marks = {{"wins", {1, 2}}, {"none", {}}};
    lord.moods = {{Mood::kAngry, 0.5}};
    lord.distances = {{{1, 2}, 30}};
    lord.guards[1].level = 8;
    // 9007199254740993 is 2^53 + 1. A double can't hold it, so a detour through floating point
    // would change it to 9007199254740992.
    lord.friends = {9007199254740993, 2};
    lord.title = {3, "12"};
    lord.drops = {{1, 2, 3}};
    lord.steed = Horse{"b", 2};
    lord.rank.reset();
    lord.mood = Mood::kAngry;
    lord.isAway = true;
    lord.spouse = 77;
    lord.other = {{"x", {1, "y"}}};
    const std::string text = writeFields(lord).dump();
    Lord again;
    FieldReader("the lord", true).read(nlohmann::json::parse(text), again);
    EXPECT_EQ(again, lord) << text << "\n" << writeFields(again);
    EXPECT_NE(text.find(R"("married_to":77)"), std::string::npos) << text;
}

// The arguments of a dialog can be an object, or only the value of the first argument.
TEST(FieldsTest, DialogArgumentsAreReadFromObjectOrSingleValue) {
    for (const char* text : {R"({"rewards": [[101, 5]], "title": "a", "unknown": 1})", R"({"rewards": [101, 5]})",
                             R"([{"id": 101, "count": 5}])", "[[101, 5]]", "[101, 5]"}) {
        Prize prize;
        FieldReader("Prize").readArguments(nlohmann::json::parse(text), prize);
        // An assertion rather than an expectation, because the next lines access the first
        // element.
        ASSERT_EQ(prize.rewards.size(), 1u) << text;
        EXPECT_EQ(prize.rewards[0].id, 101) << text;
        EXPECT_EQ(prize.rewards[0].count, 5) << text;
    }
}
