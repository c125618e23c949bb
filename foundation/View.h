#pragma once

#include <string>
#include <typeinfo>
#include <utility>
#include <vector>

#include "Base/BaseModel.h"
#include "platform/Node.h"

// What scenes, dialogs and the views in them share: they are named after their class, and what they listen to
// and observe ends when they leave the screen.
class View : public Node, public Listener {
public:
    struct Args {};

    ~View() override;
    void init() override;
    void onExit() override;

    // Follows a manager, a model or one of its further lists, whose observer interface the view derives from, until the
    // view leaves the screen. Dialogs call it in initNode(), views that may come back in onEnter().
    template <class Model>
    void observe(Model& model) {
        auto* observer = dynamic_cast<typename Model::Observer*>(this);
        if (!observer) throwNoObserver(typeid(typename Model::Observer));
        model.addObserver(*observer);
        m_followed.emplace_back(model.observers(), observer);
    }

    // The root of the view's layout. Its children are also found through the view itself.
    Node* m_csNode = nullptr;

protected:
    // Loads a layout, adds it as m_csNode and gives it back. Who is as large as his layout is a NodeView with a
    // `fileName` instead; any other view places the layout itself, or it stands half outside.
    Node& loadLayout(const std::string& fileName);

private:
    [[noreturn]] void throwNoObserver(const std::type_info& observer) const;
    void unfollowAll();
    std::vector<std::pair<ObserverList::Held, void*>> m_followed;  // with what they know the view as
};
