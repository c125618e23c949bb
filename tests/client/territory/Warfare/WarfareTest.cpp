/*
 * Plays the server against WarfareManager and checks what the rooms, the observers and the sent
 * requests make of it. Server messages are given as protobuf text, and a call on the manager
 * stands for what the player does. Diary records the observer events as lines of text, so one
 * comparison covers their order, room type and value. The manager is a singleton, so state is
 * reached through rooms() and not through an object that a test owns.
 */
#include "Warfare/WarfareManager.h"

#include "proto/DailyCopy.pb.h"
#include "proto/Player.pb.h"
#include "proto/TeamFight.pb.h"
#include "support/GameTest.h"

namespace {

// Listens for as long as it lives. The destructor has to deregister, because the manager outlives
// the test and would otherwise call a destroyed object.
struct Diary final : WarfareObserver {
    std::vector<std::string> lines;
    Diary() { WarfareManager::instance().addObserver(*this); }
    ~Diary() { WarfareManager::instance().removeObserver(*this); }

    void onCreateTeam(TeamType type, int64_t id) override { add("created", type, id); }
    void onJoinMatchTeam(TeamType type) override { add("joined", type); }
    void onChangeTeamOwner() override { lines.emplace_back("owner"); }
    void onWarEmbattleHeros(TeamType type, bool success) override { add("line-up", type, success); }
    void onExitTowerTeam(TeamType type, const WarfareRole& who, bool isMe) override {
        add(isMe ? "I left" : who.name + " left", type);
    }
    void onExitInfo(int64_t endTime) override { lines.push_back("ends " + std::to_string(endTime)); }
    void onFightResult(const WarfareResult& result) override {
        // The value is the number of reports, so a won fight with the report ids 1 and 2 gives
        // "won 1 2".
        add(result.isWin ? "won" : "lost", result.team.type, std::ssize(result.reportIds));
    }
    // Empties the diary too, so the next comparison sees only later events.
    std::vector<std::string> take() { return std::exchange(lines, {}); }

private:
    // Events without a value of their own end in 0, as in "joined 1 0".
    void add(const std::string& what, TeamType type, int64_t value = 0) {
        lines.push_back(what + " " + std::to_string(static_cast<int>(type)) + " " + std::to_string(value));
    }
};
using Lines = std::vector<std::string>;

class WarfareTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 42 name: \"刘备\" level: 30");
        // This clock counts milliseconds, while the end of a fight is told in seconds: 1000000 ms
        // plus a during_time of 5 gives "ends 1005".
        push<msg::msgs10202>("cur_time: 1000000");
        link().sent.clear();
    }
    WarfareManager& rooms() { return WarfareManager::instance(); }
};

}  // namespace

// A tower's page shows its room before the server has one, and goes on with the same.
TEST_F(WarfareTest, ATowersRoomBeginsOnThePage) {
    constexpr TeamType kTower = TeamType::kTowerTeam;
    Diary diary;
    const WarfareTeam& room = rooms().createMyTeam(kTower, true);
    EXPECT_EQ(room.getMainRole()->name, "刘备");
    EXPECT_FALSE(rooms().hasTeam(kTower));
    rooms().onPrepareWarRequest(true, kTower);
    rooms().onExitWarTeamRequest(kTower);
    EXPECT_EQ(nextSent(), "");  // there is none to ask about

    rooms().onCreateTeamRequest(7, 0, kTower);
    EXPECT_SENT("msgc13701", "op_type: 1 team_type: 2 def_team_id: 7");
    reply<msg::msgs13701>(
        "op_type: 1 team_type: 2 team_list { team_id: 5 team_type: 2 captain_id: 42 def_team_id: 7 "
        "member_list { role_id: 42 } member_list { role_id: 9 role_name: \"曹操\" } }");
    // Read through the reference taken before the request, so the reply must fill the room that is
    // already there and not replace it.
    EXPECT_EQ(room.id, 5);
    EXPECT_TRUE(rooms().isTeamLeader(kTower));
    // Role 9 isn't ready yet. His ready message below is what clears the refusal.
    EXPECT_FALSE(room.getRefusal().empty());
    reply<msg::msgs13702>("team_id: 5 role_id: 9 is_ready: true");
    EXPECT_EQ(room.getRefusal(), "");
    reply<msg::msgs13704>("team_id: 5 role_id: 9");
    EXPECT_EQ(room.roles.size(), 1u);
    reply<msg::msgs13704>("team_id: 5 role_id: 42");
    EXPECT_EQ(rooms().getMyTeam(kTower), nullptr);
    EXPECT_EQ(diary.take(), (Lines{"created 2 5", "曹操 left 2 0", "I left 2 0"}));
}

TEST_F(WarfareTest, AFightIsShownOnceItIsOver) {
    Diary diary;
    reply<msg::msgs12502>("team_info { team_id: 3 copy_id: 8 copy_level: 2 owner_id: 9 role_list { role_id: 42 } }");
    EXPECT_EQ(rooms().getMyTeam()->getWarFullName(), "铁山争夺(难度2)");
    // Only owner_id differs from the first message, 42 instead of 9, which gives the single line
    // "owner".
    push<msg::msgs12505>("team_info { team_id: 3 copy_id: 8 copy_level: 2 owner_id: 42 role_list { role_id: 42 } }");
    rooms().onWarfareBattleRequest();
    EXPECT_SENT("msgc12504", "copy_id: 8 copy_level: 2");
    reply<msg::msgs12504>("iswin: true during_time: 5 report_id_list: 1 report_id_list: 2");
    EXPECT_EQ(rooms().getNowWarState(), std::vector{TeamType::kWarTeam});
    rooms().loadCacheBattle();  // it still goes on
    EXPECT_EQ(diary.take(), (Lines{"joined 1 0", "owner", "ends 1005"}));
    wait(5.5f);
    EXPECT_TRUE(rooms().getNowWarState().empty());
    rooms().loadCacheBattle();
    // The second call must add nothing, because a result is told once.
    rooms().loadCacheBattle();
    EXPECT_EQ(diary.take(), Lines{"won 1 2"});
}

TEST_F(WarfareTest, ARefusedLineUpIsTold) {
    Diary diary;
    // The reply names no team type, yet observers get type 1 with success false, written as 0.
    reply<msg::msgs12508>("err_code: 12504");
    EXPECT_EQ(diary.take(), Lines{"line-up 1 0"});
    EXPECT_FALSE(rooms().hadEmbattled());
}
