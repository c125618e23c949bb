#include "People.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "Careers.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "contests/Tier.h"
#include "legion/Legions.h"
#include "shared/contests/MatchNpcConfig.h"
#include "shared/heroes/HeroTables.h"
#include "shared/legion/LegionWorth.h"

namespace {

struct People {
    std::vector<Lord> lords, others, warlords;
    // Indexes in `others`: the first lord without a legion, and the first of the lords who were generated as opponents
    // for matches. These opponents make no progress.
    size_t firstLoner = 0, firstOfMatch = 0;
    std::vector<FirstLegion> legions;
};

constexpr int kHighestLevel = 100, kOfEachLevel = 3;
constexpr int64_t kFirstOther = 1001;  // the first id of the generated lords; their ids have no gaps

// Generates lords in addition to those of server/data/people.json: members of legions, lords who ask to join a legion,
// and opponents in matches.
void addOthers(People& people) {
    constexpr size_t kMax = 1200;
    std::vector<Lord>& others = people.others;
    others.reserve(kMax);  // the vector must not move its elements, because legions store pointers to them
    const auto add = [&](int level) -> const Lord* {
        const auto n = others.size();
        return &others.emplace_back(Lord{.id = kFirstOther + static_cast<int64_t>(n),
                                         .name = commonName(n),
                                         .icon = commonPortrait(n),
                                         .days = daysTo(level)});
    };
    for (FirstLegion& legion : people.legions) {
        for (int64_t n = 0; n < 8 + legion.id * 5 % 14; ++n)
            legion.members.push_back(add(12 + static_cast<int>((legion.id * 11 + n * 17) % 40)));
    }
    people.firstLoner = others.size();
    for (size_t n = 0; n < kLordsWithoutLegion; ++n) add(10 + static_cast<int>(n % 25));
    // One legion has no free place.
    constexpr int64_t kFull = 3;
    FirstLegion& full = mustExist(findIn(people.legions, kFull, &FirstLegion::id));
    for (int n = 0; std::ssize(full.members) < LegionWorth::maxMembersAt(full.level); ++n)
        full.members.push_back(add(10 + n % 25));
    people.firstOfMatch = others.size();
    // Three lords of each level are enough to fill a match, because its lords can come from several levels.
    for (int level = 1; level <= kHighestLevel; ++level) {
        for (int n = 0; n < kOfEachLevel; ++n) add(level);
    }
    // Adds members until each legion has at least 20.
    for (FirstLegion& legion : people.legions) {
        for (int64_t n = std::ssize(legion.members); n < 20 + legion.id % 4; ++n)
            legion.members.push_back(add(12 + static_cast<int>((legion.id * 7 + n * 13) % 40)));
    }
}

// Sets the lord's progress for a number of days after the server's first week. It is computed from the `days` that he
// had when the server started, so that repeated calls don't add up.
void live(Lord& lord, int64_t days) {
    static std::map<int64_t, double> first;
    lord.days = first.try_emplace(lord.id, lord.days).first->second + static_cast<double>(days) * lord.pace();
    const Career career = careerOf(lord);
    lord.level = career.level;
    lord.tier = career.tier;
    lord.power = career.power;
}

People readPeople() {
    People read;
    const auto file = nlohmann::json::parse(std::ifstream("server/data/people.json"));
    for (const auto& row : file["legions"])
        read.legions.push_back({row["id"], row["name"], row["level"], row["leader"], {}});
    // The vector must not move its elements, because legions store pointers to them.
    read.lords.reserve(file["lords"].size());
    for (const auto& row : file["lords"]) {
        read.lords.push_back({.id = row["id"], .name = row["name"], .icon = row["icon"], .days = daysTo(row["level"])});
        const int64_t legion = row["legion"];
        mustExist(findIn(read.legions, legion, &FirstLegion::id)).members.push_back(&read.lords.back());
    }
    addOthers(read);
    for (const MatchNpcConfig& row : MatchNpcConfig::rows()) {
        Lord& warlord = read.warlords.emplace_back(
            Lord{.id = row.id, .name = row.name, .icon = row.icon, .days = daysTo(row.level)});
        live(warlord, 0);
    }
    return read;
}

// Returns the computer-controlled lords without updating their progress for today.
People& everybody() {
    static People all = readPeople();
    return all;
}
const Lord* lordIn(const People& all, int64_t id) {
    const bool isOther = id >= kFirstOther && id < kFirstOther + std::ssize(all.others);
    if (isOther) return &all.others[static_cast<size_t>(id - kFirstOther)];
    const Lord* lord = findIn(all.lords, id, &Lord::id);
    return lord ? lord : findIn(all.warlords, id, &Lord::id);
}

const People& people() {
    constexpr int64_t kSettling = 7;
    People& all = everybody();
    static int64_t livedFor = -1;
    const int64_t days = std::max<int64_t>(0, serverDayNow() - serverDay(World::instance().openTime) - kSettling);
    if (std::exchange(livedFor, days) != days) {
        for (Lord& lord : all.lords) live(lord, days);
        for (size_t i = 0; i < all.others.size(); ++i) {
            const bool isOfMatch = i >= all.firstOfMatch && i < all.firstOfMatch + kHighestLevel * kOfEachLevel;
            live(all.others[i], isOfMatch ? 0 : days);
        }
    }
    return all;
}

}  // namespace

