/*
 * Plays through the imperial court by sending requests as a player and comparing the replies,
 * gained items and mails with expected values. A test puts the player into a position with
 * `command`, `appointPrinces` or `crownEmperor`, or leaves him without office, and then uses up
 * counters step by step. `ask` gives a reply as text, in which a refusal reads "err_code: ...",
 * while `get` gives it as a message with fields. The order of requests matters, because later
 * expectations build on the counters, diamonds and seats that earlier ones have changed.
 */
#include <algorithm>

#include "ServerTest.h"
#include "activities/Missions.h"
#include "court/Offices.h"
#include "items/Items.h"
#include "legion/Legions.h"
#include "proto/OfficialPosition.pb.h"
#include "shared/court/OfficialTables.h"
#include "support/OwnFiles.h"

TEST_F(ServerTest, LordWithoutOfficeCanOnlyBowAndBeatPrisoners) {
    // Both lambdas send a new request when called, so a comparison sees the current counters and
    // not a stored reply.
    const auto court = [this] { return get<msg::msgs13300, msg::msgc13300>(); };
    const auto bows = [&] { return std::pair(court().worship_times(0).worship_times(), court().salary_times()); };
    EXPECT_EQ(std::pair(court().left_hit_times(), court().hit_times()), std::pair(2, 0));
    EXPECT_EQ(bows(), std::pair(1, 0));
    ask<msg::msgc13304>("op_type: 6 type_id: 1");
    EXPECT_EQ(gains(), "金币 +20000, 军令 +5");
    EXPECT_EQ(timesDone(player, ProgressType::kHomagePaid), 1);
    EXPECT_EQ(bows(), std::pair(0, 0));
    // Bows are counted per recipient: the one for type_id 1 is used up here, yet type_id 8 still
    // pays.
    ask<msg::msgc13304>("op_type: 6 type_id: 8");
    EXPECT_EQ(gains(), "金币 +10000, 军令 +5") << "a prince brings half as many coins as the emperor";
    EXPECT_EQ(ask<msg::msgc13304>("op_type: 6 type_id: 1"), "err_code: 次数已经用完");
    // Without an office salary_times is 0 from the start, so this fails with the same error as a
    // salary that has already been paid.
    EXPECT_EQ(ask<msg::msgc13304>("op_type: 4"), "err_code: 次数已经用完");
    EXPECT_EQ(ask<msg::msgc13301>("country_code: \"蜀\""), "err_code: 只有皇帝才能进行此操作");
    EXPECT_EQ(ask<msg::msgc13305>("id: 2 role_id: 30"), "err_code: 只有皇帝才能进行此操作");
    EXPECT_EQ(ask<msg::msgc13303>("gift_id: 1011 role_id: 30"), "err_code: 只有皇帝才能进行此操作");

    ask<msg::msgc13306>("id: 1");
    EXPECT_EQ(gains(), "金币 +5000");
    EXPECT_EQ(ask<msg::msgc13306>("id: 1"), "id: 1 reward_list { id: 101 num: 5000 } hit_times: 2 left_hit_times: 0");
    EXPECT_EQ(ask<msg::msgc13306>("id: 1"), "err_code: 次数已经用完");
    // No beating is left by now, but the reply names the empty cell, so the cell must be checked
    // before the counter.
    EXPECT_EQ(ask<msg::msgc13306>("id: 9"), "err_code: 这间牢房已经空了");
    giveItems(player, {{Item::diamond, 300}});
    ask<msg::msgc13308>("id: 1");
    EXPECT_EQ(received().back(), "msgs13306");
    EXPECT_EQ(gains(), "元宝 -300, 金币 +20000") << "as many coins as from an exchange";
    pass(86400);
    EXPECT_TRUE(has(ask<msg::msgc13300>(), "left_hit_times: 2"));
    OwnFiles files;
    // The pattern is a regular expression, hence the escaped brackets. No beating has been used
    // since the day changed, so the raised limit shows in full: 3 left instead of 2.
    files.replace("tables/HitPrisonerConfig.json", R"(\[1, 2\])", "[1, 3]");
    EXPECT_TRUE(has(ask<msg::msgc13300>(), "left_hit_times: 3"));
}

