/*
 * Keeps the handlers of listeners and calls them, either at once or when the next update empties
 * the queue. A key is a plain number: messages use their own, and event names get negative ones.
 * The table holds each registration twice, by key for delivery and by listener for removal, and
 * both sides must change together. A delivery walks a copy of the entry list, so handlers may add
 * and remove listeners while it runs.
 */
#include "EventDispatcher.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/message.h>

#include <algorithm>
#include <charconv>
#include <map>
#include <unordered_map>
#include <utility>
#include <vector>

#include "Scene.h"
#include "Util/MessageFields.h"
#include "platform/Application.h"
#include "platform/Log.h"

int commandOf(const google::protobuf::Message& message) {
    const std::string name = message.GetTypeName();  // "msg.msgs10402"
    constexpr size_t prefix = 8;
    int command = 0;
    // Skips "msg.msgs" and parses the digits after it. The size check keeps the start inside a
    // short name, and from_chars leaves the 0 if no digit follows or the number doesn't fit an
    // int.
    if (name.size() > prefix) std::from_chars(name.data() + prefix, name.data() + name.size(), command);
    return command;
}

// ---------------------------------------------------------------- keys

namespace {
// The list points to the keys inside the map. This works because map nodes don't move when others
// are added, and no name is ever erased.
struct Names {
    std::map<std::string, int, std::less<>> ids;
    std::vector<const std::string*> all;
};
// Created at the first call, so a key can be built from a name even while other globals are still
// being initialized.
Names& names() {
    static Names known;
    return known;
}
}  // namespace

int EventKey::idOf(std::string_view name) {
    Names& known = names();
    if (const auto found = known.ids.find(name); found != known.ids.end()) return found->second;
    // The first name gets -1, the second -2. toString() reverses this: -2 reads index 1 of the
    // list.
    const int id = -1 - static_cast<int>(known.all.size());
    known.all.push_back(&known.ids.emplace(name, id).first->first);
    return id;
}

std::string EventKey::toString() const {
    return m_id < 0 ? *names().all[static_cast<size_t>(-1 - m_id)] : std::to_string(m_id);
}

// ---------------------------------------------------------------- the bus

struct EventDispatcher::Table final : Updatable {
    struct Entry {
        const void* listener;
        Subscription subscription;
        bool isGone = false;
    };
    // Deliveries in progress also own the entries, so a handler can remove itself.
    using Entries = std::vector<std::shared_ptr<Entry>>;
    struct Queued {
        EventKey key;
        std::shared_ptr<const void> argument;
        // A plain pointer is enough, because type_info objects live until the program ends.
        const std::type_info* type;
    };

    explicit Table(EventDispatcher& owner) : bus(owner) { Application::instance().addToUpdateList(*this); }
    ~Table() { Application::instance().removeFromUpdateList(*this); }
    void update(float) override {
        // The queue is emptied before the first delivery. An event that a handler queues here goes
        // into the new queue and waits for the next update, so the loop never walks a vector that
        // grows.
        for (const Queued& event : std::exchange(queue, {})) bus.deliver(event.key, event.argument.get(), *event.type);
    }
    std::shared_ptr<Entry> find(EventKey key, const void* listener) const {
        const auto entries = byKey.find(key.id());
        if (entries == byKey.end()) return nullptr;
        const auto known =
            std::ranges::find_if(entries->second, [&](const auto& entry) { return entry->listener == listener; });
        return known == entries->second.end() ? nullptr : *known;
    }

    EventDispatcher& bus;
    std::unordered_map<int, Entries> byKey;
    std::unordered_map<const void*, std::vector<EventKey>> byListener;
    std::vector<Queued> queue;
    bool* isRefusalShown = nullptr;  // for the message that is being delivered; otherwise null
};

EventDispatcher::EventDispatcher() : m_table(std::make_unique<Table>(*this)) {}
EventDispatcher::~EventDispatcher() = default;

void EventDispatcher::addListener(const void* listener, EventKey key, Subscription subscription) {
    // A replaced handler keeps its place in the order, and byListener already has the key, so
    // nothing is added there.
    if (const auto known = m_table->find(key, listener)) {
        known->subscription = std::move(subscription);  // a delivery in progress calls the new handler
        return;
    }
    m_table->byKey[key.id()].push_back(std::make_shared<Table::Entry>(Table::Entry{listener, std::move(subscription)}));
    m_table->byListener[listener].push_back(key);
}

