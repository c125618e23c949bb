#include "Storage.h"

#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <csignal>
#include <filesystem>
#include <fstream>
#include <set>

#include "Database.h"
#include "ServerTest.h"
#include "Util/FindIn.h"
#include "activities/Activities.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "platform/Clock.h"
#include "platform/Files.h"
#include "proto/Achievement.pb.h"
#include "proto/Chat.pb.h"
#include "proto/Copy.pb.h"
#include "proto/DailyCopy.pb.h"
#include "proto/Drum.pb.h"
#include "proto/Hero.pb.h"
#include "proto/KingWarSignUp.pb.h"
#include "proto/LegionMap.pb.h"
#include "proto/Map.pb.h"
#include "proto/Match.pb.h"
#include "proto/RescueMap.pb.h"
#include "proto/SuperCompete.pb.h"
#include "proto/type2.pb.h"
#include "shared/activities/AchieveTables.h"
#include "shared/heroes/HeroTables.h"
#include "shared/items/ItemConfig.h"
#include "support/OwnFiles.h"
#include "war/LegionWar.h"
#include "war/OwnRealm.h"
#include "war/RescueWar.h"
#include "war/Wars.h"

namespace fs = std::filesystem;

namespace {
struct Broken {
    std::vector<std::pair<int, int>> values;
    SAVED_AS("Broken", values);
};
struct Sound {
    int value = 0;
    SAVED_AS("Sound", value);
};
struct Skirmish {
    int64_t lord = 0;
    int lasts = 0;
    static std::string savedName() { return "Skirmishes"; }
    bool has(int64_t role) const { return role == lord; }
    int64_t next(int64_t after) const { return lasts == 0 ? kNever : after + 1; }
    void tick() { --lasts; }
    FIELDS(lord, lasts);
};
// Limits the size of each file. This has the same effect as a full disk.
class SmallDisk {
public:
    explicit SmallDisk(rlim_t bytes) {
        getrlimit(RLIMIT_FSIZE, &m_before);
        std::signal(SIGXFSZ, SIG_IGN);
        const rlimit small{.rlim_cur = bytes, .rlim_max = m_before.rlim_max};
        setrlimit(RLIMIT_FSIZE, &small);
    }
    ~SmallDisk() { setrlimit(RLIMIT_FSIZE, &m_before); }

private:
    rlimit m_before{};
};
// The database worlds/2026-12-27.db lists this migration as done. The server refuses a database with a migration that
// it doesn't know, so this one must remain.
const Migration sound("2026-12-01 a test", [](Migration::States& saved) {
    if (const auto old = saved.extract("Sounds"))
        saved["Sound"] = {{"value", std::stoi(old.mapped()["text"].get<std::string>())}};
});
}  // namespace

// Stores the world in a temporary folder, and restarts the server within a test.
class StorageTest : public ServerTest {
protected:
    StorageTest() : folder(fs::temp_directory_path() / ("a lord's storage-" + std::to_string(getpid()))) {
        fs::remove_all(folder);
        Files::setWritablePath(folder);
        begin();
        auto role = std::make_shared<Role>(player.role());
        role->id = kLord;
        role->info.set_name("刘玄德");
        World::instance().accounts["dev"] = {"dev", "hash", {role}};
        player.enter(role);
        RoleRule::runLogin(player);
    }
    ~StorageTest() override {
        end();
        Files::setWritablePath(before);
        fs::remove_all(folder);
    }
    static void end() {
        Storage::close();
        World::instance().accounts.clear();
        World::instance().states = {};
    }
    void begin() {
        end();
        const int64_t shift = World::instance().shift(), opened = World::instance().openTime;
        ASSERT_EQ(Storage::open(), Storage::Start::kBegun);
        World::instance().setShift(shift);
        World::instance().openTime = opened;
    }
    void comeBack() { player.enter(World::instance().accounts.at("dev").roles.at(0)); }
    void startAnew() {
        Storage::save();
        begin();
        comeBack();
    }
    fs::path file(const std::string& name) const { return folder / "Server" / name; }
    // Changes the database as another program could do while the server is off.
    void change(const std::string& sql) { Database(file("world.db")).run(sql.c_str()); }
    bool wasToldUnsaved() const {
        return std::ranges::any_of(player.texts,
                                   [](const std::string& text) { return has(text, "channel: 4 type: 2"); });
    }

    static constexpr int64_t kLord = 100777;
    std::string before = Files::writablePath();
    fs::path folder;
};

// Each feature must be able to read the states that it has written.
TEST_F(StorageTest, AllStatesOfLordAreRestored) {
    command("heroes 60 10");
    command("give 1001 7");
    command("recharge 1");
    command("stages 5 3");
    player.role().states.getAll();
    const int64_t count = countOf(player, 1001);
    const auto states = player.role().states.write();
    startAnew();
    player.role().states.getAll();
    for (const auto& [name, state] : player.role().states.write()) EXPECT_EQ(state, states.at(name)) << name;
    EXPECT_EQ(player.role().info.name(), "刘玄德");
    EXPECT_EQ(countOf(player, 1001), count);
    EXPECT_EQ(heroesOf(player)[0].level(), 60);
}

