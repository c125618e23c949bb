/*
 * Supplies the other lords and the legions. On the first call the known ones are read from
 * people.json, and a crowd of further lords is computed from the legions; after that nothing
 * changes, so the pointers handed out stay valid. Lookups go through both groups, and describe()
 * copies a lord into the messages that show him.
 */
#include "People.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "Hero/HeroTables.h"
#include "Tables.h"
#include "Tier.h"
#include "Util/FindIn.h"

namespace {

struct People {
    std::vector<Lord> lords, others;
    std::vector<Legion> legions;
};

// Nobody meets them but in a legion, or when they ask to join one.
std::vector<Lord> makeOthers(const std::vector<Legion>& legions) {
    // 10 x 8 x 10 parts make the 800 names of kNames, so the lists and that number must change
    // together.
    constexpr const char *kFirst[] = {"程", "黄", "杨", "郑", "许", "邓", "冯", "于", "蒋", "魏"},
                         *kSecond[] = {"伯", "仲", "叔", "季", "子", "元", "公", "文"},
                         *kThird[] = {"达", "恭", "谦", "瑜", "渊", "礼", "昭", "宁", "信", "朗"};
    constexpr int64_t kFirstId = 1001;
    constexpr int kNames = 800, kLoners = 40;
    std::vector<Lord> others;
    const auto add = [&](int64_t legion, int level) {
        // 7 and 800 have no common divisor, so 800 lords pass before a name returns. The lord with
        // n = 20 gets 140: first part 0, second 14 % 8 = 6, third 140 / 80 = 1, which is 程公恭. His
        // id follows from n as well, so another order of the calls below would give the ids to
        // other people.
        const auto n = others.size(), name = n * 7 % kNames;
        others.push_back({.id = kFirstId + static_cast<int64_t>(n),
                          .name = std::string(kFirst[name % 10]) + kSecond[name / 10 % 8] + kThird[name / 80],
                          .icon = static_cast<int>(n % 5) + 1,
                          .level = level,
                          .tier = std::clamp(level / 3, 1, kHighestTier),
                          .power = int64_t{level} * level * 140,
                          .legion = legion});
    };
    for (const Legion& legion : legions) {
        // From 8 to 21 members: legion 3 gets 8 + 15 % 14 = 9. Their levels spread from 12 to 51;
        // its second one has 12 + (33 + 17) % 40 = 22.
        for (int64_t n = 0; n < 8 + legion.id * 5 % 14; ++n)
            add(legion.id, 12 + static_cast<int>((legion.id * 11 + n * 17) % 40));
    }
    // These have to come last, since findLoner() takes everybody from the first lord without a
    // legion to the end for a loner.
    for (int n = 0; n < kLoners; ++n) add(0, 10 + n % 25);
    return others;
}

const People& people() {
    static const People all = [] {
        People read;
        const auto file = nlohmann::json::parse(std::ifstream(STANDIN_DATA "/people.json"));
        for (const auto& row : file["lords"])
            read.lords.push_back(
                {row["id"], row["name"], row["icon"], row["level"], row["tier"], row["power"], row["legion"]});
        for (const auto& row : file["legions"])
            read.legions.push_back({row["id"], row["name"], row["level"], row["leader"]});
        read.others = makeOthers(read.legions);
        return read;
    }();
    return all;
}

}  // namespace

const std::vector<Lord>& lords() { return people().lords; }
const std::vector<Legion>& legions() { return people().legions; }
const Lord* findLord(int64_t id) {
    const Lord* lord = findIn(lords(), id, &Lord::id);
    return lord ? lord : findIn(people().others, id, &Lord::id);
}
// The number wraps around: with 40 loners, 43 gives the same one as 3.
const Lord* findLoner(size_t number) {
    const auto& others = people().others;
    const auto first = std::ranges::find(others, 0, &Lord::legion);
    return &first[static_cast<ptrdiff_t>(number) % (others.end() - first)];
}
const Legion* findLegion(int64_t id) { return findIn(legions(), id, &Legion::id); }

std::vector<const Lord*> Legion::members() const {
    std::vector<const Lord*> members;
    for (const auto* all : {&people().lords, &people().others}) {
        for (const Lord& lord : *all) {
            if (lord.legion == id) members.push_back(&lord);
        }
    }
    return members;
}

// The country follows from the id: lord 1001 has 1001 % 4 + 1 = 2. Of its heroes he gets up to
// six, the highest quality first and among equals the higher hero id, so he has the same ones each
// time.
std::vector<int> Lord::heroes() const {
    constexpr int kCountries = 4;
    constexpr size_t kMost = 6;
    std::vector<std::pair<int, int>> found;  // quality, hero
    for (const auto& row : HeroConfig::rows()) {
        if (row.country == id % kCountries + 1) found.emplace_back(row.quality, row.id);
    }
    std::ranges::sort(found, std::greater());
    std::vector<int> heroes;
    for (const auto& [quality, hero] : found) {
        if (heroes.size() < kMost) heroes.push_back(hero);
    }
    return heroes;
}

// The next one in a ring, which is never his own: 1001 gives 1002, and 1003 gives 1001 again.
int otherServer(int own) {
    constexpr int kFirst = 1001, kServers = 3;
    return kFirst + (own - kFirst + 1) % kServers;
}

Lord lordOf(Peer& peer) {
    const msg::msgs10200& info = peer.role().info;
    return {.id = peer.role().id,
            .name = info.name(),
            .icon = info.icon(),
            .level = info.level(),
            .tier = tierOf(peer).now};
}

void describe(const Lord& lord, msg::msgrolebase& out) {
    out.set_id(lord.id);
    out.set_name(lord.name);
    out.set_icon(lord.icon);
    out.set_cur_rank_level(lord.tier);
}

void describe(const Lord& lord, msg::msgrolegroup& out) {
    constexpr int kLeader = 1, kMember = 5;
    const Legion* legion = findLegion(lord.legion);
    // Without a legion the message stays as it was.
    if (!legion) return;
    out.set_group_id(legion->id);
    out.set_group_name(legion->name);
    out.set_group_title(legion->leader == lord.id ? kLeader : kMember);
}
