/*
 * Checks the client's model of a legion: the rights of posts, the order of the members, the top
 * level, the conditions for joining and the effects of buildings. Server messages in protobuf's
 * text format go in through reply and push, and the tests then read what the managers made of
 * them. The managers are singletons, so within a test each message works on the state that the
 * messages before it left. The test of rights builds its members directly instead.
 */
#include "FamilyTest.h"
#include "LegionBuildings/FamilyBuildManager.h"
#include "proto/Match.pb.h"

namespace {

using Grant = FamilyGrant;
using Title = FamilyTitle;

FamilyMemberModel memberOf(Title title) {
    msg::msggroupmember info;
    info.set_id(1);
    info.set_title(static_cast<int>(title));
    return FamilyMemberModel(info);
}

}  // namespace

TEST_F(FamilyTest, RightsOfMembersDependOnPost) {
    const struct {
        Title title;
        FamilyPower power;
        // Target 7 is the player himself, to whom the fixture gave id 7, and target 8 is somebody
        // else. That is why target 7 may leave but can't be appointed.
        FamilyAction action;
        // Two kinds of refusal are told apart. A post that lacks the right gives kDenied, while an
        // appointment that names no post gives kNotApplicable.
        Grant grant;
    } cases[] = {
        {Title::kMengZhu, FamilyPower::kDismiss, {}, Grant::kAllowed},
        {Title::kFuMengZhu, FamilyPower::kDismiss, {}, Grant::kDenied},
        {Title::kFuMengZhu, FamilyPower::kChangeDesc, {}, Grant::kAllowed},
        {Title::kNone, FamilyPower::kDismiss, {}, Grant::kNotApplicable},
        {Title::kNone, FamilyPower::kKickOff, {.target = 7}, Grant::kAllowed},  // every member can leave
        {Title::kMengZhu, FamilyPower::kAppoint, {.target = 7, .post = Title::kZhangLao}, Grant::kNotApplicable},
        {Title::kMengZhu, FamilyPower::kAppoint, {.target = 8, .post = Title::kMengZhu}, Grant::kAllowed},
        {Title::kFuMengZhu, FamilyPower::kAppoint, {.target = 8, .post = Title::kFuMengZhu}, Grant::kDenied},
        {Title::kFuMengZhu, FamilyPower::kAppoint, {.target = 8}, Grant::kNotApplicable},
        {Title::kJingYing, FamilyPower::kLegionTechnologyLevelUp, {}, Grant::kAllowed},
        {Title::kJingYing, FamilyPower::kLegionWarChangeCity, {}, Grant::kDenied},
        {static_cast<Title>(6), FamilyPower::kAgreeApplying, {}, Grant::kDenied},  // a post that isn't in the table
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(testing::Message() << static_cast<int>(one.title) << " " << static_cast<int>(one.power));
        EXPECT_EQ(memberOf(one.title).hasPower(one.power, one.action), one.grant);
    }
}

TEST_F(FamilyTest, MembersAreSortedByPostThenScore) {
    // 关云长 leads here and comes first in spite of his score of 5, as the post counts before the
    // score. Three members have title 5: the two with score 80 precede the player with 10.
    enterFamily(5, "member_list { id: 11 name: '黄汉升' jifen: 80 title: 5 }");
    std::string names;
    for (const FamilyMemberModel& member : family().getMemberList()) names += member.getName() + " ";
    EXPECT_EQ(names, "关云长 张翼德 黄汉升 赵子龙 刘玄德 ");
    // The record says member_num 4, but the list holds five members, so the count comes from the
    // list.
    EXPECT_EQ(family().getMemberPeple(), "5/32");
}

// The leader and the free posts are derived from the list of members.
TEST_F(FamilyTest, LeaderAndFreePostsFollowMemberChanges) {
    enterFamily();
    // The record gives 关云长 title 2, and this one holder already fills the post.
    EXPECT_TRUE(family().isReachTitleLimit(Title::kFuMengZhu));
    reply<msg::msgs12107>("target_id: 8 title: 5");
    EXPECT_FALSE(family().isReachTitleLimit(Title::kFuMengZhu));
    // Between the two pushes both 张翼德 and the player have title 1. The leader has to be right
    // after the second one.
    push<msg::msgs12113>("member { id: 9 name: '张翼德' jifen: 50 title: 1 }");
    push<msg::msgs12113>("member { id: 7 name: '刘玄德' jifen: 10 title: 5 }");
    EXPECT_EQ(family().getLeaderInfo()->getName(), "张翼德");
    EXPECT_FALSE(family().isReachTitleLimit(Title::kChengYuan));
}

