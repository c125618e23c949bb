/*
 * Checks how a pushed path such as "hero.cards.3.level" changes the data of the manager that is
 * registered under its first part. HeroData keeps its data in plain JSON, so the tests can compare
 * the result directly, and it records the old value it is told about. If its callback returns
 * false, the change goes out as an event instead.
 */
#include "Unused/MessageConvertor.h"

#include <nlohmann/json.hpp>

#include "Net/CommonDataChange.h"
#include "support/GameTest.h"

namespace {
struct HeroData final : DataManager {
    HeroData() : DataManager("hero") {}
    Json* getData() override { return data.is_null() ? nullptr : &data; }
    void loadData(const Json& record) override { data = record; }
    bool callMsgOnDataUpdate(const Path&, const Json&, const Json& old) override {
        oldValue = old;
        return takes;
    }
    Json data = Json::object(), oldValue;
    bool takes = true;
};
}  // namespace

TEST_F(GameTest, DataPushChangesNestedField) {
    HeroData hero;
    MessageConvertor::common_data_multi("hero.cards.3.level", {.number = 5});
    // Missing levels are created as objects, so the 3 becomes a text key here and not a position
    // in an array.
    EXPECT_EQ(hero.data, (DataManager::Json{{"cards", {{"3", {{"level", 5}}}}}}));
    MessageConvertor::common_data_multi("hero.cards", {.table = "{1, 2, {on = true}}"});
    EXPECT_EQ(hero.data["cards"], (DataManager::Json{1, 2, {{"on", true}}}));
    // Positions in a path start at 1: "2" replaces the element at index 1, whose old value was 2.
    MessageConvertor::common_data_multi("hero.cards.2", {.number = 9});
    EXPECT_EQ(hero.oldValue, 2);
    EXPECT_EQ(hero.data["cards"][1], 9);

    MessageConvertor::common_typedata_multi("hero", {{"hero", {{"cards", 1}}}});
    EXPECT_EQ(hero.data, (DataManager::Json{{"cards", 1}}));
    MessageConvertor::common_typedata_multi("hero.name.first", {{"hero", {{"name", {{"first", "备"}}}}}});
    EXPECT_EQ(hero.data["name"]["first"], "备");
}

TEST_F(GameTest, UnhandledDataChangeSendsEventInNextFrame) {
    HeroData hero;
    hero.takes = false;
    std::vector<std::string> heard;
    struct Hearer : Listener {
    } listener;
    listener.listen(Event<CommonDataChange>{"common_data_hero"},
                    [&](const CommonDataChange& change) { heard = change.fieldList; });
    MessageConvertor::common_data_multi("hero.a.b", {.str = "x"});
    // The event must not be sent within the push itself. Its field list holds the path without the
    // manager's name.
    EXPECT_TRUE(heard.empty());
    frame();
    EXPECT_EQ(heard, (std::vector<std::string>{"a", "b"}));
}

TEST_F(GameTest, InvalidDataPushIsReportedAndIgnored) {
    auto& errors = expectErrors();
    HeroData hero;
    MessageConvertor::common_data_multi("hero.a", {.table = "os.exit()"});
    MessageConvertor::common_typedata_multi("hero.a", {{"other", 1}});
    MessageConvertor::common_data_multi("unknown.a", {.number = 1});
    MessageConvertor::common_data_multi("hero", {.number = 1});
    // Four bad pushes lead to just two reports, and the data stays empty.
    EXPECT_EQ(errors.size(), 2u);
    EXPECT_TRUE(hero.data.empty());
}
