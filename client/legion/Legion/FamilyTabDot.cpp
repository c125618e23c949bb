#include "Legion/FamilyTabDot.h"

#include <algorithm>
#include <map>

// Adds a check to a red dot. The dot is visible while one of its checks returns true.
static void addCheck(const std::string& node, const std::vector<EventKey>& events, const std::function<bool()>& check) {
    static std::map<std::string, std::vector<std::function<bool()>>> checks;  // by node
    auto& all = checks[node];
    all.push_back(check);
    auto& rows = RedDot::rows();
    if (all.size() == 1)
        rows.push_back({
            .node = node,
            .check = [&all] { return std::ranges::any_of(all, [](const auto& isLit) { return isLit(); }); },
        });
    auto& followed = std::ranges::find(rows, node, &RedDotConfig::node)->events;
    followed.insert(followed.end(), events.begin(), events.end());
}

FamilyTabDot::FamilyTabDot(const std::string& tab, const std::vector<EventKey>& events,
                           const std::function<bool()>& check) {
    for (const std::string& node : {std::string("sceneUI.panel_btns.family"), "FamilyPanel." + tab})
        addCheck(node, events, check);
}
