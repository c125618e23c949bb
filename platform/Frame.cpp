/*
 * Writes messages as byte frames and cuts a received byte stream back into messages. encode and
 * Reader::next share one layout: a mark in game mode, then length, command and bytes, with
 * big-endian numbers. A caller feeds whatever arrives and repeats next until it returns nothing.
 */
#include "platform/Frame.h"

namespace {

void put(std::string& out, uint32_t value, int bytes) {
    while (bytes-- > 0) out += static_cast<char>(value >> (8 * bytes));
}

uint32_t get(const std::string& in, size_t at, int bytes) {
    uint32_t value = 0;
    for (int i = 0; i < bytes; ++i) value = value << 8 | static_cast<unsigned char>(in[at + static_cast<size_t>(i)]);
    return value;
}

}  // namespace

std::string Frame::encode(Link::Mode mode, int command, std::string_view bytes) {
    std::string frame;
    frame.reserve(bytes.size() + 10);
    if (mode == Link::Mode::Game) put(frame, kMark, 2);
    put(frame, static_cast<uint32_t>(bytes.size()), 4);
    put(frame, static_cast<uint32_t>(command), 4);
    frame += bytes;
    return frame;
}

std::optional<Frame::Message> Frame::Reader::next() {
    const size_t mark = m_mode == Link::Mode::Game ? 2 : 0, header = mark + 8;
    const size_t there = m_buffer.size() - m_read;
    if (mark && there >= mark && get(m_buffer, m_read, 2) != kMark)
        throw std::runtime_error("a frame without its mark");
    if (there < header) return std::nullopt;
    const size_t length = get(m_buffer, m_read + mark, 4);
    // Checked before waiting for the body. Otherwise, a huge length would keep next returning
    // nothing while the buffer grows.
    if (length > m_largest) throw std::runtime_error("a frame of " + std::to_string(length) + " bytes");
    if (there < header + length) return std::nullopt;
    Message message{static_cast<int>(get(m_buffer, m_read + mark + 4, 4)), m_buffer.substr(m_read + header, length)};
    m_read += header + length;
    // Erasing moves the remaining bytes, so read ones stay until all are read or more than 65536
    // have gathered.
    if (m_read == m_buffer.size() || m_read > (1 << 16)) {
        m_buffer.erase(0, m_read);
        m_read = 0;
    }
    return message;
}
