#include "UI/PopDialogManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/Application.h"

PopDialogManager::PopDialogManager() {
    listen(dialog_close, [this](Dialog* const& dialog) {
        if (m_open.lock().get() == dialog) m_open.reset();
        // What closes now may open something itself; the queue comes after.
        Application::instance().post([] { instance().showNext(); });
    });
}

void PopDialogManager::setHeld(bool isHeld) {
    m_isHeld = isHeld;
    if (!isHeld) Application::instance().post([] { instance().showNext(); });
}

void PopDialogManager::addPopDialog(Entry entry) {
    const std::string className = entry.name.substr(entry.name.rfind('.') + 1);
    if (entry.onlyone) {
        const bool waits = std::ranges::find(m_entries, entry.name, &Entry::name) != m_entries.end();
        if (waits || (g_scene && g_scene->getDialog(className))) return;
    }
    const auto place = std::ranges::find_if(m_entries, [&](const Entry& other) { return other.level > entry.level; });
    m_entries.insert(place, std::move(entry));
    showNext();
}

void PopDialogManager::showNext() {
    while (g_scene && !g_scene->isLoading() && m_open.expired() && !m_isHeld) {
        const auto next = std::ranges::find_if(m_entries, [](const Entry& entry) {
            const bool isQuiet = !entry.bCheck || g_scene->getAllDialogs().empty();
            return isQuiet && (entry.scenes.empty() || std::ranges::count(entry.scenes, g_scene->getName()) > 0);
        });
        if (next == m_entries.end()) return;
        const Entry entry = std::move(*next);
        m_entries.erase(next);
        Dialog* dialog = entry.func  ? entry.func()
                         : entry.arg ? g_scene->openDialog(entry.name, *entry.arg)
                                     : g_scene->openDialog(entry.name);
        if (dialog) m_open = dialog->weak_from_this();
    }
}
