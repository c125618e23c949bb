/*
 * Turns the bytes of a request into a message, runs the rule registered for its command and sends
 * the reply; the code also keeps the server clock and runs work that no client requests. Rule,
 * LevelRequirement, WorldRule and RoleRule objects fill the tables here, and handle(), runSecond()
 * and runLogin() read them. Each of these three catches up on due world work before it does its
 * own, so that it meets a current world. Time comes from World, whose clock is the device's clock
 * plus two corrections, unless runAt() fixes it to one second.
 */
#include <google/protobuf/text_format.h>

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <sstream>

#include "Commands.h"
#include "Server.h"
#include "Storage.h"
#include "Util/MessageFields.h"
#include "Util/ServerDate.h"
#include "Util/TextCheck.h"
#include "platform/Clock.h"
#include "platform/Log.h"
#include "platform/Random.h"

using namespace google::protobuf;

namespace {

// A local static exists as soon as the first Rule registers, although the order in which static
// objects of different files are constructed isn't defined. The other tables below rely on this
// too.
std::map<int, Rules::Handler>& handlers() {
    static std::map<int, Rules::Handler> all;
    return all;
}

// Holds functions instead of numbers, so the level is determined at the request and not while
// static objects are still being constructed.
std::map<int, int (*)()>& openLevels() {  // by command
    static std::map<int, int (*)()> all;
    return all;
}
void checkOpen(Peer& peer, int command) {
    const auto level = openLevels().find(command);
    // hasRole() has to come before role(), which would refuse a client that hasn't entered with a
    // lord yet.
    if (level == openLevels().end() || !peer.hasRole() || !peer.role().isNewcomer) return;
    if (peer.role().info.level() < level->second()) refuse(kFeatureClosed);
}

std::unique_ptr<Message> newMessage(const std::string& name) {
    // An unknown name gives null. In handle(), this is how a command without a reply message ends
    // up with a null `reply`.
    const Descriptor* type = DescriptorPool::generated_pool()->FindMessageTypeByName("msg." + name);
    return std::unique_ptr<Message>(type ? MessageFactory::generated_factory()->GetPrototype(type)->New() : nullptr);
}

// Throws an exception if a text is very long or isn't valid UTF-8.
void checkTexts(const Message& request) {
    // In bytes, so a text with three bytes per character can have 666 characters.
    constexpr size_t kLongest = 2000;
    const Reflection& values = *request.GetReflection();
    std::vector<const FieldDescriptor*> fields;
    // Lists only the fields that are set, so the getters below don't return default values.
    values.ListFields(request, &fields);
    for (const FieldDescriptor* field : fields) {
        const bool isList = field->is_repeated();
        for (int i = 0; i < (isList ? values.FieldSize(request, field) : 1); ++i) {
            if (field->cpp_type() == FieldDescriptor::CPPTYPE_MESSAGE) {
                checkTexts(isList ? values.GetRepeatedMessage(request, field, i) : values.GetMessage(request, field));
            } else if (field->cpp_type() == FieldDescriptor::CPPTYPE_STRING) {
                // This type also covers `bytes` fields, so they have to be valid UTF-8 as well.
                const std::string text =
                    isList ? values.GetRepeatedString(request, field, i) : values.GetString(request, field);
                if (text.size() > kLongest) throw std::runtime_error("a text is too long");
                if (!isUtf8(text)) throw std::runtime_error("a text isn't valid UTF-8");
            }
        }
    }
}

void refuseWith(int code, Message* reply) {
    if (!reply) return;
    // Removes what the rule had filled in before it was refused.
    reply->Clear();
    MessageFields::setNumber(*reply, "err_code", code);
}

}  // namespace

void Rules::add(const Message& request, const Message* reply, Handler handler) {
    // Cuts off the eight characters of "msg.msgc": "msg.msgc12110" becomes "12110".
    const std::string number = request.GetTypeName().substr(8);
    if (reply && reply->GetTypeName() != "msg.msgs" + number)
        throw std::logic_error("the rule for " + number + " has the reply of another command");
    if (!handlers().emplace(std::stoi(number), std::move(handler)).second)
        throw std::logic_error("there are two rules for " + number);
}