TEST_F(FamilyTest, LegionAtHighestLevelHasNoUpgradeCondition) {
    enterFamily();
    // The value 0 is a real condition, unlike std::nullopt below, which stands for no next level.
    EXPECT_EQ(family().getNextLevelCond(), 0);
    families().changeFamily([](FamilyModel& family) {
        // Nine steps from level 2 ask for level 11.
        for (int i = 0; i < 9; ++i) family.increaseLevel();
    });
    EXPECT_EQ(family().getNextLevelCond(), std::nullopt);
    EXPECT_TRUE(family().isLevelUpLocked());
    EXPECT_EQ(family().getMemberPeple(), "4/40");  // the same as at the highest level in the tables
    EXPECT_EQ(family().getTitleList().size(), 5u);
}

TEST_F(FamilyTest, LegionListShowsAndChecksJoinConditions) {
    const auto listed = [this](const char* conditions) {
        // Without clearing, front() could be a legion from an earlier call.
        families().clearFamilyList();
        reply<msg::msgs12100>(std::string("group_list { group_id: 1 ") + conditions + " }");
        return families().getFamilyList().front();
    };
    EXPECT_EQ(listed("").getConditionDesc(), "");
    // The player has level 40, so the bound is inclusive.
    EXPECT_TRUE(listed("condition_type: 1 condition_value: 40").isQualified());
    EXPECT_FALSE(listed("condition_type: 1 condition_value: 41").isQualified());
    EXPECT_EQ(listed("condition_type: 2 condition_value: 4").getConditionDesc().find("官职≥"), 0u);
    push<msg::msgs11200>("rank_level: 3");
    EXPECT_FALSE(listed("condition_type: 2 condition_value: 4").isQualified());
    push<msg::msgs11200>("rank_level: 4");
    EXPECT_TRUE(listed("condition_type: 2 condition_value: 4").isQualified());
    // The lists run in parallel: type 1 belongs to 41 and type 2 to 4. The rank level is high
    // enough by now, so one unmet condition suffices for a refusal.
    const char* both = "condition_type: [1, 2] condition_value: [41, 4]";
    EXPECT_FALSE(listed(both).isQualified());
    EXPECT_EQ(listed(both).getConditionDesc().find("等级≥41  官职≥"), 0u);
    EXPECT_FALSE(listed("level: 2 member_num: 31").isFull());
    EXPECT_TRUE(listed("level: 2 member_num: 32").isFull());
}

// While the upkeep of a building isn't paid, it has the effects in LegionBuildingConfig::maintain_prerogative.
TEST_F(FamilyTest, BuildingBenefitsDependOnLevelAndMaintenance) {
    FamilyBuildManager& buildings = FamilyBuildManager::instance();
    const auto dividend = [&] {
        return buildings.getPrerogativeValue(FamilyBuildType::kYiShiTing, FamilyPrerogativeType::kFundsDividend);
    };
    EXPECT_TRUE(buildings.isInNormalState());  // without a legion
    EXPECT_EQ(dividend(), 0);
    reply<msg::msgs12119>("building_list { type: 1 level: 2 } building_list { type: 3 level: 2 }");
    EXPECT_EQ(dividend(), 2);
    EXPECT_DOUBLE_EQ(buildings.getFamilyDonateAddition(), 1.2);
    // The level is still 2; state 1 alone removes the dividend.
    reply<msg::msgs12119>("building_list { type: 1 level: 2 state: 1 }");
    EXPECT_EQ(dividend(), 0);
    EXPECT_FALSE(buildings.isInNormalState());
    enterFamily();
    EXPECT_EQ(buildings.getBuildingLevel(FamilyBuildType::kYiShiTing), 0);  // entering a legion resets the buildings
}