TEST_F(StorageTest, LegionsAndReportNumbersAreRestored) {
    LegionState& legion = allLegions().begin()->second;
    join(legion, {.id = kLord, .name = "刘玄德"});
    legion.funds = 12345;
    const auto numberOf = [] { return fight(sideOf(lords()[0]), sideOf(lords()[1])).id(); };
    const int64_t last = numberOf();
    startAnew();
    ASSERT_TRUE(legionOf(player));
    EXPECT_EQ(legionOf(player)->funds, 12345);
    EXPECT_EQ(numberOf(), last + 1);
}

TEST_F(StorageTest, LineUpForDrillGroundIsSentAfterRestart) {
    command("heroes 30 6");
    const std::string lineUp = ask<msg::msgc12508>(cards());
    startAnew();
    ask<msg::msgc12516>();
    EXPECT_TRUE(player.hasReceived(lineUp)) << lineUp;
}

// Missions can be removed from the tables between two runs of the server.
TEST_F(StorageTest, RemovedMissionIsNoLongerCountedAsClaimed) {
    command("finish 7 11001");
    ask<msg::msgc11902>("type: 7 id: 11001");
    Storage::save();
    end();
    change("UPDATE state SET value = replace(value, '11001', '19999') WHERE lord > 0");
    begin();
    comeBack();
    EXPECT_TRUE(claimedMissions(player, AchieveType::kGongXun).empty());
    EXPECT_TRUE(has(ask<msg::msgc11900>("type: 7"), "id: 11001 num: 0"));
}

TEST_F(StorageTest, UnreadableStateIsResetAndSetAside) {
    player.role().state<Broken>().values = {{1, 2}};
    player.role().state<Sound>().value = 3;
    Storage::save();
    end();
    change("UPDATE state SET value = '{\"values\": \"x\"}' WHERE name = 'Broken'");
    change("INSERT INTO state VALUES (100777, 'OfAFeatureThatIsAway', '4')");
    begin();
    comeBack();
    EXPECT_TRUE(player.role().state<Broken>().values.empty());
    EXPECT_EQ(player.role().state<Sound>().value, 3);
    player.role().state<Broken>().values = {{5, 6}};
    startAnew();
    EXPECT_EQ(player.role().state<Broken>().values.size(), 1);
    end();
    Database world(file("world.db"));
    EXPECT_EQ(world.rows("SELECT value FROM unread").at(0)[0], "{\"values\": \"x\"}");
    EXPECT_EQ(world.rows("SELECT value FROM state WHERE name = 'OfAFeatureThatIsAway'").at(0)[0], "4");
}

// Each war has its own row in the database. If a row can't be read, only this war is lost. A war that has been deleted
// leaves no row.
TEST_F(StorageTest, UnreadableWarDoesNotAffectOtherWars) {
    const auto lastsFor = [](int64_t lord) {
        const Skirmish* war = wars<Skirmish>().of(lord);
        return war ? war->lasts : -1;
    };
    for (const int lord : {1, 2, 3}) wars<Skirmish>().begin(std::make_shared<Skirmish>(Skirmish{lord, lord * 10}));
    wars<Skirmish>().tick();
    EXPECT_EQ(lastsFor(3), 29);
    Storage::save();
    end();
    change("UPDATE state SET value = '{\"lasts\": \"x\"}' WHERE name = 'Skirmishes 2'");
    begin();
    EXPECT_EQ(lastsFor(2), -1);
    for (int second = 0; second < 15; ++second) wars<Skirmish>().tick();
    EXPECT_EQ(lastsFor(1), 0);
    EXPECT_EQ(lastsFor(3), 14);
    wars<Skirmish>().end([](const Skirmish& war) { return war.lasts == 0; });
    startAnew();
    EXPECT_EQ(lastsFor(1), -1);
    EXPECT_EQ(lastsFor(3), 14);
    end();
    EXPECT_EQ(Database(file("world.db")).rows("SELECT 1 FROM state WHERE name LIKE 'Skirmishes %'").size(), 1);
}

TEST_F(StorageTest, DamagedWorldIsSetAside) {
    Storage::save();
    end();
    fs::remove(file("world.copy"));
    fs::resize_file(file("world.db"), fs::file_size(file("world.db")) / 2);
    begin();
    EXPECT_TRUE(World::instance().accounts.empty());
    const auto isAside = [](const auto& entry) { return entry.path().extension() == ".damaged"; };
    EXPECT_EQ(std::ranges::count_if(fs::directory_iterator(file("")), isAside), 1);
}

