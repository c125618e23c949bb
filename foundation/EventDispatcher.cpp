#include "EventDispatcher.h"

#include <google/protobuf/message.h>

#include <algorithm>
#include <charconv>
#include <map>
#include <unordered_map>
#include <utility>

#include "platform/Log.h"

int commandOf(const google::protobuf::Message& message) {
    const std::string name = message.GetTypeName();  // "msg.msgs10402"
    constexpr size_t prefix = 8;
    int command = 0;
    if (name.size() > prefix) std::from_chars(name.data() + prefix, name.data() + name.size(), command);
    return command;
}

struct EventDispatcher::Entry {
    const void* listener;
    std::shared_ptr<const Handler> handler;  // held while it runs: it may replace itself
    const std::type_info* type;
};

// Handlers are shared with the deliveries that run, so a handler may remove itself.
struct EventDispatcher::Table {
    using Entries = std::vector<std::shared_ptr<Entry>>;
    std::map<Key, Entries> byKey;
    std::unordered_map<const void*, std::vector<Key>> byListener;
};

EventDispatcher::EventDispatcher() : m_table(std::make_unique<Table>()) {
    Application::instance().addToUpdateList(*this);
}
EventDispatcher::~EventDispatcher() { Application::instance().removeFromUpdateList(*this); }

void EventDispatcher::addListener(const void* listener, Key key, Handler handler, const std::type_info& type) {
    if (!handler) return removeListener(listener, key);
    auto shared = std::make_shared<const Handler>(std::move(handler));
    Table::Entries& entries = m_table->byKey[key];
    const auto known =
        std::ranges::find_if(entries, [listener](const auto& entry) { return entry->listener == listener; });
    if (known != entries.end()) {
        // A delivery that runs calls the new one.
        (*known)->handler = std::move(shared);
        (*known)->type = &type;
        return;
    }
    entries.push_back(std::make_shared<Entry>(Entry{listener, std::move(shared), &type}));
    m_table->byListener[listener].push_back(std::move(key));
}

void EventDispatcher::removeListener(const void* listener, const Key& key) {
    const auto keys = m_table->byListener.find(listener);
    if (keys == m_table->byListener.end() || std::erase(keys->second, key) == 0) return;
    if (keys->second.empty()) m_table->byListener.erase(keys);
    const auto entries = m_table->byKey.find(key);
    std::erase_if(entries->second, [&](const std::shared_ptr<Entry>& entry) {
        if (entry->listener != listener) return false;
        entry->listener = nullptr;  // a delivery that runs skips it
        return true;
    });
    if (entries->second.empty()) m_table->byKey.erase(entries);
}

void EventDispatcher::removeAllListener(const void* listener) {
    const auto keys = m_table->byListener.find(listener);
    if (keys == m_table->byListener.end()) return;
    for (const Key& key : std::vector(keys->second)) removeListener(listener, key);
}

void EventDispatcher::deliver(const Key& key, const void* argument, const std::type_info& type) {
    const auto entries = m_table->byKey.find(key);
    if (entries == m_table->byKey.end()) return;
    for (const auto& entry : Table::Entries(entries->second)) {
        if (!entry->listener) continue;
        if (*entry->type != typeid(void) && *entry->type != type) {
            reportError("event \"" + std::get<std::string>(key) + "\" is declared with two argument types");
            continue;
        }
        const auto handler = entry->handler;
        guarded([&] { (*handler)(argument); });
    }
}

void EventDispatcher::dispatcher(int command, const google::protobuf::Message& message) {
    deliver(command, &message, typeid(void));
}

void EventDispatcher::addMsg(Event<void> event) {
    m_queue.push_back([this, name = std::string(event.name)] { deliver(name, nullptr, typeid(void)); });
}

void EventDispatcher::update(float) {
    for (const auto& event : std::exchange(m_queue, {})) event();
}

EventDispatcher& Listener::bus() {
    m_listens = true;
    return EventDispatcher::instance();
}

void Listener::listen(const std::string& eventName, std::function<void()> handler) {
    bus().addListener(this, eventName, [handler = std::move(handler)](const void*) { handler(); });
}

void Listener::unlistenAll() {
    if (!std::exchange(m_listens, false)) return;
    // It may outlive the run, and the bus with it.
    if (auto* dispatcher = EventDispatcher::existing()) dispatcher->removeAllListener(this);
}
