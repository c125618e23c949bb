/*
 * Ties a view's event listening and model observing to its time on the screen, names it after its
 * class and loads its layout.
 */
#include "View.h"

#include "Registry.h"
#include "platform/Layout.h"

void View::init() { setName(Registry::nameOf(typeid(*this))); }

View::~View() { unfollowAll(); }  // for a view that was never shown, so that onExit() was never called

void View::onExit() {
    unlistenAll();
    unfollowAll();
}

void View::unfollowAll() {
    // Emptying m_followed first means that the destructor, running after onExit(), finds nothing
    // left to remove. Lists that no longer exist are skipped.
    for (const auto& [observers, observer] : std::exchange(m_followed, {})) {
        if (const auto list = observers.lock()) std::erase(*list, observer);
    }
}

void View::throwNoObserver(const std::type_info& observer) const {
    throw std::logic_error(std::string(typeid(*this).name()) + " follows a model but does not derive from its " +
                           observer.name());
}

Node& View::loadLayout(const std::string& fileName) {
    m_csNode = &add(Layout::load(fileName));
    m_csNode->setName(std::string(kLayoutName));
    return *m_csNode;
}