// If the server started with an empty world instead, the player would think that his lord is lost.
TEST_F(StorageTest, WorldThatCannotBeOpenedStaysUnchanged) {
    Storage::save();
    const auto expectRefusal = [](const std::string& reason) {
        end();
        try {
            Storage::open();
            ADD_FAILURE() << "the server has started; expected: " << reason;
        } catch (const std::exception& fault) {
            EXPECT_TRUE(has(fault.what(), reason));
        }
        end();
    };
    end();
    change("INSERT INTO reform VALUES ('2199-01-01 flying horses')");
    expectRefusal("2199-01-01 flying horses");
    change("DELETE FROM reform WHERE name LIKE '2199%'");
    {
        const SmallDisk full(0);
        expectRefusal("File too large");
    }
    begin();
    comeBack();
    EXPECT_EQ(player.role().info.name(), "刘玄德");
}

// Each page of the file is damaged once, and some pages also while the server is running.
TEST_F(StorageTest, DamagedPageLosesNoData) {
    constexpr size_t kPage = 4096;
    command("give 1001 7");
    const int64_t count = countOf(player, 1001);
    startAnew();
    end();
    const fs::path whole = folder / "whole";
    fs::copy(file(""), whole);
    const auto damage = [this](size_t page) {
        std::fstream world(file("world.db"), std::ios::in | std::ios::out | std::ios::binary);
        world.seekp(static_cast<std::streamoff>(page * kPage));
        world << std::string(kPage, page % 2 ? '\0' : 'x');
    };
    const auto expectAll = [&] {
        ASSERT_TRUE(World::instance().accounts.contains("dev"));
        comeBack();
        EXPECT_EQ(player.role().info.name(), "刘玄德");
        EXPECT_EQ(countOf(player, 1001), count);
    };
    for (size_t page = 0; page < fs::file_size(whole / "world.db") / kPage; ++page) {
        SCOPED_TRACE(page);
        end();
        fs::remove_all(file(""));
        fs::copy(whole, file(""));
        damage(page);
        begin();
        expectAll();
        Storage::save();
        const char* letter = "SELECT 1 FROM state WHERE name = 'Box' AND value LIKE '%存档恢复%'";
        EXPECT_EQ(Database(file("world.db")).rows(letter).size(), 1);
        if (page % 4 > 0) continue;
        damage(page);
        const int level = static_cast<int>(page) + 1;
        player.role().info.set_level(level);
        startAnew();
        expectAll();
        EXPECT_EQ(player.role().info.level(), level);
    }
}

// The file is damaged while the server is running. The server finds the damage when it checks the file before it stops.
TEST_F(StorageTest, DamageFoundAtServerEndLosesNoData) {
    startAnew();
    end();
    change("INSERT INTO state VALUES (0, 'Large', json_quote(hex(zeroblob(4000000))))");
    begin();
    comeBack();
    Storage::save();
    std::fstream world(file("world.db"), std::ios::in | std::ios::out | std::ios::binary);
    world.seekp(static_cast<std::streamoff>(fs::file_size(file("world.db")) / 2));
    world << std::string(8192, 'x') << std::flush;
    player.role().info.set_level(77);
    startAnew();
    EXPECT_EQ(player.role().info.level(), 77);
}

TEST_F(StorageTest, ServerSavesWhileAnotherProgramReads) {
    Storage::save();
    end();
    Database other(file("world.db"));
    other.run("BEGIN");
    EXPECT_EQ(other.rows("SELECT name FROM account").size(), 1);
    begin();
    comeBack();
    command("give 1001 7");
    const int64_t count = countOf(player, 1001);
    startAnew();
    EXPECT_EQ(countOf(player, 1001), count);
}

TEST_F(StorageTest, UnreadableItemDoesNotAffectOtherItems) {
    command("heroes 60 10");
    command("give 1001 7");
    const int64_t bad = uidOf(player, 1001), heroes = heroesOf(player).size();
    const size_t items = bagItems(player).size();
    Storage::save();
    end();
    change("UPDATE state SET value = json_set(value, '$.items." + std::to_string(bad) +
           ".num', 'x') WHERE name = 'Bag'");
    change("UPDATE state SET value = json_set(value, '$.list.hero_list[1].level', 'x') WHERE name = 'Heroes'");
    begin();
    comeBack();
    EXPECT_EQ(bagItems(player).size(), items - 1);
    EXPECT_EQ(countOf(player, 1001), 0);
    EXPECT_EQ(heroesOf(player).size(), heroes - 1);
}

// The next save must contain the changes that couldn't be saved.
TEST_F(StorageTest, PlayerIsWarnedWhenDiskIsFullAndLosesNothing) {
    Storage::save();
    int64_t count = 0;
    {
        const SmallDisk full(4096);
        command("give 1001 7");
        count = countOf(player, 1001);
        Storage::save();
    }
    player.texts.clear();
    pass(1);
    EXPECT_TRUE(wasToldUnsaved());
    startAnew();
    EXPECT_EQ(countOf(player, 1001), count);
}

