#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <tuple>
#include <utility>
#include <vector>

#include "platform/Log.h"

// A signal calls its handlers when something has changed, for example to update open panels. Unlike an event, a signal
// stores its last value.
//
//   inline Signal<> rankChanged;                     // in the feature that sends it
//   SignalHandlers m_signals = SignalHandlers().on(rankChanged, [this] { refreshRank(); });
//   SignalSystem::addSignalHandlers(m_signals);      // when the panel appears; the destructor removes the handlers
//   SignalSystem::distributeSignal(rankChanged);
template <class... Value>
class Signal {
public:
    using Handler = std::function<void(const Value&...)>;

    void add(const std::shared_ptr<Handler>& handler) {
        if (std::ranges::find(m_handlers, handler) == m_handlers.end()) m_handlers.push_back(handler);
    }
    void remove(const std::shared_ptr<Handler>& handler) { std::erase(m_handlers, handler); }
    void inquire(const Handler& handler) const {
        if (m_last) std::apply(handler, *m_last);
    }
    void distribute(const Value&... value) {
        if constexpr (sizeof...(Value) > 0) m_last.emplace(value...);
        // A handler can remove other handlers, which are then not called, or add new ones, which are called the next
        // time.
        for (const auto& handler : std::vector(m_handlers)) {
            if (std::ranges::find(m_handlers, handler) != m_handlers.end()) guarded([&] { (*handler)(value...); });
        }
    }

private:
    std::vector<std::shared_ptr<Handler>> m_handlers;
    std::optional<std::tuple<Value...>> m_last;
};

class SignalHandlers {
public:
    SignalHandlers() = default;
    SignalHandlers(SignalHandlers&&) = default;
    // The old handlers are removed from their signals.
    SignalHandlers& operator=(SignalHandlers&& other) {
        SignalHandlers before;
        before.m_entries = std::exchange(m_entries, std::move(other.m_entries));
        return *this;
    }
    ~SignalHandlers() { each(Action::Remove); }

    template <class F, class... Value>
    SignalHandlers on(Signal<Value...>& signal, F handler) && {
        m_entries.push_back([&signal, handler = std::make_shared<typename Signal<Value...>::Handler>(
                                          std::move(handler))](Action action) {
            if (action == Action::Add) signal.add(handler);
            if (action == Action::Remove) signal.remove(handler);
            if (action == Action::Inquire) signal.inquire(*handler);
        });
        return std::move(*this);
    }

    enum class Action {
        Add,
        Remove,
        Inquire
    };
    void each(Action action) const {
        for (const auto& entry : m_entries) entry(action);
    }

private:
    std::vector<std::function<void(Action)>> m_entries;
};

namespace SignalSystem {
inline void addSignalHandlers(const SignalHandlers& table) { table.each(SignalHandlers::Action::Add); }
inline void removeSignalHandlers(const SignalHandlers& table) { table.each(SignalHandlers::Action::Remove); }
// Calls the handlers whose signal has a value.
inline void inquireLastSignals(const SignalHandlers& table) { table.each(SignalHandlers::Action::Inquire); }
inline void inquireAndListenSignals(const SignalHandlers& table) {
    addSignalHandlers(table);
    inquireLastSignals(table);
}
template <class... Value>
void distributeSignal(Signal<Value...>& signal, const std::type_identity_t<Value>&... value) {
    signal.distribute(value...);
}
}  // namespace SignalSystem
