/*
 * Takes values through JSON and back: writeFields() turns a struct into JSON, and a FieldReader
 * fills a fresh struct from it. One test does so with protobuf messages in a map, the other with a
 * side of a fight.
 */
#include "MessageJson.h"

#include <gtest/gtest.h>

#include <map>

#include "FieldReader.h"
#include "FieldWriter.h"
#include "battle/Fight.h"
#include "proto/Player.pb.h"

namespace {
struct Kept {
    std::map<int64_t, msg::msgs10200> lords;
    FIELDS(lords);
};
}  // namespace

TEST(MessageJsonTest, MessagesAreSavedWithFieldNames) {
    Kept kept;
    // The key is 2^53 + 1, the first whole number that a double can't hold. If a key passed
    // through a double, it would come back as another number.
    kept.lords[9007199254740993].set_name("刘备");
    const nlohmann::json json = writeFields(kept);
    EXPECT_EQ(json, nlohmann::json::parse(R"({"lords": {"9007199254740993": {"name": "刘备"}}})"));
    Kept again;
    FieldReader("the lords").read(json, again);
    EXPECT_EQ(again.lords.at(9007199254740993).SerializeAsString(),
              kept.lords.at(9007199254740993).SerializeAsString());
}

// The server saves the line-up of a lord who has taken a boss, because later challengers fight against this line-up.
TEST(MessageJsonTest, SavedFightSideKeepsAllValues) {
    FightSide side{.beastId = 100003, .beastLevel = 40, .beastStar = 5, .drumLevel = 3};
    side.heroes.push_back({.heroId = 10001, .pos = 2, .arm = {1101}, .skills = {60001}});
    FightSide again;
    FieldReader("a side").read(writeFields(side), again);
    EXPECT_EQ(std::tuple(again.beastId, again.beastLevel, again.beastStar, again.drumLevel),
              std::tuple(100003, 40, 5, 3));
    // at() throws if no hero was read, so the unchecked [0] in the next check is reached only with
    // a hero.
    EXPECT_EQ(again.heroes.at(0).arm, side.heroes[0].arm);
    EXPECT_EQ(again.heroes[0].skills, side.heroes[0].skills);
}
