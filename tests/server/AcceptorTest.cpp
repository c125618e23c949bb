/*
 * Runs an Acceptor in a thread of its own and talks to it through loopback sockets, to check that
 * clients get their turn, that unread data is limited, and that bad or idle connections are
 * closed. The fixture passes port 0 and asks the acceptor for the port in visit(). A Visitor uses
 * direct socket calls, and its io_context is never run, so the test's side stays in the test's
 * thread.
 */
#include "Acceptor.h"

#include <gtest/gtest.h>

#include <thread>
#include <vector>

#include "Server.h"
#include "platform/Frame.h"
#include "proto/Chat.pb.h"
#include "proto/Login.pb.h"
#include "proto/Map1.pb.h"

using asio::ip::tcp;

namespace {

// A client that sends and receives frames, and waits for replies.
class Visitor {
public:
    Visitor(asio::io_context& io, int port) : m_socket(io) {
        m_socket.connect({asio::ip::address_v4::loopback(), static_cast<asio::ip::port_type>(port)});
    }
    void send(const std::string& bytes) { asio::write(m_socket, asio::buffer(bytes)); }
    // Returns false if the server has closed the connection.
    bool isAnswered() {
        send(Frame::encode(Link::Mode::Game, 10202, ""));  // a request for the server time
        return next() == 10202;
    }
    // Returns the command of the next frame, or 0 if the connection has ended or failed. One read
    // can bring several frames, so those already in the reader are served before the socket is
    // read again.
    int next() {
        for (;;) {
            if (const auto message = m_reader.next()) return message->command;
            asio::error_code error;
            std::array<char, 4096> in;
            const size_t size = m_socket.read_some(asio::buffer(in), error);
            if (error) return 0;
            m_reader.feed({in.data(), size});
        }
    }
    // Counts only bytes that next() hasn't yet moved into the reader.
    size_t waiting() { return m_socket.available(); }
    tcp::socket& socket() { return m_socket; }

private:
    tcp::socket m_socket;
    Frame::Reader m_reader{Link::Mode::Game};
};

// Sends many chat messages at once, as to a device that was in standby for a night.
const Rule news([](Peer& peer, const msg::msgc11133& request) {
    msg::msgs10800 line;
    line.mutable_chat()->set_content(std::string(2000, 'a'));
    // The id of the request serves as the number of messages.
    for (int64_t i = 0; i < request.id(); ++i) peer.send(line);
});

}  // namespace

class AcceptorTest : public testing::Test {
protected:
    ~AcceptorTest() override {
        // run() has to be stopped before join(), or join() might wait forever. The accounts are
        // cleared last, when the server's thread can't use them any more.
        m_io.stop();
        m_server.join();
        World::instance().accounts.clear();
    }
    Visitor visit() { return {m_visitors, m_acceptor.port()}; }

private:
    asio::io_context m_io, m_visitors;
    Acceptor m_acceptor{m_io, 0, Link::Mode::Game};
    // This member has to stay last: members are initialised in the order of their declaration, and
    // the thread uses m_io at once.
    std::thread m_server{[this] { m_io.run(); }};
};

TEST_F(AcceptorTest, ManyRequestsOfOneClientDontDelayOthers) {
    constexpr int kRequests = 60;
    std::string packet;
    for (int i = 0; i < kRequests; ++i) {
        msg::msgc10006 registration;  // the server needs some time for this request
        registration.set_account("lord" + std::to_string(i));
        registration.set_passwd("taoyuan");
        packet += Frame::encode(Link::Mode::Game, 10006, registration.SerializeAsString());
    }
    Visitor greedy = visit(), modest = visit();
    greedy.send(packet);
    // After the first reply, the server is at work on the rest of the packet, and the other client
    // asks in between.
    ASSERT_EQ(greedy.next(), 10006);
    EXPECT_TRUE(modest.isAnswered());
    constexpr size_t kAnswer = 10;  // size of a reply in bytes
    // The limit is 10 * 60 / 2 = 300 bytes, so fewer than half of the replies may be waiting when
    // the other client has its answer.
    EXPECT_LT(greedy.waiting(), kAnswer * kRequests / 2);
}

TEST_F(AcceptorTest, RequestsWaitWhileClientDoesntReadReplies) {
    Visitor deaf = visit();
    deaf.socket().non_blocking(true);
    std::string packet;
    // The server answers each of these requests with an announcement.
    for (int i = 0; i < 1000; ++i) packet += Frame::encode(Link::Mode::Game, 10008, "");
    constexpr size_t kMax = 100 << 20;
    size_t sent = 0;
    // The loop ends after 20 pauses of 20 ms in which the socket takes no more data, or at 100 MiB
    // if the server never stops reading.
    for (int pauses = 0; pauses < 20 && sent < kMax;) {
        // A write can end in the middle of a frame. The next one goes on at the same place in the
        // packet, so the server still sees whole frames.
        const size_t at = sent % packet.size();
        asio::error_code error;
        sent += deaf.socket().write_some(asio::buffer(packet) + at, error);
        if (!error) continue;
        ASSERT_EQ(error, asio::error::would_block);
        ++pauses;
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
    }
    EXPECT_LT(sent, kMax);
    EXPECT_TRUE(visit().isAnswered());
}

TEST_F(AcceptorTest, ReadingClientReceivesMoreThanUnreadLimit) {
    constexpr int kLines = 3000;
    // The text alone has 3000 * 2000 = 6,000,000 bytes, more than the limit. A server that counted
    // all sent bytes, and not just the unread ones, would disconnect this client.
    static_assert(kLines * 2000 > Acceptor::kMaxUnread);
    Visitor slept = visit();
    msg::msgc11133 request;
    request.set_id(kLines);
    slept.send(Frame::encode(Link::Mode::Game, 11133, request.SerializeAsString()));
    for (int i = 0; i < kLines; ++i) ASSERT_EQ(slept.next(), 10800) << i;
    EXPECT_TRUE(slept.isAnswered());
}

TEST_F(AcceptorTest, IdleClientIsDisconnectedWhenServerIsFull) {
    std::vector<Visitor> crowd;
    for (size_t i = 0; i < Acceptor::kPlaces + 20; ++i) crowd.push_back(visit());
    EXPECT_TRUE(crowd.back().isAnswered());
    EXPECT_EQ(crowd.front().next(), 0) << "the client that has waited longest must be disconnected";
}

TEST_F(AcceptorTest, InvalidRequestDisconnectsOnlyItsClient) {
    Visitor broken = visit(), huge = visit();
    broken.send("GET / HTTP/1.1\r\n\r\n");
    // Only the first 100 bytes are sent, so the server has to refuse the request without waiting
    // for its end.
    huge.send(Frame::encode(Link::Mode::Game, 10202, std::string(Acceptor::kLargestRequest + 1, 'a')).substr(0, 100));
    EXPECT_EQ(broken.next(), 0);
    EXPECT_EQ(huge.next(), 0);
    EXPECT_TRUE(visit().isAnswered());
}
