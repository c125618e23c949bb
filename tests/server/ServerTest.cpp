/*
 * Sets up a world with one lord for each test and offers the helpers that send requests and
 * examine what comes back. The constructor freezes the clock, resets the shared World and lets the
 * lord enter; the destructor removes the accounts again. send() notes what the lord owns and
 * clears the recorded messages before it handles a request, so replies and gains() refer to the
 * latest one. A client records messages in two parallel lists, names and texts, which must be
 * filled and cleared together.
 */
#include "ServerTest.h"

#include <fmt/ranges.h>

#include <algorithm>
#include <map>

#include "Serialize.h"
#include "Util/FindIn.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "platform/Clock.h"
#include "proto/Chat.pb.h"
#include "proto/type2.pb.h"
#include "shared/items/ItemConfig.h"

namespace {
// Returns the ids and counts of everything that the lord has.
std::map<int64_t, int64_t> ownedBy(Peer& who) {
    std::map<int64_t, int64_t> counts;
    if (!who.hasRole()) return counts;
    // Read from the table only once, at the first call. Currencies are asked for with countOf(),
    // while other items are counted from the bag.
    static const std::vector<int> currencies = [] {
        std::vector<int> ids;
        for (const ItemConfig& row : ItemConfig::rows()) {
            if (row.itype == ItemCommonType::kGameRes) ids.push_back(row.id);
        }
        return ids;
    }();
    for (const int id : currencies) counts[id] = countOf(who, id);
    // Adds up, because several entries of the bag can have the same type. A hero counts as one of
    // its type.
    for (const auto& [uid, item] : bagItems(who)) counts[item.type_id()] += item.num();
    for (const msg::msghero& hero : heroesOf(who)) ++counts[hero.type_id()];
    return counts;
}
}  // namespace

ServerTest::ServerTest() {
    Clock::freeze(Clock::now());  // the time doesn't pass by itself, so the speed of the machine doesn't matter
    World::instance().states = {};
    World::instance().makeRepeatable();
    // The copy is made before the first test can change the legions. Each later test gets it back,
    // as the legions outlive the fixture.
    static const auto atStart = allLegions();
    allLegions() = atStart;
    auto role = std::make_shared<Role>();
    for (const auto& message : readMessages("role")) role->info.MergeFrom(*message);
    role->id = 100001;
    role->info.set_role_create_time(now());
    play(std::move(role));
    WorldRule::runSecond();  // runs the work that is due when the server starts
    // Otherwise, messages from entering and from the first second would count as received by the
    // test.
    clearReceived();
}
ServerTest::~ServerTest() {
    World::instance().accounts.erase(kAccount);
    World::instance().accounts.erase(kOthers);
}

void ServerTest::reload(States& states) {
    // The old states are written before the new ones replace them. The lambda owns the saved
    // values, so they don't depend on the lifetime of the old object.
    states = States([saved = states.write()](const std::string& name) { return valueIn(saved, name); });
}

void ServerTest::expectSameLoginAfterSaving() {
    if (!player.hasRole()) return;
    std::vector<Player*> players{&player};
    for (const auto& other : m_others) {
        if (other->hasRole()) players.push_back(other.get());
    }
    // Collects what each lord receives at a login and as the answers to all requests without
    // fields that the test has sent so far. Several messages with the same name are joined in
    // their order.
    const auto login = [&players] {
        std::map<std::pair<std::string, int64_t>, std::string> messages;  // by name and lord
        for (Player* one : players) {
            one->names.clear();
            one->texts.clear();
            RoleRule::runLogin(*one);
            for (const int query : one->queries) Rules::handle(*one, query, {});
            for (size_t i = 0; i < one->names.size(); ++i)
                messages[{one->names[i], one->role().id}] += one->texts[i] + "\n";
        }
        return messages;
    };
    login();  // sends some things for the last time, for example the income of an absence
    // Two logins without saving between them show which messages change by themselves. Only those
    // that are equal in both are compared with the login after loading.
    auto earlier = login(), before = login();
    reload(World::instance().states);
    for (const auto& [name, account] : World::instance().accounts) {
        for (const auto& role : account.roles) {
            reload(role->states);
            role->leftAt = 0;  // isn't saved
        }
    }
    auto after = login();
    // Rooms of campaigns and towers, and reports of fights.
    const std::set<std::string> kUnsaved{"msgs12504", "msgs12505", "msgs12516", "msgs13026", "msgs13211", "msgs13709"};
    for (const auto& [key, text] : before) {
        // A message that came only in the second login is skipped too, because earlier[key] is
        // then empty. If it's missing after loading, after[key] is empty and the comparison fails.
        const auto& [name, lord] = key;
        // Other messages are different at each login.
        if (kUnsaved.contains(name) || earlier[key] != text) continue;
        constexpr ptrdiff_t kContext = 60, kShown = 400;
        const std::string& loaded = after[key];
        // Shows only the part around the first difference, as the messages can be long. If they
        // differ at character 1000, the output starts at 940 and has up to 400 characters. The
        // start is never behind the end of either text, since both are equal up to the difference.
        const ptrdiff_t same = std::ranges::mismatch(text, loaded).in1 - text.begin();
        const auto from = static_cast<size_t>(std::max<ptrdiff_t>(0, same - kContext));
        EXPECT_EQ(loaded.substr(from, kShown), text.substr(from, kShown))
            << name << " of lord " << lord
            << " is different after the server has been saved and loaded. Is a field missing in SAVED_AS?";
    }
}

