#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <cstddef>

#include "platform/Link.h"

// Where clients come in. Nobody can take the others' time or room: a client's requests are answered one a turn, and not
// while it leaves the answers unread.
class Acceptor {
public:
    // When all places are taken, whoever has waited longest without a lord makes room.
    static constexpr size_t kPlaces = 500;  // of all acceptors together
    static constexpr size_t kLargestRequest = 64 << 10;
    // Unread bytes: from when on a client's requests wait, and with how many it is dropped, unless it soon reads on:
    // the hours that a device has slept bring their news at once.
    static constexpr size_t kPatience = 256 << 10, kMaxUnread = 4 << 20;

    // Port 0 is any free one.
    Acceptor(asio::io_context& io, int port, Link::Mode mode);
    int port() const { return m_acceptor.local_endpoint().port(); }

private:
    void accept();

    asio::ip::tcp::acceptor m_acceptor;
    Link::Mode m_mode;
};
