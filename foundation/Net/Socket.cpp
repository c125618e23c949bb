#include "Net/Socket.h"

#include <google/protobuf/message.h>

#include "Net/NetWaitView.h"
#include "Net/Protocal.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Log.h"

namespace {
std::string textOf(const Socket::Key& key) {
    return std::holds_alternative<int>(key) ? std::to_string(std::get<int>(key)) : std::get<std::string>(key);
}
}  // namespace

Socket::Socket() {
    setLink(Link::open());
    // Whoever unlocks the touch ends the wait, so that the next locked request locks again.
    listen(touch_unlocked, [this] {
        m_maskKey.reset();
        showWaiting(false);
    });
}
Socket::~Socket() = default;

void Socket::setLink(std::unique_ptr<Link> link) {
    m_link = std::move(link);
    m_link->setEvents({.onConnected = [this] { connectServerSecceed(); },
                       .onFailed = [this] { connectFailed(); },
                       .onLost = [this] { connectLost(); },
                       .onMessage = [this](int command, std::string_view bytes) { handleCmd(command, bytes); }});
}

// ---------------------------------------------------------------- connecting

void Socket::connectLoginServer(const std::string& ip, int port) {
    lockNetMask(std::string(connect_login_server.name));
    m_mode = Link::Mode::Login;
    m_link->connect(ip, port, *m_mode);
}

void Socket::connectGameServer(const std::string& ip, int port) {
    lockNetMask(std::string(connect_game_server.name));
    m_mode = Link::Mode::Game;
    m_link->connect(ip, port, *m_mode);
}

void Socket::close() { m_link->close(); }
bool Socket::isConnected() const { return m_link->isConnected(); }

void Socket::reportConnection(bool succeeded) {
    if (!m_mode) return;
    const Event<bool> event = *m_mode == Link::Mode::Login ? connect_login_server : connect_game_server;
    unlockNetMask(std::string(event.name));
    EventDispatcher::instance().dispatcher(event, succeeded);
}
void Socket::connectServerSecceed() { reportConnection(true); }
void Socket::connectFailed() { reportConnection(false); }

void Socket::connectLost() {
    // The reply that would release the touch can't come any more.
    if (m_maskKey) unlockNetMask();
    EventDispatcher::instance().dispatcher(connect_lost);
}

void Socket::giveUp() {
    close();
    connectLost();
}

// ---------------------------------------------------------------- the touch lock

void Socket::lockNetMask(Key key) {
    logLine("locked net mask :" + textOf(key));
    m_maskKey = std::move(key);
    if (!g_scene) return;
    g_scene->lockTouch();
    showWaiting(true);
}

void Socket::unlockNetMask(const Key& key) {
    if (m_maskKey == key) unlockNetMask();
}

void Socket::unlockNetMask() {
    if (m_maskKey) logLine("unlock net mask :" + textOf(*m_maskKey));
    m_maskKey.reset();
    if (g_scene) g_scene->unlockTouch();
}

void Socket::showWaiting(bool waits) {
    auto view = m_waitView.lock();
    if (!waits) {
        if (view) view->hideWaiting();
        return;
    }
    if (!view || view->getParent() != g_scene) {
        view = create<NetWaitView>([this] { giveUp(); });
        m_waitView = view;
        g_scene->addChild(view, kWaitOrder);
    }
    view->showWaiting();
}

// ---------------------------------------------------------------- messages

void Socket::send(const google::protobuf::Message& request) {
    const int command = commandOf(request);
    logLine("********************************send cmd : " + std::to_string(command) + "*************************");
    m_link->send(command, request.SerializePartialAsString());
}

void Socket::sendAndLock(const google::protobuf::Message& request) {
    if (!isConnected()) {
        if (g_scene) g_scene->showTips(Serialize::text("connect_error"));
        return;
    }
    lockNetMask(commandOf(request));
    send(request);
}

void Socket::handleCmd(int command, std::string_view bytes) {
    unlockNetMask(command);
    const std::string number = std::to_string(command);
    if (Protocal::getModuleName(command).empty()) return logLine("协议号:" + number + "所属模块没有写进Protocal");
    const auto message = Protocal::newServerMessage(command);
    if (!message || !message->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size())))
        return logLine("message " + number + (message ? " can't be read" : " is not known"));
    EventDispatcher::instance().dispatcher(command, *message);
}
