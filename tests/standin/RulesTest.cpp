/*
 * Building a rule or a command registers it, and a second one for the same message or name throws.
 */
#include "Commands.h"
#include "StandinTest.h"
#include "proto/Group.pb.h"

TEST(RulesTest, ASecondRuleOrCommandOfANameIsAnError) {
    EXPECT_THROW(Rule([](Peer&, const msg::msgc12110&) {}), std::logic_error);
    EXPECT_THROW(Command("give", [](Peer&) {}), std::logic_error);
}
