/*
 * Runs the TCP side of Link without blocking: SocketLink::update() polls the io_context, and the
 * asio handlers of Connection run inside such a poll. Received bytes pass through the frame reader
 * to onMessage() and from there to the handler in m_events. Frames to send collect in one buffer
 * while another is being written. The asio handlers hold a shared_ptr to their Connection, so it
 * can outlive the pointer in SocketLink; a null m_owner tells them that nobody listens any more.
 */
#include "platform/Link.h"

#define ASIO_STANDALONE
#include <array>
#include <asio.hpp>
#include <chrono>

#include "platform/Application.h"
#include "platform/Frame.h"
#include "platform/Log.h"

namespace {

using asio::ip::tcp;

// One connection to the server. SocketLink creates a new object for each attempt. After abandon() the object has no
// owner, so the late events of a closed or replaced connection are ignored.
class Connection : public std::enable_shared_from_this<Connection> {
public:
    struct Owner {
        virtual void onConnected() = 0;
        virtual void onClosed(bool wasUp) = 0;
        virtual void onMessage(const Frame::Message& message) = 0;

    protected:
        ~Owner() = default;
    };

    Connection(asio::io_context& io, Link::Mode mode, Owner& owner)
        : m_socket(io), m_resolver(io), m_timer(io), m_reader(mode), m_mode(mode), m_owner(&owner) {}

    void start(const std::string& host, int port) {
        constexpr auto kPatience = std::chrono::seconds(10);
        // One time limit covers resolving the name and connecting together.
        m_timer.expires_after(kPatience);
        m_timer.async_wait([self = shared_from_this()](asio::error_code cancelled) {
            // cancel() can't recall a handler that is already queued, so m_isUp is tested too.
            // Otherwise a timer that expires just as the connection succeeds would close it.
            if (!cancelled && !self->m_isUp) self->fail("no answer");
        });
        m_resolver.async_resolve(
            host, std::to_string(port), [self = shared_from_this()](asio::error_code error, const auto& places) {
                if (!self->m_owner) return;  // the connection has been closed
                if (error) return self->fail(error.message());
                asio::async_connect(self->m_socket, places, [self](asio::error_code e, const tcp::endpoint&) {
                    if (!self->m_owner) return;
                    if (e) return self->fail(e.message());
                    self->m_isUp = true;
                    self->m_timer.cancel();
                    self->m_socket.set_option(tcp::no_delay(true), e);  // errors are ignored
                    self->m_owner->onConnected();
                    self->read();
                });
            });
    }

    void send(int command, std::string_view bytes) {
        // Must be tested before the frame is appended, since m_out isn't empty afterwards. A
        // running write sends m_out when it finishes; a second write() would swap the buffer that
        // asio is still reading.
        const bool isWriting = !m_out.empty() || !m_sending.empty();
        m_out += Frame::encode(m_mode, command, bytes);
        if (!isWriting) write();
    }

    void abandon() {
        m_owner = nullptr;
        asio::error_code ignored;
        m_resolver.cancel();
        m_timer.cancel();
        m_socket.close(ignored);
    }

    bool isUp() const { return m_isUp; }

    // Delivers the messages that have arrived. If a message changes the scene, the messages after it and the end of the
    // connection are delivered when the new scene runs.
    void deliver() {
        try {
            // Tested again after each message, because its handler can close the connection or
            // start a scene change.
            while (m_owner && !Application::instance().isChangingScene()) {
                if (const auto message = m_reader.next()) {
                    m_owner->onMessage(*message);
                    continue;
                }
                if (!m_end.empty()) fail(m_end);
                return;
            }
        } catch (const std::exception& broken) {
            fail(broken.what());
        }
    }

private:
    void fail(const std::string& reason) {
        // abandon() clears m_owner, so the pointer is saved first. The old connection is already
        // detached when onClosed() runs, and the owner can connect again from there.
        Owner* owner = m_owner;
        if (!owner) return;
        logLine("connection: " + reason);
        abandon();
        owner->onClosed(m_isUp);
    }

    // Read and write errors come here instead of going to fail() directly. The reason waits in
    // m_end until the reader has no complete message left, so what arrived before the end is
    // delivered first.
    void end(const std::string& reason) {
        m_end = reason;
        deliver();
    }

    void read() {
        m_socket.async_read_some(asio::buffer(m_in), [self = shared_from_this()](asio::error_code error, size_t size) {
            if (error) return self->end(error.message());
            self->m_reader.feed({self->m_in.data(), size});
            self->deliver();
            // A message handler can have closed the connection during deliver(); then no further
            // read starts.
            if (self->m_owner) self->read();
        });
    }

    void write() {
        // asio reads from m_sending until the write has finished, so send() appends to m_out in
        // the meantime.
        m_sending.swap(m_out);
        asio::async_write(m_socket, asio::buffer(m_sending),
                          [self = shared_from_this()](asio::error_code error, size_t) {
                              self->m_sending.clear();
                              if (error) return self->end(error.message());
                              if (!self->m_out.empty()) self->write();
                          });
    }

    tcp::socket m_socket;
    tcp::resolver m_resolver;
    asio::steady_timer m_timer;
    Frame::Reader m_reader;
    Link::Mode m_mode;
    Owner* m_owner;
    std::array<char, 1 << 16> m_in{};
    std::string m_out, m_sending;
    std::string m_end;  // why reading or writing failed; empty until then
    bool m_isUp = false;
};

class SocketLink : public Link, public Updatable, public Connection::Owner {
public:
    SocketLink() { Application::instance().addToUpdateList(*this); }
    ~SocketLink() override {
        Application::instance().removeFromUpdateList(*this);
        SocketLink::close();
        m_io.restart();
        m_io.poll();  // runs the handlers of the cancelled operations
    }

    void connect(const std::string& host, int port, Mode mode) override {
        close();
        m_connection = std::make_shared<Connection>(m_io, mode, *this);
        m_connection->start(host, port);
    }
    void send(int command, std::string_view bytes) override {
        if (isConnected()) m_connection->send(command, bytes);
    }
    void close() override {
        if (const auto connection = std::exchange(m_connection, nullptr)) connection->abandon();
    }
    bool isConnected() const override { return m_connection && m_connection->isUp(); }

    void update(float) override {
        // Delivers what a scene change held back. The local shared_ptr keeps the connection alive
        // when a handler clears m_connection.
        if (const auto connection = m_connection) connection->deliver();
        // poll() stops the context when it runs out of work, and a stopped context runs no
        // handlers until restart().
        m_io.restart();
        m_io.poll();
    }

private:
    void onConnected() override { guarded(m_events.onConnected); }
    void onClosed(bool wasUp) override {
        // Cleared before the event, so that a connect() in the handler isn't undone afterwards.
        m_connection = nullptr;
        guarded(wasUp ? m_events.onLost : m_events.onFailed);
    }
    void onMessage(const Frame::Message& message) override {
        // Exceptions of the handler end here and don't reach the catch in deliver(), which would
        // close the connection.
        guarded([&] { m_events.onMessage(message.command, message.bytes); });
    }

    asio::io_context m_io;
    std::shared_ptr<Connection> m_connection;
};

}  // namespace

std::unique_ptr<Link> Link::open() { return std::make_unique<SocketLink>(); }