void EventDispatcher::removeListener(const void* listener, EventKey key) {
    const auto keys = m_table->byListener.find(listener);
    // No key under the listener means no entry under the key either. After this check the lookup
    // in byKey always succeeds.
    if (keys == m_table->byListener.end() || std::erase(keys->second, key) == 0) return;
    if (keys->second.empty()) m_table->byListener.erase(keys);
    const auto entries = m_table->byKey.find(key.id());
    // The assignment in the condition is intended: it marks the entry as gone for deliveries that
    // still hold it, and yields true so that it is erased.
    std::erase_if(entries->second, [&](const std::shared_ptr<Table::Entry>& entry) {
        return entry->listener == listener && (entry->isGone = true);
    });
    // Empty lists must go, because dispatcher() takes a key in byKey as proof that a handler
    // exists. With an empty list left behind, a refusal would not be shown.
    if (entries->second.empty()) m_table->byKey.erase(entries);
}

void EventDispatcher::removeAllListener(const void* listener) {
    const auto keys = m_table->byListener.find(listener);
    if (keys == m_table->byListener.end()) return;
    // Walks a copy, because removeListener() erases from this list and, after the last key, the
    // list itself.
    for (const EventKey key : std::vector(keys->second)) removeListener(listener, key);
}

void EventDispatcher::deliver(EventKey key, const void* argument, const std::type_info& type) {
    const auto entries = m_table->byKey.find(key.id());
    if (entries == m_table->byKey.end()) return;
    // The copied list shares its entries with the table. A listener that is first added during
    // this delivery isn't in it and waits for the next one.
    for (std::shared_ptr<Table::Entry> entry : Table::Entries(entries->second)) {
        // If the listener was removed and added again during this delivery, its new handler is called.
        if (entry->isGone) entry = m_table->find(key, entry->listener);
        if (!entry) continue;
        const Subscription now = entry->subscription;  // a copy, because the handler can replace itself
        // Two events with the same name share a key even if their argument types differ. The
        // handler casts the pointer without a check, so a mismatch must be caught here. Handlers
        // that take no argument, and those of messages, register void and skip the test.
        if (*now.type != typeid(void) && *now.type != type) {
            reportError("event \"" + key.toString() + "\" is declared with two argument types");
            continue;
        }
        guarded([&] {
            if (const int code = now.errorCode ? now.errorCode(argument) : 0)
                showRefusal(code);
            else
                now.handler->run(argument);
        });
    }
}

void EventDispatcher::dispatcher(int command, const google::protobuf::Message& message) {
    bool isShown = false;
    // A handler can dispatch another message before this one is finished. Each message has its own
    // flag, and the outer one is put back afterwards.
    bool* const outer = std::exchange(m_table->isRefusalShown, &isShown);
    // The player also sees the reason for a refusal if the reply has no handler. Some replies have none, because pushes
    // report the changes.
    if (m_table->byKey.contains(command))
        deliver(command, &message, typeid(void));
    else if (const auto code = static_cast<int>(MessageFields::getNumber(message, "err_code")))
        showRefusal(code);
    // Must happen before the function returns, or the table would keep a pointer to a dead local
    // variable.
    m_table->isRefusalShown = outer;
}

void EventDispatcher::queue(EventKey key, std::shared_ptr<const void> argument, const std::type_info& type) {
    m_table->queue.push_back({key, std::move(argument), &type});
}

void EventDispatcher::showRefusal(int errorCode) {
    // During a message, the first call sets the flag and goes on, and later calls return here.
    // Outside a message the pointer is null, so each call goes through.
    if (m_table->isRefusalShown && std::exchange(*m_table->isRefusalShown, true)) return;
    if (g_scene) g_scene->handleErrorCode(errorCode);
}

// ---------------------------------------------------------------- listeners

void Listener::subscribe(EventKey key, const std::type_info& type, int (*errorCode)(const void*),
                         EventHandler* handler) {
    m_listens = true;
    // The shared pointer takes ownership of the handler that hear() created with new.
    EventDispatcher::instance().addListener(this, key,
                                            {std::shared_ptr<const EventHandler>(handler), &type, errorCode});
}

void Listener::unlisten(EventKey key) { EventDispatcher::instance().removeListener(this, key); }

void Listener::unlistenAll() {
    // An object that has never subscribed doesn't touch the dispatcher when it is destroyed.
    if (!std::exchange(m_listens, false)) return;
    // The listener can exist longer than the dispatcher, which ends with the run.
    if (auto* dispatcher = EventDispatcher::existing()) dispatcher->removeAllListener(this);
}

bool Listener::isRefused(int errorCode) {
    if (errorCode != 0) EventDispatcher::instance().showRefusal(errorCode);
    return errorCode != 0;
}
