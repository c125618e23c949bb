#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "Base/Singleton.h"
#include "EventDispatcher.h"

class Node;

// Red dots mark buttons behind which something is waiting for the player, for example a reward. Each feature declares
// its own red dots in its own folder:
//
//   static const RedDot court({.node = "sceneUI.huodong.huanggong",
//                              .events = {official_change},
//                              .check = [] { return OfficialManager::instance().isHaveRedDot(); }});
//
// `node` is the path of the node that gets the dot: below the scene, or "PalacePanel.tep2" for a node in a dialog.
// `check` returns true if the dot is lit. It runs after each of the `events`, and when a dialog, a tab page, the home
// screen or the world map has opened, but only while the node exists. If a button leads to several buttons with red
// dots, its `check` has to test all of them.

struct RedDotConfig {
    std::string node;
    std::vector<EventKey> events;  // events, or their names as texts if the names are made at run time
    std::function<bool()> check;
};

struct RedDot {
    explicit RedDot(RedDotConfig row) { rows().push_back(std::move(row)); }
    static std::vector<RedDotConfig>& rows();
};

// Several red dots that a function creates, for example from the rows of a table. The function runs later than the
// constructor, because tables can't be read before the program has started:
//
//   static const RedDots buttons([] { ... return dots; });
struct RedDots {
    using Make = std::vector<RedDotConfig> (*)();
    explicit RedDots(Make make) { makers().push_back(make); }
    static std::vector<Make>& makers();
};

// Sent when RedDotManager has shown or hidden at least one red dot.
inline constexpr Event<> red_dot_changed{"red_dot_changed"};

// Updates the red dots that are declared with RedDot and RedDots, at most once per frame. Some screens set other red
// dots themselves, with refreshRedDot().
class RedDotManager : public Singleton<RedDotManager>, public Listener {
public:
    // Called after each login, when the loading of the player's data begins.
    void initRedDots();

private:
    void mark(const std::vector<size_t>& dots);
    void refresh();

    std::vector<RedDotConfig> m_rows;
    std::vector<bool> m_marked;  // for each row of m_rows: true if its `check` has to run
    bool m_waits = false;        // refresh() runs at the beginning of the next frame
};

// Returns the node with this path: in an open dialog ("PalacePanel.tep2"), otherwise in the scene ("sceneUI.huodong").
// Returns null if there is none.
Node* findNode(std::string_view path);
