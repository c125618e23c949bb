/*
 * Checks that the client reads its tables, texts, constants and settings correctly, and that names
 * in the source code match this data. One group of tests writes small files through the fixture,
 * reads them back through the game's own lookups and compares values and error messages. A second
 * group scans the sources as plain text for keys, colours, dialogs and error codes, and looks up
 * what it finds in the loaded game data. The settings tests depend on the order of set, frame and
 * restart, because a changed setting reaches the disk later than memory.
 */
#include <nlohmann/json.hpp>

#include <filesystem>
#include <fstream>
#include <map>
#include <set>

#include "GameChannel.h"
#include "GameSetting.h"
#include "Metadatas/ArgConfig.h"
#include "Metadatas/Table.h"
#include "Registry.h"
#include "Serialize.h"
#include "Setting.h"
#include "platform/Audio.h"
#include "platform/Device.h"
#include "platform/Files.h"
#include "platform/Log.h"
#include "platform/Theme.h"
#include "support/GameTest.h"
#include "support/OwnFiles.h"

namespace {

// Has columns of several kinds: numbers, text, pairs, nested lists and a map of structs. The tests
// supply its rows in tables/ProbeConfig.json.
struct ProbeConfig : Table<ProbeConfig> {
    struct Panel {
        std::string name;
        int level = 0;
        FIELDS(name, level);
    };
    // The default of count is 7 and not 0, so a test can tell a column that was left out from one
    // that was read as zero.
    int id = 0, count = 7;
    double rate = 0;
    std::string text;
    std::vector<std::pair<int, int>> cost;
    std::vector<std::vector<int>> lists;
    std::map<int, Panel> panels;
    FIELDS(id, count, rate, text, cost, lists, panels);
};

// Tests can replace tables and texts of the game with their own.
class DataTest : public GameTest {
protected:
    void write(const std::string& name, const std::string& text) { m_files.write(name, text); }

private:
    OwnFiles m_files;
};

}  // namespace

TEST_F(DataTest, TablesAcceptNumbersAsTextAndMissingValues) {
    // Row 3 has an id in quotes, a number as text and one flat pair, [101, 5], which must become a
    // list with a single pair. It has no count, so the default 7 stays.
    write("tables/ProbeConfig.json", R"({"rows": [
        {"id": "3", "rate": 2, "text": 12, "cost": [101, 5], "lists": [1, 2], "panels": {"4": {"name": "a"}}},
        {"id": 4, "count": null, "cost": [[101, 5], [102, 6]], "lists": [[1], [2, 3]], "panels": ""},
        {"id": 6, "cost": 0}, {"id": 7, "cost": [101]},
        {"id": 5, "cost": "", "panels": [{"level": 2}]}]})");
    const auto row = ProbeConfig::find(3);
    ASSERT_NE(row, nullptr);
    EXPECT_EQ(std::tuple(row->count, row->rate, row->text), std::tuple(7, 2.0, "12"));
    EXPECT_EQ(row->cost, (std::vector<std::pair<int, int>>{{101, 5}}));
    EXPECT_EQ(row->panels.at(4).name, "a");
    EXPECT_EQ(ProbeConfig::find(4)->cost.size(), 2u);
    EXPECT_EQ(ProbeConfig::find(4)->lists, (std::vector<std::vector<int>>{{1}, {2, 3}}));
    // An empty text (row 5), a plain 0 (row 6) and half a pair (row 7) all give an empty list.
    for (const int none : {5, 6, 7}) EXPECT_TRUE(ProbeConfig::find(none)->cost.empty());
    // An array in place of a map gets keys that count from 1, so its first element is at(1).
    EXPECT_EQ(ProbeConfig::find(5)->panels.at(1).level, 2);
    EXPECT_EQ(ProbeConfig::find(8), nullptr);
}

