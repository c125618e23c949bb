#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <list>
#include <memory>
#include <string>

// Connects the server's clock with the clients of a road. Each client reports the length of its frame here, and waits
// until the server has moved its clock by this time. So events happen at the same step of the road, no matter how fast
// the machine is. With several clients, all wait for the slowest. When the last client has left, the clock runs
// normally again.
class LockstepClock {
public:
    LockstepClock(asio::io_context& io, const std::string& file);

private:
    struct Game {
        explicit Game(asio::local::stream_protocol::socket link) : socket(std::move(link)) {}
        asio::local::stream_protocol::socket socket;
        double frame = 0;  // length of the current frame, in seconds
        bool waits = false;
    };
    void accept();
    void hear(const std::shared_ptr<Game>& game);
    void pass();

    asio::local::stream_protocol::acceptor m_acceptor;
    std::list<std::shared_ptr<Game>> m_games;
};