TEST_F(ServerTest, EmperorCanConferJailAndNameCountry) {
    Player& subject = meet("赵云");
    command("office 1");
    giveItems(player, {{Item::diamond, 10000}});
    const std::string found = ask<msg::msgc13307>("op_type: 1 name: \"辕门射戟\"");
    EXPECT_TRUE(has(found, "member { id: 0 role_id: 30"));
    EXPECT_EQ(ask<msg::msgc13307>("name: \"谁\""), "err_code: 没有找到这位玩家");
    EXPECT_FALSE(has(ask<msg::msgc13302>("op_type: 1 role_id: 30 official_id: 5"), "err_code"));
    const auto seat = get<msg::msgs13300, msg::msgc13300>().member_list(4);
    EXPECT_EQ(std::tuple(seat.id(), seat.role_id(), seat.times()), std::tuple(5, 30, 2))
        << "can be conferred twice more";
    EXPECT_TRUE(has(ask<msg::msgc13307>("name: \"辕门射戟\""), "member { id: 5 role_id: 30"));
    // This lord already holds an office.
    EXPECT_EQ(ask<msg::msgc13302>("op_type: 1 role_id: 30 official_id: 3"), "err_code: 该玩家已有官职");
    // The office has a holder.
    EXPECT_EQ(ask<msg::msgc13302>("op_type: 1 role_id: 34 official_id: 5"), "err_code: 该官职现在不能册封或罢免");
    // An officeholder can't be jailed, so the dismissal has to come before the next attempt.
    EXPECT_EQ(ask<msg::msgc13305>("id: 2 role_id: 30"), "err_code: 该玩家已有官职");
    ask<msg::msgc13302>("op_type: 2 role_id: 30");
    const auto prisoner = get<msg::msgs13305, msg::msgc13305>("id: 2 role_id: 30").prisoner();
    EXPECT_EQ(std::tuple(prisoner.id(), prisoner.role_id(), prisoner.detention_time(), prisoner.release_time()),
              std::tuple(2, 30, now(), now() + 86400));
    // The list must match exactly, so a message caused by one of the refused requests would fail
    // the test.
    EXPECT_EQ(subject.names, (std::vector<std::string>{"msgs13300", "msgs13300", "msgs13309"}));
    EXPECT_EQ(ask<msg::msgc13305>("id: 3 role_id: 30"), "err_code: 不能把该玩家关进这间牢房");
    EXPECT_EQ(ask<msg::msgc13305>("id: 2 role_id: 34"), "err_code: 不能把该玩家关进这间牢房") << "the cell isn't empty";
    EXPECT_EQ(ask<msg::msgc13305>("id: 10 role_id: 34"), "err_code: 不能把该玩家关进这间牢房")
        << "there are nine cells";
    EXPECT_EQ(ask<msg::msgc13302>("op_type: 2 role_id: 13"), "err_code: 该官职现在不能册封或罢免")
        << "princes can't be dismissed";
    // Role 30 was the first appointment, and these two make three. A dismissal frees the seat but
    // doesn't give the appointment back, so the next try fails although the office is vacant.
    for (int times = 0; times < 2; ++times) {
        EXPECT_FALSE(has(ask<msg::msgc13302>("op_type: 1 role_id: 34 official_id: 5"), "err_code"));
        ask<msg::msgc13302>("op_type: 2 role_id: 34");
    }
    EXPECT_EQ(ask<msg::msgc13302>("op_type: 1 role_id: 34 official_id: 5"), "err_code: 该官职现在不能册封或罢免")
        << "three times in all";

    // None of these is one or two Chinese characters: an empty name, Latin letters, three
    // characters and a zero-width space.
    for (const std::string name : {"", "AB", "大汉朝", "\u200B"})  // the last one is invisible
        EXPECT_EQ(ask<msg::msgc13301>("country_code: \"" + name + "\""), "err_code: 国号为一至两个汉字") << name;
    const int64_t diamonds = countOf(player, Item::diamond);
    ask<msg::msgc13301>("country_code: \"蜀\"");  // the first name is free
    const auto country = get<msg::msgs13301, msg::msgc13301>("country_code: \"蜀汉\"").country_code_info();
    EXPECT_EQ(std::tuple(country.country_code(), country.effective_time(), country.times()),
              std::tuple("蜀汉", now(), 3))
        << "three of five names are left";
    // The spelling has to follow the protocol's field name, because the search runs over the
    // message text.
    EXPECT_TRUE(subject.hasReceived("contry_code_info")) << "all players get the new name";
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 300);

    EXPECT_TRUE(has(ask<msg::msgc13303>("gift_id: 1011 role_id: 34"), "num: 11"));
    // Eleven gifts are left, so the refusal is due to the recipient: role 34 has already had his.
    EXPECT_EQ(ask<msg::msgc13303>("gift_id: 1011 role_id: 34"), "err_code: 没有可以赏赐的御礼");
    // Handing over the throne costs 500 diamonds. With the 300 for the second country name this
    // makes the 800 checked below.
    const auto handedOver = get<msg::msgs13302, msg::msgc13302>("op_type: 3 role_id: 34 official_id: 1");
    EXPECT_EQ(std::tuple(handedOver.emperor_info().role_id(), handedOver.emperor_info().time(),
                         handedOver.emperor_info().flag(), handedOver.member_list(0).times()),
              std::tuple(34, now(), 2, 2))
        << "the new emperor can hand the throne over twice";
    EXPECT_EQ(countOf(player, Item::diamond), diamonds - 800);
    // A throne that is handed over keeps the gift count of 11 and the one record. For an emperor
    // crowned by `crownEmperor` both start again.
    const auto court = get<msg::msgs13300, msg::msgc13300>();
    EXPECT_EQ(std::tuple(court.gift_list(0).num(), court.record_list_size()), std::tuple(11, 1))
        << "the new emperor gets no new gifts";
    EXPECT_EQ(ask<msg::msgc13301>("country_code: \"蜀\""), "err_code: 只有皇帝才能进行此操作");
}

