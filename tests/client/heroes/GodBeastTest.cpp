/*
 * Checks the beasts that GodBeastManager keeps: their attributes, the positions they are deployed
 * to, the red dots and the events sent to observers. Server replies change the manager, and the
 * fixture, itself an observer, writes each event down as a short text. A test then compares
 * heard() with the events it expects, along with the manager's state and the requests sent.
 */
#include "Beasts/GodBeastManager.h"
#include "Unlocks/FunctionNoticeManager.h"
#include "proto/Bag.pb.h"
#include "proto/Monster.pb.h"
#include "proto/Player.pb.h"
#include "proto/type.pb.h"
#include "shared/battle/AttrType.h"
#include "support/HeroTest.h"

namespace {

using Strings = std::vector<std::string>;

class GodBeastTest : public HeroTest, GodBeastObserver {
protected:
    static constexpr int kMouse = 100001, kBoar = 100002;
    // Starts with kMouse deployed at position 1 and kBoar idle. The observer is added after the
    // first list has arrived, so loading it leaves nothing in m_heard.
    void SetUp() override {
        HeroTest::SetUp();
        push<msg::msgs10200>("id: 1 level: 60");
        own(card(kGuanYu));
        reply<msg::msgs14300>(
            "pos_list: 100001 monster_list { type_id: 100002 level: 1 } "
            "monster_list { type_id: 100001 level: 10 star: 2 exp: 5000 }");
        beasts.addObserver(*this);
        clearSent();
    }
    // Hands over the events and empties the list, so each check covers what happened since the
    // previous call.
    Strings heard() { return std::exchange(m_heard, {}); }
    GodBeastManager& beasts = GodBeastManager::instance();

private:
    void onGetUpdateBeast(int id) override { m_heard.push_back("values " + std::to_string(id)); }
    void onGetUpLv(int id) override { m_heard.push_back("risen " + std::to_string(id)); }
    void onGetModifyBeast(int id) override { m_heard.push_back("placed " + std::to_string(id)); }
    void onGetMadeBeast() override { m_heard.push_back("made"); }
    Strings m_heard;
};

}  // namespace

TEST_F(GodBeastTest, BeastAttributesDependOnLevelAndStars) {
    const GameBeast& mouse = *beasts.getBeast(kMouse);
    const AttributeMap attrs = mouse.getAttr();
    EXPECT_NEAR(attrs.at(AttrType::kPhyAttack), 565.95, 1e-6);
    EXPECT_NEAR(attrs.at(AttrType::kMaxHp), 2829.75, 1e-6);
    EXPECT_EQ(attrs.at(AttrType::kFirst), 14);
    EXPECT_EQ(mouse.getAttr(1, 0).at(AttrType::kFirst), 14);  // the speed depends on the beast's own stars
    // Without values for the given arguments the result is an empty map, not the beast's current
    // attributes.
    EXPECT_TRUE(mouse.getAttr(1, 9).empty());
    // A fifth of the deployed beast's value counts here: 565.95 * 0.2 = 113.19.
    EXPECT_NEAR(beasts.getCurentAtrr().at(AttrType::kPhyAttack), 113.19, 1e-6);
    // The beast with the higher quality comes first.
    EXPECT_EQ(beasts.getAllHaveBeastsIdWithSort(), (std::vector{kBoar, kMouse}));
}

// The reply to feeding doesn't contain the new values of the beast.
TEST_F(GodBeastTest, FeedingRequestsNewValuesOfBeast) {
    const double attack = hero(kGuanYu).getAttr(AttrType::kPhyAttack);
    reply<msg::msgs14301>("type_id: 100001");
    EXPECT_SENT("msgc14304", "type_id: 100001");
    // Observers hear nothing until the requested values arrive, so they don't read old ones.
    EXPECT_EQ(heard(), Strings());
    reply<msg::msgs14304>("monster { type_id: 100001 level: 11 star: 2 }");
    EXPECT_EQ(heard(), (Strings{"values 100001", "risen 100001"}));
    EXPECT_GT(hero(kGuanYu).getAttr(AttrType::kPhyAttack), attack);
    // The level stays at 11 and only the experience changes, so "risen" must not be reported
    // again.
    reply<msg::msgs14304>("monster { type_id: 100001 level: 11 star: 2 exp: 50 }");
    EXPECT_EQ(heard(), Strings{"values 100001"});
}

TEST_F(GodBeastTest, RedDotAppearsWhenDeployedBeastCanBeRaised) {
    EXPECT_FALSE(beasts.isHaveRed());
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 292 num: 9 }");  // 900 of the 1000 missing experience
    EXPECT_FALSE(beasts.isHaveRed());
    // Each item is worth 100 experience, so ten reach the 1000 that nine fall short of.
    push<msg::msgs10600>("bag_item_list { id: 1 type_id: 292 num: 10 }");
    EXPECT_TRUE(beasts.isHaveRed());
    EXPECT_FALSE(beasts.isHaveRed(GodBeastManagerTabType::kStar));
    // Without a type_id the reply clears the position, and observers get 0 as the id.
    reply<msg::msgs14303>("pos: 1");
    EXPECT_EQ(heard(), Strings{"placed 0"});
    EXPECT_FALSE(beasts.isHaveRed());
    // isHavePos() returns the position that holds an id: the cleared position 1 is found for 0,
    // and kMouse, no longer deployed, gives 0.
    EXPECT_EQ(std::pair(beasts.isHavePos(0), beasts.isHavePos(kMouse)), std::pair(1, 0));
    EXPECT_TRUE(beasts.getCurentAtrr().empty());
}

// The second position opens at lord level 70.
TEST_F(GodBeastTest, IdleBeastIsMarkedOnlyWhilePositionIsFree) {
    const auto isMarked = [] { return FeatureUpgrade::isAvailable(FunctionOpenId::kBeasts); };
    // kBoar is idle, but position 1 is taken and the lord is at level 60.
    EXPECT_FALSE(isMarked());
    push<msg::msgs10201>("type: 4 value: 70");
    EXPECT_TRUE(isMarked());
    reply<msg::msgs14303>("type_id: 100002 pos: 2");
    EXPECT_FALSE(isMarked());
    push<msg::msgs10201>("type: 4 value: 80");  // no beast is left for the third position
    EXPECT_FALSE(isMarked());
}

TEST_F(GodBeastTest, RepeatedReplyAddsBeastOnlyOnce) {
    reply<msg::msgs14305>("type_id: 100003");
    reply<msg::msgs14305>("type_id: 100003");
    EXPECT_EQ(heard(), Strings{"made"});
    EXPECT_EQ(beasts.getAllHaveBeastsId(), (std::vector{kBoar, kMouse, 100003}));
}

TEST_F(GodBeastTest, BeastsAreRemovedFromListOfHeroes) {
    // Only ids of beasts are taken out. The 0 stays in the list.
    EXPECT_EQ(beasts.removeListBeastId(std::vector{kGuanYu, kBoar, 0}), (std::vector{kGuanYu, 0}));
    google::protobuf::RepeatedPtrField<msg::MSGFightCardResult> cards;
    cards.Add()->set_card_type(kMouse);
    cards.Add()->set_card_type(kZhangFei);
    // Checked with ASSERT because the next line reads element 0.
    ASSERT_EQ(beasts.removeListBeastId(cards).size(), 1u);
    EXPECT_EQ(beasts.removeListBeastId(cards)[0].card_type(), kZhangFei);
}
