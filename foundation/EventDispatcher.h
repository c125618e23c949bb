#pragma once

#include <cassert>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>
#include <variant>
#include <vector>

#include "Base/Singleton.h"
#include "platform/Application.h"

namespace google::protobuf {
class Message;
}

// An event of the bus, declared once by the feature that sends it, with the type of its one argument:
//
//   inline constexpr Event<int> equip_changed{"equip_changed"};
//
// Tables that name events find them by that text.
template <class Arg = void>
struct Event {
    std::string_view name;
};

// 10402 for msgc10402 and msgs10402; 0 for a message that is no command.
int commandOf(const google::protobuf::Message& message);
template <class M>
int commandOf() {
    static const int command = commandOf(M::default_instance());
    return command;
}

// The client's one event bus: server messages go out under their command number, named events between
// features. Handlers run in the order in which they were registered; one that fails is reported and the
// others still run.
class EventDispatcher : public Singleton<EventDispatcher>, public Updatable {
public:
    // 10402 and "10402" are different keys.
    using Key = std::variant<int, std::string>;
    using Handler = std::function<void(const void* argument)>;

    EventDispatcher();
    ~EventDispatcher();

    // Delivers at once.
    void dispatcher(Event<void> event) { deliver(std::string(event.name), nullptr, typeid(void)); }
    template <class Arg>
    void dispatcher(Event<Arg> event, const std::type_identity_t<Arg>& argument) {
        deliver(std::string(event.name), &argument, typeid(Arg));
    }
    void dispatcher(int command, const google::protobuf::Message& message);

    // Delivers in the next frame.
    void addMsg(Event<void> event);
    template <class Arg>
    void addMsg(Event<Arg> event, std::type_identity_t<Arg> argument) {
        m_queue.push_back([this, name = std::string(event.name), argument = std::move(argument)] {
            deliver(name, &argument, typeid(Arg));
        });
    }
    void update(float dt) override;

    // One handler a listener and key; a second one takes its place. `type` is that of the argument that the
    // handler reads, void for none. Classes listen through Listener, which also cleans up.
    void addListener(const void* listener, Key key, Handler handler, const std::type_info& type = typeid(void));
    void removeListener(const void* listener, const Key& key);
    void removeAllListener(const void* listener);

private:
    struct Entry;
    void deliver(const Key& key, const void* argument, const std::type_info& type);

    struct Table;
    std::unique_ptr<Table> m_table;
    std::vector<std::function<void()>> m_queue;
};

// Base of everything that hears the bus. Handlers end with the object, those of views when they leave the
// screen.
class Listener {
public:
    Listener() = default;
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;

    // A server message; its command number is in its name.
    template <class Self, class M>
    void listen(void (Self::*handler)(const M&)) {
        Self* self = static_cast<Self*>(this);
        bus().addListener(this, commandOf<M>(),
                          [self, handler](const void* message) { (self->*handler)(*static_cast<const M*>(message)); });
    }
    // An event, with or without its argument.
    template <class Arg, class Self, class P>
    void listen(Event<Arg> event, void (Self::*handler)(P)) {
        Self* self = static_cast<Self*>(this);
        listen(event, [self, handler](const Arg& argument) { (self->*handler)(argument); });
    }
    template <class Arg, class Self>
    void listen(Event<Arg> event, void (Self::*handler)()) {
        Self* self = static_cast<Self*>(this);
        listen(event, [self, handler] { (self->*handler)(); });
    }
    template <class Arg, class F>
    void listen(Event<Arg> event, F handler) {
        if constexpr (std::is_invocable_v<F>)
            bus().addListener(this, std::string(event.name), [handler](const void*) { handler(); });
        else
            bus().addListener(
                this, std::string(event.name),
                [handler](const void* argument) { handler(*static_cast<const Arg*>(argument)); }, typeid(Arg));
    }
    // For events that a table names.
    void listen(const std::string& eventName, std::function<void()> handler);

    template <class Arg>
    void unlisten(Event<Arg> event) {
        bus().removeListener(this, std::string(event.name));
    }
    template <class M>
    void unlisten() {
        bus().removeListener(this, commandOf<M>());
    }
    void unlistenAll();

protected:
    ~Listener() { unlistenAll(); }
    void listenTo(EventDispatcher::Key key, EventDispatcher::Handler handler,
                  const std::type_info& type = typeid(void)) {
        bus().addListener(this, std::move(key), std::move(handler), type);
    }

private:
    EventDispatcher& bus();
    bool m_listens = false;
};
