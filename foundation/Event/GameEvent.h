#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <optional>
#include <utility>

#include "EventDispatcher.h"

// A step of a LoadingScene. The scene calls execute() once per frame until isFinish() returns true.
class LoadingTask {
public:
    virtual ~LoadingTask() = default;
    virtual void execute() = 0;
    virtual bool isFinish() const = 0;
};

// A step that runs once.
class GameEvent : public LoadingTask {
public:
    explicit GameEvent(std::function<void()> step) : m_func(std::move(step)) {}
    void execute() override {
        m_isFinish = true;
        m_func();
    }
    bool isFinish() const override { return m_isFinish; }

private:
    std::function<void()> m_func;
    bool m_isFinish = false;
};

// A step that starts something, usually a request, and then waits for a message or an event:
//
//   auto task = std::make_unique<AsynchEvent>([] { VitalityManager::instance().onGetAchieveInfoRequest(); });
//   task->waitFor<msg::msgs11900>();
//
// The task listens from the call of waitFor() on. If the message arrives before the task begins, the task is finished
// and sends no request.
class AsynchEvent : public LoadingTask, public Listener {
public:
    explicit AsynchEvent(std::function<void()> start) : m_func(std::move(start)) {}

    // Waits until the message has arrived `count` times. With setDecisionHandler(), waits until `decide` returns true
    // for a message.
    template <class M>
    void waitFor(int count = 1) {
        m_recieveCount = count;
        listen(commandOf<M>(), [this] { onEventNotify(--m_recieveCount <= 0); });
    }
    template <class M>
    void setDecisionHandler(std::function<bool(const M&)> decide) {
        listen<M>([this, decide = std::move(decide)](const M& message) { onEventNotify(decide(message)); });
    }
    template <class Arg>
    void waitFor(Event<Arg> event, int count = 1) {
        m_recieveCount = count;
        listen(event, [this] { onEventNotify(--m_recieveCount <= 0); });
    }

    void execute() override {
        if (!m_isFinish && !std::exchange(m_isWaiting, true) && m_func) m_func();
    }
    bool isFinish() const override { return m_isFinish; }

private:
    void onEventNotify(bool isOver) {
        m_isFinish = isOver;
        if (isOver) unlistenAll();
    }

    std::function<void()> m_func;
    int m_recieveCount = 1;
    bool m_isWaiting = false, m_isFinish = false;
};

// Calls a function with 1, 2, 3 ..., once per frame, up to a count or until the function returns true.
class IterateEvent : public LoadingTask {
public:
    IterateEvent(std::function<void(int)> step, int count)
        : m_func([step = std::move(step)](int i) { return step(i), false; }), m_count(std::max(1, count)) {}
    explicit IterateEvent(std::function<bool(int)> step) : m_func(std::move(step)) {}
    void execute() override {
        const int step = m_exeCount++;
        m_isFinish = step == m_count;  // set before the call, which may throw
        if (m_func(step)) m_isFinish = true;
    }
    bool isFinish() const override { return m_isFinish; }

private:
    std::function<bool(int)> m_func;
    int m_exeCount = 1, m_count = 0;
    bool m_isFinish = false;
};
