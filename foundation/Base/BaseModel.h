#pragma once

#include <memory>
#include <vector>

#include "EventDispatcher.h"
#include "platform/Application.h"  // some managers are Updatable
#include "platform/Log.h"

// The part of Observers that is the same for all types of observers. Views store a weak pointer to the list (Held),
// because a view can exist longer than the model.
class ObserverList {
public:
    using Held = std::weak_ptr<std::vector<void*>>;
    ObserverList(const ObserverList&) = delete;
    ObserverList& operator=(const ObserverList&) = delete;

protected:
    ObserverList();
    ~ObserverList();
    void add(void* observer);
    void remove(void* observer);
    // Calls each observer once. An observer that is added meanwhile is called only the next time. An observer that is
    // removed meanwhile is still called; this is safe for views, because they exist until the end of the frame. If an
    // observer throws, the error is reported and the others are still called.
    void each(void (*call)(void* observer, const void* notice), const void* notice) const;

    std::shared_ptr<std::vector<void*>> m_observers;
};

// The observers of a model. They implement an interface with empty methods, so a view overrides only those that it
// needs:
//
//   struct PrizeDrawObserver {
//       virtual void onActivityPrizeDraw(int activityId, const PrizeDraw* draw) {}
//   protected:
//       ~PrizeDrawObserver() = default;
//   };
//
// Managers and models inherit such a list from BaseModel. If a derived class has more to report than its base class, it
// has a second list:
//
//   Observers<PrizeDrawObserver>& draws() { return m_draws; }
//   m_draws.notifyObservers(&PrizeDrawObserver::onActivityPrizeDraw, getId(), draw);
//
// Views call View::observe() for either list: observe(wheel), observe(wheel.draws()). This ends when the view leaves
// the screen.
template <class ObserverType>
class Observers : public ObserverList {
public:
    using Observer = ObserverType;

    void addObserver(Observer& observer) { add(&observer); }
    void removeObserver(Observer& observer) { remove(&observer); }
    Held observers() const { return m_observers; }

    template <class... P, class... A>
    void notifyObservers(void (Observer::*method)(P...), const A&... arguments) const {
        const auto notice = [&](Observer& observer) { (observer.*method)(arguments...); };
        each([](void* observer,
                const void* call) { (*static_cast<decltype(&notice)>(call))(*static_cast<Observer*>(observer)); },
             &notice);
    }
};

// Base class of models that views observe. Most managers derive from it.
template <class ObserverType>
class BaseModel : public Listener, public Observers<ObserverType> {};
