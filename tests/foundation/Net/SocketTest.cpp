/*
 * Runs the client's connection against a simulated link: requests, replies, time limits, loss of
 * the connection and calls from the native side. Requests sent with sendAndLock() lock the scene's
 * touches until their replies arrive, so the tests compare the lock with what is still unanswered.
 * Connection events are collected in order by Hearer. The last two tests pass native login and
 * payment results on to listeners.
 */
#include "Net/Socket.h"

#include "NativeCall.h"
#include "platform/Device.h"
#include "proto/Login.pb.h"
#include "proto/Match.pb.h"
#include "proto/Player.pb.h"
#include "support/GameTest.h"

namespace {
// Turns the three connection events into words, so that a test can compare both their kind and
// their order with one list.
struct Hearer : Listener {
    std::vector<std::string> heard;
    Hearer() {
        listen(connect_lost, [this] { heard.push_back("lost"); });
        listen(connect_login_server, [this](const bool& up) { heard.push_back(up ? "login up" : "login down"); });
        listen(connect_game_server, [this](const bool& up) { heard.push_back(up ? "game up" : "game down"); });
    }
};
}  // namespace

TEST_F(GameTest, TouchIsUnlockedWhenAllRequestsAreAnswered) {
    Socket& socket = Socket::instance();
    socket.sendAndLock(msg::msgc11200());
    socket.sendAndLock<msg::msgc10210>([](auto& request) { request.set_name("a"); });
    socket.sendAndLock<msg::msgc10210>([](auto& request) { request.set_name("b"); });
    // Sent without a lock, so its reply must not count for the locked requests.
    socket.send(msg::msgc10204());
    EXPECT_SENT("msgc11200", "");
    EXPECT_SENT("msgc10210", "name: \"a\"");
    reply<msg::msgs10210>();
    reply<msg::msgs10204>();
    reply<msg::msgs11200>();
    // Of the three locking requests, the second msgc10210 is still open. Waiting by message number
    // alone, without counting, would unlock touches too early.
    EXPECT_TRUE(scene().isTouchLocked());
    reply<msg::msgs10210>();
    EXPECT_FALSE(scene().isTouchLocked());
}

TEST_F(GameTest, TouchStaysLockedWhenReplyHandlerSendsNextRequest) {
    struct Follower : Listener {
        // The next request is sent while the reply to the first is still being handled. Touches
        // must not be unlocked after the handler, or the new request would run without a lock.
        void onClock(const msg::msgs10202&) { Socket::instance().sendAndLock(msg::msgc11200()); }
    } follower;
    follower.listen(&Follower::onClock);
    Socket::instance().sendAndLock(msg::msgc10202());
    push<msg::msgs10202>();
    EXPECT_TRUE(scene().isTouchLocked());
}

TEST_F(GameTest, TapThrowsUntilTestSendsReply) {
    Socket::instance().sendAndLock(msg::msgc10202());
    // A tap while touches are locked is an error in the test, not a tap that gets lost silently.
    EXPECT_THROW(tapAt({}), std::runtime_error);
    reply<msg::msgs10202>();
    EXPECT_NO_THROW(tapAt({}));
}

TEST_F(GameTest, UnlockingTouchEndsWaitForReply) {
    Socket::instance().sendAndLock(msg::msgc10202());
    scene().unlockTouch();
    EXPECT_FALSE(Socket::instance().isMasked());
    // The same request again must lock again, so nothing of the first wait may be left over.
    Socket::instance().sendAndLock(msg::msgc10202());
    EXPECT_TRUE(scene().isTouchLocked());
}

TEST_F(GameTest, LostConnectionUnlocksTouchAndSendsEvent) {
    Hearer hearer;
    Socket::instance().sendAndLock(msg::msgc10202());
    Socket::instance().sendAndLock(msg::msgc11200());
    link().lose();
    EXPECT_FALSE(scene().isTouchLocked());
    EXPECT_EQ(hearer.heard, std::vector<std::string>{"lost"});
    // Without a connection, sendAndLock() sends nothing and doesn't lock touches.
    link().sent.clear();
    Socket::instance().sendAndLock(msg::msgc10202());
    EXPECT_FALSE(scene().isTouchLocked());
    EXPECT_EQ(tips().size(), 1u);
    EXPECT_NOTHING_SENT();
}