TEST_F(StorageTest, SecondServerCannotOpenSameWorld) {
    const pid_t other = fork();
    if (other == 0) _exit(Storage::open() == Storage::Start::kTaken ? 0 : 1);
    int result = -1;
    waitpid(other, &result, 0);
    EXPECT_EQ(result, 0);
}

// The server is killed several times while a lord buys goods and while the purchases are saved. His diamonds and his
// goods must always match.
TEST_F(StorageTest, KilledServerKeepsPurchasesConsistent) {
    constexpr int kLives = 12, kGold = 1'000'000, kPrice = 20, kGoods = 1001;
    struct Purse {
        int64_t diamonds, goods;
    };
    const auto purse = [this] { return Purse{attrOf(player, PlayerAttr::diamond), countOf(player, kGoods)}; };
    setItems(Item::diamond, kGold);
    setItems(kGoods, 0);
    Storage::save();
    int64_t max = 0;
    for (int life = 0; life < kLives; ++life) {
        end();
        int pipes[2];
        ASSERT_EQ(pipe(pipes), 0);
        const pid_t server = fork();
        if (server == 0) {
            begin();
            comeBack();
            for (;;) {
                for (int i = 0; i < 3; ++i) {
                    spend(player, {{Item::diamond, kPrice}});
                    giveItems(player, {{kGoods, 1}});
                }
                Storage::save();
                const int64_t saved = purse().goods;
                if (write(pipes[1], &saved, sizeof saved) < 0) _exit(1);
            }
        }
        close(pipes[1]);
        int64_t saved = 0;
        for (int i = 0; i <= life % 4; ++i) ASSERT_EQ(read(pipes[0], &saved, sizeof saved), sizeof saved);
        usleep(static_cast<useconds_t>(life * 700));
        kill(server, SIGKILL);
        waitpid(server, nullptr, 0);
        for (int64_t more = 0; read(pipes[0], &more, sizeof more) == sizeof more;) saved = more;
        close(pipes[0]);
        begin();
        comeBack();
        const Purse now = purse();
        EXPECT_EQ(now.diamonds + now.goods * kPrice, kGold);
        EXPECT_GE(now.goods, saved);
        EXPECT_GT(now.goods, max);
        max = now.goods;
    }
}

// The server is killed during a match and a legion war. Afterwards the marches continue, and the silver for the match
// isn't lost.
TEST_F(StorageTest, KilledServerContinuesItsWars) {
    startAnew();
    command("post 1");
    command("war 1 4");
    Storage::save();
    end();
    int pipes[2];
    ASSERT_EQ(pipe(pipes), 0);
    const pid_t server = fork();
    if (server == 0) {
        begin();
        comeBack();
        ask<msg::msgc13000>();
        command("war_muster 1");
        ask<msg::msgc13009>("index: 1 from_city: 1 to_city: 3 res_type: 1");
        setItems(kSilver, 500);
        ask<msg::msgc11204>();
        command("world_fight");
        const msg::msgs11100 map = get<msg::msgs11100, msg::msgc11100>();
        ask<msg::msgc11107>("from_city_id: 33 to_city_id: 40 pos_list: 1 army_id_list: " +
                            std::to_string(findIn(map.city_list(), 33, &msg::msgcity::city_id)->army_list(0).id()));
        Storage::save();
        if (write(pipes[1], "!", 1) < 0) _exit(1);
        for (;;) pause();
    }
    char saved = 0;
    ASSERT_EQ(read(pipes[0], &saved, 1), 1);
    kill(server, SIGKILL);
    waitpid(server, nullptr, 0);
    close(pipes[0]);
    close(pipes[1]);
    begin();
    comeBack();
    RoleRule::runLogin(player);

    const auto match = [this] { return get<msg::msgs11100, msg::msgc11100>(); };
    const auto isMarching = [this] {
        const auto map = get<msg::msgs13000, msg::msgc13000>().map();
        const int64_t troop = map.geren().biandui_list(0).troop_id();
        return findIn(map.march_list(), troop, &msg::legionmarch::troop_id) != nullptr;
    };
    const auto isOwn = [](const msg::msgmapobject& march) { return march.owner_id() == kLord; };
    EXPECT_TRUE(std::ranges::any_of(match().object_list(), isOwn));
    EXPECT_TRUE(isMarching());
    EXPECT_EQ(countOf(player, kSilver), 0);
    pass(60);
    EXPECT_TRUE(std::ranges::none_of(match().object_list(), isOwn));
    EXPECT_EQ(findIn(match().city_list(), 40, &msg::msgcity::city_id)->fighting_state(), 1);
    pass(300);
    EXPECT_FALSE(isMarching());
    endRealm(player);
    EXPECT_EQ(countOf(player, kSilver), 500);
}

