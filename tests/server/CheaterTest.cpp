/*
 * Sends the server requests that an ordinary client wouldn't send and checks that they are refused
 * with the right code, change no stored data and make no rule fail. Most tests write a request as
 * a line of text; `does` turns it into a protobuf message, and `ask` hands its bytes to
 * `Rules::handle` and reads the code from the reply. The two bulk tests build messages for the
 * numbers from `allCommands` and fill the fields by reflection. `belongings` gives a snapshot to
 * compare around a refusal. Within a test, the lord keeps what earlier steps did, so their order
 * matters.
 */
#include <google/protobuf/descriptor.h>

#include <algorithm>
#include <random>

#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "proto/Achievement.pb.h"
#include "proto/type2.pb.h"

// Invalid requests, as a manipulated client could send them.

using namespace google::protobuf;

namespace {

// The helpers rely on the names of the messages: msgc with a number is a request, and msgs with
// the same number is its reply.
class CheaterTest : public ServerTest {
protected:
    // Looks the type up by name at run time, so a test needs no class for each request. The result
    // is null if the generated pool has no such message; `allCommands` and `does` use this to tell
    // whether a number is a request. The caller owns the message.
    static std::unique_ptr<Message> newRequest(const std::string& number) {
        const auto* type = DescriptorPool::generated_pool()->FindMessageTypeByName("msg.msgc" + number);
        return std::unique_ptr<Message>(type ? MessageFactory::generated_factory()->GetPrototype(type)->New()
                                             : nullptr);
    }
    // Returns the error code of the reply, or 0.
    int ask(const Message& request) {
        // The prefix "msg.msgc" has 8 characters, so "msg.msgc10606" leaves "10606".
        const std::string number = request.GetTypeName().substr(8);
        // Earlier replies must go first, because the search below could otherwise find an old one
        // with the same number.
        player.names.clear();
        player.texts.clear();
        // The partial variant serializes the message even if a test has left out a required field.
        Rules::handle(player, std::stoi(number), request.SerializePartialAsString());
        constexpr std::string_view kCode = "err_code: ";
        // `names` and `texts` run in parallel, so the position of the name also finds the text. If
        // there is no reply with this number, the result is 0, the same as for a success.
        const auto reply = std::ranges::find(player.names, "msgs" + number);
        if (reply == player.names.end()) return 0;
        const std::string& text = player.texts[static_cast<size_t>(reply - player.names.begin())];
        // `std::stoi` stops after the digits, so other fields may follow the code.
        return text.starts_with(kCode) ? std::stoi(text.substr(kCode.size())) : 0;
    }
    // Returns the numbers of all requests except the login and chat texts. A chat text can contain a developers'
    // command.
    static std::vector<std::string> allCommands() {
        constexpr int kFirst = 10003, kLast = 15000, kChat = 10800;
        std::vector<std::string> commands;
        for (int command = kFirst; command < kLast; ++command) {
            // The list follows the generated descriptors: a new request in this range is included
            // without a change here.
            if (command != kChat && newRequest(std::to_string(command))) commands.push_back(std::to_string(command));
        }
        return commands;
    }
    // Sends a request such as "10606 item_id: 4", or runs a developers' command. Returns the error code, or 0.
    int does(const std::string& line) {
        // `line` must not be empty. A request begins with exactly five digits. A line with a
        // number that has no message also goes to `command`, and the result is then 0.
        const std::string number = line.substr(0, 5);
        const auto request = std::isdigit(line.front()) ? newRequest(number) : nullptr;
        if (!request) {
            command(line);
            return 0;
        }
        // The rest of the line is in protobuf's text format. For "13066" it is empty, which gives
        // a message without fields.
        EXPECT_TRUE(TextFormat::ParseFromString(line.substr(5), request.get())) << line;
        return ask(*request);
    }
    // Returns all stored data of the lord.
    std::string belongings() {
        std::string all = player.role().info.SerializeAsString();
        for (const auto& [name, state] : player.role().states.write()) all += "\n" + name + state.dump();
        return all;
    }
};

}  // namespace

