#pragma once

#include "LegionBoss/FamilyBossManager.h"
#include "Player/GamePlayer.h"
#include "proto/Group.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

// The player's lord has level 40. enterFamily() makes him a member of a legion, by default its leader.
class FamilyTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        push<msg::msgs10200>("id: 7 name: '刘玄德' level: 40 gold: 9000000 diamond: 90000");
        FamilyBossManager::instance().setTipState(true);  // the dialog of the legion opens without a notice above it
        forgetSent();
    }
    void enterFamily(int title = 1, const std::string& more = {}) {
        push<msg::msgs12109>("group_id: 3");
        reply<msg::msgs12102>("group_info { " + recordOf(title) + more + " }");
        forgetSent();
    }
    void setTime(int64_t time) { push<msg::msgs10202>("cur_time: " + std::to_string(time * 1000)); }
    // 关云长 is the leader if the player isn't. 张翼德 has the third post, 赵子龙 has none.
    static std::string recordOf(int title) {
        const std::string other = title == 1 ? "2" : "1";
        return "group_id: 3 group_name: '桃园' level: 2 jifen: 900 member_num: 4 desc: '同心协力' money: 50000 "
               "member_list { id: 7 name: '刘玄德' level: 40 jifen: 10 title: " +
               std::to_string(title) + " on_line: true } member_list { id: 8 name: '关云长' jifen: 5 title: " + other +
               " } member_list { id: 9 name: '张翼德' jifen: 50 title: 3 on_line: true } "
               "member_list { id: 10 name: '赵子龙' jifen: 80 title: 5 } ";
    }
    void forgetSent() {
        while (!nextSent().empty()) {
        }
    }
    FamilyManager& families() { return FamilyManager::instance(); }
    const FamilyModel& family() { return *families().getMyFamily(); }
};