TEST_F(StorageTest, WarMapsAreRestored) {
    startAnew();
    command("post 1");
    const auto expectSame = [this](const std::function<std::string()>& map) {
        map();  // the reply to the first request isn't compared
        const std::string before = map();
        EXPECT_GT(before.size(), 1000);
        startAnew();
        EXPECT_EQ(map(), before);
    };
    ask<msg::msgc11204>();
    expectSame([this] { return ask<msg::msgc11100>(); });
    command("war 1 4");
    ask<msg::msgc13000>();
    command("war_muster 1");
    pass(100);
    expectSame([this] { return ask<msg::msgc13000>(); });
    command("war 3 4");
    ask<msg::msgc14000>();
    command("rescue_muster 1 2");
    pass(1000);
    expectSame([this] { return ask<msg::msgc14000>(); });
}

// In the first case, the match can't be read. In the second one, it was saved by an older version, which had a separate
// map for each player.
TEST_F(StorageTest, UnreadableMatchEndsAsDrawAndReturnsItems) {
    const std::vector<std::string> kChanges[] = {
        {"UPDATE state SET value = json_set(value, '$.m_towns', 'x') WHERE name = 'Realms 1'"},
        {"DELETE FROM state WHERE name LIKE 'Realms%'", "DELETE FROM reform WHERE name LIKE '%one map for all'",
         R"(UPDATE state SET value = '{"map": {"war": {"m_setup": {"copper": 500}}}}' WHERE name = 'OwnRealm')"}};
    for (const auto& changes : kChanges) {
        SCOPED_TRACE(changes.front());
        setItems(kSilver, 500);
        ask<msg::msgc11204>();
        Storage::save();
        end();
        for (const std::string& sql : changes) change(sql);
        begin();
        comeBack();
        clearReceived();
        RoleRule::runLogin(player);
        const auto result = std::ranges::find(player.names, "msgs11207");
        ASSERT_NE(result, player.names.end());
        EXPECT_TRUE(has(player.texts[static_cast<size_t>(result - player.names.begin())], "state: 3"));
        EXPECT_EQ(countOf(player, kSilver), 500);
        EXPECT_EQ(attrOf(player, PlayerAttr::map_id), 0);
    }
}

TEST_F(StorageTest, UnreadableLegionWarRestartsAndRefundsDiamonds) {
    startAnew();
    command("post 1");
    command("war 1 4");
    ask<msg::msgc13000>();
    setItems(Item::diamond, 5000);
    ask<msg::msgc13014>("city_id: 1");
    ask<msg::msgc13014>("city_id: 1");
    EXPECT_TRUE(has(gains(), "元宝 -"));
    const int64_t paid = 5000 - countOf(player, Item::diamond);
    ASSERT_GT(paid, 0);
    Storage::save();
    end();
    change("UPDATE state SET value = json_set(value, '$.m_cities', 'x') WHERE name = 'LegionWars 1'");
    begin();
    comeBack();
    RoleRule::runLogin(player);
    pass(1);
    EXPECT_EQ(lettersBrought("军团战返还", Item::diamond), paid);
    EXPECT_TRUE(has(ask<msg::msgc13000>(), "city_list")) << "the player can enter the war again";
}

// The new tables stay until the end of TearDown(), which loads the world again.
class StorageUpdateTest : public StorageTest {
protected:
    OwnFiles files;
};
// After the heroes have got other ids in the tables, a lord has as many heroes as before. Wars that the old heroes
// still fight are deleted, and new fights and wars begin with the new ones.
TEST_F(StorageUpdateTest, UnknownHeroesAreReplaced) {
    startAnew();
    command("post 1");
    command("war 1 4");
    ask<msg::msgc13000>();
    command("war 3 4");
    ask<msg::msgc14000>();
    ask<msg::msgc11204>();
    const auto isInWar = [this] {
        const int64_t id = player.role().id;
        return std::tuple(wars<Realm>().of(id) != nullptr, wars<LegionWar>().of(id) != nullptr,
                          wars<RescueWar>().of(id) != nullptr);
    };
    EXPECT_EQ(isInWar(), std::tuple(true, true, true));
    const int heroes = heroesOf(player).size();
    Storage::save();
    end();

    for (const char* table : {"tables/HeroConfig.json", "tables/BehaviorConfig.json"})
        files.replace(table, R"("hero_id": 10(\d{3}))", R"("hero_id": 30$1)");
    begin();
    comeBack();
    EXPECT_EQ(isInWar(), std::tuple(false, true, false)) << "the legion war is over, so its result stays";
    RoleRule::runLogin(player);
    std::set<int64_t> known;
    for (const msg::msghero& hero : heroesOf(player)) {
        if (HeroConfig::find(hero.type_id())) known.insert(hero.type_id());
    }
    EXPECT_EQ(std::ssize(known), heroes);
    EXPECT_TRUE(has(ask<msg::msgc10701>("copy_id: 1"), "win: true"));
    ask<msg::msgc11204>();
    for (const char* war : {"war 1 4", "war 3 4"}) {
        command(war);
        pass(1800);
    }
}

