#pragma once

#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "platform/Node.h"

// The base class of scenes, dialogs and the views in them. A view is named after its class. When it leaves the screen,
// it stops listening to events and observing managers.
class View : public Node, public Listener {
public:
    struct Args {};

    ~View() override;
    void init() override;
    void onExit() override;

    // Observes a manager, a model or one of its other observer lists until the view leaves the screen. The view must
    // derive from the observer interface. Dialogs usually call this in initNode(). Views that can return to the screen
    // call it each time they are added, for example in onEnter().
    template <class Model>
    void observe(Model& model) {
        auto* observer = dynamic_cast<typename Model::Observer*>(this);
        if (!observer) throwNoObserver(typeid(typename Model::Observer));
        model.addObserver(*observer);
        m_followed.emplace_back(model.observers(), observer);
    }

    // The layout that loadLayout() has loaded, or null. Its children are also found through the view itself.
    Node* m_csNode = nullptr;

protected:
    // Loads a layout, adds it as m_csNode and returns it. If the layout doesn't fill the screen, its centre is at the
    // lower left corner of the view until the caller moves it. For a view that is as large as its layout, derive from
    // NodeView and set `fileName` instead.
    Node& loadLayout(const std::string& fileName);

private:
    [[noreturn]] void throwNoObserver(const std::type_info& observer) const;
    void unfollowAll();
    std::vector<std::pair<ObserverList::Held, void*>> m_followed;  // the observer pointers that the lists contain
};