// Sends each request twice. The first one must already be refused, but only the second is checked
// for changes. The cases share one lord, so a level set in `before` stays in force for the cases
// after it.
TEST_F(CheaterTest, InvalidRequestsAreRefusedWithoutSideEffects) {
    struct Case {
        const char* what;
        std::vector<std::string> before;
        std::string request;
        int code;
    };
    const std::string item = std::to_string(uidOf(player, 1001));
    std::string emptyPlaces, sameHero;
    // Both lists are far longer than a line-up. One consists of zeros, the other repeats the same
    // hero.
    for (int i = 0; i < 1000; ++i) {
        emptyPlaces += " card_list: 0";
        sameHero += " card_id: 7001";
    }
    // The first case names one item twice, with the counts 1 and 9223372036854775807. Their sum is
    // one more than an int64_t can hold, so a plain addition would overflow. Likewise, -2147483648
    // and 2147483647 are the ends of the 32-bit range, where subtracting or adding 1 overflows. A
    // case with an empty `before` uses the state that earlier ones have left, so moving a case can
    // change its code.
    const std::vector<Case> cases{
        {"more of an item than a sum can hold",
         {},
         "10606 item_id: " + item + " item_id: " + item + " item_count: 1 item_count: 9223372036854775807",
         10601},
        {"a campaign with a negative level", {"level 60"}, "12501 copy_id: 1 copy_level: -20", 12501},
        {"a floor of the tower below his own",
         {"level 60", "tower 7"},
         "13701 op_type: 1 team_type: 2 def_team_id: 1",
         13800},
        {"challenges of a stage that isn't open", {"level 12"}, "10707 stage_id: 100", 10713},
        {"a biography before its level", {"level 39"}, "12601 stage_id: 1", 10713},
        {"the merchant of another activity", {}, "12028 activity_id: 6 grid_id: 1", 11501},
        {"the goods of another score shop", {}, "12037 activity_id: 6 grid_id: 1", 11501},
        {"books while their shop is closed", {}, "12034 activity_id: 6 config_id: 1", 11501},
        {"the reward of a feature before its level", {}, "10216 id: 7", 10216},
        {"the reward of tomorrow's task", {"finish 4 9021"}, "11902 type: 4 id: 9021", 10712},
        {"somebody else's hero on a crusade", {"level 30"}, "10506 id: 1 heroid_list: 1", 11501},
        {"a look of an unknown type", {}, "10214 type: 99 id: 1", 10214},
        {"a free line in the world channel", {}, "10803 channel: 2 type: 1 content: 'hi'", 10802},
        {"a third deputy", {"hero 10001 60 25"}, "10405 id: 7001 pos: 3 card_id: 7012", 11501},
        {"a second deputy before the third star", {"hero 10001 60 14"}, "10405 id: 7001 pos: 2 card_id: 7012", 11501},
        {"a better hero as deputy", {}, "10405 id: 7012 pos: 1 card_id: 7001", 11501},
        {"a new quality for one star of five", {"hero 10001 60 5"}, "10403 id: 7001", 11501},
        {"a pavilion's goods before their level", {"level 12"}, "11311 shop_type: 24 index: 4", 11307},
        {"heroes of a country that is closed", {"level 12", "made 1"}, "11802 country_id: 3 type: 4", 11501},
        {"a fight with a hero whom he doesn't have", {}, "11516 pos_id: 1 card_list: 5", 12253},
        {"a legion war that he hasn't entered", {"post 1"}, "13066", 13079},
        {"a higher hall before its other buildings", {}, "12111", 11501},
        {"a rescue war that he hasn't entered", {}, "14004 index: 1 name: 'aa'", 13079},
        {"a line-up with a thousand places", {}, "10702" + emptyPlaces, 12254},
        {"one hero at two places of a line-up", {}, "12602 card_list: 7001 card_list: 7001", 12254},
        {"a room's line-up with a thousand places", {"level 30"}, "12508 card_list: 7001" + emptyPlaces, 12254},
        {"one hero a thousand times in a queue", {}, "10207 index: 1 name: 'van'" + sameHero, 10401},
        {"the line-up of a daily copy before the first", {}, "12901 id: -2147483648", 10713},
        {"a fight in a daily copy before the first", {}, "12902 id: -2147483648", 10713},
        {"a room of an unknown campaign", {}, "12513 copy_id: 2147483647", 12502},
        {"a team that hasn't invited him", {"newcomer", "war 2 2"}, "13526 team_id: 3", 13525},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.what);
        for (const std::string& line : one.before) does(line);
        EXPECT_EQ(does(one.request), one.code);
        const std::string before = belongings();
        EXPECT_EQ(does(one.request), one.code);
        // EXPECT_EQ would print both long strings if they differed.
        EXPECT_TRUE(belongings() == before);
    }
}

