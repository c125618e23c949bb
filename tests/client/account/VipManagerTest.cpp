/*
 * Puts membership lists into the running client and checks which cards count, which privilege
 * values apply, which rewards can be claimed and what the dialogs send. Server messages enter
 * through push or reply. The tests then read the managers' state, the records of a follower, the
 * events heard by a listener and the queue of sent requests. Time passes only through wait, which
 * lets a card expire in the middle of a test. The last test needs no messages and compares the
 * privilege table with the names in the code.
 */
#include "Vip/VipManager.h"

#include "Dialog.h"
#include "Player/GamePlayer.h"
#include "Vip/PrivilegeManager.h"
#include "proto/Vip.pb.h"
#include "support/GameTest.h"

class VipTest : public GameTest {
protected:
    // Subscribed for exactly its own lifetime, so a local variable in a test body can't leave a
    // dangling observer in the manager, even if the test returns early.
    struct Follower final : VipObserver {
        Follower() { VipManager::instance().addObserver(*this); }
        ~Follower() { VipManager::instance().removeObserver(*this); }
        void onGetVipInfo() override { ++infos; }
        void onVipActivated(int maxLevel) override { activated.push_back(maxLevel); }
        void updateVipTime(int64_t left) override { times.push_back(left); }
        int infos = 0;
        std::vector<int> activated;
        std::vector<int64_t> times;
    };
    // The using declaration makes listen public, so a test body can subscribe a lambda.
    struct Ear final : Listener {
        using Listener::listen;
    };
    // A membership card that is valid for this number of seconds.
    static std::string card(int level, int64_t left, const std::string& rewards = {}) {
        const int64_t now = GamePlayer::instance().getServerTime();
        // A higher level gets a later start: at level 1 the card began 99 seconds ago, at level 3
        // 97 seconds ago. This makes the highest card the newest. The trailing space lets cards be
        // joined with +.
        return "vip_list { id: " + std::to_string(level) + " start_time: " + std::to_string(now - 100 + level) +
               " end_time: " + std::to_string(now + left) + " " + rewards + " } ";
    }
};

TEST_F(VipTest, MembershipCardsExpireSeparately) {
    VipManager& vip = VipManager::instance();
    EXPECT_EQ(vip.getMaxMemberLevel(), 0);
    EXPECT_EQ(vip.getNewestModel(), nullptr);
    Follower follower;
    push<msg::msgs11700>(card(1, 1000) + card(3, 3));
    // One list with two new cards gives one call with the highest level, not one call for each
    // card.
    EXPECT_EQ(follower.activated, std::vector<int>{3});
    EXPECT_EQ(vip.getMemberState(), (std::set<int>{1, 3}));
    EXPECT_EQ(vip.getNewestModel()->level, 3);
    EXPECT_FALSE(vip.isFullMember());

    int ends = 0;
    Ear listener;
    listener.listen(vip_end, [&] { ++ends; });
    link().sent.clear();
    // Passes the 3 seconds of card 3 but not the 1000 seconds of card 1.
    wait(6);
    EXPECT_EQ(vip.getMaxMemberLevel(), 1);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(follower.times.empty());
    EXPECT_SENT("msgc11800", "");  // RecruitManager updates its data when a card expires

    push<msg::msgs11700>(card(1, 1000) + card(2, 1000) + card(3, 1000));
    EXPECT_TRUE(vip.isFullMember());
    // Card 3 had expired, so its return is announced as a new activation.
    EXPECT_EQ(follower.activated, (std::vector<int>{3, 3}));
    // Card 2 ends at this very second, which already counts as expired, and card 3 is missing from
    // the list. Both go at once, yet vip_end rises only from 1 to 2.
    push<msg::msgs11700>(card(1, 1000) + card(2, 0));
    EXPECT_EQ(vip.getMemberState(), std::set<int>{1}) << "the second card has expired";
    EXPECT_EQ(ends, 2);
}

