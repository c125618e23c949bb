/*
 * Connects a Link to a local server within the same process and checks what reaches its handlers
 * and what arrives at the other end. The handlers of the fixture append words to happened, so one
 * string shows both the events and their order. Link events are handled while frames run and the
 * network needs real time, so tests alternate between acting on a socket and calling settle().
 */
#include "platform/Link.h"

#define ASIO_STANDALONE
#include <asio.hpp>
#include <chrono>
#include <thread>

#include "platform/Application.h"
#include "platform/Frame.h"
#include "support/GameTest.h"

using asio::ip::tcp;

namespace {

// A fixture with the client's Link and a simple server. accept() connects them and returns the server's end of the
// connection.
class LinkTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        m_link = Link::open();
        m_link->setEvents({.onConnected = [this] { happened += "connected "; },
                           .onFailed = [this] { happened += "failed "; },
                           .onLost = [this] { happened += "lost "; },
                           .onMessage =
                               [this](int command, std::string_view bytes) {
                                   // Keeps at most eight bytes of the content, which is enough to
                                   // tell the messages apart.
                                   happened += std::to_string(command) + ":" + std::string(bytes.substr(0, 8)) + " ";
                               }});
    }
    // The handlers write to this fixture, so the link goes before the rest is taken down.
    void TearDown() override {
        m_link.reset();
        GameTest::TearDown();
    }

    // The acceptor is bound to port 0, which lets the system choose a free port; this is the
    // chosen one.
    int port() const { return m_door.local_endpoint().port(); }
    tcp::socket accept(Link::Mode mode) {
        m_link->connect("127.0.0.1", port(), mode);
        tcp::socket client(m_io);
        // A blocking accept would stop the frames that the link may need to connect. Without
        // blocking, each attempt returns an error until the client is there.
        m_door.non_blocking(true);
        settleUntil([&] {
            asio::error_code nobody;
            m_door.accept(client, nobody);
            return !nobody;
        });
        // The server can accept before the link has reported the connection, so a few more frames
        // let "connected " arrive.
        settle();
        return client;
    }
    void write(tcp::socket& client, const std::string& bytes) {
        asio::write(client, asio::buffer(bytes));
        settle();
    }
    // Runs frames while real time passes, because messages need a moment to arrive.
    void settle(int moments = 20) {
        while (moments-- > 0) {
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
            frame();
        }
    }
    template <class F>
    void settleUntil(F isDone) {
        // Gives up after 10,000 rounds of at least a millisecond, so a missing event fails the
        // test and does not hang it.
        for (int i = 0; i < 10'000 && !isDone(); ++i) settle(1);
    }

    std::string happened;
    std::unique_ptr<Link> m_link;

private:
    // Declared before the acceptor, which is built with it and must be destroyed first.
    asio::io_context m_io;
    tcp::acceptor m_door{m_io, {asio::ip::address_v4::loopback(), 0}};
};

}  // namespace

TEST_F(LinkTest, SplitMessagesArriveComplete) {
    for (const Link::Mode mode : {Link::Mode::Login, Link::Mode::Game}) {
        happened.clear();
        tcp::socket client = accept(mode);
        const std::string bytes = Frame::encode(mode, 10202, "clock") + Frame::encode(mode, 10203, "");
        // The cuts at bytes 7 and 13 ignore the borders of the messages, so the link has to keep
        // incomplete bytes until the rest comes. The second message has no content and must still
        // be delivered.
        write(client, bytes.substr(0, 7));
        write(client, bytes.substr(7, 6));
        write(client, bytes.substr(13));
        EXPECT_EQ(happened, "connected 10202:clock 10203: ");

        m_link->send(10008, "hello");
        settle();
        // read() waits until the buffer is full, so the buffer has exactly the size of the
        // expected frame.
        std::string heard(Frame::encode(mode, 10008, "hello").size(), '\0');
        asio::read(client, asio::buffer(heard));
        EXPECT_EQ(heard, Frame::encode(mode, 10008, "hello"));
        m_link->close();
    }
}

TEST_F(LinkTest, MessagesOfOneFrameArriveOnce) {
    tcp::socket client = accept(Link::Mode::Game);
    std::string sent;
    for (const int command : {13701, 12515, 10900}) {
        m_link->send(command, "x");
        sent += Frame::encode(Link::Mode::Game, command, "x");
    }
    settle();
    // Twice the needed room, so messages sent a second time would show up. read_some() returns
    // what is there without waiting for a full buffer.
    std::string heard(2 * sent.size(), '\0');
    heard.resize(client.read_some(asio::buffer(heard)));
    EXPECT_EQ(heard, sent);
}

// The reply to the login opens a new scene. The messages after it are meant for this scene, and so is the end of the
// connection.
TEST_F(LinkTest, MessagesAfterSceneChangeAreDeliveredToNewScene) {
    // A type of its own lets hear() tell whether the new scene is already the current one.
    struct Next : Scene {};
    std::string heardBy;
    const auto hear = [&heardBy] { heardBy += dynamic_cast<Next*>(g_scene) ? "new " : "old "; };
    m_link->setEvents({.onConnected = [] {},
                       .onLost = [&] { hear(), heardBy += "lost"; },
                       .onMessage =
                           [&](int command, std::string_view) {
                               hear();
                               if (command == 10001) switchScene<Next>();
                           }});
    tcp::socket client = accept(Link::Mode::Game);
    asio::write(client,
                asio::buffer(Frame::encode(Link::Mode::Game, 10001, "") + Frame::encode(Link::Mode::Game, 10200, "") +
                             Frame::encode(Link::Mode::Game, 10203, "")));
    // The connection closes before the client runs a frame, so the messages and the end can be
    // waiting together.
    client.close();
    settle();
    EXPECT_EQ(heardBy, "old new new new lost");
}

TEST_F(LinkTest, InvalidFrameClosesConnection) {
    tcp::socket game = accept(Link::Mode::Game);
    write(game, "GET / HTTP/1.1");
    EXPECT_EQ(happened, "connected lost ");
    happened.clear();
    tcp::socket login = accept(Link::Mode::Login);
    // The length 8 is needed because the bytes contain zeros, at which the string would otherwise
    // end after four. The last four bytes are the number 10202.
    write(login, std::string("\x7F\xFF\xFF\xFF\0\0\x27\xDA", 8));  // a length of two gigabytes
    EXPECT_EQ(happened, "connected lost ");
    EXPECT_FALSE(m_link->isConnected());
}

// The second connect() replaces the first connection. Its late end must not look like the loss of
// the current one.
TEST_F(LinkTest, LossOfReplacedConnectionIsIgnored) {
    tcp::socket old = accept(Link::Mode::Login);
    tcp::socket current = accept(Link::Mode::Game);
    old.close();
    settle();
    EXPECT_EQ(happened, "connected connected ");
    current.close();
    settle();
    EXPECT_EQ(happened, "connected connected lost ");
}

TEST_F(LinkTest, UnreachableServerIsReportedAsFailedNotLost) {
    asio::io_context io;
    // The temporary acceptor finds a free port and closes at the end of the statement, so nobody
    // listens there any more.
    const int unused = tcp::acceptor(io, {asio::ip::address_v4::loopback(), 0}).local_endpoint().port();
    m_link->connect("127.0.0.1", unused, Link::Mode::Login);
    settleUntil([this] { return !happened.empty(); });
    EXPECT_EQ(happened, "failed ");
}
