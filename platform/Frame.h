#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "platform/Link.h"

// How messages lie on the wire; the client and the stand-in server share it. See Link.h for the header.
namespace Frame {

struct Message {
    int command;
    std::string bytes;
};

inline constexpr uint16_t kMark = 0x5A17;

std::string encode(Link::Mode mode, int command, std::string_view bytes);

// Cuts a stream into messages.
class Reader {
public:
    explicit Reader(Link::Mode mode, size_t largest = Link::kLargestFrame) : m_mode(mode), m_largest(largest) {}
    void feed(std::string_view bytes) { m_buffer.append(bytes); }
    // The next whole message, if it has arrived. Throws when the stream breaks the rules.
    std::optional<Message> next();

private:
    Link::Mode m_mode;
    size_t m_largest;
    std::string m_buffer;
    size_t m_read = 0;
};

}  // namespace Frame
