/*
 * Keeps the latest state of each menu button by name and passes changes on to the observers. A
 * message with a bool sets the state directly. A message with ids edits a stored list, and the
 * state is then whether this list has entries.
 */
#include "Home/MenuBtnStore.h"

#include <algorithm>

// No value means that nothing is known about the button, which callers must distinguish from
// false.
std::optional<bool> MenuBtnStore::getRedDotValue(const std::string& name) const {
    const auto entry = m_values.find(name);
    return entry == m_values.end() ? std::nullopt : entry->second.value;
}

void MenuBtnStore::onChange(const MenuVisibleChange& change) {
    Entry& entry = m_values[change.name];
    if (const bool* value = std::get_if<bool>(&change.value)) {
        entry.value = *value;
    } else {
        const auto& ids = std::get<std::vector<int>>(change.value);
        if (change.operate == '-') {
            if (entry.data && entry.data->empty()) return;  // the list is already empty
            // Ids that aren't in the list are skipped: removing 5 and 9 from {3, 5} leaves {3}, so
            // the value stays true.
            for (const int id : ids) {
                if (!entry.data) break;
                const auto found = std::ranges::find(*entry.data, id);
                if (found != entry.data->end()) entry.data->erase(found);
            }
        } else if (change.operate == '+') {
            if (!entry.data) entry.data.emplace();
            for (const int id : ids) {
                if (std::ranges::find(*entry.data, id) == entry.data->end()) entry.data->push_back(id);
            }
        } else {
            entry.data = ids;
        }
        entry.value = entry.data && !entry.data->empty();
    }
    notifyObservers(&MenuBtnObserver::onRedDotChange, change.name, entry.value);
}
