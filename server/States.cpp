#include "States.h"

#include <stdexcept>

namespace {

// Returns the entries of a record or a map by their names, or the records of a list by their ids. Returns nothing for
// other lists.
template <class Json>
std::map<std::string, Json*> entriesOf(Json& all) {
    std::map<std::string, Json*> entries;
    for (const auto& entry : all.items()) {
        Json& value = entry.value();
        if (all.is_object()) {
            entries[entry.key()] = &value;
        } else if (value.is_object()) {
            for (const char* id : {"id", "order"}) {  // the offers of shops have an "order"
                if (value.contains(id)) entries[value[id].dump()] = &value;
            }
        }
    }
    return entries;
}

// Undoes in `now` what fitTables() has removed or replaced, except what has changed since. `whole` is the state before
// fitTables(), and `fitted` the state after it.
void giveBack(const nlohmann::json& whole, const nlohmann::json& fitted, nlohmann::json& now) {
    if (whole == fitted) return;
    if (now == fitted) return void(now = whole);
    if (now.contains("order")) return;  // the offer can be another item now, and its purchases count for this item
    const auto known = entriesOf(fitted);
    const auto current = entriesOf(now);
    std::map<std::string, const nlohmann::json*> removed;  // added last, because `current` points to entries of `now`
    for (const auto& [key, value] : entriesOf(whole)) {
        const auto old = known.find(key);
        const auto own = current.find(key);
        if (old != known.end() && own != current.end()) giveBack(*value, *old->second, *own->second);
        if (old == known.end() && own == current.end()) removed[key] = value;
    }
    for (const auto& [key, value] : removed) now.is_object() ? void(now[key] = *value) : now.push_back(*value);
}

}  // namespace

std::map<std::string, States::Kind>& States::kinds() {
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

nlohmann::json States::writeWhole(const Place& place, const Kind& kind) {
    nlohmann::json state = kind.write(place.value);
    giveBack(place.whole, place.fitted, state);
    return state;
}

std::map<std::string, nlohmann::json> States::write() const {
    std::map<std::string, nlohmann::json> all;
    for (const auto& [name, kind] : kinds()) {
        if (kind.number >= m_all.size() || !m_all[kind.number].value.has_value()) continue;
        const Place& place = m_all[kind.number];
        all[name] = writeWhole(place, kind);
        for (const Part& part : kind.parts(place.value)) all[nameOf(name, part.number)] = part.write();
    }
    return all;
}

std::vector<States::Change> States::changes() {
    std::vector<Change> all;
    for (const auto& [name, kind] : kinds()) {
        if (kind.number >= m_all.size() || !m_all[kind.number].isTouched) continue;
        Place& place = m_all[kind.number];
        place.now = kind.fingerprint(place.value);
        if (place.now != place.saved) all.push_back({name, writeWhole(place, kind).dump(), place.isUnread});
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
        if (place.now != place.saved) place.isUnread = false;
        place.saved = place.now;
        std::erase_if(place.parts, [](const auto& part) { return part.second.now == 0; });
        for (auto& [number, part] : place.parts) part = {.saved = part.now};
    }
}

void States::saveAgain() {
    for (Place& place : m_all) {
        place.isTouched = place.value.has_value();
        place.saved = ~place.now;
        for (auto& [number, part] : place.parts) part.saved = ~part.now;
    }
    m_isTouched = true;
}

void States::getAll() {
    for (const auto& [name, kind] : kinds()) kind.get(*this);
}
