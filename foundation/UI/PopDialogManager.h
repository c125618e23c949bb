#pragma once

#include <functional>
#include <list>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "Base/Singleton.h"
#include "Dialog.h"

// Highest first: what has happened is told in this order.
enum class DialogLevel {
    kTopLevel = 1,  // a result, and what the player has asked for
    kSecLevel,      // a rise: the lord's level, his office
    kThrLevel,      // rewards
    kForLevel       // what opens, and all else
};

// The order in which the game speaks. Pop-ups don't interrupt one another: each opens when the one before has closed.
// And a great moment, a dialog with `isAnnouncement`, has the screen to itself: what comes by itself meanwhile waits
// until it is gone. Features only say what they have to show.
class PopDialogManager : public Listener, public Singleton<PopDialogManager> {
public:
    struct Entry {
        std::string name;  // a dialog's module path, opened with `arg`
        std::shared_ptr<nlohmann::json> arg;
        std::function<Node*()> func;  // shows it in place of that; null: it decided not to
        DialogLevel level = DialogLevel::kForLevel;
        std::vector<std::string> scenes;  // on these only; none: on any
        bool onlyone = false;             // dropped when one of the name waits or is open
        bool bCheck = false;              // waits until no other dialog is open
    };
    PopDialogManager();
    void addPopDialog(Entry entry);
    // Opens the next one, if it may: when a scene has loaded, a dialog has closed, or tips are on again.
    static void showSoon();

    void beginAnnouncement(Node& moment);
    void endAnnouncement(Node& moment);
    bool isAnnouncement() const;
    // True when it has to wait: then it runs after the moment, on the scene that the player is on. What answers his
    // finger never waits.
    bool postpone(std::function<void(Scene&)> tell);
    // While something plays whose end they would give away, as a wheel.
    void setHeld(bool isHeld);

private:
    void showNext();
    std::list<Entry> m_entries;
    bool m_isHeld = false;
    std::weak_ptr<Node> m_open;
    std::vector<std::weak_ptr<Node>> m_moments;
    std::list<std::function<void(Scene&)>> m_postponed;
};
