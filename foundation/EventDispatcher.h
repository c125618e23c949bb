#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>

#include "Base/Singleton.h"

namespace google::protobuf {
class Message;
}

// An event by which features inform each other. The feature that sends the event declares it once, with the type of its
// argument:
//
//   inline constexpr Event<int> terr_build_level_changed{"terr_build_level_changed"};
template <class Arg = void>
struct Event {
    std::string_view name;
};

// Sent when a new server day has begun. If the device slept for several days, it is sent only once.
inline constexpr Event<> day_passed{"day_passed"};

// Returns the number of a message: 10402 for msgc10402 and msgs10402, and 0 for a message without a number.
int commandOf(const google::protobuf::Message& message);
template <class M>
int commandOf() {
    static const int command = commandOf(M::default_instance());
    return command;
}

// The number of a message or the name of an event. The number 10402 and the name "10402" are different keys.
class EventKey {
public:
    EventKey(int command) : m_id(command) {}  // NOLINT: callers pass plain numbers and names
    template <class Text>
        requires std::is_convertible_v<const Text&, std::string_view>
    EventKey(const Text& name) : m_id(idOf(name)) {}  // NOLINT
    template <class Arg>
    EventKey(Event<Arg> event) : m_id(idOf(event.name)) {}  // NOLINT
    int id() const { return m_id; }
    std::string toString() const;
    friend bool operator==(EventKey a, EventKey b) { return a.m_id == b.m_id; }

private:
    static int idOf(std::string_view name);  // always negative
    int m_id;
};

// A function that is called with a message or an event. The client has hundreds of them, and with std::function they
// would take much longer to compile.
class EventHandler {
public:
    virtual ~EventHandler() = default;
    virtual void run(const void* argument) const = 0;
};

// Delivers the messages of the server under their number, and events between features. Handlers run in the order of
// their registration. If a handler throws, the error is reported and the others still run.
class EventDispatcher : public Singleton<EventDispatcher> {
public:
    EventDispatcher();
    ~EventDispatcher();

    // Delivers immediately.
    void dispatcher(Event<void> event) { deliver(event, nullptr, typeid(void)); }
    template <class Arg>
    void dispatcher(Event<Arg> event, const std::type_identity_t<Arg>& argument) {
        deliver(event, &argument, typeid(Arg));
    }
    void dispatcher(int command, const google::protobuf::Message& message);

    // Delivers later, at the latest in the next frame.
    void addMsg(Event<void> event) { queue(event, nullptr, typeid(void)); }
    template <class Arg>
    void addMsg(Event<Arg> event, std::type_identity_t<Arg> argument) {
        queue(event, std::make_shared<const Arg>(std::move(argument)), typeid(Arg));
    }

    // The handler that a listener has for a key.
    struct Subscription {
        std::shared_ptr<const EventHandler> handler;
        // Type of the argument that the handler reads; void if it isn't checked.
        const std::type_info* type = &typeid(void);
        // Reads the error code of a reply; null if the handler also runs after a refusal.
        int (*errorCode)(const void* reply) = nullptr;
    };
    // A listener has one handler for each key; a second one replaces the first. Classes derive from Listener instead of
    // calling these functions, because Listener also removes the handlers.
    void addListener(const void* listener, EventKey key, Subscription subscription);
    void removeListener(const void* listener, EventKey key);
    void removeAllListener(const void* listener);

    // Shows the player why the server has refused a request. The reason is shown only once for each reply, even if
    // several handlers call this function.
    void showRefusal(int errorCode);

private:
    void deliver(EventKey key, const void* argument, const std::type_info& type);
    void queue(EventKey key, std::shared_ptr<const void> argument, const std::type_info& type);

    struct Table;
    std::unique_ptr<Table> m_table;
};

// Base class of everything that receives messages or events. Handlers are removed with the object, and those of a view
// when the view leaves the screen.
class Listener {
public:
    Listener() = default;
    Listener(const Listener&) = delete;
    Listener& operator=(const Listener&) = delete;

