/*
 * Carries protobuf messages between the client and a server through a replaceable Link. A request
 * goes out under its command number, and the number of an incoming message is turned back into a
 * message type, whose parsed content goes to EventDispatcher. sendAndLock() also blocks touches
 * until a message with the same number arrives.
 */
#include "Net/Socket.h"

#include <google/protobuf/message.h>

#include "Scene.h"

Socket::Socket() { setLink(Link::open()); }
Socket::~Socket() = default;

void Socket::setLink(std::unique_ptr<Link> link) {
    m_link = std::move(link);
    m_link->setEvents({.onConnected = [this] { connectServerSecceed(); },
                       .onFailed = [this] { connectFailed(); },
                       .onLost = [this] { connectLost(); },
                       .onMessage = [this](int command, std::string_view bytes) { handleCmd(command, bytes); }});
}

void Socket::connectLoginServer(const std::string& ip, int port) {
    m_mode = Link::Mode::Login;
    m_link->connect(ip, port, *m_mode);
}
void Socket::connectGameServer(const std::string& ip, int port) {
    m_mode = Link::Mode::Game;
    m_link->connect(ip, port, *m_mode);
}
void Socket::close() { m_link->close(); }
bool Socket::isConnected() const { return m_link->isConnected(); }

void Socket::send(const google::protobuf::Message& request) {
    m_link->send(commandOf(request), request.SerializePartialAsString());
}
void Socket::sendAndLock(const google::protobuf::Message& request) {
    // The lock comes before the sending, so that the key is already stored when the reply is
    // handled.
    lockNetMask(commandOf(request));
    send(request);
}
void Socket::lockNetMask(Key key) {
    // There is one key: a second lock replaces it, and the reply to the first request then no
    // longer unlocks.
    m_maskKey = std::move(key);
    if (g_scene) g_scene->lockTouch();
}
void Socket::unlockNetMask(const Key& key) {
    if (m_maskKey == key) unlockNetMask();
}
void Socket::unlockNetMask() {
    m_maskKey.reset();
    if (g_scene) g_scene->unlockTouch();
}

void Socket::handleCmd(int command, std::string_view bytes) {
    // Unlocking comes before the checks, because a reply of an unknown type or with malformed
    // bytes must release the touches too.
    unlockNetMask(command);
    using namespace google::protobuf;
    // The type is found by its name: 11200 becomes msg.msgs11200.
    const Descriptor* type =
        DescriptorPool::generated_pool()->FindMessageTypeByName("msg.msgs" + std::to_string(command));
    if (!type) return;
    const std::unique_ptr<Message> message(MessageFactory::generated_factory()->GetPrototype(type)->New());
    if (message->ParseFromArray(bytes.data(), static_cast<int>(bytes.size())))
        EventDispatcher::instance().dispatcher(command, *message);
}
void Socket::connectServerSecceed() {}
void Socket::connectFailed() {}
void Socket::connectLost() { EventDispatcher::instance().dispatcher(connect_lost); }