void Rules::handle(Peer& peer, int command, std::string_view bytes) {
    const std::string number = std::to_string(command);
    const auto request = newMessage("msgc" + number), reply = newMessage("msgs" + number);
    // The partial variant also accepts a request that lacks required fields. Bytes that can't be
    // parsed get no reply at all and don't count for Luck.
    if (!request || !request->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size()))) {
        std::printf("%s is not a valid request\n", number.c_str());
        return;
    }
    // Has to run before meetRequest(), because the due work seeds the random numbers itself. In
    // the other order, the rule's random results would depend on which work happened to be due.
    World::instance().runDueRules();
    if (auto& luck = World::instance().luck) luck->meetRequest(command);
    try {
        const auto rule = handlers().find(command);
        if (rule == handlers().end()) {
            logOnce("no rule for " + number);  // tools/road prints these lines
            refuse(kNoCommand);
        }
        checkTexts(*request);
        checkOpen(peer, command);
        // False means that the rule takes no third parameter and has sent its replies itself. An
        // exception from the rule doesn't undo its earlier changes, so rules have to refuse before
        // they change data.
        if (!rule->second(peer, *request, reply.get())) return;
        if (reply) MessageFields::copyMissing(*request, *reply);
    } catch (const Refusal& refusal) {
        // Refusal is a std::exception too, so this handler has to stand before the general one;
        // otherwise the client would get kServerFault for each refusal.
        refuseWith(refusal.code, reply.get());
    } catch (const std::exception& broken) {
        std::printf("the rule for %s failed: %s\n", number.c_str(), broken.what());
        refuseWith(kServerFault, reply.get());
    }
    if (reply)
        peer.send(*reply);
    else
        std::printf("command %s has no reply\n", number.c_str());
}

LevelRequirement::LevelRequirement(int (*level)(), std::initializer_list<int> commands) {
    for (const int command : commands) openLevels()[command] = level;
}

void Luck::meet(int what, int64_t time) const {
    constexpr unsigned kPrime = 1'000'003;
    // Unsigned arithmetic simply wraps around. With seed 1, the second request of command 5 gives
    // (1,000,003 + 5) * 1,000,003 + 2, modulo the range of unsigned.
    randomSource().seed((m_seed * kPrime + static_cast<unsigned>(what)) * kPrime + static_cast<unsigned>(time));
}
void Luck::meetRequest(int command) { meet(command, ++m_times[command]); }
// Within runAt(), this is the hour in which the work was due, so work that is made up later gets
// the same random numbers as on time.
void Luck::meetHour() { meet(0, ::now() / 3600); }

namespace {
// The last second for which the due rules have run, 0 before the first run; and by how many seconds the device's clock
// has been set back.
struct Life {
    int64_t lived = 0, ahead = 0;
    SAVED_AS("Life", lived, ahead);
};
// Earlier versions stored the time of the last run in several other states. Even older ones stored it only with the
// legions.
const Migration oneLife("2026-12-26 one life", [](Migration::States& saved) {
    int64_t lived = 0;
    if (const auto wars = saved.find("WarsSettled"); wars != saved.end()) {
        lived = wars->second.value("until", lived);
    } else if (const auto legions = saved.find("Legions"); legions != saved.end()) {
        for (const auto& legion : legions->second.value("all", nlohmann::json::object()))
            lived = std::max(lived, legion.value("livedHours", int64_t{0}) * 3600);
    }
    if (lived > 0) saved["Life"] = {{"lived", lived}};
    saved.erase("WarsSettled");
    saved.erase("WorldPeriods");
    saved.erase("LegionSeason");
});
}  // namespace

World& World::instance() {
    static World world;
    return world;
}

static constexpr int64_t kAge = 3 * kDaySeconds;  // a new server counts as this old

// If midnight is less than 15 minutes away, the clock starts after it. Otherwise the daily reset could happen in the
// middle of a test.
World::World() {
    constexpr int64_t kNear = 15 * 60;
    // now() is the member here, in milliseconds. The global one would call instance() while the
    // world is still being constructed. At 23:50, `left` is 600 and the clock moves to midnight.
    const int64_t time = now() / 1000, left = serverMidnight(time) + kDaySeconds - time;
    if (left <= kNear) pass(static_cast<double>(left));
    openTime = now() / 1000 - kAge;
}
void World::makeRepeatable() {
    constexpr int64_t kThursday = 1804125900;        // 2027-03-04
    const int64_t lived = states.get<Life>().lived;  // 0 for a new world
    luck.emplace(1);
    allowsCommands = true;
    m_ahead = 0;
    // now() contains both corrections, so with m_ahead at 0 the whole difference goes into
    // m_shift, and now() returns exactly the wanted time.
    m_shift += (lived > 0 ? lived : kThursday) * 1000 - now();
    if (lived == 0) openTime = kThursday - kAge;
}

int64_t now() { return World::instance().now() / 1000; }
int64_t serverDayNow() { return serverDay(now()); }
int64_t serverWeek(int64_t time) {
    constexpr int kThursday = 3;  // 1970-01-01 was a Thursday, three days after Monday
    // Day 3, the first Sunday, gives 6 / 7 = 0; day 4, a Monday, gives 7 / 7 = 1.
    return (serverDay(time) + kThursday) / 7;
}