// The table contains boxes for each type of war and each level of its map. The player has enough points for the first
// box.
TEST_F(CheaterTest, PrestigeBoxesOfOtherWarsAreRefused) {
    command("post 1");
    // Claiming the missions with 11902 earns the points for the boxes, so each mission is finished
    // and then claimed.
    for (const msg::msgprogress& mission : progressOf(player, AchieveType::kWeiWang)) {
        const std::string id = std::to_string(mission.id());
        command("finish 10 " + id);
        does("11902 type: 10 id: " + id);
    }
    // This box must be refused although the points are enough for box 1011. The last request shows
    // that a box can't be opened twice.
    EXPECT_EQ(does("11910 box_id: 1021"), 10712);
    EXPECT_EQ(does("11910 box_id: 1011"), 0);
    EXPECT_EQ(does("11910 box_id: 1011"), 10712);
}

TEST_F(CheaterTest, LineUpContainsHeroOnlyOnce) {
    RepeatedField<int64_t> cards;
    // Fills six places with the same hero. `sideOf` must count him once, or he would fight six
    // times.
    for (int place = 0; place < 6; ++place) cards.Add(heroesOf(player)[0].id());
    EXPECT_EQ(sideOf(player, cards).heroes.size(), 1);
}

// The server checks the levels in `cases` for ordinary players, but not for the developers' lord.
TEST_F(CheaterTest, FeaturesAreRefusedBelowTheirLevel) {
    struct Case {
        std::string request;
        int level;
    };
    const Case cases[] = {{"10424", 35}, {"10507", 12}, {"12101 name: '义军'", 8}, {"13304 op_type: 6 type_id: 1", 32}};
    // This check must come before the flag is set, while the lord still counts as the developers'
    // one.
    EXPECT_NE(does(cases[0].request), kFeatureClosed);
    player.role().isNewcomer = true;
    for (const Case& one : cases) {
        // Tests both sides of the limit: 10424 must be closed at level 34 but not at 35. The
        // second check excludes only `kFeatureClosed`, because the request may still be refused
        // for another reason.
        command("level " + std::to_string(one.level - 1));
        EXPECT_EQ(does(one.request), kFeatureClosed) << one.request;
        command("level " + std::to_string(one.level));
        EXPECT_NE(does(one.request), kFeatureClosed) << one.request;
    }
}

// Sends the id of a deputy in fields for the ids of heroes, such as `card_list`. Deputies can't fight, and this must
// not make a rule fail.
TEST_F(CheaterTest, DeputyInPlaceOfHeroMakesNoRuleFail) {
    constexpr int64_t kDeputy = 7004;
    // If hero 7004 weren't a deputy, the requests below would prove nothing, so the test stops
    // here.
    ASSERT_GT(findHero(player, kDeputy)->primary(), 0);
    for (const char* line : {"level 80", "relics 3 0", "post 1"}) command(line);
    for (const std::string& number : allCommands()) {
        const auto request = newRequest(number);
        const Reflection& values = *request->GetReflection();
        bool hasHero = false;
        for (int at = 0; at < request->GetDescriptor()->field_count(); ++at) {
            const FieldDescriptor* field = request->GetDescriptor()->field(at);
            // Finds the heroes by the name of the field. `card_list` and `card_id` match, but a
            // hero's id in a field such as `id` isn't recognised and gets 1.
            const bool isHero = field->name().find("card") != std::string::npos;
            hasHero |= isHero;
            // Reflection requires the accessor for the field's exact type, so the type is checked
            // first. Fields of other types stay unset, and a repeated field gets one value.
            if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT64) {
                const int64_t value = isHero ? kDeputy : 1;
                field->is_repeated() ? values.AddInt64(request.get(), field, value)
                                     : values.SetInt64(request.get(), field, value);
            } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_INT32) {
                field->is_repeated() ? values.AddInt32(request.get(), field, 1)
                                     : values.SetInt32(request.get(), field, 1);
            }
        }
        // A refusal is fine here. Only 10000 counts as an error, since it means that the rule
        // itself failed.
        if (hasHero) EXPECT_NE(ask(*request), 10000) << number << " " << request->ShortDebugString();
    }
}