TEST_F(ServerTest, LordLearnsByMailWhatEmperorHasDecided) {
    Player& subject = meet("赵云");
    const std::string role = "role_id: " + std::to_string(subject.role().id);
    command("office 1");
    ask<msg::msgc13302>("op_type: 1 official_id: 5 " + role);
    EXPECT_EQ(lettersOf(subject, "册封官职").size(), 1u);
    ask<msg::msgc13302>("op_type: 2 " + role);
    EXPECT_EQ(lettersOf(subject, "罢免官职").size(), 1u);
    ask<msg::msgc13305>("id: 2 " + role);
    EXPECT_EQ(lettersOf(subject, "牢狱之灾").size(), 1u);
    // The trailing space ends the number, so a longer role id with the same beginning can't match.
    const std::string cell = "perisoner_list { id: 2 " + role + " ";
    // Detention lasts 86400 seconds. The first look comes 60 seconds before its end, the second at
    // 86402, which is 2 seconds after it.
    pass(86400 - 60);
    EXPECT_TRUE(has(ask<msg::msgc13300>(), cell));
    pass(62);
    EXPECT_FALSE(has(ask<msg::msgc13300>(), cell)) << "he is free after a day";
}

TEST_F(ServerTest, CourtShowsNewNameOfRenamedEmperor) {
    Player& subject = meet("赵云", 40);
    command("office 1");
    giveItems(player, {{Item::diamond, 200}});
    ASSERT_FALSE(has(ask<msg::msgc10210>("name: '新君'"), "err_code"));
    // The extra parentheses keep the comma between the template arguments from splitting the
    // macro's arguments.
    EXPECT_EQ((get<msg::msgs13300, msg::msgc13300>().emperor_info().name()), "新君");
    const auto given = get<msg::msgs13303, msg::msgc13303>("gift_id: 1011 role_id: 100002");
    // Refers into `given`, which has to stay alive. The record holds the giver's new name and his
    // office, 1 for the emperor.
    const msg::msgrewardrecord& record = given.record_list(0);
    EXPECT_EQ(std::tuple(record.emperor_name(), record.role_id(), record.role_name(), record.gift_id(), record.time(),
                         record.official_id()),
              std::tuple("新君", 100002, "赵云", 1011, now(), 1));
    EXPECT_TRUE(has(ask<msg::msgc13307>("name: '赵云'"), "reward_times: 1"));
    const auto gifts = lettersOf(subject, "御礼");
    ASSERT_EQ(gifts.size(), 1u);
    EXPECT_TRUE(has(gifts[0].text(), "新君赐您御礼"));
}

