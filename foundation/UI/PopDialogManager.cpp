/*
 * Queues pop-ups by level and opens them one at a time, when the scene is ready for them. m_open
 * remembers the current one, and closing it leads through showSoon() to showNext(), which looks
 * for the next entry that fits. While an announcement runs, the queue rests and postponed messages
 * are collected. They are told before further pop-ups open.
 */
#include "UI/PopDialogManager.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "platform/Application.h"

namespace {

bool fits(const PopDialogManager::Entry& entry) {
    // With bCheck, the entry waits until no dialog is open.
    const bool isQuiet = !entry.bCheck || g_scene->getAllDialogs().empty();
    return isQuiet && g_scene->isEnableShowTips() &&
           (entry.scenes.empty() || std::ranges::count(entry.scenes, g_scene->getName()) > 0);
}

Node* open(const PopDialogManager::Entry& entry) {
    return entry.func  ? entry.func()
           : entry.arg ? g_scene->openDialog(entry.name, *entry.arg)
                       : g_scene->openDialog(entry.name);
}

}  // namespace

PopDialogManager::PopDialogManager() {
    listen(dialog_close, [this](Dialog* const& dialog) {
        if (m_open.lock().get() == dialog) m_open.reset();
        // The next pop-up opens only in the next frame, because the closing dialog may open another one itself.
        showSoon();
    });
}

void PopDialogManager::setHeld(bool isHeld) {
    m_isHeld = isHeld;
    if (!isHeld) showSoon();
}

void PopDialogManager::addPopDialog(Entry entry) {
    // The part after the last dot, such as "HelpTips" from "UI.HelpTips". Without a dot, rfind()
    // gives npos, and adding 1 makes it 0, so the whole name is used.
    const std::string className = entry.name.substr(entry.name.rfind('.') + 1);
    if (entry.onlyone) {
        const bool waits = std::ranges::find(m_entries, entry.name, &Entry::name) != m_entries.end();
        if (waits || (g_scene && g_scene->getDialog(className))) return;
    }
    // If the player touches the announcement and this adds a pop-up, the pop-up opens immediately, on top of the
    // announcement.
    if (g_scene && isAnnouncement() && Application::instance().input().isDispatching() && fits(entry))
        return void(open(entry));
    // Lower levels come first, and equal levels keep their order of arrival. Adding a 2 to 1, 2, 3
    // puts it just before the 3.
    const auto place = std::ranges::find_if(m_entries, [&](const Entry& other) { return other.level > entry.level; });
    m_entries.insert(place, std::move(entry));
    showNext();
}

void PopDialogManager::showSoon() {
    Application::instance().post([] { instance().showNext(); });
}

void PopDialogManager::showNext() {
    while (g_scene && !g_scene->isLoading() && !isAnnouncement() && !m_postponed.empty()) {
        // The message leaves the queue before it is told, because telling it may call this class
        // again. The conditions are checked anew for each message, since one of them may start an
        // announcement.
        const auto tell = std::move(m_postponed.front());
        m_postponed.pop_front();
        tell(*g_scene);
    }
    while (g_scene && !g_scene->isLoading() && m_open.expired() && !m_isHeld && !isAnnouncement()) {
        // An entry that doesn't fit stays in the queue and doesn't block those behind it.
        const auto next = std::ranges::find_if(m_entries, fits);
        if (next == m_entries.end()) return;
        // Taken out before opening, because open() may add entries, which would invalidate the
        // iterator.
        const Entry entry = std::move(*next);
        m_entries.erase(next);
        Node* shown = open(entry);
        // Nothing was opened, so the next entry gets its chance.
        if (!shown) continue;
        m_open = shown->weak_from_this();
        Input& input = Application::instance().input();
        if (!entry.isWanted && !input.isDispatching()) input.clicks().surprise();
    }
}

void PopDialogManager::beginAnnouncement(Node& moment) {
    m_moments.push_back(moment.weak_from_this());
    if (!g_scene) return;
    for (const auto& child : g_scene->getChildren()) {  // moves the current tips below the announcement
        if (child->getLocalZOrder() == kTipOrder) child->setLocalZOrder(kDialogOrder);
    }
}

void PopDialogManager::endAnnouncement(Node& moment) {
    // Announcements can overlap, so only this one and those already destroyed are removed. The
    // steps below depend on whether another is still running.
    std::erase_if(m_moments, [&](const auto& one) { return one.expired() || one.lock().get() == &moment; });
    if (m_open.lock().get() == &moment) m_open.reset();
    // Dialogs that the player has opened on top of the announcement return to the usual drawing order.
    if (g_scene && !isAnnouncement()) {
        for (const auto& dialog : g_scene->getAllDialogs()) {
            if (!dialog->isAnnouncement && dialog->getLocalZOrder() == kAnnouncementOrder)
                dialog->setLocalZOrder(kDialogOrder);
        }
    }
    showSoon();
}

bool PopDialogManager::isAnnouncement() const {
    // A destroyed moment no longer counts, even if endAnnouncement() wasn't called for it.
    return std::ranges::any_of(m_moments, [](const auto& one) { return !one.expired(); });
}

bool PopDialogManager::postpone(std::function<void(Scene&)> tell) {
    // False means that nothing was stored and the caller has to tell the message itself. This
    // includes messages caused by the player's current input.
    if (!isAnnouncement() || Application::instance().input().isDispatching()) return false;
    m_postponed.push_back(std::move(tell));
    return true;
}