// The player goes on while some rows are missing, and the server is killed. When the rows are back, he runs the command
// that the server has printed.
TEST_F(StorageUpdateTest, PrintedCommandReturnsToWorldBeforeRowsWereMissing) {
    const auto start = [this] {
        testing::internal::CaptureStderr();
        begin();
        comeBack();
        return testing::internal::GetCapturedStderr();
    };
    const auto heroes = [this] { return get<msg::msgs10400, msg::msgc10400>().ShortDebugString(); };
    const std::string before = heroes();
    Storage::save();
    EXPECT_EQ(start(), "");
    end();
    files.replace("tables/HeroConfig.json", R"("hero_id": 10073)", R"("hero_id": 30073)");
    {
        const SmallDisk full(1 << 16);
        EXPECT_THROW(Storage::open(), std::exception) << "without a copy, the heroes would be lost";
        end();
    }
    const std::string told = start();
    EXPECT_TRUE(has(told, "HeroConfig 10073\n"));
    command("heroes 60 10");
    EXPECT_NE(heroes(), before);
    Storage::save();
    const fs::path journal = file("world.db-wal"), killed = folder / "killed";
    fs::copy(journal, killed);
    end();
    fs::copy(killed, journal);

    files.clear();
    const size_t command = told.rfind("\n(") + 1;
    EXPECT_EQ(std::system(told.substr(command).c_str()), 0) << told;
    EXPECT_EQ(start(), "");
    EXPECT_EQ(heroes(), before);
}

// Plays the first five minutes of a war or a match. Then the player is online without giving orders, or the server is
// off until a day after the end.
class LivedWar : public StorageTest {
public:
    void legionWar() {
        // An ordinary member, because the computer doesn't build while a player who may convert cities is active.
        command("post 5");
        command("war 1 4");
        ask<msg::msgc13000>();
        command("war_muster 1");
        command("war_points 700");
        command("war_fight");
    }
    void rescueWar() {
        command("war 3 4");
        ask<msg::msgc14000>();
        command("rescue_muster 1 3");
        command("rescue_kills 9000");
    }
    void emperorWar() {
        command("lead 1");
        command("war 2 4");
        ask<msg::msgc13528>();
        for (const int town : {60, 61, 62, 63}) command("world_town " + std::to_string(town));
    }
    void match() { ask<msg::msgc11204>(); }

    // Returns what the player has at the end: the results of his matches, and his mails.
    std::vector<std::string> live(void (LivedWar::*war)(), bool isThere) {
        constexpr int kMinute = 60, kFirst = 5, kLast = 180, kDay = 24 * 60;
        startAnew();
        command("post 1");
        command("heroes 60 5");
        (this->*war)();
        for (int minute = 0; minute < kFirst; ++minute) pass(kMinute);
        if (isThere) {
            for (int minute = kFirst; minute < kLast; ++minute) pass(kMinute);
            pass(kDay * kMinute);
        } else {
            startAnew();
            player.leave();
            World::instance().pass((kLast - kFirst + kDay) * kMinute);
            World::instance().runDueRules();
            comeBack();
        }
        std::vector<std::string> all;
        const auto matches = get<msg::msgs11214, msg::msgc11214>();
        for (const msg::msgmapresult& match : matches.result_list()) all.push_back(match.ShortDebugString());
        clearReceived();
        RoleRule::runLogin(player);
        const auto push = std::ranges::find(player.names, "msgs11001");
        msg::msgs11001 box;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(
            player.texts.at(static_cast<size_t>(push - player.names.begin())), &box));
        for (msg::msgmail& mail : *box.mutable_mail_list()) {
            // This gift depends on the time that the player was online.
            if (has(mail.text(), "在线礼包")) mail.clear_reward_list();
            // A player who is online on the map gets no mail about his defeat.
            if (has(mail.text(), "您已退出")) continue;
            mail.clear_id();
            all.push_back(mail.ShortDebugString());
        }
        return all;
    }

private:
    void TestBody() override {}
};

TEST(LivedWarTest, ResultIsSameWhetherPlayerIsOnlineOrServerIsOff) {
    for (const auto war : {&LivedWar::legionWar, &LivedWar::rescueWar, &LivedWar::emperorWar, &LivedWar::match}) {
        const auto there = LivedWar().live(war, true);
        EXPECT_EQ(LivedWar().live(war, false), there);
    }
}