TEST_F(VipTest, BestValueOfAllMembershipCardsCounts) {
    const PrivilegeManager& privileges = PrivilegeManager::instance();
    const double usual = privileges.getPrivilegeNumBy(Privilege::kBuildTime);
    // With true as the second argument, a refusal also shows the tip checked below.
    EXPECT_FALSE(privileges.hasPrivilege(Privilege::kBuildQueueUnlock, true));
    EXPECT_EQ(tips(), std::vector<std::string>{"激活黄金卡即可享有：会员建筑队列"});
    // The better card comes first, so a manager that simply kept the values of the last card would
    // fail.
    push<msg::msgs11700>(card(2, 1000) + card(1, 1000));
    EXPECT_TRUE(privileges.hasPrivilege(Privilege::kBuildQueueUnlock));
    EXPECT_EQ(privileges.getPrivilegeNumBy(Privilege::kBuildTime), VipConfig::find(2)->getValue(Privilege::kBuildTime));
    EXPECT_GT(privileges.getPrivilegeNumBy(Privilege::kBuildTime), usual);
    // A privilege that only the lower card has.
    EXPECT_GT(privileges.getPrivilegeNumBy(Privilege::kFiveRecruitCost), 0);
}

TEST_F(VipTest, MembershipRewardCanBeClaimedOnce) {
    int changes = 0;
    Ear listener;
    listener.listen(vip_reward_state_changed, [&] { ++changes; });
    push<msg::msgs11700>(card(1, 1000, "active_reward: true daily_reward: true"));
    EXPECT_TRUE(VipManager::instance().hasVipReward());
    Dialog& panel = *scene().openDialog("Vip.VipPanel");
    wait(1);
    // One button serves both rewards: type 1 goes out first, and type 2 only after the first claim
    // was accepted. A refusal leaves the reward open, so the next tap sends the same request
    // again.
    tap(panel, "cards.card1.running.claim");
    EXPECT_SENT("msgc11701", "id: 1 type: 1");
    reply<msg::msgs11701>("id: 1 type: 1");
    tap(panel, "cards.card1.running.claim");
    EXPECT_SENT("msgc11701", "id: 1 type: 2");
    reply<msg::msgs11701>("err_code: 11701");
    EXPECT_TRUE(VipManager::instance().hasVipReward());
    tap(panel, "cards.card1.running.claim");
    EXPECT_SENT("msgc11701", "id: 1 type: 2");
    reply<msg::msgs11701>("id: 1 type: 2");
    EXPECT_FALSE(VipManager::instance().hasVipReward());
    EXPECT_FALSE(isShown(panel, "cards.card1.running.claim"));
    // The small button with a plus buys a renewal.
    tap(panel, "cards.card1.running.renew");
    EXPECT_NOTHING_SENT();
    EXPECT_EQ(textOf(needDialog("TerrCommonConfirmPanel"), "text"), "花费30元续费白银卡？");
    tap(needDialog("TerrCommonConfirmPanel"), "ok");
    EXPECT_NE(nextSent(), "");
    // Four messages arrived, namely a list, two accepted claims and a refusal, but only two
    // changes are announced.
    EXPECT_EQ(changes, 2);
}

TEST_F(VipTest, ChestOfFreeGiftClaimsIt) {
    Dialog& panel = *scene().openDialog("Vip.VipMainPanel");
    wait(1);
    tap(panel, "tab2");
    tap(panel, "gifts.gift1.chest");
    EXPECT_SENT("msgc10218", "id: 1");
}

// VipPanel finds the values of a card by the names of the privileges.
TEST_F(VipTest, PrivilegeNamesInTableExistInCode) {
    std::set<std::string> known;
    // Relies on kArenaBuyTimes being the last value of a gapless enum. A privilege added behind it
    // would be missing from the set, and its table row would fail below.
    for (int i = 0; i <= static_cast<int>(Privilege::kArenaBuyTimes); ++i)
        known.insert(getPrivilegeField(static_cast<Privilege>(i)));
    for (const VipConfig& row : VipConfig::rows()) {
        for (const auto& [field, value] : row.privileges) EXPECT_TRUE(known.contains(field)) << field;
    }
}
