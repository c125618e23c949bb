/*
 * Writes a map of messages to JSON, reads it back and checks both the text and the result.
 */
#include "MessageJson.h"

#include <gtest/gtest.h>

#include <map>

#include "FieldReader.h"
#include "FieldWriter.h"
#include "proto/Player.pb.h"

namespace {
struct Kept {
    std::map<int64_t, msg::msgs10200> lords;
    FIELDS(lords);
};
}  // namespace

TEST(MessageJsonTest, MessagesAreKeptByTheNamesOfTheirFields) {
    Kept kept;
    // The key is 2^53 + 1, which a double can't hold, so it would change on any way through a
    // floating-point number.
    kept.lords[9007199254740993].set_name("刘备");
    const nlohmann::json json = writeFields(kept);
    EXPECT_EQ(json, nlohmann::json::parse(R"({"lords": {"9007199254740993": {"name": "刘备"}}})"));
    Kept again;
    FieldReader("the lords").read(json, again);
    EXPECT_EQ(again.lords.at(9007199254740993).SerializeAsString(),
              kept.lords.at(9007199254740993).SerializeAsString());
}