// For three weeks, the player is online for an hour each evening. During this time, a season ends. For the rest of each
// day, the server is off or continues to run.
class LivedSeason : public StorageTest {
public:
    std::map<std::string, nlohmann::json> live(bool isOff) {
        startAnew();
        command("opened 80");
        command("level 60");
        command("heroes 60 10");
        command("post 5");
        command("prestige 1000");
        command("until 1 20:00");
        for (int day = 0; day < 21; ++day) {
            constexpr int kHour = 3600;
            pass(kHour);
            if (isOff) startAnew();
            player.leave();
            for (int hour = 1; hour < 24; ++hour) {
                World::instance().pass(kHour);
                if (!isOff) World::instance().runDueRules();
            }
            comeBack();
            RoleRule::runLogin(player);
        }
        std::map<std::string, nlohmann::json> all;
        for (States* states : {&World::instance().states, &player.role().states}) {
            states->getAll();
            all.merge(states->write());
        }
        all["letters"] = letters("军团赛季奖励").size();
        return all;
    }

private:
    void TestBody() override {}
};

TEST(LivedSeasonTest, ResultIsSameWhetherServerRunsOrIsOff) {
    const auto on = LivedSeason().live(false), off = LivedSeason().live(true);
    EXPECT_EQ(on.at("letters"), 1);
    for (const auto& [name, state] : on) {
        const bool isOfProcess = name == "Clockwork" || name == "ReportNumbers";
        if (!isOfProcess) EXPECT_EQ(state, off.at(name)) << name;
    }
}

// In older versions, some rules stored by themselves when they had run last.
TEST_F(StorageTest, OlderWorldRunsMissedRules) {
    command("arena_place 5");
    pass(1);
    Storage::save();
    end();
    change("UPDATE state SET name = 'WarsSettled', value = replace(value, 'lived', 'until') WHERE name = 'Life'");
    change("DELETE FROM reform WHERE name = '2026-12-26 one life'");
    World::instance().pass(3 * 86400);
    begin();
    comeBack();
    RoleRule::runLogin(player);
    EXPECT_EQ(letters("竞技场排名奖励").size(), 3u);
}

// In older versions, the purchases were stored in the slots of the shop.
TEST_F(StorageTest, PurchasesInPeakShopAreKept) {
    const auto slot = [this] { return get<msg::msgs13208, msg::msgc13208>().queue_list(0); };
    setItems(161, 10'000);
    ask<msg::msgc13209>("trench: 1 config_id: " + std::to_string(slot().config_id()));
    ASSERT_EQ(slot().buy_times(), 1);
    Storage::save();
    end();
    change(
        "UPDATE state SET value = json_set(json_remove(value, '$.bought'), '$.slots[0].buy_times', 1) "
        "WHERE name = 'PeakShop'");
    change("DELETE FROM reform WHERE name LIKE '%purchases by item'");
    begin();
    comeBack();
    EXPECT_EQ(slot().buy_times(), 1);
}

// In older versions, players could write in any channel, and the history became too large for the client.
TEST_F(StorageTest, LinesInUnknownChannelsAreRemovedFromHistory) {
    for (const char* line : {"channel: 2 content: 'kept'", "channel: 3 content: 'removed'"}) ask<msg::msgc10800>(line);
    Storage::save();
    end();
    change("UPDATE state SET value = replace(value, '\"channel\":3', '\"channel\":77') WHERE name = 'PublicLines'");
    begin();
    comeBack();
    clearReceived();
    RoleRule::runLogin(player);
    EXPECT_TRUE(std::ranges::any_of(player.texts, [](const std::string& text) { return has(text, "kept"); }));
    EXPECT_FALSE(player.hasReceived("removed"));
}

// In older versions, some floors had records of computer-controlled lords whose fight power was too low to win there.
TEST_F(StorageTest, OlderWarTowerKeepsOnlyRecordsOfPlayers) {
    command("level 52");
    ask<msg::msgc14705>();
    Storage::save();
    end();
    change(
        "UPDATE state SET value = json_set(value, '$.floors.1.power', 1, '$.floors.2.power', 2,"
        " '$.floors.2.roleId', 100777) WHERE name = 'TowerRecords'");
    change("DELETE FROM reform WHERE name LIKE '%war tower%'");
    begin();
    comeBack();
    ask<msg::msgc14705>();
    msg::msgs14707 records;
    ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(player.texts.back(), &records));
    EXPECT_GT(records.pass_power_list(0).power(), 1);
    EXPECT_EQ(records.pass_power_list(1).power(), 2);
}

