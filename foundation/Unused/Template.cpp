/*
 * Holds records of JSON fields by id and lets them inherit missing fields from a base record. The
 * constructor copies the fields; inheritance is worked out at the first get() or
 * getOrCreateTemplate(), when initAll() runs init() over the records. init() turns to the base
 * before copying from it, so fields pass down a chain of bases.
 */
#include "Unused/Template.h"

#include <nlohmann/json.hpp>

#include "LogError.h"

Template::Template(std::string name, const nlohmann::json& templates, std::string folder)
    : m_name(std::move(name)), m_folder(std::move(folder)) {
    for (const auto& [key, fields] : templates.items()) {
        const int id = std::stoi(key);
        m_templates[id] = {.id = id, .fields = std::make_unique<nlohmann::json>(fields)};
    }
}

Template::~Template() = default;

void Template::initAll() {
    // Set before the loop, so that a lookup made during init() doesn't start it again.
    if (std::exchange(m_init, true)) return;
    for (auto& [id, record] : m_templates) init(record);
}

void Template::init(Record& record) {
    // `isInit` is set before the base is read. This ends the recursion if a record is indirectly its own base.
    if (std::exchange(record.isInit, true)) return;
    initTemplate(record);
    const std::string type = record.fields->value("type", "");
    if (!type.empty()) record.type = getClass(type);
    if (record.id == 0) return;
    // Without a baseID the base is record 0, if there is one. Record 0 itself has already returned
    // above and has no base.
    const int baseId = record.fields->value("baseID", 0);
    if (baseId == record.id) {
        logError("baseID 不能是自己, id:" + std::to_string(record.id) + ", " + m_name + "!!!");
        return;
    }
    const auto base = m_templates.find(baseId);
    if (base == m_templates.end()) return;
    init(base->second);
    record.super = &base->second;
    for (const auto& [key, value] : base->second.fields->items()) {
        // A record's own fields win: {hp: 5} with the base {hp: 3, mp: 2} becomes {hp: 5, mp: 2}.
        if (!record.fields->contains(key)) (*record.fields)[key] = value;
    }
}

const Template::Record* Template::get(int id) {
    initAll();
    const auto found = m_templates.find(id);
    if (found != m_templates.end()) return &found->second;
    throwError(id);
    return nullptr;
}

void Template::throwError(int id) const {
    logError("no templateID:" + std::to_string(id) + " in " + m_name + " Template!!!");
}

const Registry::Entry* Template::getClass(const std::string& type) const {
    return Registry::find(m_folder.empty() ? type : m_folder + "." + type);
}

const Template::Record& Template::getOrCreateTemplate(int id) {
    initAll();
    const auto [place, isNew] = m_templates.try_emplace(id);
    // A new record starts without fields, and init() gives it those of record 0 if that exists.
    if (isNew) {
        place->second = {.id = id, .fields = std::make_unique<nlohmann::json>(nlohmann::json::object())};
        init(place->second);
    }
    return place->second;
}