int commonPortrait(size_t number) {
    constexpr int kOfPlayers = 3, kLast = 34, kMissing = 7;  // the portraits 4 to 10 don't exist
    const int place = static_cast<int>(number % (kLast - kMissing)) + 1;
    return place > kOfPlayers ? place + kMissing : place;
}

std::string commonName(size_t number) {
    constexpr const char* kFirst[] = {
        "程", "黄", "杨", "郑", "许", "邓", "冯", "于", "蒋", "魏", "曾", "彭", "吕", "苏", "卢", "贾", "丁", "薛",
        "叶", "阎", "余", "潘", "杜", "戴", "夏", "钟", "汪", "田", "任", "姜", "范", "方", "石", "姚", "谭", "廖",
        "邹", "熊", "金", "陆", "郝", "孔", "白", "崔", "康", "毛", "邱", "秦", "江", "史", "顾", "侯", "邵", "孟",
        "龙", "万", "段", "雷", "钱", "汤", "尹", "黎", "易", "常", "武", "乔", "贺", "赖", "龚", "文"};
    constexpr const char *kSecond[] = {"伯", "仲", "叔", "季", "子", "元", "公", "文"},
                         *kThird[] = {"达", "恭", "谦", "瑜", "渊", "礼", "昭", "宁", "信", "朗"};
    constexpr size_t kWithOnes = 800;  // number of names with the same ten surnames
    const size_t name = number * 7 % kWithOnes, surname = number / kWithOnes * 10 + name % 10;
    return std::string(kFirst[surname % std::size(kFirst)]) + kSecond[name / 10 % 8] + kThird[name / 80];
}

const std::vector<Lord>& lords() { return people().lords; }
const std::vector<Lord>& warlords() { return people().warlords; }
std::vector<const Lord*> allLords() {
    std::vector<const Lord*> all;
    for (const auto* some : {&people().lords, &people().others}) {
        for (const Lord& lord : *some) all.push_back(&lord);
    }
    return all;
}
const std::vector<FirstLegion>& firstLegions() { return people().legions; }
Found<Lord> findComputerLord(int64_t id) { return {lordIn(people(), id), id}; }
const Lord* findLordWithoutLegion(size_t number) {
    return &people().others[people().firstLoner + number % kLordsWithoutLegion];
}

std::vector<int> Lord::heroes(int lineUp) const {
    constexpr int kCountries = 4;
    constexpr std::ptrdiff_t kSix = 6, kBest = 2 * kSix, kAll = 5 * kSix;
    // The heroes of his country come first, the best at the beginning. Heroes of the next countries fill the rest.
    std::vector<std::tuple<int, int, int>> found;
    for (const auto& row : HeroConfig::rows()) {
        const auto away = static_cast<int>((row.country - 1 - id % kCountries + kCountries) % kCountries);
        if (row.country > 0) found.emplace_back(away, -row.quality, row.id);
    }
    std::ranges::sort(found);
    // The place where the list begins depends on the lord, so that lords of the same country usually have different
    // heroes.
    const auto begin = found.begin(), best = begin + kBest, all = begin + kAll;
    std::rotate(begin, begin + id / kCountries % kBest, best);
    std::rotate(best, best + id / kCountries % (kAll - kBest), all);
    std::vector<int> heroes;
    for (auto hero = begin + (lineUp - 1) * kSix; std::ssize(heroes) < kSix; ++hero)
        heroes.push_back(std::get<2>(*hero));
    return heroes;
}

int otherServer(int own) {
    constexpr int kFirst = 1001, kServers = 3;
    return kFirst + (own - kFirst + 1) % kServers;
}

