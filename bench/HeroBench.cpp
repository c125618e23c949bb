/*
 * Measures how the hero list and a bonus for all heroes behave with many heroes, either against
 * fewer heroes or against a fixed time. A Roster puts an enlarged hero table in front of the
 * game's own and restarts the game to make it count. Its own() then gives the player the wanted
 * number of heroes, which the measured functions work on. The lambdas share the Roster, since its
 * destructor takes the table away again.
 */
#include <chrono>
#include <filesystem>
#include <nlohmann/json.hpp>
#include <thread>

#include "Bench.h"
#include "GameScene.h"
#include "Hero/HeroListPanel.h"
#include "Hero/HeroManager.h"
#include "Net/Socket.h"
#include "platform/Application.h"
#include "platform/Files.h"
#include "platform/ScrollView.h"
#include "platform/Theme.h"
#include "proto/Hero.pb.h"
#include "shared/battle/AttrType.h"
#include "shared/heroes/HeroTables.h"

// A bonus of the lord changes all his heroes, and players get more and more heroes. These benchmarks measure whether
// the client stays fast.

namespace {

// A game with many heroes. If the table contains fewer, copies of its rows are added.
class Roster {
public:
    explicit Roster(int max) : m_paths(Files::searchPaths()) {
        nlohmann::json table = nlohmann::json::parse(*Files::read("tables/HeroConfig.json"));
        auto& rows = table["rows"];
        rows.erase(0);  // the city wall, which is no hero
        // Copies rows from the front until there are `max`, and gives each copy a new id so that
        // no id appears twice. A table of 200 rows and a `max` of 300 would give copies of rows 0
        // to 99 with the ids 15000 to 15099.
        for (size_t i = 0; rows.size() < static_cast<size_t>(max); ++i) {
            rows.push_back(rows[i]);
            rows.back()["hero_id"] = kFirstCopy + static_cast<int>(i);
        }
        std::filesystem::create_directories(m_folder / "tables");
        Files::saveRecord(std::filesystem::absolute(m_folder / "tables/HeroConfig.json").string(), table);
        std::vector<std::string> paths = m_paths;
        // The folder goes first, so that its table is found before the original one.
        paths.insert(paths.begin(), m_folder.string());
        restart(paths);
    }
    ~Roster() {
        // The game must return to the old paths before the folder they replace is deleted.
        restart(m_paths);
        std::filesystem::remove_all(m_folder);
    }
    // A copy would restart the game and delete the folder a second time.
    Roster(const Roster&) = delete;
    Roster& operator=(const Roster&) = delete;

    // Starts the game afresh, so heroes of an earlier round don't add up with the new ones.
    // `count` must not exceed the rows of the table, because hero i takes its type from row i.
    void own(size_t count) {
        restart(Files::searchPaths());
        msg::msgs10400 message;
        for (size_t i = 0; i < count; ++i) {
            msg::msghero& hero = *message.add_hero_list();
            hero.set_id(7000000 + static_cast<int64_t>(i));
            hero.set_type_id(HeroConfig::rows()[i].id);
            hero.set_level(60);
            hero.set_starlv(12);
            hero.set_force_type(1);
        }
        EventDispatcher::instance().dispatcher(10400, message);
        switchScene("GameScene");
        Application::instance().frame(0);
    }

private:
    // Must lie above the ids in the table, or a copy would share its id with a real hero.
    static constexpr int kFirstCopy = 15000;

    // Takes the paths by value: own() passes the current ones, and this copy stays the same
    // whatever the restart does to them.
    static void restart(std::vector<std::string> paths) {
        Application::instance().restart();
        Files::setSearchPaths(std::move(paths));
        Application::instance().frame(0);
    }

    const std::vector<std::string> m_paths;
    // The name is fixed, so two Rosters must not exist at the same time. The first to go would
    // delete the table of the other.
    const std::filesystem::path m_folder = std::filesystem::temp_directory_path() / "warlords-bench";
};

// Changes a bonus of all heroes, so that their fight power is computed again.
void changeBonus() {
    static bool isUp = false;
    isUp = !isUp;
    // Created only once, but its function reads isUp at each call. So the first change gives 100
    // and 500, the second 50 and 250, and no update repeats the values of the one before.
    static const HeroSource prestige({.give = [](const Hero&) {
        return AttributeMap{{AttrType::kPower, isUp ? 100 : 50}, {AttrType::kMaxHp, isUp ? 500 : 250}};
    }});
    HeroManager::instance().update(prestige);
}

void changeBonus(int times) {
    for (int i = 0; i < times; ++i) changeBonus();
}

// Opens the list of heroes and waits until its first page is complete.
void openHeroList() {
    constexpr int kFrames = 40;
    g_scene->openDialog<HeroListPanel>();
    for (int i = 0; i < kFrames; ++i) Application::instance().frame(1 / 60.f);
}

}  // namespace

// Both sides run the same function. Only the unmeasured preparation differs, which restarts the
// game with 300 or 30 heroes before each round.
BENCH(openingTheHeroList) {
    auto roster = std::make_shared<Roster>(300);
    return {.name = "opening the list of 300 heroes, against 30",
            .limit = 1.3,
            .ours = openHeroList,
            .bare = openHeroList,
            .beforeOurs = [roster] { roster->own(300); },
            .beforeBare = [roster] { roster->own(30); }};
}

// Scrolling shows hero cards that have not been drawn before.
BENCH(scrollingTheHeroList) {
    constexpr int kFrames = 30;
    auto roster = std::make_shared<Roster>(150);
    // The limit of 1 means that 30 frames must take no longer than 30 * 16667 microseconds, about
    // half a second.
    return {.name = "scrolling through 150 heroes, against the frames' time",
            .limit = 1,
            .ours =
                [] {
                    // Relies on the list that beforeOurs has opened.
                    auto& list = g_scene->getDialog<HeroListPanel>()->need<ScrollView>("heroList");
                    for (int i = 0; i < kFrames; ++i) {
                        list.onWheel(-1);
                        Application::instance().frame(1 / 60.f);
                    }
                },
            .bare = [] { std::this_thread::sleep_for(std::chrono::microseconds(kFrames * 16667)); },
            .beforeOurs =
                [roster] {
                    roster->own(150);
                    Theme::removeUnused();
                    openHeroList();
                }};
}

// Both functions update 6000 heroes in all: 20 times 300, and 200 times 30.
BENCH(bonusForManyHeroes) {
    auto roster = std::make_shared<Roster>(300);
    return {.name = "a bonus for one of 300 heroes, against 30",
            .limit = 1.3,
            .ours = [] { changeBonus(20); },
            .bare = [] { changeBonus(200); },
            .beforeOurs = [roster] { roster->own(300); },
            .beforeBare = [roster] { roster->own(30); }};
}

BENCH(bonusInAFrame) {
    auto roster = std::make_shared<Roster>(300);
    roster->own(300);
    // The limit allows a tenth of a frame, about 1.7 milliseconds. `ours` captures the roster only
    // to keep it alive, since its destructor would restart the game.
    return {.name = "a bonus for 300 heroes, against a frame's time",
            .limit = 0.1,
            .ours = [roster] { changeBonus(); },
            .bare = [] { std::this_thread::sleep_for(std::chrono::microseconds(16667)); }};
}
