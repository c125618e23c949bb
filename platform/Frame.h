#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "platform/Link.h"

// The format of messages on the network, which the client and the development server share. Link.h describes the
// header.
namespace Frame {

struct Message {
    int command;
    std::string bytes;
};

inline constexpr uint16_t kMark = 0x5A17;

std::string encode(Link::Mode mode, int command, std::string_view bytes);

// Splits the received bytes into messages.
class Reader {
public:
    explicit Reader(Link::Mode mode, size_t largest = Link::kLargestFrame) : m_mode(mode), m_largest(largest) {}
    void feed(std::string_view bytes) { m_buffer.append(bytes); }
    // Returns the next complete message, if there is one. Throws if the data is invalid.
    std::optional<Message> next();

private:
    Link::Mode m_mode;
    size_t m_largest;
    std::string m_buffer;
    size_t m_read = 0;
};

}  // namespace Frame
