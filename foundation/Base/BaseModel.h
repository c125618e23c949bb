#pragma once

#include <memory>
#include <vector>

#include "EventDispatcher.h"
#include "platform/Application.h"  // models that tick are Updatable
#include "platform/Log.h"

// Observers of any kind. They may outlive the model, so they hold the list weakly.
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
    // Those who join meanwhile wait for the next notification; one who leaves meanwhile still hears this one. Views
    // live to the end of the frame, so that is safe for them. One that fails is reported and the others still hear.
    void each(void (*call)(void* observer, const void* notice), const void* notice) const;

    std::shared_ptr<std::vector<void*>> m_observers;
};

// Those who follow a model. They implement an interface of empty methods, so a view overrides only what it follows:
//
//   struct PatrolObserver {
//       virtual void onPatrolBack(int heroId) {}
//   protected:
//       ~PatrolObserver() = default;
//   };
//
// Managers and models have such a list from BaseModel. One that has more to tell than its base holds a second list:
//
//   Observers<PatrolObserver>& patrols() { return m_patrols; }
//   m_patrols.notifyObservers(&PatrolObserver::onPatrolBack, hero.getId());
//
// Views follow both through View::observe(), which ends when they leave the screen: observe(mansion),
// observe(mansion.patrols()).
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

// Base of the managers and of models that others follow.
template <class ObserverType>
class BaseModel : public Listener, public Observers<ObserverType> {};