int64_t World::now() const { return m_second ? *m_second * 1000 : Clock::now() + m_shift + m_ahead; }
int64_t World::present() const { return (Clock::now() + m_shift + m_ahead) / 1000; }
void World::runAt(int64_t second, const std::function<void()>& work) {
    const auto before = std::exchange(m_second, second);
    // Unlike a unique_ptr, a shared_ptr calls its deleter even for a null pointer. Restoring
    // `before` instead of clearing m_second keeps nested calls correct.
    const std::shared_ptr<void> back(nullptr, [&](void*) { m_second = before; });  // also after an exception
    work();
}
void World::skipToMorning() {
    constexpr int64_t kEight = 8 * 3600;
    const int64_t today = (serverMidnight(::now()) + kEight) * 1000;
    // At 7:00 this adds one hour, at 9:00 it adds -1 + 24 = 23 hours.
    m_shift += today - now() + (today < now() ? kDaySeconds * 1000 : 0);
}

std::vector<std::unique_ptr<Message>> readMessages(const std::string& folder) {
    namespace fs = std::filesystem;
    std::vector<fs::path> files;
    for (const auto& entry : fs::directory_iterator(fs::path("server/data") / folder)) files.push_back(entry.path());
    // The directory iterator returns the files in no defined order.
    std::ranges::sort(files);
    std::vector<std::unique_ptr<Message>> messages;
    for (const fs::path& file : files) {
        std::ifstream in(file);
        std::stringstream text;
        text << in.rdbuf();
        const std::string content = text.str();
        // Each message consists of its name and its fields in braces.
        for (size_t at = content.find("msgs"); at != std::string::npos; at = content.find("msgs", at)) {
            const size_t open = content.find('{', at);
            size_t end = open;
            // Finds the brace that closes the message: for "{ a { } }" the depth goes 1, 2, 1, 0.
            // Braces in quoted texts count as well.
            for (int depth = 0; end < content.size(); ++end) {
                depth += content[end] == '{';
                depth -= content[end] == '}';
                if (depth == 0) break;
            }
            const std::string name = content.substr(at, content.find_first_of(" \n{", at) - at);
            auto message = newMessage(name);
            if (message && TextFormat::ParseFromString(content.substr(open + 1, end - open - 1), message.get()))
                messages.push_back(std::move(message));
            else
                std::printf("%s: %s can't be read\n", file.c_str(), name.c_str());
            // Continues behind the closing brace, so "msgs" within the fields doesn't start
            // another message.
            at = end;
        }
    }
    return messages;
}

namespace {
struct RoleWork {
    RoleRule::Work atLogin, everySecond;
    RoleRule::Turn turn;
};
std::vector<RoleWork>& roleWork() {
    static std::vector<RoleWork> all;
    return all;
}

struct WorldWork {
    WorldRule::Time next;
    WorldRule::Work work;
};
// runDueRules() keeps pointers to these entries, so no WorldRule may be added while it runs.
std::vector<WorldWork>& worldWork() {
    static std::vector<WorldWork> all;
    return all;
}
}  // namespace

void runGuarded(const std::function<void()>& work) {
    try {
        work();
    } catch (const std::exception& broken) {
        // This also catches a Refusal, so refuse() merely ends the work here.
        logOnce(std::string("work without a request failed: ") + broken.what());
    }
}

WorldRule::WorldRule(Time next, Work work) { worldWork().push_back({std::move(next), std::move(work)}); }

