#include "States.h"

#include <gtest/gtest.h>

#include <set>

#include "Util/FindIn.h"

namespace {

std::set<int> g_rows;  // the ids that the tables have today

struct Stable {
    struct Horse {
        int id = 0;
        int breed = 0;  // a row, or a negative row if fitTables() removes the horse instead of replacing its breed
        int level = 1;
        FIELDS(id, breed, level);
    };
    std::vector<Horse> horses;
    std::map<int, int> saddles;  // number by row
    int rank = 0;
    SAVED_AS("Stable", horses, saddles, rank);
    void fitTables() {
        std::erase_if(horses, [](const Horse& horse) { return horse.breed < 0 && !g_rows.contains(-horse.breed); });
        for (Horse& horse : horses) {
            if (horse.breed > 0 && !g_rows.contains(horse.breed)) horse.breed = *g_rows.begin();
        }
        std::erase_if(saddles, [](const auto& saddle) { return !g_rows.contains(saddle.first); });
        if (!g_rows.contains(rank)) rank = *g_rows.begin();
    }
};

}  // namespace

// Stores a state in a map instead of the database, and lets the tables change between two evenings.
class StatesTest : public testing::Test {
protected:
    // Loads the state with these rows, lets the player do something and saves twice. Returns how often the state was
    // written.
    int play(std::set<int> rows, const std::function<void(Stable&)>& work) {
        g_rows = std::move(rows);
        States states([this](const std::string& name) { return valueIn(m_database, name); });
        int written = 0;
        for (const bool isFirst : {true, false}) {
            Stable& stable = states.get<Stable>();
            if (isFirst) work(stable);
            for (const States::Change& change : states.changes()) {
                m_database[change.name] = nlohmann::json::parse(change.json);
                ++written;
            }
            states.confirmSaved();
        }
        return written;
    }
    void expect(const Stable& expected) {
        play(kAll, [&](const Stable& stable) {
            EXPECT_EQ(writeFields(stable), writeFields(expected)) << "after all rows are back";
        });
    }
    const std::set<int> kAll{1, 2, 3, 4, 5};
    const Stable kStable{
        .horses = {{1, 2}, {2, 3}, {3, -2}, {4, 2}}, .saddles = {{2, 20}, {3, 30}, {4, 40}}, .rank = 2};

    void SetUp() override {
        play(kAll, [this](Stable& stable) { stable = kStable; });
    }

private:
    std::map<std::string, nlohmann::json> m_database;
};

TEST_F(StatesTest, StateIsNotWrittenIfOnlyTablesHaveChanged) {
    EXPECT_EQ(play({1, 3}, [](const Stable& stable) { EXPECT_EQ(stable.saddles.size(), 1); }), 0);
    expect(kStable);
}

TEST_F(StatesTest, EveningWithoutRowsChangesOnlyWhatPlayerChanges) {
    Stable expected = kStable;
    const auto written = play({1, 3, 4}, [](Stable& stable) {
        EXPECT_EQ(writeFields(stable.horses), writeFields(std::vector<Stable::Horse>{{1, 1}, {2, 3}, {4, 1}}));
        stable.horses[0].level = 7;  // a horse that the tables have replaced
        stable.horses.pop_back();    // sold, also replaced
        stable.horses.push_back({5, 3});
        stable.saddles.erase(3);  // used up
        stable.saddles[4] = 41;
    });
    EXPECT_EQ(written, 1);
    expected.horses = {{1, 2, 7}, {2, 3}, {5, 3}, {3, -2}};
    expected.saddles = {{2, 20}, {4, 41}};
    expect(expected);

    // On the next evening, other rows are missing.
    play({2, 5}, [](Stable& stable) {
        EXPECT_EQ(stable.saddles.size(), 1);
        stable.saddles[4] = 1;  // new ones, while the old ones are hidden
        stable.rank = 5;
    });
    expected.saddles[4] = 1;
    expected.rank = 5;
    expect(expected);
}