TEST_F(DataTest, MissingRowThrowsWhenItIsUsed) {
    auto& errors = expectErrors();
    write("tables/ProbeConfig.json", R"({"rows": [{"id": 3}]})");
    const auto row = ProbeConfig::find(8);
    EXPECT_FALSE(row);
    // The copy must still know which id was looked up, because the error below names row 8.
    const Found<ProbeConfig> copy = row;
    EXPECT_FALSE(guarded([&] { return copy->count; }));
    // The lookup, the test for false and the copy add no errors of their own. The one error comes
    // from the access to count.
    EXPECT_EQ(errors.size(), 1u);
    EXPECT_TRUE(errors.back().ends_with("ProbeConfig has no row 8")) << errors.back();
    // 2^32 + 3 becomes 3 if it is cut to 32 bits, and row 3 exists. So a lookup that narrows the
    // id would find a row here.
    EXPECT_FALSE(ProbeConfig::find((int64_t{1} << 32) + 3)) << "the id was cut off";
}

TEST_F(DataTest, TableErrorsNameRowAndColumn) {
    auto& errors = expectErrors();
    // Messages count rows by position and not by id: both rows have the id 1, but the second is
    // reported as "row 2".
    write("tables/ProbeConfig.json", R"({"rows": [
        {"id": 1, "count": "many", "cost": [1, 2, 3]},
        {"id": 1, "colour": "red", "panels": {"4": {"nmae": "a"}}}]})");
    // Rows with errors stay in the table, even the one with the repeated id.
    EXPECT_EQ(ProbeConfig::rows().size(), 2u);
    std::string all;
    for (const std::string& error : errors) all += error + "\n";
    for (const char* part : {"ProbeConfig, row 1, count", "row 1, cost", "row 2, colour", "row 2, panels.nmae",
                             "row 2: its id stands there twice"})
        EXPECT_NE(all.find(part), std::string::npos) << part << " in\n" << all;
}

// A wrong column causes an error in every row. The report describes a few of these errors and counts the others.
TEST_F(DataTest, RepeatedTableErrorsAreReportedOnce) {
    std::string rows;
    // The inner parentheses make a std::string first. Without them, the code would add two
    // character pointers, which doesn't compile.
    for (int id = 1; id <= 2000; ++id) rows += (id > 1 ? "," : "") + ("{\"id\": " + std::to_string(id)) + ", \"x\": 1}";
    write("tables/ProbeConfig.json", "{\"rows\": [" + rows + "]}");
    EXPECT_EQ(ProbeConfig::rows().size(), 2000u);
    // The 2000 rows give one message, which describes 8 errors and counts the other 1992.
    ASSERT_EQ(expectErrors().size(), 1u);
    EXPECT_TRUE(expectErrors()[0].ends_with("and 1992 more")) << expectErrors()[0];
}

TEST_F(DataTest, TextIsShownUnchangedIfArgumentsDontFit) {
    auto& errors = expectErrors();
    write("texts/Probe.json", R"({"probe_found": "%s得%d个", "probe_share": "100%"})");
    EXPECT_EQ(Serialize::format("probe_found", "刘备", 5), "刘备得5个");
    EXPECT_EQ(Serialize::format("probe_found", 1.5, 20.0), "1.5得20个");  // numbers from tables can have a fraction
    EXPECT_EQ(Serialize::format("probe_found", 7, "5"), "7得5个");
    // A fraction is cut off for %d, not rounded: 3.99 gives 3.
    EXPECT_EQ(Serialize::format("probe_found", "刘备", 3.99), "刘备得3个");
    // Only %d groups digits by thousands; the same kind of number stays plain in %s.
    EXPECT_EQ(Serialize::format("probe_found", 10031, 1284000), "10031得1,284,000个");
    EXPECT_EQ(Serialize::format("probe_found", 1, -10000), "1得-10,000个");
    // fill takes the text itself instead of a key, and doesn't group digits. 9007199254740993 is
    // 2^53 + 1, which a double can't hold, so the last digit would change if integers were
    // converted to double on the way.
    EXPECT_EQ(Serialize::fill("%.1f%% <A0>%d", 3, 9007199254740993), "3.0% <A0>9007199254740993");
    EXPECT_TRUE(errors.empty());
    // If the arguments don't fit the text, the text is shown unchanged.
    for (const std::string& text : {Serialize::format("probe_found", 5, "x"), Serialize::format("probe_found", 5)})
        EXPECT_EQ(text, "%s得%d个");
    // text doesn't treat % as the start of a placeholder, so a single % is harmless here. For a
    // missing key, it returns the key and reports an error, while find returns null.
    EXPECT_EQ(Serialize::text("probe_share"), "100%");
    EXPECT_EQ(Serialize::text("probe_missing"), "probe_missing");
    EXPECT_EQ(errors.back(), "no text for probe_missing");
    EXPECT_EQ(Serialize::find("probe_missing"), nullptr);
    EXPECT_EQ(*Serialize::find(10703), "军令不足");
}

