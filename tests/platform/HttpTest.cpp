#include "platform/Http.h"

#define ASIO_STANDALONE
#include <asio.hpp>
#include <chrono>
#include <filesystem>
#include <thread>

#include "support/GameTest.h"

using asio::ip::tcp;

TEST_F(GameTest, NothingIsFetchedButOverASafeConnection) {
    asio::io_context io;
    tcp::acceptor door(io, {asio::ip::address_v4::loopback(), 0});
    const std::string site = "http://127.0.0.1:" + std::to_string(door.local_endpoint().port()) + "/";
    const auto http = Http::open();
    int answers = 0;
    for (const std::string& url : {site, "file://" + std::filesystem::absolute("README.md").string()}) {
        http->get(url, [&](const std::optional<std::string>& body) {
            ++answers;
            EXPECT_FALSE(body) << url;
        });
    }
    for (int i = 0; i < 200 && answers < 2; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        frame();
    }
    EXPECT_EQ(answers, 2);
    asio::error_code nobodyCame;
    door.non_blocking(true);
    door.accept(nobodyCame);
    EXPECT_EQ(nobodyCame, asio::error::would_block);
}