void World::runDueRules() {
    if (m_second) return;
    // These are references into the saved state, so assigning to them is what stores the progress.
    auto& [lived, ahead] = states.get<Life>();
    m_ahead = ahead * 1000;
    // If the device's clock jumps forward by about as much as it was set back before, or by more, it has probably been
    // corrected. The tolerance is for a clock that was set by hand.
    constexpr int64_t kByHand = 600;
    const int64_t leap = present() - lived;
    // Example: the clock was set back by 7200 seconds, so `ahead` is 7200. Once it is corrected,
    // `leap` is about 7200, which is at least 6600, and the correction is dropped. After an hour
    // off, `leap` is only 3600 and it stays.
    if (leap > kByHand && leap >= ahead - kByHand) m_ahead = 0;
    // If the clock was set back, the server time continues from the last second instead of repeating the time.
    m_ahead += std::max<int64_t>(0, lived - present()) * 1000;
    ahead = m_ahead / 1000;
    int64_t until = present();
    if (dayEnd(until - 1) == until) --until;  // the last second of a day isn't over yet
    // A new world has no past to catch up on, so it starts one second ago and not in 1970.
    if (lived == 0) lived = until - 1;
    using Due = std::pair<int64_t, const WorldWork*>;
    const auto nextOf = [](const WorldWork& one, int64_t after) {
        int64_t next = kNever;
        // The maximum guarantees that the loop below advances. If the time function throws, the
        // rule counts as never due in this step.
        runGuarded([&] { next = std::max(one.next(after), after + 1); });
        return next;
    };
    // Each round moves to the earliest second in which a rule is due, at most to `until`. With
    // rules due at 130, 120 and 120, the first is dropped when 120 turns up, and the other two run
    // together.
    while (lived < until) {
        int64_t second = until;
        std::vector<Due> due;
        runAt(lived, [&] {
            for (const WorldWork& one : worldWork()) {
                const int64_t next = nextOf(one, lived);
                if (next < second) due.clear();
                second = std::min(second, next);
                if (next == second) due.emplace_back(0, &one);
            }
        });
        // Set before the work runs, so work that fails isn't repeated.
        lived = second;
        runAt(second, [&] {
            // Replaces the 0 with the time when the rule is due again, by which the next line
            // sorts. All times are determined before any work can change them.
            for (auto& [next, one] : due) next = nextOf(*one, second);
            std::ranges::stable_sort(due, {}, &Due::first);
            for (const auto& [next, one] : due) {
                if (luck) luck->meetHour();
                runGuarded(one->work);
            }
        });
    }
}

WorldRule::Time every(int64_t seconds) {
    // Counts in multiples since 1970, not from the server's start: every(420) after 1000 gives
    // 1000 - 160 + 420 = 1260. `seconds` must not be 0.
    return [seconds](int64_t after) { return after - after % seconds + seconds; };
}
int64_t newDay(int64_t after) { return serverMidnight(after) + kDaySeconds; }
// The + 1 matters if `after` is itself the last second of a day: the result is then the end of the
// next day instead of `after` again.
int64_t dayEnd(int64_t after) { return newDay(after + 1) - 1; }
int64_t weekEnd(int64_t after) {
    int64_t end = dayEnd(after);
    while (serverWeek(end) == serverWeek(end + 1)) end += kDaySeconds;
    return end;
}
// Needs present(), because now() returns the second that is being caught up on while time
// functions run.
int64_t eachSecond(int64_t after) { return std::max(after + 1, World::instance().present()); }

void WorldRule::runSecond() {
    World::instance().runDueRules();
    // Collected first, because the work can make players leave. The shared pointers keep the lords
    // alive meanwhile.
    std::vector<std::shared_ptr<Role>> played;
    for (const auto& [name, account] : World::instance().accounts)
        std::ranges::copy_if(account.roles, std::back_inserter(played), [](const auto& role) { return role->player; });
    for (const auto& role : played) {
        for (const RoleWork& one : roleWork()) {
            if (!one.everySecond || !role->player) continue;
            if (auto& luck = World::instance().luck) luck->meetHour();
            runGuarded([&] { one.everySecond(*role->player); });
        }
    }
}

RoleRule::RoleRule(Work atLogin, Work everySecond, Turn turn) {
    roleWork().push_back({std::move(atLogin), std::move(everySecond), turn});
}
void RoleRule::runLogin(Peer& peer) {
    World::instance().runDueRules();
    for (const Turn turn : {kRunsFirst, kRunsAfter}) {
        for (const RoleWork& work : roleWork()) {
            if (work.atLogin && work.turn == turn) runGuarded([&] { work.atLogin(peer); });
        }
    }
}

namespace {
struct Later {
    int64_t time = 0;
    RoleRule::Work work;
};
const RoleRule later(nullptr, [](Peer& peer) {
    auto& all = peer.role().state<std::vector<Later>>();
    // Due work is moved out before it runs, because it can call after() itself, which would change
    // the list during the iteration. It runs in the order of the after() calls, not of the times.
    std::vector<Later> due;
    std::erase_if(all, [&](Later& one) {
        if (one.time > World::instance().now()) return false;
        due.push_back(std::move(one));
        return true;
    });
    for (const Later& one : due) runGuarded([&] { one.work(peer); });
});
}  // namespace

void after(Peer& peer, double seconds, RoleRule::Work work) {
    // In milliseconds of server time, so World::pass() also brings the work closer.
    const int64_t time = World::instance().now() + static_cast<int64_t>(seconds * 1000);
    peer.role().state<std::vector<Later>>().push_back({time, std::move(work)});
}
