/*
 * For each client, hear() waits for a frame length and pass() checks whether all clients have
 * reported. If so, it moves the frozen clock, answers each client and calls hear() again, which
 * closes the circle.
 */
#include "LockstepClock.h"

#include <algorithm>
#include <cstdio>

#include "Server.h"
#include "platform/Clock.h"

using Local = asio::local::stream_protocol;

static const std::string& cleared(const std::string& file) {
    std::remove(file.c_str());  // may be left over from an earlier server
    return file;
}

LockstepClock::LockstepClock(asio::io_context& io, const std::string& file)
    : m_acceptor(io, Local::endpoint(cleared(file))) {
    Clock::freeze(Clock::now());
    accept();
}

void LockstepClock::accept() {
    m_acceptor.async_accept([this](asio::error_code error, Local::socket socket) {
        if (error) return;
        hear(m_games.emplace_back(std::make_shared<Game>(std::move(socket))));
        accept();
    });
}

void LockstepClock::hear(const std::shared_ptr<Game>& game) {
    asio::async_read(game->socket, asio::buffer(&game->frame, sizeof game->frame),
                     [this, game](asio::error_code error, size_t) {
                         game->waits = !error;
                         if (error) m_games.remove(game);
                         // Also needed after an error: the client that left may have been the only
                         // one that the others were waiting for.
                         pass();
                     });
}

void LockstepClock::pass() {
    if (m_games.empty()) {
        const int64_t time = Clock::now();
        Clock::unfreeze();
        // The clock may have run ahead of real time: 90000 ms ahead gives 90 seconds here, and a
        // clock that lagged behind gives a negative number.
        World::instance().pass(static_cast<double>(time - Clock::now()) / 1000);
        return;
    }
    if (!std::ranges::all_of(m_games, &Game::waits)) return;
    const int64_t before = now();
    Clock::advance(m_games.front()->frame);
    if (now() > before) WorldRule::runSecond();
    for (const auto& game : m_games) {
        // Must be cleared before the next round, or pass() would count the old report again.
        game->waits = false;
        asio::error_code ignored;  // the next read reports the error
        asio::write(game->socket, asio::buffer(&game->frame, sizeof game->frame), ignored);
        hear(game);
    }
}