// Returns the texts in the first arguments of these calls: "key" in Serialize::text("key"), or both texts in a choice.
// Texts that the code puts together from parts are left out. A call can also be an assignment: ".color = ".
static std::vector<std::string> textsIn(const std::string& code, std::initializer_list<std::string_view> calls) {
    std::vector<std::string> texts;
    for (const std::string_view call : calls) {
        for (size_t at = code.find(call); at != std::string::npos; at = code.find(call, at + 1)) {
            // Starts at 1 because a call such as "Serialize::text(" already contains its opening
            // parenthesis. The scan ends at the matching one, or at a comma or semicolon outside
            // inner parentheses. So text(has(a, b) ? "p" : "q") gives both p and q: the comma
            // between a and b is at depth 2.
            int depth = 1;
            const auto isEnd = [&](char c) { return depth == 1 && (c == ',' || c == ';'); };
            for (size_t i = at + call.size(); i < code.size() && depth > 0 && !isEnd(code[i]); ++i) {
                depth += (code[i] == '(') - (code[i] == ')');
                if (code[i] != '"') continue;
                // Moves i to the closing quote and keeps the position after the opening one.
                // Parentheses and commas inside the text are thus skipped and can't change depth
                // or end the scan.
                const size_t begin = std::exchange(i, code.find('"', i + 1)) + 1;
                // Looks for " +" right after the closing quote and "+ " right before the opening
                // quote, which is at begin - 1. This relies on the spacing of the code: "a"+b
                // without spaces would count as a whole text.
                const bool isPart = code.compare(i + 1, 2, " +") == 0 || code.compare(begin - 3, 2, "+ ") == 0;
                if (!isPart && begin < i) texts.push_back(code.substr(begin, i - begin));
            }
        }
    }
    return texts;
}

// Returns the error codes that a file of the server defines, for example "12203" for kFull = 12203. A code without a
// number of its own, which an enum counts, isn't found.
static std::vector<std::string> codesIn(const std::string& code) {
    // kStunned and kSilenced are effects in fights. The client shows no error for kNoTeams.
    const std::set<std::string> others{"kStunned", "kSilenced", "kNoTeams"};
    std::vector<std::string> codes;
    // Finds only numbers that start with 1, written with one space on both sides of the equals
    // sign.
    for (size_t at = code.find(" = 1"); at != std::string::npos; at = code.find(" = 1", at + 1)) {
        // The match is " = 1", so the digit 1 is at + 3. The name begins after the last space,
        // parenthesis or line break before the match.
        const size_t number = at + 3, name = code.find_last_of(" (\n", at - 1) + 1;
        // Requires exactly five digits. In 12'203 the digits end after two, so a number written
        // like this isn't taken for a code.
        const bool isCode = code[name] == 'k' && code.find_first_not_of("0123456789", number) == number + 5;
        if (isCode && !others.contains(code.substr(name, at - name))) codes.push_back(code.substr(number, 5));
    }
    return codes;
}