void ServerTest::play(std::shared_ptr<Role> role) {
    // The account must get its copy of the pointer first, because the next line moves the role
    // away.
    World::instance().accounts[kAccount] = {kAccount, "", {role}};
    player.enter(std::move(role));
}

ServerTest::Player& ServerTest::meet(const std::string& name, int level) {
    auto& roles = World::instance().accounts[kOthers].roles;
    const auto role = std::make_shared<Role>();
    // Counts on from the id of the player: the first lord met gets 100002, the next 100003. The
    // size must be read before the role is added below.
    role->id = player.role().id + 1 + std::ssize(roles);
    role->serverId = player.role().serverId;
    role->info.set_name(name);
    role->info.set_level(level);
    roles.push_back(role);
    // The clients are held by pointers, so a reference returned earlier stays valid when the
    // vector grows.
    m_others.push_back(std::make_unique<Player>());
    m_others.back()->enter(role);
    return *m_others.back();
}

std::string ServerTest::command(const std::string& line) {
    // Commands travel as the content of a chat message, so they take the same way through send()
    // as other requests.
    msg::msgc10800 request;
    request.set_channel(1);
    request.set_role_id(player.role().id);
    request.set_content(line);
    return inWords(send(player, request));
}

void ServerTest::setItems(int itemId, int64_t count) {
    // Spends all that the lord holds and then gives the wanted number, so the result doesn't
    // depend on the earlier count. With 0 nothing is given.
    if (const int64_t held = countOf(player, itemId)) spend(player, {{itemId, held}});
    if (count > 0) giveItems(player, {{itemId, count}});
}

std::string ServerTest::cardsOf(Peer& who, const std::string& field, int first, int count) {
    std::string text;
    for (const msg::msghero& hero : heroesOf(who)) {
        // The order of both conditions matters: a deputy must not use up `first`. With first = 1
        // and count = 2, the heroes A, deputy, B and C give the cards of B and C.
        if (hero.primary() != 0 || first-- > 0) continue;  // deputies don't fight
        if (count-- > 0) text += field + ": " + std::to_string(hero.id()) + " ";
    }
    return text;
}

void ServerTest::pass(double seconds) {
    // Moves the time in one step and then runs the due work, which therefore sees the new time.
    World::instance().pass(seconds);
    WorldRule::runSecond();
}

void ServerTest::Player::send(const google::protobuf::Message& message) {
    // Cuts off "msg.", so "msg.msgs10400" is stored as "msgs10400".
    names.push_back(message.GetTypeName().substr(4));
    texts.push_back(message.ShortDebugString());
}

testing::AssertionResult ServerTest::has(const std::string& text, const std::string& part) {
    constexpr size_t kShown = 1000;  // reports of fights are very long
    // Searches the whole text but prints only its beginning, so the part can be found without
    // being visible in the output.
    return testing::AssertionResult(text.find(part) != std::string::npos)
           << '"' << part << "\" in \"" << text.substr(0, kShown) << '"';
}

testing::AssertionResult ServerTest::Player::hasReceived(const std::string& part) {
    names.clear();
    // Takes the texts away, so a second call finds only what has arrived since the first.
    return has(fmt::format("{}", fmt::join(std::exchange(texts, {}), "\n")), part);
}

