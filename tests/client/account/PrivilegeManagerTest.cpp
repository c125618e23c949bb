/*
 * Checks one privilege count against a need of one and of two, and that a refusal shows a tip only
 * when the caller asks for it.
 */
#include "Vip/PrivilegeManager.h"

#include "support/GameTest.h"

TEST_F(GameTest, UsedUpPrivilegeShowsTipOnlyOnRequest) {
    const PrivilegeManager& privileges = PrivilegeManager::instance();
    EXPECT_TRUE(privileges.isPrivilegeNumEnough(Privilege::kAltarRefreshTimes, 1, true));
    EXPECT_TRUE(tips().empty());
    EXPECT_FALSE(privileges.isPrivilegeNumEnough(Privilege::kAltarRefreshTimes, 2));
    EXPECT_TRUE(tips().empty());
    EXPECT_FALSE(privileges.isPrivilegeNumEnough(Privilege::kAltarRefreshTimes, 2, true));
    EXPECT_EQ(tips().size(), 1u);
}