// In older versions, purchases were stored without the item, and activities without their dates. The calendar of
// activities changes together with the version.
TEST_F(StorageUpdateTest, OlderWorldKeepsPurchasesAndActivitiesWithNewCalendar) {
    constexpr int kLuckyDraw = 43;
    const auto buy = [this] { return ask<msg::msgc13207>("trench: 1 item_id: 1045"); };
    command("level 70");
    command("peak_place 1");
    setItems(161, 10'000);
    EXPECT_TRUE(has(buy(), "buy_times: 1"));
    EXPECT_EQ(activityDay(player, kLuckyDraw), 4);
    claimedRowsOf(player, kLuckyDraw).insert(1);
    Storage::save();
    end();
    change(R"(UPDATE state SET value = '{"bought": {"1": 1}}' WHERE name = 'PeakHonor')");
    change("DELETE FROM state WHERE name = 'CalendarRuns'");
    change("DELETE FROM reform WHERE name LIKE '2027-01-02%'");
    files.replace("tables/ActivityCalendarConfig.json", R"("first_day": 1,)", R"("first_day": 4,)");
    begin();
    comeBack();
    EXPECT_EQ(buy(), "err_code: 该商品已售罄");
    EXPECT_EQ(activityDay(player, kLuckyDraw), 4);
    EXPECT_TRUE(claimedRowsOf(player, kLuckyDraw).contains(1));
}

// The server time follows the clock of the device, but never goes back.
TEST_F(StorageTest, TemporarilyWrongClockDoesNotChangeServerTime) {
    constexpr int kDay = 86400, kMinutes = 300, kMinute = 60;
    const auto startAfter = [this](int64_t seconds) {
        Clock::advance(static_cast<double>(seconds));
        startAnew();
        World::instance().runDueRules();
    };
    // The clock is a day behind, until somebody corrects it while the server is running.
    int64_t evening = now();
    startAfter(-kDay);
    pass(kMinutes);
    EXPECT_EQ(now(), evening += kMinutes);
    Clock::advance(kDay - kMinute);
    World::instance().runDueRules();
    EXPECT_EQ(now(), evening);
    startAfter(kDay + kMinute);
    EXPECT_EQ(now(), evening += kDay);
    // The clock is a week ahead for one start of the server.
    startAfter(7 * kDay);
    evening = now();
    startAfter(-7 * kDay);
    EXPECT_EQ(now(), evening);
    startAfter(kDay);
    EXPECT_EQ(now(), evening += kDay);
    startAfter(8 * kDay);
    EXPECT_EQ(now(), evening += kDay) << "the clock of the device has caught up";
}

// worlds/2026-12-27.db was saved on that day. Its lord 刘玄德 was created 26 days earlier, and 曹孟德 three days
// earlier. Since then, missions that both have finished have moved to the next chapter. This test shows what a change
// of the tables or states does to saved lords.
TEST_F(StorageTest, LordsOfOlderVersionAreLoaded) {
    end();
    fs::remove_all(file(""));
    fs::create_directories(file(""));
    fs::copy_file("tests/server/worlds/2026-12-27.db", file("world.db"));
    const auto evening = Database(file("world.db")).rows("SELECT value ->> 'lived' FROM state WHERE name = 'Life'");
    ASSERT_EQ(Storage::open(), Storage::Start::kBegun);
    World::instance().setShift(evening.at(0).number(0) * 1000 - Clock::now());
    const auto expectRead = [](States& states) {
        testing::internal::CaptureStdout();
        states.getAll();
        EXPECT_EQ(testing::internal::GetCapturedStdout(), "") << "an unreadable state is reset; add a Migration";
    };
    expectRead(World::instance().states);
    struct Saved {
        const char* name;
        int heroes;
        size_t items;
        int chapter;
    };
    for (const Saved& saved : {Saved{"曹孟德", 38, 86, 6}, Saved{"刘玄德", 123, 192, 17}}) {
        SCOPED_TRACE(saved.name);
        player.enter(World::instance().accounts.at(saved.name).roles.at(0));
        expectRead(player.role().states);
        RoleRule::runLogin(player);
        EXPECT_EQ(heroesOf(player).size(), saved.heroes);
        for (const msg::msghero& hero : heroesOf(player))
            EXPECT_TRUE(HeroConfig::find(hero.type_id())) << hero.type_id();
        EXPECT_EQ(bagItems(player).size(), saved.items);
        for (const auto& [uid, item] : bagItems(player))
            EXPECT_TRUE(ItemConfig::find(item.type_id())) << item.type_id();

        const auto claim = [&](int id) { return ask<msg::msgc11902>("type: 1 id: " + std::to_string(id)); };
        const auto stateOf = [this](int id) { return missionState(player, AchieveType::kMainLine, id); };
        for (const RoleMissionConfig& step : RoleMissionConfig::rows()) {
            if (step.front_id != saved.chapter || stateOf(step.id) == AchieveState::kHaseReward) continue;
            EXPECT_EQ(stateOf(saved.chapter), AchieveState::kUpdating);
            command("finish 1 " + std::to_string(step.id));
            claim(step.id);
        }
        EXPECT_TRUE(player.hasReceived("id: " + std::to_string(saved.chapter) + " num: 8 state: 1"));
        EXPECT_FALSE(has(claim(saved.chapter), "err_code"));
        EXPECT_EQ(stateOf(saved.chapter + 1), AchieveState::kUpdating);
    }
}
