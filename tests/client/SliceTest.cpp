/*
 * Follows one press on a dialog's button: the handler sends a request and locks touch, and the
 * reply reaches a listener and unlocks touch again.
 */
#include "Net/Socket.h"
#include "UI/ConfirmPanel.h"
#include "proto/Login.pb.h"
#include "support/GameTest.h"

// A small test through all layers: a dialog, a tap, a request and its reply.
TEST_F(GameTest, ButtonSendsRequestAndLocksTouchUntilReply) {
    auto& panel =
        scene().openDialog<ConfirmPanel>({.okHandler = [] { Socket::instance().sendAndLock(msg::msgc10008()); }});
    tap(panel, "ok");
    EXPECT_SENT("msgc10008", "");
    EXPECT_TRUE(scene().isTouchLocked());
    // The dialog closes on the tap itself, without waiting for the reply.
    EXPECT_EQ(scene().getDialog("ConfirmPanel"), nullptr);

    std::string notice;
    struct Hearer : Listener {
        std::string text;
        void onNotice(const msg::msgs10008& reply) { text = reply.content(); }
    } hearer;
    // The listener has to be registered before the reply arrives.
    hearer.listen(&Hearer::onNotice);
    reply<msg::msgs10008>("content: 'open'");
    EXPECT_EQ(hearer.text, "open");
    EXPECT_FALSE(scene().isTouchLocked());
}
