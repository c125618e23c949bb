#include "People.h"

#include <algorithm>
#include <fstream>
#include <nlohmann/json.hpp>

#include "Tables.h"
#include "Tier.h"

namespace {

struct People {
    std::vector<Lord> lords;
    std::vector<Legion> legions;
};

const People& people() {
    static const People all = [] {
        People read;
        const auto file = nlohmann::json::parse(std::ifstream(STANDIN_DATA "/people.json"));
        for (const auto& row : file["lords"])
            read.lords.push_back(
                {row["id"], row["name"], row["icon"], row["level"], row["tier"], row["power"], row["legion"]});
        for (const auto& row : file["legions"])
            read.legions.push_back({row["id"], row["name"], row["level"], row["leader"]});
        return read;
    }();
    return all;
}

template <class Row>
const Row* find(const std::vector<Row>& rows, int64_t id) {
    const auto row = std::ranges::find(rows, id, &Row::id);
    return row == rows.end() ? nullptr : &*row;
}

}  // namespace

const std::vector<Lord>& lords() { return people().lords; }
const std::vector<Legion>& legions() { return people().legions; }
const Lord* findLord(int64_t id) { return find(lords(), id); }
const Legion* findLegion(int64_t id) { return find(legions(), id); }

std::vector<const Lord*> Legion::members() const {
    std::vector<const Lord*> members;
    for (const Lord& lord : lords()) {
        if (lord.legion == id) members.push_back(&lord);
    }
    return members;
}

std::vector<int> Lord::heroes() const {
    constexpr int kCountries = 4;
    constexpr size_t kMost = 6;
    std::vector<std::pair<int, int>> found;  // quality, hero
    for (const auto& row : rowsOf("HeroConfig")) {
        if (row["country"] == id % kCountries + 1) found.emplace_back(row["quality"], row["hero_id"]);
    }
    std::ranges::sort(found, std::greater());
    std::vector<int> heroes;
    for (const auto& [quality, hero] : found) {
        if (heroes.size() < kMost) heroes.push_back(hero);
    }
    return heroes;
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
    if (!legion) return;
    out.set_group_id(legion->id);
    out.set_group_name(legion->name);
    out.set_group_title(legion->leader == lord.id ? kLeader : kMember);
}