// Returns the code of all source files in these folders, by path.
static std::map<std::string, std::string> sourcesIn(const std::vector<std::string>& folders) {
    // The folders are relative paths, so the tests must run in the directory that contains them. A
    // folder that doesn't exist throws. The map sorts by path, which keeps the order of messages
    // stable although the order of a directory listing isn't specified.
    std::map<std::string, std::string> sources;
    for (const std::string& folder : folders) {
        for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
            if (file.path().extension() != ".cpp" && file.path().extension() != ".h") continue;
            std::stringstream code;
            code << std::ifstream(file.path()).rdbuf();
            sources[file.path()] = code.str();
        }
    }
    return sources;
}

TEST_F(DataTest, EveryTextKeyInCodeExists) {
    size_t found = 0;
    for (const auto& [file, code] : sourcesIn({"client", "widgets", "foundation", "shared"})) {
        for (const std::string& key : textsIn(code, {"Serialize::text(", "Serialize::format("})) {
            ++found;
            EXPECT_NE(Serialize::find(key), nullptr) << key << " in " << file;
        }
    }
    // Without this limit, the test would pass with nothing checked if the functions were renamed
    // and the search found no calls.
    EXPECT_GT(found, 100u);
}

TEST_F(DataTest, EveryColourNamedInCodeExists) {
    size_t found = 0;
    for (const auto& [file, code] : sourcesIn({"client", "widgets", "foundation", "platform"})) {
        for (const std::string& name : textsIn(code, {"color = ", "Color = ", "setColorId(", "setValueColor("})) {
            if (name == "color") continue;  // an attribute of a layout
            ++found;
            // Six digits or capital letters up to F are a direct colour value. Anything else, also
            // hex in small letters, must be a known colour name.
            const bool isHex = name.size() == 6 && name.find_first_not_of("0123456789ABCDEF") == std::string::npos;
            EXPECT_TRUE(isHex || Theme::isColorId(name)) << name << " in " << file;
        }
    }
    EXPECT_GT(found, 100u);
}

TEST_F(DataTest, EveryErrorCodeOfServerHasTextAndOneName) {
    std::map<std::string, std::string> found;  // the file of each code
    for (const auto& [file, code] : sourcesIn({"server"})) {
        for (const std::string& number : codesIn(code)) {
            // emplace keeps the first entry if the number is already there, so first->second is
            // the file that defined the code earlier.
            const auto& [first, isNew] = found.emplace(number, file);
            EXPECT_TRUE(isNew) << number << " is defined in " << first->second << " and in " << file;
            EXPECT_NE(Serialize::find(number), nullptr)
                << number << " in " << file << " looks like an error code, but has no text. If it is another number, "
                << "write " << number.substr(0, 2) << "'" << number.substr(2);
        }
    }
    EXPECT_GT(found.size(), 100u);
}

TEST_F(DataTest, EveryDialogNamedInCodeExists) {
    size_t found = 0;
    for (const auto& [file, code] : sourcesIn({"client", "widgets", "foundation"})) {
        // Finds only names written as literals in the call. A name that is passed in a variable
        // isn't checked.
        for (const std::string& name : textsIn(code, {"openDialog("})) {
            ++found;
            // On the home screen, the key F4 opens ActivityPlayerPanel, which doesn't exist.
            EXPECT_TRUE(Registry::find(name) || name == "ActivityPlayerPanel") << name << " in " << file;
        }
    }
    EXPECT_GT(found, 100u);
}

