/*
 * Saves a small world to files, empties the memory, loads it again and compares what the lord
 * finds with what he had. The fixture points Files at a folder of its own and enters a role under
 * the account "keeping". The tests change that role through commands, and startAnew() saves,
 * empties, loads and enters once more. One test edits the saved text between the two runs, and the
 * last feeds States directly, without files.
 */
#include "Keeping.h"

#include <filesystem>

#include "StandinTest.h"
#include "activities/Missions.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "platform/Files.h"

namespace {
// Wants a list of pairs and is given a plain string below, so reading it fails.
struct Broken {
    std::vector<std::pair<int, int>> values;
    FIELDS(values);
};
struct Sound {
    int value = 0;
    FIELDS(value);
};
}  // namespace

// A world of its own folder, which ends and begins again.
class KeepingTest : public StandinTest {
protected:
    // The process id in the name keeps runs side by side out of each other's folder.
    KeepingTest() : folder(std::filesystem::temp_directory_path() / ("keeping-" + std::to_string(getpid()))) {
        Files::setWritablePath(folder);
        auto role = std::make_shared<Role>(player.role());
        role->id = kLord;
        role->info.set_name("刘玄德");
        // This replaces whatever accounts there were, so "keeping" is the one account that a save
        // can find.
        World::instance().accounts = {{"keeping", {"keeping", "hash", {role}}}};
        player.enter(role);
        RoleRule::runLogin(player);
    }
    ~KeepingTest() override {
        World::instance().accounts.erase("keeping");
        World::instance().states = {};
        Files::setWritablePath(before);
        std::filesystem::remove_all(folder);
    }
    void startAnew() {
        Keeping::save();
        // Accounts and states both have to go before the load. Otherwise what is still in memory
        // could pass for what was read from the files.
        World::instance().accounts.clear();
        World::instance().states = {};
        Keeping::load();
        // The player still holds the role from before the load, so he has to enter with the one
        // that was read.
        player.enter(World::instance().accounts.at("keeping").roles.at(0));
    }

    static constexpr int64_t kLord = 100777;
    // Members are set before the constructor's body runs, so this still holds the path from before
    // setWritablePath().
    std::string before = Files::writablePath();
    std::filesystem::path folder;
};

// All that features keep is written in a form that they read again.
TEST_F(KeepingTest, ALordFindsEverythingAgain) {
    command("heroes 60 10");
    command("give 1001 7");
    command("recharge 1");
    command("stages 5 3");
    player.role().states.getAll();
    const int64_t count = countOf(player, 1001);
    const std::string states = player.role().states.write().dump(1);
    startAnew();
    player.role().states.getAll();
    EXPECT_EQ(player.role().states.write().dump(1), states);
    EXPECT_EQ(player.role().info.name(), "刘玄德");
    EXPECT_EQ(countOf(player, 1001), count);
    EXPECT_EQ(heroesOf(player)[0].level(), 60);
}

TEST_F(KeepingTest, LegionsAndTheServersAgeStay) {
    LegionState& legion = allLegions().begin()->second;
    join(legion, {.id = kLord, .name = "刘玄德"});
    legion.funds = 12345;
    const int64_t opened = World::instance().openTime;
    World::instance().openTime = 0;
    startAnew();
    // The legion is looked up again through the player, because the reference above was taken
    // before the states were emptied.
    ASSERT_TRUE(legionOf(player));
    EXPECT_EQ(legionOf(player)->funds, 12345);
    EXPECT_EQ(World::instance().openTime = opened, opened);
}

// Designers take missions away between two runs.
TEST_F(KeepingTest, AClaimedMissionMayBeGoneFromItsTable) {
    constexpr int kMerit = 7, kGone = 19999;
    command("finish 7 11001");
    ask<msg::msgc11902>("type: 7 id: 11001");
    Keeping::save();
    const std::string file = "Server/lord-" + std::to_string(kLord) + ".json";
    std::string lord = Files::loadRecord(file).dump();
    // Both numbers have five digits and the new one doesn't contain the old, so the search can go
    // on from the same place and comes to an end.
    for (size_t at = lord.find("11001"); at != std::string::npos; at = lord.find("11001", at))
        lord.replace(at, 5, std::to_string(kGone));
    Files::saveRecord(file, Files::parse(lord));
    World::instance().accounts.clear();
    Keeping::load();
    player.enter(World::instance().accounts.at("keeping").roles.at(0));
    // The claim now names a mission that the table lacks, so it is dropped on loading. Mission
    // 11001 itself has lost its progress to the renaming and starts again at 0.
    EXPECT_TRUE(claimedMissions(player, kMerit).empty());
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 7"), "id: 11001 num: 0"));
}

TEST_F(KeepingTest, WhatCantBeReadBeginsAnewAlone) {
    States states;
    states.read({{"Broken", {{"values", "x"}}}, {"Sound", {{"value", 3}}}, {"Unknown", 4}});
    // A value of the wrong kind leaves its own state empty and doesn't stop the others: Sound
    // still gets its 3.
    EXPECT_TRUE(states.get<Broken>().values.empty());
    EXPECT_EQ(states.get<Sound>().value, 3);
    EXPECT_EQ(states.write()["Unknown"], 4) << "of a feature that is away for now";
}
