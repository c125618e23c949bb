#pragma once

#include <google/protobuf/message.h>
#include <gtest/gtest.h>

#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "Dialog.h"
#include "Registry.h"
#include "Scene.h"
#include "Util/ServerDate.h"
#include "platform/Application.h"
#include "platform/Link.h"

inline constexpr int64_t kNow = 1'700'000'000;  // a Wednesday, 06:13 on the server

// A connection without a network. It is connected from the start and stores what the client sends. After connect(), the
// test calls answer() to let the connection succeed or fail.
class FakeLink : public Link {
public:
    struct Sent {
        int command;
        std::string name;  // "msgc11003"
        std::string text;  // "id: 2", as protobuf prints it on one line
    };
    void connect(const std::string& host, int port, Mode mode) override;
    void send(int command, std::string_view bytes) override;
    void close() override { m_connected = false; }
    bool isConnected() const override { return m_connected; }

    void arrive(int command, std::string_view bytes) { m_events.onMessage(command, bytes); }
    void answer(bool succeeded = true);
    void lose();

    std::deque<Sent> sent;
    std::string address;  // "127.0.0.1:7000"

private:
    bool m_connected = true;
};

// The whole game without a window and without a network. Time doesn't pass by itself, but in wait() and in functions
// that call it, such as frame() and tap(). An error that the game reports fails the test, unless the test has called
// expectErrors().
//
//   TEST_F(GameTest, TakeButtonDisappearsWhenItemsAreTaken) {
//       push<msg::msgs11001>("mail_list { id: 2 state: 1 reward_list { id: 101 num: 500 } }");
//       auto& panel = scene().openDialog<MailMainUI>();
//       tap(panel, "letter.gift.take");
//       EXPECT_SENT("msgc11003", "id: 2");
//       reply<msg::msgs11003>("id: 2");
//       EXPECT_FALSE(isShown(panel, "letter.gift.take"));
//   }
class GameTest : public testing::Test {
protected:
    void SetUp() override;
    void TearDown() override;

    Scene& scene() { return *g_scene; }
    // Returns the open dialog of this class. If there is none, it throws an exception, which ends only this test.
    Dialog& needDialog(std::string_view className);
    template <class D>
    D& needDialog() {
        D* dialog = scene().getDialog<D>();
        if (!dialog) throwMissingDialog(Registry::nameOf(typeid(D)));
        return *dialog;
    }
    FakeLink& link() { return *m_link; }

    // Runs the game for some seconds, frame by frame.
    void wait(float seconds);
    void frame() { wait(1 / 60.f); }

    // Sends the client a message of the server. `text` contains its fields in protobuf's text format.
    template <class M>
    void push(const std::string& text = {}) {
        M message;
        arrive(message, text);
    }
    template <class M>
    void reply(const std::string& text = {}) {
        push<M>(text);
    }

    // Replaces the contents of the bag with `count` pieces of one item. `id` is the id that the server has given them.
    void setItems(int itemId, int count, int id = 1);

    // tap() taps on the middle of a child, or of `owner` itself if `path` is empty. tapAt() taps on a point of the
    // screen. Both wait until a new click counts, see Input::isIgnored(). They throw an exception if the client still
    // waits for a reply, because it ignores taps until the reply arrives.
    void tap(Node& owner, std::string_view path = {});
    void tapAt(Vec point);
    // Rests the mouse on a child, some time after the last tap.
    void aimAt(Node& owner, std::string_view path);
    void clickAgain();  // taps at the same place without waiting, like the second click of a double click
    void drag(Vec from, Vec to, float time = 0.2f);

    std::string textOf(const Node& owner, std::string_view path);
    bool isShown(const Node& owner, std::string_view path);
    // Returns the texts of the tips that are visible.
    std::vector<std::string> tips();

    // Removes the oldest request that the client has sent, and returns it as "msgc11003 {id: 2}".
    std::string nextSent();

    // Errors don't fail this test, not even earlier ones. Returns the list of errors that the game has reported.
    std::vector<std::string>& expectErrors();

private:
    void arrive(google::protobuf::Message& message, const std::string& text);
    [[noreturn]] void throwMissingDialog(std::string_view className);
    FakeLink* m_link = nullptr;
    Vec m_lastTap;
    std::vector<std::string> m_errors;
    bool m_expectsErrors = false;
};

#define EXPECT_SENT(name, text) EXPECT_EQ(nextSent(), std::string(name) + " {" + (text) + "}")
#define EXPECT_NOTHING_SENT() EXPECT_EQ(nextSent(), "")
