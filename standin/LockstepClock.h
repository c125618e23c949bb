#pragma once

#define ASIO_STANDALONE
#include <asio.hpp>
#include <list>
#include <memory>
#include <string>

// On roads the world's time is that of its players' games. Each of their frames tells here how long it was, and the
// next one begins when the world has lived as long: what a second brings comes at the same step, however fast the
// machine is. Of several players none runs ahead. After the last one time passes by itself again.
class LockstepClock {
public:
    LockstepClock(asio::io_context& io, const std::string& file);

private:
    struct Game {
        explicit Game(asio::local::stream_protocol::socket link) : socket(std::move(link)) {}
        asio::local::stream_protocol::socket socket;
        double frame = 0;  // in seconds
        bool waits = false;
    };
    void accept();
    void hear(const std::shared_ptr<Game>& game);
    void pass();

    asio::local::stream_protocol::acceptor m_acceptor;
    std::list<std::shared_ptr<Game>> m_games;
};