TEST_F(ServerTest, EachGiverLearnsOfGiftsFromOthers) {
    Player& prince = meet("赵云", 40);
    command("office 1");
    appointPrinces({prince.role().id, 13});
    // Drops the messages caused by the appointments, so that the exact comparison below sees just
    // the gift.
    prince.names.clear();
    ask<msg::msgc13303>("gift_id: 1011 role_id: 34");
    EXPECT_EQ(prince.names, std::vector<std::string>{"msgs13300"});
    EXPECT_TRUE(prince.hasReceived("role_id: 34 role_name"));
    // The limit of a recipient holds across givers: the emperor's gift to role 34 also blocks the
    // prince's. Role 35 has had none, so the next gift goes through.
    EXPECT_EQ(askAs<msg::msgc13303>(prince, "gift_id: 1011 role_id: 34"), "err_code: 没有可以赏赐的御礼");
    EXPECT_FALSE(has(askAs<msg::msgc13303>(prince, "gift_id: 1011 role_id: 35"), "err_code"));
    EXPECT_TRUE(player.hasReceived("role_id: 35 role_name"));
}

TEST_F(ServerTest, NewPrinceGetsMailAndOwnGifts) {
    const auto gifts = [this] { return get<msg::msgs13300, msg::msgc13300>().gift_list(0).num(); };
    const int64_t self = player.role().id;
    command("office 8");
    ask<msg::msgc13304>("op_type: 4");
    EXPECT_EQ(gains(), "金币 +350000, 元宝 +120, 精炼石 +30");
    EXPECT_EQ(ask<msg::msgc13304>("op_type: 4"), "err_code: 次数已经用完") << "the salary is paid once a day";
    const int max = gifts();
    EXPECT_FALSE(has(ask<msg::msgc13303>("gift_id: 1011 role_id: 34"), "err_code"));
    // Office 5 takes him out of the prince's seat, so the appointment that follows counts as a new
    // one.
    command("office 5");
    appointPrinces({self, 13});
    EXPECT_EQ(letters("武亲王").size(), 1u);
    EXPECT_EQ(gifts(), max) << "the gift of the prince before him must not count";
    EXPECT_EQ((get<msg::msgs13300, msg::msgc13300>().member_list(4).role_id()), 0) << "he leaves his former office";
    EXPECT_FALSE(has(ask<msg::msgc13303>("gift_id: 1011 role_id: 35"), "err_code"));
    // He keeps his seat while the other one changes hands, so the gift to role 35 still counts and
    // max - 1 are left.
    appointPrinces({self, 16});
    EXPECT_TRUE(letters("武亲王").empty()) << "he was already prince";
    EXPECT_EQ(gifts(), max - 1);
    // The order of the ids decides the seat: 武亲王 first, 文亲王 second. Changing seats counts as a new
    // appointment, with a mail and the full number of gifts.
    appointPrinces({13, self});
    EXPECT_EQ(letters("文亲王").size(), 1u);
    EXPECT_EQ(gifts(), max);
}

TEST_F(ServerTest, ComputerControlledEmperorConfersOfficesAndGivesGifts) {
    command("post 1");
    LegionState& court = *legionOf(int64_t{12});
    join(court, lordOf(player));
    court.members.at(player.role().id).contribution = 1'000'000;  // so that he gets the emperor's first gift
    // Makes sure that he isn't listed as a member of legion 1 as well.
    allLegions().at(1).members.erase(player.role().id);
    crownEmperor(12);
    for (int day = 0; day < 2; ++day) pass(86400);  // before the next emperor war
    EXPECT_EQ(lettersBrought("御礼", 1011), 1) << "the emperor's gift is sent by mail";
    const auto state = get<msg::msgs13300, msg::msgc13300>();
    EXPECT_GT(state.emperor_info().contry_code_info().effective_time(), 0);
    // Offices with an id below kWuWang have to be filled; the others may be vacant.
    for (const auto& office : state.member_list()) {
        if (office.id() < OfficialType::kWuWang) EXPECT_GT(office.role_id(), 0) << office.ShortDebugString();
    }
    EXPECT_GT(state.perisoner_list_size(), 0);
    // With a new emperor, gifts and their records start again.
    crownEmperor(player.role().id);
    const auto anew = get<msg::msgs13300, msg::msgc13300>();
    EXPECT_EQ(anew.gift_list(0).num(), 12);
    EXPECT_EQ(anew.record_list_size(), 0);
}
