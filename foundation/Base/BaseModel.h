#pragma once

#include <algorithm>
#include <memory>
#include <vector>

#include "EventDispatcher.h"
#include "platform/Log.h"

// Base of the managers and of models that views follow. Its observers implement an interface of empty
// methods, so a view overrides only what it follows:
//
//   struct HeroObserver {
//       virtual void onUpgradeStarLv(int heroId) {}
//   protected:
//       ~HeroObserver() = default;
//   };
//   notifyObservers(&HeroObserver::onUpgradeStarLv, hero.getId());
//
// Views observe through View::observe(), which ends when they leave the screen.
template <class ObserverType>
class BaseModel : public Listener {
public:
    using Observer = ObserverType;

    void addObserver(Observer& observer) {
        if (std::ranges::find(*m_observers, &observer) == m_observers->end()) m_observers->push_back(&observer);
    }
    void removeObserver(Observer& observer) { std::erase(*m_observers, &observer); }
    // The list as views hold it: they may outlive the model.
    std::weak_ptr<std::vector<Observer*>> observers() const { return m_observers; }

    // Observers added meanwhile wait for the next notification; one removed meanwhile still hears this one.
    // Views live to the end of the frame, so that is safe for them.
    template <class... P, class... A>
    void notifyObservers(void (Observer::*method)(P...), const A&... arguments) const {
        for (Observer* observer : std::vector(*m_observers)) guarded([&] { (observer->*method)(arguments...); });
    }

private:
    std::shared_ptr<std::vector<Observer*>> m_observers = std::make_shared<std::vector<Observer*>>();
};
