#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <cstddef>

#include "platform/Link.h"

// Accepts the connections of clients. The server handles one request of each client in turn, so that many requests of
// one client don't delay the others. Requests wait while their client has too many unread messages.
class Acceptor {
public:
    // If all places are taken, a new client replaces the one that has been connected longest without a lord.
    static constexpr size_t kPlaces = 500;  // for all Acceptors together
    static constexpr size_t kLargestRequest = 64 << 10;
    // Limits for bytes that a client hasn't read yet. Above kPatience, its requests wait. If more than kMaxUnread are
    // still unread after a few seconds, the server disconnects the client. These seconds are for devices that wake up
    // after hours and get all messages at once.
    static constexpr size_t kPatience = 256 << 10, kMaxUnread = 4 << 20;

    // Port 0 chooses any free port.
    Acceptor(asio::io_context& io, int port, Link::Mode mode);
    int port() const { return m_acceptor.local_endpoint().port(); }
    static bool hasClients();  // true while a client is connected to any Acceptor

private:
    void accept();

    asio::ip::tcp::acceptor m_acceptor;
    asio::steady_timer m_pause;  // after an error
    Link::Mode m_mode;
};
