/*
 * Accepts connections on the loopback address and turns each into a Client that reads requests,
 * passes them to Rules::handle and sends back the replies. A client alternates between answer()
 * and read(): buffered requests are handled one by one, and more bytes are read only when no
 * complete request is left. Replies gather in m_out while write() sends m_sending, and the size of
 * both together decides whether the next request waits. The Acceptors share one list of clients,
 * which limits their number.
 */
#include "Acceptor.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <list>

#include "Server.h"
#include "platform/Frame.h"

using asio::ip::tcp;

namespace {

// The handlers of its pending operations hold a shared_ptr and so keep the client alive, because
// the list of clients has only weak pointers.
class Client : public Peer, public std::enable_shared_from_this<Client> {
public:
    Client(tcp::socket socket, Link::Mode mode)
        : m_socket(std::move(socket)),
          m_patience(m_socket.get_executor()),
          m_mode(mode),
          m_reader(mode, Acceptor::kLargestRequest) {
        asio::error_code ignored;
        m_socket.set_option(tcp::no_delay(true), ignored);
        // Stored now, because a closed socket can't tell it any more.
        m_address = m_socket.remote_endpoint(ignored).address().to_string();
    }

    void start() { answer(); }

    void drop(const char* reason) {
        if (!m_socket.is_open()) return;
        std::printf("disconnected a client: %s\n", reason);
        close();
    }

    std::string address() const override { return m_address; }

    void send(const google::protobuf::Message& message) override {
        if (!m_socket.is_open()) return;
        // The number follows the first 8 characters: msg.msgs12118 gives 12118.
        const int command = std::atoi(message.GetTypeName().c_str() + 8);
        m_out += Frame::encode(m_mode, command, message.SerializePartialAsString());
        // The old value of m_isLate lets only one timer run at a time, however many messages
        // follow.
        if (unread() > Acceptor::kMaxUnread && !std::exchange(m_isLate, true))
            asio::post(m_socket.get_executor(), [self = shared_from_this()] { self->awaitReading(); });
        // Otherwise a write is running, and its handler sends m_out afterwards.
        if (m_sending.empty()) write();
    }

private:
    void close() {
        asio::error_code ignored;
        m_socket.close(ignored);
    }

    size_t unread() const { return m_out.size() + m_sending.size(); }

    void awaitReading() {
        m_patience.expires_after(std::chrono::seconds(5));
        m_patience.async_wait([self = shared_from_this()](asio::error_code) {
            self->m_isLate = false;
            if (self->unread() > Acceptor::kMaxUnread) self->drop("it doesn't read its messages");
        });
    }

    // Handles a request if it has arrived completely. The request after it is posted to the queue, so that other
    // clients get their turn first.
    void answer() {
        if (!m_socket.is_open()) return;
        m_isWaiting = unread() > Acceptor::kPatience;
        if (m_isWaiting) return;  // continues when the client has read enough
        try {
            const auto message = m_reader.next();
            if (!message) return read();
            Rules::handle(*this, message->command, message->bytes);
        } catch (const std::exception& broken) {
            // An exception from the reader or from the rules costs only this client its
            // connection.
            return drop(broken.what());
        }
        asio::post(m_socket.get_executor(), [self = shared_from_this()] { self->answer(); });
    }

    void read() {
        m_socket.async_read_some(asio::buffer(m_in), [self = shared_from_this()](asio::error_code error, size_t size) {
            if (error) return self->close();  // ends a message that is still being sent
            self->m_reader.feed({self->m_in.data(), size});
            self->answer();
        });
    }

    void write() {
        // async_write needs its buffer unchanged until it ends, so new messages go to the other
        // string.
        m_sending.swap(m_out);
        asio::async_write(m_socket, asio::buffer(m_sending),
                          [self = shared_from_this()](asio::error_code error, size_t) {
                              self->m_sending.clear();
                              if (error) return;
                              // This must come before answer(), which may call send(): with
                              // m_sending empty, that would start a write of its own, and a second
                              // one could follow here.
                              if (!self->m_out.empty()) self->write();
                              if (self->m_isWaiting) self->answer();
                          });
    }

    tcp::socket m_socket;
    asio::steady_timer m_patience;
    Link::Mode m_mode;
    Frame::Reader m_reader;
    std::string m_address;
    std::array<char, 1 << 14> m_in{};
    std::string m_out, m_sending;
    bool m_isWaiting = false, m_isLate = false;
};

// All clients in the order in which they connected.
std::list<std::weak_ptr<Client>>& clients() {
    static std::list<std::weak_ptr<Client>> all;
    return all;
}

bool hasPlace() {
    clients().remove_if([](const auto& client) { return client.expired(); });
    if (clients().size() < Acceptor::kPlaces) return true;
    const auto idle = std::ranges::find_if(clients(), [](const auto& client) { return !client.lock()->hasRole(); });
    if (idle == clients().end()) return false;
    idle->lock()->drop("its place is needed for a new client");
    // Handlers may still hold the dropped client, so its entry might not expire at once and would
    // still take a place.
    clients().erase(idle);
    return true;
}

}  // namespace

Acceptor::Acceptor(asio::io_context& io, int port, Link::Mode mode)
    : m_acceptor(io, {asio::ip::address_v4::loopback(), static_cast<asio::ip::port_type>(port)}),
      m_pause(io),
      m_mode(mode) {
    accept();
}

bool Acceptor::hasClients() {
    return std::ranges::any_of(clients(), [](const auto& client) { return !client.expired(); });
}

void Acceptor::accept() {
    m_acceptor.async_accept([this](asio::error_code error, tcp::socket socket) {
        if (error == asio::error::operation_aborted) return;  // the Acceptor has been destroyed
        // Without a place, the socket closes when this handler ends, and accepting goes on.
        if (!error && hasPlace()) {
            const auto client = std::make_shared<Client>(std::move(socket), m_mode);
            clients().push_back(client);
            client->start();
        }
        if (!error) return accept();
        // An error often remains for a while, for example if the process may not open any more files.
        m_pause.expires_after(std::chrono::milliseconds(100));
        // Destroying the timer also calls this, but with an error, and then `this` must not be
        // used.
        m_pause.async_wait([this](asio::error_code isOver) {
            if (!isOver) accept();
        });
    });
}
