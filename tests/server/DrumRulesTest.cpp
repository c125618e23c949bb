/*
 * Feeds items into the drum, places hammers and lets days pass to check the drum level, hero
 * power, the weekly ranking and its prizes. Requests go to the test server as protobuf text and
 * come back as text, so a refusal can be compared as easily as a success. The fixture puts the
 * player at level 50, where the drum opens. Later checks build on the items fed and the days
 * passed before them, so the order of steps within a test matters.
 */
#include <fmt/format.h>

#include "ServerTest.h"
#include "activities/Missions.h"
#include "battle/Fight.h"
#include "heroes/Heroes.h"
#include "items/Items.h"
#include "lord/Drum.h"
#include "proto/Bag.pb.h"
#include "proto/Drum.pb.h"

namespace {
class DrumRulesTest : public ServerTest {
protected:
    void SetUp() override { setAttrs(player, {{PlayerAttr::level, 50}}); }
    // The items are given first because the request names them by the uid they get in the bag. A
    // refused request returns its error text.
    std::string use(int itemId, int count) {
        giveItems(player, {{itemId, count}});
        return ask<msg::msgc10603>("id: " + std::to_string(uidOf(player, itemId)) + " num: " + std::to_string(count));
    }
    msg::msgs14700 drum() { return get<msg::msgs14700, msg::msgc14700>(); }
    int64_t power() { return heroOf(player, heroesOf(player)[0]).power(); }
    static constexpr double kDay = 86400;
};
}  // namespace

TEST_F(DrumRulesTest, SpiritRaisesDrumLevelAndIsUsedUp) {
    setAttrs(player, {{PlayerAttr::level, 49}});
    EXPECT_EQ(use(344, 1), "err_code: 战鼓尚未开启");
    setAttrs(player, {{PlayerAttr::level, 50}});
    // Each round brings 3000 spirit: 3000 - 2800 leaves 200 at level 2, then 200 + 3000 - 3000
    // leaves 200 at level 3.
    for (int i = 0; i < 2; ++i) use(344, 30);  // the second level costs 2800 spirit, and the third 3000
    EXPECT_EQ(drum().level(), 3);
    EXPECT_EQ(drum().value(), 200);
    // Counts feeding requests rather than items, and the refused one is left out.
    EXPECT_EQ(timesDone(player, ProgressType::kDrumFed), 2);
    google::protobuf::RepeatedField<int64_t> nobody;
    EXPECT_EQ(sideOf(player, nobody).drumLevel, 3);
}

TEST_F(DrumRulesTest, HammerRaisesPowerWhilePlacedAndActive) {
    EXPECT_EQ(ask<msg::msgc14701>("id: 1 pos: 1"), "err_code: 神槌无法装配到此处");
    for (int i = 0; i < 2; ++i) use(1201, 1);
    // Measured after the hammers are used but before one is placed, so the gain below comes from
    // placing alone.
    const int64_t before = power();
    EXPECT_EQ(ask<msg::msgc14701>("id: 1 pos: 4"), "err_code: 神槌无法装配到此处");  // there are three positions
    ask<msg::msgc14701>("id: 1 pos: 1");
    EXPECT_GT(power(), before);
    use(1202, 1);
    // A position holds one hammer, so the second sends the first back to pos 0 and state 1 and
    // takes state 2 itself.
    ask<msg::msgc14701>("id: 2 pos: 1");
    EXPECT_EQ(drum().drum_list(0).pos(), 0);
    EXPECT_EQ(drum().drum_list(1).pos(), 1);
    EXPECT_EQ(drum().drum_list(0).state(), 1);
    EXPECT_EQ(drum().drum_list(1).state(), 2);
    EXPECT_EQ(drum().drum_list(1).id(), 2);
    pass(8 * kDay);
    EXPECT_EQ(drum().drum_list_size(), 1);
    pass(7 * kDay);
    EXPECT_EQ(drum().drum_list_size(), 0);
}

TEST_F(DrumRulesTest, DrumLevelFallsEachMonday) {
    use(344, 180);  // to the sixth level
    EXPECT_EQ(drum().level(), 6);
    pass(7 * kDay);
    EXPECT_EQ(drum().level(), 3);
    EXPECT_EQ(drum().value(), 0);
}

TEST_F(DrumRulesTest, DrumRankingIsSortedAndPaidOnMonday) {
    constexpr int kMost = 1204, kSecond = 1203;
    Player& other = meet("赵云", 50);
    // The lower count is fed first, so a ranking in order of arrival would fail.
    for (const auto& [who, count] : {std::pair(&other, 90'000), {&player, 100'000}}) {
        giveItems(*who, {{344, count}});
        askAs<msg::msgc10603>(*who, fmt::format("id: {} num: {}", uidOf(*who, 344), count));
    }
    const auto places = get<msg::msgs14702, msg::msgc14702>().rank_list();
    ASSERT_GT(places.size(), 2);
    EXPECT_LE(places.size(), 10) << "only places with a reward";
    for (int i = 0; i < places.size(); ++i) {
        EXPECT_EQ(places[i].rank(), i + 1);
        if (i > 0) EXPECT_LE(places[i].value(), places[i - 1].value());
    }
    EXPECT_EQ(std::pair(places[0].roleid(), places[0].value()), std::pair(player.role().id, drum().value()));
    EXPECT_EQ(std::pair(places[1].roleid(), places[1].name()), std::pair(other.role().id, std::string("赵云")));
    pass(7 * kDay);
    const auto own = letters("战意榜奖励"), others = lettersOf(other, "战意榜奖励");
    ASSERT_EQ(std::pair(own.size(), others.size()), std::pair(size_t{1}, size_t{1}));
    EXPECT_EQ(own[0].text(), "上周战意榜第1名");
    EXPECT_EQ(std::pair(own[0].reward_list(0).id(), others[0].reward_list(0).id()), std::pair(kMost, kSecond));
}

TEST_F(DrumRulesTest, DrumLevelOfComputerControlledLordsRisesDuringWeek) {
    // The lords with 25 and 200 days must both end the week at 20, so growth stops there, while
    // the one below level 50 stays at 0.
    Lord young{.id = 1, .days = 5, .level = 49}, half{.id = 2, .days = 12.5, .level = 60},
        old{.id = 3, .days = 25, .level = 80}, older{.id = 3, .days = 200, .level = 100};
    const auto levels = [&] {
        return std::array{drumLevelOf(young), drumLevelOf(half), drumLevelOf(old), drumLevelOf(older)};
    };
    command("until 1 0:00");
    EXPECT_EQ(ask<msg::msgc14702>(), "") << "on Monday, the ranking is empty until somebody has spirit";
    command("until 7 0:00");
    EXPECT_EQ(levels(), (std::array{0, 10, 20, 20}));
    EXPECT_EQ(sideOf(older).drumLevel, 20);
    // Monday lowers 10 to 4 and 20 to 7, and three days later the levels have regained only a
    // part.
    pass(kDay);
    EXPECT_EQ(levels(), (std::array{0, 4, 7, 7}));
    pass(3 * kDay);
    EXPECT_EQ(levels(), (std::array{0, 7, 13, 13}));
}
