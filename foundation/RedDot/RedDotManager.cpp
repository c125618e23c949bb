/*
 * Keeps red dots in step with events. Static RedDot and RedDots objects collect the rows, and
 * initRedDots() copies them and listens to their events. An event only marks the rows that depend
 * on it; the first mark posts one refresh(), which runs the marked checks, sets the dots and sends
 * a single red_dot_changed if a dot differs from before.
 */
#include "RedDot/RedDotManager.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>

#include "Dialog.h"
#include "LogError.h"
#include "Util/NodeUtil.h"
#include "platform/Application.h"
#include "platform/Log.h"

std::vector<RedDotConfig>& RedDot::rows() {
    static std::vector<RedDotConfig> all;
    return all;
}

std::vector<RedDots::Make>& RedDots::makers() {
    static std::vector<Make> all;
    return all;
}

void RedDotManager::initRedDots() {
    // The declared rows are copied, not moved, so that the next login finds them again. The
    // assignment also drops the rows that the makers added last time.
    m_rows = RedDot::rows();
    for (const RedDots::Make make : RedDots::makers()) std::ranges::move(make(), std::back_inserter(m_rows));
    std::vector<size_t> all;
    std::map<int, std::vector<size_t>> byEvent;
    std::set<std::string> nodes;
    for (size_t dot = 0; dot < m_rows.size(); ++dot) {
        if (!nodes.insert(m_rows[dot].node).second) logError("there are two red dots for " + m_rows[dot].node);
        all.push_back(dot);
        for (const EventKey event : m_rows[dot].events) byEvent[event.id()].push_back(dot);
    }
    // After these events, nodes with red dots may have appeared, so all dots are checked.
    for (const char* shown :
         {"menu_scene_enter", "world_scene_enter", "home_ui_renewed", "dialog_open", "open_tab_node"})
        byEvent[EventKey(shown).id()] = all;
    for (const auto& [event, dots] : byEvent) listen(event, [this, dots] { mark(dots); });
    m_marked.assign(m_rows.size(), false);
    mark(all);
}

void RedDotManager::mark(const std::vector<size_t>& dots) {
    for (const size_t dot : dots) m_marked[dot] = true;
    // std::exchange() returns the old value, so three events before the next refresh() post it
    // only once.
    if (!std::exchange(m_waits, true)) Application::instance().post([this] { refresh(); });
}

void RedDotManager::refresh() {
    // Reset before the checks run, so that an event sent during this pass can post another
    // refresh().
    m_waits = false;
    bool isChanged = false;
    for (size_t dot = 0; dot < m_marked.size(); ++dot) {
        if (!m_marked[dot]) continue;
        m_marked[dot] = false;
        const RedDotConfig& row = m_rows[dot];
        Node* node = findNode(row.node);
        bool isLit = false;
        // If the node is missing or guarded() returns false, the dot stays as it is until the row
        // is marked again.
        if (!node || !guarded([&] { isLit = row.check(); })) continue;
        isChanged |= hasRedDot(*node) != isLit;
        refreshRedDot(*node, isLit);
    }
    if (isChanged) EventDispatcher::instance().dispatcher(red_dot_changed);
}

Node* findNode(std::string_view path) {
    if (!g_scene) return nullptr;
    // When a dialog is opened again, the old one stays in the scene until it has faded out. getDialog() normally
    // returns the new one.
    const size_t dot = path.find('.');
    Dialog* dialog = g_scene->getDialog(path.substr(0, dot));
    if (!dialog) return g_scene->getChildByName(path);
    // "PalacePanel.tep2" searches for "tep2" inside the dialog; a path without a dot means the
    // dialog itself.
    return dot == std::string_view::npos ? dialog : dialog->getChildByName(path.substr(dot + 1));
}