TEST_F(DataTest, ConstantsAreReadAsNumbersListsOrPairs) {
    // These values come from the game's own table, so they must be read before write replaces it
    // below.
    EXPECT_EQ(ArgConfig::getNumber("legion_city_propect_time"), 1800);
    EXPECT_DOUBLE_EQ(ArgConfig::getNumber("legion_war_mending_cancel_coefficient"), 0.4);
    EXPECT_EQ(ArgConfig::getNumber("no_such_constant"), 0);
    write("tables/ArgConfig.json", R"({"rows": [
        {"id": "numbers", "arg": [1, 2.5, 3]}, {"id": "pair", "arg": [101, 5]}, {"id": "pairs", "arg": [[101, 5], [102, 6]]},
        {"id": "triples", "arg": [[1, 2, 3], [4, 5, 6]]}]})");
    EXPECT_EQ(ArgConfig::getList("numbers"), (std::vector<double>{1, 2.5, 3}));
    using Pairs = std::vector<std::pair<int, int>>;
    EXPECT_EQ(ArgConfig::getPairs("pair"), (Pairs{{101, 5}}));
    EXPECT_EQ(ArgConfig::getPairs("pairs"), (Pairs{{101, 5}, {102, 6}}));
    // Three numbers aren't a pair and triples aren't pairs: both give an empty list, as an unknown
    // constant does.
    for (const char* none : {"numbers", "triples", "no_such_constant"}) EXPECT_TRUE(ArgConfig::getPairs(none).empty());
}

TEST_F(DataTest, SettingsAreRestoredAfterRestart) {
    GameSetting& settings = GameSetting::instance();
    settings.set("isOpenSound", false);
    settings.set("chatChannel", 3);
    // set changes only the value in memory. The next frame writes the file, so several changes in
    // one frame can share one write.
    EXPECT_FALSE(std::filesystem::exists(Files::writablePath() + "/GameSetting"));
    frame();
    EXPECT_TRUE(std::filesystem::exists(Files::writablePath() + "/GameSetting"));
    Application::instance().restart();
    frame();
    EXPECT_FALSE(GameSetting::instance().getFlag("isOpenSound"));
    EXPECT_EQ(GameSetting::instance().getNumber("chatChannel"), 3);
}

TEST_F(DataTest, SettingOfWrongTypeIsIgnored) {
    // An object can't be read as a flag, so isOpenMusic falls back to its default, true. The valid
    // entries beside it must still be loaded.
    Files::saveRecord("GameSetting", {{"isOpenMusic", nlohmann::json::object()}, {"isOpenSound", false}, {"chat", 3}});
    Application::instance().restart();
    frame();
    const GameSetting& settings = GameSetting::instance();
    EXPECT_TRUE(settings.getFlag("isOpenMusic"));
    EXPECT_FALSE(settings.getFlag("isOpenSound"));
    EXPECT_EQ(settings.getNumber("chat"), 3);
}

TEST_F(DataTest, SettingsAreSavedAgainAfterFailure) {
    GameSetting& settings = GameSetting::instance();
    settings.set("a", 1);
    const std::string file = Files::writablePath() + "/GameSetting";
    // A directory with the name of the temporary file makes it impossible to open that file for
    // writing, so save fails.
    std::filesystem::create_directories(file + ".new");  // the temporary file can't be written
    EXPECT_FALSE(settings.save());
    std::filesystem::remove_all(file + ".new");
    // The failed save must leave the change marked as unsaved, or this second call would have
    // nothing to write and "a" would be lost.
    EXPECT_TRUE(settings.save());
    EXPECT_EQ(Files::loadRecord("GameSetting")["a"], 1);
}

TEST_F(DataTest, ChannelNumbersIdentifyThePackage) {
    // The third number decides the result: 38 gives a named format, while 0 gives the first two
    // numbers joined by a hyphen.
    EXPECT_EQ(GameChannel::format("1003", "2", "38"), ChannelFormatId::kKelvaroIos);
    EXPECT_EQ(GameChannel::format("1003", "2", "0"), "1003-2");
    EXPECT_TRUE(GameChannel::checkMainId(std::stoi(g_serverConfig.channelId)));
}