    // Handles the reply to a request. The handler runs only if the request succeeded. Otherwise the player sees the
    // reason.
    //
    //   listenReply(&MailManager::onGetMailRewardReply);  // void onGetMailRewardReply(const msg::msgs11003& reply);
    //   listenReply<msg::msgs11003>([this](const auto& reply) { ... });
    template <class Self, class M>
    void listenReply(void (Self::*handler)(const M&)) {
        hear(commandOf<M>(), typeid(void), &errorCodeOf<M>, method(handler));
    }
    template <class M, class F>
    void listenReply(F handler) {
        hear(commandOf<M>(), typeid(void), &errorCodeOf<M>, reading<M>(std::move(handler)));
    }
    // Handles any message of the server: a push, or a reply if the handler must also run after a refusal. Such a
    // handler calls isRefused(reply), which also shows the reason to the player.
    template <class Self, class M>
    void listen(void (Self::*handler)(const M&)) {
        hear(commandOf<M>(), typeid(void), nullptr, method(handler));
    }
    template <class M, class F>
    void listen(F handler) {
        hear(commandOf<M>(), typeid(void), nullptr, reading<M>(std::move(handler)));
    }

    // Handles an event. The handler can leave out the argument.
    template <class Arg, class Self, class P>
    void listen(Event<Arg> event, void (Self::*handler)(P)) {
        hear(event, typeid(Arg), nullptr, [self = static_cast<Self*>(this), handler](const void* argument) {
            (self->*handler)(*static_cast<const Arg*>(argument));
        });
    }
    template <class Arg, class Self>
    void listen(Event<Arg> event, void (Self::*handler)()) {
        hear(event, typeid(void), nullptr,
             [self = static_cast<Self*>(this), handler](const void*) { (self->*handler)(); });
    }
    template <class Arg, class F>
    void listen(Event<Arg> event, F handler) {
        if constexpr (std::is_invocable_v<F>)
            hear(event, typeid(void), nullptr, [handler = std::move(handler)](const void*) { handler(); });
        else
            hear(event, typeid(Arg), nullptr, reading<Arg>(std::move(handler)));
    }
    // Handles an event or a message by its key, for example from a list of events. The handler gets no argument.
    template <class F>
    void listen(EventKey key, F handler) {
        hear(key, typeid(void), nullptr, [handler = std::move(handler)](const void*) { handler(); });
    }

    void unlisten(EventKey key);
    template <class M>
    void unlisten() {
        unlisten(commandOf<M>());
    }
    void unlistenAll();

protected:
    ~Listener() { unlistenAll(); }

    // True if the server has refused the request. The player then sees the reason.
    template <class M>
    static bool isRefused(const M& reply) {
        return isRefused(static_cast<int>(reply.err_code()));
    }
    static bool isRefused(int errorCode);

private:
    template <class M>
    static int errorCodeOf(const void* reply) {
        return static_cast<int>(static_cast<const M*>(reply)->err_code());
    }
    template <class Self, class M>
    auto method(void (Self::*handler)(const M&)) {
        return [self = static_cast<Self*>(this), handler](const void* message) {
            (self->*handler)(*static_cast<const M*>(message));
        };
    }
    template <class M, class F>
    static auto reading(F handler) {
        return [handler = std::move(handler)](const void* argument) { handler(*static_cast<const M*>(argument)); };
    }

    template <class F>
    struct HandlerOf final : EventHandler {
        explicit HandlerOf(F handler) : call(std::move(handler)) {}
        void run(const void* argument) const override { call(argument); }
        F call;
    };
    template <class F>
    void hear(EventKey key, const std::type_info& type, int (*errorCode)(const void*), F handler) {
        subscribe(key, type, errorCode, new HandlerOf<F>(std::move(handler)));
    }
    void subscribe(EventKey key, const std::type_info& type, int (*errorCode)(const void*), EventHandler* handler);

    bool m_listens = false;
};