std::string ServerTest::changeOf(int64_t item, int64_t change) {
    // The sign is printed for gains too, as in "虎纹宝匣 +1". An id without a row appears as a number.
    const auto row = ItemConfig::find(item);
    return fmt::format("{} {:+}", row ? row->name : std::to_string(item), change);
}

std::string ServerTest::Player::gains() {
    std::map<int64_t, int64_t> changes = ownedBy(*this);
    // Subtracts the counts from before the last request. If the last 10 pieces were spent, the
    // type is missing now, so its change starts at 0 and becomes -10.
    for (const auto& [id, count] : owned) changes[id] -= count;
    std::vector<std::string> costs, goods;
    for (const auto& [id, change] : changes) {
        if (change != 0) (change < 0 ? costs : goods).push_back(changeOf(id, change));
    }
    // Costs come before gains, each sorted by id as in the map, so tests can compare the whole
    // text.
    std::ranges::move(goods, std::back_inserter(costs));
    return fmt::format("{}", fmt::join(costs, ", "));
}

std::string ServerTest::send(Player& who, const google::protobuf::Message& request) {
    // Cuts off "msg.msgc": "msg.msgc10461" becomes "10461", which also gives the name of the
    // reply, "msgs10461".
    const std::string number = request.GetTypeName().substr(8);
    // A request without fields counts as a query, which expectSameLoginAfterSaving() repeats after
    // each login.
    if (request.ByteSizeLong() == 0) who.queries.insert(std::stoi(number));
    who.owned = ownedBy(who);
    who.names.clear();
    who.texts.clear();
    // The partial form also accepts a request in which required fields are missing, so tests can
    // send incomplete ones.
    Rules::handle(who, std::stoi(number), request.SerializePartialAsString());
    const auto reply = std::find(who.names.rbegin(), who.names.rend(), "msgs" + number);
    // The search runs backwards and finds the last reply with this number. The distance to rend()
    // minus 1 is its index: for the last of 4 messages, 4 - 1 = 3.
    return reply == who.names.rend() ? "no reply" : who.texts[static_cast<size_t>(who.names.rend() - reply) - 1];
}

std::string ServerTest::inWords(std::string reply) {
    constexpr std::string_view kCode = "err_code: ";
    const size_t found = reply.find(kCode);
    if (found == std::string::npos) return reply;
    // If the code ends the reply, `end` is npos; substr() then takes the rest, and std::min limits
    // the replaced part. A code without a text stays a number.
    const size_t begin = found + kCode.size(), end = reply.find(' ', begin);
    const std::string* text = Serialize::find(std::stoi(reply.substr(begin, end - begin)));
    return text ? reply.replace(begin, std::min(end, reply.size()) - begin, *text) : reply;
}

std::vector<msg::msgmail> ServerTest::lettersOf(const Player& who, const std::string& title) {
    std::vector<msg::msgmail> letters;
    // Only the latest push counts, because each one contains the whole box; adding up older ones
    // would count letters twice. Without a push the result is empty.
    const auto push = std::find(who.names.rbegin(), who.names.rend(), "msgs11001");
    if (push == who.names.rend()) return letters;
    msg::msgs11001 box;  // contains all mails
    const auto place = static_cast<size_t>(who.names.rend() - push) - 1;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(who.texts[place], &box));
    std::ranges::copy_if(box.mail_list(), std::back_inserter(letters),
                         [&](const msg::msgmail& mail) { return mail.title() == title; });
    return letters;
}
int64_t ServerTest::lettersBrought(const std::string& title, int item) const {
    int64_t sum = 0;
    for (const msg::msgmail& letter : letters(title)) {
        // Adds the item over all letters with this title, even if one letter has several rewards
        // of it.
        for (const auto& reward : letter.reward_list()) sum += reward.id() == item ? reward.num() : 0;
    }
    return sum;
}

void ServerTest::clearReceived() {
    player.names.clear();
    player.texts.clear();
}

bool ServerTest::wasAnnounced(const std::string& part) const {
    for (size_t i = 0; i < player.names.size(); ++i) {
        msg::msgs10800 push;
        if (player.names[i] != "msgs10800") continue;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(player.texts[i], &push));
        // The sender 0 stands for the server itself, so a lord who writes the same words in the
        // chat doesn't count as an announcement.
        if (push.chat().from_role().id() == 0 && has(push.chat().content(), part)) return true;
    }
    return false;
}
