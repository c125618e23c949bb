#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

class Node;

// Red dots say where something waits. A feature writes its own, in its own folder:
//
//   static const RedDot court({.node = "sceneUI.huodong.huanggong",
//                              .events = {official_change},
//                              .check = [] { return OfficialManager::instance().isHaveRedDot(); }});
//
// `node` is the path below the scene of what wears the dot, or "PalacePanel.tep2" for something in a dialog. The check
// runs after the events, and whenever a dialog or a page opens or a scene is entered; while the node isn't there it
// doesn't run. A button over others is lit when one of them is: its check asks them all.

struct RedDotConfig {
    std::string node;
    std::vector<EventKey> events;  // by text where a name is made from data
    std::function<bool()> check;
};

struct RedDot {
    explicit RedDot(RedDotConfig row) { rows().push_back(std::move(row)); }
    static std::vector<RedDotConfig>& rows();
};

// The same for dots of which only tables know, and these can't be read before the program has started:
//
//   static const RedDots buttons([] { ... return dots; });
struct RedDots {
    using Make = std::vector<RedDotConfig> (*)();
    explicit RedDots(Make make) { makers().push_back(make); }
    static std::vector<Make>& makers();
};

// At least one dot on the screen came or went.
inline constexpr Event<> red_dot_changed{"red_dot_changed"};

// Looks after the dots of all features. It works between frames, and only after one of their events.
class RedDotManager : public Singleton<RedDotManager>, public Listener {
public:
    // Once the player's data are there; again after each login.
    void initRedDots();

private:
    void mark(const std::vector<size_t>& dots);
    void refresh();

    std::vector<RedDotConfig> m_rows;
    std::vector<bool> m_marked;  // by row: an event came
    bool m_waits = false;        // for the end of the frame
};

// A node by its path below the running scene, as tables name it: in an open dialog ("PalacePanel.tep2"), else in the
// scene ("sceneUI.huodong"). Null when there is none.
Node* findNode(std::string_view path);
