#pragma once

#include <functional>
#include <list>
#include <memory>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "Base/Singleton.h"
#include "Dialog.h"

// The priority of a pop-up. The highest one, kTopLevel, opens first.
enum class DialogLevel {
    kTopLevel = 1,  // for example the result of a match, or a screen that the player has asked for
    kSecLevel,      // a new level, an invitation to a match, news of the court
    kThrLevel,      // rewards, a new chapter of the main line
    kForLevel       // newly opened features, and everything else
};

// Opens the dialogs that appear without a tap (pop-ups), one after another. Each opens when the previous one has
// closed. While an announcement is open, for example a dialog with `isAnnouncement`, pop-ups and tips wait, unless a
// touch has caused them. Features add their pop-ups with addPopDialog().
class PopDialogManager : public Listener, public Singleton<PopDialogManager> {
public:
    struct Entry {
        std::string name;  // module path of a dialog, which is opened with `arg`; with `func`, any name
        std::shared_ptr<nlohmann::json> arg;
        // Called instead of opening the dialog. Returns the node for which the next pop-up waits, or null.
        std::function<Node*()> func;
        DialogLevel level = DialogLevel::kForLevel;
        std::vector<std::string> scenes;  // opens only on these scenes; empty: on any scene
        bool onlyone = false;             // is dropped if a pop-up with this name is already waiting or open
        bool bCheck = false;              // waits until no other dialog is open
        bool isWanted = false;            // the player has asked for this dialog, so he can click on it at once
    };
    PopDialogManager();
    void addPopDialog(Entry entry);
    // Opens the next pop-up at the beginning of the next frame, if possible. Called whenever something has ended that
    // pop-ups wait for, for example when a scene has loaded or a dialog has closed.
    static void showSoon();

    // Dialogs with `isAnnouncement` call these functions automatically. Other nodes that need the whole screen call
    // them themselves.
    void beginAnnouncement(Node& moment);
    void endAnnouncement(Node& moment);
    bool isAnnouncement() const;
    // During an announcement, returns true, and calls the function afterwards with the scene that is running then.
    // Returns false if there is no announcement, or if the calling code answers a touch.
    bool postpone(std::function<void(Scene&)> tell);
    // While held, no pop-up opens. For example, a wheel of fortune uses this so that no pop-up reveals the prize.
    void setHeld(bool isHeld);

private:
    void showNext();
    std::list<Entry> m_entries;
    bool m_isHeld = false;
    std::weak_ptr<Node> m_open;
    std::vector<std::weak_ptr<Node>> m_moments;
    std::list<std::function<void(Scene&)>> m_postponed;
};