static std::shared_ptr<Role> roleIn(const Account& account, int64_t id) {
    const auto found = std::ranges::find(account.roles, id, &Role::id);
    return found == account.roles.end() ? nullptr : *found;
}
std::shared_ptr<Role> findRole(int64_t id) {
    if (id < World::kFirstRoleId) return nullptr;
    const auto& accounts = World::instance().accounts;
    // Remembers the account in which the lord was found last. The account is searched again each time, because tests
    // replace the accounts.
    static std::map<int64_t, std::string> owners;
    if (const auto owner = owners.find(id); owner != owners.end()) {
        const auto account = accounts.find(owner->second);
        if (auto role = account == accounts.end() ? nullptr : roleIn(account->second, id)) return role;
    }
    for (const auto& [name, account] : accounts) {
        if (auto role = roleIn(account, id)) {
            owners[id] = name;
            return role;
        }
    }
    return nullptr;
}

static void playAs(const std::shared_ptr<Role>& role, const std::function<void(Peer&)>& work) {
    struct Away : Peer {
        explicit Away(const std::shared_ptr<Role>& lord) : m_lord(*lord), m_leftAt(lord->leftAt) { enter(lord); }
        ~Away() override {
            leave();
            m_lord.leftAt = m_leftAt;  // he was not really online
        }
        void send(const google::protobuf::Message&) override {}
        bool isThere() const override { return false; }

    private:
        Role& m_lord;
        const int64_t m_leftAt;
    };
    if (role->player) return work(*role->player);
    Away player(role);
    work(player);
}

bool asPlayer(int64_t id, const std::function<void(Peer&)>& work) {
    const auto role = findRole(id);
    if (role) playAs(role, work);
    return role != nullptr;
}

bool isOnline(int64_t id, int64_t time) {
    if (!lordIn(everybody(), id)) {
        const auto role = findRole(id);
        return role && role->player && role->player->isThere();
    }
    // The percentage of lords who are online in each hour of the day. Each lord gets a new random number once per hour,
    // but not all lords at the same time.
    constexpr int kShares[] = {30, 12, 6,  3,  2,  3,  8,  20, 35, 45, 50, 55,
                               65, 60, 45, 40, 45, 55, 65, 75, 80, 75, 65, 45};
    constexpr int64_t kHour = 3600, kApart = 431;
    const int64_t hour = (time + id * kApart) / kHour;
    const auto mixed = static_cast<uint64_t>(id * 1'000'003 + hour) * 0x9E3779B97F4A7C15u;
    return static_cast<int>((mixed >> 32) % 100) < kShares[(time - serverMidnight(time)) / kHour];
}

bool hasGone(int64_t id) {
    constexpr int64_t kComesBack = 30;
    const auto role = findRole(id);
    return role && !role->player && now() - role->leftAt > kComesBack;
}

static std::vector<std::shared_ptr<Role>> allRoles() {
    std::vector<std::shared_ptr<Role>> all;
    for (const auto& [name, account] : World::instance().accounts)
        all.insert(all.end(), account.roles.begin(), account.roles.end());
    return all;
}
// An exception for one player doesn't stop the work for the others.
void asEachPlayer(const std::function<void(Peer&)>& work) {
    for (const auto& role : allRoles()) runGuarded([&] { playAs(role, work); });
}
void forEachPlayer(const std::function<void(Peer&)>& work) {
    for (const auto& role : allRoles()) {
        if (role->player) runGuarded([&] { work(*role->player); });
    }
}

Lord lordOf(Peer& peer) {
    const msg::msgs10200& info = peer.role().info;
    return {.id = peer.role().id,
            .name = info.name(),
            .icon = info.icon(),
            .level = info.level(),
            .tier = tierOf(peer).now};
}

std::optional<Lord> findLord(int64_t id) {
    std::optional<Lord> found;
    if (const auto lord = findComputerLord(id)) found = *lord;
    asPlayer(id, [&found](Peer& peer) { found = lordOf(peer); });
    return found;
}

std::optional<Lord> findLord(const std::string& name) {
    for (const auto& role : allRoles()) {
        if (role->info.name() == name) return findLord(role->id);
    }
    for (const Lord* lord : allLords()) {
        if (lord->name == name) return *lord;
    }
    return std::nullopt;
}

Lord currentLord(const Lord& stored) { return findLord(stored.id).value_or(stored); }
std::string currentName(int64_t id, const std::string& stored) { return currentLord({.id = id, .name = stored}).name; }

void describe(const Lord& lord, msg::msgrolebase& out) {
    out.set_id(lord.id);
    out.set_name(lord.name);
    out.set_icon(lord.icon);
    out.set_cur_rank_level(lord.tier);
}