TEST_F(GameTest, MissingReplyClosesConnectionAfterTimeLimit) {
    Hearer hearer;
    Socket::instance().sendAndLock(msg::msgc10202());
    const Node& view = scene().need("NetWaitView");
    EXPECT_TRUE(view.getChildren().empty());
    // Five seconds of the first request have passed. The waiting sign appears by then, while the
    // view exists empty from the start.
    wait(5);
    EXPECT_FALSE(view.getChildren().empty());  // the waiting sign
    Socket::instance().sendAndLock(msg::msgc11200());
    wait(5);
    // Later requests and replies don't extend the time limit of the first request.
    reply<msg::msgs11200>();
    Socket::instance().sendAndLock(msg::msgc11200());
    // Now 15 seconds have passed since the first request and the connection still stands. Half a
    // second later it must be closed, although the newest request is only 5.5 seconds old.
    wait(5);
    EXPECT_TRUE(hearer.heard.empty());
    wait(0.5f);
    EXPECT_EQ(hearer.heard, std::vector<std::string>{"lost"});
    EXPECT_FALSE(Socket::instance().isConnected());
    EXPECT_FALSE(scene().isTouchLocked());
}

TEST_F(GameTest, ConnectionEventsDistinguishLoginAndGameServer) {
    Hearer hearer;
    Socket& socket = Socket::instance();
    socket.connectServerSecceed();
    EXPECT_TRUE(hearer.heard.empty());  // no connection was requested
    socket.connectLoginServer("10.0.0.1", 7000);
    EXPECT_TRUE(scene().isTouchLocked());
    EXPECT_EQ(link().address, "10.0.0.1:7000");
    socket.connectServerSecceed();
    socket.connectGameServer("10.0.0.2", 7001);
    // The failure belongs to the connection requested last, so it is reported for the game server.
    socket.connectFailed();
    EXPECT_EQ(hearer.heard, (std::vector<std::string>{"login up", "game down"}));
    EXPECT_FALSE(scene().isTouchLocked());
}

TEST_F(GameTest, InvalidMessagesAreIgnoredButUnlockTouch) {
    Socket& socket = Socket::instance();
    socket.lockNetMask(13499);
    // An empty message with the awaited number is enough to end the wait.
    link().arrive(13499, "");
    EXPECT_FALSE(scene().isTouchLocked());
    int heard = 0;
    struct Counter : Listener {
        int* count;
        void onClock(const msg::msgs10202&) { ++*count; }
    } counter;
    counter.count = &heard;
    counter.listen(&Counter::onClock);
    // In each of these bytes the highest bit says that the number continues, so the protobuf data
    // ends in the middle of a number and can't be parsed. The handler must not be called with a
    // half-filled message.
    link().arrive(10202, "\xFF\xFF\xFF");
    EXPECT_EQ(heard, 0);
}

TEST_F(GameTest, NativeLoginSendsEventWithoutLoggingToken) {
    struct SignIn : Listener {
        std::string json;
    } signIn;
    signIn.listen(sdk_login_secceed, [&](const std::string& json) { signIn.json = json; });
    testing::internal::CaptureStdout();
    NativeCall::onNativeCall(NetCode::kSdkLoginSecceed, "{\"token\": \"secret\"}");
    // A code converted from a plain number. Its text must stay out of the log as well.
    NativeCall::onNativeCall(static_cast<NetCode>(1006), "secret");
    const std::string log = testing::internal::GetCapturedStdout();
    EXPECT_EQ(log.find("secret"), std::string::npos);
    EXPECT_NE(log.find("1001"), std::string::npos);
    EXPECT_EQ(signIn.json, "{\"token\": \"secret\"}");
    EXPECT_EQ(Device::call("isLogined"), "true");
}

TEST_F(GameTest, DesktopPurchaseSendsResultOfConfirmation) {
    struct Payment : Listener {
        std::string done, failed;
    } payment;
    payment.listen(sdk_payment_secceed, [&](const std::string& code) { payment.done = code; });
    payment.listen(sdk_payment_failed, [&](const std::string& code) { payment.failed = code; });
    NativeCall::pay("pack6", "6");
    tap(needDialog("ConfirmPanel"), "ok");
    EXPECT_EQ(payment.done, "pack6");
    wait(1);
    NativeCall::pay("pack30", "30");
    tap(needDialog("ConfirmPanel"), "cancel");
    EXPECT_EQ(payment.failed, "pack30");
}
