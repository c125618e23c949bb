/*
 * Finds out which states of an owner must be written, by comparing fingerprints with those of the
 * last save. A registry shared by all owners says how to handle each kind of state, and its number
 * is the index in m_all. changes() stores the fingerprints that confirmSaved() then takes over, so
 * nothing may alter `now` between the two calls.
 */
#include "States.h"

#include <stdexcept>

std::map<std::string, States::Kind>& States::kinds() {
    // Created at the first call, because states register while the static variables of other files
    // are still being initialized.
    static std::map<std::string, Kind> all;
    return all;
}

size_t States::nextNumber() {
    static size_t next = 0;
    return next++;
}

std::string States::add(const std::string& name, Kind kind) {
    if (!kinds().emplace(name, kind).second) throw std::logic_error("two saved states have the same name: " + name);
    return name;
}

std::map<std::string, nlohmann::json> States::write() const {
    std::map<std::string, nlohmann::json> all;
    for (const auto& [name, kind] : kinds()) {
        if (kind.number >= m_all.size() || !m_all[kind.number].value.has_value()) continue;
        const std::any& value = m_all[kind.number].value;
        all[name] = kind.write(value);
        for (const Part& part : kind.parts(value)) all[nameOf(name, part.number)] = part.write();
    }
    return all;
}

std::vector<States::Change> States::changes() {
    std::vector<Change> all;
    for (const auto& [name, kind] : kinds()) {
        if (kind.number >= m_all.size() || !m_all[kind.number].isTouched) continue;
        Place& place = m_all[kind.number];
        place.now = kind.fingerprint(place.value);
        if (place.now != place.saved) all.push_back({name, kind.write(place.value).dump(), place.isUnread});
        // Parts that eachPart() doesn't visit keep this 0, and the last loop reports them as
        // removed.
        for (auto& [number, part] : place.parts) part.now = 0;
        for (const Part& part : kind.parts(place.value)) {
            PlaceOfPart& known = place.parts[part.number];
            known.now = part.fingerprint;
            if (known.now != known.saved)
                all.push_back({nameOf(name, part.number), part.write().dump(), known.isUnread});
        }
        for (const auto& [number, part] : place.parts) {
            if (part.now == 0) all.push_back({nameOf(name, number), "null", part.isUnread});
        }
    }
    return all;
}

void States::confirmSaved() {
    m_isTouched = false;
    // The first time that new states are saved, older values of the same owner are deleted. So there is nothing left to
    // load.
    if (!m_saved) m_saved = [](const std::string&) { return nlohmann::json(); };
    for (Place& place : m_all) {
        if (!std::exchange(place.isTouched, false)) continue;
        // If nothing was written, the unreadable value is still in the database and must be set
        // aside later.
        if (place.now != place.saved) place.isUnread = false;
        place.saved = place.now;
        std::erase_if(place.parts, [](const auto& part) { return part.second.now == 0; });
        for (auto& [number, part] : place.parts) part = {.saved = part.now};
    }
}

void States::saveAgain() {
    for (Place& place : m_all) {
        place.isTouched = place.value.has_value();
        // The inverted bits differ from the last known fingerprint, so even an unchanged state
        // counts as changed.
        place.saved = ~place.now;
        for (auto& [number, part] : place.parts) part.saved = ~part.now;
    }
    m_isTouched = true;
}

void States::getAll() {
    for (const auto& [name, kind] : kinds()) kind.get(*this);
}
