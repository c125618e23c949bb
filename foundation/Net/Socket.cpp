#include "Net/Socket.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <utility>

#include "Net/NetWaitView.h"
#include "Net/Protocal.h"
#include "Scene.h"
#include "Serialize.h"
#include "platform/Log.h"

namespace {
Event<bool> eventOf(Link::Mode mode) { return mode == Link::Mode::Login ? connect_login_server : connect_game_server; }
}  // namespace

Socket::Socket() {
    setLink(Link::open());
    // If other code calls unlockTouch(), the locks of this class end, too, and the waiting sign disappears.
    listen(touch_unlocked, [this] {
        m_waiting.clear();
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

void Socket::connectLoginServer(const std::string& ip, int port) { connect(ip, port, Link::Mode::Login); }
void Socket::connectGameServer(const std::string& ip, int port) { connect(ip, port, Link::Mode::Game); }

void Socket::connect(const std::string& ip, int port, Link::Mode mode) {
    m_waiting.clear();  // the old connection sends no more replies
    lockNetMask(eventOf(mode));
    m_mode = mode;
    m_link->connect(ip, port, mode);
}

void Socket::close() {
    m_link->close();
    if (isMasked()) unlockNetMask();
}
bool Socket::isConnected() const { return m_link->isConnected(); }

void Socket::reportConnection(bool succeeded) {
    if (!m_mode) return;
    const Event<bool> event = eventOf(*m_mode);
    unlockNetMask(event);
    EventDispatcher::instance().dispatcher(event, succeeded);
}
void Socket::connectServerSecceed() { reportConnection(true); }
void Socket::connectFailed() { reportConnection(false); }

void Socket::connectLost() {
    if (isMasked()) unlockNetMask();  // no more replies can arrive
    EventDispatcher::instance().dispatcher(connect_lost);
}

void Socket::giveUp() {
    close();
    connectLost();
}

// ---------------------------------------------------------------- the touch lock

void Socket::lockNetMask(EventKey key) {
    logLine("locked net mask :" + key.toString());  // tools/road reads this line
    m_waiting.push_back(key);
    if (!g_scene) return;
    g_scene->lockTouch();
    if (m_waiting.size() == 1) showWaiting(true);
}

void Socket::unlockNetMask(EventKey key) {
    const auto waiting = std::ranges::find(m_waiting, key);
    if (waiting == m_waiting.end()) return;
    logLine("unlock net mask :" + key.toString());
    // The waiting time counts for the oldest request. It starts again only when this request has been answered.
    const bool wasOldest = waiting == m_waiting.begin();
    m_waiting.erase(waiting);
    if (m_waiting.empty())
        unlockNetMask();
    else if (wasOldest && g_scene)
        showWaiting(true);
}

void Socket::unlockNetMask() {
    for (const EventKey key : std::exchange(m_waiting, {})) logLine("unlock net mask :" + key.toString());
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
    const auto message = Protocal::newServerMessage(command);
    if (!message) return logLine("协议号:" + number + "所属模块没有写进Protocal");
    if (!message->ParsePartialFromArray(bytes.data(), static_cast<int>(bytes.size())))
        return logLine("message " + number + " can't be read");
    EventDispatcher::instance().dispatcher(command, *message);
}
