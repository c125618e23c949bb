#include "court/Offices.h"

#include <algorithm>
#include <array>
#include <map>
#include <set>

#include "Commands.h"
#include "Tables.h"
#include "Util/FindIn.h"
#include "Util/ServerDate.h"
#include "Util/TextCheck.h"
#include "activities/Missions.h"
#include "items/Items.h"
#include "items/Pool.h"
#include "legion/Legions.h"
#include "proto/OfficialPosition.pb.h"
#include "shared/account/CoinConfig.h"
#include "shared/court/OfficialTables.h"
#include "shared/lord/PlayerTables.h"
#include "social/Mail.h"

// The emperor's court (皇宫). All players share the same court.

namespace {

enum Refused {
    kNotEmperor = 13301,
    kOfficeTaken = 13302,
    kNoGift = 13303,
    kNothingLeft = 13304,
    kNoCell = 13305,
    kNobodyThere = 13306,
    kNobody = 13307,
    kBusy = 13308,
    kBadName = 13309
};
enum Operation {
    kConfer = 1,
    kDismiss = 2,
    kHandOver = 3,
    kSalary = 4,
    kBow = 6
};
constexpr int kWorshipped[] = {OfficialType::kEmperor, OfficialType::kWuWang, OfficialType::kWenWang};

struct Seat {
    Lord lord;      // id 0: vacant
    int times = 0;  // how often the office can still be conferred, or the throne handed over
    FIELDS(lord, times);
};
struct Inmate {
    Lord lord;
    int64_t since = 0, until = 0;
    FIELDS(lord, since, until);
};
struct Gift {
    std::string giver, receiver;
    int office = 0, item = 0;
    int64_t role = 0, time = 0;
    FIELDS(giver, receiver, office, item, role, time);
};
struct Court {
    std::map<int, Seat> seats;
    std::map<int, Inmate> cells;
    std::map<int, int64_t> gifts;  // gifts left, by the office of the giver
    std::vector<Gift> given;
    std::string country = "汉";
    int64_t reign = 0, renamed = 0;
    int names = 0;  // how often the country can still get a new name
    bool isHandedOver = false;
    SAVED_AS("Court", seats, cells, gifts, given, country, reign, renamed, names, isHandedOver);
};
struct CourtDay {
    bool hasSalary = false;
    std::set<int> bowed;  // offices before whose holders the player has bowed
    int hits = 0;
    SAVED_AS("CourtDay", hasSalary, bowed, hits);
};

// A hand-over of the throne renews neither the number of hand-overs nor the gifts. Otherwise friends could get more
// gifts by handing the throne to each other.
void crown(Court& court, const Lord& lord, bool isHandedOver) {
    if (!isHandedOver) court.given.clear();
    for (const auto& office : OfficialPositionConfig::rows()) {
        if (office.id != OfficialType::kEmperor || !isHandedOver)
            court.seats[office.id].times = office.appointment_times;
        if (!office.emperor_award.empty() && !isHandedOver)
            court.gifts[office.id] = office.emperor_award.front().second;
    }
    court.names = static_cast<int>(CountryNameConfig::rows().size());
    for (auto& [office, seat] : court.seats) {
        if (seat.lord.id == lord.id) seat.lord = {};
    }
    court.seats[OfficialType::kEmperor].lord = lord;
    court.reign = now();
    court.isHandedOver = isHandedOver;
}

// Creates the first court: an emperor, two princes, members of the emperor's legion as officials, and some vacant
// offices.
void found(Court& court) {
    constexpr int64_t kEmperor = 12, kMartial = 13, kCivil = 16;
    constexpr int kVacant[] = {OfficialType::kEmpress, 5};
    std::vector<Lord> people;
    if (const LegionState* legion = legionOf(kEmperor)) {
        for (const auto& [id, member] : legion->members) {
            if (id != kEmperor) people.push_back(member.lord);
        }
    }
    size_t next = 0;
    for (const auto& office : OfficialPositionConfig::rows()) {
        Seat& seat = court.seats[office.id];
        if (office.id == OfficialType::kEmperor || std::ranges::count(kVacant, office.id)) continue;
        if (office.id == OfficialType::kWuWang || office.id == OfficialType::kWenWang) {
            seat.lord = *findComputerLord(office.id == OfficialType::kWuWang ? kMartial : kCivil);
            continue;
        }
        if (next < people.size()) seat.lord = people[next++];
    }
    crown(court, *findComputerLord(kEmperor), false);
    court.reign -= 5 * kDaySeconds;
    --court.names;  // the first name of the country counts as a change of name
}

void jail(Court& court, int cell, const Lord& lord, int64_t time = kDaySeconds) {
    court.cells[cell] = {.lord = lord, .since = now(), .until = now() + time};
}

int officeOf(int64_t role);

// Puts two lords into prison, if they hold no office.
void fillPrison(Court& court) {
    constexpr int64_t kRebel = 45, kDeserter = 49;
    if (!officeOf(kRebel)) jail(court, 1, *findComputerLord(kRebel), kDaySeconds * 3 / 4);
    if (!officeOf(kDeserter)) jail(court, 4, *findComputerLord(kDeserter));
}

Court& theCourt() {
    Court& court = World::instance().states.get<Court>();
    if (court.seats.empty()) {
        found(court);
        fillPrison(court);
    }
    return court;
}

int officeOf(int64_t role) {
    for (const auto& [office, seat] : theCourt().seats) {
        if (role && seat.lord.id == role) return office;
    }
    return OfficialType::kNone;
}

// True if the lord has got a gift since the last emperor war. Nobody gets a second one before the next war.
bool hasGift(int64_t role) { return findIn(theCourt().given, role, &Gift::role); }

void describe(const Lord& lord, msg::msgmember& out) {
    out.set_role_id(lord.id);
    out.set_name(lord.name);
    out.set_level(lord.level);
    out.set_icon(lord.icon);
    if (const LegionState* legion = legionOf(lord.id)) {
        out.set_group_id(legion->id);
        out.set_title(legion->members.at(lord.id).post);
    }
    out.set_reward_times(hasGift(lord.id) ? 1 : 0);
}

template <class Reply>
void addOffices(Reply& reply) {
    for (const auto& [office, seat] : theCourt().seats) {
        msg::msgmember& member = *reply.add_member_list();
        if (seat.lord.id) describe(currentLord(seat.lord), member);
        member.set_id(office);
        member.set_times(seat.times);
    }
}

void describe(const Court& court, msg::msgcountrycode& out) {
    out.set_country_code(court.country);
    out.set_country_code2(court.country);
    out.set_effective_time(static_cast<int>(court.renamed));
    out.set_times(court.names);
}

void describe(const Court& court, msg::msgemperor& out) {
    const Lord lord = currentLord(court.seats.at(OfficialType::kEmperor).lord);
    describe(court, *out.mutable_contry_code_info());
    if (!lord.id) return;
    out.set_role_id(lord.id);
    out.set_name(lord.name);
    out.set_time(static_cast<int>(court.reign));
    out.set_flag(court.isHandedOver ? 2 : 1);
    if (const LegionState* legion = legionOf(lord.id)) {
        out.set_group_id(legion->id);
        out.set_group_name(legion->name);
    }
}

void describe(int cell, const Inmate& inmate, msg::msgprisoner& out) {
    const Lord lord = currentLord(inmate.lord);
    out.set_id(cell);
    out.set_role_id(lord.id);
    out.set_name(lord.name);
    out.set_icon(lord.icon);
    if (const LegionState* legion = legionOf(lord.id)) out.set_group_name(legion->name);
    out.set_detention_time(static_cast<int>(inmate.since));
    out.set_release_time(static_cast<int>(inmate.until));
}

template <class Message>
void addPrisoners(Message& message) {
    for (const auto& [cell, inmate] : theCourt().cells) describe(cell, inmate, *message.add_perisoner_list());
}

void sendPrisoners() {
    msg::msgs13309 push;
    addPrisoners(push);
    forEachPlayer([&push](Peer& peer) { peer.send(push); });
}

// Adds the gifts that were given, and those that the player can still give. If he is neither emperor nor prince, adds
// those that the emperor can still give.
template <class Reply>
void addGifts(Peer& peer, Reply& reply) {
    const Court& court = theCourt();
    const int own = officeOf(peer.role().id), office = court.gifts.contains(own) ? own : OfficialType::kEmperor;
    const auto& award = OfficialPositionConfig::find(office)->emperor_award;
    if (const int64_t left = valueIn(court.gifts, office); left > 0 && !award.empty()) {
        msg::msgitemreward& gift = *reply.add_gift_list();
        gift.set_id(award.front().first);
        gift.set_num(static_cast<int>(left));
    }
    for (const Gift& gift : court.given) {
        msg::msgrewardrecord& record = *reply.add_record_list();
        record.set_emperor_name(gift.giver);
        record.set_role_id(gift.role);
        record.set_role_name(gift.receiver);
        record.set_gift_id(gift.item);
        record.set_time(static_cast<int>(gift.time));
        record.set_official_id(gift.office);
    }
}

template <class Reply>
void addRewards(Peer& peer, Reply& reply, const ItemCounts& items) {
    describe(items, *reply.mutable_reward_list());
    giveItems(peer, items);
}

void describeAll(Peer& peer, msg::msgs13300& reply) {
    const CourtDay& day = peer.role().today<CourtDay>();
    describe(theCourt(), *reply.mutable_emperor_info());
    addOffices(reply);
    addPrisoners(reply);
    reply.set_salary_times(officeOf(peer.role().id) && !day.hasSalary ? 1 : 0);
    for (const int office : kWorshipped) {
        msg::msgworship& worship = *reply.add_worship_times();
        worship.set_type_id(office);
        worship.set_worship_times(day.bowed.contains(office) ? 0 : 1);
    }
    reply.set_hit_times(day.hits);
    reply.set_left_hit_times(std::max(HitPrisonerConfig::freeTimes() - day.hits, 0));
    addGifts(peer, reply);
}

void sendCourt(Peer& peer) {
    msg::msgs13300 all;
    describeAll(peer, all);
    peer.send(all);
}

// A lord who gets an office is released from prison.
void release(int64_t role) {
    if (std::erase_if(theCourt().cells, [role](const auto& cell) { return cell.second.lord.id == role; }) > 0)
        sendPrisoners();
}
// Gives an office to a lord, and informs all players. An empty `lord` makes the office vacant. The lord who gets or
// loses the office also gets a mail.
void seat(Court& court, int office, const Lord& lord) {
    const int64_t former = std::exchange(court.seats[office].lord, lord).id;
    const std::string& name = OfficialPositionConfig::find(office)->name;
    sendMail(former, "罢免官职", "皇帝罢免了您的" + name + "之职。");
    sendMail(lord.id, "册封官职", "皇帝册封您为" + name + "，每日可在皇宫领取俸禄。");
    release(lord.id);
    forEachPlayer(sendCourt);
}

void enthrone(Court& court, const Lord& lord, bool isHandedOver) {
    crown(court, lord, isHandedOver);
    release(lord.id);
    forEachPlayer(sendCourt);
}

void nameCountry(Court& court, const std::string& name) {
    --court.names;
    court.country = name;
    court.renamed = now();
    forEachPlayer(sendCourt);
}

const Rule whole([](Peer& peer, const msg::msgc13300&, msg::msgs13300& reply) { describeAll(peer, reply); });

void needEmperor(Peer& peer) {
    if (officeOf(peer.role().id) != OfficialType::kEmperor) refuse(kNotEmperor);
}

void pay(Peer& peer, int price) {
    if (price > 0) refuseIf(spend(peer, {{Item::diamond, price}}));
}

// Returns the next price of something that can be done `left` more times.
const auto& nextOf(const auto& prices, int left) {
    return mustExist(stepOf(prices, std::max(static_cast<int>(prices.size()) - left, 0)));
}

const Rule proclaim([](Peer& peer, const msg::msgc13301& request, msg::msgs13301& reply) {
    needEmperor(peer);
    Court& court = theCourt();
    const std::string& name = request.country_code();
    if (!isCountryName(name)) refuse(kBadName);
    if (court.names < 1) refuse(kNothingLeft);
    pay(peer, nextOf(CountryNameConfig::rows(), court.names).cost);
    nameCountry(court, name);
    describe(court, *reply.mutable_country_code_info());
});

// ---------------------------------------------------------------- offices

Lord lordWith(int64_t id) {
    const std::optional<Lord> lord = findLord(id);
    if (!lord) refuse(kNobody);
    return *lord;
}

const Rule appoint([](Peer& peer, const msg::msgc13302& request, msg::msgs13302& reply) {
    needEmperor(peer);
    Court& court = theCourt();
    const Lord lord = lordWith(request.role_id());
    const int held = officeOf(lord.id);
    Seat& throne = court.seats[OfficialType::kEmperor];
    if (request.op_type() == kDismiss) {
        if (held == OfficialType::kNone || held == OfficialType::kEmperor || held >= OfficialType::kWuWang)
            refuse(kOfficeTaken);
        seat(court, held, {});
    } else if (held) {
        refuse(kBusy);
    } else if (request.op_type() == kHandOver) {
        if (throne.times < 1) refuse(kNothingLeft);
        pay(peer, nextOf(OfficialPositionConfig::find(OfficialType::kEmperor)->demise_cost, throne.times));
        --throne.times;
        enthrone(court, lord, true);
    } else {
        Seat* place = findIn(court.seats, request.official_id());
        const bool isOpen =
            request.official_id() > OfficialType::kEmperor && request.official_id() < OfficialType::kWuWang;
        if (!place || !isOpen || place->lord.id || place->times < 1) refuse(kOfficeTaken);
        --place->times;
        seat(court, request.official_id(), lord);
    }
    addOffices(reply);
    describe(court, *reply.mutable_emperor_info());
});

// Sends the lord a gift from the holder of this office, by mail. Informs all players, because the emperor and the
// princes can give gifts at the same time.
void giveFrom(Court& court, int office, const Lord& lord) {
    const OfficialPositionConfig& row = *OfficialPositionConfig::find(office);
    const int item = row.emperor_award.front().first;
    const std::string giver = currentLord(court.seats[office].lord).name;
    --court.gifts[office];
    court.given.push_back(
        {.giver = giver, .receiver = lord.name, .office = office, .item = item, .role = lord.id, .time = now()});
    sendMail(lord.id, "御礼", row.name + giver + "赐您御礼一份。", {{item, 1}});
    forEachPlayer(sendCourt);
}

const Rule give([](Peer& peer, const msg::msgc13303& request, msg::msgs13303& reply) {
    Court& court = theCourt();
    const int office = officeOf(peer.role().id);
    int64_t* left = findIn(court.gifts, office);
    if (!left) refuse(kNotEmperor);
    const int item = OfficialPositionConfig::find(office)->emperor_award.front().first;
    const Lord lord = lordWith(request.role_id());
    if (*left < 1 || request.gift_id() != item || hasGift(lord.id)) refuse(kNoGift);
    giveFrom(court, office, lord);
    addOffices(reply);
    addGifts(peer, reply);
});

const LevelRequirement opening([] { return OpenLevelConfig::find(kPalace)->open_level; }, {13304, 13306, 13308});

const Rule collect([](Peer& peer, const msg::msgc13304& request, msg::msgs13304& reply) {
    CourtDay& day = peer.role().today<CourtDay>();
    if (request.op_type() == kSalary) {
        const auto office = OfficialPositionConfig::find(officeOf(peer.role().id));
        if (!office || std::exchange(day.hasSalary, true)) refuse(kNothingLeft);
        addRewards(peer, reply, office->wages);
        return;
    }
    const int office = request.type_id();
    const bool isWorshipped = std::ranges::count(kWorshipped, office) && theCourt().seats[office].lord.id;
    if (request.op_type() != kBow || !isWorshipped || !day.bowed.insert(office).second) refuse(kNothingLeft);
    countMission(peer, ProgressType::kHomagePaid);
    addRewards(peer, reply, {{Item::gold, office == OfficialType::kEmperor ? 20000 : 10000}, {Item::power, 5}});
});

// ---------------------------------------------------------------- the prison

const Rule imprison([](Peer& peer, const msg::msgc13305& request, msg::msgs13305& reply) {
    needEmperor(peer);
    Court& court = theCourt();
    const Lord lord = lordWith(request.role_id());
    if (officeOf(lord.id)) refuse(kBusy);
    const bool isJailed =
        std::ranges::any_of(court.cells, [&](const auto& cell) { return cell.second.lord.id == lord.id; });
    if (isJailed || !PrisonConfig::find(request.id()) || court.cells.contains(request.id())) refuse(kNoCell);
    jail(court, request.id(), lord);
    const PrisonConfig& cell = *PrisonConfig::find(request.id());
    sendMail(lord.id, "牢狱之灾", "皇帝以“" + cell.accusation + "”之罪，将您关入" + cell.type_name + "一日。");
    describe(request.id(), court.cells[request.id()], *reply.mutable_prisoner());
    sendPrisoners();
});

void strike(Peer& peer, int cell, msg::msgs13306& reply) {
    CourtDay& day = peer.role().today<CourtDay>();
    // A beating for diamonds brings as much gold as an ordinary exchange of diamonds.
    const int gold = ++day.hits > HitPrisonerConfig::freeTimes() ? CoinConfig::coinAt(peer.role().info.level()) : 5000;
    reply.set_id(cell);
    reply.set_hit_times(day.hits);
    reply.set_left_hit_times(std::max(HitPrisonerConfig::freeTimes() - day.hits, 0));
    addRewards(peer, reply, {{Item::gold, gold}});
}

const Rule hit([](Peer& peer, const msg::msgc13306& request, msg::msgs13306& reply) {
    if (!theCourt().cells.contains(request.id())) refuse(kNobodyThere);
    if (peer.role().today<CourtDay>().hits >= HitPrisonerConfig::freeTimes()) refuse(kNothingLeft);
    strike(peer, request.id(), reply);
});

// The purchase has no reply of its own. The client gets the message about the beating.
const Rule buyHit([](Peer& peer, const msg::msgc13308& request) {
    const int next = peer.role().today<CourtDay>().hits + 1;
    const auto& prices = HitPrisonerConfig::rows();
    const auto price = std::ranges::find_if(prices, [next](const auto& row) { return next <= row.times.second; });
    if (!theCourt().cells.contains(request.id()) || price == prices.end() ||
        (price->price > 0 && spend(peer, {{Item::diamond, price->price}})))
        return;
    msg::msgs13306 reply;
    strike(peer, request.id(), reply);
    peer.send(reply);
});

const Rule search([](Peer&, const msg::msgc13307& request, msg::msgs13307& reply) {
    const std::optional<Lord> lord = findLord(request.name());
    if (!lord) refuse(kNobody);
    describe(*lord, *reply.mutable_member());
    reply.mutable_member()->set_id(officeOf(lord->id));
});

// ---------------------------------------------------------------- computer-controlled emperors and princes

// Returns the member of the lord's legion with the highest contribution for whom `mayGet` returns true, or null. The
// lord himself doesn't count.
const LegionMember* favourite(const Lord& lord, const std::function<bool(int64_t id)>& mayGet) {
    const LegionState* legion = legionOf(lord.id);
    if (!legion) return nullptr;
    const LegionMember* best = nullptr;
    for (const auto& [id, member] : legion->members) {
        if (id != lord.id && mayGet(id) && (!best || member.contribution > best->contribution)) best = &member;
    }
    return best;
}

// Does at most one action for a computer-controlled emperor or prince. The emperor confers a vacant office or gives the
// country a new name. If nothing of this is left to do, the emperor or a prince gives a gift.
void reign(Court& court) {
    constexpr const char* kNames[] = {"汉", "大汉", "魏", "吴", "蜀", "晋"};
    const Lord emperor = court.seats[OfficialType::kEmperor].lord;
    if (findComputerLord(emperor.id)) {
        for (int office = OfficialType::kEmperor + 1; office < OfficialType::kWuWang; ++office) {
            Seat& place = court.seats[office];
            const auto* next = place.lord.id || place.times < 1 ? nullptr : favourite(emperor, std::not_fn(officeOf));
            if (!next) continue;
            --place.times;
            return seat(court, office, next->lord);
        }
        if (court.names == std::ssize(CountryNameConfig::rows())) {
            return nameCountry(court, kNames[static_cast<size_t>(now() / kDaySeconds) % std::size(kNames)]);
        }
    }
    for (const auto& [office, left] : court.gifts) {
        const Lord giver = court.seats[office].lord;
        const auto* next = left < 1 || !findComputerLord(giver.id) ? nullptr : favourite(giver, std::not_fn(hasGift));
        if (next) return giveFrom(court, office, next->lord);
    }
}

const WorldRule reigning(every(3 * 3600), [] { reign(theCourt()); });
const WorldRule freedom(
    [](int64_t) {
        int64_t next = kNever;
        for (const auto& [cell, inmate] : theCourt().cells) next = std::min(next, inmate.until + 1);
        return next;
    },
    [] { std::erase_if(theCourt().cells, [](const auto& cell) { return cell.second.until < now(); }); });
const WorldRule morning(newDay, [] {
    Court& court = theCourt();
    std::erase_if(court.cells, [](const auto& cell) { return cell.second.until <= now(); });
    if (court.cells.empty() && findComputerLord(court.seats[OfficialType::kEmperor].lord.id)) fillPrison(court);
});

// ---------------------------------------------------------------- commands

// Gives the player an office, even if somebody holds it. With 0, he loses his own office.
const Command office("office", [](Peer& peer, int id) {
    if (id != 0 && !OfficialPositionConfig::find(id)) refuse(kNoCommand);
    Court& court = theCourt();
    if (const int held = officeOf(peer.role().id)) court.seats[held].lord = {};
    if (id == OfficialType::kEmperor)
        crown(court, lordOf(peer), false);
    else if (id)
        court.seats[id].lord = lordOf(peer);
    release(peer.role().id);
    sendCourt(peer);
});

// Puts lords into this number of cells, and empties all others.
const Command jailed("jailed", [](Peer&, int count) {
    constexpr int64_t kFirst = 40;
    Court& court = theCourt();
    court.cells.clear();
    for (int cell = 1; cell <= count; ++cell) jail(court, cell, *findComputerLord(kFirst + cell));
    sendPrisoners();
});

// Gives the country a new name, as if this had happened a minute ago.
const Command proclaimed("proclaim", [](Peer& peer, const std::string& name) {
    theCourt().country = name;
    theCourt().renamed = now() - 60;
    sendCourt(peer);
});

}  // namespace

void crownEmperor(int64_t role) { enthrone(theCourt(), lordWith(role), false); }

// If the emperor is among the leaders, the next leader becomes prince in his place.
void appointPrinces(std::vector<int64_t> leaders) {
    Court& court = theCourt();
    std::erase_if(leaders, [](int64_t role) { return officeOf(role) == OfficialType::kEmperor; });
    constexpr std::array kPosts{OfficialType::kWuWang, OfficialType::kWenWang};
    for (size_t i = 0; i < std::min(kPosts.size(), leaders.size()); ++i) {
        const int64_t role = leaders[i];
        const int held = officeOf(role);
        if (held == kPosts[i]) continue;
        if (held) court.seats[held].lord = {};
        court.seats[kPosts[i]].lord = lordWith(role);
        release(role);
        const OfficialPositionConfig& post = *OfficialPositionConfig::find(kPosts[i]);
        court.gifts[post.id] = post.emperor_award.front().second;
        sendMail(role, post.name, "军团战落幕，您获封" + post.name + "，可在皇宫以御礼赏赐群臣。");
    }
    forEachPlayer(sendCourt);
}
