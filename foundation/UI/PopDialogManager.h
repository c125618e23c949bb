#pragma once

#include <functional>
#include <list>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "Base/Singleton.h"
#include "Dialog.h"

// Highest first.
enum class DialogLevel {
    kTopLevel = 1,
    kSecLevel,
    kThrLevel,
    kForLevel
};

// Pop-ups that must not interrupt one another: each opens when the one before has closed.
class PopDialogManager : public Listener, public Singleton<PopDialogManager> {
public:
    struct Entry {
        std::string name;  // a dialog's module path, opened with `arg`
        std::shared_ptr<nlohmann::json> arg;
        std::function<Dialog*()> func;  // opens it in place of that; null: it decided not to
        DialogLevel level = DialogLevel::kForLevel;
        std::vector<std::string> scenes;  // on these only; none: on any
        bool onlyone = false;             // dropped when one of the name waits or is open
        bool bCheck = false;              // waits until no other dialog is open
    };
    PopDialogManager();
    void addPopDialog(Entry entry);
    // Opens the next one, if it may: when a scene has loaded, and when a dialog has closed.
    void showNext();
    // While something plays whose end they would give away, as a wheel.
    void setHeld(bool isHeld);

private:
    std::list<Entry> m_entries;
    bool m_isHeld = false;
    std::weak_ptr<Node> m_open;
};
