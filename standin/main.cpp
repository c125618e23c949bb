/*
 * Runs the server: it loads the world, listens on a login and a game port, and hands each client's
 * messages to the rules. One thread runs all handlers through io.run(), so they never overlap and
 * the world needs no locks. A timer drives the world's seconds and saves each minute, and a signal
 * ends the loop for a last save. ASIO_STANDALONE has to come before asio.hpp, which would
 * otherwise look for Boost.
 */
#define ASIO_STANDALONE
#include <array>
#include <asio.hpp>
#include <csignal>
#include <cstdio>
#include <cstdlib>
#include <functional>

#include "Keeping.h"
#include "Server.h"
#include "platform/Files.h"
#include "platform/Frame.h"

using asio::ip::tcp;

namespace {

// No list owns the clients. Each pending read or write holds a shared pointer, so a client is gone
// when its last handler has ended.
class Client : public Peer, public std::enable_shared_from_this<Client> {
public:
    Client(tcp::socket socket, Link::Mode mode) : m_socket(std::move(socket)), m_mode(mode), m_reader(mode) {}

    void read() {
        m_socket.async_read_some(asio::buffer(m_in), [self = shared_from_this()](asio::error_code error, size_t size) {
            if (error) return;
            // A read may bring part of a message or several, so the reader collects bytes and
            // gives out whole messages. After an error or an exception no new read starts, and
            // that drops the client.
            self->m_reader.feed({self->m_in.data(), size});
            try {
                while (const auto message = self->m_reader.next())
                    Rules::handle(*self, message->command, message->bytes);
            } catch (const std::exception& broken) {
                std::printf("a client is dropped: %s\n", broken.what());
                return;
            }
            self->read();
        });
    }

    void send(const google::protobuf::Message& message) override {
        // The number is part of the type's name: "msg.msgs11212" without its first 8 characters
        // gives 11212. A message named otherwise would go out under a wrong command.
        const int command = std::atoi(message.GetTypeName().c_str() + 8);
        // Only one write may run at a time. While it does, new messages gather in m_out, and its
        // handler sends them next.
        const bool isWriting = !m_out.empty() || !m_sending.empty();
        m_out += Frame::encode(m_mode, command, message.SerializePartialAsString());
        if (!isWriting) write();
    }

private:
    void write() {
        // The buffer in flight must not change, so m_sending stays untouched until the handler
        // clears it.
        m_sending.swap(m_out);
        asio::async_write(m_socket, asio::buffer(m_sending),
                          [self = shared_from_this()](asio::error_code error, size_t) {
                              self->m_sending.clear();
                              if (!error && !self->m_out.empty()) self->write();
                          });
    }

    tcp::socket m_socket;
    Link::Mode m_mode;
    Frame::Reader m_reader;
    std::array<char, 1 << 14> m_in{};
    std::string m_out, m_sending;
};

class Door {
public:
    Door(asio::io_context& io, int port, Link::Mode mode)
        : m_acceptor(io, {asio::ip::address_v4::loopback(), static_cast<asio::ip::port_type>(port)}), m_mode(mode) {
        accept();
    }
    // Asks the socket, because port 0 lets the system choose.
    int port() const { return m_acceptor.local_endpoint().port(); }

private:
    void accept() {
        m_acceptor.async_accept([this](asio::error_code error, tcp::socket socket) {
            if (!error) {
                std::make_shared<Client>(std::move(socket), m_mode)->read();
            }
            accept();
        });
    }
    tcp::acceptor m_acceptor;
    Link::Mode m_mode;
};

void save() {
    try {
        Keeping::save();
    } catch (const std::exception& fault) {
        std::printf("the world can't be saved: %s\n", fault.what());
    }
}

}  // namespace

// standin [LOGIN_PORT GAME_PORT [road]]: 0, the default, takes any free port. The first line names them.
int main(int argc, char** argv) {
    Files::setWritablePath(Files::playerFolder());
    Keeping::load();
    if (argc > 3) World::instance().beginAsAlways();
    asio::io_context io;
    const Door login(io, argc > 1 ? std::atoi(argv[1]) : 0, Link::Mode::Login);
    const Door game(io, argc > 2 ? std::atoi(argv[2]) : 0, Link::Mode::Game);
    // A pipe would hold the line back in a full buffer, and whoever waits for the ports wouldn't
    // see it.
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    std::printf("%d %d\n", login.port(), game.port());
    setGamePort(game.port());

    // The world outlives the program.
    asio::signal_set ends(io, SIGINT, SIGTERM, SIGHUP);
    ends.async_wait([&io](asio::error_code, int) { io.stop(); });
    asio::steady_timer timer(io);
    // The lambda calls itself by reference, so it and the timer have to live until io.run()
    // returns. Each call only sets the timer, so the stack doesn't grow.
    const std::function<void(int)> countSeconds = [&](int number) {
        constexpr int kMinute = 60;
        timer.expires_after(std::chrono::seconds(1));
        timer.async_wait([&, number](asio::error_code) {
            WorldRule::runSecond();
            if (number % kMinute == 0) save();
            countSeconds(number + 1);
        });
    };
    countSeconds(1);
    io.run();
    save();
}