// Sends random requests with small numbers, ids of the lord's things and extreme values. A build with sanitizers also
// detects memory errors.
TEST_F(CheaterTest, RandomRequestsMakeNoRuleFail) {
    constexpr int kRequests = 800;
    // A 32-bit field gets only the low 32 bits of these values: INT64_MAX becomes -1, INT64_MIN
    // becomes 0 and (1 << 32) + 1 becomes 1.
    constexpr int64_t kOdd[] = {-1, 0, INT32_MAX, INT32_MIN, INT64_MAX, INT64_MIN, 1 << 20, (int64_t{1} << 32) + 1};
    // The fixed seed produces the same sequence of random numbers in each run, so a failure can be
    // reproduced.
    std::mt19937 random(1);
    const auto any = [&](const auto& list) { return list[random() % std::size(list)]; };
    const auto number = [&]() -> int64_t {
        // Both lists are fetched for each number, because requests can change them. Neither may be
        // empty, as a remainder by 0 is undefined.
        const auto& heroes = heroesOf(player);
        const auto& items = bagItems(player);
        // Half of the numbers are from 0 to 8. The other three kinds get a sixth each.
        switch (random() % 6) {
            case 0: return any(kOdd);
            case 1: return heroes[static_cast<int>(random() % static_cast<size_t>(heroes.size()))].id();
            case 2: return std::next(items.begin(), static_cast<int64_t>(random() % items.size()))->first;
            default: return static_cast<int64_t>(random() % 9);
        }
    };
    const std::vector<std::string> commands = allCommands();
    command("level 80");
    command("post 1");
    for (int i = 0; i < kRequests; ++i) {
        const auto request = newRequest(any(commands));
        const Reflection& values = *request->GetReflection();
        const Descriptor& type = *request->GetDescriptor();
        for (int at = 0; at < type.field_count(); ++at) {
            const FieldDescriptor* field = type.field(at);
            // A repeated field gets 0 to 7 values, so empty lists occur too.
            for (int64_t count = field->is_repeated() ? static_cast<int64_t>(random() % 8) : 1; count > 0; --count) {
                const int64_t value = number();
                const bool isLong = field->cpp_type() == FieldDescriptor::CPPTYPE_INT64;
                // The value is drawn before this check, so a skipped field uses up random numbers
                // as well. Moving the check would change the requests that follow.
                if (!isLong && field->cpp_type() != FieldDescriptor::CPPTYPE_INT32) continue;
                if (field->is_repeated())
                    isLong ? values.AddInt64(request.get(), field, value)
                           : values.AddInt32(request.get(), field, static_cast<int>(value));
                else
                    isLong ? values.SetInt64(request.get(), field, value)
                           : values.SetInt32(request.get(), field, static_cast<int>(value));
            }
        }
        SCOPED_TRACE(request->GetDescriptor()->name() + " " + request->ShortDebugString());
        const int code = ask(*request);
        EXPECT_NE(code, 10000) << "the rule of this request failed";
        if (code != 0 && i % 20 == 0) {  // repeats the request, because the first one can create initial data
            const std::string before = belongings();
            ask(*request);
            EXPECT_TRUE(belongings() == before) << "the request was refused, but it has changed data of the lord";
        }
        // Lets 0 to 59 seconds pass now and then, so that the requests don't all arrive at the
        // same moment.
        if (i % 50 == 0) pass(random() % 60);
    }
}
